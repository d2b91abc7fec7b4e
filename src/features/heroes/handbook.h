#pragma once

#include "features/heroes/common.h"
#include "tables/rows/heroes.h"
#include "widgets/grid/super_grid.h"

namespace game::heroes {

// Every hero that can be collected, by quality, those of unknown lines in grey. The piece is `HandBook`.
class HeroHandBook : public Component {
 public:
  Callback<const Ptr<const HeroTemplateVO>&> onHeroClick;

  void Show(int32_t camp);  // 0: all

 private:
  void OnClickHero(UISuperGridItemCtrl& cell);

  Field<UISuperGrid> handBookTable{"handBookTable"};
  Field<UISuperGridItemCtrl> groupSample{"groupSample"};
  Ref<UISuperGridItemCtrl> marked_;
};

}  // namespace game::heroes
