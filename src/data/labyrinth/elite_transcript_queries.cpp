/*
 * Answers the labyrinth screens' questions from the run that the answer handlers fill: where the
 * player stands, which cells come next, whether targets are met, what a stall offers and what a
 * fight scores. Questions of position start at the marker in the map message and look cells up by
 * layer, column and row. The run is only read here; the one thing written is the preference that
 * remembers a played end effect. The run's heroes and assistants are also registered here as guest
 * heroes.
 */
#include <algorithm>

#include "core/deadline.h"
#include "data/expedition/elite_copy_manager.h"
#include "data/heroes/guest_heroes.h"
#include "data/labyrinth/elite_transcript_data_center.h"
#include "data/lists.h"
#include "data/missing_rows.h"
#include "data/shop/shop_data_center.h"
#include "framework/prefs/player_prefer_entries.h"
#include "protocol/mall.h"
#include "tables/by_column.h"
#include "tables/rows/battle.h"
#include "tables/rows/labyrinth.h"
#include "tables/rows/shop.h"

namespace game {
namespace {

using Transcript = EliteTranscriptDataCenter;

Shared<LampPosBean> GridMarker() {
  const auto run = Transcript::EliteTranscriptDatas();
  return run ? run->allLayerDatas->myselfPos : nullptr;
}

// Uses find() because operator[] would add an empty column for an unknown number and so raise
// ColumnCount(). The pointer leads into the run's own map and is good only as long as that run.
Ptr<const EliteTranscriptData::Column> GridColumn(const EliteTranscriptData& run, int32_t layer,
                                                  int32_t number) {
  const auto columns = run.gridMapDatas.find(layer);
  if (columns == run.gridMapDatas.end()) return nullptr;
  const auto column = columns->second.find(number);
  return column == columns->second.end() ? nullptr : &column->second;
}

// The start time gives every run its own preference, so the effect counts as unplayed when a run
// with another start time begins.
std::string EndEffectName(const EliteTranscriptData& run) {
  return Join(run.allLayerDatas->startTime, "-", Transcript::IsPlayEndEffect);
}

Shared<ShopData> OfferOfStall(const lampShopTemplateVO& goods, int32_t bought) {
  auto offer = ShopData::WithOwnRow({.itemType = goods.itemType,
                                     .itemID = goods.itemID,
                                     .theNumber = goods.theNumber,
                                     .sellType = goods.sellType,
                                     .sellID = goods.sellID,
                                     .originalPrice = goods.originalPrice});
  // What is left to buy. With a limit of 3 and 5 bought it is 0, not -2.
  offer->num = std::max(goods.purchaseNum - bought, 0);
  offer->id = goods.itemID;
  offer->mallInfo = MakeShared<MallInfo>();
  offer->mallInfo->isHotSale = goods.isHot;
  offer->mallInfo->isDiscount = goods.discount != 0;
  offer->mallInfo->discount = goods.discount;
  return offer;
}

// A card of the expedition is fought without them.
HeroList LabyrinthHeroes() {
  const auto run = EliteCopyManager::IsFighting() ? nullptr : Transcript::EliteTranscriptDatas();
  // The hero list is null until its first answer, which counts as having no heroes.
  return run && run->heros ? HeroList(*run->heros) : HeroList();
}

HeroList LabyrinthAssistants() {
  HeroList heroes;
  if (const auto run = Transcript::EliteTranscriptDatas()) {
    for (const auto& assistant : run->assistantHeros) heroes.push_back(assistant->heroData);
  }
  return heroes;
}
const Registered<GuestHeroes> kLentHeroes{{LabyrinthHeroes, LabyrinthAssistants}};

}  // namespace

int32_t BuffData::CompareTo(const BuffData& other) const {
  if (colorType != other.colorType) return colorType > other.colorType ? -1 : 1;
  // Gives -1, 0 or 1 without the overflow that subtracting the ids could cause. Ids 3 and 7 give 0
  // - 1 = -1, so 3 comes first.
  return (id > other.id) - (id < other.id);
}

Shared<GridData> EliteTranscriptData::CellAt(int32_t layer, GridIndexVector2 pos) const {
  const auto column = GridColumn(*this, layer, pos.x);
  // Searches by row instead of indexing, since cells without an event row are missing: with rows 0
  // and 2 present, row 2 is at index 1.
  return column ? FirstWhere(column->cells, [&](const auto& cell) { return cell->pos.y == pos.y; }) : nullptr;
}

int32_t EliteTranscriptData::ColumnCount(int32_t layer) const {
  const auto columns = gridMapDatas.find(layer);
  // Callers compare this count with column numbers, which relies on columns numbered from 0
  // without gaps.
  return columns == gridMapDatas.end() ? 0 : static_cast<int32_t>(columns->second.size());
}

int32_t EliteTranscriptData::HeightOf(int32_t layer, int32_t column) const {
  const auto found = GridColumn(*this, layer, column);
  return found ? found->height : 0;
}

bool EliteTranscriptDataCenter::IsCurGrid(const GridData& data) {
  const auto marker = GridMarker();
  return marker && marker->layer == data.layer && data.pos == GridIndexVector2{marker->col, marker->row};
}

Shared<GridData> EliteTranscriptDataCenter::GetCurGridData() {
  const auto marker = GridMarker();
  return marker ? State().run->CellAt(marker->layer, {marker->col, marker->row}) : nullptr;
}

bool EliteTranscriptDataCenter::WasPassed(const GridData& data) {
  const auto marker = GridMarker();
  // Only columns are compared here, so the cell has to be from the player's layer.
  return marker && !IsCurGrid(data) && data.pos.x <= marker->col && !data.isCover;
}

std::optional<std::vector<GridIndexVector2>> EliteTranscriptDataCenter::CalculateNextMeetGrid(
    int32_t levelId, int32_t curPosX, int32_t curPosY) {
  const auto run = State().run;
  const int32_t next = curPosX + 1;
  // The last column has nothing ahead of it, so it gives no value, as opposed to an empty list.
  if (!run || next >= run->ColumnCount(levelId)) return {};
  const int32_t height = run->HeightOf(levelId, curPosX), next_height = run->HeightOf(levelId, next);
  if (height == next_height) return {};
  // From row 0 of a column of 3 into one of 4, rows 0 and 1 are ahead. From row 3 of a column of 4
  // into one of 3, row 3 does not exist there, and only row 2 remains.
  return CellsAhead({curPosX, curPosY}, height, next_height);
}

bool EliteTranscriptDataCenter::IsHereOrNext(const GridData& data) {
  const auto marker = GridMarker();
  if (!marker) return false;
  const auto next = CalculateNextMeetGrid(marker->layer, marker->col, marker->row);
  return next && (Contains(*next, data.pos) || data.pos == GridIndexVector2{marker->col, marker->row});
}

bool EliteTranscriptDataCenter::IsLastGridForLayer(const GridData& gData) {
  const auto run = State().run;
  // Columns and rows count from 0: with five columns, the last of height 1, it is the cell at
  // column 4, row 0.
  return run && gData.pos.x + 1 == run->ColumnCount(gData.layer) &&
         gData.pos.y + 1 == run->HeightOf(gData.layer, gData.pos.x);
}

bool EliteTranscriptDataCenter::IsLastOfRun(const GridData& data) {
  // The order matters: the first test is true only with a run, which makes it valid to use the run
  // in the second.
  return IsLastGridForLayer(data) && data.layer + 1 == std::ssize(State().run->gridMapDatas);
}

bool EliteTranscriptDataCenter::IsCanCollectReward(const std::vector<Shared<RewardData>>& rds) {
  const auto run = State().run;
  return std::ranges::all_of(rds, [&](const auto& held) {
    if (!run) return false;
    const auto target = run->collectRewardDic.find(Join(held->rewardKind, held->rewardId));
    // Something without a target fails the whole list. Holding exactly the target is enough: 3 of
    // 3 passes.
    return target != run->collectRewardDic.end() && held->rewardCount >= target->second.rewardTarget;
  });
}

std::vector<Shared<ShopData>> EliteTranscriptDataCenter::InitShopDatas(
    const std::vector<Shared<LampCountBean>>& lampCountBeans) {
  std::vector<Shared<ShopData>> offers;
  for (const auto& bought : lampCountBeans) {
    // Goods without a row are left out, so the offers can be fewer than the beans and must not be
    // matched to them by index.
    if (const auto goods = RowLoggedOnce<lampShopTemplateVO>(bought->templateId))
      offers.push_back(OfferOfStall(*goods, bought->count));
  }
  return offers;
}

Ptr<const BattleEliteCopyTemplateVO> EliteTranscriptDataCenter::GetTemplate(int32_t waveID) {
  return FirstBy<&BattleEliteCopyTemplateVO::waveID>(waveID);
}

bool EliteTranscriptDataCenter::EliteTranscriptIsOpen() {
  const auto status = State().openStatus;
  // The status is null before its first answer, which counts as closed. A set flag is not enough
  // while the start time is still ahead.
  return status && status->openFunction == 1 && ServerNow() >= status->openStartTime;
}

int32_t EliteTranscriptDataCenter::GetMaxDebuffScore(const std::vector<int32_t>& debuffs) {
  int32_t score = 0;
  for (const int32_t id : debuffs) {
    // The scores are added up, and an id without a row adds nothing: 10, 20 and an unknown id give
    // 30.
    if (const auto row = RowLoggedOnce<DebuffBoxTemplateVO>(id)) score += row->score;
  }
  return score;
}

int32_t EliteTranscriptDataCenter::ScoreOfFight() {
  const auto rules = lampConsTemplateVODataCenter::GetTemplateVO(1, true);
  std::vector<int32_t> taken;
  if (State().run) {
    for (const auto& handicap : State().run->deBuffs) taken.push_back(handicap->id);
  }
  // Without its row the base is 0, and without a run no handicaps are taken, so the result is then
  // the base alone.
  return (rules ? rules->basicIntegral : 0) + GetMaxDebuffScore(taken);
}

bool EliteTranscriptDataCenter::WasEndEffectPlayed() {
  // The text must stay the same as the one EndEffectPlayed() stores.
  return State().run && PlayerPreferEntries::IsPlayEndEffect.Get(EndEffectName(*State().run)) == "1";
}

void EliteTranscriptDataCenter::EndEffectPlayed() {
  if (State().run) PlayerPreferEntries::IsPlayEndEffect.Set(EndEffectName(*State().run), "1");
}

std::vector<Vec2> EliteTranscriptDataCenter::ObtainPoints(float itemWidth, float itemHeight, int32_t gridNum,
                                                          int32_t columnIndex, float defaultPos_x,
                                                          float defaultPos_y, float defaultOffsetPos_x,
                                                          float defaultOffsetPos_y) {
  const float x = defaultPos_x + (defaultOffsetPos_x + itemWidth) * static_cast<float>(columnIndex);
  const float step = defaultOffsetPos_y + itemHeight;
  // Half of the column's span above the centre. With a step of 100 around 0, three cells stand at
  // 100, 0 and -100, and four at 150, 50, -50 and -150. The division is done in floats, which
  // keeps the half step for even numbers.
  const float top = defaultPos_y + step * static_cast<float>(gridNum - 1) / 2;
  std::vector<Vec2> points;
  // Row 0 gets the greatest y and later rows go down from it. With no cells the list is empty.
  for (int32_t row = 0; row < gridNum; ++row) points.push_back({x, top - step * static_cast<float>(row)});
  return points;
}

}  // namespace game
