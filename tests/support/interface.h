#pragma once

#include <string_view>

#include "engine/draw/font.h"
#include "engine/draw/image.h"
#include "engine/draw/screen.h"
#include "engine/draw/texture.h"
#include "engine/input.h"
#include "engine/pointer.h"
#include "engine/scene/world.h"
#include "engine/ui/root.h"
#include "engine/ui/system.h"
#include "engine/ui/widget.h"

namespace game {

// A fresh interface on a screen of 1280 x 720, with a clock that is stepped by hand. Points count from the
// middle of the screen, as the positions of the widgets do.
struct Interface {
  Interface() {
    MainScreen() = Screen();
    MainScreen().pixel_width = 1280;
    MainScreen().pixel_height = 720;
  }

  void Frame(double seconds = 1.0 / 32) { world.Frame(seconds); }
  void Frames(int count, double seconds = 1.0 / 32) {
    while (count-- > 0) Frame(seconds);
  }

  Node& NewNode(std::string_view name, Node* parent = nullptr, Vec3 position = {}) {
    Node& node = world.NewNode(name, parent ? parent : &root.node());
    node.SetPosition(position);
    return node;
  }
  template <class T>
  T& Add(std::string_view name, Node* parent = nullptr, Vec3 position = {}) {
    return NewNode(name, parent, position).AddComponent<T>();
  }

  static Vec2 OnScreen(Vec2 point) { return point + MainScreen().Size() / 2; }
  void Down(Vec2 point, int32_t id = 0) { input.Down(id, OnScreen(point)); }
  void Move(Vec2 point, int32_t id = 0) { input.Move(id, OnScreen(point)); }
  void Up(Vec2 point, int32_t id = 0) { input.Up(id, OnScreen(point)); }
  void Tap(Vec2 point, int32_t id = 0) {
    Down(point, id);
    Up(point, id);
    Frame();
  }
  // Until a finger is taken to mean what is there now.
  void Rest() { Frames(15); }

  // Every letter is 10 wide, every line 20 high at a font size of 20.
  Texture letter{Image(10, 20, {255, 255, 255})};
  Font font{&letter, {{U"", {0, 0, 10, 20}, {}, 10}}, 20, 20};

  World world;
  Input input{world};
  PointerEvents events{world, input};
  UISystem ui{world};
  UIRoot& root = UIRoot::Make(world);
};

}  // namespace game
