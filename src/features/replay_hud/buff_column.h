#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace game {
struct SkillBuffTemplateVO;
}

namespace game::replay_hud {

// The buffs of one hero with the rounds that each has left, in the order in which they came.
class BuffColumn {
 public:
  static constexpr int kFull = 5;
  static constexpr int32_t kLongestShown = 20;  // rounds; longer ones, and those that are due, show no number

  struct Entry {
    int32_t id = 0, icon = 0, rounds = 0;
    bool hidden = false;
    bool HasNumber() const { return rounds > 0 && rounds <= kLongestShown; }
    bool operator==(const Entry&) const = default;
  };

  // `stated` is the server's count of rounds, or 0. A buff without an icon gets no entry; one that comes
  // twice gets two. In a full column the first that shows makes room.
  void Add(const SkillBuffTemplateVO& buff, int32_t stated);
  void Update(int32_t id, int32_t stated);  // all of that id; 0 is one round less
  void Remove(int32_t id);                  // the first of that id
  void Clear() { entries_.clear(); }
  std::span<const Entry> Entries() const { return entries_; }

 private:
  std::vector<Entry> entries_;
};

}  // namespace game::replay_hud
