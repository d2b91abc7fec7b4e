/*
 * Shows one hero in the formation panel, with model, attributes, worn pieces and fates, and
 * handles the clicks on them. SetData is the way in: it stores the hero and has ShowHero draw
 * everything. ShowEquipment refills `worn_`, which the click handlers later read, so they act on
 * the pieces as last drawn. After a change of equipment the attributes show old against new for a
 * short time, until the scheduled EndComparison; redraws in between leave them alone.
 * `isShowOthers` marks another player's hero, for whom hints and most actions are off.
 */
#include "features/formation/hero_display.h"

#include <algorithm>

#include "data/artifacts/artifact_data_center.h"
#include "data/bag/bag_data_center.h"
#include "data/equipment/equipment_data_center.h"
#include "data/heroes/hero_dots.h"
#include "data/heroes/hero_fates.h"
#include "data/heroes/hero_growth.h"
#include "data/heroes/hero_skins.h"
#include "data/heroes/hero_updates.h"
#include "data/heroes/hero_values.h"
#include "data/ornaments/ornament_data_center.h"
#include "data/profiles/other_player_data_center.h"
#include "data/role/developer_mode.h"
#include "data/role/role_data_center.h"
#include "engine/scene/component_class.h"
#include "enums/functions.h"
#include "enums/heroes.h"
#include "enums/items.h"
#include "panels/EquipmentStrengthenMaster.h"
#include "panels/HeroInfoPanel.h"
#include "panels/HeroSkinPanel.h"
#include "panels/UIEquipmentTips.h"
#include "protocol/artifact.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/equipment.h"
#include "tables/rows/heroes.h"
#include "tables/rules/heroes.h"
#include "widgets/heroes/hero_attributes.h"
#include "widgets/heroes/hero_stars.h"

namespace game::formation {
namespace {

using Display = FormationPanelHeroAttributeCtrl;

const ComponentClass<Display, &Display::OnEquipSlotClicked, &Display::OnOneKeyPutOnBtnClicked,
                     &Display::OnOneKeyTakeOffBtnClicked, &Display::OnCardClicked,
                     &Display::OnClickEquipmentMaster, &Display::OnHeroSkinClicked>
    kDisplayClass;

// A place for something that the hero wears. The piece is `WornSlot`.
class EquipSlotCtrl : public Component {
 public:
  void Show(const WornPiece& piece, bool has_better, bool locked) {
    const bool filled = piece.id != 0, is_artifact = piece.kind == EItemType::Artifact;
    equipmentIcon->node().SetActive(filled);
    outline->SetActive(!locked);
    lock->SetActive(locked);
    // An artifact's refinement goes into the icon itself, so the "+3" label below is kept for
    // other pieces.
    if (filled)
      equipmentIcon->SetInfo(piece.id, static_cast<int32_t>(piece.kind), 0, true,
                             is_artifact ? piece.refined : 0);
    lblStrengthLv->SetText(piece.lv > 0 ? TextOf("Level_Cell", piece.lv) : "");
    lblRefineLv->SetText(piece.refined > 0 && !is_artifact ? Join("+", piece.refined) : "");
    redPoint->SetActive(has_better);
    // Only equipment is looked up here, because the id of another kind doesn't belong to this
    // table. An empty place finds no row and gets no sparkles.
    const auto row = piece.kind == EItemType::EquipmentAndDebris
                         ? EquipTemplateVODataCenter::GetTemplateVO(piece.id, false)
                         : nullptr;
    sparkles->SetActive(row && row->isEffect == 1);
  }
  // Call it after Show, which hides the icon of an empty place; this turns it on again.
  void ShowClassGear(const EquipmentInfo& piece) {
    equipmentIcon->node().SetActive(true);
    equipmentIcon->SetInfo({.imageID = piece.Conf.icon, .grade = piece.Conf.quality});
  }

