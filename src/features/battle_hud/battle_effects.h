#pragma once

#include "engine/ui/sprite.h"
#include "features/battle_hud/hud_part.h"

namespace game::battle_hud {

// The banners of a fight's start, its last wave and its end, and the wait for the result.
class BattleEffects : public HudPart {
 public:
  void Init(const BattleWorld& world) override;
  void OnBattleEvent(const BattleWorld& world, const battle::Event& event) override;
  void Refresh(const BattleWorld& world) override;

  // Between the start banner and the fight, the controls are back already.
  bool IsStartEffectOver(const BattleWorld& world) const;
  // The result has arrived. Returns whether it must wait until the heroes have cheered, and is shown then.
  bool HoldBackResult();

  void OnClickContinueShowResult();
  void ShowDmgInformation();

  struct Banner;

 private:
  void PlayBattleEffect(const Banner& banner, std::string_view text);
  void PlayBattleEndEffect(const BattleWorld& world, bool isWin);
  void AnimateBanner();
  void CountDownToResult();

  Field<UIWidget> cover_{"blackCover"};
  Field<UIWidget> banner_{"banner"};
  Field<UISprite> ribbon_{"ribbon"};
  Field<UISprite> fan_{"fan"};
  Field<UISprite> mark_{"mark"};
  Field<UILabel> caption_{"caption"};
  Field<Node> ending_{"ending"};
  Field<UILabel> continue_{"tapToContinueResult"};
  Field<Node> top_heroes_{"topHeroes"};

  Ptr<const Banner> playing_;
  float seconds_ = 0;
  bool celebrates_ = false, result_waits_ = false;
  float autoContinueTime_ = 0;
  std::string continue_format_, last_wave_;
  NumberText continue_text_;
};

}  // namespace game::battle_hud
