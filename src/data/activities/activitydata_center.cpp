/*
 * Keeps the latest answers for a few activity screens in one state object. Exchange data and the
 * star packet are stored before they are published, so a listener that reads the state finds them
 * there; the figures are stored without a notice.
 */
#include "data/activities/activitydata_center.h"

#include "core/lifetime.h"
#include "data/lists.h"
#include "data/login_timers.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/role/city_buttons.h"
#include "data_types/GET_STARGIFTBAG_DATA_Msg.h"
#include "data_types/OperationActivityExchangeData.h"
#include "protocol/answers.h"
#include "tables/rows/images.h"

namespace game {
namespace {

PerLogin<ActivitydataState> activity_data;

void GC_Exchange_Data(const Shared<GC_Exchange_Data_Msg>& msg) {
  ActivitydataCenter::OnMaterialExchangeDataReceived(*msg);
  Publish(EmDataType::OperationActivityExchangeData, {msg});
}

void GC_GET_STARGIFTBAG_DATA(const Shared<GC_GET_STARGIFTBAG_DATA_Msg>& msg) {
  activity_data->currentStarPacketData = msg;
  Publish(EmDataType::GET_STARGIFTBAG_DATA_Msg, {msg});
}

void GC_Get_AdvFigure(const Shared<GC_Get_AdvFigure_Msg>& msg) {
  activity_data->CurremtAdvFigureList = ItemsOf(msg->advFigureList);
}

const AnswerHandlers kActivitydataHandlers{GC_Exchange_Data, GC_GET_STARGIFTBAG_DATA, GC_Get_AdvFigure};

}  // namespace

ActivitydataState& ActivitydataCenter::State() { return *activity_data; }

void ActivitydataCenter::OnMaterialExchangeDataReceived(const GC_Exchange_Data_Msg& msg) {
  State().HaveExchangeList = ItemsOf(msg.infoList);
  State().exchangeEnd = msg.lastTime;
  // Only an end still to come sets up a new request. Its answer passes through here again and
  // brings the following end with it.
  if (!msg.lastTime.Passed())  // the next one follows
    AskAtEnd("Exchange", msg.lastTime, [] { ActivityCGMessage::CG_Exchange_Data(false); });
  ResetCityButtons();
}

std::vector<Shared<AdvFigureBean>> ActivitydataCenter::AdvertFigures() {
  // The stored list stays whole; figures whose picture has no row are left out of the copy at each
  // call.
  return Where(State().CurremtAdvFigureList, [](const Shared<AdvFigureBean>& figure) {
    return bool(DataCenter<TextureData>::GetTemplateVO(static_cast<int32_t>(figure->picId), true));
  });
}

}  // namespace game
