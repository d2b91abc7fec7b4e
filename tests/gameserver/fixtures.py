"""What the tests of the local server share: import it first, since it also finds the server's modules."""
import datetime
import json
import os
import pathlib
import sys
import tempfile
import time
import types
import unittest
from unittest import mock

sys.dont_write_bytecode = True
# They begin at one moment, whenever and wherever they run; tests/support/moment.cpp does the same for the game's.
os.environ["TZ"] = "TEST-8"
time.tzset()
BEGINNING = datetime.datetime.fromisoformat(os.environ.get("TEST_MOMENT", "2026-11-11 12:00"))
os.environ["CLOCK_AHEAD"] = str(round(BEGINNING.timestamp() - time.time()))
SERVER = pathlib.Path(__file__).resolve().parents[2] / "tools/gameserver"
sys.path.insert(0, str(SERVER))
import clock  # noqa: E402
import kit  # noqa: E402
from fields import Codec  # noqa: E402
from game import Game, Login  # noqa: E402
from game_tables import Record  # noqa: E402
from player import HELD, Accounts  # noqa: E402
from samples import Samples  # noqa: E402

# Their clock stands still unless they put it ahead, so that a test sees the same however long it takes.
STANDING = BEGINNING.timestamp() - int(os.environ["CLOCK_AHEAD"])
clock.time = types.SimpleNamespace(time=lambda: STANDING, strftime=time.strftime, localtime=time.localtime)
CODEC = Codec()
kit.load_rules(CODEC.lists)  # before a test hides any of them


def changes(before, now):
    """What differs in two answers of belongings()."""
    return {thing: now.get(thing, 0) - before.get(thing, 0) for thing in now.keys() | before.keys()
            if now.get(thing, 0) != before.get(thing, 0)}


class ShippedPlayer(unittest.TestCase):
    signed_in = None

    def from_noon_on(self):
        """For tests that count their hours from it, at whatever moment all begin."""
        until_noon = -(clock.now() - clock.moment_of(datetime.datetime.fromtimestamp(clock.now() / 1000).toordinal(), 12)) % clock.DAY
        self.enterContext(mock.patch.object(clock, "BEGINS_AHEAD", clock.BEGINS_AHEAD + until_noon // 1000))

    def start(self, sample, folder=None):
        self.game = Game(CODEC, Accounts(Samples(CODEC), sample, folder), None)
        self.game.is_strict = True
        self.player = self.game.accounts.player(1001)

    def ask(self, name, /, **fields):
        """On a new login, which takes over what the last one knows of the heroes: weighing all of them takes longer than most requests."""
        before, self.signed_in = self.signed_in, Login(self.game.centre, self.player.uid, self.player)
        if before and before.player is self.player:
            self.signed_in.company = before.company
        return self.game.decide(self.signed_in, CODEC.lists.requests[name], Record(fields), "usual")

    def granted(self, name, /, **fields):
        return all(values.get("feedback", 1000) == 1000 for _, values in self.ask(name, **fields) if values)

    def login(self, answer):
        return dict(self.ask("CG_Loading_Role"))[answer]

    def gold(self):
        return self.login("GC_Loading_Role")["roleResBean"]["gold"]

    def belongings(self):
        """How much of each thing the player has, by its id or by the name of its currency."""
        answers = self.player.answers
        things = dict(answers["GC_Loading_Role"]["roleResBean"])
        for answer, held, id, _ in HELD:
            for each in answers.get(answer, {}).get(held, []):
                things[each[id]] = things.get(each[id], 0) + each.get("count", 1)
        return things

    def letters(self, title):
        return [each["title"] for each in self.player.answers.get("GC_Get_Email_List", {}).get("getEmailList", [])].count(title)


class Days(ShippedPlayer):
    """The veteran, on a server whose clock can be put ahead. It stands still otherwise: a round or a wait that ends between
    two questions would make a test fail now and then."""

    def setUp(self):
        self.enterContext(mock.patch.object(clock, "ahead", 0))
        moment = time.time()
        self.enterContext(mock.patch.object(clock.time, "time", lambda: moment))
        self.start("veteran")

    def pass_time(self, milliseconds):
        clock.ahead += milliseconds / 3_600_000

    def go_to_monday(self, time):
        """So long after the midnight with which the first Monday after the tests' beginning begins."""
        clock.ahead = 0
        monday = (datetime.datetime.fromtimestamp(clock.now() / 1000).toordinal() + 6) // 7 * 7 + 1
        self.pass_time(clock.moment_of(monday, 0) + time - clock.now())

    def stay(self):
        """What a client hears that is signed in and asks for the time now and then."""
        login = Login(self.game.centre, self.player.uid, self.player)
        login.dots = {(0, 0): 0}
        return self.game.decide(login, CODEC.lists.requests["CG_Sys_GetTime"], Record({}), "usual")


class SmallWorld(unittest.TestCase):
    FILES = {
        "players/common/z.json": {"order": 0, "login": ["GC_Loading_Role"]},
        "players/common/mail.json": {"login": ["GC_Get_Email_List"]},
        "players/ann/role.json": {"answers": {"GC_Loading_Role": {"roleResBean": {"diamond": 50}}}},
        "players/ann/shop.json": {"answers": {"GC_Loading_Role": {"roleResBean": {"gold": 7}},
                                              "GC_Show_ItemBagInfo_List": {}}},
        "answers/shop.json": {"GC_Show_MysteryShop": {"freecdTime": "now+1h-30m"},
                              "GC_Show_ActivityDetail": {"endTime": "now+1h-30m"},
                              "GC_MysteryShop_List": {"MysteryShopInfoList": 5}},
    }

    def setUp(self):
        self.enterContext(mock.patch.dict(kit.DOTS, clear=True))  # they read the shipped players' topics
        self.folder = pathlib.Path(self.enterContext(tempfile.TemporaryDirectory()))
        for name, content in self.FILES.items():
            self.write(name, json.dumps(content))
        self.start()

    def write(self, name, text):
        (self.folder / name).parent.mkdir(parents=True, exist_ok=True)
        (self.folder / name).write_text(text, encoding="utf-8")

    def start(self, uid=1001):
        self.samples = Samples(CODEC, self.folder)
        self.game = Game(CODEC, Accounts(self.samples, "ann", self.folder / "data"), None)
        self.game.is_strict = True
        self.player = self.game.accounts.player(uid)

    def ask(self, name, manner="usual", **fields):
        return dict(self.game.decide(Login(self.game.centre, self.player.uid, self.player), CODEC.lists.requests[name], Record(fields), manner))

    def buy(self, rule):
        with mock.patch.dict(kit.RULES, CG_Buy_MysteryShop=rule):
            return self.ask("CG_Buy_MysteryShop", shopId=3)

    def purse(self):
        amounts = self.player.answers["GC_Loading_Role"]["roleResBean"]
        return amounts["diamond"], amounts["gold"]
