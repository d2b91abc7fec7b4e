/*
 * Supplies two hero pages, one for levels and one for steps, as well as a skill entry for lists
 * and a card animation. Both pages follow one pattern: SetData stores the hero, looks up what the
 * next level or step costs and fills the widgets, and the button handler tests the same values
 * before it sends a request. SetData must therefore come before a click. The skill entry and the
 * animation are independent of the pages and of each other.
 */
#include "data/heroes/hero_updates.h"
#include "data/role/role_data_center.h"
#include "engine/scene/component_class.h"
#include "engine/ui/panel.h"
#include "enums/items.h"
#include "features/heroes/common.h"
#include "framework/anim/capped_time.h"
#include "framework/anim/part_motions.h"
#include "protocol/heronew.h"
#include "shell/audio_manager.h"
#include "shell/texts.h"
#include "tables/by_column.h"
#include "tables/rows/heroes_growth.h"
#include "widgets/items/price.h"
#include "widgets/lists/collapsible_list.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_count.h"
#include "widgets/parts/show_text.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/stage/display_model_manager.h"
#include "widgets/waiting/water_sphere.h"

// Pages and parts of the hero information panel. They wait for a tab of HeroInfoPanel, or another layout,
// that shows them.
namespace game::heroes {
namespace {

// Levels a hero from the role's pool of experience. The piece is `StrengthenPage`.
class HeroInfoPanelStrengthenPage : public HeroPage {
 public:
  void SetData(const Shared<HeroData>& hero) override {
    hero_ = hero;
    const HeroAttributeBean& record = *hero->heroServerData;
    labelLevel->SetText(TextOf("Level_Short", record.lv));
    const auto row = heroExpTemplateVODataCenter::GetTemplateVO(record.lv, false);
    // This is the experience for the whole level, not what is still lacking. It is set before the
    // early return, so a level without a row leaves 0 here and not the value of the previous hero.
    needed_ = row ? row->material : 0;
    if (!row) return;
    ShowMainAttributes(node(), record);
    // With 300 of 1200 experience the sphere is filled to 0.25. A need of 0 counts as full, which
    // also avoids a division by zero.
    expSphere->SetWaterLevel(needed_ > 0 ? static_cast<float>(record.exp) / static_cast<float>(needed_) : 1);
    if (record.exp >= needed_) expFullEffect->Play();
    // The event reports changes of the pool, so a newly set hero has to fetch the present amount
    // itself. needed_ must be set by then, since the label shows both.
    OnRoleExpPoolChanged(0, RoleDataCenter::Resources().expPool);
  }
  void OnRoleExpPoolChanged(int64_t /*before*/, int64_t pool) { part::ShowCount(expValue, needed_, pool); }
  void OnHeroLevelUp(const Bean& before, const Bean& /*after*/) {
    // The event may concern another hero than the one on this page, so the keys are compared
    // before an effect plays.
    if (!hero_ || before->key != hero_->Key()) return;
    levelUpEffect->Play();
    if (const auto stage = DisplayModelManager::instance()) stage->PlayLevelUpEffect();
    AudioMgr::PlaySound(AudioMgr::AUDIOID_HERO_LEVELUP);
  }
  void StopAttributeChangingAnimation() { levelUpEffect->Stop(); }
  void OnLevelUpBtnClicked() {
    const HeroAttributeBean& record = *hero_->heroServerData;
    // A hero cannot pass the role's own level: at role level 40, a hero of level 40 is refused.
    if (record.lv >= RoleDataCenter::GetLevel()) return Toast("HeroSystem_MaxHeroLv");
    // The pool has to cover just the remainder. If the level takes 1200 and the hero holds 300,
    // 900 in the pool is enough.
    if (RoleDataCenter::Resources().expPool < needed_ - record.exp)
      return Toast("HeroSystem_InsufficientExp");
    HeroUpdates::RaiseLevel(record.key, false);
  }

 private:
  Field<UILabel> labelLevel{"labelLevel"};
  Field<UILabel> expValue{"expValue"};
  Field<WaterSphere> expSphere{"expSphere"};
  Field<UIParticleEffect> expFullEffect{"expFullEffect"};
  Field<UIParticleEffect> levelUpEffect{"sphereLevelUpEffect"};
  Shared<HeroData> hero_;
  int64_t needed_ = 0;
};

// Takes a hero past a level at which it stops, for what the row of its next step asks. The piece is
// `AdvancePage`.
class HeroInfoPanelAdvancePage : public HeroPage {
 public:
  void SetData(const Shared<HeroData>& hero) override {
    hero_ = hero;
    const HeroAttributeBean& record = *hero->heroServerData;
    ShowMainAttributes(node(), record);
    // At the limit row_ becomes null, and the rest of the page takes that as "no next step". Below
    // it the row is found by the rank to be reached, so a hero at step 4 gets the row of rank 5.
    const bool at_top = record.stepLv >= Constants().growupAdvanceLimit;
    row_ = at_top ? nullptr : FirstBy<&GrowupAdvanceTemplateVO::rank>(record.stepLv + 1);
    const bool too_low = row_ && record.lv < row_->level;
    std::string condition;
    if (at_top) condition = TextOf("Id_HeroSystem_UpgradeHightestRank");
    // This cannot overwrite the text for the highest rank, because too_low requires a row and
    // at_top has none. If neither holds, the empty text clears what the previous hero left.
    if (too_low) condition = TextOf("Id_HeroSystem_Addvance_Insufficient", record.lv, row_->level);
    advanceCondition->SetText(condition);
    advanceBtn->SetActive(!!row_);
    material->node().SetActive(row_ && row_->material1 > 0);
    // The silver price is hidden while the level is too low, but the button stays, and a click on
    // it then explains the level.
    money->node().SetActive(row_ && !too_low);
    // Material() and Silver() read row_, so nothing below may run without one.
    if (!row_) return;
    material->Show(Material());
    money->Show(Silver());
  }
  void OnAdvanceBtnClicked() {
    if (!row_) return;
    // Level, material and silver are tested in this order, and the first that fails ends the
    // click, so at most one lack is reported by a toast here.
    if (hero_->heroServerData->lv < row_->level) return Toast("HeroSystem_InsufficientAdvanceLv");
    if (!Material().Enough()) return Toast("HeroSystem_InsufficientAdvanceMaterial");
    if (!Silver().Check()) return;
    HeronewCGMessage::CG_UpStep_HeroInfo(hero_->Key(), true, HeroUpdates::ExpectAdvance(hero_->Key()));
  }

