/*
 * Brings the server's broadcasts to the horns on the screen. System broadcasts wait in a pool,
 * from which a timer plays one per round; an empty pool makes the round ask the server for more.
 * The other answers skip the pool and sound at once. RequestLouder has to be called once to start
 * the loop, which then arms itself again after each round.
 */
#include "data/role/broadcasts.h"

#include <deque>

#include "core/lifetime.h"
#include "data/login_timers.h"
#include "data/mirror.h"
#include "data/role/role_screens.h"
#include "protocol/answers.h"
#include "protocol/broadcast.h"
#include "shell/screen_slot.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

constexpr int32_t kPlayerBroadcast = 1, kSystemBroadcast = 2;
constexpr int32_t kMinHornPause = 1000;  // a table without the pause must not flood the server

PerLogin<std::deque<Shared<Broadcast>>> broadcast_pool;

void Sound(HornScreen::Horn horn, const Shared<Broadcast>& broadcast) {
  ScreenSlot<HornScreen>::Call(&HornScreen::AddTVNoticeToPool, horn, broadcast);
}

void RouteBroadcast(const Shared<Broadcast>& broadcast) {
  // A broadcast of another type matches neither line and is dropped.
  if (broadcast->type == kPlayerBroadcast) Sound(HornScreen::Horn::Player, broadcast);
  if (broadcast->type == kSystemBroadcast) Sound(HornScreen::Horn::System, broadcast);
}

bool PlayNextBroadcast() {
  if (broadcast_pool->empty()) return false;
  // The copy keeps the broadcast alive after it has left the pool.
  const Shared<Broadcast> next = broadcast_pool->front();
  broadcast_pool->pop_front();
  RouteBroadcast(next);
  return true;
}

void UpdateLouder() {
  if (!PlayNextBroadcast()) BroadcastCGMessage::CG_Get_SystemBroadcastList(false);
  // Armed again whether something was played or not, since the loop would otherwise end here.
  RequestLouder();
}

void GC_Get_BroadcastList(const Shared<GC_Get_BroadcastList_Msg>& msg) {
  for (const auto& broadcast : ItemsOf(msg->broadcastList)) RouteBroadcast(broadcast);
}

void GC_Get_Broadcast(const Shared<GC_Get_Broadcast_Msg>& msg) { RouteBroadcast(msg->broadcastList); }

void GC_Get_SystemBroadcastList(const Shared<GC_Get_SystemBroadcastList_Msg>& msg) {
  for (const auto& broadcast : ItemsOf(msg->systemBroadcastList)) broadcast_pool->push_back(broadcast);
  // Plays the front of the pool now instead of waiting for the next round. Of 3 broadcasts
  // arriving at an empty pool, one sounds here and two are left for the timer.
  PlayNextBroadcast();
}

void GC_NoticeBroadcastList(const Shared<GC_NoticeBroadcastList_Msg>& msg) {
  // These go to the new player horn whatever their type says, so RouteBroadcast is not used.
  for (const auto& broadcast : ItemsOf(msg->noticeBroadcastList))
    Sound(HornScreen::Horn::NewPlayer, broadcast);
}

const AnswerHandlers kBroadcastHandlers{GC_Get_BroadcastList, GC_Get_Broadcast, GC_Get_SystemBroadcastList,
                                        GC_NoticeBroadcastList};

}  // namespace

void RequestLouder(int32_t time) {
  // A pause of 400 in the table becomes 1000, and 5000 stays. The lower bound covers only this
  // case; a time given by the caller is used as it is.
  if (time == 0) time = std::max(StaticDataCenter::GetConstVO()->hornrequesttime, kMinHornPause);
  StartLoginTimer("Louder", time, UpdateLouder);
}

}  // namespace game
