"""The thief hunt."""
import unittest

from fixtures import Days
import kit
from game_tables import table
from rules import thief_hunt


class ThiefHuntTest(Days):
    def test_loot_for_money_is_listed_as_sold_at_once(self):
        LOOT, PRODUCT = 407, 4631
        self.start("reveller")
        self.ask("CG_Loading_Role")
        self.ask("CG_Tumbling_Choose_Team_ILR")
        hunt = self.player.state["thief_hunt"]
        hunt["dealt"][str(hunt["team"])] = 10 ** 7  # damage enough for all loot
        product = next(row.ID for row in table("ChargeTemplateVO").rows if row.statusID == PRODUCT)
        sold = dict(self.ask("CG_Charge_Direct", chargeId=product))["GC_Tumbling_Shop_Show_ILR"]["tumblingShopList"]
        self.assertIn({"shopId": LOOT, "buyCount": 1}, sold)

    def test_an_item_for_an_unknown_team_stays_unused(self):
        self.start("reveller")
        self.ask("CG_Loading_Role")
        self.ask("CG_Tumbling_Choose_Team_ILR")
        self.assertFalse(self.granted("CG_Tumbling_Item_ILR", teamId=9, bossId=1, itemId=thief_hunt.PEBBLES))

    def test_items_change_what_whole_teams_do(self):
        self.start("reveller")
        self.ask("CG_Loading_Role")
        own = dict(self.ask("CG_Tumbling_Choose_Team_ILR"))["GC_Tumbling_Choose_Team_ILR"]["teamId"]
        other = next(team for team in thief_hunt.teams() if team != own)

        def damage():
            ranked = dict(self.ask("CG_Tumbling_TeamRank_ILR"))["GC_Tumbling_TeamRank_ILR"]["tumblingTeamRankList"]
            return {each["teamId"]: each["totlehurt"] for each in ranked}

        before, (activity, _) = damage(), thief_hunt.hunting(kit.Turn(self.player, None))
        for team, item in (own, thief_hunt.DRUM), (other, thief_hunt.PEBBLES):
            thief, _ = thief_hunt.chased(kit.Turn(self.player, None), activity, team)
            self.assertTrue(self.granted("CG_Tumbling_Item_ILR", teamId=team, bossId=thief, itemId=item))
        changed = {team: hurt - before[team] for team, hurt in damage().items() if hurt != before[team]}
        self.assertEqual({own: thief_hunt.pace(activity, own) // 10, other: -thief_hunt.pace(activity, other) // 20}, changed)

    def test_each_hunt_has_another_favourite_and_is_drawn_for_anew(self):
        self.start("reveller")
        self.ask("CG_Loading_Role")
        drawn, first = set(), set()
        for _ in range(12):
            self.player.state["activities"][str(thief_hunt.EVENT)].update(startTime=kit.now() - kit.DAY, endTime=kit.now() + kit.DAY)
            drawn.add(dict(self.ask("CG_Tumbling_Choose_Team_ILR"))["GC_Tumbling_Choose_Team_ILR"]["teamId"])
            turn = kit.Turn(self.player, None)
            first.add(thief_hunt.by_damage(turn, thief_hunt.hunting(turn)[0])[0])
            self.pass_time(9 * kit.DAY)
        self.assertGreater(min(len(drawn), len(first)), 2)

    def test_chosen_loot_is_drawn_in_the_next_hunt_too(self):
        self.start("reveller")
        self.ask("CG_Loading_Role")
        self.ask("CG_Tumbling_Choose_Team_ILR")
        self.ask("CG_Tumbling_Jackpot_ILR", rewardTrench=1, activityItemId=2)
        self.player.state["activities"][str(thief_hunt.EVENT)]["renews"] = True
        self.pass_time(7 * kit.DAY)
        hunt = dict(self.ask("CG_Show_Tumbling_Activity_ILR"))["GC_Show_Tumbling_Activity_ILR"]
        self.assertEqual((0, "2"), (hunt["teamId"], hunt["activityItemList"][0]["param"]))

    def test_each_further_day_begins_with_fresh_legs(self):
        self.start("reveller")
        self.ask("CG_Loading_Role")
        self.player.state["activities"][str(thief_hunt.EVENT)].update(startTime=kit.now(), endTime=kit.now() + 6 * kit.DAY)
        self.ask("CG_Tumbling_Choose_Team_ILR")
        at_work = []
        for _ in range(4):  # noon and midnight of two days
            teams = dict(self.ask("CG_Show_Tumbling_Boss_ILR"))["GC_Show_Tumbling_Boss_ILR"]["tumblingTeamDataList"]
            at_work.append(sum(buff["buffId"] == thief_hunt.FRESH_LEGS
                               for team in teams for buff in team["tumblingBossDataList"][0]["tumblingBuffDataList"]))
            self.pass_time(kit.DAY // 2)
        self.assertEqual([0, 0, len(thief_hunt.teams()), 0], at_work)

    def test_pebbles_of_other_teams_weaken_hits_for_half_an_hour_and_are_news(self):
        self.start("reveller")
        self.ask("CG_Loading_Role")
        self.player.state["activities"][str(thief_hunt.EVENT)].update(startTime=kit.now(), endTime=kit.now() + 6 * kit.DAY)
        own = dict(self.ask("CG_Tumbling_Choose_Team_ILR"))["GC_Tumbling_Choose_Team_ILR"]["teamId"]
        self.player.state["thief_hunt"]["dealt"][str(own)] = 10 ** 7  # the last thief, who is never caught
        before = times = 0
        for _ in range(48):
            self.pass_time(30 * kit.MINUTE)
            turn = kit.Turn(self.player, None)
            activity, state = thief_hunt.hunting(turn)
            weakened = {team for team in thief_hunt.teams()
                        if thief_hunt.factor(turn, state, team, thief_hunt.chased(turn, activity, team)[0]) < kit.WHOLE}
            news = dict(self.ask("CG_Tumbling_FightRecord_ILR"))["GC_Tumbling_FightRecord_ILR"]["fightRecordList"]
            thrown = [each["bossId"] for each in news if each["operationType"] == thief_hunt.WARNED]
            self.assertEqual({own} if len(thrown) > before else set(), weakened)
            self.assertNotIn(own, thrown)
            times, before = times + bool(weakened), len(thrown)
        self.assertGreater(times, 3)

    def test_the_news_tell_who_has_caught_a_thief(self):
        self.start("reveller")
        self.ask("CG_Loading_Role")
        self.player.state["activities"][str(thief_hunt.EVENT)].update(startTime=kit.now(), endTime=kit.now() + 6 * kit.DAY)
        self.ask("CG_Tumbling_Choose_Team_ILR")
        told = {}
        for _ in range(5 * 24):
            self.pass_time(kit.HOUR)
            for each in dict(self.ask("CG_Tumbling_FightRecord_ILR"))["GC_Tumbling_FightRecord_ILR"]["fightRecordList"]:
                if each["operationType"] == thief_hunt.CAUGHT:
                    told.setdefault(each["bossId"], set()).add(each["roleName"])
        self.assertEqual([1, 1, 1], [len(told.get(thief, ())) for thief in (1, 2, 3)])

    def hunt(self, team, draws):
        """A whole one, with this number of draws for gems on each day. Returns the player's places, and the thieves who were caught."""
        self.start("reveller")
        self.ask("CG_Loading_Role")
        self.player.answers["GC_Loading_Role"]["roleResBean"]["diamond"] = 10 ** 6
        activity = self.player.state["activities"][str(thief_hunt.EVENT)]
        activity.update(startTime=kit.now(), endTime=kit.now() + 6 * kit.DAY)
        self.ask("CG_Tumbling_Choose_Team_ILR")
        self.player.state["thief_hunt"]["team"], places = team, set()
        for day in range(1, 7):
            for count in [1] + draws // 20 * [20]:
                self.assertTrue(self.granted("CG_Tumbling_Draw_ILR", count=count))
            for thief in [*table("TumblingBossTemplateVO")] * kit.constants().tumblingBossAttackFrequencyDay:
                self.ask("CG_Tumbling_Fight_ILR", bossId=thief)  # only one of them is chased
            self.pass_time(kit.DAY - thief_hunt.COUNTING)
            places.add(dict(self.ask("CG_Tumbling_RoleRank_ILR", teamId=team, dayId=day))["GC_Tumbling_RoleRank_ILR"]["myRank"])
            self.pass_time(thief_hunt.COUNTING * (day < 6))
        turn = kit.Turn(self.player, None)
        activity, state = thief_hunt.hunting(turn)
        return places, [thief for thief in table("TumblingBossTemplateVO") if thief_hunt.is_caught(turn, activity, state, thief)]

    def test_free_draws_are_enough_for_all_loot_and_many_for_the_first_place(self):
        for team in thief_hunt.teams():
            places, caught = self.hunt(team, draws=0)
            self.assertEqual(4, len(caught), team)
            self.assertLessEqual(places, set(range(11, 21)), "whose prizes are alike")
        for draws, expected in (20, range(4, 11)), (60, [1]):
            self.assertLessEqual(self.hunt(1, draws)[0], set(expected), draws)


if __name__ == "__main__":
    unittest.main()
