#include "features/guide/announcements.h"

#include <algorithm>
#include <deque>
#include <set>

#include "core/lifetime.h"
#include "data/activities/activity_screens.h"
#include "data/activities/unlocked_gifts.h"
#include "data/open_panels.h"
#include "data/role/role_data_center.h"
#include "enums/functions.h"
#include "enums/game_flow.h"
#include "enums/guide.h"
#include "features/city/public/houses.h"
#include "features/city/public/level_up.h"
#include "features/city/public/main_city.h"
#include "features/guide/beginners_guide.h"
#include "framework/prefs/player_prefer_entries.h"
#include "framework/ui_context.h"
#include "panels/BindAccountRegistpanel.h"
#include "panels/FbIdleRewardPanel.h"
#include "panels/FbSaoDangResultpanel.h"
#include "panels/GuestBindNoticeInGame.h"
#include "panels/LevelUpNotepanel.h"
#include "panels/OpenFunctionShinePanel.h"
#include "panels/UIFbLevelPanel.h"
#include "shell/game_state.h"
#include "shell/guide.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/functions.h"

namespace game::guide {
namespace {

constexpr int32_t kLastListedFunction = 499;  // above it, a function may do without a row
// What has brought the level comes before what the level opens.
constexpr std::string_view kShownFirst[] = {panels::FbSaoDangResultpanel, panels::FbIdleRewardPanel};
// A guest is offered an account when he comes to the city, and the offer leads to the form.
constexpr std::string_view kAboutTheAccount[] = {panels::GuestBindNoticeInGame,
                                                 panels::BindAccountRegistpanel};

// The functions that have opened and whose cards the player has not read. Whoever leaves the game before gets
// them after the next login.
constexpr PlayerPreferEntries::ById<bool> kUnread{"FunctionCardWaits"};

// The functions whose cards are due or on screen. Offers wait for them, since they lead away.
struct Cards : FunctionShineScreen {
  void Add(const NewFunctionTemplateVO& function) {
    if (std::ranges::count(functions, &function) > 0) return;
    functions.push_back(&function);
    if (!slot) slot = ScreenSlot<FunctionShineScreen>::Fill(*this);
  }
  void Drop(int32_t functionID) {
    std::erase_if(functions, [&](const auto& function) { return function->ID == functionID; });
    kUnread.Delete(functionID);
    if (functions.empty()) slot = nullptr;
  }

