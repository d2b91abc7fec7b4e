/*
 * Runs the screen on which a hero gains a star by using up others, with a handbook as its second
 * page. Redraw rebuilds candidates_ from the player's heroes and material units, ShowChoice draws
 * slots, stage and grid, and taps on slots or grid change choice_. Confirming hands a copy of
 * choice_ to Compound, which asks, fetches a preview and goes on after a wait only if choice_
 * still equals that copy. SendCompoundMsg then sets compounding_, which keeps list changes and
 * those taps away from the choice until OnShowHeroClose ends the show.
 */
#include <algorithm>
#include <tuple>

#include "core/numbers.h"
#include "data/cross_alliance/cross_alliance_data_center.h"
#include "data/formation/common_formation.h"
#include "data/formation/lineup_guards.h"
#include "data/heroes/hero_card.h"
#include "data/heroes/hero_fates.h"
#include "data/heroes/hero_growth.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_reveal.h"
#include "data/heroes/hero_uses.h"
#include "data/items/reward_popup.h"
#include "data/resonance/resonance_crystal.h"
#include "data/role/role_data_center.h"
#include "data_types/HERO_DATA_LIST.h"
#include "data_types/HeroMaterialUpdate.h"
#include "engine/base/callback_argument.h"
#include "enums/items.h"
#include "features/heroes/common.h"
#include "features/heroes/compound_choice.h"
#include "features/heroes/handbook.h"
#include "features/heroes/material_choice.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/HeroCompoundPanel.h"
#include "panels/HeroCompoundShowPanel.h"
#include "protocol/send.h"
#include "protocol/system.h"
#include "shell/ask.h"
#include "shell/screen_slot.h"
#include "shell/tokens.h"
#include "tables/rows/heroes_growth.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/tabs.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/stage/hero_theatre.h"

namespace game::heroes {
namespace {

constexpr int32_t kOpenedPanelType = 2, kCompoundKind = 1, kCompoundPreview = 2;  // what requests tell
constexpr int32_t kFirstCompoundStar = 3 * kOneStar, kMostMaterialStar = 99999;
constexpr float kPromisedAlpha = 0.6f;

Ptr<const HeroTemplateVO> ResultOf(const formulaTemplateVO& formula) {
  const auto row = HeroTemplateVODataCenter::GetTemplateVO(formula.heroID, false);
  if (!row) {
    UIPopTipsManager::PopText(Join("Can't find HeroTemplateVO where heroID = ", formula.heroID,
                                   " from formulaTemplateVO.heroID = ", formula.heroID));
  }
  return row;
}

Ptr<const formulaTemplateVO> FormulaOf(const HeroTemplateVO& row) {
  return HeroGrowth::GetCompoundFormulaTempDataByMainMaterial(row.heroID, row.campType);
}

// Those of few stars only if a formula lets them grow.
bool BelongsHere(const HeroData& hero) {
  // The formula is looked up only below kFirstCompoundStar. From there up to the limit a hero is
  // listed even without one, and ShowChoice then turns on cannotUpstarObj when it is chosen.
  const HeroTemplateVO& row = *hero.heroTmpl;
  return !hero.IsTrial() && row.star < Constants().upStar_SheetOutLook_Start &&
         (row.star >= kFirstCompoundStar || FormulaOf(row));
}

bool CanGainStar(const Shared<HeroData>& hero, const UIRedPointHeroCompoundManager::Candidates& spendable) {
  return UIRedPointHeroCompoundManager::JudgeHeroCanCompound(FormulaOf(*hero->heroTmpl), hero, spendable);
}

bool CanRaiseByHand() {
  const HeroList heroes = HeroQueries::GetAllHero();
  const auto spendable = UIRedPointHeroCompoundManager::GetHeroAndMaterialList(heroes, 0);
  return std::ranges::any_of(
      heroes, [&](const auto& hero) { return BelongsHere(*hero) && CanGainStar(hero, spendable); });
}

// Heroes gain their next star here by using up others. Opens with a page, and
// with whom to begin.
class HeroCompoundPanel : public PanelOf<panels::HeroCompoundPanel>, public StarUpRefundScreen {
 public:
  void OnOpen(int32_t page, int64_t hero) override {
    SystemCGMessage::CG_OpenPanle(kOpenedPanelType, false);
    Keep(ScreenSlot<StarUpRefundScreen>::Fill(*this));
    funcTabCtrl->OnTabSelected = {this, &HeroCompoundPanel::OnTabSelectedFunc};
    btnTabCtrl->OnTabSelected = {this, &HeroCompoundPanel::OnTabSelected};
    heroSuperGrid->SetItemCallbackAction({this, &HeroCompoundPanel::OnClickHero});
    handBook->onHeroClick = {this, &HeroCompoundPanel::OnClickHeroHandBook};
    refund_ = nullptr;
    compounding_ = false;
    // The tab callbacks are set before this, as the first page is set up through them. Begin has
    // to come after it, because OnTabSelectedFunc clears choice_. A page other than kHandBook
    // opens the compound page.
    funcTabCtrl->SelectTab(page == kHandBook ? kHandBook : kCompound);
    const auto wanted = HeroQueries::GetHeroDataByKey(hero);
    if (wanted && BelongsHere(*wanted)) choice_.Begin(*wanted);
    Listen(EmDataType::HERO_DATA_LIST, &HeroCompoundPanel::OnReceiveHeroListChange);
    Watch(EmDataType::HERO_DATA_LIST, &HeroCompoundPanel::Redraw);
    Watch(EmDataType::HeroMaterialUpdate, &HeroCompoundPanel::Redraw);
  }
  // Only kept here, as the notice may come while the new hero is still being shown.
  // OnShowHeroClose brings it up afterwards.
  void OnStarUpRefund(const Shared<GC_Sys_Reward_Msg>& notice) override { refund_ = notice; }

