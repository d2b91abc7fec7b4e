/*
 * Takes the player from the event's main panel through the choice of a hero, the signing and the
 * comparison to the exchange, and shows the refund at the end. From the chooser on, the key of the
 * chosen hero is handed from panel to panel, while facts about the lent hero are read from the
 * shared Contract data. That data has to be there before the signing panels can draw him. The two
 * server requests that change panels run as routines, each with a flag that holds off a second
 * click.
 */
#include <algorithm>

#include "core/lifetime.h"
#include "data/dots/dots.h"
#include "data/heroes/hero_contract.h"
#include "data/heroes/hero_growth.h"
#include "data/heroes/hero_order.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_reveal.h"
#include "data/items/item_helpers.h"
#include "data/items/rewards.h"
#include "data/open_panels.h"
#include "data_types/HERO_DATA_LIST.h"
#include "data_types/HeroContractUpdateMainInfo.h"
#include "engine/ui/progress_bar.h"
#include "enums/activities.h"
#include "enums/items.h"
#include "enums/red_points.h"
#include "features/activities/public/activity_view.h"
#include "features/city/public/timed_event.h"
#include "features/heroes/growth_lines.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/HeroContractChoosePanel.h"
#include "panels/HeroContractMainPanel.h"
#include "panels/HeroContractSignEndingPanel.h"
#include "panels/HeroContractSignPanel.h"
#include "panels/HeroContractSignPopupPanel.h"
#include "protocol/heronew.h"
#include "protocol/send.h"
#include "protocol/shown_skin.h"
#include "shell/format_time.h"
#include "shell/tokens.h"
#include "tables/rows/hero_events.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/tabs.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/choose_hero_item.h"
#include "widgets/heroes/skill_show_item.h"
#include "widgets/items/award_grid.h"
#include "widgets/meters.h"
#include "widgets/pictures/texture_ctrl.h"
#include "widgets/stage/stand_figure.h"
#include "widgets/texts/count_down_timer.h"

// The event that lends the player a hero, and lets one of his own take its place under a contract.
namespace game::heroes {
namespace {

using Contract = HeroContractDataCenter;

// Null when the lent hero has no presentation row, so both the picture and the main panel test the
// result before they read it.
Ptr<const heroTryOutTemplateVO> Presentation() {
  return heroTryOutTemplateVODataCenter::GetTemplateVO(Contract::TrialHeroCodeIdModel(), false);
}

// False if there is no such hero.
bool ShowCard(HeroPortraitCtrl& card, int32_t hero_id, int32_t skin_id, int32_t level) {
  const auto row = HeroTemplateVODataCenter::GetTemplateVO(hero_id, false);
  // An id without a row hides the card instead of leaving the previous hero on it. The main panel
  // uses the returned value to tell whether a target is chosen.
  card.node().SetActive(!!row);
  if (row) {
    card.SetPortrait(row->heroID, MUtils::GetIcon(row->heroID, skin_id, row->piture), row->campType,
                     row->star, level);
  }
  return !!row;
}

// The picture of the lent hero, which its row moves from the place that the layout gives it.
class ContractPicture : public Component {
 public:
  void Show(bool on_main_screen) {
    const auto row = Presentation();
    node().SetActive(!!row);
    if (!row) return;
    Node& figure = heroTex->node();
    // The layout's place is remembered on the first showing only, because the figure is moved
    // below. With a home of 100 and an offset of 20 the figure stands at 120 however often it is
    // shown; reading the position anew would give 140 the second time.
    if (!home_) home_ = figure.Position();
    // The row holds two sets of offsets and scale: one for the main panel, the other for the
    // signing and ending panels.
    const double left = on_main_screen ? row->distanceLeft : row->distanceLeft2;
    const double top = on_main_screen ? row->distanceTop : row->distanceTop2;
    const auto gain = static_cast<float>(on_main_screen ? row->gain : row->gain2);
    heroTex->SetTexture(row->heroTex);
    figure.SetPosition(*home_ + Vec3{static_cast<float>(left), static_cast<float>(top), 0});
    figure.SetScale({gain, gain, gain});
  }

