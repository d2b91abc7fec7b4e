#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace game::battle_hymn {

// A hero who may be sent to a room.
struct Worker {
  int64_t key = 0;  // 0: nobody
  int32_t star = 0;
};

// Who is sent to a room. It wants so many stars in all, and a hero of his own for each of its conditions.
class Dispatch {
 public:
  Dispatch() = default;
  Dispatch(std::vector<int32_t> conditions, int32_t total, int32_t places);

  bool Add(Worker hero);  // false if there is no place left
  void Remove(int64_t key);
  // Another team from these, of whom the best come first. False, and all stay, if they can't do it.
  bool Fill(std::span<const Worker> free);

  bool Has(int64_t key) const;
  int32_t Stars() const;
  bool IsReady() const;
  const std::vector<Worker>& heroes() const { return heroes_; }  // by place
  const std::vector<int32_t>& conditions() const { return conditions_; }
  const std::vector<bool>& met() const { return met_; }  // by condition

 private:
  void Match();

  std::vector<int32_t> conditions_;
  int32_t total_ = 0;
  std::vector<Worker> heroes_;
  std::vector<bool> met_;
};

}  // namespace game::battle_hymn
