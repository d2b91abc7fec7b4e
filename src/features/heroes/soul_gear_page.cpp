/*
 * Shows the stones of one hero, sends a tap on a slot to the stone's details or to the bag, and
 * warns when the bag is almost full.
 */
#include "data/heroes/hero_data.h"
#include "data/soul_gear/yuhun_data_center.h"
#include "engine/scene/component_class.h"
#include "features/heroes/common.h"
#include "features/soul_gear/public/soul_gear.h"
#include "panels/YuHunBagUIPanel.h"

namespace game::heroes {
namespace {

// The stones that the hero wears. A tap on an empty slot leads to those that fit it.
class HeroInfoPanelYuHunPage : public HeroPage {
 public:
  void SetData(const Shared<HeroData>& hero) override {
    curryHeroKey_ = hero->Key();
    const auto group = node().GetComponent<soul_gear::YuHunGroupCtrl>();
    group->onClickSlot = {this, &HeroInfoPanelYuHunPage::OnClickYuHunSlot};
    group->ShowYuHunInfoByHeroKey(curryHeroKey_);
  }
  void OnEnable() override {
    // Counts the free places: a bag of 100 with 95 stones warns if the limit is 5.
    if (YuHunDataCenter::GetYuHunBagSize() - YuHunDataCenter::GetYuHunCount() <= Constants().triggerTipsNum)
      Toast("yuhunTips01");
  }

 private:
  void OnClickYuHunSlot(soul_gear::YuHunSlotCtrl& slot) {
    if (const auto& gear = slot.GetClickYuHunData())
      return soul_gear::ShowDetail(gear, curryHeroKey_, detailPlace);
    // Slots are numbered from 1 but the bag panel gets a number from 0, so slot 1 is passed as 0.
    Open(panels::YuHunBagUIPanel, curryHeroKey_, slot.fixationPos - 1);
  }

  Field<Node> detailPlace{"detailPlace"};
  int64_t curryHeroKey_ = 0;
};
const ComponentClass<HeroInfoPanelYuHunPage> kSoulGearPageClass;

}  // namespace
}  // namespace game::heroes
