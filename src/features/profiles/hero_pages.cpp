/*
 * Fills the tabs that show one hero of another player: attributes with equipment, the artifact,
 * and the soul gear. Each page gets the server's record and the hero built from it through
 * SetData, and redraws itself wholly, so that nothing of the former hero stays in sight. The gear
 * of the bag takes a second way, SetWorn, which the attribute page alone overrides. Icons carry
 * their gear in userDataArray, which links the filling of a page to its click handlers.
 */
#include "features/profiles/hero_pages.h"

#include "data/artifacts/artifact_card.h"
#include "data/artifacts/artifact_data_center.h"
#include "data/equipment/equipment_data_center.h"
#include "data/heroes/hero_skills.h"
#include "data/heroes/hero_values.h"
#include "data/items/quality.h"
#include "data/mirror.h"
#include "data/soul_gear/soul_gear.h"
#include "engine/ui/scroll_view.h"
#include "enums/heroes.h"
#include "enums/items.h"
#include "features/artifacts/public/artifacts.h"
#include "framework/anim/capped_time.h"
#include "panels/UIEquipmentTips.h"
#include "panels/YuHunDetailPanel.h"
#include "shell/texts.h"
#include "tables/rows/artifacts.h"
#include "tables/rows/heroes.h"
#include "tables/rows/skills.h"
#include "tables/rules/heroes.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/hero_attributes.h"
#include "widgets/heroes/hero_class_word.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/heroes/skill_show_item.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/items/others_gear.h"
#include "widgets/texts/attribute_line.h"

namespace game::profiles {
namespace {

// A line such as "Attack 1200".
struct NamedValue : Record {
  NamedValue(std::string name, std::string value) : name(std::move(name)), value(std::move(value)) {}
  std::string name, value;
};
using NamedValues = std::vector<Shared<NamedValue>>;

class NamedValueItem : public UISuperGridItemCtrl {
 public:
  // Reads the entry as a NamedValue, the type that both AttributesOf and SetsOf put into their
  // lists.
  void SetInfo() override {
    node().GetComponent<AttributeLine>()->Show(Data<NamedValue>()->name, Data<NamedValue>()->value);
  }
};

// The hero's values, skills and equipment.
class OtherPlayerHeroAttrPage : public OtherPlayerHeroPage {
 public:
  void SetData(const GC_Requset_Hero_Data_Msg&, const Shared<HeroData>& hero) override {
    const HeroAttributeBean& values = *hero->heroServerData;
    heroIcon->SetPortrait(*hero->heroTmpl, &values);
    heroIcon->SetSourceType(ItemInfo::HeroSourceType{values.isTrial});
    occuptionLabel->Show(*hero->heroTmpl);
    heroAttributes->SetData(*hero);
    allAttributes->SetData(*hero);
    skillCells->Show(values);
    ShowStarSkill(*hero);
    RefreshPartsEquipment(*hero);
    // The bag's gear comes by a later call, so the list is emptied first; otherwise the former
    // hero's gear would stand here until then, or for good if no answer came.
    SetWorn({});
  }
  void SetWorn(const List<Shared<HeroEquipInfo>>& worn) override {
    ShowOthersGear(*wornList, worn);
    wornList->SetActive(!worn.empty());
  }
  // Counts on RefreshPartsEquipment having stored the gear in the icon; at(0) throws on an icon
  // that never got any, and such icons are hidden with their parents.
  void OnClickPart(UIIconCtrl* icon) {
    Open(panels::UIEquipmentTips, icon->userDataArray.at(0).As<Shared<EquipmentInfo>>());
  }
  // Which of the two blocks is active is the only record of the choice, so after each tap exactly
  // one of them shows: if the short one was on, the full one replaces it, and the other way round.
  void OnAllAttribtnClick() {
    const bool all = heroAttributes->node().IsActive();
    heroAttributes->node().SetActive(!all);
    allAttributes->node().SetActive(all);
    StartRoutine(ShowAttributes());
  }

 private:
  // The page is longer than the screen with all of them, which stand at its end.
  Routine ShowAttributes() {
    constexpr float kSeconds = 0.3f;
    Routine scrolling = Over(kSeconds, [this](float share) {
      // Checked at each step of the scroll, so that the page is no longer moved once nothing is
      // left below.
      if (page->HasMoreBelow()) page->SetDragAmount(0, share);
    });
    co_await std::move(scrolling);
  }

  // The skill stays null, and its cell hidden, if the hero has no row of skills or his star
  // doesn't unlock it yet.
  void ShowStarSkill(const HeroData& hero) {
    const HeroAttributeBean& values = *hero.heroServerData;
    const auto skills = HeroSkillTemplateVODataCenter::GetTemplateVO(values.heroId, false);
    Shared<HeroSkillInfo> skill;
    if (skills && HeroValues::IsHeightStarUnLock(EmGrowUpNewStarOpenType::OpenSkill, hero.heroTmpl->star)) {
      const int32_t grown = HeroSkills::GetHeroPvpSkill4IdByHeroId(values.heroId);
      // A grown id of 0 means that there is none, and the skillPVP4 of the table takes its place.
      // Whether the skill is open is passed on separately, so a locked one can be shown too.
      skill = MUtils::makeHeroSkillInfo(
          values.heroId, values.lv, grown != 0 ? grown : skills->skillPVP4, kStarSkillSlot,
          HeroSkills::IsHeroSkillOpen(values.heroId, values.lv, kStarSkillSlot));
    }
    starSkill->node().SetActive(bool(skill));
    if (skill) starSkill->SetData(skill);
  }

