"""Daily trials."""
import unittest

from fixtures import Days
import clock
import kit
from game_tables import table
from rules import campaign, daily_trials


class DailyTrialsTest(Days):
    def tries(self, trial):
        return dict(self.ask("CG_WarDaily_ChallengeTimes", instanceType=trial))["GC_WarDaily_ChallengeTimes"]["SubCustoms"]["surplusFightCount"]

    def wait_for_wednesday(self):
        """On which every trial here is open."""
        WEDNESDAY = 3
        self.pass_time((WEDNESDAY - kit.weekday_of(kit.this_day())) % 7 * kit.DAY)

    def test_a_fight_over_the_night_is_paid_and_counts_for_the_day_before(self):
        FOR_GOLD, FENCING = 1, 2  # one trial opens every day, the other not on Thursdays
        for trial in FOR_GOLD, FENCING:
            with self.subTest(trial=trial):
                self.wait_for_wednesday()
                self.pass_time(clock.until_day(kit.this_day() + 1) - 60_000)
                easiest = trial * 100 + 1
                self.assertTrue(self.granted("CG_WarDaily_Challenge", warDailyId=easiest))
                self.pass_time(120_000)
                result = dict(self.ask("CG_WarDaily_End", warDailyEnd={"warDailyId": easiest, "warDailyValue": 100}))["GC_War_End"]
                self.assertTrue(result["RewardsList"])
                self.assertEqual(2, self.tries(trial))

    def test_a_trial_for_patrons_opens_with_their_vip_level(self):
        FALLEN_STARS = 5
        self.wait_for_wednesday()
        self.ask("CG_Loading_Role")
        for level, opens in (3, False), (4, True):
            with self.subTest(vip=level):
                self.player.answers["GC_Loading_Role"]["roleInfoBean"]["vipLv"] = level
                self.assertEqual(opens, FALLEN_STARS in dict(self.ask("CG_WarDaily_Info"))["GC_WarDaily_Info"]["WarDailyTypes"])
                self.assertEqual(opens, self.granted("CG_WarDaily_Challenge", warDailyId=501))

    def test_a_trial_for_gold_brings_as_much_as_two_sweeps(self):
        FOR_GOLD, LEAST, MOST = 1, 40, 156  # the trial; the units that it may bring
        for trial in table("DailyInstanceTemplateVO").where(instanceType=FOR_GOLD):
            best = 0  # of the stages that are open at its level
            for _, stage in sorted(campaign.waves().items()):
                if stage.activeLevel > trial.openLv:
                    break
                best = max(best, stage.money * campaign.is_normal(stage))
            unit = table("RewardTemplateVO")[trial.rewardType].itemNum
            self.assertEqual(f"{int(kit.Kind.Silver)}|0|{LEAST * unit}|{MOST * unit}", trial.bounsShow[0])
            self.assertGreaterEqual(MOST * unit, 2 * best, trial.ID)

    def test_stars_tell_how_much_of_a_trial_was_done(self):
        all_taken = 0  # of the beast's health
        for trial, values in ((101, (1, 78, 156)), (201, (72, 130, 145)), (302, (4999, 8999, kit.WHOLE)), (405, (9000, 1001, all_taken)),
                              (501, (18, 129, 130))):
            row = table("DailyInstanceTemplateVO")[trial]
            self.assertEqual([1, 2, 3], [daily_trials.stars(row, value) for value in values], trial)
        self.wait_for_wednesday()
        for value, outcome in (0, (0, 0)), (100, (1, 2)):
            self.ask("CG_WarDaily_Challenge", warDailyId=101)
            result = dict(self.ask("CG_WarDaily_End", warDailyEnd={"warDailyId": 101, "warDailyValue": value}))["GC_War_End"]
            self.assertEqual(outcome, (result["win"], result["star"]))

    def test_each_difficulty_brings_clearly_more_than_the_one_before(self):
        def most(trial):
            """With all the health that is left of the escorted, or nothing of the beast's; and as many points."""
            return max(count for value in (0, kit.WHOLE) for _, _, count in daily_trials.rewards(trial, value))
        trials = table("DailyInstanceTemplateVO").rows
        for easier, harder in zip(trials, trials[1:]):
            if easier.instanceType == harder.instanceType:
                self.assertGreaterEqual(most(harder), 1.3 * most(easier), harder.ID)


if __name__ == "__main__":
    unittest.main()
