/*
 * Decides which functions of the game are open to the player, and spreads the news when that
 * changes. The server's full list replaces a set of ids, and later updates add to it.
 * IsFunctionOpened answers from this set, from constant exceptions and from the server's off
 * switches, and the tests for tips and buttons build on it. Debt is a separate test that callers
 * make themselves. Screens, dots and subscribers are told after the set has changed, so that they
 * read the new state.
 */
#include "data/role/functions.h"

#include <algorithm>
#include <unordered_set>

#include "core/lifetime.h"
#include "core/split.h"
#include "data/dots/dots.h"
#include "data/heroes/hero_dots.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/role/city_dots.h"
#include "data/role/debts.h"
#include "data/role/role_data_center.h"
#include "data/role/role_screens.h"
#include "data_types/NEW_FUNCTION_OPEN.h"
#include "engine/text.h"
#include "enums/functions.h"
#include "enums/game_flow.h"
#include "enums/guide.h"
#include "framework/ui_context.h"
#include "protocol/newguide.h"
#include "shell/game_state.h"
#include "shell/guide.h"
#include "shell/notices.h"
#include "shell/pop_tips.h"
#include "shell/screen_slot.h"
#include "shell/script_entries.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/rows/functions.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

using Function = EmFunctionID;

// Holds ids just as the server sent them. Combined functions are worked out from their members and
// need no entry of their own.
PerLogin<std::unordered_set<Function>> open_functions;

// Tested before the set and the switches, so neither can close these.
constexpr Function kAlwaysOpen[] = {Function::EquipmentStrengthen,
                                    Function::EquipmentRefine,
                                    Function::Artifact,
                                    Function::RedPoint,
                                    Function::VadiPowerActivity,
                                    Function::GiftsLimitActivity,
                                    Function::ADVERT_ROULETTE,
                                    Function::MysteryLand};

// Open when either member is, whatever the server's switches say.
struct CombinedFunction {
  Function id, one, other;
};
// The members are looked up in the set directly: CompetiveEntrance2 is open if Arena or LeiTaiSai
// is there, even when a switch has turned that member off. The first row names itself as both
// members, which merely exempts it from the switches.
constexpr CombinedFunction kCombinedFunctions[] = {
    {Function::VIPAnnouncementClose, Function::VIPAnnouncementClose, Function::VIPAnnouncementClose},
    {Function::CompetiveEntrance1, Function::DailyInstance, Function::WarHighest},
    {Function::CompetiveEntrance2, Function::Arena, Function::LeiTaiSai},
    {Function::CompetiveEntrance3, Function::GrabMineral, Function::OrnamentGrab},
};

// The guide handles the event at once in the city and on the level map; in other states it is
// cached instead.
void AnnounceFunction(int32_t id) {
  const GameStateManager& game = GameStateManager::Instance();
  if (game.IsIn(GameState::GS_CITY) || game.IsIn(GameState::GS_LEVELMAP)) {
    BeginnersGuideLogic::ProcessEvent(EmGuideEvent::NewFunctionOpened, id);
  } else {
    BeginnersGuideLogic::CacheGuideEvt(EmGuideEvent::NewFunctionOpened, id);
  }
}

bool IsPrompted(const Shared<OpenFunctionBean>& opened) {
  const auto row = NewFunctionTemplateVODataCenter::GetTemplateVO(opened->openFunctionId, false);
  return row && row->isPrompt == 1;
}

}  // namespace

bool RoleDataCenter::IsFunctionOpened(int32_t functionID) {
  const Function id{functionID};
  // Ids of zero or below count as open, so a caller whose data names no function passes.
  if (functionID <= 0 || std::ranges::count(kAlwaysOpen, id) > 0) return true;
  for (const CombinedFunction& combined : kCombinedFunctions) {
    if (combined.id == id)
      return open_functions->contains(combined.one) || open_functions->contains(combined.other);
  }
  // An unlocked function can still be switched off by the server; both conditions must hold.
  return open_functions->contains(id) && !FunctionOpenMgr::Current().CheckFunctionOffByGM(functionID);
}

