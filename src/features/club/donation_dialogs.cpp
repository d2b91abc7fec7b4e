/*
 * Four dialogs around a request for hero fragments: two to make it and two to report help.
 * Choosing a hero closes the first and opens the second with the fragment's id, and sending the
 * message there also asks for the board's data again. The other two get all they show as arguments
 * and send nothing until they close, when they acknowledge what was shown.
 */
#include "data/club/club_data_center.h"
#include "data/mirror.h"
#include "data_types/CLUB_DONATION_DEBRISDATA.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/ui/input_field.h"
#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"
#include "features/club/fragments.h"
#include "framework/panels/close_when_done.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ClubDonationChooseHeroPanel.h"
#include "panels/ClubDonationReceivedDebrisPanel.h"
#include "panels/ClubDonationRequestInputPanel.h"
#include "panels/ClubDonationThanksPanel.h"
#include "shell/texts.h"
#include "tables/rows/club.h"
#include "tables/rows/heroes.h"
#include "tables/static_data_center.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/live_values.h"
#include "widgets/parts/show_count.h"
#include "widgets/texts/written_text.h"

namespace game::club {
namespace {

// A hero of whom the player may ask for fragments.
class ClubDonationChooseHeroItem : public UISuperGridItemCtrl {
 public:
  // The chip's itemId is the id of a fragment, not of a hero, so HeroOf has to translate it. An
  // unknown one leaves the cell as it was.
  void SetInfo() override {
    const auto chip = Data<ChipInfo>();
    const auto hero = HeroOf(chip->itemId);
    if (!hero) return;
    heroCtrl->SetPortrait(*hero);
    heroName->SetText(TextOf(hero->nameType));
    debrisCount->SetText(Join(chip->count));
  }

 private:
  Field<HeroPortraitCtrl> heroCtrl{"heroCtrl"};
  Field<UILabel> heroName{"heroName"};
  Field<UILabel> debrisCount{"debrisCount"};
};

// Chooses the hero whose fragments the player asks the club for.
class ClubDonationChooseHeroPanel : public PanelOf<panels::ClubDonationChooseHeroPanel> {
 public:
  // The listener and the click callback are both in place before the request goes out, so the
  // cells can be clicked as soon as the answer fills the grid.
  void OnOpen() override {
    Listen(EmDataType::CLUB_DONATION_DEBRISDATA, &ClubDonationChooseHeroPanel::ShowChips);
    chooseGrid->SetItemCallbackAction({this, &ClubDonationChooseHeroPanel::OnChooseHeroItemClick});
    AskWith(&ClubDonationChooseHeroPanel::Ask);
  }

 private:
  void Ask() { ClubCGMessage::CG_Show_ChipData(); }
  void ShowChips(const Shared<GC_Show_ChipData_Msg>& answer) {
    chooseGrid->SetInfoList(answer->chipList, chooseItem);
  }
  void OnChooseHeroItemClick(UISuperGridItemCtrl& cell) {
    // The id is copied out first, because the cell belongs to the panel that the next line closes.
    const int32_t fragment = cell.Data<ChipInfo>()->itemId;
    ClosePanel();
    Open(panels::ClubDonationRequestInputPanel, fragment);
  }

  Field<UISuperGrid> chooseGrid{"chooseGrid"};
  Field<ClubDonationChooseHeroItem> chooseItem{"chooseItem"};
};

// A few words that go with the request.
class ClubDonationRequestInputPanel : public PanelOf<panels::ClubDonationRequestInputPanel> {
 public:
  // The fragment is kept for OnRequestClick, which runs long after this call. If the hero or the
  // row is missing, only the title is skipped and the input still works.
  void OnOpen(int32_t fragment) override {
    fragment_ = fragment;
    const auto hero = HeroOf(fragment);
    const auto row = HeroFragmentTemplateVODataCenter::GetTemplateVO(fragment, true);
    if (hero && row)
      lblRequestTitle->SetText(
          TextOf("Club_Donation_RequestDebrisTitle", TextOf(hero->nameType), row->Donation));
    lblInputTip->SetText(TextOf("Club_Donation_RequestMessageLimit", Limit()));
    requestInput->defaultText = TextOf("Club_Donation_RequestMessageTip");
    // Clears what an earlier opening may have left, so that old words don't go out with a new
    // request.
    requestInput->SetValue("");
  }

  // Runs both when the input is submitted and from OnRequestClick, since the button can be pressed
  // without submitting the input first.
  void OnMessageSubmit() { CutInput(*requestInput, Limit()); }
  // The order matters: the text is cut to the limit, then passed through OneLine, and only then
  // tested for being empty. Input of which OneLine leaves nothing therefore gets the default
  // message too.
  void OnRequestClick() {
    OnMessageSubmit();
    const std::string message = OneLine(requestInput->Value());
    // When the request is done, the donation data is asked for again, so a board that is open
    // beneath shows the new state without being reopened.
    ClubCGMessage::CG_Request_Donate(
        fragment_, message.empty() ? TextOf("Club_Donation_DefaultMessage") : message, true,
        CloseWhenDone(*this, [](const RequestEnd&) { ClubCGMessage::CG_Show_DonateData(); }));
  }

 private:
  // A width, in which Chinese characters count twice.
  static int32_t Limit() { return StaticDataCenter::GetClubConstVO()->donationMessageNum; }

