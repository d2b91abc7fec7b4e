/*
 * Sets two costs of the scene against plain code: a frame that updates 10,000 components, and a
 * cell copied from a Template. Each Ratio names the measured function first and its baseline
 * second.
 */
#include <memory>

#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "ratio.h"

namespace game {
namespace {

class Idle : public Component {
 public:
  // Keeps the call from being optimised away, since it has no other effect.
  void OnUpdate() override { benchmark::DoNotOptimize(this); }
};

// What a frame of 10,000 active components costs, against as many plain virtual calls.
void PlainVirtualCalls(benchmark::State& state) {
  std::vector<std::unique_ptr<Component>> components;
  for (int i = 0; i < 10000; ++i) components.push_back(std::make_unique<Idle>());
  for (auto _ : state) {
    for (auto& component : components) component->OnUpdate();
  }
}

void FrameOfComponents(benchmark::State& state) {
  World world;
  for (int i = 0; i < 10000; ++i) world.NewNode().AddComponent<Idle>();
  // One frame runs untimed, so that work needed only once for new components isn't counted.
  world.Frame(0.03);
  for (auto _ : state) world.Frame(0.03);
}

class Label : public Component {
 public:
  Field<std::string> text{"text", "Lamplight Quay"};
  Field<float> size{"size", 20};
  Field<Color> color{"color"};
  Field<Label> next{"next"};
};
const Ratio kFrame("frame of 10,000 components", FrameOfComponents, PlainVirtualCalls, 3);

constexpr int kCellNodes = 20;

// A list cell of 20 nodes from a loaded template, against making the same objects by hand.
void CellByHand(benchmark::State& state) {
  World world;
  for (auto _ : state) {
    Node& cell = world.NewNode("cell");
    Label* last = nullptr;
    // Starts at 1 because the cell itself is the first of the 20 nodes.
    for (int i = 1; i < kCellNodes; ++i) {
      auto& label = world.NewNode("label", &cell).AddComponent<Label>();
      // Each label refers to the one before it, so a cell holds references between its nodes as
      // well as plain values. The first gets null.
      label.next = last;
      last = &label;
    }
    // Only the making is timed. Removing the cell here lets each pass start without the cell of
    // the pass before.
    state.PauseTiming();
    cell.DestroyNow();
    world.Frame(0.03);
    state.ResumeTiming();
  }
}

void CellFromTemplate(benchmark::State& state) {
  World world;
  // The same shape as the cell made by hand, but built once and before the clock starts.
  Node& prototype = world.NewNode("cell", &world.Dormant());
  Label* last = nullptr;
  for (int i = 1; i < kCellNodes; ++i) {
    auto& label = world.NewNode("label", &prototype).AddComponent<Label>();
    label.next = last;
    last = &label;
  }
  const Template cell(prototype);
  for (auto _ : state) {
    Node& copy = cell.Instantiate();
    state.PauseTiming();
    copy.DestroyNow();
    world.Frame(0.03);
    state.ResumeTiming();
  }
}
const Ratio kCell("list cell of 20 nodes", CellFromTemplate, CellByHand, 5);

}  // namespace
}  // namespace game
