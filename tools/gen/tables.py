#!/usr/bin/env python3
"""Turns schema/tables/*.tbl into the row structs of the configuration tables and their descriptions.

    table KillRewardTemplateVO              # one row a kill
      ID int                                # the first column is the key
      type1 int
      itemID1 int -> ItemTemplateVO         # ids of another table; 0 or less is none
      icon int -> IconImageData             # an id of any of the image tables
      name string -> text                   # a text key; empty is none
      ...
      rewards = Reward type* itemID* itemNum* 1..6 none when type* == 0

A column is a name and one of the types in CELL. The last line is a group: numbered columns as one list of
Reward, Attribute or a struct made for it, or a `list` of one column; ** stands for two digits, and
`grade:weaponsGrade|hatGrade` lists the columns of a field whose names follow no pattern. An
`unregistered` table is known, but no asset fills it; a `record` is a row without a table.
"""
import pathlib
import re
import unicodedata

import lists

SCHEMA = pathlib.Path(__file__).resolve().parents[2] / "schema"

# type: how C++ holds it, and what the table reader calls it
CELL = {
    "int": ("int32_t", "Int"),
    "long": ("int64_t", "Long"),
    "float": ("float", "Float"),
    "double": ("double", "Double"),
    "bool": ("bool", "Bool"),
    "string": ("std::string_view", "Text"),
    "int[]": ("std::span<const int32_t>", "Ints"),
    "float[]": ("std::span<const float>", "Floats"),
    "string[]": ("std::span<const std::string_view>", "Texts"),
}
TEXT = "text"  # the mark of text keys
SHARED = ("Reward", "Attribute")  # declared in tables/groups.h
KEYWORDS = {"default", "double", "switch", "operator", "class", "new", "delete", "union", "static", "template"}


def member(column):
    """Columns may be spelled with full-width digits, which no identifier should have."""
    name = unicodedata.normalize("NFKC", column)
    return name + "_" if name in KEYWORDS else name


class Column:
    def __init__(self, line):
        words = line.words
        if len(words) not in (2, 4) or words[1] not in CELL or (len(words) == 4 and words[2] != "->"):
            raise line.error("a column reads: name type [-> Table]")
        self.line, self.name, self.type, self.member = line, words[0], words[1], member(words[0])
        self.target = words[3] if len(words) == 4 else None
        if self.target and self.type not in (("string", "string[]") if self.target == TEXT else ("int", "int[]")):
            raise line.error("int columns hold ids of another table, string columns text keys")


class Group:
    """name = Type pattern... first..last [none when pattern op number [and|or ...]]"""

    def __init__(self, line, columns):
        self.line, self.name, self.type = line, line.words[0], line.words[2]
        rest = line.words[3:]
        span = next((i for i, word in enumerate(rest) if re.fullmatch(r"\d+\.\.\d+", word)), None)
        if not span:
            raise line.error("a group reads: name = Type column*... 1..3 [none when column* == 0]")
        self.patterns = rest[:span]
        first, last = map(int, rest[span].split(".."))
        self.numbers = range(first, last + 1)
        if rest[span + 1:span + 3] not in ([], ["none", "when"]):
            raise line.error("after the numbers only `none when` may follow")
        self.none = rest[span + 3:]
        by_member = {column.member: column for column in columns}
        self.rows = [[self.find(pattern, number, by_member) for pattern in self.patterns] for number in self.numbers]

    def find(self, pattern, number, by_member):
        name = pattern.replace("**", f"{number:02}").replace("*", str(number))
        if ":" in pattern:
            name = pattern.split(":")[1].split("|")[number - self.numbers[0]]
        if number == 1 and name not in by_member:
            name = pattern.replace("*", "")  # itemType, itemType2, itemType3
        if name not in by_member:
            raise self.line.error(f"no column {name}")
        return by_member[name]

    def field(self, pattern):
        return pattern.split(":")[0].replace("*", "").rstrip("_")

    def condition(self, row):
        """The rule when an entry counts as none, for one entry."""
        columns = dict(zip(self.patterns, row))
        words = {"and": "&&", "or": "||"}
        return " ".join(columns[word].member if word in columns else words.get(word, word) for word in self.none)


class Table:
    def __init__(self, line, file):
        self.line, self.file, self.name = line, file, line.words[1]
        self.is_record = line.words[0] == "record"
        self.registered = not self.is_record and "unregistered" not in line.words
        self.base = line.option("is")
        self.columns = [Column(entry) for entry in line.lines if entry.words[1:2] != ["="]]
        self.groups = [Group(entry, self.columns) for entry in line.lines if entry.words[1:2] == ["="]]
        names = [column.member for column in self.columns] + [group.name for group in self.groups]
        for name in names:
            if names.count(name) > 1:
                raise line.error(f"{self.name} has {name} twice")


