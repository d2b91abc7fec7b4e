// Pages that a layout can give to the hero information panel. No tab shows them at present.
#include "data/role/role_data_center.h"
#include "engine/scene/component_class.h"
#include "features/heroes/common.h"
#include "shell/audio_manager.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/fate_cells.h"
#include "widgets/stage/display_model_manager.h"
#include "widgets/texts/attribute_line.h"
#include "widgets/water_sphere.h"

namespace game::heroes {
namespace {

// Levels a hero from the role's pool of experience. The piece is `StrengthenPage`.
class HeroInfoPanelStrengthenPage : public HeroPage {
 public:
  void SetData(const Shared<HeroData>& hero) override {
    hero_ = hero;
    const HeroAttributeBean& record = *hero->heroServerData;
    labelLevel->SetText(Join("Lv.", record.lv));
    const auto row = heroExpTemplateVODataCenter::GetTemplateVO(record.lv, false);
    // A level without a row needs nothing, and the page then updates no more than the level label.
    needed_ = row ? row->material : 0;
    if (!row) return;
    // The lines are told apart only by their order in the layout, which must hold at least these
    // four.
    const auto lines = node().GetComponentsInChildren<AttributeLine>(Inactive::Include);
    lines[0]->Show(EmHeroAttributes::Attack, record.attack);
    lines[1]->Show(EmHeroAttributes::HP, record.hp);
    lines[2]->Show(EmHeroAttributes::PhyDefense, record.armor);
    lines[3]->Show(EmHeroAttributes::MagDefense, record.magicResistance);
    // Without the casts the division would drop the fraction: 50 of 200 must give 0.25. A need of
    // 0 shows a full sphere and avoids dividing by it.
    expSphere->SetWaterLevel(needed_ > 0 ? static_cast<float>(record.exp) / static_cast<float>(needed_) : 1);
    if (record.exp >= needed_) expFullEffect->Play();
    // Comes after needed_ is set, because the text joins it with the pool, as in "200/5000".
    OnRoleExpPoolChanged(0, RoleDataCenter::Resources().expPool);
  }
  void OnRoleExpPoolChanged(int64_t /*before*/, int64_t pool) { expValue->SetText(Join(needed_, "/", pool)); }
  void OnHeroLevelUp(const Bean& before, const Bean& /*after*/) {
    constexpr int32_t kLevelUpSound = 200003;
    // The event can concern another hero, or arrive before the page has one.
    if (!hero_ || before->key != hero_->Key()) return;
    levelUpEffect->Play();
    if (const auto stage = DisplayModelManager::instance()) stage->PlayLevelUpEffect();
    AudioMgr::PlaySound(kLevelUpSound);
  }
  void StopAttributeChangingAnimation() { levelUpEffect->Stop(); }
  // Checks the limits before it asks for the level: the hero must be below the role's level, and
  // the pool must cover what he still lacks. With 200 needed and 50 already gained, that is 150.
  void OnLevelUpBtnClicked() {
    const HeroAttributeBean& record = *hero_->heroServerData;
    if (record.lv >= RoleDataCenter::GetLevel()) return Toast("HeroSystem_MaxHeroLv");
    if (RoleDataCenter::Resources().expPool < needed_ - record.exp)
      return Toast("HeroSystem_InsufficientExp");
    HeroDataCenter::EatDrug(record.key, false);
  }

 private:
  Field<UILabel> labelLevel{"labelLevel"};
  Field<UILabel> expValue{"expValue"};
  Field<WaterSphere> expSphere{"expSphere"};
  Field<UIParticleEffect> expFullEffect{"expFullEffect"};
  Field<UIParticleEffect> levelUpEffect{"sphereLevelUpEffect"};
  Shared<HeroData> hero_;
  // Experience for the whole current level, not just the part still missing.
  int64_t needed_ = 0;
};
const ComponentClass<HeroInfoPanelStrengthenPage, &HeroInfoPanelStrengthenPage::OnHeroLevelUp,
                     &HeroInfoPanelStrengthenPage::OnRoleExpPoolChanged,
                     &HeroInfoPanelStrengthenPage::StopAttributeChangingAnimation,
                     &HeroInfoPanelStrengthenPage::OnLevelUpBtnClicked>
    kStrengthenPageClass;

// The piece is `FatePage`.
class HeroInfoPanelFatePage : public HeroPage {
 public:
  void SetData(const Shared<HeroData>& hero) override {
    // The list is replaced for each hero, and scrolling starts over so that it doesn't open in the
    // middle.
    fateListGrid->SetInfoList<Shared<FateItemData>>(HeroDataCenter::GetFateDatList(hero), fateItem,
                                                    {.bResetPos = true});
  }

 private:
  Field<UISuperGrid> fateListGrid{"fateListGrid"};
  Field<FateItemCtrl> fateItem{"fateItem"};
};
const ComponentClass<HeroInfoPanelFatePage> kFatePageClass;

}  // namespace
}  // namespace game::heroes
