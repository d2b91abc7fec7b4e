/*
 * Holds the kinds of clips a timeline can have and builds them from their JSON settings. ClipKind
 * looks the type up in a table, reads the settings once into a prototype and returns a factory
 * that copies it for each play. The director then calls Start, where a behaviour finds its
 * components and places, Progress with the value of the curve, and End. Several kinds switch their
 * node on in Start and off again in End if nothing of it is left to see. Faulty settings throw
 * while the layout is read, not while it plays.
 */
#include "framework/anim/timeline_clips.h"

#include "engine/draw/material.h"
#include "engine/scene/component_class.h"
#include "engine/ui/root.h"
#include "engine/ui/sprite.h"
#include "framework/anim/timeline_controller.h"

namespace game {

static const ComponentClass<UTAPositionStorer> kPositionStorer;
static const ComponentClass<UTAFloatGetter> kFloatGetter;

namespace {

using Json = nlohmann::json;
using Behaviour = UTABasePlayableBehaviour;

template <class E>
E Enumerator(const Json& json, const char* key, E otherwise) {
  // A missing key keeps the default; a value that isn't a string throws.
  if (!json.contains(key)) return otherwise;
  E value = otherwise;
  Stored<E>::Set(value, Value(json[key].get<std::string>()));
  return value;
}

// Remembers where a node belongs. Without `refresh` the place stored first is kept: after a clip
// has taken the node off the screen, the next one must bring it back to its home and not to where
// it stands now. A node without a storer gets one with its present place.
UTAPositionStorer& HomeOf(Node& node, bool refresh) {
  auto home = node.GetComponent<UTAPositionStorer>();
  if (!home) {
    home = &node.AddComponent<UTAPositionStorer>();
    refresh = true;
  }
  if (refresh) home->StoredPosition = node.WorldPosition();
  return *home;
}

struct AlphaFading : Behaviour {
  explicit AlphaFading(const Json&) {}
  void Start() override {
    widget = m_AffectedTransform->GetComponent<UIWidget>();
    if (!widget) widget = &m_AffectedTransform->AddComponent<UIWidget>();
    m_AffectedTransform->SetActive(true);
  }
  // The curve is the alpha itself, so one that falls from 1 to 0 fades the node out.
  void Progress(float progress) override { widget->SetAlpha(progress); }
  void End() override {
    // Finish applies the curve's end just before this, so the test sees the final alpha and not
    // that of some earlier frame.
    if (widget->Alpha() == 0) m_AffectedTransform->SetActive(false);
  }
  Ref<UIWidget> widget;
};

struct Fill : Behaviour {
  explicit Fill(const Json& json)
      : direction(Enumerator(json, "m_FillMethod", FillDirection::Radial360)),
        clockwise(json.value("m_Clockwise", true)) {}
  void Start() override {
    // The node has to carry a UIBasicSprite already; unlike the widget of AlphaFading, it is not
    // added.
    sprite = m_AffectedTransform->GetComponent<UIBasicSprite>();
    m_AffectedTransform->SetActive(true);
    sprite->SetFillDirection(direction);
    sprite->SetType(SpriteType::Filled);
    sprite->SetInvert(clockwise);
    const auto limit = m_AffectedTransform->GetComponent<UTAFloatGetter>();
    // Read once as the clip begins, so a value set during the clip counts from the next play. With
    // 0.6 here, a progress of 0.5 fills 0.3 of the sprite.
    most = limit ? limit->m_FloatParameter : 1;
  }
  void Progress(float progress) override { sprite->SetFillAmount(most * progress); }
  void End() override {
    if (sprite->FillAmount() == 0) m_AffectedTransform->SetActive(false);
  }
  FillDirection direction;
  bool clockwise;
  Ref<UIBasicSprite> sprite;
  float most = 1;
};

// Between two places in the world; a curve that overshoots goes beyond them.
struct Translation : Behaviour {
  void Progress(float progress) override {
    // From x = 0 to 200, a progress of 0.25 gives 50, or 150 in reverse. The depth stays as the
    // node has it.
    const float way = reverse ? 1 - progress : progress;
    const Vec2 place = from + (to - from) * way;
    m_AffectedTransform->SetWorldPosition(Vec3(place, m_AffectedTransform->WorldPosition().z));
  }
  Vec2 from, to;
  bool reverse = false;
};

struct FromToTranslation : Translation {
  explicit FromToTranslation(const Json& json) : target(json.value("m_TargetTransform", "")) {
    // MoveFrom runs the same way backwards: the node jumps to the target and ends where it stood.
    reverse = json.value("m_AnimationType", "MoveTo") == "MoveFrom";
  }
  void Start() override {
    // Refreshed, so the node's present place becomes its home for later clips as well.
    from = HomeOf(*m_AffectedTransform, true).StoredPosition.Xy();
    // Taken once: the node does not follow a target that moves during the clip. An empty name
    // means the director's own node.
    to = director->Resolve(target)->WorldPosition().Xy();
  }
  std::string target;
};

// From beyond an edge of the screen to the node's home, or back.
struct OutOfScreenTranslation : Translation {
  struct Way {
    std::string_view name;
    Vec2 side;  // of the screen
    bool out;
  };
  static constexpr Way kWays[] = {{"InFromRight", {1, 0}, false}, {"InFromLeft", {-1, 0}, false},
                                  {"InFromTop", {0, 1}, false},   {"InFromBottom", {0, -1}, false},
                                  {"OutToRight", {1, 0}, true},   {"OutToLeft", {-1, 0}, true},
                                  {"OutToTop", {0, 1}, true},     {"OutToBottom", {0, -1}, true}};