 private:
  Field<UIIconCtrl> equipmentIcon{"equipmentIcon"};
  Field<Node> outline{"outline"}, lock{"lock"};  // while the place is empty
  Field<UILabel> lblStrengthLv{"lblStrengthLv"};
  Field<UILabel> lblRefineLv{"lblRefineLv"};
  Field<Node> redPoint{"redPoint"};
  Field<Node> sparkles{"sparkles"};  // of the finest pieces
};
const ComponentClass<EquipSlotCtrl> kSlotClass;

// Ornaments and artifacts wait for their function to open; places of other kinds are open from the
// start.
bool IsPlaceOpen(EItemType kind) {
  using enum EmFunctionID;
  if (kind == EItemType::ornaments) return RoleDataCenter::IsFunctionOpened(OrnamentBag);
  return kind != EItemType::Artifact || RoleDataCenter::IsFunctionOpened(Artifact);
}

bool HasBetterFor(const WornPiece& place, const HeroData& hero) {
  switch (place.kind) {
    case EItemType::EquipmentAndDebris:
      return BagDataCenter::LeadOfStrongEquip(static_cast<int32_t>(place.position), hero.Key());
    case EItemType::Artifact: return !hero.IsTrial() && ArtifactDataCenter::LeadOfStrongArtifact(hero.Key());
    // Whatever is neither equipment nor artifact is treated as an ornament, so a new kind of piece
    // needs its own case.
    default:
      return OrnamentDataCenter::LeadOfBetterOrnament(static_cast<int32_t>(place.position), hero.Key());
  }
}

constexpr double kComparisonTime = 2;  // seconds

// The order is fixed by ShowMainAttributes, which pairs these values by index with HP, attack,
// physical and magical defence.
MainAttributes MainAttributesOf(const HeroData& hero) {
  const HeroAttributeBean values = WithSoulGear(hero);
  return {values.hp, values.attack, values.armor, values.magicResistance};
}

// The bonds with other heroes, which tables and messages call fates.
std::string FatesOf(const Shared<HeroData>& hero) {
  std::string text;
  const auto fates = HeroFates::GetFateDatList(hero);
  // Decided by the number of fates before those without a template are skipped. A single fate puts
  // its tip on a second line; with several, name and tip share one line each.
  const std::string_view gap = fates.size() == 1 ? "\n" : "  ";  // there is room for two lines
  for (const auto& fate : fates) {
    if (!fate->fateTmpl) continue;
    const std::string name = TextOf(fate->fateTmpl->storyNameID);
    text +=
        Join(text.empty() ? "" : "\n", TextOf(fate->hasGot ? "Formation_FateMet" : "Formation_Fate", name),
             gap, TextOf(fate->fateTmpl->storyTipsID));
  }
  return text;
}

}  // namespace

bool CouldGrow(const Shared<HeroData>& hero) {
  return hero && (HeroGrowth::CouldStrength(hero) || HeroGrowth::CouldUpStar(hero) ||
                  HeroGrowth::CouldAdvance(hero) || HeroGrowth::CouldAwaken(hero));
}

// Expects a player to be under inspection: the record that belongs to the kind of match is read
// without a null check.
int32_t InspectedLevel() {
  const InspectedPlayer& other = OtherPlayerDataCenter::Inspected();
  return other.isLadderMatch() ? other.lmOthersInfo->lv : other.othersInfo->lv;
}

void ShowMainAttributes(const Node& lines, const MainAttributes& now, const MainAttributes& next) {
  using enum EmHeroAttributes;
  // Hidden lines are included, otherwise the indices would shift. There must be at least four, as
  // `at` throws beyond the end.
  const auto widgets = lines.GetComponentsInChildren<AttributeLine>(Inactive::Include);
  for (size_t line = 0; const EmHeroAttributes attribute : {HP, Attack, PhyDefense, MagDefense}) {
    widgets.at(line)->Show(attribute, now[line], next[line]);
    ++line;
  }
}

void Display::SetData(const Shared<HeroData>& data) {
  const bool is_another = herodata_ != data;
  if (is_another) {
    // A comparison still waiting belongs to the former hero. EndComparison reads `herodata_`
    // unchecked, so it must not fire after the hero was cleared.
    CancelCalls();
    // Makes the next hero enter with animation and sound even if it uses the same model.
    shown_model_ = 0;
  }
  herodata_ = data;
  if (data && !data->heroTmpl) LogInfo("hero template id = ", data->heroServerData->heroId, " is not found");
  // A hero whose template is missing is logged and then shown like an empty place.
  const bool shown = data && data->heroTmpl;
  heroInfoGroup->SetActive(shown);
  addHeroTip->SetActive(!shown);
  if (shown) ShowHero(is_another);
}

void Display::ShowHero(bool is_another) {
  const HeroAttributeBean& hero = *herodata_->heroServerData;
  const HeroTemplateVO& row = *herodata_->heroTmpl;
  ShowModel();
  base->SetSprite(Join("bases/", HeroPaperOf(herodata_->heroTmpl->star).color));
  bigPortraitCtrl->SetPortrait(*herodata_);
  labelName->SetText(TextOf(row.nameType));
  // The cap is never shown below the level itself: level 105 with a cap of 100 reads as 105 of
  // 105, level 80 as 80 of 100.
  labelLevel->SetText(TextOf("Formation_Level", hero.lv,
                             std::max<int32_t>(hero.lv, HeroGrowth::GetHeroMaxLevel(row.heroID))));
  const bool is_physical = IsPhysical(row.heroType);
  spriteAttackType->SetSprite(is_physical ? "marks/attack" : "marks/mana");
  attackTypeLabel->SetText(TextOf(is_physical ? "Heroes_Physical" : "Heroes_Magical"));
  powerValue->SetNumValue(static_cast<double>(hero.fightPower));
  if (is_another) powerValue->SetNumEnd();
  // While a comparison is running, a redraw must not replace it with plain values.
  if (!IsScheduled(&Display::EndComparison)) ShowAttributes(hero, hero);
  ShowEquipment();
  fateList->SetText(FatesOf(herodata_));
  btnSkin->SetActive(!isShowOthers && row.skinOpen == 1);
  feedUpBtnRedPoint->SetActive(!isShowOthers && CouldGrow(herodata_));
  ownButtons->SetActive(!isShowOthers);
  if (isShowOthers) return;
  equipBtnRedPoint->SetActive(HeroDots::HasBetterGear(*herodata_));
  btnOneKeyTakeOff->SetActive(DeveloperMode::IsOn());
}

// A redraw must not make the hero enter again.
void Display::ShowModel() {
  const int32_t model = HeroSkins::GetHeroModel(herodata_);
  // Stores the new model and compares the old one in a single step. From 0 to 501 the hero enters;
  // the next redraw finds 501 again and stays quiet.
  const bool enters = std::exchange(shown_model_, model) != model;
  modelTexture->Show(model, true, EmModelDisplayType::FormationHeroDisplayInfo,
                     {.heroData = herodata_->heroTmpl, .isPlayAni = enters, .wearer = herodata_->Key()});
  if (enters) DisplayModelManager::PlayHeroBornSound(herodata_->heroTmpl->heroID);
}

void Display::ShowAttributes(const HeroAttributeBean& now, const HeroAttributeBean& next) {
  // The calculations take a whole hero, so each record is put into a copy of it. The copy gets a
  // record of its own; writing through the shared one would change the hero itself.
  const auto with = [this](const HeroAttributeBean& record) {
    HeroData hero = *herodata_;
    hero.heroServerData = MakeShared<HeroAttributeBean>(record);
    return hero;
  };
  const HeroData before = with(now);
  const int32_t attack = HeroValues::TowerAttack(before);
  // Passing the value twice shows no change. OnEquimentChanged puts its own pair here afterwards.
  monsterAttack->Show(EmHeroAttributes::KXAttack, attack, attack);
  ShowMainAttributes(*attributes, MainAttributesOf(before), MainAttributesOf(with(next)));
}

void Display::ShowEquipment() {
  worn_ = isShowOthers ? WornPieces::OfOthersHero(herodata_->Key()) : WornPieces::OfOwnHero(herodata_->Key());
  for (size_t place = 0; const WornPiece& piece : worn_) {
    // The slots' order in the scene has to match the order of `worn_`, since OnEquipSlotClicked
    // uses the same index.
    Node& slot = *equipSlotInHero->Children().at(place++);
    slot.SetActive(piece.id != 0 || IsPlaceOpen(piece.kind));  // others may be further than the player
    const auto cell = slot.GetComponent<EquipSlotCtrl>();
    const bool may_wear =
        piece.kind != EItemType::Artifact || ArtifactDataCenter::IsFunctionOpenByHero(herodata_->Key());
    // The lock is for the player's own hero who cannot carry an artifact yet; a place that holds a
    // piece is never locked.
    cell->Show(piece, !isShowOthers && HasBetterFor(piece, *herodata_),
               /*locked=*/!isShowOthers && piece.id == 0 && !may_wear);
    if (const auto gear = ClassGearAt(piece)) cell->ShowClassGear(*gear);
  }
  equipmentMasterBtn->SetGray(!worn_.isEquipmentMasterEnabled());
  masteryReady->SetActive(worn_.isEquipmentMasterEnabled());
}

// Gives the hero's built-in part for an empty equipment place, and null for a filled place or
// another kind. The place's position selects the part.
Shared<EquipmentInfo> Display::ClassGearAt(const WornPiece& place) const {
  if (place.id != 0 || place.kind != EItemType::EquipmentAndDebris) return nullptr;
  return EquipmentParts(*herodata_).GetPart(EquipmentPartType{static_cast<int32_t>(place.position)});
}

void Display::OnEquimentChanged(const HeroAttributeBean& oldData, const HeroAttributeBean& newData,
                                int32_t oldKXAtk) {
  // News about another hero is ignored. The same key with a different hero id counts as another
  // hero too.
  if (!herodata_ || oldData.key != herodata_->Key() || oldData.heroId != herodata_->heroServerData->heroId)
    return;
  ShowAttributes(oldData, newData);
  // The hero still has its old record, but wears the new pieces.
  const auto attack =
      HeroValues::GetHeroKXAttack(newData.heroId, newData.stepLv, newData.lv, newData.key, true);
  // Must follow ShowAttributes, which fills this line without a change. The difference between the
  // records is added to the computed attack: 500 with 40 new and 25 old gives 515.
  monsterAttack->Show(EmHeroAttributes::KXAttack, oldKXAtk, attack + newData.kxAttack - oldData.kxAttack);
  // A second change within the two seconds starts the time again; otherwise the first one's end
  // would cut it short.
  CancelCalls();
  CallLater(&Display::EndComparison, kComparisonTime);
}

// Reads the record when it fires, so an update that arrived meanwhile is what remains on show.
void Display::EndComparison() { ShowAttributes(*herodata_->heroServerData, *herodata_->heroServerData); }

void Display::OnEquipSlotClicked(int32_t slot) {
  if (!herodata_ || isShowOthers) return;
  const WornPiece& piece = worn_.at(static_cast<size_t>(slot));
  const auto gear = ClassGearAt(piece);
  // Built-in gear opens its tips only if the bag has nothing better; in the other cases the player
  // chooses a piece.
  if (gear && !HasBetterFor(piece, *herodata_)) return Open(panels::UIEquipmentTips, gear, herodata_);
  ChoosePiece(piece, herodata_);
}

void Display::OnOneKeyPutOnBtnClicked() {
  if (herodata_) EquipmentDataCenter::PutOnBest(*herodata_);
}

void Display::OnOneKeyTakeOffBtnClicked() {
  if (!herodata_) return;
  // The change is announced before the requests go out. The artifact request is sent only if the
  // hero carries one.
  HeroUpdates::ExpectEquipmentChange(herodata_->Key());
  if (ArtifactDataCenter::GetArtifactOnHero(herodata_->Key()))
    ArtifactCGMessage::CG_Equip_Artifact(herodata_->Key(), 0, true);
  OrnamentDataCenter::TakeOffOrnamentsInHero(herodata_->Key());
}

void Display::OnCardClicked() {
  if (herodata_ && !isShowOthers) Open(panels::HeroInfoPanel, 0, herodata_->Key());
}

void Display::OnClickEquipmentMaster() {
  // The button is only greyed, not disabled, so a click on it explains what is needed.
  if (!herodata_ || !worn_.isEquipmentMasterEnabled()) return Toast("EquipMaster_EquipAllTip");
  Open(panels::EquipmentStrengthenMaster, herodata_->heroServerData,
       worn_.Count(EItemType::EquipmentAndDebris), worn_.Count(EItemType::ornaments));
}

void Display::OnHeroSkinClicked() {
  // The hero is tested first, so that without one no message about the function appears.
  if (herodata_ && RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::Skin))
    Open(panels::HeroSkinPanel, herodata_);
}

}  // namespace game::formation
