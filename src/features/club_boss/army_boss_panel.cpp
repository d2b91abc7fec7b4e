/*
 * Runs the screen where members look through the club's bosses by level, fight the present one,
 * buy more fights and collect rewards for kills. Server data arrives through watched data types,
 * and the handlers read it afresh from ClubBossDataCenter's State(). ShowFights decides whether
 * the view jumps or slides to the present boss; MoveBoss alone changes which boss is in sight,
 * then redraws its health and ranks. Places count from 0 and boss levels from 1, so the code
 * converts by one between them. A second, smaller panel lists the donors.
 */
#include "core/every.h"
#include "data/club/club_boss_data_center.h"
#include "data/club/club_data_center.h"
#include "data/items/cost.h"
#include "data/items/reward_popup.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/role/role_data_center.h"
#include "data_types/ARMY_BOSS_BUYCOUNT.h"
#include "data_types/ARMY_BOSS_HURTRANKLIST.h"
#include "data_types/ARMY_BOSS_INFOLIST.h"
#include "data_types/ARMY_BOSS_REWARDLIST.h"
#include "engine/draw/text_direction.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/markup.h"
#include "engine/ui/progress_bar.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "features/club_boss/boss_fight.h"
#include "features/club_boss/level_strip.h"
#include "framework/anim/capped_time.h"
#include "framework/panels/inner_dialog.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ClubArmyBossPanel.h"
#include "panels/ClubWorldBossDonatePanel.h"
#include "panels/TotalRankingPanel.h"
#include "protocol/clubboss.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/format_number.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/by_column.h"
#include "tables/rows/club.h"
#include "tables/rows/club_boss.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/pager.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/place_rewards.h"
#include "widgets/players/ranking.h"
#include "widgets/stage/display_model_manager.h"
#include "widgets/texts/count_down_timer.h"
#include "widgets/texts/player_name.h"
#include "widgets/texts/rank_mark.h"

namespace game::club_boss {
namespace {

using Boss = ClubBossDataCenter;

constexpr int32_t kArmyRanking = 16;  // of the rankings' screen

// Whether the shown boss can be fought. The sign that he can comes and goes.
class ClubBossStateUI : public Component {
 public:
  // HadFight covers whatever is neither open to a fight nor still ahead: fallen bosses, but also
  // the present one while it can't be fought.
  enum class BossState { CanFight, HadFight, LowLevel };

  void SetState(BossState state, int32_t level) {
    not_yet->SetActive(state == BossState::LowLevel);
    why_not->SetText(TextOf("Club_BossKillLevel", level));
    const bool can = state == BossState::CanFight;
    // ShowHealth calls this at each redraw, so an unchanged answer must not restart the blinking.
    // CanFight twice in a row returns here and the running routine keeps its rhythm; a change
    // stops it and hides the sign first.
    if (std::exchange(blinks_, can) == can) return;
    StopRoutines();
    Point(false);
    constexpr double kSeconds = 3;  // in sight, and as long out of it
    // The lambda owns seen and flips it at each call, so the first call shows the sign, the second
    // hides it, and so on.
    if (can) StartRoutine(Every(kSeconds, [this, seen = false]() mutable { Point(seen = !seen); }));
  }
  // Forgets the blinking besides hiding the sign. With blinks_ left true, the next SetState with
  // CanFight would return early and start no routine.
  void OnDisable() override {
    blinks_ = false;
    Point(false);
  }

 private:
  void Point(bool shown) { can_fight->SetActive(shown); }

  Field<Node> can_fight{"canFight"}, not_yet{"notYet"};
  Field<UILabel> why_not{"notFight"};
  bool blinks_ = false;
};

// One of the three who have hurt the boss most.
class BesiegerLine : public Component {
 public:
  // Null hides the line. ShowRanks relies on that to clear lines without an entry, and reads the
  // first line's active state to learn whether there is anybody to show.
  void Show(const Shared<BossHurtRank>& member) {
    node().SetActive(member != nullptr);
    if (!member) return;
    rank->SetRank(member->ranking);
    MUtils::SetPlayerName(member->nameColor, name, EscapeMarkup(member->nickname));
    damage->SetText(MUtils::FormatNumber(member->hurt));
  }

