/*
 * Compares the installed packages with the bundle map that lies beside them and throws an error
 * naming the first that is missing or too short. The message comes from a table built into the
 * program, so it needs no loaded texts.
 */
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
    // A missing map is read as an empty one, which the check for bundles below then reports under
    // the map's own name.
    map.ReadFrom(ReadFile(content / kMap).value_or(""));
  } catch (const GameError&) {
    return std::string(kMap);
  }
  if (map.Bundles().empty() || !map.IsWhole()) return std::string(kMap);
  for (const auto& item : map.Bundles()) {
    const Path file = content / item->FinalName;
    // With a listed Size of 500, a file of 499 bytes is reported and one of 620 passes.
    if (!item->IsRaw && (!FileExists(file) || FileSize(file) < item->Size)) return file.filename();
  }
  return {};
}

}  // namespace

std::string DamagedText(std::string_view what) {
  // English stays if no row matches the current language.
  std::string_view text = kDamaged[0].text;
  for (const auto& [language, words] : kDamaged) {
    if (language == Localization::GetCurLanguage()) text = words;
  }
  return Join(text, "\n(", what, ")");
}

void CheckInstallation(const Path& content) {
  if (const std::string damaged = FindDamaged(content); !damaged.empty())
    throw GameError(DamagedText(damaged));
}

}  // namespace game
