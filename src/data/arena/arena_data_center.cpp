#include "data/arena/arena_data_center.h"

#include <algorithm>
#include <unordered_map>
#include <unordered_set>

#include "core/kx_debug.h"
#include "core/lifetime.h"
#include "data/dots/dots.h"
#include "data/formation/common_formation.h"
#include "data/formation/duellists.h"
#include "data/formation/main_line_up.h"
#include "data/heroes/hero_dots.h"
#include "data/heroes/hero_queries.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/pvp/fight.h"
#include "data/role/role_data_center.h"
#include "data/role/role_follower.h"
#include "data_types/ARENA_DATA.h"
#include "enums/modes.h"
#include "panels/ArenaPanel.h"
#include "shell/game_state.h"
#include "shell/pop_tips.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "tables/bands.h"
#include "tables/rows/arena.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

constexpr size_t kWorshippedRanks = 10;

PerLogin<ArenaState> arena;

// Behind the entries of the same rank; the role's earlier entry goes.
void PlaceByRank(Shared<ArenaInfo> entry) {
  auto& list = arena->arenaInfoList;
  std::erase_if(list, [&](const auto& other) { return other->roleKey == entry->roleKey; });
  list.insert(std::ranges::find_if(list, [&](const auto& other) { return other->rank > entry->rank; }),
              entry);
}

// Not each answer tells the heroes.
void UpdateArenaInfo(ArenaInfo& stored, const ArenaInfo& sent) {
  const auto heroes = stored.arenaHeroList;
  stored = sent;
  if (ItemsOf(sent.arenaHeroList).empty()) stored.arenaHeroList = heroes;
}

// Players who are new or have moved stand behind those who held their rank before.
void UpdatePlayerList(const List<Shared<ArenaInfo>>& sent) {
  auto& list = arena->arenaInfoList;
  std::unordered_map<int64_t, Shared<ArenaInfo>> known;
  for (const auto& entry : list) known.try_emplace(entry->roleKey, entry);

  std::unordered_set<int64_t> seen, unmoved;
  std::vector<Shared<ArenaInfo>> moved;
  for (const auto& entry : sent) {
    const Shared<ArenaInfo> stored = known[entry->roleKey];
    const bool is_own = stored && stored == arena->myArenaInfo;  // kept up to date from the role
    if (is_own || !seen.insert(entry->roleKey).second) continue;
    if (stored && stored->rank == entry->rank) {
      unmoved.insert(entry->roleKey);
    } else {
      moved.push_back(stored ? stored : entry);
    }
    if (stored) UpdateArenaInfo(*stored, *entry);
  }
  std::erase_if(list, [&](const auto& entry) {
    return entry != arena->myArenaInfo && !unmoved.contains(entry->roleKey);
  });
  list.insert(list.end(), moved.begin(), moved.end());
  std::ranges::stable_sort(list, {}, [](const auto& entry) { return entry->rank; });
}

ArenaInfo& RefreshOwnEntry() {
  if (!arena->myArenaInfo) arena->myArenaInfo = MakeShared<ArenaInfo>();
  ArenaDataCenter::UpdateMyArenaInfo(/*updatePlayerList=*/false);
  return *arena->myArenaInfo;
}

void ShowArenaList() {
  if (arena->opening) {
    arena->opening.End();
    Open(panels::ArenaPanel);
    return ScreenSlot<ArenaScreen>::Call(&ArenaScreen::SetPlayerList);
  }
  for (const auto redraw : {&ArenaScreen::SetData, &ArenaScreen::SetPlayerList, &ArenaScreen::ShowRankUp})
    ScreenSlot<ArenaScreen>::Call(redraw);
}

Shared<HeroData> StrongestOfLineUp() {
  Shared<HeroData> strongest;
  for (const auto& slot : MainLineUp::Get().slots) {
    const auto hero = HeroQueries::GetHeroDataByHeroKey(slot->heroKey);
    if (hero && hero->heroServerData->fightPower > (strongest ? strongest->heroServerData->fightPower : 0))
      strongest = hero;
  }
  return strongest;
}

Shared<ArenaEmbattleInfo> SlotOfHero(const ArenaState::LineUp& line_up, int64_t heroKey) {
  return FirstWhere(line_up, [&](const auto& slot) { return slot->heroKey == heroKey; });
}

