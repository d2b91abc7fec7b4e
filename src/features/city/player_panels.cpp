/*
 * Lets the player copy the role's number, redeem a gift code and rename the role. Clicks send
 * requests through the `CG` messages, while `CDKError` and `SetName` are reached from outside
 * through the screen slots that the panels fill when they open. The rename panel works out its
 * price from the role's `renamecount`, both for display and again when the name is saved. The
 * constants at the end register the classes along with their click handlers.
 */
#include "data/guide/dialogue_logic.h"
#include "data/items/cost.h"
#include "data/role/role_data_center.h"
#include "data/role/role_screens.h"
#include "data/system/system_data_center.h"
#include "data_types/PLAYERINFO.h"
#include "engine/device.h"
#include "engine/ui/input_field.h"
#include "engine/ui/label.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "features/city/entries.h"
#include "features/city/settings_rules.h"
#include "framework/panels/open.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "panels/CDKpanel.h"
#include "panels/CharacterDetailsInfoPanel.h"
#include "panels/RenamePanel.h"
#include "protocol/cdk.h"
#include "shell/notices.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/rows/role.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"
#include "widgets/items/price.h"
#include "widgets/texts/written_text.h"

namespace game::city {
namespace {

// The player's number and what can be changed about the role: in the settings and in the player's details.
class PlayerCard : public Component {
 public:
  // Both are read when the card is enabled and not watched, so a change in between shows the next
  // time it is enabled.
  void OnEnable() override {
    labelUID->SetText(TextOf("RoleDetail_Number", RoleDataCenter::Info().roleKey));
    cdkBtn->SetActive(RoleDataCenter::IsFunctionOpened(EmFunctionID::CDK));
  }

  void OnBtnCopyUIDClicked() {
    Device::Current().SetClipboard(Join(RoleDataCenter::Info().roleKey));
    Toast("RoleDetail_button_CopyUID_OK");
  }
  void OnBtnChangeNameClicked() { RoleCGMessage::CG_ReFreshname(); }  // the proposed name opens the dialog

 private:
  Field<UILabel> labelUID{"labelUID"};
  Field<Node> cdkBtn{"cdkBtn"};
};

// The player's details, which the parts of its layout show by themselves.
class CharacterDetailsInfoPanel : public UIPanelCtrlBase {};

// Takes a gift code ("CDK"), whose gift comes by mail.
class CDKPanel : public PanelOf<panels::CDKpanel>, public GiftCodeScreen {
 public:
  void OnOpen() override { Keep(ScreenSlot<GiftCodeScreen>::Fill(*this)); }
  void OnClose() override { inputExchange->SetValue(""); }

  void OnButtonExchange() {
    const std::string code = CodeIn(*inputExchange);
    // An empty code is not sent. It takes the same path as an answer, with a number from the same
    // series, and so looks for the text `CDKError2`.
    if (code.empty()) return CDKError(kNoCode);
    CdkCGMessage::CG_Draw_Cdk(code);
  }
  // The number picks the text: 7 looks for `CDKError7` and falls back to `CDKError1` if there is
  // no such text. The field is emptied on success alone, so that a mistyped code can be corrected.
  void CDKError(int32_t cdkCode) override {
    if (cdkCode == kRedeemed) inputExchange->SetValue("");
    const std::string key = Join("CDKError", cdkCode);
    Toast(HasText(key) ? key : "CDKError1");
  }

 private:
  static constexpr int32_t kRedeemed = 0, kNoCode = 2;
  Field<UIInput> inputExchange{"inputExchange"};
};

// Renames the role. The first name is free, and a role without one cannot leave. A dialogue may come first.
class UIRenamePanel : public PanelOf<panels::RenamePanel>, public RenameScreen {
 public:
  void OnOpen(std::string name, int32_t dialogue) override {
    Keep(ScreenSlot<RenameScreen>::Fill(*this));
    follows_dialogue_ = dialogue > 0;
    DialogueLogic::PlayDialog(dialogue, false);
    SetName(name);
    // Opened without a name, the panel asks for a proposal, just as the button for a random name
    // does.
    if (inputName->Value().empty()) OnRandomNameClicked();
    Watch(EmDataType::PLAYERINFO, &UIRenamePanel::UpdateConsumeDiamond);
  }
  // Asked again in each update, so the dialog appears once the dialogue has ended. A dialogue that
  // the panel was not opened with doesn't hide it.
  void OnUpdate() override { dialog->SetUiHidden(follows_dialogue_ && DialogueLogic::IsPlaying()); }
  void CloseClick() override {
    if (!RoleDataCenter::Info().name.empty()) UIPanelCtrlBase::CloseClick();
  }

