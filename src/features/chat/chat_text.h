#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace game::chat {

// The text around a share's "[caption]"; null if it has none.
std::optional<std::string> WithoutShareCaption(std::string_view content);
std::string TextToTranslate(std::string_view text);  // without colours and superfluous blanks

}  // namespace game::chat
