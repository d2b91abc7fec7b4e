/*
 * Shows rewards either as rows of a list or as chests above a bar, and passes taps on to the
 * owner's callbacks. RewardList sorts its lines and works out which columns they need before it
 * fills the grid, because each RewardRow asks the list for that while it draws itself. RewardBar
 * makes a RewardBox for each line, and a box compares the new line with the one it drew last to
 * notice that it has just been opened.
 */
#include "widgets/items/reward_list.h"

#include <algorithm>

#include "data/items/after_rewards.h"
#include "data/items/item_info.h"
#include "data/items/item_tips.h"
#include "engine/scene/component_class.h"
#include "shell/format_number.h"
#include "shell/texts.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/motion/shake.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_count.h"
#include "widgets/parts/write.h"

namespace game {
namespace {

const ComponentClass<RewardRow, &RewardRow::OnCollectClick, &RewardRow::OnGoClick> kRowClass;
const ComponentClass<RewardList> kListClass;
const ComponentClass<RewardBox, &RewardBox::OnBoxClick> kBoxClass;
const ComponentClass<RewardBar> kBarClass;

// A chest above a bar rocks while it can be collected, and bursts when it opens before the player's eyes.
class ChestMotion : public Component {
 public:
  void Rock(bool waits) { chest_->Rock(waits); }
  void Burst() { StartRoutine(BurstOnceSeen(), "burst"); }

 private:
  Routine BurstOnceSeen() {
    Routine seen = RewardsSeen();  // what was in it, which would cover it
    co_await std::move(seen);
    burst_->Play();
  }

