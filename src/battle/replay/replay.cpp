/*
 * Drives the show from act to act. Begin clears the cues of the last act and plans the next, and
 * Add keeps the new cues in order of time. Step performs each cue when its tick comes; once the
 * act's length is reached, EndAct books its results and NextAct leads on. Skip makes the same two
 * calls without waiting or performing cues, and both stop at Act::Over.
 */
#include "battle/replay/replay.h"

#include <algorithm>
#include <cmath>

#include "battle/sim/tick.h"
#include "tables/rows/base.h"
#include "tables/rows/pets.h"
#include "tables/static_data_center.h"

namespace game::replay {
namespace {

using battle::AniType;

constexpr float kLongestAct = 20;  // seconds; against rows with absurd times
constexpr float kJumpHeight = 150;
constexpr int32_t kStatueMark = 14, kPetMark = 20;

// Rounds up to whole ticks: at 30 ticks a second, 0.5 s gives 15 and 0.51 s gives 16. The small
// subtraction keeps a product just above a whole number, such as 3.0001, from costing an extra
// tick. Negative times give 0.
int32_t TicksOf(float seconds) {
  return static_cast<int32_t>(
      std::ceil(std::clamp(seconds, 0.0f, kLongestAct) * battle::kTicksPerSecond - 1e-3f));
}

// The first team's last hero stands on the last post. The second team waits behind the first.
int32_t PostOf(int32_t index, const std::vector<HeroEntry>& team) {
  if (team[index].IsStatue()) return kStatueMark;
  const int32_t posts = FirstTeamSize(), first = std::min(posts, static_cast<int32_t>(team.size()));
  // With five posts, a team of three stands on 3, 4 and 5. In a team of eight, index 7 shares post
  // 3 with index 2, because the second team repeats the posts of the first.
  return posts - (first - 1 - index % posts);
}

}  // namespace

Replay::Replay(FightRecord record, const battle::Level& level)
    : record_(std::move(record)), marks_(level.posts) {
  events_.reserve(256);
  cues_.reserve(128);
  for (const Side side : kBothSides) {
    const std::vector<HeroEntry>& team = record_.teams[side];
    for (int32_t i = 0; i < std::ssize(team); ++i) {
      Fighter& hero = teams_[side].emplace_back(Place{side, i}, team[i]);
      const bool is_boss = record_.isClubBoss && side == Side::Right && i == 0;
      hero.home = hero.position = MarkAt(OnSide(side, is_boss ? kFightMark : PostOf(i, team)));
    }
    const int32_t mark = OnSide(side, kPetMark), id = record_.pets[side];
    const auto row = id != 0 ? PetTemplateVODataCenter::GetTemplateVO(id, true) : nullptr;
    // Without a row or a mark the pet keeps id 0, which means none.
    if (row && std::ranges::count(marks_, mark, &battle::LevelPost::id) > 0) {
      pets_[side] = {.id = id, .model = row->model, .position = MarkAt(mark)};
      pets_[side].anim.SetModel(row->model);
    }
  }
  if (!record_.duels.empty()) TakeOpeningVitals(record_.duels.front());
  // Comes last, because planning needs the teams, marks and pets set up above.
  Begin(Act::Entrance);
}

// At least 1, since PostOf divides by it.
int32_t FirstTeamSize() { return std::max(StaticDataCenter::GetConstVO()->pvpBattleHeroSize, 1); }

Vec3 Replay::MarkAt(int32_t id) const {
  const auto mark = std::ranges::find(marks_, id, &battle::LevelPost::id);
  return mark == marks_.end() ? Vec3() : mark->position;
}

Ptr<const Fighter> Replay::Duellist(Side side) const {
  // Null as well when duel_ lies past the last duel, as in a record without duels.
  return duel_ < 0 || duel_ >= std::ssize(record_.duels) ? nullptr
                                                         : &teams_[side][CurrentDuel().heroes[side]];
}

int32_t Replay::HeroCount(Side side) const {
  return static_cast<int32_t>(
      std::ranges::count_if(teams_[side], [](const Fighter& hero) { return !hero.entry.IsStatue(); }));
}

int32_t Replay::AliveCount(Side side) const {
  const int32_t first_team = FirstTeamSize();
  return static_cast<int32_t>(std::ranges::count_if(teams_[side], [&](const Fighter& hero) {
    // Only the first team is counted in as it appears. With a first team of five, eight heroes and
    // two arrivals, the count is 5: the two and the three who wait in the second team.
    const bool is_to_come =
        act_ == Act::Entrance && hero.place.index < first_team && hero.stance == Fighter::Stance::Hidden;
    return !hero.entry.IsStatue() && !hero.isFallen && !is_to_come;
  }));
}

int64_t Replay::TeamHp(Side side) const {
  int64_t sum = 0;
  // A fallen hero adds nothing here, but his maximum still counts in TeamMaxHp.
  for (const Fighter& hero : teams_[side]) sum += hero.isFallen ? 0 : hero.hp;
  return sum;
}

int64_t Replay::TeamMaxHp(Side side) const {
  int64_t sum = 0;
  for (const Fighter& hero : teams_[side]) sum += hero.maxHp;
  return sum;
}

void Replay::Emit(const Event& event) {
  if (!skipping_) events_.push_back(event);
}

void Replay::Add(float seconds, CueKind kind, const Event& event, AniType clip) {
  const int32_t tick = TicksOf(seconds);
  // The upper bound puts a new cue behind those of the same tick, so they are performed in the
  // order in which they were added.
  const auto place = std::ranges::upper_bound(cues_, tick, {}, &Cue::tick);
  cues_.insert(place, {tick, kind, event, clip});
  act_length_ = std::max(act_length_, tick);
}

void Replay::Last(float seconds) { act_length_ = std::max(act_length_, TicksOf(seconds)); }

battle::AnimationController& Replay::AnimOf(Place place) {
  return place.index == kPet ? pets_[place.side].anim : Hero(place).anim;
}

void Replay::Perform(const Cue& cue) {
  const Place who = cue.event.who;
  switch (cue.kind) {
    case CueKind::Tell: return Emit(cue.event);
    case CueKind::Clip: AnimOf(who).PlayAni(cue.clip); return;
    case CueKind::Hit: return Land(cue.event);
    case CueKind::Darken: dark_ = true; return;
    case CueKind::Lighten: dark_ = false; return;
    case CueKind::Bless: return Bless(who.side);
    // The hero is revived first, so that the event tells of something already done.
    case CueKind::Revive: Revive(Hero(who)); return Emit(cue.event);
    case CueKind::Appear:
      // A pet's index is -1 and must not reach Hero, which would index the team with it.
      if (who.index == kPet) {
        pets_[who.side].isShown = true;
      } else {
        Hero(who).stance = Fighter::Stance::Bench;
      }
      AnimOf(who).PlayAni(AniType::Appear);
  }
}

void Replay::Step() {
  if (IsOver()) return;
  ++ticks_;
  ++act_ticks_;
  for (const Side side : kBothSides) {
    for (Fighter& hero : teams_[side]) hero.anim.Update();
    pets_[side].anim.Update();
  }
  MoveLeapers();
  // A round without a show ends in the tick in which it begins. Each turn leads on in the record.
  while (!IsOver()) {
    while (next_cue_ < cues_.size() && cues_[next_cue_].tick <= act_ticks_) Perform(cues_[next_cue_++]);
    if (act_ticks_ < act_length_) return;
    EndAct();
    NextAct();
  }
}

void Replay::Skip() {
  // Emit drops events while this is set, so a skip does not flood the listener with all that it
  // passes over.
  skipping_ = true;
  while (!IsOver()) {
    EndAct();
    NextAct();
  }
  skipping_ = false;
  for (const Side side : kBothSides) {
    for (Fighter& hero : teams_[side]) {
      // The skipped cues played no clips, so the fallen are given theirs here.
      if (hero.isFallen) hero.anim.PlayAni(AniType::Death1);
    }
  }
  // Sent here because Begin's own Ended was dropped while skipping.
  Emit({EventKind::Ended});
}

void Replay::SkipEntrance() {
  if (act_ != Act::Entrance) return;
  EndAct();
  Begin(Act::Pets);
  // Has to follow Begin, which clears the cues.
  ShowWeather(0);
}

void Replay::MoveLeapers() {
  for (const Leap& leap : leaps_) {
    const float now = static_cast<float>(act_ticks_) * battle::kTickSeconds;
    // A leap of 0 seconds counts as finished at once, which also avoids dividing by zero.
    const float part = now < leap.seconds ? now / leap.seconds : 1;
    // Worked out anew from both ends each time, so no error adds up. The height follows a
    // parabola: 112.5 after a quarter of the time, 150 halfway and 0 on landing.
    Hero(leap.who).position =
        Lerp(leap.from, leap.to, part) + Vec3(0, 4 * kJumpHeight * part * (1 - part), 0);
  }
}

void Replay::Begin(Act act) {
  using enum Act;
  act_ = act;
  cues_.clear();
  leaps_.clear();
  next_cue_ = 0;
  // Reset before planning, because Add and Last only ever lengthen an act, and a length left over
  // would hold up the next one.
  act_ticks_ = act_length_ = 0;
  switch (act) {
    case Entrance: return PlanEntrance();
    case Pets: return PlanPets(0);
    case Arrival: return PlanArrival();
    case Round: return PlanRound();
    case Fall: return PlanFall();
    case Farewell: return PlanFarewell();
    case Over: return Emit({EventKind::Ended});
  }
}

void Replay::ShowEffect(float seconds, Place who, int32_t effect) {
  if (effect > 0) Tell(seconds, EffectOn(who, effect));
}

}  // namespace game::replay
