"""Stages that follow each other by the server's clock: of a season, a championship, a war.

    season = Stages("arena", fighting=50, resting=10)  # minutes

    @season.begins
    def resting(game, stage):
        "Runs once when this stage has begun, before anything else is asked of the season."
"""
import collections

from clock import MINUTE, now

MARGIN = MINUTE  # the first stage has begun by the player's clock, too, even if that lags behind
Stage = collections.namedtuple("Stage", "name cycle start end")


class Stages:
    """Where a player's schedule stands is kept in the state `schedules`, by its topic."""

    def __init__(self, topic, **minutes):
        self.topic, self.names = topic, list(minutes)
        self.lengths = [round(length * MINUTE) for length in minutes.values()]
        self.beginnings = {}

    def begins(self, function):
        if function.__name__ not in self.names:
            raise ValueError(f"{function.__module__}: {self.topic} has no stage {function.__name__}")
        self.beginnings[function.__name__] = function
        return function

    def ends(self, name, function):
        """Like the beginnings, but called before whatever begins after this stage."""
        following = self.names[(self.names.index(name) + 1) % len(self.names)]
        begin = self.beginnings.get(following, lambda game, stage: None)
        self.beginnings[following] = lambda game, stage: (function(game, stage), begin(game, stage))

    def now(self, game):
        """The stage of this moment. Those since the last look have begun in their order, but whole cycles that nobody
        saw are left out."""
        kept = game.state("schedules").setdefault(self.topic, {})
        if "stage" not in kept:
            kept.update({"start": now() - MARGIN, "cycle": 1} | kept | {"stage": 0})
            self.begin(game, kept, kept["start"])
        while not kept.get("begins") and now() >= kept["start"] + self.lengths[kept["stage"]]:
            ended = kept["start"] = kept["start"] + self.lengths[kept["stage"]]
            kept["stage"] += 1
            if kept["stage"] == len(self.names):
                missed = (now() - kept["start"]) // sum(self.lengths)
                kept.update(stage=0, cycle=kept["cycle"] + 1 + missed, start=kept["start"] + missed * sum(self.lengths))
            self.begin(game, kept, ended)
        return self.stage(kept)

    def stage(self, kept):
        return Stage(self.names[kept["stage"]], kept["cycle"], kept["start"], kept["start"] + self.lengths[kept["stage"]])

    def begin(self, game, kept, ended):
        """What belongs to a beginning finds this stage, also if the next one should have begun since. What it settles is dated
        by the end of the stage before, however many cycles nobody has seen since. Rivals for this one are
        chosen with game.at(stage.start), by how strong they have become."""
        stage = self.stage(kept)
        if stage.name in self.beginnings:
            kept["begins"] = True
            with game.at(ended):
                self.beginnings[stage.name](game, stage)
            del kept["begins"]
