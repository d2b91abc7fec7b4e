/*
 * Shows how a fight between players ended, from the result that PvpDataCenter keeps, which
 * therefore has to be stored before the panel opens. OnOpen chooses between the victory and the
 * defeat view, hands over the result and then notes what it means for other modes. The victory
 * unfolds in a routine of stars, loot and the way back, while the defeat stands there at once with
 * pages of advice. Both views draw the two players from the same shared state, and in the new
 * arena they show points in place of loot or advice. Their OK buttons go through Leave, which
 * takes the stored result away.
 */
#include "data/arena/arena_new_data_center.h"
#include "data/battle_hymn/lost_battle_hymn_data_center.h"
#include "data/campaign/battle_field_data_center.h"
#include "data/club/club_war_data_center.h"
#include "data/infinite_tower/infinite_tower_data_center.h"
#include "data/mine_raids/grab_mine_data_center.h"
#include "data/mirror.h"
#include "data/pvp/battle_result.h"
#include "data/pvp/pvp_data_center.h"
#include "data/role/role_data_center.h"
#include "engine/scene/world.h"
#include "enums/battle.h"
#include "enums/functions.h"
#include "enums/modes.h"
#include "features/results/failure_pages.h"
#include "features/results/public/first_look.h"
#include "features/results/public/result_animations.h"
#include "framework/anim/entrance.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/PVPJiesuanUIPanel.h"
#include "panels/UICrossAlliancePointPanel_Tishen.h"
#include "panels/UIRondomAwardPanel.h"
#include "platform/review_util.h"
#include "protocol/arenanew.h"
#include "protocol/ornament.h"
#include "protocol/pvp.h"
#include "shell/audio_manager.h"
#include "shell/game_state.h"
#include "shell/texts.h"
#include "widgets/items/award_grid.h"
#include "widgets/players/player_tag.h"

namespace game::results {
namespace {

// While the store reviews the game's second package, two fixed fights on a map of their own stand in for the
// modes. Every one of them is celebrated.
bool IsStandIn() { return ReviewUtil::IsReviewed(ReviewUtil::kSecondPackage); }

// Asked again by the later steps of the victory, so the current fight must keep its type while the
// panel is open.
bool IsInNewArena() { return CurrentFight().type == BattleType::ARENANEW_BATTLE; }

void Leave() {
  PvpDataCenter::TakeResult();
  if (!IsStandIn()) return LeaveFight();
  GameStateManager::Instance().SetChangeScenePanel(panels::UICrossAlliancePointPanel_Tishen);
  GameStateManager::Instance().Start(SceneStart::City);
}

// A fight between two others, which nobody here has lost.
bool IsOnlyWatched() {
  // The players are told apart by name alone. In a report between A and B, a player called C only
  // watches, but A does not; outside a report the answer is false whatever the names are.
  const PvpState& fight = PvpDataCenter::State();
  const std::string& own = RoleDataCenter::Info().name;
  return CurrentFight().IsReport() && fight.leftInfo.name != own && fight.rightInfo.name != own;
}

// Where a victory doesn't count stars, it is worth all of them.
int32_t StarsWon(EmBattleResultStatus status) {
  // A count of 0 from the club war or the tower doesn't leave the sky dark: the star animation
  // lights all three for it.
  if (status == EmBattleResultStatus::CLUB_WAR_SUCCESS) return ClubWarDataCenter::StarsOfShownAttack();
  if (status == EmBattleResultStatus::Tower_Success) return InfiniteTowerDataCenter::StarsOfFight();
  return BattleFieldDataCenter::kMaxStars;
}

// What is said of a fight without loot.
std::string_view InPlaceOfRewards(const GC_Grab_Result_Msg& result) {
  // The order matters, as the first match wins. The two statuses at the top count in a report too,
  // but the ladder and the mine speak of a gain that a replay doesn't bring, so a report falls
  // through to the last line. A replay against an opponent of rank 12 with result 1 gives
  // "Pve_Record_Finished".
  const EmBattleResultStatus status{result.status};
  if (status == EmBattleResultStatus::LostBattleHymnSuccess) return "elegyTips004";
  if (status == EmBattleResultStatus::pvpcheck_success) return "Campaign_WayIsFree";
  const bool is_on_ladder =
      status == EmBattleResultStatus::CROSS_ALLSTAR_ARENA_SUCC || CurrentFight().opponent.rank > 0;
  if (is_on_ladder && !CurrentFight().IsReport()) return "WorldStar_PlaceCounts";
  if (status == EmBattleResultStatus::MINERAL_SUCCESS && !CurrentFight().IsReport()) return "Mine_Taken";
  return result.result == 1 || IsOnlyWatched() ? "Pve_Record_Finished" : "Pve_Result_No_Extra_Reward";
}

// The two players of the fight.
class PvpVSInfoCtrl : public Component {
 public:
  // Some lost fights are celebrated too, so the winner is the one of the record.
  void Show() {
    const PvpState& fight = PvpDataCenter::State();
    meInfo->Show(LookOf(fight.leftInfo));
    otherInfo->Show(LookOf(fight.rightInfo));
    // A result of 1 is a win of the left side. Any other value, 0 included, marks the right one,
    // so that exactly one mark is on.
    meWins->SetActive(fight.result == 1);
    otherWins->SetActive(fight.result != 1);
  }

