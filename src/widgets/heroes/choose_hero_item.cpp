/*
 * Fills a cell with a hero or a material hero and keeps its marks in line with the entry. Both
 * forms of SetInfo() first call Bind(), which clears the reused cell, then look up the player's
 * hero and the table row, and then show portrait, lock and dot from these. The form for grids
 * finds the hero by key and goes on to selection, team and material marks; the other finds him by
 * id and ends with the default check mark. The selection is written back into the entry, so later
 * steps and other holders of it see the change.
 */
#include "widgets/heroes/choose_hero_item.h"

#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_skins.h"
#include "data/heroes/hero_uses.h"
#include "data/items/item_helpers.h"
#include "data/items/quality.h"
#include "data/missing_rows.h"
#include "data/twin_towers/double_tower_data_center.h"
#include "engine/scene/box_collider.h"
#include "engine/scene/world.h"
#include "engine/ui/tween.h"
#include "enums/items.h"
#include "shell/text_view.h"
#include "tables/rows/twin_towers.h"
#include "widgets/items/item_marks.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_text.h"
#include "widgets/parts/write.h"

namespace game {
namespace {

const ComponentClass<UIRedPointHeroCompound> kCompoundDotClass;
const ComponentClass<UIChooseHeroItem> kChooseHeroItemClass;

using LockReason = ItemInfo::HeroType;

// False for null too, so callers may read the entry right after it.
bool IsHeroEntry(const Shared<ItemInfo>& entry) {
  return entry && EItemType{entry->itemType} == EItemType::Hero;
}

}  // namespace

Ptr<const HeroTemplateVO> RowOfEntry(const ItemInfo& entry, const Shared<HeroData>& owned) {
  // An owned hero brings his row along. Otherwise the id is looked up, except for 0, which means
  // no hero and gives null without a lookup.
  return owned ? owned->heroTmpl : entry.itemId != 0 ? RowLoggedOnce<HeroTemplateVO>(entry.itemId) : nullptr;
}

int32_t IconOfEntry(const HeroTemplateVO& row, const ItemInfo& entry, const Shared<HeroData>& owned) {
  return MUtils::GetIcon(row.heroID, owned ? HeroSkins::ShownSkinOf(owned) : entry.skinId);
}

void UIRedPointHeroCompound::SetInfo(const HeroCompoundRedPointData& data) {
  data_ = data;
  Reset();
}

void UIRedPointHeroCompound::Reset(std::span<const int64_t> ignoreKeys) {
  // Does nothing without data, so a refresh can't light a dot that Hide() has put out.
  if (data_) node().SetActive(UIRedPointHeroCompoundManager::CheckReadPoint(*data_, ignoreKeys));
}

void UIRedPointHeroCompound::Hide() {
  data_.reset();
  node().SetActive(false);
}

void UIChooseHeroItem::SetInfo() {
  // Anything that isn't an ItemInfo is bound as null, which still clears the cell.
  const Shared<Record> item = info->mDataBase.IsRecord() ? Data<Record>() : nullptr;
  Bind(item.Is<ItemInfo>() ? item.As<ItemInfo>() : nullptr);
  if (IsHeroEntry(itemInfo)) {
    heroData = HeroQueries::GetHeroDataByHeroKey(itemInfo->heroKey);
    tmpl = RowOfEntry(*itemInfo, heroData);
    // `heroData` and `tmpl` must be set before this, as ShowHero() takes a missing row for an
    // empty place.
    ShowHero(tmpl ? IconOfEntry(*tmpl, *itemInfo, heroData) : 0, true);
    const LockReason reason = itemInfo->heroType;
    // `ignoreLock` doesn't lift UnOpen or UnUse here. Outside a grid it leaves only UnOpen in
    // force.
    ShowLock(itemInfo->ignoreLock && reason != LockReason::UnOpen && reason != LockReason::UnUse);
    if (reason == LockReason::UnOpen) SetDoubleTowerDifficultIcon();
    // Slot 0 is for the hero to be raised, who gets the dot. The material of the others has none.
    const int32_t slot = itemInfo->compoundMaterialIndex;
    // A negative slot means that the entry is no part of a compounding. So slot 0 gets the dot,
    // slot 2 doesn't, and slot -1 does unless the hero is UnUse.
    const bool is_free = slot < 0 && reason != LockReason::UnUse;
    ShowCompoundDot(slot == 0 || is_free);
  } else if (IsMaterialHero()) {
    ShowMaterialHero();
  }
  // The toggle and the team image aren't reset by Bind(), so an empty cell has to clear them here.
  if (!itemInfo) return SetSelectedState(false);
  ShowCheckMark(itemInfo->checkMarkSpriteName);
  // Set before the next line changes the toggle.
  if (toggle) toggle->instant = itemInfo->instantTween;
  // Writes the result back to `isCheck`, which the next line reads. A hero on the formation
  // therefore counts as checked and his material mark doesn't beat.
  SetSelectedState(info->bSelectedState || itemInfo->isOnFormation || itemInfo->isCheck);
  BeatMaterialMark(itemInfo->canBeCompoundMaterial && !itemInfo->isCheck);
  part::Show(exploringGo, heroData && heroData->heroServerData->elegyAutoId > 0);
  part::Show(doubleTowerOnHookExploringGo, itemInfo->isDoubleTowerOnHook && !IsMaterialHero());
}

void UIChooseHeroItem::SetInfo(const Shared<ItemInfo>& data, bool isHandBook) {
  Bind(data);
  if (IsHeroEntry(itemInfo)) {
    heroData = HeroQueries::GetHeroDataByHeroId(itemInfo->itemId);
    tmpl = RowOfEntry(*itemInfo, heroData);
    // For a handbook the owned hero is left out, so the picture follows the entry's skin and not
    // the one he wears. The row may still come from him.
    const int32_t picture = tmpl ? IconOfEntry(*tmpl, *itemInfo, isHandBook ? nullptr : heroData) : 0;
    ShowHero(itemInfo->customIcon > 0 ? itemInfo->customIcon : picture, false);
    ShowLock(itemInfo->ignoreLock && itemInfo->heroType != LockReason::UnOpen);
    ShowCompoundDot(true);
  } else if (IsMaterialHero()) {
    ShowMaterialHero();
  }
  // An empty name brings back the toggle's own sprite.
  ShowCheckMark("");
}

// Takes away all that the last entry has left.
void UIChooseHeroItem::Bind(const Shared<ItemInfo>& entry) {
  itemInfo = entry;
  heroData = nullptr;
  tmpl = nullptr;
  node().SetActive(true);
  SetChooseNum(0);
  part::Write(labelName, {});
  for (const Ref<Component>& widget : std::initializer_list<Ref<Component>>{
           labelLevel, num, heroFragmentMark, difficultTexture, canBeMaterialObj, isLockObj}) {
    part::Show(widget, false);
  }
  for (const Ref<Node>& mark : {Ref(exploringGo), Ref(doubleTowerOnHookExploringGo)}) part::Show(mark, false);
  for (const Ref<Node>& digit : difflicultNumList) part::Show(digit, false);
  // Entries that aren't heroes count as None, which keeps all flags below that depend on a reason
  // dark.
  const LockReason reason = IsHeroEntry(entry) ? entry->heroType : LockReason::None;
  part::Show(formationFlag, reason == LockReason::Formation);
  // Gives way to the formation flag, so the two are never lit together.
  part::Show(teamFlag,
             IsHeroEntry(entry) && entry->fightsInTeam && !entry->isGrey && reason != LockReason::Formation);
  part::ShowText(neededFor, {entry ? entry->neededFor : ""});
  part::Show(neededFlag, entry && !entry->neededFor.empty());
  part::Show(unSplitFlag, reason == LockReason::UnSplit);
  part::Show(stationFlag, reason == LockReason::Stationed);
  part::Show(emptyGo, false);
  // ShowCompoundDot() just returns if no dot is wanted, so the last entry's dot has to go out
  // here.
  if (heroCompoundRedPointCtrl) heroCompoundRedPointCtrl->Hide();
  portrait->SetEmpty(nDataIndex + 1, false);
}

void UIChooseHeroItem::ShowHero(int32_t picture, bool in_grid) {
  WriteHeroLevel(labelLevel, "", itemInfo->itemLv, KeyForLevelColor());
  part::Show(labelLevel, true);
  // A material hero shown earlier in this cell has switched the lock's collider off.
  LockTakesTouches(true);
  portrait->SetPosition(nDataIndex + 1, !tmpl);
  part::Show(emptyGo, !tmpl);
  // Without a row the cell stays an empty place with its number; all that follows reads the row.
  if (!tmpl) return;
  part::Write(labelName, {MUtils::GetHeroQualityColor(0), ViewOfText(tmpl->nameType), "[-]"});
  portrait->showType = itemInfo->showType;
  portrait->SetPortrait({.heroId = tmpl->heroID,
                         .pictureId = picture,
                         .type = tmpl->heroType,
                         .camp = tmpl->campType,
                         .star = tmpl->star,
                         .showBgImage = false,
                         .level = itemInfo->itemLv,
                         .grey = itemInfo->isGrey,
                         .isEliteTranscriptHero = in_grid && itemInfo->sourceId == kLabyrinthHeroSource,
                         .arrangesKinds = in_grid});
  portrait->SetSourceType(itemInfo->sourceType);
  portrait->SetLevel(itemInfo->itemLv, "", KeyForLevelColor());
}

// Who is on guard can be chosen like the others: his flag says where he is.
void UIChooseHeroItem::ShowLock(bool ignored) {
  ignored |= itemInfo->heroType == LockReason::Stationed;
  // The tips go together with the lock, so that none are left from an earlier entry.
  portrait->customTips = ignored ? std::string_view() : itemInfo->customTips;
  portrait->customLockTips = ignored ? std::string_view() : itemInfo->customLockTips;
  portrait->SetPortraitLockState(ignored ? LockReason::None : itemInfo->heroType, itemInfo->lockImageId);
}

void UIChooseHeroItem::ShowMaterialHero() {
  const auto row = RowLoggedOnce<materialHeroTemplateVO>(itemInfo->itemId);
  portrait->SetPosition(nDataIndex + 1, !row);
  if (row) {
    portrait->showType = ItemInfo::ShowType::ST_Camp;
    portrait->SetPortrait(0, row->icon, row->campType, row->star, 0);
    portrait->SetLevel(itemInfo->itemLv);
  }
  portrait->customTips.clear();
  portrait->customLockTips.clear();
  // Of all reasons only UnUse locks a material hero.
  portrait->SetPortraitLockState(
      itemInfo->heroType == LockReason::UnUse ? LockReason::UnUse : LockReason::None, itemInfo->lockImageId);
  LockTakesTouches(false);
}

void UIChooseHeroItem::LockTakesTouches(bool takes) {
  // A portrait may lack the lock or its collider; then there is nothing to switch.
  const auto collider = portrait->lockObj ? portrait->lockObj->GetComponent<BoxCollider>() : nullptr;
  if (collider) collider->SetEnabled(takes);
}

void UIChooseHeroItem::ShowCompoundDot(bool wanted) {
  if (!marksWhoCanGrow || !heroCompoundRedPointCtrl || !wanted || !tmpl) return;
  heroCompoundRedPointCtrl->SetInfo(
      HeroCompoundRedPointData::ForHero(itemInfo->itemId, tmpl->campType, itemInfo->heroKey));
}

void UIChooseHeroItem::RefreshHeroCompoundRedPoint() {
  if (heroCompoundRedPointCtrl) heroCompoundRedPointCtrl->Reset();
}

void UIChooseHeroItem::ShowCheckMark(std::string_view sprite) {
  const Ref<UISprite> mark = toggle ? toggle->mark.As<UISprite>() : nullptr;
  if (!mark) return;
  // Remembered before the first change. Read later, the name could be that of an entry's own
  // sprite, which would then pass for the default.
  if (toggleDefauleSpriteName_.empty()) toggleDefauleSpriteName_ = mark->SpriteName();
  mark->SetSprite(sprite.empty() ? toggleDefauleSpriteName_ : sprite);
}

void UIChooseHeroItem::SetSelectedState(bool tf) {
  constexpr int32_t kTeamImages[] = {9095506, 9095507};
  if (toggle) toggle->SetValue(tf);
  // Outside a grid there may be no `info`, and an empty cell has no entry, so each is checked by
  // itself.
  if (info) info->bSelectedState = tf;
  if (itemInfo) itemInfo->isCheck = tf;
  const int32_t team = itemInfo ? itemInfo->whichTeam : 0;
  // Teams 1 and 2 use the entries 0 and 1. The check on the number keeps others from reading
  // outside the array.
  if (tf && teamImage && (team == 1 || team == 2)) teamImage->SetImage(kTeamImages[team - 1]);
  part::Show(teamImage, tf && team > 0);
}

void UIChooseHeroItem::SetChooseNum(int32_t count) {
  // Zero and less empty the label, which is how Bind() clears it.
  count > 0 ? part::Write(lblChooseNum, {count}) : part::Write(lblChooseNum, {});
}

// The marks of all cells begin on a whole second, so they beat in step.
void UIChooseHeroItem::BeatMaterialMark(bool beats) {
  const bool locked = isLockObj && IsLock();
  // One of the two marks beats: the lock if the hero has a reason to stay, else the sign for
  // material. The lock does so even where `marksWhoCanGrow` is off.
  const Ref<UIWidget> mark = locked ? Ref(isLockObj) : Ref(canBeMaterialObj);
  if (!beats || !mark || (!locked && !marksWhoCanGrow)) return;  // elsewhere all are materials
  part::Show(mark, true);
  mark->node().SetScale({0.8f, 0.8f, 1});
  TweenScale& beat = TweenScale::Start(mark->node(), 1, {1, 1, 1});
  beat.style = TweenStyle::PingPong;
  // At a clock of 12.3 the delay is 0.7, so the beat begins at 13. On a full second it is a whole
  // 1.
  beat.delay = static_cast<float>(1 - std::fmod(world().Clock().time, 1.0));
}

bool UIChooseHeroItem::IsMaterialHero() const {
  return itemInfo && EItemType{itemInfo->itemType} == EItemType::MaterialHero;
}

// A hero whom the player doesn't own is never locked in this sense.
bool UIChooseHeroItem::IsLock() const { return heroData && !WhyHeroStays(*heroData).empty(); }

void UIChooseHeroItem::SetDoubleTowerDifficultIcon() {
  if (!difficultTexture || !itemInfo) return;
  // The cell's place stands for the team: cell 0 asks for team 1.
  const auto difficulty =
      DoubleClimbTowerDataCenter::GetDifficultTemplateByTeam(itemInfo->lockDifficultID, nDataIndex + 1);
  if (!difficulty) return;
  difficultTexture->SetTexture(difficulty->difficultyIcon);
  part::Show(difficultTexture, true);
  int32_t digit = 0;
  // Lights one mark at most: level 2 lights the second, and a level outside the list none.
  for (const Ref<Node>& mark : difflicultNumList)
    part::Show(mark, digit++ == difficulty->difficultyIconLevel - 1);
}

}  // namespace game
