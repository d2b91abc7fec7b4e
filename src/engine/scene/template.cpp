/*
 * Builds a template's prototype, a tree of nodes below the world's dormant node, from JSON.
 * BuildNode() makes nodes and components but only queues the component fields in fields_ and
 * piece_fields_, as pointers into the JSON. Load() fills them afterwards, when every node exists,
 * and last binds references by name. Paths, asset names and action texts go through Resolve() on
 * their way into a component. A step that throws inside Try() becomes an error line and the work
 * goes on, so one call can report many errors.
 */
#include "engine/scene/stored_template.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "engine/scene/action.h"
#include "engine/scene/world.h"

namespace game {
namespace {

using Json = StoredJson;

// At the root of a layout, "*.field" sets that field of all its components that have it, also in its pieces.
constexpr std::string_view kEverywhere = "*.";

// Takes the place of a component whose class a checking tool lacks.
class ForeignComponent : public Component {};

// Builds the nodes of one template. Fields are filled once all nodes are there, since they may refer to any.
class Loader {
 public:
  Loader(std::string_view file, const FindAsset& find_asset, std::vector<std::string>& errors,
         TemplateCheck* check)
      : file_(file), find_asset_(find_asset), errors_(errors), check_(check) {}

  std::unique_ptr<Template> Load(const Json& json) {
    Node* slot = nullptr;
    root_ = &BuildNode(json, World::Current().Dormant(), &slot);
    // The order decides who wins: a "*." field overrides what the components have of their own,
    // and a change to a piece overrides both.
    for (const auto& [component, fields] : fields_) Fill(*component, *fields);
    for (const auto& [path, value] : json.items()) {
      if (path.starts_with(kEverywhere)) FillAll(path.substr(kEverywhere.size()), value);
    }
    for (const PieceField& field : piece_fields_) Fill(field);
    for (const auto& [component, fields] : fields_) BindByName(*component, *fields);
    if (const auto path = json.find("slot"); path != json.end()) {
      // If the path fails, the slot from BuildNode() stands: the root itself or, for a piece, the
      // piece's own slot.
      Try(root_->Path() + " slot", [&] { slot = &Walk(*root_, path->get<std::string>()); });
    }
    return std::make_unique<Template>(*root_, slot);
  }

 private:
  // What a template changes in a piece that it uses.
  struct PieceField {
    Node* piece;
    Node* target;
    std::string path;  // as written
    std::string name;
    const Json* value;
  };

  // Works in two passes: the first finds the target of each key, the second applies the keys in
  // the order of the file. slot_out is given for the root alone, where "slot" and "*." keys are
  // left to Load(). If a piece is not found, a bare node takes its place, so that the rest is
  // still read.
  Node& BuildNode(const Json& json, Node& parent, Node** slot_out = nullptr) {
    const bool is_piece = json.contains("piece");
    const Template* piece = is_piece ? FindPiece(json["piece"], parent) : nullptr;
    Node& node = piece ? piece->Instantiate(&parent) : parent.world().NewNode("", &parent);
    Node& slot = piece ? piece->SlotOf(node) : node;
    if (slot_out) *slot_out = &slot;
    if (const auto name = json.find("name"); name != json.end() && name->is_string())
      node.SetName(name->get<std::string>());
    // All paths are followed first, so that they mean the piece's own nodes and not those added to it.
    std::vector<PieceField> fields;
    for (const auto& [path, value] : json.items()) {
      if (slot_out && (path == "slot" || path.starts_with(kEverywhere))) continue;
      Try(node.Path() + " " + path, [&, &path = path, &value = value] {
        // In "caption.text" the target is the node "caption" and the name is "text". Without a dot
        // rfind() gives npos, and npos + 1 is 0, so the name is the whole key.
        const size_t dot = path.rfind('.');
        const std::string name = path.substr(dot + 1);
        Node* target = dot != path.npos     ? &Walk(node, path.substr(0, dot))
                       : name == "children" ? &slot
                                            : &node;
        if (name == "key" || name == "text") target = &CaptionOf(*target);
        fields.push_back({&node, target, path, name, &value});
      });
    }
    for (const PieceField& field : fields) {
      Try(node.Path() + " " + field.path, [&] {
        // What is given a position stays there, whatever box lies around it.
        if (field.name == "pos") piece_fields_.push_back({&node, field.target, field.path, "floats", &true_});
        if (SetProperty(*field.target, field.name, *field.value)) return;
        if (!is_piece) throw GameError("unknown property");
        // It may be a component's field. It waits until the template's own fields are filled, so
        // that it is set after them.
        piece_fields_.push_back(field);
      });
    }
    return node;
  }

