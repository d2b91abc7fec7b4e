/*
 * Shows the club's ladder of bosses with the present one in the centre, its rewards, the weekly
 * reward and a ranking by damage. On opening, the panel watches three data types and asks the
 * server for the data behind them. UpdateBoss redraws the ladder, then the centre and the weekly
 * reward, while the ranking is filled separately by UpdateRank. The boss info is shared by cells
 * and panel and is null until the server has answered. The rules of fighting are left to
 * boss_fight.
 */
#include "data/club/club_boss_data_center.h"
#include "data/club/club_data_center.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data_types/ARMY_BOSS_HURTRANKLIST.h"
#include "data_types/ARMY_BOSS_INFOLIST.h"
#include "data_types/ARMY_BOSS_REWARDLIST.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "engine/ui/markup.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/sprite.h"
#include "features/club_boss/boss_fight.h"
#include "framework/panels/inner_dialog.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ClubWorldBossUIPanel.h"
#include "protocol/clubboss.h"
#include "shell/format_number.h"
#include "shell/format_time.h"
#include "shell/game_state.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/club_boss.h"
#include "widgets/buttons/button3.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/skill_show_item.h"
#include "widgets/items/award_grid.h"
#include "widgets/live_values.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/players/diamond_marks.h"
#include "widgets/stage/display_model_manager.h"
#include "widgets/texts/count_down_timer.h"
#include "widgets/texts/player_name.h"
#include "widgets/texts/rank_mark.h"

namespace game::club_boss {
namespace {

using Boss = ClubBossDataCenter;
using BossRows = clubBossTemplateVODataCenter;

Shared<GC_Get_Club_BossInfo_Msg> Info() { return Boss::State().clubBossInfo; }

Rewards RewardsIn(std::string_view column) { return Rewards::Parse(column, '|'); }

// A step of the ladder of bosses.
class ClubBossTabItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    // Without the info a cell takes itself for the present boss, and so isn't locked.
    const int32_t id = Data<ClubBossBean>()->barrierId, now = Info() ? Info()->nowBarrierId : id;
    const auto row = BossRows::GetTemplateVO(id, true);
    const bool beyond = row && IsBeyondClub(id);
    name->SetText(row ? TextOf(row->name) : "");
    icon->SetImage(row ? row->icon : 0);
    // The icon's node must carry a UISprite besides the UIImageCtrl.
    icon->node().GetComponent<UISprite>()->SetGray(beyond);
    // ClubLevelFor gives 0 where no club level allows the boss; the label then falls back to the
    // number of the step.
    const int32_t level = beyond ? ClubLevelFor(id) : 0;
    floor->SetText(level > 0 ? TextOf("ClubBossLvOpenCondition", level) : TextOf("ClubBoss_Floor", id));
    current->SetActive(id == now);
    // With the club at 4, cell 3 is killed, 4 is current and 5 is locked. The test of hp adds a
    // present boss that is down, so a cell can be current and killed at once.
    killed->SetActive(id < now || Data<ClubBossBean>()->hp < 1);
    lock->SetActive(id > now);
  }

 private:
  Field<UILabel> name{"bossLayer"}, floor{"bossFloor"};
  Field<UIImageCtrl> icon{"bossIcon"};
  Field<Node> current{"selectBg"}, killed{"bossKilled"}, lock{"bossLock"};
};

