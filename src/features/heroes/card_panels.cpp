/*
 * Shows a hero's values in two read-only panels. The card accepts a fragment, a kind of hero, an
 * owned hero or a bare record, and brings these down to two paths: values worked out from the
 * tables, or values read from a record. The detailed panel takes an owned or a lent hero, reduces
 * either to one record, and adds its bonds. For an owned hero both panels first add the soul
 * stones.
 */
#include <algorithm>

#include "data/heroes/hero_card.h"
#include "data/heroes/hero_fates.h"
#include "data/heroes/hero_skins.h"
#include "data/heroes/hero_values.h"
#include "data/items/quality.h"
#include "engine/text.h"
#include "features/heroes/bond_friends.h"
#include "features/heroes/common.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/HeroAttributePanel.h"
#include "panels/HeroDetailedAttributePanel.h"
#include "protocol/club_battle.h"
#include "shell/texts.h"
#include "tables/rules/heroes.h"
#include "widgets/heroes/hero_attributes.h"
#include "widgets/heroes/hero_class_word.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/heroes/skill_show_item.h"
#include "widgets/items/others_gear.h"
#include "widgets/stage/hero_theatre.h"
#include "widgets/stage/model.h"

namespace game::heroes {
namespace {

// A hero's values with his soul stones, as his page shows them.
Shared<HeroAttributeBean> WithStones(const HeroData& hero) {
  return MakeShared<HeroAttributeBean>(WithSoulGear(hero));
}

// The read-only card of any hero.
class HeroAttributePanel : public PanelOf<panels::HeroAttributePanel> {
 public:
  // Everything is cleared first, so a hero that cannot be found leaves an empty panel and not the
  // one shown before. The card comes back in ShowKind, once a row is known.
  void OnOpen(HeroCard kind, Value hero, Value levelOrSkin, int32_t step) override {
    card->SetActive(false);
    guest->Load("");
    ShowAllAttributes(false);
    switch (kind) {
      case HeroCard::OfFragment: return ShowHeroBaseData(HeroOfFragment(hero.Or(0)), 1, 0, 0);
      case HeroCard::OfKind:
        // One argument carries either a level or a skin. The number 40 gives level 40 and skin 0;
        // the text "12" gives level 1 and skin 12. Levels below 1 are raised to 1, and text that
        // is no number means skin 0.
        return ShowHeroBaseData(hero.Or(0), std::max(levelOrSkin.Or(1), 1), step,
                                ParseNumber<int32_t>(levelOrSkin.Or<std::string>("")).value_or(0));
      case HeroCard::OfOwned:
        // The tower attack is worked out from the hero itself, while the other values come from
        // the record with the stones added.
        if (const auto own = hero.Or(Shared<HeroData>()))
          ShowHeroData(WithStones(*own), HeroValues::TowerAttack(*own));
        return;
      case HeroCard::OfRecord:
        if (const auto record = hero.Or(Bean())) ShowHeroData(record, HeroValues::TowerAttack(*record));
    }
  }
  void OnClickAllAttributes() { ShowAllAttributes(!allAttributs->IsActive()); }

 private:
  void ShowAllAttributes(bool all) {
    allAttributs->SetActive(all);
    summary->SetActive(!all);
  }
  // For a hero whom nobody needs to own: level, step and skin come from the caller, and the values
  // are computed for that level. A missing row or missing values end it with the card still
  // hidden.
  void ShowHeroBaseData(int32_t heroId, int32_t level, int32_t step, int32_t skinId) {
    const auto row = HeroTemplateVODataCenter::GetTemplateVO(heroId, false);
    const auto values = row ? HeroValues::MakeHeroStaticShowData(heroId, level) : nullptr;
    if (!values) return;
    ShowKind(*row, TextOf("Hero_Quality", QualityOf(*row)));
    ofKind->SetActive(true);
    guest->Load(ModelAssetOf(HeroSkins::ModelIn(*row, skinId), /*niceModel=*/true));
    portrait->SetPortrait(skinId, *row, row->star, HeroValues::GetHeroPower(values), step, level);
    portrait->SetSourceType(ItemInfo::HeroSourceType::Normal);
    for (HeroAttributeCtrl* block : Blocks()) block->SetData(*values);
    skillCells->Show(heroId, level);
  }
  // Everything shown comes from the record, including skin and trial mark, except the tower
  // attack, which the caller works out.
  void ShowHeroData(const Bean& record, int32_t tower_attack) {
    const auto row = HeroTemplateVODataCenter::GetTemplateVO(record->heroId, false);
    if (!row) return;
    ShowKind(*row, QualityOf(*row));
    ofKind->SetActive(false);
    guest->Load(ModelAssetOf(HeroSkins::GetHeroModel(*row, *record), /*niceModel=*/true));
    portrait->SetPortrait(*row, &*record);
    portrait->SetSourceType(record->isTrial == 1 ? ItemInfo::HeroSourceType::Trial
                                                 : ItemInfo::HeroSourceType::Normal);
    for (HeroAttributeCtrl* block : Blocks()) block->ShowValues(*record, tower_attack);
    skillCells->Show(*record);
  }
  static std::string QualityOf(const HeroTemplateVO& row) {
    return TextOf(Join("heroQuality_", row.heroQuality));
  }
  void ShowKind(const HeroTemplateVO& row, std::string_view quality) {
    card->SetActive(true);
    occuptionLabel->Show(row);
    heroQualityText->SetText(quality);
  }
  // Includes hidden blocks, because the summary and the full list take turns on screen. Both are
  // filled at once, so switching between them loads nothing.
  std::vector<HeroAttributeCtrl*> Blocks() const {
    return node().GetComponentsInChildren<HeroAttributeCtrl>(Inactive::Include);
  }