 private:
  static PlayerLook LookOf(const PvpPlayerInfo& info) {
    // The power shown is the sum over the heroes sent along: 1200, 900 and 850 give 2950, and an
    // empty list gives 0. Hidden values are replaced below, a level by 0 and the power by a
    // constant of its own, so that neither reaches the tag.
    int64_t power = 0;
    for (const auto& hero : ItemsOf(info.heroBeanList)) power += hero->fightCap;
    return {.name = info.name,
            .image = info.image,
            .headFrameId = info.imageFrame,
            .level = info.hidesLevel ? 0 : info.level,
            .power = info.hidesPower ? PlayerLook::kHiddenPower : power,
            .hall = info.hall};
  }

  // Filled from the left side of the record, which in a watched fight is somebody else than the
  // player.
  Field<PlayerTag> meInfo{"meInfo"};
  Field<PlayerTag> otherInfo{"otherInfo"};
  Field<Node> meWins{"meWinMark"};
  Field<Node> otherWins{"otherWinMark"};
};

// What the fight has changed in the new arena: two players and their points.
class ArenaPoints : public Component {
 public:
  // Switches its own node off if the arena has stored no fight. Callers therefore activate the
  // node first and call this afterwards; the other way round, an empty board would come back.
  void Show() {
    const ArenaNewState& arena = ArenaNewDataCenter::State();
    if (!arena.challengeBattleInfo) return node().SetActive(false);
    const ArenanewBattleInfo& info = *arena.challengeBattleInfo;
    const RoleInfoBean& role = RoleDataCenter::Info();
    // The player stands on the left only if isMe is 1, otherwise both lines change places. The
    // fight's record has the player's name and points, while picture, frame and name colour come
    // from the role data.
    const bool is_left = info.isMe == 1;
    ShowLine(is_left ? *left : *right, is_left ? *leftPoints : *rightPoints,
             {.name = info.myName,
              .image = role.image,
              .headFrameId = role.headframeId,
              .nameColor = role.nameColor},
             info.myBefoPoint, info.myAfterPoint);
    ShowLine(is_left ? *right : *left, is_left ? *rightPoints : *leftPoints,
             {.name = info.otherName,
              .image = info.otherHeadIcon,
              .headFrameId = info.otherHeadFrameId,
              .nameColor = info.otherNameColor},
             info.otherBefoPoint, info.otherAfterPoint);
  }

 private:
  static void ShowLine(PlayerTag& tag, UILabel& points, const PlayerLook& look, int32_t before,
                       int32_t after) {
    tag.Show(look);
    // A loss brings its own minus sign, so only a gain needs one added: from 1200 to 1218 reads
    // "+18", from 1200 to 1185 "-15", and no change is a plain "0".
    const int32_t change = after - before;
    points.SetText(TextOf("ArenaNew_battleResultIntegralChange", after, Join(change > 0 ? "+" : "", change)));
  }

