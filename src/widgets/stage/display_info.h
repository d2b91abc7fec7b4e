#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/base/math.h"
#include "engine/base/shared.h"

namespace game {

// clang-format off
enum class EmModelDisplayType : int32_t {
  None, Normal, HeroPanelHeroDisplayInfo, FormationHeroDisplayInfo, MonsterModelDisplayInfo,
  WorldBossModelDisplayInfo, LimitRecruitHeroDisplayInfo, ArmyBossModelDisplayInfo, RecruitModelDisplayInfo,
  PetModelDisplayInfo, competitionDisplayInfo, competitionDisplayInfoTop1, competitionDisplayInfoTop2,
  competitionDisplayInfoTop3, haremDisplayInfo, FormationPetDisplayInfo, LoginMalrunDisplayInfo,
  NormalArtifactInfo, UpLeftArtifactInfo, UpRightArtifactInfo, InheritanceRightArtifactInfo, ChaoBelles,
  HitPlannner, HeroSubstitution1, HeroSubstitution2, HeroRecruitPanel, HeroSubstitutionShiTai1,
  HeroSubstitutionShiTai2, HeroDirectionRecruit, FbGuajiDisplayInfo, AllStarTop8RankInfo, AllStarMainPanel,
  LostBattleHymnDetail, HeightStarModelDisplayInfo, ClubBossModelDisplayInfo, LoginShadowDisplayInfo,
  PlaneWarModelDisplayInfo, ArModelHit = 101,
};
// clang-format on
// Which clips a model plays one after the other. widgets/stage/model.h tells what each of them shows.
enum class EmModelAnimationOrder : int32_t { DaiJi, ChuSheng_DaiJi_ZhanDouDaiji, ZhanDouDaiJi, DaiJi_GongJi };

struct ModelAnimation {
  std::string_view animtion;  // the clip
  int32_t time = 0;           // seconds for which it loops; 0 plays it once
  bool isOnce = false;        // of the first entry: left out when the list starts over
};
std::span<const ModelAnimation> AnimationListOf(EmModelAnimationOrder order);

// Plays a list of clips, round and round.
class ModelAnimator {
 public:
  void SetList(std::span<const ModelAnimation> list);
  void Rewind(size_t index = 0);
  // Returns the entry that is to begin now, if any. A clip that plays once is left `overlap` seconds early.
  Ptr<const ModelAnimation> Step(double seconds, float overlap = 0);
  const std::vector<ModelAnimation>& List() const { return list_; }

 private:
  std::vector<ModelAnimation> list_;
  size_t index_ = 0;
  double left_ = 0;
};

struct MultilanguageRes {
  std::string language;
  std::string effectName;
};

// How one kind of screen shows its model. Positions count from the foot of the stage.
struct ModelDisplayInfo {
  EmModelDisplayType displayType = {};
  EmModelAnimationOrder animationOrder = {};
  Vec3 modelScale = {1, 1, 1};
  Vec2 modelPosition = {};
  Vec2 modelPosition4_3 = {};
  bool interModelPos = false;  // between the two, by the screen's proportions
  Vec3 modelRotate = {};
  bool isShowBackground = true;
  std::string bgName = {};                                       // a texture
  std::string bgEffectName = {};                                 // a template
  std::vector<MultilanguageRes> multilanguageBgEffectName = {};  // these take its place
  std::span<const ModelAnimation> animationArray = {};

  Vec2 PositionAt(float aspect) const;
  // Changes the record of monsters for the one that is shown next.
  static void SetMonsterInfo(float tempPosY, float tempRotateY, float tempSize);
};

// The record of a type; null for a type without one. Changes to it last until the log-out.
Ptr<ModelDisplayInfo> DisplayInfoOf(EmModelDisplayType type);

}  // namespace game
