/*
 * Mirrors the state of an alliance's dungeon: its castles, the heroes that members lend to them,
 * the rankings and the battle's status. Requests leave through one helper that needs an alliance,
 * and the server's messages update the state and then publish an event for the screens. The heroes
 * are kept in one table by their owner's key, and the sorted lists of each castle are derived from
 * it. Those lists are rebuilt when the table's version has moved, so whatever changes a hero's
 * presence or place has to bump it.
 */
#include "data/club/club_battle_data_center.h"

#include <algorithm>
#include <unordered_map>

#include "core/kx_debug.h"
#include "core/lifetime.h"
#include "data/campaign/war_end.h"
#include "data/club/club_data_center.h"
#include "data/club/club_screens.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"
#include "data_types/CLUB_BATTLE_ALL_INSPIRE.h"
#include "data_types/CLUB_BATTLE_BUY_CHALLENGE.h"
#include "data_types/CLUB_BATTLE_CLUB_RANK.h"
#include "data_types/CLUB_BATTLE_ENTER.h"
#include "data_types/CLUB_BATTLE_HERO_IN.h"
#include "data_types/CLUB_BATTLE_HERO_UPDATE.h"
#include "data_types/CLUB_BATTLE_MY_HERO.h"
#include "data_types/CLUB_BATTLE_MY_INSPIRE.h"
#include "data_types/CLUB_BATTLE_PVP_RANK.h"
#include "data_types/CLUB_BATTLE_SEL_LEVEL.h"
#include "data_types/CLUB_BATTLE_STATUS.h"
#include "data_types/ClubBattleFirstKill.h"
#include "enums/game_flow.h"
#include "framework/ui_context.h"
#include "panels/ClubFBSelectedLevelPanel.h"
#include "panels/ClubFbResultPanel.h"
#include "protocol/answers.h"
#include "protocol/war.h"
#include "shell/game_state.h"