// Gives the same answer as IsFunctionOpened; the rest only picks the message. The notice wins over
// the pop-up, and with both flags false the refusal is silent.
bool RoleDataCenter::IsFunctionOpenedAndShowTips(int32_t functionID, bool useNotice, bool popTips) {
  if (IsFunctionOpened(functionID)) return true;
  const auto row = NewFunctionTemplateVODataCenter::GetTemplateVO(functionID, true);
  if (!row || Function{functionID} == Function::Arena) return false;  // the old arena refuses silently
  // With openLv 30, a player of level 35 is not held back by his level, so he reads the general
  // text; at level 20 he reads the row's own tip. A row with openLv 0 gives its own tip at any
  // level.
  const bool named_level_reached = row->openLv > 0 && GetLevel() >= row->openLv;
  const std::string why = TextOf(named_level_reached ? "function_closed" : row->clickTips);
  if (useNotice) {
    MUtils::ShowNoticeWithoutCancel(why);
  } else if (popTips) {
    UIPopTipsManager::PopText(why);
  }
  return false;
}

// An open function is shown even below its functionShowLv, or without a row.
bool RoleDataCenter::IsFunctionShowed(int32_t functionID) {
  const auto row = NewFunctionTemplateVODataCenter::GetTemplateVO(functionID, true);
  return (row && GetLevel() >= row->functionShowLv) || IsFunctionOpened(functionID);
}

bool RoleDataCenter::IsClosedByDebt(int32_t functionID) {
  // Debt is a negative balance, so exactly zero diamonds closes nothing.
  if (Resources().diamond >= 0) return false;
  // A comma-separated list of ids: "12,30" closes 12 and 30, and a trailing comma adds no piece.
  const auto closed = Split(StaticDataCenter::GetConstVO()->diamondActivityClose, ',', EmptyPieces::Dropped);
  return std::ranges::any_of(closed,
                             [=](std::string_view id) { return ParseNumber<int32_t>(id) == functionID; });
}

// Each refusal shows the toast, so code that only wants to know should call IsClosedByDebt.
bool CheckNoDebt(int32_t function) {
  if (!RoleDataCenter::IsClosedByDebt(function)) return true;
  Toast("diamondNegativeNumber1");
  return false;
}

bool MUtils::HasData(EmFunctionID function) {
  for (const TopicFunction& timed : Registered<TopicFunction>::All()) {
    // A topic registered without has_data is passed over, and the script answers for its function.
    if (timed.has_data && timed.id == function) return timed.has_data();
  }
  constexpr int32_t kIsFunction = 0;  // and no activity
  return ILRContext::CallStaticFunc<bool>("ILRMUtils", "HasData",
                                          {static_cast<int32_t>(function), kIsFunction});
}

bool RoleDataCenter::IsOpenYuHunFunction(int32_t heroLv) {
  return IsFunctionOpened(Function::YuHun) && heroLv >= StaticDataCenter::GetConstVO()->triggerLvl;
}

// The list replaces the old one, so ids that it lacks become closed. Unlike OnNewFunctionOpened,
// this raises no guide event and calls no topic's opened callback.
void RoleDataCenter::OnOpenedFunctionDataReceived(const GC_Load_OpenFunction_Msg& msg) {
  open_functions->clear();
  for (const auto& opened : ItemsOf(msg.openFunctionList))
    open_functions->insert(Function{opened->openFunctionId});
  ScreenSlot<MainCityScreen>::Call(&MainCityScreen::OnOpenedFunctionDataReceived);
  ScreenSlot<WallowScreen>::Call(&WallowScreen::OnRefreshWallowIcon);
  TouchDots(HeroDots::CheckMainCityHeroRP);
  Publish(EmDataType::NEW_FUNCTION_OPEN);
  RolePort::Get().FunctionsLoaded();
}

void RoleDataCenter::OnNewFunctionOpened(const GC_Update_OpenFunction_Msg& msg) {
  const auto& functions = ItemsOf(msg.openFunctionList);
  for (const auto& opened : functions) {
    // Insert before announcing, as the guide may ask about this function at once. Later functions
    // of the same message are not in the set yet.
    open_functions->insert(Function{opened->openFunctionId});
    AnnounceFunction(opened->openFunctionId);
  }
  // A second pass, so that every function of the message is in the set before the first topic asks
  // for its data.
  for (const auto& opened : functions) {
    for (const TopicFunction& function : Registered<TopicFunction>::All()) {
      if (function.opened && function.id == Function{opened->openFunctionId}) function.opened();
    }
  }
  // One prompt serves the whole message, however many of its functions are marked for it.
  if (std::ranges::any_of(functions, IsPrompted)) NewFunctionOpen(true);
  UiContext::Current().redPoints.DispatcherAllRedPoint();  // what waits there may have come before
  TouchDots(HeroDots::CheckMainCityHeroRP);
  Publish(EmDataType::NEW_FUNCTION_OPEN);
  UiContext::Current().RefreshPanels();  // any of them may have a button for it
}

}  // namespace game
