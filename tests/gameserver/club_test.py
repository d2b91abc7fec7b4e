"""The club and its grounds."""
import pathlib
import tempfile
import unittest
from unittest import mock

from fixtures import CODEC, Login, Record, ShippedPlayer
import clock
import kit
from rules import club, club_dice, club_donations, club_dungeon, club_founding, club_gifts, club_members, club_war, cross_alliance_rankings
from rules.club_founding import APPLIED


class ClubTest(ShippedPlayer):
    def setUp(self):
        self.enterContext(mock.patch.object(clock, "ahead", 0))

    def wait_until(self, hour):
        """Of the same day, by the server's clock, which stands still."""
        clock.ahead += (clock.moment_of(clock.this_day(), hour) - clock.now()) / kit.HOUR

    def join(self, name):
        clubs = dict(self.ask("CG_Get_Club_List"))["GC_Club_List_Info"]["clubList"]
        return dict(self.ask("CG_Join_Club", id=next(club["id"] for club in clubs if club["clubName"] == name)))

    def bosses_of(self, name):
        clubs = dict(self.ask("CG_Show_Club_Boss_Rank"))["GC_Show_Club_Boss_Rank"]["clubBossRankList"]
        return next(club["bossLv"] for club in clubs if club["clubName"] == name)

    def test_a_club_says_the_same_of_its_place_as_the_ranking(self):
        self.start("member")
        ranked = dict(self.ask("CG_Club_Rank", page=0))["GC_Club_Rank"]["rankList"]
        self.assertEqual([each["rank"] for each in ranked],
                         [dict(self.ask("CG_Show_Club_Info", id=each["id"]))["GC_Show_Club_Info"]["rank"] for each in ranked])
        shown = dict(self.ask("CG_Show_Club_Rank"))["GC_Show_Club_Rank"]
        self.assertEqual([(each["id"], each["lv"]) for each in ranked], [(each["id"], each["lv"]) for each in shown["clubRankList"]][:len(ranked)])
        self.assertEqual(("Night Watch", 8), (shown["myClubName"], shown["myClubRank"]))
        bosses = dict(self.ask("CG_Show_Club_Boss_Rank"))["GC_Show_Club_Boss_Rank"]["clubBossRankList"]
        self.assertEqual({each["id"]: each["bossFloor"] for each in ranked},
                         {each["id"]: each["bossLv"] for each in bosses if each["id"] in [club["id"] for club in ranked]})

    def test_what_the_club_says_is_in_the_players_language(self):
        ENGLISH, CHINESE = "10", "40"
        self.start("member")
        login = Login(self.game.centre, self.player.uid, self.player)

        def told(name):
            answers = self.game.decide(login, CODEC.lists.requests[name], Record({}), "usual")
            return dict(answers)

        for language, notice, wish in (ENGLISH, "healer", "spare"), (CHINESE, "治疗", "匀我"):
            login.language = language
            self.assertIn(notice, told("CG_Loading_Role")["GC_Load_Club_Info"]["noticeInfo"]["affiche"])
            self.assertIn(wish, str(told("CG_Show_DonateData")["GC_Show_DonateData"]))
        changed = dict(self.ask("CG_Client_SwitchLanguage", languageType=int(CHINESE)))
        self.assertIn("治疗", changed["GC_Update_Club_Notice_Info"]["noticeInfo"]["affiche"], "at once")

    def test_a_club_keeps_its_experience_when_the_player_joins(self):
        self.start("veteran")
        def experience():
            return {each["clubName"]: each["exp"] for each in dict(self.ask("CG_Show_Club_Rank"))["GC_Show_Club_Rank"]["clubRankList"]}
        before = experience()
        self.join("The Night Bakers")
        self.assertEqual("The Night Bakers", dict(self.ask("CG_Show_Club_Rank"))["GC_Show_Club_Rank"]["myClubName"])
        self.assertEqual(before, experience())

    def test_a_club_is_as_far_as_before_when_one_comes_back(self):
        self.start("member")
        self.ask("CG_Get_Club_BossInfo")
        self.player.state["club_boss"]["floor"] += 1
        self.ask("CG_Contribution", contributeId=1)
        experience = self.player.answers["GC_Load_Club_Info"]["clubInfo"]["clubExp"]
        beaten = self.bosses_of("Night Watch")
        for club in "The Night Bakers", "Night Watch":
            self.assertTrue(self.granted("CG_Quit_Club"))
            self.join(club)
            clock.ahead += 2 / 60  # it may think about it
            self.ask("CG_Sys_GetTime")
            self.ask("CG_Get_Club_BossInfo")
            self.assertEqual(beaten, self.bosses_of("Night Watch"))
        self.assertEqual(experience, self.player.answers["GC_Load_Club_Info"]["clubInfo"]["clubExp"])

    def test_whoever_was_away_for_too_long_finds_his_post_again(self):
        self.start("member")
        self.player.answers["GC_Load_Club_Info"]["myInfo"].update(title=club.ELDER, rewardTitle=club.ELDER)
        self.ask("CG_Get_Club_Member_Info")
        mine = dict(self.player.answers["GC_Load_Club_Info"]["myInfo"])
        self.ask("CG_Sys_GetTime")
        clock.ahead += 15 * 24
        self.ask("CG_Sys_GetTime")
        self.assertEqual(1, self.letters("Club_MailExpelled"))
        self.join("The Night Bakers")
        self.assertEqual(0, self.player.answers["GC_Load_Club_Info"]["myInfo"]["totalContribute"])
        clock.ahead += 24 * 5  # after the alliance war
        self.assertTrue(self.granted("CG_Quit_Club"))
        self.join("Night Watch")
        clock.ahead += 1  # it thinks about it
        self.ask("CG_Sys_GetTime")
        self.assertEqual(mine, self.player.answers["GC_Load_Club_Info"]["myInfo"])

    def membership(self):
        """All that is lost with it, as a copy."""
        info = self.player.answers["GC_Load_Club_Info"]
        return [dict(info["myInfo"]), info["noticeInfo"]["affiche"], [info["clubInfo"][name] for name in ("id", "lv", "clubExp", "score", "clubLimitJoinBean")],
                [each["uid"] for each in self.player.state["club"]["members"]]]

    def test_days_that_the_clock_takes_back_cost_nobody_his_place(self):
        for away, ahead, is_back in (1, 15 * 24, True), (15 * 24 - 2, 2 * 24, False):  # hours
            with self.subTest(away), tempfile.TemporaryDirectory() as folder:
                clock.ahead = 0
                self.enterContext(mock.patch.object(clock, "steady", clock.SteadyClock(pathlib.Path(folder) / "clock.json")))
                self.start("member")
                self.ask("CG_Get_Club_Member_Info")
                self.ask("CG_Sys_GetTime")
                had = self.membership()
                clock.ahead = away + ahead
                self.ask("CG_Sys_GetTime")
                self.assertEqual(0, self.player.answers["GC_Loading_Role"]["roleInfoBean"]["clubId"])
                clock.ahead = away + 1
                self.ask("CG_Sys_GetTime")
                self.assertEqual(int(is_back), self.letters("Club_MailPlaceBack"))
                if is_back:
                    self.assertEqual(had, self.membership())

    def test_a_club_keeps_its_members_while_one_is_away(self):
        self.start("veteran")
        self.join("Quiet Thunder")
        members = self.player.state["club"]["members"]
        members.insert(0, {"uid": club.population.strangers()[-1], "title": club.MEMBER, "total": 0, "day": 0})
        clock.ahead += 80  # after the alliance war
        self.assertTrue(self.granted("CG_Quit_Club"))
        clubs = dict(self.ask("CG_Get_Club_List"))["GC_Club_List_Info"]["clubList"]
        self.assertEqual(len(members) - 1, next(each["memberNum"] for each in clubs if each["clubName"] == "Quiet Thunder"))
        self.join("Quiet Thunder")
        self.assertEqual([each["uid"] for each in members], [each["uid"] for each in self.player.state["club"]["members"]])

    def test_a_founded_club_goes_on_when_its_founder_has_handed_it_over(self):
        self.start("veteran")
        self.ask("CG_Create_Club", clumName="Owls", clubFlag="Hoot!", clubAbbreviation="OWL", clubIcon=0, limitCond=1, limitLv=1, limitVipLv=0)
        for _ in range(3):
            clock.ahead += 24
            self.ask("CG_Enter_Club")
            self.ask("CG_Get_Contribute_State")
        self.assertTrue(self.player.answers["GC_Load_Club_Info"]["clubInfo"]["clubExp"], "who has joined gives, too")
        self.ask("CG_Modify_Club_Apply", limitCond=club.NOBODY, limitLv=99, limitVip=0)

        def members():
            return {each["roleName"]: each["title"] for each in dict(self.ask("CG_Get_Club_Member_Info"))["GC_Get_Club_Member_Info"]["clubMemberList"]}

        def found():
            return dict(self.ask("CG_Search_Club", clumName="owl"))["GC_Search_Club"]["clubList"]

        def quit():
            while not self.granted("CG_Quit_Club"):
                clock.ahead += 24  # until the alliance war is over

        heir = next(each["uid"] for each in self.player.state["club"]["members"] if each["title"] != club.LEADER)
        self.assertTrue(self.granted("CG_Abdicate_Club", uid=heir))
        had = members()
        quit()
        self.assertEqual(len(had) - 1, found()[0]["memberNum"])
        self.assertEqual("Owls", dict(self.ask("CG_Show_RoleHero", roleKey=heir))["GC_Show_RoleHero"]["arenaInfo"]["clubName"])
        self.join("The Night Bakers")
        for request in "CG_Club_Dice_Rank", "CG_Club_Rank", "CG_Show_Club_Rank":
            self.assertIn("Owls", str(self.ask(request, page=1)), request)
        quit()
        self.assertEqual(APPLIED, self.join("Owls")["GC_Join_Club"]["state"])
        clock.ahead += 1
        self.ask("CG_Sys_GetTime")
        self.assertEqual((had, "Hoot!", []), (members(), self.player.answers["GC_Load_Club_Info"]["noticeInfo"]["affiche"], found()))

    def test_the_log_tells_what_the_others_have_given_on_the_last_days(self):
        self.start("member")
        self.ask("CG_Sys_GetTime")
        clock.ahead += 9 * 24
        log = self.login("GC_Load_Club_Log_Info")["logInfoList"]
        days = lambda model: sorted({clock.day_of(each["logTime"]) for each in log if each["modelId"] == model})
        last = [*range(clock.this_day() - club_gifts.TOLD_DAYS, clock.this_day() + 1)]
        self.assertEqual((last, last), (days(club.CONTRIBUTED)[-4:], days(club.PACKET)[-4:]))
        self.assertNotIn(last[0] - 1, days(club.PACKET))
        members = dict(self.ask("CG_Get_Club_Member_Info"))["GC_Get_Club_Member_Info"]["clubMemberList"]
        gave = {each["roleName"] for each in members if each["todayContribute"]}
        told = {each["parameterList"][0] for each in log if each["modelId"] == club.CONTRIBUTED and clock.day_of(each["logTime"]) == last[-1]}
        self.assertEqual(gave, told)
        seen = {each["roleName"]: clock.now() - each["lastLoginTime"] for each in members}
        self.assertEqual([], [each for each in log if each["modelId"] in (club.CONTRIBUTED, club.PACKET) and each["logTime"] > seen[each["parameterList"][0]]])

    def test_lent_heroes_wear_what_their_players_have_given_them(self):
        self.start("member")
        lent = dict(self.ask("CG_Club_Battle_Show_Help_Hero"))["GC_Club_HeroHelpList_Show"]["clubHeroHelpInfoList"]
        self.assertTrue(all(each["heroEquipInfoList"] for each in lent if each["heroDetailed"]["lv"] > 30))
        self.assertLessEqual({piece["type"] for each in lent for piece in each["heroEquipInfoList"]}, {1, 2})

    def test_a_leader_who_hands_the_club_to_himself_keeps_it(self):
        self.start("leader")
        self.ask("CG_Abdicate_Club", uid=self.game.centre.member_id(self.player.uid, self.player))
        self.assertEqual(club.LEADER, self.player.answers["GC_Load_Club_Info"]["myInfo"]["title"])

    def test_a_club_that_its_last_member_has_left_is_gone(self):
        self.start("veteran")
        clubs = dict(self.ask("CG_Get_Club_List"))["GC_Club_List_Info"]["clubList"]
        FOUNDED = 9010003
        self.player.state["clubs"] = {"members": {str(FOUNDED): []}, "grown": {str(FOUNDED): {"clubName": "Home Guild"}}}
        self.assertEqual([each["id"] for each in clubs],
                         [each["id"] for each in dict(self.ask("CG_Get_Club_List"))["GC_Club_List_Info"]["clubList"]])

    def test_a_founded_club_whose_name_the_save_lacks_goes_on_under_another(self):
        self.start("veteran")
        FOUNDED, members = 9010003, [{"uid": key, "title": title, "total": 100, "day": 60} for title, key in enumerate((30_010_001, 30_020_001), 1)]
        self.player.state["clubs"] = {"members": {str(FOUNDED): members},
                                      "grown": {str(FOUNDED): {"lv": 2, "clubExp": 5, "since": clock.now(), "led": True}}}
        listed = dict(self.ask("CG_Get_Club_List"))["GC_Club_List_Info"]["clubList"]
        name = next(each["clubName"] for each in listed if each["id"] == FOUNDED)
        self.join(name)
        told = dict(self.ask("CG_Get_Club_Member_Info"))["GC_Get_Club_Member_Info"]["clubMemberList"]
        self.assertEqual((name, 3), (self.player.answers["GC_Load_Club_Info"]["clubInfo"]["clubName"], len(told)))

    def test_only_a_leader_who_stays_away_can_be_deposed(self):
        for name, is_missed in ("Moth and Flame", True), ("Quiet Thunder", False):
            with self.subTest(name):
                clock.ahead = 0
                self.start("veteran")
                self.join(name)
                self.player.answers["GC_Load_Club_Info"]["myInfo"]["title"] = club.VICE_LEADER
                for _ in range(9):
                    clock.ahead += 24
                    self.ask("CG_Loading_Role")
                    self.ask("CG_Sys_GetTime")
                members = dict(self.ask("CG_Get_Club_Member_Info"))["GC_Get_Club_Member_Info"]["clubMemberList"]
                leader = next(each for each in members if each["title"] == club.LEADER)
                self.assertEqual(is_missed, leader["lastLoginTime"] > 7 * kit.DAY)
                self.assertEqual(is_missed, not leader["totalContribute"] or not leader["todayContribute"] + leader["yestContribute"])
                self.assertEqual(is_missed, self.granted("CG_Replace_Lead"))
                members = dict(self.ask("CG_Get_Club_Member_Info"))["GC_Get_Club_Member_Info"]["clubMemberList"]
                seen = next(each["lastLoginTime"] for each in members if each["uid"] == leader["uid"])
                self.assertAlmostEqual(leader["lastLoginTime"], seen, delta=kit.MINUTE)

    def test_who_gives_enough_rises(self):
        self.start("member")
        mine = self.player.answers["GC_Load_Club_Info"]["myInfo"]
        mine.update(title=club.MEMBER, totalContribute=490)
        self.ask("CG_Contribution", contributeId=1)
        self.assertEqual(club.VETERAN, mine["title"])

    def test_who_no_longer_leads_has_the_post_that_his_contributions_earn(self):
        self.start("leader")
        members = dict(self.ask("CG_Get_Club_Member_Info"))["GC_Get_Club_Member_Info"]["clubMemberList"]
        heir = next(each["uid"] for each in members if each["title"] == club.ELDER)  # whose place is free then
        self.assertTrue(self.granted("CG_Abdicate_Club", uid=heir))
        self.assertEqual(club.ELDER, self.player.answers["GC_Load_Club_Info"]["myInfo"]["title"])

    def test_a_club_that_has_thought_about_it_shows_all_it_has(self):
        self.start("veteran")
        self.assertEqual(APPLIED, self.join("The Long Table")["GC_Join_Club"]["state"])
        clock.ahead += 2 / 60  # it takes a minute or so to decide
        self.assertGreater(len(dict(self.ask("CG_Sys_GetTime"))["GC_Load_Club_Log_Info"]["logInfoList"]), 1)
        self.assertTrue(dict(self.ask("CG_Enter_Club"))["GC_Load_Club_Gift_Info"]["clubGiftInfoList"])

    def test_what_the_members_have_given_today_is_the_clubs_score(self):
        for player in "leader", "member":
            self.start(player)
            for _ in range(3):  # each gives every third day
                clock.ahead += 24
                self.ask("CG_Get_Contribute_State")
                members = dict(self.ask("CG_Get_Club_Member_Info"))["GC_Get_Club_Member_Info"]["clubMemberList"]
                given = [each["todayContribute"] for each in members if each["todayContribute"]]
                record = self.player.answers["GC_Load_Club_Info"]["clubInfo"]
                self.assertEqual((sum(given), len(given)), (record["score"], record["contributeNum"]))
                for each in members:
                    if each["todayContribute"]:
                        self.assertEqual(clock.this_day(), clock.day_of(clock.now() - each["lastLoginTime"]), each["roleName"])

    def test_what_the_members_give_each_day_adds_up(self):
        self.start("member")

        def members():
            return dict(self.ask("CG_Get_Club_Member_Info"))["GC_Get_Club_Member_Info"]["clubMemberList"]

        before = {each["uid"]: each["totalContribute"] for each in members()}
        clock.ahead = 24
        today = {each["uid"]: each["todayContribute"] for each in members()}
        self.assertTrue(any(today.values()))
        for _ in range(2):  # each day counts once
            self.assertEqual({uid: before.get(uid, 0) + given for uid, given in today.items()},
                             {each["uid"]: each["totalContribute"] for each in members()})

    def test_chests_that_nobody_has_opened_come_by_mail(self):
        self.start("member")
        self.ask("CG_Get_Contribute_State")
        self.player.answers["GC_Load_Club_Info"]["clubInfo"]["score"] = 160  # two chests of this level
        self.assertNotIn("GC_Sys_Reward", dict(self.ask("CG_Get_Score_Reward", scoreId=11)))  # its window has shown them
        clock.ahead += 24
        for _ in range(2):
            self.ask("CG_Sys_GetTime")
            self.assertEqual(1, self.letters("Club_ClubContribution"))

    def test_what_others_have_given_today_counts_for_the_clubs_level_too(self):
        self.start("member")
        club = self.player.answers["GC_Load_Club_Info"]["clubInfo"]
        clock.ahead += 24 * 3
        before = club["clubExp"]
        for _ in range(2):
            self.ask("CG_Get_Contribute_State")
            self.assertGreater(club["score"], 0)
            self.assertEqual(before + club["score"], club["clubExp"])

    def test_whoever_leaves_a_club_gets_what_is_still_his(self):
        self.start("member")
        self.ask("CG_Get_Contribute_State")
        bags = dict(self.ask("CG_Show_ResetGiftInfo"))["GC_Show_ResetGiftInfo"]["clubGiftRewardList"]
        self.assertLessEqual(bags[0]["endTime"], clock.now() + kit.DAY)
        self.ask("CG_Request_Donate", chipId=1002300, message="")
        self.player.answers["GC_Load_Club_Info"]["clubInfo"]["score"] = 160
        clock.ahead += 3 / 60  # some have given by then
        self.assertTrue(self.granted("CG_Quit_Club"))
        self.assertEqual((1, 1, 0), (self.letters("Club_Donation_Complete"), self.letters("Club_ClubContribution"), self.letters("Club_MailGifts")))
        clock.ahead += 24
        self.assertTrue(self.granted("CG_Sys_GetTime"))
        self.assertEqual((1, 1, 1), (self.letters("Club_Donation_Complete"), self.letters("Club_ClubContribution"), self.letters("Club_MailGifts")))

    def test_a_request_that_a_small_club_cannot_fill_ends_with_its_day(self):
        self.start("member")
        del club.life(kit.Turn(self.player, None))["members"][3:]
        for day in range(2):
            self.assertTrue(self.granted("CG_Request_Donate", chipId=1002300, message=""), day)
            clock.ahead += 24
            self.ask("CG_Sys_GetTime")
            self.assertEqual(day + 1, self.letters("Club_Donation_Complete"))

    def test_a_short_notice_is_no_flag(self):
        for form, flag, notice, short in ({"clubAbbreviation": "OWL"}, "OW", "Hi", "OWL"), ({"clubAbbreviation": ""}, "Hi", "", "Hi"):
            self.start("veteran")
            self.assertTrue(self.granted("CG_Create_Club", clumName="Owls", clubFlag="Hi", clubIcon=0, limitCond=0, limitLv=0, limitVipLv=0, **form))
            info = self.player.answers["GC_Load_Club_Info"]
            self.assertEqual((flag, notice), (info["clubInfo"]["clubFlag"], info["noticeInfo"]["affiche"]))
            self.assertEqual(short, info["clubInfo"]["clubAbbreviation"])

    def test_the_talk_of_a_club_stays_there(self):
        self.start("member")
        self.ask("CG_Send_WorldOut", msgtype=1, content="Good night!", chatParamBean={"type": 0})
        said = lambda: [line["content"] for line in self.player.state["chat"]["lines"] if line["msgtype"] == 1]
        self.assertTrue(said())
        self.assertTrue(self.granted("CG_Quit_Club"))
        self.assertFalse(said())

    def test_another_clubs_packets_hold_nothing_that_was_picked_today(self):
        self.start("member")
        for club in None, "The Night Bakers":
            if club:
                self.ask("CG_Quit_Club")
                self.join(club)
            packets = dict(self.ask("CG_Enter_Club"))["GC_Load_Club_Gift_Info"]
            picked = [self.granted("CG_GetClubGift", giftKey=each["giftKey"]) for each in packets["clubGiftInfoList"]]
            self.assertEqual(not club, any(picked), club)

    def test_another_club_asks_for_fragments_of_its_own(self):
        self.start("member")
        asking = []
        for club in None, "The Night Bakers":
            if club:
                self.ask("CG_Quit_Club")
                self.join(club)
            board = dict(self.ask("CG_Show_DonateData"))["GC_Show_DonateData"]
            asking.append({each["requestUid"] for each in board["requestList"]})
            self.assertTrue(self.granted("CG_Answer_Donate", requesterUid=next(each["requestUid"] for each in board["requestList"] if each["chipNum"])))
        self.assertTrue(asking[0].isdisjoint(asking[1]), asking)
        self.assertEqual(1, dict(self.ask("CG_Show_DonateData"))["GC_Show_DonateData"]["donateNum"])

    def test_members_help_each_other_and_thank_for_the_last_fragment(self):
        def board(hours):
            self.enterContext(mock.patch.object(clock, "ahead", hours))  # from noon on
            return dict(self.ask("CG_Show_DonateData"))["GC_Show_DonateData"]
        self.from_noon_on()
        self.start("member")
        asked = board(0)["requestList"]
        evening = board(16)
        self.assertEqual([4] * len(asked), [each["donate"] for each in evening["requestList"]], "the last one is the player's to give")
        self.assertEqual([], evening["uidList"])
        times = [each["donateTime"] for each in evening["infoList"]]
        self.assertEqual(sorted(times, reverse=True), times)
        first = next(each for each in asked if each["chipNum"])
        self.ask("CG_Answer_Donate", requesterUid=first["requestUid"])
        for hours in 16, 24:  # also on the next day
            thanks = board(hours)
            self.assertEqual([first["requestUid"]], thanks["uidList"])
        self.assertNotEqual([each["chipId"] for each in asked], [each["chipId"] for each in thanks["requestList"]])
        self.ask("CG_Close_Acknowledge", uidList=thanks["uidList"])
        self.assertEqual([], board(24)["uidList"])

    def test_the_dice_of_a_week_are_paid_by_its_own_table(self):
        self.start("member")
        next_week = clock.day_begins((kit.this_week() + 1) * 7 + 1)
        self.enterContext(mock.patch.object(clock, "ahead", (next_week - kit.now() - 4 * kit.MINUTE) / kit.HOUR))
        thrown = lambda: [each["clubImageCount"] for each in dict(self.ask("CG_Club_Dice_Rank"))["GC_Club_Dice_Rank"]["clubDiceRankList"]]
        self.ask("CG_Club_Start_Dice")
        self.player.state["club_dice"]["sixes"] = 1
        self.ask("CG_Club_Accounts_Dice")
        clock.ahead += 1
        self.ask("CG_Sys_GetTime")
        letter = next(each for each in self.player.answers["GC_Get_Email_List"]["getEmailList"] if each["content"] == "ClubDice_Mail")
        ended = [each["id"] for _, each in club_dice.standing(kit.Turn(self.player, None), kit.this_week() - 1, 1)]
        self.assertEqual([str(ended.index(club.own(kit.Turn(self.player, None))["id"]) + 1)], letter["contentParamList"])
        self.assertNotEqual(["1"], letter["contentParamList"])
        self.assertLess(sum(thrown()), 20, "all begin anew")

    def test_the_board_tells_once_who_has_given_to_the_player(self):
        self.from_noon_on()
        self.start("member")
        own = self.player.answers["GC_Loading_Role"]["roleInfoBean"]["roleKey"]
        self.ask("CG_Request_Donate", chipId=1002300, message="")
        self.enterContext(mock.patch.object(clock, "ahead", 1))
        for _ in range(2):
            gifts = dict(self.ask("CG_Show_DonateData"))["GC_Show_DonateData"]["infoList"]
            givers = [each["donatelUid"] for each in gifts if each["requestUid"] == own]
            self.assertEqual((5, 5), (len(givers), len(set(givers))))

    def test_whoever_is_expelled_takes_only_what_is_his(self):
        self.start("leader")

        def sixes():
            return {each["roleName"]: each["roleImageCount"] for each in dict(self.ask("CG_Club_Show_Image"))["GC_Club_Show_Image"]["clubDiceRoleList"]}

        def asking():
            return [each["requestUid"] for each in dict(self.ask("CG_Show_DonateData"))["GC_Show_DonateData"]["requestList"]]

        def damage():
            return {each["rolekey"]: each["hurt"] for each in dict(self.ask("CG_Get_Club_BossRanking"))["GC_Get_Club_BossRanking"]["roleList"]}
        before, others, hurt = sixes(), asking(), damage()
        self.assertTrue(self.granted("CG_Evict_Club", uid=others[1]))
        self.assertEqual([others[0], *others[2:]], asking())
        self.assertLessEqual(sixes().items(), before.items())
        self.assertEqual({key: count for key, count in hurt.items() if key != others[1]}, damage())

    def test_a_leader_finds_himself_in_the_list_of_members_and_takes_of_the_spoils(self):
        self.start("leader")
        members = dict(self.ask("CG_Get_Club_Member_Info"))["GC_Get_Club_Member_Info"]["clubMemberList"]
        own = next(each["uid"] for each in members if each["roleName"] == "Saffron")
        self.assertEqual("Saffron", dict(self.ask("CG_Show_RoleHero", roleKey=own))["GC_Show_RoleHero"]["arenaInfo"]["name"])
        spoils = dict(self.ask("CG_ClubBoss_Show_BagInfo_List"))["GC_ClubBoss_Show_BagInfo_List"]["showClubBossBagList"][0]
        self.ask("CG_ClubBoss_Send_Item", key=spoils["key"], num=1, uid=own)
        self.assertIn(spoils["itemId"], [each["itemId"] for each in self.login("GC_Show_ItemBagInfo_List")["showItemBagList"]])

    def test_a_leader_hears_what_is_full(self):
        self.start("leader")
        members = dict(self.ask("CG_Get_Club_Member_Info"))["GC_Get_Club_Member_Info"]["clubMemberList"]
        answers = [self.ask("CG_Appoint_ViceLead", uid=each["uid"]) for each in members]
        self.assertIn([("GC_Appoint_ViceLead", {"feedback": club_members.NO_POST_LEFT})], answers)
        clock.ahead += 1
        applicant = dict(self.ask("CG_Get_Apply_Info"))["GC_Get_Apply_Info"]["applyMemberList"][0]
        with mock.patch.object(club, "level_row", return_value=mock.Mock(clubNum=len(members))):
            self.assertEqual([("GC_Accept_Apply", {"feedback": club.CLUB_IS_FULL})], self.ask("CG_Accept_Apply", uid=applicant["uid"]))

    def test_some_who_ask_to_join_have_found_another_club_when_they_are_accepted(self):
        self.start("leader")
        clubs = {0: set(), 1: set()}
        for _ in range(12):
            clock.ahead += 24
            for each in dict(self.ask("CG_Get_Apply_Info"))["GC_Get_Apply_Info"]["applyMemberList"]:
                key = next(iter(club_members.applicants(kit.Turn(self.player, None), [each["uid"]])))
                answer = dict(self.ask("CG_Accept_Apply", uid=each["uid"]))["GC_Accept_Apply"]
                if "applyState" not in answer:
                    break  # the club is full
                clubs[answer["applyState"]].add(dict(self.ask("CG_Show_RoleHero", roleKey=key))["GC_Show_RoleHero"]["arenaInfo"]["clubName"])
                self.assertNotIn(key, self.player.state["club"]["applicants"])
        own = self.player.answers["GC_Load_Club_Info"]["clubInfo"]["clubName"]
        self.assertEqual({own}, clubs[0])
        self.assertTrue(clubs[1])
        self.assertFalse(clubs[1] & {own, ""})

    def test_the_officers_decide_while_the_player_cannot(self):
        for post, takes_part in (club.MEMBER, False), (club.ELDER, True):
            clock.ahead = 0
            self.start("member")
            self.player.answers["GC_Load_Club_Info"]["myInfo"]["title"] = post
            asked = []
            for _ in range(2):
                clock.ahead += 1
                self.ask("CG_Enter_Club")
                asked.append(set(self.player.state["club"]["applicants"]))
            self.assertTrue(asked[0])
            self.assertEqual(takes_part, asked[0] <= asked[1])
            self.assertEqual(not takes_part, asked[0] <= {each["uid"] for each in self.player.state["club"]["members"]})

    def test_whoever_asks_to_join_is_in_no_club(self):
        self.start("leader")
        clock.ahead += 24
        self.ask("CG_Get_Apply_Info")
        asking = self.player.state["club"]["applicants"]
        self.assertEqual([""] * len(asking), [dict(self.ask("CG_Show_RoleHero", roleKey=key))["GC_Show_RoleHero"]["arenaInfo"]["clubName"] for key in asking])
        self.assertTrue(asking)

    def test_members_pick_from_a_packet_up_to_the_share_of_the_player(self):
        self.from_noon_on()
        self.start("member")
        self.ask("CG_SendClubGift", giftId=5)
        taken = []
        for _ in range(4):
            self.ask("CG_Sys_GetTime")
            packet = next(each for each in self.login("GC_Load_Club_Gift_Info")["roleGiftInfoList"] if each["giftRoleName"] == "Ember")
            taken.append(packet["useNum"])
            clock.ahead += 1
        self.assertEqual([0, 6, 9, 9], taken)
        self.assertTrue(self.granted("CG_GetClubGift", giftKey=packet["giftKey"]))

    def test_the_rankings_of_packets_count_what_the_player_sends_and_picks(self):
        self.start("member")
        packet = next(each for each in self.login("GC_Load_Club_Gift_Info")["clubGiftInfoList"] if each["giftId"] == 2)  # gems

        def gems():
            ranked = [dict(self.ask("CG_Show_RoleSendGiftRank", rankType=kind))["GC_Show_RoleSendGiftRank"] for kind in (1, 2)]
            return [next((each["diamondNum"] for each in of["clubGiftRankList"] if each["roleName"] == "Ember"), 0) for of in ranked]
        self.assertEqual([0, 0], gems())
        self.ask("CG_SendClubGift", giftId=3)
        picked = dict(self.ask("CG_GetClubGift", giftKey=packet["giftKey"]))["GC_GetClubGift"]["reward"]["rewardCount"]
        self.assertEqual([100, picked], gems())

    def test_another_clubs_members_leave_the_bags_that_the_player_had_not_opened(self):
        self.start("member")
        givers = []
        for club, bags in (None, 3), ("The Night Bakers", 2):
            if club:
                self.ask("CG_Get_ResetGiftAward", id=waiting[0]["keyId"])
                self.ask("CG_Quit_Club")
                self.join(club)
            waiting = dict(self.ask("CG_Show_ResetGiftInfo"))["GC_Show_ResetGiftInfo"]["clubGiftRewardList"]
            self.assertEqual(bags, len(waiting))
            givers.append({each["uid"] for each in waiting})
        self.assertTrue(givers[0].isdisjoint(givers[1]))

    def test_a_won_round_is_paid_once_to_whoever_sees_its_result(self):
        self.start("member")
        self.enterContext(mock.patch.object(club_war, "taken_by", lambda *args: 1))
        for _ in range(5):
            clock.ahead += 1  # over the first result and into the second round
            self.ask("CG_Show_Club_Fight_Info")
        self.assertEqual(1, self.letters("club_war_mailWon"))

    def test_a_club_without_a_star_wins_no_draw(self):
        self.start("member")
        self.ask("CG_Show_Club_Fight_Info")
        club = self.player.state["club_war"]["club"]
        for stars, wins in (0, False), (1, True):
            self.start("member")
            self.enterContext(mock.patch.object(club_war, "taken_by", lambda *args: stars))
            clock.ahead += 5
            self.ask("CG_Show_Club_Fight_Info")
            self.assertEqual(wins, club in self.player.state["club_war"]["rounds"][0]["winners"], stars)

    def test_another_club_pays_nothing_for_the_rounds_before(self):
        self.start("member")
        self.enterContext(mock.patch.object(club_war, "taken_by", lambda *args: 1))
        clock.ahead += 9  # into the third round
        self.ask("CG_Show_Club_Fight_Info")
        paid = self.letters("club_war_mailWon")
        for hours in 0, 18, 18, 18, 18:  # the same war and later ones
            self.ask("CG_Quit_Club")
            clock.ahead += hours
            self.join("The Night Bakers")
            self.ask("CG_Show_Club_Fight_Info")
            self.assertEqual(paid, self.letters("club_war_mailWon"), hours)

    def test_a_club_takes_in_the_player_and_nobody_else_at_once(self):
        self.start("veteran")
        clubs = dict(self.ask("CG_Get_Club_List"))["GC_Club_List_Info"]["clubList"]
        listed = next(club["memberNum"] for club in clubs if club["clubName"] == "The Night Bakers")
        self.join("The Night Bakers")
        members = dict(self.ask("CG_Get_Club_Member_Info"))["GC_Get_Club_Member_Info"]["clubMemberList"]
        self.assertEqual(listed + 1, len(members))

    def test_a_city_shows_the_same_pet_as_the_list_of_teams(self):
        self.start("member")
        own = self.player.answers["GC_Load_Club_Info"]["clubInfo"]["id"]
        teams = dict(self.ask("CG_Club_Fight_Member_Detail_Info", clubId=own))["GC_Club_Fight_Member_Detail_Info"]["ClubMemberInfo"]
        for team in teams:
            city = dict(self.ask("CG_Club_Fight_City_Info", uid=team["Uid"]))["GC_Club_Fight_City_Info"]
            self.assertEqual(team["petId"], city["petId"], team["Name"])
        self.assertTrue(any(team["petId"] for team in teams))

    def test_whoever_was_here_a_moment_ago_is_here(self):
        self.start("member")
        members = dict(self.ask("CG_Get_Club_Member_Info"))["GC_Get_Club_Member_Info"]["clubMemberList"]
        self.assertEqual([], [each["roleName"] for each in members if not each["isOnline"] and each["lastLoginTime"] < clock.MINUTE])

    def test_every_mode_knows_the_same_members(self):
        self.start("leader")
        self.ask("CG_Show_CrossMine_Info")
        clock.ahead += 40  # well into the alliance war
        for expelled in None, "Clover Hearth":
            shown = dict(self.ask("CG_Get_Club_Member_Info"))["GC_Get_Club_Member_Info"]["clubMemberList"]
            if expelled:
                self.assertTrue(self.granted("CG_Evict_Club", uid=next(each["uid"] for each in shown if each["roleName"] == expelled)))
            members = {each["roleName"] for each in shown} - {expelled, "Saffron"}  # the player needs a score first
            own = dict(self.ask("CG_Show_Club_Fight_Info"))["GC_Show_Club_Fight_Info"]["groupClubInfo"]
            war = dict(self.ask("CG_Show_CrossMine_Rank", rankType=cross_alliance_rankings.OWN_CLUB))["GC_Show_CrossMine_Rank"]["crossMineRankList"]
            boss = dict(self.ask("CG_Get_Club_BossRanking"))["GC_Get_Club_BossRanking"]["roleList"]
            self.assertTrue(war)
            self.assertLessEqual({each["roleName"] for each in war} - {"Saffron"}, members, expelled)  # those who hold forts
            self.assertLessEqual({each["nickname"] for each in boss}, members, expelled)
            self.assertIn(len(members) + 1, [each["memberNum"] for each in own], expelled)

    def test_the_short_name_is_the_one_that_the_club_has_chosen(self):
        self.start("leader")
        self.assertTrue(self.granted("CG_Modify_Club_Abbreviation", Aabbreviation="ZZZ"))
        ranked = dict(self.ask("CG_Show_CrossMine_Rank", rankType=cross_alliance_rankings.CLUBS))["GC_Show_CrossMine_Rank"]
        self.assertEqual("ZZZ", ranked["myClubAbbreviation"])
        self.assertIn("ZZZ", [each["clubAbbreviation"] for each in ranked["crossMineRankList"]])

    def test_whoever_has_hurt_a_fallen_boss_most_is_paid_for_it(self):
        self.start("leader")
        heroes = [hero["key"] for hero in dict(self.ask("CG_Loading_Role"))["GC_HeroDetailedList_Show"]["showHeroDetailedList"][:5]]
        floor = dict(self.ask("CG_Get_Club_BossInfo"))["GC_Get_Club_BossInfo"]["nowBarrierId"]
        gems = []
        for hurt in 0, 1_000_000:
            self.player.state["club_boss"].update(floor=floor - 1, wakes=clock.now() - 9 * kit.DAY, lost=1_000_000, damage={"own": hurt})
            result = dict(self.ask("CG_ClubBoss_battle", key=floor, heroKeys=heroes))["GC_Grab_Result"]
            gems.append(sum(each["rewardCount"] for each in result["rewardsList"][0]["rewardDataList"] if each["rewardKind"] == 2))
        self.assertLess(*gems)

    def lend_hero(self):
        """At half past twelve, to the castle whose answer it returns."""
        self.start("leader")
        self.wait_until(12.5)
        castle = dict(self.ask("CG_Club_Enter_Battle"))["GC_Club_Enter_Battle"]["clubCastleInfoList"][0]
        hero = dict(self.ask("CG_Loading_Role"))["GC_HeroDetailedList_Show"]["showHeroDetailedList"][0]["heroId"]
        self.assertTrue(self.granted("CG_Club_Help_Hero", heroId=hero, castleId=castle["castleId"]))
        return castle

    def test_the_club_calls_for_scraps_that_have_come_and_for_what_the_player_can_give(self):
        def lit(kind):
            dots = dict(self.ask("CG_Red_Point"))["GC_Red_Point"]["redPointsList"]
            return any(each["isLight"] for each in dots if each["type"] == kind)
        self.start("member")
        self.ask("CG_Request_Donate", chipId=1002300, message="")
        self.assertFalse(lit(club_donations.DOT))
        clock.ahead += 1
        self.assertTrue(lit(club_donations.DOT))
        self.ask("CG_Acknowledge")
        self.assertFalse(lit(club_donations.DOT))

        for row in kit.table("ClubScoreTemplateVO").rows:
            self.ask("CG_Get_Score_Reward", scoreId=row.scoreID)
        for gold in 0, 20000:
            self.player.answers["GC_Loading_Role"]["roleResBean"]["gold"] = gold
            self.assertEqual(bool(gold), lit(club_gifts.CONTRIBUTION_DOT))

    def test_the_way_to_the_club_tells_when_the_dungeon_wants_somebody(self):
        def called():
            dots = dict(self.ask("CG_Red_Point"))["GC_Red_Point"]["redPointsList"]
            return any(each["isLight"] for each in dots if each["type"] == club_gifts.CLUB_DOT)

        with mock.patch.multiple(club_gifts, may_contribute=lambda game: False, bag_waits=lambda game: False), \
                mock.patch.multiple(club_members, applicants_wait=lambda game: False, post_reward_waits=lambda game: False):
            self.lend_hero()
            self.assertFalse(called())
            clock.ahead += 7  # his fights wait
            self.assertTrue(called())
            clock.ahead += 17  # the next castle
            self.assertTrue(called())

    def test_the_leader_goes_by_the_players_battle_where_he_cannot_choose_himself(self):
        for done, beaten, step in (1, 1, 1), (1, 0, 0), (0, 0, -1):
            clock.ahead = 0
            self.start("veteran")
            self.wait_until(12.5)
            self.join("The Night Bakers")
            castle = dict(self.ask("CG_Club_Enter_Battle"))["GC_Club_Enter_Battle"]["clubCastleInfoList"][0]["castleId"]
            hero = self.login("GC_HeroDetailedList_Show")["showHeroDetailedList"][0]["heroId"]
            self.assertTrue(self.granted("CG_Club_Help_Hero", heroId=hero, castleId=castle))
            level = self.player.state["club_dungeon"]["level"]
            self.player.state["club_dungeon"].update(done=done, beaten=beaten)
            self.player.state["club_dungeon_levels"]["beaten"] = level * beaten
            clock.ahead += 24
            self.assertEqual(level + step, dict(self.ask("CG_Club_Enter_Battle"))["GC_Club_Level_Info"]["activeLevel"])

    def test_looking_into_a_castles_battle_costs_no_fight(self):
        castle = self.lend_hero()
        clock.ahead += 7  # in the evening they fight
        for _ in range(2):
            self.assertTrue(self.granted("CG_Club_Battle_Challenge", castleId=castle["castleId"], clubWaveType=club_dungeon.WAVES))
        self.assertEqual(castle["challenge"], dict(self.ask("CG_Club_Enter_Battle"))["GC_Club_Enter_Battle"]["clubCastleInfoList"][0]["challenge"])

    def test_whoever_leaves_the_club_is_paid_back_the_fight_that_waits_in_his_castle(self):
        castle = self.lend_hero()
        self.player.state["club_dungeon"]["fights"] = 0
        before = self.belongings()["diamond"]
        self.assertTrue(self.granted("CG_Club_BuyChallenge_Info", castleId=castle["castleId"]))
        price = before - self.belongings()["diamond"]
        with mock.patch.object(club_founding, "check_free"):  # the alliance war would hold him
            self.assertTrue(self.granted("CG_Dissolve_Club"))
        letter = next(each for each in self.player.answers["GC_Get_Email_List"]["getEmailList"] if each["title"] == "club_function_dungeon")
        self.assertEqual([price], [each["rewardCount"] for each in letter["rewardDataList"]])

    def test_cheers_that_no_fight_has_heard_are_paid_back(self):
        for fights, letters in (False, 1), (True, 0):
            castle = self.lend_hero()
            clock.ahead += 7
            self.assertTrue(self.granted("CG_Club_Battle_Inspire"))
            if fights:
                self.ask("CG_Club_Battle_Challenge", castleId=castle["castleId"], clubWaveType=club_dungeon.WAVES)
                self.ask("CG_War_Report", ep=0, warReportInfo={"waveId": castle["waveId"]})
            clock.ahead += 24
            self.ask("CG_Sys_GetTime")
            self.assertEqual(letters, self.letters("club_function_dungeon"), fights)

    def test_the_heroes_of_a_castle_stand_where_they_were_placed_until_the_battle_is_over(self):
        castle = self.lend_hero()["castleId"]
        posts = [{"key": self.player.answers["GC_Loading_Role"]["roleInfoBean"]["roleKey"], "coordId": 3}]

        def placed():
            return dict(self.ask("CG_Club_Enter_Battle"))["GC_Club_Enter_Battle"]["clubCastleInfoList"][0]["heroXYInfoPveList"]

        self.assertTrue(self.granted("CG_Club_Battle_Pve_HeroIn", castleId=castle, HeroXYInfoList=posts))
        for refused in [{"key": 1, "coordId": 3}], posts[:1] * 2:
            self.assertFalse(self.granted("CG_Club_Battle_Pve_HeroIn", castleId=castle, HeroXYInfoList=refused))
        clock.ahead += 7
        self.assertEqual(posts, placed())
        clock.ahead += 24
        self.assertEqual([], placed())

    def test_only_who_has_held_the_castle_has_met_its_boss(self):
        self.lend_hero()
        self.wait_until(18.01)  # the battle has just begun
        for hours in 0, 0.2, 0.5:
            clock.ahead += hours
            castles = dict(self.ask("CG_Club_Enter_Battle"))["GC_Club_Enter_Battle"]["clubCastleInfoList"]
            lent = dict(self.ask("CG_Club_Battle_Show_Help_Hero"))["GC_Club_HeroHelpList_Show"]["clubHeroHelpInfoList"]
            held = {each["rolekey"] for each in lent if each["isComplete"] and each["castleId"] != club_dungeon.NOWHERE}
            self.assertEqual(held, {each["rolekey"] for castle in castles for each in castle["clubBattleRPvpRankInfoList"]}, hours)
        self.assertTrue(held)

    def test_a_castles_battle_may_end_after_closing_time(self):
        castle = self.lend_hero()
        self.wait_until(22.5)
        self.assertTrue(self.granted("CG_Club_Battle_Challenge", castleId=castle["castleId"], clubWaveType=club_dungeon.WAVES))
        clock.ahead += 1
        self.ask("CG_Sys_GetTime")
        result = dict(self.ask("CG_War_Report", ep=10, warReportInfo={"waveId": castle["waveId"]}))
        self.assertTrue(result["GC_War_End"]["RewardsList"])

    def test_the_strongest_lent_hero_is_thanked_when_the_battle_is_over(self):
        castle = self.lend_hero()
        self.player.state["club_dungeon"]["hero"]["fightPower"] = 1_000_000
        for hours, letters in (7, 0), (5, 1), (24, 1):
            clock.ahead += hours
            self.ask("CG_Sys_GetTime")
            self.ask("CG_Club_Battle_Challenge", castleId=castle["castleId"], clubWaveType=club_dungeon.WAVES)  # and leaves
            self.assertEqual(letters, self.letters("clubfb_mail"), hours)

    def test_a_week_of_dice_pays_the_clubs_place_once(self):
        self.start("member")
        with mock.patch("rules.club_dice.thrown", lambda count: count):
            self.ask("CG_Club_Start_Dice")
        self.assertTrue(self.granted("CG_Club_Accounts_Dice"))
        for days, letters in (0, 0), (7, 1), (7, 1):
            clock.ahead += 24 * days
            self.ask("CG_Sys_GetTime")
            self.assertEqual(letters, self.letters("club_function_dice"), days)

    def test_whoever_was_let_go_gets_the_prizes_of_the_weeks_before_and_no_more(self):
        for days in 15, 35:
            clock.ahead = 0
            self.start("member")
            self.ask("CG_Red_Point")
            with mock.patch("rules.club_dice.thrown", lambda count: count):
                self.ask("CG_Club_Start_Dice")
            self.ask("CG_Club_Accounts_Dice")
            self.player.state["club_boss_bags"] = {"waiting": [kit.table("ArmyBossRewardTemplateVO").rows[0].bossLv]}
            self.ask("CG_Sys_GetTime")
            clock.ahead += 24 * days
            self.ask("CG_Loading_Role")  # before he hears of it
            self.ask("CG_Sys_GetTime")
            clock.ahead += 24
            self.ask("CG_Sys_GetTime")
            titles = ("Club_MailExpelled", "Club_PostRewards", "club_function_boss", "club_function_dice", "Club_MailGifts")
            prizes = {title: self.letters(title) for title in titles}
            self.assertEqual([1, 2, 3, 1, 1], [*prizes.values()], f"{days} {prizes}")
            told = [each for each in self.player.answers["GC_Get_Email_List"]["getEmailList"] if each["title"] in titles]
            self.assertEqual(clock.now() - (days - 13) * clock.DAY, max(each["createtime"] for each in told), "none is later than his leave")
            self.assertEqual("Club_MailExpelled", told[0]["title"], "which explains the others")

    def test_a_weeks_reward_that_nobody_took_comes_by_mail(self):
        self.start("member")
        self.ask("CG_Red_Point")
        self.assertTrue(self.granted("CG_Receive_Week_Reward"))
        for letters in (1, 0), (2, 1):  # that of the boss was taken in the first week
            clock.ahead += 24 * 7
            self.ask("CG_Red_Point")
            self.assertEqual(letters, (self.letters("Club_PostRewards"), self.letters("club_function_boss")))

    def test_weeks_without_a_club_bring_no_reward(self):
        self.start("member")
        self.ask("CG_Red_Point")
        self.assertTrue(self.granted("CG_Quit_Club"))
        clock.ahead += 24 * 7 * 4
        titles = "Club_PostRewards", "club_function_boss"
        before = [*map(self.letters, titles)]
        self.join("The Night Bakers")
        clock.ahead += 2 / 60  # it may think about it
        self.ask("CG_Sys_GetTime")
        self.ask("CG_Red_Point")
        self.assertEqual(before, [*map(self.letters, titles)])

    def test_nobody_leaves_during_the_alliance_war(self):
        self.start("veteran")
        self.join("The Night Bakers")
        self.assertFalse(self.granted("CG_Quit_Club"))
        clock.ahead += 24 * 4.5
        self.assertTrue(self.granted("CG_Quit_Club"))

    def test_a_club_climbs_no_higher_than_its_level_and_the_last_boss(self):
        self.start("leader")
        self.ask("CG_Get_Club_BossInfo")
        heroes = [hero["key"] for hero in dict(self.ask("CG_Loading_Role"))["GC_HeroDetailedList_Show"]["showHeroDetailedList"][:5]]
        # The club's level, the last beaten boss, the one that is shown then, and whether the next one can be fought.
        for level, floor, now, may in (4, 39, 40, True), (4, 40, 41, False), (5, 50, 50, False):
            self.player.answers["GC_Load_Club_Info"]["clubInfo"]["lv"] = level
            self.player.state["club_boss"].update(floor=floor, wakes=clock.now() - kit.HOUR)
            shown = dict(self.ask("CG_Get_Club_BossInfo"))["GC_Get_Club_BossInfo"]
            self.assertEqual(now, shown["nowBarrierId"])
            self.assertEqual(may, self.granted("CG_ClubBoss_battle", key=floor + 1, heroKeys=heroes), floor)


if __name__ == "__main__":
    unittest.main()
