#pragma once

namespace game {

// For an interface in a script that is read from the right: each of its sentences is, even if it begins with
// a foreign name. Without this, most letters of a paragraph decide.
void SetReadsFromRight(bool from_right);
bool ReadsFromRight();

// Where what follows lies, along a row: 1 to the right, -1 to the left.
inline float ReadingWay() { return ReadsFromRight() ? -1.0f : 1.0f; }

}  // namespace game
