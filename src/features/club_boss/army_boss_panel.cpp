#include "data/club/club_boss_data_center.h"
#include "data/club/club_data_center.h"
#include "data/items/cost.h"
#include "data/role/role_data_center.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"
#include "enums/data_types.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "features/club_boss/boss_fight.h"
#include "features/club_boss/level_strip.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ClubArmyBossPanel.h"
#include "panels/ClubWorldBossDonatePanel.h"
#include "panels/TotalRankingPanel.h"
#include "protocol/clubboss.h"
#include "shell/ask.h"
#include "shell/format_number.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/by_column.h"
#include "tables/rows/clubs.h"
#include "tables/rows/constants.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/pager.h"
#include "widgets/items/place_rewards.h"
#include "widgets/parts/show_count.h"
#include "widgets/players/ranking.h"
#include "widgets/stage/display_model_manager.h"

namespace game::club_boss {
namespace {

using Boss = ClubBossDataCenter;

constexpr int32_t kArmyRanking = 16;  // of the rankings' screen

// The army's bosses, level by level, with who has hurt them most and what they give. This screen opens with
// the scene ArmyBoss alone. The ladder of bosses on the club's grounds is in boss_panel.cpp.
class ClubBossUIPanel : public PanelOf<panels::ClubArmyBossPanel> {
 public:
  void OnOpen() override {
    ranks->SetActive(false);
    prizes->SetActive(false);
    pager->onTurn = [this](int place) {
      follows_ = false;
      MoveBoss(place);
    };
    first_kills->onCollect = [](const RewardLine& line) { Collect(line.id, kFirstKill); };
    later_kills->onCollect = [](const RewardLine& line) { Collect(line.id, kLaterKill); };
    Watch(EmDataType::ARMY_BOSS_INFOLIST, &ClubBossUIPanel::ShowFights);
    Watch(EmDataType::ARMY_BOSS_HURTRANKLIST, &ClubBossUIPanel::ShowRanks);
    Listen(EmDataType::ARMY_BOSS_BUYCOUNT, &ClubBossUIPanel::BuyFightCountCallBack);
    AskWith(&ClubBossUIPanel::AskForFights);
    follows_ = true;
    MoveBoss(0);
  }

  void OnFight() { FightBoss(shown_, panels::ClubArmyBossPanel); }

  KXTask<> ClickAddFightCount() {
    const int32_t vip = RoleDataCenter::Info().vipLv;
    const auto rows = ArmyBossBuyTemplateVODataCenter::All();
    if (rows.empty()) co_return;
    const auto row =
        FirstBy<&ArmyBossBuyTemplateVO::vip>(std::min(vip, rows.back().vip));  // the last holds on
    if (!Boss::State().clubBossInfo || !row || Boss::BuyLimitAtVip(vip) < 1 || TellIfNoneIsLeft()) co_return;
    const Cost price(EItemType::Diamond, 0, row->price);
    const auto asking = Ask(TextOf("ArmyBoss_AskFight"), price);
    const bool agreed = co_await asking;
    if (agreed && price.Check()) ClubbossCGMessage::CG_ClubBoss_Buy_BattleCount();
  }
  void ClickRank_Damage() {
    ranks->SetActive(true);
    place_rewards->Show(
        PlaceRewards<&ArmyBossRankingTemplateVO::lowerLimit, &ArmyBossRankingTemplateVO::topLimit>());
    ClubbossCGMessage::CG_Get_Club_BossRanking();
  }
  void ClickRank_Army() {
    if (RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::Ranking))
      Open(panels::TotalRankingPanel, kArmyRanking);
  }
  void OnResetInfoRankClicked() { Open(panels::ClubWorldBossDonatePanel); }
  void ClickGetReward() {
    prizes->SetActive(true);
    first_kills->Show(LinesOf(Boss::firstKillRewards()));
    later_kills->Show(LinesOf(Boss::reKillRewards()));
  }
  void ClickClose() {
    ranks->SetActive(false);
    prizes->SetActive(false);
  }

 private:
  static constexpr int32_t kFirstKill = 1, kLaterKill = 2;  // whose reward is asked for

  void AskForFights() { ClubbossCGMessage::CG_Get_Club_BossInfo(); }

