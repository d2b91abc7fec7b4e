/*
 * Turns a server record, or the role's own data, into a PlayerLook and draws it on a tag.
 * PlayerLook::Of gathers the fields under the various names that records use, and Own starts from
 * the role's record. PlayerTag::Show then writes the look into whichever pieces the layout has.
 * UIRoleAttInfoCtrl repeats this for the role while it is enabled, after every change of
 * PLAYERINFO that it watches. The ladder crown is separate and depends on the role key alone.
 */
#include "widgets/players/player_tag.h"

#include "data/club/club_data_center.h"
#include "data/formation/duellists.h"
#include "data/ladder/ladder_data_center.h"
#include "data/role/role_data_center.h"
#include "data/role/store_review.h"
#include "data/system/system_data_center.h"
#include "data_types/PLAYERINFO.h"
#include "engine/ui/markup.h"
#include "protocol/read_fields.h"
#include "shell/texts.h"
#include "tables/rows/ladder.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_count.h"
#include "widgets/parts/show_text.h"
#include "widgets/parts/write.h"
#include "widgets/pictures/icon_effect.h"
#include "widgets/players/level_progress.h"
#include "widgets/texts/player_name.h"

namespace game {

static const ComponentClass<PlayerTag> kPlayerTagClass;
static const ComponentClass<UIRoleAttInfoCtrl> kRoleSummaryClass;
static const ComponentClass<HeadIconFrameCtrl> kLadderFrameClass;

static const ComponentClass<TeamOfMode> kTeamOfModeClass;

// Gives `otherwise` back where the node carries no TeamOfMode, so callers can pass the power they
// already have.
int64_t TeamOfMode::PowerAt(const Node& node, int64_t otherwise) {
  const auto mode = node.GetComponent<TeamOfMode>();
  return mode ? DuellistsPower(mode->team) : otherwise;
}

// A record with a player's name is taken as a player's, even if it names a club too. Only without
// one does `clubName` become the name, and then flag and hall marks stay empty. A record with
// neither name keeps its VIP level, as that is dropped only for a club.
PlayerLook PlayerLook::Of(const MessageRecord& entry) {
  const auto number = [&entry](FieldNames names) { return static_cast<int32_t>(ReadNumber(entry, names)); };
  const std::string_view player = ReadText(entry, {"name", "roleName", "nickname", "enemyName"});
  const std::string_view club = player.empty() ? ReadText(entry, {"clubName"}) : "";
  return {.name = player.empty() ? club : player,
          .image = number({"image", "headpic", "headIcon", "headId", "enemyImage"}),
          .headFrameId = number({"headFrameId", "headframeId", "enemyHeadframeId"}),
          .nameColor = number({"nameColor"}),
          .level = number({"lv", "roleLv", "roleLevel", "level", "enemyLv", "clubLevel"}),
          .vip = !club.empty()
                     ? 0  // it is the leader's
                     : number({"vip", "vipLv", "vipLvl", "viplvl", "vipLevel", "roleVip", "roleVipLv"}),
          .power = ReadNumber(entry, {"fightPower", "fightpower", "battlevalue", "battleValue", "fight"}),
          .clubFlag = player.empty() ? "" : ReadText(entry, {"clubFlag"}),
          .hall = player.empty() ? HallMembership() : HallMembership::Of(entry)};
}

// Name and flag are views into the role's and the club's data, not copies, so show the look at
// once rather than keep it across an update. Without a club the flag is what the role's record
// says.
PlayerLook PlayerLook::Own() {
  PlayerLook look = Of(RoleDataCenter::Info());
  if (const auto club = ClubDataCenter::State().clubInfo) look.clubFlag = club->clubFlag;
  return look;
}

// Rows are reused for other players, so each piece is set or hidden on every call, and the old
// head and frame are cleared before the new ones are asked for. The name is escaped because a
// player chose it and it could hold markup.
void PlayerTag::Show(const PlayerLook& player) {
  if (roleImg) roleImg->ShowPlaceholder();  // stays if the head is unknown
  MUtils::SetHeadIcon(player.image, roleImg);
  if (roleImgFrame) roleImgFrame->HideImage();
  constexpr float kOwnSize = 1;
  MUtils::SetHeadIconFrame(player.headFrameId, roleImgFrame, kOwnSize, roleImg);
  MUtils::SetPlayerName(player.nameColor, labelName,
                        EscapeMarkup(SystemDataCenter::CombineClubAndName(std::string(player.name),
                                                                          std::string(player.clubFlag))));
  part::Write(labelLevel, {TextOf("Level_Short", player.level)});
  part::Show(labelLevel, player.level > 0);
  // -1 gives the question marks and keeps the mark, 0 gives an empty text and no mark, 5000 gives
  // the number with its mark.
  const bool is_hidden = player.power == PlayerLook::kHiddenPower;
  part::ShowText(labelPower, {is_hidden ? "??????" : player.power > 0 ? Format("{0:N0}", player.power) : ""});
  part::Show(powerMark, player.power > 0 || is_hidden);
  const bool has_vip = player.vip > 0 && !IsIOSAuditServer();  // stores review the game without VIP levels
  if (labelVip && has_vip) labelVip->SetText(TextOf("PlayerTag_Vip", player.vip));
  part::Show(vipMark, has_vip);
  if (diamonds) diamonds->SetBlueVipInfo(player.hall);
}

void UIRoleAttInfoCtrl::OnEnable() {
  subscriptions_.Watch(EmDataType::PLAYERINFO, {this, &UIRoleAttInfoCtrl::SetExp});
}

// Without a role key nothing is redrawn, so the tag keeps what it showed. The team's power must
// replace the role's before Show, which writes it.
void UIRoleAttInfoCtrl::SetExp() {
  const RoleInfoBean& role = RoleDataCenter::Info();
  if (role.roleKey == 0) return LogError("There is no player info data");
  PlayerLook look = PlayerLook::Own();
  look.power = TeamOfMode::PowerAt(node(), look.power);
  Show(look);
  part::ShowExperience(sliderExp, labelExp, {role.curExp, role.lv});
}

void HeadIconFrameCtrl::SetHeadIconFrame(int64_t roleKey) {
  constexpr int32_t kLadderFrames = 131, kLastFramedPlace = 3;
  if (!RoleDataCenter::IsFunctionOpened(kLadderFrames)) return part::Show(headIconFrame, false);
  const int32_t place = LadderDataCenter::GetLadderFromRoleKey(roleKey);
  // Place 2 looks up row 2. Places 0 and 4 are outside the range, so there is no row, the picture
  // is 0 and GetIsHaveHeadFrame tells false.
  const auto row = place >= 1 && place <= kLastFramedPlace
                       ? RankPictureTemplateVODataCenter::GetTemplateVO(place, false)
                       : nullptr;
  isHaveHeadFrame_ = row != nullptr;
  part::ShowImage(headIconFrame, row ? row->rankPictureID : 0);
}

}  // namespace game
