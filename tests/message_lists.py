#!/usr/bin/env python3
"""The server's protocol is fixed: a message that gets lost from the lists, or slips in, fails here."""
import pathlib
import sys
import tempfile
import unittest

sys.dont_write_bytecode = True
sys.path.insert(0, str(pathlib.Path(__file__).resolve().parents[1] / "tools" / "gen"))
import lists  # noqa: E402
import messages  # noqa: E402


def read(text):
    with tempfile.TemporaryDirectory() as folder:
        (pathlib.Path(folder) / "some.msg").write_text("module Some\n" + text, encoding="utf-8")
        return messages.read(folder)


class MessageLists(unittest.TestCase):
    def test_every_message_is_there(self):
        all_of_them = messages.read()
        requests, answers = all_of_them.requests.values(), all_of_them.answers.values()
        self.assertEqual(len(all_of_them.names), 1506)
        self.assertEqual((len(requests), sum(request.id is None for request in requests)), (731, 13))
        self.assertEqual((len(answers), sum(answer.id is None for answer in answers)), (804, 18))
        self.assertEqual(len(all_of_them.records), 349)

    def test_what_the_sender_writes_and_what_the_class_declares_are_both_told(self):
        told = messages.as_json(read("record Place x:int32\n"
                                     "req 7 CG_Go places:Place[] by:int64 -> GC_Go\n"
                                     "  declared by:int32\n"
                                     "ans 8 GC_Go at:Place -> none\n"))
        self.assertEqual(told["requests"]["CG_Go_Msg"],
                         {"id": 7, "module": "Some", "fields": [["by", "int32"]],
                          "sent": [["places", "list of Place"], ["by", "int64"]]})
        self.assertEqual(told["answers"]["GC_Go_Msg"]["fields"],
                         [["feedback", "int32"], ["at", "Place record"]])

    def test_mistakes_are_named_with_their_line(self):
        for text, mistake in (("ans 8 GC_Go\n", "routes"),
                              ("ans 8 GC_Go at:Place -> none\n", "no record Place"),
                              ("req 7 CG_Go -> GC_Went\n", "no answer GC_Went"),
                              ("req 7 CG_Go by\n", "name:type"),
                              ("req 7 CG_Go\nreq 7 CG_Come\n", "7 is CG_Go already")):
            with self.assertRaisesRegex(lists.ListError, rf"some.msg:\d: .*{mistake}"):
                read(text)


if __name__ == "__main__":
    unittest.main()
