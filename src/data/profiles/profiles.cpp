#include <map>
#include <utility>

#include "core/deadline.h"
#include "core/lifetime.h"
#include "data/profiles/other_player_data_center.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"
#include "data/role/self_uid.h"
#include "engine/base/log.h"
#include "enums/data_types.h"
#include "protocol/answers.h"
#include "protocol/role.h"
#include "tables/rows/constants.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

using RoleAndPart = std::pair<int64_t, int64_t>;  // a role, and the profile's kind or the hero's key
using ProfileCache = std::map<RoleAndPart, Shared<GC_Other_Role_Data_Msg>>;

struct OtherRoleHeroCache {
  Shared<GC_Requset_Hero_Data_Msg> otherRoleHeroData;
  Deadline fresh;
};
struct KnownPlayers {
  ProfileCache roleCacheDic, roleFromSDKCacheDic;
  std::map<RoleAndPart, OtherRoleHeroCache> roleHeroCacheDic;
  int32_t last_kind = 0;
};
PerLogin<KnownPlayers> known_players;

// False if the cache lacks it.
bool PublishProfile(const ProfileCache& cache, int64_t roleKey, int32_t kind) {
  known_players->last_kind = kind;
  const auto profile = cache.find({roleKey, kind});
  if (profile != cache.end()) Publish(EmDataType::OtherPlayerDetailData, {profile->second});
  return profile != cache.end();
}

// His own card is asked for anew each time, since his team changes under his hands.
bool IsOwn(int64_t role) { return role == RoleDataCenter::Info().roleKey || role == MUtils::GetSelfUID(); }

const AnswerHandlers kProfileHandlers{OtherPlayerDataCenter::ReceiveOtherRole,
                                      OtherPlayerDataCenter::ReceiveOtherRoleHero};

}  // namespace

int32_t OtherPlayerDataCenter::lastOtherFormationType() { return known_players->last_kind; }

void OtherPlayerDataCenter::RequestOtherRole(int64_t roleKey, int32_t infoType) {
  if (IsOwn(roleKey)) known_players->roleCacheDic.erase({roleKey, infoType});
  if (!PublishProfile(known_players->roleCacheDic, roleKey, infoType))
    RoleCGMessage::CG_Requset_Other_Role_Data(roleKey, infoType, true);
}

void OtherPlayerDataCenter::ReceiveOtherRole(const Shared<GC_Other_Role_Data_Msg>& msg) {
  known_players->roleCacheDic[{msg->roleId, msg->type}] = msg;
  Publish(EmDataType::OtherPlayerDetailData, {msg});
}

void OtherPlayerDataCenter::RequestOtherRoleFromSDK(int64_t roleKey, int32_t infoType) {
  if (!PublishProfile(known_players->roleFromSDKCacheDic, roleKey, infoType))
    LogError("no message of the chat has brought the profile of the role ", roleKey);
}

void OtherPlayerDataCenter::ReceiveOtherRoleFromSDK(const Shared<GC_Other_Role_Data_Msg>& msg) {
  known_players->roleFromSDKCacheDic[{msg->roleId, msg->type}] = msg;
}

void OtherPlayerDataCenter::RequestOtherRoleHero(int64_t roleKey, int64_t heroKey) {
  if (IsOwn(roleKey)) known_players->roleHeroCacheDic.erase({roleKey, heroKey});
  const auto hero = known_players->roleHeroCacheDic.find({roleKey, heroKey});
  const bool known = hero != known_players->roleHeroCacheDic.end();
  if (!known || hero->second.fresh.Passed()) RoleCGMessage::CG_Requset_Hero_Data(roleKey, heroKey, true);
  if (known) Publish(EmDataType::OtherPlayerHeroData, {hero->second.otherRoleHeroData});
}

void OtherPlayerDataCenter::ReceiveOtherRoleHero(const Shared<GC_Requset_Hero_Data_Msg>& msg) {
  const auto constants = StaticDataCenter::GetConstVO();
  const int64_t seconds = constants ? constants->lookover_OtherPeople_CheckCD : 0;
  known_players->roleHeroCacheDic[{msg->roleKey, msg->heroKey}] = {msg, Deadline::In(seconds * 1000)};
  Publish(EmDataType::OtherPlayerHeroData, {msg});
}

}  // namespace game
