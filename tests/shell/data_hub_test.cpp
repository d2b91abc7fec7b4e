#include "shell/data_hub.h"

#include <gmock/gmock.h>

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr EmDataType kGold = EmDataType::PLAYERINFO, kMail = EmDataType::HERO_BAG_DILATATION;

class DataHubTest : public testing::Test {
 protected:
  struct Screen : Object {
    void Hear(const Args& args) { heard.push_back(args.empty() ? "" : args[0].Text()); }
    std::vector<std::string> heard;
  };
  using Func = DynamicDataCenter::DataReceiveDelegate;
  Func Of(Screen& screen) { return {&screen, &Screen::Hear}; }

  std::vector<EmDataType> asked;
  DynamicDataCenter hub{[this](EmDataType type) { asked.push_back(type); }};
  Screen a, b;
};

TEST_F(DataHubTest, AsksTheServerOnlyForWhatNeverCame) {
  hub.RequestData(kGold, Of(a));
  EXPECT_THAT(asked, ElementsAre(kGold));
  hub.ReceiveData(kGold, {1});
  hub.RequestData(kGold, Of(b));
  for (int i = 0; i < 3; ++i) hub.Update();
  EXPECT_THAT(a.heard, ElementsAre("1"));
  EXPECT_THAT(b.heard, ElementsAre(""));
  EXPECT_THAT(asked, ElementsAre(kGold));
  hub.RemoveDataMark(kGold);
  hub.RequestData(kGold, Of(b));
  EXPECT_THAT(asked, ElementsAre(kGold, kGold));
}

TEST_F(DataHubTest, DeliversEachPublicationInTheNextFrameAlsoAfterALogout) {
  hub.RequestData(kGold, Of(a), false);
  hub.RequestData(kMail, Of(a), false);
  hub.ReceiveData(kGold, {0});
  hub.RemoveAllData();
  hub.ReceiveData(kGold, {1});
  hub.ReceiveData(kMail, {2});
  hub.ReceiveData(kGold, {3});
  EXPECT_THAT(a.heard, IsEmpty());
  hub.Update();
  hub.Update();
  EXPECT_THAT(a.heard, ElementsAre("1", "2", "3"));
}

TEST_F(DataHubTest, WhatIsQueuedGoesToThoseWhoWereThere) {
  hub.RequestData(kGold, Of(a), false);
  hub.RequestData(kGold, Of(b), false);
  hub.ReceiveData(kGold, {1});
  hub.RemoveCallBack(kGold, Of(a));
  hub.Update();
  EXPECT_THAT(a.heard, ElementsAre("1"));
  hub.ReceiveData(kGold, {2});
  hub.RemoveCallBack(kGold, Of(b));
  hub.Update();
  EXPECT_THAT(b.heard, ElementsAre("1"));
}

}  // namespace
}  // namespace game
