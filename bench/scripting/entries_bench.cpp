/*
 * Times two things: a call from native code into a script function found by name, and a world
 * frame with the script host started or left idle.
 */
#include <benchmark/benchmark.h>

#include "engine/scene/world.h"
#include "scripting/script_host.h"

namespace game::scripting {
namespace {

// Goal: under 200 ns.
void CallAnEntryByName(benchmark::State& state) {
  ReceiverTable receivers;
  ScriptHost host(receivers);
  const std::string package =
      ScriptPackage{.sources = {{"entry.lua", "ILRMUtils = {HasData = function(id, _) return id == 7 end}"}}}
          .Sign(NewPrivateKey());
  host.Start({package, "", package, ""});
  // Built once, outside the timed loop. The script compares the first value, 7, with 7 and ignores
  // the second, so the call gives true.
  const Args args = {7, 1};
  for (auto _ : state)
    benchmark::DoNotOptimize(ILRContext::CallStaticFunc<bool>("ILRMUtils", "HasData", args));
}
BENCHMARK(CallAnEntryByName);

// Goal: the same with a running package (1) as without (0).
void AFrameWithoutAScriptPanel(benchmark::State& state) {
  World world;
  ReceiverTable receivers;
  ScriptHost host(receivers);
  const std::string package = ScriptPackage().Sign(NewPrivateKey());
  if (state.range(0)) host.Start({package, "", package, ""});
  for (auto _ : state) world.Frame(1.0 / 60);
}
BENCHMARK(AFrameWithoutAScriptPanel)->Arg(0)->Arg(1);

}  // namespace
}  // namespace game::scripting
