/*
 * Shows the requests for hero fragments that are still open, a log of past gifts and the time
 * until the next request, and lets the player give to others. Opening the panel registers
 * ShowBoard and then asks the server, and each answer redraws the whole board. A gift and the end
 * of the countdown both ask again, so the cells don't change their own state but wait for the next
 * answer.
 */
#include "data/club/club_data_center.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/role/role_data_center.h"
#include "data_types/CLUB_DONATION_MAINDATA.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/markup.h"
#include "engine/ui/progress_bar.h"
#include "features/club/fragments.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ClubDonationPanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/heroes.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/lists/rolling_list.h"
#include "widgets/live_values.h"
#include "widgets/parts/show_count.h"
#include "widgets/texts/count_down_timer.h"

namespace game::club {
namespace {

using Fragments = HeroFragmentTemplateVODataCenter;

// A request's status: whether the player has answered it.
constexpr int32_t kNotAnswered = 0, kDonated = 1;

// A member who needs fragments of a hero.
class ClubDonationItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto request = Data<DonateRequestInfo>();
    const auto hero = HeroOf(request->chipId);
    const auto fragment = Fragments::GetTemplateVO(request->chipId, true);
    // Without the hero there is no portrait, and without the fragment's row no target amount, so
    // the cell is left as it was.
    if (!hero || !fragment) return;
    heroIcon->SetPortrait(*hero);
    lblCurOwnCount->SetText(Join(request->chipNum));
    lblLeaveMessage->SetText(request->message);
    part::ShowCount(donationSliderValue, request->donate, fragment->Donation);
    donationPlanSlider->SetValue(Ratio(request->donate, fragment->Donation));
    // The player's own request is listed too. It is recognised by the role key and gets neither a
    // button nor a tip.
    const bool is_own = request->requestUid == RoleDataCenter::Info().roleKey;
    const bool is_open = request->status == kNotAnswered, has_some = request->chipNum > 0;
    roleName->SetText(is_own ? TextOf("Id_General_Me") : request->requestName);
    // At most one of these three is visible. For another member's open request, 3 fragments in
    // hand show the button and 0 show the tip that there aren't enough. Once the status is
    // kDonated, only the tip about the past gift remains, however many fragments are left.
    donationBtn->SetActive(!is_own && is_open && has_some);
    alreadyDonationTip->SetActive(!is_own && request->status == kDonated);
    debrisNotEnoughTip->SetActive(!is_own && is_open && !has_some);
  }
  // The daily count is checked before anything is sent, so a player with no gifts left sees only
  // the toast. The request is named by the uid of the member who made it.
  void OnDonateClick() {
    if (ClubDataCenter::State().todayDonationCount < 1) return Toast("Club_Donation_DonationCountNotEnough");
    // The callback captures nothing from the cell, so it doesn't matter if the grid has reused the
    // cell by then. It asks for the board again, and ShowBoard then draws the new status and
    // amount.
    ClubCGMessage::CG_Answer_Donate(Data<DonateRequestInfo>()->requestUid, true,
                                    [](const RequestEnd&) { ClubCGMessage::CG_Show_DonateData(); });
  }

 private:
  Field<HeroPortraitCtrl> heroIcon{"heroIcon"};
  Field<UILabel> roleName{"roleName"};
  Field<UILabel> lblLeaveMessage{"lblLeaveMessage"};
  Field<UILabel> lblCurOwnCount{"lblCurOwnCount"};
  Field<UIProgressBar> donationPlanSlider{"donationPlanSlider"};
  Field<UILabel> donationSliderValue{"donationSliderValue"};
  Field<Node> donationBtn{"donationBtn"};
  Field<Node> alreadyDonationTip{"alreadyDonationTip"};
  Field<Node> debrisNotEnoughTip{"debrisNotEnoughTip"};
};

