#pragma once

#include <string>

#include "data/club/club_war_data_center.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/scene/world.h"
#include "engine/ui/sprite.h"
#include "features/club_war/match_tree.h"

namespace game::club_war {

constexpr int32_t kNoSkin = 0;  // the war doesn't tell which skins the heroes wear

Shared<GC_Show_Club_Fight_Info_Msg> War();  // null before it is known
Phase CurrentPhase();
std::string_view WhyNoBattle();  // outside of the fighting
std::string StageText();         // the round and its phase
void AskForWar();
// Lets the player watch an attack again.
void ShowReport(const FightInfo& attack);

// The three stars of a city. The piece is `WarStars`.
class ClubWarStarCtrl : public Component {
 public:
  void SetStar(int32_t star);

 private:
  Field<std::vector<Ref<UISprite>>> stars{"stars"};
};

}  // namespace game::club_war
