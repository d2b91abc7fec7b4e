/*
 * Fills three kinds of hero cell: for the formation's picker, for a team fight and for the
 * average-level screen. The first two take their HeroData from the list in SetInfo, write their
 * own labels and leave the face to ShowOwnedFace; the third is handed its hero, or none, through
 * SetData. A tap passes the hero on, to the open picker or to TeamFightingDataCenter, and then
 * closes the panel. The refresh methods redraw just the marks, without a new SetInfo.
 */
#include "widgets/heroes/hero_list_cells.h"

#include <algorithm>
#include <cmath>

#include "data/arena/arena_data_center.h"
#include "data/heroes/hero_dots.h"
#include "data/heroes/hero_texts.h"
#include "data/items/item_tips.h"
#include "data/items/quality.h"
#include "data/open_panels.h"
#include "data/role/role_data_center.h"
#include "data/team_fights/team_fighting_data_center.h"
#include "panels/ChooseHeroPanel.h"
#include "panels/ChooseHeroToFormationPanel.h"
#include "protocol/shown_skin.h"
#include "shell/screen_slot.h"
#include "shell/text_view.h"
#include "shell/texts.h"
#include "tables/rules/heroes.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_text.h"
#include "widgets/parts/write.h"

namespace game {
namespace {

const ComponentClass<HeroListItemCtrl, &HeroListItemCtrl::OnChooseBtnClicked> kHeroListItemClass;
const ComponentClass<ChooseHeroItemCtrl, &ChooseHeroItemCtrl::OnChooseBtnClicked> kTeamHeroItemClass;
const ComponentClass<AverageLevelItemCtrl> kLevelHeadClass;

// The cell's own labels show level and power.
void ShowOwnedFace(HeroPortraitCtrl& portrait, const HeroData& hero, int32_t stars) {
  // A hero without a table row goes to the portrait's HeroData overload, which looks his id up and
  // falls back to a placeholder.
  if (hero.heroTmpl) {
    portrait.SetPortrait(ShownSkin(*hero.heroServerData), *hero.heroTmpl, stars, 0, 0, 0);
  } else {
    portrait.SetPortrait(hero);
  }
  // This has to follow SetPortrait, which hides the trial flag.
  portrait.SetSourceType(ItemInfo::HeroSourceType{hero.heroServerData->isTrial});
}

int32_t StarsOf(const HeroData& hero) { return hero.heroTmpl ? hero.heroTmpl->star : 0; }
std::string_view HeroNameOf(const HeroData& hero) {
  return hero.heroTmpl ? ViewOfText(hero.heroTmpl->nameType) : "";
}

// Heroes are matched by key, not by object, and empty places in the team are passed over.
bool IsChosenForTeam(const HeroData& hero) {
  return std::ranges::any_of(TeamFightingDataCenter::State().chooseHeroDataList,
                             [&](const auto& bean) { return bean && bean->key == hero.Key(); });
}

}  // namespace

void WriteProgress(const Ref<UILabel>& label, int64_t owned, int64_t needed) {
  // Equality counts as enough: 3 of 5 shows a red 3, 5 of 5 a green 5.
  part::Write(label, {owned < needed ? "[ff1800]" : "[5eff19]", owned, "[-]/", needed});
}

void HeroListItemCtrl::SetInfo() {
  // Kept for the tap and for Subject, and set before RefreshLevelUpAndEquipMark, which reads it.
  data = Data<HeroData>();
  WriteHeroLevel(labelLevel, "", data->heroServerData->lv, data->Key());
  part::Write(labelName, {HeroNameOf(*data)});
  part::Write(powerValue, {Format("{0:N0}", data->heroServerData->fightPower)});
  ShowOwnedFace(*portrait, *data, StarsOf(*data));
  part::Show(teamFlag, ArenaDataCenter::SlotInFormation(data->Key()) != nullptr);
  RefreshLevelUpAndEquipMark();
  SetSelectedState(info->bSelectedState);
  if (node().GetComponent<UIRedPointHeroEquip>()) FollowDots(node(), "HeroHasStrongEquip");
}

void HeroListItemCtrl::SetSelectedState(bool selected) { part::Show(chosen, selected); }

void HeroListItemCtrl::RefreshLevelUpAndEquipMark() {
  if (!marksWhoCanGrow || !hasStrongArtifactOrEquip) return;
  part::Show(hasStrongArtifactOrEquip, HeroDots::DotsOf(data).Any());
}

void HeroListItemCtrl::OnChooseBtnClicked() {
  // Without an open picker in the slot there is no line-up to put the hero into, so the tap does
  // nothing.
  if (!data || !ScreenSlot<HeroPickerScreen>::Get()) return;
  ScreenSlot<HeroPickerScreen>::Call(&HeroPickerScreen::UpHero, Shared(data));
  CloseLocalPanel(panels::ChooseHeroToFormationPanel);
}

void ChooseHeroItemCtrl::SetInfo() {
  const auto hero = Data<HeroData>();
  const HeroAttributeBean& record = *hero->heroServerData;
  part::Write(labelLevel, {TextOf("Level_Cell", record.lv)});
  part::Write(labelName, {MUtils::GetHeroQualityColor(StarsOf(*hero)), NameWithAdvances(*hero), "[-]"});
  part::Write(powerValue, {Format("{0:N0}", record.fightPower)});
  ShowOwnedFace(*portrait, *hero, StarsOf(*hero));
  // The line-up's last places meet nobody there.
  part::Show(inPVPMark, HeroDots::IsOnPvpFormation(*hero));
  RefreshLevelUpMark();
  SetChooseBtn();
}

void ChooseHeroItemCtrl::RefreshLevelUpMark() {
  // The player's level is the bound: with the player at 40, a hero at 39 gets the mark and one at
  // 40 does not.
  if (info) part::Show(canLevelUpMark, Data<HeroData>()->heroServerData->lv < RoleDataCenter::GetLevel());
}

void ChooseHeroItemCtrl::SetChooseBtn() {
  if (!info) return;
  // Button and mark exclude each other, so a hero already in the team cannot be chosen again from
  // here.
  const bool chosen = IsChosenForTeam(*Data<HeroData>());
  part::Show(chooseBtn, !chosen);
  part::Show(stationMark, chosen);
}

void ChooseHeroItemCtrl::OnChooseBtnClicked() {
  TeamFightingDataCenter::ChooseHero(Data<HeroData>()->heroServerData);
  CloseLocalPanel(panels::ChooseHeroPanel);
}

void AverageLevelItemCtrl::SetData(const Shared<HeroData>& hero, int32_t currentStageLevel, bool isLeader) {
  constexpr int32_t kFreePlaceImage = 9002015;
  const int32_t level = hero ? hero->heroServerData->lv : currentStageLevel;
  part::ShowText(heroLevelLabel, {level});
  part::ShowSprite(iconBgSprite, isLeader ? "ui/plate_gold" : "ui/plate_teal");
  // A free place has currentStageLevel as its own level and would pass the comparison, hence the
  // test for a hero. At a stage level of 60, a hero at 60 lights the effect and one at 59 does
  // not.
  part::Show(effect, hero && level >= currentStageLevel);
  if (hero) return ShowOwnedFace(*portrait, *hero, StarsOf(*hero));
  // SetEmpty hides heroIcon, so the picture of the free place has to come after it.
  portrait->SetEmpty();
  part::ShowImage(portrait->heroIcon, kFreePlaceImage);
}

}  // namespace game
