#pragma once

#include <functional>
#include <memory>
#include <string>

namespace game {

class GameContent;

// All that the screens share: tables, texts, fonts, the panel managers, the session and the plugged ports.
// `clock` gives the seconds by which requests time out.
class GameInterface {
 public:
  GameInterface(GameContent& content, std::function<double()> clock);
  ~GameInterface();

 private:
  struct Parts;
  std::unique_ptr<Parts> parts_;
};

struct StartOptions {
  std::string panel;   // opens with its sample's arguments and player; empty: the title
  std::string player;  // this sample player instead
  std::string listed;  // only prints the ids of this feature's panels, or of "all"
  std::string server;  // what it has newer is fetched first
};

// Opens the content that the program came with, makes the interface and opens the first panel. If that does
// not open, the program ends with a failure.
void StartInterface(const StartOptions& options);

}  // namespace game
