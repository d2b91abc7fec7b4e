/*
 * Shows one fort of the alliance war and starts what the player can do there: occupy, attack,
 * search, collect, raise morale or recall. OnOpen keeps the fort it is given and then asks the
 * server about it at a steady pace; a change in the war's data leads to Redraw, which swaps in the
 * newer record and rebuilds the panel. Ownership decides which lines and buttons appear, and an
 * enemy's fort keeps its details back until a search, and again once that search has run out.
 * Attacks run as a routine of questions and checks that ends by opening the formation, with the
 * target already stored in War.
 */
#include "data/formation/common_formation.h"
#include "data/help.h"
#include "data/items/item_entry.h"
#include "data/items/item_tips.h"
#include "data/items/quality.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data_types/CrossAllianceRefreshStrength.h"
#include "data_types/CrossAllianceStrongholdUpdata.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/palette.h"
#include "engine/ui/label.h"
#include "engine/ui/markup.h"
#include "engine/ui/progress_bar.h"
#include "enums/items.h"
#include "features/cross_alliance/war_actions.h"
#include "features/formation/public/formation.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UICrossAllianceBattleRecallPanel.h"
#include "panels/UICrossAllianceFortInfoPopupPanel.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/format_number.h"
#include "shell/format_time.h"
#include "shell/notices.h"
#include "shell/percent.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/cross_alliance.h"
#include "tables/rows/heroes.h"
#include "widgets/buttons/button3.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/items/price.h"
#include "widgets/parts/show_text.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::cross_alliance {
namespace {

// One of those who hold a fort. Whoever has not searched it sees only that there is somebody.
struct Defender {
  Shared<ItemInfo> hero;
  bool revealed = false;  // just now
};

class DefenderItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto defender = Data<Defender>();
    const ItemInfo& hero = *defender->hero;
    const bool masked = hero.comParam == "Mask";
    // A masked entry isn't looked up in the hero table. An unknown hero has no row either, and its
    // cell shows neither mask nor portrait.
    const auto row = masked ? nullptr : HeroTemplateVODataCenter::GetTemplateVO(hero.itemId, false);
    mask_->SetActive(masked);
    portrait_->node().SetActive(row != nullptr);
    if (row) portrait_->SetPortraitWithoutName(hero.skinId, *row, 0, hero.itemLv);
    if (defender->revealed && row) reveal_->Play();
  }

 private:
  Field<HeroPortraitCtrl> portrait_{"portrait"};
  Field<Node> mask_{"mask"};
  Field<UIParticleEffect> reveal_{"reveal"};
};

// A fort: what it yields, who holds it, and what the player may do about it.
class UICrossAllianceStrongholdInfoPanel : public PanelOf<panels::UICrossAllianceFortInfoPopupPanel> {
 public:
  void OnOpen(Shared<CrossMineFortData> fort) override {
    fort_ = fort;
    // A search begun for the fort shown before must not make this one's defenders flash.
    searching_ = false;
    War::ChooseFort(fort->manorId, fort->fortId);  // where a fight for it leads back to
    Watch(EmDataType::CrossAllianceStrongholdUpdata, &UICrossAllianceStrongholdInfoPanel::Redraw);
    // A change of strength touches only the prices, so the rest of the panel is left alone.
    Watch(EmDataType::CrossAllianceRefreshStrength, &UICrossAllianceStrongholdInfoPanel::ShowCosts);
    // From milliseconds to seconds, with one second as the least: 500 would give 0.5 and becomes
    // 1, and a setting of 0 can't flood the server with requests.
    const double pause = std::max(static_cast<double>(War::Constants().strongholdRefreshTime) / 1000, 1.0);
    // Opening the panel again for another fort would otherwise leave the earlier repeating call
    // running beside the new one.
    CancelCall(&UICrossAllianceStrongholdInfoPanel::AskForFort);
    CallLater(&UICrossAllianceStrongholdInfoPanel::AskForFort, pause, pause);
  }

