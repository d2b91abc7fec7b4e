/*
 * Finds the buttons of a panel that pay and taps them hastily while answers are slow, to see
 * whether that pays more than one calm tap. Run first lets Learn press each button and note the
 * spenders with the way that leads to them. Hurry then measures a calm tap as the standard and
 * compares hasty ones with it, on the button and, if it asks, on its question. PaymentsOf starts
 * each measurement afresh with Begin. Payments counts since its last call, hence the calls whose
 * result is dropped.
 */
#include "panels/haste_trial.h"

#include <algorithm>
#include <optional>
#include <utility>
#include <vector>

#include "data/system/stamina.h"
#include "engine/pointer.h"
#include "engine/tapped_spot.h"
#include "engine/ui/dump.h"
#include "framework/panels/open.h"
#include "framework/panels/panel.h"
#include "framework/panels/panel_manager.h"
#include "panels/UILogPanel.h"
#include "panels/panel_trial.h"
#include "panels/tried_panel.h"
#include "support/rough_network.h"
#include "support/running_game.h"
#include "widgets/buttons/button3.h"

namespace game {
namespace {

constexpr double kFrame = 1.0 / 30;
constexpr int kRest = 60, kUntilAllCame = 120;  // frames
// That is 4 / 30, or about 0.13 seconds, from lifting the finger to the next touch.
constexpr int kOnItsWay = 4;                    // until a finger comes down that hasn't seen what came up

// Further taps count there, since each level shows at once.
constexpr std::string_view kGrowWithEachTap[] = {"enhance", "lvupBtnObj"};
// The next tap ends what they have begun, and must be heard.
constexpr std::string_view kStop[] = {"autoStrengthen"};

// What the finger does with a button, or with the answer to what the button asks.
struct Haste {
  std::string_view name;
  int taps;
  int apart;  // frames from one to the next
  bool wanders = false;
};
constexpr Haste kCalm = {"a tap", 1, 0};
// Five taps 6 frames apart are over within 30 frames, the second that an answer takes, so none of
// them can know what the first one brought.
constexpr Haste kHasty[] = {{"five quick taps", 5, 6}, {"two taps in two places", 2, 12, true}};
constexpr Haste kGoesOn = {"a finger that taps on", 20, 6};

class HasteTrial {
 public:
  HasteTrial(RunningGame& game, ServerProcess& server, const std::string& id, size_t page,
             const TrialListener& listener)
      : game_(game), server_(server), panel_(game, id), page_(page), listener_(listener) {}

  void Run() {
    listener_.has_pages(Begin());
    panel_.PressEach([this](const std::string& button) { Learn(button); });
    for (const Spender& spender : spenders_) {
      listener_.begins("tapping " + spender.button);
      Hurry(spender, false);
      if (spender.asks) Hurry(spender, true);
    }
    game_.TakeErrors();  // the other trials tell them
  }

 private:
  struct Spender {
    std::string button;
    std::vector<std::string> way;  // the tabs and cells that lead to it
    bool asks;
  };

  // Returns how many pages there are beside the first.
  size_t Begin() {
    // Both are turned on only for the measured taps; left over from the last ones, they would also
    // act on the opening and on the way to the button.
    network_.reset();
    TappedSpot::minds_haste = false;
    return panel_.Begin(server_, page_);
  }

  void Learn(const std::string& button) {
    panel_.Provide(server_, button, 1);
    // Asked before the press, which may close the panel or change the button.
    const bool turns = panel_.TurnsPage(button);
    const auto pressed = panel_.Find(button)->GetComponent<UIButton3>();
    const bool hears_haste = pressed && !pressed->settles;
    Payments();
    panel_.Press(button);
    const bool asks = static_cast<bool>(Agreement());
    if (const Ref<Node> ok = Agreement()) PointerEvents::Notify(ok, &PointerTarget::OnClick);
    game_.Settle();
    game_.Pass(TriedPanel::kPressSeconds);
    const auto is_one_of = [&](const auto& names) {
      return std::ranges::any_of(names, [&](auto name) { return button.ends_with(name); });
    };
    if (Payments() > 0 && !is_one_of(kGrowWithEachTap)) {
      if (hears_haste && !asks && !is_one_of(kStop))
        listener_.finds(button + " pays, and lacks \"settles\": true");
      // The way is copied before this button may join it, so it holds just the steps that come
      // before.
      spenders_.push_back({button, way_, asks});
    }
    if (turns) way_.push_back(button);
    for (int closed = 0; closed < 3; ++closed) panel_.CloseOthers(false);  // one may follow another
    if (panel_.Panel()) return;
    // Opening anew undoes the tabs and cells pressed so far, so the way starts over.
    panel_.Open();
    way_.clear();
  }

