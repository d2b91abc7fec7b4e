/*
 * Fills the cells of hero lists: line-up places, heroes and fragments at level 1, fragment stacks,
 * bond names and star-up steps. Each cell takes its record, looks for the table rows behind it and
 * writes labels, portraits and marks from them. Where a row is missing, the cell falls back to an
 * empty look, in some cases with an error in the log. SetInfo can run again on the same cell, so
 * it also hides or clears what the new record does not use.
 */
#include "widgets/waiting/hero_cells.h"

#include <algorithm>
#include <cmath>

#include "data/arena/arena_data_center.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_updates.h"
#include "data/items/item_info.h"
#include "data/items/item_tips.h"
#include "data/items/quality.h"
#include "engine/scene/palette.h"
#include "enums/items.h"
#include "protocol/shown_skin.h"
#include "shell/text_view.h"
#include "shell/texts.h"
#include "tables/rows/heroes_growth.h"
#include "tables/rows/skills.h"
#include "tables/rules/heroes.h"
#include "widgets/heroes/choose_hero_item.h"
#include "widgets/heroes/hero_list_cells.h"
#include "widgets/items/item_marks.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_text.h"
#include "widgets/parts/write.h"

namespace game {
namespace {

const ComponentClass<UIHeroRendererCtrl> kHeroPlaceClass;
const ComponentClass<HeroListItemTmpCtrl> kHeroLightItemClass;
const ComponentClass<HeroDebrisListItemCtrl, &HeroDebrisListItemCtrl::OnSynthesisBtnClicked,
                     &HeroDebrisListItemCtrl::OnAcquireBtnClicked>
    kHeroDebrisItemClass;
const ComponentClass<FateSimpleItemCtrl> kFateNameClass;
const ComponentClass<HeroUpgradeInstructionCtrl> kStarUpTextClass;

// The power is the root of attack times toughness. With attack 100, armor 20, magicResistance 20
// and hp 200, toughness is 40 * 5 + 200 = 400, and the root of 40000 is 200. The lower bound of 0
// keeps a negative product from giving NaN.
int64_t PowerAtFirstLevel(const HeroTemplateVO& row) {
  const double toughness = (static_cast<double>(row.armor) + row.magicResistance) * 5 + row.hp;
  return static_cast<int64_t>(std::sqrt(std::max(0.0, row.attack * toughness)));
}

}  // namespace

void UIHeroRendererCtrl::SetInfo() {
  // A value that is no record, or an entry that is no hero, ends with a null row, and the place is
  // drawn as empty.
  const Shared<Record> item = info->mDataBase.IsRecord() ? Data<Record>() : nullptr;
  const auto entry = item.Is<ItemInfo>() ? item.As<ItemInfo>() : nullptr;
  const bool is_hero = entry && EItemType{entry->itemType} == EItemType::Hero;
  const auto owned = is_hero ? HeroQueries::GetHeroDataByHeroKey(entry->heroKey) : nullptr;
  const auto row = is_hero ? RowOfEntry(*entry, owned) : nullptr;
  // Runs before the model is dealt with, because a model loaded earlier has hidden the face, and
  // this brings it back.
  InitActive(!row);
  Load(0);  // the screen asks for the model of this hero
  if (row) {
    part::ShowImage(heroIcon, IconOfEntry(*row, *entry, owned));
    MUtils::SetHeroCampIcon(row->campType, heroCamp);
    part::Write(TxtLevel, {TextOf("Level_Cell", entry->itemLv)});
    // A negative level means that none is shown.
    part::Show(TxtLevel, entry->itemLv >= 0);
    if (heroStar) heroStar->SetStar(row->star);
  }
  if (!TxtNumber) return;
  // The parent is switched so that the whole badge goes with its number. A place without an entry
  // has no badge either.
  TxtNumber->node().Parent()->SetActive(entry && entry->HideOption != ItemInfo::EHideOption::Index);
  // Data indices start at 0, so the first place reads 1.
  part::Write(TxtNumber, {nDataIndex + 1});
}

// Shows either the hero's widgets or the empty mark, never both; the frame image is set in both
// cases.
void UIHeroRendererCtrl::InitActive(bool isEmpty) {
  constexpr int32_t kFrameImage = 9001118;
  part::ShowImage(pinzhikuang, kFrameImage);
  for (const Ref<Component>& widget :
       std::initializer_list<Ref<Component>>{heroIcon, heroStar, TxtLevel, ModelPanel, heroCamp}) {
    part::Show(widget, !isEmpty);
  }
  part::Show(EmptyPanel, isEmpty);
}

// The model takes the place of the face.
void UIHeroRendererCtrl::Load(int32_t modelID) {
  if (!ModelPanel) return;
  // An id below 1 asks for the empty name and leaves the face as it is.
  if (modelID < 1) return ModelPanel->Load("");
  ModelPanel->Load(ModelAssetOf(modelID, false), {this, [this](bool loaded) {
                                                    // The face is hidden only once the model has loaded,
                                                    // so after a failed load it stays in sight.
                                                    if (!loaded) return;
                                                    ModelPanel->Play("ZhanDouDaiJi01", true);
                                                    part::Show(ModelPanel, true);
                                                    part::Show(heroIcon, false);
                                                  }});
}

void HeroListItemTmpCtrl::SetInfo() {
  const Shared<Record> item = info->mDataBase.IsRecord() ? Data<Record>() : nullptr;
  const auto hero = item.Is<HeroData>() ? item.As<HeroData>() : nullptr;
  // The record is either a hero or a fragment, so at most one of `hero` and `fragment` is set;
  // with neither, the cell ends up empty.
  const auto fragment = item.Is<HeroDebrisData>() ? item.As<HeroDebrisData>()->heroDebrisTmpl : nullptr;
  const bool is_hero = hero && hero->heroTmpl;
  part::Show(powerValue, is_hero);
  part::ShowText(labelLevel, {is_hero || fragment ? TextOf("Level_Short", 1) : ""});
  if (is_hero) {
    part::Write(powerValue, {Format("{0:N0}", PowerAtFirstLevel(*hero->heroTmpl))});
    const HeroTemplateVO& row = *hero->heroTmpl;
    // The closing [-] ends the colour that the first part opens, so the tint covers the name
    // alone.
    part::Write(labelName, {MUtils::GetHeroQualityColor(row.star), ViewOfText(row.nameType), "[-]"});
    portrait->SetPortrait(ShownSkin(*hero->heroServerData), row, 0, 0, 0, 0);
    portrait->SetSourceType(ItemInfo::HeroSourceType{hero->heroServerData->isTrial});
  } else if (fragment) {
    part::Write(labelName, {MUtils::GetHeroQualityColor(0), ViewOfText(fragment->nameID), "[-]"});
    portrait->SetPortrait({.pictureId = fragment->piture, .type = fragment->heroType, .showBgImage = false});
  } else {
    part::Write(labelName, {});
    portrait->SetEmpty();
  }
}

void HeroDebrisListItemCtrl::SetInfo() {
  const auto stack = Data<HeroDebrisData>();
  const int32_t id = stack->heroDebrisServerData->heroFragmentId, hero_id = HeroOfFragment(id);
  const auto row = stack->heroDebrisTmpl;
  const auto hero = HeroTemplateVODataCenter::GetTemplateVO(hero_id, false);
  if (!row) LogError("Hero debris template id = ", id, " is null");
  // Logged only when the fragment's own row exists, so that one missing row gives one message.
  if (row && !hero) LogError("Hero template id = ", hero_id, " is not found");
  const bool known = row && hero;
  const int32_t count = stack->heroDebrisServerData->count;
  // `known` stands first because `row` may be null. With a synthesis of 30, a count of 30 offers
  // the compound button if the hero is not owned yet; a count of 29, or an owned hero, offers the
  // acquire button instead.
  const bool can_compound =
      known && count >= row->synthesis && !HeroQueries::IsHeroOwned_Reincarnation(hero_id);
  part::Show(goSynthesisEnableBtn, can_compound);
  part::Show(goAcquireBtn, known && !can_compound);
  part::Show(goIsPvp, known && ArenaDataCenter::IsHeroInPvp_Reincarnation(hero_id));
  part::Show(labelName, known);
  part::Show(labelProgress, known);
  // All the optional parts are already hidden by now, so an unknown stack leaves only the empty
  // portrait.
  if (!known) return portrait->SetEmpty();
  part::Write(labelName, {MUtils::GetItemQualityColor(0), ViewOfText(row->nameID), "[-]"});
  portrait->SetPortrait(0, *hero, 0, 0, 0, 0);
  WriteProgress(labelProgress, count, row->synthesis);
}

void HeroDebrisListItemCtrl::OnSynthesisBtnClicked() {
  const auto stack = Data<HeroDebrisData>()->heroDebrisServerData;
  HeroUpdates::CompoundHero(stack->heroFragmentId, stack->key, 1);
}

void HeroDebrisListItemCtrl::OnAcquireBtnClicked() {
  // The row is read without a test: SetInfo shows goAcquireBtn only when the row exists.
  const HeroFragmentTemplateVO& row = *Data<HeroDebrisData>()->heroDebrisTmpl;
  MUtils::ShowItemSources(row.herocampType != 0 ? EItemType::HeroDebrisNotSingle : EItemType::HeroDebris,
                          row.heroID);
}

void FateSimpleItemCtrl::SetData(int dataIndex, const CellData& dataList) {
  const Shared<Record> list = dataList.IsRecord() ? dataList.As<Record>() : nullptr;
  if (!list.Is<FateList>()) return LogError("dataList is null");
  // A negative index turns into a huge unsigned one, so the single comparison below rejects -1 as
  // well as an index equal to the size.
  const auto index = static_cast<size_t>(dataIndex);
  if (index >= list.As<FateList>()->size()) return LogError("dataIndex is out of range");
  const Shared<FateItemData> fate = list.As<FateList>()->At(index);
  if (!fate->fateTmpl) return part::Write(textLabel, {});
  // The colours are bare hex digits; the brackets that make them a colour code are added below.
  const std::string& color = fate->hasGot ? fateNameLightColor : fateNameDarkColor;
  part::Write(textLabel, {"[", color, "]", ViewOfText(fate->fateTmpl->storyNameID), "[-]"});
}

// Sign 4 gives skill4 and sign 12 gives skillPVP2. A hero without a skill row, or a sign outside
// the list, gives 0.
int32_t HeroUpgradeInstructionCtrl::GetSkillId(const HeroTemplateVO& heroTemp, int32_t skillOpenSign) {
  const auto row = HeroSkillTemplateVODataCenter::GetTemplateVO(heroTemp.heroID, true);
  if (!row) return 0;
  const std::pair<int32_t, int32_t> skills[] = {
      {1, row->skill1}, {2, row->skill2},     {3, row->skill3},     {4, row->skill4},
      {5, row->skill5}, {11, row->skillPVP1}, {12, row->skillPVP2}, {13, row->skillPVP3}};
  for (const auto& [sign, skill] : skills) {
    if (sign == skillOpenSign) return skill;
  }
  return 0;
}

void HeroUpgradeInstructionCtrl::SetInfo() {
  constexpr int32_t kFirstPvpSign = 11;
  const auto step = Data<HeroUpgradeInstruction>();
  if (!step->heroTmpl || !step->growupTmpl) {
    for (const Ref<UILabel>& label : {Ref(labelTitle1), Ref(labelTitle2), Ref(labelDesc)})
      part::Write(label, {});
    return LogError("heroTemlate or growupTemlate is null");
  }
  const GrowupStarTemplateVO& row = *step->growupTmpl;
  const bool is_next = step->status == HeroUpgradeInstruction::kNext;
  const bool unlocked = step->status == HeroUpgradeInstruction::kUnlocked;
  // Any status other than kNext and kUnlocked counts as locked, so exactly one of the three marks
  // is shown.
  part::Show(lockedGrup, !is_next && !unlocked);
  part::Show(unlockingGrup, is_next);
  part::Show(unlockedGroup, unlocked);
  std::string description;
  // Below 1 the step unlocks no skill and only raises attributes, so the second title is cleared
  // and the text comes from the row's prompt.
  if (row.unlockSkill < 1) {
    labelTitle1->SetText(
        TextOf(is_next ? "Id_HeroSystem_SelectUpgradeAttrGrow" : "Id_HeroSystem_UpgradeAttrGrow"));
    labelTitle2->SetText("");
    description = TextOf(row.prompt);
  } else {
    const auto skill =
        SkillTemplateVODataCenter::GetTemplateVO(GetSkillId(*step->heroTmpl, row.unlockSkill), false);
    // A skill without a row leaves its name and description blank, and the rest of the cell is
    // still filled.
    const std::string name = skill ? TextOf(skill->nameId) : "";
    labelTitle1->SetText(is_next ? TextOf("Id_HeroSystem_UnlockingSkill", name) : Join("[", name, "]"));
    // Sign 5 takes the first wording, sign 11 the second.
    labelTitle2->SetText(TextOf(row.unlockSkill < kFirstPvpSign ? "HeroSkillPve" : "HeroSkillPvp"));
    description = skill ? TextOf(skill->descId) : "";
  }
  // An unlocked step tells only what it brought; the others have the row's risingStar text on a
  // line above that.
  labelDesc->SetText(unlocked ? description : Join(TextOf(row.risingStar), "\n", description));
  labelDesc->SetColor(is_next || unlocked ? palette::kText : palette::kQuiet);
}

}  // namespace game
