#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "data/heroes/hero_data.h"
#include "protocol/arena.h"
#include "protocol/ladder_match.h"
#include "protocol/system.h"

namespace game {

struct GC_Other_Role_Data_Msg;
struct GC_Requset_Hero_Data_Msg;

// The screen of another player's line-up, through its ScreenSlot.
class OthersFormationScreen {
 public:
  virtual ~OthersFormationScreen() = default;
  virtual void OnOnOthersHeroDataReceived(const Shared<HeroData>&) {}
  virtual void OnOthersEquimentOrnamentReceived() {}
  virtual bool IsInSight() { return true; }
};

// Where a line-up comes from. The server has details only of the first two.
enum class InspectedAs { Role, LadderMatch, AllStarChampion, AllStarEightStrong, Imperial };

// The one player whose line-up is shown.
struct InspectedPlayer {
  using Equipment = Shared<List<Shared<HeroEquipInfo>>>;

  InspectedAs as = InspectedAs::Role;
  bool isAutomaton = false;  // whose name is a text's key
  Shared<ArenaInfo> othersInfo;
  Shared<LadderInfo> lmOthersInfo;
  HeroList othersHeroDataList;
  std::vector<Shared<ArenaEmbattleInfo>> othersFomation;  // by position; an unused slot has key 0
  std::vector<int64_t> requiredHeroDatas;                 // the heroes whose details have been asked for
  std::vector<Shared<GC_Get_Equipment_Ornaments_Msg>> othersEquipmentOrnamentDataList;
  std::map<int64_t, Equipment> lmOthersEquipmentDatas;

  bool isLadderMatch() const { return as == InspectedAs::LadderMatch; }
  bool isAllStarChampion() const { return as == InspectedAs::AllStarChampion; }
  bool isAllStarEightStrong() const { return as == InspectedAs::AllStarEightStrong; }
  bool isImperial() const { return as == InspectedAs::Imperial; }
};

// What the player sees of other players: line-ups, profiles and single heroes.
class OtherPlayerDataCenter {
 public:
  static InspectedPlayer& Inspected();
  static void ResetOthersInfo() { Inspected() = {}; }
  static void RemoveAllData() { ResetOthersInfo(); }

  // The answer opens the line-up's screen.
  static void RequireOtherPlayInfo(int64_t roleKey, bool is_automaton = false);
  static void RequireOtherPlayInfoInLadderMatch(int64_t roleKey, int32_t serverID);
  static void RequireImperialOtherPlayInfo(int64_t roleKey);  // the caller provides the line-up
  static void OnOthersRoleInfoReceived(const GC_Show_RoleHero_Msg& msg, bool opens = true);
  static void OnLadderMatchOthersRoleInfoReceived(const Shared<GC_Show_Ladder_HeroInfo_Msg>& msg);
  static void OnOthersHeroAttributeDataReceived(const Shared<GC_Select_RoleHero_Msg>& msg);
  static void OnOthersEquipmentAndOrnamentsReceived(const Shared<GC_Get_Equipment_Ornaments_Msg>& msg);
  static Shared<HeroData> GetOthersHeroData(int64_t heroKey);
  static void AskForOthersHeroDetails(int64_t heroKey);  // once for each hero
  static InspectedPlayer::Equipment GetOthersEquipmentOrnamentData(int64_t heroKey);

  // Profiles are published as OtherPlayerDetailData; each is asked for once a login.
  static int32_t lastOtherFormationType();
  static void RequestOtherRole(int64_t roleKey, int32_t infoType);
  static void ReceiveOtherRole(const Shared<GC_Other_Role_Data_Msg>& msg);
  // Those that came with a chat message.
  static void RequestOtherRoleFromSDK(int64_t roleKey, int32_t infoType);
  static void ReceiveOtherRoleFromSDK(const Shared<GC_Other_Role_Data_Msg>& msg);

  // Heroes are published as OtherPlayerHeroData: a known one at once, and again if it was stale.
  static void RequestOtherRoleHero(int64_t roleKey, int64_t heroKey);
  static void ReceiveOtherRoleHero(const Shared<GC_Requset_Hero_Data_Msg>& msg);
  // In what the answer tells of him, or in what was last told of him.
  static void Dress(HeroData& hero, const GC_Requset_Hero_Data_Msg& worn);
  static void DressAsKnown(HeroData& hero);
};

}  // namespace game
