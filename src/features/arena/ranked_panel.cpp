/*
 * Shows the ranking of the old arena, with the player's place, prizes and waiting times.
 * ArenaPanel asks for the list when it opens and redraws when the arena data changes, choosing
 * which of the better-placed players appear by a turn counter that the refresh button advances.
 * The list items decide for themselves between applause and challenge, and send the request. News
 * such as a better place, a new arena or a record reaches the panel through the ArenaScreen slot
 * and is told in separate panels or in a tip on top.
 */
#include "data/arena/arena_data_center.h"
#include "data/items/owned.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/open_panels.h"
#include "data/profiles/other_player_data_center.h"
#include "data/role/role_data_center.h"
#include "data_types/ARENA_DATA.h"
#include "data_types/PLAYERINFO.h"
#include "engine/scene/component_class.h"
#include "engine/ui/panel.h"
#include "engine/ui/play_sound.h"
#include "enums/guide.h"
#include "enums/items.h"
#include "features/arena/higher_arena.h"
#include "framework/anim/capped_time.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ArenaGoInHigherArenaPanel.h"
#include "panels/ArenaPanel.h"
#include "panels/ArenaRankUpPanel.h"
#include "panels/RoleGodBeastDetailPanel.h"
#include "shell/guide.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/arena.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_grid.h"
#include "widgets/parts/show_text.h"
#include "widgets/players/beast_icon.h"
#include "widgets/players/player_tag.h"
#include "widgets/texts/count_down_timer.h"
#include "widgets/texts/rank_mark.h"

namespace game::arena {
namespace {

using Arena = ArenaDataCenter;

constexpr int32_t kBest = 10, kHumble = 20;  // who is applauded, and who applauds

// A player of the ranking. Those near the player are challenged; from far below he applauds the best.
class ArenaPlayerListItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto player = Data<ArenaInfo>();
    const int32_t own = Arena::GetMyRank();
    const bool is_own = player->roleKey == RoleDataCenter::Info().roleKey;
    // Applause replaces the challenge only when both ends fit. From place 35, the player at 10 can
    // be applauded and the one at 11 challenged; from place 15, even the player at 3 is
    // challenged.
    const bool may_applaud = !is_own && player->rank <= kBest && own > kHumble;
    rank_->SetRank(player->rank);
    player_->Show(PlayerLook::Of(*player));
    medal_->SetHeadIconFrame(player->roleKey);
    // A missing beast and one whose petId is 0 count alike. The result is kept for
    // OnBeastIconClicked, which must not open the detail panel without a beast.
    has_beast_ = player->godBeast && player->godBeast->petId > 0;
    has_beast_ ? beast_->SetIcon(*player->godBeast) : beast_->SetEmpty();
    part::ShowText(applause_,
                   {player->rank <= kBest ? TextOf("Arena_lable_worship", player->worshipNum) : ""});
    own_->SetActive(is_own);
    applaud_->node().SetActive(may_applaud);
    applaud_->SetIsEnabled(!Arena::HasWorshipped(player->rank));
    challenge_->SetActive(!is_own && !may_applaud);
    // Five fights at once are offered only against players placed worse: from place 15, the player
    // at 18 gets both buttons and the one at 12 the single challenge.
    five_->SetActive(!is_own && !may_applaud && player->rank > own);
  }
  void OnClick() override {
    SoundClick(node(), kTapSound);
    OtherPlayerDataCenter::RequireOtherPlayInfo(Data<ArenaInfo>()->roleKey);
  }
  void OnBeastIconClicked() {
    if (!has_beast_) return Toast("Arena_BeastLocked");
    Open(panels::RoleGodBeastDetailPanel, Data<ArenaInfo>()->godBeast);
  }
  void OnChallengeBtnClicked() { Arena::Challenge(Data<ArenaInfo>()->roleKey); }
  void OnChallenge5TimesBtnClicked() { Arena::ChallengeFiveTimes(Data<ArenaInfo>()->roleKey); }
  // Applause goes by place, whereas challenges go by roleKey. Place 0 is used by the panel's
  // button for applauding all at once.
  void OnWarshipBtnClicked() { Arena::Worship(Data<ArenaInfo>()->rank); }

