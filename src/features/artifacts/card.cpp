/*
 * Turns artifacts into what the screens show: grades, names, element values, refined attributes
 * and the hints beside them. GradeOf is the base, as the tests for the highest grade and for
 * refining, the element values and the choice of a hint all go through it. ElementsOf and
 * RefinedAttribute::Of join the player's data with table rows into plain values, which the two
 * components then write into the AttributeLine children of their node. Those lines are reused, so
 * each call also has to hide what an earlier one showed.
 */
#include "features/artifacts/card.h"

#include "data/heroes/hero_queries.h"
#include "data/items/quality.h"
#include "data/lists.h"
#include "data/resonance/artifact_crystal.h"
#include "engine/scene/component_class.h"
#include "enums/heroes.h"
#include "enums/items.h"
#include "shell/percent.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/artifacts.h"
#include "tables/rows/base.h"
#include "tables/rows/heroes.h"
#include "tables/static_data_center.h"
#include "widgets/items/item_marks.h"
#include "widgets/parts/show_text.h"
#include "widgets/texts/attribute_line.h"

namespace game::artifacts {

static const ComponentClass<UIArtifactFiveElementsProperty> kElementsClass;
static const ComponentClass<UIArtifactRefineProperty> kRefinementClass;

// The text key ends in the number of the enum value, so renumbering EmHeroAttributes would change
// which names appear.
static std::string ElementName(EmHeroAttributes kind) {
  return TextOf(Join("propertyName", static_cast<int32_t>(kind)));
}

int32_t IconOf(EmHeroAttributes element) {
  constexpr int32_t kHolyDamage = 4064, kHolyDefence = 4059;  // which only artifacts show
  if (element == EmHeroAttributes::HOLYDAMAGE) return kHolyDamage;
  return element == EmHeroAttributes::HOLYDEFENSE ? kHolyDefence : MUtils::GetAttrIconID(element);
}

// The bag info goes before the table row, because an owned artifact may have advanced past its
// basicgrade. With neither of them the grade is 0.
int32_t GradeOf(const ArtifactDataInfo& artifact) {
  if (artifact.artifactBagInfo) return artifact.artifactBagInfo->artifactGrade;
  return artifact.artifactTempVO ? artifact.artifactTempVO->basicgrade : 0;
}

// Reads maxgrade from the row even for an owned artifact, so artifactTempVO must be set. A grade
// above maxgrade counts as highest too.
bool IsHighestGrade(const ArtifactDataInfo& artifact) {
  return GradeOf(artifact) >= artifact.artifactTempVO->maxgrade;
}

// The threshold itself is enough: if artifactSuccinctOpen were 4, grade 4 would pass and grade 3
// would not.
bool CanBeRefined(const ArtifactDataInfo& artifact) {
  return GradeOf(artifact) >= StaticDataCenter::GetConstVO()->artifactSuccinctOpen;
}

bool HasLentLevels(const ArtifactDataInfo& artifact) {
  return ArtifactResonanceCrystalDataCenter::JudgeArtifactInTheSlot(artifact.Key());
}

// True means that the caller has to stop, and the toast is already out by then. Use it to answer a
// press, and HasLentLevels for a silent test.
bool RefusesLentLevels(const ArtifactDataInfo& artifact) {
  const bool lent = HasLentLevels(artifact);
  if (lent) Toast("crystalArtifactTips10");
  return lent;
}

// The grade is a parameter of its own, so a name can also take the colour of a grade that the
// artifact has not reached.
std::string NameOf(const ArtifactDataInfo& artifact, int32_t grade) {
  return MUtils::Colored(MUtils::GetItemQualityColor(grade), TextOf(artifact.artifactTempVO->artifactName));
}

// Tries the wearer first, then the hero named by ownHero in the row, and gives an empty text if
// neither is found.
std::string WearerOf(const ArtifactDataInfo& artifact) {
  const auto wearer = artifact.artifactBagInfo
                          ? HeroQueries::GetHeroDataByHeroKey(artifact.artifactBagInfo->heroKey)
                          : nullptr;
  if (wearer) return TextOf("Artifact_AlreadyEquip", TextOf(wearer->heroTmpl->nameType));
  const auto owner = HeroTemplateVODataCenter::GetTemplateVO(artifact.artifactTempVO->ownHero, false);
  return owner ? TextOf("Artifact_OwnHero", TextOf(owner->nameType)) : "";
}

std::string SkillOf(const ArtifactDataInfo& artifact, int32_t grade) {
  return ArtifactDataCenter::GetArtifactSkillDes(*artifact.artifactTempVO, grade);
}

void ShowArtifact(UIIconCtrl& icon, const ArtifactDataInfo& artifact, int32_t grade) {
  icon.SetInfo(artifact.artifactTempVO->artifactID, EItemType::Artifact, 0, true, grade);
}

// Needs the bag info, so it takes owned artifacts only. Both dots are set on every call, which
// also clears those left by the artifact shown before.
void ShowGrowthDots(const ArtifactDataInfo& artifact, Node& strengthen, Node& advance) {
  const bool worn = artifact.artifactBagInfo->heroKey > 0;
  strengthen.SetActive(worn && ArtifactDataCenter::CanStrong(artifact.Key()));
  advance.SetActive(worn && ArtifactDataCenter::CanUpGrade(artifact.Key()));
}

// Gives one entry for each of kElements, in that order, whatever the bag info holds.
// SetFiveProperty relies on this when it compares two results by index. A kind that is not in
// StrengPropList keeps level 1 and progress 0.
std::vector<Element> ElementsOf(const ArtifactDataInfo& artifact, int32_t levels_ahead) {
  std::vector<Element> elements;
  for (const EmHeroAttributes kind : kElements) {
    Element element{kind};
    if (artifact.artifactBagInfo) {
      for (const auto& each : ItemsOf(artifact.artifactBagInfo->StrengPropList)) {
        if (EmHeroAttributes{each->propKind} != kind) continue;
        element.level = each->propLevel;
        const auto row = ArtifactDataCenter::GetFiveLevelVO(each->propLevel, each->propKind);
        // The cast keeps the fraction: 30 of 120 gives 0.25, where whole numbers would give 0. A
        // missing row or a needExp of 0 leaves the progress at 0 instead of dividing by it.
        element.progress = row && row->needExp > 0 ? static_cast<float>(each->propExp) / row->needExp : 0;
      }
    }
    // Added after the progress is read, so the progress still belongs to the present level while
    // the value is that of the raised one. At level 7 with 5 levels ahead, the value is looked up
    // for level 12.
    element.level += levels_ahead;
    element.value = ArtifactDataCenter::GetAttrValue(artifact.artifactTempVO->artifactID, element.level,
                                                     GradeOf(artifact), static_cast<int32_t>(kind));
    elements.push_back(element);
  }
  return elements;
}

// The sum of the slot's two values first decides whether the slot is filled. Once a row is found,
// its value1 takes the place of the sum, and without a row the sum stays, with an empty name and
// type 0.
RefinedAttribute RefinedAttribute::Of(const SuccinctPropData& slot) {
  RefinedAttribute attribute{.value = slot.propValue + slot.addPropValue, .grade = slot.attributeGrade};
  // Generic because the two tables have different row types that share these field names.
  const auto read = [&](const auto& row) {
    if (!row) return;
    attribute.name = TextOf(row->attributeDes);
    attribute.type = row->pro1;
    attribute.value = row->value1;
  };
  attribute.exclusive = slot.exclusiveType == StaticDataCenter::GetConstVO()->exclusiveValue;
  if (attribute.value == 0) return attribute;  // an open slot that is still empty
  attribute.exclusive ? read(ExclusiveTemplateVODataCenter::GetTemplateVO(slot.propKind, true))
                      : read(ArtifactRefineTemplateVODataCenter::GetTemplateVO(slot.propKind, true));
  return attribute;
}

std::string RefinedAttribute::Title() const {
  return MUtils::Colored(
      MUtils::GetItemQualityColor(grade),
      exclusive ? TextOf("Text_Pair", name, TextOf("EquipRefineExclusiveTypeIdenti")) : name);
}

std::string RefinedAttribute::ValueText() const { return RefinedText(grade, value); }

// Expects hundredths of a percent, so 250 stands for 2.5%.
std::string RefinedText(int32_t grade, int32_t hundredths) {
  return MUtils::Colored(MUtils::GetItemQualityColor(grade), PercentText(hundredths));
}

// Works on two lists of equal length and order. An attribute is skipped only if it is 0 both now
// and then, so one that the next step brings in still gets a line. If a value goes from 120 to 150
// both are shown, and if it stays at 120 the second text is empty.
void UIArtifactFiveElementsProperty::SetFiveProperty(const ArtifactDataInfo& artifact, const Artifact& next) {
  // Inactive lines are included, as those hidden by an earlier call would otherwise not be found
  // again.
  const auto lines = node().GetComponentsInChildren<AttributeLine>(Inactive::Include);
  const auto now = ElementsOf(artifact), then = next ? ElementsOf(*next) : now;
  size_t used = 0;
  for (size_t i = 0; i < now.size(); ++i) {
    if ((now[i].value == 0 && then[i].value == 0) || used == lines.size()) continue;
    AttributeLine& line = *lines[used++];
    const bool grows = now[i].value != then[i].value;
    line.node().SetActive(true);
    line.Show(TextOf("Artifact_Element", ElementName(now[i].kind), now[i].level),
              Format("{0:N0}", now[i].value), grows ? Format("{0:N0}", then[i].value) : "",
              IconOf(now[i].kind));
  }
  for (; used < lines.size(); ++used) lines[used]->node().SetActive(false);
}

// Unlike SetFiveProperty it keeps attributes whose value is 0, since their levels are shown too.
// Without a row for the grade all lines are hidden.
void UIArtifactFiveElementsProperty::ShowNeededLevels(const ArtifactDataInfo& artifact, int32_t grade) {
  const auto row = ArtifactDataCenter::GetArtifactGradeTemplateVO(grade);
  const auto elements = ElementsOf(artifact);
  size_t i = 0;
  for (AttributeLine* line : node().GetComponentsInChildren<AttributeLine>(Inactive::Include)) {
    line->node().SetActive(row && i < elements.size());
    if (!row || i >= elements.size()) continue;
    const Element& element = elements[i++];
    line->Show(ElementName(element.kind),
               Join(TextOf("Level_Short", element.level), "/", row->advanceNeedFiveLv), "",
               IconOf(element.kind));
  }
}

bool UIArtifactRefineProperty::SetRefineProperty(const ArtifactDataInfo& artifact) {
  const auto lines = node().GetComponentsInChildren<AttributeLine>(Inactive::Include);
  for (AttributeLine* line : lines) line->node().SetActive(false);
  const auto show_hint = [this](std::string_view key) {
    part::ShowText(hint, {isShowTips && !key.empty() ? TextOf(key) : ""});
  };
  // Clears the hint before the early returns below, so that none is left from the artifact shown
  // before.
  show_hint("");
  if (!artifact.artifactBagInfo) return false;
  if (!CanBeRefined(artifact)) {
    show_hint("ArtifactTips1");
    return false;
  }
  size_t used = 0;
  for (const auto& slot : ItemsOf(artifact.artifactBagInfo->succinctPropList)) {
    const RefinedAttribute attribute = RefinedAttribute::Of(*slot);
    // The first empty slot ends the work: lines already filled stay visible, and no hint about
    // further grades appears.
    if (slot->propKind == 0 || attribute.value == 0 || used == lines.size()) return false;
    lines[used]->node().SetActive(true);
    // An exclusive attribute gets the icon of KXAttack, whatever type its row names.
    const auto kind = attribute.exclusive ? EmHeroAttributes::KXAttack : EmHeroAttributes{attribute.type};
    lines[used++]->Show(attribute.Title(), attribute.ValueText(), "", IconOf(kind));
  }
  constexpr std::pair<int32_t, std::string_view> kHints[] = {// by grade: what the next ones add
                                                             {4, "ArtifactTips2"},
                                                             {5, "ArtifactTips3"},
                                                             {6, "ArtifactTips4"}};
  for (const auto& [grade, key] : kHints) {
    // Only an exact match shows a hint: grade 5 gives ArtifactTips3, while grade 7 leaves the
    // label empty.
    if (grade == GradeOf(artifact)) show_hint(key);
  }
  return true;
}

// Takes the first of the server list, so the choice rests on how that list is sorted. Null if the
// player owns none.
Artifact SampleArtifact() {
  const auto owned = ArtifactDataCenter::GetServerArtifactList(false);
  return owned.empty() ? nullptr : owned.front();
}

}  // namespace game::artifacts
