/*
 * Collects a new report and sends it, with the dialogs around that. The inlet panel opens the
 * report panel, which gathers kind, day, text and images in one package. On upload it checks the
 * remaining times and the text, asks for consent if the history is full, and then settles whether
 * the log goes along, through the popup unless the toggle is already on. Send completes the
 * package and hands it to the server. The popup can also show the progress of some work, which
 * other code drives through the free function UpdateProgress.
 */
#include <algorithm>
#include <chrono>

#include "core/calendar.h"
#include "core/durations.h"
#include "core/encodings.h"
#include "data/feedback/feedback_data_center.h"
#include "data/open_panels.h"
#include "data/role/role_data_center.h"
#include "engine/base/callback_argument.h"
#include "engine/files.h"
#include "engine/text.h"
#include "engine/ui/input_field.h"
#include "engine/ui/label.h"
#include "engine/ui/toggle.h"
#include "enums/functions.h"
#include "features/feedback/public/prompt.h"
#include "framework/panels/close_when_done.h"
#include "framework/panels/holds_work.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_manager.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/ui_context.h"
#include "panels/FeedBackInletPanel.h"
#include "panels/FeedBackPanel.h"
#include "panels/FeedBackPopupPanel.h"
#include "shell/ask.h"
#include "shell/event_date.h"
#include "shell/native_pickers.h"
#include "shell/notices.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/grid/super_grid.h"
#include "widgets/parts/show_count.h"
#include "widgets/texts/send_text.h"
#include "widgets/texts/written_text.h"

namespace game::feedback {
namespace {

constexpr bool kHasPickers = kPlatformFolder != "Windows";  // a desktop chooses from lists of our own

// The way in: to a new report or, by its layout alone, to the earlier ones.
class FeedBackMainUIPanel : public UIPanelCtrlBase {
 public:
  void OnFeedBack() {
    // If the function is closed, the player gets a toast and no panel is opened.
    if (RoleDataCenter::IsFunctionOpened(EmFunctionID::ProblemFBPart)) {
      return Open(panels::FeedBackPanel);
    }
    Toast("feedBack58");
  }
};

// Asks whether the log may go with a report, or shows how far some work is. Opened with [1, text, receiver,
// its method for yes, for no] or [2, text, progress, receiver, its method]. A method may also be a callback.
class FeedbackPopUIPanel : public PanelOf<panels::FeedBackPopupPanel> {
 public:
  static constexpr int32_t helpWithLog = 1, proceeding = 2;

  void OnOpen(int32_t kind, std::string text, Value third, Value fourth, Value fifth) override {
    crtShowType_ = kind;
    const bool asks = kind == helpWithLog;
    // The meaning of the last three arguments shifts with the kind. For a question they are
    // receiver, yes and no; for progress they are the progress text, the receiver and one choice,
    // so that declining has nothing to call.
    receiver_ = (asks ? third : fourth).Or(Ref<Node>());
    agreed_ = asks ? fourth : fifth;
    declined_ = asks ? fifth : Value();
    promoteRoot->SetActive(crtShowType_ == helpWithLog);
    progressRoot->SetActive(crtShowType_ == proceeding);
    (crtShowType_ == proceeding ? progressTips1 : promoteTips1)->SetText(TextOf(text));
    // Puts up the first progress text. With 0 of 0 no percentage is added, and for a question the
    // call returns at once.
    UpdateProgress(0, 0, third.Or<std::string>(""));
  }
  void UpdateProgress(int32_t crt, int32_t total, std::string_view tip2) {
    if (crtShowType_ != proceeding) return;
    // The divisor is at least 1, so a total of 0 does no harm. 3 of 4 gives 75; once crt reaches
    // total, the text stands without a number.
    const float percent = static_cast<float>(crt) * 100 / static_cast<float>(std::max(1, total));
    progressTips2->SetText(TextOf(tip2) + (crt < total ? Format("{0}%", percent) : ""));
  }
  void CloseClick() override { Choose(false); }
  void OnOkClick() { Choose(true); }
  void OnClosePanel() { Choose(false); }