 private:
  Field<RankMark> rank_{"rank"};
  Field<PlayerTag> player_{"player"};
  Field<HeadIconFrameCtrl> medal_{"headFrameCtrl"};
  Field<BeastIconCtrl> beast_{"beast"};
  Field<UILabel> applause_{"applause"};
  Field<UIButton3> applaud_{"applaud"};
  Field<Node> own_{"own"}, challenge_{"challenge"}, five_{"five"};
  bool has_beast_ = false;
};

// Tells of the player's best place so far. A tap lets it rise and fade.
class ArenaBreakRecordTip : public Component {
 public:
  Field<float> moveDist{"moveDist", 70}, moveTime{"moveTime", 0.6f};

  void SetData(const GC_Arena_History_Msg& record) {
    constexpr int32_t kLastRewarded = 5000;
    // Undoes what an earlier Fade left behind: the tip was inactive, moved up and transparent, and
    // `fades_` would still block the next tap.
    node().SetActive(true);
    node().SetPosition({});
    SetAlpha(1);
    fades_ = false;
    place_->SetText(TextOf("Arena_BreakRecordNewRank", record.rank));
    gained_->SetText(TextOf("Arena_BreakRecordUpRank", record.upRank));
    // Place 5000 itself still counts. Within that limit a record with 0 diamonds shows neither the
    // award nor the note that there is none.
    const bool has_award = record.rank <= kLastRewarded;
    no_award_->SetActive(!has_award);
    award_->SetActive(has_award && record.diamond > 0);
    gems_->SetText(Format("{0:N0}", record.diamond));
  }
  void OnClick() {
    // The exchange returns the old value, so further taps during the fade do not start a second
    // one.
    if (!std::exchange(fades_, true)) StartRoutine(Fade());
  }

 private:
  void SetAlpha(float alpha) { node().GetComponent<UIPanel>()->SetAlpha(alpha); }
  Routine Fade() {
    // With the default distance of 70, half of the time puts the tip 35 higher at an alpha of 0.5.
    co_await Over(moveTime, [this](float share) {
      node().SetPosition({0, share * moveDist, 0});
      SetAlpha(1 - share);
    });
    node().SetActive(false);
    // The guide hears of the closing only after the fade has ended and the tip is hidden.
    BeginnersGuideLogic::ProcessEvent(EmGuideEvent::ClosePanelViaClickScreenBlank, 0);
  }

  bool fades_ = false;
  Field<UILabel> place_{"newPlace"}, gained_{"placesGained"}, gems_{"gemsGained"};
  Field<Node> award_{"recordAward"}, no_award_{"noRecordAward"};
};

// The old arena, where whoever beats a better-placed player takes his place.
class ArenaPanel : public PanelOf<panels::ArenaPanel>, ArenaScreen {
 public:
  void OnOpen() override {
    // Forgetting the invitation at each opening is what lets ShowRankUp tell it again on the next
    // visit.
    invited_ = false;
    record_->node().SetActive(false);
    // ArenaScreen is a private base, so the conversion that hands this panel to the slot works
    // only from inside the class.
    Keep(ScreenSlot<ArenaScreen>::Fill(*this));
    Watch(EmDataType::ARENA_DATA, &ArenaPanel::Redraw);
    Watch(EmDataType::PLAYERINFO, &ArenaPanel::FollowRole);
    AskWith(&ArenaPanel::Ask);
  }

  void OnRefreshBtnClicked() {
    // The turn moves on at once, but only the times are redrawn here; the next group of
    // better-placed players appears with the next Redraw.
    ++turn_;
    Arena::RefreshList();
    ShowTimes();
  }
  void OnOnKeyWarshipBtnClicked() { Arena::Worship(0); }
  void OnGoToHigherAreanBtnClicked() { Open(panels::ArenaGoInHigherArenaPanel, kInvited); }