  static void Collect(int32_t level, int32_t kill) {
    ClubbossCGMessage::CG_Get_ClubBoss_Lv_Reward(level, kill, true);
  }
  // A later kill's reward is for each member once, so its title counts those who have it.
  static std::string TitleOf(const ArmyBossRewardData& reward) {
    std::string title = TextOf("Club_SendItemLevel", reward.lv);
    const auto club = ClubTemplateVODataCenter::GetTemplateVO(ClubDataCenter::ClubLevel(), false);
    if (reward.isFirst || !club) return title;
    const int32_t collected = Boss::GetClubBossRewardAlreadyCount(reward.lv);
    return Join(title, "\n", TextOf("ClubDropsReceiveLimit", collected, club->clubNum));
  }
  static std::vector<RewardLine> LinesOf(const std::vector<ArmyBossRewardData>& rewards) {
    std::vector<RewardLine> lines;
    for (const ArmyBossRewardData& each : rewards)
      lines.push_back({.id = each.lv,
                       .title = TitleOf(each),
                       .rewards = {Amount(each.itemType, each.giftID, 1)},
                       .state = RewardLine::StateOf(each.rwType != ERewardType::EReward_NotCanGet,
                                                    each.rwType == ERewardType::EReward_HadGet)});
    return lines;
  }

  void MoveBoss(int place) {
    const auto rows = ArmyBossTemplateVODataCenter::All();
    if (std::cmp_greater_equal(place, rows.size())) return;
    std::vector<int64_t> boss_levels;
    for (const auto& row : rows) boss_levels.push_back(row.bossLv);
    const ArmyBossTemplateVO& boss = rows[static_cast<size_t>(place)];
    pager->Show(std::move(boss_levels), boss.bossLv);
    shown_ = boss.bossLv;
    name->SetText(TextOf(boss.bossNameId));
    stage->Show(boss.model, /*niceModel=*/false, EmModelDisplayType::ArmyBossModelDisplayInfo);
    const auto strip = LevelStrip(boss.bossLv, rows.back().bossLv);
    for (size_t i = 0; i < std::min(levels.size(), strip.size()); ++i) levels[i]->SetText(strip[i]);
    ShowHealth();
  }
  void ShowHealth() {
    const auto state = BossAt(shown_);
    const float left = state ? Ratio(static_cast<double>(state->hp), static_cast<double>(state->maxHp)) : 1;
    health->SetValue(left, /*notify=*/false);
    health_text->SetText(left > 0 ? Format("{0:P}", left) : TextOf("ArmyBoss_Beaten"));
    fight->SetIsEnabled(MayFight(shown_));
  }
  void ShowFights() {
    const auto& info = Boss::State().clubBossInfo;
    if (!info) return;
    part::ShowCount(fights, info->surplustimes, StaticDataCenter::GetConstVO()->armyBOSSNum);
    // Until the player turns to another, it is the one that the club has come to.
    const auto last = std::ssize(ArmyBossTemplateVODataCenter::All());
    if (follows_) return MoveBoss(static_cast<int>(std::min<int64_t>(info->nowBarrierId, last)) - 1);
    ShowHealth();
  }
  void BuyFightCountCallBack() {
    Toast("ShopBuySuccess");
    ShowFights();
  }
  void ShowRanks() {
    if (const auto& ranked = Boss::State().msgCache) ranking->Show(ranked->roleList, &BossHurtRank::hurt);
  }

  Field<Pager> pager{"pager"};
  Field<UILabel> name{"bossName"}, fights{"fightTimes"}, health_text{"hpNum"};
  Field<UIProgressBar> health{"hp"};
  Field<UIButton3> fight{"fight"};
  Field<std::vector<Ref<UILabel>>> levels{"levels"};
  Field<DisplayModelManager> stage{"stage"};
  Field<Node> ranks{"damageRanks"}, prizes{"levelRewards"};
  Field<Ranking> ranking{"ranking"};
  Field<RewardList> first_kills{"firstKills"}, later_kills{"laterKills"}, place_rewards{"placeRewards"};
  int32_t shown_ = 0;  // the boss's level
  bool follows_ = true;
};

// Who has paid for a new fight against the boss. No message tells that yet, so the layout names nobody.
class ClubWorldBossDonatePanel : public PanelOf<panels::ClubWorldBossDonatePanel> {
 public:
  void OnOpen() override {}
};

const PanelClass<ClubBossUIPanel, &ClubBossUIPanel::OnFight, &ClubBossUIPanel::ClickAddFightCount,
                 &ClubBossUIPanel::ClickRank_Damage, &ClubBossUIPanel::ClickRank_Army,
                 &ClubBossUIPanel::ClickGetReward, &ClubBossUIPanel::ClickClose,
                 &ClubBossUIPanel::OnResetInfoRankClicked>
    kArmyPanel(panels::ClubArmyBossPanel);
const PanelClass<ClubWorldBossDonatePanel> kDonatePanel(panels::ClubWorldBossDonatePanel);
const PanelSample kArmySample(panels::ClubArmyBossPanel, {.player = "member"});

}  // namespace
}  // namespace game::club_boss
