/*
 * Shows, edits and sends the texts that a club addresses to its members. The free functions at the
 * top hold the rules for the notice, so that the bubble, the input panel and other screens agree
 * on the usual text, the limit and what counts as a change. The bubble switches itself on and off
 * by the world clock, while the panels run from a button through a check to a coroutine that waits
 * for the server's answer. A failed request leaves its panel open with no success message.
 */
#include "core/text_checks.h"
#include "data/club/club_data_center.h"
#include "data/club/club_rights.h"
#include "data/open_panels.h"
#include "data/role/role_data_center.h"
#include "data_types/CLUB_NOTICE_INFO.h"
#include "data_types/CLUB_PERSONAL_INFO.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"
#include "engine/ui/input_field.h"
#include "engine/ui/label.h"
#include "features/club/notice.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/panels/screen_part.h"
#include "panels/ClubEmailPanel.h"
#include "panels/ClubInputNoticePanel.h"
#include "panels/ClubNoticePanel.h"
#include "shell/notices.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/texts/send_text.h"
#include "widgets/texts/written_text.h"

namespace game::club {

// Falls back to the usual text both when no notice record has come and when its text is empty.
std::string NoticeText() {
  const auto& notice = ClubDataCenter::State().noticeInfo;
  return notice && !notice->affiche.empty() ? notice->affiche : TextOf("ClubAffiche_Default");
}

bool CheckNotice(std::string_view text) {
  return CheckTexts({{text, StaticDataCenter::GetClubConstVO()->noticeCount, "ClubAffiche_MaxWords",
                      "Id_General_InputCannotBeEmpty"}});
}

// Compares with the stored notice, not with NoticeText. Without a record every text is new, and
// while the stored notice is empty the usual text counts as new too.
bool IsNewNotice(std::string_view text) {
  const auto& notice = ClubDataCenter::State().noticeInfo;
  return !notice || text != notice->affiche;
}

KXTask<Outcome<>> SaveNotice(std::string_view text) {
  return Send(ClubCGMessage::CG_Modify_Club_Affiche, text, RoleDataCenter::Info().clubId);
}

namespace {

// A bubble over the notice board, which comes and goes.
class ClubNoticeCtrl : public ScreenPart, public ClubNoticeBoard {
 public:
  Field<float> showTime{"showTime", 3};  // seconds
  Field<float> hideTime{"hideTime", 10};

  // Takes the slot first, then watches both the notice and the player's own club data, since
  // Redraw needs the one for the text and the other for the edit button. Show(true) starts a full
  // turn from now.
  void OnEnable() override {
    slot_ = ScreenSlot<ClubNoticeBoard>::Fill(*this);
    Watch(EmDataType::CLUB_NOTICE_INFO, &ClubNoticeCtrl::Redraw);
    Watch(EmDataType::CLUB_PERSONAL_INFO, &ClubNoticeCtrl::Redraw);
    Show(true);
  }
  void OnDisable() override {
    ScreenPart::OnDisable();
    slot_ = nullptr;
  }
  // While the notice is being written, each update moves the next turn ahead, so the bubble stays
  // as it is and gets a whole span once the panel closes. Otherwise it flips when its time is up:
  // with the default times, a bubble shown at 20 hides at 23 and returns at 33.
  void OnUpdate() override {
    if (IsLocalPanelOpen(panels::ClubInputNoticePanel)) return Wait();
    if (world().Clock().time >= turns_at_) Show(!noticeBubble->IsActive());
  }

  void ShowNotice() override { Show(true); }
  void OnModifyBtnClicked() { Open(panels::ClubInputNoticePanel); }

 private:
  void Redraw() {
    noticeText->SetText(NoticeText());
    modifyBtn->SetActive(HasRight(&JobTemplateVO::notice));
  }
  // The bubble must change before Wait is called, because Wait reads its state to choose between
  // showTime and hideTime.
  void Show(bool shown) {
    noticeBubble->SetActive(shown);
    Wait();
  }
  void Wait() { turns_at_ = world().Clock().time + (noticeBubble->IsActive() ? showTime : hideTime); }

