#!/usr/bin/env python3
"""Checks that the local server's player files may be changed by hand, mistakes included."""
import contextlib
import io
import json
import pathlib
import sys
import tempfile
import unittest

sys.dont_write_bytecode = True
SERVER = pathlib.Path(__file__).resolve().parents[1] / "tools/gameserver"
sys.path.insert(0, str(SERVER))
from fields import Codec  # noqa: E402
from player import Player  # noqa: E402


class PlayerTest(unittest.TestCase):
    codec = Codec()

    def setUp(self):
        self.path = pathlib.Path(self.enterContext(tempfile.TemporaryDirectory())) / "new/player.json"
        self.player = Player(self.path, SERVER / "players/keeper.json", self.codec)

    def change(self, text):
        self.path.write_text(text, encoding="utf-8")
        said = io.StringIO()
        with contextlib.redirect_stdout(said):
            self.player.refresh()
        return said.getvalue()

    def test_mistakes_are_named_and_change_nothing(self):
        for text, mistake in (('{"uid": 5,}', "line 1"),
                              ("[]", "one object with uid, login, answers"),
                              ('{"login": 5}', "login takes a list of answers, not 5"),
                              ('{"login": ["GC_Off"]}', "there is no answer GC_Off"),
                              ('{"answers": {"GC_Rename": 5}}', "GC_Rename takes its fields by name"),
                              ('{"answers": {"GC_Rename": {"nick": "a"}}}', "GC_Rename has no nick"),
                              ('{"answers": {"GC_Rename": {"name": 5}}}', "GC_Rename.name takes string, not 5"),
                              ('{"answers": {"GC_Loading_Role": {"roleInfoBean": {"lv": 5000000000}}}}',
                               "RoleInfoBean.lv takes int32")):
            with self.subTest(text):
                self.assertRegex(self.change(text), f"player.json: .*{mistake}.*; going on")
                self.player.fields("GC_Rename")["name"] = "Wax"
                self.player.save()
                self.assertEqual(self.path.read_text(encoding="utf-8"), text)
                self.assertEqual(self.player.state["uid"], 1001)
                with self.assertRaisesRegex(ValueError, mistake):
                    Player(self.path, self.path, self.codec)

    def test_only_what_the_game_has_changed_is_written(self):
        text = '{"uid": 7, "answers": {"GC_Rename": {"name": "\u706f"}}}'
        self.assertEqual(self.change(text), "")
        self.player.fields("GC_Load_Newguide")
        self.player.save()
        self.assertEqual(self.path.read_text(encoding="utf-8"), text)
        self.player.fields("GC_Load_Newguide")["step"] = 3
        self.player.save()
        self.assertEqual(json.loads(self.path.read_text(encoding="utf-8"))["answers"],
                         {"GC_Rename": {"name": "\u706f"}, "GC_Load_Newguide": {"step": 3}})

    def test_a_deleted_file_begins_anew(self):
        self.path.unlink()
        self.player.refresh()
        self.assertEqual(self.player.state["uid"], 1001)


unittest.main()
