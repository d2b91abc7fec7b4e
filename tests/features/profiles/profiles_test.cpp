/*
 * Opens the cards of other players and of the player himself, and checks what they show, which
 * buttons they offer and which requests they send. Visit is the way in for the tests of cards: it
 * opens a card for a key or a ready record and lets the answer arrive. Sent hands over the
 * messages since the last call and forgets them, so several tests call it once just to start from
 * nothing. Heroes, their gear and their values are followed from the card into further panels, and
 * the last two tests turn to the player's own head and frame.
 */
#include "data/bag/bag_data_center.h"
#include "data/club/club_data_center.h"
#include "data/dots/dots.h"
#include "data/equipment/equipment_data_center.h"
#include "data/friends/friend_data_center.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_values.h"
#include "data/ornaments/ornament_data_center.h"
#include "data/profiles/other_player_data_center.h"
#include "data/role/role_data_center.h"
#include "engine/format.h"
#include "enums/red_points.h"
#include "features/profiles/profile_card.h"
#include "framework/prefs/player_prefer_entries.h"
#include "panels/ChangeIconPanel.h"
#include "panels/FormationOthersPanel.h"
#include "panels/MaterialOriginPanel.h"
#include "panels/OtherPlayerHeroPanel.h"
#include "panels/OtherPlayerInfoPanel.h"
#include "panels/UIEquipmentTips.h"
#include "protocol/equip.h"
#include "protocol/heronew.h"
#include "support/game_test.h"
#include "tables/rows/club.h"
#include "widgets/grid/super_grid_item.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/texts/attribute_line.h"

