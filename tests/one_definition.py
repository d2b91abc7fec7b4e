#!/usr/bin/env python3
"""Fails when two files define a type of one name in one namespace: the linker would silently mix them."""
import collections
import pathlib
import re
import sys

# Formatted code starts what stands at namespace level in the first column.
OPENS = re.compile(r"namespace ?([\w:]*) \{$")
DEFINES = re.compile(r"(?:struct|class|union|enum class|enum) (?:\[\[\w+\]\] )?([\w:]+)(?: final)?(?: :[^;]*| \{.*)?$")

places = collections.defaultdict(set)
for folder in sys.argv[1:]:
    for file in (p for p in pathlib.Path(folder).rglob("*") if p.suffix in (".h", ".cpp")):
        namespaces = []
        for line in file.read_text().splitlines():
            if match := OPENS.match(line):
                namespaces.append(match[1])
            elif line.startswith("}  // namespace") and namespaces:
                namespaces.pop()
            elif (match := DEFINES.match(line)) and all(namespaces):
                places["::".join(namespaces + [match[1]])].add(str(file))

twice = [f"{name} is defined in {' and '.join(sorted(files))}" for name, files in places.items() if len(files) > 1]
print("\n".join(twice) or f"{len(places)} types, each defined once")
sys.exit(bool(twice))
