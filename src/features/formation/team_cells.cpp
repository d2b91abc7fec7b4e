/*
 * Draws a team as a row of hero portraits and reports taps and drags through callbacks; it changes
 * no team itself. The owner sets the callbacks, then calls Show, which clones missing slots from
 * the sample and fills them from the heroes and the SlotPlan. A drag inside the row arrives at
 * onMove, one that ends on another row at onLeave, and the owner answers by changing its draft and
 * calling Show again.
 */
#include "features/formation/team_cells.h"

#include "data/heroes/hero_queries.h"
#include "engine/scene/component_class.h"
#include "engine/ui/drag_drop.h"
#include "widgets/parts/write.h"

namespace game::formation {

// On a slot's portrait, which always returns to its slot: the row redraws the heroes instead.
class TeamSlotHandle : public UIDragDropItem {
 public:
  Ref<TeamSlot> slot;

  void OnClick() override {
    if (slot->row->onTap) slot->row->onTap(slot->index);
  }

 protected:
  void OnDragDropRelease(Ref<Node> surface) override {
    UIDragDropItem::OnDragDropRelease(nullptr);
    // The surface may be a child node of the slot, so the slot is looked for among its parents. A
    // card dropped elsewhere changes nothing.
    const Ref<TeamSlot> target = surface ? surface->GetComponentInParent<TeamSlot>() : nullptr;
    if (!target) return;
    if (target->row == slot->row) return slot->row->onMove(slot->index, target->index);
    slot->row->onLeave(slot->index, *target);
  }
};

static const ComponentClass<TeamSlotHandle> kSlotHandleClass;
static const ComponentClass<TeamSlot> kTeamSlotClass;
static const ComponentClass<TeamRow> kTeamRowClass;
static const ComponentClass<HeroChoiceCell, &HeroChoiceCell::OnPortraitClick> kChoiceCellClass;

// Clones the sample until the index exists, then reuses the copies: asking an empty row for index
// 2 makes items 0, 1 and 2.
TeamSlot& TeamRow::SlotAt(int32_t index) {
  while (index >= std::ssize(slots_)) {
    Node& copy = sample->node().Clone(sample->node().Parent());
    copy.SetName(Join("item ", slots_.size()));
    const Ref<TeamSlot> slot = copy.GetComponent<TeamSlot>();
    slot->row = this;
    slot->index = static_cast<int32_t>(slots_.size());
    slot->portrait->node().GetComponent<TeamSlotHandle>()->slot = slot;
    slots_.push_back(slot);
  }
  return *slots_[index];
}

void TeamRow::Show(const TeamDraft& team, const SlotPlan& plan, ItemInfo::ShowType marks) {
  HeroList heroes;
  // A key without a hero adds a null, so the heroes after it keep their slot numbers.
  for (const int64_t key : team.keys()) heroes.push_back(HeroQueries::GetHeroDataByHeroKey(key));
  Show(heroes, plan, marks);
}

void TeamRow::Show(const HeroList& heroes, const SlotPlan& plan, ItemInfo::ShowType marks) {
  for (int32_t index = 0; index < plan.shown; ++index) {
    TeamSlot& slot = SlotAt(index);
    slot.node().SetActive(true);
    HeroPortraitCtrl& portrait = *slot.portrait;
    // With 5 usable, 2 only_stages and 9 shown, slots 0 to 4 are usable, 5 and 6 count only in
    // stages, and 7 and 8 are locked.
    const bool locked = index >= plan.usable + plan.only_stages;
    const auto hero = index < std::ssize(heroes) ? heroes[index] : nullptr;
    portrait.showType = marks;
    part::Write(slot.place, {hero ? Join(index + 1) : ""});  // seen while the card is dragged away
    if (hero) {
      portrait.SetPortrait(*hero);
    } else {
      portrait.SetEmpty(index + 1, index < plan.usable);
    }
    const SlotPlan::Lock lock = plan.LockOf(index);
    portrait.customTips = lock.tip;
    portrait.SetPortraitLockState(locked ? ItemInfo::HeroType::UnOpen : ItemInfo::HeroType::None);
    slot.caption->SetText(lock.caption);
    slot.onlyStages->SetActive(index >= plan.usable && !locked);
    // onMove is read here, so setting it later has no effect on dragging until the next Show.
    portrait.node().GetComponent<TeamSlotHandle>()->interactable = hero && !locked && onMove;
  }
  // Slots left over from a longer plan are hidden and kept for reuse.
  for (size_t index = plan.shown; index < slots_.size(); ++index) slots_[index]->node().SetActive(false);
}

void TeamRow::Select(int32_t slot) {
  for (const Ref<TeamSlot>& each : slots_) each->chosen->SetActive(each->index == slot);
}

// The row must have been shown with this slot before, as no slot is added here. Land reveals only
// the slot in awaiting_, so a place still waiting for an earlier hero is revealed first, or it
// would stay hidden.
void TeamRow::FlyIn(const HeroData& hero, int32_t slot, Vec3 from) {
  if (awaiting_) awaiting_->portrait->node().SetUiHidden(false);
  awaiting_ = slots_[static_cast<size_t>(slot)];
  Node& place = awaiting_->portrait->node();
  place.SetUiHidden(true);
  flyingPortrait->showType = awaiting_->portrait->showType;
  flyingPortrait->SetPortrait(hero);
  flight->Play(from, place.WorldPosition(), {this, &TeamRow::Land});
}

// Whoever was still on his way has arrived by the time the row is seen again.
void TeamRow::OnDisable() {
  if (!awaiting_) return;
  awaiting_->portrait->node().SetUiHidden(false);
  awaiting_ = nullptr;
  flight->node().SetActive(false);
}

void TeamRow::Land() {
  Node& place = awaiting_->portrait->node();
  place.SetUiHidden(false);
  awaiting_ = nullptr;
  landing->node().SetWorldPosition(place.WorldPosition());
  landing->Play();
}

void HeroChoiceCell::SetInfo() {
  const auto choice = Data<HeroChoice>();
  portrait->showType = choice->marks;
  portrait->SetPortrait(*choice->hero);
  // The presence of lock_tip locks the cell, not its text: an empty string still locks.
  portrait->customTips = choice->lock_tip.value_or("");
  portrait->SetPortraitLockState(choice->lock_tip ? ItemInfo::HeroType::UnOpen : ItemInfo::HeroType::None,
                                 choice->lock_image);
  chosen->SetActive(choice->chosen);
}

std::vector<Shared<HeroChoice>> ChoicesOf(const HeroList& heroes) {
  std::vector<Shared<HeroChoice>> choices;
  // The other fields keep their defaults, for the caller to fill in.
  for (const auto& hero : heroes) choices.emplace_back(MakeShared<HeroChoice>())->hero = hero;
  return choices;
}

}  // namespace game::formation
