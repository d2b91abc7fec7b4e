/*
 * Edits, saves and restores the crew of the airship. Three copies matter: the stored line-up, the
 * one being edited in `fightFormationData`, and the heroes to choose from, which are marked by
 * whether they are in the edited one. Editing begins with INIT, which loads the stored crew;
 * SaveFormationToServer then sends the edited keys, and the stored copy changes only when
 * UpdateFormationData receives the answer.
 */
#include <algorithm>

#include "data/formation/common_formation.h"
#include "data/formation/lineup_guards.h"
#include "data/heroes/hero_order.h"
#include "data/heroes/hero_queries.h"
#include "data/items/item_helpers.h"
#include "data/lists.h"
#include "data/missing_rows.h"
#include "data/plane_war/plane_war_data_center.h"
#include "data/publish.h"
#include "data_types/PlaneWarEquipmentRefresh.h"
#include "data_types/PlaneWarSaveFormationSucc.h"
#include "enums/items.h"
#include "tables/rows/plane_war.h"

namespace game {
namespace {

constexpr CommonFormation::Tag kCrewTag = CommonFormation::PlaneWarFightFormationTag;

// Empty keys stand for a crew that has not been stored.
CommonFormation::Keys StoredCrew() {
  return CommonFormation::LoadFormation(kCrewTag).value_or(CommonFormation::Keys());
}

// Keeps one key for each place, as the position in the list is the hero's place. Keys below 1
// become the stored form's mark for an empty slot.
CommonFormation::Keys EditedCrew() {
  CommonFormation::Keys keys;
  for (const auto& slot : PlaneWarDataCenter::State().fightFormationData)
    keys.push_back(slot->heroKey < 1 ? CommonFormation::kEmptySlot : slot->heroKey);
  return keys;
}

bool HasAnyHero(const CommonFormation::Keys& keys) {
  return std::ranges::any_of(keys, [](int64_t key) { return key > 0; });
}

// Key 0 finds the first empty slot, which is how FirstEmptySlot works. The result is -1 if nothing
// matches.
int32_t CrewSlotOf(int64_t heroKey) {
  return IndexWhere(PlaneWarDataCenter::State().fightFormationData,
                    [heroKey](const auto& slot) { return slot->heroKey == heroKey; });
}

Shared<ItemInfo> CrewItem(int64_t heroKey) {
  return PlaneWarDataCenter::PackageItemInfoData(HeroQueries::GetHeroDataByHeroKey(heroKey));
}

}  // namespace

PlaneWarDataCenter::Items PlaneWarDataCenter::SavedCrew() {
  Items crew;
  // The stored keys are corrected before use, as heroes may have left since they were saved.
  for (const int64_t key : CorrectionFormation(StoredCrew())) crew.push_back(CrewItem(key));
  return crew;
}

const PlaneWarDataCenter::Items& PlaneWarDataCenter::UpdateFormations(FormationEditType editType,
                                                                      int64_t heroKey) {
  Items& slots = State().fightFormationData;
  switch (editType) {
    case FormationEditType::ADD:
      // Fills the first gap; with no gap the line-up stays as it is and the player gets a tip.
      if (const int32_t slot = FirstEmptySlot(); slot >= 0) {
        slots[slot] = CrewItem(heroKey);
      } else {
        CommonShowTip("airShip45");
      }
      break;
    case FormationEditType::DELETE:
      // The slot is emptied, not erased, so the others keep their places: removing 9 from 7, 9, 4
      // leaves a gap in the middle, which the next ADD fills.
      if (const int32_t slot = CrewSlotOf(heroKey); slot >= 0) slots[slot] = PackageItemInfoData(nullptr);
      break;
    // Discards unsaved edits.
    case FormationEditType::INIT: slots = SavedCrew(); break;
  }
  // Must follow the edit, because the marks on the heroes are read from the slots.
  UpdateHeroDatas();
  return slots;
}

const PlaneWarDataCenter::Items& PlaneWarDataCenter::UpdateHeroDatas() {
  Items& choices = State().selfHeroDatas;
  choices.clear();
  for (const auto& hero : MUtils::SortHeroList(HeroQueries::GetHeroData(0, false)))
    choices.emplace_back(PackageItemInfoData(hero))->isOnFormation = IsOnFormation(hero->Key());
  return choices;
}

bool PlaneWarDataCenter::IsOnFormation(int64_t heroKey) { return CrewSlotOf(heroKey) >= 0; }

int32_t PlaneWarDataCenter::FirstEmptySlot() { return CrewSlotOf(0); }

std::vector<int64_t> PlaneWarDataCenter::CorrectionFormation(std::span<const int64_t> formation) {
  // Passed twice below: the same number of places serves for both of FitLineUp's limits.
  const int32_t places = ConstantsOrZero<airShipConsTemplateVO>().heroNum;
  return FitLineUp(formation, places, places);
}

Shared<ItemInfo> PlaneWarDataCenter::PackageItemInfoData(const Shared<HeroData>& data) {
  // Without a hero the item gets key 0, by which the searches above recognise an empty slot.
  const auto item = MUtils::MakeItemInfo(data ? data->Key() : 0, EItemType::Hero, 0);
  if (!data) item->SetEmpty();
  item->showType = ItemInfo::ShowType::ST_All;
  return item;
}

bool PlaneWarDataCenter::CheckFormationByContract() { return !HasOnlyTrialHeroes(EditedCrew()); }

void PlaneWarDataCenter::SaveFormationToServer() {
  // The two checks give different tips. Nothing is stored here, so a refused save leaves the old
  // crew in use.
  if (!CheckFormationByContract()) return CommonShowTip("airShip47");
  const CommonFormation::Keys keys = EditedCrew();
  if (!HasAnyHero(keys)) return CommonShowTip("airShip48");
  CrossplaneCGMessage::CG_CrossPlane_Battle(keys);
}

void PlaneWarDataCenter::UpdateFormationData(const Shared<GC_CrossPlane_Battle_Msg>& msg) {
  // Without an edited line-up, the lines below would replace the stored crew with an empty one.
  if (State().fightFormationData.empty()) return LogWarning(msg->Type().name, " came before any line-up");
  State().planeData.power = msg->fightPower;
  // The keys are taken from the slots as they stand when the answer arrives, not from the message.
  CommonFormation::SaveFormation(kCrewTag, EditedCrew(), CommonFormation::SentBy::ItsMode);
  CrossplaneCGMessage::CG_Show_CrossPlane_Info(UPDATEDATA);
  Publish(EmDataType::PlaneWarEquipmentRefresh);
  Publish(EmDataType::PlaneWarSaveFormationSucc, {"TRUE"});
}

// Looks at the stored crew, so heroes who were placed but not yet saved do not count.
bool PlaneWarDataCenter::IsCanFightForFormation() { return HasAnyHero(StoredCrew()); }

}  // namespace game
