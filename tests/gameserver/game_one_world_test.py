"""All lists tell of one world, and a player who looks at them gets no more than one who doesn't."""
import itertools
import os
import unittest

from fixtures import CODEC, Days, Login
import clock
import kit
from login_centre import PLAYERS_PER_SERVER
from rules.people import population, records, role_key

RANKINGS = 2, 11, 15, 17, 20, 23, 26, 29, 32, 33, 34, 35, 36, 37, 38, 43, 102
# What looks beside the requests with "Show" in their names, which need no fields, and what is asked for with some.
LOOKS = """AllStar_EightStrong AllStar_Rank_List AllStar_War_Info Club_Dice_Rank CrossMine_Honor Cross_AllStar_Arena_Update Get_ClimbInfo Get_ClimbRanking
    Get_Club_BossRanking Get_MainContestInfo Honor_Info Tumbling_TeamRank_ILR Update_AllStarList Update_Arenanew WarHighest_Enter WarHighest_Rank""".split()
ASKED = {"Show_Rank": {"rankType": RANKINGS}, "Self_Rank": {"rankType": RANKINGS}, "Show_CrossArena": {"rankType": (1, 2), "type": (1,)},
         "Show_CrossMine_Rank": {"rankType": (1, 2, 3, 4)}, "Cross_AllStar_Rank": {"rankType": (1, 2, 3)}, "Show_ActivityDetail": {"activityId": (436, 437, 452)},
         "Show_Caton_Data": {"type": range(1, 9)}, "Show_TreviInfo_List": {"type": (1, 2)}, "Tumbling_RoleRank_ILR": {"teamId": range(1, 5), "dayId": range(1, 4)},
         "Get_BossRanking": {"ranktype": (2,)}, "WorldBoss_Operate": {"opearteType": (1,)}, "Tower_History": {"towerId": (1, 20)}}
# By the record of a list: what its places go by.
POINTS = {
    "HeroRankInfo": "heroFightPower", "HeroCampRankInfo": "heroPoints", "ThunderGodRank": "fightPower", "LimitRecruitRankBean": "score", "BossRole": "hurt",
    "ChristmaRankInfo": "christmaNum", "ChristmaPartyRankInfo": "christmaNum", "ClimbRole": "star", "EquipOrnamentsRankInfo": "score",
    "ElisitcopyRankInfo": "checkpointIdNum", "TowerRankInfo": "towerId", "BossHurtRank": "hurt", "CatonRankInfo": "value", "CrossArenaRoleRankBean": "point",
    "CrossPlaneRankNData": "score", "CrossRecruitRoleRankBean": "score", "LadderMatchRank": "integral", "TreviRankBean": "treviNum",
    "TumblingRoleRankData": "power", "WarhighestRankBean": "score", "WorldBossRankInfo": "hurt", "ArenanewRankInfo": "point"}
BY_TYPE = {2: "lv", 20: "fightPower", 32: "fightPower"}  # the same of a RankInfo, which otherwise has stars
ONE_THING = {"Get_ClimbRanking": "Show_Rank 11", "Show_CrossRecruit_ServerRankInfo": "Show_CrossRecruit_Info", "Show_Rank 32": "Show_Rank 20"}  # in two lists
ACROSS = ("Get_Club_BossRanking", "Cross_AllStar", "Honor_Info", "Show_CrossArena 1", "Show_CrossMine", "Show_CrossPlane", "Show_CrossRecruit_Server",
          "Show_Ladder", "Show_Server_Christma", "Show_TreviInfo_List")  # lists of all servers
# What isn't the player's own there, but that of his club or of another team.
OTHERS = {"Show_CrossMine": ("server", "server_name"), "Show_CrossPlane": ("power",), "Show_CrossArena": ("power",), "Honor_Info": ("power",)}
TOTALS = "num", "globalTreviNum", "serverChristmaNum"  # of what all have together, of whom some are listed beside it
HEADERS = "myRank", "rank", "myArenaRank", "myRankInfo", "limitRecruitMyRankInfoBean"  # where the player's own place stands
# Lists that may be the same a day later, as somebody seldom gets further, and for longer: what tells of the past, and who awaits the player.
SLOW = ("Get_ClimbRanking", "Honor_Info", "Rank_Info_Show", "Self_Rank", "Show_ActivityDetail", "Show_Arenanew", "Show_Club_Boss_Rank",
        "Show_CrossMine_Info", "Show_CrossMine_Rank", "Show_Rank")
