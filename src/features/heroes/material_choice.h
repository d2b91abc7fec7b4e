#pragma once

#include <vector>

#include "engine/ui/label.h"
#include "features/heroes/common.h"
#include "widgets/heroes/choose_hero_item.h"

namespace game::heroes {

using Material = CompoundMaterial;
using Materials = CompoundMaterials;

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
  // Its dot tells of material for it, without the heroes who are `taken` otherwise.
  void SetInfo(const MaterialNeed& need, const Materials& chosen, std::span<const int64_t> taken = {});

 private:
  Field<HeroPortraitCtrl> portrait{"portrait"};
  Field<Node> add{"add"};
  Field<UILabel> numText{"numText"};
  Field<UIRedPointHeroCompound> redPointCtrl{"redPointCtrl"};
};

}  // namespace game::heroes