  void SetName(const std::string& proposed) override { inputName->Propose(proposed); }
  void OnRandomNameClicked() { RoleCGMessage::CG_ReFreshname(); }

  void OnSaveNameClicked() {
    const std::string name = inputName->Value();
    const int32_t limit = StaticDataCenter::GetConstVO()->player_name_max;
    // The name is checked before the price: a faulty one ends here with its message, and nothing
    // is sent or closed.
    switch (CheckNewName(name, RoleDataCenter::Info().name, limit, SystemDataCenter::isCombineServer >= 1)) {
      case NameFault::Blank: return MUtils::ShowNoticeWithoutCancel(TextOf("name_is_denied"));
      case NameFault::TooLong: return Toast("Rename_Long_Name", limit);
      case NameFault::Unchanged: return Toast("RoleRename_SameWithCur");
      case NameFault::None: break;
    }
    // Worked out afresh, as `renamecount` may have changed since the panel opened. Without a value
    // the renames are used up and nothing is sent.
    const std::optional<Cost> cost = NextCost();
    if (!cost) return;
    if (cost->count == 0 || cost->Enough()) return RoleCGMessage::CG_Rename(name);
    // Reached when the price is not zero and the player cannot pay it. A first name is free, so it
    // has already been sent above.
    ClosePanel();
    cost->ShowOrigin();
  }

 private:
  // No value once the renames are used up.
  static std::optional<Cost> NextCost() {
    // The count selects the row: 0 is free without a lookup, 2 takes the price from row 2, and a
    // count without a row gives no value.
    const int32_t count = RoleDataCenter::Info().renamecount;
    if (count == 0) return Cost{EItemType::Diamond, 0, 0};
    const auto row = PlayerRenameTemplateVODataCenter::GetTemplateVO(count, false);
    return row ? std::optional(Cost{EItemType::Diamond, 0, row->cost}) : std::nullopt;
  }

  // Shows one of three states. A price of 50 shows the price, 0 shows the free note, and no value
  // shows that the renames are used up and disables the button. A row whose cost is 0 counts as
  // free too.
  void UpdateConsumeDiamond() {
    const std::optional<Cost> cost = NextCost();
    lblConsumeDiamond->node().SetActive(cost && cost->count > 0);
    if (cost) lblConsumeDiamond->Show(*cost);
    freeNote->SetActive(cost && cost->count == 0);
    objRenameTimesUsedUp->SetActive(!cost);
    btnRenameOK->SetIsEnabled(cost.has_value());
  }

  Field<Node> dialog{"dialog"};
  Field<UIInput> inputName{"inputName"};
  Field<PriceCtrl> lblConsumeDiamond{"lblConsumeDiamond"};
  Field<Node> freeNote{"freeNote"};
  Field<Node> objRenameTimesUsedUp{"objRenameTimesUsedUp"};
  Field<UIButton3> btnRenameOK{"btnRenameOK"};
  bool follows_dialogue_ = false;
};

// The handlers named here have no caller in the class itself; overrides such as `OnEnable` need no
// entry.
const ComponentClass<PlayerCard, &PlayerCard::OnBtnCopyUIDClicked, &PlayerCard::OnBtnChangeNameClicked>
    kPlayerCardClass;
const PanelClass<CharacterDetailsInfoPanel> kDetailsPanel(panels::CharacterDetailsInfoPanel);
const PanelClass<CDKPanel, &CDKPanel::OnButtonExchange> kGiftCodePanel(panels::CDKpanel);
const PanelClass<UIRenamePanel, &UIRenamePanel::OnRandomNameClicked, &UIRenamePanel::OnSaveNameClicked>
    kRenamePanel(panels::RenamePanel);

}  // namespace
}  // namespace game::city
