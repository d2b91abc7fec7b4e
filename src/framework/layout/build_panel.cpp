#include "framework/layout/build_panel.h"

#include "engine/scene/box_collider.h"
#include "engine/scene/world.h"
#include "engine/ui/scroll_view.h"
#include "framework/layout/completion.h"
#include "framework/layout/paper.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_frame.h"
#include "framework/panels/panel_id.h"
#include "shell/asset_provider.h"

namespace game {
namespace {

// A full screen is laid out for the smallest one and lies in the middle of larger ones.
constexpr float kWidth = 1280, kHeight = 720;
constexpr float kMargin = 16;
constexpr float kPadding = 24;

Edge At(float part) { return {part, 0, true}; }

void FillScreen(UIWidget& widget) {
  widget.left = widget.bottom = At(0);
  widget.right = widget.top = At(1);
}

// What full screens stand before. Its image is an asset by itself.
class PaperWall : public UI2DSprite {
 public:
  void OnWake() override { picture_.Ask("scenes/wall_plum", {this, &PaperWall::Show}); }

 private:
  void Show(const Ref<Asset>& picture) { SetSprite2D(picture.As<Atlas>()); }
  AssetUse picture_{ClassOf<Atlas>()};
};
const ComponentClass<PaperWall> kWall;

void CallOnClick(UIButton& button, UIPanelCtrlBase& controller, const char* method) {
  button.onClick.Add(MakeShared<EventDelegate>(Action{&controller, method, {}}));
}

// Adds what is missing at a place of a card. What is higher than the place scrolls. Returns the height that
// it takes.
float AddPart(UIPanelCtrlBase& controller, const Missing& missing, Node& card, paper::Place place) {
  Node& behind = paper::Box(card, "behind", place);
  Node& content = paper::Box(card, "content", {place.x, place.y, place.width, 0});
  const float wanted = AddMissing(controller, missing, content, place.width);
  if (wanted <= place.height) {
    behind.DestroyNow();
    return wanted;
  }
  auto& view = content.AddComponent<UIPanel>();
  view.clipCenter = Vec2{place.width / 2, -place.height / 2};
  view.clipSize = Vec2{place.width + 8, place.height};  // with the shadows of buttons
  behind.AddComponent<BoxCollider>();
  behind.AddComponent<UIDragScrollView>().scrollView = &content.AddComponent<UIScrollView>();
  return place.height;
}

// A sheet with what is missing on it, at most as high as its place. A few buttons stay in sight at its foot.
UIWidget& AddCard(UIPanelCtrlBase& controller, const Missing& missing, Node& parent, std::string_view name,
                  std::string_view sprite, paper::Place place, float top = kPadding) {
  constexpr size_t kFew = 6;
  constexpr float kGap = 12;
  auto& card = paper::Sheet(parent, name, sprite, place);
  paper::Place room = {kPadding, top, place.width - 2 * kPadding, place.height - top - kPadding};
  const auto [to_read, to_do] = SplitButtons(missing);
  float height = 0;
  if (to_read.Empty() || to_do.Empty() || to_do.fields.size() + to_do.handlers.size() > kFew) {
    height = AddPart(controller, missing, card.node(), room);
  } else {
    Node& buttons = paper::Box(card.node(), "buttons", {room.x, 0, room.width, 0});
    const float foot = AddMissing(controller, to_do, buttons, room.width) + kGap;
    room.height -= foot;
    height = AddPart(controller, to_read, card.node(), room);
    buttons.SetPosition({room.x, -top - height - kGap});
    height += foot;
  }
  card.SetHeight(height + top + kPadding);
  return card;
}

// The wall, the way back, the title, what there is to read at the left and what there is to do at the right.
Missing AddScreen(UIPanelCtrlBase& controller, const std::string& title) {
  Node& root = controller.node();
  Node& wall = root.world().NewNode("wall", &root);
  FillScreen(wall.AddComponent<PaperWall>());
  wall.AddComponent<BoxCollider>();  // what lies below takes no touches

  Node& stage = paper::Box(root, "stage", {-kWidth / 2, -kHeight / 2, kWidth, kHeight});
  controller.closeAnim = &stage;
  CallOnClick(paper::RoundButton(stage, "back", {kMargin, 12, 56, 58}, "marks/glyph_back"), controller,
              "CloseClick");
  paper::Text(stage, "title", {92, 12, 700, 58}, title, paper::Type::Display, 36, paper::kTextOnDark);

  const Missing missing = FindMissing(controller);
  const auto [to_read, to_do] = SplitButtons(missing);
  constexpr float kTop = 84, kRoom = kHeight - kTop - kMargin, kNarrow = 384;
  const bool both = !to_read.Empty() && !to_do.Empty();
  const float wide = kWidth - 3 * kMargin - kNarrow;
  if (!to_read.Empty()) {
    AddCard(controller, to_read, stage, "texts", "ui/card",
            {both ? kMargin : (kWidth - wide) / 2, kTop, wide, kRoom});
  }
  if (!to_do.Empty()) {
    const float left = both ? wide + 2 * kMargin : (kWidth - kNarrow) / 2;
    AddCard(controller, to_do, stage, "buttons", "ui/card", {left, kTop, kNarrow, kRoom});
  }
  return missing;
}

// A card in the middle with its title on a ribbon.
Missing AddPopUp(UIPanelCtrlBase& controller, const std::string& title) {
  constexpr float kCard = 640, kMax = 600, kTop = 56, kLeast = 180;
  constexpr float kRibbonWidth = 420, kRibbon = 64;
  Node& root = controller.node();
  controller.useBlackBg = true;
  Node& stage = paper::Box(root, "stage", {-kCard / 2, 0, kCard, 0});
  auto& ribbon = paper::Sheet(stage, "ribbon", "ui/ribbon",
                              {(kCard - kRibbonWidth) / 2, -kRibbon / 2, kRibbonWidth, kRibbon});
  paper::Text(ribbon.node(), "title", {60, 0, kRibbonWidth - 120, kRibbon - 8}, title, paper::Type::Display,
              30, paper::kTextOnDark, Pivot::Center);
  CallOnClick(paper::RoundButton(stage, "back", {kCard - 32, -24, 52, 54}, "marks/glyph_close"), controller,
              "CloseClick");

  const Missing missing = FindMissing(controller);
  UIWidget& card = AddCard(controller, missing, stage, "card", "ui/card", {0, 0, kCard, kMax}, kTop);
  card.node().SetSiblingIndex(0);
  card.node().AddComponent<BoxCollider>();
  card.SetHeight(std::max(card.Height(), kLeast));
  stage.SetPosition({-kCard / 2, card.Height() / 2 - kRibbon / 4});
  return missing;
}

// Beside a layout that somebody has drawn.
Missing AddToLayout(UIPanelCtrlBase& controller) {
  constexpr float kCard = 384, kTop = 84;
  const Missing missing = FindMissing(controller);
  if (!missing.Empty()) {
    AddCard(controller, missing, controller.node(), "additions", "ui/card_kraft",
            {kWidth / 2 - kMargin - kCard, kTop - kHeight / 2, kCard, kHeight - kTop - kMargin});
  }
  return missing;
}

std::string Names(const Missing& missing) {
  std::string names;
  for (const auto& field : missing.fields) names += " " + field.name;
  for (const auto& handler : missing.handlers) names += " " + handler;
  return names;
}

// `actions` is one action as a value, or a list of them. What the carrier lacks goes to its script.
bool Redirect(List<Value>& actions, Component& from, Component& carrier) {
  if (!actions.empty() && actions[0].Or(Ref<Component>()) == &from) {
    actions[0] = &carrier;
    if (!carrier.Class().FindMethod(actions[1].As<std::string>()))
      actions.emplace(actions.begin() + 1, "CallScript");
    return true;
  }
  bool changed = false;
  for (const Value& action : actions) {
    if (action.Is<Shared<List<Value>>>())
      changed |= Redirect(*action.As<Shared<List<Value>>>(), from, carrier);
  }
  return changed;
}

void RedirectButtons(Component& from, Component& carrier) {
  for (Component* component : from.node().GetComponentsInChildren<Component>(Inactive::Include)) {
    for (const FieldInfo& field : component->Class().Fields()) {
      if (!field.actions) continue;
      const Value actions = field.get(component->Member(field));
      if (Redirect(*actions.As<Shared<List<Value>>>(), from, carrier))
        field.set(field, component->Member(field), actions);
    }
  }
}

// Puts a script's class in the place of the layout's controller, whose settings and buttons it keeps.
void UseScript(Node& prototype, const PanelClasses::Script& script) {
  Ref<UIPanelCtrlBase> controller = prototype.GetComponent<UIPanelCtrlBase>();
  Component* carrier = controller.Get();
  if (!controller || &controller->Class() != script.carrier) {
    carrier = &prototype.AddComponent(*script.carrier);
    if (controller) {
      for (const FieldInfo& field : script.carrier->Fields()) {
        const FieldInfo* old = controller->Class().FindField(field.name);
        if (old && *old->type == *field.type) field.copy(carrier->Member(field), controller->Member(*old));
      }
      RedirectButtons(*controller, *carrier);
      controller->Destroy();
    }
  }
  carrier->Set("script", script.className);
}

// The panel as it will be copied, with what every panel needs on its root.
UIPanelCtrlBase* Complete(Node& prototype, const std::string& id, const ClassInfo* type, bool drawn) {
  auto controller = prototype.GetComponent<UIPanelCtrlBase>();
  if (!controller && type) controller = &dynamic_cast<UIPanelCtrlBase&>(prototype.AddComponent(*type));
  if (!controller) return nullptr;
  if (const auto frame = prototype.GetComponent<PanelFrame>()) frame->Configure(*controller);
  if (!prototype.GetComponent<UIWidget>()) FillScreen(prototype.AddComponent<UIWidget>());
  if (!prototype.GetComponent<UIPanel>()) prototype.AddComponent<UIPanel>();

  const std::string title = Caption(PanelAssetName(id));
  const Missing missing = drawn                      ? AddToLayout(*controller)
                          : controller->isFullscreen ? AddScreen(*controller, title)
                                                     : AddPopUp(*controller, title);
  if (!missing.Empty()) LogInfo("panel ", id, ": laid out by itself:", Names(missing));
  return controller.Get();
}

}  // namespace

Ref<UIPanelCtrlBase> BuildPanel(const std::string& id, Ref<Template> layout, Node& root, bool visible) {
  const ClassInfo* type = PanelClasses::Find(id);
  std::unique_ptr<Template> blank;
  const bool drawn = layout != nullptr;
  if (!drawn) {
    blank = std::make_unique<Template>(root.world().NewNode("", &root.world().Dormant()));
    layout = blank.get();
  }
  Node& prototype = layout->Prototype();
  if (const auto script = PanelClasses::FindScript(id)) UseScript(prototype, *script);
  if (!Complete(prototype, id, type, drawn)) {
    LogWarning("nobody has written panel ", id, " yet");
    return {};
  }
  prototype.SetActive(visible);
  Node& node = layout->Instantiate(&root);
  node.SetName(PanelAssetName(id));
  node.SetPosition({});
  node.SetLayerOfTree(root.Layer());
  return node.GetComponent<UIPanelCtrlBase>();
}

}  // namespace game
