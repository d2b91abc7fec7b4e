#pragma once

#include "battle/replay/events.h"
#include "battle/replay/fighter.h"
#include "battle/sim/level.h"

namespace game {
struct PvpShowTemplateVO;
struct SkillTemplateVO;
}  // namespace game

namespace game::replay {

bool IsBuffType(int32_t buffID, int32_t typeID);
// Heroes from this position on are the second team, which waits unseen.
int32_t FirstTeamSize();
inline constexpr int32_t kFightMark = 999;  // where the duellists meet
constexpr int32_t OnSide(Side side, int32_t mark) { return side == Side::Left ? mark : -mark; }

// Plays a record as a show, tick by tick. The same record always ends with the hit points that it states,
// however far it was played before Skip, and it ends whatever the record, the level or the tables lack.
//
// The show is a row of acts. An act is planned as a list of cues when it begins; what it changes for good is
// booked when it ends, so that a skipped act leaves the same behind as a played one.
class Replay {
 public:
  enum class Act : uint8_t { Entrance, Pets, Arrival, Round, Fall, Farewell, Over };

  Replay(FightRecord record, const battle::Level& level);

  void Step();          // 1/30 s
  void Skip();          // to the end at once
  void SkipEntrance();  // for one who has seen it
  bool IsOver() const { return act_ == Act::Over; }
  Act CurrentAct() const { return act_; }
  // The entrance keeps its pace, whatever the speed of the replay.
  bool KeepsPace() const { return act_ == Act::Entrance; }
  // A hero casts a skill: the screen is dark, and time runs slowly.
  bool InCastSkillScreenEffect() const { return dark_; }
  int32_t Ticks() const { return ticks_; }

  const FightRecord& Source() const { return record_; }
  std::span<const Fighter> Team(Side side) const { return teams_[side]; }
  const Fighter& At(Place place) const { return teams_[place.side][place.index]; }
  Ptr<const Fighter> Duellist(Side side) const;  // null before the first duel
  const Pet& PetOf(Side side) const { return pets_[side]; }
  int32_t DuelIndex() const { return duel_; }    // -1 before the first
  int32_t RoundIndex() const { return round_; }  // in the duel

  int32_t HeroCount(Side side) const;   // statues are not counted
  int32_t AliveCount(Side side) const;  // during the entrance, those who have come
  int64_t TeamHp(Side side) const;      // what all heroes have left
  int64_t TeamMaxHp(Side side) const;

  // What has happened since the last ClearEvents, in order.
  std::span<const Event> Events() const { return events_; }
  void ClearEvents() { events_.clear(); }

 private:
  enum class CueKind : uint8_t { Tell, Clip, Hit, Appear, Darken, Lighten, Bless, Revive };
  struct Cue {
    int32_t tick = 0;
    CueKind kind{};
    Event event{};
    battle::AniType clip{};
  };
  struct Leap {
    Place who;
    Vec3 from, to;
    float seconds = 0;
  };

  void Emit(const Event& event);
  void Add(float seconds, CueKind kind, const Event& event, battle::AniType clip = {});
  void Tell(float seconds, const Event& event) { Add(seconds, CueKind::Tell, event); }
  void Play(float seconds, Place who, battle::AniType clip) { Add(seconds, CueKind::Clip, {{}, who}, clip); }
  void ShowEffect(float seconds, Place who, int32_t effect);  // a release effect; none for ids below 1
  void Last(float seconds);                                   // the act takes at least that long
  void Perform(const Cue& cue);
  void Begin(Act act);

  // acts.cpp: what leads from round to round.
  void EndAct();
  void NextAct();
  void BeginDuel();
  void BeginRound();
  void PlanEntrance();
  void ShowWeather(float seconds);
  void PlanPets(float seconds);
  void Bless(Side side);
  void PlanArrival();
  void BringIn(Side side, Ptr<const Duel> before);
  void TakeOpeningVitals(const Duel& duel);
  void ApplyOpening();
  void PlanFall();
  void Revive(Fighter& hero);
  void Fell(Fighter& hero, bool lies_down);
  void PlanFarewell();
  bool Falls(Side side) const;
  bool Revives(Side side) const;
  bool ContinuesNext(Side side) const;
  Fighter& Hero(Place place) { return teams_[place.side][place.index]; }
  Fighter& DuellistOf(Side side) { return teams_[side][CurrentDuel().heroes[side]]; }
  const Duel& CurrentDuel() const { return record_.duels[duel_]; }
  Ptr<const Round> RoundAt(int32_t index) const;
  Vec3 MarkAt(int32_t id) const;  // the origin where the level lacks the mark
  battle::AnimationController& AnimOf(Place place);
  void MoveLeapers();

  // rounds.cpp: one round.
  void PlanRound();
  void PlanBuffRound(const Round& round);
  void PlanAttack(const Round& round, Fighter& actor, const Fighter& target);
  void PlanSkill(const Round& round, Fighter& actor, const Fighter& target, const SkillTemplateVO& skill);
  void PlanHit(float seconds, const Fighter& actor, const Fighter& target, int32_t effect);
  float PlanShot(float seconds, const Fighter& actor, const Fighter& target,
                 int32_t effect);  // until it lands
  float PlanStatue(float seconds, const Fighter& actor, int32_t skill, int32_t screenType);
  void PlanSmoke(float start, const Fighter& actor, const PvpShowTemplateVO& show);
  Fighter& ActorOf(const Round& round);
  void SendHelperBack();
  void Land(const Event& hit);
  void TakeShare(const Event& hit, Side side);
  void Settle();

  // bookkeeping.cpp: hit points and buffs.
  void Correct(const Round& round);
  void Foresee(const Round& round);
  void StartBuffs(const Round& round);
  void EndBuffs(const Round& round);
  void UpdateBuffs(const Round& round);
  void AddBuff(const BuffChange& change);
  void RemoveBuff(const BuffChange& change);

  FightRecord record_;
  std::vector<battle::LevelPost> marks_;
  Sides<std::vector<Fighter>> teams_;
  Sides<Pet> pets_;
  Sides<bool> blessed_;  // by their pets

  Act act_ = Act::Entrance;
  int32_t ticks_ = 0, duel_ = -1, round_ = 0;
  bool dark_ = false, skipping_ = false;

  std::vector<Cue> cues_;  // of the act, by tick
  size_t next_cue_ = 0;
  int32_t act_ticks_ = 0, act_length_ = 0;
  std::vector<Leap> leaps_;
  std::vector<Event> events_;

  // Of the round.
  struct Vitals {
    int64_t hp = 0, shield = 0;
  };
  Sides<Vitals> stated_;  // at its end
  Sides<Outcome> rest_;   // what the hits that are still to land will do
  int32_t hits_left_ = 0;
  int64_t skill_total_ = 0;  // of all casts in a row
  std::optional<Place> helper_;
  Fighter::Stance helper_stance_{};  // to which he returns
};

}  // namespace game::replay
