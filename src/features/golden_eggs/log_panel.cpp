/*
 * Fills a two-tab list of egg rewards, the player's own and those of others. Selecting a tab
 * starts a routine that asks for the log, turns its rewards into lines of text with an icon, and
 * hands them to the grid. The answer carries both logs and shown_ decides which one is read, so
 * each change of tab asks again.
 */
#include <algorithm>

#include "data/items/item_info.h"
#include "data/mirror.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/ui/label.h"
#include "engine/ui/markup.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/OperationCardsAwaedListPanel.h"
#include "protocol/activity.h"
#include "protocol/send.h"
#include "shell/texts.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/icon_ctrl.h"

namespace game::golden_eggs {
namespace {

struct WonLine : Record {
  WonLine(std::string text, Shared<RewardData> thing) : text(std::move(text)), thing(std::move(thing)) {}
  std::string text;
  Shared<RewardData> thing;
};

// A line of the list: what was won, and by whom.
class WonLineItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto won = Data<WonLine>();
    label->SetText(won->text);
    icon->SetInfo(won->thing->rewardId, won->thing->rewardKind, 0);
  }

 private:
  Field<UIIconCtrl> icon{"thing"};
  Field<UILabel> label{"won"};
};

// Empty for a thing that the game doesn't know.
std::string ThingOf(const RewardData& reward) {
  const auto thing = GetCommonItemInfo(reward.rewardKind, reward.rewardId);
  return thing.myName.empty() ? "" : Format("{0} ×{1:N0}", thing.ColoredName(), reward.rewardCount);
}

// What the eggs have held, for the player and for others.
class UIGoldenEggAwardInfoPanel : public PanelOf<panels::OperationCardsAwaedListPanel> {
 public:
  void OnOpen() override {
    // No tab has the number -1, so the first selection after opening counts as a change, even when
    // shown_ was left at 0 by an earlier opening.
    shown_ = -1;
    tabs->OnTabSelected = {this, &UIGoldenEggAwardInfoPanel::OnTabSelected};
    tabs->SelectTab(kOwn);
  }

 private:
  static constexpr int kOwn = 0;

  void OnTabSelected(int tab) {
    // The exchange stores the new tab and returns the old one, so a tap on the tab already shown
    // neither clears the list nor sends a request.
    if (std::exchange(shown_, tab) == tab) return;
    // Ends a load that still waits for its answer, so that a single routine fills the list.
    StopRoutines();
    list->ClearObjList(false);
    StartRoutine(Load());
  }
  Routine Load() {
    const auto asking = Send<GC_Egg_Log_Award_Msg>(ActivityCGMessage::CG_Egg_Log_Award);
    const auto log = co_await asking;
    if (!log) co_return;
    std::vector<Shared<WonLine>> lines;
    const auto add = [&](const Shared<RewardData>& reward, const EggLog* winner) {
      std::string thing = ThingOf(*reward);
      if (thing.empty()) return;
      // Without a winner the line is just the thing. With one, the name is escaped, since a
      // player's name could hold characters that the label would read as markup.
      lines.push_back(MakeShared<WonLine>(
          winner ? TextOf("ruriTips19", EscapeMarkup(winner->userName), thing) : std::move(thing), reward));
    };
    if (shown_ == kOwn) {
      for (const auto& reward : ItemsOf(log->myLogList)) add(reward, nullptr);
    } else {
      for (const auto& won : ItemsOf(log->otherLogList)) add(won->awardItem, &*won);
    }
    // The last entry of the log goes to the top of the list.
    std::ranges::reverse(lines);
    list->SetInfoList(lines, line, {.bResetPos = true});
  }

  Field<UITabCtrl> tabs{"tabs"};
  Field<UISuperGrid> list{"awardInfoGrid"};
  Field<WonLineItem> line{"wonLine"};
  int shown_ = -1;
};

const ComponentClass<WonLineItem> kLineClass;
const PanelClass<UIGoldenEggAwardInfoPanel> kLogPanel(panels::OperationCardsAwaedListPanel);
const PanelSample kLogSample(panels::OperationCardsAwaedListPanel, {.player = "reveller"});

}  // namespace
}  // namespace game::golden_eggs
