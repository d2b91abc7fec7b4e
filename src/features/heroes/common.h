#pragma once

#include <string_view>

#include "data/help.h"
#include "data/heroes/hero_data.h"
#include "engine/scene/component.h"
#include "engine/scene/node.h"
#include "protocol/common.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/rows/heroes.h"
#include "tables/static_data_center.h"

// What the hero screens share.
namespace game {
enum class EmHeroAttributes : int32_t;
struct GC_Sys_Reward_Msg;
}  // namespace game

namespace game::heroes {

using Bean = Shared<HeroAttributeBean>;

// A page of the hero information panel. Each call replaces all that it shows.
class HeroPage : public Component {
 public:
  virtual void SetData(const Shared<HeroData>& hero) = 0;
};

inline const constantTemplateVO& Constants() { return *StaticDataCenter::GetConstVO(); }
bool RefusesTrial(const HeroData& hero);  // with a toast
// What the materials of a star-up had learnt. Null is nothing.
void ShowRefund(const Shared<GC_Sys_Reward_Msg>& notice);
std::string AttributeName(EmHeroAttributes attribute);
std::string ClassName(const HeroTemplateVO& row);
void ShowMainAttributes(const Node& sheet, const HeroAttributeBean& hero);  // in its four AttributeLines

// For panel samples: the strongest hero that can gain a star, and his record some levels or a star on.
Shared<HeroData> SampleHero();
Bean SampleGrowth(int32_t levels, bool next_star, const Shared<HeroData>& hero = SampleHero());

}  // namespace game::heroes
