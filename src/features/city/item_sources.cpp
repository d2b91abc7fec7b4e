#include "features/city/item_sources.h"

#include "core/numbers.h"
#include "data/activities/operation_activity_data_center.h"
#include "data/club/club_data_center.h"
#include "data/competition/competition_data_center.h"
#include "data/cross_arena/cross_arena_data_center.h"
#include "data/labyrinth/elite_transcript_data_center.h"
#include "data/role/role_data_center.h"
#include "data/sign_in/sign_in_logic.h"
#include "engine/text.h"
#include "features/city/entries.h"
#include "features/city/public/functions.h"
#include "framework/panels/function_gate.h"
#include "framework/ui_context.h"
#include "panels/MaterialOriginPanel.h"
#include "protocol/club.h"
#include "shell/game_state.h"
#include "shell/script_entries.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/functions.h"
#include "tables/rows/statues.h"
#include "tables/rows/waves.h"
#include "tables/rules/waves.h"

namespace game::city {
namespace {

constexpr int32_t kClubFunction = 47, kMysteryShopFunction = 27;

bool PassesTipCheck(int32_t functionID) {
  if (RoleDataCenter::IsFunctionOpenedAndShowTips(functionID)) return true;
  Toast("obtainTips1");
  return false;
}

Args PageOf(const OriginData& source) { return source.pageId < 0 ? Args() : Args{source.pageId}; }

// The panel closes first: what opens must not be closed along with it.
void OpenSource(const OriginData& source, Args args) {
  if (HasScreen(source.panelName))
    UIPanelManagerLocal::Instance().ClosePanel(UIPanelDefine::MaterialOriginPanel);
  OpenScreen(source.panelName, std::move(args));
}

void OpenInCity(const OriginData& source) {
  GameStateManager::Instance().SetChangeScenePanel(source.panelName, PageOf(source));
  GameStateManager::Instance().StartCityScene();
}

void GoToPanel(const OriginData& source) {
  if (GameStateManager::Instance().IsInPVPCity()) return OpenInCity(source);
  OpenSource(source, source.pageId == -1 ? Args() : Args{source.pageId, source.pageId});
}

void GoToFriends(const OriginData& source) {
  if (!GameStateManager::Instance().IsInCity()) return OpenInCity(source);
  UIPanelManagerLocal::Instance().ClearPanelWithoutMainCity();
  GoToPanel(source);
}

void GoToShop(const OriginData& source) {
  constexpr int32_t kPageFunctions[] = {12, 27, 47, 93, 47, 101, 106, 115, 131};
  const bool listed = source.pageId >= 0 && source.pageId < std::ssize(kPageFunctions);
  const int32_t function = listed ? kPageFunctions[source.pageId] : kMysteryShopFunction;
  if (!PassesTipCheck(function)) return;
  if (function == kClubFunction && RoleDataCenter::Info().clubId <= 0)
    return ClubCGMessage::CG_Get_Club_Id(1);
  OpenSource(source, PageOf(source));
}

void GoToActivities(const OriginData& source) {
  constexpr auto kActivities = static_cast<int32_t>(EmFunctionID::Activity);
  OperationActivityDataCenter::IsShowActivityBtn(kActivities) ? GoToPanel(source) : Toast("desID104");
}

void GoToLimitRecruit(const OriginData& source) {
  if (RoleDataCenter::IsFunctionOpened(EmFunctionID::LimitRecuritHero) &&
      OperationActivityDataCenter::IsActivityOpen(ActivityType::LIMIT_RECRUIT)) {
    return OpenSource(source, {});
  }
  Toast("desID104");
}

// Without the main record, its answer opens the panel.
void GoToCompetition(const OriginData& source) {
  if (CompetitionDataCenter::HasDataInfo() || !HasScreen(source.panelName))
    return OpenSource(source, {int32_t{CompetitionDataCenter::OpensOnOwnMatches()}});
  CompetitionDataCenter::RequestPanel();
}

void GoToAlliance(const OriginData& source) {
  if (!ClubDataCenter::State().isHaveClub) return Toast("crossAlliance81");
  OpenSource(source, source.pageId == -1 ? Args() : Args{source.pageId, source.pageId});
}

void GoToClub(const OriginData& source) {
  if (GameStateManager::Instance().IsInClub()) {
    if (IsClubPanelFunctionOpen(source.panelName, true)) OpenSource(source, PageOf(source));
  } else if (PassesTipCheck(kClubFunction)) {
    ClubCGMessage::CG_Get_Club_Id(1);
  }
}

constexpr std::pair<std::string_view, void (*)(const OriginData&)> kSourceWays[] = {
    {"City/ArenaPanel_new",
     [](const OriginData&) {
       if (PassesTipCheck(188)) GameStateManager::Instance().StartArenaScene();
     }},
    {"City/ArenaShop",
     [](const OriginData& source) {
       if (PassesTipCheck(188)) OpenSource(source, {source.pageId});
     }},
    {"City/InfiniteTowerPanel",
     [](const OriginData&) {
       if (PassesTipCheck(29)) GameStateManager::Instance().StartTowerScene();
     }},
    {"City/ActivityPanel", GoToActivities},
    {"City/FriendPanel", GoToFriends},
    {"City/CombineShopPanel", GoToShop},
    {"Competition/CompetitionPanel", GoToCompetition},
    {"City/UILimitRecruitPanel", GoToLimitRecruit},
    {"City/UICrossAllianceInletPanel", GoToAlliance},
    {"City/AirshipShopPanel", [](const OriginData& source) { OpenSource(source, PageOf(source)); }}};

}  // namespace

int32_t ShownItemId(EItemType kind, int32_t itemId) {
  return kind == EItemType::LimitHeadFrame ? itemId / 100 : itemId;
}

int64_t ObtainKey(EItemType kind, int32_t itemId) {
  using enum EItemType;
  if (kind == HeroDebris || kind == HeroDebrisNotSingle || kind == Artifact) return itemId;
  if (kind == StatuePart) {
    const auto statues = statueConsTemplateVODataCenter::GetTemplateVO(1, false);
    return statues ? statues->statueSacrificeObtain : 0;
  }
  return int64_t{ShownItemId(kind, itemId)} * 100 + static_cast<int32_t>(kind);
}

std::vector<OriginData> SourcesOf(const obtainTemplateVO& row) {
  const std::tuple<int32_t, std::string_view, std::string_view, std::string_view> columns[] = {
      {row.picture1, row.goTo1, row.goTo1Argument, row.obtainType1},
      {row.picture2, row.goTo2, row.goTo2Argument, row.obtainType2},
      {row.picture3, row.goTo3, row.goTo3Argument, row.obtainType3},
      {row.picture4, row.goTo4, row.goTo4Argument, row.obtainType4},
      {row.picture5, row.goTo5, row.goTo5Argument, row.obtainType5},
      {row.picture6, row.goTo6, row.goTo6Argument, row.obtainType6}};
  std::vector<OriginData> sources;
  for (const auto& [picture, goTo, function, text] : columns) {
    if (goTo.empty() || (goTo == "City/SignInPanel" && !SignInLogic::IsSignInShow())) continue;
    const size_t comma = goTo.find(',');
    const int32_t page = comma == goTo.npos ? -1 : MUtils::PraseInt(goTo.substr(comma + 1), -1);
    sources.push_back({picture, std::string(goTo.substr(0, comma)), page, MUtils::PraseInt(function, -1),
                       std::string(text), row.showButton == 1});
  }
  return sources;
}

bool IsSourceOpen(const OriginData& source) {
  if (source.panelName == "City/CrossArenaPanel")
    return CrossArenaDataCenter::GetActivityStatus() == ActivityStatus::FINGHTING;
  if (source.panelName == "City/UIEliteTranscriptPanel")
    return EliteTranscriptDataCenter::EliteTranscriptIsOpen();
  if (!source.IsWave()) return RoleDataCenter::IsFunctionOpened(source.functionID);
  const auto wave = BattleNormalSetVODataCenter::GetTemplateVO(source.pageId, false);
  const RoleWarBean& war = RoleDataCenter::War();
  return !wave || source.pageId <= (EnumCollection::IsNormal(wave) ? war.maxWave : war.maxWaveEssence);
}

std::string OpenCondition(const OriginData& source) {
  if (source.IsWave()) return WaveName(source.pageId);
  const auto function = NewFunctionTemplateVODataCenter::GetTemplateVO(source.functionID, false);
  return function ? OpeningCondition(*function) : "";
}

void GoToSource(const OriginData& source) {
  if (source.panelName.starts_with("ILR_")) {
    ILRContext::CallStaticFunc(
        "ILRMaterialOriginListItem", "OnGoToBtnClicked",
        {source.panelName, source.pageId, std::string(UIPanelDefine::MaterialOriginPanel)});
    return;
  }
  for (const auto& [panel, go] : kSourceWays) {
    if (panel == source.panelName) return go(source);
  }
  IsClubPanel(source.panelName) ? GoToClub(source) : GoToPanel(source);
}

}  // namespace game::city