  Field<PlayerTag> left{"arenaLeft"};
  Field<PlayerTag> right{"arenaRight"};
  Field<UILabel> leftPoints{"arenaLeftScoreChangeLab"};
  Field<UILabel> rightPoints{"arenaRightScoreChangeLab"};
};

// The victory: its stars, then what it brought, then the way back.
class PVPResultWinPanel : public Component {
 public:
  void SetData(const Shared<GC_Grab_Result_Msg>& result) {
    entrance->Play();
    versus->node().SetActive(!IsInNewArena());  // where the points name both players
    versus->Show();
    // The ribbon keeps the text it came with if the stored fight or the message names a win. A
    // fight that is celebrated without one, or was only watched, gets a neutral word.
    if (IsOnlyWatched() || (PvpDataCenter::State().result != 1 && result->result != 1))
      title->SetText(TextOf("Result_WellFought"));
    // These wait for their turn in Run. The button in particular must be off here, because
    // EnsureWayBack takes an active one as already played.
    for (Node* part : {&arenanewObjAward->node(), normalObjAward.Get(), &secondShowBgs->node(),
                       &continueAnimation->node()})
      part->SetActive(false);
    constexpr double kLatestWayBack = 6;  // seconds; the sequence takes two
    // A second way to the button, in case the sequence stops before its last step.
    CallLater(&PVPResultWinPanel::EnsureWayBack, kLatestWayBack);
    StartRoutine(Run(result));
  }

  void OnBtnOKClicked() { Leave(); }
  // Called by the timer and at the end of Run, in either order. Play activates the node at once,
  // so whoever comes second changes nothing and the button doesn't start over.
  void EnsureWayBack() {
    if (!continueAnimation->node().IsActive()) continueAnimation->Play();
  }

 private:
  // Takes its own share of the result, since the routine still reads it after its waits, when
  // SetData has long returned.
  Routine Run(Shared<GC_Grab_Result_Msg> result) {
    Routine stars = starAnimation->Run(StarsWon(EmBattleResultStatus{result->status}));
    co_await std::move(stars);
    co_await Seconds(showSecondBgTime);
    secondShowBgs->node().SetActive(true);
    secondShowBgs->Play();
    co_await Seconds(showRewardTime);
    // The grid is filled before its animation runs. That one looks for award cells below its node
    // and ends at once if there are none, which brings the button sooner after a fight without
    // loot.
    ShowAwardCtrlArray(*result);
    Routine rewards = awardGridAnimation->Run();
    co_await std::move(rewards);
    EnsureWayBack();
  }

  void ShowAwardCtrlArray(const GC_Grab_Result_Msg& result) {
    arenanewObjAward->node().SetActive(IsInNewArena());
    normalObjAward->SetActive(!IsInNewArena());
    IsInNewArena() ? arenanewObjAward->Show() : ShowAwardGrid(result);
  }

  void ShowAwardGrid(const GC_Grab_Result_Msg& result) {
    // Loot is read from the first entry of the list alone. A missing list, an empty one and a
    // first entry without rewards all lead to the line of text, and just one of grid and text is
    // on.
    const bool has_rewards = result.rewardsList && !result.rewardsList->empty() &&
                             !ItemsOf(result.rewardsList->front()->rewardDataList).empty();
    awardGrid->node().SetActive(has_rewards);
    lblNotGetExtraAward->node().SetActive(!has_rewards);
    if (has_rewards) return awardGrid->ShowAwards(result.rewardsList->front()->rewardDataList);
    lblNotGetExtraAward->SetText(TextOf(InPlaceOfRewards(result)));
  }

