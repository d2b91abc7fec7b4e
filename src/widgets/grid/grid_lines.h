#pragma once

#include "engine/base/math.h"

namespace game {

// How the items of a list stand in lines: in rows one below the other, or in columns if it goes sideways.
// `Along` is the way it scrolls.
struct GridLines {
  int items = 0;
  int perLine = 1;
  Vec2 pitch;  // from cell to cell
  bool sideways = false;
  bool fromRight = false;  // where rows begin, and a list that goes sideways
  float lineGap = 0;       // each line begins this much further along than the one before

  float Along(Vec2 size) const { return sideways ? size.x : size.y; }
  float Across(Vec2 size) const { return sideways ? size.y : size.x; }
  Vec2 SizeOf(float along, float across) const {
    return sideways ? Vec2{along, across} : Vec2{across, along};
  }
  // Of the list's area, the part at which it begins.
  Vec2 Beginning() const { return {sideways && fromRight ? 1.0f : 0.0f, 1}; }
  // How far a way leads towards the end of the list, and the way that leads so far.
  float Onwards(Vec2 way) const { return !sideways ? -way.y : fromRight ? -way.x : way.x; }
  Vec2 WayOn(float along) const { return !sideways ? Vec2{0, -along} : Vec2{fromRight ? -along : along, 0}; }

  int Count() const { return (items + perLine - 1) / perLine; }
  float Length() const { return Along(pitch) * static_cast<float>(Count()); }
  // The way from the first place to that of an item, whose line may begin elsewhere than lines of one length.
  Vec2 PlaceOf(int item) const { return PlaceOf(item, Along(pitch) * static_cast<float>(item / perLine)); }
  Vec2 PlaceOf(int item, float along) const;

  // Cells share a breadth, with gaps between them: as many as fit if each wants some of it, else `perLine`.
  void Fill(float breadth, float wanted, float gap);
  // Columns share a length that holds them all, up to `most` each.
  void Widen(float length, float most);
  // Rows grow into the room that is left below them, and have no more cells than they need.
  void Spread(float room);
};

}  // namespace game
