#include "atlas_packer.h"

#include <algorithm>
#include <numeric>

#include "engine/base/error.h"

namespace game {
namespace {

// Pictures of this size are seen one at a time, so they lie on pages small enough for a single frame to send
// to the graphics card. Smaller ones are drawn together, which takes one texture.
constexpr size_t kLargePicture = 400 * 400;  // on average
constexpr size_t kPagePixels = 1 << 20;

// A texture that is filled from its top. The line below what is taken is kept as steps from left to right.
class Skyline {
 public:
  explicit Skyline(int width) : steps_{{0, 0, width}} {}

  // Takes the highest place that is free, the leftmost of several.
  Place Put(Size size) {
    size_t best = 0;
    int best_y = -1;
    for (size_t i = 0; i < steps_.size(); ++i) {
      const int y = TopAt(i, size.width);
      if (y >= 0 && (best_y < 0 || y < best_y)) {
        best = i;
        best_y = y;
      }
    }
    const Place place = {steps_[best].x, best_y};
    Take(best, size.width, best_y + size.height);
    return place;
  }
  int Height() const {
    return std::max_element(steps_.begin(), steps_.end(), [](auto& a, auto& b) { return a.y < b.y; })->y;
  }

 private:
  struct Step {
    int x, y, width;
  };

  // Where a rectangle that begins at a step would lie; -1 if it sticks out to the right.
  int TopAt(size_t first, int width) const {
    int y = 0;
    for (size_t i = first; width > 0; ++i) {
      if (i == steps_.size()) return -1;
      y = std::max(y, steps_[i].y);
      width -= steps_[i].width;
    }
    return y;
  }
  void Take(size_t at, int width, int y) {
    const Step taken = {steps_[at].x, y, width};
    const auto first = steps_.begin() + static_cast<std::ptrdiff_t>(at);
    auto last = first;
    while (last != steps_.end() && last->width <= width) width -= (last++)->width;
    if (width > 0) {
      last->x += width;
      last->width -= width;
    }
    steps_.insert(steps_.erase(first, last), taken);
  }

  std::vector<Step> steps_;
};

// With its edge pixels repeated around it.
void Paint(Picture& texture, const Picture& picture, Place at) {
  for (int y = -kBorder; y < picture.height + kBorder; ++y) {
    for (int x = -kBorder; x < picture.width + kBorder; ++x) {
      texture.At(at.x + x, at.y + y) =
          picture.At(std::clamp(x, 0, picture.width - 1), std::clamp(y, 0, picture.height - 1));
    }
  }
}

size_t AreaOf(std::span<const Sprite> sprites) {
  size_t area = 0;
  for (const Sprite& sprite : sprites) area += sprite.picture.pixels.size();
  return area;
}

// As many as fit, at least one.
std::span<const Sprite> FirstPage(std::span<const Sprite> sprites, size_t most_pixels) {
  size_t count = 1;
  while (count < sprites.size() && AreaOf(sprites.first(count + 1)) <= most_pixels) ++count;
  return sprites.first(count);
}

Picture PaintPage(std::span<const Sprite> sprites, nlohmann::ordered_json& about) {
  std::vector<Size> sizes;
  for (const Sprite& sprite : sprites) sizes.push_back({sprite.picture.width, sprite.picture.height});
  const auto [size, places] = Arrange(sizes);
  if (places.empty()) throw GameError("too much for one texture: split the folder");

  Picture texture(size.width, size.height);
  for (size_t i = 0; i < sprites.size(); ++i) {
    const auto& [name, details, picture] = sprites[i];
    Paint(texture, picture, places[i]);
    auto& entry = about[name];
    entry["rect"] = {places[i].x, places[i].y, picture.width, picture.height};
    if (details.is_object()) entry.update(details);
    entry.erase("size");  // the rectangle has it
  }
  return texture;
}

}  // namespace

Arrangement Arrange(const std::vector<Size>& sizes) {
  std::vector<size_t> order(sizes.size());
  std::iota(order.begin(), order.end(), size_t(0));
  std::stable_sort(order.begin(), order.end(),
                   [&](size_t a, size_t b) { return sizes[a].height > sizes[b].height; });
  int widest = 1;
  for (const Size& size : sizes) widest = std::max(widest, size.width + 2 * kBorder);

  Arrangement best;
  for (int width = widest; width <= kLargestTexture; width += 32) {
    Skyline skyline(width);
    std::vector<Place> places(sizes.size());
    for (const size_t i : order) {
      const Place place = skyline.Put({sizes[i].width + 2 * kBorder, sizes[i].height + 2 * kBorder});
      places[i] = {place.x + kBorder, place.y + kBorder};
    }
    const int height = skyline.Height();
    const bool is_smaller = best.places.empty() || width * height < best.texture.width * best.texture.height;
    if (height <= kLargestTexture && is_smaller) best = {{width, height}, std::move(places)};
  }
  return best;
}

std::vector<AtlasPage> MakeAtlas(std::span<const Sprite> sprites, const std::string& name,
                                 nlohmann::ordered_json& about) {
  const size_t most = AreaOf(sprites) / sprites.size() < kLargePicture ? ~size_t{} : kPagePixels;
  std::vector<AtlasPage> pages;
  while (!sprites.empty()) {
    const auto page = FirstPage(sprites, most);
    sprites = sprites.subspan(page.size());
    const std::string texture = pages.empty() ? name + ".png" : Join(name, ".", pages.size() + 1, ".png");
    pages.push_back({texture, PaintPage(page, about["sprites"])});
    if (pages.size() == 1) continue;
    for (const Sprite& sprite : page) about["sprites"][sprite.name]["texture"] = texture;
  }
  return pages;
}

}  // namespace game
