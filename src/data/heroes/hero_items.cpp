/*
 * Plugs heroes, hero fragments and material heroes into the general registries for holdings, item
 * cards and fragment stacks. The registered objects are constants at namespace scope that pair an
 * item type with a function, so there is no call to make from elsewhere. The functions pass the
 * work on to the hero, fragment and material stores.
 */
#include "data/bag/fragments.h"
#include "data/heroes/hero_card.h"
#include "data/heroes/hero_fragments.h"
#include "data/heroes/hero_materials.h"
#include "data/heroes/hero_queries.h"
#include "data/items/holding.h"
#include "data/items/item_card.h"
#include "enums/items.h"
#include "panels/HeroAttributePanel.h"

// Heroes, their fragments and materials, where they are shown and counted as things.
namespace game {
namespace {

int64_t CountHeroFragments(int32_t id) { return HeroFragments::GetHeroDebrisCountByID(id); }
int64_t CountHeroes(int32_t id) { return HeroQueries::GetHeroCountByHeroId(id); }
int64_t HasHeroLine(int32_t id) { return HeroQueries::IsHeroOwned_Reincarnation(id); }

// Heroes are registered twice because the two uses ask different questions: as goods the copies of
// the id are counted, while in a cell the answer comes from IsHeroOwned_Reincarnation.
const Registered<Holding> kHeroHoldings{
    {EItemType::HeroDebris, kAsGoods | kAsCell, CountHeroFragments},
    {EItemType::HeroDebrisNotSingle, kAsGoods | kAsCell, CountHeroFragments},
    {EItemType::Hero, kAsGoods, CountHeroes},
    {EItemType::Hero, kAsCell, HasHeroLine},
    {EItemType::MaterialHero, kAsCell, HeroMaterialControl::GetItemCount},
};

bool OpenHeroCard(int32_t id, std::string_view args, const Ref<Node>&) {
  Open(panels::HeroAttributePanel, HeroCard::OfKind, id, args);
  return true;
}
bool OpenHeroCardOfFragment(int32_t id, std::string_view, const Ref<Node>&) {
  const auto fragment = HeroFragmentTemplateVODataCenter::GetTemplateVO(id, true);
  const bool is_of_many_heroes = fragment && fragment->herocampType == 1;
  // Fragments with herocampType 1 belong to no single hero, so there is no card to open, and false
  // reports that nothing was opened.
  if (!fragment || is_of_many_heroes) return false;
  Open(panels::HeroAttributePanel, HeroCard::OfFragment, id);
  return true;
}
const Registered<ItemCard> kHeroCards{{EItemType::Hero, OpenHeroCard},
                                      {EItemType::HeroDebris, OpenHeroCardOfFragment},
                                      {EItemType::HeroDebrisNotSingle, OpenHeroCardOfFragment}};

std::optional<FragmentCount> CountInHeroStack(const Record& entry) {
  // Records of other kinds fail the cast and yield no count, as does a hero stack without a
  // template. A stack of 35 that needs 50 gives {35, 50}.
  const auto* stack = dynamic_cast<const HeroDebrisData*>(&entry);
  if (!stack || !stack->heroDebrisTmpl) return std::nullopt;
  return FragmentCount{stack->heroDebrisServerData->count, stack->heroDebrisTmpl->synthesis};
}
const Registered<FragmentKind> kHeroFragments{
    {CountInHeroStack, [] { return AnyEnough(HeroFragments::GetHeroDebrisData()); }}};

}  // namespace
}  // namespace game
