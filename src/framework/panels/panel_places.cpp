/*
 * Records which tabs and scroll positions a panel shows, and later opens panels again in that
 * state. PlacesOf walks the widgets and stores values by path; OpenPlaces opens the panels and
 * hands each to ReturnTo, which looks the paths up again. Panels further down are not opened but
 * handed on in PanelHistory::below.
 */
#include "framework/panels/panel_places.h"

#include <algorithm>

#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
#include "engine/ui/scroll_view.h"
#include "framework/panels/panel_manager.h"
#include "framework/ui_context.h"

namespace game {
namespace {

const ComponentClass<PanelHistory> kHistoryClass;

constexpr double kLongestWait = 2;  // seconds until the lists have come

std::string PathWithin(const UIPanelCtrlBase& panel, const Component& part) {
  return part.node().Path().substr(panel.node().Path().size());
}

// Of the way, as much as leaves no end of the content free.
Vec3 WithinContent(const UIScrollView& view, Vec3 way) {
  // Zero always lies within the limits, so content shorter than the region stays put. With a
  // region from -300 to 100, content from -900 to 100 and no softness, way.y may run from 0 to
  // 600, and 800 becomes 600.
  const Rect content = view.Bounds(), region = view.Panel().FinalClipRegion();
  const Vec2 soft = view.Panel().clipSoftness;
  const auto limit = [](float part, float back, float on) {
    return std::clamp(part, std::min(back, 0.0f), std::max(on, 0.0f));
  };
  return {limit(way.x, region.Right() - soft.x - content.Right(), region.x + soft.x - content.x),
          limit(way.y, region.Top() - soft.y - content.Top(), region.y + soft.y - content.y)};
}

// Until the player moves the list himself.
Routine ScrollTo(Ref<UIScrollView> view, Vec3 place) {
  const double end = view->world().Clock().real_time + kLongestWait;
  while (view && !view->IsMoving() && view->world().Clock().real_time < end) {
    // Measured afresh each frame, since a list may still be filling: if 600 of 800 is possible
    // now, the other 200 follows once the content has grown. The loop runs on after arrival, so a
    // list that is laid out again is brought back too.
    const Vec3 way = WithinContent(*view, place - view->node().Position());
    if (way != Vec3()) view->MoveRelative(way);
    co_await NextFrame();
  }
}

// Calls `show` with each widget in sight at one of these paths.
template <class T, class F>
void ForEachAt(const UIPanelCtrlBase& panel, const std::vector<std::pair<std::string, T>>& places, F show) {
  for (const auto& [path, place] : places) {  // an outer one first, which brings the inner ones
    // Collected again for each path, because choosing an outer tab can bring widgets that an
    // earlier collection lacks.
    for (Component* part : panel.node().GetComponentsInChildren<Component>()) {
      if (PathWithin(panel, *part) == path) show(*part, place);
    }
  }
}

void ReturnTo(UIPanelCtrlBase& panel, const PanelPlace& place) {
  // Tabs come before scrolling, since they decide which lists are there.
  ForEachAt(panel, place.chosen, [](Component& part, int chosen) {
    for (const PlaceKeeper* keeper : PlaceKeeper::All()) {
      const int now = keeper->chosen(part);
      // The kNone test must come first: choose casts to a reference and would throw on a widget of
      // another class.
      if (now != PlaceKeeper::kNone && now != chosen) keeper->choose(part, chosen);
    }
  });
  ForEachAt(panel, place.scrolled, [&](Component& part, Vec3 position) {
    if (auto* view = dynamic_cast<UIScrollView*>(&part)) panel.StartRoutine(ScrollTo(view, position));
  });
}

}  // namespace

std::vector<const PlaceKeeper*>& PlaceKeeper::All() {
  static std::vector<const PlaceKeeper*> all;
  return all;
}

PanelPlaces PlacesOf(const UIPanelCtrlBase& panel) {
  const Ref<PanelHistory> history = panel.node().GetComponent<PanelHistory>();
  PanelPlaces places = history ? history->below : PanelPlaces();
  places.push_back({.id = panel.PanelID(), .args = history ? history->args : Args()});
  // Stays valid because places does not grow again below.
  PanelPlace& place = places.back();
  for (Component* part : panel.node().GetComponentsInChildren<Component>()) {
    for (const PlaceKeeper* keeper : PlaceKeeper::All()) {
      if (const int chosen = keeper->chosen(*part); chosen != PlaceKeeper::kNone)
        place.chosen.emplace_back(PathWithin(panel, *part), chosen);
    }
    if (dynamic_cast<UIScrollView*>(part))
      place.scrolled.emplace_back(PathWithin(panel, *part), part->node().Position());
  }
  return places;
}

KXTask<> OpenPlaces(PanelPlaces places) {
  UIPanelManager& panels = UIPanelManagerLocal::Instance();
  size_t first = places.size();
  // Goes down from the top to the nearest full screen. For screen A, screen B and dialog C it
  // stops at B, so B and C open and A waits in B's history. A panel that fails to load counts as
  // no screen, and without any screen all are opened.
  for (bool is_screen = false; first > 0 && !is_screen;) {
    const auto loading = panels.GetPanel(places[--first].id, false);
    const Ref<UIPanelCtrlBase> panel = co_await loading;
    is_screen = panel && panel->isFullscreen;
  }
  PanelPlaces below(places.begin(), places.begin() + static_cast<std::ptrdiff_t>(first));
  for (; first < places.size(); ++first) {
    const auto opening = panels.OpenPanelAwait(places[first].id, places[first].args);
    const Ref<UIPanelCtrlBase> panel = co_await opening;
    if (!panel) continue;
    // Emptied by the first panel that opens, so the waiting ones are handed on once; if an opening
    // fails, the next panel gets them.
    panel->node().GetComponent<PanelHistory>()->below = std::exchange(below, {});
    ReturnTo(*panel, places[first]);
  }
}

}  // namespace game
