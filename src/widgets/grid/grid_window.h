#pragma once

namespace game {

// Which items of a long list have cells. A line is a row of a list that scrolls up and down, a column of one
// that scrolls sideways. Lengths and offsets run along the list from its beginning; the offset is how far it
// is scrolled.
struct GridWindow {
  int items = 0;
  int perLine = 1;
  float pitch = 1;  // from line to line
  float view = 0;   // the length in sight

  // Enough for what is in sight and two lines more.
  int Cells() const;
  // What offsets are held to; 0 if everything is in sight. The list itself may end up to a line before it.
  float End() const;

  // The item that has the first cell once the list was scrolled on or back to an offset. Cells move by whole
  // lines.
  int FirstAfter(int first, float offset, bool forward) const;
  // The same after the number of items has changed.
  int FirstAmong(int first, float offset) const;
};

// How far a list has to scroll on, or back if negative, until a piece of it is in sight. A piece that ends in
// sight, but closer to the end of the view than `margin`, is moved out of it.
float WayIntoView(float start, float length, float offset, float view, float margin);

}  // namespace game
