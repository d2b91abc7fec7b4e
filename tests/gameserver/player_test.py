"""What is kept of a player, also from an older version or a damaged file."""
import contextlib
import io
import json
import pathlib
import random
import tempfile
import unittest
from unittest import mock

from fixtures import CODEC, Login, Record, ShippedPlayer, SmallWorld
import clock
import kit
from kit import Kind
from player import HELD
from samples import FILL, Samples, read_json
from services import PLACES


class OlderSaveTest(ShippedPlayer):
    def test_an_update_lets_its_player_in_and_opens_what_is_new(self):
        self.start("veteran")
        login, kept = self.ask("CG_Loading_Role"), {}
        for answer, held, id, _ in HELD:
            fields = self.player.answers[answer]
            kept[answer] = fields | {held: [*fields[held], fields[held][0] | {id: 7_777_777}]}
        functions = dict(login)["GC_Load_OpenFunction"]
        withheld = {"then": [each["openFunctionId"] for each in functions["openFunctionList"]]}
        with contextlib.redirect_stderr(io.StringIO()) as said:
            self.player.take({"sample": "veteran", "answers": kept, "state": {"withheldFunctions": withheld}})
        self.assertEqual(said.getvalue().count("left out"), len(HELD))
        again = self.ask("CG_Loading_Role")
        self.assertEqual([name for name, _ in again], [name for name, _ in login])
        self.assertEqual(dict(again)["GC_Load_OpenFunction"], functions)
        for answer, held, *_ in HELD:
            self.assertEqual(self.player.answers[answer][held], kept[answer][held][:-1], answer)

    def test_a_won_stage_can_be_fought_below_its_level(self):
        self.start("keeper")
        won, next = 10201, 10204  # both ask for more than level 1
        self.player.answers["GC_Loading_Role"]["roleWarBean"]["maxWave"] = next
        self.player.state["campaign"]["stars"] = {str(won): 1}
        self.player.answers["GC_Loading_Role"]["roleInfoBean"]["lv"] = 1
        self.assertEqual([True, False], [self.granted("CG_War_Start", waveId=id, isFast=0, num=1) for id in (won, next)])

    def test_what_a_request_brings_is_kept(self):
        request = CODEC.lists.requests["CG_WarHighest_Hero_In"]
        body = CODEC.write(request, {"levelId": 1, "heroXYInfoList": [{"key": 7, "coordId": 2}]})
        posts = []
        with tempfile.TemporaryDirectory() as folder:
            for _ in range(2):
                self.start("veteran", pathlib.Path(folder))
                posts.append(dict(self.ask("CG_WarHighest_Wave", levelId=1))["GC_WarHighest_Wave"]["heroXYInfoList"])
                self.ask(request.name, **CODEC.read(request, body))
                self.player.save()
        self.assertEqual([[], [(7, 2)]], [[(post["key"], post["coordId"]) for post in each] for each in posts])

    def test_what_events_remember_is_taken_back(self):
        self.start("reveller")
        self.ask("CG_HappyGo_Dice")
        self.ask("CG_Show_ActivityDetail", activityId=31)
        kept = self.player.state["activities"]
        self.assertLessEqual({"throws", "exchangeDay"}, {name for each in kept.values() for name in each})
        self.player.take({"sample": "reveller", "state": {"activities": kept}})


