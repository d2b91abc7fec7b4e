#include "widgets/players/ranking.h"

#include <set>

#include "data/formation/duellists.h"
#include "data/login/game_servers.h"
#include "data/role/role_data_center.h"
#include "engine/format.h"
#include "engine/scene/component_class.h"
#include "engine/ui/play_sound.h"
#include "panels/OtherPlayerInfoPanel.h"
#include "protocol/read_fields.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_text.h"
#include "widgets/players/player_key.h"
#include "widgets/players/rank_row_part.h"

namespace game {
namespace {

constexpr int32_t kCardOfRanked = 1;  // how the card of a ranked player looks

const ComponentClass<RankRow> kRankRowClass;
const ComponentClass<Ranking> kRankingClass;

// Where the entry doesn't say its place, it has that in the list.
int64_t PlaceIn(const MessageRecord& entry, int64_t index) {
  const int64_t place = ReadNumber(entry, {"rank", "ranking", "rankIndex", "clubRank"});
  return place > 0 ? place : index + 1;
}

Shared<MessageRecord> EntryOf(int64_t player, UISuperGrid& ranks) {
  for (int i = 0; i < ranks.itemInfoCount(); ++i) {
    const auto entry = ranks.GetBaseData<MessageRecord>(i);
    if (PlayerKeyOf(*entry) == player) return entry;
  }
  return nullptr;
}

Shared<MessageRecord> EntryAtPlace(int64_t place, UISuperGrid& ranks) {
  for (int i = 0; i < ranks.itemInfoCount(); ++i) {
    const auto entry = ranks.GetBaseData<MessageRecord>(i);
    if (PlaceIn(*entry, i) == place) return entry;
  }
  return nullptr;
}

bool RanksPlayers(UISuperGrid& ranks) {
  return ranks.itemInfoCount() > 0 && PlayerKeyOf(*ranks.GetBaseData<MessageRecord>(0)) != 0;
}

void ShowCrown(const RankRow& row, int64_t player) {
  row.node().GetComponentInChildren<HeadIconFrameCtrl>(Inactive::Include)->SetHeadIconFrame(player);
}

// Whether the entries of a ranking say nothing of that, such as their strength.
template <class T>
bool Hides(UISuperGrid& ranks, T PlayerLook::*part) {
  for (int i = 0; i < ranks.itemInfoCount(); ++i) {
    if (PlayerLook::Of(*ranks.GetBaseData<MessageRecord>(i)).*part != T()) return false;
  }
  return ranks.itemInfoCount() > 0;
}

// As strong as in his entry, if he is listed. Otherwise as the others are: by those who meet other players,
// unless the role's power is what is ranked. His name stands below theirs, with a head, a level, a colour
// and a club's flag only if they have one.
PlayerLook LookInRanking(const Node& ranking, UISuperGrid& ranks, std::string_view score) {
  PlayerLook look = PlayerLook::Own();
  if (Hides(ranks, &PlayerLook::clubFlag)) look.clubFlag = {};
  if (Hides(ranks, &PlayerLook::image)) look.image = 0;
  if (Hides(ranks, &PlayerLook::level)) look.level = 0;
  if (Hides(ranks, &PlayerLook::vip)) look.vip = 0;
  if (Hides(ranks, &PlayerLook::nameColor)) look.nameColor = 0;
  if (Hides(ranks, &PlayerLook::power)) {
    look.power = 0;
    return look;
  }
  if (const auto entry = EntryOf(RoleDataCenter::Info().roleKey, ranks)) {
    const int64_t power = PlayerLook::Of(*entry).power;
    if (power > 0) look.power = power;
    return look;
  }
  if (score != Format("{0:N0}", look.power)) look.power = TeamOfMode::PowerAt(ranking, DuellistsPower());
  return look;
}

}  // namespace

void RankRow::Show(int64_t rank, const PlayerLook& look, std::string_view score, std::string_view detail) {
  constexpr int64_t kBeatenBeforeFinal = 4;
  const bool shares_medal =
      rank == kBeatenBeforeFinal && node().GetComponentInParent<Ranking>()->isOfKnockout;
  rank_->SetRank(shares_medal ? rank - 1 : rank);
  PlayerLook shown = look;
  if (score == Ranking::ScoreText(look.power)) shown.power = 0;  // once is enough
  player_->Show(shown);
  part::Show(player_->roleImg ? player_->roleImg->node().Parent() : nullptr, look.image > 0);
  part::ShowText(score_, {score});
  leader_marks_->SetBlueVipInfo({});
  part::ShowText(detail_, {detail});
  part::Show(own_mark_, !info && look.name == RoleDataCenter::Info().name);  // not beside his club
}

void RankRow::SetInfo() {
  const auto entry = Data<MessageRecord>();
  const Ranking& ranking = *node().GetComponentInParent<Ranking>();
  const int64_t shown = PlaceIn(*entry, nDataIndex);
  ShowCrown(*this, PlayerKeyOf(*entry));
  Show(shown, PlayerLook::Of(*entry), ranking.score_(*entry), ranking.DetailOf(*entry));
  if (!ReadText(*entry, {"leadName", "leaderName"}).empty())
    leader_marks_->SetBlueVipInfo(HallMembership::Of(*entry));
  if (const auto more = node().GetComponentInChildren<RankRowPart>()) more->Show(*entry, shown);
}

// The player's own line does what his entry does, even if he is too far down to have one.
void RankRow::OnClick() {
  const Ranking& ranking = *node().GetComponentInParent<Ranking>();
  const int64_t self = RoleDataCenter::Info().roleKey;
  const auto entry = info                 ? Data<MessageRecord>()
                     : ranking.own_entry_ ? ranking.own_entry_
                                          : EntryOf(self, *ranking.ranks_);
  const int64_t key = entry ? PlayerKeyOf(*entry) : RanksPlayers(*ranking.ranks_) ? self : 0;
  if (ranking.onTap ? !entry : key == 0) return;
  SoundClick(node(), kTapSound);
  if (ranking.onTap) return ranking.onTap(entry);
  const bool is_far = key != self && (ranking.isOfOtherServers || IsFromOtherServer(*entry));
  Open(panels::OtherPlayerInfoPanel, key, kCardOfRanked, is_far);
}

std::string Ranking::DetailOf(const Entry& entry) const {
  return detail_ ? detail_(entry) : std::string(ReadText(entry, {"serverName"}));
}

// What the line of the player, or of his club, has in the list. Of whoever is too far down to have one, the
// server is known.
std::string Ranking::OwnDetail(int64_t rank) const {
  if (own_entry_) return DetailOf(*own_entry_);
  const bool ranks_players = RanksPlayers(*ranks_);
  if (const auto entry =
          ranks_players ? EntryOf(RoleDataCenter::Info().roleKey, *ranks_) : EntryAtPlace(rank, *ranks_))
    return DetailOf(*entry);
  const bool tells_servers =
      ranks_players && !detail_ && !ReadText(*ranks_->GetBaseData<Entry>(0), {"serverName"}).empty();
  const auto server = tells_servers ? GameServers::Current().GetEffectServerInfo() : nullptr;
  return server ? server->serverName : "";
}

std::string Ranking::ScoreText(int64_t score) { return Format("{0:N0}", score); }

// Whatever was in sight of another ranking, such as that of another tab, this one begins at its beginning.
bool Ranking::IsOther(const std::vector<Shared<Entry>>& entries, const Write& score) const {
  std::set<std::pair<std::string_view, std::string>> before;
  for (int i = 0; i < ranks_->itemInfoCount(); ++i) {
    const auto entry = ranks_->GetBaseData<Entry>(i);
    before.emplace(PlayerLook::Of(*entry).name, score_(*entry));
  }
  return std::ranges::none_of(entries, [&](const auto& entry) {
    return before.contains({PlayerLook::Of(*entry).name, score(*entry)});
  });
}

void Ranking::ShowEntries(std::vector<Shared<Entry>> entries, Write score, Write detail) {
  const bool is_other = std::exchange(is_cleared_, false) || IsOther(entries, score);
  score_ = std::move(score);
  detail_ = std::move(detail);
  ranks_->SetInfoList(entries, sample_, {.bResetPos = is_other});
  if (const auto told = told_own_) return ShowOwn(told->first, told->second);  // now his entry may be there
  if (own_known_) return;
  const auto own = std::ranges::find(entries, RoleDataCenter::Info().roleKey,
                                     [](const auto& entry) { return PlayerKeyOf(*entry); });
  if (!own_) return;
  const std::string own_score = own == entries.end() ? "" : score_(**own);
  const int64_t place = own == entries.end() ? 0 : PlaceIn(**own, own - entries.begin());
  own_->Show(place, LookInRanking(node(), *ranks_, own_score), own_score, OwnDetail(place));
  ShowCrown(*own_, RanksPlayers(*ranks_) ? RoleDataCenter::Info().roleKey : 0);
}

void Ranking::ShowOwn(int64_t rank, std::string_view score) {
  ShowOwn(rank, score, LookInRanking(node(), *ranks_, score));
  told_own_ = {rank, std::string(score)};
}

void Ranking::ShowOwn(int64_t rank, std::string_view score, const PlayerLook& look) {
  own_known_ = true;
  told_own_.reset();
  if (!own_) return;
  own_->Show(rank, look, score, OwnDetail(rank));
  ShowCrown(*own_, RanksPlayers(*ranks_) ? RoleDataCenter::Info().roleKey : 0);
  if (const auto more = own_->node().GetComponentInChildren<RankRowPart>()) more->ShowOwn(rank);
}

void Ranking::ShowOwn(const Shared<Entry>& own) {
  own_entry_ = own;
  ShowOwn(PlaceIn(*own, -1), score_(*own), PlayerLook::Of(*own));
}

void Ranking::ShowOwn(std::string_view place, int64_t score, std::string_view detail) {
  ShowOwn(0, score);
  if (!own_) return;
  own_->Show(0, LookInRanking(node(), *ranks_, ScoreText(score)), ScoreText(score), detail);
  own_->node().GetComponentInChildren<RankMark>(Inactive::Include)->SetPlace(place);
}

// Nobody stands anywhere until the first answer is there, which may come before a hidden ranking wakes.
void Ranking::OnWake() {
  if (own_ && !own_known_ && !score_) own_->Show(0, {}, "");
}

void Ranking::Clear() {
  ranks_->ClearObjList(false);
  own_entry_ = nullptr;
  ShowOwn(0, "");
  own_known_ = false;
  told_own_.reset();
  is_cleared_ = true;
  isOfOtherServers = false;
}

}  // namespace game
