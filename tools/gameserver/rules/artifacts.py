"""Growing artifacts: they are strengthened, advanced to a higher grade, refined ("succinct" in messages, which gives new random
attributes) and split, and exchange what they have gained."""
import random

from kit import *
from rules import heroes, heroes_gear, heroes_wardrobe, resonance, role
from rules.artifacts_composing import CHANGED, REMOVED

EXPERIENCE = 20  # of one strengthening
PRICE_OF = {1: "artifactenhanceitemcost", 10: "artifactenhanceitemcost2", 100: "artifactenhanceitemcost3"}
SLOTS = {4: 3, 5: 4, 6: 5}  # for refined attributes, by grade
ODDS = {2: 40, 3: 30, 4: 18, 5: 9, 6: 3}  # of the grades of refined attributes
FIRST_SLOT = 2  # as requests count them
SPENT = "foil", "gold", "gems"
GROWTH = "artifactGrade", "StrengPropList", "succinctPropList", "succinctCost"


def find(game, key):
    artifact = heroes_wardrobe.Artifacts(game).find(key)
    if not artifact:
        raise Refused()
    return artifact


def find_own(game, key):
    """One whose levels are not lent by the crystal."""
    artifact = find(game, key)
    if artifact["originalStrengPropList"]:
        raise Refused()
    return artifact


def changed(*artifacts):
    return "GC_UpDate_Artifact_List", {"statusType": CHANGED, "updateArtifactList": [dict(each) for each in artifacts]}


def grade_row(artifact):
    return table("ArtifactGradeTemplateVO")[artifact["artifactGrade"]]


def spent(game, thing):
    """How much went into each artifact, by key: the "foil" and "gold" of its strengthening, and the "gems" that held some of its
    attributes while others were refined."""
    return game.state("artifacts").setdefault(thing, {})


def note(game, artifact, thing, count):
    key = str(artifact["artifactKey"])
    spent(game, thing)[key] = spent(game, thing).get(key, 0) + count