 private:
  void Ask() { Arena::RequestArenaList(true); }
  void FollowRole() { Arena::UpdateMyArenaInfo(true); }
  void SetPlayerList() override { Redraw(); }
  // One piece of news after the other: a better place, a higher arena, an invitation to one. The last is told
  // once a visit.
  void ShowRankUp() override {
    if (const int32_t gained = Arena::TakeRankUp()) {
      Open(panels::ArenaRankUpPanel, gained);
      // Comes back here after the rank-up panel closes, to go on with the remaining news. It calls
      // through the slot instead of capturing this panel, which may be gone by then. The chain
      // moves on only if TakeRankUp gives 0 the next time.
      return WhenPanelCloses(panels::ArenaRankUpPanel,
                             [] { ScreenSlot<ArenaScreen>::Call(&ArenaScreen::ShowRankUp); });
    }
    if (Arena::TakeNewArena()) return Open(panels::ArenaGoInHigherArenaPanel, kFirstVisit);
    // The invitation opens only when the status changes to kMayMoveUp, not on each call while it
    // stays so. Should the status leave that value and return, it is told again.
    const bool was_invited = invited_;
    invited_ = Arena::State().applyStatus == kMayMoveUp;
    if (invited_ && !was_invited) Open(panels::ArenaGoInHigherArenaPanel, kInvited);
  }

  void ShowRecord() override {
    if (const auto record = Arena::TakeToldRecord()) record_->SetData(*record);
  }

  // What is won at the player's level.
  static int64_t Honour() {
    constexpr EItemType kByLevel[] = {EItemType::Honor, EItemType::MiddleHonor, EItemType::AdvanceHonor};
    // Level 12 takes the first entry, 13 the second and 14 the third.
    return OwnedCount(EntryAt(kByLevel, Arena::State().arenaLv - kFirstLevel), 0);
  }

  // The best, those below him, and in turn a few of those above him.
  static constexpr int32_t kAtOnce = 6;
  // Both bounds are exclusive. The best ten are left out because they are shown in each turn, and
  // while the own rank is still 0 nobody counts as above.
  static bool IsAbove(const Shared<ArenaInfo>& player) {
    return player->rank > kBest && player->rank < Arena::GetMyRank();
  }
  static int32_t Turns() {
    const auto above = static_cast<int32_t>(std::ranges::count_if(Arena::State().arenaInfoList, IsAbove));
    // Rounds up: 14 players above need (14 + 5) / 6 = 3 turns. The minimum of 1 keeps the modulo
    // in Shown from dividing by zero.
    return std::max((above + kAtOnce - 1) / kAtOnce, 1);
  }
  List<Shared<ArenaInfo>> Shown() const {
    List<Shared<ArenaInfo>> players = Arena::State().arenaInfoList;
    std::erase_if(players, [turn = turn_ % Turns()](const auto& player) {
      // Groups are counted upwards from the player's own place. At place 50, turn 0 keeps 49 to 44
      // and turn 1 keeps 43 to 38. Players for whom IsAbove is false are not touched, and the
      // modulo leads back to the nearest group after the last one.
      return IsAbove(player) && (Arena::GetMyRank() - 1 - player->rank) / kAtOnce != turn;
    });
    return players;
  }