 private:
  Field<RankMark> rank{"rank"};
  Field<UILabel> name{"playerName"}, damage{"hurt"};
};

// The club's bosses, level by level, with who has hurt the present one most and what they give. The ladder on
// the club's grounds, which leads here, is in boss_panel.cpp.
class ClubBossUIPanel : public PanelOf<panels::ClubArmyBossPanel> {
 public:
  // The dialogs are set before the watches, since UpdateRewardList fills its lists only while the
  // rewards' dialog is active.
  void OnOpen(bool with_rewards) override {
    ranks->Show(false);
    prizes->Show(with_rewards);
    // A turn by hand ends the following: from then on ShowFights refreshes the numbers but leaves
    // the view where the player put it, until the panel is opened again.
    pager->onTurn = [this](int place) {
      follows_ = false;
      TurnTo(place);
    };
    // The line's id is the boss level that LinesOf put there, so it goes straight to Collect. A
    // level can stand in both lists, hence the kind of kill beside it.
    first_kills->onCollect = [this](const RewardLine& line) { Collect(line.id, kFirstKill); };
    later_kills->onCollect = [this](const RewardLine& line) { Collect(line.id, kLaterKill); };
    Watch(EmDataType::ARMY_BOSS_INFOLIST, &ClubBossUIPanel::ShowFights);
    Watch(EmDataType::ARMY_BOSS_HURTRANKLIST, &ClubBossUIPanel::ShowRanks);
    Watch(EmDataType::ARMY_BOSS_REWARDLIST, &ClubBossUIPanel::UpdateRewardList);
    Listen(EmDataType::ARMY_BOSS_BUYCOUNT, &ClubBossUIPanel::BuyFightCountCallBack);
    AskWith(&ClubBossUIPanel::Ask);
    donors->SetActive(!Boss::State().donors.empty());
    // SlideIn sets slides_ back only at its end, so a slide cut short would leave it true and the
    // pictures off their places. Both are reset for the new opening.
    follows_ = true;
    slides_ = false;
    Shift(0, 0);
    // Starts at the boss seen last, so that ShowFights can let it leave and bring in the next. A
    // seen level of 4 gives place 3; 0 is raised to 1 and gives place 0.
    MoveBoss(std::max(Boss::State().seenArmyBoss, 1) - 1);
  }

  void OnFight() { FightBoss(shown_, {panels::ClubArmyBossPanel, {/*with_rewards=*/false}}); }
  // The model works as a button only at rest, because during a slide shown_ may still be the boss
  // that is leaving.
  void ClickBoss() {
    if (!slides_) OnFight();
  }

  // The info is tested first because TellIfNoneIsLeft reads it without a test of its own. That
  // function also shows its own message, so nothing is added here.
  KXTask<> ClickAddFightCount() {
    if (!Boss::State().clubBossInfo || TellIfNoneIsLeft()) co_return;
    const auto row = OneMoreFight();
    if (!row) co_return Toast("WorldBoss_Remain_BuyFightTimes_NotEnough");
    const Cost price(EItemType::Diamond, 0, row->price);
    const auto asking = game::Ask(TextOf("ArmyBoss_AskFight"), price);
    const bool agreed = co_await asking;
    if (!agreed || !price.Check()) co_return;
    // Compares pointers to table rows: the same row means that the agreed price still holds.
    // Otherwise all starts again, and the player is asked at the new price or told that no fight
    // can be bought.
    if (OneMoreFight() == row) {
      ClubbossCGMessage::CG_ClubBoss_Buy_BattleCount();
    } else {
      ClickAddFightCount();  // the VIP level has risen meanwhile, and the price with it
    }
  }
  // Opens the dialog with what is at hand and asks for a new ranking, which ShowRanks fills in
  // once it has come.
  void ClickRank_Damage() {
    ranks->Show(true);
    place_rewards->Show(
        PlaceRewards<&ArmyBossRankingTemplateVO::lowerLimit, &ArmyBossRankingTemplateVO::topLimit>());
    ClubbossCGMessage::CG_Get_Club_BossRanking();
  }
  void ClickRank_Army() {
    if (RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::Ranking))
      Open(panels::TotalRankingPanel, kArmyRanking);
  }
  void OnResetInfoRankClicked() { Open(panels::ClubWorldBossDonatePanel); }
  // The dialog must be shown first, as UpdateRewardList leaves the lists alone while it is
  // inactive.
  void ClickGetReward() {
    prizes->Show(true);
    UpdateRewardList();
  }
  void ClickGetAll() { Collect(kAll, kAll); }
  void ClickClose() {
    ranks->Show(false);
    prizes->Show(false);
  }

