#include "data/heroes/hero_fates.h"
#include "engine/scene/component_class.h"
#include "features/heroes/common.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/fate_cells.h"

namespace game::heroes {
namespace {

// The hero's bonds with others, which tables call fates.
class HeroInfoPanelFatePage : public HeroPage {
 public:
  void SetData(const Shared<HeroData>& hero) override {
    fateListGrid->SetInfoList<Shared<FateItemData>>(HeroFates::GetFateDatList(hero), fateItem,
                                                    {.bResetPos = true});
  }

 private:
  Field<UISuperGrid> fateListGrid{"fateListGrid"};
  Field<FateItemCtrl> fateItem{"fateItem"};
};
const ComponentClass<HeroInfoPanelFatePage> kFatePageClass;

}  // namespace
}  // namespace game::heroes
