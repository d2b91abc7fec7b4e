#include "data/expedition/elite_copy_manager.h"
#include "data/items/reward_popup.h"
#include "engine/base/callback_argument.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "enums/modes.h"
#include "framework/anim/capped_time.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/EilteCopyPanel_eventChoose.h"
#include "panels/EliteCopyPanel_help.h"
#include "panels/EliteCopyPanel_tips.h"
#include "shell/texts.h"
#include "tables/rows/expedition.h"
#include "widgets/buttons/button3.h"
#include "widgets/live_values.h"

// What explains the board, and the reel that draws an omen.
namespace game::expedition {
namespace {

// Explains the expedition. Its layout has all of the text.
class EliteCopyPanel_help : public PanelOf<panels::EliteCopyPanel_help> {
 public:
  void OnOpen() override {}
};

// Explains a kind of card when the first one is turned over.
class EliteCopyPanel_tips : public PanelOf<panels::EliteCopyPanel_tips> {
 public:
  void OnOpen(int32_t kind) override {
    const auto row = ChallengeCarInfoTemplateVODataCenter::GetTemplateVO(kind, true);
    titleText->SetText(row ? TextOf(row->NameId) : "");
    desText->SetText(row ? TextOf(row->DescId) : "");
    icon->SetSprite(EliteCopyManager::GetCardIconName(EnumEliteCopyCardType{kind}));
  }

 private:
  Field<UILabel> titleText{"title"}, desText{"message"};
  Field<UISprite> icon{"icon"};
};

// The omens run upwards behind a window, round and round, until the reel is stopped at one of them.
class Eiltecopy_turntable : public Component {
 public:
  void BeginTurn() {
    const auto rows = ChallengeEventTemplateVODataCenter::All();
    for (size_t i = 0; i < rows.size(); ++i) {
      UISprite& omen = omens_.At(i, eventTemp);
      omen.node().SetActive(true);
      omen.SetSprite(EliteCopyManager::GetSpecialEventIconName(EnumEliteCopySpecialEvent{rows[i].EventType}));
    }
    StopRoutines();
    StartRoutine(Spin());
  }
  void StopTurn(int32_t event, Callback<> stopped) {
    const auto rows = ChallengeEventTemplateVODataCenter::All();
    const auto target = std::ranges::find(rows, event, &ChallengeEventTemplateVO::EventType);
    StopRoutines();
    StartRoutine(Land(target == rows.end() ? 0 : target - rows.begin(), std::move(stopped)));
  }

 private:
  static constexpr float kRow = 160, kSpeed = 5;  // rows a second

  Routine Spin() {
    for (;; place_ += kSpeed * CappedDelta()) {
      Show();
      co_await NextFrame();
    }
  }
  // At least once round, slower and slower.
  Routine Land(ptrdiff_t target, Callback<> stopped) {
    const auto count = static_cast<float>(omens_.size());
    const float from = place_, to = (std::floor(place_ / count) + 2) * count + static_cast<float>(target);
    Routine slowing = Over(2 * (to - from) / kSpeed, [&](float part) {
      place_ = from + (to - from) * part * (2 - part);
      Show();
    });
    co_await std::move(slowing);
    stopped();
  }
  // It clicks from omen to omen, so that each is seen whole.
  static float Clicked(float place) {
    constexpr float kMoving = 0.35f;  // of the time
    const float row = std::floor(place), part = std::max(1 - (row + 1 - place) / kMoving, 0.0f);
    return row + part * part * (3 - 2 * part);
  }
  void Show() {
    const auto count = static_cast<float>(omens_.size());
    const float place = Clicked(place_);
    float index = 0;
    for (const auto& omen : omens_) {
      const float ahead = std::remainder(index++ - place, count);  // the shorter way round
      omen->node().SetPosition(Vec3(0, -ahead * kRow, 0));
    }
  }

  Field<UISprite> eventTemp{"eventTemp"};
  Copies<UISprite> omens_;
  float place_ = 0;  // the row in the middle
};

// Lets the player stop the reel; which omen comes is known before.
class EilteCopyPanel_eventChoose : public PanelOf<panels::EilteCopyPanel_eventChoose> {
 public:
  void OnOpen(int32_t event, Shared<CallbackArgument> stopped) override {
    event_ = event;
    stopped_ = stopped;
    stopBtn->SetIsEnabled(true);
    turnTable->BeginTurn();
  }
  void OnTurnTbaleClose() {
    stopBtn->SetIsEnabled(false);
    turnTable->StopTurn(event_, {&Scope(), [this] {
                                   const auto stopped = std::exchange(stopped_, nullptr);
                                   ClosePanel();
                                   if (stopped) stopped->Call();
                                 }});
  }

 private:
  Field<Eiltecopy_turntable> turnTable{"turnTable"};
  Field<UIButton3> stopBtn{"stopBtn"};
  int32_t event_ = 0;
  Shared<CallbackArgument> stopped_;
};

const ComponentClass<Eiltecopy_turntable> kReelClass;
const PanelClass<EliteCopyPanel_help> kHelpPanel(panels::EliteCopyPanel_help);
const PanelClass<EliteCopyPanel_tips> kTipPanel(panels::EliteCopyPanel_tips);
const PanelClass<EilteCopyPanel_eventChoose, &EilteCopyPanel_eventChoose::OnTurnTbaleClose> kOmenPanel(
    panels::EilteCopyPanel_eventChoose);
const PanelSample kTipSample(panels::EliteCopyPanel_tips, {.args = [] {
                               return Args{static_cast<int32_t>(EnumEliteCopyCardType::Boss)};
                             }});
const PanelSample kOmenSample(panels::EilteCopyPanel_eventChoose, {.args = [] { return Args{3}; }});

}  // namespace
}  // namespace game::expedition