  Field<UIShakeCtrl> chest_{"chest"};
  Field<UIParticleEffect> burst_{"burst"};
};
const ComponentClass<ChestMotion> kChestMotionClass;

// This relies on the order of the enum: Collected and what follows it go last, while Shown, NotYet
// and Go share the middle.
int OrderOf(RewardState state) {
  return state == RewardState::Collect ? 0 : state >= RewardState::Collected ? 2 : 1;
}

}  // namespace

RewardLine RewardLine::ForPlaces(int64_t first, int64_t last, Rewards rewards) {
  // The 0 has to be tested first, since it is also below `first`. So (11, 0) means from 11 on, (3,
  // 3) a single place and (4, 10) a range.
  const std::string title = last == 0       ? TextOf("Reward_PlacesFrom", first)
                            : last <= first ? TextOf("Reward_Place", first)
                                            : TextOf("Reward_Places", first, last);
  // Only a single place is kept as a number for the rank mark; a range leaves 0 and is told by the
  // title alone.
  return {.title = title, .rewards = std::move(rewards), .place = last == first ? first : 0};
}

RewardState RewardLine::StateOf(bool reached, bool collected) {
  return collected ? RewardState::Collected : reached ? RewardState::Collect : RewardState::NotYet;
}

void RewardRow::SetInfo() {
  const auto line = Data<RewardLine>();
  const auto list = node().GetComponentInParent<RewardList>();
  part::Show(rank_, list->HasPlaces());
  line->place > 0 ? rank_->SetRank(line->place) : rank_->SetPlace("");
  title_->SetText(line->title);
  part::Show(progress_, line->need > 0);
  if (line->need > 0) {
    progress_->SetValue(Ratio(static_cast<double>(line->have), static_cast<double>(line->need)), false);
    // The count stops at the need: 7 of 5 is shown as 5 of 5.
    part::ShowCount(count_, std::min(line->have, line->need), line->need);
  }
  awards_->ShowAwards(line->rewards.ToRewardData());
  // The parts of this node stand in the order of the states behind `Shown`.
  states_->SetActive(list->HasStates());
  // Counting starts at 1 because Shown, which is 0, has no part of its own. For NotYet the first
  // part is on, and for Shown none is.
  for (int state = 1; Node * part : states_->Children()) {
    part->SetActive(state++ == static_cast<int>(line->state));
  }
  // This comes last, so that the owner finds the row filled and can change it.
  list->onRow(*line, node());
}

void RewardRow::OnCollectClick() {
  node().GetComponentInParent<RewardList>()->onCollect(*Data<RewardLine>());
}
void RewardRow::OnGoClick() { node().GetComponentInParent<RewardList>()->onGo(*Data<RewardLine>()); }

void RewardList::Show(std::vector<RewardLine> lines) {
  // Whatever was in sight of another list, such as that of another tab, this one begins at its beginning.
  const auto was_here = [this](const RewardLine& line) {
    return std::ranges::any_of(list_->itemInfoList(), [&](const UISuperGridItemInfo& item) {
      const auto before = item.mDataBase.As<RewardLine>();
      return before && before->id == line.id && before->title == line.title;
    });
  };
  // One line in common with what the grid holds now makes it the same list. This must be asked
  // before SetInfoList replaces those entries. An empty list counts as another one.
  const bool is_other = std::ranges::none_of(lines, was_here);
  if (is_other) ready_.clear();
  // An id may be added again by each call; only whether it is present matters.
  for (const RewardLine& line : lines) {
    if (line.state == RewardState::Collect) ready_.push_back(line.id);
  }
  const bool leads = std::ranges::count(lines, RewardState::Go, &RewardLine::state) > 0;
  // The key is the group and then whether the line stays. Collect gives (0, false), a line
  // collected since the player came (0, true), Go (1, false) and other collected ones (2, false).
  // Lines with equal keys keep the order they came in.
  std::ranges::stable_sort(lines, {}, [&](const RewardLine& line) {
    const bool stays =
        leads && line.state == RewardState::Collected && std::ranges::count(ready_, line.id) > 0;
    return std::pair(stays ? 0 : OrderOf(line.state), stays);
  });
  has_states_ =
      !std::ranges::all_of(lines, [](const RewardLine& line) { return line.state == RewardState::Shown; });
  has_places_ = std::ranges::any_of(lines, [](const RewardLine& line) { return line.place > 0; });
  // A list that was merely refreshed keeps its scroll position.
  list_->SetInfoList(lines, sample_, {.bResetPos = is_other});
}

void RewardBox::Show(const RewardLine& line, size_t place) {
  constexpr std::string_view kChests[] = {"items/chest_wood", "items/chest_silver", "items/chest_gold"};
  const bool collected = line.state == RewardState::Collected;
  // A fresh box holds a line in the state Shown, so a chest that is already collected when first
  // drawn doesn't burst.
  const bool is_same = line.id == line_.id && line.need == line_.need && line_.state != RewardState::Shown;
  const bool opens = is_same && collected && line_.state != RewardState::Collected;
  // The comparisons above need the old line, so it is replaced only now.
  line_ = line;
  // Chests from the third on all look golden.
  chest_->SetSprite(collected ? "items/chest_open" : kChests[std::min(place, std::size(kChests) - 1)]);
  part::Write(need_, {MUtils::FormatNumber(line.need)});
  const bool waits = line.state == RewardState::Collect;
  ready_->SetActive(waits);
  collected_->SetActive(collected);
  ChestMotion& motion = *node().GetComponent<ChestMotion>();
  motion.Rock(waits);
  if (opens && node().IsActiveInScene()) motion.Burst();
}

void RewardBox::OnBoxClick() {
  if (line_.state == RewardState::Collect) {
    return node().GetComponentInParent<RewardBar>()->onCollect(line_);
  }
  std::string contents;
  for (const Amount& reward : line_.rewards) {
    contents += Format("{0} ×{1:N0}\n", GetCommonItemInfo(reward.kind, reward.id).myName, reward.count);
  }
  MUtils::ShowTextTip(line_.title.empty() ? TextOf("Reward_Title") : line_.title, contents, &node());
}

void RewardBar::Show(int64_t have, const std::vector<RewardLine>& boxes, float fill) {
  constexpr float kNext = 1.2f;  // the chest on which the bar works is larger
  constexpr float kLit = 0.2f;   // from here on the shine at the end lies on what is filled
  // The first chest not yet reached, which relies on the boxes being in the order of their needs.
  // If all are reached, none is enlarged.
  const auto next = std::ranges::find_if(boxes, [=](const RewardLine& box) { return have < box.need; });
  bar_->SetValue(fill, false);
  bar_->thumb->SetActive(fill >= kLit);
  for (size_t i = 0; i < boxes.size(); ++i) {
    RewardBox& box = boxes_.At(i, sample_);
    box.node().SetActive(true);
    box.Show(boxes[i], i);
    box.node().FindInTree("chest")->SetScale(next == boxes.begin() + static_cast<ptrdiff_t>(i) ? kNext : 1);
  }
  boxes_.HideFrom(boxes.size());
}

float RewardBar::Fill(int64_t have, const std::vector<RewardLine>& boxes) {
  double passed = 0;
  for (int64_t before = 0; const RewardLine& box : boxes) {
    // Every chest gets an equal share of the bar, whatever the distance between the needs. With
    // needs of 10 and 30, having 10 gives (1 + 0) / 2 = 0.5, right at the first chest.
    passed += Ratio(static_cast<double>(have - before), static_cast<double>(box.need - before));
    before = box.need;
  }
  return Ratio(passed, static_cast<double>(boxes.size()));
}

}  // namespace game
