/*
 * Decides whether a panel may open, by the game function or club function it belongs to. Two
 * tables map names to function ids, FunctionOf searches either, and the checks ask PanelPorts
 * whether that function is opened. The tables are independent: ClubShop stands in both, under Club
 * in the first and Treasure in the second, while ClubWarMainPanel stands only in the second. A
 * caller that cares for both conditions must therefore make both checks.
 */
#include "framework/panels/function_gate.h"

#include <algorithm>

#include "enums/functions.h"
#include "framework/ui_context.h"
#include "panels/ActivityPanel.h"
#include "panels/ArenaPanel.h"
#include "panels/BagPanel.h"
#include "panels/BettingPanel.h"
#include "panels/CDKpanel.h"
#include "panels/ClubFbEntrancePanel.h"
#include "panels/ClubInfoPanel.h"
#include "panels/ClubRedPacket.h"
#include "panels/ClubShop.h"
#include "panels/ClubWarMainPanel.h"
#include "panels/ClubWorldBossUIPanel.h"
#include "panels/Clubcontribution.h"
#include "panels/DailyInstancePanel.h"
#include "panels/DailyTaskPanel.h"
#include "panels/EliteCopyPanel.h"
#include "panels/EquipmentBagPanel.h"
#include "panels/EquipmentBuildPanel.h"
#include "panels/FirstChargePanel.h"
#include "panels/GrowthFundPanel.h"
#include "panels/HeroCompoundPanel.h"
#include "panels/HeroPanel.h"
#include "panels/ImpressPanel.h"
#include "panels/MailPanel.h"
#include "panels/OperationCardsPanel.h"
#include "panels/OrnamentBagPanel.h"
#include "panels/PetPanel.h"
#include "panels/RechargeCompilationPanel.h"
#include "panels/RecruitPanel.h"
#include "panels/RetrievePanel.h"
#include "panels/RoulettePanel.h"
#include "panels/ShakeDicePanel.h"
#include "panels/SignInPanel.h"
#include "panels/TASKPANEL.h"
#include "panels/TavernQuestPanel.h"
#include "panels/TotalRankingPanel.h"
#include "panels/TotalShop.h"
#include "panels/TreasureUIPanel.h"
#include "panels/UIEquipListPanel.h"
#include "panels/UIGameSetting.h"
#include "panels/UIOrnamentPickPanel.h"
#include "panels/UIRechargePanel.h"
#include "panels/UITaskNewPanel.h"
#include "panels/WorldBossEntencePanel.h"
#include "panels/WorldBossUIPanel.h"

