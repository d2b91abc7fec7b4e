/*
 * Cuts a long text in two ways. SplitText takes pages off the front, each as long as the caller's
 * test allows, until nothing is left; TextChunks gathers whole lines until a chunk passes a length
 * limit.
 */
#include "features/login/agreement_pages.h"

#include <utility>

#include "core/split.h"
#include "engine/text.h"

// Cuts the long texts of the agreement into pieces that a screen can show.
namespace game::login {
namespace {

constexpr size_t kChunkLength = 200;

std::string_view FirstPage(std::string_view text, const std::function<bool(std::string_view)>& fits) {
  std::string_view page, rest = text;
  while (!rest.empty()) {
    NextCharacter(rest);
    const std::string_view longer = text.substr(0, text.size() - rest.size());
    // The first character is taken untested: an empty page would keep SplitText in its loop
    // forever.
    if (!page.empty() && !fits(longer)) {
      // If four characters fit, "ab cd" gives "ab " and leaves "cd" for the next page.
      const size_t blank = page.find_last_of(" \n");
      return blank == page.npos ? page : page.substr(0, blank + 1);
    }
    page = longer;
  }
  return page;
}

}  // namespace

std::vector<std::string> SplitText(std::string_view text, const std::function<bool(std::string_view)>& fits) {
  std::vector<std::string> pages;
  while (!text.empty()) text.remove_prefix(pages.emplace_back(FirstPage(text, fits)).size());
  return pages;
}

std::vector<std::string> TextChunks(std::string_view text) {
  std::vector<std::string> chunks;
  std::string chunk;
  for (const std::string_view line : Split(text, '\n', EmptyPieces::Dropped)) {
    chunk.append(line).push_back('\n');
    // Tested after the line is added, so no line is cut: lines of 150 and 80 characters make one
    // chunk of 232 with their line breaks.
    if (LengthOf(chunk) > kChunkLength) chunks.push_back(std::exchange(chunk, {}));
  }
  if (!chunk.empty()) chunks.push_back(std::move(chunk));
  return chunks;
}

}  // namespace game::login
