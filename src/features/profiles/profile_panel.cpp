/*
 * Shows another player's card, with buttons for friendship, the club and a look at his heroes.
 * OnOpen turns its arguments into a visit_; a record brought by the caller is shown at once,
 * otherwise the profile is requested and shown when UpdateData receives it. Both ways end in Show,
 * which stores card_ and draws it. ShowButtons works from visit_, card_ and the data centers, so
 * it runs again alone whenever club or function data changes.
 */
#include "data/chat/chat_data_center.h"
#include "data/club/club_data_center.h"
#include "data/club/club_rights.h"
#include "data/friends/friend_data_center.h"
#include "data/heroes/hero_skins.h"
#include "data/profiles/other_player_data_center.h"
#include "data/role/role_data_center.h"
#include "data_types/CLUB_MEMBER_INFO.h"
#include "data_types/NEW_FUNCTION_OPEN.h"
#include "data_types/OtherPlayerDetailData.h"
#include "engine/ui/markup.h"
#include "enums/functions.h"
#include "features/profiles/profile_card.h"
#include "framework/panels/close_when_done.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/OtherPlayerHeroPanel.h"
#include "panels/OtherPlayerInfoPanel.h"
#include "protocol/equiptalent.h"
#include "protocol/pantheon.h"
#include "shell/ask.h"
#include "shell/texts.h"
#include "tables/rows/heroes.h"
#include "widgets/grid/super_grid.h"
#include "widgets/players/player_key.h"
#include "widgets/players/player_tag.h"
#include "widgets/stage/model.h"

namespace game::profiles {
namespace {

using club::Deed;

// Another player's card.
class OtherPlayerInfoPanel : public PanelOf<panels::OtherPlayerInfoPanel> {
 public:
  void OnOpen(Value player, OtherPlayerInfoType mode, Value detail) override {
    // Hidden until Show, so that neither an empty card nor the one from an earlier opening is seen
    // during the wait.
    contentObj->SetActive(false);
    guestPlace->SetActive(false);
    const auto visit = Visit::Of(player, mode, detail);
    // An unknown mode leaves a default visit, so nothing of an earlier one remains for the
    // handlers to act on.
    visit_ = visit.value_or(Visit());
    if (!visit) return;
    if (visit_.otherUID < 1 && visit_.record.IsNone()) {
      LogError("OtherPlayerInfoPanel: none args");
      // Closing is put off rather than done in the middle of opening.
      return CallLater(&OtherPlayerInfoPanel::Leave, 0);
    }
    Watch(EmDataType::NEW_FUNCTION_OPEN, &OtherPlayerInfoPanel::ShowButtons);
    // A card made from the caller's record is final: the panel returns before it listens for
    // profiles, and sends no request.
    if (const auto card = Card::Of(visit_)) return Show(*card);
    Listen(EmDataType::OtherPlayerDetailData, &OtherPlayerInfoPanel::UpdateData);
    if (RoleDataCenter::Info().clubId > 0) {  // a member may be met anywhere
      Watch(EmDataType::CLUB_MEMBER_INFO, &OtherPlayerInfoPanel::ShowButtons);
      AskWith(&OtherPlayerInfoPanel::AskForMembers);
    }
    // The type is 0 if the caller brought a record that fits no card, or if the mode relies on a
    // record and none came. Nothing is sent then, and the content stays hidden.
    const int32_t type = visit_.RequestType();
    if (type == ChatDataCenter::kRoomProfile) {
      OtherPlayerDataCenter::RequestOtherRoleFromSDK(visit_.otherUID, type);
    } else if (type != 0) {
      OtherPlayerDataCenter::RequestOtherRole(visit_.otherUID, type);
    }
  }

  void OnClickAddFriend() {
    FriendDataCenter::Operate(CG_Friend_OperationEnum::RequestAddFriend, visit_.otherUID,
                              CloseWhenDone(*this));
  }
  KXTask<> OnClickDeleteFriend() {
    // Copied before the wait, so that the answer applies to the player named in the question, even
    // if the panel shows somebody else by then.
    const int64_t uid = visit_.otherUID;
    const auto asking = Ask(TextOf("OtherPlayerInfo_sureDeleteFriend", EscapeMarkup(card_.name)));
    const bool agreed = co_await asking;
    if (agreed)
      FriendDataCenter::Operate(CG_Friend_OperationEnum::RequestDeleteFriend, uid, CloseWhenDone(*this));
  }
  // Needs a line-up with at least one hero; ShowButtons hides the button when there is none.
  void OnCheckHero() { OpenHero(card_.heroes.front()->heroKey); }
  void OnClickPreviewEquipGifts() { EquiptalentCGMessage::CG_Preview_Equip_Talent(visit_.otherUID); }
  void OnClickPreviewPantheon() {
    PantheonCGMessage::CG_Preview_Statue_Info(visit_.otherUID, true, CloseWhenDone(*this));
  }

