"""The dots that the server lights."""
import unittest
from unittest import mock

from fixtures import CODEC, Days, Login, Record
import clock
import kit
from game_tables import table
from rules import (activities, activities_goals, activities_packs, arena, battle_passes, campaign_garrisons, competition, event_rankings, friends, golden_eggs,
                   happy_go, hero_events, labyrinth, offerings, offers, pantheon, plane_war, rankings, ruri_chess, sharing, shop_gold_workshop, small_events,
                   team_fights, treasure_search, twin_towers)


class DotsTest(Days):
    def test_a_login_ends_with_all_dots_and_tells_of_none_before(self):
        MAIL = 5
        self.ask("CG_Receive_All_Annex")
        self.pass_time(kit.DAY)
        sent = [fields["redPointsList"] for name, fields in self.ask("CG_Loading_Role") if name == "GC_Red_Point"]
        self.assertEqual([[1]], [[dot["isLight"] for dot in dots if dot["type"] == MAIL] for dots in sent])

    def lit(self, kind, part=0):
        dots = dict(self.ask("CG_Red_Point"))["GC_Red_Point"]["redPointsList"]
        return next(dot["isLight"] for dot in dots if (dot["type"], dot["param1"]) == (kind, part))

    def test_what_is_free_lights_its_event_until_it_is_taken(self):
        self.from_noon_on()  # the stars' next gift comes in the evening
        self.start("reveller")
        self.ask("CG_Show_Egg_Data")
        for kind, *steps in ((golden_eggs.DOT, *[("CG_Egg_Frenzy", {"seat": seat}) for seat in (1, 2, 3, 4)], ("CG_Egg_Score_Award", {})),
                             (happy_go.DOT, *[("CG_HappyGo_Dice", {})] * 4),
                             (small_events.ENVELOPE_DOT, ("CG_GET_STARGIFTBAG", {"itemId": small_events.GIFTS[0]})),
                             (offerings.FREE_DOT, ("CG_Worship", {}), ("CG_Ballot", {"times": 1})),
                             (pantheon.DOT, ("CG_Draw_Part", {"num": 1}), ("CG_Draw_Part", {"num": 10})),
                             (shop_gold_workshop.DOT, ("CG_Receive_Goldmetallurgy", {"type": shop_gold_workshop.FREE}))):
            with self.subTest(kind), mock.patch("random.randint", return_value=1):
                for name, fields in steps:
                    self.assertTrue(self.lit(kind), name)
                    self.assertTrue(self.granted(name, **fields))
                self.assertFalse(self.lit(kind))

    def test_a_rankings_target_that_only_the_player_has_reached_is_lit(self):
        TOWER = 38
        targets = table("RankTaskRewardsTemplateVO").where(type=TOWER)
        highest = max(targets, key=lambda row: row.minScore)
        self.ask("CG_Loading_Role")
        self.player.state["rank_tasks"] = {"taken": [row.ID for row in targets if row is not highest]}
        self.assertFalse(self.lit(rankings.DOTS[TOWER]))
        self.player.state["climbing_tower"] = {"layer": highest.minScore + 1}
        self.assertTrue(self.lit(rankings.DOTS[TOWER]))
        self.assertTrue(self.granted("CG_Rank_Task_Receive", taskId=highest.ID, rankType=TOWER))
        self.assertFalse(self.lit(rankings.DOTS[TOWER]))

    def test_the_expeditions_targets_light_its_own_rankings_and_not_those_of_the_city(self):
        taken = [row.ID for row in table("RankTaskRewardsTemplateVO").rows if row.type != rankings.EXPEDITION]
        self.ask("CG_Loading_Role")
        self.player.state["rank_tasks"] = {"taken": taken}
        self.assertEqual((1, 0), (self.lit(rankings.DOTS[rankings.EXPEDITION]), self.lit(rankings.DOT)))
        for row in table("RankTaskRewardsTemplateVO").where(type=rankings.EXPEDITION):
            self.ask("CG_Rank_Task_Receive", taskId=row.ID, rankType=row.type)
        self.assertFalse(self.lit(rankings.DOTS[rankings.EXPEDITION]))

    def test_a_part_that_is_gone_goes_out(self):
        LOGINS = 24  # an event that ends within the hour
        self.start("reveller")
        login = Login(self.game.centre, self.player.uid, self.player)

        def told(request):
            answers = dict(self.game.decide(login, CODEC.lists.requests[request], Record({}), "usual"))
            return {(dot["type"], dot["param1"]): dot["isLight"] for dot in answers["GC_Red_Point"]["redPointsList"]}

        self.assertEqual(1, told("CG_Loading_Role")[activities_goals.CENTRE_DOT, LOGINS])
        self.pass_time(kit.HOUR)
        self.assertEqual(0, told("CG_Sys_GetTime")[activities_goals.CENTRE_DOT, LOGINS])

    def test_a_dot_is_asked_again_once_what_it_goes_by_has_changed_and_after_a_while(self):
        DOT, asked = 99_999, []

        def is_lit(game):
            asked.append(game.state("lamp").get("on", False))
            return asked[-1]
        with mock.patch.dict(kit.DOTS, {DOT: is_lit}):
            login = Login(self.game.centre, self.player.uid, self.player)

            def told(request):
                answers = dict(self.game.decide(login, CODEC.lists.requests[request], Record({}), "usual"))
                return [dot["isLight"] for dot in answers.get("GC_Red_Point", {}).get("redPointsList", []) if dot["type"] == DOT]
            told("CG_Loading_Role")
            self.assertEqual([], told("CG_Show_MysteryShop"))
            asked.clear()
            self.assertEqual([], told("CG_Show_MysteryShop"))
            self.assertEqual([], asked)
            self.player.state["lamp"] = {"on": True}
            self.assertEqual([1], told("CG_Show_MysteryShop"))
            asked.clear()
            self.pass_time(kit.MINUTE)
            told("CG_Show_MysteryShop")
            self.assertEqual([True], asked)

    def test_the_large_box_of_the_hero_gifts_lights_its_event(self):
        self.start("host")
        product = kit.table("ChargeTemplateVO").where(statusID=kit.constants().heroSendGiftStatusId)[0].ID
        for _ in range(hero_events.GIFTS - 2):  # two were opened before
            self.assertFalse(self.lit(hero_events.BOX_DOT))
            self.ask("CG_Charge_Direct", chargeId=product)
        self.assertTrue(self.lit(hero_events.BOX_DOT))
        self.assertTrue(self.granted("CG_Get_Hero_Gift_Award"))
        self.assertFalse(self.lit(hero_events.BOX_DOT))

    def test_a_box_that_was_paid_for_lights_the_flash_offers(self):
        self.start("reveller")
        self.assertFalse(self.lit(offers.FLASH_DOT))
        self.ask("CG_Charge_Direct", chargeId=next(row.ID for row in kit.table("ChargeTemplateVO").rows if 1 < row.chargeRmb < 5))
        self.assertTrue(self.lit(offers.FLASH_DOT))
        self.assertTrue(self.granted("CG_Activity_GetReward", activityType=offers.FLASH, activityItemId=activities.ALL))
        self.assertFalse(self.lit(offers.FLASH_DOT))

    def test_a_closed_mode_lights_nothing(self):
        for kind in (team_fights.DOT, plane_war.DOT):
            self.start("veteran")
            self.assertTrue(self.lit(kind))
            self.start("keeper")
            self.assertFalse(self.lit(kind))

    def test_a_deed_can_be_posted_once_it_is_done(self):
        self.start("newcomer")
        self.assertFalse(self.granted("CG_Share", shareid=1))
        self.player.answers["GC_Loading_Role"]["roleInfoBean"]["lv"] = 10
        self.ask("CG_Red_Point")
        self.assertTrue(self.granted("CG_Share", shareid=1))

    def test_friends_light_what_posts_and_invitations_have_earned(self):
        self.assertTrue(self.lit(sharing.DOT))
        self.assertTrue(self.granted("CG_Give_ShareReward", shareid=1))
        self.assertFalse(self.lit(sharing.DOT))
        self.assertTrue(self.lit(friends.INVITATION_DOT, friends.COMPANY))
        self.assertTrue(self.granted("CG_Get_ActionReward"))
        self.assertFalse(self.lit(friends.INVITATION_DOT, friends.COMPANY))
        self.assertTrue(self.lit(friends.INVITATION_DOT))
        for row in kit.table("InviteTemplateVO").rows:
            self.ask("CG_Get_InvitationReward", invitationid=row.id)
        self.assertFalse(self.lit(friends.INVITATION_DOT))

    def test_a_watch_in_the_twin_towers_lights_the_way_back_once_it_is_over(self):
        room = kit.table("DoubleTowerRoomTemplateVO").rows[0]
        keys = [hero["key"] for hero in self.login("GC_HeroDetailedList_Show")["showHeroDetailedList"]]
        self.assertTrue(self.granted("CG_Start_Onhook", roomId=room.ID, heroIdList=keys[:room.maxHero]))
        self.assertFalse(self.lit(twin_towers.ROOMS_DOT))
        self.pass_time(room.mainTime)
        self.assertTrue(self.lit(twin_towers.ROOMS_DOT))
        self.assertTrue(self.granted("CG_Fetch_Onhook_Reward", roomId=room.ID))
        self.assertFalse(self.lit(twin_towers.ROOMS_DOT))

    def test_a_garrison_lights_the_way_back_once_its_watch_is_over(self):
        self.assertTrue(self.granted("CG_QuickGarrison_StationedInfo"))
        self.ask("CG_QuickIncome_StationedInfo")  # of those who were out before
        self.assertFalse(self.lit(campaign_garrisons.DOT))
        self.pass_time(campaign_garrisons.WATCH)
        self.assertTrue(self.lit(campaign_garrisons.DOT))
        self.assertTrue(self.granted("CG_QuickIncome_StationedInfo"))
        self.assertFalse(self.lit(campaign_garrisons.DOT))

    def test_a_won_board_lights_the_way_to_its_chest(self):
        self.ask("CG_Elitenew_Info")
        self.assertFalse(self.lit(ruri_chess.DOT))
        self.player.state["ruri_chess"]["board"]["state"] = ruri_chess.WON
        self.assertTrue(self.lit(ruri_chess.DOT))
        self.assertTrue(self.granted("CG_Elitenew_getReward"))
        self.assertFalse(self.lit(ruri_chess.DOT))

    def test_the_centre_is_dark_while_only_passes_wait(self):
        self.start("reveller")
        parts = {dot["param1"] for dot in dict(self.ask("CG_Red_Point"))["GC_Red_Point"]["redPointsList"]
                 if dot["type"] == activities_goals.CENTRE_DOT}
        self.assertFalse(parts & {*battle_passes.PASSES, activities_goals.NEW_HEROES})

    def test_the_power_festival_lights_its_gift(self):
        self.start("reveller")
        with mock.patch.object(event_rankings, "ENOUGH", 1):
            self.ask("CG_Loading_Role")
            self.assertTrue(self.lit(event_rankings.FESTIVAL_DOT))
            self.ask("CG_Get_ActivityReward", activityId=event_rankings.FESTIVAL, conditionId=event_rankings.ENTRY, count=1)
            self.assertFalse(self.lit(event_rankings.FESTIVAL_DOT))

    def test_the_tournament_lights_its_way_while_a_gift_waits(self):
        self.ask("CG_Loading_Role")
        self.ask("CG_ContestSignup", teamNum=0)
        while True:
            lit = self.lit(competition.DOT)  # asked first, since the round may end between the two
            if dict(self.ask("CG_Get_ContestStatus"))["GC_Get_ContestStatus"]["status"] == competition.ROUND_OVER:
                break
            self.assertFalse(lit)
            clock.ahead += 1 / 240
        self.assertTrue(self.lit(competition.DOT))
        self.assertTrue(self.granted("CG_Get_ContestReward", stage=competition.AUDITION, round=1))
        self.assertFalse(self.lit(competition.DOT))

    def test_the_arena_lights_its_way_while_a_reward_for_points_waits(self):
        self.ask("CG_Show_Arenanew")
        self.player.state["arena"].update(points=0, top=0, taken=[])
        self.assertFalse(self.lit(arena.REWARD_DOT))
        first = kit.table("ArenaTaskTemplateVO").rows[0]
        self.player.state["arena"]["points"] = first.taskLevel + 1
        self.assertTrue(self.lit(arena.REWARD_DOT))
        self.assertTrue(self.granted("CG_PointReward_Arenanew", index=first.ID))
        self.assertFalse(self.lit(arena.REWARD_DOT))

    def test_what_is_only_sold_lights_nothing(self):
        self.assertFalse(self.lit(activities_goals.CENTRE_DOT, activities_packs.BOXES))

    def test_a_fund_lights_its_way_while_a_milestone_is_due(self):
        FUND = 6
        self.assertFalse(self.lit(FUND))
        product = kit.table("GrowthFundTemplateVO")[1].statusID
        self.ask("CG_Charge_Direct", chargeId=kit.table("ChargeTemplateVO").where(statusID=product)[0].ID)
        for level, _, _ in kit.table("GrowthFundTemplateVO")[1].steps:
            if self.lit(FUND):
                self.ask("CG_Award_LevelUpFund", lv=level)
        self.assertEqual([], [level for level, _, _ in kit.table("GrowthFundTemplateVO")[1].steps
                              if self.granted("CG_Award_LevelUpFund", lv=level)])
        self.assertFalse(self.lit(FUND))

    def test_a_towers_fund_lights_its_way_until_it_has_paid(self):
        FUND = 60
        self.ask("CG_Tower_Info")
        self.player.state["climbing_tower"]["layer"] = 1
        product = kit.table("GrowthTowerTemplateVO")[1].statusID
        self.ask("CG_Charge_Direct", chargeId=kit.table("ChargeTemplateVO").where(statusID=product)[0].ID)
        self.assertFalse(self.lit(FUND))
        self.player.state["climbing_tower"]["layer"] = 1000
        self.assertTrue(self.lit(FUND))
        self.ask("CG_Show_TowerUpFund")
        self.assertFalse(self.lit(FUND))

    def test_a_complete_map_lights_the_way_to_its_treasure(self):
        self.start("reveller")
        self.ask("CG_Show_Treasure")
        search, tasks = self.player.state["treasure_search"], [row.id for row in table("treasureSecretTaskTemplateVO").rows]
        search["taken"] = tasks  # none of them has a reward left
        self.assertTrue(self.lit(treasure_search.DOT))
        self.ask("CG_Show_Secret_Map")
        search["taken"] = tasks[:1]
        self.assertTrue(self.lit(treasure_search.DOT))
        search["map"]["currentPos"] = treasure_search.LAST
        search["taken"] = tasks
        self.assertTrue(self.granted("CG_Fetch_Event_Reward", walkPos=0))
        self.assertFalse(self.lit(treasure_search.DOT))

    def test_the_labyrinth_lights_its_way_while_a_reward_waits(self):
        self.ask("CG_Show_Lamp_Info")
        run = self.player.state["labyrinth"]
        for earned, collecting in (({"scores": [60, 0, 0]}, "CG_Get_Layer_Score_Award"), ({"held": [1, 1, 1]}, "CG_Get_Layer_Collect_Award")):
            self.assertFalse(self.lit(labyrinth.DOT))
            run.update(earned)
            self.assertTrue(self.lit(labyrinth.DOT))
            self.assertTrue(self.granted(collecting, layer=0))
        self.assertFalse(self.lit(labyrinth.DOT))

    def test_events_light_the_way_to_what_waits(self):
        lit = self.lit
        WHEEL, AIRSHIP, TALENTS, PROP_SMASH = 86, 91, 4, 213
        self.assertFalse(lit(PROP_SMASH))  # the veteran has no such event
        self.start("reveller")
        self.assertTrue(lit(PROP_SMASH))
        self.assertTrue(lit(WHEEL))
        self.ask("CG_Transfer_Plate", type=2)
        self.assertFalse(lit(WHEEL))
        free = dict(self.ask("CG_CrossPlane_Host"))["GC_CrossPlane_Host"]["talentNum"]
        self.assertEqual(bool(free), bool(lit(AIRSHIP, TALENTS)))
        self.ask("CG_CrossPlane_UpTalent", crossPlaneTalentList=[{"type": 1, "num": free}])
        self.assertFalse(lit(AIRSHIP, TALENTS))

        CENTRE, LOGINS, ALL = 2, 24, 200
        self.assertEqual([1, 1], [lit(CENTRE), lit(CENTRE, LOGINS)])
        self.ask("CG_Activity_GetReward", activityType=LOGINS, activityItemId=ALL)
        self.assertFalse(lit(CENTRE, LOGINS))


if __name__ == "__main__":
    unittest.main()
