"""Sample answers and sample players: folders of JSON files, one a topic. README.md describes them."""
import functools
import json
import pathlib
import typing

import filling

FOLDER = pathlib.Path(__file__).resolve().parent
FILL = "*"
ADDED = "+"  # before a list whose entries follow those of other files
USUAL_ORDER = 50
# Beside those of its entry in the list; the last ones are what rules remember.
ACTIVITY_FIELDS = {"kind", "detail", "renews", "pauseDays", "settled", "paid", "day", "throws", "exchangeDay", "before", "isToCome",
                   "isNews"}


class Turns(typing.NamedTuple):
    """When a player's calendar brings an event, by the days of the role's life, the first of which is 1."""
    id: str
    day: int
    days: int = 7
    every: int = 70  # from one beginning to the next; 0 if it comes only once
    function: int = 0  # without which nobody meets it


def read_json(path):
    try:
        content = json.loads(path.read_text(encoding="utf-8"))
    except (ValueError, RecursionError) as error:
        raise ValueError(f"{path}: {error}") from None
    if not isinstance(content, dict):
        raise ValueError(f"{path}: the file holds one object")
    return content


def merge(into, more):
    """Objects are merged field by field; anything else is replaced."""
    for name, value in more.items():
        if isinstance(value, dict) and isinstance(into.get(name), dict):
            merge(into[name], value)
        else:
            into[name] = value
    return into


