/*
 * Plays server answers into the campaign, idle reward, nightmare and arena stores and reads back
 * what they keep. The fixture builds small tables, fixes the server clock at kNow and loads a
 * role, after which each test feeds messages through the helpers. The stores are reached through
 * static state, so the steps inside a test build on each other and their order matters. Requests
 * are recorded by name, which lets a test count what was sent.
 */
#include <gmock/gmock.h>

#include "data/arena/arena_data_center.h"
#include "data/campaign/battle_field_data_center.h"
#include "data/campaign/campaign_ports.h"
#include "data/campaign/hang_up_data_center.h"
#include "data/campaign/nightmare_copy.h"
#include "data/formation/common_formation.h"
#include "data/login_timers.h"
#include "data/pvp/fight.h"
#include "data/role/role_data_center.h"
#include "enums/battle.h"
#include "support/heroes.h"

namespace game {
namespace {

struct CampaignStoreTest : HeroStoreTest {
  using Store = BattleFieldDataCenter;
  static constexpr int64_t kNow = 1'000'000'000, kMinute = 60'000;
  static constexpr int32_t kGold = 1;  // a kind of rewards

  CampaignStoreTest() {
    // Waves 10101 and 10102 belong to level 101 and share the value 7 in isSaveSquad, while 10201
    // belongs to level 102 and has 0 there. IdleID leads to the idle rewards: 10 of kind 1 and 2
    // of kind 4 for the first wave, 20 and 0 for the second.
    Tables({{"BattleNormalSetVO",
             "waveID,levelID,nextWaveID,isSaveSquad,IdleID\n10101,101,10102,7,1\n10102,101,10201,7,2\n"
             "10201,102,0,0,0\n"},
            {"BattleLevelInfoVO", "levelID,levelGiftSet1,levelGiftSet2,levelGiftSet3\n101,3,5,6\n"},
            {"IdleearnTemplateVO",
             "ID,rewardType01,rewardCount01,rewardType02,rewardCount02,rewardType03,rewardCount03\n"
             "1,1,10,4,2,3,0\n2,1,20,4,0,3,0\n"},
            {"VipPrivilegeTemplateVO", "ID,hangupRewardRatio\n1,5000\n"},
            {"PlayerExpTemplateVO", "lv,exp\n0,100\n"},
            {"hardDetailsTemplateVO", "waveID,hurdleNum\n10101,2\n10102,1\n"},
            {"hardConfigureTemplateVO",
             "id,waveID,difficultyId1,visual2,spoilsID\n1,10101,0,0,1\n2,10101,1,0,1\n3,10102,2,1,1\n"},
            {"BattleSpoilsTemplateVO", "spoilsID\n1\n"}});
    Constants().idleTime = kMinute;
    // The pool holds at most 100 minutes of rewards, and time beyond that adds nothing.
    Constants().idleMustTime = 100 * kMinute;
    SetServerNow(kNow);
    RoleDataCenter::SetRoleInfo(MakeShared<GC_Loading_Role_Msg>());
    // Drops whatever loading the role has sent, so that a test sees only its own requests.
    requests.Take();
  }