  void OnOccupy() { StartRoutine(Attack(1, War::Constants().consumeStrength, "crossAlliance86")); }
  void OnAttack() { StartRoutine(Attack(1, War::Constants().occupiedStrength, "crossAlliance95")); }
  // Five fights in one go, paid for together: at 2 strength a fight, 10 are needed.
  void OnAttackOften() {
    StartRoutine(Attack(kOften, kOften * War::Constants().occupiedStrength, "crossAlliance95"));
  }
  void OnSearch() {
    // HasStrength comes last because it isn't a mere test: when strength is short, it shows a
    // message and offers orders.
    if (!War::CheckMayAct() || !HasStrength(War::Constants().probeStrength, "crossAlliance88")) return;
    // Set before the request, so that the redraw which brings the result finds it and plays the
    // flash.
    searching_ = true;
    CrossmineCGMessage::CG_CrossMine_Search(fort_->manorId, fort_->fortId, fort_->uniqueHumanId);
  }
  void OnCollect() {
    if (!War::CheckMayAct()) return;
    if (fort_->pebbleNum < 1) return Toast("crossAlliance139");
    Collect(*fort_);
  }
  void OnRaiseMorale() {
    if (!War::CheckMayAct()) return;
    // Full morale is turned away here, before any orders are offered.
    if (fort_->morale >= War::Constants().moraleTop) return Toast("crossAlliance91");
    OfferOrders(Gain::Morale, fort_);
  }
  void OnRecall() {
    if (War::CheckMayAct()) Open(panels::UICrossAllianceBattleRecallPanel, fort_);
  }
  void OnBoxTip() { ShowTip(Tip::RewardBox, boxes_->node()); }
  void OnMoraleTip() { ShowTip(Tip::Morale, morale_->node()); }
  void OnSuppliesTip() {
    MUtils::ShowItemPoptips(EItemType::CrossAllianceRes, War::Constants().allianceResources,
                            &supplies_->node());
  }

  // How long the player has held it.
  void OnUpdate() override {
    // The panel may be updated before OnOpen has given it a fort.
    if (!fort_ || OwnerOf(*fort_) != FortOwner::Player) return;
    const int64_t seconds = (ServerNow() - fort_->occupyTime) / 1000;
    // Runs in each frame but writes the text only when the second changes. A fort taken 61,500 ms
    // ago gives 61, which stays until 62,000.
    if (std::exchange(held_seconds_, seconds) != seconds) ShowValue(*held_, MUtils::ClockText(seconds));
  }

 private:
  static constexpr int32_t kOften = 5;

  // A line of the list, which is left out without a value.
  static void ShowValue(UILabel& value, std::string_view text) {
    value.SetText(text);
    // Hiding the parent takes the line's caption away along with the value, so each label passed
    // here needs a parent of its own.
    value.node().Parent()->SetActive(!text.empty());
  }

  void AskForFort() {
    CrossmineCGMessage::CG_Show_CrossMine_Manor(fort_->manorId, kOneFort, {fort_->fortId}, false);
  }
  // A search stays good for a fixed time after the fort's probeTime; Redraw and the countdown both
  // rely on this one limit.
  Deadline SearchedUntil() const { return Deadline::At(fort_->probeTime + War::Constants().probeTime); }

