/*
 * Shows the thank-you letter in stages: a sealed envelope, a timed reading, then the daily gifts.
 * Data arriving from the server refreshes the gifts every time but lays out the letter only while
 * neither envelope nor letter is on screen. Two stored flags choose the stage to start from, so a
 * player who has read the letter goes straight to the gifts. Skipping, finishing the reading and
 * reopening a read letter all end in `ShowGifts`, which therefore has to bring the page to the
 * same state from any of them.
 */
#include "core/geometry.h"
#include "data/activities/activity_dots.h"
#include "data/activities/activity_list.h"
#include "data/items/rewards.h"
#include "data/letters/letter_data_center.h"
#include "data/mirror.h"
#include "data/role/role_data_center.h"
#include "data_types/LetterData.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/tween.h"
#include "enums/activities.h"
#include "features/activities/public/activity_view.h"
#include "features/activities/public/reward_state.h"
#include "features/letters/letter.h"
#include "framework/anim/capped_time.h"
#include "framework/panels/open.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/prefs/player_prefer_entries.h"
#include "panels/AnniversaryAwardPanel.h"
#include "panels/AnniversaryInletlPanel.h"
#include "shell/event_date.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/letters.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/items/reward_list.h"
#include "widgets/live_values.h"
#include "widgets/parts/show.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::letters {
namespace {

constexpr std::string_view kUnsealed = "LetterScroll", kRead = "LetterUI";  // what the player has seen

// A line of the letter, whose facts stand out.
class LetterTextItemCtrl : public Component {
 public:
  // Works in two passes: each piece is written and measured first, since the flow, the shift and
  // the reading direction depend on the whole line, and only then are the labels placed. Labels
  // are reused between calls, so those beyond the last piece are hidden.
  void Show(const LetterText& line) {
    node().SetActive(true);
    const LetterwordTemplateVO& row = *line.row;
    background->SetShown(row.useBackground == 1);
    std::vector<float> widths;
    bool from_right = false;  // as the words read
    for (size_t i = 0; i < line.pieces.size(); ++i) {
      UILabel& label = labels_.At(i, sample);
      Write(label, line.pieces[i], row);
      // A piece that ends in a space takes 6 units more than its printed width, which keeps the
      // next piece apart from it.
      widths.push_back(label.PrintedSize().x + (line.pieces[i].text.ends_with(' ') ? kSpace : 0));
      // Facts have no say in the direction, as a number or a name may be written differently from
      // the sentence around it. A single right-to-left word turns the whole line.
      from_right |= !line.pieces[i].is_fact && label.Layout().RightToLeft();
    }
    labels_.HideFrom(line.pieces.size());

    UIWidget& frame = *node().GetComponent<UIWidget>();
    // A `wordSize` of 20 gives rows 29 high.
    const float height = static_cast<float>(row.wordSize) * 1.45f;  // also where a fact is larger
    const Flow flow = FlowOf(widths, frame.Width(), height);
    // A line that is aligned to the other side has one row.
    const float last = widths.empty() ? 0 : flow.places.back().x + widths.back();
    const float shift = line.rightAnthor && flow.rows == 1 ? frame.Width() - last : 0;
    for (size_t i = 0; i < flow.places.size(); ++i) {
      UILabel& label = labels_.At(i, sample);
      const float x = flow.places[i].x + shift;
      // For right-to-left text the place is mirrored: `x` is measured from the right edge and the
      // pivot is on the right, so the piece extends leftwards from it. Half a row is taken off `y`
      // because places are upper corners, while these pivots lie at mid-height.
      label.SetPivot(from_right ? Pivot::Right : Pivot::Left);
      label.node().SetPosition({from_right ? frame.Width() - x : x, flow.places[i].y - height / 2, 0});
    }
    // The frame grows with the number of rows; an empty line still has the height of one.
    frame.SetHeight(height * static_cast<float>(flow.rows));
  }

 private:
  static constexpr float kSpace = 6;

  // Sets each property in both cases, fact or word, because a reused label still carries the look
  // of its previous piece.
  static void Write(UILabel& label, const Piece& piece, const LetterwordTemplateVO& row) {
    label.node().SetActive(true);
    label.SetFontSize(static_cast<float>(piece.is_fact ? row.fontSize : row.wordSize));
    label.SetFontStyle(piece.is_fact && row.useArtFont == 1 ? FontStyle::Bold : FontStyle::Normal);
    const std::string_view color = piece.is_fact ? row.fontColor : row.wordColor;
    constexpr std::string_view kUncoloured = "0";
    // The colour is a prefix of the text itself, so "0" has to become an empty prefix or it would
    // be printed.
    label.SetText(Join(color == kUncoloured ? "" : color, piece.text));
    const bool outlined = piece.is_fact && row.outline > 0;
    label.SetEffect(outlined ? LabelEffect::Outline : LabelEffect::None);
    if (!outlined) return;
    std::string_view outline = row.outlineColor;
    if (outline.starts_with('[')) outline.remove_prefix(1);
    label.SetEffectColor(MUtils::HexToColor(outline));
    label.SetEffectDistance({static_cast<float>(row.outline), static_cast<float>(row.outline)});
  }

