#include <algorithm>

#include "core/split.h"
#include "data/heroes/hero_data_center.h"
#include "data/heroes/hero_screens.h"
#include "data/heroes/hero_sources.h"
#include "data/lists.h"
#include "data/role/role_data_center.h"
#include "engine/text.h"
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

Shared<FateItemData> MakeFate(int32_t id, bool finished) {
  auto fate = MakeShared<FateItemData>();
  fate->id = id;
  fate->fateTmpl = StoryTemplateVODataCenter::GetTemplateVO(id, true);
  fate->hasGot = finished;
  return fate;
}

std::vector<const StoryTemplateVO*> StoriesOf(int32_t hero, bool must) {
  std::vector<const StoryTemplateVO*> stories;
  const auto row = HeroTemplateVODataCenter::GetTemplateVO(hero, true);
  if (!row) return stories;
  for (const int32_t id : ReadIds(row->storyID)) {
    if (id <= 0) continue;
    if (const auto story = StoryTemplateVODataCenter::GetTemplateVO(id, must)) stories.push_back(story.Get());
  }
  return stories;
}

}  // namespace

void HeroFates::OnHeroFateDataReceived(const GC_Update_HeroFate_Info_Msg& msg) {
  if (!GameStateManager::Instance().IsInCity() || ScreenSlot<FormationScreen>::Get()) return;
  auto fates = MakeShared<FateList>();
  for (const auto& enabled : *msg.updateHeroFateList) {
    const auto fate = MakeFate(enabled->fateId, true);
    if (fate->fateTmpl && IsFateHeroInFormation(*fate->fateTmpl)) fates->push_back(fate);
  }
  State().newEnabledFateList = fates->empty() ? nullptr : fates;
}

bool HeroFates::IsFateHeroInFormation(const StoryTemplateVO& story) {
  const auto heroes = ReadIds(story.heroID1);
  return std::ranges::any_of(hero_sources::ArenaFormation(),
                             [&](const auto& slot) { return Contains(heroes, slot->heroId); });
}

FateList HeroFates::GetFateDatList(const Shared<HeroData>& hero) {
  FateList fates;
  if (!hero || !hero->heroTmpl || hero->heroTmpl->storyID == "0") return fates;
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
  return TextOf(EntryAt(kFateAttributeKeys, att - 1));
}

bool HeroFates::IsEquimentHasFateWithHero(int32_t heroID, int32_t equipmentID) {
  if (equipmentID < 1) return false;
  return std::ranges::any_of(StoriesOf(heroID, true), [&](const StoryTemplateVO* story) {
    const int32_t bound[] = {story->equipID1, story->equipID2, story->equipID3, story->equipID4,
                             story->equipID5};
    return Contains(bound, equipmentID);
  });
}

std::vector<int32_t> HeroFates::GetHeroStoryList(int32_t heroID) {
  std::vector<int32_t> heroes;
  for (const StoryTemplateVO* story : StoriesOf(heroID, false)) {
    for (const auto& slot :
         {story->heroID1, story->heroID2, story->heroID3, story->heroID4, story->heroID5}) {
      for (const int32_t id : ReadIds(slot)) heroes.push_back(id);
    }
  }
  return heroes;
}

bool HeroFates::CheckHeroIsUnLocked(int32_t heroId) {
  const auto hero = HeroTemplateVODataCenter::GetTemplateVO(heroId, true);
  return hero && std::ranges::any_of(HeroTemplateVODataCenter::All(), [&](const HeroTemplateVO& form) {
           return form.baseheroID == hero->baseheroID && RoleDataCenter::CheckHeroIsOwend(form.heroID);
         });
}

std::vector<const heroCollectTemplateVO*> HeroFates::GetAllHandBookHeroTempListByCamp(int32_t camp) {
  std::vector<int32_t> camps;  // in the order in which they first appear
  for (const heroCollectTemplateVO& row : heroCollectTemplateVODataCenter::All()) {
    if (!Contains(camps, row.campType)) camps.push_back(row.campType);
  }
  if (camp != 0 || Contains(camps, camp)) camps.assign(1, camp);
  std::vector<const heroCollectTemplateVO*> rows;
  for (const int32_t page : camps) {
    const auto first = std::ssize(rows);
    for (const heroCollectTemplateVO& row : heroCollectTemplateVODataCenter::All()) {
      if (row.campType == page) rows.push_back(&row);
    }
    std::stable_sort(rows.begin() + first, rows.end(), [](auto* a, auto* b) { return a->order > b->order; });
  }
  return rows;
}

}  // namespace game
