#include <nlohmann/json.hpp>

#include "engine/draw/atlas.h"
#include "engine/draw/font.h"
#include "engine/draw/streamed_texture.h"
#include "engine/package.h"

// How images, atlases and fonts come out of content packages.
namespace game {
namespace {

using Json = nlohmann::json;

AssetKind::Finish LoadTexture(const AssetSource& source) {
  return Texture::Decode(source.Bytes(), source.name);
}

// The image is decoded together with the atlas and becomes an asset of the same package.
AssetKind::Finish LoadAtlas(const AssetSource& source) {
  const std::string text = source.Bytes();
  const auto picture = Json::parse(text).at("texture").get<std::string>();
  return [&package = source.package, name = source.name, text, picture,
          decoded = source.package.Start(picture)] {
    const auto texture = package.Finish(picture, ClassOf<Texture>(), decoded).As<Texture>();
    auto atlas = std::make_unique<Atlas>(text, name, texture ? texture : &Texture::Placeholder());
    auto* streamed = dynamic_cast<StreamedTexture*>(texture.Get());
    if (streamed && atlas->Sprites().size() == 1) streamed->SetBackdrop();
    return atlas;
  };
}

AssetKind::Finish LoadFont(const AssetSource& source) {
  return [&package = source.package, name = source.name, text = source.Bytes()] {
    auto font = Font::Read(text, name, [&package](std::string_view file) { return package.Bytes(file); });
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