  explicit OutOfScreenTranslation(const Json& json) {
    const std::string name = json.value("m_AnimationType", "InFromRight");
    const auto found = std::ranges::find(kWays, name, &Way::name);
    if (found == std::end(kWays)) throw GameError(Join("no way out of the screen is called ", name));
    side = found->side;
    // `from` is the place beyond the edge and `to` the home for all eight ways; the ones that lead
    // out only run in reverse.
    reverse = found->out;
  }
  void Start() override {
    Node& node = *m_AffectedTransform;
    to = HomeOf(node, false).StoredPosition.Xy();
    // Without a widget or a root there is no edge to measure from, and the node simply stays at
    // home. Otherwise only the axis of `side` changes below.
    from = to;
    const auto root = node.GetComponentInParent<UIRoot>();
    const auto widget = node.GetComponent<UIWidget>();
    if (!widget) LogError("播放动画的gameobject上没有找到 UIWidget组件！！！");
    if (widget && root) {
      // Half the size of the screen in world units, measured from its middle.
      const Vec2 screen = root->Size() * root->node().WorldScale().Xy() * 0.5f;
      const Vec2 scale = node.WorldScale().Xy();
      const Rect box = widget->Box();
      const Vec2 middle = root->node().WorldPosition().Xy();
      // Puts the near edge of the widget on the edge of the screen, so that the node is just out
      // of sight. With the middle at 0, half a width of 640 and a box from -100 to 100 at scale 1,
      // it goes to x = 740 on the right and to -740 on the left.
      if (side.x > 0) from.x = middle.x + screen.x - box.x * scale.x;
      if (side.x < 0) from.x = middle.x - screen.x - box.Right() * scale.x;
      if (side.y > 0) from.y = middle.y + screen.y - box.y * scale.y;
      if (side.y < 0) from.y = middle.y - screen.y - box.Top() * scale.y;
    }
    node.SetActive(true);
  }
  Vec2 side;
};

// Colours a material found by name; the clip's node plays no part. Nothing puts the old colour
// back, so the last one stays after the clip.
struct MaterialColor : Behaviour {
  MaterialColor(const Json& json, const FindAsset& find_asset)
      : property(json.value("m_ShaderPropertyName", "")) {
    Stored<Color>::Set(first, Value(json.value("m_StartColor", "FFFFFF")));
    Stored<Color>::Set(last, Value(json.value("m_EndColor", "FFFFFF")));
    const std::string name = json.value("m_TargetMaterial", "");
    material = dynamic_cast<Material*>(find_asset ? find_asset(name, ClassOf<Material>()) : nullptr);
    if (!material) throw GameError(Join("no material ", name));
  }
  void Progress(float progress) override {
    material->Properties().Set(property, Lerp(first, last, progress));
  }
  std::string property;
  Ref<Material> material;
  Color first, last;
};

struct Rotate : Behaviour {
  explicit Rotate(const Json& json) : turns(json.value("rotateSpeed", 0.0f)) {
    const std::string name = json.value("rotateType", "ZAxis");
    // An unknown name leaves all three at 0, and the node then keeps the angles of startPos.
    axis = {name == "XAxis" ? 1.0f : 0, name == "YAxis" ? 1.0f : 0, name == "ZAxis" ? 1.0f : 0};
    const auto angles = json.value("startPos", std::vector<float>{0, 0, 0});
    if (angles.size() != 3) throw GameError("startPos is not three angles");
    start = {angles[0], angles[1], angles[2]};
  }
  void Start() override { m_AffectedTransform->SetActive(true); }
  void Progress(float progress) override {
    // In spite of its setting's name, `turns` is the number of full turns over the whole clip, not
    // a speed: 2 turns at a progress of 0.25 add 180 degrees to the start.
    m_AffectedTransform->SetWorldRotation(Quat::Euler(start + axis * (turns * 360 * progress)));
  }
  float turns;
  Vec3 axis, start;
};

struct Scale : Behaviour {
  explicit Scale(const Json& json) {
    const std::string type = json.value("m_ScaleType", "BothAxes");
    // Each axis is left out only by the name of the other, so BothAxes and unknown names scale
    // both.
    x = type != "YAxis";
    y = type != "XAxis";
  }
  void Start() override {
    const Vec3 scale = m_AffectedTransform->Scale();
    // Kept from the start, because a scale that passes through 0 loses its sign. A node mirrored
    // at -1 thus goes to -0.5 at a progress of 0.5 and stays mirrored.
    sign = {scale.x < 0 ? -1.0f : 1, scale.y < 0 ? -1.0f : 1};
    m_AffectedTransform->SetActive(true);
  }
  void Progress(float progress) override {
    Vec3 scale = m_AffectedTransform->Scale();
    if (x) scale.x = sign.x * progress;
    if (y) scale.y = sign.y * progress;
    m_AffectedTransform->SetScale(scale);
  }
  void End() override {
    if (m_AffectedTransform->Scale().SquaredLength() == 0) m_AffectedTransform->SetActive(false);
  }
  bool x, y;
  Vec2 sign;
};

// Starts another timeline, by whatever director registered it.
struct OtherAnimation : Behaviour {
  explicit OtherAnimation(const Json& json) : name(json.value("m_OtherAnimation", "")) {}
  // The other director keeps its own time: this clip has no End, so stopping this timeline does
  // not stop that one.
  void Start() override { UTAController::Current().PlaySequence(name); }
  void Progress(float) override {}
  std::string name;
};

// Calls methods of components: {"type": "Event", "calls": [{"target": "icon", "method": "SetSound", "int":
// 5}]}. Each passes one argument, an "int", "float", "string", "bool" or "object", the name of a node.
struct Event : Behaviour {
  struct Call {
    std::string target, method;
    Value argument;
    std::string object;
  };
  explicit Event(const Json& json) {
    for (const Json& call : json.value("calls", Json::array())) {
      Call& added = calls.emplace_back(call.value("target", ""), call.value("method", ""));
      // If a call has several of these keys, the last one tested wins; an "object" goes before all
      // of them in Run.
      if (call.contains("int")) added.argument = call["int"].get<int32_t>();
      if (call.contains("float")) added.argument = call["float"].get<float>();
      if (call.contains("string")) added.argument = call["string"].get<std::string>();
      if (call.contains("bool")) added.argument = call["bool"].get<bool>();
      // Kept as a name, since there is no director to look it up with until the clip plays.
      added.object = call.value("object", "");
    }
  }
  void Start() override {
    // Each call is guarded on its own instead of the list as a whole.
    for (const Call& call : calls) Guarded("timeline event", [&] { Run(call); });
  }
  void Progress(float) override {}

