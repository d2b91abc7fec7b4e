"""Resonance: a crystal lends the heroes, or artifacts, in its slots the lowest level of the player's best ones."""
from kit import *
from rules import heroes, heroes_gear, heroes_wardrobe, soul_gear_stones

PUT_IN, TAKE_OUT, CLEAR_COOLING = 1, 2, 3  # what a request does with a slot, which cools once it is emptied


def price(text):
    return map(int, text.split("|"))


class HeroCrystal:
    """The names in messages and tables come first. The crystal for artifacts has others, and the same operations."""
    info, best, keys, positions = "GC_Show_Crystal_Info", "heroNum", "heroKeys", "crystalPositionTemplateVO"
    settings = "crystalConsTemplateVO"

    def __init__(self, game):
        self.game, self.state = game, game.state(self.info)
        self.fields = game.fields(self.info)
        self.row = table(self.settings)[1]

    def units(self):
        return {hero["key"]: hero for hero in heroes.owned(self.game) if hero["isTrial"] != heroes.GUEST}

    def code(self, hero):
        return hero["heroId"]

    def level(self, hero):
        return heroes.own_level(self.game, hero)

    def lend(self, hero, level):
        """Level 0 takes it back."""
        own = self.level(hero)
        lent = self.game.state(heroes.LENT)
        lent.pop(str(hero["key"]), None)
        hero["lv"] = own
        if level > own:
            lent[str(hero["key"])] = own
            hero["lv"] = level
        heroes.push_lowered(self.game, hero)

    def slots(self):
        """The filled and the cooling ones, by position."""
        return {slot["crystalPos"]: slot for slot in self.fields["crystalPosList"]}

    def slot(self, position):
        if not 1 <= position <= self.fields["posNum"]:
            raise Refused()
        slots = self.slots()
        if position not in slots:
            slots[position] = {"crystalPos": position, "heroKey": 0, "heroCode": 0, "limitEndTime": 0}
            self.fields["crystalPosList"].append(slots[position])
        return self.shown(slots[position])

    def shown(self, slot):
        """A slot with the time that it has left; the player's file may begin with one that cools."""
        ends = self.state.setdefault("ends", {})
        if slot.get("limitEndTime", 0) > 0:
            slot["limitEndTime"] = max(0, ends.setdefault(str(slot["crystalPos"]), now() + slot["limitEndTime"]) - now())
        return slot

    def cool(self, slot, time):
        slot.update(heroKey=0, heroCode=0, limitEndTime=time)
        self.state.setdefault("ends", {})[str(slot["crystalPos"])] = now() + time

    def settle(self):
        """Finds the best again, and gives the slots their level. Returns whether anything has changed."""
        units, filled = self.units(), [slot for slot in self.fields["crystalPosList"] if slot.get("heroKey")]
        before = list(self.fields[self.keys]), len(filled)
        for slot in filled:
            if slot["heroKey"] not in units:
                slot.update(heroKey=0, heroCode=0)
        inside = {slot["heroKey"] for slot in filled if slot["heroKey"]}
        ranked = sorted((key for key in units if key not in inside), key=lambda key: (-self.level(units[key]), key))
        self.fields[self.keys] = ranked[:self.row[self.best]]
        is_awake = len(self.fields[self.keys]) == self.row[self.best]
        level = min(self.level(units[key]) for key in self.fields[self.keys]) if is_awake else 0
        for key in inside:
            if self.now_at(units[key]) != max(level, self.level(units[key])):
                self.lend(units[key], level)
        return before != (self.fields[self.keys], len(inside))

    def now_at(self, hero):
        """The level that counts, be it lent or not."""
        return hero["lv"]

    def answer(self):
        for slot in self.fields["crystalPosList"]:
            self.shown(slot)
        return dict(self.fields)

    def operate(self, request):
        slot, unit = self.slot(request.crystalPos), self.units().get(request.heroKey)
        news = {}
        if request.operateType == PUT_IN:
            taken = slot["heroKey"] or slot["limitEndTime"]
            if taken or not unit or request.heroKey in self.fields[self.keys] or any(
                    each.get("heroKey") == request.heroKey for each in self.fields["crystalPosList"]):
                raise Refused()
            slot.update(heroKey=request.heroKey, heroCode=self.code(unit))
            self.settle()
        elif request.operateType == TAKE_OUT:
            if not unit or slot["heroKey"] != request.heroKey:
                raise Refused()
            if request.autoDownEquipStatus:
                news = self.strip(unit)
            self.lend(unit, 0)
            self.cool(slot, self.row.CD)
            self.fields["autoDownEquipStatus"] = request.autoDownEquipStatus
        elif request.operateType == CLEAR_COOLING and slot["limitEndTime"]:
            self.game.pay(*price(self.row.spend))
            self.cool(slot, 0)
        else:
            raise Refused()
        return {"operateType": request.operateType, "autoDownEquipStatus": self.fields["autoDownEquipStatus"],
                "crystalPosList": dict(slot)} | news

    def strip(self, hero):
        """Returns what the answer tells of it."""
        stones = soul_gear_stones.worn(self.game, hero)
        heroes_wardrobe.strip(self.game, hero)
        return {"mitamaType": int(bool(stones))}

    def buy(self, request):
        row = table(self.positions).get(request.crystalPos)
        if not row or request.crystalPos != self.fields["posNum"] + 1 or request.consumeType not in (1, 2):
            raise Refused()
        self.game.pay(*price(row[f"parameter{request.consumeType}"]))
        self.fields["posNum"] += 1
        return {"crystalPos": request.crystalPos, "posNum": self.fields["posNum"]}


