"""What cards and previews tell, and what the hero's record then gains: everything of a kind, one by one."""
import collections
import functools
import re
import unittest
from unittest import mock

from fixtures import SERVER, ShippedPlayer
import kit
from game_tables import table
from kit import WHOLE
from rules import beasts, heroes

# The fields of a hero's record, by the numbers under which cards name an attribute.
FIELDS = {1: "attack", 2: "armor", 3: "hp", 4: "crit", 5: "tenacity", 6: "dodge", 7: "hit", 8: "block", 9: "rudov", 10: "magicResistance",
          16: "critDamage", 22: "hoktDamage", 23: "holyDefense", 24: "speed", 28: "doubleHit", 101: "kxAttack"}
RATES = "crit", "tenacity", "dodge", "hit", "block", "rudov", "critDamage", "doubleHit"  # are percentages themselves
ATTACKS = 301  # a number for both kinds of attack
PERCENTAGES = {ATTACKS: ("attack", "kxAttack"), 302: ("armor",), 303: ("hp",)}
HERO, LEVEL, MAGE = 1, 60, 10017  # a hero's key, his level, and who he is where anybody would do
THINGS = {  # where each kind lies
    "showEquipBagList": "GC_Show_EquipBagInfo_List", "equipInfoList": "GC_Show_Equip_Info", "updateOrnamentsList": "GC_Get_OrnamentsInfo_List",
    "showArtifactList": "GC_Show_Artifact_List", "harems": "GC_Show_Harem_Info", "statueInfoList": "GC_Show_Pantheon_Info",
    "equipTalentList": "GC_Show_Equip_Talent", "skinDataList": "GC_Update_Skin_Info", "yuhunInfoBean": "GC_Show_YuhunDetail",
    "equipFinishSuccinctList": "GC_Equip_SuccinctInfo"}
ORNAMENT = (("attack", "attackUp", "attackUp2"), ("hp", "hpUp", "hpUp2"), ("hit", "hitUp", "hitUp2"), ("crit", "critUp", "critUp2"),
            ("dodge", "dodgeUp", "dodgeUp2"), ("block", "blockup", "blockUp2"))


def percent(number, value):
    """A line of a card that says so many per cent. Where it names no kind of attack, both are meant."""
    return ATTACKS if number == 1 else number, value, True


def gear(rows, level=0, refined=0):
    """What the hero wears of the bag's equipment."""
    return {"showEquipBagList": [{"key": row.equipType, "equipId": row.equipID, "count": 1, "lv": level, "heroKey": HERO} for row in rows],
            "equipFinishSuccinctList": [{"key": row.equipType, "grade": refined} | {f"curValue{n}": 0 for n in (1, 2, 3, 4)} for row in rows]}


