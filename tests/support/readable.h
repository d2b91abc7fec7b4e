#pragma once

#include <gmock/gmock.h>

#include <utility>

#include "engine/draw/screen.h"
#include "engine/ui/dump.h"
#include "engine/ui/label.h"
#include "support/running_game.h"

namespace game {

// That so many labels called `name` below `around` have letters that can be read on a phone, a tablet and a
// long phone.
inline void ExpectReadable(RunningGame& game, std::string_view around, std::string_view name, size_t count) {
  constexpr float kReadable = 15;  // pixels
  for (const auto& [width, height] : {std::pair(1280, 720), {1024, 768}, {1600, 720}}) {
    MainScreen().pixel_width = width;
    MainScreen().pixel_height = height;
    game.Settle();
    const auto labels = ShownNodes(Join(around, "/", name));
    EXPECT_THAT(labels, testing::SizeIs(count));
    for (const Node* label : labels) {
      const float zoom = label->WorldScale().y / game.Find(around).WorldScale().y;
      const float size = label->GetComponent<UILabel>()->Layout().FontSize();
      EXPECT_GE(size * zoom * MainScreen().PixelsPerUnit(), kReadable) << label->Path() << " at " << width;
    }
  }
}

}  // namespace game