namespace game {
namespace {

using Dungeon = ClubBattleDataCenter;
using HelpersByCastle = std::unordered_map<int32_t, Dungeon::Helpers>;

struct LentHero {
  Shared<ClubHeroHelpInfo> info;
  uint64_t arrival = 0;  // at its castle; orders heroes of equal power
};

struct DungeonState : ClubBattleState {
  // One hero for each member, by his role key. An entry may be a placeholder without details until
  // the server sends the hero.
  std::unordered_map<int64_t, LentHero> heroHelpInfoDict;
  // Tells castleHeroDict when its lists are out of date.
  Version helpers_version;
  // Grows with each arrival and is not reset when the heroes are cleared, so a later arrival has
  // the higher number throughout a login.
  uint64_t arrivals = 0;
  Derived<HelpersByCastle> castleHeroDict;
  Shared<GC_War_End_Msg> warEndMsg;
};
PerLogin<DungeonState> dungeon;

// Sorts all heroes once and then deals them out in that order, which leaves each castle's list
// sorted as well.
HelpersByCastle GroupByCastle() {
  std::vector<LentHero> heroes;
  for (const auto& [key, hero] : dungeon->heroHelpInfoDict) heroes.push_back(hero);
  std::ranges::sort(heroes, std::greater(), [](const LentHero& hero) {
    // Greater keys come first, so the arrival is complemented to put the earlier hero ahead: of
    // two with equal power, arrival 3 precedes arrival 5 because ~3 is greater than ~5. A hero
    // without details counts as power 0.
    return std::pair(hero.info->heroDetailed ? hero.info->heroDetailed->fightPower : 0, ~hero.arrival);
  });
  HelpersByCastle castles;
  for (const LentHero& hero : heroes) {
    // A negative id stands for no castle, and such a hero appears in no list.
    if (hero.info->castleId >= 0) castles[hero.info->castleId].push_back(hero.info);
  }
  return castles;
}

// By the last digit of a castle's id, which counts from 1.
int32_t SlotOf(int32_t castleId) { return castleId % 10 - 1; }

bool IsOwnKey(int64_t roleKey) { return roleKey == RoleDataCenter::Info().roleKey; }

// The one way in which a listed hero's place changes.
void ChangeCastle(int64_t roleKey, int32_t castleId, int32_t isComplete) {
  // The entry must exist already, since at() throws for an unknown key. The callers create it
  // first.
  LentHero& hero = dungeon->heroHelpInfoDict.at(roleKey);
  // A change of completion alone keeps the arrival, so the hero does not fall behind others of
  // equal power in the same castle.
  if (hero.info->castleId != castleId) hero.arrival = ++dungeon->arrivals;
  hero.info->castleId = castleId;
  hero.info->isComplete = isComplete;
  dungeon->helpers_version.Bump();
  // The player's own place and result are also kept as separate fields, which have to follow his
  // record.
  if (!IsOwnKey(roleKey)) return;
  dungeon->myCastleId = castleId;
  dungeon->isMyBattlePassed = isComplete == Dungeon::BATTLE_PASSED;
}

// Asks for the hero of a member who is new to the table.
Shared<ClubHeroHelpInfo> MentionedHelper(int64_t roleKey) {
  // The lookup must precede the creation, which would make every member look known. As the
  // placeholder stays in the table, further mentions send no second request.
  if (!Dungeon::GetHeroInfo(roleKey)) Dungeon::RequestHeroInfo(roleKey);
  return Dungeon::CreateHeroHelpInfo(roleKey);
}

template <class Sender, class... Fields>
void AskDungeon(Sender sender, bool needWait, Fields... fields) {
  // Outside an alliance nothing is sent. Otherwise the shortened alliance id goes first, then the
  // request's own fields, then whether to wait, and an empty callback.
  const int64_t club_id = RoleDataCenter::Info().clubId;
  if (club_id > 0) sender(ShortClubId(club_id), fields..., needWait, {});
}

void GC_Club_Help_Hero(const Shared<GC_Club_Help_Hero_Msg>& msg) {
  Dungeon::ReceiveMyHeroInfo(msg->clubHeroHelpInfo);
}
void GC_Club_Help_Hero_Delete(const Shared<GC_Club_Help_Hero_Delete_Msg>& msg) {
  Dungeon::ReceiveHeroDelete(msg->rolekey);
}
void GC_Club_Battle_Status(const Shared<GC_Club_Battle_Status_Msg>& msg) {
  Dungeon::ReceiveBattleStatus(msg->status);
}

const AnswerHandlers kDungeonHandlers{Dungeon::ReceiveEnterBattle,     Dungeon::ReceivePvpRank,
                                      Dungeon::ReceiveBuyChallenge,    Dungeon::ReceiveLevelInfo,
                                      Dungeon::ReceiveBattleMyInspire, Dungeon::ReceiveBattleInspire,
                                      Dungeon::ReceiveAllHeroInfo,     GC_Club_Help_Hero,
                                      Dungeon::ReceiveHeroUpdate,      GC_Club_Help_Hero_Delete,
                                      GC_Club_Battle_Status,           Dungeon::ReceiveBattleRank,
                                      Dungeon::ReceiveBattleHeroIn,    Dungeon::ReceiveBattleChallenge,
                                      Dungeon::ReceiveFirstKill};

// Brings the end of a war to this class in these four game states.
const WarEndRoute kDungeonRoute({GameState::GS_CLUB, GameState::GS_CLUB_BATTLE, GameState::GS_CLUB_PVE,
                                 GameState::GS_CLUB_PVP},
                                Dungeon::ReceiveWarEnd);

}  // namespace

ClubBattleState& ClubBattleDataCenter::State() { return *dungeon; }
Shared<GC_War_End_Msg>& ClubBattleDataCenter::warEndMsg() { return dungeon->warEndMsg; }

// Returning the status to its initial value also makes the next one from the server count as the
// first, which ReceiveBattleStatus does not publish. The levels, the first kill and the last war's
// result are left as they are.
void ClubBattleDataCenter::RemoveAllData() {
  dungeon->castleCount = 0;
  dungeon->clubCastleInfos = {};
  dungeon->clubBattleRankInfoList.clear();
  dungeon->clubBattleStatus = CLUB_BATTLE_STATUS_INIT;
  ClearHelpHero();
}

void ClubBattleDataCenter::ClearHelpHero() {
  dungeon->myCastleId = kNoCastle;
  dungeon->myInspireCount = 0;
  dungeon->isMyBattlePassed = false;
  dungeon->heroHelpInfoDict.clear();
  // Without this, the derived lists would go on showing the removed heroes.
  dungeon->helpers_version.Bump();
}

Shared<ClubCastleInfo> ClubBattleDataCenter::GetCastleInfo(int32_t castleId) {
  // Slots without a castle are null, so each is checked before its id is read.
  const auto castle = FirstWhere(dungeon->clubCastleInfos,
                                 [castleId](const auto& each) { return each && each->castleId == castleId; });
  if (!castle) KXDebug::LogPVE(Join("GetCastleInfo not find CastleID=", castleId));
  return castle;
}

// Walks around the slots in either direction, skipping empty ones, and returns the given castle if
// there is no other.
int32_t ClubBattleDataCenter::GetNextCastle(int32_t castleId, bool revert) {
  int32_t slot = SlotOf(castleId);
  for (int32_t step = 1; step < kCastleSlots; ++step) {
    // Going back adds one less than the number of slots instead of subtracting 1, so the remainder
    // never turns negative: from slot 0 the walk reaches the last slot.
    slot = (slot + (revert ? kCastleSlots - 1 : 1)) % kCastleSlots;
    if (const auto castle = EntryAt(dungeon->clubCastleInfos, slot)) return castle->castleId;
  }
  return castleId;
}

const Dungeon::Helpers& ClubBattleDataCenter::GetCastleHeroList(int32_t castleId) {
  // The method returns a reference, so an empty castle needs a list that outlives the call.
  static const Helpers kNobody;
  // Regroups the heroes if the version has changed since the last call. The reference returned
  // below points into this result, so don't keep it across a change of the heroes.
  const HelpersByCastle& castles = dungeon->castleHeroDict.Get(GroupByCastle, dungeon->helpers_version);
  // kNoCastle as the argument asks for the player's own castle.
  const auto found = castles.find(castleId == kNoCastle ? dungeon->myCastleId : castleId);
  return found == castles.end() ? kNobody : found->second;
}

int32_t ClubBattleDataCenter::GetHeroHelpNumber(int32_t castleId) {
  return static_cast<int32_t>(GetCastleHeroList(castleId).size());
}

// Counts the heroes of the castle whose battle is passed; kNoCastle means the player's own castle
// here too.
int32_t ClubBattleDataCenter::GetHeroPassNumber(int32_t castleId) {
  return static_cast<int32_t>(std::ranges::count_if(
      GetCastleHeroList(castleId), [](const auto& hero) { return hero->isComplete == BATTLE_PASSED; }));
}

Shared<ClubHeroHelpInfo> ClubBattleDataCenter::GetHeroInfo(int64_t roleKey) {
  const auto found = dungeon->heroHelpInfoDict.find(roleKey);
  return found == dungeon->heroHelpInfoDict.end() ? nullptr : found->second.info;
}

std::string ClubBattleDataCenter::GetHeroRoleName(int64_t roleKey) {
  const auto info = GetHeroInfo(roleKey);
  return info ? info->roleName : "Error";
}

Shared<ClubHeroHelpInfo> ClubBattleDataCenter::CreateHeroHelpInfo(int64_t roleKey) {
  // The index operator adds an entry if there is none. A record that already exists is returned as
  // it is, so this can be called for known members too.
  Shared<ClubHeroHelpInfo>& info = dungeon->heroHelpInfoDict[roleKey].info;
  if (info) return info;
  info = MakeShared<ClubHeroHelpInfo>();
  info->rolekey = roleKey;
  info->castleId = kNoCastle;
  info->heroDetailed = nullptr;
  return info;
}

// The placements belong to the castle the player's hero is in, and without one they are dropped. A
// fresh copy is stored, so a list handed out earlier does not change.
void ClubBattleDataCenter::SavePvpHerosInList(const Placements& newList) {
  if (const auto castle = GetMyCastleInfo()) castle->heroXYInfoPvpList = MakeShared<Placements>(newList);
}

Shared<Dungeon::Placements> ClubBattleDataCenter::GetPvpHerosInList() {
  const auto castle = GetMyCastleInfo();
  return castle ? castle->heroXYInfoPvpList : nullptr;
}

void ClubBattleDataCenter::SetMyCastlePveHero(const Placements& infoList) {
  const auto castle = GetMyCastleInfo();
  if (!castle) return;
  // The castle is updated right away, without waiting for an answer to the request below.
  castle->heroXYInfoPveList = MakeShared<Placements>(infoList);
  AskDungeon(ClubBattleCGMessage::CG_Club_Battle_Pve_HeroIn, false, castle->castleId, infoList);
}

void ClubBattleDataCenter::ShowOneLevelReward(int32_t levelID) {
  const auto loading = UIPanelManagerLocal::Instance().GetPanel(std::string(panels::ClubFBSelectedLevelPanel),
                                                                /*visibleAtStart=*/true);
  // The panel may still be loading, so the awards are shown on completion. The lambda keeps its
  // own copy of the handle to read the result from, and a result that is not a level screen is
  // ignored.
  loading.OnCompleted([loading, levelID] {
    if (const auto screen = dynamic_cast<ClubFbLevelScreen*>(loading.GetResult().Get()))
      screen->ShowLevelAwards(levelID);
  });
}

void ClubBattleDataCenter::RequestBattleStatus() {
  AskDungeon(ClubBattleCGMessage::CG_Club_Battle_Status, true);
}
void ClubBattleDataCenter::RequestEnterBattle() {
  AskDungeon(ClubBattleCGMessage::CG_Club_Enter_Battle, true);
}

void ClubBattleDataCenter::RequestEnterCastle(int32_t castleId) {
  AskDungeon(ClubBattleCGMessage::CG_Club_Battle_Show_Inspire, true, castleId);
}

// Does not make the player wait, as it also runs in the background when a message mentions an
// unknown member.
void ClubBattleDataCenter::RequestHeroInfo(int64_t roleKey) {
  AskDungeon(ClubBattleCGMessage::CG_Club_Get_Help_Hero, false, roleKey);
}

void ClubBattleDataCenter::ReceiveEnterBattle(const Shared<GC_Club_Enter_Battle_Msg>& msg) {
  // The message holds the full set of castles, so the old ones go first; a castle missing from it
  // leaves its slot empty.
  dungeon->castleCount = 0;
  dungeon->clubCastleInfos = {};
  for (const auto& castle : ItemsOf(msg->clubCastleInfoList)) {
    const int32_t slot = SlotOf(castle->castleId);
    // The slot is used as an index, so ids that give none are logged and skipped. An id of 203
    // gives slot 2, while 200 gives -1 and is refused.
    if (slot < 0 || slot >= kCastleSlots) {
      KXDebug::LogPVE(Join("ReceiveEnterBattle Get Wrong CastleID=", castle->castleId));
      continue;
    }
    dungeon->clubCastleInfos[slot] = castle;
    ++dungeon->castleCount;
  }
  Publish(EmDataType::CLUB_BATTLE_ENTER);
}

void ClubBattleDataCenter::ReceivePvpRank(const Shared<GC_Club_Pvp_Rank_Msg>& msg) {
  // The message carries the short form of the alliance id, so the own id is shortened before
  // comparing. A ranking for another alliance is dropped without an event.
  const auto& own = ClubDataCenter::State().clubInfo;
  if (!own || msg->clubId != ShortClubId(own->id))
    return KXDebug::LogPVE(Join("ReceivePvpRank ClubID=", msg->clubId, " != ", own ? own->id : 0));
  // The event below goes out even if the castle is unknown.
  if (const auto castle = GetCastleInfo(msg->castleId))
    castle->clubBattleRPvpRankInfoList = msg->clubBattleRPvpRankInfoList;
  Publish(EmDataType::CLUB_BATTLE_PVP_RANK, {msg->castleId});
}

void ClubBattleDataCenter::ReceiveBuyChallenge(const Shared<GC_Club_BuyChallenge_Info_Msg>& msg) {
  if (const auto castle = GetCastleInfo(msg->castleId)) castle->challenge = msg->challenge;
  Publish(EmDataType::CLUB_BATTLE_BUY_CHALLENGE, {int32_t{msg->challenge}});
}

void ClubBattleDataCenter::ReceiveLevelInfo(const Shared<GC_Club_Level_Info_Msg>& msg) {
  dungeon->openLevel = msg->openLevel;
  dungeon->fightLevel = msg->activeLevel;
  dungeon->selectLevel = msg->selectLevel;
  Publish(EmDataType::CLUB_BATTLE_SEL_LEVEL, {msg->openLevel, msg->selectLevel});
}

void ClubBattleDataCenter::ReceiveBattleMyInspire(const Shared<GC_Club_Battle_Inspire_Msg>& msg) {
  dungeon->myInspireCount = msg->clubHeroInspireInfo->inspireCount;
  Publish(EmDataType::CLUB_BATTLE_MY_INSPIRE, {msg});
}

void ClubBattleDataCenter::ReceiveBattleInspire(const Shared<GC_Club_Battle_InspireList_Msg>& msg) {
  // A count may name a member whose hero is not known yet. It is then kept in his placeholder, and
  // the hero is requested.
  for (const auto& entry : ItemsOf(msg->clubHeroInspireInfoList))
    MentionedHelper(entry->rolekey)->insprieCount = entry->inspireCount;
  Publish(EmDataType::CLUB_BATTLE_ALL_INSPIRE);
}

void ClubBattleDataCenter::ReceiveAllHeroInfo(const Shared<GC_Club_HeroHelpList_Show_Msg>& msg) {
  // The list replaces everything known, so heroes missing from it must go. This also resets the
  // player's own castle and result, which his entry in the list, if any, sets again.
  ClearHelpHero();
  for (const auto& info : ItemsOf(msg->clubHeroHelpInfoList)) ReceiveHeroInfo(info);
  Publish(EmDataType::CLUB_BATTLE_HERO_UPDATE);
}

void ClubBattleDataCenter::ReceiveMyHeroInfo(const Shared<ClubHeroHelpInfo>& info) {
  ReceiveHeroInfo(info);
  // The player's own hero has an event of its own; anyone else's only refreshes the list of
  // heroes.
  if (IsOwnKey(info->rolekey)) {
    Publish(EmDataType::CLUB_BATTLE_MY_HERO, {true});
  } else {
    Publish(EmDataType::CLUB_BATTLE_HERO_UPDATE);
  }
}

void ClubBattleDataCenter::ReceiveHeroInfo(const Shared<ClubHeroHelpInfo>& info) {
  const auto old = CreateHeroHelpInfo(info->rolekey);
  // The count is no part of the record on the wire, and may have come ahead of the hero.
  if (!old->heroDetailed) info->insprieCount = old->insprieCount;
  // This must come before the new record is stored, because it compares the new castle with the
  // old record's. In the other order the two would be equal, and a hero who moved from castle 2 to
  // 3 would keep his old arrival.
  ChangeCastle(info->rolekey, info->castleId, info->isComplete);
  // Only the record is replaced; the arrival beside it stays.
  dungeon->heroHelpInfoDict.at(info->rolekey).info = info;
}

void ClubBattleDataCenter::ReceiveHeroUpdate(const Shared<GC_Club_Help_Hero_Update_Msg>& msg) {
  for (const auto& change : ItemsOf(msg->clubHeroHelpChangeList)) {
    // Makes sure that the entry exists, as ChangeCastle needs it.
    MentionedHelper(change->rolekey);
    ChangeCastle(change->rolekey, change->castleId, change->isComplete);
  }
  Publish(EmDataType::CLUB_BATTLE_HERO_UPDATE);
}

void ClubBattleDataCenter::ReceiveHeroDelete(int64_t roleKey) {
  // An unknown key is logged, but the event is still published.
  if (dungeon->heroHelpInfoDict.erase(roleKey) == 0)
    KXDebug::LogPVE(Join("ReceiveHeroDelete cannot find roleKey=", roleKey));
  dungeon->helpers_version.Bump();
  if (IsOwnKey(roleKey)) dungeon->myCastleId = kNoCastle;
  Publish(EmDataType::CLUB_BATTLE_HERO_UPDATE);
}

void ClubBattleDataCenter::ReceiveBattleRank(const Shared<GC_Club_Battle_Rank_Msg>& msg) {
  dungeon->clubBattleRankInfoList = ItemsOf(msg->clubBattleRankInfoList);
  Publish(EmDataType::CLUB_BATTLE_CLUB_RANK, {msg});
}

void ClubBattleDataCenter::ReceiveBattleHeroIn(const Shared<GC_Club_Battle_HeroIn_Msg>& msg) {
  // A wave for a castle other than the player's own is logged and goes no further.
  if (msg->castleId != dungeon->myCastleId)
    return KXDebug::LogPVE(
        Join("ReceiveBattleHeroIn: myCastleId=", dungeon->myCastleId, " msg.castleId=", msg->castleId));
  Publish(EmDataType::CLUB_BATTLE_HERO_IN, {msg->clubWaveType});
}

void ClubBattleDataCenter::ReceiveBattleChallenge(const Shared<GC_Club_Battle_Challenge_Msg>& msg) {
  // The answer changes no state and publishes nothing; a castle other than the player's own is
  // merely logged.
  if (msg->castleId != dungeon->myCastleId)
    KXDebug::LogPVE(
        Join("ReceiveBattleChallenge: CastldID", msg->castleId, " != myCastleID", dungeon->myCastleId));
}

void ClubBattleDataCenter::ReceiveBattleStatus(int32_t status) {
  // Stores the new status and keeps the old one for the comparison.
  const int32_t before = std::exchange(dungeon->clubBattleStatus, status);
  const bool changed = status != before;
  // The move away from the initial status is stored silently. After that each message is
  // published, with true if the status differs and false if it is repeated.
  const bool is_first = changed && before == CLUB_BATTLE_STATUS_INIT;
  if (!is_first) Publish(EmDataType::CLUB_BATTLE_STATUS, {changed});
}

void ClubBattleDataCenter::ReceiveWarEnd(const Shared<GC_War_End_Msg>& msg) {
  // Stored before the panel opens, so the result is there for it to read. In the other states of
  // the route the message is just kept.
  dungeon->warEndMsg = msg;
  if (GameStateManager::Instance().IsIn(GameState::GS_CLUB_PVE)) Open(panels::ClubFbResultPanel);
}

void ClubBattleDataCenter::ReceiveFirstKill(const Shared<GC_Club_Battle_FirstKill_Msg>& msg) {
  dungeon->firstKillMsg = msg;
  Publish(EmDataType::ClubBattleFirstKill);
}

}  // namespace game
