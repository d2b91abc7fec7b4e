#include "engine/draw/text_direction.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "engine/ui/panel.h"
#include "engine/ui/sprite.h"
#include "engine/ui/toggle.h"
#include "framework/prefs/player_prefer_entries.h"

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

// Points to what follows or to what came before, as its layout says, also where rows begin at the right.
class ReadingArrow : public Component {
 public:
  void OnWake() override { onwards_ = Picture().SpriteName() == kRight; }
  void OnEnable() override { Picture().SetSprite(onwards_ != ReadsFromRight() ? kRight : kLeft); }

 private:
  static constexpr std::string_view kLeft = "marks/glyph_back", kRight = "marks/glyph_next";

  UISprite& Picture() { return *node().GetComponent<UISprite>(); }

  bool onwards_ = false;
};

// Turns what isn't in a row with the rows around it, such as lines that lead from one thing to the next, or
// stars that are earned one after the other.
class ReadingMirror : public Component {
 public:
  void OnEnable() override { node().SetScale({ReadingWay(), 1, 1}); }
};

// Keeps something loose on the side of its row on which the thing stands that it belongs to.
class ReadingSide : public Component {
 public:
  void OnWake() override { place_ = node().Position(); }
  void OnEnable() override { node().SetPosition(place_ * Vec3(ReadingWay(), 1, 1)); }

 private:
  Vec3 place_;
};

const ComponentClass<KeptChoice> kKeptChoiceClass;
const ComponentClass<ReadingArrow> kReadingArrowClass;
const ComponentClass<ReadingMirror> kReadingMirrorClass;
const ComponentClass<ReadingSide> kReadingSideClass;

}  // namespace
}  // namespace game
