/*
 * Applies the server's labyrinth answers to the one run kept per login and tells the screens by
 * publishing. InitGridMapDatas() replaces the whole run with a new map; later answers patch that
 * run, and RunToPatch() decides whether there is one they fit. The player's marker and the stock
 * of collected things live inside the kept map message itself, so patches write into that message.
 * Handlers change the run first and publish last, so listeners read the new state.
 */
#include <algorithm>

#include "core/lifetime.h"
#include "data/has_base.h"
#include "data/items/rewards.h"
#include "data/labyrinth/elite_transcript_data_center.h"
#include "data/mirror.h"
#include "data/missing_rows.h"
#include "data/publish.h"
#include "data_types/EliteTranscriptBuffListUpdate.h"
#include "data_types/EliteTranscriptCollectRewardUpdate.h"
#include "data_types/EliteTranscriptEventInfoUpdate.h"
#include "data_types/EliteTranscriptFinishedUpdate.h"
#include "data_types/EliteTranscriptHeroListUpdate.h"
#include "data_types/EliteTranscriptMapUpdate.h"
#include "data_types/EliteTranscriptMoveUpdate.h"
#include "data_types/EliteTranscriptUpdateAllScore.h"
#include "protocol/answers.h"
#include "tables/rows/battle.h"
#include "tables/rows/labyrinth.h"

