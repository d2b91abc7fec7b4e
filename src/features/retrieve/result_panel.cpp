/*
 * Shows the player what giving up or renewing the chosen things brings, and sends the order once
 * it is confirmed. OnOpen keeps the choice, fills the grid of given things and asks the server for
 * the preview; OnConfirmClick sends the same Order again as the real request. Meanwhile the panel
 * watches heroes and gear and closes as soon as a chosen thing differs from its entry. The flag
 * sending_ joins the two: it stops a second order and silences the watch while the first is under
 * way.
 */
#include <algorithm>

#include "data/formation/lineup_guards.h"
#include "data/items/cost.h"
#include "data/retrieve/retrieve_data_center.h"
#include "data/talents/equip_gifts_data_center.h"
#include "data_types/EQUIP_IN_SLOT.h"
#include "data_types/HERO_DATA_LIST.h"
#include "data_types/ORNAMENT_IN_SLOT.h"
#include "engine/ui/toggle.h"
#include "enums/items.h"
#include "features/retrieve/modes.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UIRetrieveResultPanel.h"
#include "protocol/send.h"
#include "protocol/smelter.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "widgets/buttons/button3.h"
#include "widgets/items/award_grid.h"
#include "widgets/items/price.h"
#include "widgets/parts/show_text.h"

namespace game::retrieve {
namespace {

// What the chosen things would give back, before they are gone.
class UIRetrieveResultPanel : public PanelOf<panels::UIRetrieveResultPanel> {
 public:
  void OnOpen(std::string question, ERetrieveType operation, ERetrieveItemType kind,
              Shared<List<Entry>> chosen, int32_t gems) override {
    title->SetText(question);
    operation_ = operation;
    kind_ = static_cast<int32_t>(kind);
    // A null list counts as an empty choice. The vector is the panel's own, but the entries are
    // shared with the caller.
    chosen_ = chosen ? Entries(chosen->begin(), chosen->end()) : Entries();
    cost_ = {EItemType::Diamond, 0, gems};
    sending_ = false;

    const auto given = MakeShared<List<Shared<RewardData>>>();
    for (const Entry& entry : chosen_) AwardGridCtrl::AddReward(given, entry->itemId, entry->itemType, 0);
    givenGrid->ShowAwards(given);
    for (size_t i = 0; i < chosen_.size(); ++i) {
      // Relies on the grid having one cell for each chosen entry, in the same order, so it has to
      // follow ShowAwards.
      givenGrid->listAwardCtrl()[i]->IconCtrl().SetHerolv(chosen_[i]->itemLv);
    }
    const bool heroes = kind_ == static_cast<int32_t>(ERetrieveItemType::Hero);
    fate->SetText(TextOf(Splits() ? "Retrieve_Lost" : heroes ? "Retrieve_KeptHero" : "Retrieve_Kept"));
    const auto keys = heroes ? ChosenHeroKeys(chosen_) : std::vector<int64_t>();
    part::ShowText(team, {Splits() ? TellLosses(keys) : TellWhoFights(keys)});
    returnGrid->ShowAwards(MakeShared<List<Shared<RewardData>>>());
    confirmToggle->SetValue(false);
    confirmGroup->SetActive(NeedsTick());
    // Called by hand, so that the button fits the cleared toggle from the start.
    OnTick();
    // The retrieve panel passes -1 for a page without a price, so whatever is not above 0 hides
    // the price and skips the check in OnConfirmClick.
    price->node().SetActive(cost_.count > 0);
    if (cost_.count > 0) price->Show(cost_);
    Watch({EmDataType::HERO_DATA_LIST, EmDataType::EQUIP_IN_SLOT, EmDataType::ORNAMENT_IN_SLOT},
          &UIRetrieveResultPanel::LeaveIfChanged);
    Splits() ? ShowPreview<GC_Smelter_Show_Decompose_Msg>(SmelterCGMessage::CG_Smelter_Show_Decompose)
             : ShowPreview<GC_Smelter_Show_Recover_Msg>(SmelterCGMessage::CG_Smelter_Show_Recover);
  }

