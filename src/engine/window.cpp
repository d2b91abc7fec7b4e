/*
 * Opens the program's window through SDL and turns what SDL reports into calls on the input and
 * the app's events. Poll() empties the event queue into Take(), which sorts by type and leaves
 * window changes, touches and keys to methods of their own. Places of mouse and finger go through
 * Point(), which relies on the surround that FitScreen() fits, at construction and after a change
 * of size. The paused state, set by the background and by minimising, decides whether Poll()
 * returns or waits.
 */
#include "engine/window.h"

#include <SDL.h>

#include <algorithm>
#include <cstdlib>
#include <string_view>

#include "engine/accelerometer.h"
#include "engine/base/error.h"
#include "engine/draw/renderer.h"
#include "engine/draw/screen.h"
#include "engine/draw/surround.h"

namespace game {
namespace {

// Take() has already dropped the side buttons, whose numbers lie above SDL_BUTTON_RIGHT, so what
// is neither left nor right here is the middle one.
int32_t ButtonId(uint8_t button) {
  return button == SDL_BUTTON_LEFT ? kLeftButton : button == SDL_BUTTON_RIGHT ? kRightButton : kMiddleButton;
}

struct KeyMeaning {
  SDL_Keycode code;
  Key key;
  // Compared exactly on a press: C without Ctrl is no Copy, and Ctrl with an arrow matches no
  // entry.
  bool with_control = false;
};
constexpr KeyMeaning kKeyMeanings[] = {
    {SDLK_ESCAPE, Key::Escape},     {SDLK_AC_BACK, Key::Escape}, {SDLK_LEFT, Key::Left},
    {SDLK_RIGHT, Key::Right},       {SDLK_UP, Key::Up},          {SDLK_DOWN, Key::Down},
    {SDLK_HOME, Key::Home},         {SDLK_END, Key::End},        {SDLK_TAB, Key::Tab},
    {SDLK_c, Key::Copy, true},      {SDLK_x, Key::Cut, true},    {SDLK_v, Key::Paste, true},
    {SDLK_a, Key::SelectAll, true},
};

// With AltGr, which some systems report as both, they are letters.
bool IsShortcut(int modifiers) { return modifiers & (KMOD_CTRL | KMOD_GUI) && !(modifiers & KMOD_ALT); }

// Where a keyboard writes no Latin letters, shortcuts lie on the keys that have them elsewhere.
SDL_Keycode LatinKey(const SDL_Keysym& key) {
  // Keys without a character, such as arrows, carry SDLK_SCANCODE_MASK in their code and must pass
  // unchanged. The Cyrillic letter 0x441 on the C key does not carry it, and its scancode, two
  // after SDL_SCANCODE_A, gives 'a' + 2, which is 'c'.
  const bool writes_others = key.sym > 0x7f && !(key.sym & SDLK_SCANCODE_MASK);
  const bool is_letter = key.scancode >= SDL_SCANCODE_A && key.scancode <= SDL_SCANCODE_Z;
  return writes_others && is_letter ? 'a' + (key.scancode - SDL_SCANCODE_A) : key.sym;
}

// For example 2 where a window 800 points wide has 1600 pixels. The lower bound of 1 prevents a
// division by zero.
float PixelsPerPoint(SDL_Window* window) {
  int points = 0, pixels = 0;
  SDL_GetWindowSize(window, &points, nullptr);
  SDL_GL_GetDrawableSize(window, &pixels, nullptr);
  return static_cast<float>(pixels) / static_cast<float>(std::max(1, points));
}

// The sensor's axes stay with the upright device, ours with the screen.
Vec3 Acceleration(const float* sensed) {
  // SDL reports metres per second squared; the division makes it multiples of gravity.
  const Vec3 upright = Vec3(sensed[0], sensed[1], sensed[2]) / SDL_STANDARD_GRAVITY;
  switch (SDL_GetDisplayOrientation(0)) {
    // A reading of (0, 1, 0) becomes (-1, 0, 0) here and (1, 0, 0) in the flipped case.
    case SDL_ORIENTATION_LANDSCAPE: return {-upright.y, upright.x, upright.z};
    case SDL_ORIENTATION_LANDSCAPE_FLIPPED: return {upright.y, -upright.x, upright.z};
    default: return upright;
  }
}

}  // namespace

Window::Window(const std::string& title, int width, int height, bool hidden, AppEvents& events, Input& input)
    : events_(events), input_(input) {
  // SDL reads the driver hint while the video subsystem starts, so it has to be set before.
  if (hidden) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
  SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");
  // Otherwise a finger would arrive twice, as a touch and as a mouse, and Take() handles both.
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
  SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");  // the click that brings the window up is a click
  SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");               // what an input method proposes
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
  if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) throw GameError(Join("no window: ", SDL_GetError()));
  // Without a display SDL chooses a driver that nobody sees.
  const bool is_seen = std::string_view(SDL_GetCurrentVideoDriver()) != "offscreen";
  // Someone who sets SDL_VIDEODRIVER has chosen the driver, so then an unseen one is accepted.
  if (!hidden && !is_seen && !std::getenv("SDL_VIDEODRIVER")) {
    // The destructor doesn't run for a constructor that throws, so the subsystem is given back
    // here.
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    throw GameError("no window: there is no display");
  }
  const uint32_t flags = Renderer::PrepareWindow() | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
  window_ =
      SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height, flags);
  if (!window_) throw GameError(Join("no window: ", SDL_GetError()));
  if (!hidden) SDL_SetWindowMinimumSize(window_, 480, 270);
  // On desktops SDL begins with text input switched on. FollowTextPlace() acts on changes alone
  // and starts from no place, so the two have to agree from the beginning.
  SDL_StopTextInput();
  FitScreen();
}

