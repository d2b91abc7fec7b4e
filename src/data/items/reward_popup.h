#pragma once

#include <optional>
#include <string_view>

#include "engine/base/signal.h"
#include "protocol/system.h"

namespace game {

enum class EnumRewardType { None, All, OneByOne };

struct RewardPopupOptions {
  EnumRewardType mode = EnumRewardType::All;
  Callback<> closed = {};
  int32_t source = 0;         // an EmSytemAwardType
  bool despite_hold = false;  // part of what is being played, for which others wait
};

struct RewardPopupState {
  List<Shared<RewardData>> rewardList;  // collected for ShowList()
};

// The hero screens that show what a star-up gave back. The newest open one gets the notice.
class StarUpRefundScreen {
 public:
  virtual ~StarUpRefundScreen() = default;
  virtual void OnStarUpRefund(const Shared<GC_Sys_Reward_Msg>& notice) = 0;
};

// Shows the player what has just been received. The server's reward notices come here by themselves.
//
//   CommonRewardPanel::Show(answer->rewardList);
class CommonRewardPanel {
 public:
  static RewardPopupState& State();
  static void Show(const Shared<List<Shared<RewardData>>>& rewards, RewardPopupOptions options = {});

  // Or piece by piece. AddItem() merges equal things; kind 0 is ignored.
  static void Clear() { State().rewardList.clear(); }
  static void AddItem(int32_t itemType, int32_t itemID, int32_t itemCount);
  static void NewItem(int32_t itemType, int32_t itemID, int32_t itemCount);
  static void NewItem(const Shared<RewardData>& data);
  static void ShowList(std::optional<std::string_view> title = {});  // and empties the list
};

}  // namespace game
