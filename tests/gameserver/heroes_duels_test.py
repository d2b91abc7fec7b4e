"""Duels: all that players grow counts in them, and power tells who is stronger."""
import itertools
import random
import unittest
from unittest import mock

from fixtures import ShippedPlayer
import fights
import kit
from duel_record import SHARES, VALUES
from game import Login
from game_tables import table
from rules import heroes, heroes_wardrobe, masters, pets, soul_gear_stones
from rules.people import Player, line_ups, outfits, population, replays, strangers, who

WIZARD = 5001  # a hero of the veteran who can have an artifact
# Where content names attributes: tables, and their columns or groups.
GIVERS = {
    "ArtifactBasicAttribuTemplateVO": ["attributes"], "ArtifactFiveLevelTemplateVO": ["pro1"], "ArtifactRefineTemplateVO": ["pro1"],
    "ExclusiveTemplateVO": ["pro1"], "EquipMasterTemplateVO": ["attributes"], "FlagTemplateVO": ["effectType"],
    "SacredTemplateVO": ["propertyType1", "propertyType2"], "SecStoneAssistantProTemplateVO": ["pro"], "SecStoneMainProTemplateVO": ["pro"],
    "SecStoneTypeTemplateVO": ["pro"], "StoryTemplateVO": ["attribute1", "attribute2"], "SuccinctTemplateVO": ["limits"],
    "SuitTemplateVO": [f"property{tier}{n}" for tier in (1, 2, 3) for n in (1, 2, 3, 4)], "advanceTemplateVO": ["succinct"],
    "statuePartsLvTemplateVO": ["attributes"], "talentTemplateVO": ["pro1", "pro2"], "talentTypeTemplateVO": ["pro"],
    "valueTemplateVO": ["attributeType"]}


