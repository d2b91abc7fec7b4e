#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/shared.h"
#include "tables/groups.h"

namespace game {

struct ActivityExchangeTemplateVO;
struct advanceTemplateVO;
struct AllStarConstantTemplateVO;
struct AttributeBonusTemplateVO;
struct BattleLevelInfoVO;
struct BattleNormalSetVO;
struct BattleResetTemplateVO;
struct BattleSpoilsTemplateVO;
struct ClubFeeTemplateVO;
struct ClubGeneralTemplateVO;
struct ClubTemplateVO;
struct coinTemplateVO;
struct constantTemplateVO;
struct EndlessDekaronTemplateVO;
struct EquipTemplateVO;
struct giftTemplateVO;
struct GMTemplateVO;
struct GotoTemplateVO;
struct GrowupStarTemplateVO;
struct HaremTemplateVO;
struct heroExpTemplateVO;
struct HeroFragmentTemplateVO;
struct HeroTemplateVO;
struct ImageResData;
struct ItemLibraryTemplateVO;
struct ItemTemplateVO;
struct mineTemplateVO;
struct MonsterTemplateVO;
struct MysticalTemplateVO;
struct NewFunctionTemplateVO;
struct OrnamentsRefineTemplateVO;
struct OrnamentsUpTemplateVO;
struct PlayerExpTemplateVO;
struct produceTemplateVO;
struct PromotionadditionTemplateVO;
struct PromotionTemplateVO;
struct RefineTemplateVO;
struct SceneInteractiveTemplateVO;
struct SkillTemplateVO;
struct SuitTemplateVO;
struct TaskTemplateVO;
struct TextureData;
struct TreasureTemplateVO;
struct VipPrivilegeTemplateVO;
struct VipTemplateVO;
struct WaveDialogueTemplateVO;

// The assets of the table package, in its order.
class TableSource {
 public:
  struct Asset {
    std::string name;
    std::optional<std::string> bytes;  // null: the asset is no text
  };
  virtual ~TableSource() = default;
  virtual size_t Count() const = 0;
  virtual Asset Get(size_t index) = 0;
};

// One load of one table. Scripts have their own and register them while assets are read.
class StaticDataCenterBase : public Record {
 public:
  virtual void Clear() { LogInfo("StaticDataCenterBase is initialized."); }
  virtual void Init() { LogInfo("StaticDataCenterBase is initialized."); }
};

// Where scripts register the tables that they read themselves.
struct StaticDataCenterMgr {
  static void AddDataCenterIntoList(Shared<StaticDataCenterBase> center);
};

// The picture that a widget shows for an image id.
struct UISkinInfo {
  int32_t imageID = 0;
  std::string atlasName, spriteName, assetPath;
};

// Loading the tables, and the look-ups that everybody shares. Most tables are also asked directly, as in
// HeroTemplateVODataCenter::GetTemplateVO(id, true).
class StaticDataCenter {
 public:
  enum class LoadState {
    None,
    Running,
    Complete,
    Incomplete,  // through, but FailedTables() keep the rows of an earlier load or have none
    Unusable,    // the game cannot run with this package
  };

  // Starts a load, which goes on with each LoadStep(). Tables answer from their old rows until it gets to
  // them.
  static void InitDataMap(std::unique_ptr<TableSource> assets);
  static void LoadStep();  // one frame's share
  static LoadState State();
  static bool IsLoadComplete() { return State() == LoadState::Complete || State() == LoadState::Incomplete; }
  static const std::vector<std::string>& FailedTables();

  // The settings of the game, from the last load.
  static Ptr<const constantTemplateVO> GetConstVO();
  static Ptr<const ClubGeneralTemplateVO> GetClubConstVO();
  static Ptr<const AllStarConstantTemplateVO> GetAllStarVO();
  static int32_t maxFormationSize();
  static int32_t pvpBattleHeroSize();
  static float GetPercent(int32_t chance);   // a share
  static float GetTime(int32_t time);        // seconds
  static float GetFrameTime(int32_t frame);  // seconds
  static std::vector<float> GetFrameTime(std::span<const int32_t> frames);
  // Tables and fights count mana in ten-thousandths, players see whole points.
  static int32_t GetMana(int32_t mana) { return mana / 10000; }
  static int32_t GetMana10000(int32_t mana) { return mana * 10000; }

