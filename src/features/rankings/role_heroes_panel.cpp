/*
 * Shows one participant of a contest with his club, his pet and a grid of his heroes. The panel's
 * argument decides what happens: an entry is shown here, while a role key closes this panel and
 * opens the profile in its place. Everything shown comes from the entry and the tables, so no
 * request is sent.
 */
#include "engine/ui/markup.h"
#include "features/profiles/public/profile.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/RoleOwnHeroPanel.h"
#include "protocol/contest.h"
#include "shell/texts.h"
#include "tables/rows/heroes.h"
#include "tables/rows/pets.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/players/beast_icon.h"
#include "widgets/players/player_tag.h"

namespace game::rankings {
namespace {

// A hero of the player who is shown.
class RoleHeroItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto hero = Data<ArenaHeroInfo>();
    const auto form = HeroTemplateVODataCenter::GetTemplateVO(hero->heroId, true);
    // A hero without a table row leaves the portrait as it was.
    if (form) portrait_->SetPortrait(hero->skinId, *form, hero->traitLv, hero->fightPower, 0, hero->lv);
  }

 private:
  Field<HeroPortraitCtrl> portrait_{"portrait"};
};

// Who takes part in the tournament, and with which heroes. A role's key instead of his entry
// leads to the player's card.
class UIRoleOwnHeroPanel : public PanelOf<panels::RoleOwnHeroPanel> {
 public:
  void OnOpen(Value player) override {
    // Returns before ClosePanel, so the panel stays open only for an entry. With neither an entry
    // nor a key other than 0 it just closes.
    if (const auto entry = player.Or(Shared<ContestRoleInfo>())) return Show(*entry);
    ClosePanel();
    if (const auto key = player.Or<int64_t>(0)) profiles::Open(key, OtherPlayerInfoType::ArenaNew);
  }

 private:
  void Show(const ContestRoleInfo& entry) {
    const auto& heroes = entry.heroInfoList;
    PlayerLook look = PlayerLook::Of(entry);
    // The power shown is the sum over the listed heroes, not what the look took from the entry.
    // The sample's six heroes give 61443; without a list it is 0.
    look.power = 0;
    if (heroes) {
      for (const auto& hero : *heroes) look.power += hero->fightPower;
    }
    player_->Show(look);
    // A club's name is free text, so its markup is escaped before it goes into the label.
    club_->SetText(entry.clubName.empty()
                       ? TextOf("Competitition_noclub")
                       : TextOf("OtherPlayerInfo_guideName", EscapeMarkup(entry.clubName)));
    beast_->SetPet(entry.petId, entry.petFashionDressId);
    heroes_->SetInfoList(heroes, item_);
  }

  Field<PlayerTag> player_{"player"};
  Field<UILabel> club_{"club"};
  Field<BeastIconCtrl> beast_{"beast"};
  Field<UISuperGrid> heroes_{"heroes"};
  Field<RoleHeroItem> item_{"hero"};
};

Shared<ContestRoleInfo> SampleEntry() {
  const auto entry = MakeShared<ContestRoleInfo>();
  entry->roleName = "Old Finch";
  entry->roleLevel = 58;
  entry->roleVip = 3;
  entry->image = 1001;
  entry->clubName = "Ember Court";
  entry->petId = PetTemplateVODataCenter::All().front().ID;
  entry->heroInfoList = MakeShared<List<Shared<ArenaHeroInfo>>>();
  struct Hero {
    int32_t id, level, power;
  };
  for (const auto& [id, level, power] : {Hero{10017, 87, 15544},
                                         {10055, 80, 8546},
                                         {10075, 80, 9148},
                                         {10115, 80, 8571},
                                         {10145, 80, 9406},
                                         {10155, 80, 10228}}) {
    const auto hero = entry->heroInfoList->emplace_back(MakeShared<ArenaHeroInfo>());
    hero->heroId = id;
    hero->lv = level;
    // Read without a test for null, so the ids above must exist in the hero table.
    hero->traitLv = HeroTemplateVODataCenter::GetTemplateVO(id, true)->star;
    hero->fightPower = power;
  }
  return entry;
}

const ComponentClass<RoleHeroItem> kRoleHeroClass;
const PanelClass<UIRoleOwnHeroPanel> kRoleHeroesPanel(panels::RoleOwnHeroPanel);
// The entry is built inside the function, not when this constant is set up, because SampleEntry
// reads the pet and hero tables.
const PanelSample kRoleHeroesSample(panels::RoleOwnHeroPanel, {.args = [] { return Args{SampleEntry()}; }});

}  // namespace
}  // namespace game::rankings
