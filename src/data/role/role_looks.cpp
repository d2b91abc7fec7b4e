/*
 * Keeps the heads, frames and figures of the logged-in role in maps by id and brings them up to
 * date from the server's answers. Handlers change the maps before they publish, so that listeners
 * find the new state. The two dot checks compare the time at which each look was gained with the
 * seen list from the player's preferences. After each answer that lists heads, the timer for
 * limited heads is set anew, and when it fires, it asks the server about heads again.
 */
#include "data/role/role_looks.h"

#include <algorithm>
#include <optional>

#include "core/deadline.h"
#include "core/lifetime.h"
#include "data/dots/dots.h"
#include "data/login_timers.h"
#include "data/publish.h"
#include "data/role/seen_looks.h"
#include "data/role/store_review.h"
#include "data_types/HeroHeadIcon_Reveive_GC_Update_Figure.h"
#include "data_types/HeroHeadIcon_Reveive_GC_Update_Figure_State.h"
#include "data_types/HeroHeadIcon_Reveive_GC_Update_Head.h"
#include "enums/red_points.h"
#include "framework/prefs/player_prefer_entries.h"
#include "protocol/answers.h"
#include "tables/rows/role.h"

namespace game {
namespace {

constexpr int32_t kHeadsListed = 1, kHeadsAdded = 2, kHeadsRemoved = 3;
constexpr int64_t kHeadGrace = 1000;  // milliseconds, so that the server has seen the end too

PerLogin<RoleLooks> role_looks;

// Uses find because operator[] would add a null entry for an id that the role lacks, and
// CheckLooks counts and dereferences the entries.
template <class Bean>
Shared<Bean> LookOf(const std::map<int32_t, Shared<Bean>>& owned, int32_t id) {
  const auto found = owned.find(id);
  return found == owned.end() ? nullptr : found->second;
}

// Everybody begins with one, so without a list of seen ones only a second one is news.
template <class Bean>
void CheckLooks(EmRedPointType dot, const std::map<int32_t, Shared<Bean>>& owned, int64_t Bean::*gained,
                const std::string& seen_text, bool (*is_listed)(int32_t id)) {
  if (IsIOSAuditServer()) return SetDot(dot, 0);  // the store's reviewers are shown none
  const auto seen = SeenLooks(seen_text);
  if (!seen) return SetDot(dot, owned.size() > 1);
  SetDot(dot, std::ranges::any_of(owned, [&](const auto& look) {
           const auto found = seen->find(look.first);
           // A look in the seen list is news again if it was gained later than the noted time:
           // seen at 100 and gained at 200 lights the dot, gained at 100 does not.
           return found == seen->end() ? is_listed(look.first) : found->second < (*look.second).*gained;
         }));
}

// CheckLooks asks this only for ids that are not in the seen list, so a hidden head that was seen
// and then gained again can still light the dot.
bool IsHeadListed(int32_t id) {
  const auto row = PlayerHeadPortraitTemplateVODataCenter::GetTemplateVO(id, false);
  return row && row->display != 0;
}

void TouchHeadDots() {
  TouchDots(CheckHeadIcon);
  TouchDots(CheckHeadFrame);
}

// An answer touches only the heads it names, and no status empties the map first. An answer
// without a list changes nothing but is still published.
void GC_Update_Head(const Shared<GC_Update_Head_Msg>& msg) {
  if (msg->headBeanList) {
    const bool stores = msg->status == kHeadsListed || msg->status == kHeadsAdded;
    for (const auto& head : *msg->headBeanList) {
      if (stores) role_looks->playerHeadDic[head->headId] = head;
      if (msg->status == kHeadsRemoved) role_looks->playerHeadDic.erase(head->headId);
    }
    TouchHeadDots();
    // Needed after removals too, since the head that the timer waits for may be gone.
    role_looks->CheckLimitHead();
  }
  Publish(EmDataType::HeroHeadIcon_Reveive_GC_Update_Head);
}

// Both frame answers carry the whole list, so the map is replaced. An empty list empties it, while
// a null one leaves it as it was.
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
  // A figure that the role does not own is not added, though its id is still published.
  if (role_looks->playerFigureDic.contains(id)) role_looks->playerFigureDic[id] = msg->roleFigureNData;
  Publish(EmDataType::HeroHeadIcon_Reveive_GC_Update_Figure_State, {id});
}

const AnswerHandlers kLooksHandlers{GC_Update_Head, ReceiveHeadFrames<GC_Get_HeadFrame_Msg>,
                                    ReceiveHeadFrames<GC_Update_Data_HeadFrame_Msg>, GC_Show_Figure_Info,
                                    GC_Update_Figure_State};

}  // namespace

RoleLooks& RoleLooks::Get() { return *role_looks; }

void CheckHeadFrame() {
  CheckLooks(EmRedPointType::HeadFrame, RoleLooks::Get().playerHeadFrameDic, &HeadFrameBean::obtainTime,
             PlayerPreferEntries::AlreadyHadHeadFrame.Get(), [](int32_t) { return true; });
}

void CheckHeadIcon() {
  CheckLooks(EmRedPointType::HeadIcon, RoleLooks::Get().playerHeadDic, &HeadBean::createTime,
             PlayerPreferEntries::AlreadyHadHeadIcon.Get(), IsHeadListed);
}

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
    // Ends that have passed are skipped, as they would be the smallest and hide the next one to
    // come. Of ends 5 and 10 minutes ahead, the first is kept.
    if (row && row->isLimit == 1 && !end.Passed() && (!first || end < *first)) first = end;
  }
  // Stopped before the early return, so that no old timer stays when there is no limited head left
  // to wait for.
  StopLoginTimer("LimitHead");
  if (!first) return;
  StartLoginTimer("LimitHead", Deadline::At(first->End() + kHeadGrace),
                  [] { RoleCGMessage::CG_Update_Head(true); });
}

}  // namespace game
