"""All that a file in rules/ needs: from kit import *. README.md shows a rule."""
import contextlib
import enum
import functools
import importlib
import json
import pathlib
import pkgutil
import types

import fields  # noqa: F401 (finds the generator's modules)
import lists
from clock import DAY, HOUR, MINUTE, day_begins, day_of, now, regained, this_day, this_week, week_begins, weekday_of
from game_tables import table
from stages import Stages

__all__ = ["DAY", "HOUR", "MINUTE", "WHOLE", "Kind", "Refused", "GONE", "NOT_ENOUGH", "NOT_POSSIBLE", "REMOVED", "ADDED", "CHANGED",
           "Stages", "after", "at_login", "change_stack", "closes", "constants", "day_begins", "day_of", "done_again", "dot", "holding",
           "now", "regained", "reward", "rule", "summed", "table", "this_day", "this_week", "week_begins", "weekday_of"]

FOLDER = pathlib.Path(__file__).resolve().parent
SUCCESS = 1000
WHOLE = 10_000  # tables and messages give shares in ten-thousandths
NOT_POSSIBLE, NOT_ENOUGH, GONE = -1001, -1002, -1821  # rows of the error table
REMOVED, ADDED, CHANGED = 0, 1, 2  # the statusType of a changed thing
RULES, HOLDINGS, AT_LOGIN, AFTER, DOTS, CLOSINGS = {}, {}, {}, {}, {}, {}
TRANSLATIONS = json.loads((FOLDER / "translations.json").read_text(encoding="utf-8"))  # of what the neighbours say, by language
LANGUAGES = {"1": "ar", "40": "zh-CN"}  # by the number that a login names
TEXTS = {"1": "Arabic", "40": "ChineseSimplified"}  # the folders of the game's own
CURRENCIES = set()  # kinds of which there is only one thing

Kind = enum.IntEnum("Kind", [(entry.words[0], int(entry.words[1]))
                             for line in lists.read(FOLDER.parents[1] / "schema/enums/items.enum")
                             if line.words[1] == "EItemType" for entry in line.lines])


class Refused(Exception):
    """Undoes all that the rule has changed, and answers with this code."""

    def __init__(self, feedback=NOT_POSSIBLE):
        self.feedback = feedback


def change_stack(game, stacks, id_field, id, change, new=None, fits=lambda stack: True):
    """Changes how many of a thing there are. Returns the stack and its statusType. new() returns what the first one
    brings beside its id and count; otherwise that is a key. A stack that fits() refuses is none of this thing."""
    stack, status = next((stack for stack in stacks if stack[id_field] == id and fits(stack)), None), CHANGED
    if not stack:
        stack, status = (new() if new else {"key": game.new_key()}) | {id_field: id, "count": 0}, ADDED
        stacks.append(stack)
    stack["count"] += change
    if stack["count"] < 0:
        raise Refused(NOT_ENOUGH)
    if stack["count"] == 0:
        stacks.remove(stack)
        status = REMOVED
    return stack, status


def reward(kind, id, count):
    """The RewardData that shows it."""
    return {"rewardKind": int(kind), "rewardId": id, "rewardCount": count}


def summed(rewards):
    """Each thing once, for a pop-up that shows several rewards together."""
    counts = {}
    for each in rewards:
        thing = each["rewardKind"], 0 if each["rewardKind"] in CURRENCIES else each["rewardId"]
        counts[thing] = counts.get(thing, 0) + each["rewardCount"]
    return [reward(*thing, count) for thing, count in counts.items()]


def constants():
    return table("constantTemplateVO").rows[0]


def register(registry, key, function):
    if key in registry:
        both = function.__module__, registry[key].__module__
        files = " and ".join(f"{module.replace('.', '/')}.py" for module in both)
        raise ValueError(f"{files} both have {key!r}. Remove the one that an older version has left here")
    registry[key] = function
    return function


def rule(function):
    """function(game, request) is named like its request and yields answers, as a name or as (name, fields).
    If it yields none, those of the request's line are sent."""
    return register(RULES, function.__name__, function)