// A member with his damage, which counts up before the player's eyes.
class ClubBossHurtRankItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto member = Data<BossHurtRank>();
    rank->SetRank(member->ranking);
    MUtils::SetPlayerName(member->nameColor, name, EscapeMarkup(member->nickname));
    diamonds->SetBlueVipInfo(HallMembership::Of(*member));
    // Shown() has to be read before counted_, from_ and share_ change. At 500 on the way to 1000,
    // news of 2000 lets the count go on from 500. A cell that passes to another member starts from
    // 0, since the old number wasn't his.
    const int64_t before = std::exchange(member_, member->rolekey) == member->rolekey ? Shown() : 0;
    // Unchanged damage leaves a running count alone, so a mere refresh of the list doesn't start
    // it again.
    if (std::exchange(counted_, member->hurt) != member->hurt) {
      from_ = before;
      share_ = 0;
    }
    ShowDamage();
  }
  // delta is in seconds, so a count takes one second however great the damage.
  void OnUpdate() override {
    if (share_ >= 1) return;
    share_ = std::min(share_ + world().Clock().delta, 1.f);
    ShowDamage();
  }

 private:
  // From 500 to 2000 with a share of 0.5 this gives 500 + 750 = 1250. Fractions are cut off, and a
  // share of 1 gives counted_.
  int64_t Shown() const {
    return from_ + static_cast<int64_t>(static_cast<double>(counted_ - from_) * share_);
  }
  // The bar and the caption take the same number, so they climb together.
  void ShowDamage() {
    progress->SetValue(Boss::ShareOfFirstHurt(Shown()), /*notify=*/false);
    label->SetText(MUtils::FormatNumber(Shown()));
  }

  Field<RankMark> rank{"rank"};
  Field<UILabel> name{"playerName"}, label{"caption"};
  Field<UIBlueDiamondCtrl> diamonds{"diamonds"};
  Field<UIProgressBar> progress{"progress"};
  int64_t member_ = 0, counted_ = 0;  // whose damage is counted up, and how far
  int64_t from_ = 0;                  // what was in sight before
  float share_ = 1;                   // of the way there
};

// What a boss gives at the end of the week, in the preview of the next ones.
class RewardGroup : public Component {
 public:
  // Uses the same column as the weekly reward in UpdateCalcReward; the awards for a kill come from
  // reward2_show.
  void Show(const clubBossTemplateVO& boss) {
    name->SetText(TextOf(boss.name));
    awards->ShowAwards(RewardsIn(boss.reward3_show).ToRewardData());
  }

 private:
  Field<UILabel> name{"layer"};
  Field<AwardGridCtrl> awards{"awards"};
};

// The ladder of bosses that a club climbs together: the current one, what it gives, and who has hurt it most.
class ClubBossMainPanel : public PanelOf<panels::ClubWorldBossUIPanel> {
 public:
  void OnOpen() override {
    rewards->Show(false);
    revival->ShowAs("ClubBoss_Revives");
    // Hidden until UpdateCenter has the list of skills.
    for (const auto& skill : skills) skill->node().SetActive(false);
    tabs->SetItemCallbackAction({this, &ClubBossMainPanel::OnBossTabSelect});
    Watch(EmDataType::ARMY_BOSS_INFOLIST, &ClubBossMainPanel::UpdateBoss);
    Watch(EmDataType::ARMY_BOSS_HURTRANKLIST, &ClubBossMainPanel::UpdateRank);
    Watch(EmDataType::ARMY_BOSS_REWARDLIST, &ClubBossMainPanel::ShowLevelDot);
    AskWith(&ClubBossMainPanel::Ask);
    // With both at 0, a wounded boss is hit at the first update, and the next UpdateBoss centres
    // the ladder even if the boss is the same as before.
    next_hit_ = 0;
    centred_ = 0;
  }

  // Without the info the step is 0, which FightBoss refuses with the message that there is no
  // info.
  void OnAttackBoss() { FightBoss(Info() ? Info()->nowBarrierId : 0, {panels::ClubWorldBossUIPanel}); }

  void OnDetail() {
    if (!Info()) return;
    rewards->Show(true);
    // With the club at 4, the groups show bosses 4, 5, 6 and so on, as many as the scene has
    // groups. Those past the end of the table are hidden.
    for (size_t i = 0; i < groups.size(); ++i) {
      const auto row = BossRows::GetTemplateVO(Info()->nowBarrierId + static_cast<int32_t>(i), false);
      groups[i]->node().SetActive(row != nullptr);
      if (row) groups[i]->Show(*row);
    }
  }
  void OnClickCloseAwardTip() { rewards->Show(false); }

