/*
 * Turns a code with which the server refused a request into what the player sees and what the game
 * does about it. ShowGCMessageError() looks up the code's row and hands it to React(), which runs
 * the steps of the first matching entry in a fixed table. A code outside that table goes through
 * ILRContext, where a script package may answer before the built-in toast registered here. Steps
 * reach screens and stores through ServerErrorPort and the data centre. Login centre codes are a
 * separate, simpler case.
 */
#include "shell/server_errors.h"

#include <algorithm>
#include <vector>

#include "data_types/PlaneWarMatchResult.h"
#include "data_types/RECRUIT_UPDATEPARAM.h"
#include "data_types/RETRIEVE_REBRON.h"
#include "data_types/VuvazavOnHookAwardError.h"
#include "data_types/WipeOutThierErrorCode.h"
#include "data_types/ZillionaireEnd.h"
#include "protocol/ornament.h"
#include "shell/data_hub.h"
#include "shell/format_time.h"
#include "shell/game_state.h"
#include "shell/input_blocker.h"
#include "shell/notices.h"
#include "shell/script_entries.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/rows/errors.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

// Both ends belong to the range. The constructor for one code is implicit, so the table can mix
// single codes with pairs. The lower number comes first, which for negative codes is the one
// further from zero: {-1855, -1842} has -1850, but the reverse order would match nothing.
struct CodeRange {
  constexpr CodeRange(int32_t code) : first(code), last(code) {}
  constexpr CodeRange(int32_t first, int32_t last) : first(first), last(last) {}
  constexpr bool Has(int32_t code) const { return first <= code && code <= last; }
  int32_t first, last;
};

using ErrorStep = std::function<void(const ErrorTemplateVO&)>;
// The steps run in the order in which they are listed. An entry without steps swallows its codes
// silently.
struct ErrorReaction {
  std::vector<CodeRange> codes;
  std::vector<ErrorStep> steps;
};

void RowTip(const ErrorTemplateVO& row) { Toast(row.name); }
void RowNotice(const ErrorTemplateVO& row) { MUtils::ShowNoticeWithoutCancel(TextOf(row.name)); }

// The step keeps only a view of the key, so the key must live as long as the table does, as a
// string literal does. The same holds for the panel in Closes().
ErrorStep TipOf(std::string_view key) {
  return [key](const ErrorTemplateVO&) { Toast(key); };
}
ErrorStep Closes(std::string_view panel) {
  return [panel](const ErrorTemplateVO&) { ServerErrorPort::Get().ClosePanel(panel); };
}
// The value is copied into the step and published anew each time the code arrives.
ErrorStep Publishes(DataType type, Value value) {
  return [type, value](const ErrorTemplateVO&) { DynamicDataCenter::Current().ReceiveData(type, {value}); };
}
// The port is looked up when the step runs and not when the table is built, so the table does not
// tie itself to one implementation.
ErrorStep Calls(void (ServerErrorPort::*method)()) {
  return [method](const ErrorTemplateVO&) { (ServerErrorPort::Get().*method)(); };
}

void AllianceWaitTip(const ErrorTemplateVO&) {
  // The constant is in milliseconds, and the division drops a started second: 90500 becomes 90.
  const int64_t seconds = StaticDataCenter::GetConstVO()->allianceEnterColorTime / 1000;
  Toast("crossPeople5", MUtils::ClockText(seconds));
}

void AskForOrnamentChips(const ErrorTemplateVO&) { OrnamentCGMessage::CG_Get_OrnamentsChipList(true); }

void BackToLoginNotice(const ErrorTemplateVO& row) {
  // With a single button, the return to the login is the only answer that the notice offers.
  MUtils::ShowNotice({.text = TextOf(row.name),
                      .ok = [] { GameStateManager::Instance().ReturnTOLogin(Leaving::CutOff); },
                      .buttons = ENoticPanelType::SingleBtn,
                      .fatal = true});
}

void LeftClubNotice(const ErrorTemplateVO&) { ServerErrorPort::Get().TellExpulsion(); }

