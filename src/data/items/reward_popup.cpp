#include "data/items/reward_popup.h"

#include <algorithm>
#include <limits>

#include "core/lifetime.h"
#include "data/heroes/hero_reveal.h"
#include "data/items/after_rewards.h"
#include "data/items/reward_notice.h"
#include "data/items/rewards.h"
#include "data/items/used_at_once.h"
#include "data/lists.h"
#include "data/open_panels.h"
#include "engine/base/callback_argument.h"
#include "enums/items.h"
#include "framework/panels/top_window.h"
#include "framework/ui_context.h"
#include "panels/CommonRewardPanel.h"
#include "protocol/answers.h"
#include "shell/script_entries.h"
#include "shell/toast.h"

namespace game {
namespace {

PerLogin<RewardPopupState> reward_popup;
PerLogin<int> lists_loading;
PerLogin<int> holds;
PerLogin<std::vector<std::pair<int32_t, int32_t>>> used_at_once;  // kinds and ids

// While the player waits for answers no tap reaches the pop-up, and each of them may bring more that belongs
// into it, such as those to one "Collect all".
void OpenOnceAnswered(const Args& opening, bool despite_hold) {
  if (*lists_loading == 0) return;  // the player has logged out
  if (TopPanelWindow::isFlower() || (*holds > 0 && !despite_hold))
    return World::Current().Post([=] { OpenOnceAnswered(opening, despite_hold); });
  --*lists_loading;
  Open(panels::CommonRewardPanel, opening[0], opening[1], opening[2], opening[3]);
}

// Waits for the layout first, since the manager drops an opening that comes while another one loads. Where a
// change of scene has given the layout back meanwhile, it is asked for again; whoever waits for the end is
// told in any case.
void OpenRewardPopup(Value rewards, Value mode = {}, Value action = {}, Value source = {},
                     bool despite_hold = false, int tries = 3) {
  const auto loading =
      UIPanelManagerGlobal::Instance().GetPanel(std::string(panels::CommonRewardPanel), false);
  ++*lists_loading;
  loading.OnCompleted([=] {
    if (loading.GetResult()) return OpenOnceAnswered({rewards, mode, action, source}, despite_hold);
    if (*lists_loading > 0) --*lists_loading;  // none after a log-out
    if (tries > 1) return OpenRewardPopup(rewards, mode, action, source, despite_hold, tries - 1);
    if (const auto closed = action.Or(Shared<CallbackArgument>())) closed->Call();
  });
}

bool IsUsedAtOnce(const Shared<RewardData>& reward) {
  return Contains(*used_at_once, std::pair(reward->rewardKind, reward->rewardId));
}

void ShowSystemReward(const Shared<GC_Sys_Reward_Msg>& notice) {
  if (!notice->rewardList || notice->rewardList->empty()) return Toast("maiEmptyPrompt");
  if (std::ranges::all_of(*notice->rewardList, IsUsedAtOnce)) return;
  if (HeroReveal::HoldRewards(notice->rewardList)) return;
  if (EmSytemAwardType{notice->type} == EmSytemAwardType::RECRUIT) {
    CommonRewardPanel::Show(notice->rewardList, {.source = notice->type});
  } else {
    ILRContext::CallStaticFunc("ILRSystemGCHandler", "GC_Sys_Reward", {notice});
  }
}

void GC_Sys_Reward(const Shared<GC_Sys_Reward_Msg>& notice) {
  for (const RewardNotice& special : Registered<RewardNotice>::All()) {
    if (special.source == EmSytemAwardType{notice->type}) return special.receive(notice);
  }
  ShowSystemReward(notice);
}
const AnswerHandlers kRewardHandlers{GC_Sys_Reward};

const ScriptEntry kRewardNoticeEntry("ILRSystemGCHandler", "GC_Sys_Reward", [](const Args& args) -> Value {
  const auto notice = args.at(0).As<Shared<GC_Sys_Reward_Msg>>();
  CommonRewardPanel::Show(notice->rewardList, {.source = notice->type});
  return {};
});

// The wheel shows its prize itself.
const Registered<RewardNotice> kWheelPrize{{EmSytemAwardType::LOTTERY, [](const auto&) {}}};

}  // namespace

RewardPopupState& CommonRewardPanel::State() { return *reward_popup; }

void CommonRewardPanel::Show(const Shared<List<Shared<RewardData>>>& rewards, RewardPopupOptions options) {
  if (!rewards || rewards->empty()) return options.closed();
  const auto closed = options.closed ? MakeShared<CallbackArgument>(options.closed) : nullptr;
  OpenRewardPopup(rewards, options.mode, closed, options.source, options.despite_hold);
}

bool AreRewardsShown() {
  return *lists_loading > 0 || UIPanelManagerGlobal::Instance().IsPanelOpen(panels::CommonRewardPanel);
}

Routine RewardsSeen() {
  constexpr double kNoticeComes = 0.25;
  co_await RealSeconds(kNoticeComes);
  while (AreRewardsShown()) co_await NextFrame();
}

RewardsHeld::RewardsHeld() { ++*holds; }
RewardsHeld::~RewardsHeld() {
  if (*holds > 0) --*holds;  // none after a log-out
}

UsedAtOnce::UsedAtOnce(const Amount& thing) {
  used_at_once->emplace_back(static_cast<int32_t>(thing.kind), thing.id);
}
UsedAtOnce::~UsedAtOnce() {
  if (!used_at_once->empty()) used_at_once->pop_back();  // none after a log-out
}

void AfterRewards(void (*next)()) {
  if (HeroReveal::HoldPopup(next)) return;
  // A frame later, since the notice of the rewards may be the last of the answers that have come together.
  UiContext::Current().world.Post(
      [next] { AreRewardsShown() ? WhenPanelCloses(panels::CommonRewardPanel, next) : next(); });
}

void CommonRewardPanel::AddItem(int32_t itemType, int32_t itemID, int32_t itemCount) {
  for (const Shared<RewardData>& entry : State().rewardList) {
    if (itemType == 0 || entry->rewardKind != itemType || entry->rewardId != itemID) continue;
    using Limits = std::numeric_limits<int32_t>;
    entry->rewardCount = static_cast<int32_t>(
        std::clamp<int64_t>(int64_t{entry->rewardCount} + itemCount, Limits::min(), Limits::max()));
    return;
  }
  NewItem(itemType, itemID, itemCount);
}

void CommonRewardPanel::NewItem(int32_t itemType, int32_t itemID, int32_t itemCount) {
  if (itemType != 0) NewItem(MakeRewardData({itemType, itemID, itemCount}));
}

void CommonRewardPanel::NewItem(const Shared<RewardData>& data) {
  if (data) State().rewardList.push_back(data);
}

void CommonRewardPanel::ShowList(std::optional<std::string_view> title) {
  if (State().rewardList.empty()) return;
  OpenRewardPopup(MakeShared<List<Shared<RewardData>>>(std::exchange(State().rewardList, {})),
                  title ? Value(*title) : Value());
}

}  // namespace game
