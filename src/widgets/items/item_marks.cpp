/*
 * Turns numbers and keys into pictures and coloured text and puts them on widgets that the caller
 * owns. The attribute calls first find an image id in the two tables below and then hand it to
 * ShowAttributeIcon. The language calls choose one of three ids and pass it to their control, and
 * the shop calls fill an icon and its name label. Nothing is remembered between calls, so they can
 * come in any order.
 */
#include "widgets/items/item_marks.h"

#include <algorithm>

#include "data/items/quality.h"
#include "engine/draw/image.h"
#include "engine/scene/node.h"
#include "engine/text.h"
#include "enums/heroes.h"
#include "shell/texts.h"
#include "tables/rows/heroes.h"
#include "tables/rows/shop.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/pictures/texture_ctrl.h"

namespace game {
namespace {

// By the attribute's number, which is also that of its name key; the last one is the attack in tower defence.
constexpr int32_t kAttributeIcons[] = {0,       9090006, 9090012, 9090011, 9090001, 9090007, 9090003,
                                       9090008, 9090005, 9090002, 9090004, 9090009, 9090010, 9090013};
// This is 13, the index of the tower attack. GetAttrIconID uses it as an upper bound too, so an
// attribute that happens to have the number 13 doesn't get that icon. Anything appended to the
// table takes over this role.
constexpr size_t kTowerAttackIcon = std::size(kAttributeIcons) - 1;

// Of those that only long lists show.
constexpr std::pair<EmHeroAttributes, int32_t> kRarerIcons[] = {
    {EmHeroAttributes::CRITICALDAMAGE, 4069},
    {EmHeroAttributes::REDUCEINJURY, 4049},
    {EmHeroAttributes::DAMAGEINJURY, 4057},
    {EmHeroAttributes::CONTROLRATE, 4068},
    {EmHeroAttributes::EXEMPTIONFROMCONTROL, 4072},
    {EmHeroAttributes::HOLYDAMAGE, 4064},
    {EmHeroAttributes::HOLYDEFENSE, 4059},
    {EmHeroAttributes::SPEED, 4063},
    {EmHeroAttributes::VAMPIRE, 4044},
    {EmHeroAttributes::REBOUNDDAMAGE, 3041},
    {EmHeroAttributes::ANGERRECOVER, 4002},
    {EmHeroAttributes::DOUBLEHIT, 2045},
    {EmHeroAttributes::ATTACKPERCENT, kAttributeIcons[1]},
    {EmHeroAttributes::ARMORPERCENT, kAttributeIcons[2]},
    {EmHeroAttributes::HPPERCENT, kAttributeIcons[3]}};

// The search includes inactive nodes, since the control may still be switched off. It is returned
// so that the caller can switch it on, and is null without a parent or a control.
Ref<UIImageCtrl> ShowAttributeIcon(const Ref<Node>& parent, int32_t id) {
  const Ref<UIImageCtrl> image =
      parent ? parent->GetComponentInChildren<UIImageCtrl>(Inactive::Include) : nullptr;
  if (image) image->SetImage(id);
  return image;
}

// The names must match exactly; every other language gets the third id.
int32_t ImageOfLanguage(int32_t traditional, int32_t simplified, int32_t other) {
  const std::string& language = Localization::curLanguage();
  return language == "ChineseTraditional"  ? traditional
         : language == "ChineseSimplified" ? simplified
                                           : other;
}

}  // namespace

void MUtils::SetHeroTypeIcon(int32_t nType, const Ref<UISprite>& sprite) {
  constexpr std::string_view kTypes[] = {"marks/class_might", "marks/class_might", "marks/class_arcane",
                                         "marks/class_hunt",  "marks/class_ward",  "marks/class_care"};
  // The cast makes a negative number huge, so one comparison rejects both ends of the range. Types
  // 0 and 1 share a picture, and from 6 on the sprite keeps what it had.
  if (sprite && static_cast<size_t>(nType) < std::size(kTypes)) sprite->SetSprite(kTypes[nType]);
}

void MUtils::SetHeroCampIcon(int32_t nType, const Ref<UISprite>& sprite) {
  const auto camp = CountryTemplateVODataCenter::GetTemplateVO(nType, nType != 0);
  // Unlike the type icon, a camp without a row still writes to the sprite, with an empty name.
  if (sprite) sprite->SetSprite(camp ? camp->Image : "");
}

void MUtils::SetSprite(const Ref<UISprite>& sprite, int32_t iconID) {
  if (!sprite) return;
  // A control added by an earlier call is found again here, so repeated calls don't pile up
  // controls on the node.
  const Ref<UIImageCtrl> image = sprite->node().GetComponent<UIImageCtrl>();
  (image ? *image : sprite->node().AddComponent<UIImageCtrl>()).SetImage(iconID);
}

int32_t MUtils::GetAttrIconID(EmHeroAttributes attrType) {
  // This comes first because the icon stands at the end of the table and not at the attribute's
  // own number. Other numbers below 13 index the table directly, so 2 gives 9090012, and the rest
  // are searched for among the rarer ones.
  if (attrType == EmHeroAttributes::KXAttack) return kAttributeIcons[kTowerAttackIcon];
  if (const auto number = static_cast<size_t>(attrType); number < kTowerAttackIcon)
    return kAttributeIcons[number];
  const auto rarer = std::ranges::find(kRarerIcons, attrType, &std::pair<EmHeroAttributes, int32_t>::first);
  return rarer == std::end(kRarerIcons) ? 0 : rarer->second;
}

void MUtils::AddAttrIcon(const Ref<Node>& parent, EmHeroAttributes attrType) {
  ShowAttributeIcon(parent, GetAttrIconID(attrType));
}

void MUtils::AddAttrIcon(const Ref<Node>& parent, std::string_view attrType_mlkey) {
  constexpr std::string_view kPrefix = "propertyName";
  const auto number =
      attrType_mlkey.starts_with(kPrefix) ? ParseNumber<size_t>(attrType_mlkey.substr(kPrefix.size())) : 0;
  // "propertyName3" gives 3 and so 9090011. A key with another beginning, an ending that is no
  // number, or a number from 14 on gives 0. The rarer icons aren't searched here, as they are in
  // the form with the enum.
  const int32_t id = number && *number < std::size(kAttributeIcons) ? kAttributeIcons[*number] : 0;
  if (const auto image = ShowAttributeIcon(parent, id)) image->node().SetActive(true);
}

void MUtils::LocalzationImageCtrl(UIImageCtrl& imageCtrl, int32_t chineseTraditionalId,
                                  int32_t chineseSimpleId, int32_t otherId) {
  imageCtrl.SetImage(ImageOfLanguage(chineseTraditionalId, chineseSimpleId, otherId));
}

void MUtils::LocalzationTextureCtrl(UITextureCtrl& textureCtrl, int32_t chineseTraditionalId,
                                    int32_t chineseSimpleId, int32_t otherId) {
  textureCtrl.SetTexture(ImageOfLanguage(chineseTraditionalId, chineseSimpleId, otherId));
}

void ShopUtil::SetItemInfo(const PvPshopTemplateVO& shopTmp, UIIconCtrl& ctrl, UILabel& label) {
  CommonItemInfoBundle goods = GetCommonItemInfo(shopTmp.itemType, shopTmp.itemID);
  // Here the count is what the offer gives. It has to be set before SetInfo, which receives the
  // bundle.
  goods.ownCount = shopTmp.theNumber;
  ctrl.SetInfo(goods, true);
  label.SetText(goods.ColoredName());
}

void ShopUtil::SetNameLabel(std::string_view nameKey, int32_t color, UILabel& label) {
  label.SetText(MUtils::Colored(MUtils::GetHeroQualityColor(color), TextOf(nameKey)));
}

}  // namespace game
