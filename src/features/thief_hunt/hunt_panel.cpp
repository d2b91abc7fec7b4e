/*
 * Shows the thieves that each team is after, one at a time, with the buttons that fit the chosen
 * team and thief, and a small tip about an effect on a thief. Requests go out from here, but their
 * results are read from the shared hunt state, whose changes call ShowHunt and ShowThief. Choosing
 * a team only sets team_ and restarts the repeated request; ShowThief later picks the thief and
 * stores him in thief_ together with his team in thief_team_. The attack and the items work on
 * that stored pair, and Act lets just one of them run at a time.
 */
#include <algorithm>

#include "core/every.h"
#include "data/items/reward_popup.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data_types/WipeOutThierBoss.h"
#include "data_types/WipeOutThierMainPanel.h"
#include "data_types/WipeOutThierSettlement.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"
#include "enums/activities.h"
#include "features/activities/public/activity_view.h"
#include "features/thief_hunt/hunt_rules.h"
#include "features/thief_hunt/team_cell.h"
#include "features/tips/public/tip_panel.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/prefs/player_prefer_entries.h"
#include "framework/ui_context.h"
#include "panels/UIHelpPanel.h"
#include "panels/WipeOutThierBossShopPanel.h"
#include "panels/WipeOutThierBuffTipPanel.h"
#include "panels/WipeOutThierPanel.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "shell/tokens.h"
#include "tables/rows/base.h"
#include "tables/rows/thief_hunt.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/pager.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/live_values.h"
#include "widgets/parts/show_text.h"
#include "widgets/parts/write.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/pictures/texture_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::thief_hunt {
namespace {

using Hunt = WipeOutThierDataCenter;
using Item = WipeOutThierItemType;
using Prefer = PlayerPreferEntries;

// Something that works on a thief. A tap tells more.
class UIWipeOutThierBuffItem : public Component {
 public:
  // Cells are used again for other effects, so each part is set anew, and a cell hidden for want
  // of a row comes back with the next known effect.
  void Show(const Shared<TumblingBuffData>& effect) {
    effect_ = effect;
    const auto row = TumblingBuffTemplateVODataCenter::GetTemplateVO(effect->buffId, true);
    node().SetActive(row != nullptr);
    if (!row) return;
    icon->SetImage(row->icon);
    effectName->SetText(TextOf(row->buffName));
    // A single layer isn't worth a number: 1 gives an empty text, 3 gives ×3.
    part::Write(layers, {effect->buffFloorCount > 1 ? Join("×", effect->buffFloorCount) : ""});
    // An effect whose end has already passed shows no clock.
    countDown->node().SetActive(!effect->buffCountdown.Passed());
    countDown->StartCountDown(effect->buffCountdown);
  }
  void OnClickTip() { Open(panels::WipeOutThierBuffTipPanel, effect_, Ref<Node>(&node())); }

 private:
  Field<UIImageCtrl> icon{"icon"};
  Field<UILabel> effectName{"effectName"};
  Field<UILabel> layers{"layers"};
  Field<UICountDownTimer> countDown{"countDown"};
  Shared<TumblingBuffData> effect_;
};

// Explains such an effect.
class UIWipeOutThierBuffTipPanel : public PanelOf<panels::WipeOutThierBuffTipPanel, tips::TipPanel> {
 public:
  void OnOpen(Shared<TumblingBuffData> effect, Ref<Node> cell) override {
    const auto row = TumblingBuffTemplateVODataCenter::GetTemplateVO(effect->buffId, true);
    // Without a row there is nothing to explain, so the tip closes at once.
    if (!row) return ClosePanel();
    effectName->SetText(TextOf(row->buffKey));
    // Dividing ten-thousandths by this gives percent: an ability of 1500 is written as 15.
    constexpr int32_t kPercent = 100;  // of ten-thousandths
    about->SetText(TextOf(row->abilityDesKey, row->ability / kPercent));
    layers->SetText(TextOf("TumblingTips86", effect->buffFloorCount));
    MofifyPosition(cell);
  }

