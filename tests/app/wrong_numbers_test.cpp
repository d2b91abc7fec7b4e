/*
 * Feeds panels absurdly large counts from the server and limits what each answer may cost in heap
 * and seconds. Every case signs in, opens its panel and lets it settle, and only then takes the
 * two readings that the answer is measured against. The panel must also still be open afterwards,
 * so giving up on the screen is no way to pass.
 */
#include "engine/clock.h"
#include "engine/device.h"
#include "panels/AirshipEquipmentPanel.h"
#include "panels/EliteCopyPanel.h"
#include "panels/MineralPanel.h"
#include "panels/OperationLevelPreferentialPanel.h"
#include "panels/UIRedPacket_backmoney.h"
#include "support/game_test.h"

namespace game {
namespace {

// A number that no server means, where a screen has a place for each up to it.
TEST(WrongNumbers, TakeNeitherTimeNorMemory) {
  constexpr int64_t kMostMemory = 60 << 20;  // bytes
  constexpr double kMostSeconds = 3;
  const struct {
    std::string_view panel, player, answer, fields;
  } kCases[] = {{panels::EliteCopyPanel, "veteran", "GC_Elisitcopy_Info",
                 R"({"checkpointBoxBean": [{"boxId": 30000}]})"},
                {panels::MineralPanel, "veteran", "GC_MineralMap_Init",
                 R"({"count": 20000000, "MineralMapBeanList": {"ID": 1}})"},
                {panels::UIRedPacket_backmoney, "reveller", "GC_GET_RECHARGE_GIFT_DATA",
                 R"({"day": 30000, "desc": "envelopes_back_about"})"},
                {panels::OperationLevelPreferentialPanel, "reveller", "GC_Show_Level_Preferential",
                 R"({"preferentialLv": 2000000000})"}};
  RunningGame game;
  for (const auto& [panel, player, answer, fields] : kCases) {
    SCOPED_TRACE(panel);
    game.SignIn(player);
    game.Open(panel);
    // Must come before the readings below, or the cost of dealing would be charged to the answer.
    game.Pass(3);  // cards are dealt
    const int64_t memory = Device::Current().UsedHeap();
    const double began = DeviceSeconds();
    game.Answer(answer, fields);
    EXPECT_LT(Device::Current().UsedHeap() - memory, kMostMemory);
    EXPECT_LT(DeviceSeconds() - began, kMostSeconds);
    EXPECT_TRUE(game.IsOpen(panel));
  }
  // Here the wrong number is an argument for opening the panel, not an answer, so it stands
  // outside the table.
  game.SignIn("veteran");
  game.Open(panels::AirshipEquipmentPanel, {99});
  EXPECT_TRUE(game.IsShown("AirshipEquipmentPanel"));
}

}  // namespace
}  // namespace game
