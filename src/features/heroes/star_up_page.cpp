/*
 * Raises a hero's star by using up other heroes and items. SetData picks the formula for the next
 * star and draws the preview and the material slots; a tap on a slot opens a chooser whose answer
 * goes into chosen_ and back through SetData. The upgrade button checks the conditions, asks the
 * player if something valuable would be lost, and then builds a request that is sent after a short
 * effect. When the star has risen, a show opens, and closing it brings up the refund. Most helpers
 * read hero_ and formula_ unchecked, so their callers have to make sure that both are set.
 */
#include "features/heroes/star_up_page.h"

#include <algorithm>

#include "data/cross_alliance/cross_alliance_data_center.h"
#include "data/formation/lineup_guards.h"
#include "data/heroes/hero_dots.h"
#include "data/heroes/hero_growth.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_uses.h"
#include "data/items/reward_popup.h"
#include "data/open_panels.h"
#include "data/resonance/resonance_crystal.h"
#include "engine/base/callback_argument.h"
#include "engine/scene/component_class.h"
#include "engine/scene/palette.h"
#include "panels/ChooseHeroNeedMaterialItemPanel.h"
#include "panels/HeightStarModelShowPanel.h"
#include "panels/HeroCompoundPanel.h"
#include "shell/ask.h"
#include "shell/tokens.h"
#include "widgets/parts/show_text.h"
#include "widgets/stage/display_model_manager.h"

