#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/value.h"
#include "engine/scene/node.h"
#include "shell/amount.h"

namespace game {

class GameContent;
class ServerProcess;

// How the local server treats requests. The session's own are always answered. Tagged: as usual, but all
// players and clubs are called kTaggedName, and the own one from the next login on.
enum class Serving { Usual, EmptyLists, Refusing, Silent, Tagged };
constexpr std::string_view kTaggedName = "[u]WWWWWWWWWWW";  // as wide as a name may be

// The game as the program runs it, with its content, tables and texts and the local server, but without a
// window and on a clock that is stepped by hand. What cannot be done throws GameError. Tests use it as
// GameTest.
class RunningGame {
 public:
  enum class Begin { Loaded, BeforeStartUp };
  explicit RunningGame(Begin begin = Begin::Loaded);
  ~RunningGame();
  RunningGame(const RunningGame&) = delete;

  void StartUp(std::string center_server);  // as the program does, on the Http that the test has made

  // A fresh sample player. Without a server, one that all tests of the process share.
  void SignIn(std::string_view player = "keeper");
  void SignIn(std::string_view player, ServerProcess& server);
  // The same player again, as the server has kept it.
  void SignInAgain();
  void ComeBackAfter(int hours);
  void LetHoursPass(int hours);  // while the player stays
  void SleepHours(int hours);    // which pass in one frame
  void SkipGuide();              // from the next login on

  // These settle afterwards.
  void Open(std::string_view id);  // with its sample's arguments
  void Open(std::string_view id, Args args);
  void Close(std::string_view id);
  // With a finger, as soon as the node can be reached. `name` is a node's name, or the end of its path.
  void Tap(std::string_view name);
  void TapQuickly(std::string_view name, int times);  // before an answer to the first tap can arrive
  void Hold(std::string_view name, double seconds);
  void Type(std::string_view input, std::string_view text);  // replaces what stands in it

  // What the player can read, lowest first; with a name, what lies at or below that node.
  std::vector<std::string> Texts(std::string_view name = {}) const;
  bool IsOpen(std::string_view id) const;
  bool IsShown(std::string_view name) const;  // in any panel; `MailPanel/take` asks about one
  Node& Find(std::string_view name) const;    // the topmost that is shown

  // The requests since the last call, each as `CG_Buy_MysteryShop shopId=3`.
  std::vector<std::string> Sent();
  // What the server has taken (less than 0) and given since the last call.
  std::vector<Amount> Dealings();
  // An answer arrives now: the player's or the sample's, with the fields of `json` in place of its own.
  void Answer(std::string_view name, std::string_view json = "{}");
  // The same for later requests; {"feedback": -1002} refuses them. For an answer of the login, SignInAgain().
  void WillAnswer(std::string_view name, std::string_view json);
  // What the server's rules keep of the player in this topic, with the fields of `json` in place of its own.
  void WillHold(std::string_view topic, std::string_view json);
  void Serve(Serving serving);

  void Frames(int count, double seconds = 1.0 / 30);
  void Pass(double seconds);  // in few, long frames
  void Settle();              // until the answers are shown

  // The errors that were logged since the last call, and the warnings that mean a missing asset or node.
  std::vector<std::string> TakeErrors();
  GameContent& Content();

 private:
  Vec2 WhereToTap(std::string_view name);  // once a finger can reach it
  ServerProcess& Server();

  struct Parts;
  std::unique_ptr<Parts> parts_;
};

}  // namespace game
