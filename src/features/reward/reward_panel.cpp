/*
 * Shows received rewards in a pop-up, either as pages of up to eight or as cells that fly past one
 * by one. OnOpen reads its arguments into a RewardRequest, then starts a view, adds to the one on
 * screen or puts the opening into waiting_rewards. OnClose resets the view, tells whoever waits
 * for the end and posts ShowNextRewards, which opens the pop-up for what is waiting. Within the
 * panel rewardType_ tells which view is up, and None means that there is none.
 */
#include <algorithm>
#include <deque>
#include <limits>
#include <tuple>

#include "core/lifetime.h"
#include "data/golden_eggs/golden_data_center.h"
#include "data/items/reward_popup.h"
#include "data/items/rewards.h"
#include "data/publish.h"
#include "data_types/CommonRewardPanelClose.h"
#include "engine/base/callback_argument.h"
#include "engine/ui/box.h"
#include "engine/ui/port.h"
#include "engine/ui/tween.h"
#include "enums/guide.h"
#include "enums/items.h"
#include "framework/anim/entrance.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/ui_context.h"
#include "panels/CommonRewardPanel.h"
#include "shell/guide.h"
#include "shell/texts.h"
#include "shell/tokens.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/items/award_grid.h"

namespace game::reward {
namespace {

using RewardEntries = std::vector<Shared<RewardData>>;

constexpr size_t showAllMaxCount = 8;
constexpr double kTogether = 1;  // seconds in which the next answer to one "Collect all" arrives
constexpr int COMMON_REWARD_SOUND = 210008, COMMON_REWARD_DIAMOND_SOUND = 210009;
constexpr int kAnimationKey = 0x52455744;  // a number that no other animation has

PerLogin<bool> is_shown;
PerLogin<std::deque<Args>> waiting_rewards;  // openings that came while the pop-up showed another

// What scripts ask for has a title in place of the mode, and a receiver and its method behind it.
struct RewardRequest {
  // Each value is tried as every type it may have, and Or supplies the fallback where the type
  // does not fit.
  RewardRequest(const Value& things, const Value& mode_or_title, const Value& then, const Value& from) {
    if (const auto list = things.Or(Shared<List<Shared<RewardData>>>())) rewards = *list;
    if (const auto from_script = things.Or(Shared<List<Value>>())) {
      for (const Value& entry : *from_script) rewards.push_back(entry.Or(Shared<RewardData>()));
    }
    // Script entries that are no rewards have become null above. Add and the pages dereference
    // every entry, so the nulls must go here.
    std::erase(rewards, nullptr);
    // Tried as the enum, then as a number, then All. A title is neither of the first two, so it
    // shows as All.
    mode = mode_or_title.Or(EnumRewardType{mode_or_title.Or(static_cast<int32_t>(EnumRewardType::All))});
    title = mode_or_title.Or(std::string());
    action = then.Or(Shared<CallbackArgument>());
    receiver = then.Or(Ref<Node>());
    method = from.Or(std::string());
  }

  // An opening must hold all four values, in the order in which OnOpen takes them.
  explicit RewardRequest(const Args& opening)
      : RewardRequest(opening[0], opening[1], opening[2], opening[3]) {}

  // The method needs no test, as it is used only together with a receiver.
  bool IsPlain() const { return mode == EnumRewardType::All && title.empty() && !action && !receiver; }
  void Close() const {
    if (receiver) receiver->Send(method);
    if (action) action->Call();
  }

