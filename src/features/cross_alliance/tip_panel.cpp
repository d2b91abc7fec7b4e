/*
 * Shows a small tip beside a control, with a title and a text that is either fixed or counts down
 * to the next refill. A table indexed by the tip's number gives the text keys and, for things that
 * come back by time, a Refill that knows when the next one is due and what to ask then. Redraw
 * reads all of it afresh at opening and at each of the three update events, so an answer from the
 * server moves the tip on to the next countdown or to the full text.
 */
#include <algorithm>

#include "data/campaign/nightmare_copy.h"
#include "data/lists.h"
#include "data/missing_rows.h"
#include "data/plane_war/plane_war_data_center.h"
#include "data_types/CrossAllianceRefreshStrength.h"
#include "data_types/PlaneWarMainBaseRefresh.h"
#include "data_types/UpdateNightmareChallengeTimes.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "features/cross_alliance/war_actions.h"
#include "features/tips/public/tip_panel.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/ui_context.h"
#include "panels/UICrossAllianceCommonTipsPanel.h"
#include "panels/UICrossAllianceMainPanel.h"
#include "protocol/war.h"
#include "shell/format_time.h"
#include "shell/percent.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/rows/cross_alliance.h"
#include "tables/rows/plane_war.h"
#include "tables/static_data_center.h"
#include "widgets/texts/count_down_timer.h"

