/*
 * Shared actions of the war's screens: asking for news, opening panels for a chosen territory or
 * fort, collecting, and showing rewards and morale. Panels find their territory through the choice
 * kept in the store, so the choice has to be made before ShowTerritory is called.
 */
#include "features/cross_alliance/war_actions.h"

#include "core/lifetime.h"
#include "data/items/reward_popup.h"
#include "data/under_way.h"
#include "engine/scene/node.h"
#include "panels/UICrossAllianceBuyPopupPanel.h"
#include "panels/UICrossAllianceCommonTipsPanel.h"
#include "panels/UICrossAllianceMainBuyPopupPanel.h"
#include "panels/UICrossAlliancePointPanel.h"
#include "tables/rows/cross_alliance.h"
#include "widgets/live_values.h"
#include "widgets/parts/show_count.h"

namespace game::cross_alliance {
namespace {

PerLogin<UnderWay> asking;

}  // namespace

bool IsWarOn() { return War::GetActivityStatus() == CrossAllianceActivityStatus::FIGHTING; }

void AskForWar() {
  // Several screens call this, some on opening and one by timer; while one request is under way
  // the others send nothing.
  if (!asking->Has()) CrossmineCGMessage::CG_Show_CrossMine_Info(true, asking->Begin());
}

void OfferOrders(Gain gain, const Shared<CrossMineFortData>& fort) {
  // Without orders the shop opens whatever the gain, and the fort is dropped.
  if (War::GetMilitaryItemNumber() < 1) return Open(panels::UICrossAllianceMainBuyPopupPanel);
  Open(panels::UICrossAllianceBuyPopupPanel, static_cast<int32_t>(gain), fort);
}

void OpenTerritory(int32_t territory) {
  constexpr int32_t kNone = -1;
  // With no fort chosen, the territory panel looks for one itself.
  War::ChooseFort(territory, kNone);
  ShowTerritory();
}

void OpenOwnFort(const CrossMineFortData& fort) {
  War::ChooseFort(fort.manorId, fort.fortId);
  // Own makes the panel check that the fort still belongs to the player before opening it.
  ShowTerritory(FortOpens::Own);
}

void ShowTerritory(FortOpens opens) {
  // A territory that cannot be found opens nothing.
  if (const auto territory = War::GetTerritoryById(War::State().curTerritorId))
    Open(panels::UICrossAlliancePointPanel, territory, static_cast<int32_t>(opens));
}

void Collect(const CrossMineFortData& fort) {
  const auto place = MakeShared<CrossMineFetchNData>();
  place->manorId = fort.manorId;
  place->fortId = fort.fortId;
  CrossmineCGMessage::CG_CrossMine_Fetch_Reward({place});
}

void ShowCollected() {
  // The reward is taken out of the store, not just read, because the territory panel calls this on
  // every redraw.
  if (const auto reward = War::TakeCollected())
    CommonRewardPanel::Show(reward->rewardList, {.source = reward->type});
}

void ShowTip(Tip tip, Node& at) {
  Open(panels::UICrossAllianceCommonTipsPanel, static_cast<int32_t>(tip), Ref<Node>(&at));
}

void ShowMorale(UIProgressBar& bar, UILabel& caption, int32_t morale) {
  const int32_t most = War::Constants().moraleTop;
  // A morale of 30 with a top of 120 fills a quarter of the bar.
  bar.SetValue(Ratio(morale, most));
  part::ShowCount(&caption, morale, most);
}

}  // namespace game::cross_alliance
