#pragma once

#include <string>
#include <vector>

namespace game {

class Node;

// What is wrong with the pictures that are shown at or below a node, one line each: they are drawn in other
// proportions than their own, or larger than their pixels allow. Frames, strips of scenery and glows are made
// to be stretched.
std::vector<std::string> PictureFaults(const Node& root);

}  // namespace game
