#include "framework/panels/overlays.h"

#include "engine/draw/renderer.h"
#include "engine/scene/box_collider.h"
#include "engine/scene/component_class.h"
#include "engine/ui/input_field.h"
#include "engine/ui/sprite.h"
#include "engine/ui/system.h"
#include "engine/ui/tween.h"
#include "framework/panels/holds_work.h"
#include "framework/panels/still.h"
#include "framework/ui_context.h"

namespace game {
namespace {

constexpr Color kDim = Color::Hex(0x1F1430, 0.68f);
constexpr int kDepthWithoutPanel = 300;
constexpr float kFade = 0.14f;
// A tap that comes earlier was meant for what lay there before. The frame in which a panel loads is long, and
// nobody has seen anything during it.
constexpr float kTimeToSee = 0.3f, kLongestFrame = 0.1f;

bool LiesAbove(const UIPanelCtrlBase& a, const UIPanelCtrlBase& b) {
  return std::pair(a.panel()->Depth(), a.OpenOrder()) > std::pair(b.panel()->Depth(), b.OpenOrder());
}

UITexture& AddPicture(Node& node) {
  auto& picture = node.AddComponent<UITexture>();
  picture.left = Edge{0, 0, true};
  picture.right = Edge{1, 0, true};
  picture.bottom = Edge{0, 0, true};
  picture.top = Edge{1, 0, true};
  return picture;
}

Ref<UIPanelCtrlBase> PanelOn(const Ref<UIPanel>& target) {
  return target ? target->node().GetComponent<UIPanelCtrlBase>() : Ref<UIPanelCtrlBase>();
}
// Null once the panel was given back, as all are with their scene.
const UIPanelManager* HolderOf(const Ref<UIPanelCtrlBase>& panel) {
  if (!panel) return nullptr;
  const UiContext& context = UiContext::Current();
  for (const UIPanelManager* manager : {&context.scene, &context.global}) {
    if (manager->TryGetPanel(panel->PanelID()) == panel) return manager;
  }
  return nullptr;
}
bool IsOpen(const Ref<UIPanel>& target) {
  const auto panel = PanelOn(target);
  const UIPanelManager* manager = HolderOf(panel);
  return manager && manager->IsPanelOpen(panel->PanelID());
}
// What the player has made there would be lost with the panel.
bool HoldsWorkOfPlayer(const UIPanelCtrlBase& panel) {
  const auto* work = dynamic_cast<const HoldsWork*>(&panel);
  return (work && work->HasWork()) ||
         std::ranges::any_of(panel.node().GetComponentsInChildren<UIInput>(Inactive::Include),
                             &UIInput::HoldsWriting);
}
bool IsFadingOut(const Ref<UIPanel>& target) { return HolderOf(PanelOn(target)) && !IsOpen(target); }

}  // namespace

static const ComponentClass<UIBlackPanel, &UIBlackPanel::OnLocalize> kOverlaysClass;

UIBlackPanel::UIBlackPanel() = default;
UIBlackPanel::~UIBlackPanel() = default;

void UIBlackPanel::Show(Ref<UIPanel> target) {
  PanelOverlays& overlays = UiContext::Current().overlays;
  overlays.shown_by_hand_ = true;
  if (UIBlackPanel* sheet = overlays.Sheet()) sheet->Serve(target);
}

void UIBlackPanel::Hide() {
  PanelOverlays& overlays = UiContext::Current().overlays;
  overlays.shown_by_hand_ = false;
  overlays.Refresh();
}

void UIBlackPanel::Serve(Ref<UIPanel> target) {
  if (target_ != target) {
    target_ = target;
    ShowStill();
  }
  if (const auto panel = PanelOn(target); panel && panel->OpenOrder() > newest_) {
    newest_ = panel->OpenOrder();
    in_sight_ = 0;
  }
  const auto own = node().GetComponent<UIPanel>();
  own->SetDepth(target ? target->Depth() - 1 : kDepthWithoutPanel);
  own->JoinScreen(target);
  if (own->takesTouches && node().IsActive()) return;
  own->takesTouches = true;
  node().SetActive(true);
  TweenAlpha::Start(node(), kFade, 1).onFinished.Clear();
}

void UIBlackPanel::Leave() {
  const auto own = node().GetComponent<UIPanel>();
  if (!own->takesTouches) return;
  own->takesTouches = false;
  TweenAlpha::Start(node(), kFade, 0).onFinished.Assign(this, &UIBlackPanel::Rest);
}

void UIBlackPanel::Rest() {
  node().SetActive(false);
  target_ = nullptr;
  // A pop-up that a full screen covers comes back over what it lay upon, unless it is opened anew from there.
  std::erase_if(stills_, [](const Still& still) { return !IsOpen(still.target); });
  for (Still& still : stills_) still.outdated = true;
}

// Nor is there anything to keep while a screen loads.
bool UIBlackPanel::IsAtRest() const {
  return UiContext::Current().overlays.loads_ == 0 && IsAtRestBelow(target_);
}

void UIBlackPanel::ShowStill() {
  if (!Renderer::Exists()) return;
  const auto known = std::ranges::find(stills_, target_, &Still::target);
  if (known != stills_.end()) {
    stills_.erase(known + 1, stills_.end());
  } else if (!stills_.empty() && IsFadingOut(stills_.back().target)) {
    stills_.back().target = target_;  // a new still would keep the pop-up that is fading out
  } else {
    stills_.push_back({target_, IsAtRest() ? StillWithout({}) : nullptr});
  }
  node().GetComponent<UITexture>()->SetTexture(stills_.back().picture.get());
}

void UIBlackPanel::OnLocalize() {
  for (Still& still : stills_) still.outdated = true;
}

// A pop-up that closes beneath another one, such as the one that has opened it, leaves that one its still.
void UIBlackPanel::Forget(const Ref<UIPanel>& closing) {
  const auto old = std::ranges::find(stills_, closing, &Still::target);
  if (old == stills_.end() || old + 1 == stills_.end()) return;
  old->target = (old + 1)->target;
  stills_.erase(old + 1);
  if (old->target == target_) node().GetComponent<UITexture>()->SetTexture(old->picture.get());
}

// Until what lies below is at rest, it is seen itself.
void UIBlackPanel::OnLateUpdate() {
  in_sight_ += std::min(world().Clock().real_delta, kLongestFrame);
  if (!target_ || !Renderer::Exists() || stills_.empty()) return;
  Still& still = stills_.back();
  if ((HasPicture(still.picture) && !still.outdated) || still.target != target_ || !IsAtRest()) return;
  if (still.outdated) UISystem::Current().Refresh();  // the window may have another size since this frame
  still.picture = StillOfBelow();
  still.outdated = false;
  node().GetComponent<UITexture>()->SetTexture(stills_.back().picture.get());
}

// With the sheet beneath the pop-up below, if there is one, where it has lain.
std::unique_ptr<RenderTarget> UIBlackPanel::StillOfBelow() {
  const Still* below = stills_.size() > 1 ? &stills_[stills_.size() - 2] : nullptr;
  if (!below || !HasPicture(below->picture) || !IsOpen(below->target))
    return StillWithout({&target_->node(), &node()});
  const auto own = node().GetComponent<UIPanel>();
  const int depth = own->Depth();
  const float alpha = own->Alpha();
  node().GetComponent<UITexture>()->SetTexture(below->picture.get());
  own->SetDepth(below->target->Depth() - 1);
  own->JoinScreen(below->target);
  own->SetAlpha(1);  // it may still be coming
  UISystem::Current().Refresh();
  auto still = StillWithout({&target_->node()});
  own->SetDepth(depth);
  own->JoinScreen(target_);
  own->SetAlpha(alpha);
  return still;
}

void UIBlackPanel::OnClick() {
  if (in_sight_ < kTimeToSee) return;
  const auto panel = PanelOn(target_);
  if (panel && panel->isUIActive() && !HoldsWorkOfPlayer(*panel)) panel->CloseClick();
}

UIBlackPanel* PanelOverlays::Sheet() {
  if (sheet_) return sheet_.Get();
  const auto root = context_.global.UiRoot() ? context_.global.UiRoot() : context_.scene.UiRoot();
  if (!root) return nullptr;
  Node& node = context_.world.NewNode("UIBlackPanel", root.Get());
  node.SetLayer(root->Layer());
  node.SetActive(false);
  AddPicture(node);  // the still
  Node& dim = context_.world.NewNode("dim", &node);
  UITexture& sheet = AddPicture(dim);
  sheet.SetTexture(&Texture::White());
  sheet.SetColor(kDim);
  node.AddComponent<UIPanel>().SetAlpha(0);
  node.AddComponent<BoxCollider>();
  sheet_ = &node.AddComponent<UIBlackPanel>();
  UISystem::Current().screenResized.Add(sheet_.Get(), &UIBlackPanel::OnLocalize);
  return sheet_.Get();
}

template <class Wants>
Ref<UIPanelCtrlBase> PanelOverlays::Topmost(Wants wants) const {
  Ref<UIPanelCtrlBase> topmost;
  for (const UIPanelManager* manager : {&context_.scene, &context_.global}) {
    for (const PanelStack::Entry& entry : manager->Stack().Entries()) {
      const auto panel = manager->TryGetPanel(entry.id);
      if (!panel || !panel->isUIActive() || !wants(*panel)) continue;
      if (!topmost || LiesAbove(*panel, *topmost)) topmost = panel;
    }
  }
  return topmost;
}

void PanelOverlays::Refresh() {
  if (!shown_by_hand_) {
    const auto dimming = Topmost([](const UIPanelCtrlBase& panel) { return +panel.useBlackBg; });
    if (dimming && Sheet()) {
      Sheet()->Serve(dimming->panel());
    } else if (sheet_) {
      sheet_->Leave();
    }
  }

  const auto owner = Topmost([](const UIPanelCtrlBase& panel) { return +panel.showMoney; });
  if (owner && (owner != money_owner_ || owner->moneyType != money_type_)) {
    money_type_ = owner->moneyType;
    if (!owner->manualShowMoney) PanelPorts::Get().ShowMoney(*owner, owner->moneyType);
  } else if (!owner && had_money_) {
    if (money_hides_) PanelPorts::Get().HideMoney();
    PanelPorts::Get().RestoreMoneyDepth();
  }
  money_owner_ = owner;
  had_money_ = owner != nullptr;
  if (owner) money_hides_ = owner->closeHideMoney;
}

void PanelOverlays::TakeSheetFrom(const UIPanelCtrlBase& panel) {
  if (!sheet_) return;
  if (sheet_->target_ && sheet_->target_->node().IsUnder(&panel.node())) shown_by_hand_ = false;
  if (panel.isUIActive()) sheet_->Forget(panel.panel());
  // One that closes while it is covered. Otherwise what opens instead may still need the still.
  if (!sheet_->target_)
    std::erase_if(sheet_->stills_, [&](const auto& still) { return still.target == panel.panel(); });
}

void PanelOverlays::BeginLoad() {
  if (loads_++ == 0) PanelPorts::Get().ShowForceInputPanel(true);
}

void PanelOverlays::EndLoad() {
  if (--loads_ == 0) PanelPorts::Get().ShowForceInputPanel(false);
}

}  // namespace game