  void Redraw() {
    // An update may put a new record in the list, so the fort is found again by its two ids. If it
    // isn't listed, the panel keeps the record it has.
    const auto newer = FirstWhere(War::State().strongholdListData, [this](const auto& one) {
      return one->manorId == fort_->manorId && one->fortId == fort_->fortId;
    });
    if (newer) fort_ = newer;
    const FortOwner owner = OwnerOf(*fort_);
    // Only an enemy's fort can be hidden. The player's own, the club's and an empty one are shown
    // in full without a search.
    const bool hidden = owner == FortOwner::Enemy && SearchedUntil().Passed();
    const auto row = War::GetStronghoDataById(fort_->manorId, fort_->fortId);
    if (row) {
      title_->SetText(Join(TextOf(row->name), " ", TextOf("crossAlliance171", row->Level)));
      picture_->SetImage(row->model);
    }
    // Blanks a value while the fort is hidden; ShowValue then drops its whole line.
    const auto known = [hidden](std::string text) { return hidden ? "" : text; };
    unsearched_->SetActive(hidden);
    const bool held = owner != FortOwner::Nobody, own = owner == FortOwner::Player;
    // A player's name may contain characters that the label would read as markup.
    holder_->SetText(held ? EscapeMarkup(fort_->roleName) : TextOf("crossAlliance97"));
    part::ShowText(club_, {held ? ClubTag(fort_->clubAbbreviation, fort_->clubName, fort_->serverId) : ""});
    shield_->SetActive(HasShield(*fort_));
    const int64_t speed = War::StrongholdOutputSpeed(fort_->manorId, fort_->fortId);
    // The output is shown for an empty fort and for the player's own, but not for one that
    // somebody else holds.
    ShowValue(*speed_, held && !own ? "" : TextOf("crossAlliance28", MUtils::FormatNumber(speed)));
    std::string chance;
    // An empty fort describes the chance of a box in words from the table, and a held one gives it
    // as a percentage, if known. The player's own fort has no such line.
    if (row && !own)
      chance = held ? known(PercentText(War::BoxChance(fort_->manorId, fort_->fortId)))
                    : TextOf(row->probabilityWord);
    ShowValue(*chance_, chance);
    ShowValue(*supplies_, held ? known(MUtils::FormatNumber(fort_->pebbleNum)) : "");
    ShowValue(*boxes_, held ? known(MUtils::FormatNumber(fort_->boxNum)) : "");
    const int64_t loot = War::StrongholdCanrobRes(fort_->manorId, fort_->fortId, fort_->pebbleNum);
    ShowValue(*loot_, owner == FortOwner::Enemy ? known(MUtils::FormatNumber(loot)) : "");
    if (!own) ShowValue(*held_, "");
    // No real count of seconds is expected to be -1, so OnUpdate writes the time again in the next
    // frame, even if the second is still the same.
    held_seconds_ = -1;
    defence_->SetActive(held);
    if (held) ShowDefence(hidden);
    free_buttons_->SetActive(!held);
    enemy_buttons_->SetActive(owner == FortOwner::Enemy);
    own_buttons_->SetActive(own);
    club_note_->SetActive(owner == FortOwner::Club);
    ShowCosts();
    ShowTimes(owner, hidden);
  }

  void ShowDefence(bool hidden) {
    ShowMorale(*morale_, *caption_, fort_->morale);
    const DefencePower power = PowerOf(*fort_);
    ShowValue(*power_, hidden ? "" : Format("{0:N0}", power.power));
    const bool raised = power.change > 0;
    // Left empty when nothing changes the defenders' power. The sign is dropped because the words
    // already tell whether they are stronger or weaker.
    part::ShowText(change_,
                   {hidden || power.change == 0
                        ? ""
                        : MUtils::Colored(raised ? palette::kGain : palette::kLack,
                                          TextOf(raised ? "Alliance_Strengthened" : "Alliance_Weakened",
                                                 PercentText(std::abs(power.change))))});
    // The flag is used up only when the fort is no longer hidden. A periodic refresh that arrives
    // before the search's result leaves it set, and the redraw after the result doesn't flash
    // again.
    const bool revealed = !hidden && std::exchange(searching_, false);
    std::vector<Defender> defenders;
    for (const auto& hero : War::DefendersToShow(*fort_->otherHeroList, hidden))
      defenders.push_back({hero, revealed});
    defenders_->SetInfoList(defenders, defender_);
  }

