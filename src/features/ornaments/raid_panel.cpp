/*
 * Hosts the two pages of the raids, the pieces of an ornament and the rivals who have one of them,
 * of which one is shown at a time, together with the boxes for truces and for raiding for
 * everything. On opening, the panel puts itself and its pages into screen slots, through which
 * other code reaches them without knowing the panel. After that, changes of the watched data
 * redraw the parts that depend on them. A raid on one rival starts from the rivals page, a raid
 * for all pieces from RaidForAllBox.
 */
#include "data/formation/duellists.h"
#include "data/ornaments/ornament_data_center.h"
#include "data/role/role_data_center.h"
#include "data_types/ORNAMENTCHIPS_INFO.h"
#include "data_types/ORNAMENT_IN_SLOT.h"
#include "data_types/PLAYERINFO.h"
#include "data_types/PLAYER_STRENGTH_ENERY.h"
#include "engine/ui/toggle.h"
#include "enums/items.h"
#include "features/ornaments/pieces_view.h"
#include "features/ornaments/rivals_view.h"
#include "features/ornaments/truce_boxes.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/MaterialOriginPanel.h"
#include "panels/UIOrnamentPickPanel.h"
#include "panels/UIRechargePanel.h"
#include "protocol/physical.h"
#include "shell/ask.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "tables/by_column.h"
#include "tables/rows/base.h"
#include "tables/rows/charge.h"
#include "tables/rows/ornaments.h"
#include "tables/static_data_center.h"
#include "widgets/parts/show_text.h"

// The names that layouts know are partly Chinese: suipian is a piece of an ornament, mianzhan a truce, which
// keeps others from raiding the player.
namespace game::ornaments {
namespace {

// Asks before all missing pieces are raided for at once.
class RaidForAllBox : public Component {
 public:
  void Ask(const OrnamentsTemplateVO& row) {
    // Only the id is kept, for the request that the confirming click sends later. Ask must
    // therefore run before that click.
    ornament_ = row.ornamentsID;
    lblOneKeyPickOrnamentNotice->SetText(TextOf("OrnmentPick_OneKeyPick_ConfirmNotice", NameOf(row)));
    sheet->Come();
  }
  void ClosePanel() { sheet->Leave(); }
  // In place of a rival the request says whether refreshments may be used up.
  void OnBtnComfirmOneKeyPickClicked() {
    constexpr int32_t kAllPieces = 3;  // the kind of raid
    node().SetActive(false);           // at once, since the raids come in its place
    constexpr int32_t kStrongTea = 303;
    // Tea is used only if the toggle is on and at least one is owned. With the toggle on but no
    // tea left, this is false and the raid falls back to energy.
    const bool drinks_tea =
        toggleConsumeJingLi->Value() && Cost(EItemType::NormalItem, kStrongTea, 1).Enough();
    // With tea the energy is not looked at, since the second operand is skipped. Without it
    // CheckRaidEnergy offers to buy energy if there is too little, and no request is sent.
    if (drinks_tea || CheckRaidEnergy())
      OrnamentCGMessage::CG_Grab_OrnamentsChip(drinks_tea, ornament_, kAllPieces, true);
  }

 private:
  Field<UIArrival> sheet{"sheet"};
  Field<UILabel> lblOneKeyPickOrnamentNotice{"lblOneKeyPickOrnamentNotice"};
  Field<UIToggle> toggleConsumeJingLi{"toggleConsumeJingLi"};
  int32_t ornament_ = 0;
};
const ComponentClass<RaidForAllBox, &RaidForAllBox::ClosePanel, &RaidForAllBox::OnBtnComfirmOneKeyPickClicked>
    kForAllClass;

int32_t VipLevelOfRaidForAll() {
  // Takes the level from the first VIP row that has automaticSnatch set to 1. If no row has it the
  // level is 0, which a VIP level of 0 already meets, so the raid is then open to everyone.
  const auto vip = FirstBy<&VipPrivilegeTemplateVO::automaticSnatch>(1);
  return vip ? vip->vipLv : 0;
}

// The ornaments and their pieces, or who has one of them. With true it returns to the last piece's owners, as
// long as the player lacks it.
class UIOrnamentPickPanel : public PanelOf<panels::UIOrnamentPickPanel>, RaidScreen {
 public:
  void OnOpen(bool stillWanted) override {
    // The slots come first, so that whatever the pages call while they are set up below finds its
    // target. A click on a missing piece, for one, arrives at OpenChoosePlayerPanel by the first
    // of them.
    Keep(ScreenSlot<RaidScreen>::Fill(*this));
    Keep(ScreenSlot<OrnamentRivalsScreen>::Fill(*pickChoosePlayerPanel));
    Keep(ScreenSlot<AutoGrabScreen>::Fill(ornamentSuiPianPanel->Raids()));
    mianzhanPanel->onChosen = [this](int32_t item) {
      mianzhanPanel->node().SetActive(false);  // at once, as the other takes its place
      buyMZPanel->Open(item);
    };
    mianzhanPanel->ClosePanel();
    buyMZPanel->ClosePanel();
    forAllBox->ClosePanel();
    // The pieces are the starting page in either case; the rivals replace them below if the player
    // comes back for a piece.
    OpenOrnamentSuiPianPanel();
    AskWith(&UIOrnamentPickPanel::AskForEnergy);
    const auto piece = OrnamentDataCenter::State().wantedPiece;
    // The result panel passes true after fights that did not bring the piece. The count is asked
    // again here, because the piece may have arrived since, and then there is no reason to look
    // for owners.
    if (stillWanted && piece && OrnamentDataCenter::GetOrnamentChipCount(piece->ornamentsID) == 0)
      OpenChoosePlayerPanel(*piece);
    Watch(EmDataType::ORNAMENTCHIPS_INFO, &UIOrnamentPickPanel::ShowPieces);
    Watch(EmDataType::ORNAMENT_IN_SLOT, &UIOrnamentPickPanel::ShowPieces);
    Watch(EmDataType::PLAYERINFO, &UIOrnamentPickPanel::ShowRole);
    Watch(EmDataType::PLAYER_STRENGTH_ENERY, &UIOrnamentPickPanel::ShowEnergy);
  }
  void OnClose() override { ornamentSuiPianPanel->Raids().Stop(); }
  void CloseClick() override {
    // Closing works as a step back: from the rivals to the pieces, and only from the pieces out of
    // the panel.
    pickChoosePlayerPanel->node().IsActive() ? OpenOrnamentSuiPianPanel() : UIPanelCtrlBase::CloseClick();
  }

