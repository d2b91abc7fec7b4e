/*
 * Lets the player trade one hero for another in two steps: a draw by the server, then the player's
 * confirmation or refusal. Picking a cell sets consumeHero_, the substitution button sends it with
 * the faction choice, and the answer reaches the listener ShowUnderstudy, which sets obtainHero_.
 * Those two pointers decide which view Redraw lays out, so a method that changes them has to
 * redraw afterwards. Details of the drawn hero come in a separate message and wait in
 * obtainHeroInfo_ until Confirm reveals them. Draw and confirmation share request_, which keeps
 * them from overlapping.
 */
#include <algorithm>
#include <tuple>

#include "data/heroes/hero_card.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_reveal.h"
#include "data/heroes/hero_uses.h"
#include "data_types/HERO_DATA_LIST.h"
#include "data_types/HeroAdvancePreviewData.h"
#include "data_types/RECRUIT_SUBSTITUTION_HERO.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "engine/ui/tween.h"
#include "enums/items.h"
#include "features/recruit/public/featured.h"
#include "features/recruit/recruit_rules.h"
#include "features/recruit/recruit_widgets.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/DirectionalRecruitPanel.h"
#include "panels/SubstitutionRecruitPanel.h"
#include "protocol/heronew.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/texts.h"
#include "tables/rows/heroes.h"
#include "tables/rows/recruit.h"
#include "widgets/buttons/tabs.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/hero_stars.h"
#include "widgets/items/item_marks.h"
#include "widgets/items/price.h"
#include "widgets/pictures/texture_ctrl.h"
#include "widgets/stage/model.h"

namespace game::recruit {
namespace {

// Camp 0 stands for all three. Free heroes come first, then the higher stars, levels and ids.
HeroList ReplaceableHeroes(int32_t camp) {
  HeroList heroes = HeroQueries::GetHeroData();
  // Both star limits are inclusive and count in units of kOneStar. With camp 0 a campType up to
  // kFactions passes; otherwise it must equal the camp.
  std::erase_if(heroes, [&](const auto& hero) {
    const HeroTemplateVO& row = *hero->heroTmpl;
    return row.star < 4 * kOneStar || row.star > 5 * kOneStar ||
           (camp == 0 ? row.campType > kFactions : row.campType != camp);
  });
  std::ranges::stable_sort(heroes, {}, [](const auto& hero) {
    // The sort ascends and the reversal below turns it round, so true, a hero without a lock, ends
    // up first: a free hero of level 10 precedes a locked one of level 90, whatever their stars.
    return std::tuple(HeroQueries::LockOf(hero) == ItemInfo::HeroType::None, hero->heroTmpl->star,
                      hero->heroServerData->lv, hero->heroTmpl->heroID);
  });
  std::ranges::reverse(heroes);
  return heroes;
}

// One of the two places on the stage.
class SubstitutionSide : public Component {
 public:
  void Show(const HeroTemplateVO& row, int32_t level) {
    Write(row.star, level, row.campType, TextOf(row.nameType));
    doll->Appear(ModelAssetOf(row.model, /*niceModel=*/true));
  }
  void ShowUnknown(int32_t star, int32_t level, int32_t camp) {
    Write(star, level, camp, "???");
    doll->Load("");
  }

 private:
  // Serves the known and the unknown hero alike. The parameter is called campType because camp has
  // to mean the sprite field here; in ShowUnknown the parameter camp hides that field.
  void Write(int32_t star, int32_t level, int32_t campType, const std::string& name) {
    SetShown(true);
    base->SetSprite(Join("bases/", HeroPaperOf(star).color));
    heroName->SetText(name);
    lv->SetText(TextOf("Level_Short", level));
    heroStar->SetStar(star);
    MUtils::SetHeroCampIcon(campType, camp);
  }