  void End(int32_t wave, int32_t star) {
    GC_War_End_Msg end;
    end.waveId = wave;
    end.win = 1;
    end.star = star;
    Store::UpdateWaveInfo(end);
  }
  // Restarts idling on the wave as if it had begun the given minutes ago. A negative number puts
  // the start into the future. The result refers to the one shared store, so a later call changes
  // what an earlier reference shows.
  HangUpDataCenter& Idle(int32_t wave, int64_t minutes) {
    GC_On_Hook_Info_Msg info;
    info.waveId = wave;
    info.beginTime = info.switchTime = kNow - minutes * kMinute;
    HangUpDataCenter::State().Refresh(info);
    return HangUpDataCenter::State();
  }
  // Delivers an arena list with the player's own rank and returns the role keys in the order in
  // which the store keeps them.
  std::vector<int64_t> ArenaList(int32_t own_rank, std::vector<std::pair<int64_t, int32_t>> ranks) {
    GC_Show_Arena_Msg list;
    list.rank = own_rank;
    for (const auto& [key, rank] : ranks) {
      ArenaInfo& entry = *list.arenaInfoList->emplace_back(MakeShared<ArenaInfo>());
      entry.roleKey = key;
      entry.rank = rank;
    }
    ArenaDataCenter::OnArenaDataReceived(list);
    std::vector<int64_t> keys;
    for (const auto& entry : ArenaDataCenter::State().arenaInfoList) keys.push_back(entry->roleKey);
    return keys;
  }
};

TEST_F(CampaignStoreTest, ALevelIsAskedForOnceUnlessThatFails) {
  Store::StartFirstBattle();
  EXPECT_FALSE(Store::RequireLevel(101));
  EXPECT_THAT(requests.Take(), testing::ElementsAre("CG_War_Info"));
  // The request has to end in a refusal before the level may be asked for again. Without that the
  // next call would count as a repetition.
  requests.last_ended({RequestEnd::Refused});
  EXPECT_FALSE(Store::RequireLevel(101));
  // The arrival of the level also lets the first battle go on, which is where CG_War_Start comes
  // from.
  Stores::Receive<GC_War_Info_Msg>([](auto& level) { level.LevelId = 101; });
  EXPECT_TRUE(Store::RequireLevel(101));
  EXPECT_THAT(requests.Take(), testing::ElementsAre("CG_War_Info", "CG_War_Start"));
}

TEST_F(CampaignStoreTest, StarsOnlyRiseAndOpenGifts) {
  End(10101, 1);
  End(10101, 3);
  End(10101, 2);
  End(10102, 2);
  // Counted here, these 3 stars would raise the level from 3 + 2 = 5 to 8 and open the third gift,
  // which needs 6.
  End(10251, 3);  // an elite wave, which is kept elsewhere
  EXPECT_EQ(Store::StarsOf(10101), 3);
  std::vector<int32_t> states;
  for (const auto& gift : *Store::FindLevel(101)->GiftInfoList) states.push_back(gift->state);
  EXPECT_THAT(states, testing::ElementsAre(kGiftClaimable, kGiftClaimable, kGiftLocked));
  EXPECT_FALSE(Store::FindLevel(102));
}

TEST_F(CampaignStoreTest, OnlyAWonStageCountsWhateverTheMapShows) {
  Store::SelectMode(FbMode::Nightmare);
  using enum BattleType;
  // The case that earns stars stands last, because stars are kept between the cases and never
  // fall.
  const std::tuple<BattleType, bool, int32_t> cases[] = {{NEWNIGHTMARE_BATTLE, true, 0},
                                                         {TEAMFIGHTING_BATTLE, true, 0},
                                                         {NORMAL_BATTLE, false, 0},
                                                         {NORMAL_BATTLE, true, 3}};
  for (const auto& [type, won, stars] : cases) {
    PrepareFight({.type = type});
    Store::State().battleJieSuanMsg = nullptr;
    Stores::Receive<GC_War_End_Msg>([=](auto& end) { end.waveId = 10101, end.win = won, end.star = 3; });
    EXPECT_EQ(Store::StarsOf(10101), stars);
  }
}

TEST_F(CampaignStoreTest, APlacementIsSharedByItsGroupAndOutlivesTheLogin) {
  const auto post = MakeShared<HeroXYInfo>();
  // The key needs more than 32 bits, so a placement that is saved with a narrower number would
  // come back changed.
  post->key = 1LL << 40;
  post->coordId = 4;
  Store::RememberPlacement(101, 10101, {post});
  // Hands the store its own list. Emptying the kept placement before copying the new one would
  // lose the hero here.
  Store::RememberPlacement(101, 10101, *Store::GetPlacement(101, 10101)->HeroXYInfoList);
  LogOut();
  EXPECT_FALSE(Store::GetPlacement(101, 10102));
  RoleDataCenter::SetRoleInfo(MakeShared<GC_Loading_Role_Msg>());
  // Wave 10102 was never saved itself. It finds the placement of 10101 through their common value
  // 7, and finds it after a new login.
  EXPECT_EQ(Store::GetPlacement(101, 10102)->HeroXYInfoList->At(0)->key, 1LL << 40);
  EXPECT_FALSE(Store::GetPlacement(102, 10201));
}

// 10 gold a minute for 100 minutes at most, and half of a minute's for the VIP level, once.
TEST_F(CampaignStoreTest, IdleRewardsCatchUpToThePoolWithOneBonus) {
  // Three minutes give 3 * 10 gold plus a single bonus of 10 * 5000 / 10000 = 5, so 35. After 900
  // minutes only 100 count: 1000 + 5. The pile does not simply follow the share of time, as 3
  // minutes of 100 already show 0.26.
  for (const auto& [minutes, gold, pile] :
       {std::tuple(0, 0, 0.f), {3, 35, 0.26f}, {50, 505, 0.5f}, {900, 1005, 1.f}}) {
    const HangUpDataCenter& idle = Idle(10101, minutes);
    EXPECT_EQ(idle.GetRewardCount(kGold), gold) << minutes;
    EXPECT_NEAR(idle.Pile(), pile, 0.01) << minutes;
  }
  // The level needs 100 experience. At 2 a minute that takes 50 minutes, and the bonus makes it 3
  // a minute, so two thirds of the time.
  EXPECT_EQ(Idle(10101, 0).GetLeftTimeToLevel(1), 50 * kMinute * 2 / 3) << "with the VIP level's bonus";
  // The rate of kind 4 is zero for this wave, so there is no time to compute and the answer is 0.
  EXPECT_EQ(Idle(10102, 0).GetLeftTimeToLevel(1), 0) << "a wave without experience";
  EXPECT_EQ(HangUpDataCenter::State().hangAnim->hangWaveIDBefore, 10101);
  EXPECT_EQ(Idle(10101, -1).HangUpTimePassed(), 0) << "begun by a clock that is ahead";
}

TEST_F(CampaignStoreTest, IdleRewardsStopWithThePoolAlsoAfterAMove) {
  GC_On_Hook_Info_Msg info;
  info.waveId = 10101;
  info.beginTime = kNow - 900 * kMinute;
  // The move to this wave came 60 minutes after the start, which leaves 40 of the pool's 100
  // minutes for it: 40 * 10 + 5 = 405.
  info.switchTime = info.beginTime + 60 * kMinute;
  HangUpDataCenter::State().Refresh(info);
  EXPECT_EQ(HangUpDataCenter::State().GetRewardCount(kGold), 405) << "of the 40 minutes that were left";
}

TEST_F(CampaignStoreTest, WhatATeamFindsIsCountedByTheClock) {
  const HangUpDataCenter& idle = Idle(10101, 1);
  Frame(1);
  SetServerNow(kNow + 30 * kMinute);  // the device slept
  FollowServerClock();
  Frame(1);
  // The first minute was caught up as 10 + 5. Each minute that passes while the store is running
  // earns the bonus as well, so 31 minutes give 31 * 15, although hardly a frame was drawn in
  // between.
  EXPECT_EQ(idle.GetRewardCount(kGold), 31 * 15);
  SetServerNow(kNow + 900 * kMinute);
  FollowServerClock();
  Frame(1);
  EXPECT_EQ(idle.GetRewardCount(kGold), 100 * 15);
}

TEST_F(CampaignStoreTest, IdleRewardsGrowAndCanBeAskedForAgainAfterARefusal) {
  HangUpDataCenter& idle = Idle(10101, 1);
  SetServerNow(kNow + 2 * kMinute);
  FollowServerClock();
  Frame(1);
  EXPECT_EQ(idle.GetRewardCount(kGold), 45);
  idle.Collect();
  // Nothing is sent here, since the first request is still open. Only the call after the refusal
  // sends the second one.
  idle.Collect();
  requests.last_ended({RequestEnd::Refused});
  idle.Collect();
  EXPECT_EQ(requests.Take().size(), 2u);
}

TEST_F(CampaignStoreTest, APassedStepOpensTheNext) {
  // An empty answer means that no step is passed yet. Wave 10102 is visible but cannot be fought,
  // because its step 3 depends on step 2.
  Stores::Receive<GC_Relation_War_Info_Msg>([](auto&) {});
  EXPECT_EQ(NightmareCopy::GetFurthestShownWave(), 10102) << "its condition does not hide it";
  EXPECT_EQ(NightmareCopy::GetFurthestWaveToFight(), 10101);
  Stores::Receive<GC_Relation_War_End_Msg>([](auto& end) {
    end.waveId = 10101;
    // Wave 10101 has two steps, and both have to be passed before 10102 opens.
    for (const int32_t id : {1, 2}) {
      WaveNightmareInfo& step = *end.nightmareList->emplace_back(MakeShared<WaveNightmareInfo>());
      step.hardId = id;
      step.status = 1;
    }
  });
  EXPECT_EQ(NightmareCopy::GetFurthestWaveToFight(), 10102);
  EXPECT_FALSE(NightmareCopy::GetNightmareWaveData(10101)->HasStepToFight());
}

TEST_F(CampaignStoreTest, ANightmareLimitsTheTeam) {
  // Allows two heroes and sets a camp condition. The team {1, 2} is small enough and fails by the
  // condition alone, while {1, 3, 4} has one hero too many.
  struct : TeamRulesPort {
    int32_t TrialTeamSize(int32_t, int32_t) override { return 2; }
    std::optional<TeamCondition> TrialCondition(int32_t) override {
      return TeamCondition{TeamCondition::kCamp, 1, 1};
    }
  } rules;
  ReceiveHeroes({Hero(1, 10), Hero(2, 30), Hero(3, 20), Hero(4, 20)});
  for (const auto& [team, allowed] :
       {std::pair(CommonFormation::Keys{1, 3}, true), {{1, 2}, false}, {{1, 3, 4}, false}}) {
    CommonFormation::Receive(CommonFormation::ConvertTag(CommonFormation::BattleFormationTag), team);
    EXPECT_EQ(NightmareCopy::JudgeFormationCanFight(1), allowed);
  }
}

TEST_F(CampaignStoreTest, TheArenaListHoldsThePlayerOnce) {
  RoleDataCenter::Info().roleKey = 9;
  // The list is sorted by rank, and equal ranks keep the order of arrival. The player is already
  // in it and must not be added a second time.
  EXPECT_THAT(ArenaList(80, {{1, 90}, {9, 80}, {2, 10}, {3, 10}}), testing::ElementsAre(2, 3, 9, 1));
  EXPECT_EQ(ArenaDataCenter::State().rankUp, 0);
  // This list lacks the player, so he is inserted at his rank of 50, between 5 and 60. The rise is
  // counted from the list before: 80 - 50 = 30.
  EXPECT_THAT(ArenaList(50, {{1, 5}, {2, 60}}), testing::ElementsAre(1, 9, 2));
  EXPECT_EQ(ArenaDataCenter::State().rankUp, 30);
}

TEST_F(CampaignStoreTest, TheLineUpIsAskedForUntilItHasCome) {
  EXPECT_TRUE(ArenaDataCenter::GetMyFormation().empty());
  ArenaDataCenter::RequestArenaEmbattle(true);
  // The answer holds no heroes and still counts as having come. A check for a filled line-up would
  // send the request again.
  Stores::Receive<GC_Arena_Embattle_Hero_Msg>([](auto&) {});
  ArenaDataCenter::RequestArenaEmbattle(true);
  EXPECT_THAT(requests.Take(), testing::ElementsAre("CG_Show_Arena_Embattle"));
}

}  // namespace
}  // namespace game