 private:
  Field<UILabel> effectName{"effectName"};
  Field<UILabel> about{"about"};
  Field<UILabel> layers{"layers"};
};

// Four teams are after the same thieves. Each player hits the one that his team is after, and may help or
// hinder.
class UIWipeOutThierMainPanel : public PanelOf<panels::WipeOutThierPanel> {
 public:
  void OnOpen() override {
    if (activities::LeaveIfOver(*this, ActivityType::WipeOutThier)) return;
    // Stays hidden until ShowHunt knows the player's team.
    content->SetActive(false);
    // A team_ of 0 tells ShowHunt to choose the player's own team; fought_ starts below any
    // thief's positive id.
    team_ = fought_ = 0;
    place_ = kCurrent;
    thief_ = nullptr;
    teams->SetItemCallbackAction({this, &UIWipeOutThierMainPanel::OnTeam});
    // Turning a page replaces kCurrent with a fixed place, so the repeated looks don't pull the
    // player away from the thief he is reading about.
    pager->onTurn = [this](int place) {
      place_ = place;
      ShowThief();
    };
    Watch(EmDataType::WipeOutThierMainPanel, &UIWipeOutThierMainPanel::ShowHunt);
    Watch(EmDataType::WipeOutThierBoss, &UIWipeOutThierMainPanel::ShowThief);
    Watch(EmDataType::WipeOutThierSettlement, &UIWipeOutThierMainPanel::ShowThief);
    AskWith(&UIWipeOutThierMainPanel::Request);
  }
  // As long as no team is chosen, this starts nothing.
  void OnResume() override { Follow(); }

  void OnClickReturnTeam() { Select(Hunt::State().MyTeamID); }
  void OnClickHelp() {
    Open(panels::UIHelpPanel,
         TextOf("TumblingTips2", Format("{0:N0}", Hunt::State().LastShopOpenHpCondition)));
  }
  // Before the first thief is shown place_ is still kCurrent, that is -1, and the shop gets 0
  // instead.
  void OnClickShop() { Open(panels::WipeOutThierBossShopPanel, std::max(place_, 0)); }
  void OnClickAttack() { Act(Attack()); }
  void OnClickInspire() { Act(Use(Item::Inspire)); }
  void OnClickConciliate() { Act(Use(Item::Conciliate)); }
  void OnClickLapidation() { Act(Use(Item::Lapidation)); }

 private:
  static constexpr int32_t kCurrent = -1;  // whichever thief the team is after
  static constexpr double kPause = 5;      // seconds between two looks at the thieves

  void Request() { AskForHunt(); }

  void ShowHunt() {
    const WipeOutThierState& hunt = Hunt::State();
    // Without a team there is nothing to show yet; a later change of the state calls this again.
    if (hunt.MyTeamID == 0) return;
    content->SetActive(true);
    ShowHuntTime(*huntTime);
    // Only the first time, or each new answer would undo the player's choice of another team.
    if (team_ == 0) Select(hunt.MyTeamID);
  }
  // Draws nothing itself. The former thief stays on the screen, and stays the target of the items,
  // until ShowThief finds thieves of the new team.
  void Select(int32_t team) {
    team_ = team;
    place_ = kCurrent;
    Follow();
  }
  void OnTeam(UISuperGridItemCtrl& cell) { Select(cell.Data<WipeOutThierTeamData>()->GetTeamID()); }

  // The old loop goes first so that two never run side by side. The request reads team_ anew in
  // each round.
  void Follow() {
    StopRoutine("follow");
    if (team_ > 0)
      StartRoutine(Every(kPause, [this] { TumblingCGMessage::CG_Show_Tumbling_Boss_ILR(team_, false); }),
                   "follow");
  }

  // Draws from the state alone, so it can run after any change. The row of teams is filled even if
  // the chosen team's thieves are still missing; thief_ is then left as it was.
  void ShowThief() {
    const WipeOutThierState& hunt = Hunt::State();
    const auto team = Hunt::GetTeamDataByTeamID(team_);
    teams->SetInfoList(hunt.TeamDataList, teamCell);
    if (!team || team->bossList.empty()) return;
    teams->SelectItem(IndexWhere(hunt.TeamDataList, [&](const auto& each) { return each == team; }),
                      {.reposition = false});
    const bool own = team_ == hunt.MyTeamID;
    // Whoever has just been beaten makes room for the next one.
    if (place_ == kCurrent || (own && fought_ < team->GetCurrentFightBossID()))
      place_ = team->GetCurrentBossIndex();
    // Kept for the own team only, as ids from another team's progress would make the comparison
    // above meaningless.
    if (own) fought_ = team->GetCurrentFightBossID();
    // The list isn't empty here, so the upper bound is at least 0. With five thieves a place of 5
    // becomes 4, and -1 becomes 0.
    place_ = std::clamp(place_, 0, static_cast<int32_t>(team->bossList.size()) - 1);
    thief_ = team->bossList[static_cast<size_t>(place_)];
    // Set together with thief_, so that Use names the team whose thief is on the screen, not one
    // chosen since.
    thief_team_ = team_;
    std::vector<int64_t> keys;
    for (const auto& thief : team->bossList) keys.push_back(thief->GetBossID());
    pager->Show(keys, thief_->GetBossID());
    ShowLooks();
    ShowButtons(own, thief_->IsCurrentFightBoss());
  }