namespace game {
namespace {

using Transcript = EliteTranscriptDataCenter;

constexpr int32_t kBuffFunction = 1, kHeroFunction = 2;  // which of the run's lists an answer brings

PerLogin<EliteTranscriptState> elite_transcript;

// Without a run, HasBase() is given a null base to judge the patch by. A run that comes back has
// its allLayerDatas, as both are set together in InitGridMapDatas(), so callers use it unchecked.
Shared<EliteTranscriptData> RunToPatch(const MessageRecord& patch) {
  const auto run = elite_transcript->run;
  return HasBase(run ? run->allLayerDatas : nullptr, patch) ? run : nullptr;
}

// Joins the table's description of the event with the server's state of the cell. Null if the
// event has no row.
Shared<GridData> MakeGridCell(const LampLatticeBean& bean, int32_t layer) {
  const auto event = RowLoggedOnce<lampEventConfigureTemplateVO>(bean.eventId);
  if (!event) return nullptr;
  auto cell = MakeShared<GridData>();
  cell->gridId = event->id;
  cell->gridType = event->eventType;
  cell->parameter1 = event->parameter1;
  cell->parameter2 = event->parameter2;
  cell->parameter3 = event->parameter3;
  cell->disappear = event->disappear;
  cell->visual = event->visual;
  cell->gridNameKey = event->name;
  cell->tipKey = event->key;
  cell->iconName = bean.eventIcon;
  cell->status = bean.eventStatus;
  cell->layer = layer;
  cell->pos = {bean.col, bean.row};
  return cell;
}

void FillGridColumn(EliteTranscriptData::Column& column, const LampLatticeColBean& beans, int32_t layer) {
  for (const auto& bean : ItemsOf(beans.latticeList)) {
    // Counted before the row is looked up. Four beans, one of them with an unknown event, give
    // height 4 but three cells; the neighbour and last-cell queries need the 4.
    ++column.height;
    if (auto cell = MakeGridCell(*bean, layer)) column.cells.push_back(std::move(cell));
  }
  std::ranges::stable_sort(column.cells, {}, [](const auto& cell) { return cell->pos.y; });
}

// Fills the targets that IsCanCollectReward() compares with. The text has '|' between its entries,
// so "2,15,3|2,16,1" asks for three of id 15 and one of id 16.
void ReadCollectTargets(EliteTranscriptData& run) {
  const auto constants = RowLoggedOnce<lampConsTemplateVO>(1);
  if (!constants) return;
  for (const Amount& target : Rewards::Parse(constants->collectItem, '|')) {
    const auto kind = static_cast<int32_t>(target.kind);
    // The query builds its key with the same Join of kind and id, so the two must change together.
    // insert() keeps an existing entry: of two targets for one thing, the first counts.
    run.collectRewardDic.insert(
        {Join(kind, target.id), {kind, target.id, static_cast<int32_t>(target.count)}});
  }
}

// Raises the held counts in place. Finds are summed by id first, so a stock of 3 with finds of 1
// and 2 ends at 6. A find whose id is not in the stock adds no entry.
void AddCollected(const List<Shared<RewardData>>& stock, const List<Shared<RewardData>>& found) {
  std::map<int32_t, int32_t> counts;
  for (const auto& reward : found) counts[reward->rewardId] += reward->rewardCount;
  for (const auto& held : stock) held->rewardCount += counts[held->rewardId];
}

Shared<BuffData> MakeRunBuff(int32_t id) {
  auto buff = MakeShared<BuffData>();
  buff->id = id;
  // A buff without a row stays in the list with colour 0.
  if (const auto row = RowLoggedOnce<BuffBoxTemplateVO>(id)) buff->colorType = row->color;
  return buff;
}

void GC_Show_Lattice_Info(const Shared<GC_Show_Lattice_Info_Msg>& msg) {
  // Only a fight is stored in the run. The event is published for the other types too, and also
  // when there is no run to patch.
  if (const auto run = msg->eventType == GridData::kFight ? RunToPatch(*msg) : nullptr) {
    const LampTypeInfoBean& event = *msg->lampTypeInfo;
    run->kxAttackPower = event.battleBean->historyKX;
    // The cell can be missing, as those whose event has no row were left out of the map.
    if (const auto cell = run->CellAt(event.pos->layer, {event.pos->col, event.pos->row}))
      cell->battleBean = event.battleBean;
  }
  Publish(EmDataType::EliteTranscriptEventInfoUpdate, {msg});
}

const AnswerHandlers kTranscriptHandlers{Transcript::InitGridMapDatas,
                                         GC_Show_Lattice_Info,
                                         Transcript::MoveNextGridResult,
                                         Transcript::FinishedGridResult,
                                         Transcript::ReceiveCollectReward,
                                         Transcript::UpdateHeroAndBuffList,
                                         Transcript::UpdateLayerScoreAndAllScore,
                                         Transcript::UpdateOpenStatus};

}  // namespace

EliteTranscriptState& EliteTranscriptDataCenter::State() { return *elite_transcript; }

void EliteTranscriptDataCenter::InitGridMapDatas(const Shared<GC_Show_Lamp_Info_Msg>& msg) {
  // A fresh run also drops the old buffs, heroes, scores and handicaps. Whoever still holds the
  // old run keeps it unchanged.
  const auto run = State().run = MakeShared<EliteTranscriptData>();
  run->allLayerDatas = msg;
  int32_t position = 0;
  for (const auto& layer : ItemsOf(msg->lampLayerList)) {
    // The map is keyed by the layer's own number, while the cells carry its place in the list.
    // Queries use a cell's layer as the key, so this relies on layers numbered 0, 1, 2 in list
    // order.
    auto& columns = run->gridMapDatas[layer->layer];
    for (const auto& column : ItemsOf(layer->latticeList))
      FillGridColumn(columns[column->col], *column, position);
    ++position;
  }
  ReadCollectTargets(*run);
  Publish(EmDataType::EliteTranscriptMapUpdate, {run});
}

void EliteTranscriptDataCenter::MoveNextGridResult(const Shared<GC_Goto_Next_Lattice_Msg>& msg) {
  const auto run = RunToPatch(*msg);
  if (!run) return;
  // A reference into the kept map message: assigning to it is what moves the player for the
  // queries. Both comparisons and the marking of the cell being left must therefore come before
  // the assignment.
  LampPosBean& marker = *run->allLayerDatas->myselfPos;
  const LampPosBean& next = *msg->mySelfPosInfo;
  const bool layer_changed = marker.layer != next.layer;
  const bool same_cell = !layer_changed && marker.row == next.row && marker.col == next.col;
  if (const auto left = run->CellAt(marker.layer, {marker.col, marker.row})) left->status = GridData::kDone;
  marker = next;
  // Null until the first score answer; until then the new total is not stored.
  if (run->allScores) {
    run->allScores->scoreAll = msg->scoreAll;
    run->allScores->scoreAllStatus = msg->scoreAllStatus;
  }
  Publish(EmDataType::EliteTranscriptMoveUpdate, {run, layer_changed, same_cell});
}

void EliteTranscriptDataCenter::FinishedGridResult(const Shared<GC_Finish_Lattice_Info_Msg>& msg) {
  const auto run = RunToPatch(*msg);
  if (!run) return;
  const LampPosBean& at = *msg->posInfo;
  const auto cell = run->CellAt(at.layer, {at.col, at.row});
  // Leaves without publishing, since nothing in the run has changed.
  if (!cell) return LogWarning("layer ", at.layer, " has no cell at column ", at.col, ", row ", at.row);
  const LampTypeInfoBean& event = *msg->lampTypeInfo;
  cell->status = msg->eventStatus;
  cell->progress = msg->progress;
  cell->rewardDataList = event.rewardDataList;
  cell->selectInfo = event.selectInfo;
  cell->countInfo = event.countInfo;
  cell->battleBean = event.battleBean;
  // This answer brings only what was found, so the stock is raised here. ReceiveCollectReward()
  // instead replaces it with the server's list.
  if (cell->gridType == GridData::kCollection)
    AddCollected(ItemsOf(run->allLayerDatas->surplusRewardList), ItemsOf(event.rewardDataList));
  Publish(EmDataType::EliteTranscriptFinishedUpdate, {run});
}

void EliteTranscriptDataCenter::ReceiveCollectReward(const Shared<GC_Get_Layer_Collect_Award_Msg>& msg) {
  const auto run = RunToPatch(*msg);
  if (!run) return;
  run->allLayerDatas->surplusRewardList = msg->surplusRewardList;
  Publish(EmDataType::EliteTranscriptCollectRewardUpdate, {msg->surplusRewardList});
}

void EliteTranscriptDataCenter::UpdateHeroAndBuffList(const Shared<GC_Get_Layer_Function_Info_Msg>& msg) {
  const auto run = RunToPatch(*msg);
  if (!run) return;
  // Each answer makes a new list, so one published earlier does not change under its reader, and
  // an answer without entries leaves an empty list, not null. Other function ids change and
  // publish nothing.
  if (msg->funtionId == kHeroFunction) {
    run->heros = MakeShared<List<Shared<HeroData>>>();
    for (const auto& hero : ItemsOf(msg->heroDetailedList)) run->heros->push_back(MakeShared<HeroData>(hero));
    Publish(EmDataType::EliteTranscriptHeroListUpdate, {run->heros});
  } else if (msg->funtionId == kBuffFunction) {
    run->buffs = MakeShared<List<Shared<BuffData>>>();
    for (const int32_t id : ItemsOf(msg->buffIds)) run->buffs->push_back(MakeRunBuff(id));
    Publish(EmDataType::EliteTranscriptBuffListUpdate, {run->buffs});
  }
}

void EliteTranscriptDataCenter::UpdateLayerScoreAndAllScore(const Shared<GC_Lamp_Update_Score_Msg>& msg) {
  const auto run = RunToPatch(*msg);
  if (!run) return;
  // The message itself is kept, and MoveNextGridResult() later writes newer totals into it.
  run->allScores = msg;
  Publish(EmDataType::EliteTranscriptUpdateAllScore, {msg});
}

}  // namespace game