  // One button serves two deeds: it appoints where that is allowed, and dismisses otherwise.
  void OnJobChange() { Act(MayDo(Deed::Appoint) ? Deed::Appoint : Deed::Dismiss); }
  void OnGiveClub() { Act(Deed::HandOver); }
  void OnKickOut() { Act(Deed::Expel); }
  KXTask<> OnReplace() {
    const auto replacing = club::ReplaceLeader();
    const bool replaced = co_await replacing;
    // The panel closes only after success; if the player backs out or it fails, the card stays
    // open.
    if (replaced) ClosePanel();
  }

 private:
  void Leave() { ClosePanel(); }

  // Null for somebody else, and where the card doesn't speak of the club.
  Shared<ClubMemberInfoBean> Member() const {
    const bool of_club = visit_.mode == OtherPlayerInfoType::Club;
    return of_club ? ClubDataCenter::GetClubMemberInfo(visit_.otherUID) : nullptr;
  }
  // Without a member every deed is refused, which also keeps the club buttons hidden on cards
  // opened outside the club.
  bool MayDo(Deed deed) const {
    const auto member = Member();
    return member && club::MayDo(deed, *member);
  }
  KXTask<> Act(Deed deed) {
    // Looked up again at the tap, since the member may have left the list after the buttons were
    // drawn. The shared pointer keeps his data alive during the wait.
    const auto member = Member();
    if (!member) co_return;
    const auto acting = club::Do(deed, member);
    const bool done = co_await acting;
    if (done) ClosePanel();
  }
  void AskForMembers() { ClubDataCenter::RequestClubMemberLstInfo(false); }

  void UpdateData(const Profile& profile) {
    // Profiles of other players can arrive by the same event and must not replace this card.
    if (profile && profile->roleId == visit_.otherUID) Show(Card::Of(visit_, profile));
  }

  void Show(const Card& card) {
    // Stored first, because ShowButtons at the end and later taps read card_ and not the argument.
    card_ = card;
    contentObj->SetActive(true);
    player->Show({.name = card.name,
                  .image = card.image,
                  .headFrameId = card.frame,
                  .nameColor = card.nameColor,
                  .hall = card.hall});
    ShowLeader(card);
    playerIdLab->SetText(card.id);
    playerGuideLab->SetText(card.guild);
    playerPowerLab->SetText(Format("{0:N0}", card.power));
    // An empty text clears the count of an earlier card where this one has none.
    watchedTimes->SetText(card.lookCount ? TextOf("OtherPlayerWatchedTimes", *card.lookCount) : "");
    formation->SetText(TextOf(visit_.mode == OtherPlayerInfoType::CrossArena
                                  ? "OtherPlayerInfo_ArenaFormation"
                                  : "OtherPlayerInfo_Formation"));
    formationGrid->SetInfoList(card.heroes, heroItem, {.bResetPos = true});
    formationGrid->SetItemCallbackAction({this, &OtherPlayerInfoPanel::OnHeroClick});
    ShowButtons();
  }

  // The first hero of the line-up stands beside the card.
  void ShowLeader(const Card& card) {
    // An empty line-up and a hero without a row in the table are treated alike: the place beside
    // the card is hidden and no model is loaded.
    const auto hero = card.heroes.empty()
                          ? nullptr
                          : HeroTemplateVODataCenter::GetTemplateVO(card.heroes.front()->itemId, false);
    guestPlace->SetActive(!!hero);
    if (hero)
      guest->Load(ModelAssetOf(HeroSkins::ModelIn(*hero, card.heroes.front()->skinId), /*niceModel=*/true));
  }