  // The gear for his class.
  void RefreshPartsEquipment(const HeroData& hero) {
    int32_t part = 0;
    bool any = false;
    // Parts are numbered by the order of the icons: the first one gets part 1, the second part 2.
    // Hidden icons must be included, since one left out would shift the number of all that follow.
    for (UIIconCtrl* icon : partEquipmentList->GetComponentsInChildren<UIIconCtrl>(Inactive::Include)) {
      const auto worn = EquipmentParts(hero).GetPart(EquipmentPartType{++part});
      // The parent is switched, not the icon, so that whatever surrounds the icon in its place
      // goes with it.
      icon->node().Parent()->SetActive(bool(worn));
      any |= bool(worn);
      if (!worn) continue;
      icon->SetInfo(worn->Conf.confID, EItemType::EquipmentType);
      icon->SetStarSpriteWithJudge(static_cast<int32_t>(EItemType::EquipmentType), worn->GetLevel());
      icon->SetCampSpriteWithJudge(static_cast<int32_t>(EItemType::EquipmentType), worn->GetData().equipCamp);
      icon->userDataArray = {worn};
    }
    // With no part worn at all, the whole list goes.
    partEquipmentList->SetActive(any);
  }

  Field<UIScrollView> page{"scrollView"};
  Field<HeroPortraitCtrl> heroIcon{"heroPortrait"};
  Field<HeroClassWord> occuptionLabel{"occuptionLabel"};
  Field<HeroAttributeCtrl> heroAttributes{"heroAttributes"};
  Field<HeroAttributeCtrl> allAttributes{"heroAttrMoreObj"};
  Field<HeroSkillCells> skillCells{"skillCells"};
  Field<UIHeroSkillShowItem> starSkill{"starSkill"};
  Field<Node> partEquipmentList{"partEquipmentList"};
  Field<Node> wornList{"wornList"};
};

// The artifact that the hero carries.
class OtherPlayerHeroArtifactPage : public OtherPlayerHeroPage {
 public:
  void SetData(const GC_Requset_Hero_Data_Msg& record, const Shared<HeroData>&) override {
    const auto& artifact = record.artifactData;
    // An artifact id of 0 counts as no artifact, just like a missing one. The row can be null as
    // well, and in each of these cases the page shows only noneArtifactObj.
    const auto info =
        artifact && artifact->artifactId != 0 ? ArtifactDataCenter::MakeArtifact(artifact) : nullptr;
    const auto row = info ? info->artifactTempVO : nullptr;
    ArtifactObj->node().SetActive(bool(row));
    noneArtifactObj->SetActive(!row);
    if (!row) return;
    const int32_t grade = artifact->artifactGrade;
    artifactIcon->SetInfo(row->artifactID, EItemType::Artifact, 0, true, grade);
    // The keys are cleared on a new object, so the record, which other pages get too, keeps its
    // own.
    const auto his = MakeShared<ArtifactData>(*artifact);
    his->artifactKey = his->heroKey = 0;  // by which the card would take it for the player's
    // The lambda shares ownership of the artifact made here, so the card can still be opened after
    // this method and its locals are gone.
    artifactIcon->DescribeWith([shown = ArtifactDataCenter::MakeArtifact(his)] { ShowArtifactCard(shown); });
    artifactName->SetText(Join(MUtils::GetItemQualityColor(grade), TextOf(row->artifactName), "[-]"));
    artifactStrengthLv->SetText(TextOf("Level_Short", info->GetArtifactStrengLevel()));
    notRefined->SetActive(!ArtifactObj->Show(*info));
  }

