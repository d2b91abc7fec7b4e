#!/usr/bin/env python3
"""Fails when a file below src/ includes a layer that its own layer may not know."""
import pathlib
import re
import sys

source, layers_file = map(pathlib.Path, sys.argv[1:3])
reach = {}
for line in layers_file.read_text().splitlines():
    folder, used = line.split(":")
    reach[folder] = {folder, *used.split()}


def layer_of(path):
    parts = path.split("/")
    return next((name for name in ("/".join(parts[:n]) for n in (2, 1)) if name in reach), None)


wrong = []
for file in sorted(p for p in source.rglob("*") if p.suffix in (".h", ".cpp")):
    own = layer_of(file.relative_to(source).as_posix())
    if own is None:
        continue
    for number, line in enumerate(file.read_text().splitlines(), 1):
        match = re.match(r'\s*#include "([^"]+)"', line)
        used = match and layer_of(match[1])
        if used and used not in reach[own]:
            wrong.append(f"{file}:{number}: {own} may not include {used}")
print("\n".join(wrong) or "every include points downwards")
sys.exit(bool(wrong))
