"""Races for places."""
import unittest
from unittest import mock

from fixtures import Days, Login
import clock
import kit
from rules import event_rankings, event_rankings_gold, role
from rules.people import population


class RacesTest(Days):
    def test_a_player_has_the_same_points_at_home_and_among_all_towns(self):
        def points(ranking):
            entries = dict(self.ask(f"CG_{ranking}", transactionId=1))[f"GC_{ranking}"]["recruitRankList"]
            return {entry["roleKey"]: entry["score"] for entry in entries}

        self.start("reveller")
        self.ask("CG_Loading_Role")
        self.pass_time(4 * kit.DAY)
        home, towns = points("Show_CrossRecruit_Info"), points("Show_CrossRecruit_ServerRankInfo")
        both = home.keys() & towns.keys()
        self.assertTrue(both)
        self.assertEqual({key: home[key] for key in both}, {key: towns[key] for key in both})
        self.assertGreater(max(towns.values()), max(home.values()))

    def test_a_race_counts_from_its_beginning_and_not_from_the_first_look(self):
        self.start("patron")
        self.ask("CG_Loading_Role")
        race = self.start_race()
        self.assertTrue(self.granted("CG_Hero_Recruit", recruitId=5, isFree=0, isDiamond=1, showStatus=0))
        self.assertEqual(10 * kit.constants()["recruitGetPoints"], event_rankings.points(kit.Turn(self.player, None), race))

    def test_a_race_takes_more_than_the_free_recruits_of_a_few_days_for_a_prize(self):
        self.start("patron")
        self.ask("CG_Loading_Role")
        turn, race = kit.Turn(self.player, Login(self.game.centre, self.player.uid, self.player)), self.start_race()
        race.update(startTime=kit.now() - 5 * kit.DAY, endTime=kit.now())
        for recruits, letters in (1, 0), (5, 0), (10, 1):
            with mock.patch.object(event_rankings, "points", return_value=recruits * kit.constants()["recruitGetPoints"]):
                before = self.mails("Race_Mail")
                event_rankings.send_prizes(turn, race)
                self.assertEqual(letters, self.mails("Race_Mail") - before, recruits)

    def test_every_other_race_is_one_of_wishes(self):
        self.start("regular")
        self.pass_time(35 * kit.DAY)
        for param, title in ("1", ""), ("3", "recruitTips3"), ("1", ""):
            turn = kit.Turn(self.player, Login(self.game.centre, self.player.uid, self.player))
            race = event_rankings.activities.of_type(turn, event_rankings.RECRUITS)
            self.assertEqual((param, title), (race["param"], race["activityName"]))
            for request in ("CG_Hero_Recruit", {"recruitId": 2, "isDiamond": 1}), ("CG_Vow_Luck_Draw", {"count": 10}):
                self.assertTrue(self.granted(request[0], **{"isFree": 0, "showStatus": 0} | request[1]))
            counted = 10 * kit.constants()["recruitGetPoints3"] if param == "3" else kit.constants()["recruitGetPoints"]
            self.assertEqual(counted, event_rankings.points(turn, race))
            self.pass_time(35 * kit.DAY)

    def mails(self, content):
        return [each["content"] for each in self.player.answers["GC_Get_Email_List"]["getEmailList"]].count(content)

    def start_race(self):
        """Begins one at this moment."""
        race = {"activityId": 473, "type": 473, "startTime": kit.now() - 1, "endTime": kit.now() + kit.DAY}
        self.player.state["activities"]["473"] = race
        return race

    def test_strength_that_was_reached_once_is_rewarded_though_the_team_is_weaker_now(self):
        self.start("reveller")
        self.ask("CG_Loading_Role")
        steps = lambda: {each["activityItemId"]: each["rewardState"] for each in dict(self.ask(
            "CG_Show_ActivityDetail", activityId=437))["GC_Show_ActivityDetail"]["activityItemBeanList"] if ":" in each["progress"]}
        reached = steps()
        self.assertIn(1, reached.values())
        with mock.patch.object(event_rankings.formation, "power", return_value=1):
            self.assertEqual(reached, steps())

    def test_a_race_from_before_statues_counted_costs_nobody_his_place(self):
        self.start("reveller")
        self.ask("CG_Loading_Role")
        turn = kit.Turn(self.player, Login(self.game.centre, self.player.uid, self.player))
        race = event_rankings.activities.of_type(turn, event_rankings.POWER)
        with mock.patch.object(event_rankings.rankings, "place", return_value=40):
            self.player.state["helpers_count"]["since"] = race["startTime"] + 1
            for began, expected in (race["startTime"], event_rankings.place_alone(turn, event_rankings.POWER)), (kit.now() + 1, 40):
                self.assertEqual(expected, event_rankings.own_place(turn, race | {"startTime": began}))

    def test_a_race_that_is_under_way_keeps_its_runners(self):
        LEVELS = 2
        for had_begun in False, True:
            self.start("reveller")
            if had_begun:  # in a world from before the places were those of an arena
                self.player.state["helpers_count"] = {"since": kit.now() - kit.DAY}
            self.ask("CG_Loading_Role")
            listed = {each["roleKey"] for each in dict(self.ask("CG_Show_Rank", rankType=LEVELS))["GC_Show_Rank"]["rankInfoList"]}
            self.assertEqual(had_begun, len(population.neighbours(kit.Turn(self.player, None)).keys() - listed) < 2)

    def test_whoever_has_no_line_up_can_look_at_races_and_buy(self):
        self.start("reveller")
        self.player.answers["GC_HeroDetailedList_Show"]["showHeroDetailedList"] = []
        self.ask("CG_Loading_Role")
        festival = dict(self.ask("CG_Show_ActivityDetail", activityId=event_rankings.FESTIVAL))
        self.assertEqual(0, festival["GC_Show_Thunder_GodDetail"]["myRank"]["rankIndex"])
        self.assertTrue(self.granted("CG_Charge_Direct", chargeId=1))

    def test_gems_of_the_day_count_before_the_golden_list_was_opened(self):
        self.start("reveller")
        self.ask("CG_Sys_GetTime")
        self.ask("CG_Charge_Direct", chargeId=3)
        of_day, of_event = (dict(self.ask("CG_Show_Caton_Data", type=type))["GC_Show_Caton_Data"] for type in (1, 5))
        self.assertGreater(of_day["value"], 0)
        self.assertLessEqual(of_day["lastTime"], 86_400_000)
        self.assertGreater(of_event["lastTime"], of_day["lastTime"])

    def test_gems_that_have_come_back_count_for_the_golden_list_once(self):
        self.start("reveller")
        self.ask("CG_Sys_GetTime")
        turn, counted = kit.Turn(self.player, None), []
        for _ in range(2):  # the same hundred is put into gear each day
            role.invest(turn, kit.Kind.Diamond, 0, 100)
            role.take_back_spending(turn, 100)
            turn.pay(kit.Kind.Diamond, 0, 5)
            counted.append(dict(self.ask("CG_Show_Caton_Data", type=2))["GC_Show_Caton_Data"]["value"])
            self.pass_time(kit.DAY)
            self.ask("CG_Sys_GetTime")
        self.assertEqual([105, 5], counted)

    def test_the_golden_lists_of_a_day_and_of_the_event_tell_of_the_same_gems(self):
        def gems(*types):
            return {each["uid"]: each["value"] for type in types for each in dict(self.ask("CG_Show_Caton_Data", type=type))["GC_Show_Caton_Data"]["list"]}
        self.start("reveller")
        self.ask("CG_Sys_GetTime")
        for day in range(3):
            with self.subTest(day=day):
                of_event, of_day = gems(6, 7, 8), gems(2)
                self.assertLessEqual({key for key, value in of_day.items() if value >= 800}, of_event.keys())
                self.assertEqual([], [key for key in of_event.keys() & of_day.keys() if of_day[key] > of_event[key]])
            self.pass_time(kit.DAY)
            self.ask("CG_Sys_GetTime")

    def test_each_of_the_golden_lists_letters_says_for_which_list_it_is(self):
        self.start("reveller")
        self.ask("CG_Sys_GetTime")
        turn = kit.Turn(self.player, None)
        self.player.state["bought"] = {"gems": 30_000}
        role.note_spending(turn, 30_000)
        end = event_rankings_gold.event(turn)["endTime"]
        while clock.now() <= end:
            self.pass_time(kit.DAY)
            self.ask("CG_Sys_GetTime")
        told = {(each["title"], each["content"]) for each in self.player.answers["GC_Get_Email_List"]["getEmailList"]
                if each["content"].startswith("GoldList_")}
        self.assertEqual({("GoldListRanking_Charge", "GoldList_Mail"), ("GoldListRanking_Consume", "GoldList_Mail"),
                          ("GoldListRanking_Charge", "GoldList_MailEnd"), ("GoldListRanking_Consume", "GoldList_MailEnd")}, told)

    def test_the_golden_list_rewards_a_day_with_less_than_was_spent_on_it(self):
        def listed():
            return dict(self.ask("CG_Show_Caton_Data", type=2))["GC_Show_Caton_Data"]
        self.from_noon_on()
        self.start("reveller")
        self.ask("CG_Sys_GetTime")
        self.pass_time(clock.until_day(kit.this_day() + 1) - 1)
        last = listed()["list"][-1]["value"]  # of the one who is in the last place otherwise
        self.assertIn(last, range(150, 600))
        for gems, letters in (1, 0), (last - 50, 0), (last + 50, 1):
            clock.ahead = 0
            self.start("reveller")
            self.ask("CG_Sys_GetTime")
            role.note_spending(kit.Turn(self.player, None), gems)
            self.assertEqual((gems, 20), (listed()["value"], len(listed()["list"])))
            self.pass_time(kit.DAY)
            self.ask("CG_Sys_GetTime")
            self.assertEqual(letters, self.letters("GoldListRanking_Consume"), gems)


if __name__ == "__main__":
    unittest.main()
