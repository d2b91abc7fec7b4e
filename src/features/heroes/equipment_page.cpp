/*
 * Draws what a hero wears and sends clicks on it to the matching chooser, card or request. SetData
 * on the page passes the hero to each slot and then draws the artifact. A slot first reads its
 * class piece and its bag piece, and LeadsWithBag then decides which kind takes the large place;
 * the dots, the small place and both click handlers follow that same decision. The hero must not
 * be null, and SetData has to come before any click.
 */
#include "features/heroes/equipment_page.h"

#include "data/artifacts/artifact_card.h"
#include "data/artifacts/artifact_data_center.h"
#include "data/bag/bag_data_center.h"
#include "data/bag/equip_attributes.h"
#include "data/bag/refine.h"
#include "data/equipment/strengthen.h"
#include "data/heroes/hero_dots.h"
#include "data/heroes/hero_gear.h"
#include "data/heroes/hero_updates.h"
#include "data/items/item_tips.h"
#include "data/items/quality.h"
#include "engine/scene/component_class.h"
#include "enums/items.h"
#include "features/formation/public/gear.h"
#include "panels/ChooseEquipmentPanel.h"
#include "panels/UIEquipmentReplace.h"
#include "panels/UIEquipmentTips.h"
#include "protocol/equip.h"
#include "tables/rows/artifacts.h"
#include "widgets/items/bag_item.h"
#include "widgets/stage/display_model_manager.h"