STAY = ("Self_Rank", "Show_Ladder_Match_Info", "Show_Server_Christma", "Show_TreviInfo_List 2", "Tower_History",
        "Show_TurnTable personRecordList",
        "Get_MainContestInfo", "Rank_Info_Show", "Show_Rank 43")  # and where the best are seldom beaten
OTHER_SERVER = 2
LOOKS_EVERY = 1 if "TEST_LONG" in os.environ else 3  # days


def looks():
    """(name, fields) of the requests."""
    for name in sorted(each.removeprefix("CG_") for each in kit.RULES):
        fields = {field.name for field in CODEC.lists.layout(CODEC.lists.requests[f"CG_{name}"])} - {"optionalData", "transactionId"}
        if name in ASKED or name in LOOKS or "Show" in name and not fields:
            asked = ASKED.get(name, {})
            yield from ((f"CG_{name}", dict(zip(asked, values))) for values in itertools.product(*asked.values()))


class List:
    """Players in an answer, in their order."""

    def __init__(self, turn, request, answer, field):
        self.request, self.answer, self.record, self.entries = request, answer, field.type, answer[field.name]
        self.means = {each.name: meaning for each, meaning in records.told(turn.lists, field.type, "person").items() if not each.is_record}
        key = next((name for name, meaning in self.means.items() if meaning == "key" and name in self.entries[0]), None)
        self.keys = [role_key(turn, entry[key]) for entry in self.entries] if key and "name" in self.means.values() else []
        points = POINTS.get(field.type) or BY_TYPE.get(answer.get("rankType"), "star")
        self.points = {key: entry[points] for key, entry in zip(self.keys, self.entries) if points in entry}
        places = [each.name for each in records.told(turn.lists, field.type, "ranking")]
        self.places = [entry[name] for entry in self.entries for name in places if name in entry]
        self.names_somebody = any("name" in name.lower() and isinstance(value, str) for name, value in self.entries[0].items())

    def header(self):
        """The player's place, if it stands beside the list."""
        for name in HEADERS:
            if name in self.answer:
                shown = self.answer[name]
                return shown if isinstance(shown, int) else next((shown[each] for each in ("rank", "rankIndex") if each in shown), None)

    def news(self, own):
        """What changes when the others do something: who stands where and his points, without what all lists tell of him. Of clubs and
        their like it is all but times."""
        if self.keys:
            return [(key, self.points.get(key)) for key in self.keys if key != own]
        return [{name: value for name, value in entry.items() if "time" not in name.lower()} for entry in self.entries]

    def told(self):
        for key, entry in zip(self.keys, self.entries):
            yield from ((key, meaning, entry[name]) for name, meaning in self.means.items() if name in entry and meaning != "key")