  // The argument matches with_rewards of ClubBossUIPanel::OnOpen, which then shows its rewards at
  // once.
  void OnLevelRewards() {
    ScenePort::Get().Start({.scene = SceneStart::ArmyBoss, .args = {/*withRewards=*/true}});
  }

  // The request has no answer of its own.
  void OnGetReward() {
    ClubCGMessage::CG_Receive_Week_Reward();
    ClubbossCGMessage::CG_Get_Club_BossInfo();
  }

  // Hits play at random intervals of 1 to 5 seconds, and only on a boss that has lost health. At
  // full health, or while the panel isn't active, the countdown stands still.
  void OnUpdate() override {
    const auto boss = Info() ? Current() : nullptr;
    if (!isUIActive() || !boss || boss->hp == boss->maxHp || hits.empty()) return;
    next_hit_ -= world().Clock().delta;
    if (next_hit_ > 0) return;
    next_hit_ = world().Chance().Float(1, 5);
    hits[static_cast<size_t>(world().Chance().Int(0, static_cast<int32_t>(hits.size())))]->Play();
  }

 private:
  void Ask() {
    ClubbossCGMessage::CG_Get_Club_BossInfo();
    ClubbossCGMessage::CG_Get_Club_BossRanking();
    ClubbossCGMessage::CG_ClubBoss_Lv_Reward_List();
  }
  void ShowLevelDot() { level_dot->SetActive(Boss::HasCanGetReward()); }
  // Needs Info(), which OnUpdate tests before the call.
  static Shared<ClubBossBean> Current() { return BossAt(Info()->nowBarrierId); }

  // The ladder can't be used to pick another boss; a tap on one only tells why not. Cells come
  // from UpdateBoss, which needs the info, so it is read here without a test.
  void OnBossTabSelect(UISuperGridItemCtrl& cell) {
    const int32_t id = cell.Data<ClubBossBean>()->barrierId, now = Info()->nowBarrierId;
    if (id != now) Toast(id < now ? "ClubBoss_Killed" : "club_boss_unlock");
  }

  void UpdateBoss() {
    if (!Info()) return;
    const auto& bosses = ItemsOf(Info()->clubBossBeanList);
    // An empty list must leave here, since an element is read below in any case.
    if (bosses.empty()) return tabs->SetInfoList(bosses, tab);
    const int32_t at =
        IndexWhere(bosses, [](const auto& boss) { return boss->barrierId == Info()->nowBarrierId; });
    tabs->SetInfoList(bosses, tab);
    const int32_t now = Info()->nowBarrierId;
    // True only if the present boss differs from the one centred last. Other news, such as lost
    // health, thus redraws the ladder without moving it away from where the player has scrolled.
    const bool turns = std::exchange(centred_, now) != now;
    // If the present boss isn't in the list, the first one is selected and shown instead.
    tabs->SelectItem(std::max(at, 0), {.bcenter = turns, .reposition = turns});
    UpdateCenter(*bosses[static_cast<size_t>(std::max(at, 0))]);
    UpdateCalcReward();
    fights->SetText(TextOf("ClubBoss_Fights", FightsLeft()));
  }

  void UpdateCenter(const ClubBossBean& boss) {
    // The countdown and the button need no table row, so they come before the test of the row and
    // are right even where the rest stays as it was.
    const Deadline revives = Info()->bossReliveTime;
    revival->node().SetActive(!revives.Passed());
    revival->StartCountDown(revives);
    fight->node().SetActive(revives.Passed());
    fight->SetIsEnabled(MayFight(boss.barrierId));

    const auto row = BossRows::GetTemplateVO(boss.barrierId, true);
    if (!row) return;
    name->SetText(TextOf(row->name));
    const float left = Ratio(static_cast<double>(boss.hp), static_cast<double>(boss.maxHp));
    health->SetValue(left, /*notify=*/false);
    health_text->SetText(Format("{0:P}", left));
    stage->Show(row->model, /*niceModel=*/false, EmModelDisplayType::ClubBossModelDisplayInfo);
    kill_awards->ShowAwards(RewardsIn(row->reward2_show).ToRewardData());
    const auto& known = ItemsOf(Info()->skillList);
    for (size_t i = 0; i < skills.size(); ++i) {
      // Places beyond the known skills are hidden again, as an earlier list may have been longer.
      skills[i]->node().SetActive(i < known.size());
      if (i < known.size()) skills[i]->SetData(known[i]);
    }
  }

