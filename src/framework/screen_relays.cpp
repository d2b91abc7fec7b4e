/*
 * Two components that follow screen and pointer signals, to which both subscribe in OnWake. One
 * recomputes its node's x and its widget's width when the screen's aspect ratio changes. The other
 * judges a drag in two steps: the start handler stores place, time and a flag, and the end handler
 * reads them to send at most one message.
 */
#include "framework/screen_relays.h"

#include "engine/draw/screen.h"
#include "engine/input.h"
#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/system.h"

namespace game {
namespace {

constexpr float k4_3 = 1.33333f, k3_2 = 1.5f, k16_9 = 1.77777f;

constexpr double kLongestSlide = 0.3;  // seconds
constexpr float kShortestSlide = 50;
constexpr float kStraight = 0.9f;  // of the way has to be sideways

// Piecewise linear between the three shapes, held constant beyond the outer two. With 10, 20 and
// 30, a ratio of 1.6 gives about 23.6.
float ByRatio(float ratio, float at4_3, float at3_2, float at16_9) {
  if (ratio < k4_3) return at4_3;
  if (ratio < k3_2) return InterPosByRatio(ratio, k4_3, k3_2, at4_3, at3_2);
  if (ratio < k16_9) return InterPosByRatio(ratio, k3_2, k16_9, at3_2, at16_9);
  return at16_9;
}

}  // namespace

static const ComponentClass<UIFullScreenAdaption> kAdaption;
static const ComponentClass<UISlideMessage> kSlide;

float InterPosByRatio(float cur, float ratioA, float ratioB, float posA, float posB) {
  return (cur - ratioA) / (ratioB - ratioA) * (posB - posA) + posA;
}

void UIFullScreenAdaption::OnWake() {
  UISystem::Current().screenResized.Add(this, &UIFullScreenAdaption::DoAdaption);
  DoAdaption();
}

void UIFullScreenAdaption::DoAdaption() {
  const Vec2 screen = MainScreen().Size();
  const float ratio = screen.x / screen.y;
  if (ratio == adapted_to_) return;
  adapted_to_ = ratio;
  if (adaptionType != EmUIAdaptionType::size) {
    // From 3:2 up the height stays 640 and the width grows, to about 1138 at 16:9; narrower
    // screens keep 960.
    const float width = ratio >= k3_2 ? ratio * PERFECT_UI_HEIGHT : PERFECT_UI_WIDTH;
    Vec3 position = node().Position();
    position.x = width * ByRatio(ratio, percentPos4_3, percentPos3_2, percentPos16_9) * 0.01f;
    node().SetPosition(position);
  }
  const auto widget = node().GetComponent<UIWidget>();
  if (adaptionType != EmUIAdaptionType::pos && widget) {
    widget->SetWidth(std::trunc(ByRatio(ratio, width4_3, width3_2, width16_9)));
  }
}

void UISlideMessage::OnWake() {
  PointerEvents::Current().dragStarted.Add(this, &UISlideMessage::OnDragStarted);
  PointerEvents::Current().dragEnded.Add(this, &UISlideMessage::OnDragEnded);
}

bool UISlideMessage::Concerns(const Node& dragged) const {
  return containPanel && !containPanel->node().HiddenInTree() && dragged.IsUnder(&containPanel->node());
}

void UISlideMessage::OnDragStarted(Node& dragged) {
  // While one slide is tracked, a further drag must not overwrite its start.
  if (sliding_ || !Concerns(dragged)) return;
  // A list that scrolls sideways keeps its own swipes.
  const auto scrolls = dragged.GetComponent<UIDragScrollView>();
  if (scrolls && scrolls->scrollView && scrolls->scrollView->movement == ScrollMovement::Horizontal) return;
  start_ = Input::Current().Position();
  const Vec2 size = {slideRegionWidth, slideRegionHeight};
  const Rect region = Rect::Around(slideRegionPos.Xy() + MainScreen().Size() * 0.5f, size);
  sliding_ = region.Contains(start_);
  started_ = world().Clock().real_time;
}

void UISlideMessage::OnDragEnded(Node& dragged) {
  if (!sliding_ || !Concerns(dragged)) return;
  sliding_ = false;
  const Vec2 way = Input::Current().Position() - start_;
  // Passing the distance test also means that the length divided by below is not zero.
  if (world().Clock().real_time - started_ > kLongestSlide || std::abs(way.x) < kShortestSlide) return;
  // This is the cosine of the swipe's angle, signed by direction: 100 across and 40 up gives 0.93
  // and counts, 100 and 50 gives 0.89 and does not.
  const float sideways = way.x / way.Length();
  if (std::abs(sideways) <= kStraight || !msgReceiver || !msgReceiver->IsActiveInScene()) return;
  msgReceiver->Send(msgHandle, {sideways > 0 ? EmSlideDirection::right : EmSlideDirection::left},
                    Receiver::Required);
}

}  // namespace game
