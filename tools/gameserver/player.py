"""The player's state: one JSON file that a person may read and change while the server runs.

    {"uid": 1001,
     "login": ["GC_Loading_Role", ..., "GC_Enter_Game"],        what a login sends, in order
     "answers": {"GC_Loading_Role": {"roleInfoBean": {...}}}}   fields of answers that are not 0 or empty
"""
import json
import os


class Player:
    def __init__(self, path, sample):
        self.path, self.state, self.read_at, self.broken = path, None, None, False
        if not path.exists():
            path.parent.mkdir(parents=True, exist_ok=True)
            path.write_text(sample.read_text(encoding="utf-8"), encoding="utf-8")
        self.refresh()

    def refresh(self):
        """Takes over what somebody has changed in the file; a broken file changes nothing."""
        changed = self.path.stat().st_mtime_ns
        if changed == self.read_at:
            return
        self.read_at, self.broken = changed, False
        try:
            self.state = {"uid": 1, "login": [], "answers": {}} | json.loads(self.path.read_text(encoding="utf-8"))
        except (ValueError, TypeError) as error:
            if self.state is None:
                raise SystemExit(f"{self.path}: {error}") from error
            self.broken = True
            print(f"{self.path}: {error}; going on with the state before", flush=True)

    def save(self):
        """Never leaves half a file, and waits while somebody is in the middle of a change."""
        if self.broken:
            return
        new = self.path.with_suffix(".new")
        new.write_text(json.dumps(self.state, indent=2, ensure_ascii=False) + "\n", encoding="utf-8")
        os.replace(new, self.path)
        self.read_at = self.path.stat().st_mtime_ns

    def fields(self, answer, record=None):
        """The fields that an answer has, or those of a record in it; to read and to change."""
        fields = self.state["answers"].setdefault(answer, {})
        return fields.setdefault(record, {}) if record else fields
