/*
 * Shows the siege's boss from the state in WorldBossDataCenter and leads into a fight or the
 * purchase of one. Opening asks for the data; a WorldBossUpdate runs Redraw, which draws the boss,
 * timers and player ranking and sets a later Follow to ask again. ShowFights ends each full redraw
 * and also runs alone when only the number of fights changes. The club ranking takes another way:
 * ShowClubs sends its own request and draws the answer directly. The end of the file lists the
 * siege among the city's timed events.
 */
#include "data/club/own_club.h"
#include "data/formation/common_formation.h"
#include "data/items/cost.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/world_boss/world_boss_data_center.h"
#include "data_types/WorldBossFightTimesUpdate.h"
#include "data_types/WorldBossUpdate.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "features/city/public/timed_event.h"
#include "features/formation/public/formation.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/WorldBossUIPanel.h"
#include "protocol/boss.h"
#include "protocol/mineral.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/heroes.h"
#include "tables/rows/world_boss.h"
#include "tables/rules/prices.h"
#include "widgets/buttons/button3.h"
#include "widgets/items/award_ctrl.h"
#include "widgets/items/item_marks.h"
#include "widgets/items/reward_list.h"
#include "widgets/players/ranking.h"
#include "widgets/stage/display_model_manager.h"
#include "widgets/texts/count_down_timer.h"

namespace game::world_boss {
namespace {

using WorldBoss = WorldBossDataCenter;

// The boss whom all players attack in turns: how it stands, who has hurt it most, and the way into the fight.
class WorldBossUIPanel : public PanelOf<panels::WorldBossUIPanel> {
 public:
  void OnOpen() override {
    // Makes the next ShowBoss draw its boss in full, even if it is the one shown before.
    shown_ = 0;
    refreshTimer->ShowAs("worldBossTips2");
    nextBossTimer->ShowAs("worldBossTips3");
    Watch(EmDataType::WorldBossUpdate, &WorldBossUIPanel::Redraw);
    Watch(EmDataType::WorldBossFightTimesUpdate, &WorldBossUIPanel::ShowFights);
    AskWith(&WorldBossUIPanel::Request);
  }

  // The cooldown is tested first, so it holds back bought fights as well as free ones. With fights
  // left the way leads to the formation, and the fight starts from its onSaved. A purchase is
  // offered only when none are left, and the player has to click again to use it.
  void OnFightClick() {
    const WorldBossState& state = WorldBoss::State();
    if (!state.fightCoolDown.Passed()) return Toast("worldBossTips54");
    if (state.fightTimes > 0) {
      return formation::Open(
          {.tag = std::string(CommonFormation::WorldBossFormationTag),
           .onSaved = WorldBoss::FightBoss,
           .opponent = Opponent(),
           .refusal = [] { return WorldBoss::State().IsAwake() ? "" : "worldBossTips56"; }});
    }
    if (!MayBuyFight()) return Toast("worldBossTips112");
    BuyFight();
  }
  // The fight's button is off: tells why.
  void OnFightRefused() { Toast(WorldBoss::State().IsAwake() ? "worldBossTips112" : "worldBossTips56"); }

 private:
  // Request and Follow differ only in the call that fetches the boss's data. Both fetch the clubs
  // too, since Redraw does not draw them.
  void Request() {
    WorldBoss::RequestData();
    ShowClubs();
  }

  void Follow() {
    WorldBoss::FollowData();
    ShowClubs();
  }

  // With a daily maximum of 5, a player who has bought 4 may buy one more and one who has bought 5
  // may not. If the settings row is missing, nothing is for sale.
  static bool MayBuyFight() {
    const auto settings = worldBossConsTemplateVODataCenter::GetTemplateVO(1, true);
    return settings && WorldBoss::State().boughtTimes < settings->worldbossMaximumDaily;
  }

  KXTask<> BuyFight() {
    // The count is read once, so the question and the price agree even if the state changes while
    // the player thinks.
    const int32_t bought = WorldBoss::State().boughtTimes;
    const Cost price(EItemType::Diamond, 0, WorldBossFightPrice(bought));
    const auto asking = Ask(TextOf("worldBossTips61", bought), price);
    const bool agreed = co_await asking;
    // The price is checked only after the player has agreed, so the question appears even to one
    // who can't pay.
    if (!agreed || !price.Check()) co_return;
    WorldBoss::BuyFightTimes([](const RequestEnd& end) {
      if (end == RequestEnd::Done) Toast("worldBossTips51");
    });
  }

