/*
 * Fills the view over a normal level's map and plays out the stars gained in the last fight. Data
 * changes lead to SetLevelInfo, which shows either the trial bar or the story parts and ends, for
 * story levels, in UpdateAllStarInfo. That method holds back the new stars while a dialogue plays
 * and otherwise calls PlayStarGain, which uses up the shared record in LastFight(). When the
 * animation ends, or the player presses fight during a first win, LeadOn moves on to the stage
 * just opened. The map comes from UIFbLevelPanel and the selection from MapPosition, so both can
 * change between these steps.
 */
#include "data/campaign/battle_field_data_center.h"
#include "data/guide/dialogue_logic.h"
#include "data/lists.h"
#include "data/pvp/fight.h"
#include "data/role/city_dots.h"
#include "data/role/role_data_center.h"
#include "data_types/BATTLE_FIELD_LEVEL_INFO.h"
#include "data_types/BATTLE_FIELD_WAR_INFO.h"
#include "data_types/HangUpRefresh.h"
#include "data_types/HangUpRewardAdv.h"
#include "data_types/OnFinishStepGuide.h"
#include "data_types/PLAYERINFO.h"
#include "data_types/UpdateNightmareChallengeTimes.h"
#include "engine/ui/label.h"
#include "enums/guide.h"
#include "features/campaign/chapter_view.h"
#include "features/campaign/idle_camp.h"
#include "features/campaign/level_panel.h"
#include "features/campaign/map_offers.h"
#include "features/campaign/showcase.h"
#include "features/campaign/stage_actions.h"
#include "features/campaign/stage_sheet.h"
#include "features/campaign/star_boxes.h"
#include "features/campaign/trial_bar.h"
#include "framework/panels/open.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/FbWaveDetailPanel.h"
#include "panels/UIFbLevelPanel.h"
#include "platform/analytics.h"
#include "shell/guide.h"
#include "tables/by_column.h"
#include "tables/rows/campaign.h"
#include "tables/rows/waves.h"
#include "tables/rules/waves.h"
#include "widgets/money/money_bar.h"
#include "widgets/parts/write.h"

namespace game::campaign {
namespace {

// The gift of the level's first star reward that has a showcase, until it has the stars for it.
int32_t ShowcaseOfLevel(int32_t levelID) {
  // Only the first reward with a waveShowID counts, even if later ones have one too. If it needs
  // 15 stars, 14 stars give its waveShowID and 15 give 0.
  const int32_t stars = BattleFieldDataCenter::GetNormalStarTotalNumberByLevelID(levelID);
  for (const auto* reward : AllBy<&BattleStarRewardTemplateVO::levelID>(levelID)) {
    if (reward->waveShowID != 0) return stars < reward->chapterGiftSet1 ? reward->waveShowID : 0;
  }
  return 0;
}

// What lies on a normal level's map: its stars, the idle team, the selected stage and the chapter view.
class FbWaveDetailPanel : public PanelOf<panels::FbWaveDetailPanel, MapDetailPanel> {
 public:
  void OnOpen(int32_t level, int32_t wave) override {
    // A wave of 0 or less means that the caller named only the level, so the level's wave 1 is
    // attached.
    Attach(wave > 0 ? wave : WaveOfLevel(level, 1));
    Analytics::Get().SendAnalyticsEvt(PublisherEvent::CampaignMap);
    // From here to the level check, whatever an earlier opening left running is put back: open
    // lists, rising yields and a star animation that was cut short. It comes before the check so
    // that it also happens for a level that isn't open, which returns without subscribing to
    // anything.
    chapterView->Close();
    idleCamp->CloseWaveList();
    risingYields->Clear();
    starAwardCtrl->EndGain();
    getMoreStarAnima->Stop();  // who left early finds no stars in the air
    offers->End();
    counts_first_win_ = false;
    if (!IsLevelOpen(level)) return LogError("Level is not open");

    Watch({EmDataType::BATTLE_FIELD_LEVEL_INFO, EmDataType::BATTLE_FIELD_WAR_INFO, EmDataType::PLAYERINFO},
          &FbWaveDetailPanel::SetLevelInfo, WhileCovered::Rests);
    Listen(EmDataType::OnFinishStepGuide, &FbWaveDetailPanel::SetLevelInfo);
    Listen(EmDataType::HangUpRefresh, &FbWaveDetailPanel::RefreshHangUp);
    Listen(EmDataType::HangUpRewardAdv, &FbWaveDetailPanel::ShowHangUpAdv);
    Listen(EmDataType::UpdateNightmareChallengeTimes, &FbWaveDetailPanel::SetLevelInfo);
    WarCGMessage::CG_On_Hook_Info();
    BeginnersGuideLogic::ExcuteCacheEvt();
    offers->Begin();
  }

