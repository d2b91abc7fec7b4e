#!/usr/bin/env python3
"""Servers send the tables, whose columns are told apart by their order alone: one more, or one elsewhere, and all
after it is read wrongly. tests/table_columns.txt has the digest of each. What the game needs beside it goes into a
table of its own, which isn't listed there."""
import hashlib
import pathlib
import sys
import unittest

sys.dont_write_bytecode = True
TESTS = pathlib.Path(__file__).resolve().parent
sys.path.insert(0, str(TESTS.parent / "tools/gen"))
import tables  # noqa: E402


def digest(columns):
    return hashlib.sha256(repr(columns).encode()).hexdigest()[:8]


def changed(now, kept):
    """The tables that a server's rows would no longer fit."""
    return sorted(name for name, known in kept.items() if name not in now or digest(now[name]) != known)


class TableColumns(unittest.TestCase):
    def test_tables_are_as_servers_send_them(self):
        kept = dict(line.split() for line in (TESTS / "table_columns.txt").read_text(encoding="utf-8").splitlines())
        self.assertEqual(changed(tables.as_json(), kept), [])

    def test_a_column_too_many_or_elsewhere_is_found(self):
        sent = [["ID", "int"], ["name", "string"], ["price", "int"]]
        kept = {"T": digest(sent)}
        for columns in (sent[:1] + [["needs", "string"]] + sent[1:], sent[::-1], sent[:2], [*sent[:2], ["price", "long"]]):
            self.assertEqual(changed({"T": columns}, kept), ["T"])
        self.assertEqual(changed({"T": sent, "Own": columns}, kept), [])


if __name__ == "__main__":
    unittest.main()