// Tells the player why not.
bool MayChallenge(bool is_oneself) {
  const std::string why_not = ArenaDataCenter::IsCoolingAfterDefeat()  ? TextOf("Arena_ChallengeCding")
                              : is_oneself                             ? TextOf("Arena_ChallengeOneself")
                              : !ArenaDataCenter::HasHeroInFormation() ? TextOf("NoneHeroONTower")
                                                                       : "";
  UIPopTipsManager::PopText(why_not);
  return why_not.empty();
}

const Registered<RoleFollower> kArenaFollowsRole{
    {.loaded = [] { ArenaDataCenter::UpdateMyArenaInfo(/*updatePlayerList=*/true); }}};

}  // namespace

ArenaState& ArenaDataCenter::State() { return *arena; }

void ArenaDataCenter::RequestArenaList(bool wait) {
  RequestArenaEmbattle(wait);
  ArenaCGMessage::CG_Show_Arena(wait);
}

void ArenaDataCenter::RequestArenaEmbattle(bool wait, RequestEnded ended) {
  if (!MainLineUp::Get().received) ArenaCGMessage::CG_Show_Arena_Embattle(wait, std::move(ended));
}

void ArenaDataCenter::Challenge(int64_t roleKey) {
  if (!MayChallenge(roleKey == RoleDataCenter::Info().roleKey)) return;
  Fight fight{.pvpType = EmPVPType::Arena, .back = {panels::ArenaPanel}};
  if (const auto rival =
          FirstWhere(State().arenaInfoList, [&](const auto& entry) { return entry->roleKey == roleKey; }))
    fight.opponent = {rival->fightPower, rival->rank, rival->image};
  ArenaCGMessage::CG_Challenge_Arena(roleKey, true, BeginFight(std::move(fight)));
}

void ArenaDataCenter::ChallengeFiveTimes(int64_t roleKey) {
  if (MayChallenge(false)) ArenaCGMessage::CG_Challenge_Arena_Sweep(roleKey, true);
}

void ArenaDataCenter::RefreshList() {
  State().refreshCdTime = Deadline::In(RefreshCDTime);
  ArenaCGMessage::CG_Show_Arena(true);
}

void ArenaDataCenter::Worship(int32_t rank) {
  ArenaCGMessage::CG_Arena_Worship(rank, true, [rank](const RequestEnd& end) {
    if (end != RequestEnd::Done) return;
    for (const auto& entry : State().arenaInfoList) {
      const bool meant =
          rank == 0 ? entry->rank <= static_cast<int32_t>(kWorshippedRanks) : entry->rank == rank;
      if (!meant || HasWorshipped(entry->rank)) continue;
      ++entry->worshipNum;
      State().worshipped.push_back(entry->rank);
    }
    Publish(EmDataType::ARENA_DATA);
  });
}

void ArenaDataCenter::OnArenaDataReceived(const GC_Show_Arena_Msg& msg) {
  ArenaState& state = State();
  state.arenaLv = msg.arenaLv;
  state.arenaRank = msg.rank;
  state.isNewEnter = msg.isNewEnter;
  state.applyStatus = msg.applyStatus;
  state.timesWorshipped = msg.myWorshipNum;
  state.loseCdTime = msg.loseCdTime;
  state.worshipped = ItemsOf(msg.isWorship);
  UpdatePlayerList(ItemsOf(msg.arenaInfoList));

  ArenaInfo& own = RefreshOwnEntry();
  own.clubFlag = msg.clubFlag;
  const auto sent = FirstWhere(ItemsOf(msg.arenaInfoList),
                               [&](const auto& entry) { return entry->roleKey == own.roleKey; });
  if (sent) own.godBeast = sent->godBeast;
  if (const int32_t before = std::exchange(own.rank, msg.rank); before != msg.rank) {
    if (0 < msg.rank && msg.rank < before) state.rankUp = before - msg.rank;
    PlaceByRank(state.myArenaInfo);
  }
  ShowArenaList();
}

void ArenaDataCenter::OnMyFormationDataReceived(const GC_Arena_Embattle_Hero_Msg& msg) {
  MainLineUp::Get().slots = ItemsOf(msg.arenaEmbattleList);
  MainLineUp::Get().received = true;
  if (!HeroQueries::GetAllHero().empty()) OnMyFormationUpdated();
}

