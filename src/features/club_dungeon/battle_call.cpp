#include "data/club/club_battle_data_center.h"
#include "data/club/own_club.h"
#include "data/dots/dots.h"
#include "data_types/CLUB_BATTLE_ENTER.h"
#include "data_types/CLUB_BATTLE_HERO_UPDATE.h"
#include "data_types/CLUB_BATTLE_MY_HERO.h"
#include "engine/scene/component_class.h"
#include "framework/panels/screen_part.h"

namespace game::club_dungeon {
namespace {

using Dungeon = ClubBattleDataCenter;

// By day a castle wants the player's hero, in the evening his fights wait there.
bool IsCalled() {
  if (Dungeon::State().clubBattleStatus == Dungeon::CLUB_BATTLE_STATUS_PREPARE)
    return !Dungeon::IsMyHeroHelped();
  if (!Dungeon::IsFighting() || !Dungeon::IsMyHeroHelped()) return false;
  const auto castle = Dungeon::GetMyCastleInfo();
  return castle && castle->isCompletePvP != 1 && castle->challenge > 0;
}

// On a screen that leads to the dungeon: keeps the dot that tells that the player is wanted there.
class ClubBattleCall : public ScreenPart {
 public:
  void OnEnable() override {
    Watch(
        {EmDataType::CLUB_BATTLE_ENTER, EmDataType::CLUB_BATTLE_HERO_UPDATE, EmDataType::CLUB_BATTLE_MY_HERO},
        &ClubBattleCall::Show);
    AskWith(&ClubBattleCall::Ask);
  }

 private:
  void Ask() {
    constexpr bool kShowsLoading = false;
    const int32_t club = OwnShortClubId();
    ClubBattleCGMessage::CG_Club_Battle_Status(club, kShowsLoading);
    ClubBattleCGMessage::CG_Club_Enter_Battle(club, kShowsLoading);
    ClubBattleCGMessage::CG_Club_Battle_Show_Help_Hero(club, kShowsLoading);
  }
  void Show() { SetDot("ClubDungeon", IsCalled()); }
};

const ComponentClass<ClubBattleCall> kCallClass;

}  // namespace
}  // namespace game::club_dungeon
