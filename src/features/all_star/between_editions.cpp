/*
 * Draws three screens for the time between two championships: the warm-up with the player's chance
 * of an invitation, the arena ranking behind it, and the final places of the last edition. Each
 * one sets up its handlers in OnOpen before AskWith, then draws from the answers that come in. The
 * first and the last also hand each step to FollowStep, and draw nothing for it when that returns
 * true.
 */
#include <algorithm>

#include "data/all_star/all_star_data_center.h"
#include "data/arena/arena_new_data_center.h"
#include "data/dots/dots.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/role/debts.h"
#include "data/role/role_data_center.h"
#include "data_types/ALLSTAR_EIGHTSTRONG.h"
#include "data_types/ALLSTAR_GETSTEP.h"
#include "data_types/ArenaNew_CG_Show_Arenanew.h"
#include "data_types/RANKING_ARENANEW.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/palette.h"
#include "engine/ui/label.h"
#include "engine/ui/markup.h"
#include "enums/functions.h"
#include "enums/red_points.h"
#include "features/all_star/follow_step.h"
#include "features/all_star/rewards.h"
#include "features/city/public/timed_event.h"
#include "features/profiles/public/profile.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/AllStarChampionBattlePanel.h"
#include "panels/AllStarLastRankPanel.h"
#include "panels/AllStarPreheatingPanel.h"
#include "panels/AllStarPreheatingRankPanel.h"
#include "panels/ArenaPanel_new.h"
#include "protocol/rank.h"
#include "protocol/read_fields.h"
#include "shell/texts.h"
#include "tables/rows/all_star.h"
#include "tables/static_data_center.h"
#include "widgets/players/ranking.h"
#include "widgets/stage/stand_figure.h"
#include "widgets/texts/count_down_timer.h"
#include "widgets/texts/player_name.h"

namespace game::all_star {
namespace {

// The server's championship is held again and again. These screens fill the time between two editions.
constexpr int32_t kArena = 188;  // the function
// Ranks 1 to 16 of the arena are invited, and ranks 1 to 4 of the last championship come again
// whatever their arena rank.
constexpr int32_t kQualified = 16, kInvitedAgain = 4;

void AskForStep() { AllstarCGMessage::CG_AllStar_GetStep(true); }

void GoToArena() {
  if (CheckNoDebt(kArena) && RoleDataCenter::IsFunctionOpenedAndShowTips(kArena))
    Open(panels::ArenaPanel_new);
}

// The warm-up: the best of the arena are invited.
class UIAllStarPreheatPanel : public PanelOf<panels::AllStarPreheatingPanel> {
 public:
  void OnOpen() override {
    SetDot(EmRedPointType::AllStarOpen, 0);  // the sources of its points are a way here, too
    rewards_->Show(RewardsOf(kKnockout));
    // Cleared before anything can draw: ShowPlace puts this flag above the arena rank, so a value
    // from an earlier opening would hide the rank.
    comes_again_ = false;
    Watch(EmDataType::ALLSTAR_GETSTEP, &UIAllStarPreheatPanel::ShowStep);
    Listen(EmDataType::ALLSTAR_EIGHTSTRONG, &UIAllStarPreheatPanel::ReceiveLastPlaces);
    if (RoleDataCenter::IsFunctionOpened(kArena)) {
      Watch(EmDataType::ArenaNew_CG_Show_Arenanew, &UIAllStarPreheatPanel::ShowPlace);
    } else {
      // Without the arena nothing here watches its data. This text stays until ReceiveLastPlaces
      // calls ShowPlace, which replaces it only for a returning player or with a season at hand.
      place_->SetText(TextOf("allstar_noRank"));
    }
    AskWith(&UIAllStarPreheatPanel::Ask);
  }
  void OnClickArenaButton() { GoToArena(); }
  void OnClickArena() {
    if (RoleDataCenter::IsFunctionOpenedAndShowTips(kArena)) Open(panels::AllStarPreheatingRankPanel);
  }

