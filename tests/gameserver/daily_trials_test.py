"""Daily trials."""
import unittest

from fixtures import Days
import clock
import kit


class DailyTrialsTest(Days):
    def tries(self, trial):
        return dict(self.ask("CG_WarDaily_ChallengeTimes", instanceType=trial))["GC_WarDaily_ChallengeTimes"]["SubCustoms"]["surplusFightCount"]

    def test_a_fight_over_the_night_is_paid_and_counts_for_the_day_before(self):
        FOR_GOLD, FENCING, WEDNESDAY = 1, 2, 3  # one trial opens every day, the other not on Thursdays
        for trial in FOR_GOLD, FENCING:
            with self.subTest(trial=trial):
                while kit.weekday_of(kit.this_day()) != WEDNESDAY:
                    self.pass_time(kit.DAY)
                self.pass_time(clock.until_day(kit.this_day() + 1) - 60_000)
                easiest = trial * 100 + 1
                self.assertTrue(self.granted("CG_WarDaily_Challenge", warDailyId=easiest))
                self.pass_time(120_000)
                result = dict(self.ask("CG_WarDaily_End", warDailyEnd={"warDailyId": easiest, "warDailyValue": 100}))["GC_War_End"]
                self.assertTrue(result["RewardsList"])
                self.assertEqual(2, self.tries(trial))


if __name__ == "__main__":
    unittest.main()
