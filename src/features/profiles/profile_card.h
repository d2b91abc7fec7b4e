#pragma once

#include <optional>
#include <string>

#include "data/items/item_helpers.h"
#include "data/role/hall_membership.h"
#include "features/profiles/public/profile.h"
#include "protocol/role.h"

namespace game::profiles {

using Profile = Shared<GC_Other_Role_Data_Msg>;

// What a profile's opening asks for.
struct Visit {
  // Null for an unknown mode.
  static std::optional<Visit> Of(const Value& player, OtherPlayerInfoType mode, const Value& detail);

  int32_t RequestType() const;  // 0: the caller has brought all there is to show
  bool IsOwn() const;

  OtherPlayerInfoType mode = OtherPlayerInfoType::Friend;
  int64_t otherUID = 0;
  bool isCrossPlayer = false;
  Value record;
};

// What the card shows and offers.
struct Card {
  static Card Of(const Visit& visit, const Profile& profile);
  static std::optional<Card> Of(const Visit& visit);  // from the caller's record; null if it does not fit

  Profile profile;  // null for an entry of a ranking
  std::string name, id, guild;
  int32_t image = 0, frame = 0, nameColor = 0;
  int64_t power = 0;
  HallMembership hall;
  MUtils::ItemInfos heroes;
  std::optional<int32_t> lookCount;
  bool has_buttons = false;
  bool is_near = false;  // on this server: he can be a friend, and his heroes can be looked at
  bool heroes_take_taps = false;
};

}  // namespace game::profiles
