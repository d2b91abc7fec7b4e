/*
 * Works out what the bag says about an entry and what a tap on "Use" leads to, and sends the
 * requests that follow. DetailOf turns a record into texts and flags by trying its possible types
 * in turn. The two UseOf functions only decide: they read what they are given and change nothing,
 * so the caller collects the player's state beforehand. SendUse and Compose then carry out the
 * decision for a chosen count and send nothing for counts below 1.
 */
#include "features/bag/use_rules.h"

#include "data/artifacts/artifact.h"
#include "data/bag/bag_data_center.h"
#include "data/heroes/hero_materials.h"
#include "data/heroes/hero_updates.h"
#include "data/items/quality.h"
#include "data/skins/skin_data_center.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "protocol/pantheon.h"
#include "shell/texts.h"
#include "tables/rows/artifacts.h"
#include "tables/rows/pantheon.h"
#include "tables/rows/skins.h"

namespace game::bag {
namespace {

// A heroType of 9 gives no hero card, 10 does.
constexpr int32_t kLastTypeWithoutCard = 9;  // of a hero fragment

std::string Named(int32_t quality, std::string_view key) {
  return MUtils::Colored(MUtils::GetHeroQualityColor(quality), TextOf(key));
}

// Serves equipment and its pieces alike, as both carry the same kind of row. `usable` and
// `sellable` keep their default of false, so the buttons appear but stay disabled.
EntryDetail DetailOfEquip(const EquipTemplateVO& row) {
  return {.name = Named(row.grade, row.nameID), .about = TextOf(row.typeID)};
}

}  // namespace

std::optional<EntryDetail> DetailOf(const Record& entry) {
  if (const auto* item = dynamic_cast<const ItemDataInfo*>(&entry); item && item->itemTemplateVO) {
    const ItemTemplateVO& row = *item->itemTemplateVO;
    return EntryDetail{.name = Named(row.trait, row.nameID),
                       .about = TextOf(row.displayID),
                       .usable = row.use != 0,
                       .sellable = row.isSale != 0};
  }
  if (const auto* equip = dynamic_cast<const EquipDataInfo*>(&entry); equip && equip->equipTemplateVO)
    return DetailOfEquip(*equip->equipTemplateVO);
  if (const auto* piece = dynamic_cast<const FragmentDataInfo*>(&entry); piece && piece->fragmentTemplateVO)
    return DetailOfEquip(*piece->fragmentTemplateVO);
  if (const auto* material = dynamic_cast<const HeroMaterialData*>(&entry))
    return EntryDetail{.name = Named(material->GetQuality(), material->GetNameKey()),
                       .about = TextOf(material->GetTipKey()),
                       .has_buttons = false};
  if (const auto* part = dynamic_cast<const PartNData*>(&entry)) {
    const auto row = statuePartsTemplateVODataCenter::GetTemplateVO(part->partCode, true);
    if (!row) return std::nullopt;
    return EntryDetail{
        .name = Named(row->quality, row->nameKey), .about = TextOf(row->tipsKey), .has_buttons = false};
  }

  // Whatever got past the types above, an item or equipment without its row included, has a detail
  // only if it counts as fragments.
  const auto fragments = FragmentsOf(entry);
  if (!fragments) return std::nullopt;
  EntryDetail detail{.usable = fragments->IsEnough()};
  if (const auto* hero = dynamic_cast<const HeroDebrisData*>(&entry)) {
    const HeroFragmentTemplateVO& row = *hero->heroDebrisTmpl;
    detail.name = Named(row.star, row.nameID);
    detail.about = TextOf(row.typeID);
    detail.of_hero = row.heroType > kLastTypeWithoutCard;
    detail.fragments = {row.herocampType != 0 ? EItemType::HeroDebrisNotSingle : EItemType::HeroDebris,
                        row.heroID, fragments->needed};
  } else if (const auto* artifact = dynamic_cast<const ArtifactDebrisData*>(&entry)) {
    detail.name = TextOf(artifact->debrisTemplate->nameID);
    detail.about = TextOf(artifact->debrisTemplate->typeID);
    detail.fragments = {EItemType::ArtifactDebris, artifact->debrisTemplate->ID, fragments->needed};
  } else if (const auto* skin = dynamic_cast<const SkinFragmentData*>(&entry)) {
    const auto row = skinFragmentTemplateVODataCenter::GetTemplateVO(skin->skinFragmentId, true);
    detail.name = MUtils::Colored(MUtils::GetSkinFragColor(), TextOf(row->nameKey));
    detail.about = TextOf(row->obtainKey);
    detail.of_skin = true;
    detail.fragments = {EItemType::SkinFragment, skin->skinFragmentId, fragments->needed};
  }
  return detail;
}

// With 20 needed, 19 give Nothing, 20 give One, and 45 make two wholes and so give Several.
Use UseOf(const FragmentCount& fragments) {
  if (!fragments.IsEnough()) return Use::Nothing;
  return fragments.Wholes() == 1 ? Use::One : Use::Several;
}

// The first match wins, so the order matters: a level that is too low is told before anything
// else, and a forbidden horn before its panel could open.
Use UseOf(const ItemTemplateVO& item, const UseConditions& now) {
  const EItemType type{item.type};
  if (now.role_level < item.uselevel) return Use::LevelTooLow;
  if (EmFunctionID{item.usePanelID} == EmFunctionID::UseHorn && !now.may_use_horn) return Use::HornForbidden;
  // An item with a panel is settled here and does not reach the rules for stacks, whatever its
  // type.
  if (!item.usePanel.empty()) return now.function_open ? Use::Panel : Use::FunctionClosed;
  if (type == EItemType::GoodieBag && now.chosen_gift) return Use::ChosenGift;
  // Asks `owned`, not `stack`. With 10 needed, 9 are too few and 10 suffice; a `synthetic` of 0 is
  // refused, since any number owned would satisfy it.
  if (type == EItemType::SyntheseItem)
    return item.synthetic > 0 && now.owned >= item.synthetic ? Use::Synthesis : Use::TooFewToSynthesise;
  return now.stack > 1 && item.batchUse == 1 ? Use::Several : Use::One;
}

void SendUse(const ItemDataInfo& item, int32_t count) {
  if (count < 1) return;
  // ExpectHeroGift is called only for a hero gift bag; other items pass an empty RequestEnded.
  const bool brings_hero = EItemType{item.itemTemplateVO->type} == EItemType::HeroGiftBag;
  BagInfoCGMessage::CG_UseItem_BagInfo(item.Key(), count, true,
                                       brings_hero ? BagDataCenter::ExpectHeroGift() : RequestEnded());
}

bool Compose(const Record& fragments, int32_t count) {
  // Nothing to compose counts as done, not as a failure. False can come only from CompoundHero;
  // the other kinds answer true once their request is made.
  if (count < 1) return true;
  if (const auto* hero = dynamic_cast<const HeroDebrisData*>(&fragments)) {
    const HeroFragmentMsgBean& stack = *hero->heroDebrisServerData;
    return HeroUpdates::CompoundHero(stack.heroFragmentId, stack.key, count);
  } else if (const auto* artifact = dynamic_cast<const ArtifactDebrisData*>(&fragments)) {
    HeronewCGMessage::CG_Compose_ArtifactInfo(count, artifact->stackRecord->artifactFragmentId, true);
  } else if (const auto* skin = dynamic_cast<const SkinFragmentData*>(&fragments)) {
    SkinDataCenter::RequestSkinFragmentCombine(skin->key, count);
  }
  return true;
}

}  // namespace game::bag