 private:
  // The single way out for all buttons. Receiver and choice are moved into locals before the panel
  // closes, so what runs afterwards doesn't depend on the panel's fields and may open the same
  // dialog again.
  void Choose(bool agreed) {
    const Ref<Node> receiver = std::exchange(receiver_, {});
    const Value choice = std::exchange(agreed ? agreed_ : declined_, {});
    ClosePanel();
    // A callback takes precedence and needs no receiver. A method name is sent only if there is a
    // receiver for it; with neither, the dialog just closes.
    if (const auto callback = choice.Or(Shared<CallbackArgument>())) return callback->Call();
    const std::string method = choice.Or<std::string>("");
    if (receiver && !method.empty()) receiver->Send(method);
  }

  Field<Node> promoteRoot{"promoteRoot"};
  Field<UILabel> promoteTips1{"promoteTips1"};
  Field<Node> progressRoot{"progressRoot"};
  Field<UILabel> progressTips1{"progressTips1"};
  Field<UILabel> progressTips2{"progressTips2"};
  Ref<Node> receiver_;
  Value agreed_, declined_;
  int32_t crtShowType_ = 0;
};

// An image of the report, or the place for one more.
class FeedBackPhotoItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    // True stands for an attached image, false for the cell that adds one.
    const bool filled = *Data<bool>();
    full->SetActive(filled);
    empty->SetActive(!filled);
  }

 private:
  Field<Node> empty{"empty"};
  Field<Node> full{"full"};
};

// A kind, a day or a file to choose.
class FeedBackChoice : public UISuperGridItemCtrl {
 public:
  void SetInfo() override { caption->SetText(*Data<std::string>()); }

 private:
  Field<UILabel> caption{"caption"};
};

// A new report: its kind, day, text and images.
class FeedBackUIPanel : public PanelOf<panels::FeedBackPanel>, public HoldsWork {
 public:
  void OnOpen() override {
    // The inlet gives way to this panel and is set to open again when this one closes.
    CloseLocalPanel(panels::FeedBackInletPanel);
    OpenWhenClose(panels::FeedBackInletPanel);
    FeedbackDataCenter::RequestShow();
    // The package is emptied before ChooseDay and OnSelectType write their defaults into it.
    // Images from an earlier opening go with it.
    report_ = {};
    ChooseDay(DayBefore(0));
    messageInput->characterLimit = StaticDataCenter::GetConstVO()->feedBackWordsNumAll;
    messageInput->defaultText = TextOf("Feedback_Describe");
    messageInput->SetValue("");
    photoGrid->SetItemCallbackAction({this, &FeedBackUIPanel::OnPhotoClick});
    choiceGrid->SetItemCallbackAction({this, &FeedBackUIPanel::OnChoiceClick});
    // Brings the counter in line with the emptied text and the new limit.
    OnInputChange();
    OnSelectType(FeedBackType::FBT_BUG);
    RefreshPhotoList();
    OnTypeClose();
  }

  // Judged by the attached images alone; a chosen kind or day does not count.
  bool HasWork() const override { return !report_.images.empty(); }

  void OnInputChange() {
    part::ShowCount(charactorCount, LengthOf(messageInput->Value()), int{messageInput->characterLimit});
  }
  void OnTypeClick() {
    std::vector<std::string> names;
    // Kinds are numbered from 1 without gaps, and FBT_SUGGESTION has to be the last. Row 0 of the
    // list is thus kind 1, which is why the choice adds 1 to the index.
    for (int type = 1; type <= static_cast<int>(FeedBackType::FBT_SUGGESTION); ++type) {
      names.push_back(FeedbackDataCenter::KindName(type));
    }
    Offer(names, [this](int index) { OnSelectType(static_cast<FeedBackType>(index + 1)); });
  }
  void OnTypeClose() { typeList->SetActive(false); }

  void OnDateClick() {
    if (kHasPickers) return Calendar::Show({this, &FeedBackUIPanel::OnDateSeleted});
    std::vector<std::string> days;
    constexpr int kDaysOffered = 14;
    // The index is the number of days back: row 0 is today and row 13 the earliest day offered.
    for (int back = 0; back < kDaysOffered; ++back) days.push_back(DateText(DayBefore(back)));
    Offer(days, [this](int index) { ChooseDay(DayBefore(index)); });
  }

