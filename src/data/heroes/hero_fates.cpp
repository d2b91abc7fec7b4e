/*
 * Reads a hero's fates from his table row, marks those the server reports as finished, and tells
 * which heroes or equipment they tie together. To find the fates that end when heroes leave, it
 * first cuts the hero list down to those who stay and then tests their active fates against that
 * list. Newly enabled fates wait in the shared state until TakeNewFates moves them out, which
 * leaves null behind.
 */
#include "data/heroes/hero_fates.h"

#include <algorithm>

#include "core/split.h"
#include "data/formation/main_line_up.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_screens.h"
#include "data/heroes/hero_state.h"
#include "data/lists.h"
#include "data/role/role_data_center.h"
#include "engine/text.h"
#include "enums/game_flow.h"
#include "protocol/arena.h"
#include "protocol/fate.h"
#include "shell/game_state.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "tables/rules/skills.h"

namespace game {
namespace {

// By EmHeroAttributes, from 1.
constexpr std::string_view kFateAttributeKeys[] = {
    "Id_General_Attack2",   "Id_General_Defense2",  "Id_General_Hp3",
    "Id_General_Critical2", "Id_General_Tinacity2", "Id_General_Dodge2",
    "Id_General_HitRate2",  "Id_General_Parry2",    "Id_General_Rudov2"};

// The fate is made even if the table lacks the id. Its fateTmpl is then null, so users of the
// result have to test it.
Shared<FateItemData> MakeFate(int32_t id, bool finished) {
  auto fate = MakeShared<FateItemData>();
  fate->id = id;
  fate->fateTmpl = StoryTemplateVODataCenter::GetTemplateVO(id, true);
  fate->hasGot = finished;
  return fate;
}

std::vector<const StoryTemplateVO*> FateRowsOf(int32_t hero, bool must) {
  std::vector<const StoryTemplateVO*> fates;
  const auto row = HeroTemplateVODataCenter::GetTemplateVO(hero, true);
  if (!row) return fates;
  for (const int32_t id : ReadIds(row->storyID)) {
    // Skips the "0" that stands in storyID for a hero without fates.
    if (id <= 0) continue;
    if (const auto fate = StoryTemplateVODataCenter::GetTemplateVO(id, must)) fates.push_back(fate.Get());
  }
  return fates;
}

}  // namespace

void HeroFates::OnHeroFateDataReceived(const GC_Update_HeroFate_Info_Msg& msg) {
  // Outside the city, or while the formation screen is open, the message is dropped, and a list
  // that still waits stays as it is.
  if (!GameStateManager::Instance().IsIn(GameState::GS_CITY) || ScreenSlot<FormationScreen>::Get()) return;
  auto fates = MakeShared<FateList>();
  for (const auto& enabled : *msg.updateHeroFateList) {
    const auto fate = MakeFate(enabled->fateId, /*finished=*/true);
    if (fate->fateTmpl && IsFateHeroInFormation(*fate->fateTmpl)) fates->push_back(fate);
  }
  // Replaces the waiting list instead of adding to it, so a message without a fitting fate also
  // discards what nobody has taken yet.
  State().newEnabledFateList = fates->empty() ? nullptr : fates;
}

Shared<FateList> HeroFates::TakeNewFates() { return std::exchange(State().newEnabledFateList, nullptr); }

bool HeroFates::IsFateHeroInFormation(const StoryTemplateVO& fate) {
  // This column can list several heroes; one of them in the main line-up is enough.
  const auto heroes = ReadIds(fate.heroID1);
  return std::ranges::any_of(MainLineUp::Get().slots,
                             [&](const auto& slot) { return Contains(heroes, slot->heroId); });
}

FateList HeroFates::GetFateDatList(const Shared<HeroData>& hero) {
  FateList fates;
  if (!hero || !hero->heroTmpl || hero->heroTmpl->storyID == "0") return fates;
  // The two lists use different separators. A storyID of "11|12|13" with finishFateIds of "12,13"
  // gives three fates, of which the last two have hasGot set. Ids are compared as text, so both
  // sides must write them alike.
  const auto finished = Split(hero->heroServerData->finishFateIds, ',', EmptyPieces::Dropped);
  for (const std::string_view piece : Split(hero->heroTmpl->storyID, '|', EmptyPieces::Dropped)) {
    if (const auto id = ParseNumber<int32_t>(piece))
      fates.push_back(MakeFate(*id, HasGotAFate(piece, finished)));
  }
  return fates;
}

bool HeroFates::HasGotAFate(std::string_view fateId, std::span<const std::string_view> fateIdList) {
  return Contains(fateIdList, fateId);
}

std::string HeroFates::GetFateAttributeName(int32_t att) {
  // Attributes count from 1: att 3 reads entry 2, "Id_General_Hp3".
  return TextOf(EntryAt(kFateAttributeKeys, att - 1));
}

// Of a hero who stays.
static FateList EndingFates(const Shared<HeroData>& hero, const HeroList& staying) {
  // The ids within a slot are alternatives: a slot that lists 7 and 8 stays filled when 7 leaves
  // and 8 stays. A slot without ids asks for nobody and counts as filled.
  const auto is_filled = [&](std::string_view slot) {
    const auto ids = ReadIds(slot);
    return ids.empty() || std::ranges::any_of(staying, [&](const auto& each) {
             return Contains(ids, each->heroTmpl->heroID);
           });
  };
  FateList ending;
  for (const auto& fate : HeroFates::GetFateDatList(hero)) {
    // Only a fate that is active now can end.
    if (!fate->hasGot || !fate->fateTmpl) continue;
    const StoryTemplateVO& row = *fate->fateTmpl;
    const std::string_view slots[] = {row.heroID1, row.heroID2, row.heroID3, row.heroID4, row.heroID5};
    // All five slots must be filled, so a single one that loses its last hero ends the fate.
    if (!std::ranges::all_of(slots, is_filled)) ending.push_back(fate);
  }
  return ending;
}

static HeroList AllBut(std::span<const int64_t> leaving) {
  return Where(HeroQueries::GetAllHero(), [&](const auto& hero) { return !Contains(leaving, hero->Key()); });
}

std::string HeroFates::TellEndingFates(std::span<const int64_t> leaving) {
  const HeroList staying = AllBut(leaving);
  std::vector<int32_t> told;
  std::string names;
  for (const auto& hero : staying) {
    for (const auto& fate : EndingFates(hero, staying)) {
      // Several staying heroes can lose the same fate, but its name is listed once.
      if (Contains(told, fate->id)) continue;
      told.push_back(fate->id);
      names += (names.empty() ? "" : ", ") + TextOf(fate->fateTmpl->storyNameID);
    }
  }
  return names.empty() ? "" : TextOf("Heroes_BondsEnd", names);
}

bool HeroFates::WeakensTrained(std::span<const int64_t> leaving) {
  const HeroList staying = AllBut(leaving);
  return std::ranges::any_of(staying, [&](const auto& hero) {
    // Heroes at level 1 are passed over, so this can be false although TellEndingFates names a
    // fate. The level is tested first because it spares the walk through the fates.
    return hero->heroServerData->lv > 1 && !EndingFates(hero, staying).empty();
  });
}

bool HeroFates::IsBoundToEquipment(int32_t heroID, int32_t equipmentID) {
  // Otherwise an id of 0 would match any equipment column that holds 0.
  if (equipmentID < 1) return false;
  return std::ranges::any_of(FateRowsOf(heroID, true), [&](const StoryTemplateVO* fate) {
    const int32_t bound[] = {fate->equipID1, fate->equipID2, fate->equipID3, fate->equipID4, fate->equipID5};
    return Contains(bound, equipmentID);
  });
}

std::vector<int32_t> HeroFates::HeroesBoundTo(int32_t heroID) {
  std::vector<int32_t> heroes;
  // Ids are gathered as they stand in the rows; heroID itself isn't filtered out if a slot lists
  // it.
  for (const StoryTemplateVO* fate : FateRowsOf(heroID, false)) {
    for (const auto& slot : {fate->heroID1, fate->heroID2, fate->heroID3, fate->heroID4, fate->heroID5}) {
      for (const int32_t id : ReadIds(slot)) heroes.push_back(id);
    }
  }
  return heroes;
}

}  // namespace game