 private:
  Field<UITextureCtrl> heroTex{"heroTex"};
  std::optional<Vec3> home_;
};
const ComponentClass<ContractPicture> kPictureClass;

// The lent hero, with what he can do, and the player's own hero who is to take his place.
class UIHeroContractMainPanel : public PanelOf<panels::HeroContractMainPanel> {
 public:
  void OnOpen() override {
    AskWith(&UIHeroContractMainPanel::Ask);
    // Redraw hangs on the main info, so an update of it redraws the whole panel, including the
    // button and the timers.
    Watch(EmDataType::HeroContractUpdateMainInfo, &UIHeroContractMainPanel::Redraw);
  }
  void OnClickContractBtn() {
    if (Contract::TrialState() < 1) Open(panels::HeroContractChoosePanel);
  }

 private:
  void Ask() { HeronewCGMessage::CG_Hero_Trial_Info(true); }
  void Redraw() {
    const auto hero = HeroTemplateVODataCenter::GetTemplateVO(Contract::TrialHeroCodeId(), false);
    ShowCard(*contractHero, Contract::TrialHeroCodeId(), Contract::TrialHeroSkinCode(),
             Contract::TrialHeroLv());
    const bool chosen = ShowCard(*targetHero, Contract::TargetHeroCodeId(), Contract::TargetHeroSkinCode(),
                                 Contract::TargetHeroLv());
    // The placeholder needs a known lent hero as well as a missing target, so it stays hidden
    // while nothing is known yet.
    noTarget->SetActive(hero && !chosen);
    heroName->SetText(hero ? TextOf(hero->nameType) : "");
    ShowPresentation();
    contractBtn->node().SetActive(!!hero);  // until the answer is here nobody knows what to say
    // State 0 gives an enabled button that offers the contract; any other state disables it and
    // shows it as signed.
    contractBtn->SetIsEnabled(Contract::TrialState() == 0);
    contractBtn->label->SetText(TextOf(Contract::TrialState() == 0 ? "Contract_Make" : "Contract_Signed"));
    // Leaving here keeps a zero countdown from being started and from being taken for the end of
    // the event.
    if (Contract::ActivityCountdown() == 0) return;  // the answer is on its way
    contractTime->ShowAs("heroTryOut10");
    contractTime->StartCountDown(Contract::TrialHeroCountdown());
    activityTime->ShowAs("heroTryOut12");
    // The three panels of the contract's later steps go along with the timer, since they belong to
    // the same event and may be open above this one.
    activities::CloseAtEnd(
        *activityTime, Contract::ActivityCountdown(),
        {panels::HeroContractChoosePanel, panels::HeroContractSignPanel, panels::HeroContractSignPopupPanel});
  }
  void ShowPresentation() {
    const auto row = Presentation();
    picture->Show(true);
    ratings->SetActive(!!row);
    skillCells->node().SetActive(!!row);
    heroText->SetText(row ? TextOf(row->heroWord) : "");
    if (!row) return;
    // Inactive bars are counted too, so that a value keeps its bar whether or not the bar is
    // visible.
    const auto bars = ratings->GetComponentsInChildren<UIProgressBar>(Inactive::Include);
    const auto values = row->parameters();
    // The shorter of the two lists sets the limit, so spare bars or spare values do no harm. A
    // value of 85 fills its bar to 0.85; the cast to float comes first, as a whole-number division
    // would give 0.
    for (size_t i = 0; i < bars.size() && i < values.size(); ++i)
      bars[i]->SetValue(static_cast<float>(values[i]) / 100);
    // The skills are shown at the highest level the hero can reach, not at his present one.
    skillCells->Show(row->heroskill, HeroGrowth::GetHeroMaxLevel(row->heroskill));
  }

