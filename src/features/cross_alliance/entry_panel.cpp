/*
 * Shows the activities of the player's club as cards and leads from them to the alliance war or
 * the club's boss. The panel hands the table's rows to a grid, whose cards read the war's phase
 * from the shared War state each time they are filled, so a redraw brings them up to date. A tap
 * first asks the server about the player's club and goes on only when that request is done. The
 * phase then decides whether the war's card opens the main panel, the palace or just a short
 * message. The end of the file also describes the war as a timed event.
 */
#include <algorithm>

#include "core/deadline.h"
#include "data/club/club_data_center.h"
#include "data/cross_alliance/cross_alliance_data_center.h"
#include "data/open_panels.h"
#include "data/role/role_data_center.h"
#include "data_types/CrossAllianceRefreshHonor.h"
#include "data_types/OperationActivityShowList.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "enums/functions.h"
#include "features/city/public/timed_event.h"
#include "features/cross_alliance/war_actions.h"
#include "framework/dots/dot_widgets.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ClubInfoPanel.h"
#include "panels/ClubWorldBossUIPanel.h"
#include "panels/UICrossAllianceInletPanel.h"
#include "panels/UICrossAllianceMainPanel.h"
#include "panels/UICrossAlliancePalacePanel.h"
#include "protocol/club.h"
#include "shell/format_time.h"
#include "shell/notices.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/cross_alliance.h"
#include "tables/rows/functions.h"
#include "widgets/effects/named_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/pictures/texture_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::cross_alliance {
namespace {

using Phase = CrossAllianceActivityStatus;
using Activity = ClubActivityTemplateVO;

constexpr int32_t kClubBoss = 47, kWar = 243;  // functions

// The red dots that a card follows, looked up by its function; a card whose function isn't listed
// follows none. The war's names appear again in kAllianceWarEvents, so a change has to be made in
// both.
constexpr std::pair<int32_t, std::string_view> kDots[] = {
    {kWar, "CrossAlliance_FirstLogin,CrossAlliance_LoseFort,CrossAlliance_DailyReward"},
    {kClubBoss, "CLUB_BOSS"}};

// Where the war's card leads. Without a past war there is nobody to honour.
void EnterWar() {
  const Phase phase = War::GetActivityStatus();
  // Indexed by the phase's own number, so the three phases that get that far, FUN_NOT_ENABLED,
  // NOT_ACTIVITYDATA and PREPARE, must have the values 0 to 2 in the order of these texts.
  constexpr std::string_view kNotYet[] = {"crossAlliance112", "crossAlliance113", "crossAlliance114"};
  const bool begins = phase == Phase::NOT_ACTIVITYDATA || phase == Phase::PREPARE;
  if (phase == Phase::FIGHTING) return Open(panels::UICrossAllianceMainPanel);
  if (phase == Phase::SETTLEMENT) return Toast("crossAlliance115");
  // A first war that is still to begin gets a message with the level at which the function opens,
  // or 0 without a row. After a past war, the same two early phases go on to the palace.
  if (phase == Phase::FUN_NOT_ENABLED || (begins && War::State().isFirstActivity)) {
    const auto row = NewFunctionTemplateVODataCenter::GetTemplateVO(kWar, false);
    return Toast(kNotYet[static_cast<size_t>(phase)], row ? row->openLv : 0);
  }
  Open(panels::UICrossAlliancePalacePanel);
}

// Something that a club does together. A negative id stands for what is still to come.
class ActivityCard : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const Activity& row = *Data<Activity>();
    name_->SetText(TextOf(row.title));
    picture_->SetTexture(row.icon);
    coming_->SetActive(row.id < 0);
    // The cell may have shown another activity before, so its clock is stopped and hidden here;
    // ShowPhase brings it back only when there is a time to count to.
    time_->SetCounting(false);
    time_->node().SetActive(false);
    const bool fought = row.functionId == kWar && War::GetActivityStatus() == Phase::FIGHTING;
    // The war's effect plays only during the fight, the boss's in any phase; other cards get an
    // empty name.
    PlayNamed(*effect_, fought || row.functionId == kClubBoss ? row.effect : "");
    if (row.functionId == kWar) ShowPhase();
    const auto dots = std::ranges::find(kDots, row.functionId, &std::pair<int32_t, std::string_view>::first);
    FollowDots(node(), dots == std::end(kDots) ? "" : dots->second);
  }

 private:
  void ShowPhase() {
    const Phase phase = War::GetActivityStatus();
    const CrossAllianceState& state = War::State();
    picture_->SetGray(phase == Phase::FUN_NOT_ENABLED ||
                      (phase == Phase::NOT_ACTIVITYDATA && state.isFirstActivity));
    const bool fights = phase == Phase::FIGHTING;
    // During the preparation the war at hand counts, otherwise the next one. Both times mark the
    // start of the preparation, so PREPARE_TIME is added below: a start of 1000 with 500 of
    // preparation counts down to 1500.
    const int64_t start = phase == Phase::PREPARE ? state.activityStartTime : state.nextStartTime;
    // A start of 0 or less means that no date is known; the clock then stays hidden, as SetInfo
    // left it.
    if (phase == Phase::FUN_NOT_ENABLED || (!fights && start <= 0)) return;
    time_->node().SetActive(true);
    time_->ShowAs(fights ? "clubActivity4" : "clubActivity3");
    time_->StartCountDown(Deadline::At(fights ? state.activityEndTime : start + War::PREPARE_TIME()));
  }

  Field<UILabel> name_{"activityName"};
  Field<UITextureCtrl> picture_{"picture"};
  Field<UICountDownTimer> time_{"time"};
  Field<Node> coming_{"coming"};
  Field<UIParticleEffect> effect_{"effect"};
};