  Field<UIInput> requestInput{"requestInput"};
  Field<UILabel> lblRequestTitle{"lblRequestTitle"};
  Field<UILabel> lblInputTip{"lblInputTip"};
  // Set by each OnOpen before the button can use it.
  int32_t fragment_ = 0;
};

// A member who has helped the player, or whom he has helped.
class ClubDonationThanksItem : public UISuperGridItemCtrl {
 public:
  // Both panels below use this cell, so each list they give to a grid must hold plain strings.
  void SetInfo() override { lblThankInfo->SetText(*Data<std::string>()); }

 private:
  Field<UILabel> lblThankInfo{"lblThankInfo"};
};

// The player's request is complete: who has helped.
class ClubDonationReceivedDebrisPanel : public PanelOf<panels::ClubDonationReceivedDebrisPanel> {
 public:
  // The names are listed before the lookups, so the helpers appear even when the fragment's hero
  // or row is unknown and the rest has to be skipped.
  void OnOpen(Shared<GC_Show_GetChipData_Msg> received) override {
    receiveGrid->SetInfoList(received->nameList, donorItem);
    const auto hero = HeroOf(received->chipId);
    const auto row = HeroFragmentTemplateVODataCenter::GetTemplateVO(received->chipId, true);
    if (!hero || !row) return;
    heroCtrl->SetPortrait(*hero);
    heroDebrisName->SetText(TextOf(hero->nameType));
    // The bar and the count use the same two numbers and must stay in step: 5 of 20 reads as five
    // out of twenty and fills a quarter of the bar.
    receiveSlider->SetValue(Ratio(received->donate, row->Donation));
    part::ShowCount(lblSliderValue, received->donate, row->Donation);
  }
  // Tied to closing, whichever way the panel is closed, and not to a button of its own.
  void OnClose() override { ClubCGMessage::CG_Acknowledge(); }

 private:
  Field<UISuperGrid> receiveGrid{"receiveGrid"};
  Field<ClubDonationThanksItem> donorItem{"donorItem"};
  Field<HeroPortraitCtrl> heroCtrl{"heroCtrl"};
  Field<UILabel> heroDebrisName{"heroDebrisName"};
  Field<UIProgressBar> receiveSlider{"receiveSlider"};
  Field<UILabel> lblSliderValue{"lblSliderValue"};
};

// Members whom the player has helped.
class ClubDonationThanksPanel : public PanelOf<panels::ClubDonationThanksPanel> {
 public:
  // The two lists serve different ends: the names are only shown, and the ids are only sent back.
  // Nothing here matches one with the other.
  void OnOpen(Shared<List<int64_t>> players, Shared<List<std::string>> names) override {
    players_ = ItemsOf(players);
    thankGrid->SetInfoList(names, thankItem);
  }
  // Acknowledges just the players this opening was given, not any who were added later.
  void OnClose() override { ClubCGMessage::CG_Close_Acknowledge(players_); }

 private:
  Field<UISuperGrid> thankGrid{"thankGrid"};
  Field<ClubDonationThanksItem> thankItem{"thankItem"};
  // The panel's own copy of the ids, held from OnOpen until OnClose.
  List<int64_t> players_;
};

const ComponentClass<ClubDonationChooseHeroItem> kChooseItemClass;
const ComponentClass<ClubDonationThanksItem> kThanksItemClass;
const PanelClass<ClubDonationChooseHeroPanel> kChoosePanel(panels::ClubDonationChooseHeroPanel);
const PanelSample kChooseSample(panels::ClubDonationChooseHeroPanel, {.player = "member"});
// Both handlers are listed because the input and the button each call one of them. OnOpen and
// OnClose are overrides and need no entry.
const PanelClass<ClubDonationRequestInputPanel, &ClubDonationRequestInputPanel::OnMessageSubmit,
                 &ClubDonationRequestInputPanel::OnRequestClick>
    kRequestPanel(panels::ClubDonationRequestInputPanel);
const PanelSample kRequestSample(panels::ClubDonationRequestInputPanel,
                                 {.player = "member", .args = [] { return Args{1'002'300}; }});
const PanelClass<ClubDonationReceivedDebrisPanel> kReceivedPanel(panels::ClubDonationReceivedDebrisPanel);
// The three names fill the grid, and the 5 is measured against the Donation of the fragment's row.
const PanelSample kReceivedSample(panels::ClubDonationReceivedDebrisPanel,
                                  {.player = "member", .args = [] {
                                     const auto received = MakeShared<GC_Show_GetChipData_Msg>();
                                     received->chipId = 1'002'300;
                                     received->donate = 5;
                                     *received->nameList = {"Marigold", "Elder Hearth", "Jasper Gale"};
                                     return Args{received};
                                   }});
const PanelClass<ClubDonationThanksPanel> kThanksPanel(panels::ClubDonationThanksPanel);
// The arguments must keep the order and the exact shared list types of OnOpen: ids first, names
// second.
const PanelSample kThanksSample(panels::ClubDonationThanksPanel,
                                {.player = "member", .args = [] {
                                   return Args{
                                       MakeShared<List<int64_t>>(List<int64_t>{20'010'001, 30'150'001}),
                                       MakeShared<List<std::string>>(
                                           List<std::string>{"Marigold", "Elder Hearth"})};
                                 }});

}  // namespace
}  // namespace game::club
