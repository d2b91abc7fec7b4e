/*
 * Turns a row of the source table into up to six ways to get an item, judges which can be used
 * now, words what holds back the others and takes the player there. ObtainKey gives the id of the
 * row, SourcesOf unpacks it, and IsSourceOpen tests a source against functions, club, events and
 * campaign progress. OpenCondition expects a source that IsSourceOpen has refused and asks the
 * shared checks again to find the one that failed, so a check added to one needs its counterpart
 * in the other.
 */
#include "features/city/item_sources.h"

#include "core/numbers.h"
#include "core/split.h"
#include "data/activities/activity_list.h"
#include "data/activities/event_goods.h"
#include "data/artifacts/artifact_data_center.h"
#include "data/campaign/map_position.h"
#include "data/campaign/stage_rules.h"
#include "data/cross_arena/cross_arena_data_center.h"
#include "data/go_to.h"
#include "data/heroes/hero_fragments.h"
#include "data/labyrinth/elite_transcript_data_center.h"
#include "data/ladder/ladder_data_center.h"
#include "data/open_panels.h"
#include "data/role/role_data_center.h"
#include "data/shop/shop_dots.h"
#include "data/sign_in/sign_in_logic.h"
#include "engine/text.h"
#include "enums/activities.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "features/city/public/functions.h"
#include "features/city/public/sources.h"
#include "framework/panels/function_gate.h"
#include "panels/MaterialOriginPanel.h"
#include "panels/RechargeCompilationPanel.h"
#include "panels/RoulettePanel.h"
#include "panels/UIEliteTranscriptPanel.h"
#include "panels/UILadderMatchPanel.h"
#include "shell/script_entries.h"
#include "shell/texts.h"
#include "tables/by_column.h"
#include "tables/rows/city.h"
#include "tables/rows/club.h"
#include "tables/rows/functions.h"
#include "tables/rows/pantheon.h"
#include "tables/rows/privileges.h"
#include "tables/rows/waves.h"
#include "tables/rules/waves.h"

namespace game::city {

// Whole division drops the two extra digits: frame 120301 is shown as 1203.
int32_t ShownItemId(EItemType kind, int32_t itemId) {
  return kind == EItemType::LimitHeadFrame ? itemId / 100 : itemId;
}

// Scraps and artifacts are filed under their own id, and statue parts share the one row that
// statue 1 names, or key 0 without that statue. Other items put the kind behind the shown id: item
// 1203 of kind 7 gives 120307. Such keys stay distinct as long as a kind has at most two digits.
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
    // A column counts as a source if it has both a place and a text, so gaps between filled
    // columns do no harm and the order of the table is kept.
    if (goTo.empty() || text.empty()) continue;
    if (goTo == "City/SignInPanel" && !SignInLogic::IsSignInShow()) continue;
    // "City/UIBagPanel,1" gives that panel and page 1, and a place without a comma gives page -1.
    // Empty pieces are kept so that the page is still the second piece when something before it is
    // blank.
    const auto pages = Split(goTo, ',', EmptyPieces::Kept);
    const int32_t page = pages.size() < 2 ? -1 : MUtils::PraseInt(pages[1], -1);
    sources.push_back({picture, std::string(goTo), std::string(pages[0]), page,
                       MUtils::PraseInt(function, -1), std::string(text), row.showButton == 1,
                       EItemType{row.itmeType}, row.itmeID});
  }
  return sources;
}

// The bag's page of scraps, for somebody who lacks those that this could be made of.
static bool LacksScraps(const OriginData& source) {
  constexpr int32_t kScraps = 1;
  if (source.panelName != "City/UIBagPanel" || source.pageId != kScraps) return false;
  using enum EItemType;
  // The item's kind decides which stock is looked at: a hero is made of hero scraps, hero scraps
  // of blank ones, and the remaining kinds fall to the artifact scraps.
  switch (source.kind) {
    case Hero: return HeroFragments::GetHeroDebrisData().empty();
    case HeroDebris:
    case HeroDebrisNotSingle: return !HeroFragments::HasBlankScraps();
    default: return ArtifactDataCenter::GetArtifactDebrisData().empty();
  }
}

