#pragma once

#include <cstdint>
#include <string_view>

#include "core/registered.h"
#include "engine/base/ref.h"

namespace game {

enum class EItemType : int32_t;
class Node;

// The panel that a tap on a thing of this kind opens, where there is more to tell than the short tip has:
//
//   const Registered<ItemCard> kArtifactCard{{EItemType::Artifact, OpenArtifactCard}};
struct ItemCard {
  EItemType kind;
  // `args` is what the thing's owner has made of it, and `at` the tapped control. False if the tip will do.
  bool (*open)(int32_t id, std::string_view args, const Ref<Node>& at);
};

}  // namespace game
