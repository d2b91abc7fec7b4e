#pragma once

#include <cstdint>
#include <span>

namespace game::battle {
struct HeroDamage;
}

namespace game::results {

// Ranks the heroes of a fight by their damage. With a limit, only the best enter, one after the other.
void OpenDamageRank(std::span<const battle::HeroDamage> totalDamageDic, int32_t limit = 0);
bool IsTopDamageOpen();  // the ranking with a limit

}  // namespace game::results
