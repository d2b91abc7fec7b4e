#pragma once

#include <cstdint>
#include <deque>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "data/heroes/hero_data.h"
#include "data/items/item_entry.h"
#include "enums/heroes.h"
#include "net/request_sink.h"
#include "tables/rules/heroes.h"

namespace game {

struct formulaTemplateVO;
struct GC_Update_HeroFate_Info_Msg;
struct HeroHelpInfo;

struct HeroState {
  HeroList heroDataList;
  std::unordered_map<int64_t, Shared<HeroData>> by_key;
  HeroList beforeEightHeroDataLists;
  HeroListSortType CurrySortType = HeroListSortType::SortByNone;
  bool order_stale = false;  // heroes came or changed since the list was sorted by CurrySortType
  HeroDebrisList heroDebrisDataList;
  std::vector<Shared<HeroHelpInfo>> heroHelpList;

  // Marks: set with a request, and used up by the hero list that follows it.
  bool isPlayerStrenthedHero = false;
  int32_t compoundedHeroId = 0;
  int32_t compoundedHeroCount = 0;  // while above 0, new heroes come without a reveal
  int64_t equipmentChangedHeroKey = 0;
  int64_t equipmentChangedHeroKXAtk = 0;
  int64_t advancedHeroHeorKey = 0;
  int64_t awakenHeroKey = 0;
  bool isUpdateWearSkin = false;

  std::vector<int32_t> newGetHeroList;  // while it is not empty, rewards wait in rewardCacheList
  Shared<RewardDataList> rewardCacheList;
  std::vector<Shared<HeroAttributeBean>> newHeroFromBattle;
  std::deque<Shared<HeroAttributeBean>> reveals;  // the first one is on screen, or about to be
  bool reveal_shown = false;

  Shared<FateList> newEnabledFateList;
  std::vector<Shared<HeroSkinInfo>> heroSkinInfolist;
  std::unordered_set<int64_t> waitForPlayHeroArtifact;
  std::optional<std::vector<int64_t>> playedHeroArtifact;  // read from the preferences on first use
};

// The player's heroes and hero fragments, and the rules about them. Queries return null, 0, false or an empty
// list for whatever is missing.
class HeroDataCenter {
 public:
  using Bean = Shared<HeroAttributeBean>;
  using Keys = std::span<const int64_t>;

  static HeroState& State();
  static void Clear();

  // Answers and requests (hero_list.cpp)
  static void OnHeroDetailedListReceived(const GC_HeroDetailedList_Show_Msg& msg);
  static void OnHeroDecomposeListReceived(const GC_HeroDecomposeList_Msg& msg);
  static void OnHeroResetListReceived(const GC_Hero_reset_Msg& msg);
  static void OnHeroSkillDataReceived(const GC_HeroSkill_Show_Msg& msg);
  static void CompoundHero(int32_t debrisId, int64_t debrisKey, int32_t compoundNum);
  static void EatDrug(int64_t key, bool isAutomatic);
  static void OnKeyPutOn(int64_t key);
  static void AddVanceHero(int64_t) {}
  static void OnHeroLock(bool) {}

  // Each sets a mark and returns what removes it again if the request fails:
  //   CG_UpStep_HeroInfo(key, true, HeroDataCenter::ExpectAdvance(key));
  static RequestEnded ExpectEquipmentChange(int64_t heroKey);
  static RequestEnded ExpectAdvance(int64_t heroKey);
  static RequestEnded ExpectAwakening(int64_t heroKey);
  static void OnPanelOpened();
  static void FlushStrenthedHero();

  static void HeroStrengthed();
  static void HeroLevelUped(const Bean& before, const Bean& after);
  static void HeroStarUped(const Bean& before, const Bean& after);
  static void OnHeroAdvanced(const Bean& before, const Bean& after);
  static void OnHeroEquipmentChanged(const Bean& before, const Bean& after, float oldKXAtk);
  static void OnHeroAwakened(const Bean& before, const Bean& after);

  // The effect that unlocks a hero's artifact slot plays once.
  static void CheckIsNewGain(int64_t heroKey);
  static bool IsWaitForPlayArtifactSlotEffect(int64_t heroKey);
  static void AritfactSlotEffectPlayed(int64_t heroKey);

