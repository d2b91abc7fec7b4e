#include "data/role/role_looks.h"

#include <optional>

#include "core/deadline.h"
#include "core/lifetime.h"
#include "data/dots/city_dots.h"
#include "data/dots/dots.h"
#include "data/login_timers.h"
#include "data/publish.h"
#include "enums/data_types.h"
#include "protocol/answers.h"
#include "tables/rows/items.h"
#include "tables/rows/players.h"

namespace game {
namespace {

constexpr int32_t kHeadsListed = 1, kHeadsAdded = 2, kHeadsRemoved = 3;
constexpr int64_t kHeadGrace = 1000;  // milliseconds, so that the server has seen the end too

PerLogin<RoleLooks> role_looks;

template <class Bean>
Shared<Bean> LookOf(const std::map<int32_t, Shared<Bean>>& owned, int32_t id) {
  const auto found = owned.find(id);
  return found == owned.end() ? nullptr : found->second;
}

void TouchHeadDots() {
  TouchDots(CheckHeadIcon);
  TouchDots(CheckHeadFrame);
}

void GC_Update_Head(const Shared<GC_Update_Head_Msg>& msg) {
  if (msg->headBeanList) {
    const bool stores = msg->status == kHeadsListed || msg->status == kHeadsAdded;
    for (const auto& head : *msg->headBeanList) {
      if (stores) role_looks->playerHeadDic[head->headId] = head;
      if (msg->status == kHeadsRemoved) role_looks->playerHeadDic.erase(head->headId);
    }
    if (stores) TouchHeadDots();
    role_looks->CheckLimitHead();
  }
  Publish(EmDataType::HeroHeadIcon_Reveive_GC_Update_Head);
}

template <class Answer>
void ReceiveHeadFrames(const Shared<Answer>& msg) {
  if (msg->headFrameList) {
    role_looks->playerHeadFrameDic.clear();
    for (const auto& frame : *msg->headFrameList) role_looks->playerHeadFrameDic[frame->headFrameId] = frame;
    TouchHeadDots();
  }
  Publish(EmDataType::HeroHeadIcon_Reveive_GC_Update_Head);
}

void GC_Show_Figure_Info(const Shared<GC_Show_Figure_Info_Msg>& msg) {
  if (msg->roleFigureList) {
    role_looks->playerFigureDic.clear();
    for (const auto& figure : *msg->roleFigureList) role_looks->playerFigureDic[figure->figureId] = figure;
  }
  Publish(EmDataType::HeroHeadIcon_Reveive_GC_Update_Figure);
}

void GC_Update_Figure_State(const Shared<GC_Update_Figure_State_Msg>& msg) {
  const int32_t id = msg->roleFigureNData->figureId;
  if (role_looks->playerFigureDic.contains(id)) role_looks->playerFigureDic[id] = msg->roleFigureNData;
  Publish(EmDataType::HeroHeadIcon_Reveive_GC_Update_Figure_State, {id});
}

const AnswerHandlers kLooksHandlers{GC_Update_Head, ReceiveHeadFrames<GC_Get_HeadFrame_Msg>,
                                    ReceiveHeadFrames<GC_Update_Data_HeadFrame_Msg>, GC_Show_Figure_Info,
                                    GC_Update_Figure_State};

}  // namespace

RoleLooks& RoleLooks::Get() { return *role_looks; }

Shared<HeadBean> RoleLooks::GetHeadBeadData(int32_t key) const { return LookOf(playerHeadDic, key); }
Shared<HeadFrameBean> RoleLooks::GetHeadFrameBeanData(int32_t key) const {
  return LookOf(playerHeadFrameDic, key);
}
Shared<RoleFigureNData> RoleLooks::GetHeadFigureData(int32_t key) const {
  return LookOf(playerFigureDic, key);
}

void RoleLooks::CheckLimitHead() const {
  std::optional<Deadline> first;
  for (const auto& [id, head] : playerHeadDic) {
    const auto row = PlayerHeadPortraitTemplateVODataCenter::GetTemplateVO(id, true);
    const Deadline end = Deadline::At(head->endTime);
    if (row && row->isLimit == 1 && !end.Passed() && (!first || end < *first)) first = end;
  }
  StopLoginTimer("LimitHead");
  if (!first) return;
  StartLoginTimer("LimitHead", Deadline::At(first->End() + kHeadGrace),
                  [] { RoleCGMessage::CG_Update_Head(true); });
}

}  // namespace game