def holding(*kinds, currencies=False):
    """function(game, kind, id, change) changes how much the player has, and pushes the answer that says so.
    It raises Refused(NOT_ENOUGH) rather than go below nothing."""
    if currencies:
        CURRENCIES.update(kinds)

    def add(function):
        for kind in kinds:
            register(HOLDINGS, kind, function)
        return function
    return add


def at_login(function):
    """function(game) is named like an answer of the login, and yields its fields once for each time it is sent."""
    return register(AT_LOGIN, function.__name__, function)


def dot(kind):
    """function(game) says whether the dot of this EmRedPointType is lit. Changes are sent after each rule."""
    return lambda function: register(DOTS, kind, function)


def after(*requests):
    """function(game, name) runs when the rule of one of these requests has come to its end, and may push answers.
    "*" stands for all of them, and runs last."""
    def add(function):
        for name in requests:
            AFTER.setdefault(name, []).append(function)
        return function
    return add


def done_again(game, name, times=1):
    """For a rule that does at once what the request `name` does each time: all that follows on it runs so often more. The name
    can also be that of an event, such as a stage that is won, on which something follows whatever the request was."""
    for _ in range(times):
        for function in AFTER.get(name, []):
            function(game, name)


def closes(topic, period):
    """function(game) sends what the state of this topic still owes when its day or week is over. It finds everything as
    it was then, and doesn't wait until the player looks there again."""
    def look(game, name):
        if topic in game.player.state:
            game.state(topic, period)
    after("CG_Sys_GetTime")(look)
    return lambda function: register(CLOSINGS, topic, function)


def load_rules(messages):
    """A folder that is no package was left behind by an older version."""
    for module in pkgutil.walk_packages([str(FOLDER / "rules")], "rules."):
        try:
            importlib.import_module(module.name)
        except ImportError as error:
            raise ValueError(f"{module.name.replace('.', '/')}.py: {error}. Remove it if an older version has left it here") from error
    for name, function in RULES.items():
        if name not in messages.requests:
            raise ValueError(f"{function.__module__}: there is no request {name}")


@functools.cache
def texts(language):
    """Those of the game by their keys. English stands in for what a language lacks."""
    files = sorted((FOLDER.parents[1] / "content/texts" / language).glob("*.txt"))
    lines = [line.split(" = ", 1) for path in files for line in path.read_text(encoding="utf-8").splitlines()]
    return (texts("English") if language != "English" else {}) | {line[0]: line[1] for line in lines if len(line) == 2}


@functools.cache
def shape(lists, message):
    """What makes an empty field of each name, and the fields that are records: their name, their type, whether they are
    lists, and the names of the record's fields, unless it has records of its own."""
    fields = [field for field in lists.layout(message)
              if field.type != "optional" and field.name not in ("feedback", "transactionId")]
    empty = {field.name: list if field.is_list else dict if field.is_record else str if field.type == "string" else int
             for field in fields}
    records = [(field, *shape(lists, field.type)) for field in fields if field.is_record]
    return empty, [(field.name, field.type, field.is_list, inner.keys() if not more else None) for field, inner, more in records]


