"""The players and answers that the server ships, and how it reads them."""
import json
import subprocess
import sys
import unittest
from unittest import mock

from fixtures import CODEC, SERVER, ShippedPlayer, SmallWorld
import clock
import kit
import services
from game_tables import table
from samples import Samples


class ShippedSamplesTest(unittest.TestCase):
    def test_every_player_and_every_answer_can_be_sent(self):
        samples = Samples(CODEC)
        for name in samples.players():
            login = samples.player(name)["login"]
            self.assertEqual((login[0], login[-1]), ("GC_Loading_Role", "GC_Enter_Game"))
        for name in {*CODEC.lists.answers, *samples.answers}:
            samples.answer(name)

    def test_no_two_things_of_a_list_share_a_key(self):
        def keys_twice(value):
            if isinstance(value, dict):
                return [twice for each in value.values() for twice in keys_twice(each)]
            if not isinstance(value, list):
                return []
            keys = [each["key"] for each in value if isinstance(each, dict) and "key" in each]
            return [key for key in set(keys) if keys.count(key) > 1] + [twice for each in value for twice in keys_twice(each)]

        samples = Samples(CODEC)
        self.assertEqual([], [twice for name in samples.players() for twice in keys_twice(samples.player(name)["answers"])])

    def test_everybody_has_the_points_of_his_vip_level(self):
        levels = {row.vipLv: row.vipIntegral for row in table("VipTemplateVO").rows}
        for name in Samples(CODEC).players():
            role = Samples(CODEC).player(name)["answers"]["GC_Loading_Role"]["roleInfoBean"]
            level, points = role.get("vipLv", 0), role.get("vipIntegral", 0)
            self.assertEqual(level, max(each for each, least in levels.items() if least <= points), name)

    def test_all_that_neighbours_say_can_be_translated(self):
        state = Samples(CODEC).player("keeper")["state"]
        said = [text.removeprefix("[hero] ").removeprefix("[gear] ") for _, text in state["sayings"]["talk"] + state["sayings"]["replies"]]
        said += state["sayings"]["clubTalk"] + [line["text"] for line in state["chat"]["room"]]
        for name in "leader", "member":
            said.append(Samples(CODEC).player(name)["answers"]["GC_Load_Club_Info"]["noticeInfo"]["affiche"])
        for language in "ar", "zh-CN":
            self.assertEqual([], [text for text in said if language not in services.TRANSLATIONS.get(text, {})])

    def test_the_server_ends_with_its_parent(self):
        for waits in ("print(server.stdout.readline().decode())", "pass"):  # also one that is killed at once
            parent = ("import os, subprocess, sys; server = subprocess.Popen([sys.executable, *sys.argv[1:], "
                      f"'--parent', str(os.getpid())], stdout=subprocess.PIPE); {waits}; os._exit(0)")
            # The server inherits the error stream, which is read to its end.
            subprocess.run([sys.executable, "-c", parent, SERVER, "--port", "0"],
                           stderr=subprocess.PIPE, timeout=60, check=True)


class SampleReportsTest(ShippedPlayer):
    def test_the_fights_that_samples_tell_of_can_be_watched(self):
        for name in ("veteran", "star2"):
            self.start(name)
            self.login("GC_Loading_Role")
            for report in self.player.state["reports"]["kept"]:
                with self.subTest(name, id=report["id"]):
                    self.assertTrue(self.granted("CG_PVP_Battle_Report", pvpType=0, pvpBattleId=report["id"]))


