/*
 * Keeps display records by kind of screen and decides which clip a model plays when.
 * DefaultDisplays() fills the records, and DisplayInfoOf() hands out pointers to them, so a change
 * made through one is seen by whoever asks for that type next. AnimationListOf() turns a record's
 * order into a clip list of the kind ModelAnimator walks: SetList() first, then Step() with the
 * time that has passed.
 */
#include "widgets/stage/display_info.h"

#include <algorithm>

#include "core/lifetime.h"
#include "widgets/stage/model.h"

namespace game {
namespace {

// ChuSheng01 plays only in the first round; later rounds start at DaiJi01.
constexpr ModelAnimation kBirthThenIdles[] = {{"ChuSheng01", 0, true}, {"DaiJi01", 4}, {"ZhanDouDaiJi01", 4}};
constexpr ModelAnimation kIdleOnly[] = {{"DaiJi01", 4}};
constexpr ModelAnimation kBothIdles[] = {{"DaiJi01", 4}, {"ZhanDouDaiJi01", 0}};
constexpr ModelAnimation kIdleAndAttack[] = {{"ZhanDouDaiJi01", 0}, {"GongJi01", 0}};

struct DisplayDefault {
  EmModelDisplayType type;
  EmModelAnimationOrder order;
  float scale = 1;
  float x = 0, y = 0;
};

std::vector<ModelDisplayInfo> DefaultDisplays() {
  using enum EmModelDisplayType;
  constexpr auto kIdle = EmModelAnimationOrder::DaiJi,
                 kBirth = EmModelAnimationOrder::ChuSheng_DaiJi_ZhanDouDaiji,
                 kReady = EmModelAnimationOrder::ZhanDouDaiJi, kAttack = EmModelAnimationOrder::DaiJi_GongJi;
  // A row without a scale or place takes 1 and (0, 0). Other fields keep the defaults of
  // ModelDisplayInfo, so interModelPos is false and PositionAt() returns the row's place.
  constexpr DisplayDefault kDefaults[] = {{HeroPanelHeroDisplayInfo, kBirth, 1.17f},
                                          {FormationHeroDisplayInfo, kReady},
                                          {MonsterModelDisplayInfo, kAttack, 1.6f},
                                          {WorldBossModelDisplayInfo, kReady, 1.2f},
                                          {LimitRecruitHeroDisplayInfo, kBirth, 1.17f},
                                          {ArmyBossModelDisplayInfo, kReady, 1.2f},
                                          {RecruitModelDisplayInfo, kBirth, 1.3f},
                                          {PetModelDisplayInfo, kReady, 1.5f},
                                          {competitionDisplayInfoTop1, kBirth, 0.9f, 0, 40},
                                          {competitionDisplayInfoTop2, kIdle, 0.75f, -220, 0},
                                          {competitionDisplayInfoTop3, kIdle, 0.75f, 220, -16},
                                          {haremDisplayInfo, kIdle, 1.17f},
                                          {LoginMalrunDisplayInfo, kIdle},
                                          {NormalArtifactInfo, kIdle, 2.4f, 0, 150},
                                          {UpLeftArtifactInfo, kIdle, 1.8f, -160, 150},
                                          {UpRightArtifactInfo, kIdle, 1.8f, 160, 150},
                                          {InheritanceRightArtifactInfo, kIdle, 1.8f, 160, 150},
                                          {ChaoBelles, kIdle},
                                          {HitPlannner, kIdle},
                                          {HeroSubstitution1, kBirth, 1, -200},
                                          {HeroSubstitution2, kBirth, 1, 200},
                                          {HeroRecruitPanel, kBirth, 1.17f},
                                          {HeroSubstitutionShiTai1, kIdle, 1, -200},
                                          {HeroSubstitutionShiTai2, kIdle, 1, 200},
                                          {HeroDirectionRecruit, kBirth, 1.17f},
                                          {FbGuajiDisplayInfo, kAttack, 0.6f},
                                          {AllStarTop8RankInfo, kReady},
                                          {AllStarMainPanel, kReady},
                                          {LostBattleHymnDetail, kReady},
                                          {HeightStarModelDisplayInfo, kBirth, 1.3f},
                                          {ClubBossModelDisplayInfo, kReady, 1.2f},
                                          {LoginShadowDisplayInfo, kIdle},
                                          {PlaneWarModelDisplayInfo, kIdle},
                                          {ArModelHit, kBirth}};
  std::vector<ModelDisplayInfo> displays;
  for (const DisplayDefault& row : kDefaults) {
    displays.push_back({row.type, row.order, {row.scale, row.scale, row.scale}, {row.x, row.y}});
  }
  return displays;
}

struct DisplayRecords {
  std::vector<ModelDisplayInfo> all = DefaultDisplays();
};
PerLogin<DisplayRecords> display_records;

}  // namespace

// The spans point to constants of static lifetime and may be kept.
std::span<const ModelAnimation> AnimationListOf(EmModelAnimationOrder order) {
  switch (order) {
    case EmModelAnimationOrder::ChuSheng_DaiJi_ZhanDouDaiji: return kBirthThenIdles;
    case EmModelAnimationOrder::ZhanDouDaiJi: return kBothIdles;
    case EmModelAnimationOrder::DaiJi_GongJi: return kIdleAndAttack;
    default: return kIdleOnly;
  }
}

void ModelAnimator::SetList(std::span<const ModelAnimation> list) {
  list_.assign(list.begin(), list.end());
  Rewind();
}

// An index past the end starts at 0. With left_ at 0, the next Step() begins its entry at once.
void ModelAnimator::Rewind(size_t index) {
  index_ = index < list_.size() ? index : 0;
  left_ = 0;
}

// The returned entry lies in list_, so it is good only until the next SetList().
Ptr<const ModelAnimation> ModelAnimator::Step(double seconds, float overlap) {
  if (left_ > 0) left_ -= seconds;
  if (left_ > 0 || index_ >= list_.size()) return nullptr;
  const ModelAnimation& entry = list_[index_];
  // With three entries of which the first is isOnce, the index runs 0, 1, 2, 1, 2. A single isOnce
  // entry leaves it at 1, past the end, and nothing plays after it.
  if (++index_ == list_.size()) index_ = list_.front().isOnce ? 1 : 0;
  const float length = UIModel::ClipLength(entry.animtion);
  // A clip of no length is passed over; the next call tries the entry after it.
  if (length == 0) return nullptr;
  // A clip of 2 seconds with an overlap of 0.25 holds for 1.75; one no longer than the overlap
  // holds for its full length, so left_ stays above 0.
  left_ = entry.time != 0 ? static_cast<float>(entry.time) : length > overlap ? length - overlap : length;
  return &entry;
}

Vec2 ModelDisplayInfo::PositionAt(float aspect) const {
  constexpr float kNarrow = 4.0f / 3, kWide = 16.0f / 9;
  if (!interModelPos) return modelPosition;
  // 4:3 gives modelPosition4_3, 16:9 gives modelPosition, and 14:9 lies halfway.
  return Lerp(modelPosition4_3, modelPosition, (aspect - kNarrow) / (kWide - kNarrow));
}

void ModelDisplayInfo::SetMonsterInfo(float tempPosY, float /*tempRotateY*/, float tempSize) {
  constexpr float kGroundLevel = 150;
  ModelDisplayInfo& monster = *DisplayInfoOf(EmModelDisplayType::MonsterModelDisplayInfo);
  // A height of 200 becomes y = 50, while x keeps its value.
  monster.modelPosition.y = tempPosY - kGroundLevel;
  monster.modelRotate = {};
  monster.modelScale = {tempSize, tempSize, tempSize};
}

Ptr<ModelDisplayInfo> DisplayInfoOf(EmModelDisplayType type) {
  // Pets in a formation have no row of their own and share the heroes' record, so a change for one
  // shows on the other.
  if (type == EmModelDisplayType::FormationPetDisplayInfo)
    type = EmModelDisplayType::FormationHeroDisplayInfo;
  const auto found = std::ranges::find(display_records->all, type, &ModelDisplayInfo::displayType);
  // The vector isn't resized after DefaultDisplays(), so pointers into it stay good while the
  // login lasts.
  return found == display_records->all.end() ? nullptr : &*found;
}

}  // namespace game
