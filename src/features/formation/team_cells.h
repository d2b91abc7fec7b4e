#pragma once

#include "data/heroes/hero_data.h"
#include "features/formation/team_draft.h"
#include "framework/anim/part_motions.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid_item.h"
#include "widgets/heroes/hero_portrait.h"

namespace game::formation {

class TeamRow;

// One place of a team. Its portrait can be tapped, and dragged to another place.
class TeamSlot : public Component {
 public:
  Field<HeroPortraitCtrl> portrait{"portrait"};
  Field<Node> chosen{"chosen"};
  Field<UILabel> caption{"caption"};
  Field<UILabel> place{"place"};  // its number, below the card
  Field<Node> onlyStages{"onlyStages"};
  Field<Node> dot{"dot"};
  Ref<TeamRow> row;
  int32_t index = 0;
};

// The places of a team, side by side. Slots count from 0.
class TeamRow : public Component {
 public:
  Callback<int32_t> onTap;
  Callback<int32_t, int32_t> onMove;     // from, to; without it nothing can be dragged
  Callback<int32_t, TeamSlot&> onLeave;  // from, to a place of another team

  void Show(const TeamDraft& team, const SlotPlan& plan, ItemInfo::ShowType marks);
  void Show(const HeroList& heroes, const SlotPlan& plan, ItemInfo::ShowType marks);  // null: an empty slot
  void Select(int32_t slot);
  // The hero of the slot comes flying from this place.
  void FlyIn(const HeroData& hero, int32_t slot, Vec3 from);
  const std::vector<Ref<TeamSlot>>& slots() const { return slots_; }
  void OnDisable() override;

 private:
  TeamSlot& SlotAt(int32_t index);
  void Land();

  Field<TeamSlot> sample{"slotSample"};
  Field<MoveToTargetAnimation> flight{"flight"};
  Field<HeroPortraitCtrl> flyingPortrait{"flyingPortrait"};
  Field<UIParticleEffect> landing{"landing"};
  Ref<TeamSlot> awaiting_;  // its hero, who is on his way
  std::vector<Ref<TeamSlot>> slots_;
};

// A hero that can be picked, or not, for the reason in `lock_tip`.
struct HeroChoice : Record {
  Shared<HeroData> hero;
  bool chosen = false;
  std::optional<std::string> lock_tip;
  int32_t lock_image = ItemInfo::kDefaultLockImage;
  ItemInfo::ShowType marks = ItemInfo::ShowType::ST_Camp;
};

// A hero of the list that a team is picked from.
class HeroChoiceCell : public UISuperGridItemCtrl {
 public:
  void SetInfo() override;
  void OnPortraitClick() { OnClick(); }

 private:
  Field<HeroPortraitCtrl> portrait{"portrait"};
  Field<Node> chosen{"chosen"};
};

std::vector<Shared<HeroChoice>> ChoicesOf(const HeroList& heroes);

}  // namespace game::formation