  void Redraw() {
    const ArenaState& arena = Arena::State();
    // Must come before `myArenaInfo` is dereferenced below; until the data is there the panel
    // stays as it is.
    if (!Arena::HasArenaInfo()) return;
    if (const auto level = LevelAbove(0))
      title_->SetText(TextOf("ArenaRanked_Title", TextOf(level->arenaNameId)));
    me_->Show(PlayerLook::Of(*arena.myArenaInfo));
    const int32_t rank = Arena::GetMyRank();
    // The list that tells both may be on its way.
    place_->SetText(rank > 0 ? Format("{0:N0}", rank) : "");
    honour_->SetText(rank > 0 ? Format("{0:N0}", Honour()) : "");
    ShowPrize(*prize_, Arena::GetArenaAwardTemplateByRank(rank));
    const auto band = Arena::GetArenaAwardTemplateByRank(rank);
    // `rankedCap` is taken as the best place of the band, so one less is the nearest place with
    // the next prize: a cap of 11 gives 10. A cap of 1, or no band at all, gives 0, and the part
    // for the next prize is then hidden unless the player is first.
    const int32_t next = band ? band->rankedCap - 1 : 0;
    next_part_->SetActive(rank == 1 || next > 0);
    next_place_->SetText(rank == 1 ? TextOf("ArenaRanked_First") : TextOf("ArenaRanked_Next", next));
    ShowPrize(*next_prize_, Arena::GetArenaAwardTemplateByRank(next));
    higher_tip_->SetActive(arena.applyStatus == kNotYet);
    // The button stays for a player who has declined, so he can still change his mind. A status
    // outside the three known values shows neither the tip nor the button.
    higher_->SetActive(arena.applyStatus == kMayMoveUp || arena.applyStatus == kStays);
    all_->node().SetActive(rank > kHumble);
    all_->SetIsEnabled(!Arena::IsAllWorshipped());
    gift_->SetText(rank > kHumble
                       ? TextOf("ArenaRanked_ApplauseGift", StaticDataCenter::GetConstVO()->worshipReward)
                       : "");
    // With a single group, asking for others would bring up the same players.
    foot_->SetActive(Turns() > 1);
    ShowTimes();
    // `level_` starts at 0, so the first complete drawing counts as an arrival, and so does a
    // change of arena. Later redraws at the same level do not select the player's own entry again,
    // which would pull the list back to him while he is reading elsewhere.
    const bool arrives = std::exchange(level_, arena.arenaLv) != arena.arenaLv;
    const auto players = Shown();
    players_->SetInfoList(players, player_);
    const auto own = std::ranges::find(players, arena.myArenaInfo);
    if (arrives && own != players.end())
      players_->SelectItem(static_cast<int>(own - players.begin()), {.bcenter = true});
  }
  static void ShowPrize(AwardGridCtrl& awards, Ptr<const ArenaRewardTemplateVO> row) {
    // A missing row becomes an empty set of awards, which clears the grid of what it showed
    // before.
    awards.ShowAwards((row ? Rewards(row->rewards()) : Rewards()).ToRewardData());
  }
  void ShowTimes() {
    const ArenaState& arena = Arena::State();
    // The two waits are independent: `loseCdTime` governs only the rest timer, while
    // `refreshCdTime` switches between an enabled refresh button and the pause timer.
    rest_->node().SetActive(!arena.loseCdTime.Passed());
    rest_->ShowAs("ArenaRanked_Rest");
    rest_->StartCountDown(arena.loseCdTime);
    refresh_->SetIsEnabled(arena.refreshCdTime.Passed());
    pause_->node().SetActive(!arena.refreshCdTime.Passed());
    pause_->StartCountDown(arena.refreshCdTime);
  }

  bool invited_ = false;
  // Only ever grows; Shown reduces it by the current number of turns, which may change with the
  // list.
  int32_t turn_ = 0;   // how often the player has asked for others
  int32_t level_ = 0;  // whose list is shown
  Field<PlayerTag> me_{"me"};
  Field<UILabel> title_{"title"}, place_{"ownPlace"}, honour_{"honour"}, next_place_{"nextPlace"},
      gift_{"gift"};
  Field<AwardGridCtrl> prize_{"prize"}, next_prize_{"nextPrize"};
  Field<Node> next_part_{"nextPart"}, foot_{"foot"}, higher_{"higher"}, higher_tip_{"higherTip"};
  Field<UICountDownTimer> rest_{"rest"}, pause_{"pause"};
  Field<UIButton3> refresh_{"refresh"}, all_{"applaudAll"};
  Field<UISuperGrid> players_{"players"};
  Field<ArenaPlayerListItem> player_{"ranked"};
  Field<ArenaBreakRecordTip> record_{"recordTip"};
};

// The handlers named here and below must stay public, as their addresses are taken outside their
// classes.
const ComponentClass<ArenaPlayerListItem, &ArenaPlayerListItem::OnBeastIconClicked,
                     &ArenaPlayerListItem::OnChallengeBtnClicked,
                     &ArenaPlayerListItem::OnChallenge5TimesBtnClicked,
                     &ArenaPlayerListItem::OnWarshipBtnClicked>
    kPlayerClass;
const ComponentClass<ArenaBreakRecordTip, &ArenaBreakRecordTip::OnClick> kRecordTipClass;
const PanelClass<ArenaPanel, &ArenaPanel::OnRefreshBtnClicked, &ArenaPanel::OnOnKeyWarshipBtnClicked,
                 &ArenaPanel::OnGoToHigherAreanBtnClicked>
    kRankedPanel(panels::ArenaPanel);
const PanelSample kRankedSample(panels::ArenaPanel, {.player = "veteran"});

}  // namespace
}  // namespace game::arena
