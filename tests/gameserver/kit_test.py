"""What every rule can rely on."""
import graphlib
import re
import sys
import unittest
from unittest import mock

from fixtures import CODEC, SERVER, SmallWorld
import kit
from kit import Kind


class RulesTest(SmallWorld):
    def test_a_purchase_is_kept_for_its_account_only(self):
        def rule(game, request):
            game.pay(Kind.Diamond, 0, 20)
            game.give(Kind.NormalItem, 1001, request.shopId)
        answers = self.buy(rule)
        self.assertEqual(list(answers), ["GC_Update_RoleRes", "GC_UpDate_ItemBagInfo_List", "GC_Buy_MysteryShop"])
        self.assertEqual(answers["GC_UpDate_ItemBagInfo_List"]["updateItemBagList"][0]["count"], 3)
        self.start(1002)
        self.assertEqual((self.player.uid, self.purse()), (1002, (50, 7)))
        self.start(1001)
        self.assertEqual((self.player.uid, self.purse()), (1001, (30, 7)))

    def test_who_cannot_pay_all_pays_nothing(self):
        for price, feedback in (((Kind.Silver, 0, 8), kit.NOT_ENOUGH), ((Kind.NormalItem, 9, 1), kit.NOT_ENOUGH),
                                ((Kind.Silver, 0, -1), kit.NOT_POSSIBLE)):
            def rule(game, request):
                game.pay(Kind.Diamond, 0, 20)
                game.pay(*price)
            with self.subTest(price):
                self.assertEqual(self.buy(rule), {"GC_Buy_MysteryShop": {"feedback": feedback}})
                self.assertEqual(self.purse(), (50, 7))

    def test_what_a_rule_empties_or_exchanges_is_whole_for_those_after_it(self):
        def rule(game, request):
            bag = game.fields("GC_Show_ItemBagInfo_List")["showItemBagList"]
            bag.append({"itemId": 7})
            self.assertEqual(0, game.fields("GC_Show_ItemBagInfo_List")["showItemBagList"][0]["count"])
            bag[0] = {"itemId": 8}
            self.assertEqual(0, game.fields("GC_Show_ItemBagInfo_List")["showItemBagList"][0]["count"])
            game.fields("GC_Loading_Role", "roleInfoBean").clear()
            self.assertEqual("", game.fields("GC_Loading_Role", "roleInfoBean")["name"])
        self.buy(rule)

    def test_rewards_shown_together_name_each_currency_once(self):
        rewards = [(Kind.Silver, 0, 5), (Kind.Silver, 1, 2), (Kind.NormalItem, 7, 1), (Kind.NormalItem, 8, 1), (Kind.NormalItem, 7, 1)]
        self.assertEqual([kit.reward(*each) for each in ((Kind.Silver, 0, 7), (Kind.NormalItem, 7, 2), (Kind.NormalItem, 8, 1))],
                         kit.summed(kit.reward(*each) for each in rewards))

    def test_english_stands_in_for_what_a_language_lacks(self):
        key, text = next(iter(kit.texts("English").items()))
        self.assertEqual(text, kit.texts("Latin")[key])

    def test_what_an_older_version_has_left_among_the_rules_is_not_read_or_named(self):
        self.enterContext(mock.patch.multiple(kit, FOLDER=self.folder, RULES=dict(kit.RULES)))
        self.enterContext(mock.patch.dict(sys.modules))
        self.enterContext(mock.patch.object(sys, "path", [str(self.folder), *sys.path]))
        old = "from kit import *\n@rule\ndef CG_Arena_Apply(game, request): pass\n"
        self.write("rules/gone/duels.py", old)
        kit.load_rules(CODEC.lists)
        for left, told in (old, "rules/duels.py and rules/arena_ranked.py .* Remove"), ("from rules import gone_too", "rules/duels.py: .* Remove"):
            self.write("rules/duels.py", left)
            with self.assertRaisesRegex(ValueError, told):
                kit.load_rules(CODEC.lists)

    def test_rules_import_each_other_one_way_only(self):
        modules = {".".join(path.relative_to(SERVER).with_suffix("").parts): path for path in (SERVER / "rules").rglob("*.py")}
        imports = {}
        for module, path in modules.items():
            lines = re.findall(r"^from (rules[\w.]*) import (.*)", path.read_text(encoding="utf-8"), re.M)
            imports[module] = {each for source, names in lines
                               for each in (source, *(f"{source}.{name}" for name in re.findall(r"\w+", names))) if each in modules}
        self.assertGreater(len(imports["rules.heroes"]), 2)
        graphlib.TopologicalSorter(imports).prepare()  # names the circle, if there is one


if __name__ == "__main__":
    unittest.main()
