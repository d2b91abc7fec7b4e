/*
 * Draws a club member twice: as a row in a member list, and as a card with his heroes and the
 * actions that the player's post allows. Both take the member's bean and look up his post by
 * title. The card gets its heroes from the data center for inspected players, so these must be
 * loaded before it opens. Its buttons are shown by MayDo and carried out by Do, both with the same
 * deed. A click on a hero leads on to the formation panel.
 */
#include "data/club/club_rights.h"
#include "data/club/member_card.h"
#include "data/items/quality.h"
#include "data/lists.h"
#include "data/profiles/other_player_data_center.h"
#include "data/role/last_seen.h"
#include "data/role/role_data_center.h"
#include "data/role/self_uid.h"
#include "data/role/server_label.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/palette.h"
#include "engine/ui/label.h"
#include "features/club/public/member_cell.h"
#include "features/formation/public/formation.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ClubRoleOwnHeroPanel.h"
#include "panels/FormationOthersPanel.h"
#include "protocol/send.h"
#include "shell/game_state.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/heroes.h"
#include "tables/static_data_center.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/parts/show.h"

namespace game {
namespace {

using Club = ClubDataCenter;
using club::Deed;
using club::MayDo;

// The row's SetInfo stands at the end, outside the unnamed namespace, because the club's member
// page uses this class too.
const ComponentClass<ClubMemberItemCtrl> kMemberClass;

// `lastLoginTime` is how long ago the member was here. It is told in whole minutes, so not before the first.
bool HasMinutesToTell(const ClubMemberInfoBean& member) {
  constexpr int64_t kMinute = 60'000;
  // The time is in milliseconds: 59,999 gives nothing to tell, 60,000 is the first full minute.
  return member.lastLoginTime >= kMinute;
}

std::string SeenText(const ClubMemberInfoBean& member) {
  // The player himself comes first, or his own row would just say that he is online.
  if (member.uid == MUtils::GetSelfUID()) return TextOf("Club_Member_MySelf");
  if (member.isOnline == 1) return TextOf("Club_Member_Online");
  return HasMinutesToTell(member) ? LastSeenInList(member.lastLoginTime) : "";
}

// One of a member's heroes.
class ClubHeroItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto hero = Data<ArenaHeroInfo>();
    // Without a table row for the hero the portrait is left alone, and the level is still shown.
    if (const auto row = HeroTemplateVODataCenter::GetTemplateVO(hero->heroId, true))
      portrait->SetPortrait(row->heroID, row->star, hero->skinId);
    level->SetText(TextOf("Level_Short", hero->lv));
  }

 private:
  Field<HeroPortraitCtrl> portrait{"portrait"};
  Field<UILabel> level{"level"};
};

// A member's card with his heroes, and what the player's post lets him do about the member.
class ClubMemberDetailInfoPanel : public PanelOf<panels::ClubRoleOwnHeroPanel> {
 public:
  void OnOpen(Shared<ClubMemberInfoBean> member) override {
    member_ = member;
    // These are the heroes of the player inspected last, not something that the member's bean
    // carries. Whoever opens the card has to see to it that both belong to the same person.
    const auto& heroes = OtherPlayerDataCenter::Inspected().othersInfo;
    heroListGrid->SetInfoList(heroes ? heroes->arenaHeroList : nullptr, heroItem, {.bResetPos = true});
    heroListGrid->SetItemCallbackAction({this, &ClubMemberDetailInfoPanel::onItemClick});
    // Without a member the hero grid is filled, but the rest of the card stays as it is.
    if (!member_) return;
    player->Show(PlayerLook::Of(*member_));
    const auto post = JobTemplateVODataCenter::GetTemplateVO(member_->title, true);
    if (post) lblJob->SetText(TextOf(post->nameID));
    lblContribution->SetText(Format("{0:N0}", member_->totalContribute));
    const bool is_here = member_->isOnline == 1;
    lblLastLoginTime->SetText(is_here ? TextOf("Club_Member_Online") : LastSeenText(member_->lastLoginTime));
    // Offline for less than a minute there is nothing to tell, so the whole part is hidden,
    // whatever its label says.
    seen->SetActive(is_here || HasMinutesToTell(*member_));
    // Each action has its own test against this member, so the card may offer several of them or
    // none.
    btnRemoveFromClub->SetActive(MayDo(Deed::Expel, *member_));
    btnSetAsClubLeader->SetActive(MayDo(Deed::HandOver, *member_));
    btnDemote->SetActive(MayDo(Deed::Dismiss, *member_));
    btnAppoint->SetActive(MayDo(Deed::Appoint, *member_));
  }

