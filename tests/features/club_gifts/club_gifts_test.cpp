/*
 * Plays through what club members give each other: daily contributions, red packets, gift bags,
 * hero fragments and the shops paid with badges. The tests open a panel as a signed-in member, tap
 * through it and compare what is owned before and after. Rewards appear in a panel of their own
 * that has to be collected before the screen below goes on. Many tests then sign in again or let a
 * day pass, to tell what the server remembers from what only the screen showed. Messages the
 * server would rarely send at that moment are fed in with Answer.
 */
#include "data/chat/chat_data_center.h"
#include "data/club/club_data_center.h"
#include "data/items/owned.h"
#include "data/lists.h"
#include "data/role/role_data_center.h"
#include "data/role/self_uid.h"
#include "engine/ui/sprite.h"
#include "enums/items.h"
#include "enums/tasks.h"
#include "panels/ClubDonationChooseHeroPanel.h"
#include "panels/ClubDonationPanel.h"
#include "panels/ClubDonationThanksPanel.h"
#include "panels/ClubLobbyPanel.h"
#include "panels/ClubRedPacket.h"
#include "panels/ClubRedPacketSendChoosePanel.h"
#include "panels/Clubcontribution.h"
#include "panels/CombineShopPanel.h"
#include "panels/UIClubRechargeResetGiftBagPanel.h"
#include "protocol/club.h"
#include "shell/texts.h"
#include "support/game_test.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid_item.h"

