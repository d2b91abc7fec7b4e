/*
 * A panel for choosing how many of one stack are added to the split list. OnOpen takes the stack,
 * the opener and the names of two of its methods; the stepper holds the number, and four buttons
 * change it while they are held. Confirming adds a new ItemInfo with that number, and both ways
 * out report to the opener before the panel closes.
 */
#include "data/items/item_info.h"
#include "data/retrieve/retrieve_data_center.h"
#include "engine/scene/world.h"
#include "enums/items.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/pointer_callbacks.h"
#include "panels/RetrieveBatchUse.h"
#include "shell/texts.h"
#include "widgets/buttons/count_stepper.h"
#include "widgets/items/icon_ctrl.h"

namespace game::retrieve {
namespace {

// How many of a stack join what is to be split.
class UIRetrieveBatchUse : public PanelOf<panels::RetrieveBatchUse> {
 public:
  void OnOpen(Shared<ItemInfo> item, Ref<Node> opener, std::string confirmed,
              std::string cancelled) override {
    item_ = item;
    // Without a stack the panel closes before anything below reads item_.
    if (!item_) return ClosePanel();
    opener_ = opener;
    confirmed_ = confirmed;
    cancelled_ = cancelled;
    const auto thing = GetCommonItemInfo(item_->itemType, item_->itemId, "", true);
    iconCtrl->SetInfo(thing);
    nameLabel->SetText(thing.ColoredName());
    ownNum->SetText(TextOf("Retrieve_Owned", thing.ownCount));
    // The choice starts at 1, or at 0 for an empty stack, so that confirming then adds nothing.
    stepper->Reset(item_->maxCount > 0 ? 1 : 0, item_->maxCount, 1);
    // Ends a repeat left over from an earlier opening, since its step no longer matches.
    held_ = 0;
    RepeatWhileHeld(*one_fewer, -1);
    RepeatWhileHeld(*one_more, 1);
    RepeatWhileHeld(*ten_fewer, -10);
    RepeatWhileHeld(*ten_more, 10);
  }

  void OnConfirmClick() {
    // A new object, so that the opener's stack keeps its own count.
    const auto chosen = MakeShared<ItemInfo>();
    chosen->itemType = item_->itemType;
    chosen->itemId = item_->itemId;
    chosen->count = static_cast<int32_t>(stepper->Count());
    // A count of 0 adds nothing, but the opener is still told of the confirmation.
    if (chosen->count > 0) RetrieveDataCenter::AddToSplitList(chosen);
    Leave(confirmed_);
  }
  void OnCancelClick() { Leave(cancelled_); }

 private:
  // A press stores the step and starts a routine; the release only clears held_, which the routine
  // notices at the end of a frame.
  void RepeatWhileHeld(Node& button, int32_t step) {
    UIMouseEvent::On<UIMouseClick>(button).MouseEventUpDown = {this, [this, step](Node&, bool pressed) {
                                                                 held_ = pressed ? step : 0;
                                                                 if (pressed) StartRoutine(Repeat(step));
                                                               }};
  }
  // From the first second on, and faster with each that follows.
  Routine Repeat(int32_t step) {
    const double start = world().Clock().real_time;
    for (;;) {
      co_await EndOfFrame();
      // Pressing another button changes held_ as well, so the older routine ends and two steps
      // don't run against each other.
      if (held_ != step) co_return;
      const auto seconds = static_cast<int32_t>(world().Clock().real_time - start);
      // This adds once a frame. A step of -10 held for 2.5 seconds adds -20 each time, and during
      // the first second nothing is added.
      if (seconds > 0) stepper->Add(int64_t{step} * seconds);
    }
  }
  void Leave(const std::string& method) {
    // An opener that is gone or an empty method name leaves just the closing.
    if (opener_ && !method.empty()) opener_->Send(method);
    ClosePanel();
  }

  Field<UIIconCtrl> iconCtrl{"iconCtrl"};
  Field<UILabel> nameLabel{"nameLabel"};
  Field<UILabel> ownNum{"ownNum"};
  Field<CountStepper> stepper{"stepper"};
  Field<Node> one_fewer{"minus"};
  Field<Node> one_more{"plus"};
  // The keys min and max belong to buttons that step by ten; they don't jump to the ends of the
  // range.
  Field<Node> ten_fewer{"min"};
  Field<Node> ten_more{"max"};
  int32_t held_ = 0;  // the step of the button under the finger
  Shared<ItemInfo> item_;
  Ref<Node> opener_;
  std::string confirmed_, cancelled_;  // methods of the opener that are called then
};
const PanelClass<UIRetrieveBatchUse, &UIRetrieveBatchUse::OnConfirmClick, &UIRetrieveBatchUse::OnCancelClick>
    kBatchPanel(panels::RetrieveBatchUse);
const PanelSample kBatchSample(panels::RetrieveBatchUse, {.player = "veteran", .args = [] {
                                                            constexpr int32_t kFragments = 1001500;
                                                            const auto stack = MakeShared<ItemInfo>();
                                                            stack->itemType =
                                                                static_cast<int32_t>(EItemType::HeroDebris);
                                                            stack->itemId = kFragments;
                                                            stack->maxCount = 72;
                                                            return Args{stack};
                                                          }});

}  // namespace
}  // namespace game::retrieve
