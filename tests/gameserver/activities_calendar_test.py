"""The calendar by which newcomers meet the events."""
import json
import unittest

from fixtures import CODEC, Days, Samples
import kit
from rules import activities, betting, money_tree, small_events
from rules.functions import is_open

OTHER_PLATFORMS = {373, 375, 383, 384, 385}
ALWAYS = {367, 401, 471, 484, 491}  # the day's offer, the championship and the wars
FOR_COMING = {24, 499}  # coming earns the first of their rewards
LEVELS = 5  # the one that comes only once
OFFERS_TO_OWNERS = {214: 454, 231: 469}  # with their pass
# What belongs to the model player himself. An event's own answers stand in `answers`, where everybody has them.
OF_THE_MODEL = {"GC_Loading_Role", "GC_HeroDetailedList_Show", "GC_Show_ItemBagInfo_List", "GC_Show_EquipBagInfo_List", "GC_Show_Harem_Info",
                "GC_Get_AdvFigure"}


class CalendarTest(Days):
    def setUp(self):
        super().setUp()
        self.start("newcomer")

    def turn(self):
        return kit.Turn(self.player, None)

    def running(self):
        return activities.running(self.turn())

    def spend_a_day(self, level):
        """With recruits and gems, that only count for the events of this day."""
        self.player.answers["GC_Loading_Role"]["roleInfoBean"]["lv"] = level
        state = self.player.state
        state["spent"] = {"gems": state.get("spent", {}).get("gems", 0) + 5000}
        draws = state.setdefault("recruit", {}).setdefault("draws", {})
        draws["2"] = draws.get("2", 0) + 50
        activities.note_totals(self.turn(), "")
        self.pass_time(kit.DAY)

    def test_every_event_comes_a_few_at_a_time_with_nothing_earned(self):
        functions = {int(turns.id): turns.function for turns in self.player.calendar}
        met, before = set(), {}
        for day in range(1, 141):
            running = {id: (event["type"], event["startTime"]) for id, event in self.running().items() if id not in ALWAYS}
            self.assertLessEqual(len(running), 10, f"on day {day}: {sorted(running)}")
            self.assertEqual([], [id for id in running if functions[id] and not is_open(self.turn(), functions[id])], day)
            self.assertEqual([], [offer for offer, battle_pass in OFFERS_TO_OWNERS.items() if offer in running and battle_pass not in running], day)
            begun = [type for id, (type, start) in running.items() if before.get(id) != (type, start)]
            self.assertEqual([], [type for type in begun if type not in FOR_COMING and activities.is_ready(self.turn(), type)], day)
            met, before = met | running.keys(), running
            self.spend_a_day(level=2 + day // 2)
        described = Samples(CODEC).player(activities.MODEL)["state"]["activities"]
        self.assertEqual(OTHER_PLATFORMS, {int(id) for id in described} - met - ALWAYS)

    def test_what_a_player_has_already_is_rewarded_once(self):
        """Such as his level, or the heroes whom he owns."""
        self.start("regular")
        ready, before = [], {}
        for day in range(1, 141):
            running = {event["type"]: event["startTime"] for event in self.running().values()}
            begun = [type for type, start in running.items() if before.get(type) != start and type not in FOR_COMING]
            ready += [type for type in begun if activities.is_ready(self.turn(), type)]
            before = running
            self.pass_time(kit.DAY)
        self.assertEqual(sorted(set(ready)), sorted(ready))

    def test_whoever_comes_back_during_the_next_edition_is_paid_for_the_last_one(self):
        tree = next(turns for turns in self.player.calendar if turns.id == str(money_tree.EVENT))
        self.player.answers["GC_Loading_Role"]["roleInfoBean"]["lv"] = 60
        self.pass_time((tree.day - 1) * kit.DAY)
        self.ask("CG_Charge_Direct", chargeId=next(iter(kit.table("ChargeTemplateVO").where(statusID=kit.constants().moneyTreeStatusId))).ID)
        self.pass_time(tree.every * kit.DAY)
        self.ask("CG_Sys_GetTime")
        self.assertEqual(1, self.letters("event_money_tree_01"))

    def test_events_need_nothing_that_only_their_model_has(self):
        samples = Samples(CODEC)
        answers = {name for path in samples.files(activities.MODEL) for name in json.loads(path.read_text(encoding="utf-8")).get("answers", {})}
        self.assertEqual(set(), answers - OF_THE_MODEL)

    def test_whoever_began_before_the_calendar_changes_to_it(self):
        held = Samples(CODEC).player("keeper")["state"]["activities"]
        self.player.state["activities"] = held
        self.running()
        for day in range(9):
            self.spend_a_day(level=30)
            running = self.running()
        due = {int(turns.id) for turns, _ in activities.turns(self.player.calendar, kit.this_day() - 9, kit.this_day())}
        self.assertEqual(due - {LEVELS}, running.keys() - ALWAYS, "one that comes only once has been")

    def test_bets_bargains_and_the_operators_gift_come_and_go(self):
        """They are no activities, and pause by themselves."""
        bets, bargains, offers, gifts = [], [], [], []
        self.player.answers["GC_Loading_Role"]["roleInfoBean"]["lv"] = 20
        for day in range(1, 46):
            told = {name for name, fields in self.stay() if name == "GC_Get_SeckillCharge" and fields}
            bets += [day] * bool(betting.event(self.turn()))
            if bargain := small_events.bargain(self.turn()):
                bargains.append(day)
                offers.append(bargain["seckillid"])
            gifts += [day] * len(dict(self.ask("CG_Resident_Info"))["GC_Resident_Info"]["giftKeyList"])
            self.assertEqual(day in (5, 19, 33), bool(told), "whoever stays is told")
            self.pass_time(kit.DAY)
        self.assertEqual([*range(11, 16), *range(39, 44)], bets)
        self.assertEqual([5, 6, 19, 20, 33, 34], bargains)
        self.assertEqual([1, 1, 2, 2, 1, 1], offers, "each follows the one before")
        self.assertEqual([15, 16, 17, 36, 37, 38], gifts)


if __name__ == "__main__":
    unittest.main()
