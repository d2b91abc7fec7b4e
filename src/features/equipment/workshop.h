#pragma once

#include <array>

#include "data/bag/equip_attributes.h"
#include "data/bag/refine.h"
#include "engine/ui/label.h"
#include "widgets/items/icon_ctrl.h"

namespace game {
enum class EItemType : int32_t;
}

// The workshop works on the equipment that any hero can wear. It enhances a piece to higher levels, for gold;
// and it refines it: rolls raise four attributes, and once those are full, the piece is promoted to the next
// grade. Messages and tables call refining "succinct".
namespace game::equipment {

// A page of the workshop. It is shown again whenever something has changed; null: there is no piece for it.
class WorkshopPage : public Component {
 public:
  virtual void Show(const Shared<EquipDataInfo>& piece) = 0;
  virtual void Reset() {}                        // when the workshop opens
  virtual bool IsBusy() const { return false; }  // an effect plays, which ends with onChanged
  Callback<> onChanged;
};

// In the order of the equipment lists.
BagDataCenter::Equips Sorted(BagDataCenter::Equips pieces);
std::string NameOf(const EquipTemplateVO& row);    // in the colour of its quality
std::string WearerOf(const EquipDataInfo& piece);  // empty for none
std::string GradeText(int32_t grade);              // how finely it is refined

// The gold for a level; 0 without a row.
int32_t GoldForLevel(int32_t level, int32_t quality, int32_t equipType);

// How far a piece's refining has come.
struct RefineState {
  struct Attribute {
    int32_t type = 0, value = 0, limit = 0, change = 0;
    bool IsFull() const { return value >= limit; }
  };
  enum class View { Refine, Promote, Full };

  static RefineState Of(const EquipTemplateVO& row, const EquipRefineInfo& info);
  bool IsEmpty() const { return attributes.empty(); }  // it cannot be refined
  bool IsFull() const;
  bool IsHalfFull() const;
  bool Waits() const;      // for the player to keep or reroll a change
  bool HasGain() const;    // something waits that is worth keeping
  bool CanReroll() const;  // nothing waits, or a loss that another roll may mend
  View Shown() const;

  std::vector<Attribute> attributes;
  int32_t grade = 0;
  bool has_next = false;  // a grade to be promoted into
};

// What a grade adds to an attribute, in percent, now and at the next one.
struct AdvanceGain {
  int32_t type = 0;
  double now = 0, next = 0;
};
AdvanceGain AdvanceOf(int32_t equip, int32_t grade);

// What a promotion takes.
struct PromotionNeed {
  EItemType kind = {};
  int32_t id = 0;
  int64_t owned = 0, needed = 0;
  bool Enough() const { return owned >= needed; }
};
std::vector<PromotionNeed> NeedsOf(const EquipTemplateVO& row, int32_t grade);

}  // namespace game::equipment