class DuelsTest(ShippedPlayer):
    def setUp(self):
        self.start("veteran")
        self.ask("CG_Loading_Role")  # gives the heroes their values
        self.turn = kit.Turn(self.player, Login(self.game.centre, self.player.uid, self.player))

    def worth(self, answer, fields):
        """All that the wizard fights with, here and in the campaign, if the player had this."""
        with mock.patch.dict(self.player.answers, {answer: fields}):
            team = [heroes.dressed(self.turn, dict(hero)) for hero in heroes.owned(self.turn)[:line_ups.LINE_UP]]
            duellists = outfits.duellists(self.turn, team)
            fighter = fights.Fight(duellists, [], 0, ((), ()), (pets.brought(self.turn)["petId"], 0), ({}, {})).teams[0][0]
            return list(fighter.own.values()) + [team[0]["kxAttack"]] + sorted(fighter.sets)

    def ways_to_grow(self):
        """Each one's name, the answer that holds it, and its fields before and afterwards. The hero wears a piece of each slot."""
        own = {"heroKey": WIZARD, "key": 1, "count": 1, "lv": 0}

        def equipment(**piece):
            return {"showEquipBagList": [own | piece]}

        for row in table("EquipTemplateVO").where(stack=0):
            worn = equipment(equipId=row.equipID)
            yield f"wearing {row.equipID}", "GC_Show_EquipBagInfo_List", {"showEquipBagList": []}, worn
            yield f"strengthening {row.equipID}", "GC_Show_EquipBagInfo_List", worn, equipment(equipId=row.equipID, lv=9)
        form = table("HeroTemplateVO")[heroes.find(self.turn, WIZARD)["heroId"]]
        crests = table("EquipmentTemplateVO").where(career=form.heroType)
        self.assertTrue(crests)
        for row in crests:
            piece = {"equipKey": 1, "equipId": row.equipID, "heroKey": WIZARD, "strengLv": 0}
            yield f"wearing {row.equipID}", "GC_Show_Equip_Info", {"equipInfoList": []}, {"equipInfoList": [piece]}
            if row.maxStar:
                yield f"a star for {row.equipID}", "GC_Show_Equip_Info", {"equipInfoList": [piece]}, {"equipInfoList": [piece | {"strengLv": 1}]}
        for row in table("OrnamentsTemplateVO").where(robot=0):
            if row.equipType in heroes_wardrobe.ORNAMENT_SLOTS:
                steps = [{"updateOrnamentsList": [{"key": 1, "itemId": row.ornamentsID, "heroKey": WIZARD, "lv": lv, "refinelv": refined}]}
                         for lv, refined in ((0, 0), (4, 0), (4, 3))]
                yield f"wearing {row.ornamentsID}", "GC_Get_OrnamentsInfo_List", {"updateOrnamentsList": []}, steps[0]
                yield f"strengthening {row.ornamentsID}", "GC_Get_OrnamentsInfo_List", *steps[:2]
                if table("OrnamentsRefineTemplateVO").where(ornamentsid=row.ornamentsID):
                    yield f"refining {row.ornamentsID}", "GC_Get_OrnamentsInfo_List", *steps[1:]

        staff = next(each for each in heroes_wardrobe.Artifacts(self.turn).all() if each["heroKey"] == WIZARD)
        bare = staff | {"succinctPropList": []}
        yield "an artifact", "GC_Show_Artifact_List", {"showArtifactList": []}, {"showArtifactList": [bare]}
        for refined, exclusive in ("ArtifactRefineTemplateVO", 0), ("ExclusiveTemplateVO", kit.constants().exclusiveValue):
            for row in table(refined).rows:
                slot = {"propKind": row.ID, "attributeGrade": 1, "exclusiveType": exclusive}
                yield f"{refined} {row.ID}", "GC_Show_Artifact_List", {"showArtifactList": [bare]}, {
                    "showArtifactList": [bare | {"succinctPropList": [slot]}]}

        for row in table("talentTemplateVO").rows:
            if row.next:
                levels = [{"equipTalentList": [{"group": table("talentTypeTemplateVO")[row.typeId].group, "talentId": id,
                                                "talentType": row.typeId, "talentLv": lv}]} for id, lv in ((row.id, row.lvl), (row.next, row.lvl + 1))]
                yield f"talent {row.next}", "GC_Show_Equip_Talent", *levels

        def stones(*worn):
            return {"yuhunInfoBean": [{"yuhunKey": at, "yuhunCode": id, "heroKey": WIZARD, "yuhunLv": lv, "assistantAddAtt": more}
                                      for at, (id, lv, more) in enumerate(worn)]}

        for row in table("SecStoneConfigureTemplateVO").where(position=1):
            one = (row.id, 0, [])
            yield f"a stone {row.id}", "GC_Show_YuhunDetail", stones(), stones(one)
            yield f"its level {row.id}", "GC_Show_YuhunDetail", stones(one), stones((row.id, 5, []))
            for pieces in soul_gear_stones.PIECES_OF_A_SET, soul_gear_stones.WHOLE_SET:
                more = [one] * pieces
                yield f"{pieces} of set {row.typeID}", "GC_Show_YuhunDetail", stones(*more[1:]), stones(*more)
        for row in table("SecStoneAssistantProTemplateVO").rows:
            mixed = [{"attid": row.pro, "atttype": row.type, "attvalue": int(row.valueArr.split(",")[0])}]
            yield f"assistant {row.pro}", "GC_Show_YuhunDetail", stones(one), stones((one[0], 0, mixed))

        for row in table("statuePartsLvTemplateVO").rows:
            part = {"partSite": 1, "partCode": row.statuePartsId, "partLv": row.lvl, "partStar": 0, "starPlan": 0}
            yield f"a statue's part {row.id}", "GC_Show_Pantheon_Info", {"statueInfoList": []}, {
                "statueInfoList": [{"statueId": 1, "statueLv": 1, "partInfoList": [part]}]}
        for row in table("FlagTemplateVO").rows:
            yield f"a beast's soul {row.ID}", "GC_Get_PetList", {"pet": {"petid": 1}}, {"pet": {"petid": 1, "flagid1": row.ID}}
        for row in table("PetTemplateVO").rows:
            if row.ID + 1 in table("PetTemplateVO") and row.ID < pets.FIRST_COSTUME:
                yield f"a pet's star {row.ID + 1}", "GC_Show_Pet_Info", {"id": row.ID}, {"id": row.ID + 1}

        own, *others = heroes.owned(self.turn)
        for row in table("skinTemplateVO").where(heroID=form.baseheroID):
            yield f"a costume {row.skinID}", "GC_HeroDetailedList_Show", {"showHeroDetailedList": [own]}, {
                "showHeroDetailedList": [own | {"skinId": row.skinID}]}
        partners = table("StoryTemplateVO")[int(form.storyID)].heroID1.split("|")
        partner = next(each for each in others if str(each["heroId"]) in partners)
        yield "a bond", "GC_HeroDetailedList_Show", {"showHeroDetailedList": [own]}, {"showHeroDetailedList": [own, partner]}
        camp = [each for each in others if table("HeroTemplateVO")[each["heroId"]].campType == form.campType and each is not partner]
        yield "a halo", "GC_HeroDetailedList_Show", {"showHeroDetailedList": [own]}, {"showHeroDetailedList": [own, *camp[:5]]}
        for row in table("HaremTemplateVO").rows:
            yield f"a companion {row.heroID}", "GC_Show_Harem_Info", {"harems": []}, {
                "harems": [{"haremId": row.heroID, "favor": row.upperLimit, "haremStatu": 1}]}

    def test_each_way_to_grow_makes_a_hero_stronger(self):
        equipped = [{"heroKey": WIZARD, "key": id, "equipId": id, "count": 1, "lv": 0} for id in (1005, 2005, 3005, 4005)]
        self.player.answers["GC_Show_EquipBagInfo_List"] = {"showEquipBagList": equipped}
        idle = [name for name, answer, before, after in self.ways_to_grow() if self.worth(answer, before) == self.worth(answer, after)]
        self.assertEqual([], idle)

    def test_each_master_level_makes_a_hero_stronger(self):
        for row in table("EquipMasterTemplateVO").rows:
            field = next(field for field, (type, *_) in masters.LEVELS.items() if type == row.equipMasterType)
            with mock.patch.object(masters, "reached", return_value=dict.fromkeys(masters.LEVELS, 0)) as reached:
                without = self.worth("", {})
                reached.return_value = reached.return_value | {field: row.ID}
                self.assertNotEqual(without, self.worth("", {}), row.ID)

    def test_a_fight_reads_each_attribute_that_content_names(self):
        unread = set()
        for name, columns in GIVERS.items():
            for row in table(name).rows:
                for named in (row[column] for column in columns):
                    for attribute in [each[0] for each in named] if isinstance(named, list) else [named]:
                        values = heroes_wardrobe.BONUSES.get(attribute) or [heroes_wardrobe.HERO_ATTRIBUTES.get(attribute)]
                        if attribute and not set(values) <= {*VALUES, "KXattack"}:
                            unread.add((name, attribute))
        self.assertEqual(set(), unread)

    def test_each_value_alone_wins_duels(self):
        """Both have some of everything, since accuracy is worth nothing against somebody who never dodges."""
        usual = {"hp": 9000, "attack": 1200, "speed": 20, "critDamage": 15_000, "crit": 4000, "dodge": 3000, "block": 3000}
        hero = heroes.find(self.turn, WIZARD) | {"stoneSets": []} | {name: usual.get(name, 500 if name in SHARES else 150) for name in VALUES}

        def wins(**better):
            return sum(fights.fight([hero | better], [hero], seed)["iswin"] for seed in range(300))

        even, weak = wins(), {}
        self.assertAlmostEqual(150, even, delta=30)
        for name in VALUES:
            won = wins(**{name: hero[name] + (2500 if name in SHARES - {"critDamage"} else max(hero[name], 1200))})
            if won <= even + 5:
                weak[name] = won
        self.assertEqual({}, weak, f"of 300 duels, {even} are won without")

    def test_whoever_has_more_power_wins_more_fights(self):
        """Wherever it comes from: 10% more wins at least 60 of 100."""
        teams = [line_ups.made_up(key, 6, level) for key in range(20) for level in (20, 50, 80, 110)] * 3
        for grown in ("hp",), ("attack",), ("armor",), ("magicResistance",), ("hp", "attack", "armor", "magicResistance"):
            won = sum(fights.fight([stronger(hero, grown) for hero in team], team, seed)["iswin"]
                      for seed, team in enumerate(teams))
            with self.subTest(grown):
                self.assertGreaterEqual(won / len(teams), 0.6)

    def test_an_outfit_is_worth_the_power_that_all_its_pieces_show_together(self):
        """Against heroes without one, whose own health, attack and armour make them as strong."""
        won, players = 0, [key for key in population.strangers() if strangers.level(key) >= 50]
        for seed, key in enumerate(players * 6):
            person = who(self.turn, key)
            dressed = line_ups.alone(key, person.level, person.face, person.level)
            plain = line_ups.made_up(seed, len(dressed), 80)
            share = line_ups.power(dressed) / line_ups.power(plain)
            plain = [hero | {name: int(hero[name] * share) for name in ("hp", "attack", "armor", "magicResistance")} for hero in plain]
            won += fights.fight(outfits.duellists(self.turn, dressed), plain, seed)["iswin"]
        self.assertTrue(0.4 <= won / len(players) / 6 <= 0.6, f"{won} of {6 * len(players)}")

    def test_statues_and_pets_are_worth_the_power_that_they_add(self):
        """Of two players whose power is about the same, neither loses most fights because his heroes do it alone."""
        for keys, more_help in (population.strangers(300), 1.15), (population.strangers(240, population.GROWN), 1.05):  # whose statues have many parts
            powers = {key: who(self.turn, key).power for key in keys}
            help = {key: power / who(self.turn, key).power_alone for key, power in powers.items()}
            pairs = [(more, less) for more, less in itertools.permutations(powers, 2)
                     if help[more] > help[less] * more_help and 0.95 < powers[more] / powers[less] < 1.05]
            pairs = pairs[::len(pairs) // 150]
            won = sum(replays.recorded(self.turn, seed, *(who(self.turn, key) for key in pair))["iswin"] for seed, pair in enumerate(pairs))
            self.assertTrue(0.4 <= won / len(pairs) <= 0.65, f"{won} of {len(pairs)}")

    def test_tired_heroes_fight_as_weakly_as_their_power_says(self):
        """Of two players with the same power, one of whom was far stronger, neither wins most fights."""
        powers = {key: who(self.turn, key).power for key in population.strangers(300)}
        pairs = [(key, other) for key, other in itertools.permutations(powers, 2) if 1.4 < powers[other] / powers[key] < 1.6]
        pairs = pairs[::len(pairs) // 250]
        won = 0
        for seed, (key, other) in enumerate(pairs):
            tired = line_ups.weakened(who(self.turn, other).team, kit.WHOLE - kit.WHOLE * powers[key] // powers[other])
            won += replays.recorded(self.turn, seed, who(self.turn, key), who(self.turn, other, team=tired))["iswin"]
        self.assertTrue(0.38 <= won / len(pairs) <= 0.62, f"{won} of {len(pairs)}")

    def test_whoever_has_grown_fully_meets_his_match(self):
        """The strongest others have most of his power, and win a fight now and then."""
        STRONGEST, FIGHTS = 5, 40
        self.start("star10")
        self.ask("CG_Loading_Role")
        turn = kit.Turn(self.player, Login(self.game.centre, self.player.uid, self.player))
        own, others = Player(turn), [who(turn, key) for key in population.of_all_servers()]
        strongest = sorted(others, key=lambda person: -person.power)[:STRONGEST]
        shares = [person.power / own.power for person in strongest]
        self.assertTrue(0.65 < min(shares) and max(shares) < 1.05, shares)
        lost = sum(not replays.recorded(turn, seed, own, person)["iswin"] for person in strongest for seed in range(FIGHTS))
        self.assertTrue(0.04 < lost / FIGHTS / STRONGEST < 0.35, lost)

    def test_the_advised_soul_stones_suit_the_heroes(self):
        """Each hero, alone against five others, gets further with the first advised set than with the others."""
        LEVEL, FIGHTS = 110, 15
        advice = table("HeroRecommendTemplateVO").rows

        def made_up(id, key, set=None):
            hero = outfits.equipped({"key": key} | heroes.within_limit(id, LEVEL))
            stones = outfits.of(hero).stones()
            if set:
                stones = [soul_gear_stones.grown(stone | {"yuhunCode": table("SecStoneConfigureTemplateVO").where(
                    starLv=soul_gear_stones.row_of(stone).starLv, position=at, typeID=set)[0].id}) for at, stone in enumerate(stones, 1)]
            return heroes.duellist(hero, stones)

        others = [made_up(row.baseheroID, outfits.FIRST_KEY + row.baseheroID) for row in advice]

        def beaten(id, set):
            hero, sum_of_wounds = made_up(id, outfits.FIRST_KEY, set), 0
            for seed in range(FIGHTS):
                fought = fights.fight([hero], random.Random(seed).sample(others, 5), seed)
                sum_of_wounds += sum(1 - each["hp"] / each["baseHp"] for each in fought["enemyHeroList"])
            return sum_of_wounds / FIGHTS

        first = sum(beaten(row.baseheroID, row.typeID1) for row in advice)
        usual = sum(beaten(row.baseheroID, set) for row in advice for set in outfits.SETS) / len(outfits.SETS)
        self.assertGreater(first, usual * 1.01)

    def test_an_old_report_is_gone_rather_than_told_otherwise(self):
        WON, STRANGER = 64, 77_010_001
        report = replays.challenge(self.turn, STRANGER, WON)
        self.assertEqual(report["won"], replays.replayed(self.turn, report)["iswin"])
        for changed in {"rules": 0}, {"won": 1 - report["won"]}:
            with self.assertRaises(kit.Refused) as refusal:
                replays.replayed(self.turn, report | changed)
            self.assertEqual(kit.GONE, refusal.exception.feedback)


def stronger(hero, names):
    """With 10% more power by these values alone."""
    share, power = 0.1, heroes.power(hero)
    while heroes.power(better := hero | {name: int(hero[name] * (1 + share)) for name in names}) < power * 1.1:
        share *= 1.02
    return better


if __name__ == "__main__":
    unittest.main()
