#!/usr/bin/env python3
"""Fails when a file below src/ includes what its layer may not know, and when features or topics of `data` come to
need each other. What stands below the others lets them register: core/registered.h."""
import pathlib
import re
import sys

# The rules of a fight run without scene, drawing, interface, clock and network.
SIM_MAY_INCLUDE = re.compile(r"battle/sim/|tables/|enums/|protocol/\w+\.h|engine/base/|engine/(text|format)\.h")
SIM_MAY_NOT = re.compile(r"protocol/(answers|input_lock)\.h|chrono$|ctime$|thread$")
TOPIC = re.compile(r"(features|data)/\w+")

# The topics of `data` that need each other, and why. The list may only grow shorter.
RINGS = {frozenset(topics.split()): why for topics, why in {
    "role heroes items bag formation": "who the player is, what he has and whom he sends; all others stand on them",
    "club chat cross_alliance": "who leaves a club loses its channel",
    "campaign pvp": "a new fight drops the result of the last stage",
    "activities recruit": "some events are for recruiting, which knows whether they run",
    "artifacts resonance": "what lies in the crystal takes its level from there",
    "plane_war shop": "the shop of air fights opens with their season",
}.items()}

source, layers_file = map(pathlib.Path, sys.argv[1:3])
reach = {}
for line in layers_file.read_text().splitlines():
    folder, used = line.split(":")
    reach[folder] = {folder, *used.split()}


def layer_of(path):
    parts = path.split("/")
    return next((name for name in ("/".join(parts[:n]) for n in (2, 1)) if name in reach), None)


def allowed(own, header, quoted):
    if own == "battle/sim":
        return not SIM_MAY_NOT.match(header) and (not quoted or SIM_MAY_INCLUDE.match(header))
    used = quoted and layer_of(header)
    if not used or used == own:
        return True
    if used.startswith("features/"):
        return (own == "app" or own.startswith("features/")) and header.startswith(used + "/public/")
    return used in reach[own]


def is_shared(path):
    """Whether other folders may include it."""
    return path.endswith(".h") and (not path.startswith("features/") or "/public/" in path)


def rings(uses):
    """The groups of nodes that reach each other."""
    def reached(start):
        seen, ahead = set(), [start]
        while ahead:
            new = uses[ahead.pop()] - seen
            seen |= new
            ahead += new
        return seen
    far = {node: reached(node) for node in uses}
    return {frozenset(other for other in far[node] if node in far[other]) for node in uses if node in far[node]}


wrong = []
uses = {}  # whom each feature and each topic includes
for file in sorted(p for p in source.rglob("*") if p.suffix in (".h", ".cpp")):
    path = file.relative_to(source).as_posix()
    own = layer_of(path)
    if own is None:
        wrong.append(f"{file}: lies in no layer")
        continue
    for number, line in enumerate(file.read_text().splitlines(), 1):
        match = re.match(r'\s*#include (["<])([^">]+)', line)
        if not match:
            continue
        if not allowed(own, match[2], match[1] == '"'):
            wrong.append(f"{file}:{number}: {own} may not include {match[2]}")
        # With its members, a new one would rebuild whatever includes the header.
        if is_shared(path) and match[2].startswith("enums/"):
            wrong.append(f"{file}:{number}: declare the enumeration, as in `enum class EItemType : int32_t;`")
        user, used = map(TOPIC.match, (path, match[2]))
        if user and used and user[0] != used[0]:
            uses.setdefault(user[0], set()).add(used[0])
            uses.setdefault(used[0], set())
found = {frozenset(name.removeprefix("data/") for name in ring) for ring in rings(uses)}
wrong += [f"these include each other: {', '.join(sorted(ring))}" for ring in found - RINGS.keys()]
wrong += [f"RINGS names what is none any more: {', '.join(sorted(ring))}" for ring in RINGS.keys() - found]
print("\n".join(wrong) or "every include points downwards")
sys.exit(bool(wrong))
