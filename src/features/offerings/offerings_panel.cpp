/*
 * Shows the offerings panel, on which gems bring gold, and passes draw results on to the fortune
 * stick page. The server's answers arrive in the Receive methods; those about offerings end in
 * Show, which stores the count in made_ and redraws through ShowOffering. The answers about sticks
 * update the red dot and, while the page is running, go on to it. NextRow and Left read made_
 * unchecked, so they may be called only once it is filled.
 */
#include "data/items/cost.h"
#include "data/offerings/impress_screen.h"
#include "data/role/role_data_center.h"
#include "data_types/PLAYERINFO.h"
#include "engine/format.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "enums/items.h"
#include "features/offerings/fortune_sticks.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ImpressPanel.h"
#include "shell/format_number.h"
#include "shell/notices.h"
#include "shell/pop_tips.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "tables/rows/charge.h"
#include "tables/rows/offerings.h"
#include "tables/rows/role.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/tabs.h"
#include "widgets/items/price.h"
#include "widgets/money/money_bar.h"
#include "widgets/players/vip_privilege_tip.h"

namespace game::offerings {
namespace {

// Gold for gems, a few times a day, and a fortune stick with each.
class ImpressPanel : public PanelOf<panels::ImpressPanel>, public ImpressScreen {
 public:
  void OnOpen() override {
    // Both halves stay hidden until an answer arrives, so a count from an earlier opening is never
    // shown.
    made_.reset();
    offering->SetActive(false);
    noneLeft->SetActive(false);
    Keep(ScreenSlot<ImpressScreen>::Fill(*this));
    Watch(EmDataType::PLAYERINFO, &ImpressPanel::ShowOffering);
    // The handler is taken off while the first tab is selected, so that this selection doesn't ask
    // as well; AskWith below takes care of the first request.
    tabs->OnTabSelected = {};
    tabs->SelectTab(0);
    tabs->OnTabSelected = [this](int) { Ask(); };
    AskWith(&ImpressPanel::Ask);
  }

  void OnImpressClicked() {
    // Until the server has told the count, neither the next price nor the rest of the day's
    // offerings is known.
    if (!made_) return;
    const auto next = NextRow();
    if (next && !PriceOf(*next).Check()) return;
    if (Left() < 1) {
      // If there is a higher VIP level, the notice points to it; at the top level the player is
      // told to wait for the next day.
      const bool has_next(VipTemplateVODataCenter::GetTemplateVO(RoleDataCenter::Info().vipLv + 1, false));
      return MUtils::ShowNoticeWithoutCancel(
          TextOf(has_next ? "Impress_UpVipLev_CanAddTimes" : "Impress_Next_Day"));
    }
    ImpressCGMessage::CG_Worship(true);
  }

  void ReceiveImpressInfoFromServer(const Shared<GC_Show_Worship_Msg>& answer) override {
    Show(answer->useWorship, answer->canBallot);
  }
  void ReceiveImpressResultFromServer(const Shared<GC_Worship_Msg>& answer) override {
    Show(answer->useWorship, answer->canBallot);
    UIMoneyPanel::PlayYinLiangEffect();
    UIPopTipsManager::PopText(
        Join(TextOf("Impress_CongratulationGet{0}Gold", Format("{0:N0}", answer->goldCount)), "\n",
             TextOf("Impress_CongratulationGet{0}CQTimes", 1)));
  }
  void ReceiveShowBallotFromServer(const Shared<GC_Show_Ballot_Msg>& answer) override {
    sticksDot->SetActive(answer->canBallot > 0);
    // The dot is kept current on either tab, but the page can only take the answer while it runs;
    // it asks for its own data when it is enabled.
    if (sticks->Running()) sticks->ShowDrawn(*answer);
  }
  void ReceiveBallotResultFromServer(const Shared<GC_Ballot_Msg>& answer) override {
    sticksDot->SetActive(answer->canBallot > 0);
    if (sticks->Running()) sticks->ShowDraw(answer);
  }
  void ReceiveShowRanksFromServer(const Shared<GC_Show_Ranks_Msg>& answer) override {
    if (sticks->Running()) sticks->ShowLucky(*answer);
  }