class AnswersTest(SmallWorld):
    def test_a_server_that_can_let_nobody_in_does_not_begin(self):
        with mock.patch.dict(kit.RULES), self.assertRaisesRegex(ValueError, "CG_Loading_Role"):
            del kit.RULES["CG_Loading_Role"]
            self.start()

    def test_topics_make_one_player_whose_login_is_not_made_up(self):
        self.assertEqual(self.purse(), (50, 7))
        login = self.ask("CG_Loading_Role")
        self.assertEqual(list(login), ["GC_Loading_Role", "GC_Get_Email_List"])
        self.assertEqual(login["GC_Get_Email_List"], {})

    def test_a_file_can_add_to_the_list_of_another(self):
        for name, field, ids in ("a.json", "+showItemBagList", (1001, 1002)), ("bag.json", "showItemBagList", (1003,)):
            self.write(f"players/ann/{name}", json.dumps({"answers": {"GC_Show_ItemBagInfo_List": {
                field: [{"itemId": id, "count": 5} for id in ids]}}}))
        self.start(1002)
        bag = self.player.answers["GC_Show_ItemBagInfo_List"]["showItemBagList"]
        self.assertEqual([1003, 1001, 1002], [entry["itemId"] for entry in bag])

    def test_a_login_opens_the_functions_of_the_level_that_are_not_withheld(self):
        rows = sorted(table("NewFunctionTemplateVO").rows, key=lambda row: row.openLv)
        first, withheld, last = rows[0], rows[1], rows[-1]
        self.write("players/ann/functions.json", json.dumps({
            "login": ["GC_Load_OpenFunction"], "state": {"withheldFunctions": {"some": [withheld.ID]}},
            "answers": {"GC_Loading_Role": {"roleInfoBean": {"lv": last.openLv - 1}}}}))
        self.start(1002)
        entries = self.ask("CG_Loading_Role")["GC_Load_OpenFunction"]["openFunctionList"]
        opened = [entry["openFunctionId"] for entry in entries]
        self.assertEqual([opened.count(row.ID) for row in (first, withheld, last)], [1, 0, 0])

    def test_answers_without_a_sample_are_filled_and_all_are_sent(self):
        with mock.patch.dict(kit.RULES, clear=True):
            answers = self.ask("CG_Get_BossRanking")
            self.assertEqual(list(answers), ["GC_Get_BossRoleRanking", "GC_Get_BossClubRanking"])
            roles = next(value for value in answers["GC_Get_BossRoleRanking"].values() if isinstance(value, list))
            self.assertEqual([role["ranking"] for role in roles[:3]], [1, 2, 3])
            self.assertGreater(roles[0]["hurt"], roles[1]["hurt"])
            self.assertNotEqual(roles[0]["nickname"], roles[1]["nickname"])
            self.assertEqual(self.ask("CG_Buy_MysteryShop", shopId=77), {"GC_Buy_MysteryShop": {"shopid": 77}})
            self.assertIn([], self.ask("CG_Get_BossRanking", "empty")["GC_Get_BossRoleRanking"].values())
            self.assertEqual(self.ask("CG_Get_BossRanking", "refuse"),
                             {"GC_Get_BossRoleRanking": {"feedback": kit.NOT_POSSIBLE}})

    def test_only_a_notice_of_rewards_does_not_repeat_the_type_that_was_asked_for(self):
        def answered(name):
            return CODEC.read(CODEC.lists.answers[name], self.game.message(name, {}, {"type": 3})[1])["type"]

        self.assertEqual((0, 3), (answered("GC_Sys_Reward"), answered("GC_Get_Club_Id")))

    def test_samples_have_times_and_lengths(self):
        self.assertEqual(self.samples.answer("GC_Show_MysteryShop")["freecdTime"], 1_800_000)  # what is left
        self.assertAlmostEqual(self.samples.answer("GC_Show_ActivityDetail")["endTime"], clock.now() + 30 * clock.MINUTE, delta=clock.MINUTE)
        self.assertEqual(len(self.samples.answer("GC_MysteryShop_List")["MysteryShopInfoList"]), 5)

    def test_an_answer_has_one_sample(self):
        self.write("answers/twin.json", '{"GC_MysteryShop_List": {}}')
        with self.assertRaisesRegex(ValueError, "twin.json: GC_MysteryShop_List is in shop.json"):
            Samples(CODEC, self.folder).answer("GC_Rename")

    def test_a_table_is_read_from_all_its_topics(self):
        self.write("tables/a/AccumulativePackTemplateVO.csv", "id,itemType1,number1\n1,2,30\n,,\n")
        self.write("tables/b/AccumulativePackTemplateVO.csv", "number2,id,itemType2,itemID2\n4,2,8,9\n")
        packs = table("AccumulativePackTemplateVO", self.folder / "tables")
        self.assertEqual([(row.id, row.rewards) for row in packs.rows], [(1, [(2, 0, 30)]), (2, [(8, 9, 4)])])


if __name__ == "__main__":
    unittest.main()