 private:
  static constexpr int32_t kAll = 0, kFirstKill = 1, kLaterKill = 2;  // whose reward is asked for
  static constexpr float kSlideSeconds = 0.35f, kSlideWidth = 320, kLevelWidth = 78;

  // Its price, which depends on the VIP level; null where none can be bought.
  static Ptr<const ArmyBossBuyTemplateVO> OneMoreFight() {
    const int32_t vip = RoleDataCenter::Info().vipLv;
    const auto rows = ArmyBossBuyTemplateVODataCenter::All();
    // The test for an empty table has to come before rows.back() is read.
    if (rows.empty() || Boss::BuyLimitAtVip(vip) < 1) return nullptr;
    // The rows must end with the highest VIP level. If that is 10, a player of level 12 is looked
    // up as 10, and one of level 7 as 7.
    return FirstBy<&ArmyBossBuyTemplateVO::vip>(std::min(vip, rows.back().vip));  // the last holds on
  }
  void Ask() {
    ClubbossCGMessage::CG_Get_Club_BossInfo();
    ClubbossCGMessage::CG_ClubBoss_Lv_Reward_List();
    ClubbossCGMessage::CG_Get_Club_BossRanking();
  }

  // Gathers the bags for the popup before asking, while the lists still mark them as ready; the
  // answer only tells whether it worked. With no bag ready nothing is sent, and after a failure
  // there is neither a popup nor a request for the new list.
  KXTask<> Collect(int32_t level, int32_t kill) {
    Rewards bags;
    for (const auto& list : {Boss::firstKillRewards(), Boss::reKillRewards()}) {
      for (const ArmyBossRewardData& each : list) {
        // Level 7 with kFirstKill wants the entry of level 7 with isNew set, with kLaterKill the
        // one without it. With kAll as the level, the kind isn't looked at.
        const bool wanted = level == kAll || (each.lv == level && each.isNew == (kill == kFirstKill));
        if (wanted && each.rwType == ERewardType::EReward_CanGet)
          bags.push_back(Amount(each.itemType, each.giftID, 1));
      }
    }
    if (bags.empty()) co_return;
    const auto asking =
        Send<GC_Get_ClubBoss_Lv_Reward_Msg>(ClubbossCGMessage::CG_Get_ClubBoss_Lv_Reward, level, kill);
    const auto collected = co_await asking;
    if (!collected) co_return;
    ClubbossCGMessage::CG_ClubBoss_Lv_Reward_List();
    CommonRewardPanel::Show(bags.ToRewardData());
  }
  // The first bag is for each member once, so its title counts those who have it.
  static std::string TitleOf(const ArmyBossRewardData& reward) {
    const std::string title = TextOf("Club_SendItemLevel", reward.lv);
    if (!reward.isNew) return title;
    const auto club = ClubTemplateVODataCenter::GetTemplateVO(ClubDataCenter::ClubLevel(), false);
    // Without a row for the club's level there is no limit to count against, so the title stays
    // plain.
    if (!club) return title;
    const int32_t collected = Boss::GetClubBossRewardAlreadyCount(reward.lv);
    return Join(title, "\n", TextOf("ClubDropsReceiveLimit", collected, club->clubNum));
  }
  // StateOf takes two answers, whether the reward is earned and whether it is already collected.
  // One that can be collected now gives true and false.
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
  // The caption, the dot and the button for collecting all follow any news. The lists are built
  // only while their dialog is open, which is why ClickGetReward calls this again.
  void UpdateRewardList() {
    const bool waits = Boss::HasCanGetReward();
    reward_caption->SetText(TextOf(waits ? "WordBoss_Icon_Award" : "Club_LookReward"));
    reward_dot->SetActive(waits);
    collect_all->SetActive(waits);
    if (!prizes->node().IsActive()) return;
    // Few ever beat a boss again, with another club.
    const auto later = LinesOf(Where(Boss::reKillRewards(), [](const ArmyBossRewardData& each) {
      return each.rwType == ERewardType::EReward_CanGet;
    }));
    first_kills->Show(LinesOf(Boss::firstKillRewards()));
    later_kills->Show(later);
    // Only rewards ready to be collected were kept, so this part disappears when the last of them
    // is taken.
    later_part->SetActive(!later.empty());
  }