 private:
  // The table calls gems gold, and gold silver.
  static Cost PriceOf(const ImpressTemplateVO& row) { return {EItemType::Diamond, 0, std::max(row.gold, 0)}; }
  Ptr<const ImpressTemplateVO> NextRow() const {
    // Rows count from 1: after 2 offerings the next one is row 3. The flag is true only while
    // offerings are left, as past the limit a row may well be missing.
    return ImpressTemplateVODataCenter::GetTemplateVO(*made_ + 1, Left() > 0);
  }
  int32_t Left() const {
    const auto vip = StaticDataCenter::GetVipPrivilegeTemplateVOByVipLv(RoleDataCenter::Info().vipLv);
    // May fall below 0 if more was made than the level allows, so callers test for less than 1
    // rather than for 0. A level without a row allows nothing.
    return vip ? vip->impress - *made_ : 0;
  }

  void Ask() {
    // Only the first tab shows what this answer brings.
    if (tabs->curSelect() == 0) ImpressCGMessage::CG_Show_Worship(true);
  }
  void Show(int32_t made, int32_t can_draw) {
    made_ = made;
    canDraw->SetText(TextOf("Impress_SticksLeft", can_draw));
    sticksDot->SetActive(can_draw > 0);
    ShowOffering();
  }

  // The table may end with the last offering that is allowed, so that comes first.
  void ShowOffering() {
    // A change of the player's data can call this before the first answer has come.
    if (!made_) return;
    const auto& role = RoleDataCenter::Info();
    const bool is_over = Left() < 1;
    offering->SetActive(!is_over);
    noneLeft->SetActive(is_over);
    if (is_over) {
      const bool has_next(VipTemplateVODataCenter::GetTemplateVO(role.vipLv + 1, false));
      recharge->SetActive(has_next);
      topLevel->SetActive(!has_next);
      return vipTip->SetCtrl();
    }
    const auto row = NextRow();
    const auto level = PlayerExpTemplateVODataCenter::GetTemplateVO(role.lv, true);
    // Without either row the reward can't be worked out, so the labels keep what they had.
    if (!row || !level) return;
    gold->SetText(Format(
        "{0:N0}", OfferingGold(level->impressPlayerLv, row->silver, *made_, row->frequencyCorrection)));
    price->node().SetActive(row->gold > 0);
    price->Show(PriceOf(*row));
    // A price of 0 or less counts as free: the price is hidden and the free mark shown instead.
    offerLabel->SetText(TextOf(row->gold > 0 ? "Impress_Offer" : "Impress_OfferFree"));
    free->SetActive(row->gold <= 0);
    timesLeft->SetText(TextOf("Your_Vip{0}_CanImpress_{1}Times", role.vipLv, Left()));
  }

  Field<UITabCtrl> tabs{"tabs"};
  Field<ImpressBallotPanel> sticks{"sticks"};
  Field<Node> offering{"offering"}, noneLeft{"noneLeft"}, recharge{"recharge"}, topLevel{"topLevel"},
      free{"free"}, sticksDot{"sticksDot"};
  Field<UILabel> gold{"gold"}, offerLabel{"offerLabel"}, timesLeft{"timesLeft"}, canDraw{"canDraw"};
  Field<PriceCtrl> price{"price"};
  Field<VipPrivilegeTipCtrl> vipTip{"vipTip"};
  std::optional<int32_t> made_;  // offerings of today, once the server has told
};

const PanelClass<ImpressPanel, &ImpressPanel::OnImpressClicked> kOfferingsPanel(panels::ImpressPanel);
const PanelSample kOfferingsSample(panels::ImpressPanel, {.player = "veteran"});

}  // namespace
}  // namespace game::offerings
