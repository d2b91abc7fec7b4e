#include "data/items/quality.h"
#include "data/role/last_seen.h"
#include "data/role/self_uid.h"
#include "data/role/server_label.h"
#include "engine/scene/component_class.h"
#include "features/club/public/member_cell.h"
#include "shell/texts.h"
#include "tables/rows/clubs.h"
#include "widgets/parts.h"

namespace game {
namespace {

const ComponentClass<ClubMemberItemCtrl> kMemberClass;

std::string SeenText(const ClubMemberInfoBean& member) {
  if (member.uid == MUtils::GetSelfUID()) return TextOf("Club_Member_MySelf");
  if (member.isOnline == 1) return TextOf("Club_Member_Online");
  return member.lastLoginTime < 60'000 ? "" : LastSeenInList(member.lastLoginTime);
}

}  // namespace

void ClubMemberItemCtrl::SetInfo() {
  const auto member = clubMemberInfo();
  const std::string name = Join(member->roleName, '(', MUtils::ServerIdFormatString(member->serverId), ')');
  PlayerLook look = PlayerLook::Of(*member);
  look.name = name;
  player->Show(look);
  const auto post = JobTemplateVODataCenter::GetTemplateVO(member->title, true);
  if (post) lblJob->SetText(TextOf(post->nameID));
  part::ShowImage(iconLeader, post ? post->jobIcon : 0);
  const std::string today = member->todayContribute > 0
                                ? MUtils::Colored(palette::kGain, Join(" (+", member->todayContribute, ')'))
                                : "";
  lblYesterdayAttribution->SetText(Join(member->yestContribute, today));
  lblLastLogin->SetText(SeenText(*member));
}

}  // namespace game