// What each code of ErrorTemplateVO calls for; the row's text says what the code means. A code that is not
// listed goes to the scripts, or else is an ordinary toast.
const std::vector<ErrorReaction>& ErrorReactions() {
  using namespace EmDataType;
  // Built at the first refusal and then kept. Only the first entry that has a code is used, so a
  // new code must not already lie in a range further up; -2015, for one, is covered by {-2020,
  // -2011}.
  static const std::vector<ErrorReaction> reactions = {
      {{-2337, -2236,          -2235, -2173, -2121, -2094, -2065, -2063, -1995, -1984,
        -1983, {-1855, -1842}, -1832, -1821, -1216, -1210, -1209, -1116, -1020, -1018},
       {RowTip}},
      {{-2287, -2286}, {TipOf("crossAlliance197")}},
      {{-2215}, {TipOf("crossPeople4")}},
      {{-2210}, {AllianceWaitTip}},
      {{-2038}, {TipOf("lampTips68")}},
      {{-1913}, {TipOf("club_name_correct_suc")}},
      {{-1863}, {TipOf("arenanew_endreward_error")}},
      {{-1288}, {TipOf("club_accuse  value3")}},
      {{-1015}, {Closes("City/OneKeyCompoundPanel"), RowTip}},
      {{-1912, -1219, -1218, -1217}, {RowTip, Closes("City/ClubAddUIPanel")}},
      {{-2261}, {RowTip, Publishes(PlaneWarMatchResult, 2)}},
      {{-2161, -2158, -2156}, {Calls(&ServerErrorPort::RefreshCrossMineFort), RowNotice}},
      {{-2036, -2034, {-2026, -2024}, {-2020, -2011}}, {RowNotice}},
      {{-2040, -2039}, {Publishes(RECRUIT_UPDATEPARAM, false), RowNotice}},
      {{-2021}, {Publishes(ZillionaireEnd, -2021), RowNotice}},
      {{-1949}, {Publishes(RETRIEVE_REBRON, ""), RowNotice}},
      {{-1943}, {Publishes(VuvazavOnHookAwardError, -1943), RowNotice}},
      {{-1672}, {RowNotice, Publishes(WipeOutThierErrorCode, -1672)}},
      {{-1536}, {RowNotice, Closes("City/RoulettePanel")}},
      {{-1038}, {RowNotice, Calls(&ServerErrorPort::ClearOrnamentChips), AskForOrnamentChips}},
      {{-1428, -1098, -1087}, {BackToLoginNotice}},
      {{-1279}, {LeftClubNotice}},
      {{-2091, -2064, -1149, -1009}, {}},  // not shown at all
  };
  return reactions;
}

void React(const ErrorTemplateVO& row) {
  const auto has_code = [&](CodeRange range) { return range.Has(row.errorCode); };
  for (const ErrorReaction& reaction : ErrorReactions()) {
    // Finding the entry settles the matter, even if it has no steps: -1009 ends here without a
    // message, and the scripts are not asked.
    if (!std::ranges::any_of(reaction.codes, has_code)) continue;
    for (const ErrorStep& step : reaction.steps) step(row);
    return;
  }
  // Scripts get the code first and the row second. The row argument points at the row and does not
  // copy it.
  ILRContext::CallStaticFunc("ILRMUtils", "ShowGCMessageError",
                             {row.errorCode, MakeShared<RowArgument>(row)});
}

// Runs only if no script package answers. It reads the row at index 1, so the order of the
// arguments in React() must stay as it is.
const ScriptEntry kOrdinaryError("ILRMUtils", "ShowGCMessageError", [](const Args& args) {
  RowTip(args.at(1).As<Shared<RowArgument>>()->As<ErrorTemplateVO>());
  return Value();
});

}  // namespace

bool MUtils::ShowGCMessageError(int32_t feedback) {
  if (feedback == kSuccess) return false;
  // Lifted for each refusal before anything else is shown, including for codes that end up showing
  // nothing.
  ForceInputCtrl::HideForceInputPanel();
  if (const auto row = ErrorTemplateVODataCenter::GetTemplateVO(feedback, true)) {
    React(*row);
  } else {
    // A code without a row has no text of its own, so the player sees the general text with the
    // number behind it.
    ShowNoticeWithoutCancel(Join(TextOf("Server_ErrorCode"), feedback));
  }
  return true;
}

bool MUtils::ShowLoginCentreError(int32_t code) {
  // Seven codes, both ends included, share one text. For any other code nothing is shown and the
  // caller has to go on by itself.
  constexpr CodeRange kErrors(36002, 36008);
  if (!kErrors.Has(code)) return false;
  ShowNoticeWithoutCancel(TextOf("Login_LoginserverFeedBack_null"));
  return true;
}

}  // namespace game