 private:
  void Ask() {
    AskForStep();
    if (RoleDataCenter::IsFunctionOpened(kArena)) ArenanewCGMessage::CG_Show_Arenanew(true);
    // With no step known, or at a sortId of 1 or less, the last places are not asked for, and
    // comes_again_ stays false unless such an answer comes for another reason.
    const auto step = LocalStars::GetAllStarData();
    if (step && step->sortId > 1) LocalStars::SendTop8List();
  }
  void ReceiveLastPlaces(const Shared<GC_AllStar_EightStrong_Msg>& msg) {
    // Both must hold for the same entry: rank 4 with the player's own roleKey counts, rank 5 does
    // not.
    comes_again_ = std::ranges::any_of(ItemsOf(msg->rankList), [](const auto& player) {
      return player->rank <= kInvitedAgain && player->roleKey == RoleDataCenter::Info().roleKey;
    });
    ShowPlace();
  }
  void ShowStep() {
    if (FollowStep(*this)) return;
    stage_->SetText(LocalStars::GetCurFightstateDes(std::max(LocalStars::CurrentStep(), 1)));
    left_->StartCountDown(LocalStars::State().nextStep);
  }
  void ShowPlace() {
    if (comes_again_) {
      place_->SetText(TextOf("AllStar_InvitedAgain"));
      return place_->SetColor(palette::kGain);
    }
    const auto season = ArenaNewDataCenter::State().ArenaNewData;
    if (!season) return;
    // A rank of 0 means no place but would pass as within 16, hence has_place. Rank 16 gets the
    // colour of a gain, rank 17 that of a lack.
    const bool has_place = season->rank > 0, invited = has_place && season->rank <= kQualified;
    place_->SetText(has_place ? TextOf("worldBossTips22", season->rank, kQualified)
                              : TextOf("AllStar_NoPlace", kQualified));
    place_->SetColor(invited ? palette::kGain : palette::kLack);
  }

  bool comes_again_ = false;  // whatever his place in the arena
  Field<RewardList> rewards_{"rewards"};
  Field<UILabel> stage_{"stage"}, place_{"arenaPlace"};
  Field<UICountDownTimer> left_{"left"};
};

// The arena's ranking as far as the championship looks at it.
class UIAllStarArenaRankPanel : public PanelOf<panels::AllStarPreheatingRankPanel> {
 public:
  void OnOpen() override {
    Listen(EmDataType::RANKING_ARENANEW, &UIAllStarArenaRankPanel::ShowRanking);
    AskWith(&UIAllStarArenaRankPanel::Ask);
  }
  void OnClickArenaButton() { GoToArena(); }

 private:
  static constexpr int32_t kArenaRanking = 34;

  void Ask() { RankCGMessage::CG_Show_Rank(kArenaRanking, true); }
  void ShowRanking(const Shared<GC_ArenanewShow_Rank_Msg>& msg) {
    // Answers with another rankType can reach this handler; only the ranking asked for is drawn.
    if (msg->rankType != kArenaRanking) return;
    // The list is built anew because it is cut below, and the message should keep its full length.
    const auto best = MakeShared<List<Shared<ArenanewRankInfo>>>(ItemsOf(msg->arenanewRankInfoList));
    const auto rules = StaticDataCenter::GetAllStarVO();
    // The smaller size wins because resize would otherwise lengthen a short list with null
    // entries: with a limit of 16, 40 entries become 16 and 10 stay 10. Without the rules the list
    // stays whole.
    if (rules) best->resize(std::min<size_t>(best->size(), rules->rankingListNum));
    ranking_->Show(best, &ArenanewRankInfo::point);
    if (const auto season = ArenaNewDataCenter::State().ArenaNewData)
      ranking_->ShowOwn(season->rank, season->point);
  }

  Field<Ranking> ranking_{"ranking"};
};

// The card shows the player's team of the arena: between two editions nobody has one of the championship.
void ShowCard(int64_t player) { profiles::Open(player, OtherPlayerInfoType::ArenaNew); }

// One of the best three of the last edition.
class UIAllStarRankRoleCtrl : public Component {
 public:
  void SetData(const Shared<AllStarEightStrongBean>& player) {
    player_ = player;
    constexpr float kHeight = 210;
    StandFigure(*figure_, player->figureId, kHeight);
    // The name is a player's own text, so its markup is escaped before the label gets it.
    MUtils::SetPlayerName(player->nameColor, name_, EscapeMarkup(player->roleName));
  }
  void OnShowDetailTeam() {
    if (player_) ShowCard(player_->roleKey);
  }

