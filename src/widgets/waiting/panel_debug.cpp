/*
 * Logs which atlas, texture or font the widgets below a node draw with. OnEnable calls Report once
 * per kind of widget and gives it a small function that describes one widget; Report joins the
 * lines and logs them as a single entry.
 */
#include "engine/draw/texture.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"

namespace game {
namespace {

// A development aid: logs what the widgets below it draw with, each time it is enabled.
class UIPanelDebug : public Component {
 public:
  void OnEnable() override {
    Report<UISprite>("sprites", [](const UISprite& sprite) {
      return Join(sprite.GetAtlas() ? sprite.GetAtlas()->Name() : "shared", "\t", sprite.SpriteName());
    });
    Report<UITexture>("textures", [](const UITexture& texture) {
      return texture.MainTexture() ? Join(texture.MainTexture()->Name()) : " mainTexture is null ";
    });
    Report<UILabel>("fonts", [](const UILabel& label) {
      return label.GetFont() ? Join(label.GetFont()->Name()) : " font is null ";
    });
  }

 private:
  // `describe` is a plain function pointer, so the lambdas given to it can't capture anything.
  template <class Widget>
  void Report(std::string_view heading, std::string (*describe)(const Widget&)) {
    std::string lines;
    // Inactive widgets are listed too.
    for (const Widget* widget : node().GetComponentsInChildren<Widget>(Inactive::Include)) {
      lines += Join(widget->node().Name(), "\t", describe(*widget), "\n");
    }
    LogInfo(node().Name(), " ", heading, ":\n", lines);
  }
};

const ComponentClass<UIPanelDebug> kPanelDebugClass;

}  // namespace
}  // namespace game
