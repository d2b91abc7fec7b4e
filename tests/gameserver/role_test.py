"""The role, its purse and its bag."""
import unittest
from unittest import mock

from fixtures import Days
import kit
from game_tables import table
from kit import Kind
from rules import guide, role
from rules.people import population, strangers


class RoleTest(Days):
    def test_gifts_open_while_they_last(self):
        self.start("keeper")
        POUCH = 401  # the keeper has three
        pouches = next(stack for stack in self.login("GC_Show_ItemBagInfo_List")["showItemBagList"] if stack["itemId"] == POUCH)
        before = self.gold()
        for count in 4, -1, 3, 1:
            self.ask("CG_UseItem_BagInfo", itemKey=pouches["key"], count=count)
        self.assertEqual(self.gold() - before, 3 * table("giftTemplateVO")[POUCH].number1)

    def test_what_heroes_learn_from_is_paid_from_the_bag(self):
        self.start("keeper")
        notes = lambda: next(stack["count"] for stack in self.login("GC_Show_ItemBagInfo_List")["showItemBagList"] if stack["itemId"] == 1001)
        before = notes()
        with mock.patch.dict(kit.RULES, CG_Update_Role=lambda game, request: game.give(Kind.HeroExp, 0, 400) and ()):
            self.ask("CG_Update_Role")
        self.assertEqual(400, notes() - before)

    def test_experience_raises_the_level_and_opens_functions(self):
        self.start("newcomer")
        with mock.patch.dict(kit.RULES, CG_Update_Role=lambda game, request: game.give(Kind.PlayerExp, 0, 2000) and ()):
            answers = dict(self.ask("CG_Update_Role"))
        self.assertGreater(self.login("GC_Loading_Role")["roleInfoBean"]["lv"], 10)
        self.assertTrue(answers["GC_Update_OpenFunction"]["openFunctionList"])

    def test_a_vip_level_opens_a_function_sooner(self):
        SPEED, POINTS = 259, table("VipTemplateVO")[4].vipIntegral
        self.start("newcomer")
        opened = []
        for kind, count in (Kind.vipnumber, POINTS - 1), (Kind.vipnumber, 1), (Kind.PlayerExp, 10**9):
            with mock.patch.dict(kit.RULES, CG_Update_Role=lambda game, request: game.give(kind, 0, count) and ()):
                told = dict(self.ask("CG_Update_Role")).get("GC_Update_OpenFunction", {"openFunctionList": []})
            opened.append({"openFunctionId": SPEED} in told["openFunctionList"])
        self.assertEqual([False, True, False], opened)
        self.start("newcomer")
        self.player.answers["GC_Loading_Role"]["roleInfoBean"]["vipLv"] = 4
        self.assertIn({"openFunctionId": SPEED}, self.login("GC_Load_OpenFunction")["openFunctionList"])

    def test_a_bought_try_is_spent_once_and_comes_back_if_it_never_is(self):
        turn, counts = kit.Turn(self.player, None), {"left": 1}
        tries, spent = role.Tries(turn, counts, [10, 20], count="left"), lambda: role.gems_spent(turn)
        for _ in range(2):  # editions
            before = spent()
            tries.buy(3)
            tries.use(2)
            self.assertEqual(10, spent() - before)
            counts["left"] += 1  # for nothing
            tries.use()
            self.assertEqual(10, spent() - before)
            tries.pay_back("function_arena")
            self.assertEqual([kit.reward(Kind.Diamond, 0, 40)], self.player.answers["GC_Get_Email_List"]["getEmailList"][0]["rewardDataList"])
            counts.update(left=1, bought=0)

    def test_the_tutorial_pays_once(self):
        self.start("newcomer")
        gems = lambda: self.login("GC_Loading_Role")["roleResBean"]["diamond"]
        before = gems()
        for step in 200, 1, 200:
            self.ask("CG_Sync_Newguide", step=step, detailedStep=1)
        self.assertEqual(guide.TUTORIAL_GEMS, gems() - before)

    def test_what_opens_with_a_card_or_has_a_door_is_announced_before(self):
        GEAR_BAG, STRENGTHENING, REHEARSALS = 10, 11, 215  # whose cards begin a lesson, and wait until it can be followed
        self.start("newcomer")
        withheld = {id for ids in self.player.withheld.values() for id in ids}
        announced = {getattr(row, f"function{place}") for row in table("NewFunctionStartTemplateVO").rows for place in range(1, 7)}
        with_card = {row.ID for row in table("NewFunctionTemplateVO").rows if row.isPrompt}
        behind_doors = {row.functionId for name in ("CompetiveEntranceTemplateVO", "pvpEntranceTemplateVO") for row in table(name).rows} - {0}
        self.assertEqual({GEAR_BAG, STRENGTHENING, REHEARSALS}, (with_card | behind_doors) - withheld - announced)

    def test_a_lent_frame_goes_back_while_the_player_is_away_or_there(self):
        PLAIN, LENT = 1, 2
        worn = lambda: self.login("GC_Loading_Role")["roleInfoBean"]["headframeId"]
        for there in False, True:
            self.start("keeper")
            self.assertTrue(self.granted("CG_Change_HeadFrame", headFrameKey=LENT))
            self.assertEqual(LENT, worn())
            self.pass_time(6 * kit.DAY + kit.MINUTE)
            told = dict(self.ask("CG_Sys_GetTime")) if there else {}
            self.assertEqual(there, "GC_Update_Data_HeadFrame" in told)
            self.assertEqual(PLAIN, worn())
            self.assertEqual([PLAIN], [frame["headFrameId"] for frame in self.login("GC_Get_HeadFrame")["headFrameList"]])
            self.assertEqual(1, self.letters("ChangeIcon_Frames"))

    def test_a_lent_frame_that_is_won_again_stays_for_another_week(self):
        LENT, FOR_EVER = 2, 3
        self.start("newcomer")
        for days, prizes, frames in (0, (4602, 4603), [1, LENT, FOR_EVER]), (5, (4602, 4603), [1, LENT, FOR_EVER]), (5, (), [1, LENT, FOR_EVER]), (
                3, (), [1, FOR_EVER]):
            self.pass_time(days * kit.DAY)
            for prize in prizes:
                kit.Turn(self.player, None).give(kit.Kind.LimitHeadFrame, prize, 1)
            self.assertEqual(frames, [frame["headFrameId"] for frame in self.login("GC_Get_HeadFrame")["headFrameList"]])

    def test_experience_stops_at_the_end_of_the_last_level(self):
        self.start("veteran")
        last = table("PlayerExpTemplateVO").rows[-1]
        with mock.patch.dict(kit.RULES, CG_Update_Role=lambda game, request: game.give(Kind.PlayerExp, 0, 10**9) and ()):
            self.ask("CG_Update_Role")
        info = self.login("GC_Loading_Role")["roleInfoBean"]
        self.assertEqual((last.lv, last.exp), (info["lv"], info["curExp"]))

    def test_each_days_company_is_rewarded(self):
        self.start("keeper")
        for _ in range(3):
            counts = dict(self.ask("CG_Get_ActionCount"))["GC_Get_ActionCount"]
            self.assertEqual([True, False], [self.granted("CG_Get_ActionReward") for _ in range(2)])
            self.pass_time(kit.DAY)
            self.assertEqual(counts["todayactivecount"], dict(self.ask("CG_Get_ActionCount"))["GC_Get_ActionCount"]["yestodayactivecount"])

    def test_a_level_with_an_offer_of_its_own_tells_of_it(self):
        self.start("reveller")
        role = self.player.answers.setdefault("GC_Loading_Role", {}).setdefault("roleInfoBean", {})
        self.login("GC_Show_Recommend_Preferential")
        told = []
        for level in 41, 42, 43:
            self.ask("CG_Update_Role")
            role["lv"] = level
            told += [fields["lvRecommend"] for name, fields in self.ask("CG_Update_Role") if name == "GC_Update_Level_Recommend"]
        self.assertEqual([1, 0], told[-2:])

    def test_each_new_offer_by_level_brings_them_all_back(self):
        self.start("newcomer")
        role, told = self.player.answers["GC_Loading_Role"]["roleInfoBean"], []
        role["lv"] = 11
        self.assertFalse(self.login("GC_Show_Recommend_Preferential")["lvPreferential"])
        for level, days in (12, 0), (12, 3), (21, 0), (22, 0), (22, 3):
            role["lv"] = level
            self.pass_time(days * kit.DAY)
            told.append([fields["lvPreferential"] for name, fields in self.ask("CG_Update_Role") if name == "GC_Show_Recommend_Preferential"])
        self.assertEqual([[1], [0], [], [1], [0]], told)

    def test_a_lent_portrait_goes_back_after_a_week(self):
        LIKENESS, DRAGON = 25006, 6102
        self.ask("CG_Loading_Role")
        first = self.player.answers["GC_Update_Head"]["headBeanList"][-1]["headId"]
        self.assertTrue(self.granted("CG_Change_HeadIcon", headIconId=first))
        self.assertTrue(self.granted("CG_Buy_Mall", shopId=LIKENESS, count=1))
        item = self.player.answers["GC_Show_ItemBagInfo_List"]["showItemBagList"][-1]["key"]
        self.assertTrue(self.granted("CG_UseItem_BagInfo", itemKey=item, count=1))
        self.assertTrue(self.granted("CG_Change_HeadIcon", headIconId=DRAGON))
        for days, lent in (6, True), (1, False):
            self.pass_time(days * kit.DAY)
            self.ask("CG_Sys_GetTime")
            self.assertEqual(DRAGON if lent else first, self.player.answers["GC_Loading_Role"]["roleInfoBean"]["image"])
            self.assertEqual(lent, DRAGON in [each["headId"] for each in self.login("GC_Update_Head")["headBeanList"]])
        self.assertNotEqual(first, DRAGON)
        self.assertEqual(1, self.letters("ChangeIcon_Heads"))

    def test_room_for_heroes_costs_what_the_client_shows(self):
        self.start("keeper")
        for _ in range(2):
            self.ask("CG_Hero_Bag_Dilatation")
        role = self.login("GC_Loading_Role")
        bought, left = role["roleInfoBean"]["heroBagDilatationCount"], role["roleResBean"]["diamond"]
        self.assertEqual((bought, left), (10, 300))

    def test_an_open_screen_hears_of_stamina_that_has_come_back(self):
        self.player.answers["GC_Show_Physical"]["physicalInfo"].update(physical=0, physicalChangeTime=kit.now())
        told = [dict(self.ask("CG_Sys_GetTime")).get("GC_Update_Physical")]
        self.pass_time(kit.HOUR)
        told.append(dict(self.ask("CG_Sys_GetTime")).get("GC_Update_Physical"))
        self.assertEqual([False, True], [bool(each) for each in told])

    def test_another_name_is_proposed_each_time(self):
        names = [dict(self.ask("CG_ReFreshname"))["GC_ReFreshname"]["name"] for _ in range(20)]
        self.assertTrue(all(one != next for one, next in zip(names, names[1:])), names)

    def test_nobody_takes_somebody_elses_name(self):
        self.start("keeper")
        self.ask("CG_Loading_Role")
        taken = self.player.state["neighbours"]["list"][0]["name"]
        before = self.belongings()
        for name, granted in (taken, False), (f" {taken.upper()}", False), (strangers.name(population.strangers(1)[0]), False), ("", False), ("Snuffer", True):
            self.assertEqual(granted, self.granted("CG_Rename", name=name), name)
            self.assertTrue(granted or before == self.belongings(), "nothing is paid for a refused name")
        self.assertEqual("Snuffer", self.login("GC_Loading_Role")["roleInfoBean"]["name"])


if __name__ == "__main__":
    unittest.main()
