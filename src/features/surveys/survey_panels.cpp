/*
 * Lets the player pick an open survey, fill it in and send it. The list panel requests the
 * activity's details and shows its unfinished surveys; tapping one reports the start and opens the
 * form with that survey. The form builds a cell for each question from the table and the answers
 * kept on the device, and each cell reports changes back so that the progress is counted again.
 * Answers are written to the device on sending or on an agreed departure, the time spent whenever
 * the form closes. The survey's `jumpTo` ties all this together, as the key of the kept values
 * and, read as a number, as the table id.
 */
#include <algorithm>

#include "data/activities/activity_details.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/items/quality.h"
#include "data/lists.h"
#include "data/surveys/surveys.h"
#include "data_types/OperationActivityShowItemDetail.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/palette.h"
#include "engine/scene/world.h"
#include "engine/text.h"
#include "engine/ui/input_field.h"
#include "engine/ui/label.h"
#include "engine/ui/play_sound.h"
#include "enums/activities.h"
#include "features/activities/public/activity_view.h"
#include "features/city/public/timed_event.h"
#include "features/surveys/answers.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/prefs/player_prefer_entries.h"
#include "panels/SurveyListPanel.h"
#include "panels/SurveyPanel.h"
#include "shell/ask.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_grid.h"
#include "widgets/live_values.h"
#include "widgets/parts/show_count.h"

namespace game::surveys {
namespace {

using Prefs = PlayerPreferEntries;

int32_t IdOf(const ActivityItemBean& survey) { return IntOrZero(survey.jumpTo); }

Ptr<const answerTemplateVO> RowOf(const ActivityItemBean& survey) {
  return answerTemplateVODataCenter::GetTemplateVO(IdOf(survey), true);
}

// Without the activity this is an empty list, so callers need no check of their own.
std::vector<Shared<ActivityItemBean>> OpenSurveys() {
  const auto activity = ListedActivities::GetActivityByTYpe(ActivityType::SurveyList);
  return Where(activity ? activity->Items() : List<Shared<ActivityItemBean>>(), [](const auto& survey) {
    return ActivityRewardState{survey->rewardState} == ActivityRewardState::unFinish;
  });
}

// A survey in the list, with its reward.
class SurveyItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto survey = Data<ActivityItemBean>();
    if (const auto row = RowOf(*survey)) title->SetText(TextOf(row->titleId));
    awards->ShowAwards(survey->itemRewardList);
    dot->SetActive(!Prefs::SurveyClick.Get(survey->jumpTo));
  }
  void OnClick() override {
    SoundClick(node(), kTapSound);
    const auto survey = Data<ActivityItemBean>();
    // SetInfo reads this flag when the cell is filled again; until then the dot has to be hidden
    // by hand.
    Prefs::SurveyClick.Set(survey->jumpTo, true);
    dot->SetActive(false);
    ActivityCGMessage::CG_Begin_NewQuestionnaire(IdOf(*survey), true);
    Open(panels::SurveyListPanel, survey);
  }

 private:
  Field<UILabel> title{"surveyTitle"};
  Field<AwardGridCtrl> awards{"awards"};
  Field<Node> dot{"dot"};
};

// The surveys that the player has not answered yet.
class SurveyPanel : public PanelOf<panels::SurveyPanel> {
 public:
  void OnOpen() override {
    UpdateSurveyDot();  // the city may have stood since before the event
    Watch(EmDataType::OperationActivityShowItemDetail, &SurveyPanel::ShowSurveys);
    Listen(EmDataType::OperationActivityShowItemDetail, &SurveyPanel::NoteSurveysSeen);
    // Asked only after both handlers are in place, so that they are there for the reply.
    AskWith(&SurveyPanel::Ask);
    activities::CloseWithEvent(*this, ActivityType::SurveyList, {panels::SurveyListPanel});
  }

 private:
  void Ask() { ActivityDetails::RequestActivityDetail(ActivityType::SurveyList); }
  void NoteSurveysSeen(const Shared<OperationActiviyData>& activity) {
    // Details of other activities arrive under the same data type and must not touch the list of
    // seen surveys.
    if (!activity || activity->Type() != ActivityType::SurveyList) return;
    std::string ids;
    // The comma goes before each id but the first: "12" and "15" give "12,15".
    for (const auto& survey : OpenSurveys()) ids += Join(ids.empty() ? "" : ",", survey->jumpTo);
    Prefs::SurveyClickFirst.Set(ids);
    // Once no survey is open there is nothing to show. The empty list is stored first, so ids seen
    // earlier do not linger.
    if (ids.empty()) ClosePanel();
  }
  void ShowSurveys() { grid->SetInfoList(OpenSurveys(), surveyItem); }

  Field<UISuperGrid> grid{"grid"};
  Field<SurveyItem> surveyItem{"surveyItem"};
};

// Declared ahead because toggles and questions refer to each other: a question holds toggles, and
// a toggle passes its tap to the question. OnClickSelect is therefore defined after both classes.
class SurveyQuestion;

