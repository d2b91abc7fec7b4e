/*
 * Lays out the stages of the current level or chapter on its landscape and animates what happens
 * there. Open takes the waves from MapPosition and asks for the mark set; when the answer comes,
 * LinkItemMarks pairs the places with the waves in order, reuses the stage items and sets the road
 * points between them. Redraws and the idle team's move work on these items and are skipped while
 * a mark set is loading.
 */
#include "features/campaign/level_map.h"

#include "data/campaign/battle_field_data_center.h"
#include "data/campaign/hang_up_data_center.h"
#include "data/campaign/stage_rules.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "engine/ui/sprite.h"
#include "shell/resource_facade.h"
#include "tables/rows/waves.h"
#include "widgets/boards/road.h"

namespace game::campaign {
namespace {

constexpr float kRoadClear = 26, kRoadPointGap = 46;
constexpr int kMaxRoadPoints = 10;
// The index is the difficulty minus 1, so the order must follow the enum. The space at the end is
// part of the asset name, as in "FbLevel 101.prefab" for the map key 101.
constexpr std::string_view kMarkSets[] = {"FbLevel ", "FbLevelSpecial ",
                                          "FbLevelNightmare "};  // by difficulty
constexpr char kFirstMarkSet[] = "FbLevel 101.prefab";

// The place of a stage in a mark set.
class FbLevelItemMark : public Component {
 public:
  Field<int> itemID{"itemID", 0};  // its number on the road, from 1
};

// A mark set: the places of a level's stages, in the order of the road.
class FbLevelMark : public Component {
 public:
  std::vector<Vec3> Places() const {
    auto marks = node().GetComponentsInChildren<FbLevelItemMark>();
    std::ranges::stable_sort(marks, {}, [](const FbLevelItemMark* mark) { return int{mark->itemID}; });
    std::vector<Vec3> places;
    for (const FbLevelItemMark* mark : marks) places.push_back(mark->node().Position());
    return places;
  }
};

// A level that nobody has drawn yet is played on the first level's landscape.
std::string MarkSetOf(const MapPosition& position) {
  const std::string name = Join(kMarkSets[static_cast<int>(position.curDifficulty) - 1], position.MapKey());
  if (ResourceManagerNew::Instance().HasAsset(name + ".prefab")) return name + ".prefab";
  LogError("there is no landscape for the level: ", name);
  return kFirstMarkSet;
}

const ComponentClass<FbLevelItemMark> kItemMarkClass;
const ComponentClass<FbLevelMark> kLevelMarkClass;
const ComponentClass<FbLevelMap> kLevelMapClass;

}  // namespace

void FbLevelMap::Open(Callback<> opened) {
  const MapPosition& position = MapPosition::Current();
  // This can cut OpenStage off before it clears opens_stage_, hence the reset by hand: left set,
  // the flag would hide the arrow and block OpenLevelStart. The callback, the waves and the touch
  // block are stored before Ask, because OnMarksLoaded uses them and may run inside that call.
  StopRoutines();
  opens_stage_ = false;
  opened_ = std::move(opened);
  waves_ = position.WavesOnMap();
  loading_ = BlockTouches();
  marks_.Ask(MarkSetOf(position), {this, &FbLevelMap::OnMarksLoaded});
}

void FbLevelMap::OnMarksLoaded(const Ref<Asset>& asset) {
  loading_ = nullptr;
  if (level_mark_) level_mark_->Destroy();
  level_mark_ = asset ? &asset.As<Template>()->Instantiate(markSets.Get()) : nullptr;
  LinkItemMarks();
  // opened_ is emptied before the call, so a callback that opens another map can store its own. It
  // also runs when the asset is null; the map then has no linked stages.
  if (const Callback<> opened = std::exchange(opened_, {})) opened();
}

void FbLevelMap::Close() {
  loading_ = nullptr;
  opened_ = {};
  if (level_mark_) std::exchange(level_mark_, nullptr)->DestroyNow();
  marks_.Drop();
  LinkItemMarks();
}

void FbLevelMap::LinkItemMarks() {
  const std::vector<Vec3> places =
      level_mark_ ? level_mark_->GetComponent<FbLevelMark>()->Places() : std::vector<Vec3>();
  // A stage needs both a place and a wave. Items are added but not removed: with 12 items, 10
  // places and 8 waves, the first 8 are linked and the other 4 get wave 0 and lose their road
  // points.
  const size_t stages = std::min(places.size(), waves_.size());
  while (items_.size() < stages) {
    Node& item = prefabItem->node().Clone(prefabItem->node().Parent());
    item.SetName(Join("stage ", items_.size() + 1));
    items_.push_back(item.GetComponent<FbLevelNormalItem>());
  }
  for (size_t i = 0; i < items_.size(); ++i) {
    std::vector<Vec3> road;
    if (i < stages) items_[i]->node().SetPosition(places[i]);
    if (i > 0 && i < stages) {
      const Vec3 way = places[i] - places[i - 1];
      // The road belongs to the stage that it leads to, so the first has none. Places 200 apart
      // get 200 / 46, cut down to 4 points; from 460 on, the limit of 10 holds.
      road = RoadPoints(places, i,
                        std::min(kMaxRoadPoints, static_cast<int>(std::hypot(way.x, way.y) / kRoadPointGap)),
                        kRoadClear);
    }
    CreateRoadPoints(*items_[i], road);
    items_[i]->Link(i < stages ? waves_[i] : 0);
  }
  PlayArrowEffect();
}

void FbLevelMap::CreateRoadPoints(FbLevelNormalItem& item, const std::vector<Vec3>& places) {
  auto& points = item.roadPointsList;
  for (; points.size() > places.size(); points.pop_back()) points.back()->node().Destroy();
  while (points.size() < places.size())
    points.push_back(prefabRoadPoint->Clone(prefabRoadPoint->Parent()).GetComponent<UISprite>());
  for (size_t i = 0; i < places.size(); ++i) points[i]->node().SetPosition(places[i]);
}

void FbLevelMap::SetLevelItemsState() {
  if (IsLoading()) return;
  for (const auto& item : items_) item->Redraw();
  PlayArrowEffect();
}

void FbLevelMap::PlayArrowEffect() {
  const auto item = BattleFieldDataCenter::IsSelectNormal()
                        ? GetWaveItem(MapPosition::Current().curShowArrowWaveID)
                        : nullptr;
  effectArrow->SetActive(item && !opens_stage_ && !AwaitsStars(item->WaveID()));
  if (item) effectArrow->SetPosition(item->node().Position());
}

Ref<FbLevelNormalItem> FbLevelMap::GetWaveItem(int32_t waveId) const {
  for (const auto& item : items_) {
    if (item->WaveID() == waveId && item->node().IsActive()) return item;
  }
  return {};
}

// The loop does not stop at a match, so a later stage replaces an earlier one.
Vec3 FbLevelMap::PlaceOfStageToWin() const {
  Vec3 place;
  for (const auto& item : items_) {
    const auto wave = BattleNormalSetVODataCenter::GetTemplateVO(item->WaveID(), false);
    if (wave && StageConditions::Of(*wave).Met() &&
        BattleFieldDataCenter::StarsOf(wave->waveID) < BattleFieldDataCenter::kMaxStars)
      place = item->node().WorldPosition();
  }
  return place;
}

void FbLevelMap::OpenLevelStart(int32_t waveId) {
  const auto item = GetWaveItem(waveId);
  if (item && !opens_stage_ && BattleFieldDataCenter::IsSelectNormal()) StartRoutine(OpenStage(item));
}

Routine FbLevelMap::OpenStage(Ref<FbLevelNormalItem> item) {
  opens_stage_ = true;
  PlayArrowEffect();
  Routine opening = item->PlayOpenEffect();
  co_await std::move(opening);
  opens_stage_ = false;
  MapPosition::Current().PointAt(item->WaveID());
  PlayArrowEffect();
}

void FbLevelMap::UpdateHangWaveInfo() {
  if (IsLoading() || !BattleFieldDataCenter::IsSelectNormal()) return;
  // The move is taken only after the checks above, so one that comes during loading or in the
  // nightmare copy is kept for a later call.
  if (const auto move = HangUpDataCenter::State().TakeMove())
    StartRoutine(MoveIdleTeam(move->hangWaveIDBefore, move->hangWaveIDAfter));
}

Routine FbLevelMap::MoveIdleTeam(int32_t from, int32_t to) {
  const auto left = GetWaveItem(from), reached = GetWaveItem(to);
  // The target is told before the team leaves the old stage, whose animation is awaited first.
  // Either stage may lie on another map; its half of the move is then left out.
  if (reached) reached->AwaitCamp();
  if (left) {
    Routine leaving = left->PlayHangOff();
    co_await std::move(leaving);
  }
  if (!reached) co_return;
  Routine arriving = reached->PlayHangUp();
  co_await std::move(arriving);
}

}  // namespace game::campaign
