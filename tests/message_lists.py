#!/usr/bin/env python3
"""The protocol is agreed with the servers. A message that gets lost from the lists or slips in fails here, and so does
a field: a server that doesn't send it breaks the whole answer. tests/message_fields.txt has them as they are agreed."""
import pathlib
import sys
import tempfile
import unittest

sys.dont_write_bytecode = True
sys.path.insert(0, str(pathlib.Path(__file__).resolve().parents[1] / "tools" / "gen"))
import lists  # noqa: E402
import messages  # noqa: E402
from agreed import changed, digest, kept  # noqa: E402


def read(text):
    with tempfile.TemporaryDirectory() as folder:
        (pathlib.Path(folder) / "some.msg").write_text("module Some\n" + text, encoding="utf-8")
        return messages.read(folder)


def layouts(all_of_them):
    """What goes over the wire, by the name of the message or record. A field's name is free."""
    return {name: [message.get("id"), message.get("base"), [kind for _, kind in message.get("sent") or message["fields"]]]
            for group in messages.as_json(all_of_them).values() for name, message in group.items()}


class MessageLists(unittest.TestCase):
    maxDiff = None

    def test_messages_are_as_servers_know_them(self):
        now, known = layouts(messages.read()), kept("message_fields.txt")
        self.assertEqual([], changed(now, known))
        new = [f"{name} {digest(now[name])}" for name in sorted(now.keys() - known.keys())]
        self.assertEqual("", "\n".join(new), "once the servers know them, these lines go into tests/message_fields.txt")

    def test_a_field_too_many_or_elsewhere_is_found(self):
        sent = "record Place x:int32 by:int64\n"
        known = {name: digest(layout) for name, layout in layouts(read(sent)).items()}
        for line, faults in (("record Place a:int32 b:int64\n", []), ("record Place by:int64 x:int32\n", ["Place"]),
                             ("record Place x:int32 by:int64 z:int32\n", ["Place"]), ("record Place x:int32\n", ["Place"])):
            self.assertEqual(changed(layouts(read(line)), known), faults, line)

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
                              ("ans 8\n", "says too little"),
                              ("req 7 CG_Go\nreq 7 CG_Come\n", "7 is CG_Go already; 8 is free")):
            with self.assertRaisesRegex(lists.ListError, rf"some.msg:\d: .*{mistake}"):
                read(text)


if __name__ == "__main__":
    unittest.main()
