"""The player's state: one JSON file that a person may read and change while the server runs.

    {"uid": 1001,
     "login": ["GC_Loading_Role", ..., "GC_Enter_Game"],        what a login sends, in order
     "answers": {"GC_Loading_Role": {"roleInfoBean": {...}},    fields of answers that are not 0 or empty
                 "GC_Join_Club": {"feedback": -5}}}             a refusal: success is 1000
"""
import json
import os


class Player:
    def __init__(self, path, sample, codec):
        """Raises ValueError for a file with a mistake."""
        self.path, self.sample, self.codec = path, sample, codec
        self.state, self.saved, self.read_at, self.mistake = None, None, None, None
        self.refresh()
        if self.mistake:
            raise self.mistake

    def refresh(self):
        """Takes over what somebody has changed in the file; with a mistake in it nothing changes."""
        if not self.path.exists():
            self.path.parent.mkdir(parents=True, exist_ok=True)
            self.path.write_text(self.sample.read_text(encoding="utf-8"), encoding="utf-8")
        changed = self.path.stat().st_mtime_ns
        if changed == self.read_at:
            return
        self.read_at, self.mistake = changed, None
        try:
            self.state = self.checked(json.loads(self.path.read_text(encoding="utf-8")))
            self.saved = self.text()
        except ValueError as error:
            self.mistake = ValueError(f"{self.path}: {error}")
            if self.state:
                print(f"{self.mistake}; going on with the state before", flush=True)

    def save(self):
        """Never leaves half a file, and waits while somebody is in the middle of a change."""
        text = self.text()
        if self.mistake or text == self.saved:
            return
        new = self.path.with_suffix(".new")
        new.write_text(text, encoding="utf-8")
        os.replace(new, self.path)
        self.saved, self.read_at = text, self.path.stat().st_mtime_ns

    def text(self):
        answers = {name: values for name, values in self.state["answers"].items() if values}
        return json.dumps(self.state | {"answers": answers}, indent=2, ensure_ascii=False) + "\n"

    def fields(self, answer, record=None):
        """The fields that an answer has, or those of a record in it; to read and to change."""
        fields = self.state["answers"].setdefault(answer, {})
        return fields.setdefault(record, {}) if record else fields

    def checked(self, state):
        """The state, whole; a mistake raises ValueError."""
        parts = {"uid": (1, "a number"), "login": ([], "a list of answers"), "answers": ({}, "an object")}
        if not isinstance(state, dict):
            raise ValueError(f"the file holds one object with {', '.join(parts)}")
        state = {name: usual for name, (usual, _) in parts.items()} | state
        for name, (usual, words) in parts.items():
            if type(state[name]) is not type(usual):
                raise ValueError(f"{name} takes {words}, not {state[name]!r}")
        for name in [*state["login"], *state["answers"]]:
            if name not in self.codec.lists.answers:
                raise ValueError(f"there is no answer {name}")
        for name, values in state["answers"].items():
            self.codec.write(self.codec.lists.answers[name], values)
        return state