  Field<UIEntrance> entrance{"firstShowBgs"};
  Field<UIEntrance> secondShowBgs{"secondShowBgs"};
  Field<float> showSecondBgTime{"showSecondBgTime", 0};  // seconds after the stars
  Field<float> showRewardTime{"showRewardTime", 0};      // after that
  Field<FbJieSuanStarAnimation> starAnimation{"starAnimation"};
  Field<FbJieSuanWinAwardGridAnimation> awardGridAnimation{"awardGridAnimation"};
  Field<FbJieSuanWinBtnAnimation> continueAnimation{"okBtn"};
  Field<PvpVSInfoCtrl> versus{"versus"};
  Field<UILabel> title{"ribbon"};
  Field<Node> normalObjAward{"normalObjAward"};
  Field<AwardGridCtrl> awardGrid{"awardGrid"};
  Field<UILabel> lblNotGetExtraAward{"lblNotGetExtraAward"};
  Field<ArenaPoints> arenanewObjAward{"arenanewObjAward"};
};

// The defeat, with pages of advice or the arena's points.
class PVPResultFailPanel : public Component {
 public:
  void SetData(EmBattleResultStatus status) {
    entrance->Play();
    versus->node().SetActive(!IsInNewArena());  // where the points name both players
    versus->Show();
    // A tower fight can be won on the field and still be a defeat, when the floor's goal was
    // missed. Then the line names that goal; in other cases the label keeps its text.
    if (status == EmBattleResultStatus::Tower_Fail && PvpDataCenter::State().result == 1)
      titleTips->SetText(InfiniteTowerDataCenter::TellMissedGoal());
    GameStateManager& game = GameStateManager::Instance();
    // Stands before the arena's early return, so that defeats there are counted as well.
    const int32_t defeats = CountDefeat(game.WaveID);
    arenanewObjAward->node().SetActive(IsInNewArena());
    normalObjAward->SetActive(!IsInNewArena());
    // The card hangs from the ribbon, and is as long as what it tells.
    constexpr float kTop = 202, kLong = 500, kShort = 340;
    // With advice the card is 500 high, lies at 202 - 250 = -48, and the view stays at 0. With
    // points it is 340 high, lies at 202 - 170 = 32, and the view moves by (340 - 500) / 2 = -80.
    // Added up, the card's middle is at -48 both times, so the shorter view stays centred where
    // the longer one was.
    const float height = IsInNewArena() ? kShort : kLong;
    card->SetHeight(height);
    card->node().SetPosition({0, kTop - height / 2});
    node().SetPosition({0, (height - kLong) / 2});
    if (IsInNewArena()) return arenanewObjAward->Show();
    // There has to be at least one page, as ViewSelect(0) reads the first without asking. With a
    // single one the arrows are hidden.
    pages_ = FailurePages(CurrentFight().type, game.WaveID, defeats, world().Chance());
    nextBtn->SetActive(pages_.size() > 1);
    prevBtn->SetActive(pages_.size() > 1);
    ViewSelect(0);
  }

  void OnClickNextBtn() { ViewSelect((page_ + 1) % pages_.size()); }
  // The size is added before 1 is taken off because page_ is unsigned and can't go below 0. Of
  // three pages, the one before page 0 is (0 + 3 - 1) % 3 = 2.
  void OnClickPrevBtn() { ViewSelect((page_ + pages_.size() - 1) % pages_.size()); }
  void OnBtnOKClicked() { Leave(); }
  void OnBtnReturnToCityClicked() { GameStateManager::Instance().Start(SceneStart::City); }

 private:
  void ViewSelect(size_t page) {
    page_ = page;
    suggestions->SetInfo(pages_[page]);
    // The line tells of this defeat, so it goes with the first page and returns when the player
    // comes round to it again.
    titleTips->node().SetActive(page == 0);
  }

  Field<UIEntrance> entrance{"titleObj"};
  Field<PvpVSInfoCtrl> versus{"versus"};
  Field<Node> normalObjAward{"normalObjAward"};
  Field<FbJieSuanLoseStongerCtrl> suggestions{"suggestions"};
  Field<UILabel> titleTips{"titleTips"};
  Field<UISprite> card{"card"};
  Field<Node> nextBtn{"nextBtn"};
  Field<Node> prevBtn{"prevBtn"};
  Field<ArenaPoints> arenanewObjAward{"arenanewObjAward"};
  // Filled by SetData outside the new arena; page_ is an index into it.
  std::vector<FailureInfo> pages_;
  size_t page_ = 0;
};

// What follows a replayed fight. It shows the stored result, and its buttons are there whatever is missing.
class PVPResultPanel : public PanelOf<panels::PVPJiesuanUIPanel> {
 public:
  void OnOpen() override {
    // A share of its own keeps the result alive for the victory's routine, even after TakeResult
    // has emptied the store.
    Shared<GC_Grab_Result_Msg> result = PvpDataCenter::State().pvpBattleResult;
    // A blank message spares the code below any check for null. Its status then chooses the view
    // like that of a real one.
    if (!result) {
      LogInfo("There is no battle resutl");
      result = MakeShared<GC_Grab_Result_Msg>();
    }
    first_look_.Begin();
    status_ = EmBattleResultStatus{result->status};
    const bool won = IsCelebrated(status_) || IsStandIn() || IsOnlyWatched();
    winPanel->node().SetActive(won);
    losePanel->node().SetActive(!won);
    AudioMgr::PlayOutcome(won);
    // Showing and noting are guarded apart, so that trouble in a view needn't cost the player the
    // noting. That comes second, as it may open the prize panel.
    Guarded("opening the result", [&] { won ? winPanel->SetData(result) : losePanel->SetData(status_); });
    Guarded("noting the result", [&] { Note(*result); });
  }

