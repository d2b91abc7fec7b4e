/*
 * Finds the fields and handlers of a component that its layout does not serve and builds nodes for
 * them. FindMissing binds what it can find by name and reports the rest; AddMissing then stacks a
 * piece for each field it can build, puts the buttons below and returns the height used. The
 * pieces come from a shared registry, which FieldPiece objects join when they are constructed. A
 * component with fields of its own goes through the same two steps again, one level deeper.
 */
#include "framework/layout/completion.h"

#include <algorithm>
#include <cctype>

#include "engine/scene/action.h"
#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
#include "framework/layout/paper.h"
#include "framework/panels/panel.h"

namespace game {
namespace {

constexpr float kGap = 4;
constexpr float kButtonGap = 12;
constexpr float kButtonHeight = 64;
constexpr float kButtonWidth = 180;  // at least

// Made at first use and never destroyed, so that static FieldPiece objects can register in any
// order of initialisation.
std::vector<const FieldPiece*>& Pieces() {
  static auto* pieces = new std::vector<const FieldPiece*>();
  return *pieces;
}

// Makes a throwaway instance of the type and asks the base whether it is one of its kind. A type
// that cannot be made therefore matches only itself.
bool IsA(const ClassInfo& type, const ClassInfo& base) {
  if (&type == &base) return true;
  return type.GetTraits().make && base.GetTraits().is_instance(type.GetTraits().make().get());
}

// The piece of the nearest class. A base that cannot be made itself has that of a class derived from it.
const FieldPiece* PieceFor(const ClassInfo& type) {
  const FieldPiece* best = nullptr;
  for (const FieldPiece* piece : Pieces()) {
    // A more derived piece replaces the best so far, whatever the order of registration. Of two
    // pieces for the same class the later one wins.
    if (IsA(type, piece->type) && (!best || IsA(piece->type, best->type))) best = piece;
  }
  // Null for a type that can be made tells AddMissing to build it as a group instead.
  if (best || type.GetTraits().make) return best;
  const auto derived = [&](const FieldPiece* piece) { return IsA(piece->type, type); };
  const auto found = std::ranges::find_if(Pieces(), derived);
  return found == Pieces().end() ? nullptr : *found;
}

Ref<Component> Among(const Node& node, const ClassInfo& type) {
  const auto found = std::ranges::find_if(node.Components(), type.GetTraits().is_instance);
  return found == node.Components().end() ? nullptr : *found;
}

// Binds the field to the node itself or to the first component on it that fits, derived classes
// included. On false the field is untouched.
bool BindTo(Component& component, const FieldInfo& field, const Ref<Node>& node) {
  const ClassInfo& type = *field.target;
  if (!node) return false;
  if (&type == &ClassOf<Node>()) {
    component.Set(field.name, node);
    return true;
  }
  const auto target = Among(*node, type);
  if (target) component.Set(field.name, target);
  return target != nullptr;
}

// Adds the methods of `target` that an action, or a list of them, calls.
void AddCalled(const Value& actions, const Component& target, std::vector<std::string>& called) {
  const auto list = actions.As<Shared<List<Value>>>();
  for (const Value& action : *list) {
    if (action.Is<Shared<List<Value>>>()) AddCalled(action, target, called);
  }
  // An action is a component, a method name and then arguments. A list of actions has no component
  // in front and was handled by the loop above.
  if (list->size() > 1 && list->At(0).Or(Ref<Component>()) == &target) {
    called.push_back(list->At(1).As<std::string>());
  }
}

void FindCalled(const Node& node, const Component& target, std::vector<std::string>& called) {
  for (Component* component : node.Components()) {
    for (const FieldInfo& field : component->Class().Fields()) {
      if (field.actions) AddCalled(component->Get(field.name), target, called);
    }
  }
  for (const Node* child : node.Children()) FindCalled(*child, target, called);
}

// What a button's field and its handler have in common: "take" in "takeBtn" and "OnTakeClick".
std::string Stem(std::string_view name) {
  std::string stem = Caption(name);
  std::erase(stem, ' ');
  std::ranges::transform(stem, stem.begin(), [](unsigned char c) { return std::tolower(c); });
  return stem;
}

// A button built here has no arguments from a layout, so each parameter gets a plain value of its
// type. Types not named here get the button's node.
Value SampleArgument(std::type_index type, Node& button) {
  if (type == typeid(int32_t)) return 0;
  if (type == typeid(int64_t)) return int64_t{0};
  if (type == typeid(float)) return 0.0f;
  if (type == typeid(bool)) return true;
  if (type == typeid(std::string) || type == typeid(std::string_view)) return "";
  return Value(&button);
}

// The handler must be a method of the target's class, since the result of FindMethod is used
// unchecked.
void Connect(UIButton& button, Component& target, const std::string& handler) {
  Action action = {&target, handler, {}};
  for (const std::type_index type : target.Class().FindMethod(handler)->parameters) {
    action.args.push_back(SampleArgument(type, button.node()));
  }
  button.onClick.Add(MakeShared<EventDelegate>(std::move(action)));
}

struct ButtonPlan {
  std::string name, caption, handler, field;
};

// Each handler has a button; fields of buttons without one follow.
std::vector<ButtonPlan> PlanButtons(const Missing& missing) {
  std::vector<ButtonPlan> buttons;
  for (const std::string& handler : missing.handlers)
    buttons.push_back({handler, Caption(handler), handler, ""});
  for (const auto& [name, type] : missing.fields) {
    if (!IsA(*type, ClassOf<UIButton>())) continue;
    // Only a plan that has no field yet can match, so a second field with the same stem gets a
    // button of its own.
    const auto same = std::ranges::find_if(buttons, [&](const ButtonPlan& plan) {
      return plan.field.empty() && Stem(plan.handler) == Stem(name);
    });
    ButtonPlan& plan = same == buttons.end() ? buttons.emplace_back() : *same;
    plan.name = plan.field = name;
    plan.caption = Caption(name);
  }
  return buttons;
}

bool LeadsAway(const ButtonPlan& plan) {
  constexpr std::string_view kWays[] = {"close", "back", "return", "cancel", "help", "mask"};
  const std::string stem = Stem(plan.name);
  return std::ranges::any_of(kWays, [&](std::string_view way) { return stem.starts_with(way); });
}

float AddButtons(Component& component, const std::vector<ButtonPlan>& plans, Node& into, float top,
                 float width) {
  // The first handler that does not lead away is what the screen is for: the one red button, at the end.
  std::vector<ButtonPlan> order = plans;
  const auto main = std::ranges::find_if_not(order, LeadsAway);
  const bool has_main = main != order.end() && dynamic_cast<UIPanelCtrlBase*>(&component);
  // Moves this one to the end and keeps the order of the others: close, take, info becomes close,
  // info, take.
  if (has_main) std::rotate(main, main + 1, order.end());
  // One gap is added because the last button of a line needs none: a width of 592 gives 604 / 192,
  // so 3 a line. The plans must not be empty, or the upper bound would lie below 1.
  const auto per_line = std::clamp<size_t>(
      static_cast<size_t>((width + kButtonGap) / (kButtonWidth + kButtonGap)), 1, order.size());
  // Rounded up: 5 buttons at 3 a line make 2 lines, the first with 2 buttons and the second with
  // 3.
  const size_t lines = (order.size() + per_line - 1) / per_line;
  size_t next = 0;
  for (size_t line = 0; line < lines; ++line) {
    // Full lines below, so that the last button has its corner.
    const size_t count = line == 0 ? order.size() - (lines - 1) * per_line : per_line;
    // The gaps come off before the width is shared: of 592, two buttons get 290 each.
    const float each = (width - kButtonGap * static_cast<float>(count - 1)) / static_cast<float>(count);
    for (size_t i = 0; i < count; ++i, ++next) {
      const ButtonPlan& plan = order[next];
      const bool is_main = has_main && next + 1 == order.size();
      const FieldInfo* field = plan.field.empty() ? nullptr : component.Class().FindField(plan.field);
      UIButton& button =
          paper::Button(into, plan.name,
                        {(each + kButtonGap) * static_cast<float>(i),
                         top + (kButtonHeight + kButtonGap) * static_cast<float>(line), each, kButtonHeight},
                        plan.caption, is_main ? paper::Paint::Red : paper::Paint::Paper,
                        field ? *field->target : ClassOf<UIButton>());
      if (!plan.handler.empty()) Connect(button, component, plan.handler);
      if (field) BindTo(component, *field, &button.node());
    }
  }
  // No gap follows the last line, so two lines take 2 * 76 - 12 = 140.
  return (kButtonHeight + kButtonGap) * static_cast<float>(lines) - kButtonGap;
}

// Whether code alone can give the field its value: another panel, or something that contains its own kind.
bool IsForCode(const ClassInfo& type, const Node& into) {
  if (IsA(type, ClassOf<UIPanelCtrlBase>())) return true;
  // Looks at all nodes above as well. A class with a field of its own kind would otherwise be
  // built inside itself without end.
  for (const Node* node = &into; node; node = node->Parent()) {
    if (Among(*node, type)) return true;
  }
  return false;
}

// Something with fields of its own gets them below its name.
float AddGroup(const Missing::Field& field, Node& into, float top, float width) {
  Node& group = paper::Box(into, field.name, {0, top, width, 0});
  Component& component = group.AddComponent(*field.type);
  const Missing missing = FindMissing(component);
  // The component stays on its node and the caller still binds it; 0 only means that it takes no
  // room.
  if (missing.fields.empty() && missing.handlers.empty()) return 0;
  constexpr float kHeading = 36, kIndent = 16;
  paper::Text(group, "heading", {0, 0, width, kHeading}, Caption(field.name), paper::Type::Display, 22);
  Node& content = paper::Box(group, "content", {kIndent, kHeading, width - kIndent, 0});
  // Passes the inner component on, so that the new pieces and buttons are bound to it and not to
  // the outer one.
  return kHeading + AddMissing(component, missing, content, width - kIndent);
}

}  // namespace

// The registry keeps the address of this object, so it must stay where it is for as long as pieces
// are looked up.
FieldPiece::FieldPiece(const ClassInfo& type, float height, Make make)
    : type(type), height(height), make(make) {
  Pieces().push_back(this);
}

// For a class without a look of its own: AddMissing builds the piece of the widget class and adds
// the component to that node. A height of 0 takes the height of that piece.
FieldPiece::FieldPiece(const ClassInfo& type, const ClassInfo& widget, float height)
    : type(type), height(height), widget(&widget) {
  Pieces().push_back(this);
}

Missing FindMissing(Component& component) {
  Missing missing;
  const bool is_panel = dynamic_cast<UIPanelCtrlBase*>(&component) != nullptr;
  const ClassInfo& base = ClassOf<UIPanelCtrlBase>();
  for (const FieldInfo& field : component.Class().Fields()) {
    // Passes over fields that refer to no node or component, assets, and what a panel inherits
    // from the common base.
    if (!field.target || field.target->IsAsset() || (is_panel && base.FindField(field.name))) continue;
    if (!component.Get(field.name).IsNone()) continue;
    // Changes the component: a node that bears the field's name is bound here and not reported.
    if (BindTo(component, field, component.node().FindInTree(field.name))) continue;
    missing.fields.push_back({field.name, field.target});
  }
  // A button anywhere in the layout may call the handler, so the search starts at the top of the
  // tree. It stops below the dormant node, where other prototypes can stand.
  const Node* root = &component.node();
  while (root->Parent() && root->Parent() != &component.world().Dormant()) root = root->Parent();
  std::vector<std::string> called = {"OnLocalize", "CallScript", "OnClick"};  // these need no button
  FindCalled(*root, component, called);
  for (const std::string_view handler : component.Class().MethodNames()) {
    if (is_panel && base.FindMethod(handler)) continue;
    if (std::ranges::find(called, handler) == called.end()) missing.handlers.emplace_back(handler);
  }
  return missing;
}

std::pair<Missing, Missing> SplitButtons(const Missing& missing) {
  std::pair<Missing, Missing> split;
  for (const Missing::Field& field : missing.fields) {
    (IsA(*field.type, ClassOf<UIButton>()) ? split.second : split.first).fields.push_back(field);
  }
  // Handlers go with the buttons, because PlanButtons gives each of them one.
  split.second.handlers = missing.handlers;
  return split;
}

float AddMissing(Component& component, const Missing& missing, Node& into, float width) {
  float top = 0;
  for (const Missing::Field& field : missing.fields) {
    // Buttons wait until the end, where they are paired with their handlers.
    if (IsA(*field.type, ClassOf<UIButton>())) continue;
    const FieldPiece* piece = PieceFor(*field.type);
    const FieldInfo& info = *component.Class().FindField(field.name);
    // Has to come before the group below, which would otherwise build whole panels or nest a class
    // in itself.
    if (!piece && IsForCode(*field.type, into)) continue;
    if (!piece && field.type->GetTraits().make) {
      const float height = AddGroup(field, into, top, width);
      // The group's box bears the field's name and is found again by it.
      BindTo(component, info, into.Find(field.name));
      if (height > 0) top += height + kGap;
      continue;
    }
    if (!piece) {  // a bare node, or something that only code can make
      BindTo(component, info, &paper::Box(into, field.name, {0, top, width, 0}));
      continue;
    }
    // A class that cannot be made is replaced by that of the piece, which PieceFor chose because
    // it derives from it.
    const ClassInfo& type = field.type->GetTraits().make ? *field.type : piece->type;
    const FieldPiece& look = piece->widget ? *PieceFor(*piece->widget) : *piece;
    const float height = piece->height > 0 ? piece->height : look.height;
    Node& row = paper::Box(into, field.name + " row", {0, top, width, height});
    Component& made = look.make({row, width, height, field.name, piece->widget ? *piece->widget : type});
    // With a borrowed look the field gets the component added beside the widget, not the widget.
    component.Set(field.name, piece->widget ? &made.node().AddComponent(type) : &made);
    if (height > 0) top += height + kGap;
  }
  const auto buttons = PlanButtons(missing);
  if (buttons.empty()) return top;
  // The last row has already left a gap of 4, so the buttons start 16 below it.
  if (top > 0) top += kButtonGap;
  return top + AddButtons(component, buttons, into, top, width);
}

// Turns an identifier into words to show: "getVIPGift" becomes "Get VIP gift". Stem builds on it,
// so a change here also changes which fields and handlers are paired.
std::string Caption(std::string_view name) {
  for (const std::string_view start : {"On", "UI", "m_"}) {
    // Each prefix goes at most once and in this order, so "OnUIClose" becomes "Close". A name that
    // is nothing but a prefix stays.
    if (name.size() > start.size() && name.starts_with(start)) name.remove_prefix(start.size());
  }
  // Endings go until none fits: "TakeBtnClick" loses "Click", then "Btn".
  for (bool again = true; again;) {
    again = false;
    for (const std::string_view end :
         {"Clicked", "Click", "Button", "Btn", "Panel", "panel", "Label", "Lbl"}) {
      if (name.size() > end.size() && name.ends_with(end)) {
        name.remove_suffix(end.size());
        again = true;
      }
    }
  }
  // Abbreviations stay as they are.
  const auto is_capital = [&](size_t i) {
    return i < name.size() && std::isupper(static_cast<unsigned char>(name[i]));
  };
  std::string caption;
  for (size_t i = 0; i < name.size(); ++i) {
    const auto letter = static_cast<unsigned char>(name[i]);
    const bool after_capital = i > 0 && is_capital(i - 1);
    // A capital starts a word after anything but a capital, or as the last of a run before a small
    // letter, like the G in "VIPGift".
    const bool starts_word =
        i > 0 && is_capital(i) && (!after_capital || (i + 1 < name.size() && !is_capital(i + 1)));
    if (starts_word || letter == '_') caption += ' ';
    if (letter == '_') continue;
    // Only capitals next to another of the same word stay large, besides the first letter of the
    // caption.
    const bool keeps = is_capital(i) && ((after_capital && !starts_word) || is_capital(i + 1));
    caption += static_cast<char>(i == 0 ? std::toupper(letter) : keeps ? letter : std::tolower(letter));
  }
  return caption;
}

}  // namespace game