  // Slot 0 gives up the whole choice, since the other slots depend on the main hero. Another slot
  // is emptied if it holds anything. If it is empty, the grid only scrolls to a fitting candidate,
  // so nothing has to be drawn again.
  void OnClickMateraialItem(int32_t slot) {
    if (compounding_) return;
    if (slot == 0) {
      choice_.Clear();
    } else if (!choice_.In(static_cast<size_t>(slot)).empty()) {
      choice_.Empty(static_cast<size_t>(slot));
    } else {
      return Toast(ScrollToFirstFit() ? "Workshop_TapFitting" : "Workshop_NoneFits");
    }
    ShowChoice();
  }
  void OnClickSureBtn() {
    if (compounding_) return;
    if (!choice_.IsComplete()) return Toast("HeroSystem_InsufficientHero");
    StartRoutine(Compound(choice_));
  }
  void OnRefuseOneKey() {
    if (!CanRaiseByHand()) return Toast("Workshop_NothingAtOnce");
    std::string stars;
    // Entries worth 3, 4 and 5 times kOneStar are told as "3/4/5".
    for (const int32_t star : MUtils::SplitToIntList(Constants().oneKeyCompoundHeroStar, ","))
      stars += Join(stars.empty() ? "" : "/", star / kOneStar);
    Toast("Workshop_ByHand", stars);
  }
  void OnClickHeroAttrBtn() {
    if (!shown_) return;
    const int32_t id = shown_->heroID;
    if (page_ == kCompound) return ShowHeroCard(id);
    ShowHeroCard(id, HeroGrowth::GetHeroMaxLevel(id), HeroGrowth::GetHeroMaxStep(id));
  }
  void OnEmHelpBtnClicked() {
    ShowHelp(page_ == kHandBook ? "Help_HeroCompoundPanel_HandBook" : "Help_HeroCompoundPanel");
  }

 private:
  // The values are also the tab indices of funcTabCtrl, so their order has to match the tabs.
  enum Page : int32_t { kCompound, kHandBook };

  void OnTabSelectedFunc(int page) {
    page_ = Page{page};
    btnTabCtrl->node().SetActive(page_ == kCompound);
    choice_.Clear();
    ShowHero(nullptr);
    if (page_ == kHandBook) return handBook->Show(0);
    btnTabCtrl->SelectTab(0);
  }
  void OnTabSelected(int camp) {
    camp_ = camp;
    // Set ahead of the Watch, so that the next Redraw starts the grid at the top. That Redraw
    // resets the flag, and later ones keep the scroll position.
    from_top_ = true;
    Watch(EmDataType::HERO_DATA_LIST, &HeroCompoundPanel::Redraw);
  }
  void OnReceiveHeroListChange() {
    // Clearing also ends a Compound routine that is waiting, since choice_ then differs from its
    // copy. During a star-up the list changes through the star-up itself, so the choice is kept
    // until the show ends.
    if (!compounding_) choice_.Clear();
  }
  void Redraw() {
    if (page_ != kCompound || compounding_) return;
    choice_.DropLost();
    SetListDataCompound();
    ShowChoice({.bResetPos = std::exchange(from_top_, false)});
  }

