/*
 * Draws a hero's portrait from whatever the caller has: a table row, an owned hero, an id, static
 * data or a plain name and picture. Several SetPortrait overloads lead to the one that takes
 * PortraitValues, which resets picture, kinds, stars, steps, level, grey, frame and trial flag;
 * what they add or override must therefore follow that call. ShowById serves callers with an id
 * and ends in SetEmpty when there is no row. Taps go to msgReceiver if one is set, otherwise to
 * the surrounding grid cell. The job and the lock reason are remembered for the taps that explain
 * them.
 */
#include "widgets/heroes/hero_portrait.h"

#include "data/heroes/hero_data.h"
#include "data/items/item_tips.h"
#include "data/items/quality.h"
#include "data/missing_rows.h"
#include "data/resonance/resonance_crystal.h"
#include "engine/scene/world.h"
#include "engine/ui/play_sound.h"
#include "protocol/shown_skin.h"
#include "shell/pop_tips.h"
#include "shell/text_view.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/skins.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid_item.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/items/item_marks.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_text.h"
#include "widgets/parts/write.h"
#include "widgets/pictures/skin_ctrl.h"

namespace game {
namespace {

const ComponentClass<HeroPortraitCtrl, &HeroPortraitCtrl::OnTypeClick, &HeroPortraitCtrl::OnClickLock>
    kPortraitClass;

constexpr int32_t kPlainFrameImage = 9001118, kEliteFrameImage = 9001121;
constexpr int32_t kTrialFlagImage = 9002706, kTargetFlagImage = 9002707;
constexpr int32_t kJobs = 10;  // a hero's type ends in its job

}  // namespace

void WriteHeroLevel(const Ref<UILabel>& label, std::string_view prefix, int64_t level, int64_t heroKey) {
  // A key of 0 or less belongs to no owned hero, so the lookup is skipped and the level stays
  // uncoloured.
  if (heroKey > 0 && ResonanceCrystalDataCenter::JudgeHeroInTheSlot(heroKey)) {
    part::Write(label, {ResonanceCrystalDataCenter::GetColorValue(), prefix, level, "[-]"});
  } else {
    part::Write(label, {prefix, level});
  }
}

void HeroPortraitCtrl::SetPortrait(const PortraitValues& hero) {
  // A piece has either an icon or a photo; where both are bound, the icon is used and the photo is
  // left alone.
  if (heroIcon) {
    part::ShowImage(heroIcon, hero.pictureId);
  } else if (heroPhoto) {
    heroPhoto->SetTexture(hero.pictureId);
    part::Show(heroPhoto, true);
  }
  part::Show(bgImage, hero.showBgImage);
  ShowKinds(hero.type, hero.camp);
  // SetStar changes the frame just for stars above 0, so the frame for 0 stars has to be set here.
  part::ShowSprite(starFrame, HeroPaperOf(hero.star).frame);
  SetStar(hero.star);
  part::Show(heroStep, hero.heroId != 0);
  if (heroStep && hero.heroId != 0) heroStep->SetStar(hero.heroId, hero.step);
  SetLevel(hero.level);
  SetGrey(hero.grey);
  ShowQualityFrame(hero.isEliteTranscriptHero);
  // A reused portrait may still carry the flag of its former hero; callers that want one call
  // SetSourceType afterwards.
  part::Show(trialHeroFlag, false);
  if (hero.arrangesKinds || showType == ItemInfo::ShowType::ST_Job) ArrangeKinds();
  if (posLbl) posLbl->node().Parent()->SetActive(false);
}

void HeroPortraitCtrl::SetPortrait(int32_t skinID, const HeroTemplateVO& temp, bool showName,
                                   int32_t advanceLv, int32_t level) {
  const auto skin = skinTemplateVODataCenter::GetTemplateVO(skinID, false);
  // The skin's icon wins; a skinID without a skin row falls back to the hero's own picture.
  const int32_t picture = !heroIcon ? 0 : skin ? skin->icon : temp.piture;
  SetPortrait({.heroId = temp.heroID,
               .pictureId = picture,
               .type = temp.heroType,
               .camp = temp.campType,
               .star = temp.star,
               .step = advanceLv,
               .level = level});
  part::Write(heroName, {MUtils::GetHeroQualityColor(0), ViewOfText(temp.nameType)});
  part::Show(heroName, showName && !temp.nameType.empty());
}

void HeroPortraitCtrl::SetPortrait(int32_t skinID, const HeroTemplateVO& temp, int32_t stars, int64_t power,
                                   int32_t advanceLv, int32_t level) {
  SetPortrait(skinID, temp, true, advanceLv, level);
  // Replaces the row's stars, which the call above has drawn. With 0 stars the frame of temp.star
  // stays, because SetStar leaves it alone then.
  SetStar(stars);
  ShowPower("", power);
}

void HeroPortraitCtrl::SetPortrait(const HeroTemplateVO& temp, Ptr<const HeroAttributeBean> record) {
  constexpr int32_t kOwnSkin = 0, kNoPower = 0, kFirstAdvance = 1, kNoLevel = 0;
  // Without a record the hero appears as the table has him: his row's stars, the first advance,
  // and no level.
  if (!record) return SetPortrait(kOwnSkin, temp, temp.star, kNoPower, kFirstAdvance, kNoLevel);
  SetPortrait(ShownSkin(*record), temp, temp.star, record->fightPower, record->stepLv, record->lv);
}

void HeroPortraitCtrl::SetPortrait(const HeroData& hero) {
  if (hero.heroTmpl) {
    SetPortrait(*hero.heroTmpl, hero.heroServerData.Get());
  } else {
    ShowById(hero.heroServerData ? hero.heroServerData->heroId : 0, 0, 0, true);
  }
  // Flag and frame come last, since the overloads above reset both.
  if (!hero.heroServerData) return;
  SetSourceType(ItemInfo::HeroSourceType{hero.heroServerData->isTrial});
  ShowQualityFrame(hero.heroServerData->sourceId == kLabyrinthHeroSource);
}

void HeroPortraitCtrl::SetPortrait(int32_t heroId, int32_t stars, int32_t skinID) {
  ShowById(heroId, stars, skinID, true);
}

void HeroPortraitCtrl::SetPortrait(int32_t heroId, int32_t stars, std::string_view name, int64_t power,
                                   int32_t skinID) {
  // ShowById writes the row's name or hides the label, so the caller's name and power have to
  // follow it.
  ShowById(heroId, stars, skinID, false);
  ShowPower(ViewOfText("Portrait_PowerPrefix"), power);
  part::ShowText(heroName, {MUtils::GetHeroQualityColor(0), name, "[-]"});
}

void HeroPortraitCtrl::SetPortrait(int32_t heroId, int32_t picture, int32_t campType, int32_t star,
                                   int32_t lv) {
  SetPortrait({.heroId = heroId, .pictureId = picture, .camp = campType, .star = star, .level = lv});
}

// Touches just name, picture, power and background; stars, kinds and level stay as an earlier call
// left them.
void HeroPortraitCtrl::SetPortrait(std::string_view name, int32_t pictureId, int64_t power) {
  part::ShowText(heroName, {name});
  part::ShowImage(heroIcon, pictureId);
  ShowPower("", power);
  part::Show(bgImage, true);
}

// Sets its widgets one by one instead of going through PortraitValues, so picture, quality frame
// and flags keep their state. HeroTempl must not be null.
void HeroPortraitCtrl::SetPortrait(const HeroStaticData& staticData) {
  const HeroTemplateVO& row = *staticData.HeroTempl;
  SetName(ViewOfText(row.nameType));
  SetStar(row.star);
  ShowKinds(row.heroType, row.campType);
  if (heroStep) heroStep->SetStar(staticData.HeroId, staticData.StepLv);
  SetPower(staticData.FightPower);
  // A negative level is raised to 0, which hides the label instead of printing the number.
  SetLevel(std::max(0, staticData.Lv));
}

void HeroPortraitCtrl::ShowById(int32_t heroId, int32_t stars, int32_t skinID, bool showName) {
  if (const auto row = RowLoggedOnce<HeroTemplateVO>(heroId)) {
    SetPortrait(skinID, *row, showName, 0, 0);
    // The caller's stars override those of the row, even when they are 0.
    return SetStar(stars);
  }
  SetEmpty();
  if (heroIcon) heroIcon->ShowPlaceholder();
  // SetEmpty has just hidden the icon, so it must be shown again for the placeholder to be seen.
  part::Show(heroIcon, true);
}

void HeroPortraitCtrl::SetEmpty(int32_t pos, bool displayPos) {
  part::ShowSprite(bgImage, QualityFrame(0));
  for (const Ref<Component>& widget : std::initializer_list<Ref<Component>>{
           heroIcon, heroPhoto, starFrame, starFoot, heroType, heroCamp, heroName, heroStar, heroStep,
           heroPower, heroLevel, trialHeroFlag}) {
    part::Show(widget, false);
  }
  part::Show(lockObj, false);
  part::Show(powerMark, false);
  // Forgetting the reason keeps a later OnClickLock from explaining the lock of the former hero.
  LockType_ = ItemInfo::HeroType::None;
  SetGrey(false);
  ShowQualityFrame(false);
  SetPosition(pos, displayPos);
}

void HeroPortraitCtrl::SetStar(int32_t stars) {
  if (heroStar) heroStar->SetStar(stars);
  part::Show(heroStar, true);
  // 0 stars clears the foot but keeps the frame, which SetPortrait may have chosen for 0 stars.
  part::ShowSprite(starFoot, stars > 0 ? HeroPaperOf(stars).foot : "");
  if (stars > 0) part::ShowSprite(starFrame, HeroPaperOf(stars).frame);
}

void HeroPortraitCtrl::SetLevel(int64_t level, std::string_view padLeft, int64_t heroKey) {
  // kUnknown is a mark and not a level, so it is caught before it could be written as a number.
  if (level == kUnknown) return part::Write(heroLevel, {padLeft, "??"});
  WriteHeroLevel(heroLevel, padLeft, level, heroKey);
  part::Show(heroLevel, level > 0);
}

void HeroPortraitCtrl::SetGrey(bool grey) {
  if (heroIcon) heroIcon->SetGray(grey);
  // The star sprite hangs on heroStar; where that is missing, an empty Ref takes its place and the
  // loop skips it.
  for (const Ref<UISprite>& sprite : {Ref(bgImage), Ref(starFrame), Ref(starFoot), Ref(heroCamp),
                                      Ref(heroType), heroStar ? Ref(heroStar->stars) : Ref<UISprite>()}) {
    if (sprite) sprite->SetGray(grey);
  }
}

void HeroPortraitCtrl::SetName(std::string_view name) { part::Write(heroName, {name}); }
void HeroPortraitCtrl::SetPower(int64_t value) {
  part::Write(heroPower, {Format("{0:N0}", value)});
  part::Show(powerMark, true);
}

void HeroPortraitCtrl::ShowPower(std::string_view prefix, int64_t value) {
  part::Show(powerMark, true);
  if (value == kUnknown) return part::ShowText(heroPower, {"??????"});
  part::ShowText(heroPower, {prefix, prefix.empty() ? "" : " ", Format("{0:N0}", value)});
}

void HeroPortraitCtrl::SetPosition(int32_t pos, bool displayPos) {
  if (!posLbl) return;
  // The label's parent is switched, so whatever else lies in it appears and vanishes with the
  // number.
  posLbl->node().Parent()->SetActive(displayPos);
  part::Write(posLbl, {pos});
}

void HeroPortraitCtrl::ShowKinds(int32_t type, int32_t camp) {
  // A type of 23 gives job 3. The value is kept because OnTypeClick needs it for the tip.
  heroTypeValue_ = type % kJobs;
  MUtils::SetHeroTypeIcon(heroTypeValue_, heroType);
  part::Show(heroType, Shows(ItemInfo::ShowType::ST_Job));
  MUtils::SetHeroCampIcon(camp, heroCamp);
  part::Show(heroCamp, Shows(ItemInfo::ShowType::ST_Camp));
}

// The job stands below the camp where both are shown; otherwise either takes the upper place.
void HeroPortraitCtrl::ArrangeKinds() {
  const Vec3 kUpper = {-50, 47, 0}, kLower = {-50, -8, 0};
  const bool shows_both = heroCamp && showType == ItemInfo::ShowType::ST_All;
  if (heroCamp) heroCamp->node().SetPosition(kUpper);
  if (heroType) heroType->node().SetPosition(shows_both ? kLower : kUpper);
}

// Borrows the camp's widget for a job icon; the next ShowKinds puts a camp back into it.
void HeroPortraitCtrl::SetCampToJob(int32_t job) {
  MUtils::SetHeroTypeIcon(job, heroCamp);
  part::Show(heroCamp, true);
}

void HeroPortraitCtrl::ShowQualityFrame(bool elite) {
  part::Show(eliteEffect, elite);
  if (!pinzhikuang) return;
  pinzhikuang->SetImage(elite ? kEliteFrameImage : kPlainFrameImage);
  if (!IsChangeSize) return;
  // The elite frame is 30 taller and sits 15 higher. For a sprite centred on its position the
  // lower edge thus stays put: 15 - 91 and 0 - 76 both give -76.
  pinzhikuang->node().SetPosition({0, elite ? 15.0f : 0.0f, 0});
  pinzhikuang->uiSprite().SetHeight(elite ? 182 : 152);
}

void HeroPortraitCtrl::SetSourceType(ItemInfo::HeroSourceType source) {
  using enum ItemInfo::HeroSourceType;
  // The flag is made when a source first needs it, and just where there is an icon to place it on;
  // later calls reuse it.
  if (!trialHeroFlag && heroIcon && source != Normal) MakeSourceFlag();
  // A source other than Normal, Trial or Target shows the flag with the picture it already has.
  if (trialHeroFlag && (source == Trial || source == Target)) {
    trialHeroFlag->SetImage(source == Trial ? kTrialFlagImage : kTargetFlagImage);
  }
  part::Show(trialHeroFlag, source != Normal);
}

// In the icon's lower right corner.
void HeroPortraitCtrl::MakeSourceFlag() {
  const UISprite& icon = heroIcon->uiSprite();
  // The flag shrinks with the icon, in whole units: a scale of 0.75 gives 37.5, cut to 37.
  const float size = std::trunc(50 * icon.node().Scale().x);
  Node& flag = world().NewNode("HeroTrail", icon.node().Parent());
  // Half the difference in size aligns the edges: a flag of 50 on an icon of 100 by 100 lies at
  // (25, -25), so its right and lower edges meet the icon's at 50 and -50.
  flag.SetPosition({(icon.Width() - size) / 2, (size - icon.Height()) / 2, 0});
  trialHeroFlag = &flag.AddComponent<UIImageCtrl>();
  trialHeroFlag->uiSprite().SetSize({size, size});
  trialHeroFlag->uiSprite().SetDepth(icon.Depth() + 20);
  trialHeroFlag->SetImage(kTrialFlagImage);
}

void HeroPortraitCtrl::SetPortraitLockState(ItemInfo::HeroType reason, int32_t lockImageId) {
  if (!lockObj) return;
  // Remembered for OnClickLock, which picks its message by the reason; a portrait without a
  // lockObj keeps its old one.
  LockType_ = reason;
  const bool locked = reason != ItemInfo::HeroType::None;
  lockObj->SetActive(locked);
  part::Write(lockLbl, {customLockTips});
  const auto button = locked ? lockObj->GetComponentInChildren<UIButton3>(Inactive::Include) : nullptr;
  if (!button) return;
  // With the UISkinCtrl gone, the button's picture is left to lockImageId.
  if (const auto skin = button->node().GetComponent<UISkinCtrl>()) skin->Destroy();
  MUtils::SetSprite(button->node().GetComponent<UISprite>(), lockImageId);
}

void HeroPortraitCtrl::OnClick() {
  // Without both a receiver and a function name, the portrait passes the tap to its cell and plays
  // no sound itself.
  if (!msgReceiver || functionName.empty())
    return PointerEvents::Notify(part::CellAround(*this), &PointerTarget::OnClick);
  SoundClick(node(), kTapSound);
  msgReceiver->Send(functionName, {Value(this)});
}

void HeroPortraitCtrl::OnPress(bool pressed) {
  // Relies on the cell that CellAround finds having a UISuperGridItemCtrl; outside a cell the
  // press is dropped.
  if (const Ref<Node> cell = part::CellAround(*this))
    cell->GetComponent<UISuperGridItemCtrl>()->OnPress(pressed);
}

void HeroPortraitCtrl::OnLongPress() {
  PointerEvents::Notify(part::CellAround(*this), &PointerTarget::OnLongPress);
}

void HeroPortraitCtrl::OnTypeClick() {
  // The tip is anchored to the job icon, or to the whole portrait where the piece has no such
  // icon.
  MUtils::ShowTextTip(MUtils::GetHeroTypeName(heroTypeValue_), MUtils::GetHeroTypeContent(heroTypeValue_),
                      heroType ? &heroType->node() : &node());
}

void HeroPortraitCtrl::OnClickLock() {
  using enum ItemInfo::HeroType;
  constexpr std::pair<ItemInfo::HeroType, std::string_view> kReasons[] = {
      {Formation, "Retreve_pvphero_prompt"},
      {Stationed, "HeroSystem_LockedAtPve"},
      {Locked, "HeroSystem_HeroLocked"},
      {UnUse, "immortalGarden_CannotBeMaterial"}};
  // UnOpen takes its words from customTips, which the caller supplies, while the reasons in the
  // table have fixed texts. None matches neither, so an unlocked portrait stays silent.
  if (LockType_ == UnOpen) UIPopTipsManager::PopText(customTips);
  for (const auto& [reason, key] : kReasons) {
    if (reason == LockType_) Toast(key);
  }
}

void HeroPortraitCtrl::OnEnable() {
  if (!playStarColorAnim) return;
  // Stopping first keeps one cycle alive: without it, enabling the portrait again could leave two
  // routines colouring the same stars.
  StopRoutines();
  StartRoutine(CycleStarColor());
}

Routine HeroPortraitCtrl::CycleStarColor() {
  // Six colours make five segments of 0.2 seconds, so a round takes one second. The last colour
  // repeats the first, which hides the jump back.
  static constexpr uint32_t kColors[] = {0xFFDE00, 0xFFCE80, 0xFC9E70, 0xFB8DFF, 0xD0A1F5, 0xFFDE00};
  constexpr float kSegment = 0.2f, kSegments = std::size(kColors) - 1;
  // The whole part of place picks the segment and the rest is the blend: 2.5 is halfway between
  // the third and fourth colours. The loop ends once the stars are gone.
  for (float place = 0; heroStar && heroStar->stars;) {
    const auto from = static_cast<size_t>(place);
    heroStar->stars->SetColor(
        Lerp(Color::Hex(kColors[from]), Color::Hex(kColors[from + 1]), place - static_cast<float>(from)));
    co_await NextFrame();
    // The remainder keeps place below 5, so from + 1 stays within the six colours even after a
    // long frame: 4.8 plus 0.1 seconds, half a segment, is 5.3 and wraps to 0.3.
    place = std::fmod(place + static_cast<float>(world().Clock().delta) / kSegment, kSegments);
  }
}

}  // namespace game
