#include "engine/ui/dump.h"

#include <cmath>

#include "engine/ui/label.h"
#include "engine/ui/markup.h"
#include "engine/ui/sprite.h"
#include "engine/ui/system.h"

namespace game {

std::vector<VisibleWidget> VisibleWidgets() {
  std::vector<VisibleWidget> visible;
  if (!UISystem::Exists()) return visible;
  UISystem::Current().Refresh();
  for (UIPanel* panel : UISystem::Current().Panels()) {
    for (UIWidget* widget : panel->Widgets()) {
      const auto rect = UISystem::RectOnScreen(*widget);
      if (!widget->IsVisible() || !rect) continue;
      std::string text;
      if (const auto* label = dynamic_cast<UILabel*>(widget)) text = WithoutMarkup(label->Text());
      if (const auto* sprite = dynamic_cast<UISprite*>(widget)) text = sprite->SpriteName();
      visible.push_back({&widget->node(), widget->Class().Name(), text, *rect});
    }
  }
  return visible;
}

std::string DumpWidgets() {
  std::string lines;
  for (const VisibleWidget& widget : VisibleWidgets()) {
    const Rect& rect = widget.rect;
    lines += Join(widget.node->Path(), " ", widget.type, " \"", widget.text, "\" ", std::round(rect.x), ",",
                  std::round(rect.y), " ", std::round(rect.width), "x", std::round(rect.height), "\n");
  }
  return lines;
}

}  // namespace game
