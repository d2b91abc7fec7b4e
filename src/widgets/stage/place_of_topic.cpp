#include "engine/draw/atlas.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "engine/ui/sprite.h"

// What stands behind a dialog where its layout names nothing else. The packer fills these fields with what
// content/landscapes.json says of the layout's topic.
namespace game {
namespace {

class FanOfPlace : public Component {
 public:
  void OnWake() override {
    const auto fan = node().GetComponent<UISprite>();
    if (fan->SpriteName() != kUsual || colour_.a == 0) return;
    fan->SetSprite("ui/fan_paper");
    fan->SetColor(colour_);
  }

 private:
  static constexpr std::string_view kUsual = "ui/fan_teal";
  Field<Color> colour_{"fanOfPlace", Color{0, 0, 0, 0}};
};
const ComponentClass<FanOfPlace> kFanOfPlaceClass;

class HouseOfPlace : public Component {
 public:
  void OnWake() override {
    const std::string& house = house_;
    const auto picture = node().GetComponent<UISprite>();
    if (!picture->SpriteName().empty() || house.empty()) return;
    picture->SetAtlas(atlas_);
    picture->SetSprite(house);
  }

 private:
  Field<std::string> house_{"houseOfPlace"};
  Field<Atlas> atlas_{"atlasOfPlace"};
};
const ComponentClass<HouseOfPlace> kHouseOfPlaceClass;

}  // namespace
}  // namespace game
