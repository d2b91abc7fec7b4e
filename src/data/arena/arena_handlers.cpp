/*
 * Turns the server's arena answers into changes of the data centers and then publishes or shows
 * the result, so that listeners find the new state in place. The answer about another player's
 * heroes is shared with the club, whose panel may be opened by it. Nothing here is called by name
 * from elsewhere: the two static objects at the end register the handlers and the arena function.
 */
#include "data/arena/arena_data_center.h"
#include "data/club/club_data_center.h"
#include "data/club/member_card.h"
#include "data/dots/dots.h"
#include "data/heroes/hero_dots.h"
#include "data/profiles/other_player_data_center.h"
#include "data/publish.h"
#include "data/pvp/pvp_data_center.h"
#include "data/role/functions.h"
#include "data_types/ARENA_DATA.h"
#include "enums/functions.h"
#include "panels/ClubRoleOwnHeroPanel.h"
#include "protocol/answers.h"
#include "protocol/arena.h"
#include "shell/pop_tips.h"
#include "shell/texts.h"
#include "shell/toast.h"

namespace game {
namespace {

void GC_Show_Arena(const Shared<GC_Show_Arena_Msg>& msg) {
  ArenaDataCenter::OnArenaDataReceived(*msg);
  Publish(EmDataType::ARENA_DATA);
  TouchDots(HeroDots::PvpHaveStrongHero);
}

void GC_Arena_Embattle_Hero(const Shared<GC_Arena_Embattle_Hero_Msg>& msg) {
  ArenaDataCenter::OnMyFormationDataReceived(*msg);
  Publish(EmDataType::ARENA_DATA);
}

void GC_Show_RoleHero(const Shared<GC_Show_RoleHero_Msg>& msg) {
  PvpDataCenter::ShowRoleHero(msg);
  // With a member, the data center below is passed false and the club panel opens after it has the
  // data. Without one it is passed true, and nothing is opened from here.
  const auto member = TakeShownClubMember(msg->arenaInfo->roleKey);
  OtherPlayerDataCenter::OnOthersRoleInfoReceived(*msg, !member);
  if (member) Open(panels::ClubRoleOwnHeroPanel, member);  // which leads to the team
}

void GC_Arena_Worship(const Shared<GC_Arena_Worship_Msg>& msg) {
  Toast("Arena_WarshipSuccess");
  // An answer without gold shows the toast alone.
  if (msg->gold > 0) UIPopTipsManager::PopText(TextOf("OrnamentResult_GetGold", msg->gold));
}

const AnswerHandlers kArenaHandlers{GC_Show_Arena, GC_Arena_Embattle_Hero, GC_Show_RoleHero, GC_Arena_Worship,
                                    ArenaDataCenter::OnRecordBroken};

const Registered<TopicFunction> kArenaFunction{
    {.id = EmFunctionID::Arena,
     .opened = [] { ArenaDataCenter::RequestArenaList(/*wait=*/true); },
     .has_city_dot = true}};

}  // namespace
}  // namespace game
