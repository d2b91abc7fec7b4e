/*
 * Fills a hero page with the hero's bonds: a grid lists them all, and a row of up to three models
 * stands for the first one. SetData fetches the bonds once and hands the same list to the grid and
 * to the row, so that both speak of the same first bond. Without a bond the row shows the hero
 * alone.
 */
#include "data/heroes/hero_fates.h"
#include "engine/scene/component_class.h"
#include "features/heroes/bond_friends.h"
#include "features/heroes/common.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/fate_cells.h"
#include "widgets/stage/model.h"

namespace game::heroes {
namespace {

// The heroes of a bond, each in his first form.
std::vector<int32_t> FriendsOf(const StoryTemplateVO& bond) {
  std::vector<int32_t> friends;
  // A text that yields no id is passed over, so the result closes up without gaps and may hold
  // fewer than three heroes.
  for (const std::string_view forms : {bond.heroID1, bond.heroID2, bond.heroID3}) {
    if (const auto ids = FateItemCtrl::GetFateIdInString(forms); !ids.empty()) friends.push_back(ids.front());
  }
  return friends;
}

const ComponentClass<BondFriends> kFriendsClass;

// The hero's bonds with others, which tables call fates. Those of the first one stand below.
class HeroInfoPanelFatePage : public HeroPage {
 public:
  void SetData(const Shared<HeroData>& hero) override {
    const FateList fates = HeroFates::GetFateDatList(hero);
    fateListGrid->SetInfoList<Shared<FateItemData>>(fates, fateItem, {.bResetPos = true});
    friends->Show(*hero, fates);
  }

 private:
  Field<UISuperGrid> fateListGrid{"fateListGrid"};
  Field<FateItemCtrl> fateItem{"fateItem"};
  Field<BondFriends> friends{"friends"};
};
const ComponentClass<HeroInfoPanelFatePage> kFatePageClass;

}  // namespace

void BondFriends::Show(const HeroData& hero, const FateList& bonds) {
  constexpr float kDistance = 150;
  const auto first = bonds.empty() ? nullptr : bonds.front()->fateTmpl;
  const std::vector<int32_t> heroes = first ? FriendsOf(*first) : std::vector{hero.heroTmpl->heroID};
  const Ref<Node> places[] = {friend0, friend1, friend2};
  // Centres the row on x = 0: three heroes stand at -150, 0 and 150, two at -75 and 75, and one at
  // 0.
  float x = -kDistance * static_cast<float>(heroes.size() - 1) / 2;
  for (size_t i = 0; i < std::size(places); ++i) {
    const auto row = i < heroes.size() ? HeroTemplateVODataCenter::GetTemplateVO(heroes[i], true) : nullptr;
    places[i]->SetActive(!!row);
    if (!row) continue;
    // Only x is worked out here. The height stays as the scene has it.
    places[i]->SetPosition({x, places[i]->Position().y, 0});
    places[i]
        ->GetComponentInChildren<UIModel>(Inactive::Include)
        ->Load(ModelAssetOf(row->model, /*niceModel=*/true));
    x += kDistance;
  }
}

}  // namespace game::heroes