  // Heroes who can be compounded now come first, then material units, then the other heroes.
  void SetListDataCompound() {
    HeroList heroes = HeroQueries::GetHeroData(camp_);
    std::erase_if(heroes, [](const auto& hero) { return !BelongsHere(*hero); });
    // Negated values put the highest star, fight power and hero id first. The key comes last, to
    // give otherwise equal heroes a fixed order between redraws.
    std::ranges::sort(heroes, {}, [](const auto& hero) {
      return std::tuple(-hero->heroTmpl->star, -hero->heroServerData->fightPower, -hero->heroTmpl->heroID,
                        hero->Key());
    });
    // Built from all heroes and not just the camp on show, since a hero's materials need not
    // belong to that camp.
    const auto spendable =
        UIRedPointHeroCompoundManager::GetHeroAndMaterialList(HeroQueries::GetAllHero(), 0);
    // Returns the part that failed the test, so its begin marks the end of those who can gain a
    // star. Being stable, it keeps the sort order within both parts.
    const auto first_later =
        std::ranges::stable_partition(heroes, [&](const auto& hero) { return CanGainStar(hero, spendable); });
    candidates_.clear();
    for (auto hero = heroes.begin(); hero != first_later.begin(); ++hero) candidates_.emplace_back(**hero);
    for (const auto& unit : HeroMaterialControl::GetMaterialPackList()) {
      const HeroAndMaterialHeroData entry(*unit);
      if (entry.star <= kMostMaterialStar && (camp_ == 0 || entry.camp == camp_))
        candidates_.push_back(entry);
    }
    for (const auto& hero : first_later) candidates_.emplace_back(*hero);
    if (choice_.HasMain()) BringFittingFirst();
    const int32_t star = UIRedPointHeroCompoundManager::GetOneKeyStar();
    oneKeyCompoundBtn->SetIsEnabled(star > 0);
    oneKeyDot->SetActive(star > 0);
    oneKeyCompoundBtn->label->SetText(
        TextOf(star > kFirstCompoundStar ? "heroStarTips1" : "HeroCompoundPanel_btn01"));
  }

  // The hero who is to gain the star, and those who fit him.
  void BringFittingFirst() {
    // Chosen entries count as fitting too. This keeps the main hero in front, as it sits in slot
    // 0, where SlotFor never looks.
    std::ranges::stable_partition(candidates_, [this](const HeroAndMaterialHeroData& each) {
      return choice_.SlotOf(each.material) != CompoundChoice::kNone ||
             choice_.SlotFor(each) != CompoundChoice::kNone;
    });
  }

