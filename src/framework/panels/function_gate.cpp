#include "framework/panels/function_gate.h"

#include <algorithm>
#include <span>

#include "framework/ui_context.h"
#include "panels.h"

namespace game {
namespace {

using Row = std::pair<std::string_view, int>;

// The game function that opens each panel, by its id in the table NewFunctionTemplateVO.
constexpr Row kPanelFunctions[] = {
    {panels::HeroPanel, 1},
    {panels::ActivityPanel, 26},
    {panels::BagPanel, 2},
    {panels::TotalShop, 28},
    {panels::RecruitPanel, 3},
    {panels::WorldBossUIPanel, 143},
    {panels::TASKPANEL, 4},
    {panels::UITaskNewPanel, 4},
    {panels::RetrievePanel, 31},
    {panels::SignInPanel, 5},
    {panels::CDKpanel, 36},
    {panels::FirstChargePanel, 6},
    {panels::ClubRedPacket, 47},
    {panels::UIRechargePanel, 7},
    {panels::ClubInfoPanel, 47},
    {panels::RechargeCompilationPanel, 8},
    {panels::ClubShop, 47},
    {panels::UIEquipListPanel, 10},
    {panels::Clubcontribution, 47},
    {panels::ArenaPanel, 12},
    {panels::ClubFbEntrancePanel, 47},
    {panels::UIOrnamentPickPanel, 13},
    {panels::ShakeDicePanel, 47},
    {panels::OrnamentBagPanel, 14},
    {panels::DailyTaskPanel, 38},
    {panels::UIGameSetting, 17},
    {panels::EliteCopyPanel, 172},
    {panels::TotalRankingPanel, 18},
    {panels::HeroCompoundPanel, 170},
    {panels::MailPanel, 19},
    {panels::EquipmentBuildPanel, 169},
    {panels::ImpressPanel, 20},
    {panels::TavernQuestPanel, 179},
    {panels::PetPanel, 94},
    {panels::DailyInstancePanel, 22},
    {panels::TreasureUIPanel, 23},
    {panels::BettingPanel, 24},
    {panels::GrowthFundPanel, 25},
    {panels::EquipmentBagPanel, 10},
    {panels::RoulettePanel, 101},
    {panels::OperationCardsPanel, 112},
    {panels::WorldBossEntencePanel, 215},
};

// What a club must have opened first, by its id in ClubFunctionTemplateVO.
constexpr Row kClubFunctions[] = {
    {panels::ClubRedPacket, 5},         {panels::ClubInfoPanel, 1},       {panels::ClubShop, 2},
    {panels::Clubcontribution, 3},      {panels::ClubFbEntrancePanel, 4}, {panels::ShakeDicePanel, 10},
    {panels::ClubWorldBossUIPanel, 20}, {panels::ClubWarMainPanel, 12},
};

// 0 for a panel that is always open.
int FunctionOf(std::span<const Row> rows, std::string_view panel) {
  const auto found = std::ranges::find(rows, panel, &Row::first);
  return found == rows.end() ? 0 : found->second;
}

}  // namespace

int FunctionOfPanel(std::string_view panelName) { return FunctionOf(kPanelFunctions, panelName); }

bool CheckPanelFunction(std::string_view panelName) {
  const int function = FunctionOfPanel(panelName);
  PanelPorts& ports = PanelPorts::Get();
  if (function == 0 || ports.IsFunctionOpened(function)) return true;
  ports.TellFunctionClosed(function);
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