  void OpenOrnamentSuiPianPanel() override {
    pickChoosePlayerPanel->node().SetActive(false);
    ornamentSuiPianPanel->node().SetActive(true);
  }
  void OpenChoosePlayerPanel(const OrnamentsTemplateVO& piece) override {
    // Recorded for later: OnOpen needs it to return to these rivals, and the result panel to name
    // the piece. The row is passed on by address, and the rivals page keeps that address too, so
    // it must be a row of the table and not a temporary.
    OrnamentDataCenter::WantPiece(&piece);
    ornamentSuiPianPanel->node().SetActive(false);
    pickChoosePlayerPanel->Open(piece);
  }
  void OnClickFindPathItem() {
    Open(panels::MaterialOriginPanel, StaticDataCenter::GetConstVO()->ornamentobtain, EItemType::ornaments,
         false);
  }
  void OnBtnMianZhanClicked() { mianzhanPanel->Open(); }
  void OnBtnOneKeyPickClicked() {
    const auto row = ornamentSuiPianPanel->Chosen();
    if (!row) return;
    const int32_t needed = VipLevelOfRaidForAll();
    // If the first VIP level with this right is 5, a player at 5 gets the box that asks for
    // confirmation, and one at 4 is offered the way to recharge.
    if (RoleDataCenter::Info().vipLv >= needed) return forAllBox->Ask(*row);
    OfferVip(needed);
  }

 private:
  KXTask<> OfferVip(int32_t level) {
    const auto asking = Ask(TextOf("OrnmentPick_OneKeyPick_VipLev", level));
    // The routine waits here for the answer, while OnBtnOneKeyPickClicked has long returned. The
    // level came by value, so nothing of the caller is needed afterwards.
    const bool agreed = co_await asking;
    if (agreed) Open(panels::UIRechargePanel);
  }
  void AskForEnergy() { PhysicalCGMessage::CG_Show_Physical(false); }  // it comes back on the server only
  void ShowEnergy() { pickChoosePlayerPanel->ShowEnergy(); }
  void ShowPieces() { ornamentSuiPianPanel->UpdateGridUI(); }
  void ShowRole() {
    const int64_t power = DuellistsPower();
    // At a power of 0 only the mark goes; the label still gets its text. N0 writes whole numbers
    // with grouped digits, such as 1,234,567.
    powerMark->SetActive(power > 0);
    lblZhanDouLi->SetText(Format("{0:N0}", power));
    const int32_t vip = VipLevelOfRaidForAll();
    // An empty text takes the notice away once the player's VIP level suffices, by the same
    // comparison that OnBtnOneKeyPickClicked makes.
    part::ShowText(
        lblOneKeyOpenNotice,
        {RoleDataCenter::Info().vipLv >= vip ? "" : TextOf("OrnamentPick_OneKeyPick_openVip", vip)});
    const Deadline truce = RoleDataCenter::Info().nowarTime;
    // Any earlier countdown is stopped first, or it could write over the text that is shown when
    // there is no truce. A truce that still runs starts a new countdown to its current end.
    lblMianZhanCD->SetCounting(false);
    if (truce.Passed()) return lblMianZhanCD->SetText(TextOf("avoidBattleDes"));
    lblMianZhanCD->StartCountDown(truce);
  }

  Field<UIOrnamentPickSuiPianPanel> ornamentSuiPianPanel{"ornamentSuiPianPanel"};
  Field<UIOrnamentPickChoosePlayerPanel> pickChoosePlayerPanel{"pickChoosePlayerPanel"};
  Field<UIOrnamentMianZhanPanel> mianzhanPanel{"mianzhanPanel"};
  Field<UIOrnamentBuyMianZhanPanel> buyMZPanel{"buyMZPanel"};
  Field<RaidForAllBox> forAllBox{"forAllBox"};
  Field<Node> powerMark{"powerMark"};
  Field<UILabel> lblZhanDouLi{"lblZhanDouLi"};
  Field<UILabel> lblOneKeyOpenNotice{"lblOneKeyOpenNotice"};
  Field<UICountDownTimer> lblMianZhanCD{"lblMianZhanCD"};
};
using Raids = UIOrnamentPickPanel;
const PanelClass<Raids, &Raids::OpenOrnamentSuiPianPanel, &Raids::OnClickFindPathItem,
                 &Raids::OnBtnMianZhanClicked, &Raids::OnBtnOneKeyPickClicked>
    kRaids(panels::UIOrnamentPickPanel);
const PanelSample kRaidsSample(panels::UIOrnamentPickPanel, {.player = "veteran"});

}  // namespace
}  // namespace game::ornaments