// One of the answers from which the player chooses.
class SurveyToggleItem : public Component {
 public:
  void Show(size_t index, std::string_view key, bool chosen) {
    // The place among the question's options, which is what Answer::Tap expects back.
    index_ = index;
    caption->SetText(TextOf(key));
    tick->SetActive(chosen);
  }
  void OnClickSelect();

 private:
  Field<UILabel> caption{"caption"};
  Field<Node> tick{"tick"};
  size_t index_ = 0;
};

// One question with its options and its text.
class SurveyQuestion : public Component {
 public:
  void Show(const Question& question, int32_t number, const AnswerNData* kept) {
    // Set before anything else, as IsNeeded below reads the question through this pointer.
    question_ = &question;
    answer_ = Answer::From(question, kept);
    constexpr std::string_view kKinds[] = {"questionType01", "questionType02", "questionType03"};
    // Types 0 to 2 have a caption; any other leaves the label blank instead of reading past the
    // array.
    const bool known = question.type >= 0 && question.type < std::ssize(kKinds);
    text->SetText(
        Join(number, ". ", TextOf(question.des1Id), IsNeeded() ? MUtils::Colored(palette::kLack, " *") : ""));
    kind->SetText(known ? TextOf(kKinds[question.type]) : "");
    // Must come before Redraw, whose count is taken from the input and not from the answer.
    input->SetValue(answer_.text);
    Redraw();
  }
  void Tap(size_t option) {
    answer_.Tap(*question_, option);
    // All options are drawn again, because a single choice clears the others and the last option
    // may show or hide the text row.
    Redraw();
    onChange();
  }
  void ChangeText() {
    answer_.text = input->Value();
    // Typing changes neither the ticks nor whether the text row is shown, so the count is enough.
    WriteCount();
    onChange();
  }

  // Needed questions carry the star, count towards the progress and hold back the sending until
  // they are answered.
  bool IsNeeded() const { return question_->questionRule == 1; }
  bool IsAnswered() const { return answer_.IsGiven(*question_); }
  Shared<AnswerNData> ToRecord() const { return answer_.ToRecord(*question_); }

  Callback<> onChange;

 private:
  void Redraw() {
    const std::vector<std::string> keys = OptionsOf(*question_);
    for (size_t i = 0; i < keys.size(); ++i) {
      SurveyToggleItem& option = options_.At(i, sample);
      option.node().SetActive(true);
      // `chosen` has one flag per key, since Answer::From sizes it with the same OptionsOf.
      option.Show(i, keys[i], answer_.chosen[i]);
    }
    // Copies left from a question with more options would otherwise stay visible.
    options_.HideFrom(keys.size());
    textRow->SetActive(answer_.TakesText(*question_));
    WriteCount();
  }
  void WriteCount() { part::ShowCount(count, LengthOf(input->Value()), int{input->characterLimit}); }

  Field<UILabel> text{"questionText"};
  Field<UILabel> kind{"kind"};
  Field<SurveyToggleItem> sample{"option"};
  Field<Node> textRow{"textRow"};
  Field<UIInput> input{"input"};
  Field<UILabel> count{"count"};
  Copies<SurveyToggleItem> options_;
  // Show must have run before a cell is tapped or asked for its record.
  Ptr<const Question> question_;
  Answer answer_;
};

// The question is found by walking up the node tree, so a toggle needs no link to its owner.
void SurveyToggleItem::OnClickSelect() { node().GetComponentInParent<SurveyQuestion>()->Tap(index_); }

// A survey. Its answers stay on the device until they are sent.
class SurveyListPanel : public PanelOf<panels::SurveyListPanel>, public SurveyListScreen {
 public:
  void OnOpen(Shared<ActivityItemBean> survey) override {
    Keep(ScreenSlot<SurveyListScreen>::Fill(*this));
    // ShowQuestions, Save and OnClose all read this, so it is set before the questions are built.
    survey_ = survey;
    // Time adds up over visits: with 90 seconds kept, another 30 here make 120 at closing.
    seconds_ = IntOrZero(Prefs::SurveyAllTime.Get(survey->jumpTo));
    ShowQuestions();
    awards->ShowAwards(survey->itemRewardList);
  }
  void OnClose() override {
    // Only the time is kept here, in whole seconds; 12.9 is stored as 12. The answers are the
    // business of Save.
    Prefs::SurveyAllTime.Set(survey_->jumpTo, std::to_string(static_cast<int64_t>(seconds_)));
    UpdateSurveyDot();
  }
  void OnUpdate() override { seconds_ += world().Clock().delta; }
  void OnSurveyCompleted() override { ClosePanel(); }

  void CloseClick() override { Leave(); }
  void OnSurveyClick() {
    // Finds the first needed question without an answer, in the order shown. The player is led to
    // it and nothing is sent.
    const auto missing = std::ranges::find_if(
        Questions(), [](const auto* each) { return each->IsNeeded() && !each->IsAnswered(); });
    if (missing != Questions().end()) {
      Toast("SurveyTips5");
      return LeadTo(**missing);
    }
    // Kept before sending, so the answers are still on the device if the survey is not completed.
    // The panel stays open until OnSurveyCompleted closes it.
    Save();
    ActivityCGMessage::CG_Complete_NewQuestionnaire(IdOf(*survey_), static_cast<int64_t>(seconds_), Answers(),
                                                    true);
  }