  Field<Node> noticeBubble{"noticeBubble"};
  Field<UILabel> noticeText{"bubbleText"};
  Field<Node> modifyBtn{"modifyBtn"};
  Shared<Record> slot_;
  // A moment on the world clock, in seconds, at which the bubble flips.
  double turns_at_ = 0;
};

// Where an officer writes the notice.
class ClubInputNoticePanel : public PanelOf<panels::ClubInputNoticePanel> {
 public:
  void OnOpen() override {
    inputNotice->defaultText = NoticeText();
    inputNotice->SetValue(NoticeText());
  }
  // An unchanged notice closes the panel as if saved, without a request. A text that fails the
  // check keeps it open.
  void OnModifyOkBtnClicked() {
    const std::string text = OneLine(inputNotice->Value());
    if (!CheckNotice(text)) return;
    if (!IsNewNotice(text)) return ClosePanel();
    Save(text);
  }

 private:
  // Takes the text by value: the caller's string is gone once this first waits, while SaveNotice
  // is given a view of it.
  KXTask<> Save(std::string text) {
    const auto saving = SaveNotice(text);
    const auto saved = co_await saving;
    if (!saved) co_return;
    Toast("ClubRename_Success");
    ClosePanel();
  }

  Field<UIInput> inputNotice{"inputNotice"};
};

// The whole notice, to read.
class ClubNoticePanel : public PanelOf<panels::ClubNoticePanel> {
 public:
  // Shows the text it was opened with and does not follow later changes of the notice.
  void OnOpen(std::string notice) override {
    lblHelpInfo->SetText(notice.empty() ? TextOf("ClubAffiche_Default") : notice);
  }

 private:
  Field<UILabel> lblHelpInfo{"lblHelpInfo"};
};

// A letter to all members.
class ClubMailUIPanel : public PanelOf<panels::ClubEmailPanel> {
 public:
  void OnOpen() override {
    content->defaultText = TextOf("Club_MailHint");
    content->characterLimit = StaticDataCenter::GetConstVO()->club_mail_text_max;
    content->SetValue("");
    // Called by hand so that the counter is right from the start. The limit has to be set before
    // this, as both the cut and the counter read it.
    OnChangeValue();
  }
  // Cuts first and counts afterwards, so the counter describes the text that stays. It counts
  // display width, not the bytes of the string.
  void OnChangeValue() {
    CutInput(*content, content->characterLimit);
    leftCharacter->SetText(
        TextOf("Club_Log_Inputlimit", MUtils::DisplayWidth(content->Value()), int{content->characterLimit}));
  }
  // Checks the text again after OneLine, as that is the form which is sent, and against the same
  // limit that the input uses.
  void OnSend() {
    const std::string letter = OneLine(content->Value());
    if (CheckTexts({{letter, content->characterLimit, "club_mail_text_maxtips", "Club_MailContentEmpty"}}))
      SendLetter(letter);
  }

 private:
  // The letter is held by value, so it lives on in the coroutine while the answer is awaited.
  KXTask<> SendLetter(std::string letter) {
    const auto sending = SendText(*content, ClubCGMessage::CG_Send_Mail, letter);
    const auto sent = co_await sending;
    if (sent) Toast("Club_MailSent");
  }

  Field<UIInput> content{"content"};
  Field<UILabel> leftCharacter{"leftCharacter"};
};

const ComponentClass<ClubNoticeCtrl, &ClubNoticeCtrl::OnModifyBtnClicked> kBubbleClass;
const PanelClass<ClubInputNoticePanel, &ClubInputNoticePanel::OnModifyOkBtnClicked> kInputPanel(
    panels::ClubInputNoticePanel);
const PanelSample kInputSample(panels::ClubInputNoticePanel, {.player = "leader"});
const PanelClass<ClubNoticePanel> kNoticePanel(panels::ClubNoticePanel);
const PanelSample kNoticeSample(panels::ClubNoticePanel,
                                {.player = "member", .args = [] { return Args{NoticeText()}; }});
const PanelClass<ClubMailUIPanel, &ClubMailUIPanel::OnChangeValue, &ClubMailUIPanel::OnSend> kMailPanel(
    panels::ClubEmailPanel);
const PanelSample kMailSample(panels::ClubEmailPanel, {.player = "leader"});

}  // namespace
}  // namespace game::club
