// Runs the benchmarks it is linked with, then prints how each Ratio stands to its goal.
#include <cstdio>
#include <map>
#include <vector>

#include "engine/heap.h"
#include "ratio.h"

namespace game {
namespace {

// A benchmark that is measured against a baseline.
struct Pair {
  std::string name;
  double most;  // how many times as long it may take
};
std::vector<Pair>& Pairs() {
  static std::vector<Pair> pairs;
  return pairs;
}

class Reporter : public benchmark::ConsoleReporter {
 public:
  void ReportRuns(const std::vector<Run>& runs) override {
    ConsoleReporter::ReportRuns(runs);
    for (const Run& run : runs) times_[run.benchmark_name()] = run.GetAdjustedCPUTime();
  }
  void PrintRatios() const {
    std::printf("\n");
    for (const Pair& pair : Pairs()) {
      const auto measured = times_.find(pair.name), baseline = times_.find(pair.name + "/baseline");
      if (measured == times_.end() || baseline == times_.end()) continue;
      const double ratio = measured->second / baseline->second;
      std::printf("%-40s %8.2f x baseline, goal %g%s\n", pair.name.c_str(), ratio, pair.most,
                  ratio > pair.most ? "  MISSED" : "");
    }
  }

 private:
  std::map<std::string, double> times_;
};

}  // namespace

Ratio::Ratio(std::string name, void (*measured)(benchmark::State&), void (*baseline)(benchmark::State&),
             double most) {
  benchmark::RegisterBenchmark((name + "/baseline").c_str(), baseline);
  benchmark::RegisterBenchmark(name.c_str(), measured);
  Pairs().push_back({std::move(name), most});
}

}  // namespace game

int main(int argc, char** argv) {
  game::SetUpHeap();  // as the program does
  benchmark::Initialize(&argc, argv);
  game::Reporter reporter;
  benchmark::RunSpecifiedBenchmarks(&reporter);
  reporter.PrintRatios();
}
