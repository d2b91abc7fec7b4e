#!/usr/bin/env python3
"""Fails when two files define a type of one name in one namespace, which the linker would silently mix, or when two
files of a folder have a name of their own in common: they may compile as one unit as soon as a file is added. The
folders of `data` share their units, and so do those of `widgets`."""
import collections
import pathlib
import re
import sys

# Formatted code starts what stands at namespace level in the first column.
OPENS = re.compile(r"namespace ?([\w:]*) \{$")
DEFINES = re.compile(r"(?:struct|class|union|enum class|enum) (?:\[\[\w+\]\] )?([\w:]+)(?: final)?(?: :[^;]*| \{.*)?$")
RAW_TEXT = re.compile(r'R"(\w*)\(.*?\)\1"', re.DOTALL)
# What a file keeps to itself: a type, a constant, a variable, or a function with the types that it takes.
OWN = re.compile(r"(?:template <.*> )?(?:struct|class|enum class|enum) (\w+)(?: final)?(?: :[^;]*| \{.*)?$"
                 r"|(?!return|using|template|//|#|friend|static_assert)[\w:][\w:<>,*&\[\] ]*?[ >*&](\w+)(?:\[\w*\])?(\(.*| =.*|\{.*|;)")
# A panel's class whose many handlers leave its name to the next line.
SECOND_LINE = re.compile(r" {4}(k[A-Z]\w*)\(panels::")
# Also the values of an enumeration without a scope, which are first put into one line.
LOOSE_ENUM = re.compile(r"enum (?!class)[\w: ]*\{(.*)")
ENUM_LINES = re.compile(r"(?<=[{,])(?: *//.*)?\n *(?=k[A-Z]\w*(?: = \w+)?,?(?: *//.*)?\n)")


def types_of(rest):
    """Functions may share a name if they take other types."""
    return re.sub(r" ?\b\w+(?: = [^,)]*)?(?=[,)])", "", rest.partition(" {")[0]) if rest.startswith("(") else ""


def own_names(line):
    """The names that a line at the left edge gives to its file."""
    if match := LOOSE_ENUM.match(line):
        return re.findall(r"\bk\w+", match[1])
    if match := SECOND_LINE.match(line):
        return [match[1]]
    if match := OWN.match(line):
        return [match[1] or match[2] + ("" if match[2][:1] == "k" else types_of(match[3]))]
    return []


places = collections.defaultdict(set)
for folder in sys.argv[1:]:
    for file in (p for p in pathlib.Path(folder).rglob("*") if p.suffix in (".h", ".cpp")):
        namespaces = []
        for line in ENUM_LINES.sub(" ", RAW_TEXT.sub("", file.read_text())).splitlines():
            if match := OPENS.match(line):
                namespaces.append(match[1])
            elif line.startswith("}  // namespace") and namespaces:
                namespaces.pop()
            elif (match := DEFINES.match(line)) and all(namespaces):
                places["::".join(namespaces + [match[1]])].add(str(file))
            elif file.suffix == ".cpp" and "" in namespaces:
                for name in own_names(line):
                    layer = next((name for name in ("data", "widgets") if name in file.parts), file.parent.name)
                    places[f"{layer}/{'::'.join(namespaces)}{name}"].add(str(file))

twice = [f"{name} is defined in {' and '.join(sorted(files))}" for name, files in places.items() if len(files) > 1]
print("\n".join(twice) or f"{len(places)} names, each defined once")
sys.exit(bool(twice))