  // One row by its id; a miss is logged.
  static Ptr<const BattleNormalSetVO> GetBattleNormalTemplate(int32_t wave);
  static Ptr<const MonsterTemplateVO> GetMonsterTemplate(int32_t id);
  static Ptr<const HeroTemplateVO> GetHeroTemplate(int32_t id);
  static Ptr<const HeroFragmentTemplateVO> GetHeroFragmentTemplate(int32_t id);
  static Ptr<const BattleLevelInfoVO> GetBattleLevelInfoTemplate(int32_t id);
  static Ptr<const BattleSpoilsTemplateVO> GetBattleSpoilsTemplate(int32_t id);
  static Ptr<const SceneInteractiveTemplateVO> GetSceneInteractiveTemplate(int32_t id);
  static Ptr<const SkillTemplateVO> GetSkillTemplate(int32_t id);
  static Ptr<const TaskTemplateVO> GetTaskTemplateVO(int32_t id);
  static Ptr<const EquipTemplateVO> GetEquipTemplateVO(int32_t id);
  static Ptr<const ItemTemplateVO> GetItemTemplateVO(int32_t id);
  static Ptr<const GrowupStarTemplateVO> GetGrowupskillTemplateVO(int32_t id);
  static Ptr<const PlayerExpTemplateVO> GetPlayerExpTemplateVO(int32_t level);
  static Ptr<const heroExpTemplateVO> GetHeroExpTemplateVO(int32_t level);
  static Ptr<const GotoTemplateVO> GetGoToTemplateVO(int32_t id);
  static Ptr<const giftTemplateVO> GetGifTemplateVO(int32_t id);
  static Ptr<const EndlessDekaronTemplateVO> GetEndlessDekaronTemplate(int32_t id);
  static Ptr<const coinTemplateVO> GetCoinTemplate(int32_t id);
  static Ptr<const AttributeBonusTemplateVO> GetAttributeBonusTemplate(int32_t id);
  static Ptr<const MysticalTemplateVO> GetMysticalTemplate(int32_t id);
  static Ptr<const TreasureTemplateVO> GetTreasureTemplate(int32_t id);
  static Ptr<const ClubTemplateVO> GetClubTemplate(int32_t id);

  // The first row in file order that fits, or null.
  static Ptr<const OrnamentsRefineTemplateVO> GetOrnamentsRefineTemplateVO(int32_t ornament, int32_t level);
  static Ptr<const advanceTemplateVO> GetAdvanceTemplateVO(int32_t equip, int32_t grade);
  static Ptr<const RefineTemplateVO> GetRefineTemplateData(int32_t grade, int32_t level);
  static Ptr<const OrnamentsUpTemplateVO> GetOrnamentsUpTemplateData(int32_t grade, int32_t level);
  static Ptr<const SuitTemplateVO> GetSuitTempByEquipID(int32_t equip);
  static Ptr<const PromotionTemplateVO> GetPromotionTempVOByGradeAndStage(int32_t equip_type, int32_t stage,
                                                                          int32_t is_gold);
  static Ptr<const PromotionadditionTemplateVO> GetPromotionAddVOByEqupId(int32_t equip, int32_t stage);
  static Ptr<const BattleResetTemplateVO> GetBattleResetTemplate(int32_t type, int32_t times);
  static Ptr<const mineTemplateVO> GetMineDataByID(int32_t id);
  static Ptr<const produceTemplateVO> GetProduceDataByID(int32_t id);
  static Ptr<const VipPrivilegeTemplateVO> GetVipPrivilegeTemplateVOByVipLv(int32_t level);

  // All rows that fit, in file order.
  template <class Row>
  using RowList = std::vector<const Row*>;
  static RowList<mineTemplateVO> GetMineDataByPageAndArea(int32_t page, int32_t area);  // sorted by id
  static RowList<ItemLibraryTemplateVO> GetItemLibraryTemplateVOList(int32_t library);
  static RowList<ClubFeeTemplateVO> GetClubFeeTemplateVOByType(int32_t type);

  // Waves of a level other than nightmare ones; elite and nightmare waves of a chapter. In file order.
  static std::span<const int32_t> GetBattleNormalsInLevel(int32_t level);
  static std::span<const int32_t> GetBattleSpecialsInChapter(int32_t chapter);
  static std::span<const int32_t> GetBattleNightmaresInChapter(int32_t chapter);

  // The role level that opens a hero's post in the current fight's level; 0 if it is open.
  static int32_t TowerLockedUntil(int32_t tower);
  static int32_t GetRandomCardIDByWeight();                     // one of CardTemplateVO; 0 if it is empty
  static Ptr<const ImageResData> GetIconImageData(int32_t id);  // the one of the current language
  static Ptr<const TextureData> GetTextureData(int32_t id);     // likewise
  static int32_t GetMinePageCount(int32_t area);
  static Ptr<const VipTemplateVO> GetNextVipWithIcon(int32_t level);
  // The next VIP level that allows more plays of the betting game; null if none does.
  static Ptr<const VipPrivilegeTemplateVO> GetNextVipWithMoreBets(int32_t level);

  // What opens next from this role level on, at most `count`, by level. Skills of harem heroes open, too, but
  // have no rows of their own: theirs are put together here.
  static std::vector<NewFunctionTemplateVO> GetNewFunctionOpenData(int32_t level, int32_t count);

  // The club dungeon's rewards of a level: for the most power, for a win, for passing.
  using LevelRewards = std::array<std::vector<Reward>, 3>;
  static LevelRewards GetOneLevelRewardData(int32_t level);

  // Which sprite the widgets show for an image id, from the text of uiskin.json. A broken text changes
  // nothing.
  static void LoadUISkinInfoDone(std::string_view text);
  static Ptr<const UISkinInfo> GetUISkinInfo(int32_t image);
};

}  // namespace game