  // How far the boss and the strip of levels stand beside their places, in the direction of reading.
  void Shift(float boss, float level) {
    stage->node().SetPosition({boss * ReadingWay(), 0, 0});
    strip->SetPosition({level * ReadingWay(), 0, 0});
  }
  void TurnTo(int place) {
    // Has to be worked out before MoveBoss overwrites shown_. From level 3 to place 5 it is 5 + 1
    // - 3 = 3, clamped to 1; to place 0 it is -2, clamped to -1; to place 2 it is 0, and nothing
    // slides.
    const auto step = static_cast<float>(std::clamp(place + 1 - shown_, -1, 1));
    MoveBoss(place);
    if (step != 0) StartRoutine(SlideIn(step), "slide");
  }
  // MoveBoss has already put the new boss in, so this starts it a full width away and brings it
  // home. With step 1, halfway leaves the boss at 320 * 0.5 = 160 and the strip at 78 * 0.5 = 39.
  Routine SlideIn(float step) {
    slides_ = true;
    co_await Over(kSlideSeconds, [this, step](float way) {
      Shift(step * kSlideWidth * (1 - way), step * kLevelWidth * (1 - way));
    });
    slides_ = false;
  }
  // The boss that fell since the player was here leaves, and the next one comes.
  Routine MoveDeathBoss(int32_t fallen, int32_t next) {
    constexpr float kSecondsToSee = 0.8f;
    MoveBoss(fallen - 1);
    // Set during the pause too, so that news can't move the view meanwhile. SlideIn clears it:
    // ShowFights starts this only with fallen below next, which gives TurnTo a step of 1.
    slides_ = true;
    co_await CappedSeconds(kSecondsToSee);
    // The boss leaves by the side from which the next one enters, while the strip runs on in one
    // direction: out to -78, then in from 78.
    co_await Over(kSlideSeconds, [this](float way) { Shift(kSlideWidth * way, -kLevelWidth * way); });
    TurnTo(next - 1);
  }