  const Template* FindPiece(const Json& json, const Node& parent) {
    const std::string name = json.is_string() ? json.get<std::string>() : json.dump();
    const auto* piece =
        dynamic_cast<Template*>(find_asset_ ? find_asset_(name, ClassOf<Template>()) : nullptr);
    if (!piece) Error(parent.Path(), Join("no piece ", name));
    return piece;
  }

  static Component* WithField(const Node& node, std::string_view field) {
    for (Component* component : node.Components()) {
      if (component->Class().FindField(field)) return component;
    }
    return nullptr;
  }

  // A node with a "fontSize" field takes the text itself. Otherwise it goes to a node named
  // "title" somewhere below, or else to a "caption"; a title wins even if it comes later in the
  // tree.
  static Node& CaptionOf(Node& node) {
    if (WithField(node, "fontSize")) return node;
    for (const std::string_view name : {"title", "caption"}) {
      if (const Ref<Node> found = node.FindInTree(name)) return *found;
    }
    return node;
  }

  // The node's own, or else the first one below it.
  static Component* ComponentAt(const Node& node, const ClassInfo& type) {
    for (Component* component : node.Components()) {
      if (type.GetTraits().is_instance(component)) return component;
    }
    for (const Node* child : node.Children()) {
      if (Component* found = ComponentAt(*child, type)) return found;
    }
    return nullptr;
  }

  // False for a name that is none of a node's own.
  bool SetProperty(Node& node, const std::string& key, const Json& value) {
    if (key == "components") {
      for (const Json& component : value) AddComponent(node, component);
    } else if (key == "children") {
      for (const Json& child : value) BuildNode(child, node);
    } else if (key == "pos") {
      node.SetPosition(Vector(value));
    } else if (key == "angles") {
      node.SetAngles(Vector(value));
    } else if (key == "scale") {
      value.is_number() ? node.SetScale(value.get<float>()) : node.SetScale(Vector(value));
    } else if (key == "active") {
      node.SetActive(value.get<bool>());
    } else if (key == "layer") {
      node.SetLayer(node.world().LayerByName(value.get<std::string>()));
    } else if (key == "name") {
      node.SetName(value.get<std::string>());
    } else if (key == "tag") {
      node.SetTag(value.get<std::string>());
    } else {
      // Both names are accepted without effect, since BuildNode() has already dealt with the
      // piece. For any other name the caller chooses between an error and a field of a piece.
      return key == "note" || key == "piece";
    }
    return true;
  }

  static Vec3 Vector(const Json& json) {
    Vec3 vector;
    Stored<Vec3>::Set(vector, ToValue(json));
    return vector;
  }

  void AddComponent(Node& node, const Json& json) {
    const auto name = json.value("type", "");
    const ClassInfo* type = ClassInfo::Find(name);
    // The foreign component keeps the entry's fields in the queue, so that Set() can pass them to
    // check_ too. Without a checker the entry is dropped with an error.
    if (!type && check_) {
      Try(node.Path(), [&] { check_->CheckClass(name); });
      type = &ClassOf<ForeignComponent>();
    }
    if (!type || !type->GetTraits().make) {
      Error(node.Path(), Join("unknown component ", name));
      return;
    }
    // Two would each take the other for the panel around it.
    if (name == "UIPanel" && std::ranges::any_of(node.Components(), type->GetTraits().is_instance)) {
      Error(node.Path(), "a second UIPanel");
      return;
    }
    fields_.emplace_back(&node.AddComponent(*type), &json);
  }

  // Each key has its own Try(), so a bad value costs only its own field.
  void Fill(Component& component, const Json& fields) {
    const std::string place = component.node().Path() + " " + fields.value("type", "") + ".";
    for (const auto& [key, json] : fields.items()) {
      if (key == "type" || key == "note") continue;
      Try(place + key, [&, &key = key, &json = json] {
        if (key == "enabled") {
          component.SetEnabled(json.get<bool>());
          return;
        }
        Set(component, key, component.node(), ToValue(json));
      });
    }
  }

  void FillAll(const std::string& name, const Json& value) {
    for (Component* component : root_->GetComponentsInChildren<Component>(Inactive::Include)) {
      if (!component->Class().FindField(name)) continue;
      Try(Join(root_->Path(), " ", kEverywhere, name),
          [&] { Set(*component, name, *root_, ToValue(value)); });
    }
  }

