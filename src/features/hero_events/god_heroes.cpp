/*
 * Shows the heroes of a limited-time recruit event: a list with their gifts, and a detail view of
 * one hero with his arena skills and a trial fight. The list panel asks the server for the event's
 * detail when it opens, and its listener then redraws everything from LimitGodHeroDataCenter. A
 * tap on an entry hands the hero's id to the detail panel, which looks up his place in the same
 * data. That panel sends no request for the list itself, so the list has to be loaded before it
 * opens.
 */
#include <array>

#include "data/heroes/hero_data.h"
#include "data/mirror.h"
#include "data/pvp/fight.h"
#include "data/recruit/limit_god_hero.h"
#include "data_types/OperationActivity_NEWLIMITRECRUIT.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/ui/label.h"
#include "engine/ui/play_sound.h"
#include "enums/activities.h"
#include "features/activities/public/activity_view.h"
#include "features/recruit/public/featured.h"
#include "framework/panels/open.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/OperationLimitGodHeroInfoPanel.h"
#include "panels/OperationLimitGodHeroPanel.h"
#include "panels/RecruitPanel.h"
#include "shell/texts.h"
#include "tables/rows/items.h"
#include "tables/rows/skills.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/pager.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/hero_class_word.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/heroes/skill_cells.h"
#include "widgets/items/award_grid.h"
#include "widgets/stage/hero_theatre.h"
#include "widgets/texts/count_down_timer.h"

namespace game::hero_events {
namespace {

using Gods = LimitGodHeroDataCenter;

// A hero who is drawn more often for a time, with the gift that comes along.
class UILimitRecruitGodItem : public UISuperGridItemCtrl {
 public:
  // The row is looked up first, so a hero id without one leaves both the portrait and the award as
  // they were.
  void SetInfo() override {
    const auto hero = Data<NewLimitRecruitHeroBean>();
    const auto row = StaticDataCenter::GetHeroTemplate(hero->heroId);
    if (!row) return LogError("heroId is Wrong!");
    portrait->SetPortrait(*row);
    award->SetRewardData(hero->heroGiftReward);
  }
  void OnClick() override {
    SoundClick(node(), kTapSound);
    Open(panels::OperationLimitGodHeroInfoPanel, Data<NewLimitRecruitHeroBean>()->heroId);
  }

 private:
  Field<HeroPortraitCtrl> portrait{"portrait"};
  Field<AwardCtrl> award{"award"};
};

// Some legendary heroes are drawn more often for a time; this leads to the draws.
class UILimitRecruitGodPanel : public PanelOf<panels::OperationLimitGodHeroPanel> {
 public:
  void OnOpen() override {
    // When the event is over, nothing is subscribed and nothing is requested.
    if (activities::LeaveIfOver(*this, ActivityType::NEWLIMIT_RECRUIT)) return;
    // The listener has to stand before the request goes out, so that the reply finds it.
    Listen(EmDataType::OperationActivity_NEWLIMITRECRUIT, &UILimitRecruitGodPanel::RefreshPanel);
    AskWith(&UILimitRecruitGodPanel::Ask);
  }
  void OnGoToRecruitBtnClick() {
    if (CheckNoDebt(recruit::kRecruitFunction)) Open(panels::RecruitPanel);
  }

 private:
  void Ask() { ActivityCGMessage::CG_Show_NewLimitRecruitDetail(true); }
  void RefreshPanel() {
    luckyAward->SetRewardData(Gods::GetLuckGiftReward());
    about->SetText(Localization::Get(Gods::GetActivityDes()));
    // The entries are the beans that UILimitRecruitGodItem reads back through Data.
    heroes->SetInfoList(Gods::GetNewLimitHeroList(), hero);
    // The end comes from the server's message, so each refresh sets the timer anew. The detail
    // panel is named too, because it shows heroes of the same event.
    activities::CloseAtEnd(*remainTime, Gods::State().limitGodHeroMsg->endTime,
                           {panels::OperationLimitGodHeroInfoPanel});
  }

