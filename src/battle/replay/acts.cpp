/*
 * Leads a replay through its acts: the entrance, then for each duel an arrival, its rounds, a fall
 * where a hero drops, and a farewell. The Plan methods lay an act out as cues at seconds from its
 * start. EndAct brings the fighters to the state the act leads to, even if it was skipped, and
 * NextAct chooses what follows from the record. EndAct has to come first, because it judges
 * revivals by round_, which NextAct moves on. The duel and round indices, stances and fallen flags
 * carry the state between acts.
 */
#include <algorithm>

#include "battle/replay/replay.h"
#include "battle/sim/tick.h"
#include "core/numbers.h"
#include "core/split.h"
#include "tables/rows/base.h"
#include "tables/rows/heroes.h"
#include "tables/rows/pets.h"
#include "tables/rows/skills.h"
#include "tables/static_data_center.h"

// The acts of a replay: what leads from round to round.
namespace game::replay {
namespace {

using battle::AniType;
using Stance = Fighter::Stance;

// All are seconds.
constexpr float kAppearDelay = 0.1f, kNextAppearDelay = 0.08f, kBeforeJump = 1, kAfterLanding = 0.5f;
constexpr float kFallSeconds = 0.2f, kRebirthSeconds = 1, kFarewellSeconds = 0.7f;
constexpr int32_t kRebornBuff = 50;
constexpr int32_t kLandingSmoke = 1201202, kForwardEffect = 22, kRebornEffect = 6, kDeathSkillEffect = 37;
constexpr int32_t kDefeatEffect = 5, kCrashEffect = 40;

}  // namespace

void Replay::EndAct() {
  dark_ = false;
  // Whoever would have come during a skipped act stands there. The heroes of the entrance follow below.
  for (; next_cue_ < cues_.size(); ++next_cue_) {
    const Cue& cue = cues_[next_cue_];
    // Only appearances are made up for; other cues left over from a skipped act, such as sounds
    // and effects, are dropped. In the entrance this lets only pets through.
    if (cue.kind != CueKind::Appear || (act_ == Act::Entrance && cue.event.who.index != kPet)) continue;
    Perform(cue);
    AnimOf(cue.event.who).PlayAni(AniType::BattleIdle);
  }
  switch (act_) {
    case Act::Entrance:
      for (const Side side : kBothSides) {
        for (Fighter& hero : teams_[side]) {
          // Those behind the first team stay hidden until BringIn calls them forward.
          if (hero.place.index >= FirstTeamSize() || hero.stance != Stance::Hidden) continue;
          hero.stance = Stance::Bench;
          hero.anim.PlayAni(AniType::BattleIdle);
        }
      }
      return;
    case Act::Arrival:
      // Sets the end of the leap outright, wherever a skipped jump had got to.
      for (const Side side : kBothSides) DuellistOf(side).position = MarkAt(OnSide(side, kFightMark));
      return;
    case Act::Round: return Settle();
    case Act::Fall:
      for (const Side side : kBothSides) {
        // A hero whose Revive cue has already run is no longer fallen and is passed over.
        if (Fighter& hero = DuellistOf(side); hero.isFallen && Revives(side)) Revive(hero);
      }
      return;
    default: return;
  }
}

void Replay::NextAct() {
  switch (act_) {
    case Act::Entrance:
    case Act::Pets:
    case Act::Farewell: return BeginDuel();
    case Act::Arrival: return BeginRound();
    case Act::Round:
      // Two heroes who drop in the same round share one act.
      if (Falls(Side::Left) || Falls(Side::Right)) return Begin(Act::Fall);
      [[fallthrough]];
    // Reached with or without a fall, so round_ rises once for each round played.
    case Act::Fall: ++round_; return BeginRound();
    case Act::Over: return;
  }
}

void Replay::BeginDuel() {
  // With 3 duels, the call made at duel_ 2 ends the replay.
  if (duel_ + 1 >= std::ssize(record_.duels)) return Begin(Act::Over);
  ++duel_;
  round_ = 0;
  Begin(Act::Arrival);
}

// Running out of rounds is what ends a duel.
void Replay::BeginRound() { Begin(RoundAt(round_) ? Act::Round : Act::Farewell); }

// Null outside the duel's rounds, which callers use to ask whether another round follows.
Ptr<const Round> Replay::RoundAt(int32_t index) const {
  const std::vector<Round>& rounds = CurrentDuel().rounds;
  return index >= 0 && index < std::ssize(rounds) ? &rounds[index] : nullptr;
}

// The constant lists "wait,position" for each position of the longer line-up. The last one comes first.
void Replay::PlanEntrance() {
  const constantTemplateVO& constants = *StaticDataCenter::GetConstVO();
  // Empty pieces are kept so that a piece's index still matches its position.
  const std::vector<std::string_view> steps = Split(constants.pVPBattleShowTime, ';', EmptyPieces::Kept);
  const auto shown = [&](Side side) {
    return std::min(FirstTeamSize(), static_cast<int32_t>(teams_[side].size()));
  };
  const int32_t longer = std::max(shown(Side::Left), shown(Side::Right));
  float at = 0;
  for (int32_t i = longer - 1; i >= 0; --i) {
    const std::vector<int32_t> step =
        i < std::ssize(steps) ? MUtils::SplitToIntList(steps[i], ",") : std::vector<int32_t>();
    // A position without a full pair gets no cue; its hero stays hidden until EndAct puts him on
    // the bench.
    if (step.size() < 2) continue;
    // Between two appearances lie the configured wait and 0.18 s, the sum of both delays.
    at += StaticDataCenter::GetPercent(step[0]) + kAppearDelay;
    for (const Side side : kBothSides) {
      // The shorter line-up is aligned to the end of the longer. With 3 heroes against 2, position
      // 1 brings index 0 of the longer side and nobody of the other, and position 3 brings indices
      // 2 and 1.
      const int32_t index = step[1] - 1 - (longer - shown(side));
      if (index >= 0 && index < shown(side)) Add(at, CueKind::Appear, {{}, {side, index}});
    }
    at += kNextAppearDelay;
  }
  Tell(at, {EventKind::LineUpsShown});
  at += StaticDataCenter::GetPercent(constants.pVPBattleShowTimeEnding);
  ShowWeather(at);
  PlanPets(at);
  Tell(at + kBeforeJump, {EventKind::FightBegan});
  Last(at + kBeforeJump + battle::kTickSeconds);  // so that a guide may hold the fight
}

void Replay::ShowWeather(float seconds) {
  for (const Side side : kBothSides) {
    for (const int32_t effect : record_.sceneEffects[side])
      Tell(seconds, {EventKind::SceneEffect, {side}, {}, effect});
  }
}

// A pet appears, casts once its appearance is over, and idles after the cast. Starting at 2 s,
// with 1.5 s to appear and 1 s to cast, the skill begins at 3.5 s and the idling at 4.5 s.
void Replay::PlanPets(float seconds) {
  for (const Side side : kBothSides) {
    const Pet& pet = pets_[side];
    if (pet.id == 0) continue;
    const Place place = {side, kPet};
    const auto row = PetTemplateVODataCenter::GetTemplateVO(pet.id, false);
    const float born = pet.anim.GetAnimTimeLen(AniType::Appear);
    const float cast = pet.anim.GetAnimTimeLen(AniType::Skill1);
    const float skill = seconds + born;
    Add(seconds, CueKind::Appear, {{}, place});
    Play(skill, place, AniType::Skill1);
    ShowEffect(skill, place, row->effectId);
    // If this cue is skipped or never planned, blessed_ stays false and ApplyOpening hands out the
    // buffs instead.
    if (row->buffTime > 0) Add(skill + StaticDataCenter::GetTime(row->buffTime), CueKind::Bless, {{}, place});
    Play(skill + cast, place, AniType::BattleIdle);
  }
}

// A pet hands its side's opening buffs out before the duel does.
void Replay::Bless(Side side) {
  const Ptr<const Round> opening = record_.duels.empty() ? nullptr : &record_.duels[0].rounds[0];
  if (!opening || !opening->Is(IS_INIT_ROUND)) return;
  // Keeps ApplyOpening from adding the same buffs a second time in the first duel.
  blessed_[side] = true;
  for (const BuffChange& change : opening->buffs) {
    if (change.kind == BuffChange::Add && change.place.side == side) AddBuff(change);
  }
}

void Replay::PlanArrival() {
  const auto before = duel_ > 0 ? Ptr<const Duel>(&record_.duels[duel_ - 1]) : nullptr;
  for (const Side side : kBothSides) BringIn(side, before);
  Emit({EventKind::DuelBegan, {}, {}, duel_});
  ApplyOpening();
}

// A hero who stays for the next duel does not jump again.
void Replay::BringIn(Side side, Ptr<const Duel> before) {
  Fighter& hero = DuellistOf(side);
  // The index is the same in both duels, so the hero keeps his place and stance.
  if (before && before->heroes[side] == hero.place.index) return;
  if (before) {
    teams_[side][before->heroes[side]].stance = Stance::Gone;
    // The successor stands one team size further on: with a first team of 5, the hero at index 2
    // is followed by index 7, if the line-up reaches that far.
    const int32_t next = FirstTeamSize() + before->heroes[side];
    if (next < std::ssize(teams_[side]) && teams_[side][next].stance == Stance::Hidden) {
      Add(0, CueKind::Appear, {{}, {side, next}});
      ShowEffect(0, {side, next}, kForwardEffect);
    }
  }
  const float jump = StaticDataCenter::GetTime(StaticDataCenter::GetConstVO()->pvpHeroJumpTime);
  hero.stance = Stance::Duelling;
  hero.isFallen = false;
  if (hero.position == MarkAt(OnSide(side, kFightMark))) return;  // the boss of a club
  leaps_.push_back({hero.place, hero.position, MarkAt(OnSide(side, kFightMark)), jump});
  Play(0, hero.place, AniType::JumpOff);
  // The flight starts no later than the landing: a jump-off of 0.8 s is cut short when the jump
  // lasts 0.6 s.
  Play(std::min(hero.anim.GetAnimTimeLen(AniType::JumpOff), jump), hero.place, AniType::JumpFlight);
  ShowEffect(jump, hero.place, kLandingSmoke);
  Play(jump, hero.place, AniType::JumpLanding);
  Play(jump + hero.anim.GetAnimTimeLen(AniType::JumpLanding) + kAfterLanding, hero.place,
       AniType::BattleIdle);
}

// The opening record carries the current hit points as healing.
void Replay::TakeOpeningVitals(const Duel& duel) {
  const Round& opening = duel.rounds[0];
  if (!opening.Is(IS_INIT_ROUND)) return;
  for (const Side side : kBothSides) {
    const Outcome& start = opening.outcomes[side];
    Fighter& hero = teams_[side][duel.heroes[side]];
    // At least 1, so the range for the hit points below is never reversed. A maximum of 1000 with
    // a cure of 1200 gives 1000 hit points.
    hero.maxHp = hero.originHp = std::max<int64_t>(start.maxHp, 1);
    hero.hp = std::clamp<int64_t>(start.cure, 0, hero.maxHp);
    hero.mp = start.mp;
  }
}

void Replay::ApplyOpening() {
  const Round& opening = CurrentDuel().rounds[0];
  if (!opening.Is(IS_INIT_ROUND)) return;
  TakeOpeningVitals(CurrentDuel());
  for (const BuffChange& change : opening.buffs) {
    if (change.kind == BuffChange::End || change.kind == BuffChange::Dispel) RemoveBuff(change);
    // Only the first duel's buffs can have come from a pet, so blessed_ no longer counts from the
    // second duel on.
    if (change.kind == BuffChange::Add && (duel_ > 0 || !blessed_[change.place.side])) AddBuff(change);
  }
  // The opening record is already applied and must not be played as a round.
  round_ = 1;
}

bool Replay::Falls(Side side) const {
  const Fighter& hero = teams_[side][CurrentDuel().heroes[side]];
  // True only until Fell marks the hero, so one death leads to one fall.
  return hero.hp == 0 && !hero.isFallen;
}

// The side acts next, with the same hero.
bool Replay::ContinuesNext(Side side) const {
  const auto now = RoundAt(round_), next = RoundAt(round_ + 1);
  return now && next && next->acting == side && next->helper == now->helper;
}

bool Replay::Revives(Side side) const {
  const Fighter& hero = teams_[side][CurrentDuel().heroes[side]];
  const auto gives_life = [](const Buff& buff) { return IsBuffType(buff.id, kRebornBuff); };
  // The buff helps only if another round follows; a side that acts next with the same helper comes
  // back without it.
  return ContinuesNext(side) || (RoundAt(round_ + 1) && std::ranges::any_of(hero.buffs, gives_life));
}

void Replay::Revive(Fighter& hero) {
  hero.isFallen = false;
  // The buff is used up, so it cannot revive the hero twice.
  std::erase_if(hero.buffs, [](const Buff& buff) { return IsBuffType(buff.id, kRebornBuff); });
}

void Replay::PlanFall() {
  for (const Side side : kBothSides) {
    if (!Falls(side)) continue;
    Fighter& hero = DuellistOf(side);
    // Such a hero flinches instead of dying, because his own action comes next.
    const bool waits_for_skill = hero.row && hero.row->isNoDeathAction == 1 && ContinuesNext(side);
    float lies = std::max(hero.anim.GetAnimTimeLen(AniType::Death1), kFallSeconds);
    if (waits_for_skill) {
      // A Hurt animation of 0.6 s makes the hero rise at 0.8 s.
      lies = kFallSeconds + hero.anim.GetAnimTimeLen(AniType::Hurt);
      Play(kFallSeconds, hero.place, AniType::Hurt);
      ShowEffect(kFallSeconds, hero.place, kDeathSkillEffect);
    }
    // Marks the hero before the other side is looked at; Revives does not read the mark, so the
    // order does no harm.
    Fell(hero, !waits_for_skill);
    if (!Revives(side)) {
      // Nothing more is planned for this hero, so the act only has to last until he is down.
      Last(lies);
      continue;
    }
    Add(lies, CueKind::Revive, {EventKind::Reborn, hero.place});
    Play(lies, hero.place, AniType::Appear);
    ShowEffect(lies, hero.place, kRebornEffect);
    Play(lies + kRebirthSeconds, hero.place, AniType::BattleIdle);
  }
}

void Replay::Fell(Fighter& hero, bool lies_down) {
  hero.isFallen = true;
  hero.mp = 0;
  Emit({EventKind::Fallen, hero.place});
  if (record_.isAirfight) ShowEffect(0, hero.place, kCrashEffect);
  if (!lies_down) return;
  Play(0, hero.place, AniType::Death1);
  const auto row = HeroSkillTemplateVODataCenter::GetTemplateVO(hero.entry.heroId, false);
  if (row) Tell(0, {EventKind::Sound, {}, {}, row->siwang});
}

void Replay::PlanFarewell() {
  SendHelperBack();
  // Without a winner neither side equals the empty optional, and both heroes are treated as
  // losers.
  const std::optional<Side> winner = CurrentDuel().winner;
  for (const Side side : kBothSides) {
    Fighter& hero = DuellistOf(side);
    if (side == winner) {
      Play(0, hero.place, AniType::BattleIdle);
      // The count is raised here and sent with the event, so the first win reports 1.
      Emit({EventKind::KillCombo, hero.place, {}, 0, ++hero.kills});
      continue;
    }
    // A loser who still had hit points falls now; one who fell in an earlier act does not fall
    // again.
    if (!hero.isFallen) Fell(hero, /*lies_down=*/true);
    if (!record_.isAirfight) ShowEffect(kFallSeconds, hero.place, kDefeatEffect);
  }
  Last(kFarewellSeconds);
}

}  // namespace game::replay
