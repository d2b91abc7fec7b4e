"""The talents of the equipment."""
import unittest

from fixtures import ShippedPlayer

GUARDSMANS_HALBERD, CHAMPIONS_HALBERD = 1003, 1004
START = 0


class TalentsTest(ShippedPlayer):
    def test_the_last_talents_ask_for_a_stage_and_for_good_gear(self):
        for level, stage, gear, granted in (
                (0, 10304, {}, False), (0, 10305, {}, True), (1, 10304, {}, True), (4, 10310, {CHAMPIONS_HALBERD: 7}, False),
                (4, 10310, {GUARDSMANS_HALBERD: 8}, False), (4, 10310, {CHAMPIONS_HALBERD: 7, CHAMPIONS_HALBERD + 1: 1}, True)):
            self.start("veteran")
            self.ask("CG_Loading_Role")
            answers = self.player.answers
            answers["GC_Loading_Role"]["roleWarBean"]["maxTongguanWave"] = stage
            answers["GC_Loading_Role"]["roleResBean"]["gold"] = 10**9
            answers["GC_Show_ItemBagInfo_List"]["showItemBagList"] = [{"key": id, "itemId": id, "count": 99} for id in (104, 411, 412)]
            answers["GC_Show_EquipBagInfo_List"]["showEquipBagList"] = [{"key": id, "equipId": id, "count": count} for id, count in gear.items()]
            answers["GC_Show_Equip_Talent"]["equipTalentList"] = [
                {"group": 1, "talentId": type * 100 + learned, "talentType": type, "talentLv": learned, "study": 0, "queueId": 0}
                for type, learned in ((11, 5), (12, 5), (13, 5), (14, 5), (15, 5), (16, level))]
            self.assertEqual(granted, self.granted("CG_Study_Talent", type=START, talentId=1600 + level), (level, stage, gear))


if __name__ == "__main__":
    unittest.main()
