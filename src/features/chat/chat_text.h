#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace game {
class UIInput;
}

namespace game::chat {

// Line feeds become spaces, and both ends are trimmed.
std::string OneLine(std::string_view text);
// Cuts an input that is wider than `maxWordNum`; a text within the limit stays as typed.
void TruncateChatInput(UIInput& input, int32_t maxWordNum);
// The text around a share's "[caption]"; null if it has none.
std::optional<std::string> WithoutShareCaption(std::string_view content);
std::string NeedTranslateText(std::string_view text);

}  // namespace game::chat
