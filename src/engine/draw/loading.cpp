/*
 * Builds textures, atlases and fonts from a package in two steps: each loader takes the source and
 * returns a function that completes the asset later. An atlas starts decoding its pictures in the
 * first step and collects them in the second. The functions for atlases and fonts hold the package
 * by reference, so it must still exist when they run, while name and text are copied.
 */
#include <map>
#include <nlohmann/json.hpp>

#include "engine/draw/atlas.h"
#include "engine/draw/font.h"
#include "engine/draw/streamed_texture.h"
#include "engine/draw/texture_loads.h"
#include "engine/package.h"

// How images, atlases and fonts come out of content packages.
namespace game {
namespace {

using Json = nlohmann::json;

AssetKind::Finish LoadTexture(const AssetSource& source) {
  return DecodePicture(source.package.Reader(source.name), source.name);
}

// The images are decoded together with the atlas and become assets of the same package.
AssetKind::Finish LoadAtlas(const AssetSource& source) {
  const std::string text = source.Bytes();
  const Json about = Json::parse(text);
  const auto first = about.at("texture").get<std::string>();
  std::map<std::string, AssetKind::Finish> pictures = {{first, nullptr}};
  for (const Json& sprite : about.value("sprites", Json::object())) {
    // Indexing adds a name only if it is not there yet, so a picture that several sprites share is
    // started once.
    if (sprite.contains("texture")) pictures[sprite["texture"]];
  }
  for (auto& [picture, decoded] : pictures) decoded = source.package.Start(picture);
  return [&package = source.package, name = source.name, text, first, pictures = std::move(pictures)] {
    Ref<Texture> texture;
    for (const auto& [picture, decoded] : pictures) {
      const auto finished = package.Finish(picture, ClassOf<Texture>(), decoded).As<Texture>();
      if (picture == first) texture = finished;
    }
    // The atlas gets the picture named at the top level; the other ones are finished above but not
    // passed on here.
    auto atlas = std::make_unique<Atlas>(text, name, texture ? texture : &Texture::Placeholder());
    auto* streamed = dynamic_cast<StreamedTexture*>(texture.Get());
    if (streamed && atlas->Sprites().size() == 1) streamed->SetBackdrop();
    return atlas;
  };
}

AssetKind::Finish LoadFont(const AssetSource& source) {
  return [&package = source.package, name = source.name, text = source.Bytes()] {
    // Rare letters are read later, when the package may be closed.
    std::map<std::string, std::function<std::string()>, std::less<>> files;
    for (const std::string& file : package.Names()) files.emplace(file, package.Reader(file));
    auto font = Font::Read(text, name, [files](std::string_view file) {
      const auto found = files.find(file);
      if (found == files.end()) throw GameError(Join("the package lacks ", file));
      return found->second();
    });
    // Without exceptions, text that is not JSON gives a discarded value in which contains() finds
    // nothing, so such a text just brings no bold font.
    const Json about = Json::parse(text, nullptr, false);
    if (about.contains("bold")) {
      font->bold = Package::Find(about["bold"].get<std::string>(), ClassOf<Font>()).As<Font>();
    }
    return font;
  };
}

const AssetKind kTexture(".png", ClassOf<Texture>(), LoadTexture);
const AssetKind kAtlas(".atlas", ClassOf<Atlas>(), LoadAtlas);
const AssetKind kFont(".font", ClassOf<Font>(), LoadFont);

}  // namespace
}  // namespace game