  void OnUpload() {
    // Remaining times are checked before the text, so a player who has none left is told that
    // first.
    if (!FeedbackDataCenter::HasTimes()) return Toast("feedBack47");
    if (OneLine(messageInput->Value()).empty()) return Toast("feedBack46");
    SendOnceAgreed();
  }

 private:
  KXTask<> SendOnceAgreed() {
    // A full history needs the player's consent first. A no ends here and leaves the form as it
    // was.
    if (FeedbackDataCenter::IsHistoryFull()) {
      const auto asking = Ask(TextOf("feedBack48"));
      const bool agreed = co_await asking;
      if (!agreed) co_return;
    }
    Goahead();
  }
  // One list serves kinds, days and files. Each offer replaces the handler of the one before, so
  // rows and handler have to be set together.
  void Offer(const std::vector<std::string>& choices, std::function<void(int)> chosen) {
    chosen_ = std::move(chosen);
    typeList->SetActive(true);
    choiceGrid->SetInfoList(choices, choice, {.bResetPos = true});
  }
  void OnChoiceClick(UISuperGridItemCtrl& cell) {
    OnTypeClose();
    chosen_(cell.nDataIndex);
  }

  void OnSelectType(FeedBackType fbt) {
    report_.fbt = fbt;
    typeSelected->SetText(FeedbackDataCenter::KindName(static_cast<int32_t>(fbt)));
  }
  void OnDateSeleted(int32_t year, int32_t month, int32_t dayOfmonth) {
    using namespace std::chrono;
    // The three numbers become the start of that day in local time. Months count from 1 here, as
    // std::chrono expects.
    ChooseDay(local_days(std::chrono::year(year) / month / dayOfmonth));
  }
  static LocalTime DayBefore(int days) {
    // Seconds are turned into milliseconds before whole days are taken off; 0 days gives the
    // present moment.
    return MUtils::LocalTimeOf(MUtils::UnixSeconds() * 1000 - days * kDay);
  }
  void ChooseDay(LocalTime time) {
    // Cuts off the time of day. The package gets plain numbers without leading zeros, while the
    // label gets the form that DateText makes.
    const std::chrono::year_month_day day(std::chrono::floor<std::chrono::days>(time));
    report_.dateTime = Format("{0}-{1}-{2}", static_cast<int>(day.year()), static_cast<unsigned>(day.month()),
                              static_cast<unsigned>(day.day()));
    dateSelected->SetText(DateText(time));
  }

  void RefreshPhotoList() {
    // One true for each image, then one false while there is room. With a limit of 3, two images
    // give two filled cells and an empty one, and three give no empty cell.
    std::vector<bool> filled(report_.images.size(), true);
    if (std::ssize(filled) < StaticDataCenter::GetConstVO()->feedBackPicture) filled.push_back(false);
    photoGrid->SetInfoList(filled, photoItem);
  }
  void OnPhotoClick(UISuperGridItemCtrl& cell) {
    // Filled cells come first, so an index below the number of images is an attached one, and a
    // tap removes it. The cell after them adds an image.
    if (cell.nDataIndex < std::ssize(report_.images)) {
      report_.images.erase(report_.images.begin() + cell.nDataIndex);
      return RefreshPhotoList();
    }
    if (kHasPickers) return PhotoPicker::Show({this, &FeedBackUIPanel::OnPhotoSelected});
    OfferPhotoFiles(PersistentFolder() / "photos");
  }
  void OfferPhotoFiles(const Path& folder) {
    std::vector<std::string> names;
    std::error_code failed;
    std::filesystem::create_directories(folder, failed);  // the player is asked to put images there
    // With an error code the iterator does not throw if the folder can't be opened. It is then
    // empty, and the player gets the notice with the path.
    for (const auto& file : std::filesystem::directory_iterator(folder, failed)) {
      // The match is exact, so a file ending in ".PNG" is not listed.
      if (file.path().extension() == ".png") names.push_back(file.path().filename().string());
    }
    if (names.empty())
      return MUtils::ShowNoticeWithoutCancel(TextOf("Feedback_PhotoFolder", folder.string()));
    // A directory is read in no fixed order. Sorting comes before the names are copied into the
    // handler, so that its index fits the rows shown.
    std::ranges::sort(names);
    // Folder and names are captured by value, because the choice is made after this method has
    // returned. A file that can't be read is handed on as empty data.
    Offer(names, [=, this](int index) { OnPhotoSelected(ReadFile(folder / names[index]).value_or("")); });
  }
  void OnPhotoSelected(const std::string& photo) {
    try {
      // If the conversion throws, nothing has been added yet, so the images and their grid remain
      // as they were.
      report_.images.push_back(MUtils::ZipCompressImage(photo));
    } catch (const GameError&) {
      return Toast("Feedback_PhotoUnreadable");
    }
    RefreshPhotoList();
  }