  RewardEntries rewards;  // a copy: the list stays the caller's
  EnumRewardType mode;
  std::string title;
  Shared<CallbackArgument> action;
  Ref<Node> receiver;
  std::string method;
};

// Adds to the first entry that equals the new one in everything but the count, or appends it.
void Add(const RewardEntries& more, RewardEntries& entries) {
  for (const Shared<RewardData>& one : more) {
    const auto same = std::ranges::find_if(entries, [&](const Shared<RewardData>& entry) {
      return std::tie(entry->rewardKind, entry->rewardId, entry->quality, entry->param) ==
                 std::tie(one->rewardKind, one->rewardId, one->quality, one->param) &&
             entry->rewardCount <= std::numeric_limits<int32_t>::max() - one->rewardCount;
    });
    if (same == entries.end()) {
      entries.push_back(one);
    } else {
      *same = MakeShared<RewardData>(**same);  // the list stays its sender's
      (*same)->rewardCount += one->rewardCount;
    }
  }
}

// Lists whose end nobody waits for are shown together, such as what a "Collect all" has brought.
void ShowNextRewards() {
  if (*is_shown || waiting_rewards->empty()) return;
  const auto take = [] {
    const Args opening = std::move(waiting_rewards->front());
    waiting_rewards->pop_front();
    return opening;
  };
  Args next = take();
  RewardRequest joined(next);
  // Stops at the first opening that is not plain, which keeps the order. Of plain A, plain B,
  // titled C and plain D, A and B open together, then C, then D.
  while (joined.IsPlain() && !waiting_rewards->empty() && RewardRequest(waiting_rewards->front()).IsPlain()) {
    Add(RewardRequest(take()).rewards, joined.rewards);
    next[0] = MakeShared<List<Shared<RewardData>>>(joined.rewards);
  }
  Open(panels::CommonRewardPanel, next[0], next[1], next[2], next[3]);
}

// Shows what the player has received: in pages on a card, or one thing after the other over the screen.
class RewardPanel : public PanelOf<panels::CommonRewardPanel> {
 public:
  void OnOpen(Value rewards, Value mode, Value action, Value source) override;
  void OnClose() override;
  // The first tap shows everything at once.
  void CloseClick() override {
    // In the All view a tap closes the pop-up only when the entrance had nothing left to finish.
    // The other view closes at once.
    if (rewardType_ != EnumRewardType::All || !entrance->Finish()) ClosePanel();
  }
  void OnCardClick() { entrance->Finish(); }
  void OnOkBtnClick();

 private:
  void ShowView(EnumRewardType view);
  void ShowAll(std::string_view title);
  bool Join(const RewardRequest& more);
  void ShowPage(const RewardEntries& page);
  void TurnPage(const RewardEntries& page);
  RewardEntries TakePage();
  void ShowOneByOne();
  Routine RunOneByOne();
  Routine Fly(Shared<RewardData> reward);

  Field<UIEntrance> entrance{"entrance"};
  Field<UIParticleEffect> titleEffect{"titleEffect"};
  Field<Node> allRewardsContent{"allRewardsContent"};
  Field<Node> oneByOneRewardContent{"oneByOneRewardContent"};
  Field<UILabel> labelTipText{"labelTipText"};
  Field<AwardGridCtrl> awardCtrl{"awardCtrl"};
  Field<UILabel> okLabel{"okLabel"};
  Field<Node> oneByOneTemp{"oneByOneTemp"};
  Field<float> oneByOneShowDelayTime{"oneByOneShowDelayTime", 0.45f};  // seconds
  Field<float> oneByeOneDelayClosePanel{"oneByeOneDelayClosePanel", 0.8f};

