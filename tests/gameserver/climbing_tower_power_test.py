"""What both towers call the recommended power: with it, four of five fights are won.

The Guards' Tower asks for a little more with each layer, and its guards are as strong as that takes. With --write [TABLE...]
this measures their strength, and the powers of the other tower, anew, for when duels or guards have changed, and writes them
into the tables. It takes some minutes.
"""
import csv
import functools
import io
import math
import multiprocessing
import os
import pathlib
import random
import sys
import unittest

from fixtures import ShippedPlayer
import kit
from game import Login
from game_tables import table
from rules import climbing_tower, heroes, heroes_helpers, infinite_tower
from rules.people import Monsters, population, replays, who

LAYERS, STAGES, HIDDEN = "EndlessTowerTemplateVO", "EndlessDekaronTemplateVO", "MysticalTemplateVO"
COLUMNS = {LAYERS: "advicePower", STAGES: "fightingForce", HIDDEN: "fightingForce"}
FILES = pathlib.Path(__file__).parents[2] / "content/tables"
WINS = 0.8
PLAYERS, ALIKE = 300, 12  # made-up ones who climb, and among how many of about the same power one is chosen
FIGHTS, STEP = 400, 0.015  # to measure one value, and how far a won fight lowers it
NOBODY = {"statues": [], "pet": {}, "rules": replays.RULES}  # helps on the side of the sample player, who doesn't fight


class TowerPowerTest(ShippedPlayer):
    def setUp(self):
        self.start("veteran")
        self.ask("CG_Loading_Role")
        self.turn = kit.Turn(self.player, Login(self.game.centre, self.player.uid, self.player))
        infinite_tower.begin(infinite_tower.tower(self.turn))  # with the bonus that every climb has

    @functools.cached_property
    def climbers(self):
        return [who(self.turn, key) for key in population.strangers(PLAYERS)]

    def climber(self, power, seed):
        """Somebody of about this power, whose heroes are brought to it."""
        near = sorted(self.climbers, key=lambda climber: abs(climber.power - power))[:ALIKE]
        person = random.Random(seed).choice(near)
        return who(self.turn, person.key, team=[with_power(person, hero, hero["fightPower"] * power / person.power) for hero in person.team])

    def is_won(self, name, row, power, seed, strength=None):
        """The fight of a player of this power against the guards of a row, who may have another strength than theirs."""
        person = self.climber(power, seed)
        if name == LAYERS:
            guard = who(self.turn, climbing_tower.guard(row.ID), team=climbing_tower.guards(row.ID, strength))
            return replays.recorded(self.turn, seed, person, guard, then=NOBODY)["iswin"]
        floor, guard, degree = row.ID // 100, row.ID // 10 % 10, row.ID % 10
        guards = infinite_tower.team(floor, guard, degree) if name == STAGES else [infinite_tower.hidden_guard(row)]
        fought = replays.recorded(self.turn, seed, person, Monsters(self.turn, 0, team=guards), then=NOBODY,
                                  bonuses=(dict(infinite_tower.bonuses(self.turn)), {}))
        return infinite_tower.is_passed(floor, fought) if name == STAGES else fought["iswin"]

    def test_the_recommended_power_wins_four_of_five_fights(self):
        fights = 200
        for name, column in COLUMNS.items():
            rows = table(name).rows
            for part in rows[:len(rows) // 2], rows[len(rows) // 2:]:
                won = sum(self.is_won(name, row := part[seed % len(part)], row[column], seed) for seed in range(fights))
                with self.subTest(name, first=part[0].ID):
                    self.assertAlmostEqual(WINS, won / fights, delta=0.1)

    def test_each_layer_asks_for_a_little_more_than_the_one_before(self):
        fights = 200 if os.environ.get("TEST_LONG") else 30
        rows = table(LAYERS).rows
        for before, row in zip(rows, rows[1:]):
            self.assertTrue(before.advicePower < row.advicePower <= 1.15 * before.advicePower, row.ID)
        for row in rows:
            won = sum(self.is_won(LAYERS, row, row.advicePower, seed) for seed in range(fights))
            self.assertAlmostEqual(WINS, won / fights, delta=0.05 + 1.2 / math.sqrt(fights), msg=row.ID)


def with_power(person, hero, power):
    """Somebody's hero with all values of his own so much larger or smaller."""
    share, own_power = 1, heroes.power(hero)
    for _ in range(3):
        grown = hero | {name: int(hero[name] * share) for name in heroes.GROWING}
        grown["fightPower"] += heroes_helpers.helped(heroes.power(grown), person.statues, 0) - heroes_helpers.helped(
            own_power, person.statues, 0)
        share *= power / grown["fightPower"]
    return grown


@functools.cache
def world():
    """One for each process that measures."""
    test = TowerPowerTest()
    test.setUp()
    return test


def settled(value, is_won):
    """Each won fight makes the next one a little harder, and each lost one makes it four times as much easier. `is_won` takes a
    value, the higher the easier, and a seed."""
    tried = []
    for seed in range(FIGHTS):
        value *= math.exp(-STEP if is_won(value, seed) else STEP * WINS / (1 - WINS))
        tried.append(value)
    return sum(tried[FIGHTS // 4:]) / len(tried[FIGHTS // 4:])


def measured(name, id):
    """The columns of a row that follow from fights."""
    row = table(name)[id]
    if name == LAYERS:
        power = row[COLUMNS[name]]
        weakness = settled(1 / row.hpRatioB, lambda value, seed: world().is_won(name, row, power, seed, round(1 / value)))
        return dict.fromkeys(("hpRatioB", "atkRatioB"), round(1 / weakness))
    power = settled(row[COLUMNS[name]], lambda value, seed: world().is_won(name, row, value, seed))
    return {COLUMNS[name]: round(power / 100) * 100}


def write(tables):
    with multiprocessing.Pool(int(os.environ.get("JOBS", os.cpu_count()))) as pool:
        for name in tables:
            path, = FILES.glob(f"*/{name}.csv")
            rows = list(csv.DictReader(io.StringIO(path.read_text(encoding="utf-8"))))
            found = pool.starmap(measured, [(name, int(row["ID"])) for row in rows], chunksize=1)
            with path.open("w", encoding="utf-8", newline="") as file:
                writer = csv.DictWriter(file, rows[0], lineterminator="\n")
                writer.writeheader()
                writer.writerows(row | values for row, values in zip(rows, found))


if __name__ == "__main__":
    write(sys.argv[2:] or COLUMNS) if "--write" in sys.argv else unittest.main()
