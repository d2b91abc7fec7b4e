#pragma once

namespace game {

class Node;
class Template;

// A copy of a layout that is no panel, beside the global panels. It stays until it is destroyed.
Node& AddToGlobalRoot(const Template& layout);

}  // namespace game