namespace game {
namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::Not;

class ClubGiftsTest : public GameTest {
 protected:
  ClubGiftsTest() : GameTest("member") {}
};

TEST_F(ClubGiftsTest, AContributionIsPaidOnceADayAndFillsTheClubsChests) {
  Open(panels::Clubcontribution);
  // Both amounts are taken before paying, since the later checks are differences from them.
  const int64_t gold = OwnedCount(EItemType::Silver), badges = OwnedCount(EItemType::ClubContribute);
  EXPECT_TRUE(IsShown("contributeGrid/0/calls"));
  Tap("contributeGrid/0/costBtn");
  // Looks the effect up at each call, so it can be asked both before and after the reward is
  // collected.
  const auto stars_rise = [this] {
    return Find("contributeGrid/0").GetComponentInChildren<UIParticleEffect>()->IsPlaying();
  };
  EXPECT_FALSE(stars_rise()) << "the notice of the badges would cover them";
  Tap("CommonRewardPanel/collect");
  Pass(0.5);
  EXPECT_TRUE(stars_rise());
  constexpr int64_t kPrice = 20'000;
  // The same expectations are checked right after paying and after a new sign-in. One contribution
  // also silences the second cell, because the limit is one a day and not one for each kind.
  const auto holds = [&] {
    EXPECT_EQ(OwnedCount(EItemType::Silver), gold - kPrice);
    EXPECT_EQ(OwnedCount(EItemType::ClubContribute), badges + 20);
    EXPECT_TRUE(IsShown("contributeGrid/0/alreadyBtn"));
    EXPECT_FALSE(IsShown("contributeGrid/1/calls"));
  };
  holds();
  SignInAgain();
  Open(panels::Clubcontribution);
  holds();

  Tap("boxes/chests/0/box");
  Tap("btnGetAward");
  // The price is already gone from the purse, so anything above gold - kPrice must have come out
  // of the chest.
  EXPECT_GT(OwnedCount(EItemType::Silver), gold - kPrice);
  ComeBackAfter(24);
  Open(panels::Clubcontribution);
  EXPECT_TRUE(IsShown("contributeGrid/0/costBtn"));
}

TEST_F(ClubGiftsTest, AQuestionOfACellGoesWithItsScreen) {
  using Button = std::pair<std::string_view, std::string_view>;
  // The question is a dialog apart from the panel that asked it. Left open, its OK button could
  // still confirm a payment for a screen that is gone.
  for (const auto& [panel, button] : {Button(panels::Clubcontribution, "contributeGrid/1/costBtn"),
                                      Button(panels::ClubRedPacketSendChoosePanel, "sendRPGrid/0/btnSend")}) {
    Open(panel);
    Tap(button);
    ASSERT_TRUE(IsShown("OKBtn")) << panel;
    Close(panel);
    Pass(1);
    EXPECT_FALSE(IsShown("OKBtn")) << panel;
  }
}

TEST_F(ClubGiftsTest, WhatAMemberGivesIsTodaysAndThenYesterdays) {
  // Closes and opens the lobby before reading, so that the member list is loaded after the latest
  // change. The pair holds yesterday first: (0, 20) on the day of giving becomes (20, 0) a day
  // later.
  const auto given = [this] {
    Close(panels::ClubLobbyPanel);
    Open(panels::ClubLobbyPanel, {RoleDataCenter::Info().clubId});
    const auto own = FirstWhere(ClubDataCenter::State().myClubMemberList,
                                [](const auto& member) { return member->uid == MUtils::GetSelfUID(); });
    return std::pair(own->yestContribute, own->todayContribute);
  };
  Open(panels::Clubcontribution);
  Tap("contributeGrid/0/costBtn");
  Tap("CommonRewardPanel/collect");
  // Read while the panel is open, but compared only after the lobby has loaded the members it
  // should agree with.
  const auto shown = Texts("todayContributePersonNum");
  Close(panels::Clubcontribution);
  EXPECT_EQ(given(), std::pair(0, 20));
  const auto& members = ClubDataCenter::State().myClubMemberList;
  const auto givers =
      std::ranges::count_if(members, [](const auto& each) { return each->todayContribute > 0; });
  // More than two givers means that others count besides the player. Five givers among twelve
  // members would read 5/12.
  EXPECT_GT(givers, 2);
  EXPECT_THAT(shown, testing::ElementsAre(Join(givers, "/", members.size())));
  ComeBackAfter(24);
  EXPECT_EQ(given(), std::pair(20, 0));
}

TEST_F(ClubGiftsTest, AnotherClubsScoreCountsAtOnceButNobodyGivesTwiceADay) {
  constexpr int64_t kOpenClub = 130001;
  Open(panels::Clubcontribution);
  Tap("contributeGrid/0/costBtn");
  Tap("CommonRewardPanel/collect");
  Close(panels::Clubcontribution);
  // Leaving has to be settled before joining, as a player is in one club at a time. The day's
  // contribution stays with the player, so the new club finds it already given.
  ClubCGMessage::CG_Quit_Club(RoleDataCenter::Info().clubId);
  Settle();
  ClubCGMessage::CG_Join_Club(kOpenClub);
  Settle();
  Open(panels::Clubcontribution);
  EXPECT_GT(ClubDataCenter::State().clubInfo->score, 0);
  EXPECT_TRUE(IsShown("contributeGrid/0/alreadyBtn"));
}

TEST_F(ClubGiftsTest, RedPacketsArePickedAndSent) {
  Open(panels::ClubRedPacket);
  const int64_t gold = OwnedCount(EItemType::Silver), gems = OwnedCount(EItemType::Diamond);
  Tap("clubPacketGrid/0/btnPick");
  // The silver is counted before the reward panel is tapped away, so it is credited by picking and
  // not by collecting.
  EXPECT_GT(OwnedCount(EItemType::Silver), gold);
  Tap("CommonRewardPanel/collect");
  EXPECT_TRUE(IsShown("clubPacketGrid/0/objAlreadyPick"));

  Tap("tabCtrl/sendTab");
  Tap("kindGrid/0/btnChoose");
  Tap("sendRPGrid/0/btnSend");
  Tap("OKBtn");
  EXPECT_EQ(OwnedCount(EItemType::Diamond), gems - 100);
  Tap("CommonRewardPanel/collect");
  EXPECT_THAT(Texts("sendPage"), Contains("2/3"));

  Tap("tabCtrl/pickTab");
  EXPECT_TRUE(IsShown("clubGiftInfoGrid/2"));
  // Both the picked packet and the number of packets sent must come back from the server, since
  // the panel is built anew.
  SignInAgain();
  Open(panels::ClubRedPacket);
  EXPECT_TRUE(IsShown("clubPacketGrid/0/objAlreadyPick"));
  Tap("tabCtrl/sendTab");
  EXPECT_THAT(Texts("sendPage"), Contains("2/3"));
}

TEST_F(ClubGiftsTest, PacketsThatTheNewListLacksAreGone) {
  Open(panels::ClubRedPacket);
  // Without a second packet to begin with, its absence at the end would prove nothing.
  ASSERT_TRUE(IsShown("clubPacketGrid/1"));
  // The list replaces the old one as a whole. A merge would leave the second packet on the screen.
  Answer("GC_Load_Club_Gift_Info", R"({"clubGiftInfoList": [{"giftKey": 1, "giftId": 1}]})");
  EXPECT_TRUE(IsShown("clubPacketGrid/0"));
  EXPECT_FALSE(IsShown("clubPacketGrid/1"));
}

TEST_F(ClubGiftsTest, AGiftBagIsOpenedWithThanksInTheChat) {
  Open(panels::UIClubRechargeResetGiftBagPanel);
  const int64_t gems = OwnedCount(EItemType::Diamond);
  Tap("giftBagGrid/0");
  Tap("rewardBtn");
  Tap("tabs/opened");
  EXPECT_TRUE(IsShown("giftBagGrid")) << "the bag is still being opened";
  // An empty list in the middle of the opening must not cancel it: the gems and the thanks in the
  // chat still have to follow.
  Answer("GC_Show_ResetGiftInfo", R"({"clubGiftRewardList": []})");  // a list that arrives meanwhile
  Pass(2);
  Settle();
  EXPECT_GT(OwnedCount(EItemType::Diamond), gems);
  EXPECT_THAT(Sent(), Contains(HasSubstr("CG_Send_WorldOut msgtype=1")));

  Tap("CommonRewardPanel/collect");
  Tap("tabs/opened");
  EXPECT_FALSE(IsShown("giftBagGrid"));
  Close(panels::UIClubRechargeResetGiftBagPanel);
  Open(panels::UIClubRechargeResetGiftBagPanel);
  // The panel does not return to the tab it was left at, but begins with the bags that are still
  // to be opened.
  EXPECT_TRUE(IsShown("giftBagGrid")) << "the dot at the door is for those that wait";
}

TEST_F(ClubGiftsTest, ABagOfAnUnknownPackHasNoPicture) {
  Open(panels::UIClubRechargeResetGiftBagPanel);
  Answer("GC_Show_ResetGiftInfo",
         R"({"clubGiftRewardList": [{"keyId": 1, "uid": 1, "templateId": 2, "name": "Moth"},
                                      {"keyId": 2, "uid": 1, "templateId": 99, "name": "Moth"}]})");
  // Template 2 has a picture and 99 has none, which must give an empty sprite name instead of a
  // wrong or leftover picture. Each bag is put aside with the later button before the next is
  // tapped.
  for (const auto& [bag, known] : {std::pair("giftBagGrid/0", true), {"giftBagGrid/1", false}}) {
    Tap(bag);
    EXPECT_EQ(Find("thanksFrame/giftBagIcon").GetComponent<UISprite>()->SpriteName() != "", known) << bag;
    Tap("later");
  }
}

