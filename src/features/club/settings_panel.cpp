/*
 * The club's settings page, where name, abbreviation, notice and joining rule are edited according
 * to the player's rights. Watches bring data in through ShowClub, ShowNotice and ShowRights, and
 * the click handlers check the inputs against the current club state and send changes out. The
 * shown_ record links the two directions: it remembers what was last put into the inputs, so a
 * redraw does not wipe out what is being written. Steps that wait for an answer run as coroutines
 * with their own copies of the texts.
 */
#include "data/club/club_rights.h"
#include "data/role/role_data_center.h"
#include "data_types/CLUB_NOTICE_INFO.h"
#include "data_types/CLUB_PERSONAL_INFO.h"
#include "data_types/CLUB_PUBLIC_INFO.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/text.h"
#include "engine/ui/input_field.h"
#include "engine/ui/label.h"
#include "engine/ui/markup.h"
#include "features/club/join_rule.h"
#include "features/club/leaving.h"
#include "features/club/naming.h"
#include "features/club/notice.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/panels/screen_part.h"
#include "panels/ClubSettingUpPanel.h"
#include "shell/ask.h"
#include "shell/notices.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/tabs.h"
#include "widgets/items/price.h"

namespace game::club {
namespace {

using Club = ClubDataCenter;

// What the club is called, what it says, and whom it takes in. Each part can be changed by those whose post
// allows it.
class ClubJoinSettingPanel : public ScreenPart {
 public:
  void OnEnable() override {
    // Forgets what an earlier visit put into the inputs, so that the texts are filled in afresh
    // and leftovers of unsaved writing disappear.
    shown_ = {};
    Watch(EmDataType::CLUB_PUBLIC_INFO, &ClubJoinSettingPanel::ShowClub);
    Watch(EmDataType::CLUB_NOTICE_INFO, &ClubJoinSettingPanel::ShowNotice);
    Watch(EmDataType::CLUB_PERSONAL_INFO, &ClubJoinSettingPanel::ShowRights);
  }

  // Saves the notice and the joining rule.
  void OnConfirmClick() {
    // The notice is checked before anything is compared, so a notice that is empty or too long
    // holds back a change of the rule as well.
    const auto& club = Club::State().clubInfo;
    const std::string notice = OneLine(noticeInput->Value());
    if (!club || !CheckNotice(notice)) return;
    const JoinRule& rule = joinRule->Rule();
    const ClubLimitJoinBean& old = *club->clubLimitJoinBean;
    // Both the right and a real difference are needed. A player who may write the notice but not
    // set up the club thus never sends a rule, whatever the control holds.
    const bool rule_changed = HasRight(&JobTemplateVO::setup) &&
                              (rule.limitType != old.limitCond || rule.limitLevel != old.limitLv);
    const bool notice_changed = HasRight(&JobTemplateVO::notice) && IsNewNotice(notice);
    if (!rule_changed && !notice_changed) return Toast("Club_config_save_nochange");
    // An empty optional tells Save to skip that part. If just the level was changed, the rule is
    // sent and the notice is not.
    Save(rule_changed ? std::optional(rule) : std::nullopt,
         notice_changed ? std::optional(notice) : std::nullopt);
  }

  void OnNoticeClick() {
    const auto& club = Club::State().clubInfo;
    const std::string text = OneLine(noticeInput->Value());
    if (!club || !CheckTexts({{text, StaticDataCenter::GetClubConstVO()->declarationCount,
                               "ClubNotice_MaxWords", "Id_General_InputCannotBeEmpty"}}))
      return;
    const auto& notice = Club::State().noticeInfo;
    if (notice && text == notice->affiche) return Toast("Club_config_save_nochange");
    ClubCGMessage::CG_Modify_Club_Notice(text, club->id);
  }

