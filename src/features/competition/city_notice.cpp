/*
 * Keeps a short notice about the tournament up to date in the city. When enabled it draws what the
 * store already holds, asks whether the tournament is open to the player, and sets a timer to ask
 * again at the next turn of the day. An answer that he meets the condition leads to two more
 * questions, and the data they bring redraws the notice. Disabling cancels the timer.
 */
#include "core/deadline.h"
#include "data/role/role_data_center.h"
#include "data/system/server_day.h"
#include "data_types/Competition_MeetCondition.h"
#include "data_types/Competition_SignState.h"
#include "data_types/Competition_Status.h"
#include "engine/app_events.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/ui/label.h"
#include "features/competition/competition_rules.h"
#include "framework/anim/arrival.h"
#include "framework/dots/function_switches.h"
#include "framework/panels/screen_part.h"
#include "shell/texts.h"
#include "tables/rows/competition.h"
#include "widgets/parts/write.h"

namespace game::competition {
namespace {

using Competition = CompetitionDataCenter;

// Tells below the city's button that one can sign up or bet, or that the tournament is on.
class CompetitionMainUICtrl : public ScreenPart {
 public:
  void OnEnable() override {
    for (const DataType type : {EmDataType::Competition_Status, EmDataType::Competition_SignState})
      Listen(type, &CompetitionMainUICtrl::Redraw);
    Listen(EmDataType::Competition_MeetCondition, &CompetitionMainUICtrl::AskForDetails);
    if (AppEvents::Exists()) AppEvents::Current().paused.AddOnce(this, &CompetitionMainUICtrl::OnPaused);
    Redraw();
    AskHowItStands();
  }
  void OnLocalize() { Redraw(); }
  void OnDisable() override {
    CancelCalls();
    ScreenPart::OnDisable();
  }

 private:
  void OnPaused(bool paused) {
    // What is known may be out of date after a pause, so it is asked for on return. A disabled
    // part must not ask, as that would set the timer again.
    if (!paused && Running()) AskHowItStands();
  }
  // Now, and again after each of the day's turns.
  void AskHowItStands() {
    constexpr int32_t kTournament = 93;
    if (!FunctionOpenMgr::Current().CheckFunctionOffByGM(kTournament) &&
        RoleDataCenter::IsFunctionOpened(kTournament))
      ContestCGMessage::CG_Get_ContestOpen(false);
    const auto times = CompetitionConstantsTemplateVODataCenter::GetTemplateVO(1, true);
    if (!times) return;
    const int64_t now = ServerNow(), midnight = now - ServerTimeOfDay();
    // Enabling, a return from a pause and the timer all lead here; without the cancel each would
    // keep its own chain of calls. The times are milliseconds: a look 2 hours ahead is 7,200,000,
    // so the call comes in 7,200 seconds.
    CancelCalls();
    CallLater(&CompetitionMainUICtrl::AskHowItStands,
              static_cast<double>(NextLook(*times, midnight, now) - now) / 1000);
  }
  // A player who may take part gets the rest, unless it is known already.
  void AskForDetails() {
    if (!Competition::State().isMeetCondition || Competition::Status() != EmCompetitionStatus::NONE) return;
    ContestCGMessage::CG_Get_MainContestInfo(false);
    ContestCGMessage::CG_Get_ContestStatus(false);
  }

  void Redraw() {
    // Later tests overrule earlier ones, so fights win over sign-up and bets. An empty text hides
    // the notice and leaves its old words in place while it goes.
    std::string_view text;
    if (Competition::HasDataInfo() && Competition::State().isMeetCondition) {
      if (Competition::Status() == EmCompetitionStatus::CONTEST_STATUS_SIGNUP && !Competition::HasSignUp())
        text = "Compeition_IWantSignUp";
      if (Competition::Status() == EmCompetitionStatus::CONTEST_STATUS_BETTING_BUFF)
        text = "Competition_TakesBets";
      if (Competition::GetFightstate() != Competition::kNoFights) text = "Compeition_isFighting";
    }
    if (!text.empty()) part::Write(news_, {TextOf(text)});
    news_->node().GetComponent<UIArrival>()->Show(!text.empty());
  }

  Field<UILabel> news_{"news"};
};

const ComponentClass<CompetitionMainUICtrl, &CompetitionMainUICtrl::OnLocalize> kNoticeClass;

}  // namespace
}  // namespace game::competition