  void OnClose() override {
    offers->End();
    BeginnersGuideLogic::ProcessEvent(EmGuideEvent::ClosePanelViaClickScreenBlank);
    UIMoneyPanel::HideAllEffect();
  }

  void CloseClick() override {
    // With the chapter view open, the first click closes just that view; the next one reaches the
    // base class.
    chapterView->node().IsActive() ? chapterView->Close() : MapDetailPanel::CloseClick();
  }
  void OnReturnMap() override { chapterView->Open(); }

  void SetLevelInfo() override {
    MapPosition& position = MapPosition::Current();
    // The position is shared with the other difficulty, so a data change can arrive here after the
    // player has switched.
    if (!position.isNormal()) return;  // the other detail panel is on its way
    const bool story = BattleFieldDataCenter::IsSelectNormal();
    for (Node* part : {&starAwardCtrl->node(), &*storyBar}) part->SetActive(story);
    trialBar->node().SetActive(!story);
    if (chapterView->node().IsActive()) chapterView->RefreshLevelGrid();
    // The item is set for trials too, with 0, so that no showcase of a story level stays behind.
    importentItem->SetData(story ? ShowcaseOfLevel(position.curLevelID) : 0);
    offers->Redraw();
    // Trials end here: the stage sheet, idle camp and star boxes below are updated for story
    // levels only.
    if (!story) return trialBar->Redraw();

    // Noted only while the selected level holds the furthest wave of the player.
    if (position.curLevelID == LevelOfWave(RoleDataCenter::War().maxWave))
      position.NoteUnlocking(position.curLevelID);
    // A wave without a row leaves the sheet as it was.
    if (const auto wave = BattleNormalSetVODataCenter::GetTemplateVO(position.curWaveID, true))
      sheet->Show(*wave);
    RefreshHangUp();
    UpdateAllStarInfo(position.curLevelID);
  }

  // Who doesn't wait for his stars wants to fight on, not the stage that he has just won.
  void OnBtnFightClicked() {
    // The exchange clears the flag, so one win leads on at most once by this button. If LeadOn
    // returns true, the way goes to another map and the click is used up; otherwise the stage on
    // the sheet is entered.
    if (std::exchange(counts_first_win_, false) && LeadOn()) return;
    if (sheet->Wave()) EnterStage(*sheet->Wave(), sheet->node());
  }

 private:
  void RefreshHangUp() { idleCamp->RefreshHangUp(); }
  void ShowHangUpAdv(const Shared<List<Shared<RewardData>>>& yields) { risingYields->Show(yields); }

  // Draws chests, next gift and red point for the level, then either starts the star animation or,
  // during a dialogue after a fight on this level, looks again shortly.
  void UpdateAllStarInfo(int32_t level) {
    // A reference to the shared record, which PlayStarGain empties; it is not read again after
    // that call.
    const auto& fought = LastFight().stage;
    StarBoxes boxes = StarBoxes::Of(EmFbDifficulty::Normal, level);
    const bool story_comes_first =
        fought && LevelOfWave(fought->waveID) == level && DialogueLogic::IsPlaying();
    // The count from the fight record replaces the current one, so chests and next gift don't show
    // the new stars before the story is over. With 4 recorded and 7 now, 4 is shown until then.
    if (story_comes_first) boxes.stars = fought->stars;
    starAwardCtrl->SetAwardBoxData(boxes, BattleFieldDataCenter::GetNormalLevelTotalStar(level));
    const auto gifts = AllBy<&BattleStarRewardTemplateVO::levelID>(level);
    // Finds the first gift that needs more stars than shown. For gifts at 5, 10 and 15, 7 stars
    // give 10, and exactly 10 give 15. This relies on the rows coming in rising order.
    const auto next =
        std::ranges::find_if(gifts, [&](const auto* gift) { return gift->chapterGiftSet1 > boxes.stars; });
    allStarImg->SetActive(!gifts.empty());
    // A reward that waits to be collected takes precedence over the hint at the next gift.
    const bool waits = BattleFieldDataCenter::HasStarReward(level);
    nextGift->SetActive(!waits && next != gifts.end());
    if (next != gifts.end())
      part::Write(nextGift->GetComponentInChildren<UILabel>(), {(*next)->chapterGiftSet1});
    allStarReady->SetActive(waits);
    allStarRedPoint->SetActive(waits && IsShowRedPoint());
    if (!story_comes_first) return PlayStarGain(level);
    // Each data change also gets here, so the pending call is dropped first; otherwise the
    // repeated looks would pile up.
    CancelCall(&FbWaveDetailPanel::SetLevelInfo);
    constexpr double kUntilNextLook = 0.2;  // whether the story is over
    CallLater(&FbWaveDetailPanel::SetLevelInfo, kUntilNextLook);
  }