  void Run(const Call& call) const {
    const Value argument = call.object.empty() ? call.argument : Value(director->Resolve(call.object));
    const auto target = director->Resolve(call.target);
    if (!target) return;
    for (Component* component : target->Components()) {
      const Method* method = component->Class().FindMethod(call.method);
      if (!method) continue;
      if (method->parameters.empty()) {
        // A method without parameters is not called, only noted in the log.
        LogInfo("No param!");
      } else if (method->parameters.size() == 1 && Takes(*method, argument)) {
        method->call(*component, {argument});
      }
      // The first component that has a method of this name settles the call, even if the argument
      // did not fit; later components are not tried.
      return;
    }
  }
  // Types have to match exactly: an "int" of 5 does not fit a float parameter. What is left at the
  // end is a node, which is passed on whatever the parameter's type; a call without any argument
  // is refused.
  static bool Takes(const Method& method, const Value& argument) {
    const std::type_index wanted = method.parameters[0];
    if (argument.Is<int32_t>()) return wanted == typeid(int32_t);
    if (argument.Is<float>()) return wanted == typeid(float);
    if (argument.Is<bool>()) return wanted == typeid(bool);
    if (argument.Is<std::string>())
      return wanted == typeid(std::string) || wanted == typeid(std::string_view);
    return !argument.IsNone();
  }
  std::vector<Call> calls;
};

template <class T>
UTATimelineAsset::MakeBehaviour Maker(const T& settings) {
  // The closure keeps the settings, and each play works on its own copy, so what Start stores
  // never reaches the next play. The director is set here, the node by UTADirector::Play.
  return [settings](UTADirector& director) {
    auto behaviour = std::make_unique<T>(settings);
    behaviour->director = &director;
    return behaviour;
  };
}

template <class T>
UTATimelineAsset::MakeBehaviour ClipKind(const Json& json, const FindAsset& find_asset) {
  // Passes the asset finder only to kinds whose constructor takes it, such as MaterialColor, so
  // the others need not declare it.
  if constexpr (std::is_constructible_v<T, const Json&, const FindAsset&>) {
    return Maker(T(json, find_asset));
  } else {
    return Maker(T(json));
  }
}

constexpr std::pair<std::string_view, UTATimelineAsset::MakeBehaviour (*)(const Json&, const FindAsset&)>
    kClipKinds[] = {{"AlphaFading", ClipKind<AlphaFading>},
                    {"Fill", ClipKind<Fill>},
                    {"FromToTranslation", ClipKind<FromToTranslation>},
                    {"OutOfScreenTranslation", ClipKind<OutOfScreenTranslation>},
                    {"MaterialColor", ClipKind<MaterialColor>},
                    {"Rotate", ClipKind<Rotate>},
                    {"Scale", ClipKind<Scale>},
                    {"OtherAnimation", ClipKind<OtherAnimation>},
                    {"Event", ClipKind<Event>}};

}  // namespace

UTATimelineAsset::MakeBehaviour ClipKind(const std::string& type, const Json& json,
                                         const FindAsset& find_asset) {
  for (const auto& [name, kind] : kClipKinds) {
    if (name == type) return kind(json, find_asset);
  }
  throw GameError(Join("unknown clip ", type));
}

}  // namespace game
