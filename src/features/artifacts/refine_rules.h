#pragma once

#include <array>
#include <string>
#include <vector>

#include "protocol/common.h"

namespace game::artifacts {

constexpr int32_t kFirstRefineGrade = 2, kRefineGrades = 5;

// An attribute that refining can give an artifact, with its value at each grade. It is wanted if it is to end
// the automatic refining.
struct RefineKind : Record {
  struct Entry {
    int32_t id = 0, value = 0;  // id 0: there is none of this grade
    bool wanted = false;
  };
  int32_t type = 0, order = 0;
  std::string name;
  bool exclusive = false;
  bool kept = false;  // in a slot that is locked, so no other can draw it
  std::array<Entry, kRefineGrades> grades;
};
using RefineKinds = std::vector<Shared<RefineKind>>;
using RefineWishes = List<Shared<SuccinctConf>>;

RefineKinds RefineKindsOf(int32_t artifact, const RefineWishes& wishes = {});
// Nobody can want these any more.
void MarkKept(const RefineKinds& kinds, const ArtifactData& artifact, const std::vector<bool>& locks);

// `grade` counts from 0. Wanting a grade includes all above it; no longer wanting it leaves them.
void ToggleGrade(RefineKind& kind, int32_t grade);
void ToggleKind(RefineKind& kind);
void ToggleColumn(const RefineKinds& kinds, int32_t grade);

enum class Wanted { None, Some, All };
Wanted WantedOf(const RefineKind& kind);
Wanted WantedOf(const RefineKinds& kinds, int32_t grade);
int32_t CountWanted(const RefineKinds& kinds);
RefineWishes WishesOf(const RefineKinds& kinds);

// The high attributes that a refine would take away, each with its id and its text.
struct RefineLoss {
  int32_t id = 0;
  std::string text;
};
using RefineLosses = std::vector<RefineLoss>;
RefineLosses LossesOf(const ArtifactData& artifact, const std::vector<bool>& locks);
std::string TextOfLosses(const RefineLosses& losses);

// The player may want no more warnings of some losses until the next day.
void SilenceWarnings(const RefineLosses& losses);
RefineLosses WithoutSilenced(RefineLosses losses);

}  // namespace game::artifacts
