#include <gmock/gmock.h>

#include "engine/ui/button.h"
#include "engine/ui/sprite.h"
#include "support/interface.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class UIPanelTest : public testing::Test, protected Interface {
 protected:
  UIPanelTest() {
    for (const char* name : {"one", "two"}) {
      textures.push_back(std::make_unique<Texture>(Image(8, 8, {255, 255, 255})));
      textures.back()->SetName(name);
    }
  }
  UITexture& Picture(const char* name, size_t texture = 0, Node* parent = nullptr, Vec2 size = {100, 100}) {
    auto& picture = Add<UITexture>(name, parent);
    picture.SetTexture(textures[texture].get());
    picture.SetSize(size);
    return picture;
  }
  // Names of the textures in drawing order, one for each draw call.
  std::vector<std::string> Drawn() {
    std::vector<std::string> names;
    for (const UIPanel* panel : ui.Panels()) {
      for (const auto& call : panel->DrawCalls()) names.push_back(call->texture->Name());
    }
    return names;
  }

  std::vector<std::unique_ptr<Texture>> textures;
};

TEST_F(UIPanelTest, NeighboursOfOneTextureShareADrawCall) {
  Picture("a");
  Picture("b");
  UITexture& c = Picture("c", 1);
  Picture("d", 1);
  Frame();
  EXPECT_THAT(Drawn(), ElementsAre("one", "two"));
  c.SetDepth(-1);
  Frame();
  EXPECT_THAT(Drawn(), ElementsAre("two", "one", "two"));
  c.SetAlpha(0);
  Frame();
  EXPECT_THAT(Drawn(), ElementsAre("one", "two"));
}

}  // namespace
}  // namespace game
