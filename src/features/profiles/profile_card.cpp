/*
 * Turns the loose arguments with which a profile is opened into a Visit, and a Visit into a Card.
 * Visit::Of settles whether the caller has brought a record. If so, Card::Of makes the card from
 * it at once; if not, RequestType tells what to ask the server for, and the profile that comes
 * back goes to the other Card::Of. The table of modes gives the request and the starting
 * permissions, which special cases then narrow.
 */
#include "features/profiles/profile_card.h"

#include "data/chat/chat_data_center.h"
#include "data/mirror.h"
#include "data/role/role_data_center.h"
#include "data/role/role_screens.h"
#include "data/role/self_uid.h"
#include "data/role/server_label.h"
#include "protocol/crossallstar.h"
#include "shell/texts.h"

// How a player's profile is asked for, and what its card offers.
namespace game::profiles {
namespace {

using Mode = OtherPlayerInfoType;

struct ModeRow {
  int32_t request;
  bool has_buttons, heroes_take_taps;
};
// Indexed by the value of the mode, so the rows must stand in the order of the enum, and a new
// mode needs its row at the same place.
constexpr ModeRow kProfileModes[] = {
    {2, true, true},                               // Friend
    {3, true, true},                               // ArenaNew
    {6, true, false},                              // Club
    {4, true, true},                               // AllStar
    {1, true, true},                               // Mineral
    {5, false, false},                             // CrossServ
    {0, true, true},                               // CrossArena
    {0, false, false},                             // CrossRecruitRank
    {ChatDataCenter::kRoomProfile, false, false},  // CrossAlliance
};
constexpr int32_t kOfCrossServerRanking = 1;  // a record's type; its guild line holds the server

// Doesn't check the range: a mode must have passed Visit::Of or be the default of Visit.
const ModeRow& RowOf(Mode mode) { return kProfileModes[static_cast<size_t>(mode)]; }

Card CardOfEntry(const std::string& name, int32_t image, int32_t frame, int64_t power) {
  Card card;
  card.name = name;
  card.image = image;
  card.frame = frame;
  card.power = power;
  return card;
}

}  // namespace

std::optional<Visit> Visit::Of(const Value& player, Mode mode, const Value& detail) {
  // The cast makes a negative mode a huge number, so this one test refuses it too.
  if (static_cast<size_t>(mode) >= std::size(kProfileModes)) return std::nullopt;
  Visit visit;
  visit.mode = mode;
  // Takes an id of 64 bits or a plain int; a player that is neither, such as a record, gives 0.
  visit.otherUID = player.Or<int64_t>(player.Or(0));
  visit.isCrossPlayer = visit.mode == Mode::ArenaNew && detail.Or(false);
  // CrossServ can come in three ways: with an AllStarRoleInfo as detail, which becomes the record;
  // with a record in place of the player, which leaves the id at 0; or with a bare id, which
  // leaves the record empty and leads to request 5.
  if (visit.mode == Mode::CrossArena ||
      (visit.mode == Mode::CrossServ && detail.Is<Shared<AllStarRoleInfo>>())) {
    visit.record = detail;
  } else if (visit.mode == Mode::CrossRecruitRank || (visit.mode == Mode::CrossServ && visit.otherUID == 0)) {
    visit.record = player;
  }
  return visit;
}

int32_t Visit::RequestType() const { return record.IsNone() ? RowOf(mode).request : 0; }

bool Visit::IsOwn() const {
  // Club cards carry another kind of id than the rest, so they are compared with another id of the
  // player.
  return otherUID == (mode == Mode::Club ? MUtils::GetSelfUID() : RoleDataCenter::Info().roleKey);
}

Card Card::Of(const Visit& visit, const Profile& profile) {
  Card card = CardOfEntry(profile->name, profile->image, profile->headFrameId, profile->fight);
  card.profile = profile;
  card.hall = HallMembership::Of(*profile);
  card.heroes = MUtils::MakeItemInfo(ItemsOf(profile->heroBeanList));
  card.has_buttons = RowOf(visit.mode).has_buttons;
  // Taken before the cases below clear has_buttons, so it keeps what the mode's row allows.
  card.is_near = card.has_buttons && !visit.isCrossPlayer;
  card.heroes_take_taps = RowOf(visit.mode).heroes_take_taps && !visit.isCrossPlayer;
  // In CrossArena the guild line may hold a server instead, so it isn't shown as a guild there.
  if (!profile->guiderName.empty() && visit.mode != Mode::CrossArena)
    card.guild = TextOf("OtherPlayerInfo_guideName", profile->guiderName);
  if (visit.mode == Mode::CrossServ) return card;

  card.id = TextOf("General_ID", profile->roleId);
  card.nameColor = profile->nameColor;
  if (profile->lookCount > 0) card.lookCount = profile->lookCount;  // rankings and the chat don't tell it
  if ((visit.mode == Mode::ArenaNew || visit.mode == Mode::Mineral) && visit.IsOwn())
    card.has_buttons = false;
  if (visit.mode == Mode::CrossArena && profile->type != 0) card.heroes_take_taps = false;
  // For this type the buttons go and the server takes the place of the id; the line above has
  // already stopped the taps, as it does for every type but 0.
  if (visit.mode == Mode::CrossArena && profile->type == kOfCrossServerRanking) {
    card.has_buttons = false;
    card.id = profile->guiderName;
  }
  if (visit.mode == Mode::CrossAlliance) {
    const int32_t server = visit.IsOwn() ? RolePort::Get().ServerId() : RoomServer(*profile);
    card.name += Join(" (", MUtils::ServerIdFormatString(server), ')');
  }
  return card;
}

std::optional<Card> Card::Of(const Visit& visit) {
  // A full profile takes the common way, with all rules of its mode. The other records fill in
  // only what they hold, and leave the profile null and the buttons and taps off.
  if (const auto profile = visit.record.Or(Profile())) return Of(visit, profile);
  if (const auto rank = visit.record.Or(Shared<CrossArenaRankBean>()))
    return CardOfEntry(rank->name, rank->headIcon, rank->headframeId, rank->fight);
  std::optional<Card> card;
  if (const auto star = visit.record.Or(Shared<AllStarRoleInfo>())) {
    card = CardOfEntry(star->roleName, star->image, star->headframeId, star->battlevalue);
    card->hall = HallMembership::Of(*star);
    card->id = MUtils::ServerIdFormatString(star->serverId);
    card->heroes = MUtils::MakeItemInfo(ItemsOf(star->heroInfoList));
  } else if (const auto recruit = visit.record.Or(Shared<CrossRecruitRoleRankBean>())) {
    card = CardOfEntry(recruit->name, recruit->image, recruit->headframeId, recruit->battleValue);
    card->id = MUtils::ServerIdFormatString(recruit->serverId);
    card->heroes = MUtils::MakeItemInfo(ItemsOf(recruit->heroBeanList));
  }
  return card;
}

}  // namespace game::profiles
