#pragma once

#include <vector>

#include "engine/ui/label.h"
#include "features/hero/common.h"
#include "ui/widgets/heroes/choose_hero_item.h"

namespace game::hero {

// An owned hero, or a unit of a material hero. Keys of the two kinds may be equal.
struct Material {
  int64_t key = 0;
  int32_t material_id = 0;  // 0 for a hero
  bool operator==(const Material&) const = default;

  bool IsHero() const { return material_id == 0; }
  int64_t SentAs() const { return IsHero() ? key : material_id; }
  bool Exists() const;  // units are numbered anew whenever their store changes
};
using Materials = std::vector<Material>;
std::vector<int64_t> HeroKeysOf(const Materials& materials);

// What one slot of a formula takes: so many of one hero, or of a star and a camp (0 for any).
struct MaterialNeed {
  int32_t heroId = 0, camp = 0, star = 0, count = 0;
};

// The argument of the panel on which a slot's materials are chosen.
struct SelectHeroMaterialData : Record {
  MaterialNeed need;
  Materials excluded, chosen;
  bool highest_first = false;
  Callback<const Materials&> confirmed;
};

// One slot with what has been chosen for it. The piece is `MaterialSlot`.
class ChooseHeroNeedMaterialItem : public Component {
 public:
  void SetInfo(const MaterialNeed& need, const Materials& chosen);

 private:
  Field<HeroPortraitCtrl> portrait{"portrait"};
  Field<UILabel> numText{"numText"};
  Field<UIRedPointHeroCompound> redPointCtrl{"redPointCtrl"};
};

}  // namespace game::hero