  // Heroes lent for one battle (hero_queries.cpp)
  static void SetHeroHelpList(const Shared<List<Shared<HeroHelpInfo>>>& list);
  static void SetHeroHelpListInWarhighest(const Shared<List<Bean>>& list);
  static const std::vector<Shared<HeroHelpInfo>>& GetHeroHelpList() { return State().heroHelpList; }
  static Shared<HeroHelpInfo> GetHeroHelpInfoByHeroId(int32_t heroId);

  // Owned heroes, in list order
  static const HeroList& GetAllHero() { return State().heroDataList; }
  static HeroList GetHeroData(int32_t Camp = 0, bool includeElite = false);
  static int32_t GetHeroDataCount() { return static_cast<int32_t>(GetAllHero().size()); }
  static int32_t GetHeroListCount() { return GetHeroDataCount(); }
  static int32_t GetHeroBagCuryNum() { return GetHeroDataCount(); }
  static Shared<HeroData> GetHeroDataByKey(int64_t heroKey);
  static Shared<HeroData> GetHeroDataByHeroKey(int64_t heroKey);  // also the heroes of a grid-map run
  static int32_t GetHeroIndexByHeroKey(int64_t heroKey);
  static Shared<HeroData> GetHeroDataByIndex(int32_t index);
  static Shared<HeroData> GetHeroDataByHeroId(int32_t heroId);
  static HeroList GetHerosByHeroId(int32_t heroId);
  static int32_t GetHeroCountByHeroId(int32_t heroId, Keys ignoreKeys = {});
  static HeroList GetHerosByBaseHeroId(int32_t baseHeroId);
  static int32_t GetHeroHeighestStarByHeroBaseID(int32_t baseHeroId);
  static Shared<HeroData> GetHighestStarHeroDataByBaseID(int32_t baseHeroID);
  static HeroList GetHerosByStar(int32_t star);
  static int32_t GetHeroCountByStar(int32_t heroStar, Keys ignoreKeys = {});
  // Camp 0 is any camp. The first stops looking once it has needNum keys.
  static std::vector<int64_t> GetHeroCountByCampAndStar(int32_t heroCamp, int32_t heroStar, int32_t needNum,
                                                        Keys ignoreKeys = {});
  static std::vector<int64_t> GetHeroCountByCampAndAboveStar(int32_t heroCamp, int32_t heroStar,
                                                             int32_t needNum, Keys ignoreKeys = {});
  static HeroList GetAllCompoundDataStarByCamp(int32_t camp, int32_t star);
  static bool HasHeroAboveStarAndIsLegendary(int32_t star);
  static Shared<HeroData> GetContractHeroData();
  static HeroList GetPvPHeroData();
  static ItemInfo::HeroType IsLock(const Shared<HeroData>& hero);

  static int32_t GetHeroStarByHeroId(int32_t heroId);
  static Ptr<const HeroTemplateVO> GetHeroTemplateWhileStarIs(int32_t curryHeroId, int32_t targetStar);
  static std::vector<int32_t> GetReincarnationList(int32_t heroID);
  static bool IsHeroOwned_Reincarnation(int32_t heroID);
  static Ptr<const HeroFragmentTemplateVO> GetHeroFragmentID_Reincarnation(int32_t heroID);

  // Showing a new hero (hero_reveal.cpp). Reveals of gained heroes queue up.
  static void OnHeroCompouned(const Bean& bean);
  static void Show3DHero(const Bean& bean);
  static void OnHeroGainedInBattle(const Bean& bean, Callback<> callbackOnConfirm);
  // True if the rewards are kept until the reveal closes; otherwise the caller shows them.
  static bool HoldRewards(const Shared<RewardDataList>& rewards);

  // Orders (hero_order.cpp). Comparisons return below 0 if the first hero comes first.
  static int32_t Compare(const Shared<HeroData>& a, const Shared<HeroData>& b);
  static int32_t HeroSortFunc(const Shared<HeroData>& a, const Shared<HeroData>& b);
  static int32_t SortHeroByPower(const Shared<HeroData>& a, const Shared<HeroData>& b);
  static int32_t StortHeroByHeroList(const Shared<HeroData>& a, const Shared<HeroData>& b);
  static void SortHeroList();
  static void CalculateHeroSortValue(HeroData& data);
  static int32_t GetSortedHeroIndexByHeroKey(int64_t heroKey, HeroListSortType sortType);
  // The key before (true) or after (false) this one; 0 at either end.
  static int64_t GetSortedPreViewHeroKey(bool lastOrNext, int64_t curryHeroKey, HeroListSortType sortType);
  static int64_t GetPreViewHeroKey(bool lastOrNext, int64_t curryHeroKey);

