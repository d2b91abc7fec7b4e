#include <benchmark/benchmark.h>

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
  const Args args = {7, 1};
  for (auto _ : state)
    benchmark::DoNotOptimize(ILRContext::CallStaticFunc<bool>("ILRMUtils", "HasData", args));
}
BENCHMARK(CallAnEntryByName);

}  // namespace
}  // namespace game::scripting
