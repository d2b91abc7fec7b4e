/*
 * Caches what the server tells of other roles and their heroes, so that a screen can show known
 * data at once. A Request call asks the server if the entry is lacking or too old, and publishes
 * what is already stored. The matching Receive call stores the answer with a new deadline and
 * publishes it. Profiles from chat messages have a cache of their own: they are stored silently,
 * and their Request only publishes. Cached heroes can also lend their gear to a HeroData.
 */
#include <map>
#include <utility>

#include "core/deadline.h"
#include "core/lifetime.h"
#include "data/mirror.h"
#include "data/profiles/other_player_data_center.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"
#include "data/role/self_uid.h"
#include "data_types/OtherPlayerDetailData.h"
#include "data_types/OtherPlayerHeroData.h"
#include "engine/base/log.h"
#include "protocol/answers.h"
#include "protocol/role.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

using RoleAndPart = std::pair<int64_t, int64_t>;  // a role, and the profile's kind or the hero's key
// Entries are made only from an answer, through FromNow, so answer can be read without a null
// check.
template <class Answer>
struct Known {
  Shared<Answer> answer;
  Deadline fresh;  // until then it isn't asked for again
};
template <class Answer>
using Cache = std::map<RoleAndPart, Known<Answer>>;
using ProfileCache = Cache<GC_Other_Role_Data_Msg>;

struct KnownPlayers {
  ProfileCache roleCacheDic, roleFromSDKCacheDic;
  Cache<GC_Requset_Hero_Data_Msg> roleHeroCacheDic;
  int32_t last_kind = 0;
};
PerLogin<KnownPlayers> known_players;

template <class Answer>
Known<Answer> FromNow(const Shared<Answer>& answer) {
  const auto constants = StaticDataCenter::GetConstVO();
  // The constant is in seconds and the deadline in milliseconds: 30 gives 30000. Without the
  // constants the entry gets no time at all, yet it is still stored and can be shown.
  const int64_t seconds = constants ? constants->lookover_OtherPeople_CheckCD : 0;
  return {answer, Deadline::In(seconds * 1000)};
}

// What is known is shown at once, also while something newer is asked for. False if the cache lacks it.
template <class Answer>
bool PublishKnown(const Cache<Answer>& cache, const RoleAndPart& key, DataType type) {
  const auto known = cache.find(key);
  if (known != cache.end()) Publish(type, {known->second.answer});
  return known != cache.end();
}
// A missing entry counts as not fresh, so a first look and an outdated one lead to the same
// request.
template <class Answer>
bool IsFresh(const Cache<Answer>& cache, const RoleAndPart& key) {
  const auto known = cache.find(key);
  return known != cache.end() && !known->second.fresh.Passed();
}

// His own card is asked for anew each time, since his team changes under his hands.
bool IsOwn(int64_t role) { return role == RoleDataCenter::Info().roleKey || role == MUtils::GetSelfUID(); }

const AnswerHandlers kProfileHandlers{OtherPlayerDataCenter::ReceiveOtherRole,
                                      OtherPlayerDataCenter::ReceiveOtherRoleHero};

}  // namespace

int32_t OtherPlayerDataCenter::lastOtherFormationType() { return known_players->last_kind; }

void OtherPlayerDataCenter::RequestOtherRole(int64_t roleKey, int32_t infoType) {
  ProfileCache& cache = known_players->roleCacheDic;
  known_players->last_kind = infoType;
  // Erasing does two things: the entry is no longer fresh, so a request goes out, and PublishKnown
  // has nothing old to show meanwhile.
  if (IsOwn(roleKey)) cache.erase({roleKey, infoType});
  if (!IsFresh(cache, {roleKey, infoType}))
    RoleCGMessage::CG_Requset_Other_Role_Data(roleKey, infoType, true);
  // A stale entry is shown here first, and its replacement when ReceiveOtherRole publishes.
  PublishKnown(cache, {roleKey, infoType}, EmDataType::OtherPlayerDetailData);
}

void OtherPlayerDataCenter::ReceiveOtherRole(const Shared<GC_Other_Role_Data_Msg>& msg) {
  known_players->roleCacheDic[{msg->roleId, msg->type}] = FromNow(msg);
  Publish(EmDataType::OtherPlayerDetailData, {msg});
}

void OtherPlayerDataCenter::RequestOtherRoleFromSDK(int64_t roleKey, int32_t infoType) {
  known_players->last_kind = infoType;
  if (!PublishKnown(known_players->roleFromSDKCacheDic, {roleKey, infoType},
                    EmDataType::OtherPlayerDetailData))
    LogError("no message of the chat has brought the profile of the role ", roleKey);
}

void OtherPlayerDataCenter::ReceiveOtherRoleFromSDK(const Shared<GC_Other_Role_Data_Msg>& msg) {
  // Not published here: the profile waits until RequestOtherRoleFromSDK asks for it, and its
  // deadline isn't looked at there.
  known_players->roleFromSDKCacheDic[{msg->roleId, msg->type}] = FromNow(msg);
}

void OtherPlayerDataCenter::RequestOtherRoleHero(int64_t roleKey, int64_t heroKey) {
  auto& cache = known_players->roleHeroCacheDic;
  if (IsOwn(roleKey)) cache.erase({roleKey, heroKey});
  if (!IsFresh(cache, {roleKey, heroKey})) RoleCGMessage::CG_Requset_Hero_Data(roleKey, heroKey, true);
  PublishKnown(cache, {roleKey, heroKey}, EmDataType::OtherPlayerHeroData);
}

void OtherPlayerDataCenter::ReceiveOtherRoleHero(const Shared<GC_Requset_Hero_Data_Msg>& msg) {
  known_players->roleHeroCacheDic[{msg->roleKey, msg->heroKey}] = FromNow(msg);
  Publish(EmDataType::OtherPlayerHeroData, {msg});
}

void OtherPlayerDataCenter::Dress(HeroData& hero, const GC_Requset_Hero_Data_Msg& worn) {
  // The lists are new, but their items are shared with the message.
  hero.shownEquipment = MakeShared<List<Shared<EquipInfoNData>>>(ItemsOf(worn.equipInfoNDataList));
  hero.shownSoulGear = MakeShared<List<Shared<YuhunInfoBean>>>(ItemsOf(worn.yuHunInfoList));
}

void OtherPlayerDataCenter::DressAsKnown(HeroData& hero) {
  // The map is ordered by role first, so a hero key alone can't be looked up and every entry is
  // visited. If roles 5 and 9 both have an entry for the key, role 9 comes later and its gear
  // stays. Stale entries count too; without a match the hero keeps what he wears.
  for (const auto& [role_and_hero, known] : known_players->roleHeroCacheDic) {
    if (role_and_hero.second == hero.Key()) Dress(hero, *known.answer);
  }
}

}  // namespace game
