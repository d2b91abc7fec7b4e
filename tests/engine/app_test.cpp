/*
 * Runs the whole program through RunApp with a headless command line and checks what comes out:
 * the exit code, the input a frame sees, the saved preferences, the memory asked for and the time
 * taken. Run places a Script in the new world, and its steps are called one per update. A step
 * pushes SDL events and the step after it reads what Input made of them, because events pushed
 * during an update are seen in the next one. Steps write into locals of the test by reference, and
 * most checks follow once RunApp has returned.
 */
#include "engine/app.h"

#include <SDL.h>
#include <gmock/gmock.h>
#include <unistd.h>

#include "engine/accelerometer.h"
#include "engine/app_events.h"
#include "engine/clock.h"
#include "engine/draw/renderer.h"
#include "engine/draw/screen.h"
#include "engine/http.h"
#include "engine/input.h"
#include "engine/preferences.h"
#include "engine/scene/world.h"
#include "support/allocations.h"

namespace game {
namespace {

using testing::ElementsAre;

// Runs a step in each frame.
class Script : public Component {
 public:
  void OnUpdate() override {
    // The index moves on before the step is called. Frames beyond the last step do nothing, so a
    // run may have more frames than steps.
    if (next_ < steps.size()) steps[next_++]();
  }
  void OnDestroy() override {
    // An empty std::function throws when it is called, and most scripts set no end.
    if (at_end) at_end();
  }
  std::vector<std::function<void()>> steps;
  std::function<void()> at_end;