  Field<ContractPicture> picture{"picture"};
  Field<UILabel> heroName{"heroName"};
  Field<UILabel> heroText{"heroText"};
  Field<Node> ratings{"ratings"};
  Field<HeroSkillCells> skillCells{"skillCells"};
  Field<HeroPortraitCtrl> contractHero{"contractHero"};
  Field<HeroPortraitCtrl> targetHero{"targetHero"};
  Field<Node> noTarget{"noTarget"};
  Field<UICountDownTimer> contractTime{"contractTime"};
  Field<UICountDownTimer> activityTime{"activityTime"};
  Field<UIButton3> contractBtn{"contractBtn"};
};
const PanelClass<UIHeroContractMainPanel, &UIHeroContractMainPanel::OnClickContractBtn> kContractPanel(
    panels::HeroContractMainPanel);
const PanelSample kContractSample(panels::HeroContractMainPanel, {.player = "host"});

// Kept outside the panel, so the chosen tab is still selected when the panel is opened again
// within the same login.
PerLogin<int32_t> chosen_camp;  // 0: all

// The player's heroes of enough stars for a contract.
class UIHeroContractChoosePanel : public PanelOf<panels::HeroContractChoosePanel> {
 public:
  void OnOpen() override {
    // Both callbacks are set before SelectTab, so that a selection it reports finds its handler
    // and fills the grid.
    tab->OnTabSelected = {this, &UIHeroContractChoosePanel::OnClickTab};
    heroGrid->SetItemCallbackAction({this, &UIHeroContractChoosePanel::OnClickHeroItem});
    tab->SelectTab(*chosen_camp);
    Watch(EmDataType::HERO_DATA_LIST, &UIHeroContractChoosePanel::ShowHeroes);
  }

 private:
  void OnClickTab(int camp) {
    *chosen_camp = camp;
    // ShowHeroes filters by the camp stored just above, so the order matters. The grid returns to
    // its start only here; an update of the hero list refills it without that jump.
    ShowHeroes();
    heroGrid->ResetPosition();
  }
  void ShowHeroes() {
    std::vector<Shared<ItemInfo>> entries;
    for (const auto& hero : MUtils::SortHeroList(HeroQueries::GetHeroData(*chosen_camp))) {
      // The limit is compared with stars, despite its name, and is inclusive: at a limit of 5, a
      // hero of 5 stars stays and one of 4 is left out.
      if (hero->heroTmpl->star < Constants().heroLevelStandard) continue;
      // The vector and this local share one object, so the key and the level set below reach the
      // grid's entry as well.
      const auto entry =
          entries.emplace_back(MUtils::MakeItemInfo(hero->Key(), EItemType::Hero, hero->heroTmpl->heroID));
      entry->heroKey = hero->Key();
      entry->itemLv = hero->heroServerData->lv;
    }
    heroGrid->SetInfoList(entries, heroItemObj);
  }
  void OnClickHeroItem(UISuperGridItemCtrl& cell) {
    // The cell holds only a key, and the hero is looked up afresh, as he may have gone since the
    // grid was filled.
    const auto hero = HeroQueries::GetHeroDataByKey(cell.Data<ItemInfo>()->heroKey);
    if (!hero) return;
    const HeroAttributeBean& record = *hero->heroServerData;
    // The order must match OnOpen of the signing panel: hero, stars, level, key, skin.
    Open(panels::HeroContractSignPanel, record.heroId, hero->heroTmpl->star, record.lv, record.key,
         ShownSkin(record));
  }

