"""The mailbox, and what is sent to it."""
import unittest
from unittest import mock

from fixtures import Days
from game_tables import Record
import kit
from kit import Kind, table
from rules import mail, treasure_search


GOLD_LETTER = 40003  # one of veteran's, with 50,000 gold
MONTH_CARD = 1  # a product
TICKET = 201  # for a recruit

class MailTest(Days):
    def test_a_mail_is_collected_once_and_can_then_be_deleted(self):
        self.start("veteran")
        before = self.gold()
        self.ask("CG_Receive_Annex", key=GOLD_LETTER)
        self.ask("CG_Receive_All_Annex")
        self.assertEqual(self.gold() - before, 50000)
        self.ask("CG_Delete_Email")
        self.assertEqual(dict(self.ask("CG_Get_EmailList"))["GC_Get_Email_List"]["getEmailList"], [])

    def test_all_letters_are_collected_at_once_however_many_wait(self):
        self.start("veteran")
        self.ask("CG_Receive_All_Annex")
        gifts = [kit.reward(Kind.Diamond, 0, 3), kit.reward(Kind.NormalItem, TICKET, 1)]
        for _ in range(200):
            mail.send(kit.Turn(self.player, None), "title", "text", gifts)
        answers = self.ask("CG_Receive_All_Annex")
        self.assertLess(len(answers), 256, "a reply has no room for more")
        self.assertEqual([(Kind.Diamond, 600), (Kind.NormalItem, 200)],
                         [(each["rewardKind"], each["rewardCount"]) for each in dict(answers)["GC_Sys_Reward"]["rewardList"]])

    def test_read_letters_whose_gifts_wait_are_not_deleted(self):
        self.start("veteran")
        self.ask("CG_Read_Email", key=GOLD_LETTER)
        self.ask("CG_Delete_Email")
        kept = dict(self.ask("CG_Get_EmailList"))["GC_Get_Email_List"]["getEmailList"]
        self.assertIn(GOLD_LETTER, [each["key"] for each in kept])

    def test_the_city_calls_for_gifts_and_for_letters_that_came_after_the_last_look(self):
        def called():
            dots = dict(self.ask("CG_Red_Point"))["GC_Red_Point"]["redPointsList"]
            return next(dot["isLight"] for dot in dots if dot["type"] == mail.MAIL_DOT)
        self.start("veteran")
        self.ask("CG_Read_Email", key=GOLD_LETTER)
        for _ in range(2):
            mail.send(kit.Turn(self.player, None), "title", "text", [])
            self.assertTrue(called())
            self.ask("CG_Receive_All_Annex")
            self.assertFalse(called())

    def test_letters_are_dated_by_when_it_happened(self):
        self.start("reveller")
        self.ask("CG_Loading_Role")
        self.ask("CG_Sys_GetTime")
        old = {each["key"] for each in mail.mails(kit.Turn(self.player, None))}
        self.pass_time(29 * kit.HOUR)
        self.ask("CG_Loading_Role")
        self.ask("CG_Sys_GetTime")
        new = [each for each in mail.mails(kit.Turn(self.player, None)) if each["key"] not in old]
        self.assertGreater(len(new), 1)
        self.assertEqual([], [each["title"] for each in new if kit.now() - each["createtime"] < kit.MINUTE])

    def test_who_comes_back_late_reads_when_it_was(self):
        self.from_noon_on()
        self.start("member")
        heroes = dict(self.ask("CG_Loading_Role"))["GC_HeroDetailedList_Show"]["showHeroDetailedList"]
        castle = dict(self.ask("CG_Club_Enter_Battle"))["GC_Club_Enter_Battle"]["clubCastleInfoList"][0]
        self.assertTrue(self.granted("CG_Club_Help_Hero", heroId=heroes[0]["heroId"], castleId=castle["castleId"]))
        self.player.state["club_dungeon"]["hero"]["fightPower"] = 1_000_000
        self.ask("CG_Sys_GetTime")
        for title, away, first, last in ("clubfb_mail", 2, 0, 0.5), ("Club_MailExpelled", 20, 14, 14.01):  # days
            left = kit.now()
            self.pass_time(away * kit.DAY)
            self.ask("CG_Sys_GetTime")
            dates = [each["createtime"] - left for each in mail.mails(kit.Turn(self.player, None)) if each["title"] == title]
            self.assertEqual([True], [first * kit.DAY <= date <= last * kit.DAY for date in dates], title)

    def test_what_a_side_mode_owes_comes_by_mail_once_its_time_is_up(self):
        self.start("reveller")
        self.ask("CG_Loading_Role")

        def win_labyrinth(run):
            """Without stepping out of it."""
            run.update(scores=[500] * 3, at=[2, len(run["layers"][2]) - 1, 0])
            run["layers"][2][-1][0]["status"] = 1

        def win_board(state):
            state["board"]["state"] = 1

        def find_treasure(state):
            """With the whole map, but without a step towards it."""
            state["taken"] = list(range(1, 10))

        modes = (("CG_Show_Lamp_Info", "labyrinth", "function_labyrinth", win_labyrinth),
                 ("CG_Elitenew_Info", "ruri_chess", "function_paper_chess", win_board),
                 ("CG_Show_Treasure", "treasure_search", "function_treasure_search", find_treasure))
        for request, topic, _, win in modes:
            self.ask(request)
            win(self.player.state[topic])
        for expected, time_passed in ((0, 0), (1, 7 * kit.DAY), (1, 0)):
            self.pass_time(time_passed)
            self.ask("CG_Sys_GetTime")
            self.assertEqual([expected] * 3, [self.letters(title) for *_, title, _ in modes])

    def test_fortune_sticks_that_nobody_has_drawn_win_at_the_end_of_the_day(self):
        self.start("veteran")
        for _ in range(2):
            self.ask("CG_Worship")
        self.pass_time(kit.DAY)
        with mock.patch("random.choices", lambda prizes, weights: prizes[:1]):
            self.ask("CG_Sys_GetTime")
        self.assertEqual(2, self.letters("Impress_mail"))

    def test_points_of_the_treasure_search_come_only_while_its_trade_is_open(self):
        for days, open_trade in (5, True), (7, False):
            with self.subTest(days=days):
                self.start("reveller")
                self.ask("CG_Show_Treasure")
                self.player.state["treasure_search"]["map"] = {
                    "currentPos": treasure_search.LAST, "secretMapList": [],
                    "rewardList": [kit.reward(Kind.Diamond, 0, 50), kit.reward(Kind.SearchTreasureScore, 0, 9)]}
                self.pass_time(days * kit.DAY)
                self.ask("CG_Sys_GetTime")
                letter = next(each for each in self.player.answers["GC_Get_Email_List"]["getEmailList"] if each["title"] == "function_treasure_search")
                kinds = {each["rewardKind"] for each in letter["rewardDataList"]}
                self.assertEqual((True, open_trade), (Kind.Diamond in kinds, Kind.SearchTreasureScore in kinds))
                self.pass_time(30 * kit.DAY)
                self.ask("CG_Sys_GetTime")
                self.assertTrue(self.granted("CG_Receive_Annex", key=letter["key"]))

    def test_a_month_card_pays_for_each_of_its_days_also_for_those_away_and_tells_of_its_end(self):
        def gems_after(days):
            self.pass_time(days * kit.DAY)
            self.ask("CG_Loading_Role")
            letters = [*dict(self.ask("CG_Get_EmailList"))["GC_Get_Email_List"]["getEmailList"]]
            self.ask("CG_Receive_All_Annex")
            self.ask("CG_Delete_Email")
            return sum(letter["rewardDataList"][0]["rewardCount"] for letter in letters if letter["content"] == "charge_card_mail")

        self.start("keeper")
        self.ask("CG_Charge_Direct", chargeId=MONTH_CARD)
        self.assertEqual([100, 100, 300, 2500, 0], [gems_after(days) for days in (0, 1, 3, 40, 1)])
        letters = [(each["title"], each["content"]) for each in self.player.answers["GC_Get_Email_List"]["getEmailList"]]
        self.assertEqual(1, letters.count(("charge_month_card", "charge_card_ended")))
        self.ask("CG_Charge_Direct", chargeId=MONTH_CARD)
        self.assertEqual(100, gems_after(0))

    def test_a_place_brings_what_its_row_tells(self):
        rows = [Record({"first": first, "last": last, "rewards": [(Kind.Diamond, 0, gems)]})
                for first, last, gems in ((1, 1, 9), (2, 5, 6), (10, 0, 3))]
        for place, gems in (0, None), (1, 9), (5, 6), (6, None), (700, 3):
            with self.subTest(place), mock.patch.object(mail, "send") as send:
                mail.send_prize(None, "title", "text", rows, place, "first", "last")
                expected = [mock.call(None, "title", "text", [kit.reward(Kind.Diamond, 0, gems)], place)] if gems else []
                self.assertEqual(expected, send.mock_calls)

    def test_of_several_rankings_a_day_the_best_place_is_paid_once(self):
        self.start("keeper")
        turn, rows = kit.Turn(self.player, None), table("CompetitionRankRewardTemplateVO").rows
        brought = [next(count for kind, _, count in row.rewards if kind == Kind.CompetitionJiFen) for row in rows]
        for place, day, expected in (4, 1, brought[3]), (12, 1, 0), (1, 1, brought[0] - brought[3]), (1, 1, 0), (1, 2, brought[0]):
            with self.subTest(place=place, day=day), mock.patch.object(mail, "send") as send:
                mail.send_prize(turn, "title", "text", rows, place, of_day=("tournament", day))
                (_, _, content, rewards, told), = (call.args for call in send.mock_calls)
                self.assertEqual((place, "text" if expected else "Mail_PlacePaid"), (told, content))
                self.assertEqual(expected, sum(each["rewardCount"] for each in rewards if each["rewardKind"] == Kind.CompetitionJiFen))
                self.assertEqual(bool(expected), bool(rewards), "a worse place brings nothing of another kind either")


if __name__ == "__main__":
    unittest.main()
