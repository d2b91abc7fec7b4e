"""What a start can use of a player's file with mistakes, such as the fields that an update has taken out of a message."""
import sys

from samples import ACTIVITY_FIELDS, FILL


class Mended:
    """The file's `content` without what can't be used. `is_whole`, if only that is missing which the game no longer has."""

    def __init__(self, samples, path, content):
        self.samples, self.path, self.is_whole, self.left_out = samples, path, True, set()
        answers = {name: self.answer(name, values) for name, values in self.objects(content, "answers")}
        state = {topic: self.activities(values) if topic == "activities" else values
                 for topic, values in self.objects(content, "state")}
        kept = {"answers": {name: values for name, values in answers.items() if values is not None}, "state": state}
        if content.get("sample") in samples.players():
            kept["sample"] = content["sample"]
        if isinstance(content.get("gone"), list):
            kept["gone"] = content["gone"]
        self.content = samples.checked_player(path, kept, sample=str, gone=list)
        for what in sorted(self.left_out):
            print(f"{path}: {what}, which is left out", file=sys.stderr, flush=True)

    def objects(self, content, name):
        """The (name, object) pairs of this object."""
        values = content.get(name, {})
        if not isinstance(values, dict):
            self.damaged(f"{name} is no object")
            return []
        for each in (each for each, value in values.items() if not isinstance(value, dict)):
            self.damaged(f"{name}/{each} is no object")
        return [(each, value) for each, value in values.items() if isinstance(value, dict)]

    def damaged(self, what):
        self.is_whole = False
        self.left_out.add(what)

    def answer(self, name, values):
        answer = self.samples.codec.lists.answers.get(name)
        if not answer:
            self.left_out.add(f"there is no answer {name}")
        return answer and self.fields(answer, values)

    def fields(self, message, values):
        known = {field.name: field for field in self.samples.codec.lists.layout(message)}
        name = getattr(message, "name", message)
        self.left_out |= {f"{name} has no {each}" for each in values.keys() - known.keys() - {FILL}}
        out = {each: value for each, value in values.items() if each == FILL}
        for each in values.keys() & known.keys():
            field, value = known[each], values[each]
            if field.is_list and isinstance(value, list):
                out[each] = [self.value(field, item) for item in value if self.takes(field, item, name)]
            elif self.takes(field, value, name):
                out[each] = self.value(field, value)
        return out

    def value(self, field, value):
        return self.fields(field.type, value) if field.is_record and isinstance(value, dict) else value

    def takes(self, field, value, name):
        """A record is looked at field by field."""
        if field.is_record and isinstance(value, dict):
            return True
        if self.samples.codec.takes(field, self.samples.expanded_one(field, value, 0, 0)):
            return True
        self.damaged(f"{name}.{field.name} can't be {value!r}")
        return False

    def activities(self, kept):
        """Those that can still be shown. The sample player's stand in for the others."""
        shown = {}
        for id, values in kept.items():
            detail = values.get("detail", {}) if isinstance(values, dict) and id.isdigit() else None
            if not isinstance(detail, dict):
                self.damaged(f"activities/{id} is none")
                continue
            own = {name: value for name, value in values.items() if name not in ACTIVITY_FIELDS}
            shown[id] = self.fields("ActivityList", own) | {name: values[name] for name in values.keys() & ACTIVITY_FIELDS}
            if detail:
                shown[id]["detail"] = self.answer(values.get("kind", "GC_Show_ActivityDetail"), detail)
        return {id: activity for id, activity in shown.items() if activity.get("detail", {}) is not None}
