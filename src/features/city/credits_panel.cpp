/*
 * Shows the credits as lines that scroll round and round, and watches for a set order of corner
 * presses. CreditsRoll splits one text into labels below teamLabelRoot and then moves only that
 * root; UITeamPanel counts the presses and opens a further panel.
 */
#include "core/split.h"
#include "engine/pointer.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "enums/functions.h"
#include "features/city/entries.h"
#include "framework/dots/function_switches.h"
#include "framework/panels/panel_class.h"
#include "panels/TeamPanel.h"
#include "panels/UITempRechargePanel.h"
#include "shell/texts.h"

namespace game::city {
namespace {

// Lines that rise through a window again and again, faster under a finger.
class CreditsRoll : public Component, public PointerTarget {
 public:
  void OnWake() override {
    MakeTouchable(node());
    lines_ = {&teamGo->node()};
  }
  void OnEnable() override {
    teamLabelRoot->SetPosition({});
    const std::string text = TextOf("Production_Team_List");
    // Empty pieces are kept, so "A||B" leaves a blank line between the two.
    const auto words = Split(text, '|', EmptyPieces::Kept);
    for (size_t line = 0; line < words.size(); ++line) {
      // Clones are kept for the next opening, so only those still lacking are made.
      if (line == lines_.size()) lines_.push_back(&teamGo->node().Clone(&*teamLabelRoot));
      lines_[line]->SetName(Join("Line ", line));
      lines_[line]->SetPosition({0, -LINE_HEIGHT * static_cast<float>(line), 0});
      lines_[line]->GetComponent<UILabel>()->SetText(words[line]);
    }
  }
  void OnPress(bool pressed) override { isPressing_ = pressed; }

  void OnUpdate() override {
    // Half the window and half a line, the distance at which a line is just out of sight.
    const float edge = (node().GetComponent<UIWidget>()->Height() + LINE_HEIGHT) / 2;
    // The cap on delta keeps lines from leaping after a slow frame: 10 at most, or 30 under a
    // finger.
    const float step = SCROLL_SPEED * (isPressing_ ? 3 : 1) * std::min(world().Clock().delta, 0.1f);
    const float y = teamLabelRoot->Position().y + step;
    // With 20 lines in a window 600 high, edge is 322.5; past 900 + 322.5 = 1222.5 the root starts
    // again at -322.5.
    teamLabelRoot->SetPosition(
        {0, y > LINE_HEIGHT * static_cast<float>(lines_.size()) + edge ? -edge : y, 0});
  }

 private:
  static constexpr float SCROLL_SPEED = 100, LINE_HEIGHT = 45;

  Field<Node> teamLabelRoot{"teamLabelRoot"};
  Field<UILabel> teamGo{"teamGo"};
  std::vector<Ref<Node>> lines_;
  bool isPressing_ = false;
};

// The credits, with a hidden way to the products for testers.
class UITeamPanel : public UIPanelCtrlBase {
 public:
  void OnClose() override { corners_pressed_ = 0; }

  // Upper left, lower left and lower right, in this order, open a hidden entry.
  void OnCornerPress(int32_t corner) {
    // A wrong corner starts the count over, but corner 0 then counts as a new first press: 0, 1, 0
    // leaves 1.
    if (corner != corners_pressed_) corners_pressed_ = 0;
    if (corner == corners_pressed_) ++corners_pressed_;
    if (corners_pressed_ < kCorners) return;
    corners_pressed_ = 0;
    const int entry = static_cast<int>(EmFunctionID::VANTOR_IOS_TEMPCHARGE);
    if (FunctionOpenMgr::Current().CheckFunctionOffByGM(entry)) return;
    Open(panels::UITempRechargePanel);
  }

 private:
  static constexpr int32_t kCorners = 3;
  int32_t corners_pressed_ = 0;
};

const ComponentClass<CreditsRoll> kCreditsRollClass;
const PanelClass<UITeamPanel, &UITeamPanel::OnCornerPress> kCreditsPanel(panels::TeamPanel);

}  // namespace
}  // namespace game::city