  // The button that agrees to a question.
  Ref<Node> Agreement() const {
    const bool is_asked = panel_.Others().contains(std::string(panels::UILogPanel));
    return is_asked ? ManagerOf(panels::UILogPanel)
                          .TryGetPanel(std::string(panels::UILogPanel))
                          ->node()
                          .FindInTree("OKBtn")
                    : nullptr;
  }

  // Since the last call, with the game's things, with stamina or with money.
  int64_t Payments() {
    // Stamina counts by points: from 50 to 44 adds 6. A gain adds nothing, and neither does the
    // first call, where stamina_ is still 0.
    const int32_t stamina = StrengthRaiseDataCenter::Stamina();
    return std::max(std::exchange(stamina_, stamina) - stamina, 0) +
           std::ranges::count_if(game_.Dealings(), [](const Amount& each) { return each.count < 0; }) +
           std::ranges::count_if(game_.Sent(), [](const std::string& request) {
             return request.starts_with("CG_Charge_Direct");
           });
  }

  void Hurry(const Spender& spender, bool answers) {
    const auto meant = PaymentsOf(spender, answers, kCalm);
    if (!meant) return;
    const auto compare = [&](const Haste& haste) {
      const auto paid = PaymentsOf(spender, answers, haste);
      // None is less than any number, so taps that found nothing to reach are not reported.
      if (paid > meant)
        listener_.finds(Join(haste.name, answers ? " on its question" : "", " paid ", *paid,
                             " times, a single one ", *meant));
    };
    for (const Haste& haste : kHasty) compare(haste);
    if (spender.asks && *meant == 0) compare(kGoesOn);  // which is no answer
  }

  // None if no finger reaches it.
  std::optional<int64_t> PaymentsOf(const Spender& spender, bool answers, const Haste& haste) {
    Begin();
    for (const std::string& step : spender.way) {
      if (panel_.Find(step)) panel_.Press(step);
      panel_.CloseOthers(false);
    }
    if (!panel_.Find(spender.button)) return std::nullopt;
    panel_.Provide(server_, spender.button, haste.taps);
    if (answers) panel_.Press(spender.button);
    const Ref<Node> node = answers ? Agreement() : panel_.Find(spender.button);
    game_.Frames(kRest, kFrame);
    const auto point = node ? PointToTap(*node) : std::nullopt;
    if (!point) return std::nullopt;
    TappedSpot::minds_haste = true;
    network_.emplace(Http::Current(), [](size_t count) { return count - 1; });
    network_->delay = 1;
    // Empties the counter, so that what the opening and the way cost doesn't count.
    Payments();
    const Vec2 aside = {haste.wanders ? 22.0f : 0.0f, 0};
    Ref<Node> asked;
    for (int tap = 0; tap < haste.taps; ++tap) {
      // A wandering finger lands 22 to the right of the point, then 22 to the left; otherwise
      // aside is zero.
      const Vec2 beside = *point + (tap % 2 == 0 ? aside : aside * -1);
      const Vec2 at = asked ? PointToTap(*asked).value_or(beside) : beside;
      Input::Current().Down(0, at);
      game_.Frames(2, kFrame);
      Input::Current().Up(0, at);
      game_.Frames(1, kFrame);
      // If a tap brings up a question, the next one goes to its agreeing button, just 4 frames
      // after the finger lifts instead of after the usual pause.
      asked = haste.wanders && !answers ? Agreement() : nullptr;
      // The touch took 3 frames already, so an apart of 6 leaves 3; a calm tap with 0 would go
      // negative without the max.
      game_.Frames(asked ? kOnItsWay - 1 : std::max(haste.apart - 3, 0), kFrame);
    }
    // Four seconds, so that answers delayed by one can arrive and be counted.
    game_.Frames(kUntilAllCame, kFrame);
    return Payments();
  }

  RunningGame& game_;
  ServerProcess& server_;
  TriedPanel panel_;
  size_t page_;
  const TrialListener& listener_;
  std::optional<RoughNetwork> network_;
  std::vector<std::string> way_;
  std::vector<Spender> spenders_;
  int32_t stamina_ = 0;  // as the last call found it
};

}  // namespace

void TryHaste(RunningGame& game, ServerProcess& server, const std::string& id, size_t page,
              const TrialListener& listener) {
  HasteTrial(game, server, id, page, listener).Run();
}

}  // namespace game