  void ShowButtons() {
    // Looked up in every mode, unlike Member(), since a fellow of the club from another server
    // can't become a friend whichever way his card was opened.
    const auto fellow = ClubDataCenter::GetClubMemberInfo(visit_.otherUID);  // from any server
    // All four conditions must hold for either friend button. Being a friend already then picks
    // between them, so adding and deleting are never offered together.
    const bool befriends = card_.is_near && !visit_.IsOwn() && !(fellow && IsFromOtherServer(*fellow)) &&
                           RoleDataCenter::IsFunctionOpened(EmFunctionID::Friend);
    const bool is_friend = FriendDataCenter::IsMyFriend(visit_.otherUID);
    table->SetActive(card_.has_buttons);
    addFriendBtn->SetActive(befriends && !is_friend);
    deleteFriendBtn->SetActive(befriends && is_friend);
    // Guards OnCheckHero, which takes the first hero without looking whether there is one.
    checkHeroBtn->SetActive(card_.is_near && !card_.heroes.empty());
    equipGiftsBtn->SetActive(RoleDataCenter::IsFunctionOpened(EmFunctionID::EquipGifts));
    pantheonBtn->SetActive(RoleDataCenter::IsFunctionOpened(EmFunctionID::Pantheon));

    const auto member = Member();
    const bool dismisses = MayDo(Deed::Dismiss);
    giveJobBtn->SetActive(dismisses || MayDo(Deed::Appoint));
    giveJobCaption->SetText(TextOf(dismisses ? "Club_ResetJob" : "Club_GiveJob"));
    giveClubBtn->SetActive(MayDo(Deed::HandOver));
    kickOutBtn->SetActive(MayDo(Deed::Expel));
    // Shown on the leader's own entry only, and only while the club data allows him to be
    // replaced.
    replaceBtn->SetActive(member && member->title == ClubDataCenter::JOB_LEADER &&
                          ClubDataCenter::CanReplaceLeader());
  }

  void OnHeroClick(UISuperGridItemCtrl& cell) {
    if (card_.heroes_take_taps) OpenHero(cell.Data<ItemInfo>()->heroKey);
  }
  // The hero panel needs a profile and stays empty without one. Cards made from a ranking's entry
  // have none, but they also have taps and the button for heroes switched off.
  void OpenHero(int64_t key) { Open(panels::OtherPlayerHeroPanel, card_.profile, key); }

  Field<Node> contentObj{"contentObj"};
  Field<Node> guestPlace{"guestPlace"};
  Field<UIModel> guest{"guest"};
  Field<PlayerTag> player{"player"};
  Field<UILabel> playerIdLab{"playerIdLab"};
  Field<UILabel> playerGuideLab{"playerGuideLab"};
  Field<UILabel> playerPowerLab{"playerPowerLab"};
  Field<UILabel> watchedTimes{"watchedTimes"};
  Field<UILabel> formation{"formation"};
  Field<UISuperGrid> formationGrid{"formationGrid"};
  Field<Node> heroItem{"heroItem"};
  Field<Node> table{"table"};
  Field<Node> addFriendBtn{"addFriendBtn"};
  Field<Node> deleteFriendBtn{"deleteFriendBtn"};
  Field<Node> checkHeroBtn{"checkHeroBtn"};
  Field<Node> equipGiftsBtn{"equipGiftsBtn"};
  Field<Node> pantheonBtn{"pantheonBtn"};
  Field<Node> giveJobBtn{"giveJobBtn"};
  Field<UILabel> giveJobCaption{"giveJobCaption"};
  Field<Node> giveClubBtn{"giveClubBtn"};
  Field<Node> kickOutBtn{"kickOutBtn"};
  Field<Node> replaceBtn{"replaceBtn"};
  Visit visit_;
  // The card on show; a default one, without heroes or permissions, until the first Show.
  Card card_;
};

using ProfilePanel = OtherPlayerInfoPanel;
const PanelClass<ProfilePanel, &ProfilePanel::OnClickAddFriend, &ProfilePanel::OnClickDeleteFriend,
                 &ProfilePanel::OnCheckHero, &ProfilePanel::OnClickPreviewEquipGifts,
                 &ProfilePanel::OnClickPreviewPantheon, &ProfilePanel::OnJobChange, &ProfilePanel::OnGiveClub,
                 &ProfilePanel::OnKickOut, &ProfilePanel::OnReplace>
    kProfilePanel(panels::OtherPlayerInfoPanel);
// Passes the id as a plain int, the narrower of the two number types that Visit::Of accepts.
const PanelSample kProfileSample(panels::OtherPlayerInfoPanel, {.args = [] { return Args{20'050'001}; }});

}  // namespace

// Hands on to the framework's Open, which is told apart from this one by the panel given as its
// first argument.
void Open(Value player, OtherPlayerInfoType mode, Value detail) {
  Open(panels::OtherPlayerInfoPanel, player, mode, detail);
}

}  // namespace game::profiles
