/*
 * Shows the line-up and pet of another player, to look at but not to change. OnOpen reads the
 * inspected player from OtherPlayerDataCenter, fills the row of heroes and picks what to show
 * first: the hero asked for through SetDefaultShowHeroID, else the pet, else the first hero.
 * Select then keeps the hero display and the pet display exclusive. A hero appears at once with
 * what is known of him, and the handlers at the end redraw the display as more details arrive.
 */
#include <tuple>

#include "core/kx_debug.h"
#include "core/lifetime.h"
#include "data/lists.h"
#include "data/pets/pet_data_center.h"
#include "data/profiles/other_player_data_center.h"
#include "data/system/system_data_center.h"
#include "data_types/OtherPlayerHeroData.h"
#include "engine/ui/markup.h"
#include "features/formation/hero_display.h"
#include "features/formation/public/formation.h"
#include "features/formation/team_cells.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/FormationOthersPanel.h"
#include "protocol/role.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "tables/rows/pets.h"
#include "widgets/parts/write.h"

namespace game::formation {
namespace {

// Hero to show first at the next opening, 0 for no wish. SetLineUpHero takes it and resets it.
PerLogin<int32_t> default_show_hero;

// The pet comes from the ladder match's info or from the general one. Whichever applies must have
// arrived, as it is dereferenced here; SetLineUpHero checks that first.
Shared<RolePet> InspectedPet() {
  const InspectedPlayer& other = OtherPlayerDataCenter::Inspected();
  return other.isLadderMatch() ? other.lmOthersInfo->godBeast : other.othersInfo->godBeast;
}

// Gives null for no pet and for a petId of 0, so callers need only one test.
Ptr<const PetTemplateVO> RowOfPet(const Shared<RolePet>& pet) {
  return pet && pet->petId != 0 ? PetDataCenter::GetPetTempVO(pet->petId, pet->dressId) : nullptr;
}

// The pet of the player who is looked at. A costume gives it another name and looks, but no values.
class FormationPanelPetAttributeCtrl : public Component {
 public:
  void SetData() {
    const auto pet = InspectedPet();
    const auto looks = RowOfPet(pet);
    // The row with dress 0 holds the pet's values, while the row in looks supplies name and model.
    // Without a row the display is left as it was.
    const auto row = looks ? PetDataCenter::GetPetTempVO(pet->petId, 0) : nullptr;
    if (!row) return;
    const MainAttributes values{row->hp, row->attack, row->armor, row->magicResistance};
    petNameLabel->SetText(TextOf(looks->sacredNameID));
    part::Write(fightPower, {Format("{0:N0}", pet->battleValue)});
    // The same values serve as present and next ones, since there is no change to compare.
    ShowMainAttributes(*attributes, values, values);
    stage->Show(looks->model, true, EmModelDisplayType::FormationPetDisplayInfo);
  }

 private:
  Field<UILabel> petNameLabel{"petNameLabel"};
  Field<UILabel> fightPower{"fightPower"};
  Field<Node> attributes{"petAttributes"};
  Field<DisplayModelManager> stage{"petStage"};
};

// The line-up and the pet of the player who is looked at.
class FormationOthersPanel : public PanelOf<panels::FormationOthersPanel>, OthersFormationScreen {
 public:
  void OnOpen() override {
    Keep(ScreenSlot<OthersFormationScreen>::Fill(*this));
    lineUpCtrl->onTap = {this, &FormationOthersPanel::OnHeroUpItemClicked};
    Listen(EmDataType::OtherPlayerHeroData, &FormationOthersPanel::ShowWorn);
    SetLineUpHero();
  }

  void OnPetClicked() {
    Select(kPet);
    petAttributeCtrl->SetData();
  }

 private:
  // Shares selected_ with the places of the heroes; being negative, it can never equal one of
  // them.
  static constexpr int32_t kPet = -1;

