/*
 * Shows the gift bags that wait for the player and those already opened, one tab for each, and
 * asks the server again when a tab is selected. Tapping an own bag starts the opening effect at
 * once; tapping another member's first brings up a frame with words of thanks. The effect is
 * followed by the claim, and the thanks go to the club's chat once that has succeeded. bag_ and
 * effect_ carry the tapped bag through these steps, while opening_ blocks taps, tabs and closing
 * until the claim begins.
 */
#include "data/club/club_data_center.h"
#include "data/mirror.h"
#include "data/role/role_data_center.h"
#include "data/role/self_uid.h"
#include "data_types/CLUB_RESETGIFTBAG_INFO.h"
#include "data_types/CLUB_RESETGIFTBAG_RECORD.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "engine/ui/markup.h"
#include "enums/tasks.h"
#include "framework/panels/inner_dialog.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UIClubRechargeResetGiftBagPanel.h"
#include "protocol/send.h"
#include "protocol/system.h"
#include "shell/texts.h"
#include "tables/rows/club.h"
#include "widgets/buttons/tabs.h"
#include "widgets/effects/named_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/motion/shake.h"
#include "widgets/pictures/image_ctrl.h"

namespace game::club_gifts {
namespace {

constexpr int kWaiting = 0;  // the first tab
// Time between the start of the effect and the claim.
constexpr float kOpeningSeconds = 1.5f;
constexpr double kSecondsBetweenShakes = 2;

// Bags that members' purchases have brought the whole club, and those that the player has opened.
class UIClubRechargeResetGiftBagPanel : public PanelOf<panels::UIClubRechargeResetGiftBagPanel> {
 public:
  void OnOpen() override {
    thanksFrame->Show(false);
    bag_ = nullptr;
    // Both handlers are set before the first SelectTab, so that this selection can already send
    // the request for the waiting bags.
    tabs->OnTabSelected = {this, &UIClubRechargeResetGiftBagPanel::OnTabSelectClick};
    // Tabs stay put while a bag opens, since effect_ plays in a cell of the grid in sight.
    tabs->CheckTabCanSelected = [this](int index) {
      if (!opening_) tabs->SelectTab(index);
    };
    tabs->SelectTab(kWaiting);
    giftBagGrid->SetItemCallbackAction({this, &UIClubRechargeResetGiftBagPanel::OnClickGiftBagItem});
    Watch(EmDataType::CLUB_RESETGIFTBAG_INFO, &UIClubRechargeResetGiftBagPanel::UpdateShowGiftInfoItem);
    Watch(EmDataType::CLUB_RESETGIFTBAG_RECORD, &UIClubRechargeResetGiftBagPanel::UpdateShowGiftRecordItem);
    CallLater(&UIClubRechargeResetGiftBagPanel::RandomGiftMove, kSecondsBetweenShakes, kSecondsBetweenShakes);
  }
  void CloseClick() override {
    // Closing by click is refused until ClaimBag has cleared the flag, as the claim still has to
    // be sent.
    if (!opening_) UIPanelCtrlBase::CloseClick();
  }
  // For a close that does not come through CloseClick: a flag left set would block the panel when
  // it is opened again.
  void OnClose() override { opening_ = false; }

  void OnClickRewardBtn() {
    thanksFrame->node().SetActive(false);
    StartRewardEffect();
  }
  void OnClickRandomSpeakBtn() { thankInput->SetText(RandomThankSpeakStr()); }
  void OnCloseThanksFrame() { thanksFrame->Show(false); }

 private:
  static const List<Shared<ClubResetGiftBean>>& Bags() {
    return ItemsOf(ClubDataCenter::State().resetGiftBagInfoList);
  }
  // Needs bag_, which is null from the opening of the panel to the first tap on a bag.
  bool IsOwnBag() const { return bag_->uid == MUtils::GetSelfUID(); }

  void OnTabSelectClick(int) { AskWith(&UIClubRechargeResetGiftBagPanel::Ask); }
  void Ask() {
    const int64_t club = RoleDataCenter::Info().clubId;
    // Asks for the list of the tab now selected. The answers have separate signals, each of which
    // fills its own grid.
    tabs->curSelect() == kWaiting ? ClubCGMessage::CG_Show_ResetGiftInfo(club)
                                  : ClubCGMessage::CG_Show_ResetGiftRecord(club);
  }
  void UpdateShowGiftInfoItem() { giftBagGrid->SetInfoList(Bags(), giftBag); }
  void UpdateShowGiftRecordItem() {
    getGiftBagGrid->SetInfoList(ClubDataCenter::State().resetGiftBagRecordList, openedBag);
  }

