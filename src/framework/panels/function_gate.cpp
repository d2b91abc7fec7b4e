#include "framework/panels/function_gate.h"

#include <algorithm>
#include <span>

#include "framework/ui_context.h"
#include "panels.h"

namespace game {
namespace {

using Row = std::pair<std::string_view, int>;

constexpr Row kPanelFunctions[] = {
    {UIPanelDefine::HeroPanel, 1},
    {UIPanelDefine::ActivityPanel, 26},
    {UIPanelDefine::BagPanel, 2},
    {UIPanelDefine::TotalShop, 28},
    {UIPanelDefine::RecruitPanel, 3},
    {UIPanelDefine::WorldBossUIPanel, 143},
    {UIPanelDefine::TASKPANEL, 4},
    {UIPanelDefine::RetrievePanel, 31},
    {UIPanelDefine::SignInPanel, 5},
    {UIPanelDefine::CDKpanel, 36},
    {UIPanelDefine::FirstChargePanel, 6},
    {UIPanelDefine::ClubRedPacket, 47},
    {UIPanelDefine::UIRechargePanel, 7},
    {UIPanelDefine::ClubInfoPanel, 47},
    {UIPanelDefine::RechargeCompilationPanel, 8},
    {UIPanelDefine::ClubShop, 47},
    {UIPanelDefine::UIEquipListPanel, 10},
    {UIPanelDefine::Clubcontribution, 47},
    {UIPanelDefine::ArenaPanel, 12},
    {UIPanelDefine::ClubFbEntrancePanel, 47},
    {UIPanelDefine::UIOrnamentPickPanel, 13},
    {UIPanelDefine::ShakeDicePanel, 47},
    {UIPanelDefine::OrnamentBagPanel, 14},
    {UIPanelDefine::DailyTaskPanel, 38},
    {UIPanelDefine::UIGameSetting, 17},
    {UIPanelDefine::EliteCopyPanel, 172},
    {UIPanelDefine::TotalRankingPanel, 18},
    {UIPanelDefine::HeroCompoundPanel, 170},
    {UIPanelDefine::MailPanel, 19},
    {UIPanelDefine::EquipmentBuildPanel, 169},
    {UIPanelDefine::ImpressPanel, 20},
    {UIPanelDefine::TavernQuestPanel, 179},
    {UIPanelDefine::PetPanel, 94},
    {UIPanelDefine::DailyInstancePanel, 22},
    {UIPanelDefine::TreasureUIPanel, 23},
    {UIPanelDefine::BettingPanel, 24},
    {UIPanelDefine::GrowthFundPanel, 25},
    {UIPanelDefine::EquipmentBagPanel, 10},
    {UIPanelDefine::RoulettePanel, 101},
    {UIPanelDefine::OperationCardsPanel, 112},
    {UIPanelDefine::WorldBossEntencePanel, 215},
};

constexpr Row kClubFunctions[] = {
    {UIPanelDefine::ClubRedPacket, 5},
    {UIPanelDefine::ClubInfoPanel, 1},
    {UIPanelDefine::ClubShop, 2},
    {UIPanelDefine::Clubcontribution, 3},
    {UIPanelDefine::ClubFbEntrancePanel, 4},
    {UIPanelDefine::ShakeDicePanel, 10},
    {UIPanelDefine::ClubWorldBossUIPanel, 20},
    {UIPanelDefine::ClubWarMainPanel, 12},
};

int FunctionOf(std::span<const Row> rows, std::string_view panel) {
  const auto found = std::ranges::find(rows, panel, &Row::first);
  return found == rows.end() ? 0 : found->second;
}

}  // namespace

bool IsPanelFunctionOpen(std::string_view panelName, bool showOpenTip) {
  const int function = FunctionOf(kPanelFunctions, panelName);
  PanelPorts& ports = PanelPorts::Get();
  if (function == 0 || ports.IsFunctionOpened(function)) return true;
  if (showOpenTip) ports.TellFunctionClosed(function);
  return false;
}

bool IsClubPanel(std::string_view panelName) { return FunctionOf(kClubFunctions, panelName) != 0; }

bool IsClubPanelFunctionOpen(std::string_view panelName, bool showOpenTip) {
  const int function = FunctionOf(kClubFunctions, panelName);
  PanelPorts& ports = PanelPorts::Get();
  if (function == 0 || ports.IsClubFunctionOpened(function)) return true;
  if (showOpenTip) ports.TellClubFunctionClosed(function);
  return false;
}

}  // namespace game
