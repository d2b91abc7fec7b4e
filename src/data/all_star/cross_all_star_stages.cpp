#include <algorithm>

#include "core/kx_debug.h"
#include "core/lifetime.h"
#include "core/numbers.h"
#include "data/all_star/all_star_dots.h"
#include "data/all_star/cross_all_star_data_center.h"
#include "data/login_timers.h"
#include "data/publish.h"
#include "data/role/functions.h"
#include "data/role/role_screens.h"
#include "data_types/CrossServAllStarDataUpdate.h"
#include "data_types/CrossServAllStar_HonorDataUpdate.h"
#include "data_types/TimeLimitEntryUpdate.h"
#include "engine/base/log.h"
#include "engine/format.h"
#include "enums/functions.h"
#include "enums/modes.h"
#include "net/unasked_requests.h"
#include "protocol/answers.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "tables/rows/all_star.h"

namespace game {
namespace {

constexpr char kStageTimer[] = "CrossServAllStarRefreshData", kFightTimer[] = "CrossServAllStarFight";
constexpr int32_t kFallbackBlessings[] = {100, 200};
enum BlessingValue : int32_t { kHundredthsOfPercent = 1, kPlainNumber = 2 };

PerLogin<CrossAllStarState> cross_all_star;
PerLogin<EmCrossServAllStarStatus> named_stage;  // the last one that an answer has told to be running

// Calls `visit` with the answer as whichever of the classes it is.
template <class... Answers, class Visit>
void VisitAs(const Shared<Record>& answer, Visit visit) {
  const auto visit_if = [&]<class Answer>(std::type_identity<Answer>) {
    if (answer.Is<Answer>()) visit(*answer.As<Answer>());
  };
  (visit_if(std::type_identity<Answers>()), ...);
}

Shared<CrossAllStarStageBean> StageRecordOf(const Shared<Record>& answer) {
  Shared<CrossAllStarStageBean> record;
  VisitAs<GC_Cross_AllStar_Entrance_Msg, GC_Cross_Prebattle_msg_Msg, GC_Cross_Scorebattle_msg_Msg,
          GC_Cross_Teambattle_msg_Msg, GC_Cross_Championbattle_msg_Msg>(
      answer, [&](const auto& msg) { record = msg.crossAllStarStageBean; });
  return record;
}

// What an edition has left behind says nothing of the next one. Only its honours stay.
void ForgetEdition() {
  CrossAllStarState& state = *cross_all_star;
  state.StatusData.clear();
  state.crossServRoleKey = 0;
  state.championMsg = nullptr;
  state.popRankData = nullptr;
  state.BetList.clear();
  state.BetRoleKeyList.clear();
  state.bets_asked = state.bets_known = false;
}

void TakeStageRecord(const CrossAllStarStageBean& record) {
  CrossAllStarState& state = *cross_all_star;
  state.crtStatus = EmCrossServAllStarStatus{record.nowStageId};
  state.activityEndCountDown = record.activityEndTime;
  state.activityStartTimeStamp = record.activityBeginTime;
  state.specialId = record.expiration;
  state.levelInspireTimes = record.levelInspireTimes;
  state.haveInspireTimes = record.haveInspireTimes;
  state.buyInspireTimes = record.buyInspireTimes;
  state.canGetInspireReward = record.isReceieveInspireReward < 1;
  if (record.stageId == record.nowStageId) state.statusCountDown = record.endTime;
}

// The groups and the final have several rounds, and bets are taken before each.
void AskWhenTheFightIsOver(const Shared<Record>& answer) {
  if (cross_all_star->crtStatus >= EmCrossServAllStarStatus::CSASS_Championbattle_Over) return;
  VisitAs<GC_Cross_Teambattle_msg_Msg, GC_Cross_Championbattle_msg_Msg>(answer, [](const auto& msg) {
    if (!msg.battleCountdown.Passed())
      AskAtEnd(kFightTimer, msg.battleCountdown,
               [] { CrossServAllStarDataCenter::RequestDataByStatus(EmCrossServAllStarStatus::CSASS_None); });
  });
}

int32_t BlessingAt(size_t index) {
  const auto record = CrossServAllStarDataCenter::GetCrossAllStarStageBean(cross_all_star->crtStatus);
  const auto ids = CrossServAllStarDataCenter::MakeBuffStrToListInt(record ? record->buffStr : "");
  if (ids.size() >= std::size(kFallbackBlessings)) return ids[index];
  if (record) LogError("the championship's stage has fewer than two blessings");  // else it is on its way
  return kFallbackBlessings[index];
}

std::string BlessingValueText(int32_t type, int32_t value) {
  if (type == kHundredthsOfPercent) return Format("{0}%", value / 100);
  return type == kPlainNumber ? std::to_string(value) : "";
}

template <class Answer>
void ReceiveStage(const Shared<Answer>& answer) {
  CrossServAllStarDataCenter::ReceiveServData(answer);
}

const AnswerHandlers kStageHandlers{
    ReceiveStage<GC_Cross_AllStar_Entrance_Msg>,   ReceiveStage<GC_Cross_Prebattle_msg_Msg>,
    ReceiveStage<GC_Cross_Scorebattle_msg_Msg>,    ReceiveStage<GC_Cross_Teambattle_msg_Msg>,
    ReceiveStage<GC_Cross_Championbattle_msg_Msg>, CrossServAllStarDataCenter::ReceiveHonorData,
    CrossServAllStarDataCenter::ReceiveRole123Data};

const Registered<TopicFunction> kChampionshipFunction{
    {.id = EmFunctionID::CrossServAllStar,
     .opened = [] { CrossServAllStarDataCenter::RequestDataByStatus(EmCrossServAllStarStatus::CSASS_None); },
     .has_data = CrossServAllStarDataCenter::HasEntrance}};

}  // namespace

CrossAllStarState& CrossServAllStarDataCenter::State() { return *cross_all_star; }

Ptr<const csaConstantTemplateVO> CrossServAllStarDataCenter::Constants() {
  return csaConstantTemplateVODataCenter::GetTemplateVO(1, false);
}

void CrossServAllStarDataCenter::RemoveAllData() {
  cross_all_star.Reset();
  StopLoginTimer(kStageTimer);
  StopLoginTimer(kFightTimer);
}

void CrossServAllStarDataCenter::ReceiveServData(const Shared<Record>& answer) {
  const auto record = StageRecordOf(answer);
  if (!record) return LogWarning("an answer without a stage of the championship");
  CrossAllStarState& state = State();
  if (record->activityBeginTime != state.activityStartTimeStamp) ForgetEdition();
  VisitAs<GC_Cross_Scorebattle_msg_Msg, GC_Cross_Teambattle_msg_Msg, GC_Cross_Championbattle_msg_Msg>(
      answer, [&](const auto& msg) { state.crossServRoleKey = msg.myCrossRoleId; });
  TakeStageRecord(*record);
  state.StatusData[Stage{record->stageId}] = answer;
  KXDebug::LogCrossServ(
      Join("championship stage ", record->nowStageId, ", ms left: ", state.statusCountDown.Left()));

  const bool is_current = record->stageId == record->nowStageId;
  // The login's answer only names the stage that runs.
  if (std::exchange(*named_stage, state.crtStatus) != state.crtStatus && !is_current) {
    const UnaskedRequests unasked;
    RequestDataByStatus(Stage::CSASS_None);
  }
  // An answer of another stage does not put the poll off.
  if (state.crtStatus != Stage::CSASS_None && (!is_current || !state.statusCountDown.Passed()))
    AskAtEnd(kStageTimer, state.statusCountDown, [] { RequestDataByStatus(Stage::CSASS_None); });
  if (is_current) AskWhenTheFightIsOver(answer);
  Publish(EmDataType::CrossServAllStarDataUpdate, {answer});
  Publish(EmDataType::TimeLimitEntryUpdate);
  DispatchCrossServAllStarRedPoint();
}

void CrossServAllStarDataCenter::RequestDataByStatus(Stage status) {
  KXDebug::LogCrossServ(Join("RequestDataByStatus: ", NameOf(status)));
  CrossallstarCGMessage::CG_Cross_AllStar_Request_stage_info(static_cast<int32_t>(status), true);
}

Shared<Record> CrossServAllStarDataCenter::GetDataByStatus(Stage status, bool request) {
  if (const auto found = State().StatusData.find(status); found != State().StatusData.end())
    return found->second;
  if (request) RequestDataByStatus(status);
  return nullptr;
}

Shared<CrossAllStarStageBean> CrossServAllStarDataCenter::GetCrossAllStarStageBean(Stage status) {
  return StageRecordOf(GetDataByStatus(status, false));
}

EmCrossServAllStarStatus_UI CrossServAllStarDataCenter::GetUIStatus(Stage status) {
  using enum EmCrossServAllStarStatus_UI;
  if (status < Stage::CSASS_Prebattle || status > Stage::CSASS_Championbattle_Over) return CSASSUI_None;
  if (status < Stage::CSASS_Scorebattle) return CSASSUI_Prebattle;
  if (status == Stage::CSASS_Scorebattle) return CSASSUI_Scorebattle;
  return status <= Stage::CSASS_Teambattle ? CSASSUI_Teambattle : CSASSUI_Champoinbattle;
}

int64_t CrossServAllStarDataCenter::GetTimeSinceActivityStart() {
  return (ServerNow() - State().activityStartTimeStamp) / 1000;
}

// The line-up is locked shortly before five of the stage times.
bool CrossServAllStarDataCenter::IsCanSetFormation() {
  const auto rules = Constants();
  if (!rules) return true;
  const int64_t now = ServerNow() - State().activityStartTimeStamp;
  const int64_t ends[] = {rules->stage5, rules->stage7, rules->stage9, rules->stage11, rules->stage13};
  return std::ranges::none_of(
      ends, [&](int64_t end) { return end - rules->changingLineupJudgment < now && now < end; });
}

void CrossServAllStarDataCenter::ReceiveHonorData(const Shared<GC_Cross_AllStar_Honor_Msg>& msg) {
  State().honorData = msg;
  Publish(EmDataType::CrossServAllStar_HonorDataUpdate);
  ScreenSlot<MainCityScreen>::Call(&MainCityScreen::RefreshTopBtn, EmFunctionID::CrossServAllStar);
  DispatchFansSomeoneRedPoint();
}

void CrossServAllStarDataCenter::ReceiveRole123Data(const Shared<GC_Cross_AllStar_Champ_History_Msg>& msg) {
  State().role123Infos[msg->sort] = msg;
  Publish(EmDataType::CrossServAllStar_HonorDataUpdate);
}

Shared<GC_Cross_AllStar_Champ_History_Msg> CrossServAllStarDataCenter::GetHonor(int32_t session) {
  if (session == -1) session = GetSessionCount();
  if (State().role123Infos.contains(session)) return State().role123Infos[session];
  CrossallstarCGMessage::CG_Cross_AllStar_Champ_History(session, true);
  return nullptr;
}

std::vector<int32_t> CrossServAllStarDataCenter::MakeBuffStrToListInt(std::string_view buffStr) {
  std::vector<int32_t> ids = MUtils::SplitToIntList(buffStr, "_");
  std::erase(ids, 0);
  std::ranges::sort(ids);
  return ids;
}

int32_t CrossServAllStarDataCenter::Buff1() { return BlessingAt(0); }
int32_t CrossServAllStarDataCenter::Buff2() { return BlessingAt(1); }

std::string CrossServAllStarDataCenter::GetCsaBuffShow(int32_t csaBuffId) {
  const auto row = csaBuffTemplateVODataCenter::GetTemplateVO(csaBuffId, true);
  if (!row) return "";
  return TextOf(row->key, BlessingValueText(row->type1, row->value1),
                BlessingValueText(row->type2, row->value2), BlessingValueText(row->type3, row->value3));
}

}  // namespace game