TEST_F(ClubGiftsTest, FragmentsAreGivenAndAskedFor) {
  Open(panels::ClubDonationPanel);
  const auto asked = [this] {  // the fragments for which the first member asks today
    return Find("donationGrid/0").GetComponent<UISuperGridItemCtrl>()->Data<DonateRequestInfo>()->chipId;
  };
  const int32_t chip = asked();
  const int64_t fragments = OwnedCount(EItemType::HeroDebris, chip);
  Tap("donationGrid/0/donationBtn");
  EXPECT_EQ(OwnedCount(EItemType::HeroDebris, chip), fragments - 1);
  Tap("CommonRewardPanel/collect");
  // The first row may now hold the next member's request with a button of its own, so the button
  // only matters if the same fragment is still asked for.
  EXPECT_FALSE(asked() == chip && IsShown("donationGrid/0/donationBtn")) << "each is given one";
  if (IsOpen(panels::ClubDonationThanksPanel)) Close(panels::ClubDonationThanksPanel);  // it was the last one

  Tap("own/donationBtn");
  Tap("chooseGrid/0/heroCtrl");
  // Blanks alone count as no message, so the default text has to be sent in their place.
  Type("requestInput", "  ");
  Tap("ask");
  EXPECT_THAT(Sent(), Contains(HasSubstr(TextOf("Club_Donation_DefaultMessage"))));
  // The request also appears as the newest line of the club chat, with a key above 0.
  EXPECT_GT(ChatDataCenter::Lines(EmTalkMsgType::Club).back()->_data->giftKey, 0);
  SignInAgain();
  Open(panels::ClubDonationPanel);
  EXPECT_THAT(Texts("donationGrid/0"), Contains(TextOf("Id_General_Me")));
  Tap("own/donationBtn");
  EXPECT_FALSE(IsOpen(panels::ClubDonationChooseHeroPanel)) << "one request a day";
  EXPECT_THAT(Texts(), Contains(TextOf("Club_Donation_AskedToday")));
}

TEST_F(ClubGiftsTest, WhoeverWasHelpedThanksOnceTheRewardsAreSeen) {
  Open(panels::ClubDonationPanel);
  Answer("GC_Sys_Reward", R"({"rewardList": [{"rewardKind": 2, "rewardCount": 5}]})");
  Answer("GC_Show_DonateData", R"({"uidList": [1], "nameList": ["Moth"]})");
  // The thanks wait behind the reward panel, although their message has already arrived.
  EXPECT_FALSE(IsOpen(panels::ClubDonationThanksPanel));
  Tap("CommonRewardPanel/collect");
  EXPECT_TRUE(IsOpen(panels::ClubDonationThanksPanel));
}

TEST_F(ClubGiftsTest, BadgesBuyInTheClubsShopsAsFarAsItsLevelOpensThem) {
  Open(panels::CombineShopPanel, {2, 0});
  const int64_t badges = OwnedCount(EItemType::ClubContribute);
  Tap("clubShop/goodsList/goodsGrid/0/buy");
  Tap("confirm");
  EXPECT_LT(OwnedCount(EItemType::ClubContribute), badges);
  Tap("CommonRewardPanel/collect");
  Tap("saleTab");
  EXPECT_TRUE(IsShown("offerGrid/0"));

  // Lowers the club to level 1 while the shop is open, so that the next tab needs a level it no
  // longer has.
  Answer("GC_Update_Club_Info", R"({"clubInfo": {"id": 10001, "lv": 1, "clubName": "Night Watch"}})");
  Tap("rewardTab");
  EXPECT_THAT(Texts(), Contains(TextOf("club_opens_at_level_2")));
  // A closed tab only says why. The offers of the tab chosen before stay where they were.
  EXPECT_TRUE(IsShown("offerGrid/0"));
}

}  // namespace
}  // namespace game
