#pragma once

#include "engine/ui/sprite.h"

namespace game {

// How far the interface keeps away from the edges of a screen with a cut-out. It lives on the program's
// lasting node, and is there before the screens are.
class SafeAreaCtrl : public Component {
 public:
  static int safeValue() { return safeValue_; }              // at the left and at the right
  static int safeBottomValue() { return safeBottomValue_; }  // below, where no device takes anything so far

  // Looks at the device again. What stands already stays where it is.
  static void Adjust();
  void OnWake() override { Adjust(); }

 private:
  static inline int safeValue_ = 0;
  static inline int safeBottomValue_ = 0;
};

// Moves an anchored widget away from an edge of the screen by what the cut-out needs there, or keeps one that
// is as wide as the screen within both.
class SafeAreaAnchor : public Component {
 public:
  enum class Side { Left, Right, Bottom, Within };
  Field<Side> side{"side", Side::Left};

  void OnWake() override;
};
template <>
struct EnumNames<SafeAreaAnchor::Side> {
  static constexpr std::pair<std::string_view, SafeAreaAnchor::Side> kAll[] = {
      {"left", SafeAreaAnchor::Side::Left},
      {"right", SafeAreaAnchor::Side::Right},
      {"bottom", SafeAreaAnchor::Side::Bottom},
      {"within", SafeAreaAnchor::Side::Within}};
};

// Dark bars over what the interface leaves free.
class UISafeAreaPanel : public Component {
 public:
  Field<Node> showObj{"showObj"};
  Field<Node> anchorObj{"anchorObj"};  // as large as the screen
  Field<UISprite> left{"left"};
  Field<UISprite> right{"right"};
  Field<UISprite> bottom{"bottom"};

  static void ShowSafeArea(bool isShow);
  void OnWake() override { instance_ = this; }

 private:
  void Cover(UIWidget& bar, Edge from_left, Edge to_right, Edge from_bottom, Edge to_top);

  static inline Ref<UISafeAreaPanel> instance_;
};

}  // namespace game
