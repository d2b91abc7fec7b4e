"""The dots that the server lights."""
import unittest
from unittest import mock

from fixtures import Days
import clock
import kit
from rules import activities_goals, activities_packs, arena, competition, golden_eggs, happy_go, labyrinth, offerings, small_events, team_fights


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
        self.start("reveller")
        self.ask("CG_Show_Egg_Data")
        for kind, *steps in ((golden_eggs.DOT, *[("CG_Egg_Frenzy", {"seat": seat}) for seat in (1, 2, 3, 4)], ("CG_Egg_Score_Award", {})),
                             (happy_go.DOT, ("CG_HappyGo_Dice", {})),
                             (small_events.ENVELOPE_DOT, ("CG_GET_STARGIFTBAG", {"itemId": small_events.GIFTS[0]})),
                             (offerings.FREE_DOT, ("CG_Worship", {}))):
            with self.subTest(kind), mock.patch("random.randint", return_value=1):
                for name, fields in steps:
                    self.assertTrue(self.lit(kind), name)
                    self.assertTrue(self.granted(name, **fields))
                self.assertFalse(self.lit(kind))

    def test_a_closed_mode_lights_nothing(self):
        self.assertTrue(self.lit(team_fights.DOT))
        self.start("keeper")
        self.assertFalse(self.lit(team_fights.DOT))

    def test_the_tournament_lights_its_way_while_a_gift_waits(self):
        self.ask("CG_Loading_Role")
        self.ask("CG_ContestSignup", teamNum=0)
        while dict(self.ask("CG_Get_ContestStatus"))["GC_Get_ContestStatus"]["status"] != competition.ROUND_OVER:
            self.assertFalse(self.lit(competition.DOT))
            clock.ahead += 1 / 240
        self.assertTrue(self.lit(competition.DOT))
        self.assertTrue(self.granted("CG_Get_ContestReward", stage=competition.AUDITION, round=1))
        self.assertFalse(self.lit(competition.DOT))

    def test_the_arena_lights_its_way_while_a_reward_for_points_waits(self):
        self.ask("CG_Show_Arenanew")
        self.player.state["arena"].update(points=0, taken=[])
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