  // "text" of the piece itself, or "caption.text" of a node in it.
  void Fill(const PieceField& field) {
    Try(field.piece->Path() + " " + field.path, [&] {
      Component* component = WithField(*field.target, field.name);
      if (!component && field.value == &true_) return;  // "pos" on a node without a widget
      if (!component && field.name == "key" && WithField(*field.target, "text")) {
        component = &field.target->AddComponent(*ClassInfo::Find("UILocalize"));
      }
      if (!component) component = field.target->GetComponent<ForeignComponent>().Get();
      if (!component) throw GameError("unknown field");
      Set(*component, field.name, *field.piece, ToValue(*field.value));
    });
  }

  // Paths in the value begin at `origin`.
  void Set(Component& component, const std::string& name, Node& origin, const Value& value) {
    const FieldInfo* field = component.Class().FindField(name);
    if (!field && !dynamic_cast<ForeignComponent*>(&component)) throw GameError("unknown field");
    if (!field) check_->CheckField(name);
    if (check_) Check(name, field, origin, value);
    if (check_ && (!field || field->target || field->actions)) return;
    component.Set(name, Resolve(origin, *field, value));
    if (name == "sprite" && !check_) FindAtlas(component, value.As<std::string_view>());
  }

  // A sprite lies in the atlas of its folder or, if it is large, in one of its own.
  void FindAtlas(Component& component, std::string_view sprite) {
    // For "ui/icons/star" this asks for an atlas of that name first, then for "ui/icons". Finding
    // none is no error. Since keys are filled in the order of the file, a "spriteAtlas" written
    // after "sprite" has the last word.
    const FieldInfo* field = component.Class().FindField("spriteAtlas");
    if (!field || !find_asset_ || sprite.empty()) return;
    Object* atlas = find_asset_(sprite, *field->target);
    if (!atlas) atlas = find_asset_(sprite.substr(0, sprite.rfind('/')), *field->target);
    if (atlas) component.Set(field->name, Value(atlas));
  }

  // Looks at texts alone, in a list one by one; other values pass. For an action only the node is
  // looked up, not the method. A path that leads nowhere makes Walk() throw, which ends in an
  // error line.
  void Check(const std::string& name, const FieldInfo* field, Node& origin, const Value& value) {
    if (value.Is<Shared<List<Value>>>()) {
      for (const Value& item : *value.As<Shared<List<Value>>>()) Check(name, field, origin, item);
    }
    if (!value.Is<std::string_view>()) return;
    const auto text = value.As<std::string_view>();
    if (field && field->actions) {
      Walk(origin, ReadCall(text).path);
    } else if (!field || !field->target) {
      check_->CheckText(name, text);
    } else if (field->target->IsAsset()) {
      check_->CheckAsset(text);
    } else {
      Walk(origin, text);
    }
  }

  // Turns paths, asset names and action texts into what they stand for.
  Value Resolve(Node& node, const FieldInfo& field, const Value& value) {
    if (!field.actions && !field.target) return value;
    if (value.Is<Shared<List<Value>>>()) {
      auto list = MakeShared<List<Value>>();
      for (const Value& item : *value.As<Shared<List<Value>>>())
        list->push_back(ResolveOne(node, field, item));
      return Value(list);
    }
    const Value one = ResolveOne(node, field, value);
    // A field for a list of actions may be given a single text: "menu:Show" becomes a list of one
    // action. Without the outer list, the parts of that action would stand where whole actions
    // belong.
    const bool is_list = field.actions && *field.type != typeid(Action);
    return is_list ? Value(MakeShared<List<Value>>(List<Value>{one})) : one;
  }

  Value ResolveOne(Node& node, const FieldInfo& field, const Value& value) {
    const auto text = value.As<std::string_view>();
    return field.target ? Target(node, text, *field.target) : ToAction(node, text);
  }

  Value Target(Node& node, std::string_view path, const ClassInfo& type) {
    // Node counts as a scene type whatever IsAsset() says of it. For a component the path may stop
    // at an enclosing node, as ComponentAt() also searches below it.
    const bool in_scene = *type.GetTraits().type == typeid(Node) || !type.IsAsset();
    if (!in_scene) {
      Object* asset = find_asset_ ? find_asset_(path, type) : nullptr;
      if (!asset) throw GameError(Join("no asset ", path));
      return Value(asset);
    }
    Node& place = Walk(node, path);
    if (*type.GetTraits().type == typeid(Node)) return Value(&place);
    if (Component* component = ComponentAt(place, type)) return Value(component);
    throw GameError(Join("no ", type.Name(), " at ", path));
  }

