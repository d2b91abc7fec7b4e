#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "data/role/debts.h"
#include "engine/scene/field.h"
#include "engine/ui/label.h"
#include "widgets/pictures/texture_ctrl.h"

// For the screens that announce what is drawn more often for a time.
namespace game::recruit {

// A hero with his picture and place on the stage.
struct Featured {
  int32_t texture = 0;
  std::string_view name;  // a text key
  std::string chance = {};
  Vec3 place = {};
  float scale = 1;
  bool mirrored = false;
};

// One of them on its stage. The piece is `FavouredHeroSlot`.
class FavouredHeroSlot : public Component {
 public:
  void Show(const Featured& featured);

 private:
  Field<UITextureCtrl> hero{"hero"};
  Field<UILabel> heroName{"heroName"};
  Field<Node> odds{"odds"};
  Field<UILabel> probability{"probability"};
};

// The text of the key, and behind it when something begins and ends.
std::string PeriodText(std::string_view key, int64_t start, int64_t end);

constexpr int32_t kRecruitFunction = 3, kCampRecruitFunction = 150;  // ids, for CheckNoDebt()

}  // namespace game::recruit
