"""Nobody pays for nothing: what has come to its end is not sold any more, and each step of what grows gives more."""
import unittest

from fixtures import Days, ShippedPlayer
import kit
from game_tables import table
from rules import cross_alliance, heroes, heroes_wardrobe, mystery_land
from rules.all_star_world import season
from worth import BLANK_SCRAPS, offers

HERO, GEAR, ORNAMENT = 1, 2, 3  # as the smelter's requests name them
PIECE, CHARM, CASTLE, TRIAL = 31008, 8308, 11, 101011


def thing(player, answer, kept_in, key):
    return next(each for each in player.answers[answer][kept_in] if each["key"] == key)


def gear(player):
    return thing(player, "GC_Show_EquipBagInfo_List", "showEquipBagList", PIECE)


def renew(kind, key):
    return "CG_Smelter_Recover", {"smelter": kind, "smelterList": [{"key": key}]}


def in_castle(player):
    own = player.answers["GC_Loading_Role"]["roleInfoBean"]["roleKey"]
    player.state["club_dungeon"].update(fights=0, places={str(own): CASTLE})


def in_fort(player):
    orders, hero = cross_alliance.settings().specialProps, player.answers["GC_HeroDetailedList_Show"]["showHeroDetailedList"][0]["key"]
    player.answers["GC_Show_ItemBagInfo_List"]["showItemBagList"].append({"key": 1, "itemId": orders, "count": 1})
    player.state["cross_alliance"]["own"] = [{"land": 2, "fort": 201, "since": 0, "fetched": kit.now(), "watched": kit.now(), "morale": 50,
                                              "garrison": 117, "team": [hero]}]


def without_own_match(player):
    own = player.answers["GC_Loading_Role"]["roleInfoBean"]["roleKey"]
    matches = player.state["world_all_star"]["matches"]
    player.state["world_all_star"]["matches"] = {group: match for group, match in matches.items() if own not in match["players"]}


class AtItsEndTest(Days):
    """Each line: who pays, the request, what he needs for it, and what brings him to the end."""
    LINES = {
        "a fight against the club's bosses": (
            "member", ("CG_ClubBoss_Buy_BattleCount", {}), None,
            lambda player: player.state["club_boss"].update(floor=len(table("clubBossTemplateVO")))),
        "a fight for a castle": (
            "leader", ("CG_Club_BuyChallenge_Info", {"castleId": CASTLE}), in_castle,
            lambda player: player.state["club_dungeon"].update(beaten=1)),
        "cheering in a castle": (
            "leader", ("CG_Club_Battle_Inspire", {}), in_castle,
            lambda player: player.state["club_dungeon"].update(beaten=1)),
        "a try at a trial": (
            "veteran", ("CG_WarDaily_Buy", {"warDailyId": 1, "challengeTimes": 1}), None,
            lambda player: player.answers["GC_Loading_Role"]["roleInfoBean"].update(lv=1)),
        "the keys of the twin towers": (
            "veteran", ("CG_Buy_TeamClimb_Physical", {"buyPhysicalNum": 1}), None,
            lambda player: player.state["twin_towers"].update(cleared=1)),
        "a new start in the infinite tower": (
            "veteran", ("CG_Reset_Climb", {}), None,
            lambda player: player.state["infinite_tower"].update(floor=1, stars=[], over=False)),
        "the climbing tower's dice": (
            "veteran", ("CG_Tower_Dice", {}), None,
            lambda player: player.state["climbing_tower"].update(layer=1 + max(table("EndlessTowerTemplateVO")))),
        "more fights on an elite stage": (
            "veteran", ("CG_Reset_WaveInfo", {"waveId": 10151}),
            lambda player: player.state["campaign"]["today"]["fights"].update({"10151": 3}),
            lambda player: player.state["campaign"]["today"]["fights"].clear()),
        "a trial of the campaign": (
            "veteran", ("CG_Relation_War_Start", {"warType": 1, "waveId": TRIAL}),
            lambda player: player.state["trials"].update(left=0, since=kit.now()),
            lambda player: player.state["trials"].update(passed=[TRIAL])),
        "a blessing of the championship": (
            "star6", ("CG_Cross_AllStar_Request_buy", {"buyId": 3, "count": 100}), None, without_own_match),
        "cheers for the championship": (
            "star7", ("CG_Cross_AllStar_Request_buy", {"buyId": 2, "count": 1}), None,
            lambda player: player.state["schedules"]["world_all_star"].update(stage=season.names.index("over"), start=kit.now())),
        "morale in the alliance war": (
            "leader", ("CG_CrossMine_BuyMorale", {"manorId": 2, "fortId": 201, "useNum": 1}), in_fort,
            lambda player: player.state["cross_alliance"]["own"][0].update(morale=cross_alliance.settings().moraleTop)),
        "a chosen pack": (
            "reveller", ("CG_ResetCopy_Activity", {"giftsId": 2171}), None,
            lambda player: player.state["packs"]["217"]["bought"].update({"2171": 3})),
        "refining": (
            "veteran", ("CG_Succinct_Equip", {"equipKey": PIECE, "type": 1, "times": 1}), None,
            lambda player: thing(player, "GC_Equip_SuccinctInfo", "equipFinishSuccinctList", PIECE).update(
                {f"curValue{n}": 10**6 for n in range(1, 5)})),
        "oil for the mystery land": (
            "veteran", ("CG_Buy_Treasure", {"buyNum": 1}),
            lambda player: player.state["mystery_land"].update(heroKey=5020, point=mystery_land.START),
            lambda player: player.state["mystery_land"].update(point=next(filter(mystery_land.is_end, table("MysteryLandPathTemplateVO"))))),
        "other rivals on the ladder": (
            "veteran", ("CG_Refresh_Rival", {}), None, lambda player: player.state["ladder_today"].update(matches=0)),
        "tea for paper chess": (
            "veteran", ("CG_Elitenew_buyTili", {}), None,
            lambda player: [point.update(isOpen=1, elitenewKVBean=[]) for point in player.state["ruri_chess"]["board"]["elitenewInfoBean"]]),
        "renewing a hero": (
            "veteran", renew(HERO, 5020), None,
            lambda player: thing(player, "GC_HeroDetailedList_Show", "showHeroDetailedList", 5020).update(lv=1)),
        "renewing gear": (
            "veteran", renew(GEAR, PIECE), None,
            lambda player: gear(player).update(lv=0) or player.state["refining"].clear()),
        "renewing an ornament": (
            "veteran", renew(ORNAMENT, CHARM),
            lambda player: thing(player, "GC_Get_OrnamentsInfo_List", "updateOrnamentsList", CHARM).update(lv=9),
            lambda player: thing(player, "GC_Get_OrnamentsInfo_List", "updateOrnamentsList", CHARM).update(lv=0)),
    }

    def test_what_is_at_its_end_is_not_sold(self):
        for name, (sample, (request, fields), needed, end) in self.LINES.items():
            for is_at_its_end in False, True:
                with self.subTest(name, at_its_end=is_at_its_end):
                    self.start(sample)
                    for screen in ("CG_Loading_Role", "CG_Club_Enter_Battle", "CG_WaveNightmare_Challenge_info", "CG_Show_CrossMine_Info",
                                   "CG_Elitenew_Info", "CG_Show_Treasure_Data", "CG_Show_Ladder_Match_Info"):
                        self.ask(screen)
                    self.player.answers["GC_Loading_Role"]["roleResBean"].update(diamond=10**6, gold=10**8)
                    for change in (needed, end if is_at_its_end else None):
                        if change:
                            change(self.player)
                    self.assertEqual(not is_at_its_end, self.granted(request, **fields))


