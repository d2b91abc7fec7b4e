"""The days and weeks of the server."""
import datetime
import json
import os
import pathlib
import tempfile
import time
import unittest
from unittest import mock

from fixtures import BEGINNING, CODEC, Days
import clock
import kit
from rules import campaign, club_dungeon, friends, infinite_tower, mail


class ClockTest(Days):
    def setUp(self):
        self.addCleanup(time.tzset)
        self.enterContext(mock.patch.dict(os.environ))
        super().setUp()

    def test_the_count_downs_end_with_the_day_and_the_week(self):
        """Also in the nights in which the clocks change."""
        for zone in "UTC0", "JST-9", "NST3:30", "CET-1CEST,M3.5.0,M10.5.0/3":
            os.environ["TZ"] = zone
            time.tzset()
            for date in (2027, 3, 27, 12), (2027, 3, 28, 3), (2027, 10, 30, 23), (2027, 11, 1, 4), (2027, 11, 1, 6):
                clock.ahead += (time.mktime((*date, 0, 0, 0, 0, -1)) * 1000 - clock.now()) / kit.HOUR
                for field, period in ("countDownTime", kit.this_day), ("weekCountDownTime", kit.this_week):
                    with self.subTest(zone=zone, date=date, field=field), mock.patch.object(clock, "ahead", clock.ahead):
                        left, before = dict(self.ask("CG_Sys_GetTime"))["GC_System_Time"][field], period()
                        self.pass_time(left - 60_000)  # so much may a busy machine take
                        self.assertEqual(before, period())
                        self.pass_time(120_000)
                        self.assertEqual(before + 1, period())
                        self.assertEqual(5, time.localtime(kit.now() / 1000).tm_hour, "days begin at five")

    def test_what_is_told_in_seconds_can_be_seen_after_2038(self):
        for sample, request, fields in (("veteran", "CG_Mine_LogData", {"type": 1}), ("leader", "CG_Show_DonateData", {}),
                                        ("reveller", "CG_GET_STARGIFTBAG_DATA", {})):
            with self.subTest(request), mock.patch.object(clock, "ahead", 12.5 * 365 * 24):
                self.start(sample)
                for name, values in self.ask(request, **fields):
                    CODEC.write(CODEC.lists.answers[name], values)

    def test_what_is_used_up_is_there_again_the_next_day_and_once(self):
        friend = self.player.state["friends"]["friends"][0]
        uses = {
            "a task": ("CG_TaskDaily_Reward", {"taskId": 1}),
            "a shop's limit": ("CG_Buy_Mall", {"shopId": 5, "count": 2}),
            "a stage's refill": ("CG_Reset_WaveInfo", {"waveId": 10110}),
            "the tower's restarts": ("CG_Reset_Climb", {}),
            "a friend's gift": ("CG_Friend_Operate", {"operateStateId": friends.GIVE, "roleId": friend}),
            "the free draw": ("CG_Hero_Recruit", {"recruitId": 2, "showStatus": 1, "isFree": 1, "isDiamond": 0, "systemType": 0}),
            "the free meal": ("CG_Free_Add_Physical", {}),
        }

        def granted(name, fields):
            """Whether it is, to somebody who has fought on the stage and in the tower."""
            turn = kit.Turn(self.player, None)
            campaign.today(turn)["fights"]["10110"] = 1
            infinite_tower.tower(turn)["over"] = True
            return self.granted(name, **fields)

        def often(name, fields):
            """How often the request is granted."""
            return next(count for count in range(40) if not granted(name, fields))

        self.player.answers["GC_Loading_Role"]["roleResBean"]["diamond"] = 10 ** 6
        first = {what: often(*use) for what, use in uses.items()}
        self.assertNotIn(0, first.values(), first)
        self.assertEqual(dict.fromkeys(uses, 0), {what: often(*use) for what, use in uses.items()})
        self.pass_time(kit.DAY)
        self.assertEqual(first, {what: often(*use) for what, use in uses.items()})

    def test_the_clock_of_kept_players_never_goes_back(self):
        H, D = kit.HOUR, kit.DAY
        newest, right = 500 * D, 530 * D
        for what, computers, shown in (
                ("put back a little, it waits", (newest, newest - H / 2, newest + H), (newest, newest, newest + H)),
                ("put back further, it goes on with the same days", (newest, newest - 2 * H, newest + 5 * H), (newest, newest + 22 * H, newest + 29 * H)),
                ("set right after a month ahead", (right, newest, newest + 4 * H, newest + 40 * D), (right, right, right + 4 * H, newest + 40 * D)),
                ("15 days behind for one start", (newest, newest - 15 * D, newest + 2 * D), (newest, newest, newest + 2 * D)),
                ("one that begins at zero each morning", (newest, 0, H, newest + H, newest + 3 * H),
                 (newest, newest, newest + H, newest + H, newest + 3 * H))):
            with self.subTest(what), tempfile.TemporaryDirectory() as folder:
                told = []
                for moment in computers:  # each by another start
                    steady = clock.SteadyClock(pathlib.Path(folder) / "clock.json")
                    told.append(steady.after(int(moment)))
                    steady.keep()
                self.assertEqual([round(each / H) for each in shown], [round(each / H) for each in told])

    def evenings(self, dates, kept_by_older=None):
        """Of each start, so many days after the first by the computer's clock: whether it brings the free meal, and by how many days
        the game's clock is ahead."""
        with tempfile.TemporaryDirectory() as folder:
            kept = pathlib.Path(folder) / "clock.json"
            for date in dates:
                clock.ahead = date * 24
                with mock.patch.object(clock, "steady", clock.SteadyClock(kept)):
                    self.start("newcomer", pathlib.Path(folder))
                    self.pass_time(10 * kit.MINUTE)
                    self.ask("CG_Sys_GetTime")
                    yield self.granted("CG_Free_Add_Physical"), clock.steady.days
                if kept_by_older:
                    kept.write_text(json.dumps(json.loads(kept.read_text())[:kept_by_older]))
                    kept_by_older = None

    def test_each_evening_is_a_new_day_after_a_date_that_was_ahead(self):
        self.from_noon_on()  # a meal is ready six hours after the last one
        for wrong, evenings, kept_by_older in (15, 20, None), (365, 5, 1):
            with self.subTest(wrong):
                self.assertEqual({True}, {has_meal for has_meal, _ in self.evenings([wrong, *range(1, evenings + 1)], kept_by_older)})
        hours_ahead_and_right_again = 0.8, 0  # both on the same day
        self.assertEqual([True, False, True, True, True], [has_meal for has_meal, _ in self.evenings([*hours_ahead_and_right_again, 1, 2.1, 3.2])])

    def test_a_computer_that_begins_in_2000_for_a_moment_puts_the_clock_ahead_by_a_day_at_most(self):
        empty = (datetime.datetime(2000, 1, 1) - BEGINNING) / datetime.timedelta(days=1)
        for before in [0], [15, 0]:
            with self.subTest(before):
                *_, (_, had) = self.evenings(before)
                *_, (has_meal, ahead) = self.evenings([*before, empty, 0.02, 1, 2])
                self.assertTrue(has_meal)
                self.assertLessEqual(ahead, had + 1)

    def travel(self, zone):
        os.environ["TZ"] = zone
        time.tzset()

    def test_no_day_is_lived_twice_in_another_zone(self):
        def found():
            """By a new start: the day, the week, and when each event began that the player has met."""
            with mock.patch.object(clock, "steady", clock.SteadyClock(pathlib.Path(folder) / "clock.json")):
                self.start("regular", pathlib.Path(folder))
                self.ask("CG_Sys_GetTime")
                self.player.save()
                begun = {id: each["startTime"] for id, each in self.player.state["activities"].items()}
                return {"day": clock.this_day(), "week": clock.this_week()} | begun

        for zone in "WEST-1", "EAST-11":
            with self.subTest(zone), tempfile.TemporaryDirectory() as folder:
                self.go_to_monday(4.5 * kit.HOUR)  # when the player's life begins
                found()
                for day in 6, 7, 13:  # on which events have just ended, or a week has begun
                    self.go_to_monday(5.5 * kit.HOUR + day * kit.DAY)
                    had = found()
                    self.travel(zone)
                    self.assertLessEqual(had.items(), found().items())
                    self.travel("TEST-8")

    def test_after_a_journey_west_a_fight_counts_and_no_battle_or_prize_comes_back(self):
        self.enterContext(mock.patch.object(clock, "steady", clock.SteadyClock(pathlib.Path("none"))))
        self.start("member")
        game = kit.Turn(self.player, None)
        prize = lambda: mail.more_than_before(game, "a ranking", clock.day_of(clock.now()), 1, [(kit.Kind.Diamond, 0, 5)])  # noqa: E731
        self.go_to_monday(6 * kit.HOUR)
        self.ask("CG_Sys_GetTime")
        self.assertTrue(prize())
        self.travel("WEST-1")  # where it is Sunday still
        self.assertFalse(prize())
        self.assertLessEqual(max(each["logTime"] for each in self.login("GC_Load_Club_Log_Info")["logInfoList"]), clock.now())
        self.assertTrue(self.granted("CG_WarHighest_Start", levelId=1, waveId=2020101))
        self.assertTrue(self.granted("CG_War_Report", warReportInfo={"waveId": 2020101}, ep=10))
        self.assertGreater(dict(self.ask("CG_WarHighest_Enter"))["GC_WarHighest_Enter"]["totleScore"], 0)

        self.travel("TEST-8")
        self.go_to_monday(23.5 * kit.HOUR)  # the club's battle is over
        next_one = club_dungeon.battle(game)["battle"]
        self.travel("WEST-1")
        self.assertEqual(next_one, club_dungeon.battle(game)["battle"])

    def test_a_clock_that_was_ahead_leaves_no_event_to_come(self):
        self.enterContext(mock.patch.object(clock, "steady", clock.SteadyClock(pathlib.Path("none"))))
        events = lambda: {each["activityId"] for each in self.login("GC_Show_Activity")["activityList"]}  # noqa: E731
        self.pass_time(30 * kit.DAY)
        running = events()
        self.pass_time(-30 * kit.DAY)
        self.assertEqual(running, events())

    def test_a_clock_that_is_put_back_takes_nothing(self):
        self.pass_time(3 * kit.DAY)
        before = dict(self.ask("CG_Show_Physical"))["GC_Show_Physical"]["physicalInfo"]["physical"]
        self.ask("CG_Get_On_Hook_Reward", rewardType=0)
        self.pass_time(-2 * kit.DAY)
        self.assertLessEqual(before, dict(self.ask("CG_Show_Physical"))["GC_Show_Physical"]["physicalInfo"]["physical"])
        self.pass_time(kit.HOUR)
        self.assertIn("GC_Get_On_Hook_Reward", dict(self.ask("CG_Get_On_Hook_Reward", rewardType=0)))


if __name__ == "__main__":
    unittest.main()