  // place must not be negative, as the comparison stops only those past the last row. For these
  // the boss in sight stays.
  void MoveBoss(int place) {
    const auto rows = ArmyBossTemplateVODataCenter::All();
    if (std::cmp_greater_equal(place, rows.size())) return;
    std::vector<int64_t> boss_levels;
    for (const auto& row : rows) boss_levels.push_back(row.bossLv);
    const ArmyBossTemplateVO& boss = rows[static_cast<size_t>(place)];
    pager->Show(std::move(boss_levels), boss.bossLv);
    shown_ = boss.bossLv;
    name->SetText(TextOf(boss.bossNameId));
    const auto state = BossAt(shown_);
    // A boss without news from the server counts as unbeaten. A beaten one is gray and is given no
    // poses.
    const bool beaten = state && state->hp < 1;
    stage->Show(boss.model, /*niceModel=*/false, EmModelDisplayType::ArmyBossModelDisplayInfo,
                {.isModelGray = beaten});
    static constexpr ModelAnimation kPoses[] = {
        {"ChuSheng01", 0, true}, {"DaiJi01", 10}, {"ZhanDouDaiJi01", 0}};
    if (!beaten) stage->showModelCtrl->SetAnimaArray(kPoses);
    const auto strip_texts = LevelStrip(boss.bossLv, rows.back().bossLv);
    // The number of labels is up to the scene, so the loop ends with the shorter of the two lists.
    for (size_t i = 0; i < std::min(levels.size(), strip_texts.size()); ++i)
      levels[i]->SetText(strip_texts[i]);
    // Both read shown_, so they must follow its change.
    ShowHealth();
    ShowRanks();
  }
  // Without news of the shown boss the bar stands full. With 250 of 1000 left it stands at a
  // quarter, and the text gives the percentage; at 0 the text says that the boss is beaten.
  void ShowHealth() {
    const auto state = BossAt(shown_);
    const float left = state ? Ratio(static_cast<double>(state->hp), static_cast<double>(state->maxHp)) : 1;
    health->SetValue(left, /*notify=*/false);
    health_text->SetText(left > 0 ? Format("{0:P}", left) : TextOf("ArmyBoss_Beaten"));
    const auto& info = Boss::State().clubBossInfo;
    const Deadline revives = info ? Deadline(info->bossReliveTime) : Deadline();
    // The countdown and the fight button share one test, so exactly one of them is in sight.
    revival->node().SetActive(!revives.Passed());
    revival->ShowAs("ClubBoss_Revives");
    revival->StartCountDown(revives);
    fight->node().SetActive(revives.Passed());
    fight->SetIsEnabled(MayFight(shown_));
    using enum ClubBossStateUI::BossState;
    // BossAt finds nothing without the info, so a state proves that info may be read. With
    // nowBarrierId 3 and a known boss 5 in sight, the sign gets LowLevel and names level 4; boss 2
    // gives HadFight. Without a state now equals shown_, which also ends in HadFight.
    const int32_t now = state ? info->nowBarrierId : shown_;
    sign->SetState(MayFight(shown_) ? CanFight : shown_ > now ? LowLevel : HadFight, shown_ - 1);
  }
  void ShowFights() {
    const auto& info = Boss::State().clubBossInfo;
    if (!info) return;
    fights->SetText(FightsLeft());
    const auto last = static_cast<int32_t>(ArmyBossTemplateVODataCenter::All().size());
    // Held to the last row, so that now - 1 stays within the table when the club's step lies past
    // it.
    const int32_t now = std::min(info->nowBarrierId, last);
    const int32_t seen = Boss::SeeArmyBoss(now);
    if (!follows_ || slides_) return ShowHealth();
    // Until the player turns to another, it is the one that the club has come to.
    if (seen < 1 || seen >= now) return MoveBoss(now - 1);
    // With seen 3 and now 5, boss 3 is shown once more and leaves, and boss 5 comes in; 4 is
    // passed over.
    StartRoutine(MoveDeathBoss(seen, now), "slide");
  }
  void BuyFightCountCallBack() {
    Toast("ShopBuySuccess");
    ShowFights();
  }
  // The full ranking is filled whichever boss is in sight. The three lines take the same list only
  // if that boss is the present one.
  void ShowRanks() {
    const auto& ranked = Boss::State().msgCache;
    const auto& info = Boss::State().clubBossInfo;
    if (ranked) {
      ranking->Show(ranked->roleList, &BossHurtRank::hurt);
      const auto own = FirstWhere(ItemsOf(ranked->roleList), [](const auto& member) {
        return member->rolekey == RoleDataCenter::Info().roleKey;
      });
      // Zeros stand for a player who isn't in the list.
      ranking->ShowOwn(own ? own->ranking : 0, own ? own->hurt : 0);
    }
    const bool is_present = ranked && info && info->nowBarrierId == shown_;
    for (size_t i = 0; i < top3.size(); ++i) {
      const auto member = is_present ? EntryAt(ItemsOf(ranked->roleList), static_cast<int32_t>(i)) : nullptr;
      // Members without damage get no line, so the first line can stay hidden although the list
      // has entries.
      top3[i]->Show(member && member->hurt > 0 ? member : nullptr);
    }
    // Of those who fell before, nobody knows it any more.
    const bool has_some = top3[0]->node().IsActive();
    no_ranks->node().SetActive(!has_some);
    // With the club at boss 4 and no lines to show, this part is hidden for boss 3 but stays for 4
    // and 5, with the note from no_ranks.
    hurt_most->SetActive(has_some || (ranked && info && shown_ >= info->nowBarrierId));
  }

