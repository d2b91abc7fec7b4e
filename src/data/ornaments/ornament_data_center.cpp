/*
 * Keeps the ornaments of one login and answers questions about them. A full list replaces the
 * store and updates change it by key; either way listeners are told at the end. Most queries
 * filter through OrnamentsWhere, which passes over ornaments without a row, while the counts go
 * through CountCopies and the records alone. Comparisons of worn and unworn ornaments rest on a
 * table of ranks derived from the store, and this table is only as fresh as the store's version.
 * The file also registers ornaments as goods, as item cards and as a kind of gear.
 */
#include "data/ornaments/ornament_data_center.h"

#include <algorithm>
#include <map>
#include <unordered_map>

#include "core/lifetime.h"
#include "data/heroes/gear_kind.h"
#include "data/heroes/hero_data.h"
#include "data/items/holding.h"
#include "data/items/item_card.h"
#include "data/lists.h"
#include "data/missing_rows.h"
#include "data/ornaments/ornament_card.h"
#include "data/ornaments/ornament_screens.h"
#include "data/publish.h"
#include "data_types/ORNAMENT_IN_SLOT.h"
#include "enums/heroes.h"
#include "enums/items.h"
#include "panels/OrnamentDetailPanel.h"
#include "shell/screen_slot.h"
#include "tables/rows/ornaments.h"

