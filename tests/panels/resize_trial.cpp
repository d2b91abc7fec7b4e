#include "panels/resize_trial.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <set>

#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/ui/dump.h"
#include "engine/ui/panel.h"
#include "framework/panels/panel.h"
#include "framework/panels/panel_sample.h"
#include "panels/panel_trial.h"
#include "panels/sight.h"
#include "panels/stale_trial.h"
#include "panels/tried_panel.h"

namespace game {
namespace {

constexpr int kPagesResized = 6;
constexpr double kStandsStill = 0.7;  // seconds between two looks
constexpr float kUnnoticed = 8;       // units: beside a clock, which is wider at some times

// From a window as the game opens it to one that is high, a very wide and a small one.
constexpr Screen kShapes[] = {{1000, 800}, {1728, 720}, {640, 480}};

// What begins elsewhere when it is opened anew.
constexpr std::string_view kBeginElsewhere[] = {
    // at what is new since the last look
    "City/ChangeIconPanel",
    "City/MailPanel",
    // where the player stands, however far he has scrolled
    "City/DoubleTowerMainPanel",
    "City/UICrossAllianceMainPanel",
    // with another draw
    "City/StatuePartsTenUpPopup",
};

using Boxes = std::map<std::string, std::vector<VisibleWidget>>;  // by their place in the panel

// What is left of a widget within all that clips it.
Rect SeenPart(const VisibleWidget& shown) {
  Rect seen = shown.rect;
  const auto widget = shown.node->GetComponent<UIWidget>();
  for (Ref<UIPanel> panel = widget ? widget->Panel() : nullptr; panel; panel = panel->Outer()) {
    const Ref<Camera> camera = Camera::ByLayer(panel->node().Layer());
    if (!panel->Clips() || !camera) continue;
    const auto corners = panel->WorldCorners();
    const Vec3 low = camera->WorldToScreen(corners[0]), high = camera->WorldToScreen(corners[2]);
    const float left = std::max(seen.x, low.x), bottom = std::max(seen.y, low.y);
    seen = {left, bottom, std::min(seen.Right(), high.x) - left, std::min(seen.Top(), high.y) - bottom};
  }
  return seen;
}

// Clocks go on, dots go out once the player has looked, and dolls change places.
bool MayDiffer(const VisibleWidget& shown) {
  const bool is_text = shown.type == "UILabel";
  return shown.type == "UIWidget" || shown.type == "UIModel" || shown.type == "UIEffectLayer" ||
         shown.text == "ui/dot" ||
         (is_text && (shown.text.empty() || !LineOf("", shown.text).seconds.empty()));
}

Boxes WhereAllStands(const Node& panel) {
  Boxes boxes;
  for (VisibleWidget shown : VisibleWidgets()) {
    if (!shown.node->IsUnder(&panel) || MayDiffer(shown)) continue;
    shown.rect = SeenPart(shown);
    if (std::min(shown.rect.width, shown.rect.height) > 0)
      boxes[PlaceOf(*shown.node, panel)].push_back(shown);
  }
  return boxes;
}

// Another text takes another width.
bool StandsLike(const VisibleWidget& one, const VisibleWidget& other) {
  const Rect &a = one.rect, &b = other.rect;
  if (one.type == "UILabel" && one.text != other.text) return a.Overlaps(b);
  const auto near = [](float x, float y) { return std::abs(x - y) <= kUnnoticed; };
  return near(a.x, b.x) && near(a.y, b.y) && near(a.Right(), b.Right()) && near(a.Top(), b.Top());
}

// Of what is hardly in sight, nobody misses the rest.
bool Lacks(const Boxes& all, const std::string& place, const VisibleWidget& shown) {
  const auto found = all.find(place);
  return std::min(shown.rect.width, shown.rect.height) > 2 * kUnnoticed &&
         (found == all.end() || std::ranges::none_of(found->second, [&](const VisibleWidget& each) {
            return StandsLike(each, shown);
          }));
}

std::set<std::string> Differences(const Boxes& a, const Boxes& b) {
  std::set<std::string> places;
  for (const auto& [these, those] : {std::pair(&a, &b), std::pair(&b, &a)}) {
    for (const auto& [place, boxes] : *these) {
      if (std::ranges::any_of(boxes, [&](const VisibleWidget& each) { return Lacks(*those, place, each); }))
        places.insert(place);
    }
  }
  return places;
}

// The first of them that the others lack.
std::string Told(const Boxes& all, const std::string& place, const Boxes& others) {
  const auto found = all.find(place);
  if (found == all.end()) return "nowhere";
  const auto lacking = std::ranges::find_if(
      found->second, [&](const VisibleWidget& each) { return Lacks(others, place, each); });
  if (lacking == found->second.end()) return Join("at ", found->second.size(), " places");
  const Rect& box = lacking->rect;
  return Join("at ", std::lround(box.x), ",", std::lround(box.y), " with ", std::lround(box.width), "x",
              std::lround(box.height));
}

void Resize(const Screen& shape) {
  MainScreen().pixel_width = shape.pixel_width;
  MainScreen().pixel_height = shape.pixel_height;
}

class ResizeTrial {
 public:
  ResizeTrial(RunningGame& game, const std::string& id, const TrialListener& listener)
      : game_(game), panel_(game, id), listener_(listener) {}

