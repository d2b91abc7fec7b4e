"""One account's player: a sample player, and what has become of it.

With a path, that is kept in a JSON file which a person may read and change while the server runs:

    {"sample": "keeper",                                        gives what the file does not have
     "answers": {"GC_Loading_Role": {"roleInfoBean": {...}},
                 "GC_Join_Club": {"feedback": -5}},             a refusal: success is 1000
     "state": {"shop": {...}},                                  what only rules read
     "gone": ["idle/minutes"]}                                  what rules have taken out of the sample player's state
"""
import contextlib
import json
import pathlib
import pickle
import sys

import clock
from game_tables import table
from kept import NotKept, before, put_aside, stamp, write_whole
from mending import Mended
from samples import read_json

FIRST_UID = 1001
LONG = 200_000  # letters in a part of a file
LOST = "lostProgress"  # the state of a player who had to begin anew
# What players hold: the answer that lists it, the list, the field with the id, and the table of its rows.
HELD = [
    ("GC_HeroDetailedList_Show", "showHeroDetailedList", "heroId", "HeroTemplateVO"),
    ("GC_Init_Hero_Material", "heroMaterialInfos", "heroMaterialId", "materialHeroTemplateVO"),
    ("GC_HeroFragment_ShowList", "showHeroFragmentList", "heroFragmentId", "HeroFragmentTemplateVO"),
    ("GC_Show_ItemBagInfo_List", "showItemBagList", "itemId", "ItemTemplateVO"),
    ("GC_Show_EquipBagInfo_List", "showEquipBagList", "equipId", "EquipTemplateVO"),
    ("GC_Show_Equip_Info", "equipInfoList", "equipId", "EquipmentTemplateVO"),
    ("GC_Show_Artifact_List", "showArtifactList", "artifactId", "ArtifactTemplateVO"),
    ("GC_Update_ArtifactFragment", "artifactFragmentBean", "artifactFragmentId", "ArtifactFragmentTemplateVO"),
    ("GC_Get_OrnamentsInfo_List", "updateOrnamentsList", "itemId", "OrnamentsTemplateVO"),
    ("GC_Show_YuhunDetail", "yuhunInfoBean", "yuhunCode", "SecStoneConfigureTemplateVO"),
    ("GC_Update_Skin_Info", "skinDataList", "skinId", "skinTemplateVO"),
    ("GC_Get_FlagList", "flagList", "id", "FlagTemplateVO"),
    ("GC_Show_Part_Info", "partList", "partCode", "statuePartsTemplateVO"),
]


def in_json(value, depth=0):
    """As a part of a file that stands so deep in it. What nobody would read through stands in one line, which is written much faster."""
    line = json.dumps(value, ensure_ascii=False, default=list)  # blocks of bytes, too
    if len(line) > LONG:
        return line
    return json.dumps(value, indent=2, ensure_ascii=False, default=list).replace("\n", "\n" + "  " * depth)


def as_object(fields, depth=0):
    """The same for an object whose fields are written already."""
    line = "\n" + "  " * depth
    return "{" + ",".join(f"{line}  {in_json(name)}: {text}" for name, text in fields.items()) + line + "}" if fields else "{}"


