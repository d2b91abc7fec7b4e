/*
 * Finds names in layouts that nothing stands behind. The constructor first collects the names that
 * content and sources offer, since a layout may refer to any of them. Run() then parses each
 * layout, handing this object to the parser as its check; the Check methods throw when a name is
 * unknown. Pieces of a layout come through the same Load(), and the errors of all layouts end up
 * in one list.
 */
#include "layout_check.h"

#include <algorithm>
#include <map>
#include <set>
#include <unordered_set>

#include "engine/files.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "panels.h"
#include "text_packer.h"

namespace game {
namespace {

constexpr std::string_view kSpriteFields[] = {"sprite", "sprites", "pressedSprite", "disabledSprite"};
constexpr std::string_view kKeyFields[] = {"key", "iOSPreviewKey", "normalText", "disabledText", "help"};

// In the order of their paths, so that errors are, too.
std::set<Path> FilesBelow(const Path& folder) {
  std::set<Path> files;
  // Without this, the iterator would throw for a missing folder.
  if (!std::filesystem::exists(folder)) return files;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
    if (entry.is_regular_file()) files.insert(entry.path());
  }
  return files;
}

class LayoutChecker : public TemplateCheck {
 public:
  LayoutChecker(const Path& content, const Path& sources) : content_(content) {
    for (const Path& file : FilesBelow(content)) NoteContent(file.lexically_relative(content));
    for (const Path& file : FilesBelow(sources)) NoteNames(ReadFile(file).value_or(""));
    for (const char* folder : {"texts/English", "texts/English_GameUpdate"}) {
      if (std::filesystem::exists(content / folder)) texts_.push_back(ReadTexts(content / folder));
    }
  }

  std::vector<std::string> Run() {
    // A layout already loaded as a piece of another is not parsed again, so its errors are listed
    // once.
    for (const auto& [name, layout] : layouts_) Load(name);
    return errors_;
  }

  void CheckClass(std::string_view name) override {
    if (!classes_.contains(std::string(name))) throw GameError(Join("unknown component ", name));
  }
  void CheckField(std::string_view name) override {
    if (!fields_.contains(std::string(name))) throw GameError("unknown field");
  }
  void CheckAsset(std::string_view name) override {
    if (!assets_.contains(std::string(name))) throw GameError(Join("no asset ", name));
  }
  void CheckText(std::string_view field, std::string_view text) override {
    if (text.empty()) return;
    if (std::ranges::count(kSpriteFields, field) && !sprites_.contains(std::string(text))) {
      throw GameError(Join("no sprite ", text));
    }
    const auto has_key = [text](const Dictionary& texts) { return texts.contains(std::string(text)); };
    // It is enough if one of the dictionaries has the key.
    if (std::ranges::count(kKeyFields, field) && std::ranges::none_of(texts_, has_key)) {
      throw GameError(Join("no text for the key ", text));
    }
    // The panel is the part before the first comma: Shop for "Shop,2". Without a comma it is the
    // whole text.
    if (field == "opens" && !std::ranges::count(AllPanels(), text.substr(0, text.find(',')))) {
      throw GameError(Join("no panel ", text));
    }
  }

 private:
  struct Layout {
    Path file;
    std::unique_ptr<Template> loaded = nullptr;
    bool started = false;
  };

  void NoteContent(const Path& file) {
    const Path top = *file.begin();
    assets_.insert({file.filename().string(), file.stem().string()});
    if (top == "panels" && file.extension() == ".json") layouts_.emplace(file.stem().string(), Layout{file});
    if (top != "art" || file.extension() != ".png") return;
    // art/town/inn.png gives the sprite town/inn. As assets this adds town/inn and its atlas town
    // to the inn.png and inn noted above.
    const Path sprite = file.lexically_relative(top).replace_extension();
    sprites_.insert(sprite.generic_string());
    assets_.insert({sprite.generic_string(), sprite.parent_path().generic_string()});
  }

  // A field is declared as {"name"; a class is registered as "Name" or under its own name.
  void NoteNames(std::string_view code) {
    const auto is_letter = [](char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; };
    for (size_t at = 0; at < code.size(); ++at) {
      const size_t end = std::find_if_not(code.begin() + at, code.end(), is_letter) - code.begin();
      if (end == at) continue;
      const std::string_view before = code.substr(0, at), word = code.substr(at, end - at);
      // {"speed" gives the field speed and, because of the quotation mark, a class speed as well.
      // The lists may thus hold more than real fields and classes.
      if (before.ends_with("{\"")) fields_.emplace(word);
      if (before.ends_with('"') || before.ends_with("class ") || before.ends_with("struct "))
        classes_.emplace(word);
      // The character at end belongs to no word, so the loop may step over it.
      at = end;
    }
  }

  // Null for an unknown layout, and for one that is its own piece.
  Template* Load(const std::string& name) {
    const auto found = layouts_.find(name);
    if (found == layouts_.end()) return nullptr;
    Layout& layout = found->second;
    // Marked before parsing starts. If A uses B and B uses A, the inner Load() of A finds the mark
    // and returns the still empty pointer, which ends the recursion.
    if (!std::exchange(layout.started, true)) {
      const auto find_piece = [this](std::string_view piece, const ClassInfo&) {
        return Load(std::string(piece));
      };
      layout.loaded = Template::Parse(ReadFile(content_ / layout.file).value_or(""),
                                      layout.file.generic_string(), find_piece, errors_, this);
    }
    return layout.loaded.get();
  }

  World world_;
  Path content_;
  // Complete before the first Load(), which holds a reference into it while further layouts are
  // loaded.
  std::map<std::string, Layout> layouts_;
  std::unordered_set<std::string> assets_, sprites_, classes_, fields_;
  std::vector<Dictionary> texts_;
  std::vector<std::string> errors_;
};

}  // namespace

std::vector<std::string> CheckLayouts(const Path& content, const Path& sources) {
  return LayoutChecker(content, sources).Run();
}

}  // namespace game
