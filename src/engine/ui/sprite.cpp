/*
 * Turns what a widget is set to show into quads. Each derived class answers Picture with an atlas
 * entry, or null for nothing, and the base takes size, texture, blending and shape from it. A
 * UISprite looks its name up anew each time, in its own atlas or the shared ones, whose version
 * tells it when its last drawing is outdated. A UITexture builds its entry from the texture and
 * the part of it that is chosen.
 */
#include "engine/ui/sprite.h"

#include <algorithm>

#include "engine/draw/texture.h"
#include "engine/scene/node.h"
#include "engine/ui/proportions.h"

namespace game {
namespace {

const ComponentClass<UISprite> kSprite;
const ComponentClass<UITexture> kTexture;
const ComponentClass<UI2DSprite> k2DSprite;

// The colour that stands for "without colour" wherever a colour is stored.
constexpr Color kGray = {0.004f, 0, 0, 1};

constexpr float kPixelsPerUnit = 2;  // of textures by themselves

std::vector<Ref<Atlas>> shared_atlases;
uint32_t shared_version = 0;

}  // namespace

bool UIBasicSprite::Gray() const {
  const Color color = GetColor();
  // Alpha is not compared, so a gray widget can fade and still counts as gray.
  return color.r == kGray.r && color.g == 0 && color.b == 0;
}

// The marker takes the place of the whole colour, so an earlier tint is lost; ShowGray leaves it
// alone.
void UIBasicSprite::SetGray(bool gray) { SetColor(gray ? kGray : Color()); }

void UIBasicSprite::ShowGray(bool gray) { Change(shows_gray_, gray, kLook); }

Vec2 UIBasicSprite::NaturalSize() const {
  const AtlasSprite* picture = Picture();
  if (!picture) return {};
  // The margin lies on both sides: a picture 100 wide with a margin of 4 counts as 92.
  const Vec2 size = picture->size - Vec2{2, 2} * picture->margin;
  // Frames and strips are made to be stretched.
  const bool stretches = !picture->border.Empty() || picture->tile_x || picture->tile_y;
  return stretches ? size : InProportion(size, WrittenSize());
}

Vec2 UIBasicSprite::MinimumSize() const {
  const AtlasSprite* picture = Picture();
  if (!picture || picture->border.Empty()) return {};
  const Border& border = picture->border;
  // The borders are measured with the margin in them: 20 at the left, 20 at the right and a margin
  // of 4 need a box 32 wide.
  return Vec2{border.left + border.right, border.bottom + border.top} - Vec2{2, 2} * picture->margin;
}

void UIBasicSprite::Fill(Quads& quads, const Matrix& to) const {
  const AtlasSprite* picture = Picture();
  if (!picture || !picture->texture) return;
  const Rect box = Box();
  SpriteShape shape;
  // A box from -50 with a width of 100 and a part of x 0.25 and width 0.5 give a shape from -25
  // with a width of 50.
  shape.box = {box.x + box.width * drawn_part_.x, box.y + box.height * drawn_part_.y,
               box.width * drawn_part_.width, box.height * drawn_part_.height};
  if (shape.box.width <= 0 || shape.box.height <= 0) return;
  shape.type = type_;
  // Only the default type gives way to the picture's wish to be tiled; a type such as filled is
  // kept.
  if (type_ == SpriteType::Sliced && (picture->tile_x || picture->tile_y)) shape.type = SpriteType::Tiled;
  shape.flip = flip_;
  shape.fill_centre = fill_center_;
  shape.direction = fill_direction_;
  shape.fill = fill_amount_;
  shape.invert = invert_;
  shape.grey = Gray() || shows_gray_;
  // The marker colour would tint the picture almost black, so the default colour stands in for it
  // and `grey` does the rest. With ShowGray the widget's own tint stays.
  shape.top = shape.bottom = Gray() ? Color() : GetColor().WithAlpha(1);
  AddSprite(quads, *picture, shape, to);
}

Ref<Texture> UIBasicSprite::PictureTexture() const {
  const AtlasSprite* picture = Picture();
  return picture ? picture->texture : nullptr;
}

Ref<Material> UIBasicSprite::PictureMaterial() const {
  const AtlasSprite* picture = Picture();
  return picture && picture->blend != Blend::Normal ? &Material::Plain(picture->blend) : nullptr;
}

void UISprite::SetSprite(std::string_view name) {
  if (sprite_ == name) return;
  sprite_.assign(name);
  Touch(kLook);
}

bool UISprite::ShowInstead(std::string_view name) {
  const bool found = !name.empty() && HasSprite(name);
  // An unknown name ends an earlier replacement just as an empty one does, so Picture falls back
  // to the sprite's own name.
  if (!found) name = {};
  if (instead_ != name) {
    instead_.assign(name);
    Touch(kLook);
  }
  return found;
}

void UISprite::AddSharedAtlas(Ref<Atlas> atlas) {
  std::erase(shared_atlases, nullptr);
  shared_atlases.push_back(atlas);
  // Each UISprite drawn under the old number now reports itself outdated, also one that found
  // nothing then.
  ++shared_version;
}

void UISprite::Fill(Quads& quads, const Matrix& to) const {
  searched_ = shared_version;
  UIBasicSprite::Fill(quads, to);
}

bool UISprite::Outdated() const { return searched_ != shared_version; }

const AtlasSprite* UISprite::Find(std::string_view name) const {
  // An atlas of its own is the only one searched: a name missing there is not looked for in the
  // shared ones.
  if (atlas_) return atlas_->Find(name);
  for (const Ref<Atlas>& atlas : shared_atlases) {
    if (const AtlasSprite* found = atlas ? atlas->Find(name) : nullptr) return found;
  }
  return sprite_atlas_ ? sprite_atlas_->Find(name) : nullptr;
}

const AtlasSprite* UISprite::Picture() const {
  if (!instead_.empty()) {
    if (const AtlasSprite* found = Find(instead_)) return found;
  }
  if (sprite_.empty()) return nullptr;
  if (const AtlasSprite* found = Find(sprite_)) return found;
  // No atlas had the name. The sprite's own atlas is asked once more through Get, or else the
  // first shared one, this time with the path of the node.
  const Ref<Atlas> blamed = atlas_ || shared_atlases.empty() ? Ref<Atlas>(atlas_) : shared_atlases.front();
  return blamed ? &blamed->Get(sprite_, node().Path()) : nullptr;
}

UITexture::UITexture() : texture_("texture") {}

void UITexture::SetTexture(Ref<Texture> texture) { Change(texture_, texture, kLook); }

void UITexture::SetUvRect(Rect uv) {
  Change(uv_corner_, Vec2{uv.x, uv.y}, kLook);
  Change(uv_size_, uv.Size(), kLook);
}

const AtlasSprite* UITexture::Picture() const {
  if (!texture_) return nullptr;
  const Vec2 pixels = {static_cast<float>(texture_->Width()), static_cast<float>(texture_->Height())};
  picture_.texture = texture_;
  picture_.uv = UvRect();
  // A texture 512 pixels wide of which half is shown, a uv width of 0.5, is 512 * 0.5 / 2 = 128
  // units wide. The entry is a member that each call fills again, so the pointer returned must not
  // be kept as a snapshot.
  picture_.size = pixels * picture_.uv.Size() / kPixelsPerUnit;
  return &picture_;
}

Ref<Material> UITexture::PictureMaterial() const { return material_; }

const AtlasSprite* UI2DSprite::Picture() const {
  return sprite_ && !sprite_->Sprites().empty() ? &sprite_->Sprites().front() : nullptr;
}

}  // namespace game
