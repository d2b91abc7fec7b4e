/*
 * Times four equipment panels as they open, and the choice of strengthening materials, for a
 * player with thousands of pieces. LargeArmoury writes three answers as JSON text and gives them
 * to the game by message name. OpenList then closes and reopens the panel it is given, while
 * ChooseMaterials works on the data alone and opens no panel.
 */
#include <benchmark/benchmark.h>

#include "data/equipment/equipment_data_center.h"
#include "data/equipment/strengthen.h"
#include "engine/base/log.h"
#include "framework/panels/open.h"
#include "framework/panels/panel_manager.h"
#include "support/running_game.h"

namespace game {
namespace {

// A veteran with 5,000 of each of the two kinds of equipment, which have their own keys and messages: pieces,
// which are strengthened and recast, and the bag's equipment, some of it worn, enhanced and refined.
struct LargeArmoury {
  static constexpr int kFirstPiece = 200000, kFirstBagKey = 300000, kFirstHero = 5001;

  LargeArmoury() {
    game.SignIn("veteran");
    std::string pieces, bag, refined;
    for (int i = 0; i < 5000; ++i) {
      const std::string_view comma = i > 0 ? "," : "";
      // The first 40 are worn, two by each of the heroes 5001 to 5020: numbers 3 and 23 both go to
      // 5004. The others get hero 0.
      const int hero = i < 40 ? kFirstHero + i % 20 : 0;
      // The last digit of equipId equals the camp: piece 7 becomes 11101 + 300 + 2 = 11403 with
      // camp 3.
      pieces +=
          Join(comma, R"({"equipKey": )", kFirstPiece + i, R"(, "equipId": )", 11101 + i % 4 * 100 + i % 5,
               R"(, "equipCamp": )", i % 5 + 1, R"(, "totalStrengExp": )", i % 900, "}");
      // Since 7919 and 160 share no factor, the levels run through 0 to 159 in a scattered order:
      // 0, 79, 158, 77.
      bag += Join(comma, R"({"key": )", kFirstBagKey + i, R"(, "equipId": )", 1001 + i % 4 * 1000 + i % 6,
                  R"(, "count": 1, "lv": )", i * 7919 % 160, R"(, "heroKey": )", hero, "}");
      // Carries only a grade for each key, and the keys are those of the bag's equipment above.
      refined += Join(comma, R"({"key": )", kFirstBagKey + i, R"(, "grade": )", i % 6, "}");
    }
    game.Answer("GC_Show_Equip_Info", Join(R"({"equipInfoList": [)", pieces, "]}"));
    game.Answer("GC_Show_EquipBagInfo_List", Join(R"({"showEquipBagList": [)", bag, "]}"));
    game.Answer("GC_Equip_SuccinctInfo", Join(R"({"equipFinishSuccinctList": [)", refined, "]}"));
  }
  RunningGame game;
};

void OpenList(benchmark::State& state, std::string_view panel) {
  LargeArmoury armoury;
  armoury.game.Open(panel);
  for (auto _ : state) {
    state.PauseTiming();
    // Closing stays outside the time. What counts is the call that opens the panel and the single
    // frame after it.
    armoury.game.Close(panel);
    state.ResumeTiming();
    ManagerOf(panel).OpenPanel(panel);
    armoury.game.Frames(1);
  }
}
BENCHMARK_CAPTURE(OpenList, armoury, "City/EquipListPanel")->Iterations(30);
BENCHMARK_CAPTURE(OpenList, bag, "City/EquipmentBagPanel")->Iterations(30);
BENCHMARK_CAPTURE(OpenList, workshop, "City/EquipEnhanceAndRefiningPanel")->Iterations(30);
BENCHMARK_CAPTURE(OpenList, smithy, "City/EquipmentBuildPanel")->Iterations(30);

void ChooseMaterials(benchmark::State& state) {
  LargeArmoury armoury;
  const auto piece = EquipmentDataCenter::GetDataByID(LargeArmoury::kFirstPiece + 3);
  for (auto _ : state) {
    // A new controller in each iteration, so that no earlier choice carries over into the next.
    UIStrengthenDataController chosen(piece);
    benchmark::DoNotOptimize(chosen.SelectMaterialWithOneClick());
  }
}
BENCHMARK(ChooseMaterials)->Name("materials chosen among 5,000 pieces");

}  // namespace
}  // namespace game
