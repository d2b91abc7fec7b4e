#pragma once

#include <map>
#include <string>
#include <utility>
#include <vector>

namespace game {

class Node;

// What the arrows of a screen promise, such as "Attack 467 → 471", and whether it comes true.
class GrowthPromises {
 public:
  // Before each deed. What was promised earlier still holds where the arrows are out of sight.
  void Read(const Node& panel);
  bool Any() const { return !promised_.empty(); }

  // After a growth: the values of the same screen that have become something else.
  std::vector<std::string> BrokenIn(const Node& panel) const;
  // In the window that tells of it: those that were promised differently.
  std::vector<std::string> ToldOtherwiseIn(const Node& pop_up) const;

 private:
  struct Line {
    std::string place, caption, now, next;
  };
  static std::vector<Line> LinesIn(const Node& panel);
  std::string Differs(const Line& line, const std::string& before, const std::string& after) const;

  std::vector<Line> lines_;
  std::map<std::pair<std::string, std::string>, std::string> promised_;  // by caption and value
};

}  // namespace game
