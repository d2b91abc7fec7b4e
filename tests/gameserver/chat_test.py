"""What the neighbours say."""
import unittest

from fixtures import CODEC, Days
import clock
from game import Login
from game_tables import Record
from kit import DAY, MINUTE
from login_centre import SERVERS
from rules import chat, friends, red_packets


class ChatTest(Days):
    def test_each_line_is_heard_once(self):
        self.ask("CG_Loading_Role")
        self.pass_time(60_000)
        login = Login(self.game.centre, self.player.uid, self.player)
        heard = []
        for request in "CG_Sys_GetTime", "CG_Loading_Role", "CG_Sys_GetTime":
            answers = self.game.decide(login, CODEC.lists.requests[request], Record({}), "usual")
            heard += [(line["creatTime"], line["uid"], line["content"])
                      for name, values in answers if name == "GC_WorldOut_Content" for line in values["worldOutList"]]
            self.pass_time(60_000)
        self.assertGreater(len(heard), 6)
        self.assertEqual(sorted(set(heard)), sorted(heard))

    def test_the_neighbours_say_something_else_each_day_also_to_kept_players(self):
        self.start("keeper")
        self.player.take({"sample": "keeper", "state": {"chat": {"talk": [[20010001, "What an older version said"]], "talkSaid": 7}}})
        heard = []
        for _ in range(4):
            self.ask("CG_Loading_Role")
            for _ in range(8):
                self.pass_time(MINUTE)
                self.ask("CG_Sys_GetTime")
            heard.append({line["content"] for line in self.player.state["chat"]["lines"] if line["creatTime"] > clock.now() - 9 * MINUTE})
            self.pass_time(DAY)
        self.assertGreater(len(set().union(*heard)), 20)
        self.assertNotIn("What an older version said", set().union(*heard))

    def packet(self):
        """The key of the one that lies in the chat after a login, or None."""
        keys = [line["giftKey"] for line in self.login("GC_WorldOut_Content")["worldOutList"] if line.get("giftKey")]
        self.assertLess(len(keys), 2)
        return keys[0] if keys else None

    def test_a_red_packet_lies_there_for_its_day_and_lights_a_dot_until_its_share_is_taken(self):
        def lit():
            dots = dict(self.ask("CG_Red_Point"))["GC_Red_Point"]["redPointsList"]
            return next(dot["isLight"] for dot in dots if dot["type"] == red_packets.DOT)

        self.ask("CG_Loading_Role")
        self.ask("CG_Sys_GetTime")
        for _ in range(30):  # however much is said meanwhile
            self.pass_time(MINUTE)
            self.ask("CG_Sys_GetTime")
        key = self.packet()
        self.assertTrue(lit())
        taken = dict(self.ask("CG_Rob_ChargeFee", giftKey=key, chargeFeeOper=red_packets.TAKE_SHARE))["GC_Rob_ChargeFee"]
        times = [share["robTime"] for share in taken["chargeFeeRewardList"]]
        self.assertEqual(times, sorted(times, reverse=True))
        self.assertFalse(lit())
        self.pass_time(DAY)
        self.assertIsNone(self.packet())
        self.ask("CG_Sys_GetTime")
        self.assertTrue(lit())

    def test_neighbours_leave_the_player_his_share_of_a_packet_and_hear_how_fast_it_was_emptied(self):
        self.ask("CG_Loading_Role")
        self.ask("CG_Sys_GetTime")
        key, look = self.packet(), 2
        opened = lambda operation: dict(self.ask("CG_Rob_ChargeFee", giftKey=key, chargeFeeOper=operation))["GC_Rob_ChargeFee"]
        counts = []
        for _ in range(4):
            counts.append((opened(look)["robCount"], opened(look)["robCostTime"]))
            self.pass_time(10 * MINUTE)
        self.assertEqual([(3, 0), (4, 0), (5, 0), (5, 0)], counts)
        emptied = opened(red_packets.TAKE_SHARE)
        self.assertEqual((6, 40 * MINUTE), (emptied["robCount"], emptied["robCostTime"]))

    def test_a_club_that_takes_the_player_invites_him_once_a_day(self):
        self.ask("CG_Loading_Role")
        for _ in range(3):
            self.ask("CG_Sys_GetTime")
            self.ask("CG_Sys_GetTime")
            self.pass_time(DAY)
        adverts = [line for line in self.player.state["chat"]["lines"] if line["msgtype"] == chat.CLUB_JOIN]
        self.assertEqual(3, len(adverts))
        club = int(adverts[-1]["chatParam"]["stringParamList"][0])
        self.assertTrue(self.granted("CG_Join_Club", id=club))
        for speaker in {line["uid"] for line in adverts} - {*self.player.state["friends"]["friends"]}:
            self.assertTrue(self.granted("CG_Friend_Operate", operateStateId=friends.APPLY, roleId=speaker), "as his card offers")

    def test_the_club_answers_but_not_each_word(self):
        self.start("member")
        self.ask("CG_Loading_Role")
        self.pass_time(2 * MINUTE)
        share = {"type": 0, "intParamList": [], "longParamList": [], "stringParamList": []}
        said = [len(dict(self.ask("CG_Send_WorldOut", msgtype=chat.CLUB, content="Hello!", chatParamBean=share))["GC_WorldOut_Content"]["worldOutList"])
                for _ in range(2)]
        self.assertEqual([2, 1], said)

    def test_a_card_counts_who_has_seen_it(self):
        self.start("newcomer")

        def views(key):
            return dict(self.ask("CG_Requset_Other_Role_Data", roleKey=key, type=2))["GC_Other_Role_Data"]["lookCount"]

        me, other = self.login("GC_Loading_Role")["roleInfoBean"]["roleKey"], self.player.state["chat"]["lines"][0]["uid"]
        first = views(other)
        self.assertEqual([first + 1, 0, 0], [views(other), views(me), views(me)])
        self.pass_time(DAY)
        self.assertEqual([first + 5, 3], [views(other), views(me)])

    def test_the_alliances_know_each_writer_from_the_lists(self):
        self.ask("CG_Loading_Role")
        self.ask("CG_Rename", name="Ann, of Lamps")
        self.ask("CG_Send_WorldOut", msgtype=chat.CROSS_ALLIANCE, content="Hold the line", chatParamBean={})
        for line in self.player.state["chat"]["room"]:
            server, name, level, *_, key, power, heroes = line["attrs"].split(",")
            card = dict(self.ask("CG_Show_RoleHero", roleKey=int(key)))["GC_Show_RoleHero"]["arenaInfo"]
            self.assertEqual((card["name"].replace(",", ""), card["lv"], card["fightPower"]), (name, int(level), int(power)))
            self.assertEqual("|".join(f"{hero['heroId']}:{hero['lv']}" for hero in card["arenaHeroList"]), heroes)
            self.assertIn(int(server), SERVERS)

    def test_whoever_has_just_taken_a_share_was_here(self):
        self.start("veteran")
        self.ask("CG_Loading_Role")
        self.ask("CG_Sys_GetTime")
        taken = dict(self.ask("CG_Rob_ChargeFee", giftKey=self.packet(), chargeFeeOper=0))["GC_Rob_ChargeFee"]["chargeFeeRewardList"]
        friends = {each["roleId"]: each for each in dict(self.ask("CG_Friend_Operate", operateStateId=1, roleId=0))["GC_Friend_Init"]["friendList"]}
        known = [share for share in taken if share["uid"] in friends]
        self.assertTrue(known)
        for share in known:
            self.assertLessEqual(friends[share["uid"]]["lastLoginTime"], clock.now() - share["robTime"], share["roleName"])

    def test_each_day_somebody_else_has_recruited_a_hero_and_new_players_hear_three_notices(self):
        self.start("newcomer")
        news, notices = set(), []
        for _ in range(5):
            notices += [each["triggerid"] for name, values in self.ask("CG_Loading_Role") if name == "GC_NoticeBroadcastList"
                        for each in values["noticeBroadcastList"]]
            news.add(str(dict(self.ask("CG_Get_SystemBroadcastList"))["GC_Get_SystemBroadcastList"]["systemBroadcastList"][0]["paramList"]))
            self.assertEqual([], dict(self.ask("CG_Get_SystemBroadcastList"))["GC_Get_SystemBroadcastList"]["systemBroadcastList"])
            self.pass_time(DAY)
        self.assertGreater(len(news), 3)
        self.assertEqual(["Broadcast_New1", "Broadcast_New2", "Broadcast_New3"], notices)


if __name__ == "__main__":
    unittest.main()
