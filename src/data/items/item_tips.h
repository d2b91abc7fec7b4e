#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/ref.h"

namespace game {

enum class EItemType : int32_t;
class Node;
struct RewardData;

// A base of the panel with the short tip of an item.
class ItemTipScreen {
 public:
  virtual ~ItemTipScreen() = default;
  virtual void SetGrade(int32_t quality) = 0;
  virtual void SetContent(const std::string& title, const std::string& description, const Ref<Node>& at,
                          bool hover) = 0;
};

namespace MUtils {

// Opens the panel that describes a thing of this kind. `at` is the tapped control.
void ShowItemPoptips(int32_t itemType, int32_t itemId, const Ref<Node>& at, std::string_view args = "");
inline void ShowItemPoptips(EItemType kind, int32_t id, const Ref<Node>& at) {
  ShowItemPoptips(static_cast<int32_t>(kind), id, at);
}
void ShowItemPoptips(const Shared<RewardData>& rewardData, const Ref<Node>& at);
// The short tip, for press and hold.
void ShowItemHoverPoptips(int32_t itemType, int32_t itemId, const Ref<Node>& at);
// The same box with any title and text. One that hovers takes no touches.
void ShowTextTip(const std::string& title, const std::string& text, const Ref<Node>& at, bool hover = false);

// Opens the panel that shows where to get a thing.
void ShowItemSources(EItemType kind, int32_t id = 0);

}  // namespace MUtils
}  // namespace game
