#!/usr/bin/env python3
"""Checks that the generator reads lists as they are meant, and names the place of a fault."""
import pathlib
import sys
import tempfile
import unittest
from unittest import mock

sys.dont_write_bytecode = True
sys.path.insert(0, str(pathlib.Path(__file__).resolve().parents[1] / "tools/gen"))
import enums  # noqa: E402
import lists  # noqa: E402
import tables  # noqa: E402


class ListsTest(unittest.TestCase):
    def read(self, text):
        path = pathlib.Path(self.enterContext(tempfile.TemporaryDirectory())) / "x.tbl"
        path.write_text(text, encoding="utf-8")
        return lists.read(path)

    def test_lines_belong_to_the_line_above(self):
        lines = self.read('# head\n\na "b \\"c\\" # d" e#f   # note\n  g\n    h\n  i\nj\n')
        self.assertEqual([line.words for line in lines], [["a", 'b "c" # d', "e#f"], ["j"]])
        self.assertEqual(lines[0].note, "note")
        self.assertEqual([line.words for line in lines[0].lines], [["g"], ["i"]])
        self.assertEqual(lines[0].lines[0].lines[0].number, 5)

    def test_a_group_takes_its_columns_by_number(self):
        line, = self.read("table T\n  id int\n  kind int\n  n int\n  kind2 int\n  n2 int\n"
                          "  list = Pair kind* n* 1..2 none when kind* == 0 and n* <= 0\n")
        group, = tables.Table(line, "x").groups
        self.assertEqual([[column.name for column in row] for row in group.rows], [["kind", "n"], ["kind2", "n2"]])
        self.assertEqual(group.condition(group.rows[1]), "kind2 == 0 && n2 <= 0")

    def test_faults_name_their_place(self):
        for text, place, fault in [
            ('a\n"b\n', 2, "quote"),
            ("  a\n", 1, "nothing above"),
            ("a\n\tb\n", 2, "tab"),
            ("table T\n  id integer\n", 2, "a column reads"),
            ("table T\n  id string -> U\n", 2, "int columns hold ids"),
            ("table T\n  id int -> text\n", 2, "string columns text keys"),
            ("table T\n  id int\n  id int\n", 1, "id twice"),
            ("table T\n  id int\n  list = list n* 1..2\n", 3, "no column n"),
        ]:
            with self.subTest(text), self.assertRaisesRegex(lists.ListError, f"x.tbl:{place}: .*{fault}"):
                tables.Table(self.read(text)[0], "x")

    def test_a_data_type_whose_number_is_taken_hears_of_a_free_one(self):
        folder = pathlib.Path(self.enterContext(tempfile.TemporaryDirectory()))
        (folder / "data_types.enum").write_text("enum EmDataType\n  Lamp 3\n  Oil 4\n  Wick 3\n  Last 9999\n")
        with mock.patch.object(enums, "SCHEMA", folder), self.assertRaisesRegex(lists.ListError, "enum:4: 3 is Lamp already; 5 is free"):
            enums.write_data_types(folder)

    def test_what_is_gone_from_the_lists_leaves_no_header(self):
        folder = pathlib.Path(self.enterContext(tempfile.TemporaryDirectory()))
        self.enterContext(mock.patch.object(sys, "argv", ["panels.py", str(folder)]))
        for name in "Lamp", "Oil":
            with mock.patch.object(lists, "written", set()):
                lists.run(lambda folder: lists.write(folder / f"panels/{name}.h", name))
        self.assertEqual(["Oil.h"], [path.name for path in (folder / "panels").iterdir()])


unittest.main()