  // Only the thief his team is fighting now has color and a life bar; the others are gray and bear
  // the mark.
  void ShowLooks() {
    const bool is_free = thief_->IsCurrentFightBoss();
    thiefName->SetText(thief_->GetBossName());
    thiefNumber->SetText(TextOf("Hunt_ThiefOf", place_ + 1, WipeOutThierTeamData::GetTotalBossNum()));
    picture->SetTexture(thief_->GetBossTexture());
    picture->SetGray(!is_free);
    caught->SetActive(!is_free);
    life->node().SetActive(is_free);
    const ThiefLife left = LifeOf(*thief_, Hunt::State().LastShopOpenHpCondition);
    life->SetValue(left.share);
    lifeText->SetText(left.text);
    size_t shown = 0;
    for (const auto& each : ItemsOf(thief_->GetBossBuff())) effects_.At(shown++, effect).Show(each);
    // Hides copies left from a thief with more effects: after three, a thief with one keeps copy 0
    // and loses 1 and 2.
    effects_.HideFrom(shown);
  }

  // On the own team's current thief the player can attack, inspire and conciliate; on another
  // team's current one he can only use lapidation. The way to the loot appears at the own team's
  // other thieves, the way back whenever another team is shown.
  void ShowButtons(bool own, bool is_free) {
    const WipeOutThierState& hunt = Hunt::State();
    const bool settles = hunt.SettlementStatus > 0;
    attack->node().SetActive(own && is_free);
    // During the settlement, or when the day's attacks are used up, the button stays visible but
    // is off.
    attack->SetIsEnabled(!settles && hunt.AttackCount < AttacksADay());
    settlement->node().SetActive(settles);
    if (settles) settlement->StartCountDown(hunt.SettlementEndTime);
    part::ShowText(attacksLeft, {own && is_free && !settles
                                     ? TextOf("TumblingTips5", std::max(AttacksADay() - hunt.AttackCount, 0),
                                              AttacksADay())
                                     : ""});
    const auto show = [](UIButton3& button, Item item, bool shown) {
      // The count doesn't hide the button. With none held it shows ×0, and Use answers the tap
      // with a message.
      const int32_t held = Hunt::GetItemNum(static_cast<int32_t>(item));
      button.node().SetActive(shown);
      button.label->SetText(Join(EffectName(static_cast<int32_t>(item)), " ×", held));
    };
    show(*inspire, Item::Inspire, own && is_free);
    show(*conciliate, Item::Conciliate, own && is_free);
    show(*lapidation, Item::Lapidation, !own && is_free);
    toLoot->SetActive(own && !is_free);
    returnMyTeam->SetActive(!own);
  }

  static int32_t AttacksADay() { return StaticDataCenter::GetConstVO()->tumblingBossAttackFrequencyDay; }

  void Act(Routine act) {
    // Attack and Use rely on this check, since they read thief_ without testing it. While one
    // action runs, further taps are dropped.
    if (thief_ && (!acts_ || acts_->Done())) acts_ = StartRoutine(std::move(act));
  }

  Routine Attack() {
    const WipeOutThierState& hunt = Hunt::State();
    // These tests repeat what the button shows, because the state may have changed since it was
    // drawn.
    if (hunt.SettlementStatus > 0) co_return Toast("Hunt_Counting");
    if (hunt.AttackCount >= AttacksADay()) co_return Toast("TumblingTips75");
    if (hunt.MyAbilityValue <= 0) co_return Toast("TumblingTips40");
    // Taken before the question, during which a new look may replace thief_. The attack then still
    // goes to the thief the player was asked about.
    const int32_t thief = thief_->GetBossID();
    if (Prefer::WipeOutThier.Get() == 0) {
      // Stored before the answer, so the question comes only once; after a no, the next tap
      // attacks without asking.
      Prefer::WipeOutThier.Set(1);
      const auto asking = Ask(TextOf("TumblingTips80"));
      const bool agreed = co_await asking;
      if (!agreed) co_return;
    }
    // Comes after the question, which needs touches to be answered. As a local it holds until the
    // routine ends, through the request, the pause and the call for the rewards.
    const BlockToken busy = BlockTouches();
    const auto attacking = Send<GC_Tumbling_Fight_ILR_Msg>(TumblingCGMessage::CG_Tumbling_Fight_ILR, thief);
    const auto attacked = co_await attacking;
    if (!attacked) co_return;
    if (attacked->myKill == 1) Toast("TumblingTips73");
    Toast("TumblingTips38", Format("{0:N0}", attacked->damage));
    hit->Play();
    // Leaves the hit a second to be seen before the rewards cover it.
    co_await Seconds(1);
    CommonRewardPanel::Show(attacked->recordList);
  }

