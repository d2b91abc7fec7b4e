/*
 * Takes in the server's answers about the contested mines, keeps what screens need later and
 * passes each answer on as a payload. The last page and its addition stay in the login's state, as
 * does the mark of a won raid, which TakeSuccess() reads and clears in one step.
 */
#include "data/mine_raids/grab_mine_data_center.h"

#include "core/lifetime.h"
#include "data/publish.h"
#include "data_types/GetOnePageMineData.h"
#include "data_types/GrabMyMail.h"
#include "data_types/GrabOtherMail.h"
#include "data_types/OccupyMineSuccess.h"
#include "protocol/answers.h"
#include "shell/texts.h"

namespace game {
namespace {

constexpr int32_t kOwnLog = 1;

PerLogin<GrabMineState> grab_mines;

const AnswerHandlers kGrabMineHandlers{GrabMineDataCenter::ReceiveMinePage,
                                       GrabMineDataCenter::OccupyMineSuccess,
                                       GrabMineDataCenter::ReceiveGrabMineMsg};

}  // namespace

GrabMineState& GrabMineDataCenter::State() { return *grab_mines; }

std::vector<std::string> GrabMineDataCenter::MineAreaNameList() {
  return {TextOf("GrabMine_NormalAreaName"), TextOf("GrabMine_GoldAreaName")};
}

void GrabMineDataCenter::ReceiveMinePage(const Shared<GC_Tab_Data_Msg>& msg) {
  // The state is filled before publishing, so listeners that read it find the new page.
  State().MineAddition = msg->addition;
  State().CurrentMineMsg = msg;
  Publish(EmDataType::GetOnePageMineData, {msg});
}

void GrabMineDataCenter::OccupyMineSuccess(const Shared<GC_Mine_Occupy_Msg>& msg) {
  State().IsGrabPvpSuccess = true;
  Publish(EmDataType::OccupyMineSuccess, {msg});
}

void GrabMineDataCenter::ReceiveGrabMineMsg(const Shared<GC_Mine_MyLog_Msg>& msg) {
  // Every type but kOwnLog counts as the log of others.
  Publish(msg->type == kOwnLog ? EmDataType::GrabMyMail : EmDataType::GrabOtherMail, {msg});
}

}  // namespace game
