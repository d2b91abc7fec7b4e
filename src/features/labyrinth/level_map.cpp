/*
 * Draws one layer of the labyrinth as columns of cells joined by dotted ways, with the player's
 * figure on it and an exit after the last cell. Show rebuilds the picture from the run's data each
 * time: it fills reused copies of the templates for cells, dots and ornaments, then hides the
 * copies left over. PlaceOf turns a cell's column and row into a point, and cells, ways, marker
 * and burst all take their places from it, so they stay aligned. A tap goes from a cell through
 * onTap to onCell, which the owner has to set before Show hands it to the cells.
 */
#include "features/labyrinth/level_map.h"

#include "data/heroes/hero_queries.h"
#include "data/lists.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "engine/scene/palette.h"
#include "engine/ui/sprite.h"
#include "engine/ui/tween.h"
#include "features/guide/public/mount_point.h"
#include "shell/texts.h"
#include "tables/rows/heroes.h"
#include "tables/rows/labyrinth.h"
#include "widgets/boards/road.h"
#include "widgets/stage/stand_figure.h"

namespace game::labyrinth {
namespace {

constexpr int32_t kFirstGround = 9250001;  // the layers' pictures follow each other
constexpr float kMapWidth = 2200, kMargin = 190, kRowStep = 158, kLowered = -18;
// The map's middle is x = 0, so the first column stands at 190 - 2200 / 2 = -910.
constexpr float kFirstColumn = kMargin - kMapWidth / 2;
constexpr float kPlayerHeight = 104;
constexpr int kDotsOnWay = 4;
constexpr float kClearOfCells = 62, kFaint = 0.45f;
constexpr int32_t kSnowyLayer = 1;  // its steps are dark

const ComponentClass<UIEliteTranscriptGridItem, &UIEliteTranscriptGridItem::OnClick> kCellClass;
const ComponentClass<UIEliteTranscriptLevelMap> kMapClass;

// From one column to the next.
float StepOf(int32_t layer) {
  // The width between the margins, 1820, is shared out evenly: 7 columns stand 260 apart. A layer
  // without columns counts as having one, which avoids a division by zero.
  const int32_t columns = Run::EliteTranscriptDatas()->ColumnCount(layer);
  return (kMapWidth - 2 * kMargin) / static_cast<float>(std::max(columns, 1));
}

// The guide leads to the first step.
void PointAt(Node& cell) {
  // Show runs again at each redraw, so a cell that already has its mount point gets no second one.
  if (cell.GetComponent<guide::GuideMountPointCtrl>()) return;
  auto& point = cell.AddComponent<guide::GuideMountPointCtrl>();
  constexpr int32_t kFirstStep = 213503;
  point.id = kFirstStep;
  point.RegistMountPoint();
}

}  // namespace

void UIEliteTranscriptGridItem::SetData(const Shared<GridData>& cell) {
  // Copies are reused, so the cell drawn before must be compared before cell_ is replaced. Only a
  // redraw of the same place may fade; a copy that takes over another cell changes at once.
  const bool stays = cell_ && cell_->layer == cell->layer && cell_->pos == cell->pos;
  cell_ = cell;
  const Reach reach = ReachOf(*cell);
  const CellLook look = LookOf(*cell, reach);
  plate->SetSprite(reach == Reach::Next ? "ui/card" : "ui/card_kraft");
  if (look.named) gridIcon->SetImage(cell->iconName);
  FadeTo(gridIcon->node(), look.named, stays);
  FadeTo(*cover, look.covered, stays);
  FadeTo(*maskIcon, look.covered && !look.named, stays);
  tick->SetActive(IsDone(*cell) && EventOf(*cell) != Event::Start);
  FadeTo(*namePlate, look.named && EventOf(*cell) != Event::Start, stays);
  gridName->SetText(TextOf(cell->gridNameKey));
}

void UIEliteTranscriptGridItem::FadeTo(Node& part, bool shown, bool slowly) {
  constexpr float kFading = 0.7f;
  // Only a part that vanishes from a cell already drawn takes time, as when a cover lifts. What
  // appears does so with a duration of 0.
  TweenAlpha::Start(part, slowly && !shown ? kFading : 0, shown ? 1 : 0);
}

void UIEliteTranscriptGridItem::OnClick() { onTap(cell_); }

Vec2 UIEliteTranscriptLevelMap::PlaceOf(const GridData& cell) const {
  const auto run = Run::EliteTranscriptDatas();
  constexpr float kNoGap = 0;  // the steps already lead from cell to cell
  // The column's height goes into its points, so they are made for the whole column and the cell's
  // row then picks its own.
  const auto column = Run::ObtainPoints(StepOf(cell.layer), kRowStep, run->HeightOf(cell.layer, cell.pos.x),
                                        cell.pos.x, kFirstColumn, kLowered, kNoGap, kNoGap);
  return EntryAt(column, cell.pos.y);
}

void UIEliteTranscriptLevelMap::Show(int32_t layer) {
  const auto run = Run::EliteTranscriptDatas();
  textureBg->SetTexture(kFirstGround + layer);
  map->keepsRows = true;
  const auto rules = lampConsTemplateVODataCenter::GetTemplateVO(1, true);
  // With 7 columns and a moveNeedNum of 3 this is -910 + 3 * 260 = -130. Without the table row
  // restsUntil keeps its former value.
  if (rules) map->restsUntil = kFirstColumn + StepOf(layer) * static_cast<float>(rules->moveNeedNum);
  // These count the copies in use. DrawWays gets dots by reference and counts on, so each way
  // takes fresh copies and not those of the way before.
  size_t cells = 0, dots = 0;
  Vec2 exit;
  for (int32_t number = 0; number < run->ColumnCount(layer); ++number) {
    for (int32_t row = 0; row < run->HeightOf(layer, number); ++row) {
      const auto cell = run->CellAt(layer, {number, row});
      if (!cell) continue;
      UIEliteTranscriptGridItem& shown = cells_.At(cells++, gridItemObj);
      shown.node().SetActive(true);
      // Each cell overwrites this, so after the loops it holds the place of the last one, beside
      // which the exit is set.
      exit = PlaceOf(*cell);
      shown.node().SetPosition(Vec3(exit));
      shown.onTap = onCell;
      shown.SetData(cell);
      if (cell->layer == 0 && cell->pos == GridIndexVector2{1, 0}) PointAt(shown.node());
      DrawWays(*cell, dots);
    }
  }
  Plant(layer);
  // Copies past the counts may come from a fuller layer drawn earlier and would otherwise stay on
  // the map.
  cells_.HideFrom(cells);
  dots_.HideFrom(dots);
  endPoint->SetPosition({exit.x + kMargin * 1.1f, exit.y, 0});
}

// Something grows or lies above and below the columns that leave room for it.
void UIEliteTranscriptLevelMap::Plant(int32_t layer) {
  struct Row {
    float height;
    std::string_view things[5];
  };
  constexpr Row kRows[] = {
      {162, {"props/tent", "props/tree_gold", "props/well", "props/signpost", "props/tree_red"}},
      {-240, {"props/rock", "props/stump", "props/bush_berry", "props/stones", "props/mushrooms"}}};
  const auto run = Run::EliteTranscriptDatas();
  size_t things = 0;
  for (int32_t number = 0; number < run->ColumnCount(layer); ++number) {
    const auto cell = run->CellAt(layer, {number, 0});
    // Columns of three or more cells get nothing, nor does one without a cell in row 0, whose x is
    // needed below.
    if (!cell || run->HeightOf(layer, number) > 2) continue;
    for (const Row& row : kRows) {
      UISprite& shown = things_.At(things++, thing);
      shown.node().SetActive(true);
      // Column and layer choose together, so a redraw gives the same picture: column 3 of layer 1
      // has index 4, the last thing of each row, and column 4 starts again at 0.
      shown.SetSprite(row.things[static_cast<size_t>(number + layer) % std::size(row.things)]);
      shown.node().SetPosition({PlaceOf(*cell).x, row.height, 0});
    }
  }
  things_.HideFrom(things);
}

void UIEliteTranscriptLevelMap::DrawWays(const GridData& from, size_t& dots) {
  const Color color = from.layer == kSnowyLayer ? palette::kQuiet : dot->GetColor();
  // No list of next cells counts as an empty one, and then no dots are drawn.
  const auto next = Run::CalculateNextMeetGrid(from.layer, from.pos.x, from.pos.y);
  for (const GridIndexVector2 pos : next.value_or(std::vector<GridIndexVector2>())) {
    const auto to = Run::EliteTranscriptDatas()->CellAt(from.layer, pos);
    if (!to) continue;
    const Vec3 ends[] = {Vec3(PlaceOf(from)), Vec3(PlaceOf(*to))};
    for (const Vec3 place : RoadPoints(ends, 1, kDotsOnWay, kClearOfCells)) {
      UISprite& point = dots_.At(dots++, dot);
      point.node().SetActive(true);
      point.node().SetPosition(place);
      // Full strength marks the ways open now, from the current cell to one that is next in reach;
      // the others are faint.
      point.SetColor(color.WithAlpha(Run::IsCurGrid(from) && ReachOf(*to) == Reach::Next ? 1 : kFaint));
    }
  }
}

void UIEliteTranscriptLevelMap::Stand() {
  const auto current = Run::GetCurGridData();
  const auto hero = HeroQueries::GetHeroDataByIndex(0);
  // Without a hero or its template the figure gets model 0. The marker moves only if there is a
  // current cell.
  StandFigure(*player, hero && hero->heroTmpl ? hero->heroTmpl->model : 0, kPlayerHeight);
  if (current) map->StandAt(PlaceOf(*current));
}

// The place is worked out before the routine is returned, so the walk does not need cell to live
// on.
Routine UIEliteTranscriptLevelMap::WalkTo(const GridData& cell) { return map->WalkTo(PlaceOf(cell)); }

void UIEliteTranscriptLevelMap::Arrive(const GridData& cell) {
  arrival->node().SetPosition(Vec3(PlaceOf(cell)));
  arrival->Play();
}

// Glows is Shown with the effect added; Hidden switches both off.
void UIEliteTranscriptLevelMap::SetEndPointStatus(Exit exit) {
  endPoint->SetActive(exit != Exit::Hidden);
  enterEffect->SetActive(exit == Exit::Glows);
}

}  // namespace game::labyrinth