namespace game::cross_alliance {
namespace {

// Something that comes back by time.
struct Refill {
  std::string_view waits, full;  // text keys
  int64_t (*due)();              // below 1: nothing is missing
  void (*ask)();                 // what follows; null if the store does so
};

// Gives the time of the next point of strength, or 0 when none is missing, which Redraw takes as
// full. With strength at 100, a player at 99 gets the last refresh time plus restoreStrength, and
// one at 100 gets 0.
int64_t NextStrength() {
  const auto& constants = War::Constants();
  return War::CurrentPhysical() < constants.strength ? War::StrengthRefreshTime() + constants.restoreStrength
                                                     : 0;
}

constexpr Refill kStrength{"crossAlliance161", "Alliance_Rested", NextStrength, AskForWar};
// Lambdas without captures turn into plain function pointers, which lets the Refill be constexpr.
constexpr Refill kNightmare{"hardBattle4", "hardBattle1",
                            [] { return NightmareCopy::State().nightmareRestoreTimesTimer; },
                            [] { WarCGMessage::CG_WaveNightmare_Challenge_info(); }};
constexpr Refill kAirship{"airShip42", "airShip43",
                          [] { return PlaneWarDataCenter::State().physicalResetTime; }, nullptr};

struct TipText {
  std::string_view title, text;
  const Refill* refill = nullptr;
};
// In the order of `Tip`.
constexpr TipText kTips[] = {{"crossAlliance191", "crossAlliance192"},
                             {"crossAlliance156", "crossAlliance157"},
                             {"crossAlliance158", "crossAlliance159"},
                             {"crossAlliance160", "", &kStrength},
                             {"crossAlliance169", "crossAlliance170"},
                             {"crossAlliance165", "crossAlliance166"},
                             {"hardBattle3", "", &kNightmare},
                             {"airShip124", "", &kAirship},
                             {"", ""},  // the hero egg's, which the constants name
                             {"heroRank3", "airShip129"}};

// The table has an empty entry at HeroEgg so that the tips after it keep their index; the real
// texts are read from the constants here. TipText holds views and does not own the strings.
TipText TextOfTip(Tip tip) {
  if (tip != Tip::HeroEgg) return kTips[static_cast<size_t>(tip)];
  const auto constants = StaticDataCenter::GetConstVO();
  return {constants->heroEggNameTips, constants->heroEggTips};
}

// Beside the control that was tapped: what it means, and when there is more of it.
class UICrossAllianceCommonTipsPanel
    : public PanelOf<panels::UICrossAllianceCommonTipsPanel, tips::TipPanel> {
 public:
  void OnOpen(int32_t tip, Value at) override {
    // The tip arrives as a plain number, so it is checked before it becomes a Tip and an index
    // into the table: ten entries allow 0 to 9.
    if (tip < 0 || tip >= std::ssize(kTips)) return ClosePanel();
    tip_ = Tip{tip};
    TakeTouches(true);
    // Listens to all three sources whichever tip is shown; an update that does not concern it
    // merely draws the same content again.
    for (const DataType type :
         {EmDataType::CrossAllianceRefreshStrength, EmDataType::UpdateNightmareChallengeTimes,
          EmDataType::PlaneWarMainBaseRefresh})
      Listen(type, &UICrossAllianceCommonTipsPanel::Redraw);
    Redraw();
    // Without a node among the arguments an empty reference is passed on.
    MofifyPosition(at.Or(Ref<Node>()));
  }

 private:
  void Redraw() {
    const TipText tip = TextOfTip(tip_);
    title_->SetText(TextOf(tip.title));
    // Stops a countdown left from an earlier drawing, which could otherwise write over the fixed
    // or the full text set below.
    text_->SetCounting(false);
    if (!tip.refill) return text_->SetText(PlainText(tip.text));
    const Deadline due = Deadline::At(tip.refill->due());
    if (due.End() < 1) return text_->SetText(TextOf(tip.refill->full));
    const auto& constants = ConstantsOrZero<airShipConsTemplateVO>();
    // The key can be captured as a view because the Refill constants refer to string literals,
    // which live as long as the program. The number from the airship constants is handed to the
    // waiting text of every refill, not just the airship's.
    text_->SetShowTimeFunc(
        [key = tip.refill->waits, bought = constants.physicalDailyNum](int64_t left, UILabel& label) {
          label.SetText(TextOf(key, TimeLeftText(left), bought));
        });
    // At the end of the countdown the refill's question goes out, and the event that follows its
    // answer leads back to Redraw. A refill without a question gets an empty callback.
    text_->AskAtEnd(due, tip.refill->ask ? Callback<>(tip.refill->ask) : Callback<>());
  }

  // Two tips carry the bonuses of the territory last chosen in the store, so that choice has to be
  // made before they open. Holding all forts adds the second bonus to the first: with 5 and 3,
  // Occupied passes 5 to PercentText and Exclusive 8. If the territory has no row the text stays
  // empty.
  std::string PlainText(std::string_view key) const {
    if (tip_ != Tip::Occupied && tip_ != Tip::Exclusive) return TextOf(key);
    const auto row =
        crossAllianceCompetPTemplateVODataCenter::GetTemplateVO(War::State().curTerritorId, false);
    if (!row) return {};
    const int32_t bonus = row->allianceBonus1 + (tip_ == Tip::Exclusive ? row->allianceBonus2 : 0);
    return TextOf(key, PercentText(bonus), PercentText(row->allianceBonus3));
  }

  Tip tip_ = Tip::Free;
  Field<UILabel> title_{"title"};
  Field<UICountDownTimer> text_{"text"};
};

// OnClick is not defined in this class but comes from its base.
const PanelClass<UICrossAllianceCommonTipsPanel, &UICrossAllianceCommonTipsPanel::OnClick> kTipPanel(
    panels::UICrossAllianceCommonTipsPanel);
const PanelSample kTipSample(panels::UICrossAllianceCommonTipsPanel,
                             {.player = "leader",
                              .before =
                                  [] {
                                    // Noted before the map opens, since the introduction is meant
                                    // for the first sight of it.
                                    War::NoteHintShown(kIntroduction);
                                    Open(panels::UICrossAllianceMainPanel);
                                  },
                              .args =
                                  [] {
                                    // If the map is not open, the tip gets an empty reference
                                    // instead of the strength counter.
                                    const auto map = UIPanelManagerLocal::Instance().TryGetPanel(
                                        std::string(panels::UICrossAllianceMainPanel));
                                    return Args{static_cast<int32_t>(Tip::Strength),
                                                map ? map->node().FindInTree("strength") : Ref<Node>()};
                                  }});

}  // namespace
}  // namespace game::cross_alliance
