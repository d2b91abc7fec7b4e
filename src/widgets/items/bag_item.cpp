/*
 * Draws an entry of the bag, whatever its kind, into an icon, and fills the bag's grid cells with
 * it. ShowKnownEntry finds the kind by trying one class after another and picks the icon's
 * matching setter; ShowBagEntry adds the empty look for what it doesn't know.
 * UIBagItemDetail::SetInfo builds on that and adds the fragment bar, the artifact's level and the
 * red dot, after hiding what an earlier entry may have left.
 */
#include "widgets/items/bag_item.h"

#include "data/artifacts/artifact_data_center.h"
#include "data/bag/bag_dots.h"
#include "data/bag/bag_entries.h"
#include "data/bag/fragments.h"
#include "data/heroes/hero_materials.h"
#include "data/resonance/artifact_crystal.h"
#include "enums/items.h"
#include "protocol/pantheon.h"
#include "protocol/skin.h"
#include "shell/texts.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_count.h"
#include "widgets/parts/show_text.h"

namespace game {
namespace {

const ComponentClass<UIBagItemDetail, &UIBagItemDetail::OnClick> kBagItemClass;

// Whether the entry is of this class and has its row.
template <class Entry, class Row>
const Entry* WithRow(const Record& entry, Row Entry::*row) {
  const auto* typed = dynamic_cast<const Entry*>(&entry);
  return typed && typed->*row ? typed : nullptr;
}

// The first six kinds need their table row as well as their class, and without it the entry falls
// through to false. Skin fragments, parts and hero materials need only the class.
bool ShowKnownEntry(UIIconCtrl& icon, const Record& entry) {
  if (const auto* item = WithRow(entry, &ItemDataInfo::itemTemplateVO)) {
    icon.SetItemWithOutName(*item);
  } else if (const auto* equip = WithRow(entry, &EquipDataInfo::equipTemplateVO)) {
    icon.SetEquipWithOutName(*equip);
  } else if (const auto* fragment = WithRow(entry, &FragmentDataInfo::fragmentTemplateVO)) {
    icon.SetFragmentWithOutName(*fragment);
  } else if (const auto* hero = WithRow(entry, &HeroDebrisData::heroDebrisTmpl)) {
    icon.SetHeroFragmentWithOutName(*hero);
  } else if (const auto* debris = WithRow(entry, &ArtifactDebrisData::debrisTemplate)) {
    icon.SetArtifactDebrisData(*debris);
  } else if (const auto* artifact = WithRow(entry, &ArtifactDataInfo::artifactTempVO)) {
    const ArtifactData& record = *artifact->artifactBagInfo;
    icon.SetInfo(record.artifactId, EItemType::Artifact, 0, /*formateNum=*/true, record.artifactGrade);
  } else if (const auto* skin = dynamic_cast<const SkinFragmentData*>(&entry)) {
    icon.SetSkinFragmentWithOutName(*skin);
  } else if (const auto* part = dynamic_cast<const PartNData*>(&entry)) {
    icon.SetPantheonPartsWithOutName(part->partCode, part->count);
  } else if (const auto* material = dynamic_cast<const HeroMaterialData*>(&entry)) {
    icon.SetMaterialHeroWithOutName(*material);
  } else {
    return false;
  }
  return true;
}

// In another colour while the crystal lends it.
std::string InColourOfLevel(const ArtifactDataInfo& artifact, std::string_view level) {
  return ArtifactResonanceCrystalDataCenter::LevelTextChangeColor(level, artifact.Key());
}

bool IsGift(const Record& entry) {
  const auto* item = WithRow(entry, &ItemDataInfo::itemTemplateVO);
  return item && WaitsToBeOpened(*item->itemTemplateVO);
}

}  // namespace

bool ShowBagEntry(UIIconCtrl& icon, const Record& entry) {
  const bool known = ShowKnownEntry(icon, entry);
  // Clears the icon, so that a reused cell does not go on showing its last entry.
  if (!known) icon.SetNone();
  return known;
}

bool CanGrow(const ArtifactDataInfo& artifact) {
  // An artifact that nobody wears is ruled out first, whatever the player could spend on it.
  return artifact.artifactBagInfo->heroKey > 0 &&
         (ArtifactDataCenter::CanStrong(artifact.Key()) || ArtifactDataCenter::CanUpGrade(artifact.Key()));
}

// The artifact must not be null. Its level goes into the icon's hero level label.
void ShowOwnArtifact(UIIconCtrl& icon, const Shared<ArtifactDataInfo>& artifact) {
  ShowBagEntry(icon, *artifact);
  part::ShowText(icon.heroLv,
                 {InColourOfLevel(*artifact, Join(ArtifactDataCenter::GetTotalLevel(artifact)))});
}

void UIBagItemDetail::SetInfo() {
  const auto entry = Data<Record>();
  // Hidden before the early return below, so that an empty cell shows none of them.
  part::Show(artifactLv, false);
  part::Show(redPointObj, false);
  part::Show(heroFragProgress, false);
  SetSelectedState(info->bSelectedState);
  if (!entry || !ShowBagEntry(*iconCtrl, *entry)) return;
  const auto fragments = FragmentsOf(*entry);
  if (fragments && heroFragProgress) {
    // At least 1, so that the division holds when nothing is needed. The bar stops at full: 10 of
    // 20 gives 0.5 and 30 of 20 gives 1, while the label gets the real numbers.
    const auto needed = static_cast<float>(std::max<int64_t>(fragments->needed, 1));
    heroFragProgress->SetValue(std::min(1.0f, static_cast<float>(fragments->owned) / needed));
    part::ShowCount(heroFragProgressLbl, fragments->owned, fragments->needed);
    part::Show(heroFragProgress, true);
  }
  const auto artifact = entry.Is<ArtifactDataInfo>() ? entry.As<ArtifactDataInfo>() : nullptr;
  if (artifact) {
    const std::string level = TextOf("Level_Short", ArtifactDataCenter::GetTotalLevel(artifact));
    part::ShowText(artifactLv, {InColourOfLevel(*artifact, level)});
  }
  // The dot's rule depends on the kind: an artifact that can grow, enough fragments for the whole,
  // or else an item that waits to be opened.
  part::Show(redPointObj, artifact ? CanGrow(*artifact) : fragments ? fragments->IsEnough() : IsGift(*entry));
}

void UIBagItemDetail::SetSelectedState(bool selected) {
  // A cell without data never shows the mark, even if it is flagged as selected.
  part::Show(selectSpr, selected && !info->mDataBase.IsNone());
}

}  // namespace game
