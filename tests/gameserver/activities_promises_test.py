"""What the game announces, and what the player then has: everything of a kind at once, as the client is told of it."""
import random
import unittest
from unittest import mock

from fixtures import Days, changes
import clock
from game_tables import table
import kit
from rules import all_star, arena, club_war, mines, rankings
from rules.role import PURSE

READY, DONE, ALL, COMPLETE = 1, 3, 200, 100  # states of rewards and of achievements; the entries that a claim names
GRAND_TEN, BY_TASKS = 5, (1, 2, 3)
OWN_SCREENS = {  # what collects in events that have some, and the ids of what there may be
    "CG_Trevi_GetReward": ("rewardId", table("treviJackpotTemplateVO")), "CG_Fecth_Christma_Reward": ("rewardId", table("christmasJackpotTemplateVO")),
    "CG_Fecth_ChristmaParty_Reward": ("rewardId", table("christmasJackpotTemplateVO")),
    "CG_Fetch_Task_Reward": ("taskId", table("treasureSecretTaskTemplateVO")),
    "CG_Letter_GetReward": ("rewardDays", range(1, 31)), "CG_Get_Belles_Award": ("id", range(1, 9))}


class PromisesTest(Days):
    def changes(self, before):
        return changes(before, self.belongings())

    def running(self):
        return [each for each in self.login("GC_Show_Activity")["activityList"] if each["endTime"] > clock.now()]

    @staticmethod
    def things(rewards):
        return [(each["rewardKind"], each["rewardId"], each["rewardCount"]) for each in rewards]

    def announced(self):
        """(rewards, request, its fields) of whatever can be collected."""
        told = dict(self.ask("CG_Loading_Role"))
        for event in self.running():
            for _, shown in self.ask("CG_Show_ActivityDetail", activityId=event["activityId"]):
                for entry in [each for field in (shown or {}).values() if isinstance(field, list) for each in field if isinstance(each, dict)]:
                    if entry.get("rewardState") == READY and entry.get("itemRewardList") and not entry.get("jumpTo", "").isdigit():
                        yield self.things(entry["itemRewardList"]), "CG_Get_ActivityReward", {
                            "activityId": event["activityId"], "conditionId": entry["activityItemId"], "count": 0}
        for task in told["GC_DailyTask_List"]["taskDailys_DatasList"]:
            row = table("dailytaskTemplateVO")[task["taskId"]]
            if task["count"] >= row.times and not task["isgain"]:
                yield row.rewards, "CG_TaskDaily_Reward", {"taskId": row.id}
        for task in told["GC_Task_AllTaskList"]["taskInfos_DatasList"]:
            if task["taskState"] == DONE:
                yield table("TaskTemplateVO")[task["taskId"]].rewards, "CG_Task_CommitTask", {"taskId": task["taskId"]}
        for letter in dict(self.ask("CG_Get_EmailList"))["GC_Get_Email_List"]["getEmailList"]:
            if letter["rewardDataList"] and letter["status"] < DONE:
                yield self.things(letter["rewardDataList"]), "CG_Receive_Annex", {"key": letter["key"]}

    def test_what_is_announced_is_given_once(self):
        for sample in "keeper", "reveller":
            self.start(sample)
            self.ask("CG_Loading_Role")
            found = list(self.announced())
            self.assertGreater(len(found), 5, sample)
            for rewards, request, fields in found:
                promised = {}
                for kind, id, count in rewards:
                    if kind:
                        promised[PURSE.get(kind, id)] = promised.get(PURSE.get(kind, id), 0) + count
                before = self.belongings()
                for _ in range(2):
                    self.ask(request, **fields)
                    self.assertEqual(promised, self.changes(before), (sample, request, fields))

    def collect_all(self):
        for event in self.running():
            for entries in ALL, COMPLETE:
                self.ask("CG_Activity_GetReward", activityType=event["type"], activityItemId=entries)
        for kind in BY_TASKS:
            self.ask("CG_OneKeyGetTaskAward", oneKeyType=kind)

    def collect_everywhere(self):
        self.collect_all()
        for request, (field, ids) in OWN_SCREENS.items():
            for id in ids:
                self.ask(request, **{field: id, "type": ids[id].type if isinstance(ids, dict) and "type" in ids[id] else 0})

    def look(self):
        for event in self.running():
            self.ask("CG_Show_ActivityDetail", activityId=event["activityId"])

    def weaken(self):
        """Leaves one hero in the line-up."""
        slots = self.login("GC_Arena_Embattle_Hero")["arenaEmbattleList"]
        self.assertTrue(self.granted("CG_Arena_Embattle_Hero", arenaEmbattleList=slots[:1]))

    def outlive(self, sample, first=None, then=None):
        """What the player has in the end, when everything has ended and all letters are open."""
        clock.ahead = 0
        self.start(sample)
        self.ask("CG_Loading_Role")
        if first:
            first()
        random.seed(1)  # the same heroes come
        self.ask("CG_Hero_Recruit", recruitId=GRAND_TEN, isFree=0, isDiamond=1, showStatus=0)
        self.ask("CG_War_Sweeps", waveId=10101, num=2)
        if then:
            then()
        for days in 1, 40:
            self.pass_time(days * kit.DAY)
            self.ask("CG_Sys_GetTime")
        self.collect_all()
        self.ask("CG_Receive_All_Annex")
        return self.belongings()

    @mock.patch.object(mines, "be_attacked", lambda *args: None)  # whoever is weak is robbed
    def test_whoever_waits_or_never_looks_gets_what_others_collect(self):
        for sample in "keeper", "reveller":
            before = self.outlive(sample, then=self.collect_everywhere)
            for way in {}, {"first": self.look}, {"then": self.weaken}:
                self.outlive(sample, **way)
                self.assertEqual({}, self.changes(before), (sample, *way))

    # Fights of others take another course after each thing that is given.
    @mock.patch.object(club_war, "tell_result", lambda *args: None)
    @mock.patch.object(arena, "be_challenged", lambda *args: None)
    @mock.patch.object(all_star, "post_prize", lambda *args: None)
    def test_side_modes_send_what_they_would_have_given(self):
        cases = {  # what is visited, what is done there, what collects with the ids that there may be
            "veteran": (("CG_Show_Arenanew", {"arena": {"fought": True, "points": 1500}}, "CG_PointReward_Arenanew", "index"),
                        ("CG_Reward_Info", {"cross_arena_today": {"fights": 9, "wins": 9}}, "CG_Get_Reward", "rewardId"),
                        ("CG_Show_CrossPlane_Info", {"plane_war_day": {"fights": 9}}, "CG_Fetch_Daily_Reward", "rewardId")),
            "member": (("CG_Show_CrossMine_Task", {"cross_alliance_today": {"done": {"1": 9, "2": 9}}}, "CG_Fetch_CrossMine_Task", "taskId"),
                       ("CG_Get_Club_BossInfo", {}, "CG_Receive_Week_Reward", "id"), ("CG_Show_Job_Award", {}, "CG_Get_Job_Award", "id"))}
        for sample, modes in cases.items():
            for collects in True, False:
                clock.ahead = 0
                self.start(sample)
                self.ask("CG_Loading_Role")
                for visit, done, request, id in modes:
                    self.assertTrue(self.granted(visit, rewardType=0, showType=0))
                    for topic, values in done.items():
                        self.player.state.setdefault(topic, {}).update(values)
                    if collects:
                        before = self.belongings()
                        for number in range(1, 7):
                            self.ask(request, **{id: number, "rewardType": 0})
                        self.assertTrue(self.changes(before), request)
                self.pass_time(14 * kit.DAY)
                for request in "CG_Loading_Role", "CG_Sys_GetTime":
                    self.ask(request)
                letters = self.player.answers.get("GC_Get_Email_List", {}).get("getEmailList", [])
                letters[:] = [each for each in letters if not each["title"].startswith("club_war")]  # whose rounds end by chance
                self.ask("CG_Receive_All_Annex")
                if collects:
                    kept = self.belongings()
            self.assertEqual({}, self.changes(kept), sample)

    @mock.patch.object(rankings, "team_power", lambda game, key: 9)  # so that the player has a place by his strength, too
    def test_a_place_brings_what_its_ranking_shows(self):
        """Each letter tells the place."""
        cases = (  # the letter's title, where its prizes are shown, and the names of what a line has
            ("function_guest_stars", "CG_Show_LimitRecruitDetail", {}, "limitRecruitRankRewardList", "minRank", "maxRank", "rewardList"),
            ("function_recruiting_race", "CG_Show_CrossRecruit_Info", {}, "rankRewardList", "startIndex", "endIndex", "rewardData"),
            ("function_level_race", "CG_Show_ActivityDetail", {"activityId": 436}, "activityItemBeanList", "progress", None, "itemRewardList"),
            ("function_power_race", "CG_Show_ActivityDetail", {"activityId": 437}, "activityItemBeanList", "progress", None, "itemRewardList"),
            ("function_power_festival", "CG_Show_ActivityDetail", {"activityId": 452}, "rankActivityItemList", "progress", None, "itemRewardList"))
        self.start("reveller")
        self.ask("CG_Loading_Role")
        self.ask("CG_Hero_Recruit", recruitId=8, isFree=0, isDiamond=1, showStatus=0)  # guests
        shown = {}
        for title, request, fields, lines, first, last, rewards in cases:
            told = next(answer for _, answer in self.ask(request, **fields) if answer and lines in answer)
            shown[title] = [((line[first], line[last]) if last else tuple(map(int, line[first].split("#"))), line[rewards])
                            for line in told[lines] if last or line[first].count("#") == 1]
        self.pass_time(40 * kit.DAY)
        self.ask("CG_Sys_GetTime")
        letters = [each for each in dict(self.ask("CG_Get_EmailList"))["GC_Get_Email_List"]["getEmailList"] if each["title"] in shown and each["contentParamList"]]
        self.assertEqual(shown.keys(), {each["title"] for each in letters})
        for letter in letters:
            place = int(letter["contentParamList"][0])
            self.assertEqual([self.things(prize) for (first, last), prize in shown[letter["title"]] if first <= place <= last],
                             [self.things(letter["rewardDataList"])], (letter["title"], place))


if __name__ == "__main__":
    unittest.main()
