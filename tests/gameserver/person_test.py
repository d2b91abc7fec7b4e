"""Other players, and the fights against them."""
import unittest
from unittest import mock

from fixtures import CODEC, Days
import clock
import fights
import kit
from game import Login
from rules import club, competition, cross_arena, formation, friends, heroes, heroes_wardrobe, pantheon_parts, rankings
from rules.people import contests, line_ups, opponents, outfits, population, records, replays, strangers, who
from rules.people.clubs import CLUB_NAMES
from rules.role import role


class PersonTest(Days):
    NEIGHBOUR, STRANGER = 20_030_001, 77_010_001
    WON = 64  # the status of the reports here; that of a lost fight is one higher

    def setUp(self):
        super().setUp()
        self.ask("CG_Loading_Role")  # gives the heroes their values
        self.turn = kit.Turn(self.player, Login(self.game.centre, self.player.uid, self.player))
        self.own = self.player.answers["GC_Loading_Role"]["roleInfoBean"]["roleKey"]

    def test_every_record_can_name_whoever_it_is_about(self):
        named = [record for record in CODEC.lists.records if {"key", "name"} <= set(records.told(CODEC.lists, record, "person").values())]
        self.assertGreater(len(named), 30)
        for record in named:
            for key in self.own, self.NEIGHBOUR, self.STRANGER:
                values = who(self.turn, key).shown(record)
                self.assertIn(key, values.values())
                CODEC.write(record, values)

    def test_whoever_can_be_raided_has_the_same_team_on_his_card(self):
        for each in dict(self.ask("CG_Grab_RoleList", type=0))["GC_Grab_RoleInfoList"]["grabRoleInfoList"]:
            card = dict(self.ask("CG_Show_RoleHero", roleKey=each["rolekey"]))["GC_Show_RoleHero"]["arenaInfo"]
            self.assertEqual((each["nickname"], [hero["heroId"] for hero in each["heroList"]]),
                             (card["name"], [hero["heroId"] for hero in card["arenaHeroList"]]))

    def test_a_hidden_vip_level_is_0_for_others_and_still_counts(self):
        before = who(self.turn, self.own).vip
        self.assertTrue(before)
        for hidden, seen in (1, 0), (0, before):
            self.ask("CG_VipSwitch", vipSwitch=hidden)
            self.assertEqual((seen, before), (who(self.turn, self.own).vip, self.login("GC_Loading_Role")["roleInfoBean"]["vipLv"]))

    def test_the_colour_of_a_name_tells_the_vip_level_that_others_may_see(self):
        for hidden, coloured in (1, False), (0, True):
            self.ask("CG_VipSwitch", vipSwitch=hidden)
            seen = {who(self.turn, self.own).shown("RankInfo")["nameColor"], self.login("GC_Loading_Role")["roleInfoBean"]["nameColor"]}
            self.assertEqual([coloured], [colour in kit.table("nameColourTemplateVO") for colour in seen])

    def test_each_club_has_a_flag_of_its_own_beside_its_members(self):
        self.start("leader")
        turn = kit.Turn(self.player, Login(self.game.centre, self.player.uid, self.player))
        flags = {each["clubName"]: each["clubFlag"] for each in club.others(turn)} | {club.own(turn)["clubName"]: club.own(turn)["clubFlag"]}
        self.assertEqual((len(CLUB_NAMES), {True}), (len(set(flags.values())), {len(flag) <= 2 for flag in flags.values()}))
        for key in [role(turn)["roleKey"], *population.strangers(60)]:
            person = who(turn, key)
            self.assertEqual(flags.get(person.club, ""), person.club_flag)

    def test_an_artifact_is_seen_in_the_hands_of_its_owner(self):
        """Also in a duel, where its grade counts from one lower."""
        held = {hero["key"]: outfits.held(self.turn, hero) for hero in who(self.turn, self.own).team}
        card = dict(self.ask("CG_Show_RoleHero", roleKey=self.own))["GC_Show_RoleHero"]["arenaInfo"]["arenaHeroList"]
        fought = replays.replayed(self.turn, replays.challenge(self.turn, self.NEIGHBOUR, self.WON))["myHeroList"]
        self.assertTrue(any(held.values()))
        for hero, duellist in zip(card, fought):
            artifact = held[hero["key"]]
            self.assertEqual([artifact.get("artifactId", 0)] * 2, [hero["artifactcode"], duellist["artifactId"]])
            self.assertEqual([artifact.get("artifactGrade", -1) + 1, artifact.get("artifactGrade", 0)], [hero["artifactquality"], duellist["artifactGrade"]])

    def test_members_of_the_game_hall_meet_some_others_and_nobody_else_does(self):
        for sample, some in ("veteran", False), ("reveller", True):
            self.start(sample)
            turn = kit.Turn(self.player, Login(self.game.centre, self.player.uid, self.player))
            own = self.player.answers["GC_Loading_Role"]["roleInfoBean"]
            marked = [who(turn, key).membership.showBuleVipLevel > 0 for key in population.strangers(30)]
            self.assertEqual((some, False), (any(marked), all(marked)))
            ranking = contests.ranking(turn, "RankInfo", {own["roleKey"]: 5})
            self.assertEqual(some, ranking[0]["showBuleVipLevel"] > 0)
            acquaintances = dict(self.ask("CG_Friend_Operate", operateStateId=friends.LIST, roleId=0))["GC_Friend_Init"]
            clubs = dict(self.ask("CG_Show_Club_Rank"))["GC_Show_Club_Rank"]
            for people in acquaintances["friendList"] + acquaintances["findFriendBean"], clubs["clubRankList"]:
                self.assertEqual(some, any(each["showBuleVipLevel"] for each in people))

    def test_nobody_made_up_is_above_the_highest_level_of_his_stars(self):
        teams = [who(self.turn, key).team for key in population.strangers()]
        teams += [line_ups.made_up(key, 5, level) for key in range(9) for level in (40, 65, 90, 120)]
        for hero in sum(teams, []):
            star = kit.table("HeroTemplateVO")[hero["heroId"]].star
            self.assertLessEqual(hero["lv"], kit.table("heroLimitTemplateVO")[star].levelLimit)
        weak, strong = (line_ups.power(line_ups.made_up(7, 5, level)) for level in (60, 61))
        self.assertAlmostEqual(strong / weak, 1, delta=0.03)  # in spite of another star

    def test_whoever_is_met_wears_the_portrait_of_his_strongest_hero(self):
        for key in population.strangers() + opponents.near(self.turn, 40, at_home=True):
            strongest = kit.table("HeroTemplateVO")[who(self.turn, key).best_hero["heroId"]]
            self.assertEqual(who(self.turn, key).face, strongest.heroCardIcon, key)

    def test_nobody_made_up_looks_like_a_new_player(self):
        self.start("newcomer")
        own = self.player.answers["GC_Loading_Role"]["roleInfoBean"]["image"]
        met = population.strangers() + opponents.near(self.turn, population.MANY, at_home=True)
        self.assertNotIn(own, map(strangers.face, met))

    def test_nobody_made_up_shares_a_name(self):
        for keys in population.strangers(), *(opponents.near(self.turn, 40, at_home) for at_home in (None, True, False)):
            self.assertEqual(len(keys), len({who(self.turn, key).name for key in keys}))

    def test_those_who_stand_near_each_other_in_a_list_look_different(self):
        NEAR = 3
        by_floors = [each["roleKey"] for each in rankings.listed(self.turn, rankings.EXPEDITION) if each["roleKey"] != self.own]
        many = opponents.doubles_apart(self.turn, population.strangers(60, population.GROWN))
        self.assertCountEqual(many, population.strangers(60, population.GROWN))
        for keys in by_floors, many[:50]:  # the last ones have nobody left to change places with
            faces = [who(self.turn, key).face for key in keys]
            self.assertEqual([], [place for place, face in enumerate(faces) if face in faces[max(place - NEAR, 0):place]])

    def test_whoever_shows_weak_heroes_meets_the_same_rivals(self):
        """Also if all take off what they wear, unless they leave it for more than a week."""
        weakest = sorted(heroes.owned(self.turn), key=lambda hero: hero["fightPower"])[:line_ups.LINE_UP]
        rest = [{"index": at, "heroKey": hero["key"]} for at, hero in enumerate(weakest, 1)]
        before = opponents.near(self.turn, 30), opponents.who_match(self.turn, population.strangers())
        self.ask("CG_Arena_Embattle_Hero", arenaEmbattleList=rest)
        self.assertLess(line_ups.power(formation.team(self.turn)) * 2, formation.strength(self.turn))
        for answer, worn in ("GC_Get_OrnamentsInfo_List", "updateOrnamentsList"), ("GC_Show_YuhunDetail", "yuhunInfoBean"):
            self.player.answers[answer][worn] = []
        self.ask("CG_Loading_Role")
        self.assertEqual(before, (opponents.near(self.turn, 30), opponents.who_match(self.turn, population.strangers())))
        known = formation.strength(self.turn)
        for days, is_known in (formation.KNOWN_FOR - 1, True), (formation.KNOWN_FOR, False):
            with mock.patch.object(clock, "ahead", 24 * days):
                self.ask("CG_Loading_Role")
                self.assertEqual(is_known, formation.strength(self.turn) == known, days)

    def test_mines_are_held_by_players_of_the_own_server_whose_cards_offer_friendship(self):
        areas = [dict(self.ask("CG_Tab_Data", tab=1, areaId=area))["GC_Tab_Data"]["mineList"] for area in (1, 2)]
        maps = [dict(self.ask("CG_Mineral_Operate", mineralMapId=page, operateStatus=0, param=""))["GC_MineralMap_Init"]["MineralMapBeanList"]["MineralList"]
                for page in (1, 2, 3)]
        holders = [mine["uid"] for mine in sum(areas, [])] + [mine["mainMineralMaster"].get("roleId") for mine in sum(maps, [])]
        self.assertGreater(len(set(filter(None, holders))), 12)
        self.assertEqual([], [key for key in holders if key and not population.is_at_home(self.turn, key)])

    def test_whoever_is_met_on_the_own_server_can_become_a_friend(self):
        *abroad, key = population.strangers(3)
        for operation, whom, succeeds in (friends.APPLY, key + 1, False), (friends.APPLY, abroad[0], False), \
                (friends.APPLY, key, True), (friends.GIVE, key, True):
            self.assertEqual(succeeds, self.granted("CG_Friend_Operate", operateStateId=operation, roleId=whom), (operation, whom))
        listed = dict(self.ask("CG_Friend_Operate", operateStateId=friends.LIST, roleId=0))["GC_Friend_Init"]["friendList"]
        self.assertEqual((strangers.name(key), 1), next((each["name"], each["privity"]) for each in listed if each["roleId"] == key))

    def test_rankings_say_what_the_player_has(self):
        CAMPAIGN_STARS, ORNAMENTS = 17, 29
        for player, stars, ornaments in ("keeper", 14, 0), ("veteran", 84, 525):
            self.start(player)
            for type, points in (CAMPAIGN_STARS, stars), (ORNAMENTS, ornaments):
                self.assertEqual(points, dict(self.ask("CG_Self_Rank", rankType=type))["GC_Self_Rank"]["rankValue"], (player, type))

    def test_a_ranking_holds_the_player_who_moves_with_the_score(self):
        others = {key: 100 - 5 * place for place, key in enumerate(population.strangers(20))}
        for score, rank in (0, None), (1, 21), (52, 11), (max(others.values()), 1):  # first among equals
            entries = contests.ranking(self.turn, "ArenanewRankInfo", others | {self.own: score}, "point")
            self.assertEqual([*range(1, len(entries) + 1)], [each["rank"] for each in entries])
            self.assertEqual(rank, next((each["rank"] for each in entries if each["roleKey"] == self.own), None))

    def watch(self, id, kind=0):
        answers = dict(self.ask("CG_PVP_Battle_Report", pvpType=kind, pvpBattleId=id))
        return answers["GC_Grab_Result"]["status"], answers["GC_PVP_Battle"]

    def test_a_fight_is_watched_again_as_it_was(self):
        for attacker in None, self.STRANGER:
            report = replays.challenge(self.turn, self.NEIGHBOUR, self.WON, by=attacker, place=3)
            (_, result), (_, fought) = replays.outcome(self.turn, report)
            self.assertEqual(self.WON + (not fought["iswin"]), result["status"])
            for hero in self.player.answers["GC_HeroDetailedList_Show"]["showHeroDetailedList"]:
                hero["attack"] = 1
            self.player.answers["GC_Show_Pet_Info"]["id"] += 1
            self.pass_time(60 * kit.DAY)  # in which others have gained levels
            self.assertEqual((result["status"], fought), self.watch(report["id"], self.WON))
            self.assertEqual(report, replays.reports(self.turn, self.WON)[0])

    def test_the_team_that_is_shown_is_the_team_that_fights(self):
        teams = (competition.fighters(self.turn, self.own, {}), who(self.turn, self.own).team,
                 replays.challenge(self.turn, self.NEIGHBOUR, self.WON)["teams"]["left"])
        self.assertEqual([6] * 3, [len(team) for team in teams])

    def own_hero(self, key):
        return next(hero for hero in self.player.answers["GC_HeroDetailedList_Show"]["showHeroDetailedList"] if hero["key"] == key)

    def test_the_own_hero_is_shown_in_what_he_wears(self):
        nefra = 5004
        hero = self.own_hero(nefra)
        for name, dressed in ("CG_QuickUnsnatch_Equip", False), ("CG_QuickDress_Equip", True):
            self.ask(name, heroKey=nefra)
            seen = dict(self.ask("CG_Requset_Hero_Data", roleKey=self.own, heroKey=nefra))["GC_Requset_Hero_Data"]
            self.assertEqual(heroes_wardrobe.Pieces(self.turn).worn(hero), seen["equipInfoNDataList"])
            bag = {piece["equipId"] for piece in heroes_wardrobe.BagEquipment(self.turn).worn(hero)}
            self.assertEqual(dressed, bool(bag))
            self.assertEqual(bag, {piece["templateId"] for piece in outfits.worn(self.turn, hero) if piece["type"] == outfits.EQUIPMENT})

    def test_the_own_statues_and_talents_are_shown_as_they_are(self):
        for own, preview, answer, key, entries, told in (
                ("CG_Show_Pantheon_Info", "CG_Preview_Statue_Info", "GC_Show_Pantheon_Info", "previewId", "statueInfoList",
                 ("statueId", "statueLv", "isEnable", "statuePower")),
                ("CG_Show_Equip_Talent", "CG_Preview_Equip_Talent", "GC_Show_Equip_Talent", "humanId", "equipTalentList",
                 ("talentId", "talentLv"))):
            def seen(name, **fields):
                return [[each.get(field) for field in told] for each in dict(self.ask(name, **fields))[answer][entries]]

            with self.subTest(preview):
                self.assertEqual(seen(own), seen(preview, **{key: self.own}))
                self.assertNotEqual(seen(own), seen(preview, **{key: self.NEIGHBOUR}))

    def test_the_parts_that_others_statues_show_strengthen_their_heroes(self):
        key = max(population.of_all_servers(), key=lambda key: who(self.turn, key).level)
        shown = dict(self.ask("CG_Preview_Statue_Info", previewId=key))["GC_Show_Pantheon_Info"]["statueInfoList"]
        for hero in who(self.turn, key).team:
            given = pantheon_parts.bonus([part for statue in shown for part in statue["partInfoList"]], pantheon_parts.class_of(hero))
            self.assertTrue(0 < given["holyDefense"] <= hero["holyDefense"] and 0 < given["speed"] <= hero["speed"])

    def test_others_heroes_wear_gear_of_their_own_class(self):
        for hero in who(self.turn, self.NEIGHBOUR).team:
            seen = dict(self.ask("CG_Requset_Hero_Data", roleKey=self.NEIGHBOUR, heroKey=hero["key"]))["GC_Requset_Hero_Data"]
            rows = [kit.table("EquipmentTemplateVO")[piece["equipId"]] for piece in seen["equipInfoNDataList"]]
            self.assertEqual({kit.table("HeroTemplateVO")[hero["heroId"]].heroType}, {row.career for row in rows})
            bag = [kit.table("EquipTemplateVO")[piece["templateId"]] for piece in outfits.worn(self.turn, hero)
                   if piece["type"] == outfits.EQUIPMENT]
            self.assertEqual([1, 2, 3, 4], [row.equipType for row in bag])
            self.assertEqual({row.grade for row in rows}, {row.grade for row in bag})

    def test_a_costume_whose_look_is_hidden_is_seen_by_nobody(self):
        nefra, costume, its_row = 5004, 8602, 66003
        self.ask("CG_Dress_Skin", skinKey=costume, heroKey=nefra)
        for hidden, shown in (0, its_row), (1, 0):
            self.ask("CG_Hide_Skin", heroKey=nefra, isHide=hidden)
            team = [self.own_hero(nefra)]
            fought = fights.fight(outfits.duellists(self.turn, team), line_ups.made_up(self.STRANGER, 5, 40), 1)
            self.assertEqual([shown] * 2, [fought["myHeroList"][0]["skinId"], records.of_hero(self.turn, "OtherHeroBean", team[0])["skinCode"]])

    def test_the_own_pet_stands_in_a_fight_in_its_costume(self):
        pet = self.player.answers["GC_Show_Pet_Info"]
        for costume, shown in (0, pet["id"]), (101, 101):
            pet.update(fashionDress=[101], onFashionDressId=costume)
            for attacker, side in (None, "my"), (self.STRANGER, "enemy"):
                fought = replays.replayed(self.turn, replays.challenge(self.turn, self.own if attacker else self.NEIGHBOUR, self.WON, by=attacker))
                self.assertEqual(shown, fought[side + "GodBeast"]["petId"])

    def test_a_match_is_listed_with_all_its_grounds(self):
        team, fought = line_ups.made_up(self.STRANGER, 4, 40), {}
        for _ in range(20):
            for ground in cross_arena.fight_grounds(self.turn, cross_arena.REPORT, [team] * 3, self.NEIGHBOUR):
                ground["change"] = 0
        for each in dict(self.ask("CG_Get_Report", reportType=0))["GC_Get_Report"]["rankPeportBeanList"]:
            fought.setdefault(each["groupId"], []).append(each["isWin"])
        self.assertGreater(len(fought), 8)
        undecided = [wins for wins in fought.values() if 2 not in (wins.count(0), wins.count(1))]
        self.assertEqual([], undecided)

    def test_any_number_is_a_report_of_the_kind_that_is_asked_for(self):
        OTHER_KIND = 72
        for id in 1, 2, 3, self.NEIGHBOUR, self.STRANGER:
            for kind, won in (0, replays.REPORT), (OTHER_KIND, OTHER_KIND):
                status, fought = self.watch(id, kind)
                self.assertEqual(won + (not fought["iswin"]), status)


if __name__ == "__main__":
    unittest.main()