def load():
    tables = {}
    for path in sorted((SCHEMA / "tables").glob("*.tbl")):
        for line in lists.read(path):
            if line.words[0] not in ("table", "record") or len(line.words) < 2:
                raise line.error("expected `table Name` or `record Name`")
            table = Table(line, path.stem)
            if table.name in tables:
                raise line.error(f"{table.name} is told twice")
            tables[table.name] = table
    for table in tables.values():
        if table.base:
            table.columns = tables[table.base].columns
        if not table.is_record and table.columns[0].type != "int":
            raise table.line.error("the first column is the key, an int")
        for column in table.columns:
            if column.target not in (None, TEXT) and (column.target not in tables or not tables[column.target].registered):
                raise column.line.error(f"no table {column.target}")
    return tables


def as_json():
    """What tools/schema prints: each table's columns in file order."""
    return {name: [[column.name, column.type] for column in table.columns]
            for name, table in load().items() if table.registered}


def struct(table):
    """The C++ struct of a row."""
    if table.base:
        return f"struct {table.name} : {table.base} {{\n  static Table table;\n}};\n"
    out = [f"struct {table.name} {{"]
    out += [f"  {CELL[column.type][0]} {column.member}{{}};" for column in table.columns]
    for group in table.groups:
        if group.type == "list":
            entry = CELL[group.rows[0][0].type][0]
        else:
            entry = group.type
            if entry not in SHARED:
                fields = " ".join(f"{CELL[column.type][0]} {group.field(pattern)};"
                                  for pattern, column in zip(group.patterns, group.rows[0]))
                out.append(f"  struct {entry} {{ {fields} }};")
        out.append(f"  Entries<{entry}, {len(group.numbers)}> {group.name}() const;")
    if not table.is_record:
        out.append("  static Table table;")
    return "\n".join(out) + "\n};\n"


def header(tables):
    """The header with the rows of one list."""
    out = ["#pragma once\n", '#include "tables/table.h"\n', "namespace game {\n"]
    for table in tables:
        if table.line.note:
            out.append(f"// {table.line.note[0].upper()}{table.line.note[1:]}.")
        out.append(struct(table))
        if not table.is_record:
            out[-1] += f"using {table.name}DataCenter = DataCenter<{table.name}>;\n"
    return "\n".join(out + ["}  // namespace game\n"])


def description(table):
    """The column list that the table reader works from, and the groups."""
    out = []
    if not table.is_record:
        row = table.base or table.name
        out.append(f"static constexpr Column k{table.name}[] = {{")
        for column in table.columns:
            target = {None: "", TEXT: ", &kTextKeyMark"}.get(column.target, f", &{column.target}::table")
            out.append(f'    {{"{column.name}", ColumnType::{CELL[column.type][1]}, '
                       f"offsetof({row}, {column.member}){target}}},")
        out.append("};")
        out.append(f'constinit Table {table.name}::table("{table.name}", k{table.name}, sizeof({table.name}));')
    for group in table.groups:
        out.append(f"auto {table.name}::{group.name}() const -> decltype({group.name}()) {{")
        out.append(f"  decltype({group.name}()) list;")
        for row in group.rows:
            test = f"if (!({group.condition(row)})) " if group.none else ""
            out.append(f"  {test}list.Add({{{', '.join(column.member for column in row)}}});")
        out.append("  return list;\n}")
    return "\n".join(out) + "\n"


def generate(folder, parts):
    """A header a list, and `parts` sources of about the same size."""
    tables = list(load().values())
    files = {}
    for table in tables:
        files.setdefault(table.file, []).append(table)
    for file, members in files.items():
        lists.write(folder / f"tables/rows/{file}.h", header(members))
    includes = "".join(f'#include "tables/rows/{file}.h"\n' for file in files)
    includes += '#include "tables/text_key_mark.h"\n'
    total, done, sources = sum(len(table.columns) for table in tables), 0, [[] for _ in range(parts)]
    for table in tables:
        sources[done * parts // total].append(description(table))
        done += len(table.columns)
    for number, source in enumerate(sources, 1):
        lists.write(folder / f"tables/rows_{number}.cpp",
                    f"#include <cstddef>\n\n{includes}\nnamespace game {{\n\n" + "\n".join(source) + "\n}  // namespace game\n")
    registered = "".join(f"    &{table.name}::table,\n" for table in tables if table.registered)
    lists.write(folder / "tables/registry.cpp",
                f"{includes}\nnamespace game {{\n\nstatic Table* const kTables[] = {{\n{registered}}};\n"
                "std::span<Table* const> AllTables() { return kTables; }\n\n}  // namespace game\n")


if __name__ == "__main__":
    lists.run(generate)