  // The answer to each of these closes the card.
  void onRemoveFromClubClick() { Act(Deed::Expel); }
  void onSetAsLeaderClick() { Act(Deed::HandOver); }
  void onJiangZhiClick() { Act(Deed::Dismiss); }
  void onRenMingClick() { Act(Deed::Appoint); }

 private:
  KXTask<> Act(Deed deed) {
    // Works on the member that the card was opened with. The click methods don't wait for the
    // task.
    const auto acting = Do(deed, member_);
    co_await acting;
  }
  void onItemClick(UISuperGridItemCtrl& cell) {
    // The request below needs the member's uid.
    if (!member_) return;
    const auto hero = cell.Data<ArenaHeroInfo>();
    // The hero is set and his data requested before the panel opens. Opening doesn't wait for the
    // answer, so the panel may appear ahead of it.
    formation::SetDefaultShowHeroID(hero->heroId);
    ArenaCGMessage::CG_Select_RoleHero(member_->uid, hero->key);
    Open(panels::FormationOthersPanel);
  }

  Field<PlayerTag> player{"player"};
  Field<UILabel> lblJob{"lblJob"};
  Field<UILabel> lblContribution{"lblGX"};
  Field<UILabel> lblLastLoginTime{"lblLastLoginTime"};
  Field<Node> seen{"seen"};
  Field<Node> btnRemoveFromClub{"btnRemoveFromClub"};
  Field<Node> btnSetAsClubLeader{"btnSetAsClubLeader"};
  Field<Node> btnDemote{"btnJiangZhi"};
  Field<Node> btnAppoint{"btnRenMing"};
  Field<UISuperGrid> heroListGrid{"heroListGrid"};
  Field<ClubHeroItem> heroItem{"heroItem"};
  // Kept from OnOpen for the clicks that come later; may be null.
  Shared<ClubMemberInfoBean> member_;
};

// A guardian of the club.
Shared<ClubMemberInfoBean> SampleMember() {
  return FirstWhere(Club::State().myClubMemberList,
                    [](const auto& member) { return member->title == Club::JOB_GUARDIAN; });
}

using MemberCard = ClubMemberDetailInfoPanel;
const ComponentClass<ClubHeroItem> kHeroClass;
const PanelClass<MemberCard, &MemberCard::onRemoveFromClubClick, &MemberCard::onSetAsLeaderClick,
                 &MemberCard::onJiangZhiClick, &MemberCard::onRenMingClick>
    kCardPanel(panels::ClubRoleOwnHeroPanel);
const PanelSample kCardSample(panels::ClubRoleOwnHeroPanel,
                              {.player = "leader",
                               .before =
                                   [] {
                                     GameStateManager::Instance().Start(SceneStart::Club);
                                     // The card is shown from the callback, because SampleMember
                                     // searches the member list that this request brings.
                                     ClubCGMessage::CG_Get_Club_Member_Info(
                                         RoleDataCenter::Info().clubId, true,
                                         [](const RequestEnd&) { ShowClubMember(SampleMember()); });
                                   },
                               .args = [] { return Args{SampleMember()}; }});

}  // namespace

void ClubMemberItemCtrl::SetInfo() {
  const auto member = clubMemberInfo();
  const std::string name = Join(member->roleName, " (", MUtils::ServerIdFormatString(member->serverId), ')');
  // The look is changed after it has been built, so that the name shown carries the server while
  // the rest still comes from the member.
  PlayerLook look = PlayerLook::Of(*member);
  look.name = name;
  player->Show(look);
  const auto post = JobTemplateVODataCenter::GetTemplateVO(member->title, true);
  if (post) lblJob->SetText(TextOf(post->nameID));
  // A title without a table row passes 0 as the picture, and the label above is then not set.
  part::ShowImage(iconLeader, post ? post->jobIcon : 0);
  std::string given = Format("{0:N0}", member->yestContribute);
  // Today's share is added just if there is one: with 1200 from yesterday and 50 from today both
  // are shown, the second in the colour for gains; with 0 today the 1200 stands alone.
  if (member->todayContribute > 0) {
    const std::string today = TextOf("Club_GivenToday", member->todayContribute);
    given = TextOf("Text_Pair", given, MUtils::Colored(palette::kGain, today));
  }
  lblYesterdayAttribution->SetText(given);
  lblLastLogin->SetText(SeenText(*member));
}

}  // namespace game
