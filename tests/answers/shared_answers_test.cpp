/*
 * Sends answers that serve two screens, first with the kind the store keeps and then with the
 * other, and checks that the second changes nothing. Both receivers take a kind and a time, so one
 * loop can run them from a table.
 */
#include <gmock/gmock.h>

#include "data/dots/dots.h"
#include "data/talents/equip_gifts_data_center.h"
#include "enums/red_points.h"
#include "protocol/equiptalent.h"
#include "protocol/special_price_shop.h"
#include "support/stand_in_panels.h"
#include "support/stores.h"

namespace game {
namespace {

struct SharedAnswersTest : Stores, testing::Test {
  // Of the first kind come the player's own talents and the offers to all, of the other those of others.
  void ReceiveTalents(int32_t kind, int64_t study) {
    Receive<GC_Show_Equip_Talent_Msg>([&](auto& answer) {
      answer.type = kind;
      answer.studyTime = study;
    });
  }
  void ReceiveOffers(int32_t kind, int64_t renewed) {
    Receive<GC_Show_SpecialPriceShop_Msg>([&](auto& answer) {
      answer.shopType = kind + 1;
      answer.reFreshcdTime = Deadline::In(renewed);
    });
    // A frame of no length lets waiting work run without moving the clock.
    Frame(0);
  }
  static int64_t UntilOffersAreAskedFor() {
    return TimerSchedule::GetInstance()->LeftTime(DotKey(EmRedPointType::PriceShopUpdate));
  }
};

TEST_F(SharedAnswersTest, WhatComesForAnotherScreenLeavesTheStoreAsItWas) {
  StandInPanels panels;
  const struct {
    const char* what;
    void (SharedAnswersTest::*receive)(int32_t kind, int64_t time);
    int64_t (*kept)();
  } cases[] = {
      {"talents", &SharedAnswersTest::ReceiveTalents,
       [] { return EquipGiftsDataCenter::State().CurrentLearnTotalTime; }},
      {"offers", &SharedAnswersTest::ReceiveOffers, UntilOffersAreAskedFor},
  };
  for (const auto& [what, receive, kept] : cases) {
    (this->*receive)(0, 60'000);
    const int64_t before = kept();
    // Shows that the first answer arrived; otherwise two equal zeros would pass. The margin allows
    // for time that has gone by.
    EXPECT_GT(before, 50'000) << what;
    (this->*receive)(1, 20'000);
    // 20'000 differs from the first time, so storing it would show.
    EXPECT_EQ(kept(), before) << what;
  }
}

}  // namespace
}  // namespace game