namespace game::profiles {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::IsSupersetOf;
using testing::Not;
using Mode = OtherPlayerInfoType;

constexpr int64_t kOldFinch = 20'030'001, kStranger = 20'050'001;

class ProfilesTest : public GameTest {
 protected:
  void Visit(Value player, Mode mode = Mode::Friend, Value detail = {}) {
    profiles::Open(std::move(player), mode, std::move(detail));
    Settle();
  }
};

TEST_F(ProfilesTest, ACardIsAskedForAgainAfterAMinute) {
  // Opens and closes the card once and tells whether that took a request. The name has to be there
  // either way, so the second visit, which sends nothing, must show the data that was kept.
  const auto asks = [this] {
    Visit(kStranger);
    EXPECT_THAT(Texts(), Contains("Bramblewick"));
    Close(panels::OtherPlayerInfoPanel);
    return testing::Matches(Contains(HasSubstr("CG_Requset_Other_Role_Data")))(Sent());
  };
  EXPECT_TRUE(asks());
  EXPECT_FALSE(asks());
  Pass(61);
  EXPECT_TRUE(asks());
}

TEST_F(ProfilesTest, EachModeAsksWithItsOwnTypeAndOffersItsOwnButtons) {
  // The same player is visited six times in a row, and each visit still has to ask: data fetched
  // for one mode does not serve another. The numbers are those of the request and follow no order
  // of the modes.
  const struct {
    Mode mode;
    int type;
    bool befriends;
  } cases[] = {{Mode::Friend, 2, true},  {Mode::ArenaNew, 3, true}, {Mode::Club, 6, true},
               {Mode::AllStar, 4, true}, {Mode::Mineral, 1, true},  {Mode::CrossServ, 5, false}};
  for (const auto& each : cases) {
    Visit(kStranger, each.mode);
    EXPECT_THAT(Sent(), Contains(Join("CG_Requset_Other_Role_Data roleKey=20050001 type=", each.type)));
    EXPECT_THAT(Texts(), Contains("Bramblewick"));
    EXPECT_EQ(IsShown("addFriendBtn"), each.befriends) << each.type;
  }
  // With true as its detail, this card keeps its heroes closed: neither the button nor a tap on a
  // portrait leads to them.
  Visit(kStranger, Mode::ArenaNew, true);
  Tap("formationGrid/0/portrait");
  EXPECT_FALSE(IsShown("checkHeroBtn") || IsOpen(panels::OtherPlayerHeroPanel));
  Visit(RoleDataCenter::Info().roleKey);
  EXPECT_FALSE(IsShown("addFriendBtn") || IsShown("deleteFriendBtn"));
}

TEST_F(ProfilesTest, ARecordOfTheCallerIsShownWithoutARequestAndAnothersAnswerIsIgnored) {
  // A record can come in two ways: in place of the key, like this one, or as the detail beside a
  // key, like the ranked one below. Neither needs the server, so no message may have gone out
  // after both visits.
  const auto star = MakeShared<AllStarRoleInfo>();
  star->roleName = "Halcyon";
  star->serverId = 7;
  const auto ranked = MakeShared<GC_Other_Role_Data_Msg>();
  ranked->roleId = 9;
  ranked->type = 1;
  ranked->guiderName = "Moth Market";
  Sent();
  Visit(star, Mode::CrossServ);
  EXPECT_THAT(Texts(), testing::IsSupersetOf({"Halcyon", "S7"}));
  Visit(ranked->roleId, Mode::CrossArena, ranked);
  EXPECT_THAT(Texts(), Contains("Moth Market"));
  EXPECT_THAT(Texts("watchedTimes"), Not(Contains(HasSubstr("0")))) << "nobody counts them there";
  EXPECT_FALSE(IsShown("addFriendBtn"));
  EXPECT_THAT(Sent(), IsEmpty());

  Visit(kStranger);
  // This answer belongs to role 5 while the stranger's card is open, so its name must not replace
  // his.
  Answer("GC_Other_Role_Data", R"({"roleId": 5, "name": "Late"})");
  EXPECT_THAT(Texts(), Not(Contains("Late")));
  // A key of 0 stands for nobody: no panel opens, and the error that is logged is taken here as
  // expected.
  Visit(int64_t{0});
  EXPECT_FALSE(IsOpen(panels::OtherPlayerInfoPanel));
  EXPECT_THAT(TakeErrors(), Contains(HasSubstr("none args")));
}

TEST_F(ProfilesTest, ThePlayersOwnCardFollowsHisTeam) {
  const int64_t own = RoleDataCenter::Info().roleKey;
  Visit(own);
  const auto before = Texts("playerPowerLab");
  Close(panels::OtherPlayerInfoPanel);
  // Puts the last of all heroes into the team. No minute passes between the two visits, so the
  // player's own card must not rely on the data kept from the first.
  HeronewCGMessage::CG_Change_Hero(1, HeroQueries::GetAllHero().back()->Key());
  Settle();
  Visit(own);
  EXPECT_NE(Texts("playerPowerLab"), before);
}

TEST_F(ProfilesTest, ALeadersActionsNameClubAndMemberEachInItsPlace) {
  const auto member = [](int64_t uid, int32_t title) {
    const auto bean = MakeShared<ClubMemberInfoBean>();
    bean->uid = uid;
    bean->title = title;
    bean->vipLv = 2;  // enough for a leader
    return bean;
  };
  // The title of the member decides what giveJobBtn does: a plain member is appointed, a vice
  // leader loses the post. The requests name club and member in differing order, so the whole text
  // is compared to catch ids that were swapped.
  const struct {
    int32_t title;
    const char *button, *request;
  } cases[] = {{ClubDataCenter::JOB_MEMBER, "giveJobBtn", "CG_Appoint_ViceLead clubId=77 uid=20050001"},
               {ClubDataCenter::JOB_VICE_LEADER, "giveJobBtn", "CG_Cancle_ViceLead clubId=77 uid=20050001"},
               {ClubDataCenter::JOB_VICE_LEADER, "giveClubBtn", "CG_Abdicate_Club uid=20050001 clubId=77"},
               {ClubDataCenter::JOB_MEMBER, "kickOutBtn", "CG_Evict_Club uid=20050001 clubId=77"}};
  // This visit comes before the server begins to refuse, so that the card's data is at hand for
  // the visits in the loop.
  Visit(kStranger, Mode::Club);
  Serve(Serving::Refusing);  // the club exists only here
  RoleDataCenter::Info().clubId = 77;
  auto& club = ClubDataCenter::State();
  club.myJobTempData = JobTemplateVODataCenter::GetTemplateVO(ClubDataCenter::JOB_LEADER, true);
  for (const auto& each : cases) {
    club.myClubMemberList = {member(kStranger, each.title)};
    Visit(kStranger, Mode::Club);
    Sent();
    Tap(each.button);
    // The tap only brings up the question; the request may go out after OK and not before.
    EXPECT_THAT(Sent(), IsEmpty());
    Tap("OKBtn");
    EXPECT_THAT(Sent(), Contains(each.request));
    EXPECT_TRUE(IsShown(each.button)) << "nothing was done";
  }
}

TEST_F(ProfilesTest, AFriendIsRemovedOnlyAfterTheQuestion) {
  Visit(kOldFinch);
  Tap("deleteFriendBtn");
  // The question is open at this point, and he has to remain a friend until it is answered.
  EXPECT_TRUE(FriendDataCenter::IsMyFriend(kOldFinch));
  Tap("OKBtn");
  EXPECT_FALSE(FriendDataCenter::IsMyFriend(kOldFinch));
}

TEST_F(ProfilesTest, HeroesAreLookedAtWithTheirGearAndOneThatIsGoneGivesWayToTheFirst) {
  Visit(kOldFinch);
  Tap("checkHeroBtn");
  Tap("partEquipmentList/slot/item");
  EXPECT_THAT(Texts("UIEquipmentTips"), Contains(testing::StartsWith("+")));
  Close(panels::UIEquipmentTips);
  Tap("artifactTab");
  EXPECT_THAT(Texts("artifactPage"), Contains(testing::StartsWith("Lv.")));
  Tap("yuhunTab");
  Tap("last");
  EXPECT_THAT(Texts("yuhunPage"), AllOf(Contains("Sets"), Contains(testing::EndsWith("%"))))
      << "with what they give";

  Tap("stripBtn");
  Tap("heroGrid/1/portrait");
  EXPECT_THAT(Sent(), Contains("CG_Requset_Hero_Data roleKey=20030001 heroKey=200300011"));
  // A hero id of 0 says that the hero is gone. The panel then asks for the player's card anew, and
  // as the new list lacks key 200300011, it turns to the first hero in it, 200300012.
  Answer("GC_Requset_Hero_Data",
         R"({"roleKey": 20030001, "heroKey": 200300011, "heroAttributeBean": {"heroId": 0}})");
  EXPECT_THAT(Sent(), Contains("CG_Requset_Other_Role_Data roleKey=20030001 type=2"));
  Answer("GC_Other_Role_Data",
         R"({"roleId": 20030001, "heroBeanList": [{"heroKey": 200300012, "heroModelId": 10017}]})");
  EXPECT_THAT(Sent(), Contains("CG_Requset_Hero_Data roleKey=20030001 heroKey=200300012"));
}

TEST_F(ProfilesTest, AnothersGearIsDescribedAsHeHasItWhateverThePlayerWears) {
  constexpr int32_t kSword = 1003;
  SignIn("veteran");
  // The player's own hero puts on a sword first, so that the details of the other's gear would
  // differ if they were drawn from the player's side.
  EquipCGMessage::CG_Dress_Equip(BagDataCenter::GetEquipById(kSword)->Key(),
                                 HeroQueries::GetAllHero().front()->Key());
  Settle();
  Visit(kOldFinch);
  Tap("formationGrid/0/portrait");
  Find("wornList").GetComponentsInChildren<UIIconCtrl>().front()->OnClick();
  Settle();
  EXPECT_THAT(Texts("detailPanel2"), IsSupersetOf({HasSubstr("Lv.9"), HasSubstr("+56 +63")}));
  EXPECT_FALSE(IsShown("detailPanel2/heroIcon")) << "of the player's own hero";
}

TEST_F(ProfilesTest, ARivalsHeroIsAsStrongWhereverHeIsLookedAt) {
  constexpr int64_t kInSoulAndClassGear = 30'640'001;
  Visit(kInSoulAndClassGear);
  Tap("formationGrid/0/portrait");
  // The values are read while the hero's panel is open and serve as the measure for the two other
  // ways to the same hero, the line-up and the chat.
  std::vector<std::string> values;
  for (AttributeLine* line : Find("heroAttributes").GetComponentsInChildren<AttributeLine>())
    values.push_back(line->value->Text());
  Close(panels::OtherPlayerHeroPanel);
  Close(panels::OtherPlayerInfoPanel);
  OtherPlayerDataCenter::RequireOtherPlayInfo(kInSoulAndClassGear);
  Settle();
  Tap("lineUpCtrl/item 0");
  Settle();
  // An empty list would be contained in any set of texts, so without this count the comparisons
  // below could pass while checking nothing.
  EXPECT_THAT(values, testing::SizeIs(4));
  EXPECT_THAT(Texts("heroAttributeCtrl"), IsSupersetOf(values)) << "in his line-up";
  Close(panels::FormationOthersPanel);

  // Keys of heroes are built from the role's key here: ten times 30640001 is 306400010, the hero
  // meant by this request.
  HeronewCGMessage::CG_Hero_Info(kInSoulAndClassGear, 10 * kInSoulAndClassGear);
  Pass(2);
  Tap("infoBtn");
  EXPECT_THAT(Texts("HeroAttributePanel"), IsSupersetOf(values)) << "from a line of the chat";
}

TEST_F(ProfilesTest, OnesOwnHeroIsTheOneThatOneHas) {
  Visit(RoleDataCenter::Info().roleKey);
  const int64_t key = Find("formationGrid/0").GetComponent<UISuperGridItemCtrl>()->Data<ItemInfo>()->heroKey;
  // The gear changes after the card was opened, so the hero's panel has to show his present values
  // and not those from the time of the visit.
  EquipCGMessage::CG_QuickDress_Equip(key);
  Settle();
  Tap("formationGrid/0/portrait");
  const auto hero = HeroQueries::GetHeroDataByKey(key);
  const HeroAttributeBean& own = *hero->heroServerData;
  const int32_t attack = HeroValues::GetHeroKXAttack(own.heroId, 0, own.lv, key, true);
  EXPECT_THAT(Texts("heroAttributes"), Contains(Format("{0:N0}", attack)));
  // Counts equipment and ornaments together and passes over empty places, which are null. More
  // than one piece is required, so that the comparison with the icons has something to tell apart.
  std::ptrdiff_t worn = 0;
  for (const auto& piece : BagDataCenter::GetEquipsOnHero(key)) worn += bool(piece);
  for (const auto& piece : OrnamentDataCenter::GetOrnamentsOnHero(key)) worn += bool(piece);
  EXPECT_GT(worn, 1);
  EXPECT_EQ(std::ssize(Find("wornList").GetComponentsInChildren<UIIconCtrl>()), worn);
}

TEST_F(ProfilesTest, AStrangerWithoutGearForTheClassOfHisHeroesShowsWhatTheyWear) {
  Visit(kStranger);
  Tap("checkHeroBtn");
  Settle();
  // His gear appears in the plain list instead of the one by parts, and more than three icons have
  // to be in it.
  EXPECT_FALSE(IsShown("partEquipmentList"));
  EXPECT_GT(Find("wornList").GetComponentsInChildren<UIIconCtrl>().size(), 3U);
}

TEST_F(ProfilesTest, AHeadAndAFrameAreChosenAndKept) {
  // The stored list of known heads cannot be parsed, and the panel still has to open and mark new
  // heads.
  PlayerPreferEntries::AlreadyHadHeadIcon.Set("{broken");
  Open(panels::ChangeIconPanel);
  Sent();
  Tap("heroListGrid/4");
  Tap("heroListGrid/11");
  // Neither tap may send a request: there is nothing to change for the first, and nothing to wear
  // for the second.
  EXPECT_THAT(Sent(), IsEmpty()) << "the worn head, and one that the role lacks";
  EXPECT_TRUE(IsShown("heroListGrid/1/redpoint"));
  Tap("heroListGrid/1");
  EXPECT_TRUE(IsShown("heroListGrid/1/selectObj"));
  EXPECT_FALSE(IsShown("heroListGrid/1/redpoint"));

  Tap("framesTab");
  EXPECT_THAT(Texts("heroListGrid/1"), Contains(HasSubstr("5d ")));
  Tap("heroListGrid/1");
  // A frame that the player lacks leads to the panel of its origins and leaves the one chosen just
  // before in place.
  Tap("heroListGrid/2");
  EXPECT_TRUE(IsOpen(panels::MaterialOriginPanel));
  SignInAgain();
  EXPECT_EQ(RoleDataCenter::Info().image, 1003);
  EXPECT_EQ(RoleDataCenter::Info().headframeId, 2);
}

TEST_F(ProfilesTest, ALookThatWasSeenNeedNotBeWornToPutItsMarkOut) {
  Open(panels::ChangeIconPanel);
  ASSERT_TRUE(IsShown("heroListGrid/1/redpoint"));
  // Heads are seen by leaving their page and frames by closing the panel on theirs. Nothing is
  // chosen, and both dots have to be out.
  Tap("framesTab");
  Close(panels::ChangeIconPanel);
  EXPECT_FALSE(IsDotLit(EmRedPointType::HeadIcon));
  EXPECT_FALSE(IsDotLit(EmRedPointType::HeadFrame));
}

}  // namespace
}  // namespace game::profiles
