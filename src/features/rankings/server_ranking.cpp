/*
 * Requests a ranking from the server and turns the answer into headings, rows and the player's own
 * line. Ask stores the type, clears the old rows and hands Request to the subscriptions; the
 * answers come back to ShowList and ShowOwn, which read `asked_` again. What differs between
 * rankings stands in the table kKinds: headings, the field with the score, and how score and
 * detail are written. ScoreText reads the same table, so other panels word a score as the rows do.
 */
#include "features/rankings/public/server_ranking.h"

#include <algorithm>

#include "data/role/role_data_center.h"
#include "data/twin_towers/double_tower_data_center.h"
#include "engine/scene/component_class.h"
#include "engine/ui/localize.h"
#include "protocol/club.h"
#include "protocol/clubboss.h"
#include "protocol/read_fields.h"
#include "shell/texts.h"
#include "tables/rows/club.h"
#include "tables/rows/heroes.h"
#include "tables/rows/waves.h"

// Shows one of the server's rankings, and keeps it up to date.
namespace game::rankings {
namespace {

using Entry = MessageRecord;

// An unknown stage gives an empty text.
std::string StageName(int64_t wave) {
  const auto row = BattleNormalSetVODataCenter::GetTemplateVO(static_cast<int32_t>(wave), false);
  return row ? TextOf(row->levelInfoName) : "";
}

// Levels count from 1, so a player who has none yet is shown as 0 without a lookup.
std::string TwinTowerLevel(int64_t level) {
  if (level < 1) return "0";
  return TextOf("doubleTower6", DoubleClimbTowerDataCenter::GetChapterLevelName(static_cast<int32_t>(level)));
}

std::string Floor(int64_t floor) { return TextOf("爬塔层数：{0}", floor); }

std::string HeroWithLevel(const Entry& entry) {
  const auto id = static_cast<int32_t>(ReadNumber(entry, {"heroId"}));
  const auto hero = HeroTemplateVODataCenter::GetTemplateVO(id, false);
  return Join(hero ? TextOf(hero->nameType) : "", " ", TextOf("Level_Short", ReadNumber(entry, {"heroLv"})));
}

template <bool kOrnaments>
std::string BestPieces(const Entry& entry) {
  // Many wear neither.
  const auto told = [](std::string_view key, int64_t count) { return count ? TextOf(key, count) : ""; };
  const std::string orange =
      told(kOrnaments ? "Ranking_OrangeOrnament" : "Ranking_OrangeEquipment", ReadNumber(entry, {"orange"}));
  const std::string purple =
      told(kOrnaments ? "Ranking_PurpleOrnament" : "Ranking_PurpleEquipment", ReadNumber(entry, {"purple"}));
  return Join(orange, orange.empty() || purple.empty() ? "" : "  ", purple);
}

// The member limit comes from the table row of the club's level; without that row only the leader
// is named.
std::string LeaderAndMembers(const Entry& entry) {
  const auto level = static_cast<int32_t>(ReadNumber(entry, {"lv"}));
  const auto row = ClubTemplateVODataCenter::GetTemplateVO(level, false);
  return Join(LeaderText(ReadText(entry, {"leadName"}), ReadNumber(entry, {"leadVip"})), "   ",
              row ? TextOf("rank_club_menber_num", ReadNumber(entry, {"memberNum"}), row->clubNum) : "");
}

std::string BossAndMembers(const Entry& entry) {
  return Join(TextOf("Ranking_BossReached", ReadNumber(entry, {"bossLv"})), "   ", LeaderAndMembers(entry));
}

// How the rankings of a run of types are read. The value is a field of the entries. All others show points.
struct Kind {
  ERankingType first, last;
  std::string_view heading;  // text key above the scores
  std::string_view value;
  std::string (*write)(int64_t) = nullptr;  // a plain number otherwise
  std::string (*detail)(const Entry&) = nullptr;
  bool tells_own_value = true, of_arena = false;
};

constexpr bool kOfArena = true;  // of the players in the player's own one
using enum ERankingType;
// Both ends of a run belong to it, and runs are compared by the enum's order, so a type added to
// the enum inside a run takes on that run's reading.
constexpr Kind kKinds[] = {
    {LevelRanking, LevelRanking, "Heroes_Level", "lv", nullptr, nullptr, true, kOfArena},
    {TowerStarRanking, TowerStarRanking, "Ranking_MyStars", "star"},
    {PvpLowRanking, PvpAdvanceRanking, "RankingSelfPvp", "fightPower", nullptr, nullptr, false, kOfArena},
    {ArmyBossRanking, ArmyBossRanking, "Ranking_BossDamage", "hurt", nullptr, BossAndMembers},
    {PveStarsLowRanking, PveStarsAdvanceRanking, "RankingCurStar", "star", nullptr, nullptr, true, kOfArena},
    {TowerRanking, WorldBossRanking, "RankingSelfPower", "fightPower"},
    {FightPowerLowRanking, FightPowerAdvanceRanking, "RankingSelfPower", "fightPower", nullptr, nullptr, true,
     kOfArena},
    {PowerRanking, PowerRanking, "RankingSelfPower", "fightPower", nullptr, nullptr, true, kOfArena},
    {HeroFightLowRanking, HeroFightAdvanceRanking, "Ranking_MyStrongestHeroPower", "heroFightPower", nullptr,
     HeroWithLevel, true, kOfArena},
    {EquipLowRanking, EquipAdvanceRanking, "Ranking_MyScore", "score", nullptr, BestPieces<false>, true,
     kOfArena},
    {OrnamentLowRanking, OrnamentAdvanceRanking, "Ranking_MyScore", "score", nullptr, BestPieces<true>, true,
     kOfArena},
    {CompetitionRanking, CompetitionRanking, "Ranking_MyScore", "star"},
    {EliteCopyRanking, EliteCopyRanking, "Ranking_Checkpoints", "checkpointIdNum"},
    {HeroCampRanking_1, HeroCampRanking_3, "Ranking_MyScore", "heroPoints"},
    {ArenaNewRanking, ArenaNewRanking, "Ranking_MyScore", "point"},
    {ClimbTowerRanking, ClimbTowerRanking, "Ranking_Progress", "towerId", Floor},
    {DoubleTowerRanking, DoubleTowerRanking, "Ranking_Progress", "star", TwinTowerLevel},
    {ClubRanking, ClubRanking, "Ranking_ClubExp", "exp", nullptr, LeaderAndMembers},
    {FbRanking, FbRanking, "Ranking_Stage", "star", StageName}};
constexpr Kind kPoints = {None, None, "Ranking_MyScore", "star"};

// Takes the first run that holds the type, or kPoints if there is none. The reference points into
// constant tables, so callers may keep it, as ShowList's score writer does.
const Kind& KindOf(ERankingType type) {
  const auto kind =
      std::ranges::find_if(kKinds, [type](const Kind& one) { return one.first <= type && type <= one.last; });
  return kind == std::end(kKinds) ? kPoints : *kind;
}

constexpr bool RanksClubs(ERankingType type) { return type == ClubRanking || type == ArmyBossRanking; }

void SetHeading(UILabel& label, std::string_view key) {
  // The text is set through the key of the localizing component, so the label's object must have
  // one.
  const auto heading = label.node().GetComponent<UILocalize>();  // which outlives a look at another page
  heading->key = std::string(key);
  heading->OnLocalize();
}

const ComponentClass<ServerRanking> kServerRankingClass;

}  // namespace

void NameArena(Ranking& ranking) {
  constexpr std::string_view kTitles[] = {"Arena_RankTitle_L", "Arena_RankTitle_M", "Arena_RankTitle_H"};
  // Bracket 1 becomes index 0. A rankLv of 0 wraps round to a huge unsigned number, which the size
  // test below turns away, so the heading is left alone.
  const auto bracket = static_cast<size_t>(RoleDataCenter::War().rankLv) - 1;
  ranking.isOfOtherServers = RoleDataCenter::War().rankLv > 1;
  const auto heading = ranking.node().FindInTree("nameHeading");
  if (heading && bracket < std::size(kTitles))
    SetHeading(*heading->GetComponent<UILabel>(), kTitles[bracket]);
}

std::string ScoreText(ERankingType type, int64_t value) {
  const Kind& kind = KindOf(type);
  // A plain number gets its thousands grouped, so 15544 is written as 15,544 where the format's
  // culture uses commas.
  return kind.write ? kind.write(value) : Format("{0:N0}", value);
}

std::string LeaderText(std::string_view name, int64_t vip) {
  return vip > 0 ? TextOf("Ranking_Leader", name, vip) : std::string(name);
}

// The type must be set before Request can run, since Request and the late-answer checks read it.
// The own value returns to 0 so that row parts don't read the former ranking's.
void ServerRanking::Ask(ERankingType type) {
  asked_ = type;
  own_value_ = 0;
  ranking().Clear();
  SetHeading(*names_heading_, RanksClubs(type) ? "Layout_Club" : "Layout_Player");
  // Has to follow the heading above, because NameArena writes the arena's title over the general
  // one.
  if (KindOf(type).of_arena) NameArena(ranking());
  SetHeading(*scores_heading_, KindOf(type).heading);
  subscriptions_.AskWith({this, &ServerRanking::Request});
}

// Each callback remembers the type it was sent for and compares it with `asked_` when the answer
// comes. If the player goes from levels to power before the level list arrives, that list is
// dropped. Failed or empty answers change nothing.
void ServerRanking::Request() {
  const ERankingType type = asked_;
  const RequestEnded list(this, [this, type](const RequestEnd& end) {
    if (end == RequestEnd::Done && type == asked_ && !end.answers.empty()) {
      ShowList(*end.answers.front().As<MessageRecord>());
    }
  });
  // The two club rankings have requests of their own and return here. They need no CG_Self_Rank,
  // because their list also tells the place of the player's club.
  if (type == ClubRanking) return ClubCGMessage::CG_Show_Club_Rank(true, list);
  if (type == ArmyBossRanking) return ClubbossCGMessage::CG_Show_Club_Boss_Rank(true, list);
  const auto id = static_cast<int32_t>(type);
  RankCGMessage::CG_Show_Rank(id, true, list);
  RankCGMessage::CG_Self_Rank(id, true, RequestEnded(this, [this, type](const RequestEnd& end) {
                                if (end == RequestEnd::Done && type == asked_ && !end.answers.empty()) {
                                  ShowOwn(*end.answers.front().As<GC_Self_Rank_Msg>());
                                }
                              }));
}

void ServerRanking::ShowList(const MessageRecord& answer) {
  const Kind& kind = KindOf(asked_);
  std::vector<Shared<Entry>> entries = ReadRecords(answer);
  if (asked_ == ClubRanking)  // comes in any order
    std::ranges::stable_sort(entries, {}, [](const auto& club) { return ReadNumber(*club, {"rank"}); });
  // The score writer keeps its own copy of the type, so rows drawn later still read the field and
  // wording of the ranking they belong to, even if `asked_` has changed.
  ranking().ShowEntries(
      std::move(entries),
      [type = asked_, &kind](const Entry& entry) { return ScoreText(type, ReadNumber(entry, {kind.value})); },
      kind.detail);
  if (!RanksClubs(asked_)) return;
  // Clubs are ranked, and the answer tells of the player's own.
  const std::string none = TextOf("RankingNoClub");
  const bool member = RoleDataCenter::Info().clubId != 0;
  ranking().ShowOwn(member ? ReadNumber(answer, {"myClubRank"}) : 0, "",
                    {.name = member ? ReadText(answer, {"myClubName"}) : std::string_view(none)});
}

void ServerRanking::ShowOwn(const GC_Self_Rank_Msg& answer) {
  // The stage is known better here: the server tells it only of those who are ranked.
  own_value_ = asked_ == FbRanking ? RoleDataCenter::War().maxWave : answer.rankValue;
  // Where tells_own_value is false, as in the Pvp brackets, the own line shows the place with an
  // empty score.
  ranking().ShowOwn(answer.rank, KindOf(asked_).tells_own_value ? ScoreText(asked_, own_value_) : "");
}

}  // namespace game::rankings
