"""Who signs in gets in: whatever a mode stumbles over, and whoever has forgotten his password."""
import contextlib
import io
import pathlib
import tempfile
import unittest
from unittest import mock

from fixtures import CODEC, Days, Login, Record, ShippedPlayer
import kit
from game_tables import NoRow
from login_centre import LoginCentre
from rules import activities


class EntranceTest(Days):
    """A step of a mode that fails at the login or when the client asks for the time."""

    def setUp(self):
        super().setUp()
        self.ask("CG_Loading_Role")
        self.game.is_strict = False

    def sign_in(self, *requests):
        """The answers of each, and what the log says."""
        login = Login(self.game.centre, self.player.uid, self.player)
        with contextlib.redirect_stderr(io.StringIO()) as said:
            answers = [dict(self.game.decide(login, CODEC.lists.requests[name], Record({}), "usual")) for name in requests]
        return answers, said.getvalue()

    def test_is_left_out_and_nothing_of_it_is_kept(self):
        def stumble(game, *_):
            game.state("stumbled")["times"] = 1
            game.give(kit.Kind.Diamond, 0, 1000)
            raise error

        def goes_on(game, *_):
            game.state("went_on")["times"] = game.state("went_on").get("times", 0) + 1

        gems, asked = self.belongings()["diamond"], ["CG_Loading_Role", "CG_Sys_GetTime", "CG_Sys_GetTime"]
        steps = [(kit.AT_LOGIN, {"GC_TopOne_Info": stumble}), (kit.DOTS, {4242: stumble}), (kit.AFTER, {"*": [stumble, *kit.AFTER["*"]]}),
                 (kit.AFTER, {"CG_Sys_GetTime": [stumble, *kit.AFTER["CG_Sys_GetTime"]]})]
        for registry, step in steps:
            for error in KeyError(7), kit.Refused(), NoRow("no such row"):
                with self.subTest(step=step.keys(), error=error), mock.patch.dict(registry, step), \
                        mock.patch.dict(kit.AFTER, {"CG_Loading_Role": [*kit.AFTER["CG_Loading_Role"], goes_on]}):
                    self.player.state.pop("went_on", None)
                    (role, time, again), said = self.sign_in(*asked)
                    self.assertIn("GC_Enter_Game", role)
                    self.assertTrue("GC_System_Time" in time and "GC_System_Time" in again)
                    self.assertEqual((1, 1), (said.count("gameserver failed"), said.count("Traceback")), said)
                    self.assertIn("in stumble", said)
                    self.assertEqual((gems, 1), (self.belongings()["diamond"], self.player.state["went_on"]["times"]))
                    self.assertNotIn("stumbled", self.player.state)
                    self.game.is_strict = True
                    with self.assertRaises((RuntimeError, KeyError)):
                        self.sign_in(*asked)
                    self.game.is_strict = False
        self.assertEqual("", self.sign_in(*asked)[1], "each has another chance the next time")

    def test_stops_other_requests_only_where_it_has_not_failed_before(self):
        """What follows on everything would otherwise refuse everything to somebody who is in."""
        def stumble(game, name):
            raise kit.Refused()

        with mock.patch.dict(kit.AFTER, {"*": [stumble]}):
            self.assertFalse(self.granted("CG_Request_Mall_List"))
            (_, goods), _ = self.sign_in("CG_Loading_Role", "CG_Request_Mall_List")
            self.assertIn("GC_Show_Mall_List", goods)

    def test_is_one_event_and_what_that_owes_comes_once_it_is_mended(self):
        self.start("reveller")
        self.game.is_strict = False
        ended = next(each for each in self.player.state["activities"].values() if each["type"] == activities.DOUBLE_REWARDS)
        others = [each for each in self.player.state["activities"].values() if each.get("renews") and each is not ended]
        self.pass_time(max(each["endTime"] for each in [ended, *others]) - kit.now() + 1)
        with mock.patch.dict(activities.LEFT, {ended["type"]: lambda game, activity: 1 / 0}):
            _, said = self.sign_in("CG_Loading_Role", "CG_Sys_GetTime")
        self.assertEqual(1, said.count("gameserver failed"), said)
        settled = lambda: [each.get("settled", 0) > 0 for each in self.player.state["activities"].values() if each["type"] == ended["type"]]
        self.assertEqual([False], settled())
        self.assertTrue(all(each["endTime"] > kit.now() for each in self.player.state["activities"].values() if each.get("renews") and each["type"] != ended["type"]))
        with mock.patch.dict(activities.LEFT, {ended["type"]: lambda game, activity: [kit.reward(kit.Kind.Diamond, 0, 7777)]}):
            self.sign_in("CG_Loading_Role")
        self.assertEqual([True], settled())
        self.assertIn(7777, [each["rewardCount"] for letter in self.player.answers["GC_Get_Email_List"]["getEmailList"] for each in letter["rewardDataList"]])

    def test_is_a_request_that_is_refused(self):
        with mock.patch.dict(kit.RULES, {"CG_Request_Mall_List": lambda game, request: 1 / 0}):
            (answers,), said = self.sign_in("CG_Request_Mall_List")
        self.assertEqual((kit.NOT_POSSIBLE, 1), (answers["GC_Show_Mall_List"]["feedback"], said.count("gameserver failed")))

    def test_is_an_answer_that_can_not_be_written(self):
        login = Login(self.game.centre, self.player.uid, self.player)
        with contextlib.redirect_stderr(io.StringIO()) as said:
            written = self.game.messages(login, "CG_Loading_Role", [("GC_TopOne_Info", {"topOne": 7}), ("GC_Enter_Game", {})], {})
        self.assertEqual([CODEC.lists.answers["GC_Enter_Game"].id], [id for id, _ in written])
        self.assertEqual(1, said.getvalue().count("gameserver failed"))