class Turn:
    """What a rule gets as `game`: the player who asks, for the time of one request."""

    def __init__(self, player, login, failed=None):
        self.player, self.login = player, login
        self.lists = player.samples.codec.lists
        self.pushed = []
        self.dealt = []  # (kind, id, change) of all that was paid and given
        self.source = 0  # of the heroes whom it brings
        self.moment = None  # of what is settled now, if that happened before
        self.whole = None  # during nothing_new(), the answers whose fields are all there
        self.failed = failed  # the steps that have, with their errors, where the request can go on without them

    def goes_without(self, step):
        return bool(self.login) and step in self.login.left_out

    def step(self, function, *arguments, name=None):
        """Runs what a topic adds to the login or to each request. Where that can be left out, it returns None when it fails."""
        name = name or function
        if self.goes_without(name):
            return None
        try:
            found = function(self, *arguments)
            return list(found) if isinstance(found, types.GeneratorType) else found
        except Exception as error:
            if self.failed is None:
                raise
            self.failed[name] = error

    def fields(self, answer, record=None):
        """The player's own fields of an answer, or of a record in it; all are there, to read and to change."""
        values = self.player.answers.get(answer)
        if values is None:
            values = self.player.answers[answer] = self.player.shown(answer)
        if answer not in (self.whole or ()):
            self.complete(self.lists.answers[answer], values)
        if self.whole is not None:
            self.whole.add(answer)
        return values[record] if record else values

    @contextlib.contextmanager
    def nothing_new(self):
        """While many records are gone through: each answer is looked through once, not each time a rule asks for it."""
        self.whole = set()
        try:
            yield
        finally:
            self.whole = None

    def complete(self, message, values):
        empty, records = shape(self.lists, message)
        if not values.keys() >= empty.keys():
            for name, make in empty.items():
                values.setdefault(name, make())
        for name, type, is_list, plain in records:
            for item in values[name] if is_list else [values[name]]:
                if plain is None or not item.keys() >= plain:
                    self.complete(type, item)

    @contextlib.contextmanager
    def at(self, moment):
        """What is settled late belongs to this moment, such as the letters of a night."""
        before, self.moment = self.moment, min(moment, now())
        try:
            yield
        finally:
            self.moment = before

    @contextlib.contextmanager
    def told_by_login(self):
        """Sends nothing of what changes while the player signs in, since the login then tells him all that he has."""
        before = len(self.pushed)
        yield
        if not self.login.dots:
            del self.pushed[before:]

    def state(self, topic, period=None):
        """An object that is kept with the player and that no answer shows. With this_day or this_week as its period it
        is empty whenever another one has begun. What the player's file begins with belongs to the first."""
        state = self.player.state.setdefault(topic, {})
        if period and state.setdefault("period", period()) != period():
            ended, state["period"] = state["period"], period()
            if topic in CLOSINGS:
                with self.at({this_day: day_begins, this_week: week_begins}[period](ended + 1)):
                    CLOSINGS[topic](self)
            state.clear()
            state["period"] = period()
        return state

    def answer(self, name, **fields):
        """For a rule to yield: what the player would get anyway, with only these fields changed."""
        return name, self.player.shown(name) | fields

    def translated(self, text):
        """What the server's own people have written, as the player reads the game."""
        return TRANSLATIONS.get(text, {}).get(LANGUAGES.get(self.login and self.login.language), text)

    def worded(self, key, *values):
        """What somebody's own client has written for him, with a text of the game as the player reads it."""
        text = texts(TEXTS.get(self.login and self.login.language, "English"))[key]
        for place, value in enumerate(values):
            text = text.replace(f"{{{place}}}", str(value))
        return text

    def new_key(self):
        """For a hero, an item or a mail that comes into being."""
        keys = self.state("keys")
        keys["last"] = keys.get("last", 1_000_000) + 1
        return keys["last"]

    def push(self, answer, values=None):
        """Sent before the rule's own answers, once if it is pushed twice in a row."""
        if self.pushed[-1:] != [(answer, values)]:
            self.pushed.append((answer, values))

    def pay(self, kind, id, count):
        if count < 0:
            raise Refused()
        self.dealt.append((kind, id, -count))
        self.change(kind, id, -count)

    def give(self, kind, id, count):
        """Returns the RewardData that shows it."""
        if count < 0:
            raise Refused()
        self.dealt.append((kind, id, count))
        self.change(kind, id, count)
        return reward(kind, id, count)

    def give_all(self, rewards, times=1):
        """Each is (kind, id, count), as in the reward groups of a table's row, or a RewardData."""
        things = [(each["rewardKind"], each["rewardId"], each["rewardCount"]) if isinstance(each, dict) else each
                  for each in rewards]
        return [self.give(kind, id, count * times) for kind, id, count in things if kind > 0]

    def change(self, kind, id, change):
        if not change:
            return
        if kind not in HOLDINGS:
            raise ValueError(f"no file in rules/ has a @holding for {Kind(kind).name}")
        HOLDINGS[kind](self, Kind(kind), id, change)
