#pragma once

#include "data/pantheon/statue.h"

namespace game {

enum class PantheonDataType { PDT_Self, PDT_Other };

struct StatueProbabilityData {
  int32_t iconId;
  std::string_view nameKey;
  int32_t probability;
};

// One owned unit of a part, as the decomposition screen lists it.
struct PantheonPackPartsData {
  Ptr<const statuePartsTemplateVO> GetPartsTemplate() const;
  int32_t GetPartsGrade() const;
  int32_t GetDecomposeNum() const;
  bool operator==(const PantheonPackPartsData& other) const { return identifier == other.identifier; }

  Shared<PartNData> partData;
  int32_t identifier = 0;  // changes with the bag
};

// The player's statues, those of a player whom he inspects, and his bag of parts.
class PantheonDataCenter {
 public:
  using Statues = std::vector<Shared<PantheonStatue>>;
  // What screens choose, and the last answer of each kind.
  struct Screens {
    PantheonDataType crtPDT = PantheonDataType::PDT_Self;  // whose statues the queries mean
    std::vector<PantheonPackPartsData> SelectPartsData;
    bool drawsKnown = false;      // whether the server has told these two
    int32_t freeTenTaken = 0;     // the first ten draws at once are free
    int64_t oneNextFreeTime = 0;  // on the server's clock
    std::vector<Shared<DrawPartNData>> drawPartList;
    Shared<GC_Part_Upstar_Info_Msg> partUpstarData;
    Shared<GC_Part_Uplv_Info_Msg> partUplvData;
    Shared<GC_Statue_Uplv_Info_Msg> sulInfo;
  };
  static Screens& State();
  static void ReturnToOwn() { State().crtPDT = PantheonDataType::PDT_Self; }  // after another player's

  static const Statues& PantheonStatueList();  // by id
  static Shared<PantheonStatue> GetStatue(int32_t statueID);
  static const std::vector<Shared<PartNData>>& StatuePartList();
  static int32_t GetPartCount(int32_t partID);
  static Ptr<const statueLvTemplateVO> GetStatueLvTmpl(int32_t statueID, int32_t lv);

  static std::vector<AttrBlock> TotalAttribute();
  static std::vector<std::string> TotalSkillEffect();
  static std::string GetAllAppendAttrs();  // what parts grant to the heroes of one vocation
  static int64_t TotalFight();
  static int32_t FirstCanLevelUp();  // an index, or -1
  static void JudgePantheonRedPoint();

  // Before and after a part has grown. The increments are points of GetProPoint.
  using Changes = std::vector<PartUpLvBaseAttrBlock>;
  static Changes GetPartUplvSuccessAttrData(int32_t statueId, int32_t partId, int32_t startLv, int32_t endLv);
  static Changes GetPartUpstarSuccessAttrData(int32_t statueId, int32_t partId, int32_t partLv,
                                              int32_t startIncrement, int32_t curIncrement);
  static std::vector<PartUpLvAppendAttrBlock> GetPartUplvUnlockAppendAttrs(int32_t statueId, int32_t partId,
                                                                           int32_t endLv);

  static std::vector<StatueProbabilityData> GetStatueProbabilityData();
  // Empty outside the qualities 1 to 5.
  static std::string GetQualityEffectName(int32_t quality);
  static std::string GetQualityStatueEffect(int32_t quality);
  static std::array<std::string, 2> GetDoubleQualityEffectName(int32_t quality);  // back and front

  static std::vector<PantheonPackPartsData> GetPackPartsDatas();
  static bool IsContain(const PantheonPackPartsData& data);
  static void AddPartsPackData(const PantheonPackPartsData& data);
  static void ClearPartsPackData() { State().SelectPartsData.clear(); }
  static void RemovePartsPackData(const PantheonPackPartsData& data);

  static void InitStatueData(const Shared<GC_Show_Pantheon_Info_Msg>& msg);
  static void UpdateStatueInfo(const Shared<StatueInfoNData>& sinData);
  static void InitPartData(const Shared<GC_Show_Part_Info_Msg>& msg);
};

}  // namespace game
