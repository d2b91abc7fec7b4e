/*
 * Puts the text of a key into a bubble and moves it to a point written as two numbers with a bar
 * between them; an empty key only hides it.
 */
#include "features/results/public/tip_bubble.h"

#include "core/numbers.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "shell/texts.h"

// The speech bubble of the advice after a defeat.
namespace game::results {

void ShowBubble(Node& bubble, std::string_view key, std::string_view place) {
  bubble.SetActive(!key.empty());
  if (key.empty()) return;
  bubble.GetComponentInChildren<UILabel>(Inactive::Include)->SetText(TextOf(key));
  const std::vector<int32_t> point = MUtils::SplitToIntList(place, "|");
  // "120|-40" gives (120, -40, 0); fewer than two numbers give the origin.
  bubble.SetPosition(point.size() < 2 ? Vec3()
                                      : Vec3(static_cast<float>(point[0]), static_cast<float>(point[1]), 0));
}

}  // namespace game::results