  void ShowChoice(GridUpdate how = {}) {
    const bool has_main = choice_.HasMain(), possible = !!choice_.formula();
    compoundUnSelectShowObj->SetActive(!has_main);
    cannotUpstarObj->SetActive(has_main && !possible);
    slotRow->SetActive(possible);
    sureBtn->SetIsEnabled(choice_.IsComplete());
    const auto slots = slotRow->GetComponentsInChildren<ChooseHeroNeedMaterialItem>(Inactive::Include);
    for (size_t slot = 0; slot < kFormulaSlots; ++slot) {
      MaterialNeed need = choice_.Need(slot);
      // The main hero is a single unit whatever needs_ holds for slot 0, so its slot is shown
      // whenever there is a formula.
      if (slot == 0) need.count = 1;
      slots[slot]->node().SetActive(possible && need.count > 0);
      if (possible && need.count > 0)
        slots[slot]->SetInfo(need, choice_.In(slot), choice_.HeroesBeside(slot));
    }
    if (possible) {
      ShowHero(ResultOf(*choice_.formula()), kPromisedAlpha);
    } else {
      const auto main = HeroQueries::GetHeroDataByKey(choice_.MainKey());
      ShowHero(main ? main->heroTmpl : nullptr);
    }

    std::vector<Shared<ItemInfo>> entries;
    entries.reserve(candidates_.size());
    for (const HeroAndMaterialHeroData& candidate : candidates_) entries.push_back(EntryOf(candidate));
    heroSuperGrid->SetInfoList(entries, heroTempObj, how);
  }
  Shared<ItemInfo> EntryOf(const HeroAndMaterialHeroData& candidate) const {
    const auto entry = MakeShared<ItemInfo>();
    entry->itemType = static_cast<int32_t>(candidate.IsHero() ? EItemType::Hero : EItemType::MaterialHero);
    entry->itemId = candidate.id;
    entry->heroKey = candidate.material.key;
    entry->count = 1;
    entry->itemLv = candidate.level;
    entry->instantTween = true;
    entry->fightsInTeam = candidate.IsHero() && CommonFormation::IsInAnyTeam(candidate.material.key);
    const size_t chosen = choice_.SlotOf(candidate.material);
    entry->isCheck = chosen != CompoundChoice::kNone;
    if (chosen == 0) entry->checkMarkSpriteName = "marks/crown";
    // A chosen candidate keeps the slot it is in; for another it is the first slot that it fits,
    // full or not. With neither, the index below becomes -1.
    const size_t slot = entry->isCheck ? chosen : choice_.SlotFor(candidate);
    entry->canBeCompoundMaterial = slot != CompoundChoice::kNone;
    entry->compoundMaterialIndex = entry->canBeCompoundMaterial ? static_cast<int32_t>(slot) : -1;
    if (!entry->canBeCompoundMaterial && choice_.HasMain()) entry->heroType = ItemInfo::HeroType::UnUse;
    return entry;
  }
  void ShowHero(Ptr<const HeroTemplateVO> row, float alpha = 1) {
    shown_ = row;
    theatre->node().SetActive(!!row);
    attributeBtn->SetActive(!!row);
    emptyStage->SetActive(!row);
    if (!row) return;
    theatre->Show(*row);
    theatre->stage->showModelCtrl->SetModelAlpha(alpha);
    promised->SetActive(alpha < 1);
  }

  void OnClickHero(UISuperGridItemCtrl& cell) {
    if (compounding_) return;
    const auto entry = cell.Data<ItemInfo>();
    // A reference into candidates_: BringFittingFirst moves the entries and SetListDataCompound
    // rebuilds them, so it must not be read after either call.
    const auto& candidate = candidates_[static_cast<size_t>(cell.nDataIndex)];
    if (!choice_.HasMain()) {
      const auto hero = candidate.IsHero() ? HeroQueries::GetHeroDataByKey(entry->heroKey) : nullptr;
      if (!hero) return Toast("Workshop_ChooseHero");
      choice_.Begin(*hero);
      DisplayModelManager::PlayHeroBornSound(hero->heroTmpl->heroID);
      BringFittingFirst();
      return ShowChoice({.bResetPos = true});
    }
    if (candidate.material.key == choice_.MainKey() && candidate.IsHero()) {
      choice_.Clear();
      // The list is rebuilt because BringFittingFirst had changed its order for the main hero that
      // is now given up.
      SetListDataCompound();
    } else if (!candidate.IsHero() && entry->heroType == ItemInfo::HeroType::UnUse) {
      // A material unit that fits nowhere is ignored without a word, while a hero that doesn't fit
      // goes on to Move and gets a reason from Offer.
      return;
    } else if (const std::string_view why = Move(candidate); !why.empty()) {
      return Toast(why);
    }
    ShowChoice();
  }
  // Takes the candidate out of its slot, or puts it into one. Returns why it can't, or nothing.
  std::string_view Move(const HeroAndMaterialHeroData& candidate) {
    // A candidate that is already in a slot must not reach Offer, which doesn't check for this and
    // could put it into a second one.
    if (choice_.SlotOf(candidate.material) == CompoundChoice::kNone) return choice_.Offer(candidate);
    choice_.Remove(candidate.material);
    return {};
  }
  // False if nobody is left who fits.
  bool ScrollToFirstFit() {
    const auto is_free = [this](const HeroAndMaterialHeroData& candidate) {
      return choice_.SlotOf(candidate.material) == CompoundChoice::kNone &&
             choice_.SlotFor(candidate) != CompoundChoice::kNone;
    };
    const auto first = std::ranges::find_if(candidates_, is_free);
    if (first == candidates_.end()) return false;
    heroSuperGrid->SelectItem(static_cast<int>(first - candidates_.begin()), {.beSelect = false});
    return true;
  }
  void OnClickHeroHandBook(const Ptr<const HeroTemplateVO>& hero) {
    const auto formula = FormulaOf(*hero);
    ShowHero(formula ? ResultOf(*formula) : hero);
    DisplayModelManager::PlayHeroBornSound(hero->heroID);
  }