namespace game::heroes {

using EquipmentPage = HeroInfoPanelEquipmentPage;
static const ComponentClass<UIEquipmentHeroPartItem, &UIEquipmentHeroPartItem::OnClickAction,
                            &UIEquipmentHeroPartItem::OnClickSecondPiece>
    kHeroPartClass;
static const ComponentClass<EquipmentPage, &EquipmentPage::OnArtifactClicked,
                            &EquipmentPage::OnOneKeyPutOnBtnClicked,
                            &EquipmentPage::OnOneKeyTakeOffBtnClicked>
    kEquipmentPageClass;

static std::string NameIn(int32_t quality, std::string_view name) {
  return MUtils::Colored(MUtils::GetItemQualityColor(quality), TextOf(name));
}

static std::string ValuesText(const EquipmentInfo& piece) {
  std::string text;
  // The line break goes before each value except the first, so 120 and 30 give two lines with no
  // blank one at either end.
  for (const PropertyValue& value : GetPropertyDetailList(piece.Properties(), true))
    text += Format("{0}{1} +{2:N0}", text.empty() ? "" : "\n", value.Name, value.Value);
  return text;
}

// What refining adds stands by itself where a piece is chosen.
static std::string ValuesText(const EquipDataInfo& piece) {
  const int32_t against_monsters = piece.equipTemplateVO->KXattack;
  // The bonus from the row comes first and is left out at zero or below. The loop then tests
  // whether the text is empty, so the list starts cleanly in both cases.
  std::string text =
      against_monsters > 0 ? Format("{0} +{1:N0}", TextOf("propertyName101"), against_monsters) : "";
  for (const EquipAttribute& attribute : AttributesOf(*piece.equipTemplateVO))
    text += Format("{0}{1} +{2:N0}", text.empty() ? "" : "\n",
                   TextOf(Join("propertyName", static_cast<int>(attribute.type))),
                   attribute.ValueAt(*piece.equipTemplateVO, piece.equipBagInfo->lv));
  return text;
}

static void ShowStars(UIIconCtrl& icon, int32_t stars) {
  icon.SetStarSpriteWithJudge(static_cast<int32_t>(EItemType::EquipmentType), stars);
}

static void ShowClassGear(UIIconCtrl& icon, const EquipmentInfo& piece) {
  icon.SetInfo({.imageID = piece.Conf.icon, .grade = piece.Conf.quality});
  ShowStars(icon, piece.GetLevel());
  icon.SetCampSpriteWithJudge(static_cast<int32_t>(EItemType::EquipmentType), piece.GetData().equipCamp);
}

void UIEquipmentHeroPartItem::SetData(const Shared<HeroData>& hero) {
  // True only if the same hero was shown before with nothing in this slot. It must run before the
  // two lines below, as it needs the old pieces. Hero A going from bare to dressed plays the
  // effect at the end; changing from a bare A to a dressed B, or the first showing, does not.
  const bool was_empty = std::exchange(hero_, hero) == hero && !worn_ && !from_bag_;
  worn_ = EquipmentParts(*hero).GetPart(Part());
  from_bag_ = BagDataCenter::GetEquipsInHeroPosition(partType, hero->Key());
  const bool empty = !worn_ && !from_bag_;
  emptyPanel->SetActive(empty);
  boxItem->node().SetActive(!empty);
  const bool of_same_camp = worn_ && worn_->IsSameCampWithHero();
  // The camp glow belongs to the class piece and follows it: to the large place when it is alone,
  // to the small one when a bag piece is worn too.
  EffectActiveCamp->SetActive(of_same_camp && !from_bag_);
  secondActiveCamp->SetActive(of_same_camp && from_bag_);
  sparkles->SetActive(from_bag_ && from_bag_->equipTemplateVO->isEffect == 1);
  // These three read worn_ and from_bag_, so they come after both are set.
  ShowDots();
  ShowPiece();
  ShowSecondPiece();
  if (was_empty && !empty) WearEffect->Play();
}

bool UIEquipmentHeroPartItem::LeadsWithBag() const {
  // A worn bag piece leads, then a worn class piece. In a bare slot the bag leads if it holds
  // something that fits, or if there is no class gear either; class gear leads only when it alone
  // is available.
  return from_bag_ || (!worn_ && (BagDataCenter::HasEquipmentInBagByType(partType) || !HasClassGear()));
}

bool UIEquipmentHeroPartItem::HasClassGear() const {
  return !EquipmentDataCenter::GetDataListByPart(*hero_, Part()).empty();
}

void UIEquipmentHeroPartItem::ShowDots() {
  // One test switches off both dots for a hero who is to have none.
  const bool has_dots = HeroDots::HasDots(*hero_);
  const bool for_class = has_dots && EquipmentDataCenter::LeadOfUnworn(*hero_, Part()),
             for_all = has_dots && BagDataCenter::LeadOfStrongEquip(partType, hero_->Key());
  // The large place gets the dot of the kind that leads and the small place gets the other, so
  // each dot sits where a click opens that kind.
  betterDot->SetActive(LeadsWithBag() ? for_all : for_class);
  secondDot->SetActive(LeadsWithBag() ? for_class : for_all);
}

void UIEquipmentHeroPartItem::ShowPiece() {
  // Only a bag piece sets these two labels, and only above zero, so they are cleared first or the
  // last piece's numbers would remain.
  level->SetText("");
  refined->SetText("");
  if (from_bag_) {
    const EquipTemplateVO& row = *from_bag_->equipTemplateVO;
    partName->SetText(NameIn(row.grade, row.nameID));
    partValues->SetText(ValuesText(*from_bag_));
    boxItem->SetInfo({.imageID = row.piture, .grade = row.grade});
    // The same icon may have shown a class piece with stars before, so they are set back to 0.
    ShowStars(*boxItem, 0);
    if (from_bag_->equipBagInfo->lv > 0) level->SetText(TextOf("Level_Cell", from_bag_->equipBagInfo->lv));
    const int32_t steps = EquipRefine::GetEquipRefineLev(from_bag_->Key());
    if (steps > 0) refined->SetText(Join("+", steps));
  } else if (worn_) {
    partName->SetText(NameIn(worn_->Conf.quality, worn_->Conf.name));
    partValues->SetText(ValuesText(*worn_));
    ShowClassGear(*boxItem, *worn_);
  } else {
    // A bare slot is named by its number: part 1 reads the text "equipment1".
    partName->SetText(TextOf(Join("equipment", static_cast<int>(Part()))));
    partValues->SetText(TextOf("Heroes_NothingWorn"));
  }
}

void UIEquipmentHeroPartItem::ShowSecondPiece() {
  const bool both = worn_ && from_bag_;
  // With one piece or none, the small place appears only if the other kind has something to offer.
  // A hero with just a bag piece sees it empty when class gear exists for the slot, and not at all
  // otherwise.
  second->SetActive(both ||
                    (LeadsWithBag() ? HasClassGear() : BagDataCenter::HasEquipmentInBagByType(partType)));
  secondPiece->node().SetActive(both);
  secondEmpty->SetActive(!both);
  // When both are worn the bag piece is always the large one, so the small one is the class piece.
  if (both) ShowClassGear(*secondPiece, *worn_);
  secondKind->SetText(LeadsWithBag() ? ClassName(*hero_->heroTmpl) : TextOf("Heroes_GearForAll"));
}

void UIEquipmentHeroPartItem::OnClickAction() { LeadsWithBag() ? ChooseFromBag() : ChooseClassGear(); }

// The mirror of OnClickAction: the small place opens the kind that does not lead.
void UIEquipmentHeroPartItem::OnClickSecondPiece() { LeadsWithBag() ? ChooseClassGear() : ChooseFromBag(); }

void UIEquipmentHeroPartItem::ChooseFromBag() {
  formation::ChooseGear(hero_, EmEquipPosition{int{partType}});
}

void UIEquipmentHeroPartItem::ChooseClassGear() {
  // A worn class piece opens its details; an empty place goes straight to the choice of one.
  if (worn_) return Open(panels::UIEquipmentTips, worn_, hero_);
  Open(panels::UIEquipmentReplace, hero_, Part());
}

void EquipmentPage::SetData(const Shared<HeroData>& hero) {
  hero_ = hero;
  // Inactive slots are included, so a slot that becomes visible later already has its hero.
  for (auto* part : node().GetComponentsInChildren<UIEquipmentHeroPartItem>(Inactive::Include))
    part->SetData(hero);
  ShowArtifact();
}

void EquipmentPage::ShowArtifact() {
  const int64_t key = hero_->Key();
  const bool open = ArtifactDataCenter::IsFunctionOpenByHero(key);
  const auto worn = ArtifactDataCenter::GetArtifactOnHero(key);
  artifactLock->SetActive(!open);
  artifactEmpty->SetActive(open && !worn);
  artifactIcon->node().SetActive(!!worn);
  if (worn) ShowOwnArtifact(*artifactIcon, worn);
  artifactCaption->SetText(
      worn ? NameIn(worn->artifactBagInfo->artifactGrade, worn->artifactTempVO->artifactName)
           : TextOf(open ? "Heroes_NothingWorn" : "Heroes_Locked"));
  // A trial hero gets no dot, in keeping with OnArtifactClicked, which does not let him choose an
  // artifact.
  artifactRedPoint->SetActive(HeroDots::HasDots(*hero_) && !hero_->IsTrial() &&
                              ArtifactDataCenter::LeadOfStrongArtifact(key));
  if (!HeroGear::AwaitsArtifactSlotEffect(key)) return;
  artifactUnlockEffect->Play();
  // Reported as soon as it starts, so that the next SetData does not owe the same effect again.
  HeroGear::AritfactSlotEffectPlayed(key);
}

void EquipmentPage::OnArtifactClicked() {
  constexpr int32_t kArtifactPosition = 8, kChoiceButtons = 3;
  const HeroTemplateVO& row = *hero_->heroTmpl;
  if (!ArtifactDataCenter::IsFunctionOpenByHero(hero_->Key()))
    return Toast(row.heroQuality == kLegendaryQuality ? "ArtifactLevelUpTo7StarUnlock" : "ArtifactLocked");
  // A worn artifact is shown before the trial check, so a trial hero's artifact can be looked at
  // though not changed.
  if (const auto worn = ArtifactDataCenter::GetArtifactOnHero(hero_->Key()))
    return ShowArtifactCard(worn, hero_);
  if (RefusesTrial(*hero_)) return;
  const auto artifact = ArtifactDataCenter::GetArtifactVO(row.baseheroID);
  // If the hero has an artifact of his own and the player holds none of that kind, the click shows
  // where to get it. Otherwise the chooser opens.
  if (artifact && ArtifactDataCenter::GetArtifactListByHeroID(row.baseheroID).empty())
    return MUtils::ShowItemSources(EItemType::NormalItem, artifact->itemObtainID);
  Open(panels::ChooseEquipmentPanel, kArtifactPosition, nullptr, hero_, kChoiceButtons);
}

void EquipmentPage::OnOneKeyPutOnBtnClicked() { EquipmentDataCenter::PutOnBest(*hero_); }

void EquipmentPage::OnOneKeyTakeOffBtnClicked() {
  // With nothing worn there is only a tip, and no request is sent.
  if (!HeroGear::WearsSomething(*hero_)) return EquipmentTools::ShowErrorTips(EquipmentError::NOT_WEARED);
  EquipCGMessage::CG_QuickUnsnatch_Equip(hero_->Key(), true,
                                         HeroUpdates::ExpectEquipmentChange(hero_->Key()));
}

void EquipmentPage::PlayHeroEquipmentChangeEffect(const HeroAttributeBean& before,
                                                  const HeroAttributeBean& after) {
  const auto values = [](const HeroAttributeBean& hero) {
    return std::tuple(hero.fightPower, hero.attack, hero.hp, hero.magicResistance, hero.armor);
  };
  const auto stage = DisplayModelManager::instance();
  // Compares five values and not the pieces, so an exchange that leaves them all equal plays
  // nothing. Without a stage there is nothing to play on.
  if (stage && values(before) != values(after)) stage->PlayEquipEffect();
}

}  // namespace game::heroes