  // Each step is first tried as a path from the node, then as a bare name anywhere below it, so
  // "menu/title" also finds a title in a box inside the menu. An empty path is the start itself.
  Node& Walk(Node& from, std::string_view path) const {
    Node* at = &from;
    if (path.starts_with('/') && root_) {
      at = root_;
      path.remove_prefix(1);
    }
    while (!path.empty()) {
      const size_t end = std::min(path.find('/'), path.size());
      const std::string_view step = path.substr(0, end);
      path.remove_prefix(std::min(end + 1, path.size()));
      if (step == ".") continue;
      Node* next = step == ".." ? (at == root_ ? nullptr : at->Parent()) : at->Find(step).Get();
      if (!next && step != "..") next = at->FindInTree(step).Get();
      if (!next) throw GameError(Join("no node ", step, " at ", at->Path()));
      at = next;
    }
    return *at;
  }

  // Gives a list of component, method name and arguments: "menu:Show(3)" becomes the first
  // component of menu that has Show registered, then "Show", then 3. Nodes below menu are not
  // searched.
  Value ToAction(Node& node, std::string_view text) {
    const MethodCall call = ReadCall(text);
    for (Component* component : Walk(node, call.path).Components()) {
      if (!component->Class().FindMethod(call.method)) continue;
      auto list = MakeShared<List<Value>>(List<Value>{Value(component), Value(call.method)});
      list->insert(list->end(), call.args.begin(), call.args.end());
      return Value(list);
    }
    throw GameError(Join("no method ", call.method, " is registered at ", call.path));
  }

  // Fills references that the JSON leaves out: a field "title" gets the first node of that name
  // below the component's own node, or a component found at or below that node. Lists and assets
  // are not bound, and where nothing is found the field stays as it was. Components that came
  // inside a piece are not in fields_ and are left alone.
  void BindByName(Component& component, const Json& fields) {
    for (const FieldInfo& field : component.Class().Fields()) {
      if (!field.target || fields.contains(field.name) || component.Get(field.name).Is<Shared<List<Value>>>())
        continue;
      const ClassInfo& type = *field.target;
      if (type.IsAsset()) continue;
      if (const Ref<Node> node = component.node().FindInTree(field.name)) {
        if (*type.GetTraits().type == typeid(Node)) {
          component.Set(field.name, node);
          continue;
        }
        if (Component* found = ComponentAt(*node, type)) component.Set(field.name, found);
      }
    }
  }

  // What the step did before it threw stays done.
  template <class F>
  void Try(const std::string& place, F&& step) {
    try {
      step();
    } catch (const std::exception& error) {
      Error(place, error.what());
    }
  }
  void Error(const std::string& place, std::string_view what) {
    // The prototype's own place below the dormant node is of no interest.
    errors_.push_back(Join(file_, ": ", place.substr(place.find('/') + 1), ": ", what));
  }

  std::string_view file_;
  const FindAsset& find_asset_;
  std::vector<std::string>& errors_;
  TemplateCheck* check_;
  // Its address is the mark: Fill() knows by it that "floats" comes from a "pos" and may go
  // without a component.
  const Json true_ = true;
  // Null until BuildNode() has returned for the root; only then can Walk() start at the root for a
  // leading / and refuse to climb above it.
  Node* root_ = nullptr;
  std::vector<std::pair<Component*, const Json*>> fields_;  // of the components that this template adds
  std::vector<PieceField> piece_fields_;
};

}  // namespace

// Unreadable text still gives a template, with a single bare node, so only `errors` tells of the
// failure.
std::unique_ptr<Template> Template::Parse(std::string_view text, std::string_view name,
                                          const FindAsset& find_asset, std::vector<std::string>& errors,
                                          TemplateCheck* check) {
  return BuildTemplate(ReadStored(text, name, errors), name, find_asset, errors, check);
}

std::unique_ptr<Template> BuildTemplate(const Json& json, std::string_view name, const FindAsset& find_asset,
                                        std::vector<std::string>& errors, TemplateCheck* check) {
  auto result = Loader(name, find_asset, errors, check).Load(json);
  result->SetName(std::string(name));
  return result;
}

// A fresh copy has the same tree, so the way from the prototype to its slot leads to the copy's.
Node& Template::SlotOf(Node& copy) const {
  // Climbs from the slot to the prototype, then comes down the copy by sibling index: child 1 of
  // child 0 leads to copy.Children()[0]->Children()[1]. That holds only while the copy's children
  // are unchanged, so BuildNode() asks for the slot before it adds any. If the slot is the
  // prototype itself, the result is the copy.
  const auto twin = [&](const auto& self, const Node& node) -> Node& {
    return &node == prototype_.Get() ? copy : *self(self, *node.Parent()).Children()[node.SiblingIndex()];
  };
  return twin(twin, *slot_);
}

Template::~Template() {
  // The world owns the nodes, so the prototype would otherwise stay there after the template is
  // gone.
  if (prototype_) prototype_->DestroyNow();
}

}  // namespace game
