/*
 * Times the opening of a panel against a tenth of a frame, once with its layout kept and once with
 * the layout loaded again. Interface is both the provider that parses the layout from text and the
 * owner of the world in which the panel opens.
 */
#include <chrono>

#include "engine/scene/template.h"
#include "engine/ui/system.h"
#include "framework/panels/panel_class.h"
#include "framework/ui_context.h"
#include "ratio.h"
#include "shell/asset_provider.h"

namespace game {
namespace {

constexpr const char* kId = "Bench/Panel";
// 66 rows of three nodes and the root make 199 nodes.
constexpr int kRows = 66;  // of three nodes each

class Panel : public UIPanelCtrlBase {};
const PanelClass<Panel> kPanel(kId);

struct Interface : AssetProvider {
  Interface() {
    std::string rows;
    for (int i = 0; i < kRows; ++i) {
      // The comma goes before every row but the first. Row 3 stands at y = -30.
      rows += Join(i ? "," : "", R"({"name": "row", "pos": [0, )", -10 * i, R"(],
        "components": [{"type": "UISprite", "sprite": "ui/well", "width": 400, "height": 44}], "children": [
        {"name": "caption", "components": [{"type": "UILabel", "text": "Attack"}]},
        {"name": "value", "components": [{"type": "UILabel", "text": "1284"}, {"type": "BoxCollider"}]}]})");
    }
    json = R"({"components": [{"type": "UIPanel"}, {"type": "Panel"}], "children": [)" + rows + "]}";
  }
  // Parses at once, so the returned task is already done. The template belongs to this object and
  // a new load frees the last one, which nobody may be using by then.
  KXTask<Ref<Asset>> Load(const std::string& name, const ClassInfo&, LoadPriority) override {
    std::vector<std::string> errors;
    layout = Template::Parse(json, name, {}, errors);
    return Ref<Asset>(layout.get());
  }

  std::string json;
  World world;
  std::unique_ptr<Template> layout;
  UISystem ui{world};
  UiContext context{world, UIRoot::Make(world)};
};

// As long as a tenth of a frame at 30 frames a second.
void TenthOfAFrame(benchmark::State& state) {
  using Clock = std::chrono::steady_clock;
  // Waits by spinning, because the ratios are made from CPU time and a sleep would hardly count.
  for (auto _ : state) {
    const auto end = Clock::now() + std::chrono::microseconds(3333);
    while (Clock::now() < end) {
    }
  }
}

template <bool load>
void OpenPanel(benchmark::State& state) {
  Interface interface;
  for (auto _ : state) {
    interface.context.scene.OpenPanel(kId);
    interface.ui.Refresh();
    state.PauseTiming();
    // Four long frames let the opening finish outside the timed part. Closing with load set makes
    // the next pass load the layout again.
    for (int i = 0; i < 4; ++i) interface.world.Frame(1);
    interface.context.scene.ClosePanel(kId, load);
    interface.world.Frame(1);
    state.ResumeTiming();
  }
}
const Ratio kOpen("open a loaded panel of 200 nodes", OpenPanel<false>, TenthOfAFrame, 1);
const Ratio kLoad("load and open it", OpenPanel<true>, TenthOfAFrame, 1);

}  // namespace
}  // namespace game
