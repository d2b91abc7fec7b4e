"""Daily tasks and achievements."""
import unittest

from fixtures import CODEC, Days, Login, Record, ShippedPlayer
from game_tables import table
import kit


class TasksTest(ShippedPlayer):
    def counts(self):
        listed = dict(self.ask("CG_Task_OpenTaskPanel"))["GC_DailyTask_List"]["taskDailys_DatasList"]
        return {task["taskId"]: task["count"] for task in listed}

    def test_a_fight_in_the_tower_is_a_battle_of_the_day(self):
        self.start("keeper")
        layer = dict(self.ask("CG_Tower_Info"))["GC_Tower_Info"]["towerId"]
        hero = self.player.answers["GC_HeroDetailedList_Show"]["showHeroDetailedList"][0]["key"]
        self.assertIn("GC_DailyTask_Info", dict(self.ask("CG_Tower_Fight", towerId=layer, heroKeys=[hero])))

    def test_every_swept_stage_counts(self):
        self.start("veteran")
        for request, fields in (("CG_War_Sweeps", {"num": 5}), ("CG_War_Start", {"num": 1, "isFast": 1})):
            before = dict(self.counts())
            self.ask(request, waveId=10101, **fields)
            for text in "task_sweep_often", "task_fight":
                id = table("dailytaskTemplateVO").where(descId=text)[-1].id
                self.assertEqual(before[id] + fields["num"], self.counts()[id], (request, text))

    def test_events_count_the_stages_that_are_won(self):
        STAGES, COIN = 5, table("treviConsTemplateVO")[1].itemID
        row = table("treasureSecretTaskTemplateVO").where(missionType=STAGES)[-1]

        def counted():
            """Coins for the well, and stages of the treasure search."""
            coins = sum(stack["count"] for stack in self.login("GC_Show_ItemBagInfo_List")["showItemBagList"] if stack["itemId"] == COIN)
            self.player.state["treasure_search"]["taken"].clear()
            return coins, self.player.state["treasure_search"]["counts"].get(str(STAGES), 0)

        self.start("reveller")
        self.assertTrue(row)
        before = counted()
        for hearts, wins in (0, 0), (1000, 1):
            self.ask("CG_War_Start", waveId=10101, isFast=0, num=1)
            self.assertTrue(self.granted("CG_War_Report", warReportInfo={"waveId": 10101}, ep=hearts))
            self.assertEqual([each + wins for each in before], list(counted()))
        self.assertTrue(self.granted("CG_War_Sweeps", waveId=10101, num=3))
        self.assertEqual([each + 4 for each in before], list(counted()))

    def test_all_achievements_are_collected_at_once(self):
        self.start("keeper")
        left = dict(self.ask("CG_OneKeyGetTaskAward", oneKeyType=3))["GC_Task_AllTaskList"]["taskInfos_DatasList"]
        self.assertTrue(all(task["count"] < task["maxCount"] for task in left), left)

    def test_heroes_who_leave_take_no_achievement_along(self):
        self.start("veteran")
        gathered = lambda: [task for task in self.login("GC_Task_AllTaskList")["taskInfos_DatasList"]
                            if table("TaskTemplateVO")[task["taskId"]].depictID == "task_own_heroes"]
        before = gathered()
        self.assertTrue(before[0]["count"])
        del self.player.answers["GC_HeroDetailedList_Show"]["showHeroDetailedList"][1:]
        self.assertEqual(before, gathered())

    def test_what_a_new_level_brings_is_told_at_once(self):
        self.start("newcomer")
        login = Login(self.game.centre, self.player.uid, self.player)
        ask = lambda: dict(self.game.decide(login, CODEC.lists.requests["CG_Red_Point"], Record({}), "usual"))
        ask()
        self.player.answers["GC_Loading_Role"]["roleInfoBean"]["lv"] = 8
        told = ask()
        self.assertIn("task_sweep", [table("dailytaskTemplateVO")[task["taskId"]].descId
                                     for task in told["GC_DailyTask_List"]["taskDailys_DatasList"]])
        self.assertTrue(any(task["count"] >= task["maxCount"] for task in told["GC_Task_AllTaskList"]["taskInfos_DatasList"]))
        self.assertNotIn("GC_DailyTask_List", ask())

    def test_the_tasks_of_every_level_fill_the_days_last_chest(self):
        last, daily = table("dailychestTemplateVO").rows[-1], table("dailytaskTemplateVO").where(missionType=1)
        functions, TASKS = table("NewFunctionTemplateVO"), 4
        self.assertGreaterEqual(sum(row.points for row in daily if row.openlv <= functions[TASKS].openLv), last.code)
        for row in table("dailytaskTemplateVO").rows:
            if row.travelID:
                self.assertGreaterEqual(row.openlv, functions[row.travelID].openLv, row.descId)

    def test_collecting_all_opens_the_chests_too(self):
        self.start("keeper")
        self.ask("CG_War_Start", waveId=10101, isFast=0, num=1)
        self.ask("CG_War_Report", warReportInfo={"waveId": 10101}, ep=10)
        day = dict(self.ask("CG_OneKeyGetTaskAward", oneKeyType=1))["GC_DailyTask_List"]
        self.assertEqual("1,2", day["boxids"])
        self.assertFalse(self.granted("CG_TaskDaily_IntegrationReward", rewardId=1))


class PastTasksTest(Days):
    def test_what_a_day_has_earned_comes_by_mail_unless_it_was_collected(self):
        things = lambda rewards: sorted((each["rewardKind"], each["rewardId"], each["rewardCount"]) for each in rewards)
        earned = {}
        for collects in True, False:
            self.start("keeper")
            self.ask("CG_War_Start", waveId=10101, isFast=0, num=1)
            self.ask("CG_War_Report", warReportInfo={"waveId": 10101}, ep=10)
            if collects:
                earned = dict(self.ask("CG_OneKeyGetTaskAward", oneKeyType=1))["GC_Sys_Reward"]["rewardList"]
            self.pass_time(kit.DAY)
            for _ in range(2):
                self.ask("CG_Loading_Role")
                self.assertEqual(not collects, self.letters("function_daily_tasks"))
        letter = next(each for each in self.player.answers["GC_Get_Email_List"]["getEmailList"] if each["title"] == "function_daily_tasks")
        self.assertEqual(things(earned), things(letter["rewardDataList"]))


if __name__ == "__main__":
    unittest.main()