  Field<AwardCtrl> luckyAward{"luckyAward"};
  Field<UILabel> about{"about"};
  Field<UISuperGrid> heroes{"heroes"};
  Field<UILimitRecruitGodItem> hero{"hero"};
  Field<UICountDownTimer> remainTime{"remainTime"};
};

// Those of the arena, or those of all fights if the hero has no others there.
std::vector<Shared<HeroSkillInfo>> ArenaSkillsOf(int32_t hero) {
  std::vector<Shared<HeroSkillInfo>> skills;
  // A hero without a skill row gives an empty list, not an error.
  const auto row = HeroSkillTemplateVODataCenter::GetTemplateVO(hero, false);
  if (!row) return skills;
  // One arena skill is enough to switch the whole set; the two sets are never mixed. With
  // skillPVP1 = 0, skillPVP2 = 501 and skillPVP3 = 0 the result holds at most skill 501, even if
  // skill1 to skill3 are filled.
  const bool has_own = row->skillPVP1 > 0 || row->skillPVP2 > 0 || row->skillPVP3 > 0;
  // Both arrays must keep the same length, because the conditional needs a single type.
  for (const int32_t id : has_own ? std::array{row->skillPVP1, row->skillPVP2, row->skillPVP3}
                                  : std::array{row->skill1, row->skill2, row->skill3}) {
    // Ids of zero or less are empty slots, and ids without a row are dropped, so the result can be
    // shorter than three but keeps the order of the slots.
    const auto skill = id > 0 ? SkillTemplateVODataCenter::GetTemplateVO(id, true) : nullptr;
    if (!skill) continue;
    // The reference points into the object that the shared pointer owns, so it does not depend on
    // where the vector keeps its elements.
    HeroSkillInfo& shown = *skills.emplace_back(MakeShared<HeroSkillInfo>());
    shown.iconID = skill->iconId;
    shown.skillName = TextOf(skill->nameId);
    shown.skillDesc = TextOf(skill->descId);
  }
  return skills;
}

// One of them in full; the first, if none is asked for.
class UILimitRecruitGodHeroInfoPanel : public PanelOf<panels::OperationLimitGodHeroInfoPanel> {
 public:
  void OnOpen(int32_t hero) override {
    // Turning the pager and opening the panel both go through SetHeroData, so the same checks
    // cover either way in.
    pager->onTurn = {this, &UILimitRecruitGodHeroInfoPanel::SetHeroData};
    SetHeroData(Gods::GetHeroBeanIndexByHeroId(hero));
  }
  void OnViewBtnClick() {
    // Sent along with the hero; the guest star panel sends 1 in the same request.
    constexpr int32_t kGodHero = 2;
    // hero_ is still 0 if no hero could be shown, and then no fight is asked for. The way back
    // from the fight leads to the list, not to this panel.
    if (hero_ > 0)
      ActivityCGMessage::CG_Activity_Pvp(hero_, kGodHero, true,
                                         BeginFight({.back = {panels::OperationLimitGodHeroPanel}}));
  }

 private:
  // Shows the hero at a place in the event's list. If there is no bean at that place, or no row
  // for its hero, it returns before changing anything, so the hero shown before stays and hero_
  // still matches the screen.
  void SetHeroData(int place) {
    const auto shown = Gods::GetRecruitHeroBeanByIndex(place);
    const auto row = shown ? StaticDataCenter::GetHeroTemplate(shown->heroId) : nullptr;
    if (!row) return;
    hero_ = shown->heroId;
    // The keys are collected in the order of the list, because the place that the pager reports is
    // used as an index into the event's heroes. They are rebuilt on each turn and so follow a list
    // that has changed meanwhile.
    std::vector<int64_t> keys;
    for (const auto& each : Gods::GetNewLimitHeroList()) keys.push_back(each->heroId);
    pager->Show(std::move(keys), hero_);
    theatre->Show(*row);
    heroClass->Show(*row);
    DisplayModelManager::PlayHeroBornSound(hero_);
    skills->SetInfoList(ArenaSkillsOf(hero_), skill, {.varyH = true, .bResetPos = true});
    // The reward's id is looked up as an item: its row gives the name, and the useID in that row
    // tells the grid what to show.
    const auto gift = ItemTemplateVODataCenter::GetTemplateVO(shown->heroGiftReward->rewardId, false);
    giftName->SetText(gift ? TextOf(gift->nameID) : "");
    if (gift) awards->ShowGiftItem(gift->useID);
  }

  Field<Pager> pager{"pager"};
  Field<HeroTheatre> theatre{"theatre"};
  Field<HeroClassWord> heroClass{"heroClass"};
  Field<UISuperGrid> skills{"skills"};
  Field<HeroSkillDesCtrl> skill{"skill"};
  Field<UILabel> giftName{"giftName"};
  Field<AwardGridCtrl> awards{"awards"};
  // The hero on show, 0 until one has been found; the trial fight is asked for with this id.
  int32_t hero_ = 0;
};

const ComponentClass<UILimitRecruitGodItem> kGodClass;
const PanelClass<UILimitRecruitGodPanel, &UILimitRecruitGodPanel::OnGoToRecruitBtnClick> kGodsPanel(
    panels::OperationLimitGodHeroPanel);
const PanelClass<UILimitRecruitGodHeroInfoPanel, &UILimitRecruitGodHeroInfoPanel::OnViewBtnClick> kGodPanel(
    panels::OperationLimitGodHeroInfoPanel);
const PanelSample kGodsSample(panels::OperationLimitGodHeroPanel, {.player = "reveller"});
// The detail is requested beforehand, since this panel only reads the list and never asks for it.
const PanelSample kGodSample(panels::OperationLimitGodHeroInfoPanel,
                             {.player = "reveller",
                              .before = [] { ActivityCGMessage::CG_Show_NewLimitRecruitDetail(); },
                              .args =
                                  [] {
                                    constexpr int32_t kHero = 10045;
                                    return Args{kHero};
                                  }});

}  // namespace
}  // namespace game::hero_events
