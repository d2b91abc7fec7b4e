#pragma once

#include "battle/view/batch_order.h"
#include "battle/view/figure_pose.h"
#include "battle/view/level_info.h"
#include "battle/view/stage_pen.h"

namespace game::battle {

// A figure of paper as a frame shows it.
struct PaperFigure {
  Model model{};
  Vec3 position{};
  float height = 0;
  float facing = 1;                   // -1: left; in between while it turns
  Rect box{};                         // on the stage
  const AtlasSprite* held = nullptr;  // what is in its hand

  // Sets the box. A wide figure becomes smaller.
  void Fit(const TableView& table);
};

// How a figure is drawn in this frame.
struct PaperLook {
  FigurePose pose{};
  float alpha = 1;
  bool flashes = false, isVariant = false, hasShadow = true;
};

Material PaperMaterial();
void DrawPaper(StagePen& pen, const Material& paper, const PaperFigure& figure, const PaperLook& look);
// A round base of a picture such as "bases/white".
void DrawPaperBase(StagePen& pen, std::string_view base, const PaperFigure& figure, float alpha);
std::string_view BaseOfQuality(int32_t star);  // of a hero's row

// The decorations stand among the figures: index ~i is the decoration i.
void AddDecorations(BatchOrder& order, StagePen& pen, std::span<const DecorationMark> decorations);
void DrawDecoration(StagePen& pen, const DecorationMark& mark);

}  // namespace game::battle