 private:
  Field<artifacts::ArtifactSummary> ArtifactObj{"ArtifactObj"};
  Field<Node> notRefined{"notRefined"};
  Field<Node> noneArtifactObj{"noneArtifactObj"};
  Field<UIIconCtrl> artifactIcon{"artifactIcon"};
  Field<UILabel> artifactName{"artifactName"};
  Field<UILabel> artifactStrengthLv{"artifactStrengthLv"};
};

// Turns each sum over the worn gear into a line of text. The key of a sum holds the attribute's id
// and then its type, and std::tie unpacks them in that order.
NamedValues AttributesOf(const WornYuHun& worn) {
  NamedValues lines;
  for (const auto& [key, sum] : SumOfWornYuHun(worn)) {
    AddAtt attribute;
    std::tie(attribute.attid, attribute.atttype) = key;
    attribute.attvalue = sum;
    lines.push_back(
        MakeShared<NamedValue>(AddAttHelper::GetAttrName(attribute), AddAttHelper::GetAttrVal(attribute)));
  }
  return lines;
}

// One piece of a type gives one line that calls the set incomplete; two or three give the line of
// the small bonus; four give two lines under the same name, one for each bonus. Types without a
// row in the table are left out.
NamedValues SetsOf(const WornYuHun& worn) {
  constexpr int32_t kSmallSet = 2, kFullSet = 4;  // pieces of one type that grant a bonus
  NamedValues lines;
  for (const auto& [type, count] : PiecesOfSets(worn)) {
    const auto set = SecStoneTypeTemplateVODataCenter::GetTemplateVO(type, false);
    if (!set) continue;
    const std::string name = Join(TextOf(set->typeName), " ×", count);
    lines.push_back(MakeShared<NamedValue>(
        name, TextOf(count >= kSmallSet ? set->twoDescribe : "OtherPerson_SetIncomplete")));
    if (count >= kFullSet) lines.push_back(MakeShared<NamedValue>(name, TextOf(set->fourDescribe)));
  }
  return lines;
}

// The summaries between which the player turns.
struct GearSummary {
  std::string_view title;
  // Every summary is made from the worn gear alone, so a further one needs just a function of this
  // form and a row in the table below.
  NamedValues (*lines)(const WornYuHun&);
};
constexpr GearSummary kGearSummaries[] = {{"OtherPerson_GearAttributes", AttributesOf},
                                          {"OtherPerson_GearSets", SetsOf}};

// The hero's soul gear, also called yuhun, with what all of it gives together.
class OtherPlayerHeroYuhunPage : public OtherPlayerHeroPage {
 public:
  void SetData(const GC_Requset_Hero_Data_Msg& record, const Shared<HeroData>&) override {
    dataDic_.clear();
    for (const auto& bean : ItemsOf(record.yuHunInfoList)) {
      // Gear for which no data can be made is skipped, and its slot then stays hidden.
      if (const auto gear = MakeYuHunData(bean)) dataDic_.emplace(gear->templateData->position, gear);
    }
    int32_t position = 0;
    // Slots are matched by their order, from position 1 on, so hidden ones have to be counted too.
    for (UIIconCtrl* slot : yuHunSlotCtrls->GetComponentsInChildren<UIIconCtrl>(Inactive::Include)) {
      const auto gear = dataDic_.find(++position);
      slot->node().SetActive(gear != dataDic_.end());
      if (gear == dataDic_.end()) continue;
      slot->SetInfo(gear->second->templateData->id, EItemType::Yuhun);
      slot->SetHerolv(gear->second->serverData->yuhunLv);
      slot->userDataArray = {gear->second};
    }
    // A new hero starts again with the first summary. This has to follow the filling of dataDic_,
    // from which the lines are made.
    ShowBottomContent(0);
  }
  void OnClickSlot(UIIconCtrl* slot) {
    // The detail panel gets the clicked piece and, besides it, all the gear this hero wears.
    const auto worn = MakeShared<YuHunBeans>();
    for (const auto& [position, gear] : dataDic_) worn->push_back(gear);
    Open(panels::YuHunDetailPanel, slot->userDataArray.at(0).As<Shared<YuHunData>>(), int64_t{0},
         &slot->node(), /*informs=*/false, worn);
  }
  // Steps back by adding one less than the number of summaries, since the unsigned index must not
  // go below zero. With two of them, 0 + 2 - 1 gives 1, and 1 + 2 - 1 gives 2, which
  // ShowBottomContent wraps to 0.
  void OnClickLastBtn() { ShowBottomContent(shown_summary_ + std::size(kGearSummaries) - 1); }
  void OnClickNextBtn() { ShowBottomContent(shown_summary_ + 1); }

 private:
  using YuHunBeans = List<Shared<YuHunData>>;

  void ShowBottomContent(size_t index) {
    shown_summary_ = index % std::size(kGearSummaries);
    summaryTitle->SetText(TextOf(kGearSummaries[shown_summary_].title));
    summary->SetInfoList(kGearSummaries[shown_summary_].lines(dataDic_), summaryItem, {.bResetPos = true});
  }

  Field<Node> yuHunSlotCtrls{"yuHunSlotCtrls"};
  Field<UILabel> summaryTitle{"summaryTitle"};
  Field<UISuperGrid> summary{"summary"};
  Field<Node> summaryItem{"summaryItem"};
  // The worn gear by position, kept after SetData for the clicks and for turning between the
  // summaries.
  WornYuHun dataDic_;
  size_t shown_summary_ = 0;
};

const ComponentClass<NamedValueItem> kNamedValueItem;
const ComponentClass<OtherPlayerHeroAttrPage, &OtherPlayerHeroAttrPage::OnAllAttribtnClick,
                     &OtherPlayerHeroAttrPage::OnClickPart>
    kAttributePage;
const ComponentClass<OtherPlayerHeroArtifactPage> kArtifactPage;
const ComponentClass<OtherPlayerHeroYuhunPage, &OtherPlayerHeroYuhunPage::OnClickSlot,
                     &OtherPlayerHeroYuhunPage::OnClickLastBtn, &OtherPlayerHeroYuhunPage::OnClickNextBtn>
    kGearPage;

}  // namespace
}  // namespace game::profiles