  // Tests the right first, so a player without it hears of that and not of a fault in the text.
  // The price is checked before the question, so nobody is asked to agree to something he cannot
  // pay.
  void OnRenameClick() {
    const auto& club = Club::State().clubInfo;
    if (!HasRight(&JobTemplateVO::updateName)) return Toast("ClubJoinSettingPanel_noRenamePermission");
    const std::string_view name = TrimBlanks(nameInput->Value());
    if (!club || !CheckTexts({ClubName(name)})) return;
    if (name == OwnNamePart(club->clubName)) return Toast("ClubRename_SameWithCur");
    // The routine gets its own string, since it waits for the player's answer and name is merely a
    // view.
    if (RenamingCost().Check()) StartRoutine(Rename(std::string(name)));
  }

  void OnAbbreviationSubmit() { CutInput(*abbreviationInput, AbbreviationLimit()); }
  void OnAbbreviationClick() {
    const auto& club = Club::State().clubInfo;
    const std::string_view text = TrimBlanks(abbreviationInput->Value());
    if (!club || !CheckTexts({{text, AbbreviationLimit(), "clubAbbreviation2", "clubAbbreviation6"}})) return;
    if (text == club->clubAbbreviation) return Toast("clubAbbreviation2", AbbreviationLimit());
    ClubCGMessage::CG_Modify_Club_Abbreviation(text, club->id);
  }

  void OnLockClick() { Toast("ClubJoinSettingPanel_noRenamePermission"); }

  // One button serves both ways out. ShowRights picks its label by the same right, so the two must
  // be changed together.
  void OnDismissClick() {
    if (HasRight(&JobTemplateVO::dissolution)) {
      StartRoutine(DissolveClub(TextOf("ClubJoinSettingPanel_sureDismissClub")));
    } else {
      StartRoutine(QuitClub(TextOf("ConfirmQuitClub")));
    }
  }

 private:
  // Sends the rule and then the notice, each after the answer to the one before. If the rule
  // fails, the notice is not sent; if the notice fails, the rule stays saved. The success message
  // appears once, after everything asked for has gone through.
  KXTask<> Save(std::optional<JoinRule> rule, std::optional<std::string> notice) {
    constexpr int32_t kAnyVip = 0;
    if (rule) {
      const auto saving = Send(ClubCGMessage::CG_Modify_Club_Apply, rule->limitType, rule->limitLevel,
                               RoleDataCenter::Info().clubId, kAnyVip);
      const auto saved = co_await saving;
      if (!saved) co_return;
    }
    if (notice) {
      const auto saving = SaveNotice(*notice);
      const auto saved = co_await saving;
      if (!saved) co_return;
    }
    Toast("Club_config_save_conform");
  }
  Routine Rename(std::string name) {
    // The name is the player's own text inside a text with markup, so it is escaped to be shown as
    // written.
    const auto asking = Ask(TextOf("ClubRename_Ask", EscapeMarkup(name)), RenamingCost());
    const bool agreed = co_await asking;
    // Looked up after the question, because the club may have changed or gone while the dialog was
    // open. The initials sent along are therefore the current ones, and without a club nothing is
    // sent.
    const auto& club = Club::State().clubInfo;
    if (agreed && club) ClubCGMessage::CG_Modify_Club_Name(name, club->clubFlag, club->id);
  }

  static int32_t AbbreviationLimit() { return StaticDataCenter::GetConstVO()->clubAbbreviationLong; }

  void ShowClub() {
    const auto& club = Club::State().clubInfo;
    if (!club) return;
    renameBtn->Show(RenamingCost());
    Fill(*nameInput, shown_.name, OwnNamePart(club->clubName));
    Fill(*abbreviationInput, shown_.abbreviation, club->clubAbbreviation);
    const auto rule = JoinRule::Of(club->clubLimitJoinBean->limitCond, club->clubLimitJoinBean->limitLv);
    const std::pair chosen(rule.limitType, rule.limitLevel);
    // The exchange stores the new pair and returns the former one, so the control is set just when
    // the club's rule differs from the one last shown. If the level goes from 20 to 30 the control
    // follows; a redraw for another reason leaves the player's choice alone.
    if (std::exchange(shown_.rule, chosen) != chosen) joinRule->SetData(rule);
  }
  void ShowNotice() {
    noticeInput->characterLimit = StaticDataCenter::GetConstVO()->club_name_notice_max;
    Fill(*noticeInput, shown_.notice, NoticeText());
  }
  // Leaves alone what the player is writing, unless somebody has changed it meanwhile.
  static void Fill(UIInput& input, std::optional<std::string>& shown, std::string_view text) {
    // Compares with what was last filled in, not with what the input holds. If "Foxes" was shown
    // and the player is writing "Wolves", another "Foxes" changes nothing, but "Bears" replaces
    // his text. An optional without a value differs from any text, even an empty one, so the first
    // call fills the input.
    if (shown != text) input.SetValue(text);
    shown = text;
  }

