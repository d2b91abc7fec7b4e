#pragma once

#include <string>
#include <string_view>

// For texts in visual order, while KXDebug::ArabicSupporting is on; otherwise both change nothing. Labels
// need neither: they shape and order Arabic themselves.
namespace game::MUtils {

// Joins the letters and reverses their runs; colour codes and placeholders stay readable.
std::string ArabicTransfer(std::string_view sentence);
// Moves each line break to the mirrored gap between words.
void TransferNewlineForArabic(std::string& text);

}  // namespace game::MUtils