  Routine Use(Item item) {
    constexpr int32_t kIgnored = 201;  // the thief didn't listen
    const auto id = static_cast<int32_t>(item);
    if (Hunt::GetItemNum(id) < 1) co_return Toast("TumblingTips74");
    const auto using_it = Send<GC_Tumbling_Item_ILR_Msg>(TumblingCGMessage::CG_Tumbling_Item_ILR, thief_team_,
                                                         thief_->GetBossID(), id);
    const auto used = co_await using_it;
    if (!used) co_return;
    // The item in the answer needn't be the one sent: 201 stands for no effect. The message below
    // therefore names the answer's item, while the choice of particles follows the one used.
    if (used->itemId == kIgnored) co_return Toast("TumblingTips79");
    Toast("TumblingTips41", EffectName(used->itemId));
    (item == Item::Lapidation ? hit : helped)->Play();
  }

  Field<Node> content{"content"};
  Field<UICountDownTimer> huntTime{"huntTime"};
  Field<UISuperGrid> teams{"teams"};
  Field<TeamCell> teamCell{"teamCell"};
  Field<Pager> pager{"pager"};
  Field<UILabel> thiefName{"thiefName"};
  Field<UILabel> thiefNumber{"thiefNumber"};
  Field<UITextureCtrl> picture{"thief"};
  Field<Node> caught{"caught"};
  Field<UIProgressBar> life{"life"};
  Field<UILabel> lifeText{"lifeText"};
  Field<UIWipeOutThierBuffItem> effect{"thiefEffect"};
  // Copies of the cell above, made as a thief needs them and kept for the next one.
  Copies<UIWipeOutThierBuffItem> effects_;
  Field<UIParticleEffect> hit{"hit"};
  Field<UIParticleEffect> helped{"helped"};
  Field<UIButton3> attack{"attack"};
  Field<UILabel> attacksLeft{"attacksLeft"};
  Field<UICountDownTimer> settlement{"settlement"};
  Field<UIButton3> inspire{"inspire"};
  Field<UIButton3> conciliate{"conciliate"};
  Field<UIButton3> lapidation{"lapidation"};
  Field<Node> toLoot{"toLoot"};
  Field<Node> returnMyTeam{"returnMyTeam"};
  // The chosen team, 0 until ShowHunt has picked the player's own.
  int32_t team_ = 0;
  int32_t place_ = kCurrent;  // of the thief that is shown
  int32_t fought_ = 0;        // by the own team, when last seen
  // Null until ShowThief has found a thief, which keeps Act from starting anything.
  Shared<WipeOutThierBossData> thief_;
  int32_t thief_team_ = 0;  // that is after him; the one last chosen may have yet to come
  // The last action started; Act asks it whether it is done.
  Shared<RoutineRun> acts_;
};

const ComponentClass<UIWipeOutThierBuffItem, &UIWipeOutThierBuffItem::OnClickTip> kEffectClass;
const PanelClass<UIWipeOutThierBuffTipPanel> kTipPanel(panels::WipeOutThierBuffTipPanel);
const PanelClass<UIWipeOutThierMainPanel, &UIWipeOutThierMainPanel::OnClickHelp,
                 &UIWipeOutThierMainPanel::OnClickReturnTeam, &UIWipeOutThierMainPanel::OnClickShop,
                 &UIWipeOutThierMainPanel::OnClickAttack, &UIWipeOutThierMainPanel::OnClickInspire,
                 &UIWipeOutThierMainPanel::OnClickConciliate, &UIWipeOutThierMainPanel::OnClickLapidation>
    kHuntPanel(panels::WipeOutThierPanel);
const PanelSample kHuntSample(panels::WipeOutThierPanel, {.player = "reveller", .before = JoinForSamples});
const PanelSample kTipSample(panels::WipeOutThierBuffTipPanel,
                             {.player = "reveller", .before = JoinForSamples, .args = [] {
                                // Made by hand, so the sample doesn't depend on a thief having an
                                // effect. Two layers give the tip a number above one.
                                const auto effect = MakeShared<TumblingBuffData>();
                                effect->buffId = 1;
                                effect->buffFloorCount = 2;
                                const auto hunt = UIPanelManagerLocal::Instance().TryGetPanel(
                                    std::string(panels::WipeOutThierPanel));
                                // The tip is placed at the life bar of the hunt panel if that is
                                // open, and otherwise gets an empty reference.
                                return Args{effect, hunt ? hunt->node().FindInTree("life") : Ref<Node>()};
                              }});

}  // namespace
}  // namespace game::thief_hunt
