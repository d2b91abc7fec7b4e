/*
 * Finds pictures drawn out of proportion or beyond their pixels, and bars whose filling
 * contradicts the count beside them. PictureFaults goes through the bars below the root and then
 * through the visible widgets, and asks the FaultOf for that kind, where an empty string means no
 * fault. Pictures are measured by their corners on the screen, so the scale of the nodes above
 * them counts too.
 */
#include "panels/picture_faults.h"

#include <algorithm>
#include <cmath>
#include <regex>

#include "engine/draw/camera.h"
#include "engine/draw/material.h"
#include "engine/draw/texture.h"
#include "engine/ui/dump.h"
#include "engine/ui/label.h"
#include "engine/ui/markup.h"
#include "engine/ui/panel.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/sprite.h"
#include "panels/sight.h"

namespace game {
namespace {

// For pictures this bounds a logarithm, so 4% wider passes and 5% does not; for bars it is a share
// of the whole length.
constexpr float kUnseen = 0.04f;    // a difference of the proportions that nobody sees
constexpr float kPlainPixels = 24;  // smaller ones are plain colours

std::string FaultOf(const UIBasicSprite& sprite) {
  Quads quads;
  sprite.Fill(quads, sprite.node().ToWorld());
  const Ref<Texture> texture = sprite.PictureTexture();
  const Ref<Camera> camera = Camera::ByLayer(sprite.Panel()->node().Layer());
  const bool is_strip = dynamic_cast<const UI2DSprite*>(&sprite) != nullptr;
  // Four corners make one plain quad; a sliced frame or a tiled picture has more.
  if (quads.size() != 4 || is_strip || !texture || !camera || sprite.PictureMaterial()) return "";
  const Vec2 pixels = {static_cast<float>(texture->Width()), static_cast<float>(texture->Height())};
  const auto side = [&](size_t to) {  // how long an edge is on the screen, and how many pixels it has
    const Vertex &from = quads[0], &end = quads[to];
    const Vec3 way = camera->WorldToScreen(end.position) - camera->WorldToScreen(from.position);
    return Vec2{way.Xy().Length(), ((end.uv - from.uv) * pixels).Length()};
  };
  // Corners 1 and 3 are the neighbours of corner 0.
  const Vec2 width = side(3), height = side(1);
  // Also keeps the divisions below from meeting a zero.
  if (std::min(width.y, height.y) < kPlainPixels || height.x <= 0) return "";
  // A picture of 100 by 50 pixels drawn at 300 by 100 gives 3 / 2, told as 150%.
  const float wider = width.x / width.y / (height.x / height.y);
  // The logarithm treats twice and half as wide alike.
  if (std::abs(std::log(wider)) > kUnseen)
    return Join("is drawn ", std::lround(wider * 100), "% as wide as its proportions");
  const float larger = width.x / width.y;
  // The proportions fit by now, so one side speaks for both.
  return larger > 1 + kUnseen ? Join("is enlarged to ", std::lround(larger * 100), "% of its pixels") : "";
}

// How full a bar is, where a count such as "3/5" stands beside it.
std::string FaultOf(const UIProgressBar& bar) {
  static const std::regex kCount("([0-9]+)/([0-9]+)");
  constexpr std::string_view kOthers[] = {"hp", "clock", "favourBar"};  // beside the count of something else
  if (std::ranges::count(kOthers, bar.node().Name()) > 0) return "";
  std::vector<float> shares;
  for (const UILabel* label : bar.node().Parent()->GetComponentsInChildren<UILabel>()) {
    std::string text = WithoutMarkup(label->Text());
    // "1,200/2,000" has to read as 1200/2000, a share of 0.6.
    std::erase(text, ',');
    std::smatch count;
    if (IsInSight(label->node()) && std::regex_match(text, count, kCount) && std::stoll(count[2]) > 0)
      shares.push_back(std::min(std::stof(count[1]) / std::stof(count[2]), 1.0f));
  }
  // With several counts nothing tells which one is the bar's, so it passes.
  const bool fits =
      shares.size() != 1 || std::abs(shares.front() - std::clamp(bar.Value(), 0.0f, 1.0f)) < kUnseen;
  return fits ? ""
              : Join("stands at ", std::lround(bar.Value() * 100), "%, but the count beside it at ",
                     std::lround(shares.front() * 100), "%");
}

}  // namespace

std::vector<std::string> PictureFaults(const Node& root) {
  std::vector<std::string> faults;
  for (const UIProgressBar* bar : root.GetComponentsInChildren<UIProgressBar>()) {
    const std::string fault = IsInSight(bar->node()) ? FaultOf(*bar) : "";
    if (!fault.empty()) faults.push_back(Join("the bar at ", PlaceOf(bar->node(), root), " ", fault));
  }
  for (const VisibleWidget& shown : VisibleWidgets()) {
    const auto sprite = shown.node->GetComponent<UIBasicSprite>();
    // A node may carry several widgets; the type ensures that the sprite is the one listed.
    if (!sprite || shown.type != sprite->Class().Name() || !shown.node->IsUnder(&root)) continue;
    const std::string fault = FaultOf(*sprite);
    if (!fault.empty())
      faults.push_back(Join("the picture ", shown.text, " at ", PlaceOf(*shown.node, root), " ", fault));
  }
  return faults;
}

}  // namespace game