 private:
  // Built anew from row_ on each call, so the shown price and the tested one cannot differ. Call
  // it only while row_ is set.
  Cost Material() const { return {EItemType{row_->materialType1}, row_->materialID1, row_->material1}; }
  Cost Silver() const { return {EItemType::Silver, 0, row_->spendMoney}; }

  Field<UILabel> advanceCondition{"advanceCondition"};
  Field<Node> advanceBtn{"advanceBtn"};
  Field<PriceCtrl> material{"material"};
  Field<PriceCtrl> money{"money"};
  Shared<HeroData> hero_;
  Ptr<const GrowupAdvanceTemplateVO> row_;
};

// An entry of a collapsible list, which is given a list of HeroSkillInfo. The piece is `SkillDetailItem`.
class UIHeroSkillItemDetail : public UICollapsibleListItemCtrlBase {
 public:
  // userData is the whole list, shared by its entries, and itemIndex picks the skill for this one.
  void SetData(int itemIndex, const CellData& userData) override {
    const HeroSkillInfo& skill = *userData.As<List<Shared<HeroSkillInfo>>>()->at(itemIndex);
    part::ShowImage(iconImage, skill.iconID);
    nameLabel->SetText(skill.skillName);
    pvppve->SetText(skill.skillTypeDesc);
    openCondition->SetText(skill.openCondition);
    part::ShowText(cooldownTime, {skill.cooldown});
    part::ShowText(consumelabel, {skill.consume});
    descLabel->SetText(skill.skillDesc);
  }

 private:
  Field<UIImageCtrl> iconImage{"iconImage"};
  Field<UILabel> nameLabel{"title"};
  Field<UILabel> pvppve{"pvppve"};
  Field<UILabel> openCondition{"openCondition"};
  Field<UILabel> cooldownTime{"cooldownTime"};
  Field<UILabel> consumelabel{"consumelabel"};
  Field<UILabel> descLabel{"descLabel"};
};

// Scales and fades a card along two curves, when its layout asks for it.
class HeroCardAttrAnima : public Component {
 public:
  void Play(bool revert, bool hideOnFinish) {
    // A run still under way would go on writing scale and alpha beside the new one. Stopped
    // midway, it also does not reach its last step, so it cannot hide the card that the new run
    // shows.
    StopRoutines();
    StartRoutine(Animate(revert, hideOnFinish));
  }

 private:
  Routine Animate(bool revert, bool hide) {
    Routine playing = Over(animationTime, [this, revert](float done) {
      // Backwards means reading the same curves from their end: at a quarter of the time, place is
      // 0.75.
      const float place = revert ? 1 - done : done;
      trans->SetScale(Evaluate(scaleCurve, place));
      panel->SetAlpha(Evaluate(alphaCurve, place));
    });
    co_await std::move(playing);
    // Runs after the full animation time. With hide false it switches the node on, whatever its
    // state was.
    node().SetActive(!hide);
  }

  Field<float> animationTime{"animationTime", 0.3f};
  Field<CurvePoints> scaleCurve{"scaleCurve"};
  Field<CurvePoints> alphaCurve{"alphaCurve"};
  Field<UIPanel> panel{"panel"};
  Field<Node> trans{"trans"};
};
const ComponentClass<HeroInfoPanelStrengthenPage, &HeroInfoPanelStrengthenPage::OnHeroLevelUp,
                     &HeroInfoPanelStrengthenPage::OnRoleExpPoolChanged,
                     &HeroInfoPanelStrengthenPage::StopAttributeChangingAnimation,
                     &HeroInfoPanelStrengthenPage::OnLevelUpBtnClicked>
    kStrengthenPageClass;
const ComponentClass<HeroInfoPanelAdvancePage, &HeroInfoPanelAdvancePage::OnAdvanceBtnClicked>
    kAdvancePageClass;
const ComponentClass<UIHeroSkillItemDetail> kSkillDetailClass;
const ComponentClass<HeroCardAttrAnima, &HeroCardAttrAnima::Play> kCardAnimationClass;

}  // namespace
}  // namespace game::heroes