  // Once the fought level's map and record are both there.
  void PlayStarGain(int32_t level) {
    // The returns before the reset keep the record, so a later SetLevelInfo tries again once the
    // map has loaded. After the reset the gain can't play a second time.
    std::optional<Fight::Stage>& fought = LastFight().stage;
    const auto map = UIFbLevelPanel::instance();
    if (!fought || !map || !BattleFieldDataCenter::FindLevel(level) || map->curLevelMap().IsLoading()) return;
    // Copied by value, because the reset below empties the record.
    const auto [wave, stars_before] = *fought;
    const auto item = map->curLevelMap().GetWaveItem(wave);
    if (!item) return;
    const int32_t gain = StarsToCount(wave);
    fought.reset();
    if (gain < 1) return;

    // With 3 stars now and a gain of 1, the item counts from 2 to 3. With a gain of 3, before is
    // 0, which marks a first win.
    const int32_t stars = BattleFieldDataCenter::StarsOf(wave), before = stars - gain;
    gained_wave_ = wave;
    // The map item keeps the old count until the animation calls ReleaseStars.
    item->HoldStars(before);
    getMoreStarAnima->PrepairePlayA(item->Stars(), before, stars, [item] { item->ReleaseStars(); });
    starAwardCtrl->PrepareGain(*getMoreStarAnima, stars_before);
    counts_first_win_ = before == 0;
    offers->SetCountsStars(true);
    getMoreStarAnima->Play({this, &FbWaveDetailPanel::OnGetMoreStarAnimaPlayEnd});
    // Only a first win opens the next stage, so only then does its level start on the map.
    if (before == 0) map->curLevelMap().OpenLevelStart(MUtils::GetNextBattleFieldId(wave));
  }

  void OnGetMoreStarAnimaPlayEnd() {
    // Cleared first, so that a press on fight from now on enters the stage on the sheet and
    // doesn't lead on again.
    counts_first_win_ = false;
    starAwardCtrl->EndGain();
    SetLevelInfo();
    // If LeadOn returns true it ends the counting of stars itself, at once or on arrival.
    if (!LeadOn()) offers->SetCountsStars(false);
  }

  // To the stage that the win has opened, unless the player has turned elsewhere meanwhile. Returns whether
  // it is on another map.
  bool LeadOn() {
    const auto map = UIFbLevelPanel::instance();
    MapPosition& position = MapPosition::Current();
    const int32_t next = MUtils::GetNextBattleFieldId(gained_wave_);
    // Replaying an older stage opens nothing: its next stage is then not the player's furthest
    // wave, and he stays where he is.
    if (!map || position.curWaveID != gained_wave_ || next != RoleDataCenter::War().maxWave) return false;
    if (LevelOfWave(next) == position.curLevelID) {
      ShowWave(next);
      return false;
    }
    if (position.curLevelID != LevelOfWave(BattleFieldDataCenter::kFirstWave)) {
      // The offers go on counting stars until the journey has ended.
      map->TravelTo(/*nightmareCopy=*/false, next, {&Scope(), [this] { offers->SetCountsStars(false); }});
    } else {
      position.PointAt(next);  // the guide leads out of the first level
      map->RefreshData();
      offers->SetCountsStars(false);
    }
    return true;
  }

  Field<FbStarAwardsCtrl> starAwardCtrl{"starAwardCtrl"};
  Field<Node> allStarImg{"allStarImg"}, allStarReady{"allStarReady"}, allStarRedPoint{"allStarRedPoint"};
  Field<Node> nextGift{"nextGift"};  // its stars, as below the chests beside it
  Field<results::FbGetMoreStarAnimation> getMoreStarAnima{"getMoreStarAnima"};
  Field<FbWaveImportentItem> importentItem{"importentItem"};
  Field<Node> storyBar{"storyBar"};
  Field<IdleCamp> idleCamp{"idleCamp"};
  Field<StageSheet> sheet{"sheet"};
  Field<TrialBar> trialBar{"trialBar"};
  Field<HangUpAdvMgr> risingYields{"risingYields"};
  Field<MapOffers> offers{"offers"};
  Field<ChapterView> chapterView{"chapterView"};
  // Set by PlayStarGain before anything can call LeadOn, which compares it with the selected wave.
  int32_t gained_wave_ = 0;
  bool counts_first_win_ = false;  // of a stage that was won for the first time
};

const PanelClass<FbWaveDetailPanel, &FbWaveDetailPanel::OnBtnFightClicked> kWaveDetailPanel(
    panels::FbWaveDetailPanel);
// The level panel opens first, since PlayStarGain and LeadOn need its instance. The arguments are
// level and wave, in the order of OnOpen.
const PanelSample kWaveDetailSample(panels::FbWaveDetailPanel,
                                    {.before = [] { Open(panels::UIFbLevelPanel); },
                                     .args =
                                         [] {
                                           return Args{101, 10101};
                                         }});

}  // namespace
}  // namespace game::campaign