 private:
  Shared<AllStarEightStrongBean> player_;
  Field<UIModel> figure_{"figure"};
  Field<UILabel> name_{"championName"};
};

// Between two editions: how the last one ended.
class UIAllStarLastRankPanel : public PanelOf<panels::AllStarLastRankPanel> {
 public:
  void OnOpen() override {
    ranking_->isOfKnockout = true;
    // The ranking hands over general records, so the roleKey is read by its field name. The
    // handler is set before the list is asked for.
    ranking_->onTap = [](const Shared<MessageRecord>& player) { ShowCard(ReadNumber(*player, {"roleKey"})); };
    Watch(EmDataType::ALLSTAR_GETSTEP, &UIAllStarLastRankPanel::ShowStep);
    Listen(EmDataType::ALLSTAR_EIGHTSTRONG, &UIAllStarLastRankPanel::ShowPlayers);
    AskWith(&UIAllStarLastRankPanel::Ask);
  }
  void OnClickPlayback() { Open(panels::AllStarChampionBattlePanel, true); }

 private:
  void Ask() {
    AskForStep();
    LocalStars::SendTop8List();
  }
  void ShowStep() {
    if (!FollowStep(*this)) left_->StartCountDown(LocalStars::State().nextStep);
  }

  void ShowPlayers(const Shared<GC_AllStar_EightStrong_Msg>& msg) {
    // Works on a copy, so the message keeps its order. The podium is filled by position after
    // sorting: ranks 3, 1, 2 stand as 1, 2, 3, and equal ranks keep the order they came in.
    auto players = ItemsOf(msg->rankList);
    std::ranges::stable_sort(players, {}, [](const auto& player) { return player->rank; });
    // With two players and three stands, the third stand is left untouched, and a tap on it does
    // nothing if it was never filled.
    for (size_t place = 0; place < std::min(podium_.size(), players.size()); ++place)
      podium_[place]->SetData(players[place]);
    ranking_->Show(MakeShared<List<Shared<AllStarEightStrongBean>>>(players),
                   [](const AllStarEightStrongBean& player) { return PlaceName(player.rank); });
  }

  Field<std::vector<Ref<UIAllStarRankRoleCtrl>>> podium_{"podium"};
  Field<Ranking> ranking_{"ranking"};
  Field<UICountDownTimer> left_{"left"};
};

const ComponentClass<UIAllStarRankRoleCtrl, &UIAllStarRankRoleCtrl::OnShowDetailTeam> kPodiumClass;
const PanelClass<UIAllStarPreheatPanel, &UIAllStarPreheatPanel::OnClickArenaButton,
                 &UIAllStarPreheatPanel::OnClickArena>
    kWarmUpPanel(panels::AllStarPreheatingPanel);
const PanelClass<UIAllStarArenaRankPanel, &UIAllStarArenaRankPanel::OnClickArenaButton> kArenaPanel(
    panels::AllStarPreheatingRankPanel);
const PanelClass<UIAllStarLastRankPanel, &UIAllStarLastRankPanel::OnClickPlayback> kLastPanel(
    panels::AllStarLastRankPanel);
const PanelSample kWarmUpSample(panels::AllStarPreheatingPanel, {.player = "star1"});
// The arena panel reads the season for the player's own row but doesn't ask for it, so the sample
// asks beforehand.
const PanelSample kArenaSample(panels::AllStarPreheatingRankPanel,
                               {.player = "star1",
                                .before = [] { ArenanewCGMessage::CG_Show_Arenanew(true); }});
const PanelSample kLastSample(panels::AllStarLastRankPanel, {.player = "star9"});

constexpr int32_t kRestingStep = 1;  // between two championships
// The event counts as between editions while the current step is kRestingStep, which is tested
// anew at each call.
constexpr city::TimedEvent kAllStarEvents[] = {
    {.function = EmFunctionID::AllStar,
     .left = AllStarDataCenter::GetAllStarCountdown,
     .visited = "AllStarOpen",
     .between = [] { return AllStarDataCenter::CurrentStep() == kRestingStep; }}};
const city::TimedEvents kAllStarListed(kAllStarEvents);

}  // namespace
}  // namespace game::all_star
