#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "data/mirror.h"
#include "data/ornaments/ornament.h"
#include "net/request_sink.h"

namespace game {

struct OrnamentState {
  Mirror<OrnamentDataInfo, &OrnamentDataInfo::Key> ornamentSlotInBag;
  Mirror<OrnamentChipsDataInfo, &OrnamentChipsDataInfo::Key> ornamentsChipLst;
  int32_t ComposeOrnamentID = 0;  // the next ornament of this id is presented

  Ptr<const OrnamentsTemplateVO> wantedPiece;
  Shared<OrnamentDataInfo> wantedOrnament;
};

// The player's ornaments and their chips, in the order of arrival. An ornament without a row is counted and
// found by its key, but stands in no list. Positions are values of EmEquipPosition.
class OrnamentDataCenter {
 public:
  using Entry = Shared<OrnamentDataInfo>;
  static constexpr int32_t UpdateDelete = 0, UpdateAdd = 1, UpdateModify = 2;
  static constexpr int32_t kChipIdsPerOrnament = 100;  // ornament N has the chips N * 100 + 1 and up

  static OrnamentState& State();
  // What the player raids others for: an ornament, and the piece of it that comes next.
  static void WantOrnament(const Entry& ornament) { State().wantedOrnament = ornament; }
  static void WantPiece(Ptr<const OrnamentsTemplateVO> piece) { State().wantedPiece = piece; }

  static void SetOrnamentInBag(const GC_Get_OrnamentsInfo_List_Msg& msg);
  static void UpdateOrnamentInBag(const GC_UpDate_OrnamentsInfo_List_Msg& msg);
  static Entry MakeOrnament(const Shared<OrnamentsInfo>& record);
  static void TakeOffOrnamentsInHero(int64_t heroKey);
  // Sets ComposeOrnamentID and returns what resets it if the request fails:
  //   CG_Streng_Compose(id, true, OrnamentDataCenter::ExpectComposition(id));
  static RequestEnded ExpectComposition(int32_t ornamentID);

  static OrnamentList GetOrnamentsInBag();
  static Entry GetFirstOrnamentExceptMaterials();
  static OrnamentList GetOrnamentsExceptMaterials();
  static bool IsOrnamentCanRefine(const OrnamentDataInfo& data);
  static OrnamentList GetRefinableOrnaments();
  static Entry GetOrnamentByKey(int64_t key) { return State().ornamentSlotInBag.Find(key); }
  static int32_t CountUnwornCopies(int32_t itemid);
  static int32_t CountRefineMaterials(int32_t ID);  // unworn, untouched copies
  static int32_t GetOrnamentCount(int32_t ornamentID);
  static bool IsOrnamentOnHero(int64_t heroKey, int32_t ornamentID);
  static OrnamentList GetUnwornOrnamentsExcept(int64_t key);
  static OrnamentList GetUnwornMaterialsUpToQuality(int32_t quality, int64_t key);  // and all experience
  static bool HasOrnamenttInBagByType(int32_t type) { return !GetOrnamentsInBagByType(type).empty(); }
  static OrnamentList GetOrnamentsInBagByType(int32_t pos);
  // The unworn ones that beat what the hero wears there, by grade and then level.
  static OrnamentList GetBetterOrnamentsInBag(int32_t pos, int64_t heroKey);
  static int64_t LeadOfBetterOrnament(int32_t pos, int64_t heroKey);  // a `GearKind::lead_at`
  static std::array<Entry, 2> GetOrnamentsOnHero(int64_t heroKey);    // at FABAO, then at HUFU

  // Chips (ornament_chips.cpp)
  static void SetOrnamentChipsData(const GC_Get_OrnamentsChipInfo_List_Msg& msg);
  static void UpdateOrnamentChipsData(const GC_UpDate_OrnamentsChipInfo_List_Msg& msg);
  static Shared<OrnamentChipsDataInfo> MakeChips(const Shared<OrnamentsChipInfo>& record);
  static int32_t GetOrnamentChipCount(int32_t id);
  static Shared<OrnamentChipsDataInfo> GetOrnamentChipsInBag(int32_t id);
  static bool IsOrnmentChipsEnough(const OrnamentsTemplateVO& ornament);
  static std::vector<const OrnamentsTemplateVO*> GetComposableOrnaments();  // what may be chosen to compose
};

// The dot of complete sets: [1, the ids of their ornaments], or empty.
void OrnementCanComposite();

}  // namespace game
