/*
 * Draws the treasure map from the shared search data and moves the hero's figure across it. Show
 * lays out the cells and the dots between them, and SetData dresses a cell according to whether
 * the hero has been there, can go there next or must wait. Stand and WalkTo find their places
 * through the same PlaceOf as Show, so the figure ends up exactly on a drawn cell. Nothing here
 * changes the hero's position: after a move, Show has to run again to bring the cells up to date.
 */
#include "features/treasure_search/map.h"

#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_skins.h"
#include "engine/scene/component_class.h"
#include "shell/texts.h"
#include "widgets/boards/road.h"
#include "widgets/stage/stand_figure.h"

// The treasure map, which a hero crosses row by row.
namespace game::treasure_search {
namespace {

constexpr float kPlayerHeight = 100, kClearOfCells = 58, kFaint = 0.4f;
constexpr int kDotsOnWay = 4;

const ComponentClass<UISearchTreasureGridItem, &UISearchTreasureGridItem::OnClick> kCellClass;
const ComponentClass<UISearchTreasureMap> kMapClass;

const MapDataTemp& Map() { return Search::Data().mapAllDatas; }

}  // namespace

void UISearchTreasureGridItem::SetData(const Shared<GridData>& cell) {
  cell_ = cell;
  const Reach reach = ReachOf(*cell);
  // This writes into the shared cell, not just into the view. Cells already done count as covered
  // too; the ones within reach of the next step do not.
  cell->isCover = reach != Reach::Next;
  plate->SetSprite(reach == Reach::Next   ? "ui/card"
                   : reach == Reach::Done ? "ui/card_kraft"
                                          : "ui/card_dark");
  // A cell that is done or next shows its picture, except the starting point, which stays bare.
  const bool seen = reach != Reach::Ahead && EventOf(*cell) != Event::STARTPOINT;
  gridIcon->node().SetActive(seen);
  if (seen) gridIcon->SetImage(cell->iconName);
  maskIcon->SetActive(reach == Reach::Ahead);
  tick->SetActive(reach == Reach::Done);
  namePlate->SetActive(reach == Reach::Next);
  gridName->SetText(reach == Reach::Next ? TextOf(cell->gridNameKey) : "");
}

// Turns a position number into a row and a column and looks up the cell there. A position outside
// the map gives a default Vec2 instead of failing.
Vec2 UISearchTreasureMap::PlaceOfPosition(int32_t position) const {
  const auto& rows = Map().mapDataDic;
  const auto pos = Search::PosToGridIndexVector2(position);
  const auto row = rows.find(pos.x);
  // The test for a negative column must come before the cast to size_t below, which would turn it
  // into a huge index.
  if (row == rows.end() || pos.y < 0 || pos.y >= std::ssize(row->second)) return {};
  return PlaceOf(*row->second[static_cast<size_t>(pos.y)], row->second.size(), rows.size());
}

void UISearchTreasureMap::Show() {
  // Both counts run on across the rows, because they index the copies. Whatever lies beyond them
  // is left from an earlier, larger drawing and is hidden at the end.
  size_t cells = 0, dots = 0;
  for (const auto& [number, row] : Map().mapDataDic) {
    for (const auto& cell : row) {
      UISearchTreasureGridItem& shown = cells_.At(cells++, sample);
      const Vec2 place = PlaceOf(*cell, row.size(), Map().mapDataDic.size());
      shown.node().SetActive(true);
      shown.node().SetPosition(Vec3(place));
      shown.onTap = onCell;
      shown.SetData(cell);
      // Ways that start at the hero's cell are drawn in full, the others faintly.
      const bool is_here = Search::GridIndexVector2ToPos(cell->pos) == Map().curPos;
      for (const auto next : Search::CalculateNextMeetGrid(cell->pos.x, cell->pos.y)) {
        const Vec3 ends[] = {Vec3(place), Vec3(PlaceOfPosition(Search::GridIndexVector2ToPos(next)))};
        for (const Vec3 point : RoadPoints(ends, 1, kDotsOnWay, kClearOfCells)) {
          UISprite& drawn = dots_.At(dots++, dot);
          drawn.node().SetActive(true);
          drawn.node().SetPosition(point);
          drawn.SetAlpha(is_here ? 1 : kFaint);
        }
      }
    }
  }
  cells_.HideFrom(cells);
  dots_.HideFrom(dots);
  const bool ends = Map().curPos == Search::endPointId;
  about->SetText(TextOf(ends ? "treasure_map_end" : "treasure_map_about"));
  endPoint->SetActive(ends);
  endPoint->SetPosition(Vec3(PlaceOfPosition(Search::endPointId)));
}

void UISearchTreasureMap::Stand() {
  StandFigure(*player, HeroSkins::GetHeroModel(HeroQueries::GetHeroDataByIndex(0)), kPlayerHeight);
  board->StandAt(PlaceOfPosition(Map().curPos));
}

// The walk is handed back as a routine for the caller to run.
Routine UISearchTreasureMap::WalkTo(int32_t position) { return board->WalkTo(PlaceOfPosition(position)); }

}  // namespace game::treasure_search