class Player:
    def __init__(self, uid, sample, samples, path=None):
        self.uid, self.sample, self.samples, self.path = uid, sample, samples, path
        self.saved, self.read_at = None, None  # the text of the file as it was last written, and its stamp
        self.mistake = None  # in the file, until somebody has mended it
        self.take(self.found() if path else {})
        if path and not path.exists():  # lost, or damaged and put aside: what was found is written anew
            self.saved = None
        self.save()

    def take(self, kept):
        """Makes the player what the file says, with what the sample player adds to it."""
        sample = kept.get("sample", self.sample)
        fresh = self.samples.player(sample)
        role = fresh["answers"].get("GC_Loading_Role", {}).get("roleInfoBean", {})
        if "roleKey" in role:
            role["roleKey"] += self.uid - FIRST_UID
        self.sample, self.login, self.calendar = sample, fresh["login"], fresh["calendar"]
        # What the game withholds isn't the player's, nor what his neighbours say: an update changes both in older saves too.
        self.withheld, self.sayings = (fresh["state"].pop(topic, {}) for topic in ("withheldFunctions", "sayings"))
        self.begun = {topic: list(values) for topic, values in fresh["state"].items()}
        state = fresh["state"] | kept.get("state", {})
        for topic, values in fresh["state"].items():  # an update brings new ones to older saves
            gone = {each.partition("/")[2] for each in map(str, kept.get("gone", [])) if each.startswith(f"{topic}/")}
            state[topic] = {name: value for name, value in values.items() if name not in gone} | state[topic]
        self.hold(fresh["answers"] | kept.get("answers", {}), state)
        self.drop_unknown()
        self.saved = self.text() if kept else None

    def drop_unknown(self):
        """An update may have taken rows away that an older save still names; rules would fail on them."""
        for answer, held, id, rows in HELD:
            fields = self.answers.get(answer, {})
            known = [entry for entry in fields.get(held, []) if entry.get(id) in table(rows)]
            if len(known) < len(fields.get(held, [])):
                print(f"{self.path}: {rows} has no rows for some things of {answer}, which are left out",
                      file=sys.stderr, flush=True)
                self.answers[answer] = fields | {held: known}

    def found(self):
        """What a start finds. A file with mistakes is used without them, unless one that lost nothing is there from before."""
        try:
            kept = self.read()
            left = None if LOST in kept.get("state", {}) else self.left_aside()
            return kept | {"state": kept.get("state", {}) | {LOST: {"file": str(left)}}} if left else kept
        except FileNotFoundError:
            aside = None
        except ValueError as error:
            aside = put_aside(self.path, error)
        found = []
        for path in filter(None, (aside, before(self.path))):
            with contextlib.suppress(OSError, ValueError):
                found.append(Mended(self.samples, path, read_json(path)))
        best = max(found, key=lambda each: each.is_whole, default=None)
        kept = best.content if best else {}
        if aside and not (best and best.is_whole):
            kept = kept | {"state": kept.get("state", {}) | {LOST: {"file": str(aside)}}}
        return kept

    def left_aside(self):
        """The newest file that an older version has put aside without telling the player, though there is no mistake in it."""
        for path in sorted(self.path.parent.glob(f"{self.path.stem}.*damaged*"), key=stamp, reverse=True):
            with contextlib.suppress(OSError, ValueError):
                self.checked(path)
                return path

    def lost(self):
        """The file of what the player had and has no more, as long as it lies there; otherwise None."""
        file = self.state.get(LOST, {}).get("file")
        return file if file and pathlib.Path(file).exists() else None

    def read(self):
        self.read_at = stamp(self.path)
        return self.checked(self.path)

    def checked(self, path):
        kept = self.samples.checked_player(path, read_json(path), sample=str, gone=list)
        if kept.get("sample", self.sample) not in self.samples.players():
            raise ValueError(f"{path}: there is no sample player {kept['sample']}")
        return kept

    def refresh(self):
        """Takes over what somebody has changed in the file; with a mistake in it nothing changes."""
        at = self.path and stamp(self.path)
        if not self.path or at and at == self.read_at:
            return
        try:
            self.take(self.read() if at else {})
            self.mistake = None
            self.save()
        except ValueError as error:
            self.mistake = error
            print(f"{error}; going on with the state before", flush=True)

    def save(self):
        """Never leaves half a file, and waits while somebody is in the middle of a change."""
        text = self.text()
        if not self.path or self.mistake or text == self.saved:
            return
        try:
            if clock.steady:
                clock.steady.keep()
            write_whole(self.path, text)
        except OSError as error:
            raise NotKept(*error.args) from error
        self.saved, self.read_at = text, stamp(self.path)

    def text(self):
        if not self.path:
            return None
        kept = {"sample": in_json(self.sample), "answers": self.written(0), "state": self.written(1)}
        if gone := [f"{topic}/{name}" for topic, values in self.state.items() for name in self.begun.get(topic, []) if name not in values]:
            kept["gone"] = in_json(gone, 1)
        return as_object(kept) + "\n"

    def written(self, at):
        """The answers or the topics as the file has them. After some weeks of play they are large, so only what may have changed is
        written anew."""
        parts, copies, lines = (self.answers, self.state)[at], self.copies[at], self.lines[at]
        for name, part in parts.items():
            is_known = name in copies and name not in self.suspects and name not in self.looked_at
            copy = copies[name] if is_known else pickle.dumps(part)
            if lines.get(name, (None,))[0] != copy:
                lines[name] = copy, in_json(part, 2)
        return as_object({name: lines[name][1] for name in parts}, 1)

    def hold(self, answers, state):
        self.looked_at = set()
        self.answers, self.state = Parts(answers, self.looked_at), Parts(state, self.looked_at)
        self.copies = {}, {}  # of the answers and topics, as they were at the last as_now()
        self.lines = {}, {}  # how the file has them, each with the copy of which that was written
        self.suspects = answers.keys() | state.keys()  # which may be different by now

    def look_anew(self):
        """Forgets what has been looked at, to see what will be."""
        self.suspects |= self.looked_at
        self.looked_at.clear()

    def as_now(self):
        """Each answer and each topic, to go back to or to see what has changed since. Only what is looked at again counts as
        changed, so a rule must not go on with fields that it took before."""
        self.look_anew()
        for parts, copies in zip((self.answers, self.state), self.copies):
            for name in self.suspects & (parts.keys() | copies.keys()):
                if name in parts.keys():
                    copies[name] = pickle.dumps(parts[name])
                else:
                    del copies[name]
        self.suspects.clear()
        self.looked_at.clear()
        return [dict(copies) for copies in self.copies]

    def go_back(self, to):
        self.look_anew()
        for parts, copies, kept in zip((self.answers, self.state), self.copies, to):
            changed = {name for name in copies.keys() | kept.keys() if copies.get(name) is not kept.get(name)}
            for name in changed | self.suspects & parts.keys():
                parts.pop(name, None)
                if name in kept:
                    parts[name] = pickle.loads(kept[name])

    def shown(self, answer):
        """The fields that an answer has for this player. What belongs to the login is never made up."""
        if answer in self.answers:
            return self.answers[answer]
        return self.samples.answer(answer, fill=answer not in self.login)


