"""How far the bag's equipment is refined, and what that adds. The requests are in equipment.py."""
from kit import *
from rules import role

NAMES = {1: "attack", 2: "armor", 3: "hp", 10: "magicResistance"}
VALUES = range(1, 5)


def record(game, kept_in, key, empty):
    records = game.fields("GC_Equip_SuccinctInfo")[kept_in]
    found = next((each for each in records if each["key"] == key), None)
    if not found:
        found = {"key": key} | empty
        records.append(found)
    return found


def kept(game, key):
    return record(game, "equipFinishSuccinctList", key, {"grade": 0} | {f"curValue{n}": 0 for n in VALUES})


def roll(game, key):
    """The changes that wait until the player keeps them."""
    return record(game, "equipCurSuccinctList", key, {"succinctTimes": 0} | {f"value{n}": 0 for n in VALUES})


def remember(game, key, kind, id, count):
    """What a piece's refining has cost comes back when the piece is renewed or taken apart."""
    spent = game.state("refining").setdefault(str(key), {})
    spent[f"{int(kind)}|{id}"] = spent.get(f"{int(kind)}|{id}", 0) + count


def forget(game, key):
    """Once that has come back."""
    role.take_back_spending(game, sum(count for kind, _, count in spent(game, key) if kind == Kind.Diamond))
    records = game.fields("GC_Equip_SuccinctInfo")
    left = {kept_in: [each for each in found if each["key"] != key] for kept_in, found in records.items()}
    game.state("refining").pop(str(key), None)
    if left != records:
        records.update(left)
        game.push("GC_Equip_SuccinctInfo", left)


def spent(game, key):
    for thing, count in game.state("refining").get(str(key), {}).items():
        yield *map(int, thing.split("|")), count


def is_refined(game, key):
    return any(each["key"] == key and any(each[name] for name in each if name != "key")
               for each in game.fields("GC_Equip_SuccinctInfo")["equipFinishSuccinctList"])


def raised(limit, grade):
    stage = table("SuccinctslimitTemplateVO").get(grade)
    return limit * (constants().chance + (stage.succinctStagelimit if stage else 0)) // constants().chance


def limits(game, piece):
    row = table("SuccinctTemplateVO").get(piece["equipId"])
    return [raised(limit, kept(game, piece["key"])["grade"]) for _, limit in row.limits] if row else []


def is_full(game, piece):
    """Whether nothing but the next grade can add to it."""
    done, most = kept(game, piece["key"]), limits(game, piece)
    return bool(most) and all(done[f"curValue{n}"] >= limit for n, limit in enumerate(most, 1))


def values(game, piece):
    """Each grade that is passed adds its limit to the values that are kept."""
    if not is_refined(game, piece["key"]):
        return {}
    done = kept(game, piece["key"])
    return {NAMES[attribute]: done[f"curValue{n}"] + sum(raised(limit, grade) for grade in range(done["grade"]))
            for n, (attribute, limit) in enumerate(table("SuccinctTemplateVO")[piece["equipId"]].limits, 1)}


def grade(game, piece):
    return kept(game, piece["key"])["grade"] if is_refined(game, piece["key"]) else 0


def shares(game, piece):
    """What the piece's grade adds to its wearer: attributes, and ten-thousandths of them."""
    return [(row.succinct, row.value) for row in
            table("advanceTemplateVO").where(equipID=piece["equipId"], grade=grade(game, piece))]
