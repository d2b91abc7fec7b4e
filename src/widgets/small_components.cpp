#include "engine/app.h"
#include "engine/draw/text_direction.h"
#include "engine/format.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "engine/ui/panel.h"
#include "engine/ui/sprite.h"
#include "engine/ui/toggle.h"
#include "framework/prefs/player_prefer_entries.h"
#include "widgets/pictures/skin_ctrl.h"

// Components that only layouts name.
namespace game {
namespace {

// Keeps the choice of a checkbox for the role, also beyond the login.
class KeptChoice : public Component {
 public:
  void OnWake() override { Toggle().onChange.Add(this, &KeptChoice::Keep); }
  void OnEnable() override { Toggle().SetValue(Choice().Get(), false); }

 private:
  UIToggle& Toggle() { return *node().GetComponent<UIToggle>(); }
  PlayerPreferEntries::Bool Choice() const { return PlayerPreferEntries::Bool(std::string_view(keptAs)); }
  void Keep() { Choice().Set(Toggle().Value()); }

  Field<std::string> keptAs{"keptAs"};
};

// Points to what follows: to the left where rows begin at the right.
class ReadingArrow : public Component {
 public:
  void OnEnable() override {
    node().GetComponent<UISprite>()->SetSprite(ReadsFromRight() ? "marks/glyph_back" : "marks/glyph_next");
  }
};

const ComponentClass<KeptChoice> kKeptChoiceClass;
const ComponentClass<ReadingArrow> kReadingArrowClass;

}  // namespace
}  // namespace game
