"""What a player has been told outlives a server that is killed at any moment."""
import json
import os
import pathlib
import random
import signal
import tempfile
import time
import unittest
from unittest import mock

from fixtures import ShippedPlayer
import clock
from login_centre import HOME

KILLS = 4  # of each kind
GEMS, STAGE = 2, 10103  # a product and a won stage


class KillsTest(ShippedPlayer):
    def setUp(self):
        self.enterContext(mock.patch.object(clock, "ahead", 0))
        self.folder = pathlib.Path(self.enterContext(tempfile.TemporaryDirectory()))

    def told_before_a_kill(self, act):
        """What act() has returned last in a copy of this process, which does it again and again."""
        reading, writing = os.pipe()
        playing = os.fork()
        if not playing:
            try:
                self.start("veteran", self.folder)
                while True:
                    os.write(writing, json.dumps(act()).encode() + b"\n")
            finally:
                os._exit(1)
        os.close(writing)
        with open(reading) as told:
            last = told.readline()
            time.sleep(random.uniform(0, 0.05))
            os.kill(playing, signal.SIGKILL)
            os.waitpid(playing, 0)
            last = [last, *told][-1]
        self.start("veteran", self.folder)
        return json.loads(last)

    def has(self):
        role = self.player.answers["GC_Loading_Role"]
        stars = self.player.state["campaign"]["stars"]
        return [role["roleResBean"]["diamond"], role["roleResBean"]["gold"], role["roleInfoBean"]["vipIntegral"], sum(stars.values())]

    def test_in_a_purchase_and_at_the_end_of_a_fight(self):
        def buy():
            self.assertTrue(self.granted("CG_Charge_Direct", chargeId=GEMS))
            return self.has()

        def win():
            self.assertTrue(self.granted("CG_War_Start", waveId=STAGE, isFast=0, num=1))
            self.assertTrue(self.granted("CG_War_Report", warReportInfo={"waveId": STAGE}, ep=1000))
            return self.has()

        for act in [buy, win] * KILLS:
            clock.ahead += 24  # hours, in which stamina comes back
            told = self.told_before_a_kill(act)
            self.assertTrue(all(now >= then for now, then in zip(self.has(), told, strict=True)), (act.__name__, told, self.has()))

    def test_while_accounts_are_made_bound_and_changed(self):
        players = {}  # by account: the id that its owner was told

        def change():
            centre, name = self.game.centre, f"lantern{time.monotonic_ns()}"
            guest, code = centre.guest_login({"IDFA": name}).split("&")[1:3]
            self.assertEqual((0, True), centre.admit(int(guest), code, HOME))
            account, code = centre.register({"userName": name, "passWord": "moth"}).split("&")[1:3]
            self.assertTrue(centre.bind(int(guest), int(account), code))
            return name, guest

        for _ in range(KILLS):
            name, id = self.told_before_a_kill(change)
            players[name] = id
            for name, id in players.items():
                self.assertEqual(["0", id], self.game.centre.login({"userName": name, "passWord": "moth"}).split("&")[:2])


if __name__ == "__main__":
    unittest.main()
