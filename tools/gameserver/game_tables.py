"""The game's tables as rules read them: table("ItemTemplateVO")[7].trait"""
import csv
import functools
import pathlib

import fields  # noqa: F401 (finds the generator's modules)
import tables

FOLDER = pathlib.Path(__file__).resolve().parents[2] / "content/tables"
CELLS = {"int": int, "long": int, "float": float, "double": float, "bool": "1".__eq__, "string": str}


class Record(dict):
    """A row or a request, whose values can also be read as attributes."""

    def __getattr__(self, name):
        if name not in self:
            raise AttributeError(name)
        return self[name]


class NoRow(KeyError):
    """Somebody asked for an id that the table lacks."""


class Table(dict):
    """Rows by id. `rows` has all of them in the files' order, also those that repeat an id."""

    def __init__(self, name, rows):
        super().__init__((next(iter(row.values())), row) for row in reversed(rows))
        self.name, self.rows, self.indexes = name, rows, {}

    def __missing__(self, id):
        raise NoRow(f"{self.name} has no row {id}")

    def where(self, **values):
        """The rows with these values, in the files' order."""
        names = tuple(values)
        if names not in self.indexes:
            index = self.indexes[names] = {}
            for row in self.rows:
                index.setdefault(tuple(row[name] for name in names), []).append(row)
        return list(self.indexes[names].get(tuple(values.values()), ()))


def cell(kind, text):
    if kind.endswith("[]"):
        return [cell(kind[:-2], item) for item in text.split(",")] if text else []
    return CELLS[kind](text or ("" if kind in ("string", "bool") else 0))


@functools.cache
def schema():
    return tables.load()


def read_lines(paths):
    """Files with the header `column,value` make up one row together."""
    lines, settings = [], {}
    for path in paths:
        with open(path, encoding="utf-8-sig", newline="") as file:
            reader = csv.DictReader(file)
            if reader.fieldnames == ["column", "value"]:
                settings |= {line["column"]: line["value"] for line in reader}
            else:
                lines += [line for line in reader if any(line.values())]
    return lines + [settings] if settings else lines


def typed_rows(description, lines):
    """A group of numbered columns is a list of tuples, without those that hold nothing."""
    for line in lines:
        row = Record((column.member, cell(column.type, line.get(column.name) or line.get(column.member)))
                     for column in description.columns)
        for group in description.groups:
            entries = (tuple(row[column.member] for column in columns) for columns in group.rows)
            row[group.name] = [entry[0] if len(entry) == 1 else entry for entry in entries if any(entry)]
        yield row


@functools.cache
def table(name, folder=FOLDER):
    if name not in schema():
        raise ValueError(f"there is no table {name}")
    return Table(name, list(typed_rows(schema()[name], read_lines(sorted(folder.rglob(name + ".csv"))))))
