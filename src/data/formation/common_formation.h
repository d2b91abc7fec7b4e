#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/shared.h"

namespace game {

struct ArenaEmbattleInfo;
struct AuroraTemplateVO;
struct HeroData;

// The saved hero teams, one for each game mode. A formation is its hero keys in slot order.
class CommonFormation {
 public:
  using Tag = std::string_view;
  using Keys = std::vector<int64_t>;
  static constexpr int64_t kEmptySlot = -10000000000;

  static constexpr Tag HangUpFormationTag = "HangUpDataCenter";
  static constexpr Tag BattleFormationTag = "NormalBattle";
  static constexpr Tag PVPFormaionTag_NormalPVP = "NormalPVP";
  static constexpr Tag PVPFormaionTag_Arena = "PVPFormaionTag_Arena";
  static constexpr Tag PVPFormaionTag_Mineral = "PVPFormaionTag_Mineral";
  static constexpr Tag PVPFormationTag_ArenaNew = "ArenaNewPVP";
  static constexpr Tag DailyInstanceTag = "DailyInstanceTag";
  static constexpr Tag PVPClimbTowerTag = "ClimbTowerTag";
  static constexpr Tag ClubBossFormationTag = "ClubBossFormationTag";
  static constexpr Tag WorldBossFormationTag = "WorldBossFormationTag";
  static constexpr Tag EliteCopyFormationTarget = "EliteCopyFormation";
  static constexpr Tag DoubleTowerFirstTeamTag = "DoubleTowerFirstTeamTag";
  static constexpr Tag DoubleTowerSecondTeamTag = "DoubleTowerSecondTeamTag";
  static constexpr Tag PVPFormationTag_MineralDefense = "PVPFormationTag_MineralDefense";
  static constexpr Tag PVPFormationTag_ArenaNewDefense = "ArenaNewPVPDefense";
  static constexpr Tag AllStarFormationTag = "AllStarFormationTag";
  static constexpr Tag CrossServAllStarFormationTag = "CSAllStarFormationTag";
  static constexpr Tag CrossArenaDefenceFormationTag_1 = "CrossArenaDefenceFormationTag_1";
  static constexpr Tag CrossArenaDefenceFormationTag_2 = "CrossArenaDefenceFormationTag_2";
  static constexpr Tag CrossArenaDefenceFormationTag_3 = "CrossArenaDefenceFormationTag_3";
  static constexpr Tag CrossArenaFightFormationTag_1 = "CrossArenaFightFormationTag_1";
  static constexpr Tag CrossArenaFightFormationTag_2 = "CrossArenaFightFormationTag_2";
  static constexpr Tag CrossArenaFightFormationTag_3 = "CrossArenaFightFormationTag_3";
  static constexpr Tag CrossAllianceDefenceFormationTag_1 = "CrossAllianceDefenceFormationTag_1";
  static constexpr Tag CrossAllianceDefenceFormationTag_2 = "CrossAllianceDefenceFormationTag_2";
  static constexpr Tag CrossAllianceDefenceFormationTag_3 = "CrossAllianceDefenceFormationTag_3";
  static constexpr Tag CrossAllianceFightFormationTag_1 = "CrossAllianceFightFormationTag_1";
  static constexpr Tag PlaneWarFightFormationTag = "PlaneWarFightFormationTag";
  static constexpr Tag PVPFormaionTag_EliteCopy = "PVPFormaionTag_EliteCopy";

  static int32_t ConvertTag(Tag tag);    // the server's battle type; 0 if it has none
  static Tag ConvertType(int32_t type);  // empty for a type that the server does not send
  static bool IsPvpFormation(Tag tag);

  enum class SentBy { This, ItsMode };  // some modes send their formations with requests of their own
  // Stores the formation, and sends it unless its mode does.
  static void SaveFormation(Tag tag, std::span<const int64_t> heroKeys, SentBy sender = SentBy::This);
  static void Receive(int32_t formationType, std::span<const int64_t> heroKeys);
  static void ClearFormation(Tag tag);
  static void LeaveAll(int64_t heroKey);  // a hero who is gone leaves the places empty

  // Some modes fall back to the campaign's formation. Sets totalPower() and highestPower().
  static std::optional<Keys> LoadFormation(Tag tag);
  // Exactly this tag's formation.
  static std::optional<Keys> Load(Tag tag);
  static const Keys& GetFormation(Tag tag);  // empty if there is none
  static int32_t GetFormationNum(Tag tag);
  static Shared<HeroData> GetFormationFirstHeroData(Tag tag);
  static int32_t FormationHaveHeroNum(std::span<const int64_t> formation);

  // Of the formation last saved, loaded or updated.
  static int64_t totalPower();
  static int64_t highestPower();
  // As recorded at the last save or receipt; the empty tag gives the role's highest.
  static int64_t GetFormationPower(Tag tag);
  // Computes totalPower() anew. The recorded power only rises, once it is above the role's highest.
  static void UpdateFormationPower(Tag tag);

  static bool IsInDefFormationByTarget(Tag target, int64_t heroKey);
  static bool IsInAnyTeam(int64_t heroKey);  // of all modes, but not among those who only rest at the camp

  // Computes the halo of the own (`self`) or the opposing team; the next three read that result.
  static Ptr<const AuroraTemplateVO> CheckHaloEffectID(std::span<const int32_t> heroTempIDs, bool self);
  static int32_t GetAuroraID(bool self);
  static int32_t GetAuroraDarkNum(bool self);
  static std::string GetAuroraIcon(bool self);
};

namespace MUtils {
// One record with index 0 for each key that names a hero.
std::vector<Shared<ArenaEmbattleInfo>> MakeXYInfoToArenaEmbattleInfo(std::span<const int64_t> keysList);
}  // namespace MUtils

}  // namespace game
