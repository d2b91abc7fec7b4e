#!/usr/bin/env python3
"""Servers send the tables, whose columns are told apart by their order alone: one more, or one elsewhere, and all
after it is read wrongly. What the game needs beside it goes into a table of its own, which isn't listed in
tests/table_columns.txt."""
import pathlib
import sys
import unittest

sys.dont_write_bytecode = True
sys.path.insert(0, str(pathlib.Path(__file__).resolve().parents[1] / "tools/gen"))
import tables  # noqa: E402
from agreed import changed, digest, kept  # noqa: E402


class TableColumns(unittest.TestCase):
    def test_tables_are_as_servers_send_them(self):
        self.assertEqual(changed(tables.as_json(), kept("table_columns.txt")), [])

    def test_a_column_too_many_or_elsewhere_is_found(self):
        sent = [["ID", "int"], ["name", "string"], ["price", "int"]]
        known = {"T": digest(sent)}
        for columns in (sent[:1] + [["needs", "string"]] + sent[1:], sent[::-1], sent[:2], [*sent[:2], ["price", "long"]]):
            self.assertEqual(changed({"T": columns}, known), ["T"])
        self.assertEqual(changed({"T": sent, "Own": columns}, known), [])


if __name__ == "__main__":
    unittest.main()