class KeptPlayersTest(ShippedPlayer):
    """Whoever is read again has all that he had."""

    def setUp(self):
        self.folder = pathlib.Path(self.enterContext(tempfile.TemporaryDirectory()))
        self.enterContext(mock.patch.object(clock, "ahead", 0))

    def read_again(self, sample):
        """The player after another start, and what that said."""
        with contextlib.redirect_stderr(io.StringIO()) as said:
            self.start(sample, self.folder)
        return said.getvalue()

    def test_after_a_day_of_play_with_a_clock_that_goes_forth_and_back(self):
        samples, chance = Samples(CODEC), random.Random(7)
        for place, sample in enumerate(name for name in samples.players() if name == "star1" or not name.startswith("star")):
            with self.subTest(sample), contextlib.redirect_stdout(io.StringIO()):
                self.start(sample)
                self.ask("CG_Loading_Role")
                for name in sorted(kit.RULES)[place::11]:  # whatever a player can ask for, each by one of them
                    clock.ahead += chance.choice((0.5, 0.5, -0.05, 0, 2, -0.9))  # hours
                    request = CODEC.lists.requests[name]
                    self.ask(name, **CODEC.read(request, CODEC.write(request, samples.expanded(request, {FILL: True}))))
                self.player.path = self.folder / "1001.json"
                self.player.save()
                kept = read_json(self.player.path)
                self.assertEqual("", self.read_again(sample))
                self.assertEqual(kept, json.loads(self.player.text()))

    def test_with_what_an_update_has_added_to_the_state_of_his_sample_player(self):
        for sample in Samples(CODEC).players():
            with self.subTest(sample), contextlib.redirect_stdout(io.StringIO()):
                self.start(sample)
                began = json.loads(json.dumps(self.player.state))
                (self.folder / "1001.json").write_text(json.dumps({"sample": sample, "state": dict.fromkeys(began, {})}))
                self.assertEqual("", self.read_again(sample))
                self.assertEqual({topic: values.keys() for topic, values in began.items()},
                                 {topic: values.keys() for topic, values in self.player.state.items()})
                for topic in self.player.state:  # all that rules can take away stays away
                    self.player.state[topic].clear()
                self.player.save()
                self.read_again(sample)
                self.assertEqual([], [topic for topic, values in self.player.state.items() if values])

    def test_with_a_field_too_many_and_one_too_few_in_each_kind_of_record(self):
        """As after an update that has added a field to each of them, and taken one out."""
        ids = {id for _, _, id, _ in HELD}

        def each_record(message, values):
            """(its name, the names of its plain fields, the record) of this one and of all in it."""
            layout = [field for field in CODEC.lists.layout(message) if field.name in values]
            for field in (each for each in layout if each.is_record):
                for each in values[field.name] if field.is_list else [values[field.name]]:
                    yield from each_record(field.type, each)
            yield getattr(message, "name", message), [each.name for each in layout if not each.is_record and each.name not in ids], values

        for sample in "reveller", "leader":
            self.start(sample)
            self.ask("CG_Loading_Role")
            kept = json.loads(json.dumps({"sample": sample, "answers": self.player.answers, "state": self.player.state}, default=list))
            events = [(each["kind"], each["detail"]) for each in kept["state"]["activities"].values() if "detail" in each]
            records = [each for name, values in (*kept["answers"].items(), *events) for each in each_record(CODEC.lists.answers[name], values)]
            for _, plain, record in records:
                for name in plain[-1:]:
                    del record[name]
            expected = json.loads(json.dumps(kept))
            for *_, record in records:
                record["isOutdated"] = True
            (self.folder / "1001.json").write_text(json.dumps(kept))
            said = self.read_again(sample)
            with self.subTest(sample):
                self.assertEqual(set(), {name for name, *_ in records if f"{name} has no isOutdated, which is left out" not in said})
                self.assertEqual(expected, json.loads(self.player.text()))
                self.assertIn("GC_Enter_Game", dict(self.ask("CG_Loading_Role")))

    def test_what_was_won_while_the_disk_was_full_comes_whole_once_there_is_room(self):
        told = []
        for is_full in False, True:
            with self.subTest(is_full=is_full), tempfile.TemporaryDirectory() as folder:
                self.start("keeper", pathlib.Path(folder))
                self.game.is_strict = False
                login = Login(self.game.centre, self.player.uid, self.player)
                ask = lambda name, **fields: self.game.decide(login, CODEC.lists.requests[name], Record(fields), "usual")  # noqa: E731
                ask("CG_Loading_Role")
                ask("CG_War_Start", waveId=10103, isFast=0, num=1)
                if is_full:
                    in_the_way = self.player.path.with_suffix(".new")
                    in_the_way.mkdir()
                    for _ in range(2):
                        with self.assertRaises(OSError):
                            ask("CG_War_Report", warReportInfo={"waveId": 10103}, ep=1000)
                    in_the_way.rmdir()
                told.append({name for name, _ in ask("CG_War_Report", warReportInfo={"waveId": 10103}, ep=1000)})
        self.assertLessEqual({"GC_War_End", "GC_Red_Point"}, told[0])
        self.assertEqual(*told)