void ArenaDataCenter::OnMyFormationUpdated() {
  if (!MainLineUp::Get().received) return;
  auto& shown_heroes = *RefreshOwnEntry().arenaHeroList;
  const auto hero = StrongestOfLineUp();
  if (!hero) return;
  if (shown_heroes.empty()) shown_heroes.push_back(MakeShared<ArenaHeroInfo>());
  ArenaHeroInfo& shown = *shown_heroes.front();
  shown.key = hero->Key();
  shown.heroId = hero->heroServerData->heroId;
  shown.lv = hero->heroServerData->lv;
  shown.traitLv = hero->heroTmpl ? hero->heroTmpl->star : 0;
  shown.fightPower = hero->heroServerData->fightPower;
  ScreenSlot<ArenaScreen>::Call(&ArenaScreen::SetPlayerList);
  using namespace HeroDots;
  for (const DotCheck check :
       {FormationHeroCouldStrength, FormationHeroCouldUpGrade, FormationHeroCouldAdvance,
        FormationCouldSendHero, HeroHasStrongEquip, FormationHeroCouldAwaken, PvpHaveStrongHero})
    TouchDots(check);
}

void ArenaDataCenter::SetMyFormation(std::span<const int64_t> heroes) {
  auto& slots = MainLineUp::Get().slots;
  slots = MUtils::MakeXYInfoToArenaEmbattleInfo(heroes);
  for (const auto& slot : slots)
    slot->index = static_cast<int32_t>(std::ranges::find(heroes, slot->heroKey) - heroes.begin()) + 1;
  OnMyFormationUpdated();
}

void ArenaDataCenter::UpdateMyArenaInfo(bool updatePlayerList) {
  if (!HasArenaInfo()) return;
  const RoleInfoBean& role = RoleDataCenter::Info();
  ArenaInfo& own = *State().myArenaInfo;
  own.roleKey = role.roleKey;
  own.name = role.name;
  own.nameColor = role.nameColor;
  own.image = role.image;
  own.lv = role.lv;
  own.vipLevel = role.vipLv;
  own.fightPower = DuellistsPower();
  own.worshipNum = State().timesWorshipped;
  own.showBuleVipState = role.showBuleVipState;
  own.showBuleVipLevel = role.showBuleVipLevel;
  own.showYellowVipState = role.showYellowVipState;
  own.showYellowVipLevel = role.showYellowVipLevel;
  if (updatePlayerList) ScreenSlot<ArenaScreen>::Call(&ArenaScreen::SetPlayerList);
}

Ptr<const ArenaRewardTemplateVO> ArenaDataCenter::GetArenaAwardTemplateByRank(int32_t rank) {
  using Row = ArenaRewardTemplateVO;
  return FindBand<&Row::rankedCap, &Row::rankedBottom>(
      rank, [](const Row& row) { return row.arenaLv == State().arenaLv; });
}

bool ArenaDataCenter::IsAllWorshipped() { return State().worshipped.size() == kWorshippedRanks; }
bool ArenaDataCenter::HasWorshipped(int32_t rank) { return Contains(State().worshipped, rank); }

const ArenaDataCenter::LineUp& ArenaDataCenter::GetMyFormation() {
  const bool has_own = GameStateManager::Instance().IsInBattle() && !CurrentFight().team.empty();
  return has_own ? CurrentFight().team : MainLineUp::Get().slots;
}

Shared<ArenaEmbattleInfo> ArenaDataCenter::SlotInFormation(int64_t heroKey) {
  return SlotOfHero(GetMyFormation(), heroKey);
}

bool ArenaDataCenter::HasHeroInFormation() { return !MainLineUp::Get().slots.empty(); }

bool ArenaDataCenter::IsHeroInPvp_Reincarnation(int32_t heroID) {
  return std::ranges::any_of(HeroQueries::GetReincarnationList(heroID), [](int32_t form) {
    const auto hero = HeroQueries::GetHeroDataByHeroId(form);
    return hero && SlotOfHero(MainLineUp::Get().slots, hero->Key());
  });
}

}  // namespace game