  Field<UIModel> doll{"doll"};
  Field<UISprite> base{"base"};
  Field<UISprite> camp{"camp"};
  Field<UILabel> heroName{"heroName"};
  Field<UILabel> lv{"lv"};
  Field<HeroStarQualityCtrl> heroStar{"heroStar"};
};

// Gives up a hero of four or five stars for one that the server draws.
class UIRecruitSubstitutionPanel : public PanelOf<panels::SubstitutionRecruitPanel> {
 public:
  void OnOpen() override {
    Forget();
    heroList->SetActive(false);
    bgTexture->SetTexture(kBackdrop);
    downTab->OnTabSelected = {this, [this](int) { ShowHeroes({.bResetPos = true}); }};
    // Listening starts before the request goes out, so that an answer about a hero still waiting
    // from earlier finds its handler in place.
    Listen(EmDataType::RECRUIT_SUBSTITUTION_HERO, &UIRecruitSubstitutionPanel::ShowUnderstudy);
    RecruitCGMessage::CG_Open_Substitution(false);
    Watch(EmDataType::HERO_DATA_LIST, &UIRecruitSubstitutionPanel::UpdateHeros);
  }
  void CloseClick() override { StartRoutine(Leave(/*to_recruit=*/false)); }

  void OnLeftBoxClick() {
    // While a drawn hero waits, the hero on the left must not change, because the draw was made
    // for him.
    if (obtainHero_ || heroList->IsActive()) return;
    // The list has to be active before ShowHeroes, which returns at once for a hidden one, and the
    // tabs are cleared first because it reads their selection.
    heroList->SetActive(true);
    heroListCard->SetScale({1, 0, 1});
    TweenScale::Start(*heroListCard, 0.22f, {1, 1, 1}).easing = Easing::Overshoot;
    downTab->CancleAllCheck();
    ShowHeroes({.bResetPos = true});
  }
  void OnHerosClick() { heroList->SetActive(false); }
  void OnFactionBtnClick() {
    sameFaction_ = !sameFaction_;
    Redraw();
  }
  void OnSubstitutionBtnClick() {
    if (!consumeHero_) return Toast("Substitution_NoneChosen");
    const auto cost = GetCost();
    if (!cost) return LogError("消耗查表有问题");
    if (!cost->Enough()) return Toast("DirectionalRecruitEntranceUIpanel_tips");
    Request(&UIRecruitSubstitutionPanel::DrawUnderstudy);
  }
  void OnConfirmBtnClick() {
    if (consumeHero_ && obtainHero_) Request(&UIRecruitSubstitutionPanel::Confirm);
  }
  // consumeHero_ stays, so the panel falls back to the chosen hero and another draw can follow.
  // Leave also comes through here once the player agrees to give up the drawn hero.
  void OnCancelBtnClick() {
    RecruitCGMessage::CG_Open_Substitution(false);
    obtainHero_ = nullptr;
    obtainHeroInfo_ = nullptr;
    Redraw();
  }
  void OnLeftInfoBtnClick() {
    if (consumeHero_) ShowHeroCard(consumeHero_);
  }
  void OnRightInfoBtnClick() {
    if (obtainHeroInfo_) ShowHeroCard(obtainHeroInfo_);
  }
  void OnZhaoHuanBtnClick() { StartRoutine(Leave(/*to_recruit=*/true)); }

 private:
  static constexpr int32_t kBackdrop = 9500016, kNoCamp = 0, kAnyFaction = 1, kSameFaction = 2;

  void Forget() {
    consumeHero_ = nullptr;
    obtainHero_ = nullptr;
    obtainHeroInfo_ = nullptr;
    Listen(EmDataType::HeroAdvancePreviewData, &UIRecruitSubstitutionPanel::UpdateObtainHeroInfo);
    Redraw();
  }
  void UpdateObtainHeroInfo(const Shared<GC_Preview_HeroDetail_Msg>& msg) {
    obtainHeroInfo_ = msg ? msg->showHeroDetailedList : nullptr;
  }

