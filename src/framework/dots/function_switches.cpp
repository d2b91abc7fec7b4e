/*
 * Holds the server's switches and finds one by a linear search for its id. A new list replaces the
 * old one as a whole.
 */
#include "framework/dots/function_switches.h"

#include <algorithm>

namespace game {
namespace {

constexpr int kReviewServer = 9999;  // no function: being listed says that a store reviews the server

}  // namespace

void FunctionOpenMgr::ReceiveFunctionList(const GC_Offon_Msg& msg) {
  offOnDataList_ = msg.offOnDataList;
  // Neither a later list without this entry nor Forget sets the flag back.
  if (Find(kReviewServer)) hideInReview = true;
}

void FunctionOpenMgr::UpdateFunctionOffon(const Shared<OffOnBean>& bean) {
  if (Shared<OffOnBean>* known = Find(bean->offOnId)) *known = bean;
}

bool FunctionOpenMgr::CheckFunctionOffByGM(int functionID) const {
  const Shared<OffOnBean>* known = Find(functionID);
  // Flag 0 is off. An unknown id, or no list yet, gives false.
  return known && (*known)->offOnFlag == 0;
}

// The first one counts.
Shared<OffOnBean>* FunctionOpenMgr::Find(int functionID) const {
  if (!offOnDataList_) return nullptr;
  const auto found =
      std::ranges::find_if(*offOnDataList_, [&](const auto& bean) { return bean->offOnId == functionID; });
  return found == offOnDataList_->end() ? nullptr : &*found;
}

}  // namespace game