  std::deque<const NewFunctionTemplateVO*> functions;
  std::set<int32_t> late;  // have been open for a while, and can be taught only now
  Shared<Record> slot;
};
PerLogin<Cards> cards;
PerLogin<bool> offer_waits;   // for the scene to which the last card leads
PerLogin<int32_t> mentioned;  // the function

// Whoever goes on to the next stage stays there. The city shows it when he is back, and so it does with what
// has been open for a while, which is no news here.
void MentionInPassing() {
  constexpr EmFunctionID kOnTheMap[] = {EmFunctionID::JingYingFuBen, EmFunctionID::EMengFuBen,
                                        EmFunctionID::NewNightmareTranscript};
  const auto news = std::ranges::find_if_not(cards->functions, HasBeenOpen, &NewFunctionTemplateVO::ID);
  if (news == cards->functions.end()) return;
  const NewFunctionTemplateVO& function = **news;
  if (std::exchange(*mentioned, function.ID) == function.ID) return;
  const std::string name = TextOf(function.functionNameLang);
  if (std::ranges::count(kOnTheMap, EmFunctionID{function.ID}) > 0) return Toast("NewFunction_OnMap", name);
  const std::string_view building = city::HouseOf(function.ID).name;
  if (building.empty()) return Toast("NewFunction_InCity", name);
  Toast("NewFunction_Inside", name, TextOf(building));
}

void Announce(const NewFunctionTemplateVO& function) {
  if (!GameStateManager::Instance().IsIn(GameState::GS_CITY) || IsLocalPanelOpen(panels::UIFbLevelPanel))
    return MentionInPassing();
  const auto is_open = [](std::string_view panel) { return ManagerOf(panel).IsPanelOpen(panel); };
  if (std::ranges::any_of(kAboutTheAccount, is_open)) return;
  // Its card leads to the city, and would tear a player away from what he has just opened.
  if (!UIPanelManagerLocal::Instance().CheckIsMainSceneAndOnlyMainCityUI()) return;
  if (NewFunctionOpenTemplateVODataCenter::CheckHasID(function.ID))
    return Open(panels::OpenFunctionShinePanel, function.ID);
  // Without a card nobody would confirm it, and the others would wait for ever.
  BeginnersGuideLogic::ProcessEvent(EmGuideEvent::NewFunctionOpenTips, function.ID);
  OnNewFunctionTipFinished();
}

}  // namespace

void ShowFunctionInCity(int32_t functionID) {
  ScreenSlot<city::CityButtons>::Call(&city::CityButtons::EnableFunctionBtn, functionID, /*bEnable=*/true,
                                      /*bShow=*/true);
  ScreenSlot<city::CityLabels>::Call(&city::CityLabels::UnlockBuilding, functionID);
}

// One without a card is not marked, or a later version that has one would bring it to whoever has long known
// it.
void MarkUnread(int32_t functionID) {
  const auto row = NewFunctionTemplateVODataCenter::GetTemplateVO(functionID, false);
  if (row && row->isPrompt == 1) kUnread.Set(functionID, true);
}
void ForgetUnread(int32_t functionID) { kUnread.Delete(functionID); }
void RecallUnread() {
  for (const NewFunctionTemplateVO& row : NewFunctionTemplateVODataCenter::All()) {
    if (row.isPrompt == 1 && RoleDataCenter::IsFunctionOpened(row.ID) && kUnread.Get(row.ID))
      TryOpenNewFunction(row.ID);
  }
}

void QueueNewFunction(int32_t functionID) {
  MarkUnread(functionID);
  cards->Add(*NewFunctionTemplateVODataCenter::GetTemplateVO(functionID, true));
}

void TryOpenNewFunction(int32_t functionID) {
  const auto row = NewFunctionTemplateVODataCenter::GetTemplateVO(functionID, false);
  if (!row && functionID <= kLastListedFunction)
    LogError("NewFunctionTemplateVO id = ", functionID, " is not found");
  if (!row) return;
  const auto lesson = Machine() ? Machine()->LessonAhead(functionID) : nullptr;
  if (row->isPrompt != 1 || (lesson && !Machine()->IsTeachable(*lesson)))
    return ShowFunctionInCity(functionID);
  QueueNewFunction(functionID);
}

void QueueLateLessons() {
  if (!Machine() || !Machine()->isAllFinished() || IsPlaying()) return;
  for (const NewFunctionTemplateVO& row : NewFunctionTemplateVODataCenter::All()) {
    if (row.isPrompt != 1 || !RoleDataCenter::IsFunctionOpened(row.ID) || OpensAfterFight(row.ID)) continue;
    const auto lesson = Machine()->LessonAhead(row.ID);
    if (!lesson || !Machine()->IsTeachable(*lesson) || std::ranges::count(cards->functions, &row) > 0)
      continue;
    cards->Add(row);
    cards->late.insert(row.ID);
  }
}

void PassOverFunction(int32_t functionID) {
  if (!Machine() || !RoleDataCenter::IsFunctionOpened(functionID) ||
      IsLocalPanelOpen(panels::OpenFunctionShinePanel))
    return;
  const auto lesson = Machine()->LessonAhead(functionID);
  if (lesson && lesson->groupID == GuideGroup::kDressing) return;  // it teaches more than the way
  if (lesson) Machine()->PassOver(*lesson);
  cards->Drop(functionID);
}

void AnnounceNext() {
  const auto function = GetCurNewFunctionTip();
  const GameStateManager& game = GameStateManager::Instance();
  const bool tells_level = RoleDataCenter::State().isShowLevelUpPanel &&
                           (function || game.IsIn(GameState::GS_LEVELMAP));  // the city shows it by itself
  if (!function && !tells_level && !*offer_waits) return;
  if (game.IsInBattle() || Machine()->isMovingCamera || std::ranges::any_of(kShownFirst, IsLocalPanelOpen))
    return;
  // A lesson comes before the next card, except for that of a card that went with its scene.
  if (function && IsPlaying() && !Machine()->IsAtCardOf(function->ID)) return;
  if (IsLocalPanelOpen(panels::OpenFunctionShinePanel) || IsLocalPanelOpen(panels::LevelUpNotepanel)) return;
  if (tells_level) return city::ShowLevelUp();
  if (function) return Announce(*function);
  *offer_waits = false;
  PopUpWaitingGift();
}

void OnNewFunctionTipFinished() {
  if (const auto shown = GetCurNewFunctionTip()) {
    cards->Drop(shown->ID);
    // Since the card was due, the player has done by himself what its lesson is about.
    const auto lesson = Machine() ? Machine()->LessonAhead(shown->ID) : nullptr;
    if (lesson && !Machine()->IsTeachable(*lesson)) Machine()->PassOver(*lesson);
  }
  if (HasNewFunctionTipToShow() && !IsPlaying()) return;
  BeginnersGuideLogic::ProcessEvent(EmGuideEvent::NewFunctionOpenTipFinished);
  *offer_waits = !IsPlaying();  // after a lesson, which leads elsewhere, it comes on the way back
  LookForLateLessons();
  LogInfo("All open function tip finished!!!");
}

Ptr<const NewFunctionTemplateVO> GetCurNewFunctionTip() {
  return cards->functions.empty() ? nullptr : cards->functions.front();
}

bool HasBeenOpen(int32_t functionID) { return cards->late.contains(functionID); }

void ForgetAnnouncements() { cards.Reset(); }

}  // namespace game::guide