namespace game {
namespace {

// The game function that opens each panel.
constexpr std::pair<std::string_view, EmFunctionID> kPanelFunctions[] = {
    {panels::HeroPanel, EmFunctionID::Hero},
    {panels::BagPanel, EmFunctionID::Bag},
    {panels::RecruitPanel, EmFunctionID::GodClub},
    {panels::TASKPANEL, EmFunctionID::Task},
    {panels::UITaskNewPanel, EmFunctionID::Task},
    {panels::SignInPanel, EmFunctionID::SignIn},
    {panels::FirstChargePanel, EmFunctionID::FisrtRecharge},
    {panels::UIRechargePanel, EmFunctionID::Recharge},
    {panels::RechargeCompilationPanel, EmFunctionID::MonthCard},
    {panels::UIEquipListPanel, EmFunctionID::EquipmentBag},
    {panels::EquipmentBagPanel, EmFunctionID::EquipmentBag},
    {panels::ArenaPanel, EmFunctionID::Arena},
    {panels::UIOrnamentPickPanel, EmFunctionID::OrnamentGrab},
    {panels::OrnamentBagPanel, EmFunctionID::OrnamentBag},
    {panels::UIGameSetting, EmFunctionID::Settings},
    {panels::TotalRankingPanel, EmFunctionID::Ranking},
    {panels::MailPanel, EmFunctionID::Email},
    {panels::ImpressPanel, EmFunctionID::Impress},
    {panels::DailyInstancePanel, EmFunctionID::DailyInstance},
    {panels::TreasureUIPanel, EmFunctionID::LookForGod},
    {panels::BettingPanel, EmFunctionID::Betting},
    {panels::GrowthFundPanel, EmFunctionID::GrowthFund},
    {panels::ActivityPanel, EmFunctionID::Activity},
    {panels::TotalShop, EmFunctionID::Store},
    {panels::RetrievePanel, EmFunctionID::EquipmentBreakingUp},
    {panels::CDKpanel, EmFunctionID::CDK},
    {panels::DailyTaskPanel, EmFunctionID::DAILY_TASK},
    {panels::ClubRedPacket, EmFunctionID::Club},
    {panels::ClubInfoPanel, EmFunctionID::Club},
    {panels::ClubShop, EmFunctionID::Club},
    {panels::Clubcontribution, EmFunctionID::Club},
    {panels::ClubFbEntrancePanel, EmFunctionID::Club},
    {panels::ShakeDicePanel, EmFunctionID::Club},
    {panels::PetPanel, EmFunctionID::Pet},
    {panels::RoulettePanel, EmFunctionID::Roulette},
    {panels::OperationCardsPanel, EmFunctionID::GoldenEgg},
    {panels::WorldBossUIPanel, EmFunctionID::WorldBoss},
    {panels::EquipmentBuildPanel, EmFunctionID::Smithy},
    {panels::HeroCompoundPanel, EmFunctionID::CreationArray},
    {panels::EliteCopyPanel, EmFunctionID::EliteCopyNew},
    {panels::TavernQuestPanel, EmFunctionID::TavernQuest},
    {panels::WorldBossEntencePanel, EmFunctionID::TimeLimitFunc},
};

// What a club must have opened first. Of the combined shop, some pages.
constexpr std::pair<std::string_view, EmClubFunctionID> kClubFunctions[] = {
    {panels::ClubInfoPanel, EmClubFunctionID::Hall},
    {panels::ClubShop, EmClubFunctionID::Treasure},
    {panels::Clubcontribution, EmClubFunctionID::Contribution},
    {panels::ClubFbEntrancePanel, EmClubFunctionID::Instance},
    {panels::ClubRedPacket, EmClubFunctionID::RedHongBao},
    {panels::ShakeDicePanel, EmClubFunctionID::ShakeDice},
    {panels::ClubWarMainPanel, EmClubFunctionID::WuExploit},
    {panels::ClubWorldBossUIPanel, EmClubFunctionID::ArmyBoss},
    {"City/CombineShopPanel,2", EmClubFunctionID::NormalShop},
    {"City/CombineShopPanel,4", EmClubFunctionID::ShakeDice},
    {"City/CombineShopPanel,7", EmClubFunctionID::WuExploit},
};

// 0 for a panel that is always open.
template <class Rows>
int FunctionOf(const Rows& rows, std::string_view panel) {
  // Compares whole names, case included, and takes the first match, so a second row with the same
  // name would have no effect. Zero stands for "no row", which means that a function whose id is 0
  // could not be gated through these tables. The enumerators of both tables come back as plain
  // int, and the caller must remember which kind of id it holds.
  const auto* found = std::ranges::find(rows, panel, [](const auto& row) { return row.first; });
  return found == std::end(rows) ? 0 : static_cast<int>(found->second);
}

}  // namespace

// Several panels may share one id, as TASKPANEL and UITaskNewPanel do with Task, so the id does
// not lead back to a single panel.
int FunctionOfPanel(std::string_view panelName) { return FunctionOf(kPanelFunctions, panelName); }
// A place is a panel's name or, for the combined shop, its name with a comma and the page:
// "City/CombineShopPanel,4" gives ShakeDice. The page is part of the key, so without it, or with a
// page that has no row, the result is 0.
int ClubFunctionOfPlace(std::string_view place) { return FunctionOf(kClubFunctions, place); }

// Not a mere query: when the function is closed, the player is told through the ports before false
// comes back, so call it when a panel is really about to open. A name without a row passes without
// asking the ports. Club conditions play no part here, so ClubWarMainPanel passes even while its
// club function is closed.
bool CheckPanelFunction(std::string_view panelName) {
  const int function = FunctionOfPanel(panelName);
  PanelPorts& ports = PanelPorts::Get();
  if (function == 0 || ports.IsFunctionOpened(function)) return true;
  ports.TellFunctionClosed(function);
  return false;
}

// Tells only whether the name has a row in the club table, not whether the club has opened it. For
// the combined shop it needs the page as well.
bool IsClubPanel(std::string_view panelName) { return ClubFunctionOfPlace(panelName) != 0; }

// The club's counterpart of CheckPanelFunction, with the notice left to the caller: pass false for
// showOpenTip to ask quietly, for instance to decide how a button looks. A place without a row
// counts as open, so true does not mean that the place belongs to a club; IsClubPanel answers
// that. The game function Club from the first table is not checked here.
bool IsClubPanelFunctionOpen(std::string_view place, bool showOpenTip) {
  const int function = ClubFunctionOfPlace(place);
  PanelPorts& ports = PanelPorts::Get();
  if (function == 0 || ports.IsClubFunctionOpened(function)) return true;
  if (showOpenTip) ports.TellClubFunctionClosed(function);
  return false;
}

}  // namespace game