  // The eight heroes of the highest levels
  static const HeroList& GetBeforeEightHero();
  static Shared<HeroData> GetMaxLevelHero();
  static int32_t GetBeforeEightLastLevel();
  static int32_t IsInBeforeEight(const Shared<HeroData>& hero);  // the position, or -1
  static bool IsInBeforeEight(int64_t key);
  static bool HeroIsUpgrade(int32_t heroLv);
  static int32_t CalculateHeroAttackAddition(const HeroAttributeBean& hero);
  static HeroList GetMemberHeroList();
  static HeroList GetMemberHeroList(const Shared<HeroData>& data);
  static int32_t GetMemberLevelIsReach(int32_t levelLimit);

  // Fragments (hero_fragments.cpp)
  static void OnHeroDebrisListReceived(std::span<const Shared<HeroFragmentMsgBean>> beanList);
  static void OnUpdateDebrisList(const GC_Update_HeroFragment_Info_Msg& msg);
  static void JudgeHeroDebrisCouldCompound(HeroDebrisData& stack);
  static void CalculateHeroDebrisSortValue(HeroDebrisData& stack);
  static void RecalculateDebrisSortValue();
  static void RemoveHeroDebris(int32_t debrisID);
  static void SortHeroDebrisList();
  static int32_t HeroDebrisSortFunc(const Shared<HeroDebrisData>& a, const Shared<HeroDebrisData>& b);
  static const HeroDebrisList& GetHeroDebrisData() { return State().heroDebrisDataList; }
  static int32_t GetHeroDebrisDataCount() { return static_cast<int32_t>(GetHeroDebrisData().size()); }
  static Shared<HeroDebrisData> GetHeroDebrisDataByIndex(int32_t index);
  static Shared<HeroDebrisData> GetHeroDebrisDataByID(int32_t heroId);
  static int32_t GetHeroDebrisCountByID(int32_t id);
  static HeroDebrisList GetCanComposeDebrisData();
  static int32_t GetFisrtCompoundableFramentIndex();

  // Growth (hero_growth.cpp)
  static int32_t GetHeroMaxLevel(int32_t heroID);
  static bool CouldStrength(const Shared<HeroData>& hero);
  static bool CouldLevelUp(const Shared<HeroData>& hero);
  static bool IsMaterialEnough(int32_t itemType, int32_t itemID, int32_t needCount);
  static bool HeroCanSpecialLvUp(int32_t heroLv, int32_t heroStar);
  static Ptr<const heroLimitTemplateVO> GetHeroLvUpLimitTemp(int32_t curryLv, int32_t curryStar);
  static int32_t GetHeroNextStar(int32_t heroStar);
  static bool CouldUpStar(const Shared<HeroData>& hero);
  static bool CheckCanUpStar(const Shared<HeroData>& hero);  // whether it may be spent as material
  static Ptr<const formulaTemplateVO> GetCompoundFormulaTempDataByMainMaterial(int32_t heroId,
                                                                               int32_t heroCamp);
  static Ptr<const formulaTemplateVO> GetUpstarFormulaTempData(int32_t heroId);
  static std::vector<const formulaTemplateVO*> GetAllCompoundDataByCamp(int32_t camp);
  static bool CouldStepUp(const Shared<HeroData>&) { return false; }
  static bool CouldAdvance(const Shared<HeroData>&) { return false; }
  static int32_t GetHeroMaxStep(int32_t heroID);
  static bool CouldAwaken(const Shared<HeroData>& hero);
  static bool CouldAwaken_IsMaterialEnough(int32_t itemId, int32_t& unspecialedHeroCount);
  static int32_t CouldAwaken_GetNonredundantHeroCount(int32_t grade);
  static bool DoesHeroHasAwaken(const HeroTemplateVO& row);
  static bool IsHeroTrained(const Shared<HeroData>& hero);
  static std::string GetHeroStarSPName(int32_t heroStar);
  static std::string GetHeroEmptyStarSPName(int32_t heroStar);

