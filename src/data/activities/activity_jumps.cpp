#include <algorithm>

#include "core/numbers.h"
#include "data/activities/operation_activity_data_center.h"
#include "data/arena/arena_data_center.h"
#include "data/artifacts/artifact_data_center.h"
#include "data/heroes/hero_data_center.h"
#include "data/open_panels.h"
#include "data/role/role_data_center.h"
#include "framework/panels/open_panel.h"
#include "panels/ArenaPanel.h"
#include "panels/CombineShopPanel.h"
#include "panels/DirectionalRecruitPanel.h"
#include "panels/EquipmentBagPanel.h"
#include "panels/EquipmentBuildPanel.h"
#include "panels/HeroPanel.h"
#include "panels/OperationActivityPanel.h"
#include "panels/OperationCardsPanel.h"
#include "panels/RecruitPanel.h"
#include "panels/RoulettePanel.h"
#include "panels/UIFbLevelPanel.h"
#include "shell/game_state.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/constants.h"
#include "tables/rows/waves.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

using JumpResult = OperationActivityDataCenter::JumpResult;
using enum OperationActivityDataCenter::JumpResult;

constexpr int32_t kNoJumpArgument = -1;
constexpr int32_t kStatuePartsPage = 2;  // of the directional recruit

constexpr std::pair<std::string_view, void (*)(GameStateManager&)> kSceneJumps[] = {
    {"InfiniteTowerPanel", [](GameStateManager& game) { game.StartTowerScene(); }},
    {"ArenaPanel", [](GameStateManager& game) { game.StartArenaScene(); }},
    {"OrnamentPickPanel", [](GameStateManager& game) { game.StartOrnamentScene(false, false); }}};

// What a panel needs when it is opened without an argument.
struct PanelJump {
  std::string_view panel;
  EmFunctionID function;
  JumpResult result = kOverCentre;
  ActivityType activity = ActivityType::NONE;
};
constexpr PanelJump kPanelJumps[] = {
    {UIPanelDefine::HeroPanel, EmFunctionID::Hero, kCentreClosed},
    {UIPanelDefine::EquipmentBuildPanel, EmFunctionID::Smithy, kCentreClosed},
    {UIPanelDefine::EquipmentBagPanel, EmFunctionID::EquipmentBag, kCentreClosed},
    {UIPanelDefine::DirectionalRecruitPanel, EmFunctionID::None, kCentreClosed},
    {UIPanelDefine::RecruitPanel, EmFunctionID::GodClub},
    {UIPanelDefine::OperationCardsPanel, EmFunctionID::GoldenEgg, kOverCentre, ActivityType::ACTIVITY_EGG},
    {UIPanelDefine::RoulettePanel, EmFunctionID::Roulette, kOverCentre, ActivityType::ROULETTE_ACTIVITY},
    {UIPanelDefine::CombineShopPanel, EmFunctionID::Store}};

JumpResult OpenJumpTarget(std::string_view panel, JumpResult way, Args args = {}) {
  if (way == kCentreClosed) OperationActivityDataCenter::CloseActivityPanel();
  MUtils::OpenPanel(panel, std::move(args));
  return way;
}

JumpResult RefuseJump(std::string_view textKey) {
  Toast(textKey);
  return kNoPanel;
}

// Without the list, its answer opens the panel.
JumpResult JumpToArena() {
  const bool known = ArenaDataCenter::HasArenaInfo();
  if (known) {
    MUtils::OpenPanel(UIPanelDefine::ArenaPanel);
  } else {
    ArenaDataCenter::State().isOpenningPanel = true;
  }
  ArenaCGMessage::CG_Show_Arena();
  return known ? kOverCentre : kNoPanel;
}

JumpResult JumpToPanel(std::string_view panel) {
  if (panel == UIPanelDefine::ArenaPanel) return JumpToArena();
  const auto jump = std::ranges::find(kPanelJumps, panel, &PanelJump::panel);
  if (jump == std::end(kPanelJumps)) return OpenJumpTarget(panel, kOverCentre);
  if (jump->function != EmFunctionID::None && !RoleDataCenter::IsFunctionOpenedAndShowTips(jump->function))
    return kNoPanel;
  if (jump->activity != ActivityType::NONE && !OperationActivityDataCenter::IsActivityOpen(jump->activity))
    return RefuseJump("desID105");
  return OpenJumpTarget(panel, jump->result);
}

bool HasUseForArtifacts() {
  return RoleDataCenter::IsFunctionOpened(EmFunctionID::Artifact) &&
         (!ArtifactDataCenter::GetServerArtifactList(false).empty() ||
          HeroDataCenter::HasHeroAboveStarAndIsLegendary(
              StaticDataCenter::GetConstVO()->artifact_Unlock_Star));
}

JumpResult JumpToPage(std::string_view panel, int32_t page) {
  if (panel == UIPanelDefine::HeroPanel || panel == UIPanelDefine::EquipmentBuildPanel)
    return JumpToPanel(panel);
  if (panel == UIPanelDefine::UIFbLevelPanel) {
    const auto wave = StaticDataCenter::GetBattleNormalTemplate(page);
    return wave ? OpenJumpTarget(panel, kOverCentre, {wave->waveID, wave->waveID}) : kNoPanel;
  }
  if (panel == UIPanelDefine::EquipmentBagPanel) {
    if (!RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::EquipmentBag)) return kNoPanel;
    return HasUseForArtifacts() ? OpenJumpTarget(panel, kCentreClosed, {page})
                                : RefuseJump("clickTipsshenqi");
  }
  if (panel == UIPanelDefine::DirectionalRecruitPanel) {
    const bool open =
        page == kStatuePartsPage && RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::PantheonLoot);
    return open ? OpenJumpTarget(panel, kCentreClosed, {page}) : kNoPanel;
  }
  return OpenJumpTarget(panel, kOverCentre, {page});
}

}  // namespace

JumpResult OperationActivityDataCenter::Jump(std::string_view jumpStr) {
  if (jumpStr.empty()) return kNoPanel;
  for (const auto& [name, start] : kSceneJumps) {
    if (name != jumpStr) continue;
    start(GameStateManager::Instance());
    return kNoPanel;
  }
  const ProgressParts parts(jumpStr, ',');
  const int32_t page = MUtils::PraseInt(parts.Text(1), kNoJumpArgument);
  return page == kNoJumpArgument ? JumpToPanel(parts.Text(0)) : JumpToPage(parts.Text(0), page);
}

void OperationActivityDataCenter::CloseActivityPanel() {
  CloseLocalPanel(UIPanelDefine::OperationActivityPanel);
}

}  // namespace game
