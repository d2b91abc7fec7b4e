#include <gmock/gmock.h>

#include "data_types/MYSTERY_SHOP_BUY.h"
#include "data_types/ZillionaireEnd.h"
#include "engine/ui/label.h"
#include "framework/panels/panel_class.h"
#include "protocol/black_marketeer.h"
#include "protocol/mystery_shop.h"
#include "shell/ask.h"
#include "shell/tokens.h"
#include "support/notices.h"
#include "support/panels.h"

namespace game {
namespace {

struct Metronome : Component {
  void OnUpdate() override { ++beats; }
  void Ring() { ++rings; }
  int beats = 0, rings = 0;
  Field<UILabel> tempo{"tempo"};
};
const ComponentClass<Metronome> kMetronomeClass;

struct BusyPanel : UIPanelCtrlBase {
  void OnOpen(const Args&) override {
    Listen(EmDataType::ZillionaireEnd, &BusyPanel::OnAtOnce);
    Listen(EmDataType::ZillionaireEnd, &BusyPanel::OnInSight, WhileCovered::Rests);
    Listen(EmDataType::ZillionaireEnd, &BusyPanel::Draw, WhileCovered::Rests);
    Listen(EmDataType::MYSTERY_SHOP_BUY, &BusyPanel::OnShop);
    Listen(EmDataType::MYSTERY_SHOP_BUY, &BusyPanel::OnMarket);
  }
  void OnAtOnce(int32_t number, const std::string& word) { heard.push_back(Join(number, word)); }
  void OnInSight(int32_t number) { heard.push_back(Join("seen ", number)); }
  void OnShop(const Shared<GC_Buy_MysteryShop_Msg>&) { heard.push_back("shop"); }
  void OnMarket(const Shared<GC_Buy_BlackMarketeer_Msg>&) { heard.push_back("market"); }
  void Draw() { ++drawn; }
  void OnUpdate() override { ++updates; }

  KXTask<> Buy() {
    const auto asking = Ask("Buy?", Amount(1, 0, 50));
    const bool agreed = co_await asking;
    heard.push_back(agreed ? "yes" : "no");
  }
  Routine Later() {
    co_await RealSeconds(0.05);
    heard.push_back("later");
  }

  std::vector<std::string> heard;
  int updates = 0, drawn = 0;
};
struct CoveringPanel : UIPanelCtrlBase {
  CoveringPanel() { isFullscreen = true; }
};
const PanelClass<BusyPanel> kBusyPanel("Test/Busy");
const PanelClass<CoveringPanel> kCoveringPanel("Test/Covering");

struct PanelScope : testing::Test, Panels {
  BusyPanel& Open() { return *scene.OpenPanelAwait("Test/Busy").GetResult().As<BusyPanel>(); }
  void Run(int frames) {
    while (frames-- > 0) world.Frame(0.04);
  }
  void Publish(Args payload) {
    context.data.ReceiveData(EmDataType::ZillionaireEnd, std::move(payload));
    Run(1);
  }
};

TEST_F(PanelScope, PayloadsArriveTypedOnceAndWaitWhileCovered) {
  Open();
  BusyPanel& panel = Open();
  Publish({1, "a"});
  scene.OpenPanel("Test/Covering");
  Publish({2});
  Publish({3, "c"});
  scene.ClosePanel("Test/Covering");
  panel.ClosePanel();
  Publish({4, "d"});
  EXPECT_THAT(panel.heard, testing::ElementsAre("1a", "seen 1", "2", "3c", "seen 2", "seen 3"));
  EXPECT_EQ(panel.drawn, 2);
}

TEST_F(PanelScope, EachMethodHearsTheAnswersOfItsClass) {
  BusyPanel& panel = Open();
  context.data.ReceiveData(EmDataType::MYSTERY_SHOP_BUY, {MakeShared<GC_Buy_BlackMarketeer_Msg>()});
  context.data.ReceiveData(EmDataType::MYSTERY_SHOP_BUY, {MakeShared<GC_Buy_MysteryShop_Msg>()});
  Run(1);
  EXPECT_THAT(panel.heard, testing::ElementsAre("market", "shop"));
}

TEST_F(PanelScope, ClosingEndsWhatThePanelBeganAndOpeningDoesNotBringItBack) {
  CaughtMessages messages;
  BusyPanel& panel = Open();
  auto& inside = world.NewNode("inside", &panel.node()).AddComponent<Metronome>();
  panel.Buy();
  messages.notices[0].cancel();
  panel.Buy();
  panel.StartRoutine(panel.Later());
  inside.CallLater(&Metronome::Ring, 0.05);
  panel.Keep(PauseGame());

  panel.ClosePanel();
  EXPECT_FALSE(world.pauses.Held());
  Run(10);
  const int beats = inside.beats;
  Run(10);
  EXPECT_EQ(inside.beats, beats);
  EXPECT_EQ(panel.updates + inside.rings, 0);

  Open();
  messages.notices[1].ok();
  Run(3);
  EXPECT_THAT(panel.heard, testing::ElementsAre("no"));
  EXPECT_GT(inside.beats, beats);
  EXPECT_GT(panel.updates, 0);
}

TEST_F(PanelScope, AMissingFieldIsReportedWithItsName) {
  auto& metronome = world.NewNode("clock").AddComponent<Metronome>();
  EXPECT_THAT([&] { metronome.tempo->SetText("fast"); },
              testing::ThrowsMessage<GameError>(testing::HasSubstr("the field tempo of Metronome")));
}

}  // namespace
}  // namespace game
