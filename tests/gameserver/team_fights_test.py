"""Team fights: each kind is open on some days."""
import unittest

from fixtures import Days, changes
from game_tables import table
import kit
from rules import chat, team_fights


class TeamFightsTest(Days):
    def test_the_chat_invites_to_what_is_open_today_and_nothing_else_can_be_joined(self):
        levels = team_fights.levels()
        for _ in range(7):
            today = str(kit.weekday_of(kit.this_day()))
            with self.subTest(weekday=today):
                self.ask("CG_Show_Open_Level")
                line = self.player.state["chat"]["lines"][-1]
                self.assertIn(today, levels[line["giftKey"]].openWeek.split(","))
                self.ask("CG_Quick_Join_Team", teamId=line["giftKey"])
                leader = dict(self.ask("CG_Show_Team_Data"))["GC_Show_Team_Data"]["memberList"][0]
                self.assertIn(leader["name"], line.values())
                for level in 101, 201, 301:
                    self.assertEqual(today in levels[level].openWeek.split(","), self.granted("CG_Quick_Join_Team", teamId=level))
            self.pass_time(kit.DAY)

    def test_who_invites_others_reads_it_in_the_chat_and_invites_a_club_only_as_its_member(self):
        today = str(kit.weekday_of(kit.this_day()))
        level = next(row.id for row in team_fights.levels().rows if today in row.openWeek.split(","))
        hero = self.player.answers["GC_HeroDetailedList_Show"]["showHeroDetailedList"][0]["key"]
        self.ask("CG_Prepare_Team", modelId=level, teamId=0, heroKeyList=[hero])
        self.assertTrue(self.granted("CG_Invite_Team", type=team_fights.TEAM_CHANNEL))
        line = self.player.state["chat"]["lines"][-1]
        self.assertEqual((team_fights.TEAM_CHANNEL, str(level), level), (line["msgtype"], line["content"], line["giftKey"]))
        self.player.answers["GC_Loading_Role"]["roleInfoBean"]["clubId"] = 0
        self.assertFalse(self.granted("CG_Invite_Team", type=chat.CLUB))

    def test_a_team_goes_on_without_a_hero_who_is_used_up(self):
        today = str(kit.weekday_of(kit.this_day()))
        level = next(row.id for row in team_fights.levels().rows if today in row.openWeek.split(","))
        heroes = self.player.answers["GC_HeroDetailedList_Show"]["showHeroDetailedList"]
        first, second = [hero["key"] for hero in heroes[:2]]
        self.ask("CG_Prepare_Team", modelId=level, teamId=0, heroKeyList=[first, second])
        del heroes[0]
        team = dict(self.ask("CG_Show_Team_Data"))["GC_Show_Team_Data"]
        self.assertEqual([second], [hero["key"] for hero in team["memberList"][0]["heroList"]])

    def test_a_won_fight_brings_its_spoils_and_what_is_in_the_drawn_box(self):
        today = str(kit.weekday_of(kit.this_day()))
        level = next(row for row in team_fights.levels().rows if today in row.openWeek.split(","))
        hero = self.player.answers["GC_HeroDetailedList_Show"]["showHeroDetailedList"][0]["key"]
        self.ask("CG_Quick_Join_Team", teamId=level.id)
        self.ask("CG_Prepare_Team", modelId=level.id, teamId=1, heroKeyList=[hero])
        self.ask("CG_Check_Fight", waveId=level.battleId)
        before = self.belongings()
        result = dict(self.ask("CG_War_Report", warReportInfo={"waveId": level.battleId}, ep=1000))["GC_Fight_Result"]
        box, = (each["boxId"] for each in result["drawList"] if each["userId"] == result["userId"])
        gained = changes(before, self.belongings())
        self.start("veteran")
        kit.Turn(self.player, None).give_all([*team_fights.spoils(level.battleId), *table("giftTemplateVO")[box].rewards])
        self.assertEqual(changes(before, self.belongings()), gained)

    def test_a_fight_that_lasts_into_the_next_day_takes_none_of_its_draws(self):
        level = next(row for row in team_fights.levels().rows if team_fights.is_open_today(row.teamType))
        hero = self.player.answers["GC_HeroDetailedList_Show"]["showHeroDetailedList"][0]["key"]
        for hours, left in (0, 2), (24, 3):
            self.ask("CG_Quick_Join_Team", teamId=level.id)
            self.ask("CG_Prepare_Team", modelId=level.id, teamId=1, heroKeyList=[hero])
            self.ask("CG_Check_Fight", waveId=level.battleId)
            self.pass_time(hours * kit.HOUR)
            self.assertTrue(self.granted("CG_War_Report", warReportInfo={"waveId": level.battleId}, ep=1000))
            self.assertEqual(left, team_fights.draws_left(kit.Turn(self.player, None)))


if __name__ == "__main__":
    unittest.main()
