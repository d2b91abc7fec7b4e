/*
 * Holds the login's pieces of equipment as the server tells of them, and answers who wears what,
 * what lies in the bag and what would be better to wear. Answers change the mirrored list, whose
 * version makes the wardrobe sort itself anew at the next read; after that the signals and dot
 * checks go out. Dressing changes nothing here by itself: the request goes to the server, and the
 * pieces follow with its update. EquipmentParts gives the view of one hero, including heroes that
 * bring their equipment with them.
 */
#include "data/equipment/equipment_data_center.h"

#include <map>
#include <unordered_set>

#include "core/lifetime.h"
#include "data/dots/dots.h"
#include "data/equipment/strengthen.h"
#include "data/heroes/gear_kind.h"
#include "data/heroes/hero_dots.h"
#include "data/heroes/hero_gear.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_updates.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data_types/EQUIP_REFINE_DATA.h"
#include "enums/red_points.h"
#include "protocol/answers.h"
#include "protocol/equip.h"
#include "tables/rows/equipment.h"
#include "tables/rows/heroes.h"
#include "tables/rules/shares.h"

namespace game {
namespace {

constexpr int32_t kLastCamp = 5;
enum EquipmentChange { kPieceSet = 1, kPieceRemoved };

// One number for quality and level, so that two pieces can be compared by subtraction. The camp
// does not enter it, unlike WorthFor, which is given one.
int64_t RankOf(const EquipmentInfo& piece) { return GearRank(piece.Conf.quality, piece.GetLevel()); }

struct Wardrobe {
  std::map<int64_t, EquipmentList> worn;                                 // by hero
  // Holds the highest rank only, not the piece. A career and slot with nothing unworn have no
  // entry.
  std::map<std::pair<int32_t, EquipmentPartType>, int64_t> best_unworn;  // by career and slot
};

struct EquipmentState : EquipmentDataCenter::Events {
  Mirror<EquipmentInfo, &EquipmentInfo::ID> pieces;
  Derived<Wardrobe> wardrobe;
};
PerLogin<EquipmentState> equipment;

// The reference leads to the stored value, which the next rebuild overwrites. Do not keep it or
// its iterators across a change of the pieces.
const Wardrobe& CurrentWardrobe() {
  const auto sort_out = [] {
    Wardrobe wardrobe;
    for (const auto& piece : equipment->pieces) {
      if (piece->IsWorn()) {
        wardrobe.worn[piece->GetData().heroKey].push_back(piece);
      } else if (piece->Row()) {
        // A new entry starts at 0, so the first piece sets it. Pieces without a row have no career
        // and are left out.
        auto& best = wardrobe.best_unworn[{piece->Row()->career, piece->GetPartType()}];
        best = std::max(best, RankOf(*piece));
      }
    }
    return wardrobe;
  };
  return equipment->wardrobe.Get(sort_out, equipment->pieces.version());
}

EquipmentList SortedToWear(EquipmentList list) {
  std::ranges::stable_sort(list, {}, [](const Shared<EquipmentInfo>& piece) {
    // Worn pieces come first, then high quality, then high level, then low confID. The complement
    // turns the order round without the overflow that negating the smallest number would have:
    // qualities 5 and 3 become -6 and -4, so 5 leads.
    return std::tuple(!piece->IsWorn(), ~piece->Conf.quality, ~piece->GetLevel(), piece->Conf.confID);
  });
  return list;
}

// Without a row or a hero template nothing fits, so callers may read heroTmpl after a true answer.
bool FitsCareer(const EquipmentInfo& piece, const HeroData& hero) {
  return piece.Row() && hero.heroTmpl && piece.Row()->career == hero.heroTmpl->heroType;
}

// The first match wins, which EquipmentParts relies on when it puts later records in front.
Shared<EquipmentInfo> PieceInSlot(const EquipmentList& pieces, EquipmentPartType part) {
  const auto found = std::ranges::find(pieces, part, [](const auto& piece) { return piece->GetPartType(); });
  return found == pieces.end() ? nullptr : *found;
}

// Replaces the whole list, so a piece that the answer does not name is gone. Faulty records are
// logged and skipped, and the others still count.
void GC_Show_Equip_Info(const Shared<GC_Show_Equip_Info_Msg>& msg) {
  EquipmentList pieces;
  for (const auto& record : ItemsOf(msg->equipInfoList)) {
    if (record->equipCamp > kLastCamp) {
      LogError("装备 key:", record->equipKey, " 阵营为 ", record->equipCamp, " 应小于等于5");
    } else if (record->equipId == 0) {
      LogError("装备 key:", record->equipKey, " equipId:", record->equipId);
    } else {
      pieces.push_back(MakeShared<EquipmentInfo>(record));
    }
  }
  equipment->pieces.Replace(std::move(pieces));
  TouchDots(HeroDots::HeroHasStrongEquip);
  TouchDots(HeroDots::CheckMainCityHeroRP);
}

void ApplyEquipmentChange(const UpdateEquipInfoNData& change) {
  auto& pieces = equipment->pieces;
  // Removed keys are gathered first, so that the list is filtered once however many go.
  std::unordered_set<int64_t> gone;
  for (const auto& record : ItemsOf(change.equipInfoNDataList)) {
    if (change.operType == kPieceRemoved) gone.insert(record->equipKey);
    // Patch fails for a key that is not held yet, and then the record becomes a new piece.
    if (change.operType == kPieceSet &&
        !pieces.Patch(record->equipKey, [&](EquipmentInfo& piece) { piece.SetData(record); }))
      pieces.Append(MakeShared<EquipmentInfo>(record));
  }
  if (!gone.empty())
    pieces.Replace(pieces.Where([&](const EquipmentInfo& piece) { return !gone.contains(piece.ID); }));
}

void GC_Update_Equip_Info(const Shared<GC_Update_Equip_Info_Msg>& msg) {
  for (const auto& change : ItemsOf(msg->updateEquipInfoList)) ApplyEquipmentChange(*change);
  // Fired once after all changes, so that listeners do not see a half-applied answer.
  equipment->RefreshHeroEquipments();
  TouchDots(HeroDots::HeroHasStrongEquip);
  TouchDots(HeroDots::CheckMainCityHeroRP);
  Publish(EmDataType::EQUIP_REFINE_DATA);
}

// These answers carry nothing: the pieces change by GC_Update_Equip_Info.
template <class Answer, Signal<> EquipmentDataCenter::Events::*... more>
void AnnounceEquipment(const Shared<Answer>&) {
  // This signal goes first, then the extra ones in the order of the template arguments: a
  // GC_Recast_Equip_Msg fires RefreshStrengthenData and then ReceiveRecast.
  equipment->RefreshHeroEquipments();
  (((*equipment).*more)(), ...);
}

const AnswerHandlers kEquipmentHandlers{
    GC_Show_Equip_Info,
    GC_Update_Equip_Info,
    AnnounceEquipment<GC_Dress_Equip_Msg>,
    AnnounceEquipment<GC_Unsnatch_Equip_Msg>,
    AnnounceEquipment<GC_QuickDress_Equip_Msg>,
    AnnounceEquipment<GC_QuickUnsnatch_Equip_Msg>,
    AnnounceEquipment<GC_Streng_Equip_Msg, &EquipmentState::RefreshStrengthenData>,
    AnnounceEquipment<GC_Recast_Equip_Msg, &EquipmentState::RefreshStrengthenData,
                      &EquipmentState::ReceiveRecast>,
    AnnounceEquipment<GC_Update_Recast_Equip_Msg, &EquipmentState::RefreshStrengthenData,
                      &EquipmentState::RefreshRecast>};

// Adds up the full attack of the worn pieces. A piece of the given camp, which need not be the
// hero's, adds a share of its base attack: with 200 and a countryAdd of a tenth of kWholeShare, 20
// more.
int64_t TowerAttackOfPieces(const HeroData& hero, int32_t camp) {
  int64_t attack = 0;
  for (const auto& piece : EquipmentParts(hero).GetHeroWearsEquipments()) {
    attack += piece->Properties().KXAttack;
    if (piece->GetData().equipCamp == camp)
      attack += piece->GetBaseProperties().KXAttack * piece->Row()->countryAdd / kWholeShare;
  }
  return attack;
}
const Registered<GearKind> kEquipmentGear{
    {.is_worn = [](const HeroData& hero) { return !EquipmentParts(hero).IsEmpty(); },
     .lead = EquipmentDataCenter::LeadOfUnworn,
     .tower_attack = TowerAttackOfPieces}};

}  // namespace

EquipmentDataCenter::Events& EquipmentDataCenter::Instance() { return *equipment; }
const EquipmentList& EquipmentDataCenter::GetDataList() { return equipment->pieces.All(); }
Shared<EquipmentInfo> EquipmentDataCenter::GetDataByID(int64_t id) { return equipment->pieces.Find(id); }

EquipmentList EquipmentDataCenter::GetDataListByConfID(int32_t confID) {
  return equipment->pieces.Where(
      [confID](const EquipmentInfo& piece) { return piece.Conf.confID == confID; });
}

// A hero who wears nothing has no entry and gets an empty list.
EquipmentList EquipmentDataCenter::GetEquipmentsByHero(int64_t heroKey) {
  const auto& worn = CurrentWardrobe().worn;
  const auto found = worn.find(heroKey);
  return found == worn.end() ? EquipmentList() : found->second;
}

Shared<EquipmentInfo> EquipmentDataCenter::GetEquipmentByHeroPart(int64_t heroKey,
                                                                  EquipmentPartType partType) {
  const auto& worn = CurrentWardrobe().worn;
  const auto found = worn.find(heroKey);
  return found == worn.end() ? nullptr : PieceInSlot(found->second, partType);
}

EquipmentList EquipmentDataCenter::GetNoWearEquipments() {
  return SortedToWear(equipment->pieces.Where([](const EquipmentInfo& piece) { return !piece.IsWorn(); }));
}

std::vector<EquipmentList> EquipmentDataCenter::GroupByEqualEquipment() {
  std::vector<EquipmentList> kinds;
  // Maps what makes pieces equal to their place in the result. The size is passed before the list
  // grows, so it is the index of the group about to be added: for pieces A, B, A the groups are A,
  // A at 0 and B at 1.
  std::map<std::array<int32_t, 4>, size_t> places;
  for (const auto& piece : equipment->pieces) {
    if (piece->IsWorn()) continue;
    const EquipInfoNData& data = piece->GetData();
    const auto [place, is_new] =
        places.try_emplace({data.equipId, data.strengLv, data.totalStrengExp, data.equipCamp}, kinds.size());
    (is_new ? kinds.emplace_back() : kinds[place->second]).push_back(piece);
  }
  return kinds;
}

EquipmentList EquipmentDataCenter::GetBagEquipments() {
  EquipmentList stacks;
  for (const EquipmentList& kind : GroupByEqualEquipment()) {
    // A copy of the first piece, since setting ID and Count on the original would change the
    // mirrored one.
    EquipmentInfo& stack = *stacks.emplace_back(MakeShared<EquipmentInfo>(*kind.front()));
    // The number of the row, not the key of a piece, so GetDataByID must not be asked for it.
    stack.ID = stack.Conf.confID;
    stack.Count = std::ssize(kind);
  }
  return SortedToWear(std::move(stacks));
}

// Pieces worn by other heroes are included and come first. Only the hero's own piece in this slot
// is left out, compared by address.
EquipmentList EquipmentDataCenter::GetDataListByPart(const HeroData& hero, EquipmentPartType part) {
  const auto own = GetEquipmentByHeroPart(hero.Key(), part);
  return SortedToWear(equipment->pieces.Where([&](const EquipmentInfo& piece) {
    return piece.GetPartType() == part && FitsCareer(piece, hero) && &piece != own.Get();
  }));
}

bool EquipmentDataCenter::IsThereAnyWearableEquipment(const HeroData& hero) {
  return bool(equipment->pieces.FindIf([&](const EquipmentInfo& piece) {
    // FitsCareer has to stay ahead of the camp test, because it is what makes sure that heroTmpl
    // is set.
    return !piece.IsWorn() && FitsCareer(piece, hero) && piece.GetData().equipCamp == hero.heroTmpl->campType;
  }));
}

int64_t EquipmentDataCenter::LeadOfUnworn(const HeroData& hero, EquipmentPartType part) {
  const auto& unworn = CurrentWardrobe().best_unworn;
  const auto best = hero.heroTmpl ? unworn.find({hero.heroTmpl->heroType, part}) : unworn.end();
  if (best == unworn.end()) return 0;
  const auto own = GetEquipmentByHeroPart(hero.Key(), part);
  // With a best of 70, a worn piece of 50 gives 20, one of 90 gives 0 and an empty slot gives the
  // full 70.
  return std::max<int64_t>(best->second - (own ? RankOf(*own) : 0), 0);
}

int64_t EquipmentDataCenter::LeadOfUnworn(const HeroData& hero) {
  int64_t lead = 0;
  // No slot goes below 0, so a strong worn piece in one does not hide a better unworn piece in
  // another.
  for (const EquipmentPartType part : kSlots) lead += LeadOfUnworn(hero, part);
  return lead;
}

void EquipmentDataCenter::PutOnBest(const HeroData& hero) {
  if (!HeroDots::HasBetterGear(hero) && !HeroGear::WearsSomething(hero) && !IsThereAnyWearableEquipment(hero))
    return EquipmentTools::ShowErrorTips(EquipmentError::NO_EQUIPMENT_TO_WEAR);
  // Taken before the request, to be compared with the power afterwards. The callback keeps the key
  // instead of the hero, who may be gone by the time it runs.
  const int64_t key = hero.Key(), power = hero.heroServerData->fightPower;
  const auto tell = [key, power, changed = HeroUpdates::ExpectEquipmentChange(key)](const RequestEnd& end) {
    // Told of each end, failed ones too, since it was set up before the request was sent.
    changed(end);
    const auto dressed = end == RequestEnd::Done ? HeroQueries::GetHeroDataByHeroKey(key) : nullptr;
    if (!dressed) return;
    // Better-ranked gear that is still unworn after a finished request was left out by the server.
    // It is noted as such, and the signal lets listeners look again.
    if (HeroDots::HasBetterGear(*dressed)) {
      HeroDots::LeaveInBag(*dressed);
      equipment->RefreshHeroEquipments();
      EquipmentTools::ShowErrorTips(EquipmentError::FINER_MAKES_WEAKER);
    } else if (dressed->heroServerData->fightPower == power) {
      EquipmentTools::ShowErrorTips(EquipmentError::BESTWEAREDEQUIPMENT);
    }
  };
  EquipCGMessage::CG_QuickDress_Equip(key, true, tell);
}

void EquipmentDataCenter::RefreshOneKeyWearRedPoint(const HeroData& hero) {
  SetDot(EmRedPointType::Equipment_OneKeyWear, HeroDots::HasDots(hero) && HeroDots::HasBetterGear(hero));
}

// Weighs only the first unworn candidate, which has the highest quality and then the highest
// level. Returns null if there is none, or if the worn piece is worth at least as much for the
// hero's camp: at 300 against 300 the worn one stays.
Shared<EquipmentInfo> EquipmentDataCenter::FindBestSuitablePartEquipment(const HeroData& hero,
                                                                         EquipmentPartType part) {
  const EquipmentList candidates = GetDataListByPart(hero, part);
  const auto best = std::ranges::find(candidates, false, [](const auto& piece) { return piece->IsWorn(); });
  if (best == candidates.end()) return nullptr;
  const auto own = GetEquipmentByHeroPart(hero.Key(), part);
  // A candidate exists here, so FitsCareer has already found heroTmpl set.
  const int32_t camp = hero.heroTmpl->campType;
  return own && own->WorthFor(camp) >= (*best)->WorthFor(camp) ? nullptr : *best;
}

EquipmentList EquipmentDataCenter::FindBestSuitableEquipments(const HeroData& hero) {
  EquipmentList pieces;
  for (const EquipmentPartType part : kSlots) {
    // A hero of level 0 gets no suggestions.
    if (const auto best = hero.heroServerData->lv ? FindBestSuitablePartEquipment(hero, part) : nullptr)
      pieces.push_back(best);
  }
  return pieces;
}

// A hero with shownEquipment gets the key 0, so GetPart does not fill its empty slots with pieces
// listed under its real key.
EquipmentParts::EquipmentParts(const HeroData& hero) : hero_key_(hero.shownEquipment ? 0 : hero.Key()) {
  // Of two for one slot the later one counts.
  for (const auto& record : ItemsOf(hero.shownEquipment))
    shown_.insert(shown_.begin(), MakeShared<EquipmentInfo>(record));
}

Shared<EquipmentInfo> EquipmentParts::GetPart(EquipmentPartType partType) const {
  const auto shown = PieceInSlot(shown_, partType);
  return shown ? shown : EquipmentDataCenter::GetEquipmentByHeroPart(hero_key_, partType);
}

// The pieces come in the order of kSlots with empty slots left out, so a position in the list does
// not tell the slot.
EquipmentList EquipmentParts::GetHeroWearsEquipments() const {
  EquipmentList pieces;
  for (const EquipmentPartType part : EquipmentDataCenter::kSlots) {
    if (const auto piece = GetPart(part)) pieces.push_back(piece);
  }
  return pieces;
}

std::string_view EquipmentParts::GetEmptyIcon(EquipmentPartType partType) {
  switch (partType) {
    case EquipmentPartType::Weapon: return "empty_equip_wuqi";
    case EquipmentPartType::Head: return "empty_equip_tou";
    case EquipmentPartType::Jacket: return "empty_equip_yifu";
    case EquipmentPartType::Shoes: return "empty_equip_jiao";
    // Other slots have no picture and get an empty name.
    default: return {};
  }
}

}  // namespace game