class PlayerFileTest(SmallWorld):
    def change(self, text):
        self.write("data/1001.json", text)
        self.player.read_at = None  # the clock of files is coarse
        said = io.StringIO()
        with contextlib.redirect_stdout(said):
            self.player.refresh()
        return said.getvalue()

    def test_mistakes_are_named_and_change_nothing(self):
        for text, mistake in (('{"state": {},}', "line 1"),
                              ("[]", "one object"),
                              ('{"answers": 5}', "answers takes a dict, not 5"),
                              ('{"answers": {"GC_Off": {}}}', "there is no answer GC_Off"),
                              ('{"answers": {"GC_Rename": 5}}', "GC_Rename takes its fields by name"),
                              ('{"answers": {"GC_Rename": {"nick": "a"}}}', "GC_Rename has no nick"),
                              ('{"answers": {"GC_Rename": {"name": 5}}}', "GC_Rename.name takes string, not 5"),
                              ('{"answers": {"GC_Loading_Role": {"roleInfoBean": {"lv": 5000000000}}}}',
                               "RoleInfoBean.lv takes int32")):
            with self.subTest(text):
                self.assertRegex(self.change(text), f"1001.json: .*{mistake}.*; going on")
                self.player.state["changed"] = text
                self.player.save()
                self.assertEqual(self.player.path.read_text(encoding="utf-8"), text)
                self.assertEqual(self.purse(), (50, 7))

    def test_a_damaged_file_neither_ends_the_game_nor_costs_the_player_anything(self):
        pay = lambda game, request: game.pay(Kind.Diamond, 0, 10)  # noqa: E731
        sign_in = lambda: self.game.centre.guest_login({"IDFA": "a lamp"}).split("&")[1]  # noqa: E731
        own = sign_in()
        self.game.centre.register({"userName": "bo", "passWord": "moth"})
        self.buy(pay)
        self.buy(pay)
        for damaged, purse in (("\0" * 99, (40, 7)), ("", (40, 7)),
                               ('{"answers": {"GC_Off": {}, "GC_Rename": {"name": "Bo"}}}', (50, 7))):
            with self.subTest(damaged), contextlib.redirect_stderr(io.StringIO()) as said:
                self.write("data/1001.json", damaged)
                self.write("data/accounts.json", "{")
                self.start()
                self.assertEqual(self.purse(), purse)
                self.assertEqual(sign_in(), own)
                self.assertIn("1001.json", said.getvalue())
                self.assertIn(damaged, [path.read_text() for path in (self.folder / "data").glob("1001.damaged*")])
        self.assertEqual(self.player.answers["GC_Rename"], {"name": "Bo"})

    def test_whoever_has_to_begin_anew_is_told_where_his_old_file_lies(self):
        news = lambda: self.game.centre.notice({"language": "10"})  # noqa: E731
        self.write("data/accounts.json", '{"bo": {"uid": 1001, "servers": [3]}}')
        sound = self.player.path.read_text()
        for name, damaged, is_lost in (("1001", "{", True), ("1001", '{"answers": {"GC_Rename": {"name": 5}}}', True),
                                       ("1001", sound.replace('"sample": "ann"', '"sample": "off"'), False), ("accounts", "[]", True)):
            with self.subTest(damaged), contextlib.redirect_stderr(io.StringIO()):
                self.write("data/1001.json", sound)
                for suffix in "json", "before":
                    self.write(f"data/{name}.{suffix}", damaged)
                self.start()
                self.assertEqual(is_lost, f"{self.folder}/data/1001." in news(), news())
                self.start()
                self.assertEqual(is_lost, "{0}" not in news() and "begin anew" in news())

    def test_a_save_that_an_older_version_put_aside_is_told_of_if_it_can_be_read(self):
        news = lambda: self.game.centre.notice({"language": "10"})  # noqa: E731
        self.write("data/accounts.json", '{"bo": {"uid": 1001, "servers": [3]}}')
        sound = self.player.path.read_text()
        for left, is_told in (("{", False), ('{"answers": {"GC_Off": {}}}', False), (sound, True)):
            with self.subTest(left):
                self.write("data/1001.damaged", left)
                for _ in range(2):  # also with the start after that
                    self.start()
                    self.assertEqual(is_told, f"{self.folder}/data/1001.damaged" in news(), news())
        (self.folder / "data/1001.damaged").unlink()
        self.assertNotIn("begin anew", news())

    def test_accounts_of_another_shape_are_those_from_before(self):
        for name in "bo", "cy":
            self.game.centre.register({"userName": name, "passWord": "moth"})
        accounts = self.folder / "data/accounts.json"
        sound = json.loads(accounts.read_text())
        for odd in (5, {}, {"uid": "1001", "servers": []}, {"uid": 1001, "servers": {}}, {"uid": 1001, "servers": [], "salt": 5}):
            with self.subTest(odd), contextlib.redirect_stderr(io.StringIO()):
                accounts.write_text(json.dumps(sound | {"bo": odd}))
                accounts.with_suffix(".before").write_text(json.dumps(sound))
                self.start()
                self.assertEqual(sound, self.game.centre.accounts)
                for path in accounts, accounts.with_suffix(".before"):
                    path.write_text(json.dumps(sound | {"bo": odd}))
                self.start()
                self.assertEqual({"cy"}, {*self.game.centre.accounts})

    def test_whoever_only_looks_at_the_title_loses_no_account(self):
        sign_in = lambda: self.game.centre.guest_login({"IDFA": "a lamp"}).split("&")[1]  # noqa: E731
        own = sign_in()
        self.game.centre.register({"userName": "bo", "passWord": "moth"})
        self.game.centre.register({"userName": "cy", "passWord": "moth"})
        accounts = self.folder / "data/accounts.json"
        for spoil in (accounts.unlink, lambda: accounts.write_text("{")):
            with contextlib.redirect_stderr(io.StringIO()):
                spoil()
                for _ in range(2):
                    self.start()
                    self.assertIn("bo", self.game.centre.accounts)
                self.assertEqual(sign_in(), own)

    def test_a_lost_file_is_the_one_before_it_and_belongs_to_nobody_new(self):
        for _ in range(2):
            self.buy(lambda game, request: game.pay(Kind.Diamond, 0, 10))
        self.player.path.unlink()
        self.start()
        self.assertEqual(self.purse(), (40, 7))
        self.assertEqual(self.game.centre.guest_login({"IDFA": "another lamp"}).split("&")[1], "1002")

    def test_an_account_that_cannot_be_kept_can_be_made_later(self):
        sign_up = lambda: self.game.centre.register({"userName": "bo", "passWord": "moth"})  # noqa: E731
        own = self.game.centre.guest_login({"IDFA": "a lamp"}).split("&")[1]
        in_the_way = self.folder / "data/accounts.new"
        in_the_way.mkdir()
        with self.assertRaises(OSError):
            sign_up()
        in_the_way.rmdir()
        bo, code = sign_up().split("&")[1:3]
        in_the_way.mkdir()
        with self.assertRaises(OSError):
            self.game.centre.bind(int(own), int(bo), code)
        in_the_way.rmdir()
        self.assertEqual(self.game.centre.guest_login({"IDFA": "a lamp"}).split("&")[1], own)
        self.assertTrue(self.game.centre.bind(int(own), int(bo), code))

    def test_a_folder_that_fails_once_stops_no_later_request(self):
        lock = self.folder / "data/lock"
        self.buy(lambda game, request: None)
        lock.unlink(missing_ok=True)
        lock.mkdir()
        with self.assertRaises(OSError), self.game.lock:
            pass
        lock.rmdir()
        self.assertTrue(self.game.lock.own.acquire(blocking=False))

    def test_two_games_on_one_folder_lose_nothing(self):
        first, own = self.game, self.player
        self.start()
        accounts = [game.centre.register({"userName": name, "passWord": "moth"}).split("&")[1]
                    for game, name in ((first, "ann"), (self.game, "bo"))]
        self.assertEqual(len({*accounts}), 2)
        self.assertEqual({*first.centre.accounts}, {"ann", "bo"})
        self.buy(lambda game, request: game.pay(Kind.Diamond, 0, 10))
        own.refresh()
        self.assertEqual(own.answers["GC_Loading_Role"]["roleResBean"]["diamond"], 40)

    def test_what_is_asked_beside_the_game_takes_nothing_back_that_was_changed_in_the_file(self):
        self.game.logins[1001] = Login(self.game.centre, 1001, self.player)
        self.player.path.write_text('{"answers": {"GC_Loading_Role": {"roleResBean": {"diamond": 900}}}}', encoding="utf-8")
        PLACES["buildFaceBook.py"](self.game, {"passportId": "1001", "fbName": "Ann"})
        self.start()
        self.assertEqual((900, "Ann"), (self.player.answers["GC_Loading_Role"]["roleResBean"]["diamond"], self.player.state["social"]["name"]))

    def test_a_file_is_written_only_when_the_game_changes_it(self):
        text = '{"answers": {"GC_Rename": {"name": "\u706f"}}}'
        self.assertEqual(self.change(text), "")
        with mock.patch.dict(kit.AT_LOGIN, clear=True):  # they complete what the shipped players' files leave out
            self.ask("CG_Loading_Role")
        self.assertEqual(self.player.path.read_text(encoding="utf-8"), text)
        self.buy(lambda game, request: game.pay(Kind.Diamond, 0, 1))
        self.assertIn("\u706f", self.player.path.read_text(encoding="utf-8"))
        self.assertIn('"diamond": 49', self.player.path.read_text(encoding="utf-8"))

    def test_what_cannot_be_kept_has_not_happened(self):
        self.game.is_strict = False
        in_the_way = self.player.path.with_suffix(".new")
        in_the_way.mkdir()
        pay = lambda game, request: game.pay(Kind.Diamond, 0, 1)  # noqa: E731
        with self.assertRaises(OSError):
            self.buy(pay)
        in_the_way.rmdir()
        self.buy(pay)  # the client asks again
        self.assertEqual(self.purse(), (49, 7))
        self.start()
        self.assertEqual(self.purse(), (49, 7))

    def test_a_rule_that_cannot_read_a_file_is_refused_once(self):
        """Or the client would ask on and on."""
        self.game.is_strict = False
        with contextlib.redirect_stderr(io.StringIO()):
            answer, = self.buy(lambda game, request: open(self.folder / "none")).values()
        self.assertEqual({"feedback": kit.NOT_POSSIBLE}, answer)

    def test_a_deleted_file_begins_anew(self):
        self.buy(lambda game, request: game.pay(Kind.Diamond, 0, 1))
        self.player.path.unlink()
        self.player.refresh()
        self.assertEqual(self.purse(), (50, 7))


if __name__ == "__main__":
    unittest.main()