Window::~Window() {
  SDL_DestroyWindow(window_);
  SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

// The first loop takes what is there without waiting. If the program is paused after it, the
// second sleeps until an event lifts the pause or asks to close, so the caller's frames stand
// still meanwhile.
void Window::Poll() {
  FollowTextPlace();
  SDL_Event event;
  while (SDL_PollEvent(&event)) Take(event);
  while (paused_ && !close_asked_ && SDL_WaitEvent(&event)) Take(event);
}

void Window::Take(const SDL_Event& event) {
  switch (event.type) {
    case SDL_QUIT: close_asked_ = true; break;
    case SDL_APP_DIDENTERBACKGROUND: SetPaused(true); break;
    case SDL_APP_DIDENTERFOREGROUND:
      // The renderer hears of the lost context before the listeners of the paused event go on.
      if (Renderer::Exists()) Renderer::Current().ContextLost();
      SetPaused(false);
      break;
    case SDL_WINDOWEVENT: TakeChange(event.window); break;
    case SDL_MOUSEMOTION:
      // Motion carries the left button's id whichever button is held, and also while none is.
      input_.Move(kLeftButton, Point(static_cast<float>(event.motion.x), static_cast<float>(event.motion.y)));
      break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: {
      if (event.button.button > SDL_BUTTON_RIGHT) break;  // side buttons
      const Vec2 point = Point(static_cast<float>(event.button.x), static_cast<float>(event.button.y));
      const int32_t id = ButtonId(event.button.button);
      event.type == SDL_MOUSEBUTTONDOWN ? input_.Down(id, point) : input_.Up(id, point);
      break;
    }
    case SDL_MOUSEWHEEL: input_.Turn(event.wheel.preciseY); break;
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP: TakeTouch(event.tfinger); break;
    case SDL_KEYDOWN:
    case SDL_KEYUP: TakeKey(event); break;
    case SDL_TEXTINPUT:  // an input method that is switched off by a shortcut gives what it still shows
      // Text events carry no modifiers, so those of the last key count. Without this check a
      // shortcut could also type its letter.
      if (!IsShortcut(modifiers_) || !input_.Composing().empty()) input_.Type(event.text.text);
      break;
    case SDL_TEXTEDITING: input_.Compose(event.edit.text); break;
    case SDL_TEXTEDITING_EXT:  // a long one
      input_.Compose(event.editExt.text);
      // SDL leaves the long text to the receiver, who has to free it after its last use.
      SDL_free(event.editExt.text);
      break;
    case SDL_AUDIODEVICEADDED:
    case SDL_AUDIODEVICEREMOVED:
      // Microphones come as the same events and are of no interest here.
      if (!event.adevice.iscapture) events_.speakersChanged();
      break;
    case SDL_SENSORUPDATE:
      if (Accelerometer::Exists()) Accelerometer::Current().Report(Acceleration(event.sensor.data));
      break;
  }
}

void Window::TakeChange(const SDL_WindowEvent& change) {
  if (change.windowID != SDL_GetWindowID(window_)) return;  // one that nobody sees
  switch (change.event) {
    case SDL_WINDOWEVENT_CLOSE: close_asked_ = true; break;
    case SDL_WINDOWEVENT_SHOWN: SetPaused(false); break;  // some desktops tell no more of one that comes back
    case SDL_WINDOWEVENT_SIZE_CHANGED: FitScreen(); break;
    case SDL_WINDOWEVENT_MINIMIZED: SetPaused(true); break;
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_MAXIMIZED: SetPaused(false); break;
    case SDL_WINDOWEVENT_LEAVE: input_.Move(kLeftButton, {-1, -1}); break;  // hovers over nothing
    case SDL_WINDOWEVENT_FOCUS_GAINED: events_.focused(true); break;
    case SDL_WINDOWEVENT_FOCUS_LOST:
      // Releases that happen while another window has the focus may not arrive here, so what is
      // held down is given up now.
      input_.CancelAll();
      events_.focused(false);
      break;
  }
  // These may leave the window without a valid picture. After a change of size the switch has
  // already fitted the screen.
  constexpr int kUncovers[] = {SDL_WINDOWEVENT_SHOWN, SDL_WINDOWEVENT_EXPOSED, SDL_WINDOWEVENT_SIZE_CHANGED};
  if (Renderer::Exists() && std::ranges::count(kUncovers, change.event)) Renderer::Current().ShowAnew();
}

void Window::TakeTouch(const SDL_TouchFingerEvent& touch) {
  int width = 0, height = 0;
  SDL_GetWindowSize(window_, &width, &height);
  // SDL gives fingers as parts of the window: 0.5 in a window 960 wide is 480 points.
  const Vec2 point = Point(touch.x * static_cast<float>(width), touch.y * static_cast<float>(height));
  // A lifted finger gives up its number, but the call still returns it, so that Up() gets the same
  // id as Down().
  const int32_t id = Finger(touch.fingerId, touch.type == SDL_FINGERUP);
  if (touch.type == SDL_FINGERDOWN) input_.Down(id, point);
  if (touch.type == SDL_FINGERMOTION) input_.Move(id, point);
  if (touch.type == SDL_FINGERUP) input_.Up(id, point);
}

void Window::TakeKey(const SDL_Event& event) {
  modifiers_ = event.key.keysym.mod;
  const SDL_Keycode code = LatinKey(event.key.keysym);
  const bool down = event.type == SDL_KEYDOWN, control = IsShortcut(event.key.keysym.mod);
  // Handled before the table, and releases and repeats return as well, so the input learns nothing
  // of these keys.
  if (code == SDLK_F11 || (code == SDLK_RETURN && event.key.keysym.mod & KMOD_ALT)) {
    if (down && !event.key.repeat) ToggleFullScreen();
    return;
  }
  for (const KeyMeaning& meaning : kKeyMeanings) {
    // On a release Ctrl is not compared: whoever lets go of Ctrl before C must still get the
    // KeyUp().
    if (meaning.code != code || (down && meaning.with_control != control)) continue;
    if (!down) {
      input_.KeyUp(meaning.key);
    } else if (!event.key.repeat || meaning.key != Key::Escape) {  // held, it would close panel after panel
      input_.KeyDown(meaning.key);
    }
    return;
  }
  if (!down) return;
  // SDL sends no text events for these keys, so they are typed as control characters. Held down,
  // the first two go on erasing, while Enter counts once.
  if (code == SDLK_BACKSPACE) input_.Type("\b");
  if (code == SDLK_DELETE) input_.Type("\x7f");
  if ((code == SDLK_RETURN || code == SDLK_KP_ENTER) && !event.key.repeat) input_.Type("\n");
}

void Window::ToggleFullScreen() {
  // SDL_WINDOW_FULLSCREEN_DESKTOP contains this bit, so the test recognises the mode set below.
  const bool full = SDL_GetWindowFlags(window_) & SDL_WINDOW_FULLSCREEN;
  SDL_SetWindowFullscreen(window_, full ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
}

void Window::SetPaused(bool paused) {
  // Several events can report the same state, so listeners hear of changes alone.
  if (std::exchange(paused_, paused) != paused) events_.paused(paused);
}

void Window::FitScreen() {
  int width = 0, height = 0;
  SDL_GL_GetDrawableSize(window_, &width, &height);
  MainSurround().Fit(width, height);
}

Vec2 Window::Point(float x, float y) const {
  const Surround& around = MainSurround();
  const Vec2 corner = {static_cast<float>(around.left), static_cast<float>(around.below)};
  // Window points become pixels first, because the surround is measured in pixels. With 2 pixels
  // per point and 100 at the left, x = 300 becomes 600 - 100 = 500.
  return MainScreen().FromPixel(Vec2{x, y} * PixelsPerPoint(window_) - corner);
}

// The smallest free number, kept until the finger is lifted.
int32_t Window::Finger(int64_t id, bool lifted) {
  // If fingers A and B have 0 and 1 and A is lifted, the next one gets 0 while B keeps 1.
  auto found = std::find(fingers_.begin(), fingers_.end(), id);
  if (found == fingers_.end()) {
    found = std::find(fingers_.begin(), fingers_.end(), std::nullopt);
    // Growing may invalidate iterators, so the one that emplace() returns is used from here on.
    // The new entry is empty until the id is written.
    if (found == fingers_.end()) found = fingers_.emplace(found);
    *found = id;
  }
  if (lifted) found->reset();
  return static_cast<int32_t>(found - fingers_.begin());
}

void Window::FollowTextPlace() {
  const std::optional<Rect>& place = input_.TextPlace();
  if (place == text_place_) return;
  // Text input is switched when a place appears or vanishes. One that merely moves updates the
  // rectangle below.
  if (place.has_value() != text_place_.has_value()) place ? SDL_StartTextInput() : SDL_StopTextInput();
  text_place_ = place;
  if (!place) return;
  const Screen& screen = MainScreen();
  const Surround& around = MainSurround();
  // SDL wants points: 3 pixels per unit at 2 pixels per point make a scale of 1.5.
  const float points = 1 / PixelsPerPoint(window_), scale = screen.PixelsPerUnit() * points;
  // SDL counts downwards from the top, so y is the distance of the upper edge from the screen's
  // height.
  const SDL_Rect rect = {
      static_cast<int>(place->x * scale + static_cast<float>(around.left) * points),
      static_cast<int>((screen.height - place->Top()) * scale + static_cast<float>(around.below) * points),
      static_cast<int>(place->width * scale), static_cast<int>(place->height * scale)};
  SDL_SetTextInputRect(&rect);
}

}  // namespace game