class OneWorldTest(Days):
    def sign_in(self, sample, server=0):
        self.start(sample)
        self.player = self.game.accounts.player(1001 + server * PLAYERS_PER_SERVER)
        self.ask("CG_Loading_Role")
        self.turn = kit.Turn(self.player, Login(self.game.centre, 1001, self.player))

    def look(self, wanted=""):
        """All lists of players that there are, or those of one request, by their requests."""
        return {name: found for name, found in self.lists(wanted).items() if found.keys}

    def lists(self, wanted=""):
        """The same with those of clubs, finds and gifts, which name somebody without his key."""
        lists = {}
        for name, fields in looks():
            if wanted not in name:
                continue
            for answer, values in self.ask(name, transactionId=1, **fields):
                CODEC.write(CODEC.lists.answers[answer], values or {})  # it can be sent
                for field in CODEC.lists.layout(CODEC.lists.answers[answer]):
                    if field.is_list and field.is_record and values and values.get(field.name):
                        found = List(self.turn, " ".join(map(str, [name.removeprefix("CG_"), *fields.values()])), values, field)
                        if found.keys or found.names_somebody:
                            lists[found.request, field.name] = found
        return lists

    def test_no_list_contradicts_another(self):
        for sample, server in ("keeper", 0), ("veteran", OTHER_SERVER), ("member", 0), ("reveller", 0):
            self.sign_in(sample, server)
            for days in 0, 3:
                self.pass_time(days * kit.DAY)
                self.ask("CG_Loading_Role")
                lists, known = self.look(), {}
                for found in lists.values():
                    with self.subTest(sample, days=days, request=found.request):
                        self.check(found, known)

    def check(self, found, known):
        """Against what other lists have told of the same players."""
        others = next((meanings for request, meanings in OTHERS.items() if found.request.startswith(request)), ())
        thing = ONE_THING.get(found.request, found.request)
        for key, meaning, value in [*found.told(), *((key, thing, points) for key, points in found.points.items())]:
            if meaning not in others:
                self.assertEqual(known.setdefault((key, meaning), value), value, (key, meaning))
        if not found.request.startswith(ACROSS):
            self.assertEqual([], [key for key in found.keys if not population.is_at_home(self.turn, key)])
        if found.places[:2] in ([1, 2], []) and found.points:
            self.check_places(found)

    def check_places(self, found):
        own, points = self.turn.fields("GC_Loading_Role", "roleInfoBean")["roleKey"], list(found.points.values())
        self.assertEqual(len(found.keys), len(set(found.keys)))
        self.assertEqual(sorted(points, reverse=True), points)
        in_order = found.places[:-1] if found.keys[-1] == own else found.places  # who isn't among the first may stand below them with his place
        self.assertEqual([*range(1, len(in_order) + 1)], in_order)
        for total in TOTALS:
            self.assertGreaterEqual(found.answer.get(total, sum(points)), sum(points))
        place = found.header()
        if found.request.startswith("Show_Rank"):
            place = dict(self.ask("CG_Self_Rank", rankType=found.answer["rankType"]))["GC_Self_Rank"]["rank"]
        if place is not None:
            self.assertTrue(place == found.keys.index(own) + 1 if own in found.keys else place <= 0 or place > len(found.keys), place)

    def test_the_others_get_further(self):
        self.sign_in("veteran")
        before = self.look("CG_Show_Rank")
        self.pass_time(14 * kit.DAY)
        after = self.look("CG_Show_Rank")
        for type in 11, 17, 26, 29, 33, 38, 43, 102:
            lists = [next(found for (request, _), found in each.items() if request == f"Show_Rank {type}") for each in (before, after)]
            self.assertLess(*(sum(found.points.values()) for found in lists), type)

    def test_no_list_stands_still(self):
        """Whether somebody looks at it or not."""
        for sample in "leader", "reveller":
            self.sign_in(sample)
            own, before, passed = self.turn.fields("GC_Loading_Role", "roleInfoBean")["roleKey"], {}, 0
            for day in 0, 1, 7, 30:
                self.pass_time((day - passed) * kit.DAY)
                self.ask("CG_Loading_Role")
                self.ask("CG_Sys_GetTime")
                news = {name: found.news(own) for name, found in self.lists().items()}
                for (request, field), told in news.items():
                    if not f"{request} {field}".startswith(STAY) and (day - passed > 1 or not request.startswith(SLOW)):
                        with self.subTest(sample, day=day, request=request, field=field):
                            self.assertNotEqual(before.get((request, field)), told)
                before, passed = news, day

    def test_a_letter_tells_the_place_that_was_last_shown(self):
        self.sign_in("reveller")
        races = sorted((each for each in self.player.state["activities"].values() if each["type"] in (473, 436)), key=lambda race: race["endTime"])
        for race in races:
            self.pass_time(race["endTime"] - kit.now() - kit.MINUTE)
            place = dict(self.ask("CG_Show_CrossRecruit_Info"))["GC_Show_CrossRecruit_Info"]["myArenaRank"]["rank"] if race["type"] == 473 else \
                dict(self.ask("CG_Self_Rank", rankType=2))["GC_Self_Rank"]["rank"]
            self.pass_time(2 * kit.MINUTE)
            self.ask("CG_Sys_GetTime")
            letters = self.player.answers["GC_Get_Email_List"]["getEmailList"]
            title = "function_recruiting_race" if race["type"] == 473 else "function_level_race"
            self.assertIn([str(place)], [each["contentParamList"] for each in letters if each["title"] == title])

    def play(self):
        """What a day brings to somebody who knows his way."""
        self.ask("CG_War_Sweeps", waveId=10101, num=1)
        self.ask("CG_Fight_Year_World_Boss")
        self.ask("CG_Trevi_do", num=1)
        self.ask("CG_Tumbling_Choose_Team_ILR")
        self.ask("CG_Tumbling_Draw_ILR", count=1)

    def test_looking_is_free(self):
        titles = []
        for looks in False, True:
            clock.ahead = 0
            self.sign_in("reveller")
            self.ask("CG_Get_MainContestInfo")  # his tournament begins now
            for day in range(9):
                self.play()
                if looks and day % LOOKS_EVERY == 0:
                    self.look()
                self.pass_time(kit.DAY)
                self.ask("CG_Loading_Role")
                self.ask("CG_Sys_GetTime")
            letters = self.player.answers["GC_Get_Email_List"]["getEmailList"]
            titles.append({each["title"] for each in letters if not each["title"].startswith("club_war")})
        self.assertEqual(*titles)


if __name__ == "__main__":
    unittest.main()