 private:
  const std::vector<SurveyQuestion*>& Questions() const { return shown_; }

  void LeadTo(const SurveyQuestion& question) {
    const Rect box = question.node().GetComponent<UIWidget>()->BoxIn(view->node());
    // The offset that would bring the question into view, zero if it is there already. Only the
    // height matters, so the view never moves sideways.
    const float way = view->Panel().ConstrainOffset(box).y;
    if (way != 0) view->SpringTo(view->node().Position() + Vec3(0, way));
  }

  KXTask<> Leave() {
    const auto asking = Ask(TextOf("SurveyTips6"));
    const bool agreed = co_await asking;
    // A refusal leaves the panel open with its answers as they are, and writes nothing.
    if (!agreed) co_return;
    // Saved before closing, because OnClose does not keep the answers.
    Save();
    ClosePanel();
  }

  void ShowQuestions() {
    const auto row = RowOf(*survey_);
    const List<Shared<AnswerNData>> kept = FromText(Prefs::SurveyList.Get(survey_->jumpTo));
    // Emptied before the early return, so that a survey without a row does not keep the previous
    // cells as its questions.
    shown_.clear();
    if (!row) return questions_.HideFrom(0);
    title->SetText(TextOf(row->titleId));
    about->SetText(TextOf(row->desId));
    for (const int32_t id : row->question) {
      const auto question = questionTemplateVODataCenter::GetTemplateVO(id, true);
      if (!question) continue;
      // Kept answers are matched by question id, so they survive a change in the order of the
      // questions.
      const auto answer = FirstWhere(kept, [=](const auto& each) { return each->questionId == id; });
      SurveyQuestion& cell = questions_.At(shown_.size(), sample);
      cell.node().SetActive(true);
      shown_.push_back(&cell);
      // Connected before Show fills the cell, so no change is reported to an unset callback.
      cell.onChange = {this, &SurveyListPanel::RefreshProgress};
      // The number is the count of cells so far, this one included. If the second of three ids has
      // no row, the others are numbered 1 and 2, without a gap.
      cell.Show(*question, static_cast<int32_t>(shown_.size()), answer ? &*answer : nullptr);
    }
    questions_.HideFrom(shown_.size());
    view->ResetPosition();
    RefreshProgress();
  }
  void RefreshProgress() {
    // Optional questions are left out of both numbers: with five questions, three needed and two
    // of those answered, this reads 2/3.
    const auto needed = std::ranges::count_if(shown_, &SurveyQuestion::IsNeeded);
    const auto given = std::ranges::count_if(
        shown_, [](const auto* each) { return each->IsNeeded() && each->IsAnswered(); });
    progress->SetText(TextOf("SurveyTips3", Format("{0}/{1}", given, needed)));
  }
  List<Shared<AnswerNData>> Answers() const {
    List<Shared<AnswerNData>> answers;
    // Unanswered questions are included too, as records with an empty answer.
    for (const SurveyQuestion* each : shown_) answers.push_back(each->ToRecord());
    return answers;
  }
  void Save() { Prefs::SurveyList.Set(survey_->jumpTo, ToText(Answers())); }

  Field<UILabel> title{"title"};
  Field<UILabel> about{"about"};
  Field<UIScrollView> view{"scrollView"};
  Field<SurveyQuestion> sample{"question"};
  Field<UILabel> progress{"answered"};
  Field<AwardGridCtrl> awards{"awards"};
  Copies<SurveyQuestion> questions_;
  std::vector<SurveyQuestion*> shown_;
  Shared<ActivityItemBean> survey_;
  double seconds_ = 0;  // that the player has spent here
};

const ComponentClass<SurveyItem> kSurveyItem;
const ComponentClass<SurveyToggleItem, &SurveyToggleItem::OnClickSelect> kOption;
const ComponentClass<SurveyQuestion, &SurveyQuestion::ChangeText> kQuestion;
const PanelClass<SurveyPanel> kPanel(panels::SurveyPanel);
const PanelClass<SurveyListPanel, &SurveyListPanel::OnSurveyClick> kListPanel(panels::SurveyListPanel);
const PanelSample kSample(panels::SurveyPanel, {.player = "reveller"});
// The form needs a survey to open with. It takes the first open one, which comes from the details
// requested beforehand.
const PanelSample kListSample(panels::SurveyListPanel,
                              {.player = "reveller",
                               .before =
                                   [] { ActivityDetails::RequestActivityDetail(ActivityType::SurveyList); },
                               .args = [] { return Args{FirstOf(OpenSurveys())}; }});

constexpr city::TimedEvent kSurveysEvents[] = {
    {.activity = ActivityType::SurveyList, .served = "Survey,SurveyNew"}};
const city::TimedEvents kSurveysListed(kSurveysEvents);

}  // namespace
}  // namespace game::surveys