  void Redraw() {
    constexpr double kPause = 300;  // seconds, after which the server tells what the others have done
    // Cancelling first leaves one pending call, so each redraw starts the 300 seconds anew. This
    // comes before the test for bossInfo, so that a redraw without a boss still leads to another
    // request.
    CancelCall(&WorldBossUIPanel::Follow);
    CallLater(&WorldBossUIPanel::Follow, kPause);
    const WorldBossState& state = WorldBoss::State();
    if (!state.bossInfo) return;
    ShowBoss(static_cast<int32_t>(state.bossInfo->bpssId));
    const bool can_be_fought = state.IsAwake();
    activityEndTimer->ShowAs(state.IsBetweenSieges() ? "worldBoss_next" : "worldBossTips1");
    activityEndTimer->node().SetActive(!state.activityCountDown.Passed());
    activityEndTimer->StartCountDown(state.activityCountDown);
    refreshTimer->node().SetActive(!state.bossRefreshCountDown.Passed());
    refreshTimer->StartCountDown(state.bossRefreshCountDown);
    nextBossTimer->node().SetActive(!state.fightCoolDown.Passed());
    nextBossTimer->StartCountDown(state.fightCoolDown);
    stage->showModelCtrl->SetModelGray(!can_be_fought);

    // The cast comes before the division, which keeps the fraction: 450 of 1000 gives 0.45 for the
    // bar and 45 percent for the label. A maximum of 0 gives an empty bar instead of a division by
    // zero.
    const double health =
        state.bossInfo->maxHp > 0 ? static_cast<double>(state.bossInfo->bossHp) / state.bossInfo->maxHp : 0;
    bossHpBar->SetValue(static_cast<float>(health));
    bossHpLbl->SetText(Format("{0:N2}%", health * 100));
    ranking->Show(state.rankListInfo, &WorldBossRankInfo::hurt);
    if (state.myRankInfo) ranking->ShowOwn(state.myRankInfo->rank, state.myRankInfo->hurt);
    buyBuffBtn->SetIsEnabled(can_be_fought);
    ShowFights();
  }

  // Runs beside Redraw and touches only the clubs' list. If no answer comes, the list stays as it
  // was. A club that is not in the answer gets rank 0 and an empty damage text.
  KXTask<> ShowClubs() {
    constexpr int32_t kOfClubs = 2;
    const auto asking = Send<GC_Get_BossClubRanking_Msg>(BossCGMessage::CG_Get_BossRanking, kOfClubs);
    const auto answer = co_await asking;
    if (!answer) co_return;
    const auto& own = ClubDataCenter::State().clubInfo;
    const auto entry =
        FirstWhere(ItemsOf(answer->clubList), [](const auto& club) { return club->id == OwnShortClubId(); });
    // The view passed to ShowOwn may point into this string, so it has to live through that call.
    const std::string none = TextOf("RankingNoClub");
    clubs->ShowOwn(entry ? entry->rank : 0, entry ? Format("{0:N0}", entry->hurt) : "",
                   {.name = own ? std::string_view(own->clubName) : none});
    clubs->Show(answer->clubList, &BossClubRank::hurt);
  }

  // With no fights left and 2 of 5 purchases used, sells is true: the button stays on and its
  // label changes to the one for buying. With a fight left, sells is false whatever has been
  // bought. A cooldown changes only the hint, not the button; OnFightClick answers the click with
  // a toast.
  void ShowFights() {
    const WorldBossState& state = WorldBoss::State();
    const bool sells = state.fightTimes == 0 && MayBuyFight();
    // The first reason that holds wins: a sleeping boss hides the cooldown, and the cooldown hides
    // the number of fights.
    foreStr->SetText(TextOf(!state.IsAwake()                ? "worldBossTips56"
                            : !state.fightCoolDown.Passed() ? "worldBossTips54"
                            : state.fightTimes > 0          ? "worldBossTips5"
                                                            : "worldBossTips112"));
    fightTimes->SetText(TextOf("worldBossTips11", state.fightTimes));
    fightLabel->SetText(TextOf(sells ? "worldBossTips121" : "worldBossTips12"));
    fightBtn->SetIsEnabled(state.IsAwake() && (sells || state.fightTimes > 0));
  }

