"""What the other players have and do."""
import itertools
import unittest

from fixtures import Days, Login
import kit
from kit import table
from login_centre import PLAYERS_PER_SERVER
from rules import rankings
from rules.people import contests, growth, line_ups, population, who


class ContestsTest(Days):
    def setUp(self):
        super().setUp()
        self.turn = kit.Turn(self.player, Login(self.game.centre, self.player.uid, self.player))

    def test_an_event_ends_with_the_points_that_its_places_are_worth(self):
        start = kit.now()
        contest = contests.Contest("kites", start, start + 5 * kit.DAY, best=800, least=60, unit=10)
        before = dict.fromkeys(population.at_home(self.turn), 0)
        for _ in range(6):
            done = contests.have_done(self.turn, contest, before)
            self.assertTrue(all(done[key] >= points for key, points in before.items()), "nobody loses points")
            before = done
            self.pass_time(kit.DAY)
        ranked = sorted(done.values(), reverse=True)
        self.assertEqual([*range(860, 99, -40)], ranked[:20])
        self.assertLess(ranked[20], 100)
        crowd = contests.have_done(self.turn, contest._replace(crowd=30), before)
        self.assertIn(sum(points > 0 for points in crowd.values()), range(21, 31))

    def test_the_others_gain_levels_and_power_more_and_more_slowly(self):
        keys = population.everybody(self.turn)
        first = {key: who(self.turn, key).level for key in keys}
        rising = [key for key in keys if first[key] < 100]
        for days, levels in (60, 4), (305, 7):
            self.pass_time(days * kit.DAY)
            self.assertAlmostEqual(levels, sum(who(self.turn, key).level - first[key] for key in rising) / len(rising), delta=0.5)
        self.assertLessEqual(max(who(self.turn, key).level for key in keys), growth.TOP_LEVEL)
        power = [sum(who(self.turn, key, moment).power for key in rising[::10]) for moment in (0, None)]
        self.assertGreater(power[1], 1.1 * power[0])
        self.assertEqual(first, {key: who(self.turn, key).first_level for key in keys})

    def test_nobody_loses_a_hero_or_power_with_a_new_level(self):
        for key in population.everybody(self.turn)[::20]:
            first, face = who(self.turn, key).first_level, who(self.turn, key).face
            teams = [line_ups.whole(key, level, face, first) for level in range(first, min(first + 8, growth.TOP_LEVEL) + 1)]
            for before, team in itertools.pairwise(teams):
                with self.subTest(key):
                    self.assertLessEqual(*({table("HeroTemplateVO")[hero["heroId"]].baseheroID for hero in each} for each in (before, team)))
                    self.assertLessEqual(line_ups.power(before), line_ups.power(team))

    def test_the_last_minutes_bring_nothing_that_only_a_letter_tells(self):
        end = kit.now() + 3 * kit.DAY + 1
        for key in population.at_home(self.turn)[:20]:
            told = [contests.progress(key, kit.now(), end, end + moment) for moment in (-contests.TOLD_EVERY - kit.MINUTE, -10_000, 0)]
            self.assertEqual([True, 1, 1], [told[0] < 1, *told[1:]])

    def test_what_is_shared_out_adds_up(self):
        for total, weights in (100, {1: 1, 2: 1, 3: 1}), (7, {1: 5, 2: 0, 3: 90}), (0, {1: 3}), (9, {}):
            shares = contests.shared_out(total, weights)
            self.assertEqual(total if weights else 0, sum(shares.values()))
            self.assertEqual(sorted(weights, key=weights.get), sorted(shares, key=lambda key: (shares[key], weights[key])))

    def test_an_ending_is_written_once(self):
        own = self.player.answers["GC_Loading_Role"]["roleInfoBean"]["roleKey"]
        for edition in range(contests.REMEMBERED + 2):
            for points in 30, 99:  # the second one comes too late
                ending = contests.close(self.turn, "kites", edition, contests.standing(self.turn, {own: points, 1: 50, 2: 0}))
                self.assertEqual(({1: 50, own: 30}, 2, 80), ending)
        self.assertEqual([*range(contests.REMEMBERED + 1, 1, -1)], list(contests.endings(self.turn, "kites")))

    def test_the_best_of_each_camp_are_as_strong_as_their_dots_take_for_granted(self):
        for server in 0, 2:
            self.player = self.game.accounts.player(1001 + server * PLAYERS_PER_SERVER)
            self.ask("CG_Loading_Role")
            for camp in range(3):
                best = next(iter(rankings.standing(kit.Turn(self.player, None), rankings.FIRST_CAMP + camp).listed.values()))
                self.assertGreaterEqual(best, rankings.CAMP_BEST, (server, camp))


if __name__ == "__main__":
    unittest.main()
