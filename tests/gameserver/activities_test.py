"""Activities that are claimed, exchanged, begun anew and ended."""
import json
import unittest
from unittest import mock

from fixtures import CODEC, Days, Login, Record, SmallWorld
import clock
import kit
from game_tables import table
from rules import activities_goals, plane_war
from rules.activities import ALL, TOTAL
from rules.people import replays

PATRONS, MARKET_DAY, BAGS, BOXES = 2, 31, 461, 470  # types of activities


class ActivitiesTest(SmallWorld):
    PACK = [{"rewardKind": 1, "rewardId": 0, "rewardCount": 5}]  # gold; the player begins with 7, and with 50 gems

    def setUp(self):
        super().setUp()
        self.enterContext(mock.patch.object(clock, "ahead", 0))
        self.write("players/ann/events.json", json.dumps({"login": ["GC_Show_Activity"], "state": {"activities": {
            "24": {"renews": True, "endTime": "now+1d", "detail": {
                "globalRewardState": 1, "globalRewardList": self.PACK, "activityItemBeanList": [
                    {"activityItemId": id, "rewardState": state, "itemRewardList": self.PACK}
                    for id, state in enumerate((0, 1, 1, 2), 1)]}},  # one not yet, two ready, one taken
            "31": {"activityId": 7, "kind": "GC_Show_ExchangeDetail", "detail": {"exchangeActivityItemList": [
                {"itemId": 1, "canExchangeTimes": 4, "itemRewardList": self.PACK,
                 "afterConsumeList": [{"rewardKind": 2, "rewardId": 0, "rewardCount": 10}]}]}}}}}))
        self.start(1002)

    def gold_after(self, request, **fields):
        answers = self.ask(request, **fields)
        return self.purse()[1] if "GC_Sys_Reward" in answers else None

    def test_what_is_ready_is_claimed_once(self):
        def claim(id):
            return self.gold_after("CG_Get_ActivityReward", activityId=24, conditionId=id, count=0)

        self.assertEqual([None, 12, None, None, None], [claim(id) for id in (1, 2, 2, 4, 9)])
        for entry, gold in (ALL, 17), (ALL, None), (TOTAL, 22), (TOTAL, None):
            self.assertEqual(gold, self.gold_after("CG_Activity_GetReward", activityType=24, activityItemId=entry))

    def test_an_exchange_is_paid_for_and_has_its_limit(self):
        for count, purse in (3, (20, 22)), (2, (20, 22)), (-1, (20, 22)), (1, (10, 27)), (1, (10, 27)):
            self.ask("CG_Get_ActivityReward", activityId=7, conditionId=1, count=count)
            self.assertEqual(purse, self.purse())

    def test_a_known_goal_is_counted_in_any_event(self):
        goals = [{"activityItemId": id, "progress": f"event_goal_evenings#{id}#0"} for id in (1, 2)]
        self.player.state["activities"]["7"] = self.player.state["activities"]["24"] | {
            "activityId": 7, "type": 7, "detail": {"activityItemBeanList": goals}}
        shown = self.ask("CG_Show_ActivityDetail", activityId=7)["GC_Show_ActivityDetail"]["activityItemBeanList"]
        self.assertEqual([("event_goal_evenings#1#1", 1), ("event_goal_evenings#2#1", 0)],
                         [(each["progress"], each["rewardState"]) for each in shown])

    def test_each_is_shown_by_its_own_detail(self):
        for id, kind in (24, "GC_Show_ActivityDetail"), (7, "GC_Show_ExchangeDetail"), (8, "GC_Show_ActivityDetail"):
            answers = self.ask("CG_Show_ActivityDetail", activityId=id)
            self.assertEqual([kind], [name for name in answers if "Detail" in name])

    def test_one_that_renews_begins_anew_and_the_others_end(self):
        def states():
            detail = self.ask("CG_Show_ActivityDetail", activityId=24)["GC_Show_ActivityDetail"]
            self.assertGreater(detail["endTime"], kit.now())
            return [each["rewardState"] for each in detail["activityItemBeanList"]]

        self.ask("CG_Activity_GetReward", activityType=24, activityItemId=ALL)
        self.assertEqual([0, 2, 2, 2], states())
        clock.ahead = 24 * 6.5
        self.assertEqual([0, 1, 1, 2], states())
        listed = self.ask("CG_Loading_Role")["GC_Show_Activity"]["activityList"]
        self.assertEqual([24], [each["activityId"] for each in listed])
        self.start(1002)
        self.assertEqual([], list(self.folder.rglob("*.damaged")), "what has ended keeps no save from being read")