class LettersTest(ShippedPlayer):
    """They are all that the local server mails."""

    def setUp(self):
        self.start("keeper", pathlib.Path(self.enterContext(tempfile.TemporaryDirectory())))
        self.folder = self.game.accounts.folder

    def write(self, script, **fields):
        """The script's reply, and the letter, which is also printed."""
        with contextlib.redirect_stderr(io.StringIO()) as said:
            reply = LoginCentre.SCRIPTS[script](self.game.centre, fields)
        letter = said.getvalue()
        self.assertTrue(letter in self.kept())
        return reply, letter

    def kept(self):
        file = self.folder / "letters.txt"
        return file.read_text() if file.exists() else ""

    def enter(self, password):
        return LoginCentre.SCRIPTS["login.py"](self.game.centre, {"userName": "janedoe", "passWord": password}).startswith("0&")

    def test_a_new_password_replaces_the_forgotten_one_when_it_is_used(self):
        self.write("registered.py", userName="janedoe", passWord="forgotten", bindEmail="jane@example.org")
        self.assertEqual(("2411", ""), self.write("findPassWord.py", userName="janedoe", bindEmail="mallory@example.org"))
        self.assertEqual(("2408", ""), self.write("findPassWord.py", userName="johndoe", bindEmail="jane@example.org"))
        passwords = []
        for _ in range(2):
            reply, letter = self.write("findPassWord.py", userName="janedoe", bindEmail="jane@example.org")
            self.assertEqual(("2400", "To janedoe"), (reply, letter.partition(":")[0]))
            passwords.append(letter.partition("password is ")[2].partition(".")[0])
        older, newer = passwords
        self.assertTrue(6 <= len(newer) <= 12, "what the form takes")
        self.assertEqual([True, False, True, False], [self.enter(each) for each in ("forgotten", older, newer, "forgotten")])
        self.game.centre = LoginCentre(self.game.accounts, self.folder)
        self.assertTrue(self.enter(newer), "as the device remembers it")
        for file in self.folder.iterdir():
            self.assertNotIn(newer, file.read_text(), file)

    def test_a_code_serves_once(self):
        reply, letter = self.write("registerFetchIdentifyCode.py", bindPhone="jane@example.org")
        code = letter.partition("code is ")[2].partition(".")[0]
        self.assertEqual(("2100", "To jane@example.org"), (reply, letter.partition(":")[0]))
        for given, expected in (("", "2609"), (code, "2600"), (code, "2609")):
            self.assertEqual(expected, self.write("newPhoneRegister.py", bindPhone="jane@example.org", passWord="secret7", identifyCode=given)[0].partition("&")[0])


if __name__ == "__main__":
    unittest.main()
