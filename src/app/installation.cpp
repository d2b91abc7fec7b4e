#include "app/installation.h"

#include "engine/base/error.h"
#include "resources/bundle_map.h"
#include "shell/texts.h"

namespace game {
namespace {

// The packages of texts may be among what is gone.
constexpr struct {
  std::string_view language, text;
} kDamaged[] = {{"English", "Some of the game's files are damaged. Please install the game again."},
                {"ChineseSimplified", "部分游戏文件已损坏。请重新安装游戏。"},
                {"Arabic", "بعض ملفات اللعبة تالفة. يُرجى إعادة تثبيت اللعبة."}};

std::string FindDamaged(const Path& content) {
  constexpr std::string_view kMap = "InPackBundleMap.txt";
  BundleMap map;
  try {
    map.ReadFrom(ReadFile(content / kMap).value_or(""), BundleMap::Lists::Skip);
  } catch (const GameError&) {
    return std::string(kMap);
  }
  if (map.Bundles().empty()) return std::string(kMap);
  for (const auto& item : map.Bundles()) {
    const Path file = content / item->FinalName;
    if (!item->IsRaw && (!FileExists(file) || FileSize(file) < item->Size)) return file.filename();
  }
  return {};
}

}  // namespace

void CheckInstallation(const Path& content) {
  const std::string damaged = FindDamaged(content);
  if (damaged.empty()) return;
  std::string_view text = kDamaged[0].text;
  for (const auto& [language, words] : kDamaged) {
    if (language == Localization::GetCurLanguage()) text = words;
  }
  throw GameError(Join(text, "\n(", damaged, ")"));
}

}  // namespace game
