"""Heroes, and what strengthens them."""
import itertools
import random
import unittest
from unittest import mock

from fixtures import ShippedPlayer
import clock
import duel_statues
import fights
import kit
from game import Login
from game_tables import table
from rules import formation, heroes_wardrobe, recruit


class HeroesTest(ShippedPlayer):
    def heroes(self):
        return dict(self.ask("CG_Loading_Role"))["GC_HeroDetailedList_Show"]["showHeroDetailedList"]

    def teams(self):
        return {values["battleType"]: values["heroKeys"]
                for name, values in self.ask("CG_Loading_Role") if name == "GC_Init_Battle_Array"}

    def test_heroes_come_with_their_values_and_teams_name_owned_heroes(self):
        for sample in ("keeper", "veteran"):
            self.start(sample)
            self.assertTrue(all(hero["fightPower"] > 0 and hero["hp"] > 0 for hero in self.heroes()))
            self.assertLessEqual(set(sum(self.teams().values(), [])), {hero["key"] for hero in self.heroes()})

    def test_after_a_costume_for_a_time_the_hero_wears_his_own_again(self):
        nefra, own, own_row, costume, its_row = 5004, 8602, 66003, 8603, 66004
        owned = lambda: [skin["skinKey"] for skin in dict(self.ask("CG_Show_Skin_Info"))["GC_Update_Skin_Info"]["skinDataList"]]
        worn = lambda: next(hero["skinId"] for hero in self.heroes() if hero["key"] == nefra)
        self.start("veteran")
        self.enterContext(mock.patch.object(clock, "ahead", 0))
        for skin in own, costume:
            self.assertTrue(self.granted("CG_Dress_Skin", skinKey=skin, heroKey=nefra))
        self.assertEqual((costume in owned(), worn()), (True, its_row))
        clock.ahead = 5 * 24 + 1
        self.ask("CG_Update_Skin", skinKey=costume, heroKey=nefra)
        self.assertEqual((costume in owned(), worn()), (False, own_row))
        self.assertEqual(1, self.letters("function_costumes"))

    def test_what_a_costume_gave_is_gone_at_the_first_login_after_its_time(self):
        nefra, costume = 5004, 8603
        self.start("veteran")
        self.enterContext(mock.patch.object(clock, "ahead", 0))
        power = lambda: next(hero["fightPower"] for hero in self.heroes() if hero["key"] == nefra)
        bare = power()
        self.ask("CG_Dress_Skin", skinKey=costume, heroKey=nefra)
        self.assertGreater(power(), bare)
        clock.ahead = 5 * 24 + 1
        self.assertEqual(bare, power())

    def test_who_is_needed_is_neither_retired_nor_reset(self):
        barnaby = 5028
        retire = "CG_Smelter_Decompose", {"smelter": 1, "smelterList": [{"key": barnaby}]}
        reset = "CG_Hero_reset", {"resetHeroKey": barnaby}
        # What keeps him, by a field or a team, and whether he can still be retired or reset.
        for needed, granted in ({}, (True, True)), ({"lockHero": 1}, (False, False)), ({"isTrial": 2}, (False, False)), (
                {"elegyAutoId": 1}, (False, True)), ({"101": [barnaby]}, (False, False)), ({"7": [barnaby]}, (True, True)):
            for (name, fields), expected in zip((retire, reset), granted):
                with self.subTest(name, needed=needed):
                    self.start("veteran")
                    hero = next(hero for hero in self.heroes() if hero["key"] == barnaby)
                    (self.player.state["formations"] if next(iter(needed), "").isdigit() else hero).update(needed)
                    self.assertEqual(expected, self.granted(name, **fields))

    def test_worn_pieces_count_together(self):
        self.start("keeper")
        pieces = [{"key": 9000 + id, "equipId": id, "lv": 10, "count": 1} for id in (1003, 2003, 3003, 4003)]
        self.player.answers["GC_Show_EquipBagInfo_List"]["showEquipBagList"] = pieces
        key, bare = self.heroes()[0]["key"], self.heroes()[0]["hp"]
        for piece in pieces:
            self.ask("CG_Dress_Equip", equipKey=piece["key"], heroKey=key)
        stock = heroes_wardrobe.BagEquipment(kit.Turn(self.player, Login(self.game.centre, self.player.uid, self.player)))
        suit, master = 280, 80  # what the four add as a suit, and for their levels
        self.assertEqual(self.heroes()[0]["hp"], bare + sum(stock.values(piece)["hp"] for piece in pieces) + suit + master)
        self.player.answers["GC_Equip_SuccinctInfo"] = {
            "equipFinishSuccinctList": [{"key": piece["key"], "grade": 1} for piece in pieces]}
        self.assertEqual([self.heroes()[0][name] for name in ("equipStrengId", "equipSuccinctId")], [101, 201])

    def test_all_that_one_tap_puts_on_another_takes_off(self):
        RAJAH = 5002

        def power():
            return next(hero["fightPower"] for hero in self.heroes() if hero["key"] == RAJAH)

        self.start("veteran")
        self.ask("CG_QuickUnsnatch_Equip", heroKey=RAJAH)
        bare = power()
        self.ask("CG_QuickDress_Equip", heroKey=RAJAH)
        self.assertGreater(power(), bare)
        self.ask("CG_QuickUnsnatch_Equip", heroKey=RAJAH)
        self.assertEqual(bare, power())

    def test_what_blesses_all_heroes_is_in_their_values(self):
        self.start("veteran")
        before = [hero["hp"] for hero in self.heroes()]
        self.assertTrue(self.granted("CG_Part_Uplv_Info", statueId=1, partSite=1, partCode=101))
        self.assertTrue(all(hero["hp"] > hp for hero, hp in zip(self.heroes(), before)))

    def test_a_soul_of_the_great_beast_strengthens_all_heroes(self):
        self.start("veteran")
        before = [hero["hp"] for hero in self.heroes()]
        pushed = dict(self.ask("CG_Install_Flag", flag1id=102, position=3))["GC_HeroDetailedList_Show"]["showHeroDetailedList"]
        self.assertTrue(all(hero["hp"] > hp for hero, hp in zip(pushed, before)))
        self.assertEqual([hero["hp"] for hero in self.heroes()], [hero["hp"] for hero in pushed])

    def test_a_bond_strengthens_its_heroes_once_all_are_there(self):
        clover, cato, dusty, understudies = 10111, 10221, 10231, 105
        self.start("keeper")
        before = {hero["heroId"]: hero["attack"] for hero in self.heroes()}
        self.player.answers["GC_HeroFragment_ShowList"]["showHeroFragmentList"] = [{"key": 7, "heroFragmentId": dusty * 100, "count": 99}]
        met = dict(self.ask("CG_Compose_HeroInfo", key=7, num=1))["GC_Update_HeroFate_Info"]["updateHeroFateList"]
        self.assertEqual([fate["fateId"] for fate in met], [understudies])
        after = {hero["heroId"]: hero["attack"] for hero in self.heroes()}
        self.assertTrue(all(after[id] > before[id] for id in (clover, cato)))

    def test_what_makes_others_stronger_is_told_at_once(self):
        def learn(game, request):
            game.give(kit.Kind.PlayerExp, 0, table("PlayerExpTemplateVO")[44].exp)

        def guest(player):
            return "CG_Fetch_Hero_Trial", {"targetHeroKey": 5001}

        def understudy(player):
            dusty, key = 10231, next(hero["key"] for hero in self.heroes() if hero["heroId"] not in (10111, 10221))
            player.state["recruit"] = {"understudy": [key, dusty]}
            return "CG_Hero_Substitution", {"heroKey": key, "newHeroId": dusty}

        def level(player):
            player.answers["GC_Loading_Role"]["roleInfoBean"]["lv"] = 44  # the next one opens a companion's skill
            return "CG_Rename", {}

        def great_beast(player):
            player.answers["GC_Loading_Role"]["roleInfoBean"]["lv"] = 39  # his function opens with the next one
            player.answers["GC_Get_PetList"] = {"pet": {"petid": 0}}
            return "CG_Rename", {}

        def statue(player):
            player.answers["GC_Show_Pantheon_Info"]["statueInfoList"][0]["isEnable"] = 0
            return "CG_Enable_Statue", {"statueId": 1}

        def pet(player):
            player.answers["GC_Show_Pet_Info"] |= {"wishNum": table("PetTemplateVO")[3].thresholdValueOfBlessing - 1, "lastTime": kit.now()}
            return "CG_Pet_Up", {}

        self.enterContext(mock.patch.dict(kit.RULES, CG_Rename=learn))
        for sample, change in (("host", guest), ("keeper", understudy), ("veteran", level), ("veteran", great_beast), ("veteran", statue), ("veteran", pet)):
            with self.subTest(change.__name__):
                self.start(sample)
                name, fields = change(self.player)
                before = {hero["key"]: hero["fightPower"] for hero in self.heroes()}
                told = before | {hero["key"]: hero["fightPower"] for name, values in self.ask(name, **fields)
                                 if name == "GC_HeroDetailedList_Show" for hero in values["showHeroDetailedList"]}
                self.assertGreater(sum(told[key] > power for key, power in before.items()), 0)
                self.assertEqual(told, {hero["key"]: hero["fightPower"] for hero in self.heroes()})

    def test_heroes_of_a_camp_make_a_halo(self):
        camps = {camp: [row.heroID for row in table("HeroTemplateVO").rows if row.campType == camp and row.baseheroID == row.heroID]
                 for camp in range(1, 6)}
        # The heroes of each camp in a team, and what that adds to their attack and health, in ten-thousandths.
        for counts, share in {(2, 2, 2): 0, (3, 1, 1): 300, (2, 3): 500, (3, 0, 0, 1): 600, (3, 0, 0, 0, 2): 500, (0, 0, 0, 0, 3): 0}.items():
            team = [{"heroId": id} for camp, count in enumerate(counts, 1) for id in camps[camp][:count]]
            self.assertEqual((len(team), fights.halo(team)), (sum(counts), (share, share)))

    def test_statues_keep_their_word_when_a_duel_begins(self):
        self.start("veteran")
        team = self.heroes()[:3]
        for statue, given in (duel_statues.HUNTRESS, "enemyDamagehp"), (duel_statues.SAGE, "mymp"), (duel_statues.DAWNBRINGER, None):
            fought = fights.fight(team, team, 5, ([{"statueId": statue, "statueLv": 1}], []))
            first = fought["battleInfoList"][0]["roundInfoList"]
            shown = next(each for each in first if table("SkillTemplateVO").get(each.get("skillId"), None)
                         and table("SkillTemplateVO")[each["skillId"]].statue == statue)
            self.assertTrue(shown[given] if given else any(each["buffId"] == fights.BUFFS[fights.SHIELD] for each in first[0]["buffList"]))

    def test_a_pet_helps_in_duels_but_does_not_decide_them(self):
        self.start("veteran")
        team, DRAGON = self.heroes()[:6], 18
        wins = [sum(fights.fight(team, team, seed, pets=pets)["iswin"] for seed in range(200)) for pets in ((0, DRAGON), (0, 0), (DRAGON, 0))]
        self.assertEqual(wins, sorted(wins))
        self.assertTrue(10 < wins[0] < wins[1] - 20 and wins[1] + 20 < wins[2] < 190, wins)

    def test_grown_statues_keep_their_further_promises(self):
        self.start("veteran")
        team = [hero | {"heroSkillList": []} for hero in self.heroes()[:5]]

        def rounds(statue, level):
            for seed in range(60):
                fought = fights.fight(team, team, seed, ([{"statueId": statue, "statueLv": level}], []))
                yield from (each["roundInfoList"] for each in fought["battleInfoList"])

        def blocked(duel):
            return any(each["attackType"] & fights.BLOCK and not each["attackType"] & fights.RIGHT for each in duel)

        def rises(duel):
            return any(each["myCurehp"] and not each["myhp"] for each in duel)

        def critical_volley(duel):
            return any(each["attackType"] == fights.SKILL | fights.CRIT and not each["round"] for each in duel)

        def mends(duel):
            return any(each["attackType"] == fights.BUFF and each["myCurehp"] and each["myhp"] for each in duel)

        for statue, level, share in ((duel_statues.LAMPLIGHTER, 3, blocked), (duel_statues.DAWNBRINGER, 6, rises),
                                     (duel_statues.HUNTRESS, 6, critical_volley), (duel_statues.DAWNBRINGER, 3, mends)):
            before, after = (sum(map(share, rounds(statue, each))) for each in (level - 1, level))
            if share is blocked:
                self.assertTrue(before and not after)
            else:
                self.assertGreater(after, before)

    def test_a_saved_team_comes_back_and_a_strange_hero_is_refused(self):
        self.start("keeper")
        ARENA_DEFENCE = 102  # a battle type
        team = [self.heroes()[3]["key"], formation.EMPTY_SLOT, self.heroes()[0]["key"]]
        self.assertIn(("GC_Change_Battle_Array", {"optionalData": bytes([ARENA_DEFENCE])}),
                      self.ask("CG_Change_Battle_Array", battleType=ARENA_DEFENCE, heroKeys=team))
        self.assertEqual(self.ask("CG_Change_Battle_Array", battleType=ARENA_DEFENCE, heroKeys=[7])[0][1],
                         {"feedback": kit.NOT_POSSIBLE})
        self.assertEqual(self.teams()[ARENA_DEFENCE], team)

    def test_nobody_fights_twice_in_a_team_or_in_two_at_once(self):
        self.start("veteran")
        one, other = 5001, 5002
        self.assertFalse(self.granted("CG_Arena_Embattle_Hero", arenaEmbattleList=[{"index": at, "heroKey": one} for at in (1, 2)]))
        self.assertFalse(self.granted("CG_WorldBoss_Fight", heroKeys=[one, one]))
        self.assertTrue(self.granted("CG_WorldBoss_Fight", heroKeys=[one, other]))
        for first, second, granted in (([one, one], [other], False), ([one], [one], False), ([one], [other], True)):
            self.assertEqual(granted, self.granted("CG_TeamClimb_Fight", teamClimbBattleList=[
                {"battleType": 15, "heroKeys": first}, {"battleType": 16, "heroKeys": second}]), (first, second))

    def test_an_arena_team_is_the_line_up_until_it_is_made_another(self):
        self.start("veteran")
        CAMPAIGN, ARENA, TOWER = 2, 8, 10
        line_up, own = self.teams()[CAMPAIGN], [5002, 5001]
        self.assertEqual(self.teams()[ARENA], line_up[:6])
        self.ask("CG_Change_Battle_Array", battleType=TOWER, heroKeys=own)
        self.ask("CG_Change_Hero", index=4, key=5011)
        changed = line_up[:3] + [5011] + line_up[4:]
        teams = self.teams()
        self.assertEqual([teams[CAMPAIGN], teams[ARENA], teams[TOWER]], [changed, changed[:6], own])

    def test_a_new_place_in_the_line_up_is_one_in_the_expedition_too(self):
        self.start("keeper")
        CAMPAIGN, ARENA, EXPEDITION, NEWCOMER = 2, 8, 13, 5007
        line_up = self.teams()[CAMPAIGN]
        for battle_type in ARENA, EXPEDITION:
            self.ask("CG_Change_Battle_Array", battleType=battle_type, heroKeys=line_up)
        self.ask("CG_Change_Hero", index=7, key=NEWCOMER)
        teams = self.teams()
        self.assertEqual([teams[CAMPAIGN], teams[ARENA], teams[EXPEDITION]], [line_up + [NEWCOMER], line_up, line_up + [NEWCOMER]])

    def test_the_strongest_who_is_free_takes_the_place_of_whoever_is_gone(self):
        self.start("veteran")
        CAMPAIGN, TOWER, ABROAD, GONE, LEFT_OUT = 2, 10, (111, 112, 113), 5013, formation.EMPTY_SLOT
        self.ask("CG_Change_Hero", index=1, key=GONE)
        self.ask("CG_Change_Battle_Array", battleType=TOWER, heroKeys=[GONE, LEFT_OUT, 5001])
        before, power = self.teams(), {hero["key"]: hero["fightPower"] for hero in self.heroes()}
        self.assertTrue(self.granted("CG_Smelter_Decompose", smelter=1, smelterList=[{"key": GONE}]))
        teams, free = self.teams(), lambda *team: max(power.keys() - {GONE, *team}, key=power.get)
        strongest = free(*before[CAMPAIGN])
        self.assertEqual([strongest, *before[CAMPAIGN][1:]], teams[CAMPAIGN])
        self.assertEqual(teams[CAMPAIGN][:6], teams[8], "which follows the line-up")
        self.assertEqual([free(5001), LEFT_OUT, 5001], teams[TOWER])
        self.assertEqual([free(*sum((before[each] for each in ABROAD), [])) if key == GONE else key for key in before[111]], teams[111])

    def test_whoever_waits_to_be_used_up_stands_in_for_nobody(self):
        self.start("host")
        CAMPAIGN = 2
        levels = {hero["key"]: hero["lv"] for hero in self.heroes()}
        for key in [key for key in self.teams()[CAMPAIGN] if levels[key] < 60]:
            self.assertTrue(self.granted("CG_Smelter_Decompose", smelter=1, smelterList=[{"key": key}]))
        self.assertIn(1, levels.values())
        self.assertGreater(min(levels[key] for key in self.teams()[CAMPAIGN] if key > 0), 1)

    def test_fragments_become_a_hero_while_they_last(self):
        self.start("keeper")
        before = len(self.heroes())
        for _ in range(2):
            self.ask("CG_Compose_HeroInfo", key=6001, num=1)
        self.assertEqual([hero["heroId"] for hero in self.heroes()[before:]], [10023])

    def test_every_ten_recruits_bring_somebody_of_four_stars_or_more(self):
        GRAND, CAMP = (2, 5), (12, 26)  # one, and ten at once
        random.seed(5)
        self.start("veteran")
        turn = kit.Turn(self.player, None)
        self.enterContext(mock.patch.object(kit.Turn, "give", lambda *_: {}))
        for one, ten in GRAND, CAMP:
            stars = []
            for _ in range(20):
                for id, count in [(one, 1)] * 40 + [(ten, 10)]:
                    drawn = recruit.draw(turn, table("PubFreeTemplateVO")[id], count)
                    stars += [table("HeroTemplateVO")[each["heroId"]].star for each in drawn]
            poor = max(len(list(each)) for is_poor, each in itertools.groupby(stars, lambda star: star < recruit.BATCH_STAR) if is_poor)
            self.assertEqual(9, poor)

    def test_friends_bring_scraps_now_and_then(self):
        self.start("veteran")
        self.player.answers["GC_Loading_Role"]["roleResBean"]["friendship"] = 10 ** 4
        brought = []
        for _ in range(15):
            brought += dict(self.ask("CG_Hero_Recruit", recruitId=10, isFree=0, isDiamond=0, showStatus=0))["GC_Hero_Recruit"]["recruitHeroList"]
        scraps = [each for each in brought if each["isFragment"] == recruit.FRAGMENTS]
        self.assertTrue(1 <= len(scraps) <= 25, len(scraps))
        held = {each["heroFragmentId"]: each["count"] for each in self.player.answers["GC_HeroFragment_ShowList"]["showHeroFragmentList"]}
        self.assertGreaterEqual(held[scraps[0]["heroId"]], recruit.SCRAPS)

    def test_a_day_has_an_end_of_recruits(self):
        self.start("veteran")
        self.enterContext(mock.patch.object(clock, "ahead", 0))
        recruit = lambda pool: dict(self.ask("CG_Hero_Recruit", recruitId=pool, isFree=0, isDiamond=1, showStatus=0))["GC_Hero_Recruit"].get("feedback", 1000)
        self.player.state["recruit"] = {"day": kit.this_day(), "valhallaCount": 495, "treeCount": 0}
        one, ten, full = 2, 5, -9051
        self.assertEqual((recruit(ten), recruit(one)), (full, 1000))
        clock.ahead = 24
        self.assertEqual(recruit(ten), 1000)


if __name__ == "__main__":
    unittest.main()