class ShippedActivitiesTest(Days):
    def test_patrons_are_thanked_for_the_days_on_which_they_buy(self):
        def days():
            detail = dict(self.ask("CG_Show_ActivityDetail", activityId=PATRONS))["GC_Show_ActivityDetail"]
            return detail["curDay"], [day["rewardState"] for day in detail["activityItemBeanList"]]

        self.start("keeper")
        self.assertEqual((1, [0, 0, 0, 0, 0]), days())
        for hours, shown in (24, (2, [0, 1, 0, 0, 0])), (4 * 24 - 4, (5, [0, 1, 0, 0, 1])):  # five days from noon on end on a sixth one
            self.pass_time(hours * kit.HOUR)
            self.ask("CG_Charge_Direct", chargeId=table("ChargeTemplateVO").rows[0].ID)
            self.assertEqual(shown, days())

    def test_a_box_before_the_curtain_opens_for_the_price_that_it_names(self):
        FLASH, GEMS = 365, {0.99: 1, 4.99: 2, 9.99: 3}  # how many boxes the packs of gems open, of 1, 5, 10 and 25
        for price, opened in GEMS.items():
            self.start("reveller")
            self.ask("CG_Loading_Role")
            pack = next(row for row in table("ChargeTemplateVO").rows if row.notFirstGive and row.chargeRmb == price)
            self.ask("CG_Charge_Direct", chargeId=pack.ID)
            boxes = dict(self.ask("CG_Show_ActivityDetail", activityId=FLASH))["GC_Show_ActivityDetail"]["activityItemBeanList"]
            self.assertEqual(opened, sum(box["rewardState"] for box in boxes), price)
            self.pass_time(kit.HOUR)
            self.ask("CG_Sys_GetTime")
            letter, = (each for each in self.player.answers["GC_Get_Email_List"]["getEmailList"] if each["title"] == "event_flash_01")
            self.assertEqual(opened, len(letter["rewardDataList"]))

    def test_a_box_a_day_brings_one_of_its_great_prizes_however_the_chest_is_opened(self):
        for way in ("CG_Every_Day_Charge_Reward", {}), ("CG_Activity_GetReward", {"activityType": BOXES, "activityItemId": TOTAL}), None:
            self.start("keeper")
            self.ask("CG_Loading_Role")
            event = self.player.state["activities"][str(BOXES)]
            self.pass_time(4 * kit.DAY)
            for box in dict(self.ask("CG_Show_ActivityDetail", activityId=BOXES))["GC_Show_ActivityDetail"]["activityItemBeanList"]:
                self.assertTrue(self.granted("CG_Charge_Direct", chargeId=int(box["jumpTo"])))
            if way:
                given = dict(self.ask(way[0], **way[1]))["GC_Sys_Reward"]["rewardList"]
            self.pass_time(2 * kit.DAY)
            self.ask("CG_Sys_GetTime")
            letters = [each["rewardDataList"] for each in self.player.answers["GC_Get_Email_List"]["getEmailList"] if each["title"] == "event_boxes_01"]
            given, = letters if way is None else [given]
            self.assertEqual((1, way is None), (len(given), bool(letters)))
            self.assertIn((given[0]["rewardKind"], given[0]["rewardCount"]),
                          [(each["rewardKind"], each["rewardCount"]) for each in event["detail"]["globalRewardList"]])

    def test_what_is_sold_for_money_is_no_reward(self):
        self.start("keeper")
        self.ask("CG_CustomizedGiftSelect", activityId=BAGS, activityItemId=2, giftBagBoxId=[1, 6])
        offers = dict(self.ask("CG_Show_ActivityDetail", activityId=BAGS))["GC_CustomizedGiftDetail"]["giftItemList"]
        boxes = dict(self.ask("CG_Show_ActivityDetail", activityId=BOXES))["GC_Show_ActivityDetail"]["activityItemBeanList"]
        self.assertEqual([1, 1], [offers[1]["rewardState"], boxes[0]["rewardState"]])  # they can be bought
        for activity, entry in (BAGS, 2), (BOXES, 1):
            with self.subTest(activity):
                self.assertFalse(self.granted("CG_Get_ActivityReward", activityId=activity, conditionId=entry, count=0))
                self.assertFalse(self.granted("CG_Activity_GetReward", activityType=activity, activityItemId=entry))

    def test_a_bags_choice_for_a_higher_vip_level_is_refused_below_it(self):
        self.start("keeper")
        self.ask("CG_Loading_Role")
        choice = next(row for row in table("GiftBagBoxTemplateVO").rows if row.vipOpen)
        for level, taken in (choice.vipOpen - 1, False), (choice.vipOpen, True):
            self.player.answers["GC_Loading_Role"]["roleInfoBean"]["vipLv"] = level
            self.assertEqual(taken, self.granted("CG_CustomizedGiftSelect", activityId=BAGS, activityItemId=2, giftBagBoxId=[1, choice.ID]), level)

    def test_only_packs_with_choices_take_one(self):
        self.start("keeper")
        choice = {"activityId": BOXES, "activityItemId": 1}
        self.assertFalse(self.granted("CG_CustomizedGiftSelect", **choice, giftBagBoxId=[]))
        self.assertFalse(self.granted("CG_Select_ActivityItem_Reward", **choice, selectItem=[]))

    def test_an_event_that_has_ended_is_listed_no_more(self):
        def listed():
            return dict(self.ask("CG_Loading_Role"))["GC_Show_Activity"]["activityList"]

        self.assertTrue(listed())
        self.pass_time(7 * kit.DAY)
        renewed = [id for id, each in self.player.state["activities"].items() if each.get("renews") and not each.get("pauseDays")]
        self.assertEqual(sorted(renewed), sorted(str(each["activityId"]) for each in listed()))

    def test_whoever_stays_signed_in_hears_what_has_ended(self):
        login = Login(self.game.centre, self.player.uid, self.player)

        def told(request="CG_Sys_GetTime"):
            answers = self.game.decide(login, CODEC.lists.requests[request], Record(), "usual")
            return [(each["activityId"], each["operType"], each["endTime"] > kit.now())
                    for name, fields in answers if name == "GC_Show_Activity" for each in fields["activityList"]]

        state = self.player.state["activities"]
        self.assertTrue(told("CG_Loading_Role"))
        self.assertEqual([], told())
        self.pass_time(7 * kit.DAY)
        news = told()
        for id, operation, runs in news:
            self.assertEqual((int(runs), state[str(id)]["renews"]), (operation, runs))
        self.assertEqual({0, 1}, {operation for _, operation, _ in news})
        self.assertEqual([], told())

    def test_the_fair_takes_in_the_war_of_airships_while_it_lasts(self):
        self.start("regular")

        def doors(answers):
            return [each["param"] for name, fields in answers if name == "GC_Show_Activity"
                    for each in fields["activityList"] if each["activityId"] == plane_war.WAR]

        self.pass_time(62 * kit.DAY)
        self.assertEqual(["0|0|0"], doors(self.ask("CG_Loading_Role")))
        self.pass_time(kit.DAY)
        self.assertEqual(["1|0|0"], doors(self.stay()), "whoever stays is told")
        self.assertEqual([], doors(self.stay()))
        self.pass_time(7 * kit.DAY)
        self.assertEqual(["0|0|0"], doors(self.stay()))

    def test_an_event_is_announced_once_it_begins(self):
        self.player.state["activities"]["18"].update(startTime=kit.now() + kit.HOUR, endTime=kit.now() + kit.DAY)
        login = Login(self.game.centre, self.player.uid, self.player)
        for hours, request, is_told in (0, "CG_Loading_Role", False), (0, "CG_Sys_GetTime", False), (2, "CG_Sys_GetTime", True):
            self.pass_time(hours * kit.HOUR)
            told = dict(self.game.decide(login, CODEC.lists.requests[request], Record(), "usual")).get("GC_Show_Activity", {"activityList": []})
            self.assertEqual(is_told, 18 in [each["activityId"] for each in told["activityList"]])

    def test_an_event_may_pause_before_it_begins_anew(self):
        WHEEL, ENDED, BEGUN = 27, 0, 1
        self.start("keeper")
        for day, told in (1, []), (31, [BEGUN]), (37, [ENDED]), (71, []), (73, [BEGUN]), (79, [ENDED]), (409, [BEGUN]):
            self.enterContext(mock.patch.object(clock, "ahead", 24 * day))
            news = [each for name, fields in self.stay() if name == "GC_Show_Activity" for each in fields["activityList"]]
            self.assertEqual(told, [each["operType"] for each in news if each["activityId"] == WHEEL], day)

    def test_what_an_event_still_owes_comes_by_mail_once(self):
        self.start("reveller")
        bargain = table("SaleList")[dict(self.ask("CG_Loading_Role"))["GC_Get_SeckillCharge"]["seckillid"]]
        self.ask("CG_Charge_Direct", chargeId=3)  # completes it
        for _ in range(2):
            self.pass_time(40 * kit.DAY)
            self.ask("CG_Loading_Role")
            self.assertEqual(1, self.letters("event_levels_01"))  # a goal that was reached
            sent = [[(each["rewardKind"], each["rewardId"], each["rewardCount"]) for each in mail["rewardDataList"]]
                    for mail in self.player.answers["GC_Get_Email_List"]["getEmailList"]]
            self.assertEqual(1, sent.count([tuple(each) for each in bargain.rewards if each[0]]))
            self.assertEqual(1, self.letters("function_masquerade"), "an event without a name of its own")

    def test_prizes_for_money_spent_come_by_mail_once_their_period_ends(self):
        spent, needed = 3.5, table("RefreshConstantTemplateVO")[1].amountMoney
        self.ask("CG_Resident_Info")
        self.player.state["packs"]["217"]["money"] = spent * needed
        for _ in range(2):
            self.pass_time(28 * kit.DAY)
            self.ask("CG_Sys_GetTime")
            gems = [each["rewardDataList"][0]["rewardCount"] for each in self.player.answers["GC_Get_Email_List"]["getEmailList"]
                    if each["title"] == "event_choice_01"]
            self.assertEqual([1500], gems)

    def test_a_chosen_pack_tells_when_it_can_be_bought_no_more(self):
        PACK, CHOICE = 2171, 217
        for left, told in (2 * kit.DAY, 2 * kit.DAY), (5 * kit.DAY, 3 * kit.DAY):  # of the period; a choice holds for three days
            with self.subTest(left=left):
                self.start("reveller")
                self.ask("CG_Resident_Info")
                periods = dict(self.ask("CG_Resident_Info"))["GC_Resident_Info"]
                self.pass_time(dict(zip(periods["functionIdList"], periods["endTime"]))[CHOICE] - kit.now() - left)
                shown = dict(self.ask("CG_ResetCopy_Activity", giftsId=PACK))["GC_ResetCopy_ActivityInfo"]
                self.assertAlmostEqual(told, shown["itemRewardList"]["endTime"] - kit.now(), delta=kit.MINUTE)

    def test_growth_packs_have_a_page_once_the_first_one_has_opened(self):
        GROWTH = 153
        for level, listed in (7, False), (8, True):
            self.player.answers["GC_Loading_Role"]["roleInfoBean"]["lv"] = level
            self.assertEqual(listed, GROWTH in dict(self.ask("CG_Resident_Info"))["GC_Resident_Info"]["functionIdList"])

    def test_a_levels_pack_waits_for_a_day(self):
        FIRST, SECOND = 1561, 1562

        def reach(level):
            self.player.state.setdefault("levels", {})[str(level)] = kit.now()
            return dict(self.stay())["GC_Resident_Activity"]["activityGiftBeanList"]

        offer, = reach(table("GiftsTemplateVO")[FIRST].openCondition)
        self.assertEqual(FIRST, offer["id"])
        self.assertAlmostEqual(kit.now() + kit.DAY, offer["surplusTime"], delta=kit.MINUTE)
        self.assertNotIn("GC_Resident_Activity", dict(self.stay()), "it has been told")
        self.assertEqual([True, False], [self.granted("CG_Charge_Direct", chargeId=FIRST) for _ in range(2)])
        self.assertEqual([SECOND], [each["id"] for each in reach(table("GiftsTemplateVO")[SECOND].openCondition)])
        self.pass_time(kit.DAY)
        self.assertEqual([], dict(self.stay())["GC_Resident_Activity"]["activityGiftBeanList"])
        self.assertFalse(self.granted("CG_Charge_Direct", chargeId=SECOND))

    def test_a_stage_a_floor_and_a_vip_level_bring_their_packs(self):
        STAGE, FLOOR, FIRST_VIP = 10310, 10, 2
        hero = self.player.answers["GC_HeroDetailedList_Show"]["showHeroDetailedList"][0]["key"]
        self.player.state["climbing_tower"] = {"layer": FLOOR}

        def win_stage():
            self.assertTrue(self.granted("CG_War_Start", waveId=STAGE, isFast=0, num=1))
            self.ask("CG_War_Report", warReportInfo={"waveId": STAGE}, ep=1000)

        def win_floor():
            with mock.patch.object(replays, "challenge", return_value={"won": True}), mock.patch.object(replays, "outcome", return_value=[]):
                self.assertTrue(self.granted("CG_Tower_Fight", towerId=FLOOR, heroKeys=[hero]))

        def rise():
            role = self.player.answers["GC_Loading_Role"]["roleInfoBean"]
            role.update(vipLv=FIRST_VIP - 1, vipIntegral=table("VipTemplateVO").where(vipLv=FIRST_VIP)[0].vipIntegral - 1)
            self.ask("CG_Charge_Direct", chargeId=501)

        for reach, pack in (win_stage, 1553), (win_floor, 2081), (rise, 91):
            with self.subTest(pack):
                self.assertFalse(self.granted("CG_Charge_Direct", chargeId=pack))
                reach()
                told = [each["id"] for name, fields in self.stay() if name == "GC_Resident_Activity" for each in fields["activityGiftBeanList"]]
                self.assertEqual([pack], told)
                self.assertEqual([True, False], [self.granted("CG_Charge_Direct", chargeId=pack) for _ in range(2)])
                self.stay()

    def test_a_round_of_goals_begins_once_the_last_one_is_collected(self):
        SPINS = 481
        self.start("reveller")

        def shown():
            fields = dict(self.ask("CG_Show_ActivityDetail", activityId=SPINS))["GC_Show_ActivityDetail"]
            first = fields["activityItemBeanList"][0]
            return fields["lunXunNum"], first["progress"].split("#")[-1], [goal["rewardState"] for goal in fields["activityItemBeanList"]]

        self.assertEqual((1, "0", [0, 0, 0]), shown())
        self.player.state.setdefault("wheel", {})["spins"] = 32  # two more than a round has
        self.assertEqual((1, "5", [1, 1, 1]), shown())
        self.assertTrue(self.granted("CG_Activity_GetReward", activityType=SPINS, activityItemId=1))
        self.assertEqual((1, "5", [2, 1, 1]), shown())
        self.assertTrue(self.granted("CG_Activity_GetReward", activityType=SPINS, activityItemId=ALL))
        self.assertEqual((2, "2", [0, 0, 0]), shown())
        self.player.state["wheel"]["spins"] = 90
        self.pass_time(7 * kit.DAY)
        self.ask("CG_Sys_GetTime")
        letter = next(each for each in self.player.answers["GC_Get_Email_List"]["getEmailList"] if each["title"] == "event_spins_01")
        self.assertEqual([10000, 100, 2], [each["rewardCount"] for each in letter["rewardDataList"]], "of the second and the third round")

    def test_recruits_beyond_the_first_round_count_in_the_second(self):
        AUDITIONS, GRAND_ONCE = 492, "2"
        self.start("keeper")

        def shown():
            fields = dict(self.ask("CG_Show_ActivityDetail", activityId=AUDITIONS))["GC_Show_UpStandardActivityDetail"]
            return fields["lunXunNum"], [(goal["progress"].split("#")[1:], goal["rewardState"]) for goal in fields["activityOptionalItem"]]

        shown()
        draws = self.player.state.setdefault("recruit", {}).setdefault("draws", {})
        draws[GRAND_ONCE] = draws.get(GRAND_ONCE, 0) + 12
        self.assertEqual((1, [(["5", "5"], 1), (["10", "10"], 1)]), shown())
        for goal in 1, 2:
            self.ask("CG_Select_ActivityItem_Reward", activityId=AUDITIONS, activityItemId=goal,
                     selectItem=[{"activityItemPos": 2, "libId": 2, "libPosId": 1}])
            self.assertTrue(self.granted("CG_Get_ActivityReward", activityId=AUDITIONS, conditionId=goal, count=0))
        self.assertEqual((2, [(["5", "2"], 0), (["10", "2"], 0)]), shown())

    def test_a_hero_counts_as_replaced_once_the_understudy_is_taken(self):
        UNDERSTUDIES, SAME_CAMP, SCRIPTS = 439, 1, 1006
        self.start("reveller")
        hero = next(each["key"] for each in self.player.answers["GC_HeroDetailedList_Show"]["showHeroDetailedList"]
                    if table("HeroTemplateVO")[each["heroId"]].star == 40000)

        def reached():
            return dict(self.ask("CG_Show_ActivityDetail", activityId=UNDERSTUDIES))["GC_Show_ActivityDetail"]["activityItemBeanList"][1]["param"]

        kit.Turn(self.player, None).give(kit.Kind.NormalItem, SCRIPTS, 20)
        chosen = dict(self.ask("CG_Hero_Substitution_Info", heroKey=hero, substitutionType=SAME_CAMP))["GC_Hero_Substitution_Info"]
        self.assertEqual("0", reached())
        self.assertTrue(self.granted("CG_Hero_Substitution", **chosen))
        self.assertEqual("1", reached())

    def test_heroes_of_every_camp_bring_a_reward_for_all(self):
        CAMPS, GOALS = 445, (1, 2, 3, 5, 6)  # an entry for each camp; the fourth one is the reward for all
        self.start("reveller")

        def claim(entry):
            return self.granted("CG_Activity_GetReward", activityType=CAMPS, activityItemId=entry)

        forms = table("HeroTemplateVO").rows
        camps = sorted({form.campType for form in forms if form.baseheroID})
        for goal, camp in zip(GOALS, camps, strict=True):
            hero = next(form.heroID for form in forms if form.campType == camp)
            self.assertFalse(claim(goal))
            self.assertFalse(claim(TOTAL))
            for _ in range(4):
                activities_goals.note_camp(kit.Turn(self.player, None), None, hero)
            self.assertEqual([True, False], [claim(goal) for _ in range(2)])
        self.assertEqual([True, False], [claim(TOTAL) for _ in range(2)])

    def test_a_small_card_pays_on_each_of_its_days_and_tells_of_its_end(self):
        CARD = 4471
        self.start("reveller")
        self.ask("CG_Loading_Role")
        self.assertEqual([True, False], [self.granted("CG_Charge_Direct", chargeId=CARD) for _ in range(2)])
        for days, letters in (0, 0), (1, 1), (0, 1), (2, 3), (20, 8), (1, 8):
            self.pass_time(days * kit.DAY)
            self.ask("CG_Sys_GetTime")
            self.assertEqual(letters, self.letters("Small_Card"))

    def test_a_task_of_a_day_to_come_is_not_ready(self):
        REHEARSALS = 466
        self.start("reveller")
        event = next(each for each in self.player.state["activities"].values() if each["type"] == REHEARSALS)
        self.ask("CG_Show_ActivityDetail", activityId=event["activityId"])
        counts = {str(row.missionType): 1000 for row in table("GrowupTaskTemplateVO").rows}
        self.player.state["growthTasks"]["counts"] = counts
        shown = dict(self.ask("CG_Show_ActivityDetail", activityId=event["activityId"]))[event["kind"]]
        ready = {table("GrowupTaskTemplateVO")[int(task["param"])].missionDays for task in shown["activityTaskList"] if task["rewardState"] == 1}
        self.assertEqual(shown["curDay"], max(ready))

    def test_the_pop_up_of_a_purchase_names_its_vip_points(self):
        BAG, DEAL, GEMS, CARD = 4621, 3671, 101, 1
        self.start("reveller")
        self.ask("CG_Loading_Role")
        for offer in BAG, DEAL, GEMS, CARD:
            product = next(row for row in table("ChargeTemplateVO").rows if row.statusID == offer)
            shown = dict(self.ask("CG_Charge_Direct", chargeId=product.ID))["GC_Sys_Reward"]["rewardList"]
            self.assertIn(kit.reward(kit.Kind.vipnumber, 0, product.getVIPExp), shown)

    def test_the_first_deals_of_the_day_end_with_it_too(self):
        self.start("newcomer")
        self.ask("CG_Show_ActivityDetail", activityId=367)
        self.assertEqual(kit.day_begins(kit.this_day() + 1), self.player.state["activities"]["367"]["endTime"])

    def test_market_day_is_cheaper_than_the_market(self):
        MARKET, GEMS = 3, 2
        market = {good.itemID: good.price / good.theNumber
                  for good in table("PvPshopTemplateVO").where(shopType=MARKET, sellType=GEMS)}
        self.start("reveller")
        self.ask("CG_Loading_Role")
        day = dict(self.ask("CG_Show_ActivityDetail", activityId=MARKET_DAY))["GC_Show_ExchangeDetail"]
        compared = 0
        for offer in day["exchangeActivityItemList"]:
            (thing,), (before,), (now,) = offer["itemRewardList"], offer["beforeConsumeList"], offer["afterConsumeList"]
            if before["rewardKind"] == GEMS and thing["rewardId"] in market:
                usual = market[thing["rewardId"]] * thing["rewardCount"]
                self.assertEqual(usual, before["rewardCount"])
                self.assertLess(now["rewardCount"], usual)
                compared += 1
        self.assertGreater(compared, 0)


if __name__ == "__main__":
    unittest.main()