  // Computed values (hero_values.cpp)
  static int32_t GetHeroKXAttack(int32_t heroId, int32_t heroStep, int32_t heroLv, int64_t heroKey,
                                 bool isModuleAddtion);
  static HeroAttributes GetHeroAttrs(int32_t heroId, int32_t heroStar, int32_t heroLv);
  static int64_t GetHeroPower(const Shared<HeroStaticData>& data);
  static Shared<HeroStaticData> MakeHeroStaticShowData(int32_t heroId, int32_t heroLv);
  static bool IsHeightStarUnLock(EmGrowUpNewStarOpenType openType, int32_t heroStar);
  static int32_t GetHeightStarHeroUnLockVal(int32_t heroStar, EmGrowUpNewStarOpenType openType);

  // Skills (hero_skills.cpp). Slots 1 to 3 are the PvE skills, 4 to 7 the PvP skills.
  struct OpenedSkill {
    int32_t openSkillId = 0;
    int32_t openSkillIndex = 0;  // 1 to 3 within its kind
    int32_t pvx = 0;             // 1 PvE, 2 PvP
  };
  static bool GetHeroSkillIsOpen(int32_t heroId, int32_t stepLv, int32_t heroLv, int32_t skillIndex);
  static int32_t GetSkillOpenLv(int32_t heroId, int32_t skillIndex);
  static int32_t GetSkillIDByHeroLv(int32_t skillId, int32_t heroLv);
  // The skill that follows, if it changes at exactly this level.
  static std::optional<int32_t> GetNextLvCanOpenSkill(int32_t curryLv, int32_t skillId);
  static int32_t GetLvUpSkillID(int32_t curryLv, int32_t skillId);
  static OpenedSkill GetHeroDifOpenSkill(int32_t heroId, int32_t heroLv);
  static int32_t GetSkillIDBeforLvUp(int32_t heroId, int32_t skillId);
  static int32_t GetHeroPvpSkill4IdByHeroId(int32_t heroId);

  // Skins on heroes (hero_skins.cpp)
  static void RefreshHeroSkinInfoList(const Shared<HeroData>& hero);
  static void OnReceiveHeroSkinListData(const GC_Show_Skin_Data_Msg& msg);
  static void OnReceiveHeroWearSkinData(const GC_Wear_Skin_Msg& msg);
  static Shared<HeroSkinInfo> GetWearHeroSkin();
  static int32_t GetWearHeroSkinIndex();
  static int32_t GetHeroModel(const Shared<HeroData>& hero);
  static int32_t GetHeroModel(const HeroTemplateVO& row, const HeroAttributeBean& record);
  static Ptr<const skinTemplateVO> GetSkinTemplateVOBySkinList(std::span<const Shared<HeroSkin>> skinList);

  // Fates and the handbook (hero_fates.cpp)
  static void OnHeroFateDataReceived(const GC_Update_HeroFate_Info_Msg& msg);
  static bool IsFateHeroInFormation(const StoryTemplateVO& story);
  static FateList GetFateDatList(const Shared<HeroData>& hero);
  static bool HasGotAFate(std::string_view fateId, std::span<const std::string_view> fateIdList);
  static std::string GetFateAttributeName(int32_t att);
  static bool IsEquimentHasFateWithHero(int32_t heroID, int32_t equipmentID);
  static HeroList GetEquipmentsFatedHeros(int32_t /*equipmentID*/) { return {}; }
  static std::vector<int32_t> GetHeroStoryList(int32_t heroID);
  static bool CheckHeroIsUnLocked(int32_t heroId);
  static std::vector<const heroCollectTemplateVO*> GetAllHandBookHeroTempListByCamp(int32_t camp);

  // What a hero wears (hero_gear.cpp). The gains are null for an unknown hero.
  static Shared<RewardDataList> GetHeroResetGain(int64_t heroKey);
  static Shared<RewardDataList> GetHeroResetGainWithRebirth(int64_t heroKey);
  static bool ChechHeroEquipMentRedPoint(int64_t key);
  static bool HasStrongArtifact(int64_t heroKey);
  static int32_t GetTotalLv(const ArtifactData& artifact);
};

}  // namespace game
