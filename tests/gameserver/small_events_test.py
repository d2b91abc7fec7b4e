"""Small events: the red envelopes, the bargain and the letter."""
import unittest

from fixtures import Days
import kit
from rules.letters import DAYS


class SmallEventsTest(Days):
    def test_a_part_of_what_was_bought_comes_back_on_the_days_after(self):
        self.start("reveller")

        def letters():
            self.ask("CG_Sys_GetTime")
            kept = self.player.answers.get("GC_Get_Email_List", {}).get("getEmailList", [])
            return [each for each in kept if each["title"] == "function_red_envelopes"]

        def paid():
            return [each["rewardDataList"][0]["rewardCount"] for each in letters()]

        self.ask("CG_Loading_Role")
        self.assertEqual([], paid())
        self.pass_time(kit.DAY)
        for _ in range(2):  # once a day
            self.assertEqual([300], paid())
        self.ask("CG_Charge_Direct", chargeId=3)
        for activity in self.player.state["activities"].values():
            activity["renews"] = True
        self.pass_time(7 * kit.DAY)
        self.assertEqual([30, 300], sorted(paid()), "also once the next event has begun")
        last, first = [each["createtime"] for each in letters()]
        self.assertEqual(kit.DAY, last - first, "each has the date of its day")

    def test_a_bargain_runs_only_for_those_who_were_offered_one(self):
        for sample, runs in ("reveller", True), ("veteran", False):
            with self.subTest(sample):
                self.start(sample)
                self.ask("CG_Loading_Role")
                bargain = dict(self.ask("CG_Open_Charge"))["GC_Get_SeckillCharge"]
                self.assertEqual(runs, bargain.get("surplustime", 0) > 0)

    def test_the_letter_counts_the_days_up_to_its_own_date(self):
        self.start("reveller")
        self.ask("CG_Loading_Role")

        def days():
            facts = dict(self.ask("CG_Show_LetterInfo_List"))["GC_Show_LetterInfo"]["letterBean"]
            return next(fact["param"] for fact in facts if fact["type"] == DAYS)

        written = days()
        self.pass_time(kit.DAY)
        self.assertEqual(written, days())


if __name__ == "__main__":
    unittest.main()