  void Goahead() {
    // With the toggle on, the player has already agreed and is not asked again.
    if (withLog->Value()) return Send(true);
    const auto send = [this](bool with_log) {
      return MakeShared<CallbackArgument>(Callback<>(&Scope(), [=, this] { Send(with_log); }));
    };
    // No receiver is needed, since both choices are callbacks. They are bound to this panel's
    // scope and lead to Send with the answer.
    Open(panels::FeedBackPopupPanel, FeedbackPopUIPanel::helpWithLog, "feedBack31", nullptr, send(true),
         send(false));
  }
  void Send(bool with_log) {
    // The toggle takes over the answer. After a yes, another attempt from the same form goes out
    // without the question.
    withLog->SetValue(with_log);
    const RequestEnded taken = EmptyWhenDone(*messageInput);
    if (!taken) return;
    report_.customDesc = messageInput->Value();
    report_.uploadLog = with_log;
    // The token is copied into the handler so that it lasts until the request ends. It hears of
    // any outcome, while the toast is for success alone.
    report_.SendToServ(CloseWhenDone(*this, [taken](const RequestEnd& end) {
      taken(end);
      if (end == RequestEnd::Done) Toast("feedBack51");
    }));
  }

  Field<UIInput> messageInput{"messageInput"};
  Field<UIToggle> withLog{"withLog"};
  Field<UILabel> charactorCount{"charactorCount"};
  Field<UILabel> typeSelected{"typeSelected"};
  Field<UILabel> dateSelected{"dateSelected"};
  Field<Node> typeList{"typeList"};  // also lists days and files
  Field<UISuperGrid> choiceGrid{"choiceGrid"};
  Field<FeedBackChoice> choice{"choice"};
  Field<UISuperGrid> photoGrid{"photoGrid"};
  Field<FeedBackPhotoItem> photoItem{"photoItem"};
  FeedBackPackage report_;
  std::function<void(int)> chosen_;
};

const ComponentClass<FeedBackPhotoItem> kPhotoItem;
const ComponentClass<FeedBackChoice> kChoice;
const PanelClass<FeedBackMainUIPanel, &FeedBackMainUIPanel::OnFeedBack> kInletPanel(
    panels::FeedBackInletPanel);
const PanelClass<FeedbackPopUIPanel, &FeedbackPopUIPanel::OnOkClick, &FeedbackPopUIPanel::OnClosePanel>
    kLogPrompt(panels::FeedBackPopupPanel);
// Only kind and text are given, so either button merely closes the dialog.
const PanelSample kLogPromptSample(panels::FeedBackPopupPanel, {.args = [] {
                                     return Args{FeedbackPopUIPanel::helpWithLog, "feedBack31"};
                                   }});
const PanelClass<FeedBackUIPanel, &FeedBackUIPanel::OnInputChange, &FeedBackUIPanel::OnTypeClick,
                 &FeedBackUIPanel::OnTypeClose, &FeedBackUIPanel::OnDateClick, &FeedBackUIPanel::OnUpload>
    kReportPanel(panels::FeedBackPanel);

}  // namespace

// Looks the panel up by name and then its component, and either may be absent. A dialog that is
// asking its question ignores the call as well.
void UpdateProgress(int32_t crt, int32_t total, std::string_view tip2) {
  const auto panel = UIPanelManagerLocal::Instance().TryGetPanel(std::string(panels::FeedBackPopupPanel));
  const auto prompt = panel ? panel->node().GetComponent<FeedbackPopUIPanel>() : Ref<FeedbackPopUIPanel>();
  if (prompt) prompt->UpdateProgress(crt, total, tip2);
}

}  // namespace game::feedback
