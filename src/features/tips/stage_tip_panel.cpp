/*
 * Shows why a stage is locked, and how far the idle gains are from the level that it needs.
 * ShowStageTip() wraps its data into one panel argument, while scripts pass separate texts;
 * OnOpen() turns both into a StageTip, and SetContent() draws it. The idle part depends on which
 * requirement is missing, and its countdown switches the display when it ends.
 */
#include "data/campaign/hang_up_data_center.h"
#include "data/items/quality.h"
#include "features/tips/public/stage_tip.h"
#include "features/tips/public/tip_panel.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ItemDetailTipsPanel_FB.h"
#include "panels/UIFbLevelPanel.h"
#include "shell/texts.h"
#include "tables/rows/campaign.h"
#include "widgets/texts/count_down_timer.h"

namespace game::tips {
namespace {

// Makes a StageTip fit to travel as a panel argument, from ShowStageTip() to OnOpen().
struct StageTipArgument : Record {
  explicit StageTipArgument(StageTip tip) : tip(std::move(tip)) {}
  StageTip tip;
};

// The box of a locked stage. Scripts give the text on the level instead of a StageTip; a coloured text is a
// requirement that is not met.
class UIFBTipsPanel : public PanelOf<panels::ItemDetailTipsPanel_FB, TipPanel> {
 public:
  void OnOpen(Value tip, std::string previous, std::string power, std::string title, Ref<Node> at,
              int32_t unlockLevel) override {
    TakeTouches(true);
    // Null if the first argument is of another kind; it is then read as the text on the level. If
    // it is a StageTipArgument, the other arguments are ignored.
    const auto given = tip.Or(Shared<StageTipArgument>());
    SetContent(given ? given->tip
                     : StageTip{title, RequirementIn(tip.Or(std::string())), RequirementIn(previous), power,
                                at, unlockLevel});
  }

 private:
  // The mark that ends a colour decides: "[ff0000]Level 13[-]" is not met, "Level 13" is. An empty
  // text counts as met, which matters to ShowIdleGain().
  static StageTip::Requirement RequirementIn(const std::string& text) {
    return {text, text.find("[-]") == std::string::npos};
  }

  static void ShowRequirement(UILabel& label, const StageTip::Requirement& requirement) {
    if (requirement.text.empty()) return label.SetText("");
    label.SetText(requirement.met ? MUtils::Colored(palette::kGain, TextOf("StageTip_Met", requirement.text))
                                  : MUtils::Colored(palette::kLack, requirement.text));
  }

  void SetContent(const StageTip& tip) {
    titleLabel->SetText(tip.title);
    ShowRequirement(*textLabel1, tip.level);
    ShowRequirement(*textLabel2, tip.previous);
    textLabel3->SetText(tip.power);
    ShowIdleGain(tip);
    // Comes last, because the box is kept on the screen by its size, which the texts and groups
    // set above can change.
    MofifyPosition(tip.at);
  }

  void ShowIdleGain(const StageTip& tip) {
    const HangUpDataCenter& idle = HangUpDataCenter::State();
    // Gathering experience helps only if the level is all that is missing. The test of hangData
    // also guards the call in the next line.
    const bool needs_level = tip.previous.met && !tip.level.met && idle.hangData;
    const int64_t left = needs_level ? idle.GetLeftTimeToLevel(tip.unlockLevel) : 0;
    getRewardToUnlock->SetActive(needs_level && left < 1);
    // If time is left, the group shows with its timer. If the level can be reached already, the
    // hint to collect takes its place. If the previous stage is missing, the group shows without
    // the timer. With both requirements met, neither the hint nor the group shows.
    countDownGroup->SetActive(idle.hangData && (left > 0 || !tip.previous.met));
    countTimer->node().SetActive(left > 0);
    if (idle.hangData)
      expSpeed->SetText(TextOf("Campaign_PerHour", idle.InAnHour(idle.hangData->rewardCount02)));
    countTimer->ShowAs("StageTip_EnoughIn");
    if (left > 0) countTimer->StartCountDown(Deadline::In(left), {this, &UIFBTipsPanel::TimeOver});
  }

  // Brings about the same display as an opening at which no time was left.
  void TimeOver() {
    getRewardToUnlock->SetActive(true);
    countDownGroup->SetActive(false);
  }

  Field<UILabel> titleLabel{"titleLabel"};
  Field<UILabel> textLabel1{"textLabel1"};
  Field<UILabel> textLabel2{"textLabel2"};
  Field<UILabel> textLabel3{"textLabel3"};
  Field<Node> getRewardToUnlock{"getRewardToUnlock"};
  Field<Node> countDownGroup{"countDownGroup"};
  Field<UILabel> expSpeed{"expSpeed"};
  Field<UICountDownTimer> countTimer{"countTimer"};
};

const PanelClass<UIFBTipsPanel> kStageTip(panels::ItemDetailTipsPanel_FB);
const PanelSample kStageTipSample(panels::ItemDetailTipsPanel_FB,
                                  {.before = [] { Open(panels::UIFbLevelPanel); },
                                   .args =
                                       [] {
                                         return Args{MakeShared<StageTipArgument>(
                                             StageTip{.title = TextOf("FBLimitTitle"),
                                                      .level = {TextOf("FB_WaveActiveLv", 13), false},
                                                      .previous = {TextOf("FB_PreWaveNotPass")},
                                                      .power = TextOf("FB_GainExperience"),
                                                      .unlockLevel = 13})};
                                       }});

}  // namespace

// The tip is copied into the argument, so the caller's own need not outlive the call.
void ShowStageTip(const StageTip& tip) {
  Open(panels::ItemDetailTipsPanel_FB, MakeShared<StageTipArgument>(tip));
}

}  // namespace game::tips
