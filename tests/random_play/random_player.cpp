/*
 * Plays the running game at random and collects what goes wrong. Play works in turns: Enter signs
 * a player in, Act makes one move at a time, ReturnToCity proves that there is a way out of
 * wherever that led, and CheckBelongings compares the stores across a new login. Note keeps the
 * latest steps, and Find files them under the text of a fault. EnterCity sets up network_, which
 * Trouble needs, so a login comes before any move.
 */
#include "random_play/random_player.h"

#include <malloc.h>

#include <algorithm>
#include <array>

#include "battle/view/battle_scene.h"
#include "data/login/game_servers.h"
#include "data/role/role_data_center.h"
#include "engine/draw/screen.h"
#include "engine/input.h"
#include "engine/pointer.h"
#include "engine/scene/box_collider.h"
#include "engine/scene/world.h"
#include "engine/ui/dump.h"
#include "engine/ui/input_field.h"
#include "enums/game_flow.h"
#include "framework/ui_context.h"
#include "panels/text_faults.h"
#include "random_play/belongings.h"
#include "shell/game_state.h"

namespace game {
namespace {

constexpr std::string_view kHugeNumber = "999999999999";  // that he types, and may see again
constexpr std::array<std::string_view, 8> kPlayers = {"keeper",  "veteran", "newcomer", "patron",
                                                      "trainer", "host",    "member",   "reveller"};
constexpr int64_t kTapsInARow = 60;  // before the player goes back to the city
constexpr size_t kTurnsInARow = 20;  // of one player
// Tries allowed on the way back before the place counts as a dead end.
constexpr int kTapsToTheCity = 250;
constexpr size_t kStepsKept = 12;
// 32 * 1048576 bytes, thus 32 MB.
constexpr size_t kGrowthAllowed = 32 << 20;
// Looked for anywhere in the last part of a path, after that has been put in small letters, so
// these have to be in small letters too.
constexpr std::string_view kWaysOut[] = {"closebutton", "back",     "close",  "leave", "exit",
                                         "return",      "quit",     "skip",   "later", "ok",
                                         "sure",        "continue", "confirm"};
// What the server and the network do to the player, the first being none.
constexpr struct {
  std::string_view what;
  Serving serving = Serving::Usual;
  // The delay is the most seconds that a reply may be late, and lost is how many replies in a
  // hundred go missing.
  size_t delay = 0, lost = 0;
  bool forgets = false;
} kTroubles[] = {{"the server answers as usual"},
                 {"the server refuses everything", Serving::Refusing},
                 {"the server answers nothing", Serving::Silent},
                 {"replies are up to 8 seconds late", Serving::Usual, 8},
                 {"every other reply is lost", Serving::Usual, 1, 50},
                 {"the server has restarted and wants a new login", Serving::Usual, 0, 0, true}};
// A transaction that is given up and a web request that fails are logged, and are the server's doing here.
constexpr std::string_view kExpected[] = {"got no answer", " error is :"};

bool IsSignedIn() { return !RoleDataCenter::Info().name.empty(); }

std::string Lower(std::string text) {
  // The letter is taken as unsigned because tolower is undefined for the negative values that
  // bytes of non-ASCII text may have.
  std::ranges::transform(text, text.begin(), [](unsigned char letter) { return std::tolower(letter); });
  return text;
}

// A node without a collider can still qualify by a component that is a pointer target; a collider
// that is switched off rules it out.
bool TakesTouches(const Node& node) {
  const auto collider = node.GetComponent<BoxCollider>();
  return (!collider || collider->Enabled()) &&
         std::ranges::any_of(node.Components(),
                             [](const Component* part) { return dynamic_cast<const PointerTarget*>(part); });
}

std::string TopPanels() {
  std::string ids;
  for (const UIPanelManager* manager : {&UiContext::Current().scene, &UiContext::Current().global}) {
    for (const PanelStack::Entry& entry : manager->Stack().Entries()) ids += Join(" ", entry.id);
  }
  return ids;
}

// Leaves out the root: the campaign node of a panel right below the root gives
// "MainCityUIPanel/campaign", and the panel itself gives just its name.
std::string PathOf(const Node& node) {
  const Node* above = node.Parent();
  return above && above->Parent() ? Join(PathOf(*above), "/", node.Name()) : node.Name();
}

}  // namespace

void RandomPlayer::Play(int64_t taps, std::string_view player) {
  // Only Act counts taps, so the way back to the city and the logins come on top of the number
  // asked for.
  for (size_t turn = 0; taps_ < taps; ++turn) {
    try {
      const size_t entry = turn / kTurnsInARow;
      // With all eight players this turns true at turn 160, when the first one comes round again;
      // with a named player at turn 20, his second login.
      has_seen_all_ = entry >= (player.empty() ? kPlayers.size() : 1);
      // A named player is signed in anew every 20 turns as well, which gives CheckMemory its
      // samples.
      if (turn % kTurnsInARow == 0) Enter(player.empty() ? kPlayers[entry % kPlayers.size()] : player);
      // The end is fixed once for the turn: 60 taps from here, or fewer if the total is reached
      // first.
      for (const int64_t end = std::min(taps, taps_ + kTapsInARow); taps_ < end;) Act();
      ReturnToCity();
      if (turn % 4 == 0) CheckBelongings();
    } catch (const std::exception& error) {
      // The exception becomes a finding and the next turn goes on from wherever the game stands.
      Find(Join("an exception: ", error.what()));
    }
  }
}

void RandomPlayer::Enter(std::string_view player) {
  Note(Join("signs in as ", player));
  player_ = player;
  GameServers::Current().SetSelectedServer(nullptr);  // the one before may have chosen a closed one
  GameServers::Current().lastLoginGameServer = nullptr;
  // Taken away before the login, so that no delayed or lost reply from the last trouble gets into
  // it.
  network_.reset();
  game_.SignIn(player, server_);
  EnterCity();
  CheckMemory();
}

void RandomPlayer::EnterAgain() {
  // Enter assigns to player_ while it still uses its argument, so it is given a copy.
  if (Chance(50)) return Enter(std::string(player_));
  SignInAgain();
}

void RandomPlayer::SignInAgain() {
  Note("signs in again");
  game_.Pass(0.3);  // a building opens a little after its tap, and must not do so in the next login
  network_.reset();
  game_.SignInAgain();
  EnterCity();
}

// A new day may begin meanwhile, which ends the login.
void RandomPlayer::EnterCity() {
  if (!IsSignedIn()) game_.SignInAgain();
  // The network draws its chances from the same generator as the player, so its behaviour follows
  // from the seed too.
  network_.emplace(Http::Current(), [this](size_t count) { return Any(count); });
  trouble_ = 0;
  game_.Serve(Serving::Usual);
  GameStateManager::Instance().ChangeGameState(GameState::GS_LEVELMAP);  // so that the city is loaded
  GameStateManager::Instance().EnterGame();
  game_.Settle();
  game_.Pass(3);
  TakeErrors();
  // SignInAgain ends in this method again, so the two repeat until a login holds.
  if (!IsSignedIn()) SignInAgain();
}

void RandomPlayer::Act() {
  // A trouble is followed by the usual service, and the usual service by one of the troubles 1 to
  // 5, so two troubles do not follow directly on each other.
  if (Chance(2)) Trouble(trouble_ ? 0 : 1 + Any(std::size(kTroubles) - 1));
  const size_t kind = Any(100);
  // Of a hundred moves about 82 are taps, 10 drags, 4 typing and 4 the back key.
  if (kind < 82) {
    const std::vector<Target> targets = Targets();
    if (!targets.empty()) Tap(targets[Any(targets.size())]);
  } else if (kind < 92) {
    Drag();
  } else if (kind < 96) {
    Type();
  } else {
    PressBack();
  }
  // Counted even if there was nothing to tap, so that Play comes to its end on an empty screen
  // too.
  ++taps_;
  if (Chance(70)) {
    game_.Settle();
  } else {
    game_.Frames(1 + static_cast<int>(Any(4)));  // too soon for any answer
  }
  if (const auto fight = World::Current().FindComponent<battle::BattleScene>();
      fight && battle::RunningBattle::Get() && Chance(4)) {  // the battlefield has been loaded
    Note("fights to the end");
    fight->PlayAutomatically();
    game_.Frames(1200, 0.25);
  } else if (Chance(15)) {
    // From 0.5 to 4.4 seconds.
    game_.Pass(0.5 + static_cast<double>(Any(40)) / 10);
    ReadTexts();
  }
  // A move or a restarted server may have led back to the login, where the next moves would be of
  // no use.
  if (GameStateManager::Instance().IsIn(GameState::GS_LOGIN)) EnterAgain();
  NotePanels();
  TakeErrors();
}

// Sets all the settings of the network each time, so kind 0 with its defaults also undoes the
// trouble before. Needs network_ to be there.
void RandomPlayer::Trouble(size_t kind) {
  trouble_ = kind;
  const auto& trouble = kTroubles[kind];
  Note(std::string(trouble.what));
  game_.Serve(trouble.serving);
  network_->delay = trouble.delay;
  network_->lost = trouble.lost;
  // Happens once, at the start of the trouble, while the other settings last until the next call.
  if (trouble.forgets) server_.Get("/misbehave?forget=1");
}

void RandomPlayer::Tap(const Target& target, int32_t finger) {
  // Another server means another start-up, which this session does not have.
  const Node* hit = PointerEvents::Current().HitAt(target.point).node;
  // Goes by what lies at the point, not by the target's path, since a tap at a random place may
  // hit the server list as well. Such a tap is dropped without a note.
  if (hit && hit->Parent() && PathOf(*hit).find("/servGrid/") != std::string::npos) return;
  Note(Join(finger > 0 ? "meanwhile taps " : "taps ", target.path));
  Input::Current().Down(finger, target.point);
  // A frame between down and up lets the game see the finger resting before it is lifted.
  game_.Frames(1);
  Input::Current().Up(finger, target.point);
  game_.Frames(1);
}

Vec2 RandomPlayer::Anywhere() {
  const Vec2 size = MainScreen().Size();
  const size_t x = Any(static_cast<size_t>(size.x)), y = Any(static_cast<size_t>(size.y));
  return {static_cast<float>(x), static_cast<float>(y)};
}

void RandomPlayer::Drag() {
  const std::vector<Target> targets = Targets();
  // With no targets the first condition already decides, so no index is drawn from an empty list.
  const Vec2 from = targets.empty() || Chance(30) ? Anywhere() : targets[Any(targets.size())].point;
  const Vec2 to = Anywhere();
  Note(Join("drags from ", from.x, ",", from.y, " to ", to.x, ",", to.y));
  Input::Current().Down(0, from);
  // Moves a quarter of the way with each step, so the game sees a drag and not a jump.
  for (int step = 1; step <= 4; ++step) {
    game_.Frames(1);
    // A second finger taps while the first is still down, just before the third of the four moves.
    if (step == 3 && !targets.empty() && Chance(30)) Tap(targets[Any(targets.size())], 1);
    Input::Current().Move(0, from + (to - from) * (static_cast<float>(step) / 4));
  }
  game_.Frames(1);
  Input::Current().Up(0, to);
}

void RandomPlayer::PressBack() {
  // Noted before the key goes down, so the panels named are those that it is meant for.
  Note(Join("presses the back key over", TopPanels()));
  Input::Current().KeyDown(Key::Escape);
  game_.Frames(1);
  Input::Current().KeyUp(Key::Escape);
}

void RandomPlayer::Type() {
  constexpr std::string_view kTexts[] = {"7",       kHugeNumber, "-1", "Wanda", "[ff0000]red\n",
                                         "LANTERN", "你好 مرحبا"};
  for (const VisibleWidget& widget : VisibleWidgets()) {
    // An input field may sit above the widget that is seen, so the search climbs to the root. The
    // first field found gets the text; without one nothing is typed or noted.
    for (Node* node = &*widget.node; node; node = node->Parent()) {
      const auto input = node->GetComponent<UIInput>();
      if (!input) continue;
      const std::string_view text = kTexts[Any(std::size(kTexts))];
      Note(Join("types \"", text, "\" into ", PathOf(*node)));
      return input->SetValue(text);
    }
  }
}

void RandomPlayer::Note(std::string step) {
  steps_.push_back(std::move(step));
  // One step goes out for each that comes in, which keeps the last 12.
  if (steps_.size() > kStepsKept) steps_.pop_front();
}

void RandomPlayer::NotePanels() {
  for (const UIPanelManager* manager : {&UiContext::Current().scene, &UiContext::Current().global}) {
    for (const PanelStack::Entry& entry : manager->Stack().Entries()) panels_.insert(entry.id);
  }
}

void RandomPlayer::TakeErrors() {
  for (const std::string& error : game_.TakeErrors()) {
    const auto says = [&](std::string_view part) { return error.find(part) != error.npos; };
    // Errors that the troubles bring about by design are passed over; the others become findings.
    if (std::ranges::none_of(kExpected, says)) Find(error);
  }
}

void RandomPlayer::ReadTexts() {
  // What moves may be anywhere, so a text has to be wrong for a while.
  const std::set<std::string> before = TextsAmiss();
  if (before.empty()) return;
  game_.Pass(1.5);
  // A fault counts only if the same panel still has it after 1.5 seconds, so a text caught in the
  // middle of a movement is let go.
  for (const std::string& fault : TextsAmiss()) {
    if (before.contains(fault)) Find(fault);
  }
}

std::set<std::string> RandomPlayer::TextsAmiss() const {
  std::set<std::string> faults;
  for (const UIPanelManager* manager : {&UiContext::Current().scene, &UiContext::Current().global}) {
    for (const PanelStack::Entry& entry : manager->Stack().Entries()) {
      const auto panel = manager->TryGetPanel(entry.id);
      if (!panel || !panel->isUIActive()) continue;
      for (const std::string& fault : TextFaults(panel->node())) {
        // The huge number is typed by the player himself, and a text that cannot hold it is no
        // fault of the game.
        if (fault.find(kHugeNumber) == fault.npos) faults.insert(Join(entry.id, ": ", fault));
      }
    }
  }
  return faults;
}

void RandomPlayer::Find(const std::string& fault) {
  // The text of the fault is the key, so a repeated fault is listed once and keeps the steps of
  // its first time.
  std::string& steps = findings_[fault];
  if (steps.empty()) {
    for (const std::string& step : steps_) steps += Join("  ", step, "\n");
  }
}

std::vector<RandomPlayer::Target> RandomPlayer::Targets() const {
  std::vector<Target> targets;
  std::set<const Node*> seen;
  const std::vector<VisibleWidget> widgets = VisibleWidgets();
  for (auto widget = widgets.rbegin(); widget != widgets.rend(); ++widget) {
    // A node seen before stops the climb, because its parents were visited then too. So each node
    // is looked at once, however many widgets lie below it.
    for (const Node* node = &*widget->node; node && seen.insert(node).second; node = node->Parent()) {
      if (!TakesTouches(*node)) continue;
      if (const auto point = PointToTap(*node)) targets.push_back({PathOf(*node), *point});
    }
  }
  return targets;
}

bool RandomPlayer::InCity() const {
  const GameStateManager& game = GameStateManager::Instance();
  // The state alone would not do, as a panel may lie over the city: the campaign button has to be
  // within reach of a tap and the touches unlocked.
  return game.GetCurState() == GameState::GS_CITY && !game.IsLoading() &&
         !PointerEvents::Current().ignoreAll.Held() && PointToTap("MainCityUIPanel/campaign").has_value();
}

void RandomPlayer::ReturnToCity() {
  // The server has to behave on the way back, or a panel that waits for a reply would pass for a
  // dead end.
  if (trouble_) Trouble(0);
  Note("wants to go back to the city");
  // Kept aside because the notes of up to 250 taps would push out the steps that led here.
  const std::deque<std::string> led_here = steps_;
  for (int tap = 0; tap < kTapsToTheCity; ++tap) {
    if (InCity()) return;
    if (FollowGuide()) continue;
    const std::vector<Target> targets = Targets();
    std::vector<const Target*> ways_out;
    for (const Target& target : targets) {
      // For a path without a slash, rfind gives npos and npos + 1 is 0, so the whole name is
      // taken.
      const std::string name = Lower(target.path.substr(target.path.rfind('/') + 1));
      const auto fits = [&](std::string_view way) { return name.find(way) != name.npos; };
      // These two names are left out by hand: "look" contains "ok" and "continuebtn" contains
      // "continue", so both would pass for a way out.
      if (name != "look" && name != "continuebtn" && std::ranges::any_of(kWaysOut, fits))
        ways_out.push_back(&target);
    }
    if (Chance(10)) {
      Tap({"somewhere", Anywhere()});  // as one does to close a menu
    } else if (!ways_out.empty() && Chance(75)) {
      // Ways out are preferred but not the only choice, since a button that looks like one may
      // lead nowhere.
      Tap(*ways_out[Any(ways_out.size())]);
    } else if (!targets.empty()) {
      Tap(targets[Any(targets.size())]);
    }
    game_.Settle();
    game_.Pass(1);
    if (GameStateManager::Instance().IsIn(GameState::GS_LOGIN)) return EnterAgain();
    TakeErrors();
  }
  // Puts the steps before the return in front of the latest ones, for up to 24 in the finding. The
  // list is emptied after it, since Note removes just one step at a time and would not bring it
  // back to 12.
  steps_.insert(steps_.begin(), led_here.begin(), led_here.end());
  Find(Join("no tap leads back to the city from ", TopPanels()));
  steps_.clear();
  EnterAgain();
}

// Some of its lessons want a drag from one place to another.
bool RandomPlayer::FollowGuide() {
  // Without both the area and the ring there is no lesson to follow, and the caller goes on with
  // its own taps.
  const auto from = PointToTap("BeginnersGuidePanel/clickArea");
  if (!from || !game_.IsShown("BeginnersGuidePanel/ring")) return false;
  // The ring's position counts from the middle of the screen and the input's from a corner, hence
  // half the size is added.
  const Vec2 to = game_.Find("BeginnersGuidePanel/ring").Position().Xy() + MainScreen().Size() / 2;
  Note("follows the guide");
  Input::Current().Down(0, *from);
  game_.Frames(2);
  Input::Current().Move(0, to);
  game_.Frames(2);
  Input::Current().Up(0, to);
  game_.Settle();
  game_.Pass(1);
  return true;
}

// The server and the stores must agree on what the taps have done.
void RandomPlayer::CheckBelongings() {
  constexpr int kLatestReply = 8;
  // As long as the longest delay among the troubles, so that late replies have reached the stores
  // before they are read.
  game_.Pass(kLatestReply);        // what the last taps have asked for may still be under way
  if (!IsSignedIn()) EnterCity();  // a slow machine is still at the login before
  const std::set<std::string> before = Belongings();
  SignInAgain();
  const std::set<std::string> after = Belongings();
  // A changed amount is found twice: "item 5 x 3" is gone with the login and "item 5 x 4" is seen
  // only after it.
  for (const std::string& line : before) {
    if (!after.contains(line)) Find(Join("gone with the next login: ", line));
  }
  for (const std::string& line : after) {
    if (!before.contains(line)) Find(Join("seen only after the next login: ", line));
  }
}

// A new login begins with nothing but what the program keeps for good.
void RandomPlayer::CheckMemory() {
  if (!has_seen_all_) return;
  // Samples are kept for each player, as one may need more memory than another without any growth.
  std::vector<size_t>& held = memory_[player_];
  const auto heap = mallinfo2();
  // Adds the blocks in use on the heap and those that malloc has mapped on their own; large ones
  // are found only in the second number.
  held.push_back(heap.uordblks + heap.hblkhd);
  // By the middle everything has been seen once, and what is kept on purpose has been loaded.
  if (held.size() < 12) return;
  // The most held in the first half of the logins, so with 12 samples the first six. The latest
  // one has to be more than 32 MB above that to count as growth.
  const size_t before =
      *std::max_element(held.begin(), held.begin() + static_cast<std::ptrdiff_t>(held.size() / 2));
  if (held.back() > before + kGrowthAllowed) {
    Find(Join("memory grows: ", before >> 20, " MB, then ", held.back() >> 20, " MB"));
    // Starts over, so that the same growth is not found at each login; the next verdict needs 12
    // new samples.
    held.clear();
  }
}

}  // namespace game
