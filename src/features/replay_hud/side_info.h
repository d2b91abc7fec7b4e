/*
 * Declares the part that shows one side of a replayed fight, used once for the left and once for
 * the right. ShowPlayer supplies the player's tag, while the overrides of ReplayPart keep the
 * team, the duellist and the bench in step with the replay.
 */
#pragma once

#include "features/replay_hud/public/pvp_base_panel.h"
#include "features/replay_hud/pvp_bars.h"
#include "widgets/players/player_tag.h"

namespace game {
struct PvpPlayerInfo;
}

namespace game::replay_hud {

// One side: the player, what is left of the team, and the hero who is fighting for it.
class PvpPanelInfo : public ReplayPart {
 public:
  // Decides through side() which team is read, so it has to be set before Init.
  Field<bool> isRight{"isRight", false};

  void ShowPlayer(const PvpPlayerInfo& info);

  void Init(const Replay& show) override;
  void OnReplayEvent(const Replay& show, const replay::Event& event) override;
  void Refresh(const Replay& show) override;
  void ShowAllBuff();

 private:
  Side side() const { return isRight ? Side::Right : Side::Left; }
  void ShowTeam(const Replay& show);
  void ShowDuellist(const replay::Fighter& hero);

  Field<PlayerTag> player_{"player"};
  Field<UIProgressBar> team_hp_{"campHpBar"};
  Field<UILabel> team_hp_label_{"labHp"};
  Field<UILabel> alive_label_{"teamHeroNumLab"};
  Field<Node> duel_card_{"duelCard"};
  Field<HeroPortraitCtrl> portrait_{"heroPortrait"};
  Field<UILabel> name_{"heroName"};
  Field<PvPHpSlider> hp_{"hpSlider"};
  Field<PvpMpPoint> mp_{"mpPoint"};
  Field<DuelWins> wins_{"wins"};
  Field<PvpheroItemCtrl> bench_item_{"heroItem"};

  Copies<PvpheroItemCtrl> bench_items_;
  // Only the first bench_size_ copies belong to this run; the rest are hidden leftovers.
  size_t bench_size_ = 0;
  // Empty from Init until the first Refresh that finds a duel.
  std::optional<replay::Place> duellist_;
  std::optional<float> boss_health_;  // as the fight begins
  NumberText team_hp_text_, alive_text_;
};

}  // namespace game::replay_hud
