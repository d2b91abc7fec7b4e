#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "data/artifacts/artifact.h"
#include "data/mirror.h"
#include "data/under_way.h"

namespace game {

struct ArtifactFiveLevelTemplateVO;
struct ArtifactGradeTemplateVO;
struct ArtifactRefineCostTemplateVO;
struct HeroData;

struct ArtifactState {
  Mirror<ArtifactDataInfo, &ArtifactDataInfo::Key> artifactInBag;  // in the bag's order
  Mirror<ArtifactDebrisData, &ArtifactDebrisData::Key> artifactDebrisList;
  Shared<GC_Streng_Artifact_Msg> strengthenArtifactCrit;  // what the last strengthening has raised
  bool isAdvance = false;                                 // from the answer until the grade rises
  bool isInheritance = false;  // from the answer until the detail screen has shown the result

  UnderWay refining;
  bool advingPlaying = false;  // meanwhile a new grade waits in the two records below
  Shared<ArtifactData> oldDataCache, newDataCache;
};

// The player's artifacts and their fragments. Queries return null, 0, false or an empty list for whatever is
// missing.
class ArtifactDataCenter {
 public:
  using Info = Shared<ArtifactDataInfo>;
  using Records = std::span<const Shared<ArtifactData>>;
  static constexpr int32_t updateDelete = 0, updateAdd = 1, updateModify = 2;

  static ArtifactState& State();
  static void HoldAdvance() { State().advingPlaying = true; }  // a new grade waits until it may be shown
  static void ShowHeldAdvance();
  static void EndInheritance() { State().isInheritance = false; }

  // Answers (artifact_data_center.cpp)
  static void ReceiveArtifactInBag(Records records);
  static void UpdateArtifactInBag(Records records, int32_t statusType);
  static void OnArtifactDebrisListReceived(const Shared<GC_Update_ArtifactFragment_Msg>& msg);
  static void ReceiveStrengthenResult(const Shared<GC_Streng_Artifact_Msg>& msg);
  static void TellOfInheritance();

  static Info MakeArtifact(const Shared<ArtifactData>& record);
  static Shared<ArtifactDebrisData> MakeFragmentStack(const Shared<ArtifactFragmentBean>& record);
  static void UpdateCanCompound(ArtifactDebrisData& stack);

  // Look-ups, in the bag's order (artifact_queries.cpp). Contract heroes bring the trial artifacts.
  static ArtifactList GetServerArtifactList(bool isContainsContractHero);
  static int32_t GetServerArtifactIndex(const ArtifactData& data, bool isContainsContractHero);  // or -1
  static int32_t GetServerArtifactIndex(const ArtifactDataInfo& data, bool isContainsContractHero);
  static const List<Shared<ArtifactDebrisData>>& GetArtifactDebrisData();
  static Info GetArtifactByKey(int64_t key);
  static Info GetArtifactOnHero(int64_t herokey);
  static bool HasArtifactInBagByHeroID(int32_t baseHeroID);
  static ArtifactList GetArtifactListByHeroID(int32_t baseHeroID);
  // Those that the hero might put on; empty once he wears one.
  static ArtifactList GetStrongArtifactListByHero(const HeroData& hero);
  static Ptr<const ArtifactTemplateVO> GetArtifactVO(int32_t baseHeroID);
  static int32_t GetArtifactCountByID(int32_t ID);
  static int32_t GetArtifactDebrisCountByID(int32_t id);
  static bool IsFunctionOpenByHero(int64_t heroKey);
  // By how much a spare one outranks what the hero carries.
  static int64_t LeadOfStrongArtifact(int64_t heroKey);

  // Looks by grade
  static int32_t GetShowIconByGrade(int32_t artifactGrade, const ArtifactTemplateVO& row);
  static int32_t GetModelID(int32_t artifactGrade, const ArtifactTemplateVO& row);
  static int32_t GetShowOnHeroModelID(int32_t artifactGrade, const ArtifactTemplateVO& row);
  static int32_t GetNextModelID(int32_t artifactGrade, const ArtifactTemplateVO& row);
  // The grade that players see, which is 1 for a new artifact.
  static int32_t GetArtifactGradeInMode(int32_t grade, const ArtifactDataInfo& artifact);
  static int32_t GetArtifactGradeInMode(int32_t grade, int32_t artifactId);

  struct HeldModel {
    int32_t grade = 0, modelID = -1;
    bool operator==(const HeldModel&) const = default;
  };
  // What an own hero, or one of the player being looked at, holds on the stage. Grade 0 is nothing.
  static HeldModel GetLoadArtifactInfo(int64_t heroKey);

  // Strengthening, which raises one of six properties, and advancing, which raises the grade
  // (artifact_growth.cpp)
  static int32_t GetTotalLevel(const Info& artifactInfo);
  static Ptr<const ArtifactGradeTemplateVO> GetArtifactGradeTemplateVO(int32_t grade);
  static int32_t GetArtifactMaxLvByGrade(int32_t grade);
  static bool CanStrong(int64_t artifactKey);
  static Ptr<const ArtifactFiveLevelTemplateVO> GetFiveLevelVO(int32_t lv, int32_t type);
  static int32_t GetAttrValue(int32_t artifactId, int32_t level, int32_t grade, int32_t prop);
  static bool GetIsStrengthenCrit(int32_t type);  // whether the last strengthening raised this property
  static int32_t GetStrengthenAddExp(const ArtifactData& oldArtifact, const ArtifactData& newArtifact,
                                     int32_t type);
  static int32_t GetCurFiveTypeByIndex(int32_t index);  // -1 outside the last answer's list
  static bool CanUpGrade(int64_t artifactKey);
  // Whether the hero that it is made for has come as far as this advance takes.
  static bool HasHeroFor(const ArtifactTemplateVO& artifact, const ArtifactGradeTemplateVO& step);
  // Unworn copies of this id and grade, other than the artifact `key`.
  static int32_t GetCanBeMaterialArtifactCountByID(int64_t key, int32_t id, int32_t grade);
  static std::vector<int64_t> GetCanBeMaterialArtifactList(int64_t key, int32_t id, int32_t grade);
  static Info GetCanBeMaterialArtifact(int64_t key, int32_t id, int32_t grade);  // the least strengthened
  static Info GetNextGradeInfo(const ArtifactDataInfo& info);
  static std::string GetArtifactSkillDes(const ArtifactTemplateVO& artifactVO, int32_t grade);
  static int32_t ParseSkill(std::string_view skillStr);
  static bool CheckIsInitArtifact(const ArtifactDataInfo& info);

  // Refining, which messages call succinct (artifact_refining.cpp)
  static bool CanLockAtt(const ArtifactData& data, int32_t locked);
  static Ptr<const ArtifactRefineCostTemplateVO> GetArtifactRefineCostTemplateVO(int32_t lockNum);
  // Whether automatic refining is to stop at this property, by what the player wishes for.
  static bool IsWishedFor(const SuccinctPropData& property, std::span<const Shared<SuccinctConf>> wishes);
  static std::string DescribeFoundWishes(const ArtifactDataInfo& info);  // empty: refining goes on
};

}  // namespace game