  // Of the highest boss that the club has killed this week, or else of the current one.
  void UpdateCalcReward() {
    // Above 0, this is the boss whose reward waits: 6 shows boss 6 and the button. At 0 with the
    // club at boss 4, boss 4 is shown and the text says that the reward is taken; with the club at
    // boss 1, that there is none.
    const int32_t ready = Info()->isReceieve;
    const auto row = BossRows::GetTemplateVO(ready != 0 ? ready : Info()->nowBarrierId, true);
    week_boss->SetText(row ? TextOf(row->name) : "");
    week_awards->ShowAwards((row ? RewardsIn(row->reward3_show) : Rewards()).ToRewardData());
    take->SetActive(ready > 0);
    cannot_take->node().SetActive(ready < 1);
    const bool has_taken = ready < 1 && Info()->nowBarrierId > 1;
    // Reads the name back from the label, so week_boss must have been set before.
    cannot_take->SetText(has_taken ? TextOf("ClubBoss_WeekTaken", week_boss->Text())
                                   : TextOf("ClubBoss_NoWeekReward"));
  }

  void UpdateRank() {
    // Until a ranking has come, the list is left untouched.
    if (const auto& ranked = Boss::State().msgCache) ranks->SetInfoList(ranked->roleList, rank);
  }

  Field<UISuperGrid> tabs{"bossTabs"}, ranks{"ranks"};
  // tab and rank are handed to the grids together with the data, as the cells to show it in.
  Field<ClubBossTabItemCtrl> tab{"bossTab"};
  Field<ClubBossHurtRankItem> rank{"hurtRank"};
  Field<UILabel> name{"bossName"}, health_text{"hpNum"}, fights{"fightTimes"}, week_boss{"highestBossName"},
      cannot_take{"noWeekReward"};
  Field<UIProgressBar> health{"hp"};
  Field<DisplayModelManager> stage{"stage"};
  Field<std::vector<Ref<UIHeroSkillShowItem>>> skills{"skills"};
  Field<std::vector<Ref<UIParticleEffect>>> hits{"bossHitEffects"};
  Field<AwardGridCtrl> kill_awards{"killAwards"}, week_awards{"highestBossAwards"};
  Field<UIButton3> fight{"fight"};
  Field<UICountDownTimer> revival{"bossRebirth"};
  Field<Node> take{"takeWeekReward"}, level_dot{"levelDot"};
  Field<InnerDialog> rewards{"rewardPreview"};
  Field<std::vector<Ref<RewardGroup>>> groups{"rewardGroups"};
  float next_hit_ = 0;   // seconds
  int32_t centred_ = 0;  // the boss to which the ladder was turned
};

const ComponentClass<ClubBossTabItemCtrl> kTabClass;
const ComponentClass<ClubBossHurtRankItem> kRankClass;
const ComponentClass<RewardGroup> kGroupClass;
// These handlers have no caller in the class itself; they are reached only through this list.
const PanelClass<ClubBossMainPanel, &ClubBossMainPanel::OnAttackBoss, &ClubBossMainPanel::OnDetail,
                 &ClubBossMainPanel::OnClickCloseAwardTip, &ClubBossMainPanel::OnGetReward,
                 &ClubBossMainPanel::OnLevelRewards>
    kBossPanel(panels::ClubWorldBossUIPanel);
const PanelSample kBossSample(panels::ClubWorldBossUIPanel, {.player = "member"});

}  // namespace
}  // namespace game::club_boss