  // Every question is asked once. A choice that changes meanwhile ends it: only what was confirmed is sent.
  Routine Compound(CompoundChoice order) {
    const std::vector<int64_t> spent = order.SpentHeroes();
    const auto main = HeroQueries::GetHeroDataByKey(order.MainKey());
    const bool sets_crystal = std::ranges::any_of(spent, ResonanceCrystalDataCenter::JudgeIsBaselineHero);
    std::vector<std::string_view> warnings;
    // The stronghold is looked at only if the crystal warning doesn't apply. The plain question at
    // the end is added only if nothing else warns but some of the spent heroes fight somewhere.
    if (sets_crystal) {
      warnings.push_back("crystalTips22");
    } else if (CrossAllianceDataCenter::IsLostStronghold({{1, spent}}, false)) {
      warnings.push_back("crossAlliance101");
    }
    if (order.SpendsHeroAbove(main->heroServerData->lv)) warnings.push_back("HeroSystem_HigherLv");
    if (warnings.empty() && !TellWhoFights(spent).empty()) warnings.push_back("Heroes_SpendAnyway");
    for (const std::string_view warning : warnings) {
      const bool is_first = warning == warnings.front();
      // Only the first question also tells who fights. If a crystal hero and one of a higher level
      // than the main hero are spent, two questions follow, and the one about the crystal carries
      // that text.
      const auto asking = Ask(is_first ? TellWhoFights(spent, TextOf(warning)) : TextOf(warning));
      const bool agreed = co_await asking;
      // A change of the hero list can clear choice_ during the wait, and then the player's consent
      // no longer counts.
      if (!agreed || choice_ != order) co_return;
    }
    const auto previewing = Send<GC_Preview_HeroDetail_Msg>(HeronewCGMessage::CG_Preview_HeroDetail,
                                                            kCompoundPreview, order.MainKey());
    const auto preview = co_await previewing;
    if (!preview || !preview->showHeroDetailedList || choice_ != order) co_return;
    const std::string_view rare = order.RareHeroName();
    // Runs at some later time from the opened panel, so the conditions are checked again: the same
    // choice, no hero that has to stay, and no star-up already under way, as after a second
    // confirmation.
    const Callback<> confirmed(&Scope(), [this, order] {
      if (choice_ != order) return Toast("Workshop_Changed");
      if (const std::string_view why = WhyHeroesStay(order.SpentHeroes()); !why.empty()) return Toast(why);
      if (!compounding_) StartRoutine(SendCompoundMsg(order));
    });
    Open(panels::HeroCompoundShowPanel, main, preview->showHeroDetailedList, rare.empty() ? "" : TextOf(rare),
         MakeShared<CallbackArgument>(confirmed), HeroFates::TellEndingFates(spent));
  }
  // Null if the list is empty, its first entry has no second record, or the hero has no template
  // row. Thus the caller can use the template of a non-null result without a check.
  static Bean NewHeroOf(const GC_Hero_Up_Star_Msg& answer) {
    if (answer.heroNewOldBeanList->empty()) return nullptr;
    const auto& records = *answer.heroNewOldBeanList->front()->heroDetailedList;
    return records.size() > 1 && StaticDataCenter::GetHeroTemplate(records[1]->heroId) ? records[1] : nullptr;
  }
  Routine SendCompoundMsg(CompoundChoice order) {
    // Has to be read before the request, as afterwards the new hero may already count as owned.
    const bool known = RoleDataCenter::CheckHeroIsOwend(order.formula()->heroID);
    // Set before sending, so that list changes coming with the answer neither clear the choice nor
    // redraw the screen.
    compounding_ = true;
    const auto sending = Send<GC_Hero_Up_Star_Msg>(HeronewCGMessage::CG_Hero_Up_Star, kCompoundKind,
                                                   std::vector{order.MakeRequest()});
    const auto answer = co_await sending;
    const Bean gained = answer ? NewHeroOf(*answer.answer) : nullptr;
    if (!gained) {
      // Reset before Redraw, which would otherwise return at once. An answer without a usable hero
      // clears the choice; if no answer came, the choice stays, so that the player can try again.
      compounding_ = false;
      if (answer) choice_.Clear();
      co_return Redraw();
    }
    LogInfo("New Hero Source: ", gained->sourceId);
    {
      // Held up to the closing brace, that is for the two seconds of the effect, and given back
      // before the new hero is presented.
      const BlockToken block = BlockTouches();
      compoundEffect->Play();
      StartRoutine(ShowFully());
      co_await RealSeconds(2);
      compoundEffect->Stop();
    }
    // Both ways of presenting the hero get this callback, since after a success only
    // OnShowHeroClose resets compounding_.
    const Callback<> closed(&Scope(), [this] { OnShowHeroClose(); });
    if (!known && StaticDataCenter::GetHeroTemplate(gained->heroId)->showBirthAction == 1)
      co_return HeroReveal::OnHeroGainedInBattle(gained, closed);
    ShowCompounded(*answer.answer, closed);
  }
  Routine ShowFully() {
    promised->SetActive(false);
    constexpr int kFrames = 30;
    for (int frame = 1; frame <= kFrames; ++frame) {
      // Rises from about 0.52 in the first frame through 0.75 in the 15th to exactly 1 in the
      // 30th.
      theatre->stage->showModelCtrl->SetModelAlpha(0.5f + 0.5f * static_cast<float>(frame) / kFrames);
      co_await EndOfFrame();
    }
  }
  void OnShowHeroClose() {
    // Has to come before Redraw, which catches up here on the list changes skipped during the
    // show. The exchange empties refund_, so that a notice is shown only once.
    compounding_ = false;
    ShowRefund(std::exchange(refund_, nullptr));
    choice_.Clear();
    Redraw();
  }