  void ShowCosts() {
    const auto& constants = War::Constants();
    // Prices are drawn anew whenever the player's strength changes, as OnOpen watches for that.
    const auto show = [](PriceCtrl& price, int32_t strength) {
      price.Show({EItemType::CrossAllianceStrength, 0, strength});
    };
    show(*occupy_cost_, constants.consumeStrength);
    show(*search_cost_, constants.probeStrength);
    show(*attack_cost_, constants.occupiedStrength);
    show(*often_cost_, kOften * constants.occupiedStrength);
  }

  void ShowTimes(FortOwner owner, bool hidden) {
    const bool searched = owner == FortOwner::Enemy && !hidden;
    // No second search can be started while the last one still holds; its countdown is shown
    // meanwhile.
    search_->SetIsEnabled(!searched);
    searched_->node().SetActive(searched);
    searched_->ShowAs("Alliance_SearchedFor");
    if (searched) searched_->StartCountDown(SearchedUntil());
    // What follows concerns collecting, which is for the fort's holder alone.
    if (owner != FortOwner::Player) return;
    const Deadline ready = Deadline::At(fort_->lastFetchTime + War::Constants().timeInterval);
    // Needs both something to collect and the end of the pause since the last time. The clock
    // below only displays that pause: it is a later Redraw that enables the button.
    collect_->SetIsEnabled(fort_->pebbleNum > 0 && ready.Passed());
    // The label depends on the stock alone. With supplies in store but the pause still running, it
    // keeps its usual text while the button is disabled.
    collect_->label->SetText(TextOf(fort_->pebbleNum < 1 ? "crossAlliance162" : "crossAlliance41"));
    ready_->node().SetActive(!ready.Passed());
    ready_->ShowAs("crossAlliance196");
    ready_->StartCountDown(ready);
  }

  // Besides answering, it tells the player that strength is short and offers orders for more, so
  // it belongs after the checks that could make the action pointless.
  bool HasStrength(int32_t needed, std::string_view tired) const {
    if (War::CurrentPhysical() >= needed) return true;
    Toast(tired);
    OfferOrders(Gain::Strength, fort_);
    return false;
  }

  // The attack begins when its team has been saved.
  Routine Attack(int32_t count, int32_t strength, std::string_view tired) {
    // Copied before the first wait, because Redraw may replace fort_ while a question is open.
    const OccupationData target{fort_->uniqueHumanId, fort_->manorId, fort_->fortId, count};
    // With the player's own shield open, he has to agree first; a refusal ends the attack before
    // any other check.
    if (War::State().fortShieldData.GetShieldStatus() == FortShieldStatus::Opened) {
      const auto asking = Ask(TextOf("crossAllianceShield11"));
      const bool agreed = co_await asking;
      if (!agreed) co_return;
    }
    // Checked after the question rather than before it, since the war may have moved on while the
    // player was deciding.
    if (!War::CheckMayAct()) co_return;
    if (!War::IsCanRobFort()) {
      Toast("crossAlliance85");
      co_return;
    }
    if (!HasStrength(strength, tired)) co_return;
    // A hint with a single button: the routine waits for it to close and then goes on whatever the
    // answer.
    if (War::IsHintDue("CrossAlliance_FightBeforTip")) {
      const auto telling = Ask({.text = TextOf("crossAlliance163"),
                                .buttons = ENoticPanelType::SingleBtn,
                                .remindType = std::string(panels::UICrossAllianceFortInfoPopupPanel)});
      co_await telling;
    }
    // Stored before the formation opens, because the attack that follows the saving of the team
    // needs its target.
    War::ChooseAttack(target);
    // The refusal is a function, so the war's state is read when it is called and not now; an
    // empty text lets the attack go ahead.
    formation::Open({.tag = std::string(CommonFormation::CrossAllianceFightFormationTag_1),
                     .action = OwnerOf(*fort_) == FortOwner::Nobody ? "Alliance_Occupy" : "",
                     .refusal = [] { return IsWarOn() ? std::string_view() : kWarIsOver; }});
  }

