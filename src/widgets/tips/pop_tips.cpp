/*
 * Shows short messages above all screens, either rising one after another or opening in one fixed
 * place. Rising messages wait in a queue, and each update starts at most one of them, once all
 * that are moving have left room below. Their strips are kept in tips_ and used again after End(),
 * so there are only as many as were needed at once. The other kind has a single strip, which a new
 * message takes over at once.
 */
#include "widgets/tips/pop_tips.h"

#include <array>

#include "engine/draw/screen.h"
#include "engine/scene/world.h"
#include "engine/ui/panel.h"
#include "engine/ui/tween.h"
#include "framework/layout/paper.h"
#include "framework/panels/panel.h"
#include "framework/ui_context.h"
#include "panels/CommonRewardPanel.h"
#include "shell/game_state.h"

namespace game {
namespace {

const ComponentClass<FlyTipsCtrl> kFly;
const ComponentClass<PopTipsCtrl> kPop;
const ComponentClass<PopTipsView> kView;

const Vec3 kStart = {0, -200};
constexpr float kRoom = 70;  // that the next one needs below
constexpr float kSpeed = 300;
constexpr float kPush = 50;                            // more speed at the start, in proportion to the frame
constexpr float kRest = 0.8f, kRestPerLetter = 0.03f;  // seconds
constexpr float kLeastWidth = 500, kLeastHeight = 48, kMargin = 40, kMarginAbove = 20;
constexpr int kDepth = 10000;         // above every screen
constexpr float kAboveResult = 200;   // of a fight, whose buttons lie below
constexpr float kAboveRewards = 290;  // which the player wants to see
constexpr float kBelowRoads = 155;    // above the lower edge, where nobody fights

// Text in the default colour goes out without colour marks; any other is wrapped, as in
// [ff0000]text[-].
void Write(UILabel& label, const FlowTextData& data) {
  const bool plain = data.color.empty() || data.color == FlowTextData().color;
  label.SetText(plain ? data.text : Join("[", data.color, "]", data.text, "[-]"));
}

bool IsDialogOpen() {
  const UiContext& context = UiContext::Current();
  return std::ranges::any_of(std::array{&context.scene, &context.global}, [](const UIPanelManager* panels) {
    const auto top = panels->GetTopPanel();
    return top && top->useBlackBg;
  });
}

// Gives the height of the view's node, to which all strips are relative. The order matters: an
// open reward panel wins even during a battle. For a screen 640 high, the battle case without a
// dialog gives 155 - 320 = -165.
float MiddleOfMessages() {
  if (!UiContext::Exists()) return 0;
  if (UIPanelManagerGlobal::Instance().IsPanelOpen(panels::CommonRewardPanel)) return kAboveRewards;
  if (!GameStateManager::Instance().IsInPveBattle()) return 0;
  return IsDialogOpen() ? kAboveResult : kBelowRoads - MainScreen().Size().y / 2;
}

// A strip with a text, around the node's own place.
template <class T>
T& MakeStrip(Node& parent, std::string_view name) {
  Node& node = parent.world().NewNode(name, &parent);
  // It stays hidden until Init, and a sample for cloning is never shown itself.
  node.SetActive(false);
  auto& tip = node.AddComponent<T>();
  UISprite& strip = paper::Sheet(node, "strip", "ui/toast", {0, 0, kLeastWidth, kLeastHeight});
  strip.SetPivot(Pivot::Center);
  strip.node().SetPosition({});
  UILabel& text = paper::Text(node, "text", {}, "", paper::Type::Text, 20, paper::kText, Pivot::Center);
  text.node().SetPosition({0, 2});
  tip.noticeST = &text;
  // Only a strip type with a noticeBg field gets the sheet, so that it can resize it; for the
  // other the sheet keeps its least size.
  if constexpr (requires { tip.noticeBg; }) tip.noticeBg = &strip;
  return tip;
}

}  // namespace

void FlyTipsCtrl::Init(const FlowTextData& data, Vec3 startlocal) {
  // Longer texts rest longer: a size of 20 gives 0.8 + 20 * 0.03 = 1.4 seconds.
  rest_ = kRest + kRestPerLetter * static_cast<float>(data.text.size());
  isActived_ = true;
  node().SetPosition(startlocal);
  node().SetScale(1);
  node().SetActive(true);
  Write(*noticeST, data);
  if (!noticeBg) return;
  // The label must have its text by now, since its size decides that of the strip. A text 480 wide
  // gets 520, a text 100 wide the least width of 500.
  noticeBg->SetSize({std::max(kLeastWidth, noticeST->Width() + kMargin),
                     std::max(kLeastHeight, noticeST->Height() + kMarginAbove)});
  noticeBg->SetShown(data.bgActive);
}

// Counts from kStart, not from the place given to Init, so both must agree. The mark is -200 + 70
// = -130.
bool FlyTipsCtrl::HasRisen() const { return node().Position().y > kStart.y + kRoom; }

void FlyTipsCtrl::OnUpdate() {
  if (!isActived_) return;
  const float seconds = world().Clock().real_delta;
  float y = node().Position().y;
  if (y < 0) {
    // At 0.02 seconds a frame this is 0.02 * (0.02 * 50 + 300) = 6.02 at the start and 6 once it
    // has risen. The cap at 0 makes it land exactly there, where Rests() becomes true and the rest
    // time begins to run.
    y = std::min(0.0f, y + seconds * (seconds * (HasRisen() ? 0 : kPush) + kSpeed));
    node().SetPosition({0, y});
  } else if ((rest_ -= seconds) < 0) {
    End();
  }
}

void FlyTipsCtrl::End() {
  isActived_ = false;
  node().SetActive(false);
}

void PopTipsCtrl::Init(const FlowTextData& data, Vec3 startlocal) {
  node().SetPosition(startlocal);
  node().SetScale(0);
  node().SetActive(true);
  Write(*noticeST, data);
  TweenScale::Start(node(), flowTime, {1, 1, 1});
  CallLater(&PopTipsCtrl::HideAffer, stateTime);  // what an earlier one scheduled counts as well
}

void PopTipsView::OnWake() {
  if (!node().GetComponent<UIPanel>()) node().AddComponent<UIPanel>().SetDepth(kDepth);
  // What a layout has set stays; only a missing sample is made here.
  if (!flyTipsPrefab) flyTipsPrefab = &MakeStrip<FlyTipsCtrl>(node(), "fly");
  if (!popTipsCtrl) popTipsCtrl = &MakeStrip<PopTipsCtrl>(node(), "pop");
}

void PopTipsView::Pop(const FlowTextData& data, bool bfly) {
  if (bfly) {
    // OnUpdate starts it when there is room. Messages still waiting when the view is disabled are
    // dropped.
    waiting_.push_back(data);
  } else {
    popTipsCtrl->Init(data, kStart);
  }
}

void PopTipsView::OnUpdate() {
  node().SetPosition({0, MiddleOfMessages()});
  // The newest takes the place of the one before, which would stick out behind it.
  Ref<FlyTipsCtrl> last;
  // Goes through the strips in any order and keeps the one with the highest sibling index, which
  // is the newest because each start moves its strip to the end.
  for (const Ref<FlyTipsCtrl>& tip : tips_) {
    if (!tip->Rests()) continue;
    const bool newer = !last || tip->node().SiblingIndex() > last->node().SiblingIndex();
    if (last) (newer ? last : tip)->End();
    if (newer) last = tip;
  }
  const auto leaves_room = [](const auto& tip) { return tip->LeavesRoom(); };
  // The strip started last holds back the next one until it is above -130, about a quarter of a
  // second at this speed.
  if (waiting_.empty() || !std::ranges::all_of(tips_, leaves_room)) return;
  auto idle = std::ranges::find_if(tips_, [](const auto& tip) { return !tip->isActived(); });
  if (idle == tips_.end()) {
    Node& tip = flyTipsPrefab->node().Clone(&node());
    idle = tips_.insert(idle, tip.GetComponent<FlyTipsCtrl>());
  }
  (*idle)->Init(waiting_.front(), kStart);
  (*idle)->node().SetSiblingIndex(static_cast<int>(node().Children().size()));  // over those that rest
  waiting_.pop_front();
}

}  // namespace game
