/*
 * Lets the player fill one material slot with heroes and material units, and draws that slot. The
 * panel works on the choice object it shares with its opener: a tap changes `chosen`, the whole
 * list is rebuilt from it, and the sure button hands it to the callback. The slot itself keeps to
 * what it is given and shows the last pick, the count and, until it is full, a red dot.
 */
#include "features/heroes/material_choice.h"

#include <algorithm>

#include "data/formation/common_formation.h"
#include "data/heroes/hero_materials.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_skins.h"
#include "data/heroes/hero_uses.h"
#include "data/items/item_helpers.h"
#include "data/items/quality.h"
#include "data/lists.h"
#include "data_types/HERO_DATA_LIST.h"
#include "data_types/HeroMaterialUpdate.h"
#include "enums/items.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ChooseHeroNeedMaterialItemPanel.h"
#include "widgets/grid/super_grid.h"

namespace game::heroes {
namespace {

const ComponentClass<ChooseHeroNeedMaterialItem> kMaterialSlotClass;

// The material must still exist, as neither lookup is tested. A hero is shown in the skin he
// wears.
int32_t PictureOf(const Material& material) {
  if (!material.IsHero())
    return HeroMaterialControl::GetHeroMaterialPackByKey(material.key)->materialData->GetIconID();
  const auto hero = HeroQueries::GetHeroDataByKey(material.key);
  return MUtils::GetIcon(hero->heroTmpl->heroID, HeroSkins::ShownSkinOf(hero), hero->heroTmpl->piture);
}

// Chooses the heroes and material units that fill one slot.
class SelectHeroMaterialUI : public PanelOf<panels::ChooseHeroNeedMaterialItemPanel> {
 public:
  void OnOpen(Shared<SelectHeroMaterialData> choice) override {
    data_ = choice;
    // Without a choice nothing is watched, so SetHeroList can rely on data_; the sure button then
    // merely closes the panel.
    if (!data_) return;
    heroSuperGrid->SetItemCallbackAction({this, &SelectHeroMaterialUI::OnClickHero});
    heroSuperGrid->ResetPosition();
    // Units and heroes come from different data, and a change in either may add or remove entries.
    Watch(EmDataType::HeroMaterialUpdate, &SelectHeroMaterialUI::SetHeroList);
    Watch(EmDataType::HERO_DATA_LIST, &SelectHeroMaterialUI::SetHeroList);
  }
  void OnClickSureBtn() {
    if (data_) data_->confirmed(data_->chosen);
    ClosePanel();
  }

 private:
  using Entries = std::vector<Shared<ItemInfo>>;

  void SetHeroList() {
    // Done first: a hero locked or spent since he was picked would otherwise still count towards
    // the slot and be handed over.
    std::erase_if(data_->chosen, [](const Material& material) { return !material.MayBeUsedUp(); });
    Entries entries;
    for (const auto& unit : HeroMaterialControl::GetMaterialPackList()) {
      const HeroAndMaterialHeroData entry(*unit);
      if (data_->need.Fits(entry)) Offer(entries, entry.material, entry.id, entry.level);
    }
    for (const auto& hero : FittingHeroes()) {
      const auto entry = Offer(entries, {hero->Key()}, hero->heroTmpl->heroID, hero->heroServerData->lv);
      // Null for an excluded hero, who gets no entry to complete.
      if (!entry) continue;
      // These marks concern heroes alone; units keep the defaults.
      entry->heroType = HeroQueries::LockOf(hero);
      entry->fightsInTeam = CommonFormation::IsInAnyTeam(hero->Key());
      entry->tavernQuestId = hero->heroServerData->tavernQuestId;
    }
    heroSuperGrid->SetInfoList(entries, heroTempObj);
    chosenCount->SetText(TextOf("Heroes_ChosenToLeave", data_->chosen.size(), data_->need.count));
  }
  HeroList FittingHeroes() const {
    HeroList heroes = HeroQueries::GetAllHero();
    std::erase_if(heroes, [&need = data_->need](const auto& hero) {
      return hero->IsTrial() || !need.Fits(HeroAndMaterialHeroData(*hero));
    });
    // The sort is ascending, so the sign turns it round: levels 30 and 80 become -30 and -80, and
    // 80 comes first. Equal levels keep their order.
    const int32_t sign = data_->highest_first ? -1 : 1;
    std::ranges::stable_sort(heroes, {},
                             [sign](const auto& hero) { return sign * hero->heroServerData->lv; });
    return heroes;
  }
  // Returns the entry already placed in the list, so the caller can add to it, or null if the
  // material is excluded.
  Shared<ItemInfo> Offer(Entries& entries, const Material& material, int32_t id, int32_t level) const {
    if (Contains(data_->excluded, material)) return nullptr;
    // Copies the shared pointer rather than keeping a reference into the vector, which would
    // dangle once the vector grows.
    const auto entry = entries.emplace_back(MakeShared<ItemInfo>());
    entry->itemType = static_cast<int32_t>(material.IsHero() ? EItemType::Hero : EItemType::MaterialHero);
    entry->itemId = id;
    entry->heroKey = material.key;
    entry->count = 1;
    entry->itemLv = level;
    entry->isCheck = Contains(data_->chosen, material);
    entry->canBeCompoundMaterial = entry->instantTween = true;
    return entry;
  }

