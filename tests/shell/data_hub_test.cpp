/*
 * Drives a DynamicDataCenter by hand with two screens that note what they hear. ReceiveData only
 * queues a publication, and Update hands it to the receivers that RequestData has registered. The
 * hub asks the server through the function given to it here, which just notes the type.
 */
#include "shell/data_hub.h"
#include "data_types/HERO_BAG_DILATATION.h"
#include "data_types/PLAYERINFO.h"

#include <gmock/gmock.h>

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr DataType kRole = EmDataType::PLAYERINFO, kHeroRoom = EmDataType::HERO_BAG_DILATATION;

class DataHubTest : public testing::Test {
 protected:
  struct Screen : Object {
    void Hear(const Args& args) { heard.push_back(args.empty() ? "" : args[0].Text()); }
    std::vector<std::string> heard;
  };
  using Func = DynamicDataCenter::DataReceiveDelegate;
  // Built anew for each call, so RemoveCallBack must recognise an equal screen and method, not the
  // same object.
  Func Of(Screen& screen) { return {&screen, &Screen::Hear}; }

  std::vector<DataType> asked;
  DynamicDataCenter hub{[this](DataType type) { asked.push_back(type); }};
  Screen a, b;
};

TEST_F(DataHubTest, AsksTheServerOnlyForWhatNeverCame) {
  hub.RequestData(kRole, Of(a));
  EXPECT_THAT(asked, ElementsAre(kRole));
  hub.ReceiveData(kRole, {1});
  hub.RequestData(kRole, Of(b));
  for (int i = 0; i < 3; ++i) hub.Update();
  EXPECT_THAT(a.heard, ElementsAre("1"));
  // The data came before b did, so b is called once without the payload 1.
  EXPECT_THAT(b.heard, ElementsAre(""));
  EXPECT_THAT(asked, ElementsAre(kRole));
  hub.RemoveDataMark(kRole);
  hub.RequestData(kRole, Of(b));
  EXPECT_THAT(asked, ElementsAre(kRole, kRole));
}

TEST_F(DataHubTest, DeliversEachPublicationInTheNextFrameAlsoAfterALogout) {
  hub.RequestData(kRole, Of(a), false);
  hub.RequestData(kHeroRoom, Of(a), false);
  hub.ReceiveData(kRole, {0});
  hub.RemoveAllData();
  hub.ReceiveData(kRole, {1});
  hub.ReceiveData(kHeroRoom, {2});
  hub.ReceiveData(kRole, {3});
  EXPECT_THAT(a.heard, IsEmpty());
  hub.Update();
  hub.Update();
  // The 0 went with RemoveAllData, but the registrations outlived it.
  EXPECT_THAT(a.heard, ElementsAre("1", "2", "3"));
}

TEST_F(DataHubTest, WhatIsQueuedGoesToThoseWhoWereThere) {
  hub.RequestData(kRole, Of(a), false);
  hub.RequestData(kRole, Of(b), false);
  hub.ReceiveData(kRole, {1});
  hub.RemoveCallBack(kRole, Of(a));
  hub.Update();
  EXPECT_THAT(a.heard, ElementsAre("1"));
  hub.ReceiveData(kRole, {2});
  hub.RemoveCallBack(kRole, Of(b));
  hub.Update();
  // Unlike a, who left while b stayed, b was the last receiver and misses the 2.
  EXPECT_THAT(b.heard, ElementsAre("1"));
}

}  // namespace
}  // namespace game
