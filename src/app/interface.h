#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace game {

enum class GameState : int32_t;
class GameContent;

// All that the screens share: tables, texts, fonts, the panel managers, the session and the plugged ports.
// `clock` gives the seconds by which requests time out.
class GameInterface {
 public:
  GameInterface(GameContent& content, std::function<double()> clock);
  ~GameInterface();

  // One of the two follows. The player's way, over the next frames; an empty address is the settings file's:
  void StartUp(std::string center_server);
  // For samples and tests, without a server: texts, scripts and tables inside the call. Throws GameError.
  void LoadAtOnce();

  void ReportException(std::string_view text);

 private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

struct StartOptions {
  std::string panel;                // opens with its sample's arguments and player; empty: the game starts up
  std::string player;               // this sample player instead
  std::vector<std::string> listed;  // only prints the ids of these features' panels, or of "all"
  std::string server;               // instead of the local one
  std::string replay;               // starts with the replay of such a fight
  uint64_t seed = 1;                // of that fight
  std::string scene;                // enters this scene
  std::optional<GameState> until;   // taps its way there and ends
  double started = 0;               // device seconds
};

// Opens the content that the program came with, makes the interface and starts the game or a panel. If the
// panel does not open, the program ends with a failure.
void StartInterface(const StartOptions& options);

}  // namespace game