  Field<Pager> pager{"pager"};
  Field<UILabel> name{"bossName"}, fights{"fightTimes"}, health_text{"hpNum"}, no_ranks{"noRanks"};
  Field<UILabel> reward_caption{"rewardCaption"};
  Field<UIProgressBar> health{"hp"};
  Field<UIButton3> fight{"fight"};
  Field<UICountDownTimer> revival{"revival"};
  Field<ClubBossStateUI> sign{"sign"};
  Field<std::vector<Ref<UILabel>>> levels{"levels"};
  Field<std::vector<Ref<BesiegerLine>>> top3{"top3"};
  Field<DisplayModelManager> stage{"stage"};
  Field<Node> strip{"levelStrip"}, later_part{"laterPart"};
  Field<InnerDialog> ranks{"damageRanks"}, prizes{"levelRewards"};
  Field<Node> hurt_most{"hurtMost"}, donors{"donors"}, reward_dot{"rewardDot"}, collect_all{"collectAll"};
  Field<Ranking> ranking{"ranking"};
  Field<RewardList> first_kills{"firstKills"}, later_kills{"laterKills"}, place_rewards{"placeRewards"};
  int32_t shown_ = 0;  // the boss's level
  // Whether ShowFights may move the view to the present boss.
  bool follows_ = true;
  // While true, clicks on the model do nothing and news doesn't move the view.
  bool slides_ = false;
};

// Somebody who has paid for a new fight.
class ClubWorldBossDonateItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    rank->SetText(Join(nDataIndex + 1));
    name->SetText(EscapeMarkup(Data<DonateRank>()->nickname));
  }

 private:
  Field<UILabel> rank{"rank"}, name{"playerName"};
};

// Who has paid for new fights against the boss.
class ClubWorldBossDonatePanel : public PanelOf<panels::ClubWorldBossDonatePanel> {
 public:
  // Reads the donors once and watches nothing, so the list in sight stays as it was on opening.
  void OnOpen() override { donors->SetInfoList(Boss::State().donors, donor); }

 private:
  Field<UISuperGrid> donors{"donors"};
  Field<ClubWorldBossDonateItem> donor{"donor"};
};

const ComponentClass<ClubBossStateUI> kSignClass;
const ComponentClass<BesiegerLine> kBesiegerClass;
const ComponentClass<ClubWorldBossDonateItem> kDonorClass;

// The click handlers are template arguments, so one renamed or removed in the class must be
// changed here too, or the build fails.
const PanelClass<ClubBossUIPanel, &ClubBossUIPanel::OnFight, &ClubBossUIPanel::ClickAddFightCount,
                 &ClubBossUIPanel::ClickRank_Damage, &ClubBossUIPanel::ClickRank_Army,
                 &ClubBossUIPanel::ClickGetReward, &ClubBossUIPanel::ClickGetAll,
                 &ClubBossUIPanel::ClickClose, &ClubBossUIPanel::ClickBoss,
                 &ClubBossUIPanel::OnResetInfoRankClicked>
    kArmyPanel(panels::ClubArmyBossPanel);
const PanelClass<ClubWorldBossDonatePanel> kDonatePanel(panels::ClubWorldBossDonatePanel);
const PanelSample kArmySample(panels::ClubArmyBossPanel, {.player = "member"});
const PanelSample kDonateSample(panels::ClubWorldBossDonatePanel,
                                {.player = "member", .before = [] {
                                   // Fills the shared State() beforehand, because OnOpen only
                                   // reads the list there and sends no request.
                                   auto& donors = Boss::State().donors;
                                   for (const std::string_view name : {"Marigold", "Juniper", "Old Fennel"}) {
                                     donors.push_back(MakeShared<DonateRank>());
                                     donors.back()->nickname = name;
                                   }
                                 }});

}  // namespace
}  // namespace game::club_boss