  EnumRewardType rewardType_ = EnumRewardType::None;
  RewardEntries unseen_;  // the pages to come
  // Empty when nothing may be joined to what is on screen.
  RewardEntries fresh_;   // a plain list that has just come up
  double shown_at_ = 0;
  std::deque<Shared<RewardData>> one_by_one_;
  std::vector<Ref<Node>> flying_;
  Callback<> OKBtnCallback_;
  Ref<Node> closeMsgReceiver_;
  std::string closeMsgHandleFunc_;
};

void RewardPanel::OnOpen(Value rewards, Value mode, Value action, Value source) {
  const RewardRequest request(rewards, mode, action, source);
  const bool has_view = request.mode == EnumRewardType::All || request.mode == EnumRewardType::OneByOne;
  if (!has_view) {
    // An opening without a view must not leave an empty panel behind. Its sender is still told of
    // the end, as if it had been shown and closed.
    if (rewardType_ == EnumRewardType::None) ClosePanel();  // what is on screen stays
    return request.Close();
  }
  const bool joins = request.mode == EnumRewardType::OneByOne && rewardType_ == EnumRewardType::OneByOne;
  if (rewardType_ != EnumRewardType::None && !joins) {
    // The raw arguments are queued, so that ShowNextRewards can pass them to Open later.
    if (!Join(request)) waiting_rewards->push_back({rewards, mode, action, source});
    return;
  }
  *is_shown = true;
  titleEffect->Play();
  // A callback replaces the old one and any other value, such as a receiver, clears it. No value
  // at all keeps it, so one-by-one rewards that join without an action do not lose the earlier
  // callback.
  if (const auto then = request.action) {
    OKBtnCallback_ = [then] { then->Call(); };
  } else if (!action.IsNone()) {
    OKBtnCallback_ = {};
  }
  if (request.receiver) {
    closeMsgReceiver_ = request.receiver;
    closeMsgHandleFunc_ = request.method;
  }
  if (request.mode == EnumRewardType::OneByOne) {
    one_by_one_.insert(one_by_one_.end(), request.rewards.begin(), request.rewards.end());
    // When it joins, the running routine picks up the added rewards; a second one would empty the
    // same queue twice as fast.
    if (!joins) ShowOneByOne();
    return;
  }
  Keep(PauseFight());  // what was paid before may arrive now
  // Both lists must be set before ShowAll, which takes the first page out of unseen_.
  unseen_ = request.rewards;
  if (request.IsPlain()) fresh_ = request.rewards;
  shown_at_ = world().Clock().real_time;
  ShowAll(request.title);
}

bool RewardPanel::Join(const RewardRequest& more) {
  const double now = world().Clock().real_time;
  // Answers at 0, 0.8 and 1.6 seconds all join, since each one moves shown_at_. One at 2.7 comes
  // 1.1 after the last and has to wait.
  if (fresh_.empty() || !more.IsPlain() || now - shown_at_ > kTogether) return false;
  shown_at_ = now;  // each answer may be followed by another one
  Add(more.rewards, fresh_);
  // The pages are cut again from the whole list, since the first may have changed. If 7 were shown
  // and 3 different ones arrive, the page now has 8 and 2 are left.
  unseen_ = fresh_;
  ShowPage(TakePage());
  entrance->Finish();
  return true;
}

void RewardPanel::ShowView(EnumRewardType view) {
  rewardType_ = view;
  // OnClose stops the routines that would have removed these cells, so they are cleared away here.
  // Those that finished their flight are gone already, hence the test.
  for (const Ref<Node>& cell : std::exchange(flying_, {})) {
    if (cell) cell->Destroy();
  }
  allRewardsContent->SetActive(view == EnumRewardType::All);
  oneByOneRewardContent->SetActive(view == EnumRewardType::OneByOne);
  useBlackBg = view == EnumRewardType::All;
  UiContext::Current().overlays.Refresh();
}

void RewardPanel::ShowAll(std::string_view title) {
  ShowView(EnumRewardType::All);
  labelTipText->SetText(Localization::Get(title));
  const RewardEntries page = TakePage();
  // Only the first page counts for the sound; diamonds on a later page do not change it.
  const bool has_diamonds = std::ranges::any_of(page, [](const auto& entry) {
    return EItemType{entry->rewardKind} == EItemType::Diamond && entry->rewardId == 0;
  });
  UIPort::Get().PlaySound(has_diamonds ? COMMON_REWARD_DIAMOND_SOUND : COMMON_REWARD_SOUND);
  ShowPage(page);
  entrance->Play();
}

RewardEntries RewardPanel::TakePage() {
  const auto end = unseen_.begin() + static_cast<ptrdiff_t>(std::min(showAllMaxCount, unseen_.size()));
  RewardEntries page(unseen_.begin(), end);
  // Comes after the copy, as erasing invalidates end. Twenty rewards give pages of 8, 8 and 4, and
  // an empty list gives an empty page.
  unseen_.erase(unseen_.begin(), end);
  return page;
}

void RewardPanel::ShowPage(const RewardEntries& page) {
  constexpr int kMaxPerLine = 5;
  constexpr float kFirstCell = 0.3f, kBetweenCells = 0.06f;  // seconds
  constexpr float kOneRowHeight = -36, kTwoRowsHeight = 44;
  const int count = static_cast<int>(page.size());
  const bool two_rows = count > kMaxPerLine;
  UIBox& rows = *awardCtrl->node().GetComponent<UIBox>();
  // Two rows are split evenly with the longer one first: 7 rewards take 4 columns, so 4 and 3. An
  // empty page still gets one column.
  rows.columns = two_rows ? std::min(kMaxPerLine, (count + 1) / 2) : std::max(1, count);
  rows.Invalidate();
  allRewardsContent->SetPosition({0, two_rows ? kTwoRowsHeight : kOneRowHeight, 0});
  awardCtrl->ShowAwards(MakeShared<List<Shared<RewardData>>>(page), {.centerWhenOneRow = true});
  float delay = kFirstCell;
  for (const Ref<AwardCtrl>& cell : awardCtrl->listAwardCtrl()) {
    // The exchange hands out the current delay and moves it on: 0.30, 0.36, 0.42 and so on. The
    // cells exist only after ShowAwards, and ShowAll plays the entrance after this.
    cell->iconGroup->GetComponent<UITweener>()->delay = std::exchange(delay, delay + kBetweenCells);
  }
  // Depends on what is left in unseen_, so a page has to be taken before it is shown.
  okLabel->SetText(TextOf(unseen_.empty() ? "Reward_Collect" : "Reward_More"));
}

void RewardPanel::TurnPage(const RewardEntries& page) {
  // Once a page has been turned, a joining list would throw the player back to the first one.
  fresh_.clear();
  ShowPage(page);
  entrance->Finish();
  UIAnimCenter::StartAnim(kAnimationKey, awardCtrl->node().Parent(), Vec3(), Vec3(1, 1, 1),
                          CurveMethod::Scale_EastOut, 0.2f);
}

void RewardPanel::OnOkBtnClick() {
  // Egg notices come before the remaining pages. Each click takes one notice or one page, and the
  // pop-up closes when both have run out.
  if (const auto egg = GoldenDataCenter::PopRewardNotice()) {
    TurnPage(egg->rewardList ? RewardEntries(*egg->rewardList) : RewardEntries());
  } else if (!unseen_.empty()) {
    TurnPage(TakePage());
  } else {
    ClosePanel();
  }
}

void RewardPanel::ShowOneByOne() {
  ShowView(EnumRewardType::OneByOne);
  StartRoutine(RunOneByOne());
}

Routine RewardPanel::RunOneByOne() {
  do {
    while (!one_by_one_.empty()) {
      StartRoutine(Fly(one_by_one_.front()));
      one_by_one_.pop_front();
      co_await Seconds(oneByOneShowDelayTime);
    }
    // Waits for latecomers and starts over if one arrives. With the default times, two rewards
    // start at 0 and 0.45, the wait begins at 0.9 and the panel closes at about 1.7 seconds.
    for (double waited = 0; one_by_one_.empty() && waited <= oneByeOneDelayClosePanel;) {
      co_await NextFrame();
      waited += world().Clock().delta;
    }
  } while (!one_by_one_.empty());
  ClosePanel();
}

// Takes the reward by value, because RunOneByOne pops it from the queue while this routine is
// still waiting.
Routine RewardPanel::Fly(Shared<RewardData> reward) {
  const Ref<Node> cell = &oneByOneTemp->Clone(oneByOneTemp->Parent());
  flying_.push_back(cell);
  cell->GetComponent<AwardCtrl>()->SetRewardData(reward, {.isshowitemname = true});
  const TweenPosition& flight = *cell->GetComponent<TweenPosition>();
  co_await Seconds(flight.delay + flight.duration + 0.2f);
  // ShowView may have destroyed the cell during the wait.
  if (cell) cell->Destroy();
}

void RewardPanel::OnClose() {
  StopRoutines();
  // Reset before the callbacks below, or an opening made by one of them would be taken for an
  // addition to a pop-up still on screen.
  rewardType_ = EnumRewardType::None;
  *is_shown = false;
  titleEffect->Stop();
  unseen_.clear();
  fresh_.clear();
  BeginnersGuideLogic::ProcessEvent(EmGuideEvent::ClosePanelViaClickScreenBlank);
  entrance->Finish();
  UIAnimCenter::StopAnim(kAnimationKey);
  // Taken first: either of them may open the pop-up again.
  const Callback<> closed = std::exchange(OKBtnCallback_, {});
  if (const Ref<Node> receiver = std::exchange(closeMsgReceiver_, nullptr)) {
    receiver->Send(std::exchange(closeMsgHandleFunc_, ""));
  }
  closed();
  Publish(EmDataType::CommonRewardPanelClose, {""});
  // Posted, so that it runs after this close. If a callback has opened the pop-up again by then,
  // is_shown stops it, and the next close posts it anew.
  world().Post(ShowNextRewards);
}

const PanelClass<RewardPanel, &RewardPanel::OnCardClick, &RewardPanel::OnOkBtnClick> kRewardPanel(
    panels::CommonRewardPanel);
const PanelSample kRewardSample(
    panels::CommonRewardPanel, {.args = [] {
      // Seven rewards fit on one page, in rows of four and three.
      return Args{Rewards::Parse("1,1,48000;2,2,120;13,1001,300;10,1003400,10;11,10045,1;9,1003,1;8,202,2")
                      .ToRewardData()};
    }});

}  // namespace
}  // namespace game::reward