  Field<UIModel> guest{"guest"};  // the hero, beside the card
  Field<Node> card{"heroCard"};
  Field<HeroPortraitCtrl> portrait{"portrait"};
  Field<Node> summary{"summary"};
  Field<Node> allAttributs{"allAttributs"};
  Field<UILabel> heroQualityText{"heroQualityText"};
  Field<Node> ofKind{"ofKind"};  // the values are not those of the player's own hero
  Field<HeroClassWord> occuptionLabel{"occuptionLabel"};
  Field<HeroSkillCells> skillCells{"skillCells"};
};
const PanelClass<HeroAttributePanel, &HeroAttributePanel::OnClickAllAttributes> kCardPanel(
    panels::HeroAttributePanel);
const PanelSample kCardSample(panels::HeroAttributePanel, {.args = [] {
                                return Args{HeroCard::OfKind, 10015, 40};
                              }});

// A hero with its bonds to other heroes, which tables call fates. If another player lends it, also what it
// wears.
class HeroDetailedAttributePanel : public PanelOf<panels::HeroDetailedAttributePanel> {
 public:
  // The argument holds one of two types, and the one it does not hold comes out null. An owned
  // hero is tried first. The gear is shown for a lent hero alone, and its node is hidden
  // otherwise.
  void OnOpen(Value hero) override {
    const auto own = hero.Or(Shared<HeroData>());
    const auto lent = hero.Or(Shared<ClubHeroHelpInfo>());
    const Bean record = own ? WithStones(*own) : lent ? lent->heroDetailed : nullptr;
    const auto row = record ? HeroTemplateVODataCenter::GetTemplateVO(record->heroId, false) : nullptr;
    if (!row) return LogWarning("InitUI  HeroTemplateVO= HeroAttributeBean=", record ? record->heroId : 0);
    InitUI(*row, record);
    gearObj->SetActive(!!lent);
    if (lent) ShowOthersGear(*gearObj, *lent->heroEquipInfoList);
  }

 private:
  void InitUI(const HeroTemplateVO& row, const Bean& record) {
    theatre->Show(row, EmModelDisplayType::HeroPanelHeroDisplayInfo, HeroSkins::GetHeroModel(row, *record),
                  record->fightPower);
    labelLevel->SetText(TextOf("Level_Short", record->lv));
    ShowMainAttributes(node(), *record);

    // The bonds are looked up for a HeroData, so the record is wrapped in one; a lent hero arrives
    // without it.
    const auto hero = MakeShared<HeroData>(record);
    const FateList fates = HeroFates::GetFateDatList(hero);
    friends->Show(*hero, fates);
    std::string names;
    for (const auto& fate : fates) {
      // A bond without a row gets no line of text, though the list given to the friends above
      // still contains it.
      if (!fate->fateTmpl) continue;
      const std::string name = TextOf(fate->fateTmpl->storyNameID),
                        gain = TextOf(fate->fateTmpl->storyTipsID);
      // One line for each bond, its name and gain joined by a dot, in a colour that tells whether
      // the bond is active.
      names +=
          MUtils::Colored(fate->hasGot ? palette::kGain : palette::kQuiet, Join(name, " · ", gain)) + "\n";
    }
    // Trimming takes off the line break after the last bond. If no line was written, a text says
    // that there are no bonds.
    fateNames->SetText(names.empty() ? TextOf("Heroes_NoFates") : TrimBlanks(names));
  }

  Field<HeroTheatre> theatre{"theatre"};
  Field<UILabel> labelLevel{"labelLevel"};
  Field<UILabel> fateNames{"fateNames"};
  Field<BondFriends> friends{"friends"};
  Field<Node> gearObj{"gearObj"};
};
const PanelClass<HeroDetailedAttributePanel> kDetailPanel(panels::HeroDetailedAttributePanel);

Args SampleLentHero() {
  const auto lent = MakeShared<ClubHeroHelpInfo>();
  lent->heroDetailed = SampleHero()->heroServerData;
  for (const auto& [id, type] :
       {std::pair(1002, 1), {2002, 1}, {3002, 1}, {4002, 1}, {14201, 2}, {14202, 2}}) {
    // Relies on a new ClubHeroHelpInfo already having its list, as none is made here.
    const auto piece = lent->heroEquipInfoList->emplace_back(MakeShared<HeroEquipInfo>());
    piece->templateId = id;
    piece->type = type;
    piece->lv = 5;
  }
  return {lent};
}
const PanelSample kDetailSample(panels::HeroDetailedAttributePanel, {.args = SampleLentHero});

}  // namespace
}  // namespace game::heroes