class ArtifactCrystal(HeroCrystal):
    info, best, keys, positions = "GC_Show_Artifact_Info", "artifactNum", "artifactKeys", "crystalArtifactPositionTemplate"
    settings = "crystaArtifactlConsTemplateVO"

    def units(self):
        return {artifact["artifactKey"]: artifact for artifact in heroes_wardrobe.Artifacts(self.game).all()}

    def code(self, artifact):
        return artifact["artifactId"]

    def level(self, artifact):
        return self.total(artifact.get("originalStrengPropList") or artifact["StrengPropList"])

    def now_at(self, artifact):
        return self.total(artifact["StrengPropList"])

    def total(self, properties):
        return sum(each["propLevel"] for each in properties)

    def lend(self, artifact, level):
        own = artifact.get("originalStrengPropList") or artifact["StrengPropList"]
        grown = [dict(each) for each in own]
        for _ in range(level - self.total(own) if own else 0):
            min(grown, key=lambda each: each["propLevel"])["propLevel"] += 1
        artifact["originalStrengPropList"] = own if level else []
        artifact["StrengPropList"] = grown
        heroes_wardrobe.Artifacts(self.game).push(artifact)
        heroes_gear.announce(self.game, artifact.get("heroKey"))

    def strip(self, artifact):
        return {}


def settled(crystal):
    """The answer, with the best as they are now: heroes and artifacts come and go in many ways."""
    crystal.settle()
    return crystal.answer()


@at_login
def GC_Show_Crystal_Info(game):
    yield settled(HeroCrystal(game))


@at_login
def GC_Show_Artifact_Info(game):
    yield settled(ArtifactCrystal(game))


@rule
def CG_Show_Crystal_Info(game, request):
    yield HeroCrystal.info, settled(HeroCrystal(game))


@rule
def CG_Show_Artifact_Info(game, request):
    yield ArtifactCrystal.info, settled(ArtifactCrystal(game))


@rule
def CG_Crystal_Hero_Operate(game, request):
    yield "GC_Crystal_Hero_Operate", HeroCrystal(game).operate(request)


@rule
def CG_Artifact_Hero_Operate(game, request):
    yield "GC_Artifact_Hero_Operate", ArtifactCrystal(game).operate(request)


@rule
def CG_Crystal_Buy_Pos(game, request):
    yield "GC_Crystal_Buy_Pos", HeroCrystal(game).buy(request)


@rule
def CG_Artifact_Buy_Pos(game, request):
    yield "GC_Artifact_Buy_Pos", ArtifactCrystal(game).buy(request)


@after("CG_LevelUp_HeroInfo", "CG_UpStep_HeroInfo", "CG_Hero_Up_Star", "CG_Awaken_Hero", "CG_Smelter_Decompose",
       "CG_Smelter_Recover", "CG_Hero_reset", "CG_Hero_Retrieve", "CG_Crystal_Hero_Operate")
def follow_the_best_heroes(game, name):
    crystal = HeroCrystal(game)
    if crystal.settle():
        game.push(crystal.info, crystal.answer())
