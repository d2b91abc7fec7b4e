/*
 * Keeps the heroes chosen for a task with a fixed number of places and decides whether they
 * suffice. The task is ready when each condition is met by a hero of its own and the stars
 * together reach the total. Add and Remove both run Match, which keeps met_ in step with the
 * heroes; Fill chooses a whole team at once.
 */
#include "features/battle_hymn/dispatch.h"

#include <algorithm>
#include <functional>
#include <numeric>

namespace game::battle_hymn {

Dispatch::Dispatch(std::vector<int32_t> conditions, int32_t total, int32_t places)
    : conditions_(std::move(conditions)),
      total_(total),
      heroes_(static_cast<size_t>(std::max(places, 0))),
      met_(conditions_.size()) {}

bool Dispatch::Add(Worker hero) {
  // Key 0 marks an empty place, so a real hero must have another key.
  const auto place = std::ranges::find(heroes_, 0, &Worker::key);
  if (place == heroes_.end()) return false;
  *place = hero;
  Match();
  return true;
}

void Dispatch::Remove(int64_t key) {
  std::ranges::replace_if(
      heroes_, [key](const Worker& hero) { return hero.key == key; }, Worker());
  Match();
}

bool Dispatch::Fill(std::span<const Worker> free) {
  // Builds the team in a separate object, so a failure leaves the present choice untouched.
  Dispatch filled(conditions_, total_, static_cast<int32_t>(heroes_.size()));
  const auto first = [&](auto fits) {
    return std::ranges::find_if(free,
                                [&](const Worker& hero) { return fits(hero.star) && !filled.Has(hero.key); });
  };
  for (const int32_t star : conditions_) {
    // An exact match comes first, then the first in the given order with more stars. For a
    // condition of 3, heroes of 5, 4 and 3 give the 3; without it, the 5.
    auto hero = first([star](int32_t own) { return own == star; });
    if (hero == free.end()) hero = first([star](int32_t own) { return own >= star; });
    if (hero == free.end() || !filled.Add(*hero)) return false;
  }
  for (const Worker& hero : free) {
    if (filled.Stars() >= total_) break;
    if (!filled.Has(hero.key) && !filled.Add(hero)) break;
  }
  if (!filled.IsReady()) return false;
  *this = std::move(filled);
  return true;
}

bool Dispatch::Has(int64_t key) const { return std::ranges::count(heroes_, key, &Worker::key) > 0; }

int32_t Dispatch::Stars() const {
  return std::accumulate(heroes_.begin(), heroes_.end(), 0,
                         [](int32_t sum, const Worker& hero) { return sum + hero.star; });
}

bool Dispatch::IsReady() const { return std::ranges::all_of(met_, std::identity()) && Stars() >= total_; }

// The hardest condition chooses first, and takes the weakest hero who will do.
void Dispatch::Match() {
  std::vector<int32_t> stars;
  for (const Worker& hero : heroes_) {
    if (hero.key != 0) stars.push_back(hero.star);
  }
  std::ranges::sort(stars);
  std::vector<size_t> order(conditions_.size());
  std::iota(order.begin(), order.end(), size_t{0});
  // Sorts indexes, not conditions, so that met_ keeps the order of conditions_.
  std::ranges::stable_sort(order, std::greater(), [this](size_t index) { return conditions_[index]; });
  for (const size_t index : order) {
    const auto hero = std::ranges::lower_bound(stars, conditions_[index]);
    met_[index] = hero != stars.end();
    // A hero serves one condition only: with stars 3 and 5 and conditions 2 and 4, the 4 takes the
    // 5 and the 2 takes the 3.
    if (hero != stars.end()) stars.erase(hero);
  }
}

}  // namespace game::battle_hymn