class Samples:
    def __init__(self, codec, folder=FOLDER):
        self.codec, self.folder = codec, folder

    @functools.cached_property
    def answers(self):
        """name: (file, fields)"""
        answers = {}
        for path in sorted((self.folder / "answers").rglob("*.json")):
            for name, values in read_json(path).items():
                if name in answers:
                    raise ValueError(f"{path}: {name} is in {answers[name][0].name} already")
                answers[name] = path, values
        return answers

    def answer(self, name, fill=True):
        """The fields of an answer's sample; without one they are filled, or empty."""
        path, values = self.answers.get(name, ("filling", {FILL: fill}))
        return self.checked(path, name, values)

    def players(self):
        return sorted(path.name for path in (self.folder / "players").iterdir() if path.name != "common")

    def files(self, player):
        return sorted((self.folder / "players" / player).rglob("*.json"))

    def models(self, name):
        """The players that this one begins as, where files of his say whom he is like. The last one has the last word."""
        likes = [content["like"] for content in map(read_json, self.files(name)) if "like" in content]
        return [each for like in likes for each in (*self.models(like), like)]

    def player(self, name):
        """{"login": [...], "answers": {...}, "state": {...}, "calendar": (Turns, ...)}"""
        if name not in self.players():
            raise ValueError(f"there is no sample player {name}, but {', '.join(self.players())}")
        player, login, added = {"answers": {}, "state": {}, "calendar": {}}, [], []
        for folder in ("common", *self.models(name), name):
            for path in self.files(folder):
                part = self.checked_player(path, read_json(path), order=int, login=list, like=str, calendar=dict)
                player["calendar"] |= self.checked_calendar(path, part.get("calendar", {}))
                login += [(part.get("order", USUAL_ORDER), answer) for answer in part.get("login", [])]
                merge(player, {"answers": part["answers"], "state": filling.with_times(part["state"])})
                added += part["added"]
        for answer, field, entries in added:
            player["answers"].setdefault(answer, {}).setdefault(field, []).extend(entries)
        player["login"] = list(dict.fromkeys(answer for _, answer in sorted(login, key=lambda entry: entry[0])))
        for id in player["calendar"]:  # which brings them in their turn
            player["state"].get("activities", {}).pop(id, None)
        player["calendar"] = tuple(player["calendar"].values())
        return player

    def checked_calendar(self, path, content):
        """Turns by the event's id."""
        calendar = {}
        for id, values in content.items():
            try:
                calendar[id] = Turns(id, **values)
            except TypeError:
                known = ", ".join(Turns._fields[1:])
                raise ValueError(f"{path}: the event {id} can't have {values!r} in a calendar, but {known}") from None
            if not id.isdigit() or any(type(value) is not int for value in values.values()) or min(calendar[id][1:3]) < 1:
                raise ValueError(f"{path}: the calendar can't hold {id}: {values!r}")
        return calendar

    def checked_player(self, path, content, **more):
        """A player's file with its answers expanded; a mistake raises ValueError."""
        kinds = {"answers": dict, "state": dict} | more
        for name, value in content.items():
            if name not in kinds:
                raise ValueError(f"{path}: there is no {name}, but {', '.join(kinds)}")
            if type(value) is not kinds[name]:
                raise ValueError(f"{path}: {name} takes a {kinds[name].__name__}, not {value!r}")
        for name in content.get("login", []):
            self.checked(path, name, {})
        answers, added = {}, []
        for name, values in content.get("answers", {}).items():
            more = {field[1:]: values[field] for field in values if field.startswith(ADDED)} if type(values) is dict else {}
            added += [(name, *entry) for entry in self.checked(path, name, more).items()]
            if more:
                values = {field: value for field, value in values.items() if not field.startswith(ADDED)}
            if values or not more:
                answers[name] = self.checked(path, name, values)
        state = content.get("state", {})
        for topic, values in state.items():
            if type(values) is not dict:
                raise ValueError(f"{path}: the state {topic} takes an object, not {values!r}")
        if "activities" in state:
            state = state | {"activities": {id: self.checked_activity(path, id, activity)
                                            for id, activity in state["activities"].items()}}
        return content | {"answers": answers, "added": added, "state": state}

    def checked_activity(self, path, id, values):
        """The fields of its entry in the list, and how it is shown."""
        if not id.isdigit() or type(values) is not dict:
            raise ValueError(f"{path}: the activity {id} can't be {values!r}")
        own = {name: value for name, value in values.items() if name not in ACTIVITY_FIELDS}
        usual = {"operType": 1, "activityId": int(id), "type": int(id), "startTime": "now-1d", "endTime": "now+6d"}
        activity = self.checked(path, "GC_Show_Activity", {"activityList": [usual | own]})["activityList"][0]
        activity |= {name: value for name, value in values.items() if name in ACTIVITY_FIELDS}
        if "detail" in values:
            activity.setdefault("kind", "GC_Show_ActivityDetail")
            activity["detail"] = self.checked(path, activity["kind"], values["detail"])
        return activity

    def checked(self, path, name, values):
        try:
            if name not in self.codec.lists.answers:
                raise ValueError(f"there is no answer {name}")
            answer = self.codec.lists.answers[name]
            values = self.expanded(answer, values)
            self.codec.write(answer, values)
            return values
        except ValueError as error:
            raise ValueError(f"{path}: {error}") from None

    def expanded(self, message, values, place=0, depth=0):
        """A copy with plain values only: times are numbers, and what is to be filled is filled."""
        if not isinstance(values, dict):
            return values
        out = dict(values)
        fill = out.pop(FILL, False)
        for field in self.codec.lists.layout(message):
            if field.name in out:
                out[field.name] = self.expanded_field(field, out[field.name], place, depth)
            elif fill and field.type != "optional" and field.name not in ("feedback", "transactionId"):
                out[field.name] = self.filled_field(field, place, depth)
        return out

    def expanded_field(self, field, value, place, depth):
        if field.is_list and type(value) is int:
            return [self.filled_one(field, place, depth) for place in range(value)]
        if field.is_list and isinstance(value, list):
            return [self.expanded_one(field, item, place, depth) for place, item in enumerate(value)]
        return self.expanded_one(field, value, place, depth)

    def expanded_one(self, field, value, place, depth):
        if field.is_record:
            return self.expanded(field.type, value, place, depth + 1)
        is_time = field.type != "string" and isinstance(value, str) and filling.TIME.fullmatch(value)
        return filling.moment(field, value) if is_time else value

    def filled_field(self, field, place, depth):
        if field.is_list:
            return self.expanded_field(field, filling.length_for(field, depth), place, depth)
        return self.filled_one(field, place, depth)

    def filled_one(self, field, place, depth):
        if field.is_record:
            return self.expanded(field.type, {FILL: True}, place, depth + 1)
        return filling.value_for(field, place)