  void UpdateHeros() { ShowHeroes({}); }
  // A hidden list is left alone when the hero data changes, since OnLeftBoxClick fills it anew on
  // opening. The tab index is shifted by one: tab 0 gives camp 1, and a selection of -1 would give
  // camp 0.
  void ShowHeroes(GridUpdate how) {
    if (!heroList->IsActive()) return;
    heroIconList->SetInfoList(ReplaceableHeroes(downTab->curSelect() + 1), heroIcon, how);
    heroIconList->SetItemCallbackAction({this, &UIRecruitSubstitutionPanel::SelectHero});
  }
  // A hero with a reason to stay leaves the earlier choice and the open list as they are. An
  // accepted one also sets the faction choice back to the same faction.
  void SelectHero(UISuperGridItemCtrl& cell) {
    const auto hero = cell.Data<HeroData>();
    if (const std::string_view why = WhyHeroStays(*hero, HeroUse::Replaced); !why.empty()) return Toast(why);
    consumeHero_ = hero;
    sameFaction_ = true;
    heroList->SetActive(false);
    Redraw();
  }

  // Needs consumeHero_, which both callers check first. The faction choice is part of the row id,
  // so the price has to be looked up again after each switch. A row that is not found gives
  // nullopt, which hides the price in Redraw and stops the draw in OnSubstitutionBtnClick.
  std::optional<Cost> GetCost() const {
    const HeroTemplateVO& hero = *consumeHero_->heroTmpl;
    const auto row = PubFreeTemplateVODataCenter::GetTemplateVO(
        SubstitutionRowId(hero.star, hero.campType, sameFaction_), false);
    if (row) return Cost(EItemType::NormalItem, kSubstitutionItem, row->itmeNum);
    LogError("consume hero star = ", hero.star, " campType = ", hero.campType);
    return std::nullopt;
  }

  // Three views: nothing chosen, chosen but not drawn, and drawn. The nodes are switched before
  // the early return, because without a consumeHero_ there is nothing to read below it. The drawn
  // hero is shown at the level of the one given up.
  void Redraw() {
    const bool chosen = bool(consumeHero_), drawn = bool(obtainHero_);
    noHero->SetActive(!chosen);
    jt->SetActive(chosen);
    left->SetShown(chosen);
    right->SetShown(chosen);
    substitutionGroup->SetActive(chosen && !drawn);
    confirmGroup->SetActive(drawn);
    rightInfo->SetActive(drawn);
    rightPhoto->SetShown(!drawn);
    if (!chosen) return;
    const HeroTemplateVO& hero = *consumeHero_->heroTmpl;
    const int32_t level = consumeHero_->heroServerData->lv;
    left->Show(hero, level);
    if (drawn) return right->Show(*obtainHero_, level);

    constexpr Color photoColors[] = {Color::Hex(0xFFF8E8), Color::Hex(0xE0603F), Color::Hex(0x8DC46A),
                                     Color::Hex(0x6FB0E8)};
    // Index 0 is the neutral colour for any faction or a camp beyond kFactions. A hero of camp 2
    // gets the third colour while sameFaction_ holds, and the first once it is switched off.
    rightPhoto->SetColor(photoColors[sameFaction_ && hero.campType <= kFactions ? hero.campType : 0]);
    right->ShowUnknown(hero.star, level, sameFaction_ ? hero.campType : kNoCamp);
    factionLabel->SetText(TextOf(sameFaction_ ? "Substitution_SameCamp" : "Substitution_AnyCamp"));
    const auto cost = GetCost();
    consumeNum->SetShown(cost.has_value());
    if (cost) consumeNum->Show(*cost);
  }

  // Takes the step as a member pointer so that its coroutine is not even created while an earlier
  // one is running; a second tap is dropped, not queued.
  void Request(Routine (UIRecruitSubstitutionPanel::*step)()) {
    if (!request_ || request_->Done()) request_ = StartRoutine((this->*step)());
  }

