/*
 * Draws a bond as a title, a description and up to five member slots. SetInfo takes a
 * FateItemData, MembersOf turns its row into pairs of heroes and piece, SetItemIcon works out
 * whether the player has that member and has it in place, and the slot's SetData paints the
 * result. The slot keeps kind, id and ownership, since its tap chooses between a card, a tip and
 * the item's sources by them. isAllFateHeroExited must be set before the members are filled,
 * because SetItemIcon reads it.
 */
#include "widgets/heroes/fate_cells.h"

#include <algorithm>

#include "data/bag/bag_data_center.h"
#include "data/heroes/hero_card.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_state.h"
#include "data/heroes/hero_store.h"
#include "data/items/item_tips.h"
#include "data/items/owned.h"
#include "data/items/quality.h"
#include "data/ornaments/ornament_data_center.h"
#include "engine/scene/palette.h"
#include "engine/ui/play_sound.h"
#include "enums/items.h"
#include "shell/text_view.h"
#include "tables/rules/skills.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_text.h"
#include "widgets/parts/write.h"

namespace game {
namespace {

const ComponentClass<FateRequiredStuffCtrl, &FateRequiredStuffCtrl::OnClick> kFateMemberClass;
const ComponentClass<FateItemCtrl, &FateItemCtrl::OnDetailBtnClicked> kFateItemClass;

// A positive equipment makes the member that piece, with heroes as its possible wearers; otherwise
// the member is one of heroes. The views borrow their text and must not outlive it.
struct FateMember {
  std::string_view heroes;
  int32_t equipment = 0;
};

std::array<FateMember, 5> MembersOf(const StoryTemplateVO& row) {
  std::array<FateMember, 5> members = {{{row.heroID1, row.equipID1},
                                        {row.heroID2, row.equipID2},
                                        {row.heroID3, row.equipID3},
                                        {row.heroID4, row.equipID4},
                                        {row.heroID5, row.equipID5}}};
  // With hero 7 and pieces 11 and 12, the members become (7, 11), (7, 12) and three blank ones,
  // whose slots SetItemIcon hides.
  if (row.equipID1 > 0 && row.equipID2 > 0) {  // one hero's pieces
    for (FateMember& member : members) member.heroes = member.equipment > 0 ? row.heroID1 : "";
  } else if (row.equipID1 > 0) {  // a hero and its piece
    // Equipment 0 sends the first member down SetItemIcon's hero branch, so hero 7 with piece 11
    // fills two slots: (7, 0) and (7, 11).
    members[0] = {row.heroID1, 0};
    members[1] = {row.heroID1, row.equipID1};
  }
  return members;
}

// Heroes whom the player lacks are passed over, and an empty list gives false.
bool IsWornByOneOf(const std::vector<int32_t>& heroIds, EItemType kind, int32_t pieceId) {
  return std::ranges::any_of(heroIds, [&](int32_t heroId) {
    const auto hero = HeroQueries::GetHeroDataByHeroId(heroId);
    if (!hero) return false;
    if (kind == EItemType::ornaments) return OrnamentDataCenter::IsOrnamentOnHero(hero->Key(), pieceId);
    return std::ranges::any_of(BagDataCenter::GetEquipsOnHero(hero->Key()), [&](const auto& piece) {
      return piece && piece->equipBagInfo->equipId == pieceId;
    });
  });
}

}  // namespace

void FateRequiredStuffCtrl::SetData(EItemType itemType, int32_t itemId, bool hasGot, bool hasEquiped,
                                    bool isNew) {
  stuffType = itemType;
  stuffId = itemId;
  hasGotStuff = hasGot;
  const ItemAppearance thing = AppearanceOf(itemType, itemId);
  iconCtrl->SetInfo(itemId, thing.itemType, 0);
  // Full colour needs both flags; a piece that lies unworn in the bag is dimmed like a missing
  // one.
  const Color tint = hasGot && hasEquiped ? Color() : Color{0.55f, 0.55f, 0.55f, 1};
  if (iconCtrl->qualityBg) iconCtrl->qualityBg->SetColor(tint);
  if (iconCtrl->iconImg) iconCtrl->iconImg->SetColor(tint);
  const std::string name = thing.nameID.empty() ? "" : MUtils::Colored(thing.NameColor(), thing.Name());
  part::ShowText(enabledNameLabel, {hasGot ? name : ""});
  part::ShowText(disableNameLabel, {hasGot ? "" : name});
  part::Show(newMark, isNew);
}

void FateRequiredStuffCtrl::OnClick() {
  SoundClick(node(), kTapSound);
  if (!hasGotStuff) return MUtils::ShowItemSources(stuffType, stuffId);
  if (stuffType == EItemType::Hero) {
    const auto own = HeroQueries::GetHeroDataByHeroId(stuffId);
    // hasGotStuff can be true for a hero whom the player lacks, through isAllFateHeroExited; his
    // card is then shown by id.
    return own ? ShowHeroCard(own) : ShowHeroCard(stuffId);
  }
  MUtils::ShowItemPoptips(stuffType, stuffId, &node());
}

void FateItemCtrl::SetInfo() {
  const auto fate = Data<FateItemData>();
  isAllFateHeroExited = fate->hasGot;
  SetInfo(fate);
}

void FateItemCtrl::SetInfo(const Shared<FateItemData>& data) {
  const auto row = data->fateTmpl;
  part::Show(normalBg, data->hasGot);
  part::Show(grayBg, !data->hasGot);
  titleText->SetColor(data->hasGot ? palette::kText : palette::kQuiet);
  descText->SetColor(data->hasGot ? palette::kGain : palette::kQuiet);
  titleText->SetText(row ? ViewOfText(row->storyNameID) : "error");
  descText->SetText(row ? ViewOfText(row->storyTipsID) : "");
  fateStuffGrid->SetActive(row != nullptr);
  if (!row) return;
  // SetItemIcon switches unused slots off, so a refilled cell has to find inactive ones too, or
  // members would land in the wrong slots.
  const auto slots = fateStuffGrid->GetComponentsInChildren<FateRequiredStuffCtrl>(Inactive::Include);
  const auto members = MembersOf(*row);
  for (size_t i = 0; i < std::min(slots.size(), members.size()); ++i) {
    SetItemIcon(*slots[i], GetFateIdInString(members[i].heroes), members[i].equipment);
  }
}

void FateItemCtrl::SetItemIcon(FateRequiredStuffCtrl& slot, const std::vector<int32_t>& heroIdArray,
                               int32_t equipId) const {
  slot.node().SetActive(!heroIdArray.empty() || equipId > 0);
  if (equipId > 0) {
    // The id alone tells the kind: whatever the equipment table does not know counts as an
    // ornament.
    const bool is_equipment = EquipTemplateVODataCenter::CheckHasID(equipId);
    const EItemType kind = is_equipment ? EItemType::EquipmentAndDebris : EItemType::ornaments;
    const bool got = (is_equipment ? BagDataCenter::GetEquipNumById(equipId) : OwnedCount(kind, equipId)) > 0;
    slot.SetData(kind, equipId, got, got && IsWornByOneOf(heroIdArray, kind, equipId), false);
  } else if (!heroIdArray.empty()) {
    // The search runs from the back: of heroes 3, 5 and 9 with 3 and 5 owned, 5 is shown; with
    // none owned, the first, 3.
    const auto owned =
        std::find_if(heroIdArray.rbegin(), heroIdArray.rend(), HeroQueries::GetHeroDataByHeroId);
    const bool has_one = owned != heroIdArray.rend();
    const int32_t hero = has_one ? *owned : heroIdArray.front();
    slot.SetData(EItemType::Hero, hero, has_one || isAllFateHeroExited, true, IsNewGetHero(hero));
  }
}

std::vector<int32_t> FateItemCtrl::GetFateIdInString(std::string_view ids) {
  std::vector<int32_t> heroes = ReadIds(ids);
  // A text that holds just 0 thus yields an empty list, which hides a slot that has no piece
  // either.
  std::erase_if(heroes, [](int32_t id) { return id < 1; });
  return heroes;
}

bool FateItemCtrl::IsNewGetHero(int32_t heroID) {
  return std::ranges::count(HeroStore::State().newGetHeroList, heroID) > 0;
}

void FateItemCtrl::OnDetailBtnClicked() {
  if (msgHandler && !msgFunction.empty()) msgHandler->Send(msgFunction, {Value(this)}, Receiver::Required);
}

}  // namespace game
