/*
 * Shows one side of a replayed fight: the player's tag, the team's health, the duellist's card and
 * the heroes still waiting. Init clears the state for a new run, Refresh reads the current state
 * of the replay on each late update, and OnReplayEvent handles what happens at a single moment,
 * such as a jolt or a win. The remembered duellist links them, since a change of his place is what
 * resets the card.
 */
#include "features/replay_hud/side_info.h"

#include "data/pvp/fight.h"
#include "data/pvp/pvp_data_center.h"
#include "data/year_boss/hit_plannner_data_center.h"
#include "enums/modes.h"
#include "shell/percent.h"
#include "shell/texts.h"
#include "tables/rows/heroes.h"
#include "tables/rows/year_boss.h"

// What stands at either side of a replayed fight: the player, his team and his fighting hero.
namespace game::replay_hud {
namespace {

const ComponentClass<PvpPanelInfo, &PvpPanelInfo::ShowAllBuff> kSideInfoClass;

// What is left of the year's boss, whom the clock wears down, not the single hits; none for others.
std::optional<float> HealthOfYearBoss(const replay::Fighter& hero) {
  constexpr int64_t kHidden = -1;
  // A fightCap of -1 marks the boss among the heroes of this mode; everyone else gets no value and
  // keeps the usual health bar.
  if (CurrentFight().pvpType != EmPVPType::HitPlannner || hero.entry.fightCap != kHidden) return {};
  const auto boss = HitPlannnerDataCenter::GetCurPlannnerVO();
  return boss ? std::optional(HitPlannnerDataCenter::GetCurBossHp(boss->stage)) : std::nullopt;
}

}  // namespace

void PvpPanelInfo::ShowPlayer(const PvpPlayerInfo& info) {
  int64_t power = 0;
  // The sum takes in the waiting heroes too, as Team returns the whole side.
  for (const replay::Fighter& hero : replay::RunningReplay::Get()->Show().Team(side())) {
    power += hero.entry.fightCap;
  }
  player_->Show({.name = info.name,
                 .image = info.image,
                 .headFrameId = info.imageFrame,
                 .level = info.hidesLevel ? 0 : info.level,
                 .power = info.hidesPower ? PlayerLook::kHiddenPower : power,
                 .hall = info.hall});
}

void PvpPanelInfo::Init(const Replay& show) {
  // Forgetting the duellist makes the next Refresh set up the card from scratch, even if the same
  // hero begins again.
  duellist_.reset();
  wins_->Show(0);
  duel_card_->SetActive(false);
  bench_size_ = 0;
  const auto team = show.Team(side());
  // Heroes past the first team form the bench: with a first team of 6 and 8 heroes, places 6 and 7
  // get items 0 and 1.
  for (size_t i = replay::FirstTeamSize(); i < team.size(); ++i) {
    PvpheroItemCtrl& item = bench_items_.At(bench_size_++, bench_item_);
    item.node().SetActive(true);
    item.Show(team[i]);
  }
  // Copies made for a longer bench in an earlier run are kept for reuse and only hidden.
  bench_items_.HideFrom(bench_size_);
}

void PvpPanelInfo::OnReplayEvent(const Replay&, const replay::Event& event) {
  if (event.kind == EventKind::LineUpsShown || event.kind == EventKind::DuelBegan)
    duel_card_->SetActive(true);
  // While duellist_ is empty it equals no place, so nothing jolts before the first Refresh.
  if (event.kind == EventKind::BuffTriggered && event.who == duellist_) hp_->Jolt();
  if (event.kind != EventKind::KillCombo) return;
  wins_->Show(event.who.side == side() ? event.value : 0);  // a winner ends the other side's run
}

void PvpPanelInfo::Refresh(const Replay& show) {
  ShowTeam(show);
  // The card names the first duellist before the duel begins.
  const std::vector<replay::Duel>& duels = show.Source().duels;
  // DuelIndex can be negative before the first duel; 0 then picks the opening pair. The size check
  // covers a replay without duels.
  const size_t duel = std::max(show.DuelIndex(), 0);
  if (duel < duels.size()) ShowDuellist(show.At({side(), duels[duel].heroes[side()]}));
  const auto team = show.Team(side());
  for (size_t i = 0; i < bench_size_; ++i) {
    const replay::Fighter& hero = team[replay::FirstTeamSize() + i];
    // A hero leaves the bench display once his stance is no longer Hidden, but his item keeps its
    // index, so the others do not move up.
    const bool waits = hero.stance == replay::Fighter::Stance::Hidden;
    bench_items_.At(i, bench_item_).node().SetActive(waits);
    if (waits) bench_items_.At(i, bench_item_).Show(hero);
  }
}

void PvpPanelInfo::ShowTeam(const Replay& show) {
  alive_text_.Show(*alive_label_, "{0} / {1}", show.AliveCount(side()), show.HeroCount(side()));
  if (boss_health_) {
    team_hp_->SetValue(*boss_health_);
    // The share is scaled to whole ten-thousandths: 0.5 becomes 5000.
    return team_hp_label_->SetText(PercentText(TruncTo<int64_t>(*boss_health_ * 10000)));
  }
  const int64_t hp = show.TeamHp(side()), most = show.TeamMaxHp(side());
  team_hp_->SetValue(Ratio(static_cast<double>(hp), static_cast<double>(most)));
  team_hp_text_.Show(*team_hp_label_, "{0:N0} / {1:N0}", hp, most);
}

void PvpPanelInfo::ShowDuellist(const replay::Fighter& hero) {
  // This block runs only when another hero steps up; the lines after it run on each refresh.
  if (duellist_ != hero.place) {
    duellist_ = hero.place;
    wins_->Show(0);  // they are those of the one before, who fell along with his last rival
    portrait_->SetPortrait(hero.entry.heroId, hero.entry.traitLv, hero.entry.skinId);
    name_->SetText(hero.row ? TextOf(hero.row->nameType) : "");
    boss_health_ = HealthOfYearBoss(hero);
    boss_health_ ? hp_->ShowShare(*boss_health_) : hp_->InitHp(hero);
    mp_->InitValue(hero.mp);
  }
  portrait_->SetGrey(hero.isFallen);
  // The boss keeps the share read when he stepped up, so the replay's hits do not move his bar.
  if (!boss_health_) hp_->SetHp(hero);
  mp_->SetValue(hero.mp);
}

void PvpPanelInfo::ShowAllBuff() {
  // Before the first Refresh there is no duellist, and a tap does nothing.
  if (duellist_) ShowBuffDetails(*duellist_, *duel_card_);
}

}  // namespace game::replay_hud