  Field<UILabel> sample{"word"};
  Field<UIWidget> background{"background"};
  Copies<UILabel> labels_;
};

// May be null, which the callers check.
Shared<OperationActiviyData> Event() { return ListedActivities::GetActivityByTYpe(ActivityType::LETTER); }

// Coins come first, then the VIP rewards if the player's level reaches the row's `vipLevel`. A
// missing row on either side just adds nothing.
Rewards RewardsOf(const LetterRewardBean& day) {
  Rewards rewards;
  if (const auto coins = LetterTimeCoinTemplateVODataCenter::GetTemplateVO(day.timeCoinId, false))
    rewards.emplace_back(coins->itemType, coins->itemId, coins->itemCount);
  const auto more = LetterVipRewardTemplateVODataCenter::GetTemplateVO(day.vipRewardId, false);
  if (!more || RoleDataCenter::Info().vipLv < more->vipLevel) return rewards;
  for (const auto& reward : more->rewards()) rewards.push_back(reward);
  return rewards;
}

// A letter about the player's time in the game, sealed until he opens it, and a gift for each day with it.
class LetterMainUIPanel : public PanelOf<panels::AnniversaryAwardPanel> {
 public:
  void OnOpen() override {
    // A reading left from an earlier opening must end and `reading_` be cleared, or
    // `OnClickScroll` would ignore the envelope.
    StopRoutines();
    reading_ = nullptr;
    // A new edition of the event brings a new letter, so the flags of the last one are cleared
    // before `UpdateData` reads them.
    if (ListedActivities::TakeNewEdition(ActivityType::LETTER)) {
      for (const std::string_view seen : {kUnsealed, kRead}) PlayerPreferEntries::SetInt(seen, 0);
    }
    // `UpdateData` takes an active envelope or letter as a sign that the letter is already laid
    // out, so both must be hidden before data comes in.
    for (Node* part : {envelope.Get(), letter.Get(), gifts.Get(), aside.Get()}) part->SetActive(false);
    days->onCollect = {this, &LetterMainUIPanel::OnGetReward};
    days->onRow = ShowDayIcon;
    // Listening starts before the request, so the answer finds its handler in place.
    Listen(EmDataType::LetterData, &LetterMainUIPanel::UpdateData);
    AskWith(&LetterMainUIPanel::Ask);
  }
  void CloseClick() override {
    UIPanelCtrlBase::CloseClick();
    if (ListedActivities::IsActivityOpen(ActivityType::ANNIVERSARYENTRY))
      Open(panels::AnniversaryInletlPanel);
  }

  void OnClickScroll() {
    if (reading_) return;
    // Stored at once: a player who closes the panel during the unrolling finds the letter open
    // next time, and its reading starts from the top.
    PlayerPreferEntries::SetInt(kUnsealed, 1);
    reading_ = StartRoutine(Unseal());
  }
  void OnSkip() {
    if (reading_) reading_->Stop();
    ShowGifts();
  }

 private:
  void Ask() { LetterCGMessage::CG_Show_LetterInfo_List(true); }
  // Runs on every change of the letter data, also after a gift is collected. Days, red point and
  // dates are renewed each time; the rest happens once per opening.
  void UpdateData() {
    const auto& data = LetterDataCenter::State().data;
    if (!data) return;
    ShowDays(ItemsOf(data->LetterRewardBean));
    DispatchLetterRedPoint(LetterDataCenter::RewardDotState());
    if (const auto event = Event()) {
      activities::CloseAtEnd(*countDown, event->activityListData->endTime);
      date->SetText(DateText(event->activityListData->startTime));
    }
    // Without this return, an update would restart the reading under the player's eyes.
    if (envelope->IsActive() || letter->IsActive()) return;
    size_t count = 0;
    for (const auto& line : LinesOf(ItemsOf(data->letterBean))) lines_.At(count++, lineSample).Show(*line);
    lines_.HideFrom(count);
    shown_ = count;
    // Three cases: still sealed waits for a click on the envelope, unsealed and read shows the
    // gifts, and unsealed but unread starts the reading.
    if (PlayerPreferEntries::GetInt(kUnsealed, 0) == 0) return envelope->SetActive(true);
    letter->SetActive(true);
    if (PlayerPreferEntries::GetInt(kRead, 0) != 0) return ShowGifts();
    reading_ = StartRoutine(Read());
  }
  void ShowDays(const List<Shared<LetterRewardBean>>& rewards) {
    std::vector<RewardLine> lines;
    for (const auto& day : rewards) {
      // The day's number is its position in the server's list, counted from 1. It serves as the
      // title, the key of the icon and the id sent when the gift is claimed, so the order must be
      // kept.
      const auto number = static_cast<int32_t>(lines.size()) + 1;
      lines.push_back({.id = number,
                       .title = TextOf("letterpackDay", number),
                       .rewards = RewardsOf(*day),
                       .state = activities::StateOf(day->status)});
    }
    days->Show(std::move(lines));
  }
  static void ShowDayIcon(const RewardLine& day, Node& row) {
    const auto shown =
        LetterDailyRewardTemplateVODataCenter::GetTemplateVO(static_cast<int32_t>(day.id), false);
    part::ShowImage(row.GetComponentInChildren<UIImageCtrl>(Inactive::Include), shown ? shown->dayIcon : 0);
  }