  // Sets locks and buttons in opposite pairs, so an input is either covered or has its button. The
  // abbreviation depends on being the leader, the other parts on rights of the post. If the
  // player's own data has not come, he does not count as leader.
  void ShowRights() {
    const auto& self = Club::State().myInfo;
    const bool leads = self && self->title == Club::JOB_LEADER;
    const bool sets_up = HasRight(&JobTemplateVO::setup), writes = HasRight(&JobTemplateVO::notice);
    nameLock->SetActive(!HasRight(&JobTemplateVO::updateName));
    renameBtn->node().SetActive(HasRight(&JobTemplateVO::updateName));
    abbreviationLock->SetActive(!leads);
    abbreviationBtn->SetActive(leads);
    noticeLock->SetActive(!writes);
    noticeBtn->SetActive(writes);
    joinRule->node().SetActive(sets_up);
    // This button saves the rule and the notice together, so either right is enough to show it;
    // OnConfirmClick then tests each right by itself.
    confirmBtn->SetActive(sets_up || writes);
    dismissLabel->SetText(TextOf(HasRight(&JobTemplateVO::dissolution) ? "Club_Dismiss" : "Club_Quit"));
  }

  // The values last taken from the club data, which may differ from what the inputs hold now. Fill
  // and ShowClub keep them up to date.
  struct Shown {
    std::optional<std::string> name, abbreviation, notice;
    std::pair<int32_t, int32_t> rule;
  };

  Field<UIInput> nameInput{"nameInput"};
  Field<UIInput> abbreviationInput{"abbreviationInput"};
  Field<UIInput> noticeInput{"noticeInput"};
  Field<ClubJoinSettingCtrl> joinRule{"joinRule"};
  Field<PriceCtrl> renameBtn{"renameBtn"};
  Field<Node> abbreviationBtn{"abbreviationBtn"};
  Field<Node> noticeBtn{"noticeBtn"};
  Field<Node> nameLock{"nameLock"};  // these lie over inputs that the player may not change
  Field<Node> abbreviationLock{"abbreviationLock"};
  Field<Node> noticeLock{"noticeLock"};
  Field<Node> confirmBtn{"confirmBtn"};
  Field<UILabel> dismissLabel{"dismissLabel"};
  Shown shown_;
};

// All that the members can read or change about their club.
class ClubSettingUpPanel : public PanelOf<panels::ClubSettingUpPanel> {
 public:
  void OnOpen() override { tabs->SelectTab(0); }

 private:
  Field<UITabCtrl> tabs{"tabs"};
};

const ComponentClass<ClubJoinSettingPanel, &ClubJoinSettingPanel::OnConfirmClick,
                     &ClubJoinSettingPanel::OnRenameClick, &ClubJoinSettingPanel::OnAbbreviationSubmit,
                     &ClubJoinSettingPanel::OnAbbreviationClick, &ClubJoinSettingPanel::OnNoticeClick,
                     &ClubJoinSettingPanel::OnLockClick, &ClubJoinSettingPanel::OnDismissClick>
    kSettingsPageClass;
const PanelClass<ClubSettingUpPanel> kSettingsPanel(panels::ClubSettingUpPanel);
const PanelSample kSettingsSample(panels::ClubSettingUpPanel, {.player = "leader"});

}  // namespace
}  // namespace game::club
