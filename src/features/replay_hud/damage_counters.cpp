/*
 * Counts the damage in a replay and shows it as numbers. DamageTally adds up the hits of one
 * dealer at a time; PvpPanelDamageCtrl feeds it with the hits of its own side, and
 * PvpPanelTotalDamageCtrl keeps a single sum against the world boss. Events change the sums and
 * make the displays appear, while Refresh writes the numbers.
 */
#include "features/replay_hud/damage_counters.h"

#include "data/pvp/pvp_data_center.h"
#include "engine/scene/world.h"
#include "enums/modes.h"
#include "features/replay_hud/public/pvp_base_panel.h"
#include "shell/texts.h"
#include "widgets/live_values.h"
#include "widgets/scene/battle_behaviours.h"

namespace game::replay_hud {

void DamageTally::Add(int64_t damage, int32_t round, replay::Place dealer) {
  // Dealer and round are compared before they are overwritten below. Damage lasts as long as the
  // dealer, hits only as long as the round: 100 in round 1 and twice 50 in round 2 give 200 damage
  // and 2 hits. A hit of 30 by another hero then starts again with 30 and 1.
  if (dealer_ != dealer) damage_ = 0;
  hits_ = dealer_ == dealer && round_ == round ? hits_ + 1 : 1;
  damage_ += std::abs(damage);
  dealer_ = dealer;
  round_ = round;
}

namespace {

// The damage that a side's hero has dealt, and his hits in this round. It goes when he has lost a duel.
class PvpPanelDamageCtrl : public ReplayPart {
 public:
  Field<bool> isRight{"isRight", false};

  void Init(const Replay&) override {
    tally_ = {};
    text_.Forget();
    node().SetActive(false);
  }

  void OnReplayEvent(const Replay& show, const replay::Event& event) override {
    const Side side = isRight ? Side::Right : Side::Left;
    if (event.kind == EventKind::DuelBegan) {
      const auto hero = show.Duellist(side);
      // A hero who stays for the next duel keeps his number in sight. For a newcomer it hides
      // until he deals damage; his first hit then resets the tally.
      if (hero && hero->place != tally_.Dealer()) node().SetActive(false);
    }
    if (event.kind == EventKind::KillCombo && event.who.side != side) node().SetActive(false);
    // In a damage event `who` is the one struck and `other` the dealer. Damage within the same
    // side is left out.
    if (event.kind != EventKind::Damage || event.other.side != side || event.who.side == side) return;
    const int64_t damage = event.value + event.shield;  // also what a shield takes
    tally_.Add(damage, show.RoundIndex(), event.other);
    // A hit that does 0 still counts as a hit, but doesn't bring up a hidden display.
    if (damage != 0) node().SetActive(true);
    combo_->node().SetActive(tally_.Hits() > 1);
    if (tally_.Hits() > 1) combo_->Init(hits_->node());
  }

  void Refresh(const Replay&) override {
    text_.Show(*damage_, "{0:N0}", tally_.Damage());
    hits_text_.Show(*hits_, "×{0}", tally_.Hits());
  }

 private:
  Field<UILabel> damage_{"DamageLab"};
  Field<BattleBehaviorCombo> combo_{"ComboNumWidget"};
  Field<UILabel> hits_{"ComboNum"};
  DamageTally tally_;
  NumberText text_, hits_text_;
};

// All that the player's team has done to the world boss. It jumps with each hit.
class PvpPanelTotalDamageCtrl : public ReplayPart {
 public:
  void Init(const Replay&) override {
    total_ = 0;
    text_.Forget();
    format_ = TextOf("Replay_TotalDamage");
    node().SetActive(false);
  }

  void OnReplayEvent(const Replay&, const replay::Event& event) override {
    if (event.kind != EventKind::Damage || event.who.side != Side::Right) return;
    if (PvpDataCenter::pvpType() != EmPVPType::WorldBoss) return;
    total_ += std::abs(event.value);
    // Each hit starts the jump from the beginning, even if the last one is still running.
    seconds_ = 0;
    node().SetActive(true);
  }

  void Refresh(const Replay&) override {
    if (!node().IsActive()) return;
    constexpr float kGrowSeconds = 0.1f, kGrowth = 0.3f;
    text_.Show(*damage_, format_, total_);
    seconds_ += world().Clock().delta;
    const bool grows = seconds_ < kGrowSeconds;
    // Grows evenly towards 1.3 and then drops straight back to 1: after 0.05 seconds the scale is
    // 1.15.
    damage_->node().SetScale(grows ? 1 + kGrowth * seconds_ / kGrowSeconds : 1);
  }

 private:
  Field<UILabel> damage_{"totalDamageLab"};
  std::string format_;
  int64_t total_ = 0;
  float seconds_ = 0;
  NumberText text_;
};

const ComponentClass<PvpPanelDamageCtrl> kDamageClass;
const ComponentClass<PvpPanelTotalDamageCtrl> kTotalDamageClass;

}  // namespace
}  // namespace game::replay_hud