  // Now and then one of the bags wants to be opened.
  void RandomGiftMove() {
    // The timer goes on under the other tab, where the grid is out of sight and there is nothing
    // to shake.
    if (Bags().empty() || !giftBagGrid->node().IsActiveInScene()) return;
    const auto cell =
        giftBagGrid->GetItemObjectByDataIndex(world().Chance().Int(0, static_cast<int>(Bags().size())));
    // A bag that has no cell at the moment is passed over, and the next turn of the timer draws
    // again.
    if (!cell) return;
    constexpr float kSwing = 0.09f, kShaking = 1, kRest = 60;  // seconds
    cell->node().GetComponentInChildren<UIShakeCtrl>()->StartShake({0, 0, -7}, {0, 0, 7}, {}, kSwing,
                                                                   kShaking, kRest);
  }

  void OnClickGiftBagItem(UISuperGridItemCtrl& cell) {
    // A second tap would replace bag_ before Claim has read it, and the wrong bag would be
    // claimed.
    if (opening_) return;
    bag_ = cell.Data<ClubResetGiftBean>();
    effect_ = cell.node().GetComponentInChildren<UIParticleEffect>();
    // Nobody needs to be thanked for an own bag, so the frame is skipped.
    if (IsOwnBag()) return StartRewardEffect();
    OnClickRandomSpeakBtn();
    giftBagName->SetText(EscapeMarkup(bag_->name));
    const auto pack = RefreshGiftPackTemplateVODataCenter::GetTemplateVO(bag_->templateId, false);
    // A bag without a row in the table can still be opened; its picture is set to 0.
    giftBagIcon->SetImage(pack ? pack->alliancePackIcon : 0);
    thanksFrame->Show(true);
  }

  void StartRewardEffect() {
    const auto pack = RefreshGiftPackTemplateVODataCenter::GetTemplateVO(bag_->templateId, false);
    const int32_t type = pack ? pack->txType : 0;
    opening_ = true;
    // Type 1 bursts and type 2 has rising stars; any other type, or a bag without a row, sparkles.
    if (effect_) PlayNamed(*effect_, type == 1 ? "FxBurst" : type == 2 ? "FxRisingStars" : "FxSparkle");
    CallLater(&UIClubRechargeResetGiftBagPanel::Claim, kOpeningSeconds);
  }

  KXTask<> ClaimBag() {
    opening_ = false;
    if (effect_) effect_->Clear();  // its cell will show the next bag
    // This and the words are read before the wait. Since opening_ is already false, a tap during
    // it can change bag_ and the text in the frame.
    const bool thanks = !IsOwnBag();
    const std::string words = thankInput->Text();
    const auto claiming = Send<GC_Get_ResetGiftAward_Msg>(ClubCGMessage::CG_Get_ResetGiftAward,
                                                          RoleDataCenter::Info().clubId, bag_->keyId);
    const auto claimed = co_await claiming;
    // Thanks are sent just for another member's bag, and not if the claim has failed.
    if (!claimed || !thanks) co_return;
    CommonParamBean nothing_shared;
    // The chat message takes a parameter bean along with its words. This one has a type but no
    // hero is put into it.
    nothing_shared.type = static_cast<int32_t>(EmTalkParamType::ShareHero);
    SystemCGMessage::CG_Send_WorldOut(static_cast<int32_t>(EmTalkMsgType::Club), words, nothing_shared);
  }
  // Gives CallLater a method that returns nothing; the task's result is not needed.
  void Claim() { ClaimBag(); }

  std::string RandomThankSpeakStr() {
    const auto lines = RandomwordsGiftPackTemplateVODataCenter::All();
    // Without any lines the words stay empty, as there is nothing to draw from.
    if (lines.empty()) return {};
    return TextOf(
        lines[static_cast<size_t>(world().Chance().Int(0, static_cast<int>(lines.size())))].wordKey);
  }

  Field<UITabCtrl> tabs{"tabs"};
  Field<UISuperGrid> giftBagGrid{"giftBagGrid"};
  Field<Node> giftBag{"clubGiftBag"};
  Field<UISuperGrid> getGiftBagGrid{"getGiftBagGrid"};
  Field<Node> openedBag{"clubGiftRecord"};
  Field<InnerDialog> thanksFrame{"thanksFrame"};
  Field<UILabel> thankInput{"thankInput"};
  Field<UIImageCtrl> giftBagIcon{"giftBagIcon"};
  Field<UILabel> giftBagName{"giftBagName"};
  Shared<ClubResetGiftBean> bag_;  // that is being opened
  // Found in the tapped cell, which may have none, so each use tests it first.
  Ref<UIParticleEffect> effect_;
  bool opening_ = false;
};

using BagPanel = UIClubRechargeResetGiftBagPanel;
const PanelClass<BagPanel, &BagPanel::OnClickRewardBtn, &BagPanel::OnClickRandomSpeakBtn,
                 &BagPanel::OnCloseThanksFrame>
    kBagPanel(panels::UIClubRechargeResetGiftBagPanel);
const PanelSample kBagSample(panels::UIClubRechargeResetGiftBagPanel, {.player = "member"});

}  // namespace
}  // namespace game::club_gifts