class Parts(dict):
    """Answers or topics by their names, with a note of those that are looked at."""

    def __init__(self, parts, looked_at):
        super().__init__(parts)
        self.looked_at = looked_at

    def __getitem__(self, name):
        self.looked_at.add(name)
        return super().__getitem__(name)

    def __setitem__(self, name, part):
        self.looked_at.add(name)
        super().__setitem__(name, part)

    def __contains__(self, name):
        self.looked_at.add(name)
        return super().__contains__(name)

    def get(self, name, otherwise=None):
        self.looked_at.add(name)
        return super().get(name, otherwise)

    def setdefault(self, name, value):
        self.looked_at.add(name)
        return super().setdefault(name, value)

    def pop(self, name, otherwise=None):
        self.looked_at.add(name)
        return super().pop(name, otherwise)


class Accounts:
    """The players by their uid; each begins as the sample player."""

    def __init__(self, samples, sample, folder=None):
        self.samples, self.sample, self.folder = samples, sample, folder
        self.players = {}

    def path(self, uid):
        return self.folder and self.folder / f"{uid:d}.json"

    def has_kept(self, uid):
        """Also one whose account has been lost."""
        path = self.path(uid)
        return bool(path) and (path.exists() or before(path).exists())

    def lost(self):
        """The files of what players had and have no more."""
        return list(filter(None, (player.lost() for player in self.players.values())))

    def player(self, uid):
        if uid not in self.players:
            self.players[uid] = Player(uid, self.sample, self.samples, self.path(uid))
        self.players[uid].refresh()
        return self.players[uid]