  // Covers the ways out that don't pass through Leave, such as the defeat's button to the city.
  void OnClose() override { PvpDataCenter::TakeResult(); }

  // Closing it would leave the player before an empty stage.
  void CloseClick() override {
    // A tap that comes before the first look is over is dropped; later it does the same as OK.
    if (first_look_.IsOver()) Leave();
  }

 private:
  void Note(const GC_Grab_Result_Msg& result) {
    using enum EmBattleResultStatus;
    // A replay must not count the same win again.
    if (status_ == LostBattleHymnSuccess && !CurrentFight().IsReport()) LostBattleHymnDataCenter::NoteWin();
    // Told after each result, with false for everything but these two wins.
    GrabMineDataCenter::NoteRaid(status_ == REWARD_STATUS_MINE_LOOT_SUCCESS ||
                                 status_ == REWARD_STATUS_MINE_BEATBACK_SUCCESS);
    ShowPrizeOfArena(result);
  }

  // In the new arena the victory shows points where others show the loot, so the prize gets a
  // panel of its own, after a defeat too. It shows the first reward of the first entry, and
  // nothing for a replay or an empty list.
  static void ShowPrizeOfArena(const GC_Grab_Result_Msg& result) {
    if (!IsInNewArena() || CurrentFight().IsReport()) return;
    if (!result.rewardsList || result.rewardsList->empty()) return;
    const auto& rewards = ItemsOf(result.rewardsList->front()->rewardDataList);
    if (!rewards.empty()) Open(panels::UIRondomAwardPanel, EmFunctionID::ArenaNew, rewards.front());
  }

  Field<PVPResultWinPanel> winPanel{"winPanel"};
  Field<PVPResultFailPanel> losePanel{"losePanel"};
  EmBattleResultStatus status_{};
  FirstLook first_look_;
};

// The methods named beside a class are the ones its buttons call. EnsureWayBack is called from
// code and isn't listed.
const ComponentClass<PvpVSInfoCtrl> kVersusClass;
const ComponentClass<ArenaPoints> kArenaPointsClass;
const ComponentClass<PVPResultWinPanel, &PVPResultWinPanel::OnBtnOKClicked> kPvpWinClass;
const ComponentClass<PVPResultFailPanel, &PVPResultFailPanel::OnBtnOKClicked,
                     &PVPResultFailPanel::OnClickNextBtn, &PVPResultFailPanel::OnClickPrevBtn,
                     &PVPResultFailPanel::OnBtnReturnToCityClicked>
    kPvpFailClass;
const PanelClass<PVPResultPanel> kPvpResultPanel(panels::PVPJiesuanUIPanel);

// Returns no arguments, because the panel reads the shared state that is filled here. The player's
// own name on the left keeps IsOnlyWatched false; with two strange names, a report would open as a
// victory.
Args SampleDefeat() {
  const auto result = MakeShared<GC_Grab_Result_Msg>();
  result->status = static_cast<int32_t>(EmBattleResultStatus::REWARD_STATUS_PVPREPORT_FAIL);
  PvpDataCenter::KeepResult(result);
  PvpDataCenter::State().leftInfo.name = RoleDataCenter::Info().name;
  PvpDataCenter::State().leftInfo.image = RoleDataCenter::Info().image;
  PvpDataCenter::State().rightInfo.name = "Tobin";
  PvpDataCenter::State().rightInfo.image = 1013;
  return {};
}
const PanelSample kPvpResultSample(panels::PVPJiesuanUIPanel, {.args = SampleDefeat});

}  // namespace
}  // namespace game::results
