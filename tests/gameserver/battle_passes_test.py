"""The battle passes."""
import unittest

from fixtures import Days
import kit
from game_tables import table


class BattlePassesTest(Days):
    def test_a_battle_pass_begins_anew_with_its_season(self):
        HERO_PASS, ALL = 448, 200
        self.start("reveller")

        def season():
            tiers = dict(self.ask("CG_Show_ActivityDetail", activityId=HERO_PASS))["GC_Show_ActivityDetail"]["activityItemBeanList"]
            role = dict(self.ask("CG_Loading_Role"))["GC_Loading_Role"]["roleInfoBean"]
            return role["battlepassPoint"], role["isBattlePassVip"], {tier["rewardState"] for tier in tiers}

        product = next(iter(table("ChargeTemplateVO").where(statusID=kit.constants()["battlePass_statusID"])))
        self.assertEqual((90, 0, {0, 1}), season())
        self.ask("CG_Charge_Direct", chargeId=product.ID)
        self.ask("CG_Activity_GetReward", activityType=HERO_PASS, activityItemId=ALL)
        self.assertEqual((90, 1, {0, 2}), season())
        self.pass_time(28 * kit.DAY)
        told = dict(self.ask("CG_Sys_GetTime"))["GC_Update_Role"]["roleInfoBean"]
        self.assertEqual((0, 0), (told["battlepassPoint"], told["isBattlePassVip"]), "whoever stays is told")
        self.assertEqual((0, 0, {0}), season())

    def test_a_days_tasks_bring_their_points_once_whoever_collects_them(self):
        def points():
            return self.login("GC_Loading_Role")["roleInfoBean"]["battlepassPoint"]

        gained = []
        for collected in "first", "all", "none":
            self.start("reveller")
            before = points()
            self.ask("CG_War_Start", waveId=10101, isFast=0, num=1)
            self.ask("CG_War_Report", warReportInfo={"waveId": 10101}, ep=1000)
            if collected == "first":
                self.ask("CG_TaskDaily_Reward", taskId=1)
            if collected == "all":
                self.ask("CG_OneKeyGetTaskAward", oneKeyType=1)
            self.pass_time(kit.DAY)
            points()
            gained.append(points() - before)
        self.assertGreater(gained[0], 0)
        self.assertEqual([gained[0]] * 3, gained)

    def test_tasks_of_the_season_before_bring_nothing_in_the_next(self):
        self.start("reveller")
        self.ask("CG_War_Start", waveId=10101, isFast=0, num=1)
        self.ask("CG_War_Report", warReportInfo={"waveId": 10101}, ep=1000)
        season = self.player.state["activities"]["448"]
        season["startTime"] -= season["endTime"] - kit.now() - kit.MINUTE
        season["endTime"] = kit.now() + kit.MINUTE
        self.pass_time(2 * kit.MINUTE)
        self.ask("CG_Sys_GetTime")
        for task in table("dailytaskTemplateVO").where(missionType=1):
            self.ask("CG_TaskDaily_Reward", taskId=task.id)
        self.assertEqual(0, self.login("GC_Loading_Role")["roleInfoBean"]["battlepassPoint"])

    def test_the_artifact_passes_own_task_counts_twice_there(self):
        self.start("reveller")
        role = self.player.answers["GC_Loading_Role"]["roleInfoBean"]
        role["lv"], before = 40, [role.get(name, 0) for name in ("battlepassPoint", "battlepass2Point")]
        own = next(iter(table("dailytaskTemplateVO").where(displayType=1)))
        self.ask("CG_Task_OpenTaskPanel")
        self.player.state["tasks"]["1"]["counts"][str(own.id)] = own.times
        self.ask("CG_TaskDaily_Reward", taskId=own.id)
        gained = [role[name] - points for name, points in zip(("battlepassPoint", "battlepass2Point"), before)]
        self.assertEqual([own.points, 2 * own.points], gained)

    def test_the_labyrinth_counts_for_the_lamp_pass(self):
        for sample, gained in ("reveller", 20), ("veteran", 0):  # the second has no such pass
            with self.subTest(sample):
                self.start(sample)
                self.assertEqual(gained, self.points_of_a_fight())

    def points_of_a_fight(self):
        self.ask("CG_Show_Lamp_Info")
        labyrinth, before = self.player.state["labyrinth"], self.login("GC_Loading_Role")["roleInfoBean"]["battlepass3Point"]
        labyrinth["at"] = [0, 6, 0]  # a fight ends the layer
        self.ask("CG_Show_Lattice_Info", posInfo={"layer": 0, "col": 6, "row": 0})
        wave = table("BattleEliteCopyTemplateVO")[labyrinth["layers"][0][6][0]["battle"]].waveID
        self.ask("CG_Lamp_War_Start", waveId=wave, debuffId=[])
        self.ask("CG_Lamp_War_Report", ep=10, warReportInfo={"waveId": wave})
        self.assertEqual(20, labyrinth["scores"][0])
        return self.login("GC_Loading_Role")["roleInfoBean"]["battlepass3Point"] - before


if __name__ == "__main__":
    unittest.main()
