/*
 * Turns a JSON description into a font of outline faces or of letter images. Each face and symbol
 * is read under its own guard, so a broken entry is logged and left out while the rest stay. If
 * neither kind yields anything, a single placeholder box stands for every character. Faces win
 * over symbols when both are present, and rare faces wait as functions until ReadRareFace runs
 * them.
 */
#include "engine/draw/font.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/base/error.h"
#include "engine/draw/font_face.h"
#include "engine/draw/texture.h"
#include "engine/text.h"

namespace game {
namespace {

using Json = nlohmann::json;

Font::Symbol ReadSymbol(const std::string& text, const Json& about) {
  Font::Symbol symbol;
  for (std::string_view left = text; !left.empty();) symbol.text += NextCharacter(left);
  const auto rect = about.at("rect").get<std::array<float, 4>>();
  const auto offset = about.value("offset", std::array<float, 2>{});
  symbol.area = {rect[0], rect[1], rect[2], rect[3]};
  symbol.offset = {offset[0], offset[1]};
  // Without an advance the pen moves by the image's width, so a rect of [0, 0, 30, 40] gives 30.
  symbol.advance = about.value("advance", rect[2]);
  return symbol;
}

Font::Face FaceOf(const Json& about, const Font::ReadFile& read) {
  const auto file = about.is_string() ? about.get<std::string>() : about.at("file").get<std::string>();
  Font::Face face;
  face.face = FontFace::Read(file, read);
  if (about.is_object()) face.scale = about.value("scale", 1.0f);
  return face;
}

}  // namespace

Font::Font(std::vector<Face> faces, std::vector<ReadFace> rare)
    : faces_(std::move(faces)), rare_(std::move(rare)) {}

Font::Font(Ref<Texture> texture, std::vector<Symbol> symbols, float size, float line_height)
    : texture_(texture), symbols_(std::move(symbols)), size_(size), line_height_(line_height) {
  // Longest first, so that a search from the front meets "10" before "1". The symbol without text,
  // which fits anything, ends up last.
  std::stable_sort(symbols_.begin(), symbols_.end(),
                   [](const Symbol& a, const Symbol& b) { return a.text.size() > b.text.size(); });
}

Font::~Font() = default;

// Tries the waiting readers in order until one succeeds. Each is erased once tried, so a failing
// one does not run again. Adding a face may move the vector, so references into Faces() must not
// be kept across this call.
void Font::ReadRareFace() const {
  for (bool read = false; !read && !rare_.empty(); rare_.erase(rare_.begin()))
    read = Guarded("font", [this] { faces_.push_back(rare_.front()()); });
}

std::unique_ptr<Font> Font::Read(std::string_view json, std::string_view name, const ReadFile& read,
                                 Ref<Texture> texture) {
  std::vector<Face> faces;
  std::vector<ReadFace> rare;
  std::vector<Symbol> symbols;
  float size = 1;
  float line_height = 1;
  const auto guarded = [name](const std::string& place, auto&& part) {
    try {
      part();
    } catch (const std::exception& error) {
      LogError("font ", name, place, ": ", error.what());
    }
  };
  guarded("", [&] {
    const Json about = Json::parse(json);
    const Json all_faces = about.value("faces", Json::array());
    // Needs a name of its own: items() only refers to the object, and a temporary would be gone
    // before the loop runs.
    const Json all_symbols = about.value("symbols", Json::object());
    for (const Json& face : all_faces) {
      guarded(", faces", [&] { faces.push_back(FaceOf(face, read)); });
    }
    // The face's description and the reader are copied, as these functions run after this call has
    // returned.
    for (const Json& face : about.value("rare", Json::array()))
      rare.push_back([face, read] { return FaceOf(face, read); });
    for (const auto& [text, symbol] : all_symbols.items()) {
      guarded(", " + text, [&] { symbols.push_back(ReadSymbol(text, symbol)); });
    }
    if (symbols.empty()) return;
    size = about.at("size").get<float>();
    line_height = about.value("lineHeight", size);
  });
  if (faces.empty() && symbols.empty()) {
    texture = &Texture::Placeholder();
    // The box leaves a margin within its cell: 1 + 12 + 1 makes the advance of 14, and 2 + 16 + 2
    // the line height of 20.
    symbols = {{U"", {0, 0, 12, 16}, {1, 2}, 14}};
    size = line_height = 20;
  }
  auto font = faces.empty() ? std::make_unique<Font>(texture, std::move(symbols), size, line_height)
                            : std::make_unique<Font>(std::move(faces), std::move(rare));
  font->SetName(std::string(name));
  return font;
}

}  // namespace game
