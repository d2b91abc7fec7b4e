/*
 * Holds what the server says about the treasure box and the roulette for the current login, and
 * loads and plays advert films. The Keep overloads copy answers into the state that State() hands
 * out. WatchFilm plays a film, reports how it ended and calls LoadFilm for the next one.
 */
#include "data/adverts/adverts.h"

#include <nlohmann/json.hpp>

#include "core/lifetime.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/dots/server_dots.h"
#include "data/login/game_servers.h"
#include "data/mirror.h"
#include "data/role/role_data_center.h"
#include "enums/activities.h"
#include "enums/functions.h"
#include "enums/red_points.h"
#include "protocol/system.h"
#include "shell/audio_manager.h"
#include "shell/download_manager.h"
#include "shell/tokens.h"

namespace game {
namespace {

PerLogin<AdvertManager::Events> advert_events;

// No music while it lives. The player's switch stays on, since the game may end under a film.
class Silence {
 public:
  Silence() {
    if (was_on_) AudioMgr::LetMusicPlay(false);
  }
  ~Silence() {
    if (was_on_) AudioMgr::LetMusicPlay(true);
  }
  // A copy would switch the music on again at its own end, while the first still wants silence.
  Silence(const Silence&) = delete;

 private:
  // Read before the constructor's body runs, so music that was already off stays off afterwards.
  const bool was_on_ = AudioMgr::IsMusicOn();
};

const Registered<ServerDot> kAdvertDots{
    {EmRedPointType::Advert_TreasureBox, 0, EmRedPointType::Advert_TreasureBox},
    {EmRedPointType::Advert_Roulette, 0, EmRedPointType::Advert_Roulette}};

}  // namespace

AdvertManager::Events& AdvertManager::State() { return *advert_events; }

void AdvertManager::Keep(const GC_Watch_Video_Progress_Details_Msg& answer) {
  // Assigns the whole struct: a field not named here would fall back to its default. The
  // roulette's overload below sets single fields and leaves others as they were.
  advert_events->advertBaoxiangData = {.num = answer.num,
                                       .count = answer.count,
                                       .vipLevel = answer.vipLevel,
                                       .rewardState = answer.state,
                                       .item = answer.item,
                                       .items = answer.items};
}

void AdvertManager::Keep(const GC_Turntable_Details_Msg& answer) {
  AdvertRouletteData& data = advert_events->advertRouletteData;
  data.itemId = answer.itemId;
  data.state = answer.state;
  data.chouNum = answer.chouNum;
  data.chouCount = answer.chouCount;
  data.freeNum = answer.freeNum;
  data.vipLevel = answer.vipLevel;
  data.items = ItemsOf(answer.items);
}

bool AdvertManager::GetTreasureActivityStatus() {
  const auto activity = ListedActivities::GetActivityByTYpe(ActivityType::AdvertBaoxiangActivity);
  // The activity is tested before its end time is read, as it may not be listed.
  return RoleDataCenter::IsFunctionOpened(EmFunctionID::ADVERT_BAOXIANG) && activity &&
         !Deadline::At(activity->activityListData->endTime).Passed();
}

void AdvertManager::LoadFilm() {
  // An ordered object keeps the keys in the order written here. The role's key goes out as text.
  const nlohmann::ordered_json viewer = {{"roleKey", std::to_string(RoleDataCenter::Info().roleKey)},
                                         {"serverKey", GameServers::Current().GetEffectServerId()}};
  FilmPort::Get().Load(DownloadManager::Get().Setting("filmPlacement"), viewer.dump());
}

KXTask<bool> AdvertManager::WatchFilm() {
  // This and the silence last until the coroutine ends, so touches stay blocked and music off
  // through the wait, the report and the loading.
  const BlockToken touches = BlockTouches();
  const Silence silence;
  const auto film = [] {
    const KXTaskProducer<bool> end;
    // The callback keeps its own copy of end, because the local one is gone by the time the film
    // is over.
    FilmPort::Get().Play([end](bool watched) { end->TrySetResult(watched); });
    return end->Task();
  }();
  const bool watched = co_await film;
  // The answer to any request also brings what the film has earned.
  watched ? SystemCGMessage::CG_Sys_GetTime(true) : ActivityCGMessage::CG_Look_Advertis_Loss(true);
  // Runs whether or not the film was watched to its end, so that the next call has one to play.
  LoadFilm();
  co_return watched;
}

}  // namespace game
