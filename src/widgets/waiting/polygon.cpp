/*
 * Fills a polygon in software. StartDrawPolygon lays four sample lines through each pixel row, and
 * CoverLine adds to each pixel the share of it that lies inside. The sums become grey levels of a
 * texture that the component owns, and ShowTexture then passes it on: the base does nothing there,
 * SubPolygon gives it to the UITexture beside it.
 */
#include "widgets/waiting/polygon.h"

#include "engine/draw/image.h"
#include "engine/scene/node.h"
#include "engine/ui/sprite.h"

namespace game {
namespace {

const ComponentClass<PolygonBase> kPolygonBaseClass;
const ComponentClass<SubPolygon> kSubPolygonClass;

// Adds how much of each pixel lies inside the polygon on the line at height `y`.
void CoverLine(std::span<const Vec2> points, float y, std::vector<float>& cover) {
  std::vector<float> crossings;
  for (size_t i = 0; i < points.size(); ++i) {
    const Vec2 a = points[i], b = points[(i + 1) % points.size()];
    // Counting only one end as below makes a corner on the line count once and skips level edges.
    // So crossings come in pairs, and the division below is never by zero.
    if ((a.y <= y) == (b.y <= y)) continue;
    const float x = Lerp(a.x, b.x, (y - a.y) / (b.y - a.y));
    // Edges beyond the sides are moved to the border, which keeps the pixel index in range. NaN is
    // replaced because clamp lets it through and sorting needs ordered values.
    crossings.push_back(std::isnan(x) ? 0 : std::clamp(x, 0.0f, static_cast<float>(cover.size())));
  }
  std::ranges::sort(crossings);
  for (size_t i = 1; i < crossings.size(); i += 2) {
    // Crossings at 1.25 and 3.5 add 0.75 to pixel 1, 1 to pixel 2 and 0.5 to pixel 3.
    for (float x = std::floor(crossings[i - 1]); x < crossings[i]; ++x) {
      cover[static_cast<size_t>(x)] += std::min(x + 1, crossings[i]) - std::max(x, crossings[i - 1]);
    }
  }
}

}  // namespace

void PolygonBase::StartDrawPolygon(std::span<const Vec2> points, int width, int height) {
  constexpr float kLinesPerRow = 4;
  Image image(std::max(width, 1), std::max(height, 1));
  for (int row = 0; row < image.height; ++row) {
    std::vector<float> cover(image.width);
    // The lines lie at 1/8, 3/8, 5/8 and 7/8 of the row.
    for (float line = 0.5f; line < kLinesPerRow; ++line) {
      CoverLine(points, static_cast<float>(row) + line / kLinesPerRow, cover);
    }
    for (int x = 0; x < image.width; ++x) {
      // A pixel covered on two of four lines has cover 2 and gets level 127.
      const auto level = TruncTo<uint8_t>(cover[x] / kLinesPerRow * 255);
      image.At(x, row) = {level, level, level, level};
    }
  }
  // This destroys the former texture, so ShowTexture has to follow to hand out the new one.
  texture_ = std::make_unique<Texture>(std::move(image));
  ShowTexture();
}

void SubPolygon::ShowTexture() { node().GetComponent<UITexture>()->SetTexture(renderTexture()); }

}  // namespace game