  void Run(ServerProcess& server) {
    for (int tab = -1; tab < std::min(tabs_, kPagesResized); ++tab) {
      listener_.begins(tab < 0 ? "opening" : Join("tab ", tab));
      Resize({});
      game_.SignIn(PanelSample::Of(panel_.Id()).player, server);
      panel_.Prepare();
      panel_.OpenAtTab(tab);  // what the player sees for the first time may stand elsewhere
      if (tab < 0) tabs_ = static_cast<int>(panel_.Tabs().size());
      TryTab(tab);
    }
  }

 private:
  void TryTab(int tab) {
    panel_.OpenAnew(tab);
    std::vector<Boxes> left;
    for (const Screen& shape : kShapes) {
      Resize(shape);
      left.push_back(Watch());
    }
    if (!panel_.Panel()) return;  // it has closed itself
    for (size_t i = 0; i < std::size(kShapes); ++i) {
      Resize(kShapes[i]);
      panel_.OpenAnew(tab);
      Compare(kShapes[i], tab, left[i]);
    }
  }

  // Notes what moves by itself.
  Boxes Watch() {
    game_.Pass(kStandsStill);
    const auto look = [this] { return panel_.Panel() ? WhereAllStands(panel_.Panel()->node()) : Boxes(); };
    const Boxes seen = look();
    for (int again = 0; again < 2; ++again) {
      game_.Pass(kStandsStill);
      moving_.merge(Differences(seen, look()));
    }
    return seen;
  }

  void Compare(const Screen& shape, int tab, const Boxes& left) {
    const Boxes anew = Watch();
    std::set<std::string> stale = Differences(left, anew);
    if (stale.empty()) return;
    panel_.OpenAnew(tab);
    moving_.merge(Differences(anew, Watch()));  // by chance
    for (const std::string& place : stale) {
      if (!moving_.contains(place))
        listener_.finds(Join("resized to ", shape.pixel_width, "x", shape.pixel_height, ", ", place,
                             " stands ", Told(left, place, anew), ", opened anew ", Told(anew, place, left)));
    }
  }

  RunningGame& game_;
  TriedPanel panel_;
  const TrialListener& listener_;
  int tabs_ = 0;
  std::set<std::string> moving_;
};

}  // namespace

void TryResizing(RunningGame& game, ServerProcess& server, const std::string& id,
                 const TrialListener& listener) {
  if (!ShowsAMoment(id) && std::ranges::count(kBeginElsewhere, id) == 0)
    ResizeTrial(game, id, listener).Run(server);
}

}  // namespace game