  void OnTick() { btnConfirm->SetIsEnabled(!NeedsTick() || confirmToggle->Value()); }

  KXTask<> OnConfirmClick() {
    // Drops a second click while the first order is under way, and asks for the tick again besides
    // the state of the button.
    if (sending_ || (NeedsTick() && !confirmToggle->Value())) co_return;
    if (cost_.count > 0 && !cost_.Enough()) {
      ClosePanel();
      cost_.ShowOrigin();
      co_return;
    }
    // Must be set before the wait: the order itself changes the watched data, and LeaveIfChanged
    // would report that as a change from elsewhere.
    sending_ = true;
    const auto sending =
        Send(Splits() ? SmelterCGMessage::CG_Smelter_Decompose : SmelterCGMessage::CG_Smelter_Recover, kind_,
             Order());
    const auto sent = co_await sending;
    sending_ = false;
    if (!sent) {
      // Changes that came in during the wait were passed over, so they are looked at now. If there
      // were none, the panel stays open and the player can try again.
      LeaveIfChanged();
      co_return;
    }
    if (Splits()) RetrieveDataCenter::ReleaseSplitList();
    ClosePanel();
  }

 private:
  bool Splits() const { return operation_ == ERetrieveType::Split; }
  // The free function of the same name judges the things alone; renewing them needs no tick.
  bool NeedsTick() const { return Splits() && retrieve::NeedsTick(chosen_); }
  List<Shared<SmelterInfo>> Order() const {
    List<Shared<SmelterInfo>> order;
    for (const Entry& entry : chosen_) {
      const auto thing = order.emplace_back(MakeShared<SmelterInfo>());
      thing->key = entry->key;
      thing->itemType = entry->itemType;
      thing->count = entry->count;
    }
    return order;
  }

  template <class Answer, class Sender>
  KXTask<> ShowPreview(Sender sender) {
    const auto asking = Send<Answer>(sender, kind_, Order());
    const auto preview = co_await asking;
    // Without an answer the grid keeps the empty list that OnOpen gave it.
    if (preview) returnGrid->ShowAwards(preview->rewardList);
  }
  // What the player sees here must be what is taken.
  void LeaveIfChanged() {
    // One changed thing is enough to close the panel, as the order names all of them.
    if (sending_ || std::ranges::all_of(chosen_, [](const Entry& entry) { return IsAsShown(*entry); }))
      return;
    Toast("Retrieve_Changed");
    ClosePanel();
  }

  Field<UILabel> title{"title"};
  Field<UILabel> fate{"fate"};  // of the given
  Field<UILabel> team{"team"};
  Field<AwardGridCtrl> givenGrid{"given"};
  Field<AwardGridCtrl> returnGrid{"returned"};
  Field<Node> confirmGroup{"confirmGroup"};
  Field<UIToggle> confirmToggle{"confirmToggle"};
  Field<PriceCtrl> price{"price"};
  Field<UIButton3> btnConfirm{"btnConfirm"};
  ERetrieveType operation_ = ERetrieveType::Split;
  int32_t kind_ = 0;
  Entries chosen_;
  Cost cost_;
  bool sending_ = false;
};
const PanelClass<UIRetrieveResultPanel, &UIRetrieveResultPanel::OnConfirmClick,
                 &UIRetrieveResultPanel::OnTick>
    kResultPanel(panels::UIRetrieveResultPanel);
// Uses the real rules of the page to choose the heroes. The arguments stand in the order of
// OnOpen.
const PanelSample kResultSample(
    panels::UIRetrieveResultPanel,
    {.player = "veteran", .args = [] {
       constexpr auto kType = RetrieveType::RT_Retrieve;
       const auto list = MakeShared<List<Entry>>();
       for (const Entry& entry : ChooseForPlayer(kType, PageOf(kType).candidates())) list->push_back(entry);
       return Args{TextOf(PageOf(kType).question), ERetrieveType::Split, ERetrieveItemType::Hero, list, 0};
     }});

}  // namespace
}  // namespace game::retrieve