  // `reading_` holds this routine, reading included, so one `Stop` ends whichever part is running.
  // Envelope and letter change places without a wait between them, which leaves no moment when an
  // update would find both hidden.
  Routine Unseal() {
    constexpr float kUnrolling = 1.8f;
    openEffect->Play();
    co_await RealSeconds(kUnrolling);
    envelope->SetActive(false);
    letter->SetActive(true);
    Routine reading = Read();
    co_await std::move(reading);
  }
  // Line by line. The page follows a long letter through the second half of the reading.
  Routine Read() {
    constexpr float kLineTime = 1.5f, kFade = 1;
    readEffect->Play();
    // All lines are made transparent first, so that none is visible before its turn.
    for (size_t i = 0; i < shown_; ++i) lines_.At(i, lineSample).node().GetComponent<UIWidget>()->SetAlpha(0);
    for (size_t i = 0; i < shown_; ++i) {
      TweenAlpha::Start(lines_.At(i, lineSample).node(), kFade, 1);
      Routine line = Over(kLineTime, [=, this](float done) {
        // With 10 lines, halfway through the eighth `read` is 0.75 and the page stands at 0.5. Up
        // to the end of the fifth line the amount stays 0.
        const float read = (static_cast<float>(i) + done) / static_cast<float>(shown_);
        if (page->HasMoreBelow()) page->SetDragAmount(0, std::max(0.0f, 2 * read - 1));
      });
      co_await std::move(line);
    }
    Routine making_room = MakeRoom();
    co_await std::move(making_room);
    ShowGifts();
  }
  // The letter slides aside.
  Routine MakeRoom() {
    constexpr float kSlide = 1.5f;
    UIWidget& room = *aside->GetComponent<UIWidget>();
    const float width = desk->Width() - letter->GetComponent<UIWidget>()->Width();
    aside->SetActive(true);
    return Over(kSlide, [&room, width](float done) { room.SetWidth(width * done); });
  }
  void ShowGifts() {
    readEffect->Stop();
    aside->SetActive(false);
    // A skipped reading leaves lines transparent or half faded, so all of them are brought to full
    // alpha with no fade time.
    for (size_t i = 0; i < shown_; ++i) TweenAlpha::Start(lines_.At(i, lineSample).node(), 0, 1);
    gifts->SetActive(true);
    skip->SetActive(false);
    // Stored only here, so a reading broken off by closing the panel is repeated at the next
    // opening.
    PlayerPreferEntries::SetInt(kRead, 1);
  }

  // An event that is no longer listed is treated like one past its end: no claim is sent and the
  // panel closes.
  void OnGetReward(const RewardLine& line) {
    const auto event = Event();
    if (event && !Deadline::At(event->activityListData->endTime).Passed())
      return LetterCGMessage::CG_Letter_GetReward(line.id, true);
    Toast("letterpack13");  // the event has ended
    CloseClick();
  }

  Field<Node> envelope{"envelope"}, letter{"letter"}, gifts{"gifts"}, skip{"skip"};
  Field<Node> aside{"aside"};  // what the gifts will take
  Field<UIWidget> desk{"desk"};
  Field<UIParticleEffect> openEffect{"openEffect"}, readEffect{"readEffect"};
  Field<UIScrollView> page{"lines"};
  Field<LetterTextItemCtrl> lineSample{"line"};
  Field<RewardList> days{"days"};
  Field<UICountDownTimer> countDown{"countDown"};
  Field<UILabel> date{"date"};
  Copies<LetterTextItemCtrl> lines_;
  // Number of lines in use; copies in `lines_` from this index on are hidden.
  size_t shown_ = 0;
  // Stays set after the routine has finished, until the next `OnOpen`, so the envelope answers one
  // click per opening.
  Shared<RoutineRun> reading_;
};

const ComponentClass<LetterTextItemCtrl> kLineClass;
const PanelClass<LetterMainUIPanel, &LetterMainUIPanel::OnClickScroll, &LetterMainUIPanel::OnSkip>
    kLetterPanel(panels::AnniversaryAwardPanel);
// With both flags set, the sample goes to the gifts without waiting for a click or a timed
// reading.
const PanelSample kLetterSample(panels::AnniversaryAwardPanel, {.player = "reveller", .before = [] {
                                                                  PlayerPreferEntries::SetInt(kUnsealed, 1);
                                                                  PlayerPreferEntries::SetInt(kRead, 1);
                                                                }});

}  // namespace
}  // namespace game::letters
