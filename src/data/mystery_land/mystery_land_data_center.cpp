/*
 * Mirrors the server's board for one login: the hero, the point, the dice, the strength and the
 * waiting incident. A full answer replaces the whole state; the other answers patch fields of that
 * same message object and publish, and are dropped while no full answer has come. Incidents are
 * drawn on the client: the row of a point lists event types, one type is picked, and then one
 * event of that type.
 */
#include "data/mystery_land/mystery_land_data_center.h"

#include "core/lifetime.h"
#include "core/split.h"
#include "data/has_base.h"
#include "data/lists.h"
#include "data/missing_rows.h"
#include "data/publish.h"
#include "data_types/MysteryLandData.h"
#include "engine/scene/world.h"
#include "engine/text.h"
#include "protocol/answers.h"
#include "tables/by_column.h"
#include "tables/rows/mystery_land.h"

namespace game {
namespace {

using MysteryLand = MysteryLandDataCenter;

constexpr int32_t kStartPoint = 1;
constexpr int32_t kPointsPerIncident = 10;

PerLogin<MysteryLandState> mystery_land;

// Before the first full answer `data` is a blank object and not null, so the `received` flag
// decides whether a base is passed at all.
bool CanPatchBoard(const MessageRecord& patch) {
  return HasBase(mystery_land->received ? mystery_land->data : nullptr, patch);
}

void SetMysteryStrength(int32_t strength, Deadline refresh) {
  mystery_land->data->treasure = strength;
  mystery_land->data->lastTime = refresh;
}

// Draws one entry by index. An empty list has no valid index, so callers must be ready for what
// EntryAt gives then; IncidentOfType tests for null.
template <class Range>
EntryOf<Range> AnyOf(const Range& list) {
  return EntryAt(list, World::Current().Chance().Int(0, static_cast<int32_t>(list.size())));
}

int32_t AnyEventTypeAt(int32_t point) {
  const auto row = RowLoggedOnce<MysteryLandPathTemplateVO>(point);
  if (!row) return 0;
  const auto types = Split(row->eventBoxId, ',', EmptyPieces::Kept);
  // One piece alone counts as no event: "5" gives 0, while "5,7" gives 5 or 7. Empty pieces are
  // kept by the split, so "5," has two pieces, and drawing the empty one gives 0.
  return types.size() < 2 ? 0 : ParseNumber<int32_t>(AnyOf(types)).value_or(0);
}

const AnswerHandlers kMysteryLandHandlers{MysteryLand::OnDataReceived,
                                          MysteryLand::OnSelectHeroResultReceived,
                                          MysteryLand::OnDiceResultReceived,
                                          MysteryLand::OnSavePointResultReceived,
                                          MysteryLand::OnSelectIncidentResultReceived,
                                          MysteryLand::OnResetResultReceived,
                                          MysteryLand::OnBuyStrengthResultReceived};

}  // namespace

MysteryLandState& MysteryLandDataCenter::State() { return *mystery_land; }

void MysteryLandDataCenter::OnDataReceived(const Shared<GC_Show_Treasure_Data_Msg>& msg) {
  // The message itself becomes the board, and later patches write into it. Whoever still holds the
  // former message sees none of them.
  State() = {msg, true};
  Publish(EmDataType::MysteryLandData);
}

void MysteryLandDataCenter::OnSelectHeroResultReceived(const Shared<GC_Select_Hero_Msg>& msg) {
  if (!CanPatchBoard(*msg)) return;
  GC_Show_Treasure_Data_Msg& board = *State().data;
  board.heroKey = msg->heroKey;
  board.treasure = msg->treasure;
  // IsEnd reads the point as soon as heroKey is set, so a point left from an earlier journey must
  // not remain.
  board.point = kStartPoint;
  Publish(EmDataType::MysteryLandData);
}

void MysteryLandDataCenter::OnDiceResultReceived(const Shared<GC_Play_Dice_Msg>& msg) {
  if (!CanPatchBoard(*msg)) return;
  State().data->dice = msg->dice;
  SetMysteryStrength(msg->treasure, msg->lastTime);
  Publish(EmDataType::MysteryLandData);
}

void MysteryLandDataCenter::OnSavePointResultReceived(const Shared<GC_Play_Blocking_Msg>& msg) {
  if (!CanPatchBoard(*msg)) return;
  GC_Show_Treasure_Data_Msg& board = *State().data;
  // Stays until OnSelectIncidentResultReceived or a reset sets it back to 0.
  board.moldeId = msg->moldeId;
  board.dice = msg->dice;
  board.point = msg->point;
  Publish(EmDataType::MysteryLandData);
}

void MysteryLandDataCenter::OnSelectIncidentResultReceived(const Shared<GC_Select_Incident_Msg>& msg) {
  if (!CanPatchBoard(*msg)) return;
  State().data->moldeId = 0;  // it waits no longer
  Publish(EmDataType::MysteryLandData);
}

void MysteryLandDataCenter::OnResetResultReceived(const Shared<GC_Reset_Treasure_Msg>& msg) {
  if (!CanPatchBoard(*msg)) return;
  GC_Show_Treasure_Data_Msg& board = *State().data;
  board.resetNum = msg->resetNum;
  board.point = kStartPoint;
  board.heroKey = 0;
  board.moldeId = 0;
  // The empty Deadline overwrites the old refresh time, which would otherwise outlive the reset.
  SetMysteryStrength(msg->treasure, {});
  Publish(EmDataType::MysteryLandData);
}

void MysteryLandDataCenter::OnBuyStrengthResultReceived(const Shared<GC_Buy_Treasure_Msg>& msg) {
  if (!CanPatchBoard(*msg)) return;
  State().data->buyNum = msg->buyNum;
  SetMysteryStrength(msg->treasure, msg->lastTime);
  Publish(EmDataType::MysteryLandData);
}

bool MysteryLandDataCenter::IsEnd() {
  // Tested before the lookup, so a board without a hero neither ends nor has a missing row logged.
  if (State().data->heroKey == 0) return false;
  const auto row = RowLoggedOnce<MysteryLandPathTemplateVO>(State().data->point);
  // The column is text, and "0" marks the last point. A point without a row is not an end.
  return row && row->nextPointId == "0";
}

int32_t MysteryLandDataCenter::IncidentOfType(int32_t eventType) {
  // A type without events gives a null entry here, and so the result 0.
  const auto* incident = AnyOf(AllBy<&MysteryLandEventTemplateVO::eventType>(eventType));
  return incident ? incident->eventId : 0;
}

int32_t MysteryLandDataCenter::IncidentAt(int32_t point) {
  // One value out of 0 to 9 counts as a hit. The point's row is read only after a hit, so a point
  // that lacks one is not reported on the other draws.
  const bool happens = World::Current().Chance().Int(0, kPointsPerIncident) == 1;
  return happens ? IncidentOfType(AnyEventTypeAt(point)) : 0;
}

}  // namespace game