  Field<UITabCtrl> tab{"tab"};
  Field<UISuperGrid> heroGrid{"heroGrid"};
  Field<UIChooseHeroItem> heroItemObj{"heroItemObj"};
};
const PanelClass<UIHeroContractChoosePanel> kChooserPanel(panels::HeroContractChoosePanel);
const PanelSample kChooserSample(panels::HeroContractChoosePanel, {.player = "host"});

// The two heroes and the terms.
class UIHeroContractSignPanel : public PanelOf<panels::HeroContractSignPanel> {
 public:
  void OnOpen(int32_t hero, int32_t /*star*/, int32_t level, int64_t key, int32_t skin) override {
    key_ = key;
    // Cleared on each opening, so a flag left from an earlier signing cannot block the button.
    signing_ = false;
    // The lent hero appears with skin 0 at level 1, while the player's hero keeps the skin and
    // level that were handed in.
    ShowCard(*contractHero, Contract::TrialHeroCodeId(), 0, 1);
    ShowCard(*targetHero, hero, skin, level);
    picture->Show(false);
    contantTex->SetText(Join(TextOf("heroTryOut15"), "\n\n", TextOf("heroTryOut16"), "\n\n",
                             TextOf("heroTryOut17"), "\n\n", TextOf("heroTryOut18")));
  }
  void OnClickContractBtn() {
    // The exchange tests and sets the flag in one step: the first click finds false and starts the
    // routine, later ones find true and do nothing until Sign clears it.
    if (!std::exchange(signing_, true)) StartRoutine(Sign(key_));
  }

 private:
  // The key is taken by value, so a routine that is under way keeps the hero it was started for
  // even if OnOpen changes key_.
  Routine Sign(int64_t key) {
    {
      // The inner braces bound the life of the token: touches are blocked for the 1.5 seconds of
      // the effect and released before the request goes out. From then on signing_ alone holds off
      // a second click.
      const BlockToken block = BlockTouches();
      effect->Play();
      co_await RealSeconds(1.5);
      effect->Stop();
    }
    const auto asking = Send<GC_Compare_Hero_Trial_Msg>(HeronewCGMessage::CG_Compare_Hero_Trial, key);
    const auto comparison = co_await asking;
    // Cleared before the reply is tested, so that a failed request leaves the button usable.
    signing_ = false;
    // The reply is only tested here; the popup takes the resulting hero from
    // Contract::HeroUnderContract().
    if (comparison) Open(panels::HeroContractSignPopupPanel, key);
  }

  Field<HeroPortraitCtrl> contractHero{"contractHero"};
  Field<HeroPortraitCtrl> targetHero{"targetHero"};
  Field<ContractPicture> picture{"picture"};
  Field<UILabel> contantTex{"contantTex"};
  Field<UIParticleEffect> effect{"effect"};
  int64_t key_ = 0;
  bool signing_ = false;
};
const PanelClass<UIHeroContractSignPanel, &UIHeroContractSignPanel::OnClickContractBtn> kSignPanel(
    panels::HeroContractSignPanel);
// The main info is requested before the panel opens, because OnOpen reads the lent hero from
// Contract.
const PanelSample kSignSample(
    panels::HeroContractSignPanel,
    {.player = "host",
     .before = [] { HeronewCGMessage::CG_Hero_Trial_Info(true); },
     .args =
         [] {
           const auto hero = SampleHero();
           return Args{hero->heroTmpl->heroID, hero->heroTmpl->star, 40, hero->Key(), 0};
         }});

// What the contract makes of the lent hero.
class UIHeroContractSignPopupPanel : public PanelOf<panels::HeroContractSignPopupPanel> {
 public:
  void OnOpen(int64_t hero) override {
    key_ = hero;
    fetching_ = false;
    const auto row = HeroTemplateVODataCenter::GetTemplateVO(Contract::TrialHeroCodeId(), false);
    const Bean after = Contract::HeroUnderContract();
    // Both the lent hero's row and the hero under contract are needed; if either is missing,
    // nothing is drawn.
    if (!row || !after) return;
    StandHero(*guest, after->heroId);
    ShowCard(*contractHero_left, row->heroID, 0, 1);
    ShowCard(*contractHero_right, after->heroId, 0, after->lv);
    // The left column is built from the lent hero's own row, starting with level 1, and the right
    // one from the hero after the contract. The six values go by position, so their order carries
    // their meaning.
    attributes->Show({1, Contract::TrialHeroOrgianlFight(), row->KXattack, row->attack, row->hp, row->armor},
                     GrowthOf(*after));
  }
  void OnClickContractBtn() {
    if (!std::exchange(fetching_, true)) StartRoutine(Fetch());
  }

