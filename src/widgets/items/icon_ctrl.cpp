/*
 * Fills an icon from an id and kind, a reward, a bundle or ready values, and answers taps on it.
 * The first three ways meet in ShowThing, which stores what a tap will describe, has
 * SetInfoAndMarks set image, name, count and frame, and then adds stars, camp, level and artifact
 * effect. That order matters: SetInfoAndMarks reads the stored kind and clears the level and the
 * stone's numeral, so these have to follow it. OnClick later builds a reward from the stored
 * fields, unless DescribeWith has put a card into userDataArray.
 */
#include "widgets/items/icon_ctrl.h"

#include <algorithm>

#include "data/artifacts/artifact_data_center.h"
#include "data/equipment/props.h"
#include "data/items/quality.h"
#include "engine/scene/palette.h"
#include "engine/tapped_spot.h"
#include "engine/ui/button.h"
#include "engine/ui/play_sound.h"
#include "enums/items.h"
#include "panels/UIEquipmentTips.h"
#include "protocol/common.h"
#include "shell/format_number.h"
#include "shell/texts.h"
#include "tables/rows/artifacts.h"
#include "tables/rows/equipment.h"
#include "tables/rows/items.h"
#include "widgets/heroes/hero_stars.h"
#include "widgets/items/award_ctrl.h"
#include "widgets/items/item_marks.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_text.h"
#include "widgets/parts/write.h"
#include "widgets/pictures/icon_effect.h"

