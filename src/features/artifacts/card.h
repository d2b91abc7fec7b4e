#pragma once

#include <span>

#include "data/artifacts/artifact_data_center.h"
#include "engine/ui/label.h"
#include "enums/heroes.h"
#include "widgets/items/icon_ctrl.h"

// What the artifact screens share. An artifact is worn by a hero and adds to his attributes, here also called
// its elements. It grows in three ways: strengthening raises the level of each element, advancing the grade
// of the whole, and refining ("succinct" in messages) adds further attributes in slots.
namespace game::artifacts {

using Artifact = Shared<ArtifactDataInfo>;

// The pages of the artifact screen, as other screens ask for them.
enum class ArtifactDetailIndex { None = -1, Main, Advance, Strong, Refine };

constexpr EmHeroAttributes kElements[] = {EmHeroAttributes::Attack,     EmHeroAttributes::HP,
                                          EmHeroAttributes::KXAttack,   EmHeroAttributes::PhyDefense,
                                          EmHeroAttributes::HOLYDAMAGE, EmHeroAttributes::HOLYDEFENSE};

int32_t IconOf(EmHeroAttributes element);
int32_t GradeOf(const ArtifactDataInfo& artifact);  // that of its row if nobody owns it
bool IsHighestGrade(const ArtifactDataInfo& artifact);
bool CanBeRefined(const ArtifactDataInfo& artifact);
// The levels that the crystal lends can't be raised, exchanged or taken back. The second also tells the
// player.
bool HasLentLevels(const ArtifactDataInfo& artifact);
bool RefusesLentLevels(const ArtifactDataInfo& artifact);
std::string NameOf(const ArtifactDataInfo& artifact, int32_t grade);  // in the grade's colour
std::string WearerOf(const ArtifactDataInfo& artifact);               // or whose it is
std::string SkillOf(const ArtifactDataInfo& artifact, int32_t grade);
void ShowArtifact(UIIconCtrl& icon, const ArtifactDataInfo& artifact, int32_t grade);
inline void ShowArtifact(UIIconCtrl& icon, const ArtifactDataInfo& artifact) {
  ShowArtifact(icon, artifact, GradeOf(artifact));
}

// Where it can be strengthened and advanced now. Only a worn one calls the player there.
void ShowGrowthDots(const ArtifactDataInfo& artifact, Node& strengthen, Node& advance);

// One of the attributes that grow as an artifact is strengthened.
struct Element {
  EmHeroAttributes kind;
  int32_t level = 1, value = 0;
  float progress = 0;  // towards the next level
  bool operator==(const Element&) const = default;
};
std::vector<Element> ElementsOf(const ArtifactDataInfo& artifact, int32_t levels_ahead = 0);

// A refined attribute of a slot, as its table describes it.
struct RefinedAttribute {
  std::string name = {};  // empty for an id without a row
  int32_t type = 0, value = 0, grade = 0;
  bool exclusive = false;

  static RefinedAttribute Of(const SuccinctPropData& slot);
  std::string Title() const;  // both in the colour of the grade
  std::string ValueText() const;
};
std::string RefinedText(int32_t grade, int32_t hundredths);  // "2.5%"

// An artifact's elements, in the `AttributeLine`s below it. The piece is `ArtifactElements`.
class UIArtifactFiveElementsProperty : public Component {
 public:
  // What they add; those that it does not have are left out. With `next`, also what they will add then.
  void SetFiveProperty(const ArtifactDataInfo& artifact, const Artifact& next = nullptr);
  // Their levels, beside those that the artifact needs to leave this grade for the next.
  void ShowNeededLevels(const ArtifactDataInfo& artifact, int32_t grade);
};

// What refining has brought, or a hint at how to get there. The piece is `ArtifactRefinement`.
class UIArtifactRefineProperty : public Component {
 public:
  bool SetRefineProperty(const ArtifactDataInfo& artifact);  // whether every slot has an attribute

 private:
  Field<bool> isShowTips{"isShowTips", true};
  Field<UILabel> hint{"hint"};
};

// For panel samples: the one that has grown most.
Artifact SampleArtifact();

}  // namespace game::artifacts