  void SetLineUpHero() {
    const InspectedPlayer& other = OtherPlayerDataCenter::Inspected();
    if (other.isLadderMatch() ? !other.lmOthersInfo : !other.othersInfo)
      return KXDebug::LogUI("others info has not received");
    // Both branches must tie members of the same types, or the conditional has no common type. The
    // names are references into the inspected info, not copies.
    const auto& [name, flag] = other.isLadderMatch()
                                   ? std::tie(other.lmOthersInfo->name, other.lmOthersInfo->clubFlag)
                                   : std::tie(other.othersInfo->name, other.othersInfo->clubFlag);
    // An automaton's name is looked up as a text of the game. A player's name is his own wording,
    // so its markup is escaped to keep it from changing how the title is drawn.
    playerName->SetText(other.isAutomaton ? std::string(Localization::Get(name))
                                          : EscapeMarkup(SystemDataCenter::CombineClubAndName(name, flag)));
    // The number of usable places follows the level of the inspected player, not that of the one
    // who looks.
    const SlotPlan plan = SlotPlan::OfLineUp(InspectedLevel());
    heroes_.clear();
    for (int32_t slot = 0; slot < plan.usable; ++slot) {
      const auto entry = EntryAt(other.othersFomation, slot);
      // An empty place is kept as null, so that an index in heroes_ is also the place in the row.
      heroes_.push_back(entry ? OtherPlayerDataCenter::GetOthersHeroData(entry->heroKey) : nullptr);
    }
    lineUpCtrl->Show(heroes_, plan, ItemInfo::ShowType::ST_Camp);
    const auto pet = RowOfPet(InspectedPet());
    petButton->SetActive(bool(pet));
    if (pet) petIconCtrl->SetImage(pet->headIcon);

    // Taken out as it is read, so a wish holds for one opening only.
    const int32_t wanted = std::exchange(*default_show_hero, 0);
    const int32_t asked =
        IndexWhere(heroes_, [&](const auto& hero) { return hero && hero->heroServerData->heroId == wanted; });
    // Gives a known start: the hero display is emptied, and selected_ is kPet, so the check for a
    // repeated tap in OnHeroUpItemClicked cannot reject the first hero.
    Select(kPet);
    if (asked < 0 && pet) return OnPetClicked();
    // Matters when there is neither a pet nor a hero: no further Select follows then, and without
    // this line the pet display would stay visible with nothing in it.
    petAttributeCtrl->node().SetActive(false);
    OnHeroUpItemClicked(asked >= 0 ? asked
                                   : IndexWhere(heroes_, [](const auto& hero) { return bool(hero); }));
  }

  void OnHeroUpItemClicked(int32_t slot) {
    const auto hero = EntryAt(heroes_, slot);
    // Tapping an empty place changes nothing, and tapping the hero on show does not ask for his
    // details again.
    if (!hero || slot == selected_) return;
    Select(slot);
    // A ladder match's line-up has come with the attributes of its heroes.
    if (!OtherPlayerDataCenter::Inspected().isLadderMatch())
      OtherPlayerDataCenter::AskForOthersHeroDetails(hero->Key());
    // Does not wait for the details just asked for; their arrival redraws the display through
    // ReFresh.
    heroAttributeCtrl->SetData(OtherPlayerDataCenter::GetOthersHeroData(hero->Key()));
  }

  void Select(int32_t slot) {
    selected_ = slot;
    lineUpCtrl->Select(slot);
    // Drops the hero, so that details arriving while the pet is on show redraw an empty position
    // and not the hero who was left.
    if (slot == kPet) heroAttributeCtrl->SetData(nullptr);
    heroAttributeCtrl->node().SetActive(slot != kPet);
    petAttributeCtrl->node().SetActive(slot == kPet);
    petSelectedMark->SetActive(slot == kPet);
  }

  // His line-up names neither his soul gear nor that for his class.
  void ShowWorn(const Shared<GC_Requset_Hero_Data_Msg>& worn) {
    // The message names its hero, who may no longer be the selected one. He is dressed all the
    // same, while ReFresh redraws whoever is on display.
    const auto hero = OtherPlayerDataCenter::GetOthersHeroData(worn->heroKey);
    if (!hero) return;
    OtherPlayerDataCenter::Dress(*hero, *worn);
    heroAttributeCtrl->ReFresh();
  }
  void OnOnOthersHeroDataReceived(const Shared<HeroData>&) override { heroAttributeCtrl->ReFresh(); }
  void OnOthersEquimentOrnamentReceived() override { heroAttributeCtrl->ReFresh(); }
  bool IsInSight() override { return isUIActive(); }

  Field<UILabel> playerName{"title"};
  Field<TeamRow> lineUpCtrl{"lineUpCtrl"};
  Field<FormationPanelHeroAttributeCtrl> heroAttributeCtrl{"heroAttributeCtrl"};
  Field<FormationPanelPetAttributeCtrl> petAttributeCtrl{"petAttributeCtrl"};
  Field<Node> petButton{"petButton"};
  Field<UIImageCtrl> petIconCtrl{"petIconCtrl"};
  Field<Node> petSelectedMark{"petSelectedMark"};
  HeroList heroes_;  // by position
  int32_t selected_ = kPet;
};

const ComponentClass<FormationPanelPetAttributeCtrl> kPetDisplayClass;
const PanelClass<FormationOthersPanel, &FormationOthersPanel::OnPetClicked> kOthersPanel(
    panels::FormationOthersPanel);
const PanelSample kOthersSample(panels::FormationOthersPanel,
                                {.before = [] { OtherPlayerDataCenter::RequireOtherPlayInfo(1); }});

}  // namespace

// Has to be called before the panel opens, as the wish is read during OnOpen. It is compared with
// heroServerData->heroId, so a hero's Key() will not do.
void SetDefaultShowHeroID(int32_t heroId) { *default_show_hero = heroId; }

}  // namespace game::formation