namespace game::heroes {

using StarUpPage = HeroInfoPanelUpgradePage;
static const ComponentClass<StarUpPage, &StarUpPage::OnClickMateraialItem, &StarUpPage::OnUpgradeBtnClicked,
                            &StarUpPage::OnWorkshopClick>
    kStarUpPageClass;

void StarUpPage::SetData(const Shared<HeroData>& hero) {
  const auto formula = HeroGrowth::GetUpstarFormulaTempData(hero->heroTmpl->nextStar);
  // A choice fits only the hero and formula it was made for, so a change of either empties the
  // slots. On a plain refresh it stays.
  if (hero != hero_ || formula != formula_) chosen_ = {};
  // Something chosen earlier may have become unusable since, so each refresh sorts it out before
  // the slots are drawn.
  for (Materials& slot : chosen_)
    std::erase_if(slot, [](const Material& material) { return !material.MayBeUsedUp(); });
  hero_ = hero;
  formula_ = formula;
  ShowPreview();
  // Without a formula, or below the star at which this page begins, the page shows only a preview
  // and ShowMaterials isn't called, because it needs the formula.
  const bool possible = formula_ && hero->heroTmpl->star >= Constants().upStar_SheetOutLook_Start;
  needMaterialObj->SetActive(possible);
  rehearsal->SetActive(!possible);
  if (possible) ShowMaterials();
}

// With hero_ gone, the next SetData counts as a change and empties the slots, and an open chooser
// can no longer put its answer in.
void StarUpPage::Reset() {
  hero_ = nullptr;
  refund_ = nullptr;
}

void StarUpPage::OnDisable() {
  // Ends a question that is still waiting or a request that is still in its pause. The effect is
  // stopped by hand because the routine no longer gets to do it.
  StopRoutines();
  upStarEffect->Stop();
  chosen_ = {};
}

// The first need of a formula is the hero himself, so slot 0 of the page is entry 1.
MaterialNeed StarUpPage::NeedOf(size_t slot) const { return NeedsOf(*formula_)[slot + 1]; }

bool StarUpPage::IsFilled() const {
  for (size_t slot = 0; slot < kSlots; ++slot) {
    // A slot that needs nothing counts as filled while it is empty.
    if (std::ssize(chosen_[slot]) < NeedOf(slot).count) return false;
  }
  return true;
}

// Lists what a slot may not offer: the hero himself and the choices of the other slots. Its own
// choice is left out, so that the chooser can still show it.
Materials StarUpPage::TakenBeside(size_t slot) const {
  Materials taken = {{hero_->Key()}};
  for (const Materials& other : chosen_) {
    // Compares addresses and not contents, since two slots may hold equal lists.
    if (&other != &chosen_[slot]) taken.insert(taken.end(), other.begin(), other.end());
  }
  return taken;
}

std::vector<Amount> StarUpPage::ItemCosts() const {
  std::vector<Amount> costs;
  for (const Reward item : formula_->materials()) {
    if (item.kind != 0) costs.emplace_back(item);
  }
  return costs;
}

void StarUpPage::ShowPreview() {
  const HeroTemplateVO& row = *hero_->heroTmpl;
  // A hero below the starting star is previewed from there: with star 3 and a start of 5, the page
  // shows the step from 5 to the next.
  const int32_t start = Constants().upStar_SheetOutLook_Start, base = std::max(row.star, start);
  const bool at_top = row.star == Constants().upStar_SheetOutLook_maxStar;
  // At the top the target equals the present star, which also hides the next one below.
  const int32_t target = at_top ? row.star : HeroGrowth::GetHeroNextStar(base);
  starsNow->SetStar(base);
  nextStarObj->SetActive(target > base);
  starsNext->SetStar(target);
  const auto limit = heroLimitTemplateVODataCenter::GetTemplateVO(target, false);
  part::ShowText(levelGradeLbl, {limit ? TextOf("newStar1", limit->levelLimit) : ""});
  at_top ? unlock->node().SetActive(false) : unlock->Show(row, target);
  part::ShowText(starTips, {at_top             ? TextOf("Heroes_TopStar")
                            : row.star < start ? TextOf("Heroes_StarUpFrom", start / kOneStar)
                                               : ""});
  workshopBtn->SetActive(row.star < start);
  workshopDot->SetActive(HeroDots::DotsOf(hero_).star);
  // A needStar1 of 0 means that the formula asks for no company of other heroes.
  const bool needs_company = formula_ && formula_->needStar1 != 0;
  upgradeMaskCondition->SetShown(needs_company);
  if (!needs_company) return;
  upgradeMaskCondition->SetText(TextOf("newStar6", formula_->needStar1 / kOneStar,
                                       HeroGrowth::CompanyFor(*formula_), formula_->needNum1));
  upgradeMaskCondition->SetColor(HeroGrowth::HasCompanyFor(*formula_) ? palette::kGain : palette::kLack);
}

void StarUpPage::ShowMaterials() {
  const auto cells = materialItemGrid->GetComponentsInChildren<ChooseHeroNeedMaterialItem>(Inactive::Include);
  for (size_t slot = 0; slot < kSlots; ++slot) {
    const MaterialNeed need = NeedOf(slot);
    cells[slot]->node().SetActive(need.count > 0);
    if (need.count > 0) cells[slot]->SetInfo(need, chosen_[slot], HeroKeysOf(TakenBeside(slot)));
  }
  const std::vector<Amount> costs = ItemCosts();
  const auto prices = costObj->GetComponentsInChildren<PriceCtrl>(Inactive::Include);
  // The layout may have more price cells than there are costs, and the rest are hidden.
  for (size_t i = 0; i < prices.size(); ++i) {
    prices[i]->node().SetActive(i < costs.size());
    if (i < costs.size()) prices[i]->Show(costs[i]);
  }
  materialHint->SetText(TextOf(hero_->IsTrial() ? "heroTryOut31" : "Heroes_ChooseMaterials"));
  materialItemGrid->SetActive(!hero_->IsTrial());
  upStarBtnObj->SetIsEnabled(!hero_->IsTrial() && IsFilled());
}

void StarUpPage::OnClickMateraialItem(int32_t slot) {
  const auto data = MakeShared<SelectHeroMaterialData>();
  data->need = NeedOf(slot);
  data->chosen = chosen_[slot];
  data->highest_first = slot == 0;
  data->excluded = TakenBeside(static_cast<size_t>(slot));
  // The page may be gone, reset or on another formula by the time the chooser answers, and then
  // the answer is dropped. Otherwise SetData checks the new choice and redraws the slots with it.
  data->confirmed = [page = Ref<StarUpPage>(this), formula = formula_, slot](const Materials& chosen) {
    if (!page || !page->hero_ || page->formula_ != formula) return;
    page->chosen_[slot] = chosen;
    page->SetData(page->hero_);
  };
  Open(panels::ChooseHeroNeedMaterialItemPanel, data);
}

// The conditions that end in a plain refusal come first, so the player isn't asked about an
// upgrade that can't happen. Rare heroes take precedence over the other warnings, as only one
// question is put.
void StarUpPage::OnUpgradeBtnClicked() {
  if (!formula_ || RefusesTrial(*hero_)) return;
  if (!HeroGrowth::HasCompanyFor(*formula_)) return Toast("newStar4");
  if (!IsFilled()) return Toast("HeroSystem_Material_not_enought");
  if (const std::string_view why = WhyHeroesStay(ChosenHeroes()); !why.empty()) return Toast(why);
  const std::string names = RareHeroNames();
  if (names.empty() && !CheckCosts(ItemCosts())) return;
  const std::string_view warning = Warning();
  const std::string question = !names.empty() ? TextOf("HeroCompoundPanel_tips", names) : TextOf(warning);
  StartRoutine(ConfirmOnceAgreed(question.empty() ? "" : TellLosses(ChosenHeroes(), question)));
}

Routine StarUpPage::ConfirmOnceAgreed(std::string question) {
  if (!question.empty()) {
    // The choice can change while the question is open. Comparing it with this copy makes the
    // consent hold only for the materials that were asked about.
    const auto asked = chosen_;
    const auto asking = Ask(question);
    const bool agreed = co_await asking;
    if (!agreed || chosen_ != asked) co_return;
  }
  Confirm();
}

void StarUpPage::OnWorkshopClick() { Open(panels::HeroCompoundPanel, 0, hero_->Key()); }

// The chosen heroes whom the table marks as too rare to be used up unasked. Only slots that any hero could
// fill count.
std::string StarUpPage::RareHeroNames() const {
  std::string names;
  for (size_t slot = 0; slot < kSlots; ++slot) {
    // A heroId of 0 leaves the slot open to any hero. Where the formula names one, the player has
    // no other choice to make.
    if (NeedOf(slot).heroId != 0) continue;
    for (const int64_t key : HeroKeysOf(chosen_[slot])) {
      const HeroTemplateVO& row = *HeroQueries::GetHeroDataByKey(key)->heroTmpl;
      if (row.heroQualityLv == 1) names += TextOf(row.nameType) + " ";
    }
  }
  return names;
}

// Gives the key of the first reason that applies, so the order of the tests is their order of
// weight. The keys are literals, which keeps the returned view valid.
std::string_view StarUpPage::Warning() const {
  std::map<int32_t, std::vector<int64_t>> keys;  // by slot
  for (int32_t number = 0; const Materials& slot : chosen_) {
    const std::vector<int64_t> heroes = HeroKeysOf(slot);
    if (std::ranges::any_of(heroes, ResonanceCrystalDataCenter::JudgeIsBaselineHero)) return "crystalTips22";
    keys[number++] = heroes;
  }
  if (CrossAllianceDataCenter::IsLostStronghold(keys, /*removeMainMat=*/false)) return "crossAlliance101";
  // Warns if a chosen hero has a higher level than the one who gains the star, such as a level 80
  // hero spent on one of level 60.
  const bool spends_higher = std::ranges::any_of(keys, [this](const auto& slot) {
    return std::ranges::any_of(slot.second, [this](int64_t key) {
      return HeroQueries::GetHeroDataByKey(key)->heroServerData->lv > hero_->heroServerData->lv;
    });
  });
  if (spends_higher) return "HeroSystem_HigherLv";
  return TellLosses(ChosenHeroes()).empty() ? "" : "Heroes_SpendAnyway";
}

std::vector<int64_t> StarUpPage::ChosenHeroes() const {
  std::vector<int64_t> keys;
  for (const Materials& slot : chosen_) std::ranges::copy(HeroKeysOf(slot), std::back_inserter(keys));
  return keys;
}

// The request is made now: the choice may change while the effect plays.
void StarUpPage::Confirm() {
  // Checked again because the page may have been reset or closed while the question was open.
  if (!hero_ || !formula_ || !Running()) return;
  const auto request = MakeShared<HeroUpStarBean>();
  request->id = formula_->ID;
  request->material1Keys->push_back(hero_->Key());
  // The hero fills the first list, and slots 0 to 2 fill the second to fourth, the same shift by
  // one as in NeedOf.
  const std::array lists = {request->material2Keys, request->material3Keys, request->material4Keys};
  for (size_t slot = 0; slot < kSlots; ++slot) {
    for (const Material& material : chosen_[slot]) lists[slot]->push_back(material.SentAs());
  }
  StartRoutine(SendStarUp(request));
}

// The routine holds its own share of the request, which has to last through the pause. Touches
// stay blocked until the routine ends, so a second press can't start another one meanwhile.
Routine StarUpPage::SendStarUp(Shared<HeroUpStarBean> request) {
  const BlockToken block = BlockTouches();
  upStarEffect->Play();
  co_await Seconds(1);
  upStarEffect->Stop();
  HeronewCGMessage::CG_Hero_Up_Star(request->id, std::vector{request}, true);
}

void StarUpPage::OnHeroStarUped(const Bean& before, const Bean& after) {
  if (const auto stage = DisplayModelManager::instance()) stage->PlayLevelUpEffect();
  Open(panels::HeightStarModelShowPanel, before, after,
       MakeShared<CallbackArgument>(Callback<>(this, &StarUpPage::OnShowHeroClose)));
}

// Empties refund_ before showing it, so the same refund can't appear twice.
void StarUpPage::OnShowHeroClose() { ShowRefund(std::exchange(refund_, nullptr)); }

}  // namespace game::heroes
