#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/asset.h"
#include "engine/scene/node.h"

namespace game {

class World;

// Finds an asset that a template names, such as an image or a font; null if there is none.
using FindAsset = std::function<Object*(std::string_view name, const ClassInfo& type)>;

// Lets a tool check templates although it has neither the assets nor all classes of components. Each
// function throws GameError for what is wrong.
class TemplateCheck {
 public:
  virtual ~TemplateCheck() = default;
  virtual void CheckClass(std::string_view name) = 0;  // one that the program lacks
  virtual void CheckField(std::string_view name) = 0;  // of such a class
  virtual void CheckAsset(std::string_view name) = 0;
  virtual void CheckText(std::string_view field, std::string_view text) = 0;
};

// A stored subtree, written as readable JSON:
//   {"name": "cell", "pos": [0, 10], "angles": [0, 0, 45], "scale": 2,
//    "active": false, "layer": "UI", "tag": "x",
//    "components": [{"type": "UILabel", "text": "Gold", "onClick": "..:OnTakeClick"}], "children": [...]}
// A reference is a path from its node ("icon", "../title", "." itself, "/" the root). One that is not written
// binds to the node below its component that has the field's name and a component of its class.
//
// A node may be a copy of another template, with some of the fields in it set anew:
//   {"piece": "TicketButton", "name": "take", "onClick": "/:OnTakeClick", "caption.text": "Take"}
// Its children go to the node that the piece names as its "slot", and "footer.children" to any other. "key"
// gives a label, or the title or caption of a piece, the text of a key. A step of a path that names no child
// is looked for further down, and so is a component that the named node lacks.
class Template : public Asset {
 public:
  // Whatever is wrong is reported in `errors`, each with its place; the rest of the template works.
  static std::unique_ptr<Template> Parse(std::string_view json, std::string_view name,
                                         const FindAsset& find_asset, std::vector<std::string>& errors,
                                         TemplateCheck* check = nullptr);
  // From a subtree that the caller built below World::Dormant().
  explicit Template(Node& prototype, Node* slot = nullptr)
      : prototype_(&prototype), slot_(slot ? slot : &prototype) {}
  ~Template() override;

  // The copy wakes inside the call if the template is active and lands in an active place.
  Node& Instantiate(Node* parent = nullptr) const { return prototype_->Clone(parent); }
  Node& Prototype() const { return *prototype_; }
  // Where a fresh copy takes the children that a layout gives it.
  Node& SlotOf(Node& copy) const;

 private:
  Ref<Node> prototype_;
  Ref<Node> slot_;
};

}  // namespace game