 private:
  Routine Fetch() {
    const auto asking = Send<GC_Fetch_Hero_Trial_Msg>(HeronewCGMessage::CG_Fetch_Hero_Trial, key_);
    const auto fetched = co_await asking;
    // As in signing, the flag falls before the result is checked, so a failure can be tried again.
    fetching_ = false;
    // A reply without a hero counts as a failure: the dot stays and the panels remain open.
    if (!fetched || !fetched->heroAttributeBean) co_return;
    SetDot(EmRedPointType::HERO_TRIAL, 0);
    HeroReveal::OnHeroGainedInBattle(fetched->heroAttributeBean, {});
    // The earlier steps close along with this one, since the hero they were opened for has now
    // been used. The main panel is left open.
    CloseLocalPanel(panels::HeroContractChoosePanel);
    CloseLocalPanel(panels::HeroContractSignPanel);
    ClosePanel();
  }

  Field<UIModel> guest{"guest"};
  Field<HeroPortraitCtrl> contractHero_left{"contractHero_left"};
  Field<HeroPortraitCtrl> contractHero_right{"contractHero_right"};
  Field<GrowthLines> attributes{"attributes"};
  int64_t key_ = 0;
  bool fetching_ = false;
};
const PanelClass<UIHeroContractSignPopupPanel, &UIHeroContractSignPopupPanel::OnClickContractBtn> kPopupPanel(
    panels::HeroContractSignPopupPanel);
// Two requests prepare the sample in the order of real use: the main info, then the comparison for
// the same hero whose key is passed to OnOpen.
const PanelSample kPopupSample(panels::HeroContractSignPopupPanel,
                               {.player = "host",
                                .before =
                                    [] {
                                      HeronewCGMessage::CG_Hero_Trial_Info(true);
                                      HeronewCGMessage::CG_Compare_Hero_Trial(SampleHero()->Key(), true);
                                    },
                                .args = [] { return Args{SampleHero()->Key()}; }});

// What comes back when the event is over. It is shown once.
class UIHeroContractSignEndingPanel : public PanelOf<panels::HeroContractSignEndingPanel> {
 public:
  void OnOpen() override {
    const auto refund = Contract::TakeRefund();
    // A missing refund and an empty one are treated alike: the tip takes the place of the title
    // and the awards.
    const bool any = refund && !refund->empty();
    refundTitle->SetActive(any);
    awards->SetActive(any);
    emptyTip->SetActive(!any);
    if (any) awardRow->ShowAwards(refund);
    // The refund is already held and drawn by now, so clearing it on the server takes nothing off
    // the screen.
    HeronewCGMessage::CG_Clear_Refund_Reward(true);
    HeronewCGMessage::CG_Hero_Trial_Info(true);
    // The picture depends on the lent hero's id, so it is drawn when the main info requested above
    // arrives, not at once.
    Watch(EmDataType::HeroContractUpdateMainInfo, &UIHeroContractSignEndingPanel::ShowPicture);
  }

 private:
  void ShowPicture() { picture->Show(false); }

  Field<ContractPicture> picture{"picture"};
  Field<Node> refundTitle{"refundTitle"};
  Field<Node> emptyTip{"emptyTip"};
  Field<Node> awards{"awards"};
  Field<AwardGridCtrl> awardRow{"awardRow"};
};
const PanelClass<UIHeroContractSignEndingPanel> kEndingPanel(panels::HeroContractSignEndingPanel);
const PanelSample kEndingSample(
    panels::HeroContractSignEndingPanel,
    {.player = "host", .args = [] {
       // A refund of 200 pieces of one item is stored first, so the sample shows the awards and
       // not the empty tip.
       Contract::KeepRefund(Rewards{{EItemType::NormalItem, 1001, 200}}.ToRewardData());
       return Args{};
     }});

constexpr city::TimedEvent kHeroTrialEvents[] = {
    {.activity = ActivityType::HeroContractActivity, .served = "HERO_TRIAL"}};
const city::TimedEvents kHeroTrialListed(kHeroTrialEvents);

}  // namespace
}  // namespace game::heroes