  // The reply is awaited only to keep request_ busy. The drawn hero himself arrives through
  // ShowUnderstudy.
  Routine DrawUnderstudy() {
    const auto drawing = Send(RecruitCGMessage::CG_Hero_Substitution_Info, consumeHero_->Key(),
                              sameFaction_ ? kSameFaction : kAnyFaction);
    co_await drawing;  // until then, no other request begins
  }
  // Also when the panel opens, if the last login has ended before the player's word.
  void ShowUnderstudy(const Shared<GC_Hero_Substitution_Info_Msg>& drawn) {
    // The hero given up is looked up by key, because on opening the player has not chosen one yet.
    // An unknown key or an id of 0 or less changes nothing on the panel.
    const auto hero = HeroQueries::GetHeroDataByHeroKey(drawn->heroKey);
    if (!hero || drawn->newHeroId <= 0) return;
    consumeHero_ = hero;
    obtainHero_ = HeroTemplateVODataCenter::GetTemplateVO(drawn->newHeroId, true);
    Redraw();
    arrival->Play();
  }

  Routine Confirm() {
    const auto asking =
        Send(RecruitCGMessage::CG_Hero_Substitution, consumeHero_->Key(), obtainHero_->heroID);
    const auto swapped = co_await asking;
    // After a failed swap both heroes stay in place, so the player can confirm again or cancel.
    if (!swapped) co_return;
    // Forget clears obtainHeroInfo_, so the details are held here for the reveal.
    const auto gained = obtainHeroInfo_;
    Forget();
    if (!gained) co_return;
    LogInfo("New Hero Source: ", gained->sourceId);
    HeroReveal::OnHeroGainedInBattle(gained, {});
  }

  // A waiting hero is given up only after the player agrees; a refusal keeps the panel open. The
  // panel closes before the check for the other one, so it is gone even if that check fails.
  Routine Leave(bool to_recruit) {
    if (obtainHero_) {
      const auto asking = Ask(TextOf("DirectionalRecruitEntranceUIpanel_tips01"));
      const bool agreed = co_await asking;
      if (!agreed) co_return;
      OnCancelBtnClick();
    }
    ClosePanel();
    if (to_recruit && CheckNoDebt(kCampRecruitFunction)) Open(panels::DirectionalRecruitPanel);
  }

  Field<Node> heroList{"heroList"};
  Field<Node> heroListCard{"heroListCard"};
  Field<UISuperGrid> heroIconList{"heroIconList"};
  Field<HeroIconCtr> heroIcon{"heroCell"};
  Field<UITabCtrl> downTab{"downTab"};
  Field<SubstitutionSide> left{"leftSide"};
  Field<SubstitutionSide> right{"rightSide"};
  Field<UISprite> rightPhoto{"rightPhoto"};
  Field<Node> rightInfo{"rightInfo"};
  Field<UIParticleEffect> arrival{"arrival"};
  Field<Node> noHero{"noHero"};
  Field<Node> jt{"jt"};  // the arrow between the two
  Field<Node> substitutionGroup{"substitutionGroup"};
  Field<Node> confirmGroup{"confirmGroup"};
  Field<UILabel> factionLabel{"factionLabel"};
  Field<PriceCtrl> consumeNum{"consumeNum"};
  Field<UITextureCtrl> bgTexture{"bgTexture"};
  Shared<HeroData> consumeHero_;
  Ptr<const HeroTemplateVO> obtainHero_;  // drawn, and waiting for the player's word
  Shared<HeroAttributeBean> obtainHeroInfo_;
  Shared<RoutineRun> request_;
  bool sameFaction_ = true;
};

using Substitution = UIRecruitSubstitutionPanel;
const ComponentClass<SubstitutionSide> kSubstitutionSideClass;
const PanelClass<Substitution, &Substitution::OnLeftBoxClick, &Substitution::OnHerosClick,
                 &Substitution::OnFactionBtnClick, &Substitution::OnSubstitutionBtnClick,
                 &Substitution::OnConfirmBtnClick, &Substitution::OnCancelBtnClick,
                 &Substitution::OnLeftInfoBtnClick, &Substitution::OnRightInfoBtnClick,
                 &Substitution::OnZhaoHuanBtnClick>
    kSubstitutionPanel(panels::SubstitutionRecruitPanel);
const PanelSample kSubstitutionSample(panels::SubstitutionRecruitPanel, {.player = "veteran"});

}  // namespace
}  // namespace game::recruit
