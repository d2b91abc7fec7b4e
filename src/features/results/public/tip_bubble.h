#pragma once

#include <string_view>

namespace game {
class Node;
}

namespace game::results {

// Writes the text into the speech bubble's label and moves the bubble to "x|y". An empty key hides it.
void ShowBubble(Node& bubble, std::string_view key, std::string_view place);

}  // namespace game::results
