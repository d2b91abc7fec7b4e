"""What is owed at the end of a day, a season or an event, whoever looks on."""
import unittest

from fixtures import CODEC, Days, Login, Record
import clock
import kit
from rules import adverts, festival_board, offers

WEEK = 7 * 24
BOX_OF_THE_DAY, PARCEL, FESTIVAL_GIFT = 4701, 467, 4791  # products of events
GUEST_STARS = 7  # a pool of heroes
POT = 34  # in which the money tree's gems are caught


class SeasonsTest(Days):
    def ask(self, name, **fields):
        """Of somebody who stays signed in."""
        return self.game.decide(self.login, CODEC.lists.requests[name], Record(fields), "usual")

    def play(self, sample, visits, state):
        """Visits the modes, and plays them as the state tells."""
        clock.ahead = 0
        self.start(sample)
        self.login = Login(self.game.centre, self.player.uid, self.player)
        self.ask("CG_Loading_Role")
        self.ask("CG_Sys_GetTime")
        for name, fields in visits.items():
            self.ask(name, **fields)
        for topic, values in state.items():
            self.player.state.setdefault(topic, {}).update(values)

    def test_what_was_earned_and_not_collected_comes_by_mail_without_a_visit(self):
        fort = {"land": 2, "fort": 201, "since": clock.now(), "fetched": clock.now(), "watched": clock.now() + WEEK * kit.HOUR, "morale": 100,
                "garrison": 117, "team": [5001]}
        cases = (  # sample, what is visited, what is done there, hours, letters
            ("veteran", {"CG_WarHighest_Enter": {}}, {"war_highest": {"scores": {"1/10103": 1120}}}, WEEK, {"function_summit_war": 1}),
            ("veteran", {"CG_Show_CrossPlane_Info": {"showType": 0}}, {"plane_war": {"fought": 1}, "plane_war_day": {"fights": 3}}, WEEK,
             {"function_rift_war": 1, "Airship_MailFinal": 1}),
            ("veteran", {"CG_Show_Arenanew": {}}, {"arena": {"fought": True, "points": 1500}}, WEEK,
             {"function_arena": 1, "ArenaNew_Mail_Season": 1}),
            ("veteran", {"CG_Show_CrossArena": {"rankType": 0}, "CG_Reward_Info": {"rewardType": 0}}, {
                "cross_arena": {"fought": 4, "points": 1500, "taken": []}, "cross_arena_today": {"fights": 9, "wins": 9}}, WEEK,
             {"function_world_arena": 2}),
            ("member", {"CG_Show_CrossMine_Info": {}}, {"cross_alliance": {"supplies": 5000, "own": [fort]},
                                                        "cross_alliance_today": {"done": {"1": 9}}}, WEEK,
             {"function_alliance_war": 2, "Alliance_MailPlace": 1}),
            ("member", {"CG_Club_Enter_Dice": {}}, {"club_dice_week": {"sixes": 60}}, WEEK, {"club_function_dice": 1}),
            ("veteran", {"CG_WorldBoss_Operate": {"opearteType": 1}}, {"world_boss": {"hurt": 10 ** 6}}, 3, {"world_boss_mail": 1}),
            ("reveller", {"CG_Show_Year_World_Boss_Data": {}}, {"year_boss": {"hurt": 10 ** 5}}, 24, {"YearBoss_mail": 1}),
            ("reveller", {"CG_Check_Details": {}}, {"intervalChest": {"visits": adverts.FILMS}}, WEEK, {"function_interval_chest": 1}),
            ("reveller", {"CG_Charge_Direct": {"chargeId": POT}}, {}, WEEK, {"event_money_tree_01": 1}))
        for sample, visits, state, hours, letters in cases:
            with self.subTest(str(letters)):
                self.play(sample, visits, state)
                clock.ahead += hours
                for _ in range(2):  # once
                    self.ask("CG_Sys_GetTime")
                    self.assertEqual(letters, {title: self.letters(title) for title in letters})

    def test_a_reward_that_nobody_has_chosen_comes_by_mail_too(self):
        draws = {"2": 5}  # as many as the first goal asks for
        self.play("keeper", {}, {"recruit": {"draws": draws}})
        clock.ahead += WEEK
        self.assertTrue(self.granted("CG_Sys_GetTime"))
        for title in "event_auditions_01", "event_bags_01":  # of which one bag is free
            letter = next(each for each in self.player.answers["GC_Get_Email_List"]["getEmailList"] if each["title"] == title)
            self.assertEqual(2, len(letter["rewardDataList"]), title)

    def test_events_pay_also_when_their_next_edition_has_begun(self):
        self.play("reveller", {"CG_Tumbling_Choose_Team_ILR": {}, "CG_Tumbling_Draw_ILR": {"count": 1}}, {})
        for activity in self.player.state["activities"].values():
            activity["renews"] = True
        clock.ahead += WEEK
        answers = self.ask("CG_Sys_GetTime")
        for title in ("function_thief_hunt", "function_treasure_search", "GoldListRanking_Charge", "function_recruiting_race",
                      "function_power_race"):
            self.assertTrue(self.letters(title), title)
        self.assertTrue(all(each["endTime"] > clock.now() for each in dict(answers)["GC_Show_Activity"]["activityList"]),
                        "whoever has stayed is told of the next one")

    def test_the_next_edition_begins_as_the_last_one_did(self):
        shown = [("CG_Show_GoldTree", {}), ("CG_Show_FeedBack_Data", {}), ("CG_RoyalTreasure_Show_ILR", {})] + [
            ("CG_Show_ActivityDetail", {"activityId": id}) for id in (364, 365, 366, 457, 459)]

        def lasting(value):
            """What it says without times."""
            if isinstance(value, dict):
                return {name: lasting(each) for name, each in value.items() if each and "time" not in name.lower()}
            return [lasting(each) for each in value] if isinstance(value, list) else value

        def look():
            return {(name, *request.values()): lasting([fields for _, fields in self.ask(name, **request)]) for name, request in shown}

        self.play("reveller", {}, {})
        for activity in self.player.state["activities"].values():
            activity["renews"] = True
        first = look()
        self.ask("CG_RoyalTreasure_GetReward_ILR", activityItemId=1, Ids=[1, 2])
        for status in kit.constants().moneyTreeStatusId, 3641, 4591, 4791:
            self.ask("CG_Charge_Direct", chargeId=kit.table("ChargeTemplateVO").where(statusID=status)[0].ID)
        for _ in range(3):
            self.ask("CG_HappyGo_Dice")
        for type in range(1, 5):
            self.ask("CG_Get_FeedBack_Award", type=type)
        used = look()
        clock.ahead += 2 * WEEK
        self.ask("CG_Sys_GetTime")
        now = look()
        for each in first:
            with self.subTest(each):
                self.assertNotEqual(first[each], used[each])
                self.assertEqual(first[each], now[each])

    def test_a_patrons_day_that_was_paid_outlasts_its_month(self):
        last, paid = {"type": 2, "progress": 30, "status": 1, "day": kit.this_day()}, {"type": 3, "progress": 9, "status": 0, "day": 0}
        self.play("reveller", {}, {"signIn": {"tracks": [last, paid]}})
        clock.ahead += 24
        for _ in range(2):
            self.ask("CG_Show_SignIn")
            self.assertEqual(1, self.letters("SignIn_Month"))

    def test_patrons_who_are_ahead_of_the_month_keep_their_place_in_it(self):
        ahead = {"type": 3, "progress": 30, "status": 1, "day": kit.this_day()}
        self.play("reveller", {}, {"signIn": {"tracks": [{"type": 2, "progress": 12, "status": 0, "day": 0}, ahead]}})
        clock.ahead += 24
        tracks = dict(self.ask("CG_Show_SignIn"))["GC_Show_SignIn"]["signInList"]
        self.assertEqual([12, 1], [track["progress"] for track in tracks])

    def test_an_edition_that_begins_on_the_same_day_sells_its_prize_anew(self):
        self.play("reveller", {}, {})
        product = next(iter(kit.table("ChargeTemplateVO").where(statusID=offers.PRIZE_PRODUCT))).ID
        self.assertTrue(self.granted("CG_Charge_Direct", chargeId=product))
        self.assertFalse(self.granted("CG_Charge_Direct", chargeId=product), "the second half comes later")
        self.player.state["activities"][str(offers.PRIZE)].update(renews=True, endTime=clock.now() + 1)
        clock.ahead += 0.001
        self.assertFalse(dict(self.ask("CG_Show_Favorable_Data"))["GC_Show_Favorable_Data"]["buyNum"])
        self.assertTrue(self.granted("CG_Charge_Direct", chargeId=product))

    def test_whoever_has_half_a_prize_is_sold_the_other_half_on_the_next_day_too(self):
        self.play("reveller", {}, {})
        product = next(iter(kit.table("ChargeTemplateVO").where(statusID=offers.PRIZE_PRODUCT))).ID
        for half in 1, 2:
            self.assertTrue(self.granted("CG_Charge_Direct", chargeId=product))
            self.assertEqual(half, dict(self.ask("CG_Show_Favorable_Data"))["GC_Show_Favorable_Data"]["buyNum"])
            clock.ahead += 24

    def test_whoever_stays_is_told_of_ends_that_no_list_has(self):
        self.play("reveller", {"CG_Red_Point": {}}, {})
        self.assertNotIn("GC_Get_MammonInfo", dict(self.ask("CG_Sys_GetTime")))
        clock.ahead += WEEK
        told = dict(self.ask("CG_Sys_GetTime"))
        self.assertGreater(told["GC_Get_DiamondClonInfo"]["surplustime"], 0)  # the next edition
        self.assertFalse(told["GC_Show_Recommend_Preferential"].get("lvPreferential"))
        self.assertNotIn("GC_Get_DiamondClonInfo", dict(self.ask("CG_Sys_GetTime")))

    def test_what_has_ended_sells_nothing_and_has_no_time_left(self):
        def play(sample, visits):
            self.play(sample, visits, {})
            for activity in self.player.state["activities"].values():
                activity["renews"] = False

        def buy(status):
            return "CG_Charge_Direct", {"chargeId": next(iter(kit.table("ChargeTemplateVO").where(statusID=status))).ID}

        coins, hammers = {"CG_Show_TreviInfo_List": {"type": 1}}, {"CG_Show_Egg_Data": {}}
        packed, recruit = {"CG_RoyalTreasure_GetReward_ILR": {"activityItemId": 1, "Ids": [1, 2]}}, {"isDiamond": 1, "isFree": 0, "showStatus": 0}
        for sample, visits, (name, fields) in (
                ("reveller", {}, buy(kit.constants().moneyTreeStatusId)), ("host", {}, buy(kit.constants().heroSendGiftStatusId)),
                ("reveller", {}, buy(offers.PRIZE_PRODUCT)), ("reveller", {}, buy(next(iter(festival_board.BAGS)))),
                ("patron", {}, buy(BOX_OF_THE_DAY)), ("reveller", {}, buy(PARCEL)), ("reveller", packed, buy(FESTIVAL_GIFT)),
                ("reveller", {}, ("CG_Hero_Recruit", {"recruitId": GUEST_STARS} | recruit)),
                ("reveller", coins, ("CG_Trevi_do", {"num": 1})), ("reveller", hammers, ("CG_Egg_Frenzy", {"seat": 1}))):
            with self.subTest(f"{name} {fields}"):
                play(sample, visits)
                self.assertTrue(self.granted(name, **fields))
                clock.ahead += 4 * WEEK
                self.assertFalse(self.granted(name, **fields))
        for sample, name, left in ("host", "Show_Hero_Gift_Data", "lastTime"), ("host", "Hero_Trial_Info", "trialTime"), ("reveller", "Show_TurnTable", "freeTime"):
            with self.subTest(name):
                play(sample, {})
                for hours, runs in (0, True), (4 * WEEK, False):
                    clock.ahead += hours
                    self.assertEqual(runs, dict(self.ask(f"CG_{name}"))[f"GC_{name}"].get(left, 0) > 0)


if __name__ == "__main__":
    unittest.main()