 private:
  size_t next_ = 0;
};

class AppTest : public testing::Test {
 protected:
  // Stays to the end: a graphics driver that is unloaded in between looks like a leak.
  static void SetUpTestSuite() {
    // SDL counts these initialisations, so this extra one keeps video up when a run gives back its
    // own.
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    Renderer::PrepareWindow();
    SDL_GL_LoadLibrary(nullptr);
  }
  ~AppTest() override { std::filesystem::remove_all(folder); }
  // Returns the exit code of RunApp. The callback start fills the Script before its first update;
  // with a wrong command line it is not called at all.
  int Run(std::vector<std::string> args, std::function<void(Script&)> start) {
    args.insert(args.begin(), {"game", "--headless", "--data", folder});
    // The pointers are taken after the insertion above, which moves the strings and would leave
    // earlier pointers dangling. The strings belong to args and live until RunApp has returned.
    std::vector<char*> pointers;
    for (std::string& arg : args) pointers.push_back(arg.data());
    const auto begin = [start] { start(World::Current().NewNode().AddComponent<Script>()); };
    return RunApp(static_cast<int>(pointers.size()), pointers.data(), {"test", {}, begin});
  }
  // The process id keeps test programs that run side by side apart. Tests of one process share the
  // name, so the destructor empties the place for the next one.
  const std::string folder = std::filesystem::temp_directory_path() / Join("app_test_", getpid());
};

// SDL gives finger positions as fractions of the window, so 0.5 and 0.5 is its middle whatever its
// size.
SDL_Event Finger(uint32_t type, float x, float y) {
  SDL_Event event = {};
  event.type = type;
  event.tfinger.fingerId = 77;
  event.tfinger.x = x;
  event.tfinger.y = y;
  return event;
}

// The modifiers stay zero; a test that needs them sets them on the returned event.
SDL_Event KeyEvent(SDL_Keycode code, bool repeat) {
  SDL_Event event = {};
  event.type = SDL_KEYDOWN;
  event.key.keysym.sym = code;
  event.key.repeat = repeat;
  return event;
}

// The logical screen is 720 high, so 1080 pixels give a scale of 1.5. The middle of the window,
// pixel 1170 and 540, becomes 780 and 360, and a movement of 150 pixels becomes 100.
TEST_F(AppTest, TouchesAreCountedOnTheLogicalScreen) {
  // SDL copies the event into its queue, so the address of a parameter is enough.
  const auto push = [](SDL_Event event) { SDL_PushEvent(&event); };
  Vec2 position, delta;
  std::string typed;
  std::vector<bool> escape;
  EXPECT_EQ(Run({"--fast", "--frames", "6", "--size", "2340x1080"},
                [&](Script& script) {
                  script.steps = {[&] {
                                    push(Finger(SDL_FINGERDOWN, 0.5f, 0.5f));
                                    push(KeyEvent(SDLK_ESCAPE, false));
                                    push(KeyEvent(SDLK_BACKSPACE, false));
                                  },
                                  [&] {
                                    const Input& input = Input::Current();
                                    // Guards the index below. A failed ASSERT leaves just this
                                    // step, and the run goes on.
                                    ASSERT_EQ(input.Fingers().size(), 1u);
                                    // Input numbers fingers itself, from 0, and does not hand on
                                    // the 77 of SDL.
                                    EXPECT_EQ(input.Fingers()[0].id, 0);
                                    position = input.Fingers()[0].position;
                                    escape.push_back(input.Pressed(Key::Escape));
                                    typed = input.Typed();
                                    push(Finger(SDL_FINGERMOTION, 0.5f + 150 / 2340.0f, 0.5f));
                                    // A repeat of a held key is no new press, so the next step
                                    // must find Pressed false.
                                    push(KeyEvent(SDLK_ESCAPE, true));
                                  },
                                  [&] {
                                    delta = Input::Current().Fingers()[0].delta;
                                    escape.push_back(Input::Current().Pressed(Key::Escape));
                                  }};
                }),
            0);
  EXPECT_EQ(position, Vec2(780, 360));
  EXPECT_NEAR(delta.x, 100, 0.01f);
  EXPECT_EQ(typed, "\b");
  EXPECT_THAT(escape, ElementsAre(true, false));
}

// The shown part keeps a ratio of width to height between 1.25 and 2.4. A window of 1000x1400 is
// too tall and shows 1000 / 1.25 = 800 rows; one of 1000x250 is too wide and shows 250 * 2.4 = 600
// columns. The other two lie within the limits and are filled.
TEST_F(AppTest, AWindowOfAnUnusualShapeShowsTheScreenInItsMiddle) {
  for (const auto& [size, shown] : {std::pair("1000x1400", Vec2(1000, 800)),
                                    {"1000x250", {600, 250}},
                                    {"1280x1024", {1280, 1024}},
                                    {"1720x720", {1720, 720}}}) {
    Vec2 screen, middle;
    EXPECT_EQ(Run({"--fast", "--frames", "4", "--size", size},
                  [&](Script& script) {
                    script.steps = {[] {
                                      SDL_Event event = Finger(SDL_FINGERDOWN, 0.5f, 0.5f);
                                      SDL_PushEvent(&event);
                                    },
                                    [&] {
                                      screen = {static_cast<float>(MainScreen().pixel_width),
                                                static_cast<float>(MainScreen().pixel_height)};
                                      middle = Input::Current().Fingers()[0].position;
                                    }};
                  }),
              0);
    EXPECT_EQ(screen, shown) << size;
    // MainScreen still holds the values of the run that has just ended. A touch in the middle of
    // the window must land in the middle of the logical screen, so the bars at the sides have to
    // be subtracted.
    EXPECT_LT((middle - MainScreen().Size() / 2).Length(), 0.01f) << size;
  }
}

// The keyboard may write no Latin letters, and the next key may be down before the frame begins.
TEST_F(AppTest, ALetterOfAShortcutIsNoText) {
  const auto key = [](SDL_Keycode code, uint16_t modifiers) {
    SDL_Event event = KeyEvent(code, false);
    event.key.keysym.mod = modifiers;
    SDL_PushEvent(&event);
  };
  const auto write = [](const char* text) {
    SDL_Event event = {.type = SDL_TEXTINPUT};
    SDL_strlcpy(event.text.text, text, sizeof(event.text.text));
    SDL_PushEvent(&event);
  };
  std::string typed;
  EXPECT_EQ(Run({"--fast", "--frames", "4"},
                [&](Script& script) {
                  // The b comes before Control goes down and must stay; the second letter comes
                  // while it is held and must go. At the end the global state says Control is
                  // down, so asking it in the next frame would wrongly drop the b too. The
                  // modifiers have to be taken from the key events in their order.
                  script.steps = {[&] {
                                    key(SDLK_b, 0);
                                    write("b");
                                    key(SDLK_LCTRL, KMOD_LCTRL);
                                    key(0x444, KMOD_LCTRL);
                                    write("\u0444");
                                    SDL_SetModState(KMOD_LCTRL);
                                  },
                                  [&] {
                                    typed = Input::Current().Typed();
                                    // The modifier state belongs to SDL and not to the run, so it
                                    // would reach later tests.
                                    SDL_SetModState(KMOD_NONE);
                                  }};
                }),
            0);
  EXPECT_EQ(typed, "b");
}

TEST_F(AppTest, ALongCompositionArrivesWhole) {
  const std::string sentence(100, 'a');
  std::string composing;
  EXPECT_EQ(Run({"--fast", "--frames", "4"},
                [&](Script& script) {
                  script.steps = {[&] {
                                    SDL_Event event = {};
                                    event.type = SDL_TEXTEDITING_EXT;
                                    // The receiver of this event frees the text with SDL_free, so
                                    // it needs a copy made by SDL. A hundred letters do not fit
                                    // the fixed array of the plain editing event.
                                    event.editExt.text = SDL_strdup(sentence.c_str());
                                    SDL_PushEvent(&event);
                                  },
                                  [&] { composing = Input::Current().Composing(); }};
                }),
            0);
  EXPECT_EQ(composing, sentence);
  // SDL sends the extended event just when this hint is set, so the program has to set it itself.
  EXPECT_TRUE(SDL_GetHintBoolean(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, SDL_FALSE));
}

TEST_F(AppTest, MovementsOfTheDeviceAreFeltWhileSomebodyWantsThem) {
  std::optional<Accelerometer> accelerometer;
  std::optional<Vec3> before, after;
  const auto move = [] {
    SDL_Event event = {};
    event.type = SDL_SENSORUPDATE;
    // SDL reports metres per second squared and the reading is in multiples of gravity, hence the
    // 2 expected below.
    event.sensor.data[0] = 2 * SDL_STANDARD_GRAVITY;
    SDL_PushEvent(&event);
  };
  EXPECT_EQ(Run({"--fast", "--frames", "6"},
                [&](Script& script) {
                  // The first movement comes before there is an accelerometer and must leave no
                  // trace: the reading in the third step is still empty. The movement pushed there
                  // arrives in the fourth.
                  script.steps = {move, [&] { accelerometer.emplace(); },
                                  [&] {
                                    before = accelerometer->Reading();
                                    move();
                                  },
                                  [&] { after = accelerometer->Reading(); }};
                  // The optional lives in the test and would outlast the run, so it is emptied
                  // while the scene is being destroyed.
                  script.at_end = [&] { accelerometer.reset(); };
                }),
            0);
  EXPECT_EQ(before, std::nullopt);
  EXPECT_EQ(after, Vec3(2, 0, 0));
}

TEST_F(AppTest, F11AndAltEnterFillTheScreenAndGiveItBack) {
  std::vector<bool> full;
  const auto press = [&](SDL_Keycode code, uint16_t modifiers) {
    // The code and the modifiers are copied, since they are parameters of a call that has returned
    // when the step runs.
    return [&full, code, modifiers] {
      // Noted before the press of the same step, so each entry shows what the step before did: a
      // window at first, full after F11, a window again after Alt and Enter.
      full.push_back(SDL_GetWindowFlags(SDL_GL_GetCurrentWindow()) & SDL_WINDOW_FULLSCREEN);
      SDL_Event event = KeyEvent(code, false);
      event.key.keysym.mod = modifiers;
      SDL_PushEvent(&event);
    };
  };
  EXPECT_EQ(Run({"--fast", "--frames", "5"},
                [&](Script& script) {
                  script.steps = {press(SDLK_F11, 0), press(SDLK_RETURN, KMOD_LALT), press(SDLK_RETURN, 0)};
                }),
            0);
  EXPECT_THAT(full, ElementsAre(false, true, false));
}

TEST_F(AppTest, WhoQuitsGetsOneMoreFrameAndSavesEverything) {
  std::vector<std::string> log;
  // Without --frames the run has no set length and ends through Quit.
  EXPECT_EQ(Run({"--fast"},
                [&](Script& script) {
                  AppEvents::Current().quitting.Add([&] { log.push_back("quitting"); });
                  script.steps = {[] { App::Current().Quit(); },
                                  [&] {
                                    log.push_back("last frame");
                                    Preferences::Current().SetInt("a", 1);
                                  }};
                  script.at_end = [&] {
                    log.push_back("destroyed");
                    Preferences::Current().SetInt("b", 2);  // services outlive the scene
                  };
                }),
            0);
  EXPECT_THAT(log, ElementsAre("last frame", "quitting", "destroyed"));
  AppEvents events;
  // A second Preferences on the same folder reads what the run has written, including the value
  // set during destruction.
  const Preferences later(folder, events);
  EXPECT_EQ(later.GetInt("a"), 1);
  EXPECT_EQ(later.GetInt("b"), 2);
}

TEST_F(AppTest, ASteadyFrameAsksForNoMemory) {
  size_t before = 0, after = 0;
  const auto move = [](int i) { Input::Current().Move(kLeftButton, {static_cast<float>(i), 10}); };
  EXPECT_EQ(Run({"--fast", "--frames", "60"},
                [&](Script& script) {
                  // The steps are all stored before the first frame, so the list does not grow
                  // while memory is counted.
                  for (int i = 0; i < 50; ++i) script.steps.push_back([=] { move(i); });
                  // The first twenty frames may fill caches and buffers. Between the two counts
                  // lie the 28 movements of steps 21 to 48, and none of them may allocate.
                  script.steps[20] = [&] { before = Allocations(); };
                  script.steps[49] = [&] { after = Allocations(); };
                }),
            0);
  EXPECT_EQ(after - before, 0u);
}

TEST_F(AppTest, TheFrameRateIsHeld) {
  const double begin = DeviceSeconds();
  // Runs without --fast, so the frames wait for real time. Twelve frames have eleven gaps between
  // them, at least 11 / 60 = 0.183 s. There is no upper limit, as a busy machine may be slower.
  EXPECT_EQ(Run({"--frames", "12"},
                [](Script& script) { script.steps = {[] { App::Current().SetFrameRate(60); }}; }),
            0);
  EXPECT_GE(DeviceSeconds() - begin, 11 / 60.0);
}

// A missing value, a word for a number, an unknown option and an empty size all give 2, while
// asking for help is no error and gives 0. In no case may the scene begin.
TEST_F(AppTest, AWrongOptionEndsTheProgramAtOnce) {
  const auto fail = [](Script&) { ADD_FAILURE() << "it started"; };
  EXPECT_EQ(Run({"--frames"}, fail), 2);
  EXPECT_EQ(Run({"--frames", "many"}, fail), 2);
  EXPECT_EQ(Run({"--unknown"}, fail), 2);
  EXPECT_EQ(Run({"--size", "0x0"}, fail), 2);
  EXPECT_EQ(Run({"--help"}, fail), 0);
}

}  // namespace
}  // namespace game
