/*
 * Decides what a player may do with a mine, and derives the texts and numbers that the screens
 * show about it. Rob and Seize check debts, the kind of the mine and the waits in the shared
 * state, and end early on a refusal. What passes goes through FightFor, where the player first
 * sets his team, or, for a free mine, straight to the request. State and tables are read afresh at
 * each call.
 */
#include "features/mines/mine_rules.h"

#include <algorithm>

#include "core/durations.h"
#include "core/split.h"
#include "data/formation/common_formation.h"
#include "data/mirror.h"
#include "data/role/debts.h"
#include "data/role/role_data_center.h"
#include "engine/base/callback_argument.h"
#include "engine/text.h"
#include "enums/modes.h"
#include "features/formation/public/formation.h"
#include "framework/panels/open.h"
#include "panels/MineralClearCDPanel.h"
#include "shell/ask.h"
#include "shell/format_number.h"
#include "shell/format_time.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/rows/role.h"
#include "tables/static_data_center.h"

// The mining war's rules, as its screens show them.
namespace game::mines {
namespace {

using Mines = MineralDataCenter;
using Formations = CommonFormation;

// Of several buffs that count the helpers, the last one holds.
Ptr<const MineralBuffTemplateVO> HelpersBuff(const MineralTemplateVO& row) {
  constexpr int32_t kHelpersHelp = 1;
  Ptr<const MineralBuffTemplateVO> found = nullptr;
  for (const int32_t id : row.buffArray) {
    const auto buff = MineralBuffTemplateVODataCenter::GetTemplateVO(id, true);
    if (buff && buff->buffType == kHelpersHelp) found = buff;
  }
  return found;
}

// Needs a mine with a mainMineralMaster. Choosing a team takes time, so on saving the mine is
// looked up again, and a new holder brings a toast in place of the fight. If FindBean finds
// nothing, the fight goes on.
void FightFor(const Shared<MineralBean>& mine, Callback<> fight) {
  PrepareTeam();
  const auto unless_changed = [mine, fight = std::move(fight)] {
    const auto newer = Mines::FindBean(mine->ID);
    const bool is_same = !newer || newer->mainMineralMaster->roleId == mine->mainMineralMaster->roleId;
    is_same ? fight() : Toast("Mineral_OtherHolder");
  };
  formation::Open({.tag = std::string(Formations::PVPFormaionTag_Mineral),
                   .onSaved = unless_changed,
                   .opponent = mine->mainMineralMaster,
                   .closeAfterSave = false});
}

}  // namespace

void PrepareTeam() {
  const auto team = Formations::Load(Formations::PVPFormaionTag_Mineral);
  if (team && Formations::FormationHaveHeroNum(*team) > 0) return;
  // With 6 heroes and a pvpPlayer of 5, the first 5 stay. The minimum keeps resize from adding
  // empty keys to a smaller team; without a row for the level, the team is taken whole.
  Formations::Keys heroes = Formations::GetFormation(Formations::BattleFormationTag);
  // The campaign has more places than duels.
  if (const auto level = PlayerExpTemplateVODataCenter::GetTemplateVO(RoleDataCenter::GetLevel(), true))
    heroes.resize(std::min(heroes.size(), static_cast<size_t>(level->pvpPlayer)));
  Formations::SaveFormation(Formations::PVPFormaionTag_Mineral, heroes);
}

WorldDate DateOf(int64_t world_time) {
  const int64_t months = world_time / kHour;
  // Hour 23 gives year 1, month 11; hour 24 gives year 2, month 12; hour 25 gives year 2, month 1.
  // The year thus turns with month 12, not with month 1.
  return {months / 12, months % 12 == 0 ? 12 : months % 12};
}

Ptr<const MineralWorldTemplateVO> EventAt(int64_t world_time, bool runs) {
  const auto events = MineralWorldTemplateVODataCenter::All();
  // Needs a table sorted by rising updateTime. With events at hours 10 and 20 and the world at 10,
  // the strict comparison finds 20: that is the next event, and the one before it, 10, is the
  // running one. Before hour 10 there is none to run, which gives null.
  const auto next = std::ranges::find_if(
      events, [=](const MineralWorldTemplateVO& event) { return event.updateTime > world_time; });
  if (!runs) return next == events.end() ? nullptr : &*next;
  return next == events.begin() ? nullptr : &*std::prev(next);
}

Ptr<const MineralTemplateVO> KindOf(const MineralBean& mine) {
  return MineralTemplateVODataCenter::GetTemplateVO(mine.templateId, true);
}

// An empty place may still have a master, with roleId 0.
bool IsHeld(const MineralBean& mine) { return mine.mainMineralMaster && mine.mainMineralMaster->roleId != 0; }

bool IsOwn(const Shared<MineralMaster>& holder) {
  // The test for 0 keeps an empty place from matching a roleKey that is itself 0.
  return holder && holder->roleId != 0 && holder->roleId == RoleDataCenter::Info().roleKey;
}

bool TakesPart(const MineralBean& mine) {
  return IsOwn(mine.mainMineralMaster) || std::ranges::any_of(ItemsOf(mine.subMineralMasterList), IsOwn);
}

bool HasPlace() { return Mines::State().myMineral && TakesPart(*Mines::State().myMineral); }

int64_t CountHelpers(const MineralBean& mine) {
  // The list can hold empty places too, so its size may be more than the number of helpers.
  return std::ranges::count_if(ItemsOf(mine.subMineralMasterList),
                               [](const auto& helper) { return helper->roleId != 0; });
}

Shared<MineralBuffBean> FindBuff(const MineralBean& mine, MineralBuffType type) {
  for (const auto& buff : ItemsOf(mine.buffList)) {
    const auto row = MineralBuffTemplateVODataCenter::GetTemplateVO(buff->ID, false);
    if (row && MineralBuffType{row->buffType} == type) return buff;
  }
  return nullptr;
}

int64_t WeaknessOf(const MineralBean& mine) {
  const auto weak = FindBuff(mine, MineralBuffType::MBT_Weak);
  if (!weak) return 0;
  const auto row = MineralBuffTemplateVODataCenter::GetTemplateVO(weak->ID, false);
  const auto values = Split(row->buffValueEffect, ',', EmptyPieces::Dropped);
  const int64_t an_hour = values.empty() ? 0 : ParseNumber<int32_t>(values.front()).value_or(0);
  // With "-200" in the table, a delay of 1 hour and 3.5 hours held, 2 whole hours count: 200 * 2 =
  // 400, or 4 percent. Before the delay is over such a value gives zero or less, and the maximum
  // makes it 0.
  return std::max<int64_t>(-an_hour * ((mine.occupyTime - row->buffDelayTime) / kHour), 0);
}

std::string OutputText(const MineralBean& mine) {
  const auto kind = KindOf(mine);
  const auto output =
      kind ? MineralRewardItemTemplateVODataCenter::GetTemplateVO(kind->mineralRewardId, false) : nullptr;
  if (!output) return "";
  const auto buff = HelpersBuff(*kind);
  // Helpers beyond buffLimitTime add nothing. Without a buff this is 0 as well, so after the early
  // return below `buff` is not null.
  const int64_t helpers = buff ? std::min<int64_t>(CountHelpers(mine), buff->buffLimitTime) : 0;
  const std::string each = MUtils::FormatNumber(output->clientDisplay);
  if (helpers == 0) return TextOf("Mineral_OutputBonus", each);
  const int64_t share = ParseNumber<int32_t>(buff->buffValueEffect).value_or(0);
  // `chance` is the number that stands for a whole share. With an output of 500, a share of 1000,
  // 2 helpers and a whole of 10000, the bonus is 500 * 1000 * 2 / 10000 = 100.
  const int32_t whole = StaticDataCenter::GetConstVO()->chance;
  return TextOf("Mineral_OutputBonus_Up", each,
                MUtils::FormatNumber(output->clientDisplay * share * helpers / whole));
}

std::string HelperOutputText(const MineralBean& mine) {
  const auto kind = KindOf(mine);
  const auto output =
      kind ? MineralRewardItemTemplateVODataCenter::GetTemplateVO(kind->accessoryMineralIRewardId, false)
           : nullptr;
  return output ? TextOf("Mineral_OutputBonus", MUtils::FormatNumber(output->clientDisplay)) : "";
}

void SetDefence() { formation::Open({.tag = std::string(Formations::PVPFormationTag_MineralDefense)}); }

bool CheckMayApply() {
  const Deadline rest = Mines::State().requestCD;
  if (!rest.Passed()) Toast("Mineral_ApplyAgain", TimeLeftText(rest.Left()));
  return rest.Passed();
}

// Each lost fight adds to a wait, which stops the player only once it is longer than the limit.
void Rob(const Shared<MineralBean>& mine) {
  const auto kind = KindOf(*mine);
  if (!kind || !CheckNoDebt(kMines)) return;
  if (kind->mineralType == kSpecialMine) return Toast("Mineral_SpecialFailed");
  if (mine->lootGold < 1) return Toast("Mineral_NoGrabRes");
  if (Mines::State().lootTimes >= StaticDataCenter::GetConstVO()->mineralRobTimes)
    return Toast("MineralRefreshCDTimesMax");
  if (Mines::State().grabFailedTime.Left() > StaticDataCenter::GetConstVO()->minerallootFaiureTime_UpperLimit)
    return Toast("Mineral_GrabFailed");
  // Page and ID are taken now, as the state may turn to another page while the player chooses his
  // team.
  FightFor(mine, [page = Mines::State().curPage, id = mine->ID] { Mines::Grab(page, id); });
}

// While the wait runs, this passes itself on to the clearing panel, which calls it again once the
// wait is gone; the second pass then gets beyond the check.
static void TakeOver(const Shared<MineralBean>& mine, int32_t page, const RequestEnded& taken) {
  // The answer turns to the page of the player's own mine.
  if (!Mines::State().seizeSuccessTime.Passed())
    return Open(panels::MineralClearCDPanel,
                MakeShared<CallbackArgument>([=] { TakeOver(mine, page, taken); }));
  const int32_t id = mine->ID;
  if (IsHeld(*mine)) return FightFor(mine, [=] { Mines::Seize(page, id, /*hasMan=*/true); });
  PrepareTeam();
  Mines::Seize(page, id, /*hasMan=*/false, taken);
}

// Nobody has a place in two mines.
static KXTask<bool> AskToLeave(const MineralBean& own) {
  const auto kind = KindOf(own);
  const std::string_view question =
      IsOwn(own.mainMineralMaster) ? "Mineral_AskToMove" : "Mineral_AskToStopHelping";
  return Ask(TextOf(question, kind ? TextOf(kind->mineralName) : ""));
}

// Takes its arguments by value, as they must outlive the wait for the player's answer.
KXTask<> Seize(Shared<MineralBean> mine, int32_t page, RequestEnded taken) {
  const auto kind = KindOf(*mine);
  const MineralState& state = Mines::State();
  if (!kind || !CheckNoDebt(kMines)) co_return;
  if (IsHeld(*mine) && kind->mineralType == kSpecialMine) co_return Toast("Mineral_SpecialFailed");
  if (state.seizeFailedTime.Left() > StaticDataCenter::GetConstVO()->mineralOccupFaiureTime_UpperLimit)
    co_return Toast("Mineral_GrabFailed");
  // Rows are looked up by the number of the day's clearing: with 3 rows and 3 clearings done, row
  // 4 is not found and the wait has to be sat out. HasPlace comes first, as it also makes sure of
  // myMineral.
  const bool may_clear =
      HasPlace() && IsOwn(state.myMineral->mainMineralMaster) &&
      MineralOccupyResfreshTemplateVODataCenter::GetTemplateVO(state.todayClearCDTimes + 1, false);
  if (!state.seizeSuccessTime.Passed() && !may_clear) co_return Toast("Mineral_SeizeSuccess");
  if (HasPlace()) {
    const auto asking = AskToLeave(*state.myMineral);
    const bool agreed = co_await asking;
    if (!agreed) co_return;
  }
  TakeOver(mine, page, taken);
}

}  // namespace game::mines
