"""Soul stones and other gear that comes off with its hero."""
import unittest
from unittest import mock

from fixtures import ShippedPlayer
import kit
from game_tables import table
from kit import Kind
from rules import soul_gear_stones


class SoulGearTest(ShippedPlayer):
    HERO, WORN, LOCKED, LOOSE, OTHER = 5001, 8703, 8707, 8710, 8711  # keys of a hero and of soul stones

    def setUp(self):
        self.start("veteran")

    def stones(self):
        return {stone["yuhunKey"]: stone for stone in dict(self.ask("CG_Loading_Role"))["GC_Show_YuhunDetail"]["yuhunInfoBean"]}

    def test_what_is_worn_locked_or_named_twice_is_neither_sold_nor_used_up(self):
        before = self.stones()
        for keys in [self.WORN], [self.LOCKED], [self.LOOSE, self.LOOSE], [self.LOOSE, 1], []:
            self.ask("CG_Sell_Yuhun", yuHunIdList=keys)
            self.ask("CG_Strengthen_Yuhun", yuhunKey=self.OTHER, consumeYuhunKeyList=keys)
        self.assertEqual(self.stones(), before)
        self.ask("CG_Sell_Yuhun", yuHunIdList=[self.LOOSE])
        self.assertEqual(before.keys() - self.stones().keys(), {self.LOOSE})

    def test_a_full_bag_takes_no_stone_that_is_drawn(self):
        experience_stone, other = 51090, 51011
        for vip, held, granted in (0, 300, False), (0, 299, True), (10, 300, True):
            self.player.answers["GC_Loading_Role"]["roleInfoBean"]["vipLv"] = vip
            self.player.answers["GC_Show_YuhunDetail"]["yuhunInfoBean"] = [
                {"yuhunKey": 9000 + n, "yuhunCode": other if n < held else experience_stone} for n in range(held + 150)]
            self.assertEqual(granted, self.granted("CG_Draw_Yuhun", yuhunType=0, yuhunPos=0))

    def power(self):
        heroes = dict(self.ask("CG_Loading_Role"))["GC_HeroDetailedList_Show"]["showHeroDetailedList"]
        return next(hero["fightPower"] for hero in heroes if hero["key"] == self.HERO)

    def test_a_worn_stone_counts_for_the_power_at_once(self):
        before = self.power()
        answers = dict(self.ask("CG_Unsnatch_Yuhun", heroKey=self.HERO, yuhunKey=[self.WORN]))
        pushed = answers["GC_HeroDetailedList_Show"]["showHeroDetailedList"]
        self.assertEqual([hero["fightPower"] for hero in pushed], [self.power()])
        self.assertLess(self.power(), before)
        self.ask("CG_Dress_Yuhun", heroKey=self.HERO, yuhunKey=[self.WORN])
        self.assertEqual(self.power(), before)

    def test_two_stones_of_a_set_bring_its_attribute_once(self):
        THORN = 5
        stones = [{"yuhunCode": row.id} for row in table("SecStoneConfigureTemplateVO").where(typeID=THORN, starLv=3)]
        given = table("SecStoneTypeTemplateVO")[THORN].value
        self.assertEqual([0, given, given], [soul_gear_stones.bonus(stones[:count])["thorns"] for count in (1, 2, 4)])

    def test_a_day_shows_the_stones_of_its_sets(self):
        icons = {row.typeID: row.icon for row in table("SecStoneConfigureTemplateVO").rows}
        days = [row for row in table("elegyAutoWeekTemplateVO").rows if row.typeID]
        self.assertEqual([[icons[set] for set in day.typeID] for day in days], [list(day.ShowIcon) for day in days])

    def test_a_hero_fights_with_the_values_that_his_page_rounds_for_him(self):
        health, EMBER = 3, 51011
        for share, given in (540, 106), (550, 107):  # of 101 points, which make 106.45 and 106.56
            added = [{"attid": health, "atttype": 2, "attvalue": 101}, {"attid": health, "atttype": 1, "attvalue": share}]
            self.assertEqual(given, soul_gear_stones.bonus([{"yuhunCode": EMBER, "assistantAddAtt": added}])["hp"])

    def test_a_talent_improves_the_gear_that_is_worn(self):
        padded_lining, coat, short_candle = 2100, 31008, 1
        self.ask("CG_Dress_Equip", heroKey=self.HERO, equipKey=coat)
        before = self.power()
        self.ask("CG_Study_Talent", talentId=padded_lining, type=0)
        answers = dict(self.ask("CG_Speed_Study_Talent", talentId=padded_lining, useId=short_candle, useCount=1))
        self.assertIn("GC_HeroDetailedList_Show", answers)
        self.assertGreater(self.power(), before)

    def test_a_hero_who_leaves_gives_back_what_he_wears(self):
        from rules import heroes
        self.assertEqual(self.stones()[self.WORN]["heroKey"], self.HERO)
        leave = lambda game, request: heroes.remove(game, [heroes.find(game, self.HERO)]) or ()  # noqa: E731
        with mock.patch.dict(kit.RULES, CG_Update_Role=leave):
            self.ask("CG_Update_Role")
        self.assertNotIn(self.HERO, [stone["heroKey"] for stone in self.stones().values()])

    def relieve(self):
        """The hero no longer defends the player in the arena, and is free to change."""
        self.player.state["formations"]["102"] = []

    def test_who_retires_a_hero_sees_that_its_gear_stays(self):
        self.relieve()
        worn = sum(stone["heroKey"] == self.HERO for stone in self.stones().values())
        self.ask("CG_QuickDress_Equip", heroKey=self.HERO)
        order = {"smelter": 1, "smelterList": [{"key": self.HERO}]}
        preview = dict(self.ask("CG_Smelter_Show_Decompose", **order))["GC_Smelter_Show_Decompose"]["rewardList"]
        kinds = [reward["rewardKind"] for reward in preview]
        self.assertEqual(kinds.count(Kind.Yuhun), worn)
        self.assertLess({Kind.Artifact, Kind.EquipmentType, Kind.EquipmentAndDebris}, set(kinds))
        given = dict(self.ask("CG_Smelter_Decompose", **order))["GC_Sys_Reward"]["rewardList"]
        self.assertCountEqual([(each["rewardKind"], each["rewardId"], each["rewardCount"]) for each in given],
                              [(each["rewardKind"], each["rewardId"], each["rewardCount"]) for each in preview])

    def test_a_renewed_hero_keeps_on_what_a_reset_takes_off(self):
        stones = lambda: sum(stone["heroKey"] == self.HERO for stone in self.stones().values())  # noqa: E731
        self.relieve()
        worn, order = stones(), {"smelter": 1, "smelterList": [{"key": self.HERO}]}
        preview = dict(self.ask("CG_Smelter_Show_Recover", **order))["GC_Smelter_Show_Recover"]["rewardList"]
        self.assertNotIn(Kind.Yuhun, [reward["rewardKind"] for reward in preview])
        self.ask("CG_Smelter_Recover", **order)
        self.assertEqual(stones(), worn)
        self.start("veteran")
        self.relieve()
        self.ask("CG_Hero_reset", resetHeroKey=self.HERO)
        self.assertEqual(stones(), 0)

    def test_strengthened_gear_that_is_taken_apart_gives_back_what_it_has_cost(self):
        sword = 31004  # of level 36, the only one of its kind
        answers = dict(self.ask("CG_Equip_Resolve", equipResolveList=[{"equipKey": sword, "num": 1}]))
        self.assertIn(Kind.Silver, [reward["rewardKind"] for reward in answers["GC_Equip_Resolve"]["fixedRewardList"]])
        self.assertNotIn(sword, [each["key"] for each in self.login("GC_Show_EquipBagInfo_List")["showEquipBagList"]])

    def test_the_crystal_tells_that_soul_gear_came_off(self):
        put_in, take_out, guest = 1, 2, 5006
        for stones, told in ([], 0), ([self.WORN], 1):
            self.start("veteran")
            self.ask("CG_Dress_Yuhun", heroKey=guest, yuhunKey=stones)
            for operation in put_in, take_out:
                answers = dict(self.ask("CG_Crystal_Hero_Operate", operateType=operation, crystalPos=1, heroKey=guest,
                                        autoDownEquipStatus=1))
            self.assertEqual(answers["GC_Crystal_Hero_Operate"]["mitamaType"], told)


if __name__ == "__main__":
    unittest.main()
