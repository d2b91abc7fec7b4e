/*
 * Mirrors the player's skins and skin fragments for one login and answers questions about them.
 * Skin and fragment answers carry only changes, which are merged by key, while the handbook answer
 * replaces its list whole. Skins with a time limit get a timer that asks for their record again at
 * the end. Counts of skins and fragments are also registered with the general item holdings, and
 * fragments with the bag's dots.
 */
#include "data/skins/skin_data_center.h"

#include <algorithm>
#include <unordered_map>

#include "core/lifetime.h"
#include "data/bag/bag_dots.h"
#include "data/bag/fragments.h"
#include "data/dots/dots.h"
#include "data/heroes/hero_queries.h"
#include "data/items/holding.h"
#include "data/lists.h"
#include "data/login_timers.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data_types/SkinDataUpdate.h"
#include "data_types/SkinFragmentUpdate.h"
#include "data_types/SkinHandBookUpdate.h"
#include "enums/items.h"
#include "protocol/answers.h"
#include "tables/rows/skins.h"

namespace game {
namespace {

// A skin is held per copy under its skinKey, so the same skinId may occur several times. The list
// hadSkins holds skin ids instead, and an id there does not mean that a copy is held now.
struct SkinState {
  Mirror<SkinData, &SkinData::skinKey> allSkins;
  Mirror<SkinFragmentData, &SkinFragmentData::key> skinFragments;
  std::vector<int32_t> hadSkins;
};
PerLogin<SkinState> skins;

// An entry with any status other than kOwned is removed, so the mirrors hold nothing but owned
// entries.
template <class Entry, auto kKey>
void MergeSkinEntries(Mirror<Entry, kKey>& held, const List<Shared<Entry>>& changes) {
  for (const auto& change : changes) {
    if (change->statusType == SkinDataCenter::kOwned) {
      held.Upsert(change);
    } else {
      held.Remove((*change).*kKey);
    }
  }
}

// Gives the position in the list, or a negative number if the skin is not there.
int32_t IndexOfSkin(const SkinDataCenter::Skins& list, int32_t id) {
  return IndexWhere(list, [&](const auto& skin) { return skin->skinId == id; });
}

const AnswerHandlers kSkinHandlers{SkinDataCenter::InitSkinData, SkinDataCenter::InitHandBook,
                                   SkinDataCenter::InitSkinFragments};

int64_t CountSkinFragments(int32_t id) {
  const auto owned =
      FirstWhere(skins->skinFragments.All(), [=](const auto& one) { return one->skinFragmentId == id; });
  return owned ? owned->count : 0;
}
int64_t CountSkins(int32_t id) { return SkinDataCenter::GetCountByID(id); }
const Registered<Holding> kSkinHoldings{{EItemType::SkinFragment, kByScript, CountSkinFragments},
                                        {EItemType::Skin, kByScript, CountSkins}};

// The entry may be any kind of record. One that is not a skin fragment, or has no table row, gives
// no count at all rather than a count of 0.
std::optional<FragmentCount> CountInSkinStack(const Record& entry) {
  const auto* stack = dynamic_cast<const SkinFragmentData*>(&entry);
  const auto row =
      stack ? skinFragmentTemplateVODataCenter::GetTemplateVO(stack->skinFragmentId, true) : nullptr;
  return row ? std::optional(FragmentCount{stack->count, row->synthesis}) : std::nullopt;
}
const Registered<FragmentKind> kSkinFragments{
    {CountInSkinStack, [] { return AnyEnough(skins->skinFragments.All()); }}};

}  // namespace

void SkinDataCenter::InitSkinData(const Shared<GC_Update_Skin_Info_Msg>& msg) {
  MergeSkinEntries(skins->allSkins, *msg->skinDataList);
  for (const auto& skin : *msg->skinDataList) {
    const std::string key = Join("Skin", skin->skinKey);
    // A skin that is gone or has already run out gets no new timer. Asking again for one that has
    // run out could repeat without end if the server kept sending the same record.
    if (skin->statusType != kOwned || skin->limitTime.Passed()) {
      StopLoginTimer(key);
    } else {  // when it has run out, its record is asked for again
      // The timer's function holds the record itself, so both keys stay readable even if the
      // mirror has replaced or dropped the entry by then.
      AskAtEnd(key, skin->limitTime, [skin] { RequestUpdateSkinData(skin->skinKey, skin->heroKey); });
    }
  }
  Publish(EmDataType::SkinDataUpdate);
}

void SkinDataCenter::InitHandBook(const Shared<GC_Show_Skin_Handbook_Msg>& msg) {
  skins->hadSkins = *msg->receiveSkinList;
  Publish(EmDataType::SkinHandBookUpdate);
}

void SkinDataCenter::InitSkinFragments(const Shared<GC_Update_SkinFragment_Info_Msg>& msg) {
  MergeSkinEntries(skins->skinFragments, *msg->skinFragmentDataList);
  // The merge comes first, because the bag's dots count the fragments held.
  TouchDots(CheckBagDots);
  Publish(EmDataType::SkinFragmentUpdate);
}

const SkinDataCenter::Skins& SkinDataCenter::GetAllSkin() { return skins->allSkins.All(); }

const std::vector<Shared<SkinFragmentData>>& SkinDataCenter::GetAllSkinFragment() {
  return skins->skinFragments.All();
}

bool SkinDataCenter::IsHad(int32_t skinID) { return Contains(skins->hadSkins, skinID); }

Shared<SkinData> SkinDataCenter::GetDataByKey(int64_t skinKey) { return skins->allSkins.Find(skinKey); }

int32_t SkinDataCenter::GetCountByID(int32_t skinID) {
  return static_cast<int32_t>(
      std::ranges::count_if(GetAllSkin(), [&](const auto& skin) { return skin->skinId == skinID; }));
}

// Builds a list with one entry for each skin id that belongs to the hero's line. Owned skins come
// first, in the mirror's order, and skins not owned follow in table order if they are asked for.
// An unknown hero gives an empty list in either case.
SkinDataCenter::Skins SkinDataCenter::GetSkinOnHero(int64_t heroKey, bool includeNotGain) {
  Skins list;
  const auto hero = HeroQueries::GetHeroDataByHeroKey(heroKey);
  if (!hero) return list;
  const int32_t line = hero->heroTmpl->baseheroID;
  for (const auto& skin : GetAllSkin()) {
    const auto row = skinTemplateVODataCenter::GetTemplateVO(skin->skinId, false);
    const bool worn = skin->heroKey > 0;
    // Left out are skins without a row, skins of another line and copies worn by another hero,
    // even one of the same line.
    if (!row || row->heroID != line || (worn && skin->heroKey != heroKey)) continue;
    const int32_t index = IndexOfSkin(list, skin->skinId);
    if (index < 0) list.push_back(skin);
    // The copy this hero wears takes the place of a spare one. If a spare copy of a skin comes
    // first and the worn copy later, the list still has one entry, now with the worn copy's key.
    if (index >= 0 && worn) list[static_cast<size_t>(index)] = skin;
  }
  if (!includeNotGain) return list;
  for (const skinTemplateVO& row : skinTemplateVODataCenter::All()) {
    if (row.heroID != line || IndexOfSkin(list, row.skinID) >= 0) continue;
    // This is a placeholder with only the id and the status set. It is not in the mirror, so it
    // cannot be found again by key.
    list.push_back(MakeShared<SkinData>());
    list.back()->skinId = row.skinID;
    list.back()->statusType = kNotOwned;
  }
  return list;
}

bool SkinDataCenter::IsAvailable(int64_t skinKey) {
  const auto skin = GetDataByKey(skinKey);
  // A skin that has run out can stay in the mirror until the server's next record arrives, so
  // being owned is not enough and the deadline is tested too.
  return skin && skin->statusType == kOwned && !skin->limitTime.Passed();
}

}  // namespace game
