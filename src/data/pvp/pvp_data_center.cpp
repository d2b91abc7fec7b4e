/*
 * Takes in the fights that the server has computed and gets them replayed. A fight goes to the
 * route registered for its kind, or else straight to SetPvpBattleInfo, which fills the shared
 * state and starts the replay scene. If a scene is loading, the fight joins a queue instead, and a
 * timer looks again until its turn has come.
 */
#include "data/pvp/pvp_data_center.h"

#include <algorithm>
#include <deque>
#include <map>
#include <tuple>

#include "core/lifetime.h"
#include "data/login_timers.h"
#include "data/mirror.h"
#include "data/pantheon/pantheon_data_center.h"
#include "data/publish.h"
#include "data/pvp/match_search.h"
#include "data/role/role_data_center.h"
#include "data_types/PVP_SHOW_ROLE_HERO.h"
#include "enums/battle.h"
#include "enums/modes.h"
#include "protocol/answers.h"
#include "protocol/arena.h"
#include "shell/game_state.h"
#include "shell/texts.h"
#include "tables/rows/pantheon.h"
#include "tables/rows/skills.h"

namespace game {
namespace {

constexpr char kTextKeyMark = '$';
constexpr int32_t kWorn = 1;

constexpr int64_t kLookAgain = 500;  // milliseconds

PerLogin<PvpState> replayed_fight;
PerLogin<std::deque<GC_PVP_Battle_Msg>> waiting_fights;

// The map is built on first use, so routes declared as globals in other source files can register
// whatever the order in which those are initialised.
std::map<EmPVPType, FightRoute::Take>& FightRoutes() {
  // Outlives the login: filled once, at the program's start.
  static std::map<EmPVPType, FightRoute::Take> routes;
  return routes;
}

// Robots are named by a text key; on the opposing side it may lack its mark.
std::string FighterName(const std::string& name, bool may_be_bare_key) {
  // The mark itself is not part of the key: "$abc" looks up "abc".
  if (name.starts_with(kTextKeyMark)) return std::string(Localization::Get(name.substr(1)));
  return may_be_bare_key ? std::string(Localization::Get(name)) : name;
}

// A statue without its rows goes last.
auto StatueOrder(const Shared<StatueSimpleInfoNData>& statue) {
  const auto level = PantheonDataCenter::GetStatueLvTmpl(statue->statueId, statue->statueLv);
  const auto skill = level ? SkillTemplateVODataCenter::GetTemplateVO(level->skill, true) : nullptr;
  const auto row = statueTemplateVODataCenter::GetTemplateVO(statue->statueId, true);
  // Tuples compare from the left and false sorts before true. Statues with both rows therefore
  // come first, ordered by skill type, then quality, then ID.
  return std::tuple(!skill || !row, skill ? skill->skillType : 0, row ? row->quality : 0, statue->statueId);
}

std::vector<Shared<StatueSimpleInfoNData>> SortedStatues(std::vector<Shared<StatueSimpleInfoNData>> statues) {
  std::ranges::stable_sort(statues, {}, StatueOrder);
  return statues;
}

PvpPlayerInfo OwnSide(const GC_PVP_Battle_Msg& msg) {
  const RoleInfoBean& role = RoleDataCenter::Info();
  return {.name = FighterName(msg.myName, false),
          .level = msg.myLv,
          .image = msg.myImage,
          .imageFrame = msg.myHeadFrameId,
          .godBeast = msg.myGodBeast,
          .heroBeanList = msg.myHeroList,
          .hall = msg.myName == role.name ? HallMembership::Of(role)
                                          : HallMembership()};  // others only fight here
}

PvpPlayerInfo OpposingSide(const GC_PVP_Battle_Msg& msg) {
  return {.name = FighterName(msg.enemyName, true),
          .level = msg.enemyLv,
          .image = msg.enemyImage,
          .imageFrame = msg.otherHeadFrameId,
          .godBeast = msg.enemyGodBeast,
          .heroBeanList = msg.enemyHeroList,
          .hall = HallMembership::Of(msg),
          .showFight = msg.isHiddenPower == 0};
}

void GC_PVP_Battle(const Shared<GC_PVP_Battle_Msg>& msg) {
  if (MatchSearch::DropsFights()) return;
  const auto route = FightRoutes().find(PvpDataCenter::pvpType());
  // The route's function runs only if one was found. Returning true means that the mode has taken
  // the fight over, and nothing is stored here.
  if (route == FightRoutes().end() || !route->second(msg)) PvpDataCenter::SetPvpBattleInfo(*msg);
}

const AnswerHandlers kPvpHandlers{GC_PVP_Battle};

// A fight that arrives while a scene loads would take the place of the one that is being prepared.
void WaitForTurn() {
  StartLoginTimer("WaitingFight", kLookAgain, [] {
    const GameStateManager& game = GameStateManager::Instance();
    // A running replay also counts as busy, so that waiting fights are shown one after another and
    // do not cut each other off.
    if (game.IsLoading() || game.IsInPvpBattle()) return WaitForTurn();
    // Copied, because removing it from the queue destroys the element while the fight is still
    // needed below.
    const GC_PVP_Battle_Msg fight = waiting_fights->front();
    waiting_fights->pop_front();
    // The timer is set again for the rest of the queue. Of two waiting fights, the second is
    // looked at while the first loads or runs, and goes on waiting.
    if (!waiting_fights->empty()) WaitForTurn();
    PvpDataCenter::SetPvpBattleInfo(fight);
  });
}

}  // namespace

// A second route for the same kind replaces the first.
FightRoute::FightRoute(EmPVPType kind, Take take) { FightRoutes()[kind] = take; }

PvpState& PvpDataCenter::State() { return *replayed_fight; }

bool PvpDataCenter::IsAirfight() { return pvpType() == EmPVPType::Airfight; }
bool PvpDataCenter::IsDoubleTower() { return pvpType() == EmPVPType::DoubleTower; }

void PvpDataCenter::SetPvpBattleInfo(const GC_PVP_Battle_Msg& msg) {
  if (GameStateManager::Instance().IsLoading()) {
    waiting_fights->push_back(msg);
    return WaitForTurn();
  }
  // Both sides are replaced as a whole, which also resets what HideStrength set for the fight
  // before. The skip setting and a kept result stay untouched. The scene is started last, when the
  // state is complete.
  PvpState& state = State();
  state.result = msg.iswin;
  state.battleID = msg.battleId;
  state.leftInfo = OwnSide(msg);
  state.rightInfo = OpposingSide(msg);
  state.pvpBattleList = msg.battleInfoList;
  state.myStatueInfo = SortedStatues(ItemsOf(msg.myStatueInfoList));
  state.otherStatueInfo = SortedStatues(ItemsOf(msg.enemyStatueInfoList));
  GameStateManager::Instance().Start(SceneStart::PvpBattle);
}

void PvpDataCenter::HideStrength() {
  using enum BattleType;
  const BattleType type = CurrentFight().type;
  PvpPlayerInfo& opponent = State().rightInfo;
  // These modes hide both power and level. In a cross-alliance fight only the power may be hidden,
  // as the answer says: isHiddenPower 1 makes showFight false and hidesPower true. Other fights
  // keep the defaults, which show both.
  if (type == ELITE_BATTLE || type == CLIMBTOWER_BATTLE || type == LOSTBATTLEHYMN ||
      type == CLUBBOSS_BATTLE || pvpType() == EmPVPType::WorldBoss || IsDoubleTower()) {
    opponent.hidesPower = opponent.hidesLevel = true;
  } else if (pvpType() == EmPVPType::CrossAlliance) {
    opponent.hidesPower = !opponent.showFight;
  }
}

void PvpDataCenter::ShowRoleHero(const Shared<GC_Show_RoleHero_Msg>& msg) {
  Publish(EmDataType::PVP_SHOW_ROLE_HERO, {msg});
}

bool PvpDataCenter::IsDressSkin(int32_t skinId, const std::vector<Shared<HeroBean>>& heroBeanList) {
  // One hero in the list who wears the skin is enough; a skin with another status does not count.
  const auto worn = [&](const auto& skin) { return skin->status == kWorn && skin->skinId == skinId; };
  return std::ranges::any_of(
      heroBeanList, [&](const auto& hero) { return std::ranges::any_of(ItemsOf(hero->skinList), worn); });
}

}  // namespace game