  void ShowBoss(int32_t id) {
    // Redraw comes here at each update, so this saves building the model and the reward lists
    // again for the same boss.
    if (id == shown_) return;
    const auto boss = worldBossTemplateVODataCenter::GetTemplateVO(id, true);
    const auto hero = boss ? HeroTemplateVODataCenter::GetTemplateVO(boss->HeroId, true) : nullptr;
    if (!hero) return;
    // Set only once both rows are found, so a failed lookup is tried again at the next redraw.
    shown_ = id;
    bossNameLbl->SetText(Join(TextOf(boss->name), " ", TextOf(boss->Tips, boss->bossLv)));
    MUtils::SetHeroCampIcon(hero->campType, bossCamp);
    stage->Show(hero->model, /*niceModel=*/true, EmModelDisplayType::WorldBossModelDisplayInfo);
    reward->SetRewardData(
        MakeRewardData({boss->killRewardType, boss->killRewardId, int64_t{boss->killRewardNum}}));
    // A lower limit of 999'999 stands for an open end and is passed on as 0: a row from 101 to
    // 999'999 becomes 101 and 0.
    constexpr int32_t kAllOthers = 999'999;
    std::vector<RewardLine> places;
    for (const worldBossRewardTemplateVO& row : WorldBoss::rankRewardList())
      places.push_back(RewardLine::ForPlaces(row.topLimit, row.lowerLimit == kAllOthers ? 0 : row.lowerLimit,
                                             row.rewards()));
    rewards->Show(std::move(places));
  }

  // As the team's panel shows an enemy.
  Shared<MineralMaster> Opponent() const {
    // Uses the boss last drawn, so there is no opponent until ShowBoss has succeeded once.
    const auto boss = worldBossTemplateVODataCenter::GetTemplateVO(shown_, true);
    if (!boss) return nullptr;
    const auto opponent = MakeShared<MineralMaster>();
    opponent->roleId = boss->id;
    opponent->roleName = TextOf(boss->name);
    opponent->image = boss->icon;
    return opponent;
  }

  Field<UILabel> foreStr{"foreStr"}, bossNameLbl{"bossNameLbl"}, bossHpLbl{"bossHpLbl"};
  Field<UILabel> fightTimes{"fightTimes"}, fightLabel{"fightLabel"};
  Field<UICountDownTimer> activityEndTimer{"activityEndTimer"}, refreshTimer{"refreshTimer"};
  Field<UICountDownTimer> nextBossTimer{"nextBossTimer"};
  Field<UISprite> bossCamp{"bossCamp"};
  Field<UIProgressBar> bossHpBar{"bossHpBar"};
  Field<DisplayModelManager> stage{"stage"};
  Field<Ranking> ranking{"ranking"}, clubs{"clubs"};
  Field<RewardList> rewards{"rewards"};
  Field<AwardCtrl> reward{"reward"};
  Field<UIButton3> fightBtn{"fightBtn"}, buyBuffBtn{"buyBuffBtn"};
  // Id of the boss on the stage, or 0 before one has been drawn.
  int32_t shown_ = 0;
};

const PanelClass<WorldBossUIPanel, &WorldBossUIPanel::OnFightClick, &WorldBossUIPanel::OnFightRefused>
    kBossPanel(panels::WorldBossUIPanel);
const PanelSample kBossSample(panels::WorldBossUIPanel, {.player = "veteran"});

// The functions capture nothing, which lets the table be constexpr, and they read the boss's state
// anew at each call.
constexpr city::TimedEvent kSiegeEvents[] = {
    {.function = EmFunctionID::WorldBoss,
     .left = [] { return WorldBoss::State().activityCountDown.Left(); },
     .served = "WorldBossCanFight",
     .between = [] { return WorldBoss::State().IsBetweenSieges(); }}};
const city::TimedEvents kSiegeListed(kSiegeEvents);

}  // namespace
}  // namespace game::world_boss