// What the player's club does together: the alliance war and the club's boss.
class UICrossAllianceClubActivityPanel : public PanelOf<panels::UICrossAllianceInletPanel> {
 public:
  void OnOpen() override {
    activities_->SetItemCallbackAction({this, &UICrossAllianceClubActivityPanel::OnActivity});
    // Watched before the request goes out, so that Redraw is in place when the answer arrives.
    Watch({EmDataType::CrossAllianceRefreshHonor, EmDataType::OperationActivityShowList},
          &UICrossAllianceClubActivityPanel::Redraw);
    AskWith(&UICrossAllianceClubActivityPanel::Ask);
  }

 private:
  void Ask() {
    const Phase phase = War::GetActivityStatus();
    // In these two phases no honours are requested.
    if (phase != Phase::FUN_NOT_ENABLED && phase != Phase::SETTLEMENT)
      CrossmineCGMessage::CG_CrossMine_Honor();
  }
  void Redraw() { activities_->SetInfoList(ClubActivityTemplateVODataCenter::All(), activity_); }

  // He may have lost his club meanwhile.
  void OnActivity(UISuperGridItemCtrl& cell) {
    constexpr int32_t kQuietCheck = 0;
    const int32_t function = cell.Data<Activity>()->functionId;
    // Comes before the function's test, so a card for something still to come answers with a
    // message whatever its function is.
    if (cell.Data<Activity>()->id < 0) return Toast("Alliance_StillToCome");
    if (function != kWar && function != kClubBoss) return;
    // The club's state is read only after this request has ended with Done; with any other end the
    // tap does nothing. The function's number is copied into the callback, because the cell may
    // show another row by then.
    ClubCGMessage::CG_Get_Club_Id(kQuietCheck, true, RequestEnded(&Scope(), [=, this](const RequestEnd& end) {
                                    if (end == RequestEnd::Done) Enter(function);
                                  }));
  }
  void Enter(int32_t function) {
    if (!ClubDataCenter::State().isHaveClub) {
      // Confirming the notice closes the club's page and this panel, since both are of use only to
      // a member.
      return MUtils::ShowNoticeWithoutCancel(TextOf("crossAlliance81"),
                                             {&Scope(), [this] {
                                                CloseLocalPanel(panels::ClubInfoPanel);
                                                ClosePanel();
                                              }});
    }
    if (function == kWar) return EnterWar();
    Open(panels::ClubWorldBossUIPanel);
  }

  Field<UISuperGrid> activities_{"activities"};
  Field<ActivityCard> activity_{"activity"};
};

// No other code here refers to these objects; they do their work in their constructors, during
// static initialisation.
const ComponentClass<ActivityCard> kCardClass;
const PanelClass<UICrossAllianceClubActivityPanel> kEntryPanel(panels::UICrossAllianceInletPanel);
const PanelSample kEntrySample(panels::UICrossAllianceInletPanel, {.player = "leader"});

// The time left falls below 0 once the war has ended. The obstacle is the same text that Enter
// shows to a player without a club, and an empty one means that nothing is in the way.
constexpr city::TimedEvent kAllianceWarEvents[] = {
    {.function = EmFunctionID::CrossAlliance,
     .left = [] { return CrossAllianceDataCenter::State().activityEndTime - ServerNow(); },
     .visited = "CrossAlliance_FirstLogin",
     .served = "CrossAlliance_LoseFort,CrossAlliance_DailyReward",
     .obstacle =
         [] { return std::string_view(ClubDataCenter::State().isHaveClub ? "" : "crossAlliance81"); }}};
const city::TimedEvents kAllianceWarListed(kAllianceWarEvents);

}  // namespace
}  // namespace game::cross_alliance