class StepsTest(ShippedPlayer):
    # The table of what is sold in steps, the columns that tell its kinds apart, that of the step, and what it gives.
    TABLES = [
        ("EquipmentMoneyTemplateVO", ["weaponsGrade"], "theLevel1", "spendMoney"),  # as material
        ("SuccinctslimitTemplateVO", [], "ID", "succinctStagelimit"),
        ("advanceTemplateVO", ["equipID", "succinct"], "grade", "value"),
        ("ArtifactFiveLevelTemplateVO", ["pro1"], "fiveLevel", "value1"),
        ("statuePartsLvTemplateVO", ["statuePartsId"], "lvl", "value1"),
        ("statuePartsStarTemplateVO", ["statuePartsId"], "star", "baseValue"),
        ("ClubInspirePVPTemplateVO", [], "id", "attribute"),
        ("csaBuffTemplateVO", ["key"], "ID", "value1"),
        ("worldBossBuffTemplateVO", ["nameKey"], "id", "value1"),
    ]

    def test_each_step_gives_more_than_the_one_before(self):
        for name, kinds, step, gives in self.TABLES:
            steps = {}
            for row in sorted(table(name).rows, key=lambda row: row[step]):
                steps.setdefault(tuple(row[kind] for kind in kinds), []).append(row[gives])
            for kind, values in steps.items():
                self.assertEqual(sorted(set(values)), values, (name, kind))

    def test_each_grade_of_a_refinement_adds_more_than_the_one_before(self):
        self.start("veteran")
        self.ask("CG_Loading_Role")
        turn = kit.Turn(self.player, None)
        artifact = next(each for each in heroes_wardrobe.Artifacts(turn).all() if each["heroKey"])
        bare = heroes.bare(heroes.find(turn, artifact["heroKey"]))
        for name, exclusive in ("ArtifactRefineTemplateVO", 0), ("ExclusiveTemplateVO", kit.constants().exclusiveValue):
            added = {}
            for row in sorted(table(name).rows, key=lambda row: row.attributeGrade):
                artifact["succinctPropList"] = [{"propKind": row.ID, "exclusiveType": exclusive}]
                kind = row.get("artifactID", 0), row.pro1
                added.setdefault(kind, []).append(sum(heroes_wardrobe.bonus(turn, bare).values()))
            for kind, values in added.items():
                self.assertEqual(sorted(set(values)), values, (name, kind))


class ScrapsTest(unittest.TestCase):
    def test_scraps_that_become_anybodys_cost_no_less_than_those_of_the_greatest_nor_twice_as_much(self):
        SIX_STARS = 60000
        for currency in kit.Kind.Diamond, kit.Kind.herosoul:
            prices = {BLANK_SCRAPS: [], SIX_STARS: []}
            for _, things, _, price in offers(currency):
                for kind, id, count in things:
                    sort = table("HeroFragmentTemplateVO")[id].star if kind == kit.Kind.HeroDebris else id
                    if sort in prices:
                        prices[sort].append(price / count)
            self.assertLessEqual(max(prices[SIX_STARS]), max(prices[BLANK_SCRAPS]), currency)
            self.assertLessEqual(max(prices[BLANK_SCRAPS]), 2 * min(prices[SIX_STARS]), currency)


if __name__ == "__main__":
    unittest.main()