  Shared<CrossMineFortData> fort_;
  // The seconds last written by OnUpdate, or -1 to have them written again.
  int64_t held_seconds_ = -1;
  bool searching_ = false;  // the defenders appear with a flash
  Field<UILabel> title_{"title"}, holder_{"holder"}, club_{"fortClub"};
  Field<UIImageCtrl> picture_{"fortPicture"};
  Field<Node> shield_{"shield"}, defence_{"defence"}, unsearched_{"unsearched"};
  Field<UILabel> speed_{"speed"}, chance_{"chance"}, supplies_{"supplies"}, boxes_{"boxes"}, loot_{"loot"},
      held_{"heldFor"};
  Field<UIProgressBar> morale_{"morale"};
  Field<UILabel> caption_{"moraleCaption"}, power_{"power"}, change_{"change"};
  Field<UISuperGrid> defenders_{"defenders"};
  Field<DefenderItem> defender_{"defender"};
  Field<Node> free_buttons_{"freeButtons"}, enemy_buttons_{"enemyButtons"}, own_buttons_{"ownButtons"},
      club_note_{"clubNote"};
  Field<PriceCtrl> occupy_cost_{"occupyCost"}, search_cost_{"searchCost"}, attack_cost_{"attackCost"},
      often_cost_{"oftenCost"};
  Field<UIButton3> search_{"search"}, collect_{"collect"};
  Field<UICountDownTimer> searched_{"searchedFor"}, ready_{"readyIn"};
};

const ComponentClass<DefenderItem> kDefenderClass;
// The handlers are named as template arguments, so a new button's handler has to be added to this
// list as well as to the class.
const PanelClass<
    UICrossAllianceStrongholdInfoPanel, &UICrossAllianceStrongholdInfoPanel::OnOccupy,
    &UICrossAllianceStrongholdInfoPanel::OnAttack, &UICrossAllianceStrongholdInfoPanel::OnAttackOften,
    &UICrossAllianceStrongholdInfoPanel::OnSearch, &UICrossAllianceStrongholdInfoPanel::OnCollect,
    &UICrossAllianceStrongholdInfoPanel::OnRaiseMorale, &UICrossAllianceStrongholdInfoPanel::OnRecall,
    &UICrossAllianceStrongholdInfoPanel::OnBoxTip, &UICrossAllianceStrongholdInfoPanel::OnMoraleTip,
    &UICrossAllianceStrongholdInfoPanel::OnSuppliesTip>
    kFortPanel(panels::UICrossAllianceFortInfoPopupPanel);

// The first fort in the list that an enemy holds, or null if there is none.
Shared<CrossMineFortData> EnemyFort() {
  return FirstWhere(War::State().strongholdListData,
                    [](const auto& fort) { return OwnerOf(*fort) == FortOwner::Enemy; });
}
KXTask<> SearchEnemyFort() {
  AskForWar();
  constexpr int32_t kTerritory = 2;
  const auto asking =
      Send(CrossmineCGMessage::CG_Show_CrossMine_Manor, kTerritory, kWholeTerritory, List<int32_t>());
  // The list that EnemyFort looks through is filled by this answer, so the search can't be chosen
  // any earlier.
  co_await asking;
  if (const auto fort = EnemyFort())
    CrossmineCGMessage::CG_CrossMine_Search(fort->manorId, fort->fortId, fort->uniqueHumanId);
}
// Both steps are functions, so the fort is looked up when the sample is shown and not when this
// constant is built.
const PanelSample kFortSample(panels::UICrossAllianceFortInfoPopupPanel,
                              {.player = "leader",
                               .before = [] { SearchEnemyFort(); },
                               .args = [] { return Args{EnemyFort()}; }});

}  // namespace
}  // namespace game::cross_alliance
