#include "features/formation/hero_display.h"

#include "data/bag/bag_data_center.h"
#include "data/heroes/hero_data_center.h"
#include "data/items/item_tips.h"
#include "data/role/role_data_center.h"
#include "engine/scene/component_class.h"
#include "panels/EquipmentStrengthenMaster.h"
#include "panels/HeroChooseEquimentPanel.h"
#include "panels/HeroInfoPanel.h"
#include "panels/HeroSkinPanel.h"
#include "protocol/equip.h"
#include "shell/pop_tips.h"
#include "shell/texts.h"
#include "tables/rows/constants.h"
#include "tables/rows/equipment.h"
#include "tables/static_data_center.h"
#include "ui/framework/panels/open_panel.h"

namespace game::formation {
namespace {

using Display = FormationPanelHeroAttributeCtrl;

const ComponentClass<Display> kDisplayClass("FormationPanelHeroAttributeCtrl",
                                            {{"OnEquipSlotClicked", &Display::OnEquipSlotClicked},
                                             {"OnOneKeyPutOnBtnClicked", &Display::OnOneKeyPutOnBtnClicked},
                                             {"OnCardClicked", &Display::OnCardClicked},
                                             {"OnClickEquipmentMaster", &Display::OnClickEquipmentMaster},
                                             {"OnHeroSkinClicked", &Display::OnHeroSkinClicked}});

constexpr double kComparisonTime = 2;  // seconds
constexpr int32_t kPositions = BagDataCenter::kEquipPositions;

constexpr std::pair<EmHeroAttributes, int32_t HeroAttributeBean::*> kShownAttributes[] = {
    {EmHeroAttributes::HP, &HeroAttributeBean::hp},
    {EmHeroAttributes::Attack, &HeroAttributeBean::attack},
    {EmHeroAttributes::PhyDefense, &HeroAttributeBean::armor},
    {EmHeroAttributes::MagDefense, &HeroAttributeBean::magicResistance}};

// Whose sources are shown for a position that the bag has nothing for.
constexpr int32_t constantTemplateVO::*kPlainestEquipment[kPositions] = {
    &constantTemplateVO::pretermissionWeapon, &constantTemplateVO::pretermissionHeadpiece,
    &constantTemplateVO::pretermissionCuirass, &constantTemplateVO::pretermissionShoes};

std::string FatesOf(const Shared<HeroData>& hero) {
  std::string text;
  for (const auto& fate : HeroDataCenter::GetFateDatList(hero)) {
    if (fate->fateTmpl)
      text +=
          TextOf(fate->hasGot ? "Formation_FateMet" : "Formation_Fate", TextOf(fate->fateTmpl->storyNameID)) +
          "  ";
  }
  return text;
}

}  // namespace

bool CouldGrow(const Shared<HeroData>& hero) {
  return hero && (HeroDataCenter::CouldStrength(hero) || HeroDataCenter::CouldUpStar(hero) ||
                  HeroDataCenter::CouldAdvance(hero) || HeroDataCenter::CouldAwaken(hero));
}

bool HasBetterEquipment(const Shared<HeroData>& hero) {
  for (int32_t position = 1; hero && position <= kPositions; ++position) {
    if (BagDataCenter::HasStrongEquipInHeroPosition(position, hero->Key())) return true;
  }
  return false;
}

void Display::SetData(const Shared<HeroData>& data) {
  const bool is_another = herodata_ != data;
  if (is_another) CancelCalls();
  herodata_ = data;
  if (data && !data->heroTmpl) LogInfo("hero template id = ", data->heroServerData->heroId, " is not found");
  const bool shown = data && data->heroTmpl;
  heroInfoGroup->SetActive(shown);
  addHeroTip->SetActive(!shown);
  if (shown) ShowHero(is_another);
}

void Display::ShowHero(bool is_another) {
  const HeroAttributeBean& hero = *herodata_->heroServerData;
  const HeroTemplateVO& row = *herodata_->heroTmpl;
  modelTexture->Appear(ModelAssetOf(HeroDataCenter::GetHeroModel(herodata_), true));
  bigPortraitCtrl->SetPortrait(*herodata_);
  labelName->SetText(TextOf(row.nameType));
  labelLevel->SetText(TextOf("Formation_Level", hero.lv, RoleDataCenter::GetLevel()));
  const bool is_physical = row.heroType / 10 % 2 == 1;
  spriteAttackType->SetSprite(is_physical ? "marks/attack" : "marks/mana");
  powerValue->SetNumValue(static_cast<double>(hero.fightPower));
  if (is_another) powerValue->SetNumEnd();
  if (!IsScheduled(&Display::EndComparison)) ShowAttributes(hero, hero);
  ShowEquipment();
  fateList->SetText(FatesOf(herodata_));
  btnSkin->SetActive(row.skinOpen == 1);
  feedUpBtnRedPoint->SetActive(CouldGrow(herodata_));
  equipBtnRedPoint->SetActive(HasBetterEquipment(herodata_));
}

void Display::ShowAttributes(const HeroAttributeBean& now, const HeroAttributeBean& next) {
  const auto lines = attributes->GetComponentsInChildren<AttributeLine>(Inactive::Include);
  for (size_t line = 0; const auto& [attribute, value] : kShownAttributes)
    lines.at(line++)->Show(attribute, now.*value, next.*value);
}

void Display::ShowEquipment() {
  equipCount_ = 0;
  for (size_t slot = 0; const auto& piece : BagDataCenter::GetEquipsOnHero(herodata_->Key())) {
    UIIconCtrl& icon =
        *equipSlotInHero->Children().at(slot++)->GetComponentInChildren<UIIconCtrl>(Inactive::Include);
    icon.node().SetActive(piece != nullptr);
    if (!piece) continue;
    icon.SetInfo(piece->equipTemplateVO->equipID, static_cast<int32_t>(EItemType::EquipmentAndDebris), 0);
    ++equipCount_;
  }
  equipmentMasterBtn->SetGray(equipCount_ < kPositions);
}

void Display::OnEquimentChanged(const HeroAttributeBean& oldData, const HeroAttributeBean& newData) {
  if (!herodata_ || oldData.key != herodata_->Key() || oldData.heroId != herodata_->heroServerData->heroId)
    return;
  ShowAttributes(oldData, newData);
  CancelCalls();
  CallLater(&Display::EndComparison, kComparisonTime);
}

void Display::EndComparison() { ShowAttributes(*herodata_->heroServerData, *herodata_->heroServerData); }

void Display::OnEquipSlotClicked(int32_t position) {
  if (!herodata_ || position < 1 || position > kPositions) return;
  if (!BagDataCenter::HasEquipmentInBagByType(position))
    return MUtils::ShowItemSources(EItemType::EquipmentAndDebris,
                                   *StaticDataCenter::GetConstVO().*kPlainestEquipment[position - 1]);
  MUtils::OpenPanel(
      UIPanelDefine::HeroChooseEquimentPanel,
      {position, BagDataCenter::GetEquipsInHeroPosition(position, herodata_->Key()), herodata_, true});
}

void Display::OnOneKeyPutOnBtnClicked() {
  if (!herodata_) return;
  const HeroAttributeBean& hero = *herodata_->heroServerData;
  EquipCGMessage::CG_QuickDress_Equip(hero.key, true);
  HeroDataCenter::State().equipmentChangedHeroKey = hero.key;
  HeroDataCenter::State().equipmentChangedHeroKXAtk =
      HeroDataCenter::GetHeroKXAttack(hero.heroId, hero.stepLv, hero.lv, hero.key, false);
}

void Display::OnCardClicked() {
  if (herodata_) MUtils::OpenPanel(UIPanelDefine::HeroInfoPanel, {0, herodata_->Key()});
}

void Display::OnClickEquipmentMaster() {
  if (!herodata_ || equipCount_ < kPositions)
    return UIPopTipsManager::PopText(TextOf("EquipMaster_EquipAllTip"));
  MUtils::OpenPanel(UIPanelDefine::EquipmentStrengthenMaster, {herodata_->heroServerData, equipCount_, 0});
}

void Display::OnHeroSkinClicked() {
  if (herodata_) MUtils::OpenPanel(UIPanelDefine::HeroSkinPanel, {herodata_});
}

}  // namespace game::formation