@rule
def CG_Streng_Artifact(game, request):
    """Each time goes to the attribute that lags behind, until all have reached the grade's limit."""
    artifact, times, gained = find_own(game, request.artifactKey), 0, {}
    limit, attributes = grade_row(artifact).advanceNeedFiveLv, artifact["StrengPropList"]
    cost = table("ArtifactEnhConsumeTemplateVO").get(sum(each["propLevel"] for each in attributes))
    if request.strengCount not in PRICE_OF or not cost:
        raise Refused()
    while times < request.strengCount and (growing := [each for each in attributes if each["propLevel"] < limit]):
        grown = min(growing, key=lambda each: (each["propLevel"], -each["propExp"]))
        level = table("ArtifactFiveLevelTemplateVO").where(fiveLevel=grown["propLevel"], pro1=grown["propKind"])[0]
        grown["propExp"] += EXPERIENCE
        if grown["propExp"] >= level.needExp:
            grown.update(propLevel=grown["propLevel"] + 1, propExp=grown["propExp"] - level.needExp)
        gained[grown["propKind"]] = gained.get(grown["propKind"], 0) + EXPERIENCE
        times += 1
    if not times:
        raise Refused()
    for kind, id, number in cost.costs:
        price = -(-number * constants()[PRICE_OF[request.strengCount]] * times // request.strengCount)
        game.pay(kind, id, price)
        note(game, artifact, "gold" if kind == Kind.Silver else "foil", price)
    heroes_gear.announce(game, artifact["heroKey"])
    yield "GC_Streng_Artifact", {"strengInfo": [{"id": kind, "value1": gain} for kind, gain in gained.items()]}
    yield changed(artifact)


@rule
def CG_Advance_Artifact(game, request):
    artifact, all = find(game, request.artifactKey), heroes_wardrobe.Artifacts(game).all()
    row, template = grade_row(artifact), table("ArtifactTemplateVO")[artifact["artifactId"]]
    forms = [table("HeroTemplateVO")[hero["heroId"]] for hero in heroes.owned(game)]
    copies = [find(game, key) for key in set(request.costArtifactKeys)]
    if (artifact["artifactGrade"] >= template.maxgrade or len(copies) != row.advanceArtifactNum
            or not any(form.baseheroID == template.ownHero and form.heroQuality == heroes_wardrobe.LEGENDARY
                       and form.star >= row.needHeroAdvance for form in forms)
            or any(copy is artifact or copy["heroKey"] or copy["artifactId"] != artifact["artifactId"]
                   or copy["artifactGrade"] != artifact["artifactGrade"] for copy in copies)):
        raise Refused()
    game.pay(row.advanceItmeType, row.advanceItmeID, row.advanceItmeNum)
    for copy in copies:
        all.remove(copy)
    game.push("GC_UpDate_Artifact_List", {"statusType": REMOVED, "updateArtifactList": copies})
    back = [each for copy in copies for each in give_back(game, copy)]
    artifact["artifactGrade"] += 1
    open_slots(artifact)
    heroes_gear.announce(game, artifact["heroKey"])
    yield "GC_Advance_Artifact"
    yield changed(artifact)
    if back:
        yield "GC_Sys_Reward", {"rewardList": summed(back)}


def open_slots(artifact):
    slots = artifact["succinctPropList"]
    slots += [{"propKind": 0} for _ in range(SLOTS.get(artifact["artifactGrade"], 0) - len(slots))]


def exclusive_row(artifact, grade):
    return table("ExclusiveTemplateVO").where(artifactID=artifact["artifactId"], attributeGrade=grade)[0]


def rolled(artifact, taken):
    """A new attribute for a slot, of a type that no other slot has."""
    template = table("ArtifactTemplateVO")[artifact["artifactId"]]
    pools = {template[f"succinctId{n}"] for n in range(1, 6)} - {0}
    rows = [row for row in table("ArtifactRefineTemplateVO").rows if row.succinctId in pools and row.pro1 not in taken]
    row = random.choices(rows, [ODDS[row.attributeGrade] for row in rows])[0]
    taken.add(row.pro1)
    exclusive = row.pro1 == constants().exclusiveValue
    if exclusive:
        row = exclusive_row(artifact, row.attributeGrade)
    return {"propKind": row.ID, "attributeGrade": row.attributeGrade, "propValue": row.value1,
            "exclusiveType": row.pro1 if exclusive else 0}


@rule
def CG_Succinct_Artifact(game, request):
    artifact = find(game, request.artifactKey)
    slots, chosen = artifact["succinctPropList"], {number - FIRST_SLOT for number in request.succinctPropList}
    if not chosen or not chosen <= set(range(len(slots))):
        raise Refused()
    kept = [slot for place, slot in enumerate(slots) if place not in chosen]
    cost = table("ArtifactRefineCostTemplateVO").where(lockNum=len(kept))[0]
    game.pay(Kind.NormalItem, constants().artifactsuccinctitemid, cost.costItem)
    if cost.lockCostItemNum:
        role.invest(game, cost.lockCostItemType, cost.lockCostItemId, cost.lockCostItemNum)
        note(game, artifact, "gems", cost.lockCostItemNum)
    taken = {row.pro1 for row in map(heroes_wardrobe.refined_row, kept) if row}
    for place, slot in enumerate(slots):
        slot["lockState"] = int(place not in chosen)
        if place in chosen:
            slot.update(rolled(artifact, taken))
    artifact["succinctCost"] += cost.costItem
    game.push(*changed(artifact))
    heroes_gear.announce(game, artifact["heroKey"])


@rule
def CG_Artifact_Auto_Succinct_Conf_Change(game, request):
    find(game, request.artifactKey)["succinctConf"] = [dict(wish) for wish in request.succinctConf]


def exchanged(game, request):
    """Both artifacts as they are once each has what the other had gained."""
    source, target = find_own(game, request.formArtifactKey), find_own(game, request.toArtifactKey)
    if source["artifactId"] == target["artifactId"] or source["heroKey"] or target["heroKey"]:
        raise Refused()

    def grown_like(artifact, other):
        grown = artifact | {name: other[name] for name in GROWTH} | {"succinctConf": []}
        grown["succinctPropList"] = [dict(slot) for slot in other["succinctPropList"]]
        for slot in grown["succinctPropList"]:
            if slot["exclusiveType"]:
                slot["propKind"] = exclusive_row(artifact, slot["attributeGrade"]).ID
        return grown
    return grown_like(source, target), grown_like(target, source)


@rule
def CG_Show_Browse_Artifact(game, request):
    source, target = exchanged(game, request)
    yield "GC_Show_Browse_Artifact", {"formArtifact": source, "toArtifact": target}


@rule
def CG_Transmit_Artifact(game, request):
    grown = exchanged(game, request)
    counted = find(game, request.formArtifactKey)["StrengPropList"][:5]
    rows = [table("ArtifactFiveLevelTemplateVO").where(fiveLevel=each["propLevel"], pro1=each["propKind"])[0]
            for each in counted]
    game.pay(Kind.Diamond, 0, sum(row.inheritcost for row in rows))
    for artifact in grown:
        find(game, artifact["artifactKey"]).update(artifact)
    keys = [str(artifact["artifactKey"]) for artifact in grown]
    for thing in SPENT:
        costs = spent(game, thing)
        costs.update(zip(keys, [costs.get(key, 0) for key in reversed(keys)]))
    yield "GC_Transmit_Artifact"
    yield changed(*grown)


def returned(game, artifact):
    """The share of its costs that comes back when an artifact is split or used up."""
    foil, gold, gems = (spent(game, thing).get(str(artifact["artifactKey"]), 0) for thing in SPENT)
    strengthening, refining = constants().artifactenhancereturn, constants().artifactsuccinctreturn
    shares = ((Kind.NormalItem, constants().artifactsuccinctitemid, artifact["succinctCost"] * refining),
              (Kind.NormalItem, constants().artifactenhanceitemid, foil * strengthening),
              (Kind.Silver, 0, gold * strengthening), (Kind.Diamond, 0, gems * refining))
    return [(kind, id, share // WHOLE) for kind, id, share in shares if share >= WHOLE]


def give_back(game, artifact):
    """Returns the rewards that show it."""
    costs = returned(game, artifact)
    role.take_back_spending(game, sum(count for kind, _, count in costs if kind == Kind.Diamond))
    for thing in SPENT:
        spent(game, thing).pop(str(artifact["artifactKey"]), None)
    return game.give_all(costs)


@rule
def CG_Resolve_Show_Artifact(game, request):
    shown = [reward(*each) for each in returned(game, find(game, request.artifactKey))]
    yield "GC_Resolve_Show_Artifact", {"rewardDatas": shown}


@rule
def CG_Resolve_Artifact(game, request):
    """Takes back all that the artifact has gained but its grade."""
    artifact = find_own(game, request.artifactKey)
    row = grade_row(artifact)
    if not artifact["succinctCost"]:
        raise Refused()
    game.pay(row.artifactResetItmeType, row.artifactResetItmeID, row.artifactResetItmeNum)
    rewards = give_back(game, artifact)
    artifact.update(succinctCost=0, succinctPropList=[],
                    StrengPropList=[each | {"propLevel": 1, "propExp": 0} for each in artifact["StrengPropList"]])
    open_slots(artifact)
    heroes_gear.announce(game, artifact["heroKey"])
    yield "GC_Resolve_Artifact"
    yield changed(artifact)
    yield "GC_Sys_Reward", {"rewardList": rewards}


@after("CG_Streng_Artifact", "CG_Advance_Artifact", "CG_Transmit_Artifact", "CG_Resolve_Artifact")
def follow_the_best_artifacts(game, name):
    crystal = resonance.ArtifactCrystal(game)
    if crystal.settle():
        game.push(crystal.info, crystal.answer())