namespace game {
namespace {

constexpr int32_t kFirstRefinableGrade = 2;

// By position and wearer. Wearer 0 has the best unworn one.
using OrnamentRanks = std::map<int32_t, std::unordered_map<int64_t, int64_t>>;

PerLogin<OrnamentState> ornament_state;
PerLogin<Derived<OrnamentRanks>> ornament_ranks;

// Needs both the row and the record. Only grade and level count; refinement does not.
int64_t RankOf(const OrnamentDataInfo& ornament) {
  return GearRank(ornament.ornamentsTempVO->grade, ornament.OrnamentBagInfo->lv);
}

OrnamentRanks RankOrnaments() {
  OrnamentRanks ranks;
  for (const auto& ornament : OrnamentDataCenter::GetOrnamentsInBag()) {
    const auto [rank, is_new] =
        ranks[ornament->ornamentsTempVO->equipType].try_emplace(ornament->Wearer(), RankOf(*ornament));
    // Of the unworn the highest rank stays: 5, 9 and 7 leave 9. For a wearer the ornament seen
    // last counts, which fits one ornament per position.
    if (ornament->Wearer() != 0 || rank->second < RankOf(*ornament)) rank->second = RankOf(*ornament);
  }
  return ranks;
}

int64_t RankAt(int32_t position, int64_t heroKey) {
  // The table is tied to the store's version. A change that does not move the version leaves the
  // old ranks in use.
  const OrnamentRanks& ranks =
      ornament_ranks->Get(RankOrnaments, ornament_state->ornamentSlotInBag.version());
  const auto wearers = ranks.find(position);
  // An empty slot ranks 0, and so does a position for which there is no ornament at all.
  if (wearers == ranks.end()) return 0;
  const auto rank = wearers->second.find(heroKey);
  return rank == wearers->second.end() ? 0 : rank->second;
}

template <class Test>
OrnamentList OrnamentsWhere(Test test) {
  // The row is tested first, so the tests passed in may use it unchecked.
  return ornament_state->ornamentSlotInBag.Where(
      [&](const OrnamentDataInfo& each) { return each.ornamentsTempVO && test(each); });
}

// Compares the id in the record, so ornaments that have no row are counted too.
template <class Test>
int32_t CountCopies(int32_t id, Test test) {
  return static_cast<int32_t>(std::ranges::count_if(ornament_state->ornamentSlotInBag, [&](const auto& each) {
    return each->OrnamentBagInfo->itemId == id && test(*each->OrnamentBagInfo);
  }));
}

void AddOrnament(const Shared<OrnamentsInfo>& record) {
  if (const auto held = OrnamentDataCenter::GetOrnamentByKey(record->key))
    LogError("要增加的饰品本来就存在（这是个bug！！！）：ID=", held->OrnamentBagInfo->itemId,
             " key=", held->Key());
  const auto ornament = OrnamentDataCenter::MakeOrnament(record);
  ornament_state->ornamentSlotInBag.Append(ornament);
  // Only the ornament that ExpectComposition announced opens its card. One without a row opens
  // nothing and leaves the expectation standing.
  if (!ornament->ornamentsTempVO || record->itemId != ornament_state->ComposeOrnamentID) return;
  // Reset before the card opens, so that a second copy in the same update does not open another.
  ornament_state->ComposeOrnamentID = 0;
  Open(panels::OrnamentDetailPanel, OrnamentCard::OfNew, ornament);
}

void ModifyOrnament(const Shared<OrnamentsInfo>& record) {
  const auto held = OrnamentDataCenter::GetOrnamentByKey(record->key);
  if (!held) return;
  // Reported while the old record is still in place, because the screen gets both to compare. An
  // equal or lower refinement is not reported.
  if (held->OrnamentBagInfo->refinelv < record->refinelv) {
    ScreenSlot<OrnamentGrowthScreen>::Call(&OrnamentGrowthScreen::OrnamentRefineRaised, held->OrnamentBagInfo,
                                           record);
  }
  held->OrnamentBagInfo = record;
  // Follows the exchange of the record, since it reads the new level and experience.
  held->CalculateProvideExp();
  // The change happened inside an entry, where the store does not notice it. Without this call
  // RankAt would go on using the old ranks.
  ornament_state->ornamentSlotInBag.Touch();
}

// Chips count only when there is no whole ornament of this id: 2 ornaments give 2 whatever the
// chips, and none with 30 chips gives 30.
int64_t OrnamentsOrChips(int32_t id) {
  const int32_t ornaments = OrnamentDataCenter::GetOrnamentCount(id);
  return ornaments > 0 ? ornaments : OrnamentDataCenter::GetOrnamentChipCount(id);
}
const Registered<Holding> kOrnamentHolding{{EItemType::ornaments, kAsGoods | kAsCell, OrnamentsOrChips}};

bool OpenOrnamentCard(int32_t id, std::string_view, const Ref<Node>&) {
  constexpr int32_t kFirstChip = 100000;
  // An id without a row opens nothing, yet the function still returns true. The limit itself
  // belongs to the pieces: 99999 opens as a kind, 100000 as a piece.
  if (OrnamentsTemplateVODataCenter::GetTemplateVO(id, true))
    Open(panels::OrnamentDetailPanel, id >= kFirstChip ? OrnamentCard::OfPiece : OrnamentCard::OfKind, id);
  return true;
}
const Registered<ItemCard> kOrnamentCard{{EItemType::ornaments, OpenOrnamentCard}};

bool WearsOrnament(const HeroData& hero) {
  // The list has a fixed number of slots, and an empty one is null, so the entries must be tested
  // and not the size.
  return std::ranges::any_of(OrnamentDataCenter::GetOrnamentsOnHero(hero.Key()),
                             [](const auto& ornament) { return bool(ornament); });
}
const Registered<GearKind> kOrnamentGear{
    {.is_worn = WearsOrnament, .lead_at = OrnamentDataCenter::LeadOfBetterOrnament}};

}  // namespace

OrnamentState& OrnamentDataCenter::State() { return *ornament_state; }

void OrnamentDataCenter::SetOrnamentInBag(const GC_Get_OrnamentsInfo_List_Msg& msg) {
  OrnamentList ornaments;
  for (const auto& record : ItemsOf(msg.updateOrnamentsList)) ornaments.push_back(MakeOrnament(record));
  // All objects are new after this. An ornament held from before is no longer the one in the store
  // and gets no further updates.
  State().ornamentSlotInBag.Replace(std::move(ornaments));
  Publish(EmDataType::ORNAMENT_IN_SLOT);
}

void OrnamentDataCenter::UpdateOrnamentInBag(const GC_UpDate_OrnamentsInfo_List_Msg& msg) {
  for (const auto& record : ItemsOf(msg.updateOrnamentsList)) {
    // The status belongs to the whole message, so its records are all removed, all added or all
    // modified.
    if (msg.statusType == UpdateDelete) State().ornamentSlotInBag.Remove(record->key);
    if (msg.statusType == UpdateAdd) AddOrnament(record);
    if (msg.statusType == UpdateModify) ModifyOrnament(record);
  }
  Publish(EmDataType::ORNAMENT_IN_SLOT);
}

Shared<OrnamentDataInfo> OrnamentDataCenter::MakeOrnament(const Shared<OrnamentsInfo>& record) {
  auto ornament = MakeShared<OrnamentDataInfo>();
  ornament->OrnamentBagInfo = record;
  const auto row = ornament->ornamentsTempVO =
      OrnamentsTemplateVODataCenter::GetTemplateVO(record->itemId, false);
  // An ornament without a row stays in the store with a fight of 0, so that later updates still
  // find it by key.
  if (row) {
    // Attack 20 with 3 per level and 150 hit points with 10 per level give, at level 2, 26 * 10 +
    // 170 = 430.
    constexpr int32_t kHitPointsPerAttack = 10;  // that count as much
    ornament->fight =
        (row->attack + row->attackUp * record->lv) * kHitPointsPerAttack + row->hp + row->hpUp * record->lv;
  } else if (IsFirstMiss(OrnamentsTemplateVO::table, record->itemId)) {
    LogError("客户端饰品表里没有服务器发过来的ID = ", record->itemId, "的饰品");
  }
  // Needs the record and the row, so it comes after both are set.
  ornament->CalculateProvideExp();
  return ornament;
}

void OrnamentDataCenter::TakeOffOrnamentsInHero(int64_t heroKey) {
  // Key 0 stands for no wearer. Without this test a request would go out for each unworn ornament.
  if (heroKey == 0) return;
  // Only sends requests; the ornaments here keep their wearer until an update changes their
  // records.
  for (const Entry& worn : OrnamentsWhere([=](const auto& each) { return each.Wearer() == heroKey; }))
    OrnamentCGMessage::CG_Unsnatch_Ornaments(heroKey, worn->Key(), true);
}

RequestEnded OrnamentDataCenter::ExpectComposition(int32_t ornamentID) {
  State().ComposeOrnamentID = ornamentID;
  return [=](const RequestEnd& end) {
    // A request that fails takes the expectation back, unless another composition has replaced it
    // meanwhile. After success it stays, for AddOrnament to use up.
    if (end != RequestEnd::Done && State().ComposeOrnamentID == ornamentID) State().ComposeOrnamentID = 0;
  };
}

OrnamentList OrnamentDataCenter::GetOrnamentsInBag() {
  return OrnamentsWhere([](const auto&) { return true; });
}

Shared<OrnamentDataInfo> OrnamentDataCenter::GetFirstOrnamentExceptMaterials() {
  return EntryAt(GetOrnamentsExceptMaterials(), 0);
}

OrnamentList OrnamentDataCenter::GetOrnamentsExceptMaterials() {
  return OrnamentsWhere([](const auto& each) { return !each.IsExperience(); });
}

bool OrnamentDataCenter::IsOrnamentCanRefine(const OrnamentDataInfo& data) {
  // Grade 2 is the lowest that can be refined, and experience ornaments are excluded at any grade.
  return data.ornamentsTempVO && !data.IsExperience() && data.ornamentsTempVO->grade >= kFirstRefinableGrade;
}

OrnamentList OrnamentDataCenter::GetRefinableOrnaments() { return OrnamentsWhere(IsOrnamentCanRefine); }

int32_t OrnamentDataCenter::CountUnwornCopies(int32_t itemid) {
  return CountCopies(itemid, [](const OrnamentsInfo& copy) { return copy.heroKey == 0; });
}

int32_t OrnamentDataCenter::CountRefineMaterials(int32_t ID) {
  return CountCopies(ID, [](const OrnamentsInfo& copy) {
    // Only untouched copies serve as material: one with a level, a refinement or any experience is
    // left out, though CountUnwornCopies includes it.
    return copy.heroKey == 0 && copy.lv == 0 && copy.refinelv == 0 && copy.exp == 0;
  });
}

int32_t OrnamentDataCenter::GetOrnamentCount(int32_t ornamentID) {
  return CountCopies(ornamentID, [](const OrnamentsInfo&) { return true; });
}

bool OrnamentDataCenter::IsOrnamentOnHero(int64_t heroKey, int32_t ornamentID) {
  // Asked with a heroKey of 0, this tells whether an unworn copy exists.
  return CountCopies(ornamentID, [=](const OrnamentsInfo& copy) { return copy.heroKey == heroKey; }) > 0;
}

OrnamentList OrnamentDataCenter::GetUnwornOrnamentsExcept(int64_t key) {
  return OrnamentsWhere([=](const auto& each) { return each.Wearer() == 0 && each.Key() != key; });
}

OrnamentList OrnamentDataCenter::GetUnwornMaterialsUpToQuality(int32_t quality, int64_t key) {
  return OrnamentsWhere([=](const auto& each) {
    // Experience ornaments pass whatever their grade or key. The others must be unworn, must not
    // be the ornament with `key`, and must not exceed the grade: with quality 3, grade 4 is left
    // out.
    return each.IsExperience() ||
           (each.ornamentsTempVO->grade <= quality && each.Wearer() == 0 && each.Key() != key);
  });
}

OrnamentList OrnamentDataCenter::GetOrnamentsInBagByType(int32_t pos) {
  return OrnamentsWhere([=](const auto& each) { return each.ornamentsTempVO->equipType == pos; });
}

OrnamentList OrnamentDataCenter::GetBetterOrnamentsInBag(int32_t pos, int64_t heroKey) {
  const int64_t worn = RankAt(pos, heroKey);
  // Strictly higher, so an equal rank is no improvement. An empty slot counts as 0, and there any
  // positive rank is better.
  return Where(GetOrnamentsInBagByType(pos),
               [&](const Entry& each) { return each->Wearer() == 0 && RankOf(*each) > worn; });
}

int64_t OrnamentDataCenter::LeadOfBetterOrnament(int32_t pos, int64_t heroKey) {
  // The best unworn rank less the worn one, never below 0: 9 against 7 gives 2, and 7 against 9
  // gives 0. A positive lead means that GetBetterOrnamentsInBag finds something.
  return std::max<int64_t>(RankAt(pos, 0) - RankAt(pos, heroKey), 0);
}

std::array<Shared<OrnamentDataInfo>, 2> OrnamentDataCenter::GetOrnamentsOnHero(int64_t heroKey) {
  std::array<Entry, 2> worn;
  for (const Entry& each : OrnamentsWhere([=](const auto& each) { return each.Wearer() == heroKey; })) {
    // The slot is fixed by position and not by the order in the store: FABAO comes first and HUFU
    // second. An ornament of another position is passed over, and a slot without one stays null.
    const EmEquipPosition position{each->ornamentsTempVO->equipType};
    if (position == EmEquipPosition::FABAO) worn[0] = each;
    if (position == EmEquipPosition::HUFU) worn[1] = each;
  }
  return worn;
}

}  // namespace game
