#pragma once

#include <optional>

#include "core/deadline.h"

namespace game::pets {

// When the pet forgets its wishes; nothing while it has none.
std::optional<Deadline> WishEnd();

}  // namespace game::pets
