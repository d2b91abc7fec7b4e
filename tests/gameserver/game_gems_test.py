"""Whatever can be drawn, spun or played for gems again and again takes more of them than it pays, however well one plays."""
import collections
import itertools
import math
import random
import unittest
from unittest import mock

from fixtures import Days, Login
import kit
from game_tables import table
from rules import (all_star, all_star_stakes, all_star_world, all_star_world_bets, arena, competition, golden_eggs, infinite_tower, mystery_land,
                   shop, thief_hunt)
from rules.people import matches, population

GEMS = 10 ** 7  # to begin with
TOKENS, HAMMERS, EGG_HAMMER = 2601, 3017, 325  # goods of the mall, and an item


def gems_in(rewards):
    return sum(each["rewardCount"] for each in rewards if each["rewardKind"] == kit.Kind.Diamond)


class GamesForGemsTest(Days):
    def setUp(self):
        super().setUp()
        random.seed(5)

    def begin(self, sample="reveller"):
        self.start(sample)
        self.ask("CG_Loading_Role")
        self.purse().update(diamond=GEMS, gold=10 ** 9)

    def purse(self):
        return self.player.answers["GC_Loading_Role"]["roleResBean"]

    def must(self, name, **fields):
        """The answers to a request that has to be granted."""
        answers = self.ask(name, **fields)
        self.assertTrue(all(values.get("feedback", 1000) == 1000 for _, values in answers if values), (name, fields, answers))
        return dict(answers)

    def spin(self):
        self.must("CG_Buy_Mall", shopId=TOKENS, count=9)
        self.must("CG_Play_TurnTable", playCount=10)

    def break_eggs(self):
        """Takes fresh eggs until the most gems are among them, and breaks them up to these."""
        wanted = max(gems_in([kit.reward(*prize)]) for prize in golden_eggs.GREAT)
        eggs = self.must("CG_Refresh_Egg_Data")["GC_Refresh_Egg_Data"]["awardList"]
        left = [gems_in([egg["awardItem"]]) for egg in eggs]
        for seat in range(1, 9):
            if wanted not in left:
                return
            self.must("CG_Buy_Mall", shopId=HAMMERS, count=table("ruriConsumeTemplateVO")[seat].consumeNum)
            left.remove(gems_in([self.must("CG_Egg_Frenzy", seat=seat)["GC_Egg_Frenzy"]["eggList"][-1]["awardItem"]]))

    def walk(self):
        """A journey through the mystery land, past everybody who gives gems, and the cheapest new start."""
        self.must("CG_Show_Treasure_Data")
        mystery_land.begin(self.player.state["mystery_land"])
        self.player.state["mystery_land"]["resetNum"] = 0
        self.must("CG_Select_Hero", heroKey=self.player.answers["GC_HeroDetailedList_Show"]["showHeroDetailedList"][0]["key"])
        while not mystery_land.is_end(self.player.state["mystery_land"]["point"]):
            self.purse()["treasure"] += 1
            self.must("CG_Play_Dice")
            while (land := self.player.state["mystery_land"])["dice"]:
                point = max(mystery_land.ways(land["point"]), key=lambda point: mystery_land.point_row(point).awardType == kit.Kind.Diamond)
                if met := self.must("CG_Play_Blocking", point=point)["GC_Play_Blocking"]["moldeId"]:
                    event = table("MysteryLandEventTemplateVO")[met]
                    choice = next((n for n in (1, 2, 3) if event[f"takeType{n}"] == kit.Kind.Diamond), 1)
                    self.must("CG_Select_Incident", point=point, moldeId=met, C_result=choice)
        self.must("CG_Reset_Treasure")

    def fight_in_the_arena(self):
        self.must("CG_BuyChallange_Arenanew", num=1)
        turn = kit.Turn(self.player, None)
        turn.pay(kit.Kind.NormalItem, arena.settings().costItemId, 1)
        arena.card(turn)  # of a fight that was won

    def test_none_pays_more_than_it_takes(self):
        for name, play, times in (
                ("the wheel of fortune", self.spin, 300),
                ("the golden eggs", self.break_eggs, 200),
                ("the horoscope", lambda: self.must("CG_Vow_Luck_Draw", count=10), 30),
                ("the treasure hunt's attic", lambda: self.must("CG_Lottery", id=1, times=10), 100),
                ("the treasure hunt's cellar", lambda: self.must("CG_Lottery", id=2, times=10), 100),
                ("the arena", self.fight_in_the_arena, 500),
                ("the mystery land", self.walk, 30)):
            with self.subTest(name):
                self.begin()
                for _ in range(times):
                    play()
                self.assertLess(self.purse()["diamond"], GEMS)

    def test_a_climb_of_the_infinite_tower_brings_less_than_a_new_start_costs(self):
        self.begin("veteran")
        self.must("CG_Get_ClimbInfo")
        tower = self.player.state["infinite_tower"]
        infinite_tower.begin(tower)
        tower["mastered"] = list(range(1, 17))
        with mock.patch.object(infinite_tower, "fight_against", lambda game, enemies: {"iswin": 1}):
            while self.granted("CG_Sweep_Steps"):
                self.granted("CG_Dekaron_HiddenPass")
        self.assertTrue(self.player.state["infinite_tower"]["over"])
        self.assertLess(self.purse()["diamond"] - GEMS, min(row.cost for row in table("RestartCostTemplateVO").rows if row.cost))

    def test_no_paid_throw_of_the_clubs_dice_gains_gems_on_average(self):
        DICE = 6
        prices = [row.cost for row in table("ClubDodHeroChangeTemplateVO").rows]
        prizes = [gems_in([kit.reward(*each) for each in row.rewards]) for row in table("ClubDodHeroTemplateVO").rows]

        def worth(sixes, paid):
            """What the best player gets in the end who takes the prize, or pays for another throw of the dice without a six."""
            left = DICE - sixes
            if not left or paid == len(prices):
                return prizes[sixes]
            chances = [math.comb(left, more) * 5 ** (left - more) / DICE ** left for more in range(left + 1)]
            return max(prizes[sixes], sum(chance * worth(sixes + more, paid + 1) for more, chance in enumerate(chances)) - prices[paid])

        for sixes, prize in enumerate(prizes):
            self.assertAlmostEqual(prize, worth(sixes, 0), msg=f"{sixes} sixes")

    def test_no_bet_on_the_tournaments_favourite_pays_more_than_it_takes(self):
        """The bettor, who may be the best himself, knows how often each of the others wins."""
        TOURNAMENTS = 60
        prize, = table("CompetitionbettingTemplateVO").where(bettingType=competition.GOLD)
        for sample in "keeper", "leader", "veteran", "star10":
            self.begin(sample)
            self.ask("CG_ContestSignup", teamNum=0)  # which one of them has done before
            turn, champions = kit.Turn(self.player, Login(self.game.centre, self.player.uid, self.player)), collections.Counter()
            while competition.tournament.now(turn).name != "betting":
                self.pass_time(kit.MINUTE)
            best, taken = list(competition.known(turn)["best"]), []
            for key in best:
                competition.known(turn)["bets"] = {}
                taken += [key] if self.granted("CG_Contest_Betting", uid=key, bettingtype=competition.GOLD) else []
            self.assertGreaterEqual(len(taken), competition.BEST - 1)
            for _ in range(TOURNAMENTS):
                random.shuffle(best)
                state = {"best": best, "finals": []}
                for round, groups in competition.FINALS.values():
                    competition.draw(state, round, groups)
                    for group in groups:
                        competition.play(turn, state["finals"][group - 1], {})
                champions[state["finals"][-1]["winner"]] += 1
            self.assertLess(max(champions[key] for key in taken) * prize.itemNum * prize.bonusTimes,
                            TOURNAMENTS * competition.settings().ordinaryBettingGold, sample)

    def test_a_bet_in_gems_on_the_tournaments_champion_brings_points_and_no_more_than_it_takes(self):
        """However often somebody is right who knows the teams and their boons."""
        self.begin()
        turn = kit.Turn(self.player, Login(self.game.centre, self.player.uid, self.player))
        while competition.tournament.now(turn).name != "betting":
            self.pass_time(kit.MINUTE)
        competition.known(turn)["bets"] = {f"{key} {competition.GEMS}": 1 for key in competition.known(turn)["best"]}
        while competition.tournament.now(turn).name != "resting":
            self.pass_time(kit.MINUTE)
        letter = next(each for each in turn.fields("GC_Get_Email_List")["getEmailList"] if each["title"] == "Competition_Mail_Bet")
        (prize,) = letter["rewardDataList"]
        self.assertEqual(kit.Kind.CompetitionJiFen, prize["rewardKind"])
        self.assertIn(prize["rewardCount"], range(1, competition.settings().seniorBettingGold + 1))

    def test_stakes_on_the_championship_gain_nothing_for_whoever_knows_how_strong_both_are(self):
        MATCHES, TIMES, players = 300, 10, population.strangers(2)
        self.begin("star2")
        turn, gain = kit.Turn(self.player, None), 0
        for group in range(MATCHES):
            strength = random.random()  # how often the first one wins a fight
            fought = mock.patch.object(matches.replays, "recorded", lambda game, id, *_, **__: {"iswin": random.Random(id).random() < strength})
            wins = [math.comb(matches.FIGHTS, won) * strength ** won * (1 - strength) ** (matches.FIGHTS - won) for won in range(matches.FIGHTS + 1)]
            results = {(all_star_stakes.SCORE, row.ID): {row.scoreLeft} for row in table("AllStarScoreTemplateVO").rows} | {
                (all_star_stakes.WINNER, all_star_stakes.FIRST): {2, 3}, (all_star_stakes.WINNER, all_star_stakes.SECOND): {0, 1}}
            with fought:
                match = matches.match(group, 1, players)
                odds = all_star_stakes.odds(turn, match, players[0])
                expected = {result: sum(wins[won] for won in results[result]) * odds[result] for result in odds}
                best = max(expected, key=expected.get)
                for _ in range(TIMES if expected[best] > kit.WHOLE else 0):
                    played = match | {"fights": []}
                    for _ in range(matches.FIGHTS):
                        matches.go_on(turn, played)
                    gain += odds[best] * (matches.wins(played)[0] in results[best]) - kit.WHOLE
        self.assertLess(gain, 0)

    def price(self, turn, good, day):
        """Many are cheaper now and then."""
        with mock.patch.object(shop, "this_day", return_value=day):
            return good.originalPrice * shop.mall_info(turn, good)["discount"] // kit.WHOLE

    def test_a_plain_bet_brings_no_gems_and_a_right_one_no_more_points_than_its_token_costs(self):
        """However sure the matches are that somebody picks."""
        self.begin("star6")
        turn, champion = kit.Turn(self.player, None), self.player.answers["GC_Loading_Role"]["roleInfoBean"]["roleKey"]
        other, = population.strangers(1)
        for name, bets, rounds, token in (("all_star", all_star, (1, 2, 3, 4), all_star.SETTINGS.guessItemId),
                                          ("world_all_star", all_star_world_bets, (1, 2, 3, 4, 5, 7), all_star_world.SETTINGS.bettingID)):
            sold, = table("PvPshopTemplateVO").where(itemType=kit.Kind.NormalItem, itemID=token)
            lowest = min(self.price(turn, sold, day) for day in range(10))
            for cycle, round, kind in itertools.product((1, 2, 3), rounds, (0, 1)):
                played = min(round, 5)
                group = all_star_world.MATCHES[5][0] if played == 5 else 1
                match = matches.match(group, played, [champion, other]) | {"fights": [[id, champion] for id in range(matches.FIGHTS)]}
                turn.state(name).update(matches={str(group): match}, bets=[{
                    "round": round, "group": group, "kind": kind, "on": champion, "time": 0, "count": 1, "result": 0, "players": [champion, other]}])
                turn.state("schedules").setdefault(name, {})["cycle"] = cycle
                bets.settle_bets(turn, played)
                brought = kit.summed(turn.fields("GC_Get_Email_List")["getEmailList"][0]["rewardDataList"])
                with self.subTest(name, round=round, kind=kind, cycle=cycle):
                    self.assertEqual(0, gems_in(brought))
                    points = sum(each["rewardCount"] for each in brought if each["rewardKind"] == sold.sellType)
                    self.assertGreater(points, 0)
                    if kind:
                        self.assertLessEqual(points, lowest)

    def hunt(self, draws):
        """The gems that a whole thief hunt brings with so many draws a day beside the free one."""
        self.begin()
        activity = self.player.state["activities"][str(thief_hunt.EVENT)]
        activity.update(startTime=kit.now(), endTime=kit.now() + 6 * kit.DAY)
        self.must("CG_Tumbling_Choose_Team_ILR")
        for slot, pool in enumerate(thief_hunt.POOLS, 1):
            most = max(range(len(pool)), key=lambda at: gems_in([kit.reward(*pool[at])]))
            self.must("CG_Tumbling_Jackpot_ILR", rewardTrench=slot, activityItemId=most + 1)
        for _ in range(6):
            for count in (1, *draws):
                self.must("CG_Tumbling_Draw_ILR", count=count)
            for thief in table("TumblingBossTemplateVO"):
                self.ask("CG_Tumbling_Fight_ILR", bossId=thief)  # only one of them is chased
            self.pass_time(kit.DAY)
        thief_hunt.hunt_ends(kit.Turn(self.player, None), activity)
        letters = self.player.answers["GC_Get_Email_List"]["getEmailList"]
        return self.purse()["diamond"] - GEMS + sum(gems_in(letter["rewardDataList"]) for letter in letters)

    def test_no_number_of_draws_for_the_thief_hunt_beats_the_free_ones(self):
        free = self.hunt([])
        for draws in [1], [10], [10, 1, 1, 1, 1, 1], [20], [20, 20, 20]:
            with self.subTest(draws):
                self.assertLess(self.hunt(draws), free)


if __name__ == "__main__":
    unittest.main()
