#pragma once

#include <cstdio>
#include <functional>
#include <string>
#include <vector>

namespace game {

// Work in a copy of this process: it finds everything loaded, changes nothing here, and may crash or hang.
// No other thread may be running.
class Isolated {
 public:
  using Report = std::function<void(const std::string& line)>;
  explicit Isolated(const std::function<void(const Report&)>& work);
  ~Isolated() { std::fclose(lines_); }
  Isolated(const Isolated&) = delete;

  bool Ended();
  // Waits for the end. What was reported, then how it ended if that was not well.
  std::vector<std::string> Lines();

 private:
  std::FILE* lines_;
  int process_ = 0;  // 0 once it has ended
  int status_ = 0;
};

// What this process prints from now on goes nowhere.
void HideLog();

}  // namespace game
