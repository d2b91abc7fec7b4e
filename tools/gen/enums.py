#!/usr/bin/env python3
"""Turns the lists of enumerations and panels into headers.

schema/enums/*.enum and schema/data_types.enum:      schema/panels.list:
    enum BattleXtreme                                    folder City
      NORMAL 0                                             HeroPanel
      NORMAL_BOSS 1                                        UIBagPanel as BagPanel(int32_t page?)
"""
import re

import lists
from tables import SCHEMA, member


def load_enums(paths):
    """{file: [(line, [(name, number)])]}"""
    files, seen = {}, set()
    for path in paths:
        for line in lists.read(path):
            if line.words[0] != "enum" or len(line.words) != 2 or line.words[1] in seen:
                raise line.error("expected `enum Name` with a new name")
            seen.add(line.words[1])
            for entry in line.lines:
                if len(entry.words) != 2 or not re.fullmatch(r"-?\d+", entry.words[1]):
                    raise entry.error("expected a name and a number")
            members = [(member(entry.words[0]), int(entry.words[1])) for entry in line.lines]
            if len(dict(members)) != len(members):
                raise line.error("a member is told twice")
            files.setdefault(path.stem, []).append((line, members))
    return files


PANEL = re.compile(r"(\w+)(?: as (\w+))?\((.*)\)")
PARAMETER = re.compile(r"(?P<type>[\w:<>]+) \w+(?P<optional>\?)?")
# Types that a header needs not declare.
KNOWN = {"bool", "int32_t", "int64_t", "float", "double", "std::string", "Value", "Vec2", "Vec3", "Shared", "Ref",
         "List", "Record"}


def load_panels():
    """[(name in code, id, [(type, whether it may be left out)])]"""
    panels = []
    for line in lists.read(SCHEMA / "panels.list"):
        if line.words[0] != "folder" or len(line.words) != 2:
            raise line.error("expected `folder Name`, with the panels indented below it")
        folder = line.words[1]
        for entry in line.lines:
            match = PANEL.fullmatch(" ".join(entry.words))
            told = match[3] if match else ""
            parameters = [PARAMETER.fullmatch(text.strip()) for text in told.split(",")] if told else []
            if not match or None in parameters:
                raise entry.error("expected `Asset as Name(type name, type name?)`")
            parameters = [(parameter["type"], bool(parameter["optional"])) for parameter in parameters]
            if parameters != sorted(parameters, key=lambda parameter: parameter[1]):
                raise entry.error("what may be left out stands last")
            panels.append((match[2] or match[1], f"{folder}/{match[1]}" if folder else match[1], parameters))
    for column in list(zip(*panels))[:2]:
        if len(set(column)) != len(column):
            raise lists.ListError(f"panels.list tells twice: {sorted(x for x in set(column) if column.count(x) > 1)}")
    return panels


def declare(type_):
    """What a header declares before it names this type: a record, or an enumeration."""
    for word in re.findall(r"[\w:]+", type_):
        if word not in KNOWN:
            *spaces, name = word.split("::")
            text = f"struct {name};" if "<" in type_ else f"enum class {name} : int32_t;"
            yield f"namespace {'::'.join(spaces)} {{ {text} }}\n" if spaces else text + "\n"


def panel_header(name, panel, parameters):
    """The id of one panel, typed by what the panel opens with."""
    types = ["std::string" if type_ == "string" else type_ for type_, _ in parameters]
    needed = sum(not optional for _, optional in parameters)
    declarations = "".join(dict.fromkeys(text for type_ in types for text in declare(type_)))
    return ('#pragma once\n\n#include "framework/panels/open.h"\n\nnamespace game {\n' + declarations +
            f"namespace panels {{\ninline constexpr PanelId<{', '.join([str(needed), *types])}> "
            f'{name}{{"{panel}"}};\n}}\n}}\n')


def names_of(type_, members):
    first = {number: member for member, number in reversed(members)}
    cases = "".join(f'    case {type_}{{{number}}}: return "{member}";\n' for number, member in first.items())
    return f"std::string_view NameOf({type_} value) {{\n  switch (value) {{\n{cases}  }}\n  return {{}};\n}}\n"


def write_data_types(folder):
    """A header each, so that a new one rebuilds nothing. Returns the function that names them."""
    (line, members), = load_enums([SCHEMA / "data_types.enum"])["data_types"]
    known = {}
    for entry, (name, number) in zip(line.lines, members):
        if known.setdefault(number, name) != name:
            free = sorted(number for _, number in members)[-2] + 1  # the highest, DataTypeMaxCount, ends the list
            raise entry.error(f"{number} is {known[number]} already; {free} is free")
        lists.write(folder / f"data_types/{name}.h",
                    "#pragma once\n\n#include <cstdint>\n\nnamespace game {\nenum class DataType : int32_t;\n"
                    f"namespace {line.words[1]} {{\ninline constexpr DataType {name}{{{number}}};\n}}\n}}\n")
    lists.write(folder / "enums/data_types.h", "#pragma once\n\n#include <cstdint>\n#include <string_view>\n\n"
                "namespace game {\nenum class DataType : int32_t;  // its members: EmDataType::X of data_types/X.h\n"
                "std::string_view NameOf(DataType value);\n}\n")
    return names_of("DataType", members)


def generate(folder):
    files, names = load_enums(sorted((SCHEMA / "enums").glob("*.enum"))), [write_data_types(folder)]
    for file, enums in files.items():
        out = ["#pragma once\n\n#include <cstdint>\n#include <string_view>\n\nnamespace game {\n"]
        for line, members in enums:
            name = line.words[1]
            note = f"// {line.note[0].upper()}{line.note[1:]}.\n" if line.note else ""
            body = "".join(f"  {member} = {number},\n" for member, number in members)
            out.append(f"{note}enum class {name} : int32_t {{\n{body}}};\n"
                       f"std::string_view NameOf({name} value);  // empty for a number without a member\n")
            names.append(names_of(name, members))
        lists.write(folder / f"enums/{file}.h", "\n".join(out + ["}  // namespace game\n"]))

    panels = load_panels()
    # A header each, so that a new id rebuilds no screen.
    for name, *panel in panels:
        lists.write(folder / f"panels/{name}.h", panel_header(name, *panel))
    lists.write(folder / "panels.h", "#pragma once\n\n#include <span>\n#include <string_view>\n\nnamespace game {\n"
                "std::span<const std::string_view> AllPanels();  // their ids; each has a header in panels/\n}\n")
    every = "".join(f'      "{id}",\n' for _, id, _ in panels)
    names.append("std::span<const std::string_view> AllPanels() {\n  static constexpr std::string_view kPanels[] = {\n"
                 f"{every}  }};\n  return kPanels;\n}}\n")

    headers = ["enums/data_types", *(f"enums/{file}" for file in files), "panels"]
    includes = "".join(f'#include "{header}.h"\n' for header in headers)
    lists.write(folder / "enums/names.cpp",
                includes + "\nnamespace game {\n\n" + "\n".join(names) + "\n}  // namespace game\n")


if __name__ == "__main__":
    lists.run(generate)