namespace game {
namespace {

const ComponentClass<UIIconCtrl> kIconCtrlClass;

constexpr int32_t kGradeOfHeroes = 8;  // their tables give stars instead

bool IsKindAmong(int32_t kind, std::initializer_list<EItemType> kinds) {
  return std::ranges::count(kinds, EItemType{kind}) > 0;
}

bool IsCampEquipment(int32_t kind) {
  // A range over the enum's numbers, so a new kind placed between these two would count as camp
  // equipment too.
  return EItemType{kind} >= EItemType::EquipmentType && EItemType{kind} <= EItemType::EquipmentType6;
}

// A type private to this file, by which OnClick tells a card from DescribeWith apart from data
// that a screen keeps in the same array.
struct CardOfIcon : Record {
  Callback<> open;
};

bool HasHeroStars(int32_t kind) {
  using enum EItemType;
  return IsKindAmong(kind, {HeroDebris, Hero, HeroDebrisNotSingle, MaterialHero, MaterialHeroGroup});
}

}  // namespace

std::string_view QualityFrame(int32_t grade, bool isGold) {
  constexpr std::string_view kFrames[] = {"ui/quality_white",  "ui/quality_green", "ui/quality_blue",
                                          "ui/quality_purple", "ui/quality_red",   "ui/quality_gold",
                                          "ui/quality_orange", "ui/quality_blue",  "ui/quality_orange"};
  constexpr int32_t kSpecial = 95, kGold = 5, kPurple = 3;
  // Gold goes first: the grade becomes 5, which neither of the next two tests matches.
  if (isGold) grade = kGold;
  if (grade == kSpecial) grade = kPurple;
  // So 123 becomes 3, the purple frame, and 129 becomes 9, which has no entry below. 110 and 140
  // lie outside and stay as they are.
  if (grade > 110 && grade < 140) grade %= 10;  // three families of soul gear; the last digit counts
  // The table covers grades 0 to 8. A negative grade, or one from 9 up, takes the white frame.
  return kFrames[grade >= 0 && static_cast<size_t>(grade) < std::size(kFrames) ? grade : 0];
}

void ShowTipsOf(const RewardData& reward, Node& cell) {
  if (TappedSpot::IsTooSoonToSpend()) return;  // hurrying on asks for no description
  SoundClick(cell, kTapSound);
  if (!IsCampEquipment(reward.rewardKind)) return ItemTips::Get().Show(reward, cell);
  Open(panels::UIEquipmentTips, EquipmentInfo::OfReward(reward));
}

void UIIconCtrl::SetInfo(int32_t id, int32_t type, int64_t count, bool formateNum, int32_t artifactGrade) {
  // Both must be 0 to empty the icon; an id with kind 0 still goes through the lookup.
  if (type == 0 && id == 0) return SetNone();
  ItemAppearance thing = AppearanceOf(type, id);
  // Grade 0 means that the caller knows none, and the looked-up grade and image stay. Another
  // grade replaces the looked-up one, and the image follows it if the artifact has a row.
  if (EItemType{type} == EItemType::Artifact && artifactGrade != 0) {
    thing.grade = artifactGrade;
    const auto row = ArtifactTemplateVODataCenter::GetTemplateVO(id, false);
    if (row) thing.iconID = ArtifactDataCenter::GetShowIconByGrade(artifactGrade, *row);
  }
  ShowLookedUp(thing, "", count, formateNum);
}

void UIIconCtrl::SetReward(const RewardData& reward) {
  ItemAppearance thing = AppearanceOf(reward.rewardKind, reward.rewardId, reward.param);
  // A reward without a quality of its own keeps the looked-up grade.
  if (reward.quality > 0) thing.grade = reward.quality;
  ShowLookedUp(thing, reward.param, reward.rewardCount, true);
}

// Takes the thing by value because the scripted result may replace it, and the test for the
// placeholder must see the image id that was really shown.
void UIIconCtrl::ShowLookedUp(ItemAppearance thing, std::string_view extra, int64_t count, bool format) {
  if (thing.known) {
    ShowThing(thing, thing.Name(), count, format, true);
  } else {  // a script may know the kind
    CommonItemInfoBundle scripted = GetCommonItemInfo(thing.itemType, thing.itemID, extra);
    // A grade already known, from the lookup or from the caller, outranks the script's.
    if (thing.grade > 0) scripted.grade = thing.grade;
    ShowThing(thing = scripted, scripted.myName, count, format, true);
  }
  // Comes after ShowThing, which sets iconImg too and could undo the placeholder. SetNone doesn't
  // pass here, so an empty icon gets no question mark.
  if (thing.iconID > 0 || !iconImg) return;
  iconImg->ShowPlaceholder();
  part::Show(iconImg, true);
}

void UIIconCtrl::SetInfo(const CommonItemInfoBundle& thing, bool formateNum, bool setAtrifactEffect) {
  ShowThing(thing, thing.myName, thing.ownCount, formateNum, setAtrifactEffect);
}

void UIIconCtrl::ShowThing(const ItemAppearance& thing, std::string_view name, int64_t count, bool format,
                           bool artifact_effect) {
  // Stored before SetInfoAndMarks, which chooses the time limit, the colour of the name and the
  // frame by itemType_ and itemId_.
  itemType_ = thing.itemType;
  itemId_ = thing.itemID;
  itemGrade_ = thing.grade;
  skinId_ = thing.skinId;
  equip_camp_ = thing.campType;
  equip_stars_ = thing.textStar;
  // On a single hero it would read like his level.
  if (count == 1 && IsKindAmong(itemType_, {EItemType::Hero, EItemType::MaterialHero})) count = 0;
  SetInfoAndMarks({name, count, thing.iconID, thing.grade, thing.heroLevelIconID, thing.isGoldEdge,
                   thing.isHeroFragment(), thing.isSkinFrament(), format});
  // itemStar wins if it is above 0: 6 and 4 give 6, while 0 and 4 give 4.
  ShowMarks(itemType_, thing.campType, itemType_, thing.itemStar > 0 ? thing.itemStar : thing.textStar);
  SetHerolv(thing.heroLevel);
  SetSecStonePos(thing.secStonePosMark);
  const bool framed_by_stars =
      thing.grade == kGradeOfHeroes || EItemType{itemType_} == EItemType::MaterialHero;
  // Replaces the frame that SetInfoAndMarks chose by grade, and writes the name again with the
  // stars choosing its colour. MaterialHero comes here at any grade, the other hero kinds at grade
  // 8, and none without stars.
  if (framed_by_stars && HasHeroStars(itemType_) && thing.textStar > 0) {
    part::ShowSprite(qualityBg, HeroPaperOf(thing.textStar).frame);
    ShowName(name, thing.textStar);
  }
  // Has to follow ShowMarks, which stops the effect on this image.
  if (artifact_effect && EItemType{itemType_} == EItemType::Artifact) {
    MUtils::SetArtifactEffectById(itemId_, itemGrade_, iconImg, 0);
  }
}

// Goes past ShowThing, so the frame follows the grade alone and the star and camp sprites aren't
// touched. Camp and stars are stored all the same, because OnClick passes them on for camp
// equipment.
void UIIconCtrl::ShowOwned(int32_t type, int32_t id) {
  const CommonItemInfoBundle thing = GetCommonItemInfo(type, id);
  itemType_ = type;
  itemId_ = id;
  itemGrade_ = thing.grade;
  equip_camp_ = thing.campType;
  equip_stars_ = thing.textStar;
  SetInfoAndMarks({thing.myName, thing.ownCount, thing.iconID, thing.grade, thing.heroLevelIconID,
                   thing.isGoldEdge, thing.isHeroFragment()});
}

void UIIconCtrl::SetInfoAndMarks(const IconValues& values, Args userData) {
  ShowTimeLimit(!values.isSkinFrag && EItemType{itemType_} == EItemType::TimeItem);
  ShowName(values.name, values.grade);
  // Callers hide the number by passing 0 or less, unless the layout sets showZeroCount.
  if (values.number <= 0 && !showZeroCount) {
    part::ShowText(lblNumber, {});
  } else if (values.formatNumber) {
    part::ShowText(lblNumber, {MUtils::FormatNumber(values.number)});
  } else {
    part::ShowText(lblNumber, {Format("{0:N0}", values.number)});
  }
  part::ShowImage(iconImg, values.imageID);
  ShowBadge(values.heroUpImg, values.grade);
  // A reused cell may still show the level and numeral of the thing before. Callers that have new
  // ones set them after this call.
  SetHerolv(0);
  SetSecStonePos("");
  SetQualityBG(values.grade, values.isGoldPurpleHero);
  // If both flags are set, the hero mark wins. A layout without skinFragmentMark shows the hero
  // mark for skins as well.
  const bool is_skin = values.isSkinFrag && !values.isHeroFragment;
  part::Show(heroFragmentMark, values.isHeroFragment || (is_skin && !skinFragmentMark));
  part::Show(skinFragmentMark, is_skin);
  userDataArray = std::move(userData);
}

void UIIconCtrl::SetInfo(const IconValues& values, Args userData) {
  part::Write(lblName, {values.name});
  part::Show(lblName, true);
  part::Write(lblNumber, {Format("{0:N0}", values.number)});
  part::Show(lblNumber, values.number > 0 || showOneCount);
  part::ShowImage(iconImg, values.imageID);
  // Without a main image there is no badge either. Its tint goes by grade 0, not by the grade in
  // the values.
  ShowBadge(values.imageID > 0 ? values.heroUpImg : 0, 0);
  SetQualityBG(values.grade, values.isGoldPurpleHero);
  SetSecStonePos("");
  SetHerolv(0);
  userDataArray = std::move(userData);
}

// Call it after filling the icon: SetInfoAndMarks and SetInfo(values) both overwrite
// userDataArray, by default with an empty one.
void UIIconCtrl::DescribeWith(Callback<> card) {
  const auto own = MakeShared<CardOfIcon>();
  own->open = std::move(card);
  userDataArray = {own};
}

// Runs through ShowThing so that marks, level, effect and an old card go too. Number and frame are
// hidden afterwards, since SetInfoAndMarks shows a frame for any grade and writes a 0 if
// showZeroCount is set.
void UIIconCtrl::SetNone() {
  ItemAppearance nothing;
  nothing.known = true;
  ShowThing(nothing, "", 0, false, false);
  part::Show(lblNumber, false);
  part::Show(qualityBg, false);
}

void UIIconCtrl::ShowName(std::string_view name, int32_t grade) {
  if (name.empty() || noQuality || IsCampEquipment(itemType_)) return part::ShowText(lblName, {name});
  // One parameter serves two scales: below kOneStar it is a grade, from there on the stars of a
  // hero.
  const std::string_view color =
      grade < kOneStar ? MUtils::GetItemQualityColor(grade) : MUtils::GetHeroQualityColor(grade);
  part::ShowText(lblName, {color, name, "[-]"});
}

void UIIconCtrl::ShowBadge(int32_t image, int32_t grade) {
  part::ShowImage(heroLevelImg, image);
  if (heroLevelImg && image > 0) heroLevelImg->SetColor(palette::Ink(MUtils::GetQualityColor(grade), false));
}

void UIIconCtrl::ShowTimeLimit(bool limited) {
  // Needs itemId_ to be stored already. A time item without a row is shown as if it had no limit.
  const auto row = limited ? limitItemTemplateVODataCenter::GetTemplateVO(itemId_, true) : nullptr;
  part::Show(timeRoot, row != nullptr);
  if (row && timeLbl) timeLbl->SetText(TextOf("limitTime_showTime", row->Name));
}

// Also removes what only artifacts have.
void UIIconCtrl::ShowMarks(int32_t camp_kind, int32_t camp, int32_t star_kind, int32_t stars) {
  MUtils::StopArtifactEffect(iconImg);
  SetCampSpriteWithJudge(camp_kind, camp);
  SetStarSpriteWithJudge(star_kind, stars);
}

void UIIconCtrl::SetQualityBG(int32_t grade, bool isGold) {
  part::Show(QualityPlus, false);
  if (!qualityBg) return;
  // Decided by the stored kind, not by an argument. The grades of camp equipment have frames in a
  // table of their own.
  if (IsCampEquipment(itemType_)) {
    const auto row = EquipmentQualityTemplateVODataCenter::GetTemplateVO(grade, true);
    if (row) MUtils::SetSprite(qualityBg, row->qualityIcon);
    return part::Show(qualityBg, true);
  }
  // An equipment frame leaves its atlas behind, and may still be loading.
  if (const auto image = qualityBg->node().GetComponent<UIImageCtrl>()) image->HideImage();
  part::ShowSprite(qualityBg, QualityFrame(grade, isGold));
}

void UIIconCtrl::SetSecStonePos(std::string_view posMark) { part::ShowText(secStonePos, {posMark}); }

void UIIconCtrl::SetHerolv(int32_t lv) { lv > 0 ? part::ShowText(heroLv, {lv}) : part::ShowText(heroLv, {}); }

void UIIconCtrl::SetStarSpriteWithJudge(int32_t type, int32_t starNum) {
  const bool counts_ones =
      IsCampEquipment(type) || IsKindAmong(type, {EItemType::EquipmentAndDebris, EItemType::ornaments,
                                                  EItemType::Yuhun, EItemType::YuhunGift});
  // Both rows are cleared before one is filled, because without equipStar the hero row serves for
  // equipment too.
  if (heroStar) heroStar->SetStar(HasHeroStars(type) ? starNum : 0);
  if (equipStar) equipStar->SetStar(0);
  const Ref<HeroStarQualityCtrl> row = equipStar ? Ref(equipStar) : Ref(heroStar);
  // Hero stars arrive in the row's own scale, but these kinds count in ones: 3 becomes 3 *
  // kOneStar. The clamp turns -1 into 0 and 250 into 100 before multiplying.
  if (row && counts_ones) row->SetStar(std::clamp(starNum, 0, 100) * kOneStar);
}

void UIIconCtrl::SetCampSpriteWithJudge(int32_t type, int32_t camp) {
  using enum EItemType;
  // MaterialHeroGroup can have stars but is missing here, so it shows no camp.
  const bool has_camp =
      camp > 0 &&
      (IsCampEquipment(type) || IsKindAmong(type, {HeroDebris, Hero, HeroDebrisNotSingle, MaterialHero}));
  if (has_camp) MUtils::SetHeroCampIcon(camp, campType);
  part::Show(campType, has_camp);
}

void UIIconCtrl::SetGray(bool gray) {
  // Stars, camp, level and time limit keep their colours. The layout may lack any of these parts,
  // hence the null checks.
  for (const Ref<UIImageCtrl>& image : {Ref(iconImg), Ref(heroLevelImg)}) {
    if (image) image->SetGray(gray);
  }
  for (const Ref<UISprite>& sprite : {Ref(qualityBg), Ref(heroFragmentMark), Ref(skinFragmentMark)}) {
    if (sprite) sprite->SetGray(gray);
  }
  for (const Ref<UILabel>& label : {Ref(lblName), Ref(lblNumber)}) {
    if (label) label->SetGray(gray);
  }
}

void UIIconCtrl::OnClick() {
  // An icon with nothing to do leaves the tap to the list cell around it, unless it is the face of something
  // that takes the tap.
  if (!showTipsOnClick && functionName.empty()) {
    if (node().GetComponent<AwardCtrl>() || node().GetComponent<UIButton>()) return;
    return PointerEvents::Notify(part::CellAround(*this), &PointerTarget::OnClick);
  }
  // functionName can't be empty here, as the block above has returned in that case. If tips are on
  // as well, they win.
  if (!showTipsOnClick) {
    SoundClick(node(), kTapSound);
    return Tell(functionName);
  }
  // Tested before the card, so DescribeWith has no effect on an icon whose stored kind is 0.
  if (itemType_ == 0) return;
  if (const auto card = userDataArray.empty() ? nullptr : userDataArray[0].Or(Shared<CardOfIcon>())) {
    SoundClick(node(), kTapSound);
    return card->open();
  }
  RewardData reward;
  reward.rewardKind = itemType_;
  reward.rewardId = itemId_;
  reward.quality = itemGrade_;
  // Camp 3 with 5 stars becomes "3|5", and negative stars count as 0. Other kinds send the skin
  // id.
  reward.param =
      IsCampEquipment(itemType_) ? Join(equip_camp_, "|", std::max(0, equip_stars_)) : Join(skinId_);
  ShowTipsOf(reward, node());
}

void UIIconCtrl::OnLongPress() {
  // An icon that takes taps keeps the long press from the cell, too. If it has no
  // longPressFunctionName, Tell does nothing.
  const bool is_the_cells = !showTipsOnClick && functionName.empty() && longPressFunctionName.empty();
  if (is_the_cells) return PointerEvents::Notify(part::CellAround(*this), &PointerTarget::OnLongPress);
  Tell(longPressFunctionName);
}

void UIIconCtrl::Tell(const std::string& function) {
  if (msgReceiver && !function.empty()) msgReceiver->Send(function, {Value(this)});
}

}  // namespace game
