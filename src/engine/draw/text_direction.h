#pragma once

namespace game {

// For an interface in a script that is read from the right: each of its sentences is, even if it begins with
// a foreign name. Without this, most letters of a paragraph decide.
void SetReadsFromRight(bool from_right);
bool ReadsFromRight();

}  // namespace game
