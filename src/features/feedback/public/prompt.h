#pragma once

#include <cstdint>
#include <string_view>

namespace game::feedback {

// Tells `FeedBackPopupPanel` how far the work is that it was opened for. Without that dialog it does nothing.
// `tip2` is a text key.
void UpdateProgress(int32_t crt, int32_t total, std::string_view tip2);

}  // namespace game::feedback
