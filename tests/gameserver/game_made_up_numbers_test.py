"""What a made-up request may do. sent_requests.txt has one of each kind with numbers, after the sample player who sends it; a new one
is added as /test/requests tells it."""
import collections
import contextlib
import io
import json
import pathlib
import random
import signal
import unittest
from unittest import mock

from fixtures import CODEC, Days, Login
from game import Game
from kit import RULES
from packets import Request

LARGEST = {"uint8": 2 ** 8 - 1, "int16": 2 ** 15 - 1, "int32": 2 ** 31 - 1, "int64": 2 ** 63 - 1}
SENT = pathlib.Path(__file__).with_name("sent_requests.txt")


def fields(text):
    """Of "rank=3 heroKeys=[5001,5002]"."""
    values, decode = {}, json.JSONDecoder().raw_decode
    while text:
        name, _, text = text.partition("=")
        values[name], end = decode(text)
        text = text[end:].lstrip()
    return values


def changed(message, values):
    """(the number's name and new value, all fields with it), one at a time. Of a list it is the first."""
    for field in CODEC.lists.layout(message):
        value, wrap = values.get(field.name), lambda each: each
        if field.is_list and value:
            value, *others = value
            wrap = lambda each, others=others: [each, *others]
        if not field.is_list or values.get(field.name):
            if field.is_record:
                for what, inner in changed(field.type, value or {}):
                    yield f"{field.name}.{what}", values | {field.name: wrap(inner)}
            for new in {0, LARGEST[field.type], *([-1] if field.type != "uint8" else [])} - {value} if field.type in LARGEST else ():
                yield f"{field.name}={new}", values | {field.name: wrap(new)}


class MadeUpNumbersTest(Days):
    def send(self, name, values, seconds=0):
        """What it takes and gives. Nothing of it stays. It may take so many seconds of work, or with 0 as many as it likes."""
        message, login = CODEC.lists.requests[name], Login(self.game.centre, self.player.uid, self.player)
        login.company, self.game.dealt = self.signed_in.company, []
        before = self.player.as_now()
        random.seed(1)
        signal.setitimer(signal.ITIMER_PROF, seconds)
        self.game.answer(login, Request(0, login.id, message.id, CODEC.write(message, values), ()))
        signal.setitimer(signal.ITIMER_PROF, 0)
        dealt = collections.Counter()
        if self.player.as_now() != before:
            for kind, id, change in self.game.dealt:
                dealt[kind, id] += change
        self.player.go_back(before)
        return dealt

    def watch(self):
        """A list into which the rules' errors come."""
        def too_long(*_):
            raise TimeoutError("more than a second")

        failed = []
        signal.signal(signal.SIGPROF, too_long)
        self.enterContext(contextlib.redirect_stdout(io.StringIO()))
        self.enterContext(mock.patch.object(Game, "report", lambda game, login, name, step, error: failed.append(repr(error))))
        return failed

    def test_is_answered_or_refused_at_once_and_brings_nobody_more_for_nothing(self):
        players, failed = collections.defaultdict(list), self.watch()
        for line in SENT.read_text().splitlines():
            sample, name, *values = line.split(" ", 2)
            players[sample].append((name, fields(*values)))
        for sample, requests in players.items():
            self.start(sample)
            self.ask("CG_Loading_Role")
            for name, values in requests:
                usual = self.send(name, values)  # without a limit: it may be the first to look at this week's players
                for what, values in changed(CODEC.lists.requests[name], values):
                    with self.subTest(sample, request=name, number=what):
                        dealt = self.send(name, values, 1)
                        self.assertEqual([], failed)
                        if min(dealt.values(), default=0) >= 0:
                            self.assertEqual({}, {thing: count for thing, count in dealt.items() if count > max(usual[thing], 0)})
                    failed.clear()

    def test_breaks_no_rule_of_a_request_that_has_no_line(self):
        failed, known = self.watch(), {line.split()[1] for line in SENT.read_text().splitlines()}
        self.ask("CG_Loading_Role")
        for name in RULES.keys() & CODEC.lists.requests.keys() - known:
            numbers = [field for field in CODEC.lists.requests[name].fields if field.type in LARGEST]
            for new in 0, 1, -1, None:
                values = {field.name: LARGEST[field.type] if new is None or new < 0 and field.type == "uint8" else new for field in numbers}
                values |= {field.name: [values[field.name]] for field in numbers if field.is_list}
                with self.subTest(request=name, values=values):
                    self.send(name, values, 1)
                    self.assertEqual([], failed)
                failed.clear()

    def test_is_refused_where_the_player_has_nothing_to_decide(self):
        self.ask("CG_Loading_Role")
        own_screen = next(each["activityId"] for each in self.player.state["activities"].values() if "kind" not in each)
        self.assertFalse(self.granted("CG_Select_ActivityItem_Reward", activityId=own_screen, activityItemId=1, selectItem=[]))
        self.assertTrue(self.granted("CG_Show_Arena"))
        self.assertFalse(self.granted("CG_Arena_Not_Apply"), "nobody has invited him")
        self.assertFalse(self.granted("CG_Arena_Apply"))


if __name__ == "__main__":
    unittest.main()