def ornament_card(row, level=0, refined={}):
    numbers = {field: number for number, field in FIELDS.items()}
    return [(numbers[value], (row[value] + level * row[each_level]) * (WHOLE + refined.get(more, 0)) // WHOLE) for value, each_level, more in ORNAMENT]


def gear_card(rows, level=0):
    return [line for row in rows for line in (
        (1, row.attack + row.attackUp * level), (3, row.hp + row.hpUp * level), (2, row.armor + row.armorUp * level),
        (10, row.magicResistance + row.magicResistanceUp * level), (101, row.KXattack))]


def ornaments(rows, level=0, refined=0):
    return {"updateOrnamentsList": [{"key": row.equipType, "itemId": row.ornamentsID, "lv": level, "refinelv": refined, "heroKey": HERO} for row in rows]}


def bag_gear():
    return [row for row in table("EquipTemplateVO").rows if row.equipType in (1, 2, 3, 4)]


def difference(after, before):
    return {field: after[field] - before[field] for field in FIELDS.values()}


class PromisesTest(ShippedPlayer):
    def setUp(self):
        self.enterContext(mock.patch.object(beasts, "GREAT_BEAST", 0))  # nobody joins by himself
        self.start("veteran")
        self.ask("CG_Loading_Role")
        self.bare = functools.cache(self.look)

    def look(self, hero=MAGE, others=(), skin=0, beast=None, level=LEVEL, **things):
        """The record of a hero who has nothing else."""
        for name, answer in THINGS.items():
            self.player.answers[answer] = {name: things.get(name, [])}
        self.player.answers["GC_Get_PetList"] = {"pet": beast or {}}
        self.player.answers["GC_HeroDetailedList_Show"] = {"showHeroDetailedList": [
            {"key": HERO, "heroId": hero, "lv": level, "skinId": skin}, *({"key": HERO + n, "heroId": id, "lv": 1} for n, id in enumerate(others, 1))]}
        return self.sent(*self.ask("CG_Lock_Hero", heroKey=HERO, lockHero=0))

    def sent(self, *answers):
        heroes = [each for name, fields in answers if name == "GC_HeroDetailedList_Show" for each in fields["showHeroDetailedList"]]
        return next(dict(each) for each in reversed(heroes) if each["key"] == HERO)

    def told(self, card, hero=MAGE):
        """A line is an attribute's number and value, or a percent(). Those of the same are rounded up together."""
        own, gains, shares = dict(self.bare(hero)), collections.Counter(), collections.Counter()
        own["kxAttack"] = heroes.grown(own, "KXattack")  # which records leave out
        for number, value, *is_share in card:
            for field in PERCENTAGES.get(number) or (FIELDS[number],):
                (shares if (is_share or number in PERCENTAGES) and field not in RATES else gains)[field] += value
        return {field: gains[field] - (-own[field] * shares[field] // WHOLE) for field in FIELDS.values()}

    def test_gear(self):
        for row in bag_gear():
            for level in 0, 7:
                self.assertEqual(self.told(gear_card([row], level)), difference(self.look(**gear([row], level)), self.bare()), (row.equipID, level))

    def test_gear_of_one_class(self):
        wearers = {row.heroType: row for row in table("HeroTemplateVO").rows if row.baseheroID}
        for row in table("EquipmentTemplateVO").rows:
            hero, camp = wearers[row.career].heroID, wearers[row.career].campType
            for stars, camp in (0, 0), (row.maxStar, 0), (row.maxStar, camp):
                grown = lambda value: value + sum(value * share // WHOLE for share in row.starAdd[:stars])
                card = [(number, grown(value)) for number, value in ((1, row.attack), (2, row.armor), (3, row.hp))]
                card += [(number, value * row.countryAdd // WHOLE) for number, value in card if camp]
                worn = {"equipKey": 1, "equipId": row.equipID, "heroKey": HERO, "strengLv": stars, "equipCamp": camp}
                self.assertEqual(self.told(card, hero), difference(self.look(hero, equipInfoList=[worn]), self.bare(hero)), (row.equipID, stars, camp))

    def test_suits(self):
        for suit in table("SuitTemplateVO").rows:
            for count in 2, 3, 4:
                pieces = [table("EquipTemplateVO")[id] for id in suit.equips[:count]]
                card = [(suit[f"property{tier}{n}"], int(suit[f"pronum{tier}{n}"])) for tier in (1, 2, 3) for n in (1, 2, 3, 4)
                        if suit[f"num{tier}"] <= count and suit[f"property{tier}{n}"]]
                self.assertEqual(self.told(gear_card(pieces) + card), difference(self.look(**gear(pieces)), self.bare()), (suit.id, count))

    def test_refined_gear(self):
        """A grade keeps the limits of those before."""
        raised = {0: 0} | {row.ID: row.succinctStagelimit for row in table("SuccinctslimitTemplateVO").rows}
        for row in table("advanceTemplateVO").rows:
            piece = [table("EquipTemplateVO")[row.equipID]]
            limits = [(number, sum(limit * (WHOLE + raised[grade]) // WHOLE for grade in range(row.grade)))
                      for number, limit in table("SuccinctTemplateVO")[row.equipID].limits]
            self.assertEqual(self.told([percent(row.succinct, row.value), *limits]),
                             difference(self.look(**gear(piece, refined=row.grade)), self.look(**gear(piece))), row.ID)

    def test_talents(self):
        PERCENT, worn = 1, {row.equipType: gear([row]) for row in bag_gear()}
        for row in table("talentTemplateVO").rows:
            talent = table("talentTypeTemplateVO")[row.typeId]
            lines = [tuple(line) for line in row.attributes if row.lvl > 0 and line[2]] + [(talent.pro, talent.type, talent.value)] * (row.lvl == talent.limit and talent.pro > 0)
            learned = {"group": talent.group, "talentId": row.id, "talentType": talent.id, "talentLv": row.lvl}
            self.assertEqual(self.told([percent(number, value) if type == PERCENT else (number, value) for number, type, value in lines]),
                             difference(self.look(**worn[talent.group], equipTalentList=[learned]), self.look(**worn[talent.group])), row.id)

    def test_ornaments(self):
        for row in (row for row in table("OrnamentsTemplateVO").rows if row.stack):
            for refined in {"lv": 0}, *table("OrnamentsRefineTemplateVO").where(ornamentsid=row.ornamentsID):
                self.assertEqual(self.told(ornament_card(row, 9, refined)), difference(self.look(**ornaments([row], 9, refined["lv"])), self.bare()), (row.ornamentsID, refined["lv"]))

    def test_masters(self):
        """One piece that is a level short takes the bonus away, beside what this level gives by itself."""
        pieces, pair = [table("EquipTemplateVO")[id] for id in table("SuitTemplateVO").rows[-1].equips], [table("OrnamentsTemplateVO")[id] for id in (14201, 14202)]
        before = collections.Counter()
        for row in table("EquipMasterTemplateVO").rows:
            wear, worn, by = {1: (gear, pieces, "level"), 2: (gear, pieces, "refined"), 3: (ornaments, pair, "level"), 4: (ornaments, pair, "refined")}[row.equipMasterType]
            first, *others = worn

            def strength(*levels):
                """The record with the first piece at one level and the others at another."""
                things = [wear([first], **{by: levels[0]})] + [wear(others, **{by: level}) for level in levels[1:]]
                return self.look(**{name: [thing for each in things for thing in each[name]] for name in things[0]})
            reached = self.told([(number, value) for number, _, value in row.attributes])
            if row.equipMasterLv == 1:
                before = dict.fromkeys(reached, 0)
            at, short = row.parameter, row.parameter - 1
            alone, together = difference(strength(at), strength(short)), difference(strength(at, at), strength(short, at))
            self.assertEqual({field: reached[field] - before[field] for field in reached}, {field: together[field] - alone[field] for field in alone}, row.ID)
            before = reached

    def test_artifacts(self):
        for row in table("ArtifactBasicAttribuTemplateVO").rows:
            template = table("ArtifactTemplateVO")[row.artifactID]
            hero = next(each.heroID for each in table("HeroTemplateVO").where(baseheroID=template.ownHero, star=70_000))
            artifact = {"artifactKey": 1, "artifactId": row.artifactID, "artifactGrade": row.grade1, "heroKey": HERO}
            look = lambda **grown: self.look(hero, showArtifactList=[artifact | grown])
            basic = {number: value for number, _, value in row.attributes}
            self.assertEqual(self.told(basic.items(), hero), difference(look(), self.bare(hero)), row.ID)
            if row.grade1 < template.maxgrade:
                continue
            for grown in table("ArtifactFiveLevelTemplateVO").rows:
                self.assertEqual(self.told([(grown.pro1, grown.value1)], hero),
                                 difference(look(StrengPropList=[{"propKind": grown.pro1, "propLevel": grown.fiveLevel}]), look()), (row.ID, grown.id))
            for refined in table("ArtifactRefineTemplateVO").rows:
                card = [(refined.pro1, -(-basic[refined.pro1] * refined.value1 // WHOLE))] if refined.pro1 in (22, 23) else [(refined.pro1, refined.value1, True)]
                self.assertEqual(self.told(card, hero), difference(look(succinctPropList=[{"propKind": refined.ID}]), look()), (row.ID, refined.ID))

    def test_stars_that_open_a_grade_of_the_artifact(self):
        ARTIFACT_GRADE, opened = 2, {}
        for row in table("ArtifactGradeTemplateVO").rows:
            opened[row.needHeroAdvance] = row.grade + 1
        told = {row.ID: row.openValueClient for row in table("GrowupNewStarTemplateVO").rows if row.openTypeClient == ARTIFACT_GRADE}
        self.assertEqual({star: grade for star, grade in opened.items() if star}, told)

    def test_costumes(self):
        for row in table("skinTemplateVO").rows:
            hero = table("HeroTemplateVO").where(baseheroID=row.heroID)[0].heroID
            values = [table("valueTemplateVO")[row[name]] for name in ("valueID1", "valueID2", "valueID3") if row[name]]
            self.assertEqual(self.told([(value.attributeType, value.value, *[True] * (value.show == 1)) for value in values], hero), difference(
                self.look(hero, skin=row.skinID, skinDataList=[{"skinKey": 1, "skinId": row.skinID, "heroKey": HERO}]), self.bare(hero)), row.skinID)

    def test_companions(self):
        """Those who like the player best."""
        PERCENTAGE, level = 100, self.login("GC_Loading_Role")["roleInfoBean"]["lv"]
        for row in table("HaremTemplateVO").rows:
            card = [percent(kind - PERCENTAGE, value) if kind > PERCENTAGE else (kind, value) for kind, value, opens, *_ in row.skills if opens <= level]
            card += [(101, value) for number, value, *is_share in card if number == 1 and not is_share]
            self.assertEqual(self.told(card), difference(self.look(harems=[{"haremId": row.heroID, "favor": row.upperLimit}]), self.bare()), row.heroID)

    def test_bonds(self):
        for row in table("StoryTemplateVO").rows:
            members = [row[f"heroID{n}"].split("|") for n in range(1, 6) if row[f"heroID{n}"]]
            wanted = [row[f"equipID{n}"] for n in range(1, 6) if row[f"equipID{n}"]]
            pieces, jewels = ([each for each in table(name).rows if each[id] in wanted] for name, id in (("EquipTemplateVO", "equipID"), ("OrnamentsTemplateVO", "ornamentsID")))
            card = gear_card(pieces) + [line for jewel in jewels for line in ornament_card(jewel)]
            for hero in (each.heroID for each in table("HeroTemplateVO").rows if str(row.ID) in each.storyID.split("|")):
                others = [int(forms[0]) for forms in members if str(hero) not in forms]
                self.assertEqual(self.told(card + [percent(row.attribute1, row.attributeNum1)], hero),
                                 difference(self.look(hero, others, **gear(pieces), **ornaments(jewels)), self.bare(hero)), (row.ID, hero))

    def test_parts_of_statues(self):
        EVERYBODY, MAGES = 0, 32
        for row in table("statuePartsLvTemplateVO").rows:
            part = table("statuePartsTemplateVO")[row.statuePartsId]
            more = [tuple(map(int, extra.split("|"))) for extra, level in zip(part.extraAtt, part.extraLv) if row.lvl >= level and part.extraVocation in (EVERYBODY, MAGES)]
            statue = {"statueId": part.statueId, "partInfoList": [{"partCode": part.id, "partLv": row.lvl, "partStar": 0}]}
            self.assertEqual(self.told([(number, value) for number, _, value, *_ in (*row.attributes, *more)]),
                             difference(self.look(statueInfoList=[statue]), self.bare()), row.id)

    def test_souls_of_the_beast(self):
        for beast in table("SacredTemplateVO").rows:
            alone = self.look(beast={"petid": beast.ID})
            self.assertEqual(self.told([percent(beast.propertyType1, beast.propertyValue1), percent(beast.propertyType2, beast.propertyValue2)]),
                             difference(alone, self.bare()))
            for soul in table("FlagTemplateVO").rows:
                self.assertEqual(self.told([percent(soul.effectType, soul.effectValue)]),
                                 difference(self.look(beast={"petid": beast.ID, "flagid1": soul.ID}), alone), soul.ID)

    def told_and_reached(self, told, reached):
        return [{field: record[field] for field in ("fightPower", *FIELDS.values())} for record in (told, reached)]

    def test_advances_and_stars(self):
        ADVANCE, STAR = 1, 2
        worn = gear([table("EquipTemplateVO")[id] for id in table("SuitTemplateVO").rows[0].equips])
        for row in (row for row in table("HeroTemplateVO").rows if row.nextStar and row.baseheroID):
            for kind, hero, level in (ADVANCE, row.heroID, LEVEL + 1), (STAR, row.nextStar, LEVEL):
                self.look(row.heroID, **worn)
                preview = dict(self.ask("CG_Preview_HeroDetail", heroKey=HERO, previewType=kind))["GC_Preview_HeroDetail"]["showHeroDetailedList"]
                self.assertEqual(*self.told_and_reached(preview, self.look(hero, level=level, **worn)), (row.heroID, kind))

    def test_understudies(self):
        """They take over the gear that fits them."""
        SAME_CAMP, seen = 2, 0
        self.enterContext(mock.patch.object(kit.Turn, "pay"))
        crests = {row.career: row.equipID for row in table("EquipmentTemplateVO").rows}
        for row in (row for row in table("HeroTemplateVO").rows if row.baseheroID):
            self.look(row.heroID, equipInfoList=[{"equipKey": 1, "equipId": crests[row.heroType], "heroKey": HERO, "strengLv": 0}])
            told = dict(self.ask("CG_Hero_Substitution_Info", heroKey=HERO, substitutionType=SAME_CAMP))
            if "GC_Preview_HeroDetail" in told:
                hero = self.sent(*self.ask("CG_Hero_Substitution", heroKey=HERO, newHeroId=told["GC_Hero_Substitution_Info"]["newHeroId"]))
                self.assertEqual(*self.told_and_reached(told["GC_Preview_HeroDetail"]["showHeroDetailedList"], hero), (row.heroID, hero["heroId"]))
                seen += 1
        self.assertGreater(seen, 10)

    def test_airships(self):
        """Of a crew of one."""
        own = self.login("GC_Loading_Role")["roleInfoBean"]["roleKey"]
        self.assertTrue(self.granted("CG_CrossPlane_Battle", heroKeys=[self.login("GC_HeroDetailedList_Show")["showHeroDetailedList"][0]["key"]]))
        detail = lambda: dict(self.ask("CG_Show_Plane_Detail", uniqueHumanId=own))["GC_Show_Plane_Detail"]["heroAttributeBean"]
        before = detail()
        for row in table("airShipTalentLvlTemplateVO").rows:
            self.player.state["airship"]["talents"] = [row.lvl * (row.talentId == talent) for talent in (1, 2, 3)]
            for number, value in (row.pro1, row.value1), (row.pro2, row.value2):
                if FIELDS[number] in before:
                    self.assertEqual(value, detail()[FIELDS[number]] - before[FIELDS[number]], row.id)
        self.player.state["airship"]["talents"] = [0, 0, 0]
        words = (SERVER.parents[1] / "content/texts/English/plane_war.txt").read_text(encoding="utf-8")
        for part in table("airShipArmsTemplateVO").rows:
            told = int(re.search(rf"^{part.describe} = .* (\d+)%", words, re.M)[1])
            self.player.state["airship"]["fitted"] = [{"partId": part.id, "partSeat": 1, "type": part.armsType, "sonType": part.armsSubtype}]
            for field in "attack", "hp":
                bare = before[field] * 100 / 105  # the ship itself adds a twentieth
                self.assertAlmostEqual(bare * told / 100, detail()[field] - before[field], delta=2, msg=part.id)


if __name__ == "__main__":
    unittest.main()