// Open to the player, but not today.
static bool Rests(const OriginData& source) {
  if (RestsWithItsEvent(source.kind, source.item)) return true;
  if (source.panelName == panels::RechargeCompilationPanel) {  // a battle pass has seasons
    // The page is matched with functionId1, while functionId of the row found serves as the
    // activity type. Without a row, or with a functionId of 0, the page belongs to no season and
    // does not rest.
    const auto tab = FirstBy<&activitiesprivilegeTemplateVO::functionId1>(source.pageId);
    return tab && tab->functionId != 0 && !ListedActivities::HasData(ActivityType{tab->functionId});
  }
  if (source.panelName == panels::RoulettePanel)
    return !ListedActivities::IsActivityOpen(ActivityType::ROULETTE_ACTIVITY);
  if (source.functionID == static_cast<int32_t>(EmFunctionID::BlackMarket)) return !IsBlackMarketInTown();
  if (source.panelName == panels::UIEliteTranscriptPanel)
    return !EliteTranscriptDataCenter::EliteTranscriptIsOpen();
  return source.panelName == panels::UILadderMatchPanel && !LadderDataCenter::IsCheckLadderMatchOpen();
}

// A young club lacks some things. Whoever has no club is led to one.
static bool WaitsForClub(const OriginData& source) {
  return RoleDataCenter::Info().clubId > 0 && !IsClubPanelFunctionOpen(source.place, false);
}

bool IsSourceOpen(const OriginData& source) {
  // The status of the event alone decides here; function, club and scraps are not asked.
  if (source.panelName == "City/CrossArenaPanel")
    return CrossArenaDataCenter::GetActivityStatus() == ActivityStatus::FIGHTING;
  if (!source.IsWave())
    return RoleDataCenter::IsFunctionOpened(source.functionID) && !WaitsForClub(source) && !Rests(source) &&
           !LacksScraps(source);
  // For a wave the page is the id of the stage. An unknown id is closed, and the function to test
  // comes from the stage's difficulty, not from functionID.
  const auto wave = BattleNormalSetVODataCenter::GetTemplateVO(source.pageId, false);
  return wave && RoleDataCenter::IsFunctionOpened(FunctionOf(DifficultyOfWave(source.pageId))) &&
         StageConditions::Of(*wave).Met();
}

bool HasOpenSource(EItemType kind, int32_t item) {
  const auto row =
      obtainTemplateVODataCenter::GetTemplateVO(static_cast<int32_t>(ObtainKey(kind, item)), false);
  // An item without a row has no source. The search ends at the first open one.
  return row && std::ranges::any_of(SourcesOf(*row), IsSourceOpen);
}

// What opens a stage of the campaign: the player's level, if he has come so far, or else the way there.
static std::string WhatOpensStage(int32_t id) {
  const auto wave = BattleNormalSetVODataCenter::GetTemplateVO(id, false);
  // The level is named only when the stage before is done and the level is what is left. In other
  // cases, an unknown id included, the name of the stage itself is returned.
  const bool waits_for_level =
      wave && StageConditions::Of(*wave).previous && !StageConditions::Of(*wave).level;
  return waits_for_level ? TextOf("LevelOpen_At", wave->activeLevel) : WaveName(id);
}

std::string OpenCondition(const OriginData& source) {
  const int32_t needed =
      source.IsWave() ? static_cast<int32_t>(FunctionOf(DifficultyOfWave(source.pageId))) : source.functionID;
  // A wave whose difficulty is still locked passes on to the function's own condition at the end.
  if (source.IsWave() && RoleDataCenter::IsFunctionOpened(needed)) return WhatOpensStage(source.pageId);
  // Scraps and club are asked before the function, because both can close a source whose function
  // is open and would otherwise be reported as resting.
  if (LacksScraps(source)) return TextOf("MaterialOrigin_NoScraps");
  if (WaitsForClub(source)) {
    const int32_t function = ClubFunctionOfPlace(source.place);
    return TextOf("ClubLevelOpen_At",
                  ClubFunctionTemplateVODataCenter::GetTemplateVO(function, true)->openLv);
  }
  // An open function may rest between two rounds.
  if (RoleDataCenter::IsFunctionOpened(needed)) return TextOf("MaterialOrigin_Rests");
  // Reached only while the function is closed. A function without a row gives an empty text.
  const auto function = NewFunctionTemplateVODataCenter::GetTemplateVO(needed, false);
  return function ? OpeningCondition(*function) : "";
}

void GoToSource(const OriginData& source) {
  if (source.panelName.starts_with("ILR_")) {
    // Scripts receive the name of the list as well, and the list is not closed here. The other
    // branch closes it once GoTo reports success, so a refused way leaves the player at the list.
    ILRContext::CallStaticFunc("ILRMaterialOriginListItem", "OnGoToBtnClicked",
                               {source.panelName, source.pageId, std::string(panels::MaterialOriginPanel)});
  } else if (GoTo(source.place)) {
    CloseLocalPanel(panels::MaterialOriginPanel);
  }
}

}  // namespace game::city