  Field<UITabCtrl> funcTabCtrl{"funcTabCtrl"};
  Field<UITabCtrl> btnTabCtrl{"btnTabCtrl"};
  Field<HeroTheatre> theatre{"theatre"};
  Field<Node> emptyStage{"emptyStage"};
  Field<Node> attributeBtn{"attributeBtn"}, promised{"promised"};
  Field<UISuperGrid> heroSuperGrid{"heroSuperGrid"};
  Field<UIChooseHeroItem> heroTempObj{"heroTempObj"};
  Field<Node> slotRow{"slotRow"};
  Field<Node> compoundUnSelectShowObj{"compoundUnSelectShowObj"};
  Field<Node> cannotUpstarObj{"cannotUpstarObj"};
  Field<UIButton3> sureBtn{"sureBtn"};
  Field<UIButton3> oneKeyCompoundBtn{"oneKeyCompoundBtn"};
  Field<Node> oneKeyDot{"oneKeyDot"};
  Field<UIParticleEffect> compoundEffect{"compoundEffect"};
  Field<HeroHandBook> handBook{"handBook"};

  Page page_ = kCompound;
  int32_t camp_ = 0;
  bool from_top_ = false;
  // OnClickHero finds a candidate by its position in the grid, so after any change of this list
  // ShowChoice has to hand it to the grid again.
  std::vector<HeroAndMaterialHeroData> candidates_;  // as the grid lists them
  CompoundChoice choice_;
  Ptr<const HeroTemplateVO> shown_;
  bool compounding_ = false;  // from the request to the end of its show
  Shared<GC_Sys_Reward_Msg> refund_;
};
const PanelClass<HeroCompoundPanel, &HeroCompoundPanel::OnClickMateraialItem,
                 &HeroCompoundPanel::OnClickSureBtn, &HeroCompoundPanel::OnRefuseOneKey,
                 &HeroCompoundPanel::OnClickHeroAttrBtn, &HeroCompoundPanel::OnEmHelpBtnClicked>
    kCompoundPanel(panels::HeroCompoundPanel);
const PanelSample kCompoundSample(panels::HeroCompoundPanel, {.player = "veteran"});

}  // namespace
}  // namespace game::heroes
