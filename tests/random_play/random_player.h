#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <optional>
#include <random>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "app/server_process.h"
#include "engine/base/math.h"
#include "support/rough_network.h"
#include "support/running_game.h"

namespace game {

// A player who presses whatever he sees. The same seed usually plays the same way again.
class RandomPlayer {
 public:
  RandomPlayer(RunningGame& game, uint32_t seed) : game_(game), random_(seed) {}

  // Takes turns as the sample players, or plays one of them.
  void Play(int64_t taps, std::string_view player = {});

  int64_t Taps() const { return taps_; }
  const std::set<std::string>& PanelsReached() const { return panels_; }
  // What went wrong, each once, with the steps that led there.
  const std::map<std::string, std::string>& Findings() const { return findings_; }

 private:
  struct Target {
    std::string path;
    Vec2 point;
  };

  void Enter(std::string_view player);
  void EnterAgain();  // the same player, with what the server has kept or from his beginning
  void SignInAgain();
  void EnterCity();
  void Act();
  void Trouble(size_t kind);
  void Tap(const Target& target, int32_t finger = 0);
  Vec2 Anywhere();
  void Drag();
  void PressBack();
  void Type();
  void Note(std::string step);
  void NotePanels();
  void TakeErrors();
  void ReadTexts();
  std::set<std::string> TextsAmiss() const;
  void Find(const std::string& fault);
  // Taps alone must lead there from every screen.
  void ReturnToCity();
  bool FollowGuide();
  bool InCity() const;
  std::vector<Target> Targets() const;  // what a finger reaches, topmost first
  void CheckBelongings();
  void CheckMemory();

  size_t Any(size_t count) { return std::uniform_int_distribution<size_t>(0, count - 1)(random_); }
  bool Chance(int percent) { return Any(100) < static_cast<size_t>(percent); }

  RunningGame& game_;
  ServerProcess server_;
  std::optional<RoughNetwork> network_;
  std::string player_;
  std::mt19937 random_;
  int64_t taps_ = 0;
  std::set<std::string> panels_;
  std::deque<std::string> steps_;
  std::map<std::string, std::vector<size_t>> memory_;  // held after each login, by player
  bool has_seen_all_ = false;  // each player has had his turns, so that what is kept on purpose is in memory
  size_t trouble_ = 0;
  std::map<std::string, std::string> findings_;
};

}  // namespace game