  void OnClickHero(UISuperGridItemCtrl& cell) {
    const auto entry = cell.Data<ItemInfo>();
    const bool is_unit = EItemType{entry->itemType} == EItemType::MaterialHero;
    // Must be built just as in SetHeroList, with id 0 for a hero, or the comparison with `chosen`
    // fails and a second tap would not take him out.
    const Material material = {entry->heroKey, is_unit ? entry->itemId : 0};
    // Taking a material out is not refused. Only when nothing was erased is this a new pick, and a
    // slot for 2 that holds 2 then refuses a third.
    if (std::erase(data_->chosen, material) == 0) {
      if (std::ssize(data_->chosen) >= data_->need.count) return Toast("hero_Awakening_ChooseFullTip");
      if (const std::string_view why = WhyNot(material); !why.empty()) return Toast(why);
      data_->chosen.push_back(material);
    }
    SetHeroList();
  }
  // Tests the picked heroes together with the new one, since heroes who could each be spared may
  // not all be spared at once. Empty means that nothing stands against it.
  std::string_view WhyNot(const Material& material) const {
    if (!material.IsHero()) return {};
    std::vector<int64_t> keys = HeroKeysOf(data_->chosen);
    keys.push_back(material.key);
    return WhyHeroesStay(keys);
  }

  Field<UISuperGrid> heroSuperGrid{"heroSuperGrid"};
  Field<UIChooseHeroItem> heroTempObj{"heroTempObj"};
  Field<UILabel> chosenCount{"chosenCount"};
  Shared<SelectHeroMaterialData> data_;
};
const PanelClass<SelectHeroMaterialUI, &SelectHeroMaterialUI::OnClickSureBtn> kMaterialPanel(
    panels::ChooseHeroNeedMaterialItemPanel);
const PanelSample kMaterialSample(panels::ChooseHeroNeedMaterialItemPanel,
                                  {.player = "veteran", .args = [] {
                                     const auto data = MakeShared<SelectHeroMaterialData>();
                                     data->need = {.star = 4 * kOneStar, .count = 2};
                                     return Args{data};
                                   }});

}  // namespace

void ChooseHeroNeedMaterialItem::SetInfo(const MaterialNeed& need, const Materials& chosen,
                                         std::span<const int64_t> taken) {
  constexpr int32_t kAnyLesserHero = 9002014, kAnyGreaterHero = 9002015;
  // Must match exactly: 1 of 2 gives a grey portrait and "1/2", 2 of 2 a bright one and "2/2" in
  // colour.
  const bool full = std::ssize(chosen) == need.count;
  // The picture is settled in three steps, each overriding the last: a general one by star, below
  // five or from five up, then that of the hero asked for, then that of the last pick.
  PortraitValues look = {.pictureId = need.star < 5 * kOneStar ? kAnyLesserHero : kAnyGreaterHero,
                         .camp = need.camp,
                         .star = need.star};
  // Replaces the whole look, so camp and star come from the hero's row and not from the need.
  if (const auto row = HeroTemplateVODataCenter::GetTemplateVO(need.heroId, false))
    look = {.heroId = row->heroID, .pictureId = row->piture, .camp = row->campType, .star = row->star};
  if (!chosen.empty()) look.pictureId = PictureOf(chosen.back());
  look.grey = !full;
  portrait->SetPortrait(look);
  add->SetActive(chosen.empty());  // a tap on a filled slot may empty it
  const std::string count = Join(chosen.size(), "/", need.count);
  numText->SetText(full ? MUtils::Colored(palette::kGain, count) : count);
  // A full slot asks for nothing more, so the dot is not set up at all.
  if (full) return redPointCtrl->Hide();
  redPointCtrl->SetInfo(HeroCompoundRedPointData::ForMaterial(need));
  redPointCtrl->Reset(taken);
}

}  // namespace game::heroes