// Who has helped whom.
class ClubDonationLogItem : public UICirculationRollingListItemBase {
 public:
  // The index points into the same infoList that ShowBoard gives to Renew, so the type named in As
  // must stay that of the list. A missing entry or an unknown hero leaves the line unchanged.
  void SetData(int dataIndex, const CellData& dataList) override {
    const auto donation = EntryAt(*dataList.As<List<Shared<DonateInfo>>>(), dataIndex);
    const auto hero = donation ? HeroOf(donation->chipId) : nullptr;
    if (!hero) return;
    // The names are escaped so that characters in them aren't read as the label's markup.
    lblLog->SetText(TextOf("Club_Donation_RequestLog", EscapeMarkup(donation->donateName),
                           EscapeMarkup(donation->requestName), donation->chipNum, TextOf(hero->nameType)));
  }

 private:
  Field<UILabel> lblLog{"lblLog"};
};

// Members ask each other for fragments of heroes.
class ClubDonationPanel : public PanelOf<panels::ClubDonationPanel> {
 public:
  void OnOpen() override {
    // The listener is registered before the request goes out, so the answer finds it in place.
    Listen(EmDataType::CLUB_DONATION_MAINDATA, &ClubDonationPanel::ShowBoard);
    AskWith(&ClubDonationPanel::Ask);
  }

  void OnAskRefused() { Toast("Club_Donation_AskedToday"); }

 private:
  void Ask() { ClubCGMessage::CG_Show_DonateData(); }
  void ShowBoard(const Shared<GC_Show_DonateData_Msg>& board) {
    // Completed requests and those whose fragment has no row are left out. With a Donation of 20,
    // a request at 19 stays and one at 20 goes.
    donationGrid->SetInfoList(Where(ItemsOf(board->requestList),
                                    [](const auto& request) {
                                      const auto row = Fragments::GetTemplateVO(request->chipId, false);
                                      return row && request->donate < row->Donation;
                                    }),
                              donationItem);
    const auto& log = ItemsOf(board->infoList);
    // Counts the gifts made since the last one shown, so it must run before last_gift_ moves on.
    // If last_gift_ is 100 and the log holds 130, 120 and 100, two are new and last_gift_ becomes
    // 130. This relies on the log having its newest entry first.
    const auto added =
        std::ranges::count_if(log, [this](const auto& gift) { return gift->donateTime > last_gift_; });
    donationLogList->Renew(static_cast<int>(log.size()), board->infoList, static_cast<int>(added));
    if (!log.empty()) last_gift_ = log.front()->donateTime;
    noRecordTip->SetActive(log.empty());
    requestRemainCount->SetText(
        TextOf("Text_Pair", TextOf("Club_Donation_RequestRemainCount"), board->donateNum));

    // The timer is visible only while lastTime is still ahead. When it runs out it calls Ask, and
    // the answer comes back through ShowBoard, which hides the timer or starts it anew.
    const bool waits = !board->lastTime.Passed();
    donationTimer->node().SetActive(waits);
    donationTimer->ShowAs("Club_Donation_NextIn");
    if (waits) donationTimer->AskAtEnd(board->lastTime, {this, &ClubDonationPanel::Ask});
    // The button follows requestNum, while the label above shows donateNum. They are separate
    // counts from the server.
    donationBtn->SetIsEnabled(board->requestNum > 0);
  }

  Field<UISuperGrid> donationGrid{"donationGrid"};
  Field<ClubDonationItem> donationItem{"donationItem"};
  Field<UICirculationRollingList> donationLogList{"donationLogList"};
  Field<Node> noRecordTip{"noRecordTip"};
  Field<UILabel> requestRemainCount{"requestRemainCount"};
  Field<UICountDownTimer> donationTimer{"donationTimer"};
  Field<UIButton3> donationBtn{"donationBtn"};
  int32_t last_gift_ = 0;  // when the latest one was made that the log has shown
};

// Cell classes are registered apart from the panel. The click handler is named here because no
// code above calls it.
const ComponentClass<ClubDonationItem, &ClubDonationItem::OnDonateClick> kDonationItemClass;
const ComponentClass<ClubDonationLogItem> kDonationLogClass;
const PanelClass<ClubDonationPanel, &ClubDonationPanel::OnAskRefused> kDonationPanel(
    panels::ClubDonationPanel);
const PanelSample kDonationSample(panels::ClubDonationPanel, {.player = "member"});

}  // namespace
}  // namespace game::club
