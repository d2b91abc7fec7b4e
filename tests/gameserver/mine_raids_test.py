"""The mine raids, and the mining war, which is another mode."""
import unittest
from unittest import mock

from fixtures import Days
import clock
import kit
from game import Login
from rules import formation, heroes, mine_raids, mines
from rules.mines import ACCEPT, ALL_PLACES_TAKEN, EVENT_EVERY, EVENTS, REFUSE, ROB, SEIZE
from rules.people import line_ups, who


class MineRaidsTest(Days):
    def setUp(self):
        super().setUp()
        self.enterContext(mock.patch.object(mines, "WANT_THE_MINE", 10 ** 9))  # nobody does, unless a test says so

    def last_letter(self):
        letter = self.player.answers["GC_Get_Email_List"]["getEmailList"][0]
        return letter["content"], letter["createtime"] // 1000, letter["contentParamList"]

    def test_whoever_the_player_helps_keeps_the_mine(self):
        self.from_noon_on()
        mine = dict(self.ask("CG_Tab_Data", tab=1, areaId=1))["GC_Tab_Data"]["mineList"][0]
        self.assertIn("GC_Mine_Help", dict(self.ask("CG_Mine_Help", mineId=mine["mineId"])))
        self.pass_time(8 * kit.HOUR)  # all others have changed places by then
        self.assertEqual(mine["uid"], dict(self.ask("CG_Mine_Data", mineId=mine["mineId"]))["GC_Mine_Data"].get("uid"))

    def test_a_helper_adds_to_what_is_dug_from_then_on(self):
        self.player.state["mine_raids"]["own"] = {}
        first = lambda: dict(self.ask("CG_Tab_Data", tab=1, areaId=1))["GC_Tab_Data"]["mineList"][0]
        before = first()
        self.assertTrue(self.granted("CG_Mine_Help", mineId=before["mineId"]))
        self.assertEqual((before["outPut"], before["helped"] + 1), (first()["outPut"], first()["helped"]))

    def test_nobody_is_in_two_mines_of_an_area(self):
        self.player.state["mine_raids"].update(own={}, attacked=False)
        for shift in range(3):
            if shift == 1:  # somebody who has a mine takes the player's
                miner = dict(self.ask("CG_Tab_Data", tab=2, areaId=1))["GC_Tab_Data"]["mineList"][0]["uid"]
                with mock.patch.object(mine_raids.replays, "challenge", return_value={"id": 1, "won": True}), \
                        mock.patch.object(mine_raids, "foes", return_value=[miner]):
                    self.occupy(mine_raids.mines()[0].ID)
                    self.player.state["mine_raids"]["own"]["1"]["since"] -= (mine_raids.CALM + 1) * kit.HOUR
                    self.ask("CG_Tab_Data", tab=1, areaId=1)
                self.assertEqual({}, self.player.state["mine_raids"]["own"])
            for area in 1, 2:
                seen = []
                for tab in range(1, 7):
                    for mine in dict(self.ask("CG_Tab_Data", tab=tab, areaId=area))["GC_Tab_Data"]["mineList"]:
                        shown = dict(self.ask("CG_Mine_Data", mineId=mine["mineId"]))["GC_Mine_Data"]
                        seen += [shown["uid"], *(helper["uid"] for helper in shown["helperList"])]
                self.assertGreater(len(seen), 16)
                self.assertEqual(len(seen), len(set(seen)))
            self.pass_time(mine_raids.SHIFT)

    def test_only_a_mine_that_the_player_holds_is_wanted(self):
        def news():
            self.ask("CG_Tab_Data", tab=1, areaId=1)
            return [each["status"] for each in dict(self.ask("CG_Mine_LogData", type=1))["GC_Mine_MyLog"]["logList"]]

        self.player.state["mine_raids"]["own"] = {}
        self.assertEqual([], news())
        page = dict(self.ask("CG_Tab_Data", tab=1, areaId=1))["GC_Tab_Data"]["mineList"]
        free = next(row.ID for row in mine_raids.mines() if row.ID not in [mine["mineId"] for mine in page])
        self.assertTrue(self.granted("CG_Mine_Occupy", mineId=free))
        self.enterContext(mock.patch.object(line_ups, "weakened", lambda team, by: [hero | {"hp": hero["hp"] * 100} for hero in team]))
        for hours, risk, attacks in (5, 1, 0), (2, 1, 1), (4, 1, 1), (2, 1, 2), (8, 0, 2):  # the player keeps his mine
            self.enterContext(mock.patch.object(mine_raids, "RISK", risk))
            self.pass_time(hours * kit.HOUR)
            for _ in range(3):
                self.assertEqual(attacks, news().count(mine_raids.ATTACKED), hours)

    def test_a_helper_goes_home_with_his_ore_in_three_ways(self):
        self.from_noon_on()  # the next day brings other letters
        self.enterContext(mock.patch.object(mine_raids, "PARTING", 1))
        told = {}
        for minutes in range(20):  # what happens follows from the moment at which he came
            clock.ahead = minutes / 60
            self.start("veteran")
            self.ask("CG_Loading_Role")
            held = dict(self.ask("CG_Tab_Data", tab=1, areaId=1))["GC_Tab_Data"]["mineList"][0]
            self.player.state["mine_raids"].update(own={}, news=[])
            self.assertTrue(self.granted("CG_Mine_Help", mineId=held["mineId"]))
            purse = self.player.answers["GC_Loading_Role"]["roleResBean"]
            ore = purse["mineral"]
            self.pass_time(9 * kit.HOUR)
            self.stay()
            state = self.player.state["mine_raids"]
            (news,), holder = state["news"], state["holders"].get(str(held["mineId"]), {}).get("key")
            self.assertEqual(({}, mine_raids.HELPER), (state["own"], news["type"]))
            self.assertTrue(0 < news["income"] == purse["mineral"] - ore)
            content, written, values = self.last_letter()
            self.assertEqual((mine_raids.PARTED[news["status"]], news["createTime"]), (content, written), "the moment at which he had to go")
            self.assertIn(f"{news['income']:,}", values)
            told[news["status"]] = (news["handelUid"] == held["uid"], holder == held["uid"], holder == news["handelUid"])
            if len(told) == 3:
                break
        self.assertEqual({mine_raids.SENT_AWAY, mine_raids.LEFT, mine_raids.ATTACKED}, set(told))
        self.assertFalse(told[mine_raids.ATTACKED][0], "somebody else drove the owner out")

    def test_a_lost_mine_is_taken_back_once_and_without_a_fight_if_it_is_free(self):
        id = mine_raids.mines()[0].ID
        self.ask("CG_Tab_Data", tab=1, areaId=1)
        self.enterContext(mock.patch.object(mine_raids.replays, "challenge", return_value={"id": 1, "won": True}))
        self.enterContext(mock.patch.object(mine_raids.replays, "outcome", return_value=[]))
        for is_free in False, True:
            self.occupy(id)
            state, purse = self.player.state["mine_raids"], self.player.answers["GC_Loading_Role"]["roleResBean"]
            state.update(attacked=False)
            state["own"]["1"]["since"] -= (mine_raids.CALM + 1) * kit.HOUR
            news = dict(self.ask("CG_Mine_LogData", type=1))["GC_Mine_MyLog"]["logList"]
            lost = next(each for each in news if each["status"] == mine_raids.ATTACKED)
            robber, (content, written, values) = lost["handelUid"], self.last_letter()
            self.assertEqual(("Raids_LostMail", lost["createTime"]), (content, written))
            self.assertEqual([lost["handelName"], f"{lost['loot']:,}", f"{lost['income']:,}"], [values[at] for at in (3, 4, 6)])
            if is_free:
                del state["holders"][str(id)]
            ore = purse["mineral"]
            answers = dict(self.ask("CG_Mine_BeatBack", mineId=id, uid=robber))
            self.assertEqual(is_free, "GC_Mine_Occupy" in answers)
            self.assertEqual(not is_free, purse["mineral"] > ore, "what the robber has dug")
            self.assertEqual(id, state["own"].pop("1")["mine"])
            self.assertFalse(self.granted("CG_Mine_BeatBack", mineId=id, uid=robber))

    def test_whoever_has_stayed_long_defends_his_mine_as_weakly_as_it_says(self):
        self.ask("CG_Loading_Role")
        self.player.state["mine_raids"]["own"] = {"2": {"mine": 2013, "since": kit.now() - 10 * kit.HOUR, "type": 1, "hours": 24, "calm": 9}}
        self.ask("CG_Tab_Data", tab=1, areaId=1)
        attack = self.player.state["reports"]["kept"][-1]
        fresh = {hero["key"]: hero["fightPower"] for hero in self.player.answers["GC_HeroDetailedList_Show"]["showHeroDetailedList"]}
        left = 10_000 - kit.table("produceTemplateVO")[9].fatigue
        self.assertEqual(sum(fresh[hero["key"]] for hero in attack["teams"]["right"]) * left // 10_000, line_ups.power(attack["teams"]["right"]))

    def test_the_ore_of_a_shift_comes_home_by_itself(self):
        self.enterContext(mock.patch.object(mine_raids, "RISK", 0))
        self.ask("CG_Tab_Data", tab=1, areaId=1)
        self.occupy(mine_raids.mines()[0].ID)
        self.operate(mines.REFRESH)
        state = self.player.state["mines"]
        free = next(mine for mine in mines.all_spots() if str(mine) not in state["holders"] and mine != state["own"])
        self.assertTrue(self.granted("CG_Mineral_Operate", operateStatus=SEIZE, mineralId=free, mineralMapId=1, param=""))
        self.pass_time((mine_raids.MOST_HOURS + 1) * kit.HOUR)
        purse = self.player.answers["GC_Loading_Role"]["roleResBean"]
        ore, told = purse["mineral"], lambda: [self.letters(mode) for mode in ("function_mine_raids", "function_mines")]
        before = told()
        self.stay()
        self.assertEqual([letters + 1 for letters in before], told())
        self.assertEqual((0, {}), (state["own"], self.player.state["mine_raids"]["own"]))
        self.assertGreater(purse["mineral"], ore)

    def rich_mines(self, id, start, end):
        """Of the two events that make the mines rich, this one runs, and the other is over."""
        self.start("reveller")
        self.ask("CG_Loading_Role")
        for each in "450", "4500":
            runs = each == id
            self.player.state["activities"][each].update(
                startTime=start if runs else kit.now() - 9 * kit.DAY, endTime=end if runs else kit.now() - 8 * kit.DAY, renews=False)

    def test_an_event_adds_half_to_the_output_of_its_time(self):
        self.enterContext(mock.patch.object(mines, "be_attacked"))
        for event in "450", "4500":  # one is among the limited entries, the other among the city's events
            self.check_event_of_mines(event)

    def check_event_of_mines(self, id):
        dug = []
        for begins, ends in (0, 0), (0, 4), (0, 1), (1, 4):  # in hours; it is looked at after two
            self.rich_mines(id, kit.now() + begins * kit.HOUR - mines.ANNOUNCED, kit.now() + ends * kit.HOUR)
            self.player.state.setdefault("mines", {}).update(
                own=12, since=kit.now(), paid=kit.now(), earned=0, helpers=[], applicants=[])
            self.pass_time(2 * kit.HOUR)
            self.stay()
            dug.append(self.player.state["mines"]["earned"])
        self.assertGreater(dug[0], 0)
        self.assertEqual([dug[0] * quarters // 4 for quarters in (4, 6, 5, 5)], dug)

    def test_rich_mines_are_so_in_the_raids_too_once_that_has_begun(self):
        self.enterContext(mock.patch.object(mine_raids, "RISK", 0))
        found = []
        for begun in mines.ANNOUNCED, 0:
            self.rich_mines("4500", kit.now() - begun, kit.now() + kit.DAY)
            self.ask("CG_Tab_Data", tab=1, areaId=1)
            self.player.state["mine_raids"].update(attacked=True)
            self.occupy(mine_raids.mines()[0].ID)
            self.pass_time(50 * kit.MINUTE)
            shown = dict(self.ask("CG_Mine_Data", mineId=mine_raids.mines()[0].ID))["GC_Mine_Data"]["outPut"]
            entry = dict(self.ask("CG_Show_ActivityDetail", activityId=4500))["GC_Show_ActivityDetail"]["activityItemBeanList"][0]
            found.append((dict(self.ask("CG_Tab_Data", tab=1, areaId=1))["GC_Tab_Data"]["addition"], shown, int(entry["param"].split("|")[2])))
        (share, rich, _), (none, plain, wait) = found
        self.assertEqual((5000, 0, plain * 3 // 2, mines.ANNOUNCED - 50 * kit.MINUTE), (share, none, rich, wait))

    def occupy(self, id):
        self.player.state["mine_raids"]["own"] = {}
        self.player.state["mine_raids"]["holders"].pop(str(id), None)
        self.assertTrue(self.granted("CG_Mine_Occupy", mineId=id))

    def test_a_shift_of_one_hour_can_be_chosen_for_two(self):
        self.ask("CG_Tab_Data", tab=1, areaId=1)
        id = mine_raids.mines()[0].ID
        for stayed, granted in (0.5, True), (1.5, True), (2.5, False):
            self.occupy(id)
            self.pass_time(stayed * kit.HOUR)
            self.assertEqual(granted, self.granted("CG_Mine_SetTime", mineId=id, time=1), stayed)
            self.assertEqual(stayed == 1.5, not self.player.state["mine_raids"]["own"], stayed)

    def test_the_club_adds_to_the_ore_while_its_members_dig_on_the_page(self):
        def ore(member):
            self.start("leader")
            self.ask("CG_Loading_Role")
            self.ask("CG_Tab_Data", tab=1, areaId=1)
            first, second = (row.ID for row in mine_raids.mines()[:2])
            holders = self.player.state["mine_raids"]["holders"]
            holders.clear()
            self.player.state["mine_raids"]["attacked"] = True
            if member:
                holders[str(second)] = {"key": self.player.state["club"]["members"][0]["uid"], "since": kit.now(), "helpers": 0}
            self.occupy(first)
            self.ask("CG_Tab_Data", tab=1, areaId=1)
            self.pass_time(50 * kit.MINUTE)
            earned = dict(self.ask("CG_Mine_Data", mineId=first))["GC_Mine_Data"]["outPut"]
            holders.clear()  # what was earned stays
            self.assertEqual(earned, dict(self.ask("CG_Mine_Data", mineId=first))["GC_Mine_Data"]["outPut"])
            return earned

        self.assertEqual(ore(False) * 105 // 100, ore(True))

    def test_a_helper_who_is_sent_away_leaves_what_he_has_dug(self):
        id = mine_raids.mines()[0].ID
        look = lambda: dict(self.ask("CG_Mine_Data", mineId=id))["GC_Mine_Data"]
        self.ask("CG_Tab_Data", tab=1, areaId=1)
        self.player.state["mine_raids"].update(attacked=True)
        self.occupy(id)
        self.pass_time(kit.HOUR - kit.MINUTE)
        alone = look()["outPut"]
        self.pass_time(2 * kit.MINUTE)
        self.assertLess(look()["outPut"], alone * 1.05)  # who has just come has dug nothing yet
        self.pass_time(4 * kit.HOUR)
        before = look()
        for left in 2, 1, 0:
            self.assertTrue(self.granted("CG_Mine_Kick", mineId=id, uid=look()["helperList"][0]["uid"]))
            self.assertEqual((before["outPut"], left), (look()["outPut"], len(look()["helperList"])))

    def power_met(self, name, **fields):
        return sum(hero["fightCap"] for hero in dict(self.ask(name, **fields))["GC_PVP_Battle"]["enemyHeroList"])

    def test_whoever_has_held_a_mine_for_long_fights_as_weakly_as_it_says(self):
        mines = dict(self.ask("CG_Tab_Data", tab=1, areaId=1))["GC_Tab_Data"]["mineList"]
        longest = max(mines, key=lambda mine: mine["time"])
        tired = kit.table("produceTemplateVO")[longest["time"] // 3600 + 1].fatigue
        self.assertGreater(tired, 0)
        self.assertEqual(longest["fightPower"] * (10_000 - tired) // 10_000, self.power_met("CG_Mine_Loot", mineId=longest["mineId"]))

    def test_whoever_holds_a_mine_in_the_mining_war_fights_as_weakly_as_the_map_says(self):
        page = dict(self.ask("CG_Mineral_Operate", operateStatus=0, mineralMapId=1))["GC_MineralMap_Init"]["MineralMapBeanList"]["MineralList"]
        held = max(page, key=lambda mine: mine["lootGold"])  # what can be robbed grows with the time that he is there
        answers = dict(self.ask("CG_Mineral_Operate", operateStatus=ROB, mineralMapId=1, mineralId=held["ID"], heroKeys=[]))
        self.assertEqual(held["mainMineralMaster"]["fight"], sum(hero["fightCap"] for hero in answers["GC_PVP_Battle"]["enemyHeroList"]))
        self.assertIn("GC_DailyTask_Info", answers)  # the day's battles

    def test_each_page_of_the_mining_war_is_harder_than_the_one_before(self):
        self.ask("CG_Loading_Role")
        self.operate()
        turn = kit.Turn(self.player, Login(self.game.centre, self.player.uid, self.player))
        shares = {int(mine): who(turn, key).power / formation.power(turn) for mine, key in self.player.state["mines"]["holders"].items()}
        for row in mines.maps():
            held = [share for mine, share in shares.items() if mine in mines.spots(row)]
            self.assertTrue(held)
            for share in held:
                self.assertAlmostEqual(mines.HOLDERS[row.mapID] / 100, share, delta=0.15, msg=row.ID)

    def operate(self, status=0, mine=0, param=""):
        return dict(self.ask("CG_Mineral_Operate", operateStatus=status, mineralMapId=1, mineralId=mine, param=param))["GC_MineralMap_Init"]

    def free_mine(self):
        """With room for one helper."""
        return next(mine["ID"] for mine in self.operate()["MineralMapBeanList"]["MineralList"]
                    if not mine["getOutTime"] and mines.kind(mine["ID"]).accessoryMineralCount == 1)

    def test_whoever_applies_for_a_taken_place_waits_until_it_is_free(self):
        mine = self.operate(SEIZE, self.free_mine())["MyMineralBean"]
        applicants = [str(each["roleId"]) for each in mine["MineralApplyBean"]]
        places = kit.table("MineralTemplateVO")[mine["templateId"]].accessoryMineralCount
        self.player.state["mines"]["helpers"] = [int(applicants[1])] * (places - 1)  # one place is left
        self.operate(ACCEPT, param=applicants[0])
        refusal = self.ask("CG_Mineral_Operate", operateStatus=ACCEPT, mineralMapId=1, param=applicants[1])
        self.assertEqual([ALL_PLACES_TAKEN], [values["feedback"] for _, values in refusal])
        self.assertEqual(applicants[1:], [str(each["roleId"]) for each in self.operate()["MyMineralBean"]["MineralApplyBean"]])
        self.assertEqual([], self.operate(REFUSE, param=applicants[1])["MyMineralBean"]["MineralApplyBean"])

    def test_each_event_below_ground_has_its_name_while_it_lasts(self):
        events = kit.table("MineralWorldTemplateVO").rows
        self.pass_time(EVENT_EVERY - kit.now() % EVENT_EVERY + 5 * kit.MINUTE)
        names = set()
        for _ in range(EVENTS):
            page = self.operate()
            self.assertGreater(page["endFreezeTime"], 0)
            names.add(max(row.ID for row in events if row.updateTime <= page["worldRunTime"]))
            self.pass_time(EVENT_EVERY)
        self.assertEqual({row.ID for row in events}, names)

    def test_a_helper_in_the_mining_war_brings_what_the_mine_promises(self):
        self.enterContext(mock.patch.object(mines, "FIRST_ATTACK", mines.SHIFT + 1))

        def work(*helpers, looks=1):
            clock.ahead = 0  # the free mines change with the hours, and bring different ore
            self.start("veteran")
            applicants = self.operate(SEIZE, self.free_mine())["MyMineralBean"]["MineralApplyBean"]
            for place in helpers:
                self.operate(ACCEPT, param=str(applicants[place]["roleId"]))
            for _ in range(looks):
                self.pass_time(5 * kit.HOUR / looks)
                ore = self.operate()["MyMineralBean"]["mainMineralMaster"]["receieveGold"]
            return ore

        self.assertEqual(work() * 11 // 10, work(0))
        self.assertEqual(work(0), work(0, looks=29), "looking often breaks nothing off")

    def test_a_login_tells_whoever_works_in_a_mine_how_long(self):
        def told():
            return [mine["MyMineralBean"].get("getOutTime") for name, mine in self.ask("CG_Loading_Role") if name == "GC_MineralMap_Init"]

        self.assertEqual([], told())
        self.operate(SEIZE, self.free_mine())
        self.pass_time(kit.HOUR)
        self.assertAlmostEqual(mines.SHIFT - kit.HOUR, told()[0], delta=kit.MINUTE)

    def test_the_login_tells_of_what_has_become_of_the_players_mines(self):
        """A client first asks for the time, and only then for what the player has."""
        self.operate(SEIZE, self.free_mine())
        held = dict(self.ask("CG_Tab_Data", tab=1, areaId=1))["GC_Tab_Data"]["mineList"][0]
        self.player.state["mine_raids"].update(own={}, news=[])
        self.assertTrue(self.granted("CG_Mine_Help", mineId=held["mineId"]))
        before = {title: self.letters(title) for title in ("function_mines", "function_mine_raids")}
        ore = self.belongings()["mineral"]
        self.pass_time(25 * kit.HOUR)
        self.assertNotIn("GC_Update_RoleRes", [name for name, _ in self.ask("CG_Sys_GetTime")])
        for title, count in before.items():
            self.assertEqual(count + 1, self.letters(title), title)
        self.assertLess(ore, self.login("GC_Loading_Role")["roleResBean"]["mineral"])

    @staticmethod
    def defence(strength):
        """Whoever is weak is alone, too."""
        return mock.patch.object(line_ups, "weakened", lambda team, by: [
            hero | {name: int(hero[name] * strength) for name in ("hp", "attack")} for hero in (team if strength > 1 else team[-1:])])

    def robberies(self):
        return [report for report in self.player.state["reports"]["kept"] if "attacker" in report]

    def test_the_defence_team_stands_in_the_players_mine_and_tires_there(self):
        team, REPORTS = [5002, 5001], 8
        self.operate(SEIZE, self.free_mine())
        self.ask("CG_Change_Battle_Array", battleType=101, heroKeys=team)
        self.pass_time(10 * kit.HOUR)
        self.ask("CG_Mineral_Operate", operateStatus=REPORTS, mineralMapId=1)
        first, *_, last = [report["teams"]["right"] for report in self.robberies()]
        self.assertEqual([team, team], [[hero["key"] for hero in each] for each in (first, last)])
        self.assertEqual(line_ups.power(first) * 76 // 100, line_ups.power(last), "3% for each of eight hours")

    def test_whoever_has_guarded_a_mine_is_free_once_it_is_left(self):
        turn = kit.Turn(self.player, None)
        guard = next(hero["key"] for hero in heroes.owned(turn) if not heroes.has_to_stay(turn, hero))
        for has_mine, frees in (True, [False, True]), (False, [True, False]):  # without one, it is a team from before
            if has_mine:
                self.operate(SEIZE, self.free_mine())
            self.ask("CG_Change_Battle_Array", battleType=101, heroKeys=[guard])
            for hours, is_freed in zip((1, 12), frees):
                self.pass_time(hours * kit.HOUR)
                self.assertEqual(is_freed, ("GC_Init_Battle_Array", {"battleType": 101, "heroKeys": []}) in self.stay())
            turn = kit.Turn(self.player, None)
            self.assertFalse(heroes.has_to_stay(turn, heroes.find(turn, guard)))

    def test_what_robbers_carry_off_is_missing_from_the_next_loads(self):
        for strength, is_robbed in (100, False), (0.01, True):
            self.start("veteran")
            mine = self.operate(SEIZE, self.free_mine())["MyMineralBean"]["ID"]
            with self.defence(strength):
                self.pass_time(10 * kit.HOUR)
                earned = self.operate()["MyMineralBean"]["mainMineralMaster"]["receieveGold"]
            lost = [report["ore"] for report in self.robberies()]
            self.assertEqual([is_robbed] * 3, [ore > 0 for ore in lost])
            self.assertEqual(mines.output(mine) * 10, earned + sum(lost))

    def test_whoever_wants_the_mine_itself_takes_it_from_a_weak_player(self):
        self.from_noon_on()
        def news():
            return [each["status"] for each in dict(self.ask("CG_Mineral_Operate", operateStatus=mines.REPORTS, mineralMapId=1))["GC_Role_Fight_Data"]["roleFightBeanList"]]

        self.enterContext(mock.patch.object(mines, "WANT_THE_MINE", 1))
        for strength, told in (100, [mines.WANTED] * 3), (0.01, [mines.TOOK]):
            clock.ahead = 0
            self.start("leader")
            self.ask("CG_Loading_Role")
            mine, purse = self.operate(SEIZE, self.free_mine())["MyMineralBean"]["ID"], self.player.answers["GC_Loading_Role"]["roleResBean"]
            before = purse["mineral"]
            with self.defence(strength):
                self.pass_time(2 * kit.HOUR)  # the others stay where they are for longer
                self.operate()
                attacker = self.robberies()[0]["attacker"]
                shown = dict(self.ask("CG_Requset_Mineral_Data", roleKey=attacker))["GC_Requset_Mineral_Data"]["MyMineralBean"]
                self.pass_time(8 * kit.HOUR)
                self.assertEqual(told, news())
            letters = self.letters("function_mines")
            self.assertEqual(strength < 1, bool(letters))
            members = {each["uid"] for each in self.player.state["club"]["members"]}
            self.assertFalse(members & {report["attacker"] for report in self.robberies()})
        self.assertEqual(mines.output(mine), purse["mineral"] - before, "paid up to the moment at which he was driven out, an hour after he came")
        self.assertEqual((0, 1), (self.player.state["mines"]["own"], len(self.robberies())))
        self.assertEqual(("Mines_LostMail", self.robberies()[0]["time"] // 1000), self.last_letter()[:2])
        self.assertEqual((mine, attacker), (shown["ID"], shown["mainMineralMaster"]["roleId"]), "where the player can take his revenge")

    def test_whoever_came_at_night_is_found_for_a_day_or_until_he_is_driven_out(self):
        self.from_noon_on()

        def holds(key):
            mine = dict(self.ask("CG_Requset_Mineral_Data", roleKey=key))["GC_Requset_Mineral_Data"]["MyMineralBean"]
            return mine["mainMineralMaster"].get("roleId") == key and mines.kind(mine["ID"]).mineralType != mines.SPECIAL and mine["ID"]

        self.operate(SEIZE, self.free_mine())
        self.pass_time(12 * kit.HOUR)  # nobody looks until the morning
        self.stay()
        visitors = {report["attacker"] for report in self.robberies()}
        self.assertTrue(visitors)
        for hours in 0, 8, 2:  # the others change places again
            self.pass_time(hours * kit.HOUR)
            self.assertTrue(all(map(holds, visitors)), hours)
        avenged = visitors.pop()
        with mock.patch.object(mines.replays, "challenge", return_value={"won": True}), mock.patch.object(mines.replays, "outcome", return_value=[]):
            self.ask("CG_Mineral_Operate", operateStatus=SEIZE, mineralMapId=1, mineralId=holds(avenged), param=mines.HELD, heroKeys=[])
        self.assertFalse(holds(avenged))
        self.assertTrue(all(map(holds, visitors)))

    def test_the_last_page_has_other_mines_for_whoever_asks_for_them(self):
        def seen(page, param=""):
            answer = dict(self.ask("CG_Mineral_Operate", operateStatus=mines.REFRESH, mineralMapId=page, param=param))["GC_MineralMap_Init"]
            return answer["MineralMapBeanList"]["ID"]

        self.assertEqual([1, 1, 3, 4, 4, 5, 3, 4], [seen(page, param) for page, param in [
            (1, ""), (1, mines.OTHERS), (3, ""), (3, mines.OTHERS), (3, ""), (3, mines.OTHERS), (3, mines.OTHERS), (3, mines.OTHERS)]])
        own = next(mine for mine in mines.spots(mines.maps()[3]) if str(mine) not in self.player.state["mines"]["holders"])
        self.operate(SEIZE, own)
        self.assertEqual([2, 4, 5, 4], [seen(page, param) for page, param in ((2, ""), (3, ""), (3, mines.OTHERS), (0, ""))], "his own is there")

    def test_what_comes_of_an_attack_does_not_depend_on_the_second(self):
        ends = set()
        for seconds in range(5, 60, 9):
            clock.ahead = seconds / 3600
            self.start("reveller")
            self.ask("CG_Loading_Role")
            self.pass_time(5 * kit.HOUR)
            self.stay()
            attacks = [(report["attacker"], report["won"], report["ore"]) for report in self.player.state["reports"]["kept"] if "attacker" in report]
            self.assertEqual(2, len(attacks))
            ends.add(tuple(attacks))
        self.assertEqual(1, len(ends))

    def test_a_shift_comes_out_the_same_however_often_the_player_looks(self):
        self.enterContext(mock.patch.object(mines, "WANT_THE_MINE", 2))
        ore = []
        for looks in 1, 12:
            clock.ahead = 0
            self.start("veteran")
            self.operate(SEIZE, self.free_mine())
            for _ in range(looks):
                self.pass_time(12 * kit.HOUR / looks)
                self.stay()
            ore.append((self.player.state["mines"]["earned"], [report["won"] for report in self.robberies()]))
        self.assertEqual(*ore)


if __name__ == "__main__":
    unittest.main()
