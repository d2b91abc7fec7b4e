/*
 * Runs the campaign map screen: it picks the story or the nightmare copy, keeps the title, tabs
 * and arrows up to date and opens the matching detail panel over the map. MapPosition holds the
 * place that is shown; the handlers change it first and then call RefreshData, which reloads the
 * map if its waves or the mode differ and otherwise just redraws. A loaded map leads to Enter,
 * which opens the details, refreshes again and plays what is new. On the first entry it also
 * resumes a trial that was fought.
 */
#include "features/campaign/level_panel.h"

#include "data/activities/pop_ups.h"
#include "data/campaign/battle_field_data_center.h"
#include "data/campaign/nightmare_copy.h"
#include "data/help.h"
#include "data/pvp/fight.h"
#include "data/role/role_data_center.h"
#include "data_types/BATTLE_FIELD_LEVEL_INFO.h"
#include "data_types/BATTLE_FIELD_WAR_INFO.h"
#include "data_types/HangUpWaveUpdate.h"
#include "data_types/PLAYERINFO.h"
#include "enums/functions.h"
#include "enums/game_flow.h"
#include "enums/guide.h"
#include "features/campaign/chapter_view.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_manager.h"
#include "framework/panels/panel_places.h"
#include "framework/prefs/player_prefer_entries.h"
#include "panels/FbRankPanel.h"
#include "panels/FbSpecialWaveDetailUIpanel.h"
#include "panels/FbWaveDetailPanel.h"
#include "panels/HardBattleFieldChooseDifficultyPanel.h"
#include "panels/HeroPanel.h"
#include "panels/UIFbLevelPanel.h"
#include "panels/UITaskNewPanel.h"
#include "protocol/physical.h"
#include "protocol/send.h"
#include "protocol/war.h"
#include "shell/guide.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/rows/campaign.h"
#include "tables/rows/functions.h"
#include "tables/rows/waves.h"
#include "tables/rules/waves.h"
#include "tables/static_data_center.h"

namespace game::campaign {
namespace {

std::optional<int32_t> GivenWave(int32_t wave) { return wave > 0 ? std::optional(wave) : std::nullopt; }

bool HasNightmareCopy() {
  return RoleDataCenter::IsFunctionOpened(EmFunctionID::NewNightmareTranscript) &&
         NightmareCopy::GetWaveToSelect() > 0;
}

// Chooses between the story and the nightmare copy.
void SetCopyMode(bool nightmareCopy) {
  // The choice is stored as 1 or 0, and OpensOnTrials reads it at a later opening. The request
  // goes out for the nightmare copy alone.
  BattleFieldDataCenter::SelectMode(nightmareCopy ? FbMode::Nightmare : FbMode::Normal);
  PlayerPreferEntries::NewNightmareSelectIndex.Set(nightmareCopy);
  if (nightmareCopy) WarCGMessage::CG_WaveNightmare_Challenge_info();
}

// Only from a trial, and from the city's own button, which names no wave, does the way lead to the trials.
bool OpensOnTrials(int32_t wave) {
  const bool comes_from_trial =
      GameStateManager::Instance().IsIn(GameState::GS_LEVELMAP) && LastFight().trial > 0;
  // A wave of 0 with a stored choice of 1 leads back to the trials, while a wave of 10107 opens
  // the story unless the player comes from a trial. In both cases HasNightmareCopy must still
  // hold.
  const bool was_there = wave < 1 && PlayerPreferEntries::NewNightmareSelectIndex.Get() == 1;
  return (comes_from_trial || was_there) && HasNightmareCopy();
}

std::string NameOfLevel(int32_t levelID) {
  const auto level = BattleLevelInfoVODataCenter::GetTemplateVO(levelID, false);
  return level ? TextOf(level->levelInfoName) : "";
}

// What has to be won before this difficulty goes on.
void ShowNextChapterTip(EmFbDifficulty difficulty) {
  const RoleWarBean& war = RoleDataCenter::War();
  if (difficulty == EmFbDifficulty::Nightmare) {
    for (const BattleNormalSetVO& row : BattleNormalSetVODataCenter::All()) {
      // Looks for the first elite wave in table order that is open but has no star yet. If there
      // is none, the loop ends without a return and the tip below names the level of the furthest
      // normal wave instead.
      const bool is_open =
          DifficultyOfWave(row.waveID) == EmFbDifficulty::Elite && row.waveID <= war.maxWaveEssence;
      if (is_open && BattleFieldDataCenter::StarsOf(row.waveID) == 0)
        return Toast("FB_Wave_PassNormalAndNightmareCanFight", NameOfLevel(row.levelID));
    }
  }
  const int32_t level = LevelOfWave(war.maxWave);
  Toast("FB_Wave_PassNormalCanFight", NameOfLevel(level),
        NumberInLevel(BattleFieldDataCenter::GetEliteWaveOpenWave(level)));
}

void AnnounceWave(std::string_view key, int32_t waveID) {
  if (const auto wave = BattleNormalSetVODataCenter::GetTemplateVO(waveID, false))
    Toast(key, NameOfLevel(wave->levelID), TextOf(wave->levelInfoName));
}

void AnnounceNewEliteWave() {
  // The notice is taken before the function is checked, so it is used up even if the function is
  // still closed.
  if (RoleDataCenter::TakeSpecialWaveNotice() &&
      RoleDataCenter::IsFunctionOpened(EmFunctionID::JingYingFuBen))
    AnnounceWave("New_SpecialWave_Opened", RoleDataCenter::War().maxWaveEssence);
}

// They open with the player's level as well. The first one comes with the card of its function, and each one
// after what else the level opens.
void AnnounceNewNightmareWave() {
  constexpr PlayerPreferEntries::Int kKnownWave{"KnownNightmareWave"};
  const int32_t known = kKnownWave.Get(), furthest = FurthestWaveOf(EmFbDifficulty::Nightmare);
  if (furthest <= known || !RoleDataCenter::IsFunctionOpened(EmFunctionID::EMengFuBen)) return;
  // While pop-ups are not allowed, the method returns before it stores the wave, so a later call
  // can still announce it. With nothing known yet, the wave is stored without a toast.
  if (known > 0 && !MayPopUp()) return;
  kKnownWave.Set(furthest);
  if (known > 0) AnnounceWave("New_NightmareWave_Opened", furthest);
}

}  // namespace

void UIFbLevelPanel::OnOpen(int32_t wave, int32_t marked) {
  Keep(ScreenSlot<UIFbLevelPanel>::Fill(*this));
  Keep(ScreenSlot<OpenMap>::Fill(*this));
  // OpensOnTrials has to read the stored choice before SetCopyMode overwrites it, and the mode is
  // set before the position is opened.
  SetCopyMode(OpensOnTrials(wave));
  // Who has been to the city since wants something else than to see his stars counted, and to be led on.
  if (GameStateManager::Instance().IsIn(GameState::GS_CITY)) LastFight().stage.reset();
  MapPosition::Current().OpenAt(GivenWave(wave), GivenWave(marked));
  PhysicalCGMessage::CG_Show_Physical();  // stamina comes back on the server only

  switchDifficultyCtrl->CheckTabCanSelected = {this, &UIFbLevelPanel::OnDifficultyTabTapped};
  tabCtrl->CheckTabCanSelected = {this, &UIFbLevelPanel::OnCopyTabTapped};
  cameraControl->onSwipe = {this, &UIFbLevelPanel::Step};
  cameraControl->EnableMapDrag(true);
  for (const DataType type : {EmDataType::PLAYERINFO, EmDataType::BATTLE_FIELD_WAR_INFO,
                              EmDataType::BATTLE_FIELD_LEVEL_INFO, EmDataType::HangUpWaveUpdate})
    Listen(type, &UIFbLevelPanel::Redraw, WhileCovered::Rests);

  picture_ = KeepPicture();
  // Forgetting the waves makes RefreshData load the map again even if it has the same waves as at
  // the last opening. Closing the old details empties detail_, by which Enter recognises a first
  // entry.
  shown_waves_.clear();
  if (!detail_.empty()) uimgr().ClosePanel(std::exchange(detail_, {}));
  RefreshData();
}

void UIFbLevelPanel::OnClose() {
  picture_ = nullptr;
  clouds->Stop();
  levelMap->Close();
  // A screen that opened while the details were loading lies between them and the map.
  if (!detail_.empty()) uimgr().ClosePanel(std::exchange(detail_, {}));
}

void UIFbLevelPanel::RefreshData() {
  const MapPosition& position = MapPosition::Current();
  const bool story = BattleFieldDataCenter::IsSelectNormal();
  // The mode is compared as well, because a switch must reload the map even if both modes list the
  // same waves. The new values are stored before Open, whose callback may lead back here through
  // Enter; otherwise the map would be loaded again and again.
  if (position.WavesOnMap() != shown_waves_ || story != shows_story_) {
    shown_waves_ = position.WavesOnMap();
    shows_story_ = story;
    if (!story) NightmareCopy::RequestNightmareLevelInfo(position.curLevelID);
    if (story && position.isNormal()) BattleFieldDataCenter::RequireLevel(position.curLevelID);
    cameraControl->ResetCameraPos();
    levelMap->Open({this, &UIFbLevelPanel::OnMapLoaded});
  }
  // This also runs while a new map is loading. The title and the controls change at once, whereas
  // the stage items wait until their marks are there.
  Redraw();
  ScreenSlot<MapDetailPanel>::Call(&MapDetailPanel::SetLevelInfo);
}

void UIFbLevelPanel::OnMapLoaded() { StartRoutine(Enter()); }

Routine UIFbLevelPanel::Enter() {
  co_await EndOfFrame();  // the manager has to finish with this panel first
  const MapPosition& position = MapPosition::Current();
  const std::string_view detail = position.isNormal() ? std::string_view(panels::FbWaveDetailPanel)
                                                      : std::string_view(panels::FbSpecialWaveDetailUIpanel);
  // detail_ is set before the panel is awaited, so that OnClose can close it even if it is still
  // loading. The old value tells whether this is the first entry or a change of the panel's kind.
  const std::string_view before = std::exchange(detail_, detail);
  if (before != detail) {
    if (!before.empty()) uimgr().ClosePanel(before);
    Args args{position.curLevelID, position.curWaveID};
    // The special panel expects a flag in front: an elite wave gives false, level, wave, and a
    // nightmare wave gives true, level, wave. The normal panel gets just level and wave.
    if (!position.isNormal()) args.insert(args.begin(), position.curDifficulty == EmFbDifficulty::Nightmare);
    const auto opening = uimgr().OpenPanelAwait(std::string(detail), args);
    co_await opening;
  }
  // The position may have moved during the wait, and a detail panel that has just opened still
  // needs its SetLevelInfo.
  RefreshData();
  PlayNewLevelOpenAnim();
  picture_ = nullptr;
  // What follows belongs to the first entry. A later turn to another map finds detail_ filled and
  // stops here.
  if (!before.empty()) co_return;
  RoleDataCenter::CheckIsShowBlackMarket();
  ResumeNightmareCopy();
}

// After the fight of a trial, the list of its stage's trials comes back.
void UIFbLevelPanel::ResumeNightmareCopy() {
  // The trial is taken and set to 0, so its list comes back once. In the story mode it is left
  // untouched.
  const int32_t tried = BattleFieldDataCenter::IsSelectNormal() ? 0 : std::exchange(LastFight().trial, 0);
  if (tried > 0) {
    Open(panels::HardBattleFieldChooseDifficultyPanel,
         NightmareCopy::GetNightmareWaveData(NightmareCopy::GetWaveToSelect()), tried);
  }
  if (RoleDataCenter::IsFunctionOpened(EmFunctionID::NewNightmareTranscript))
    BeginnersGuideLogic::TryOpenGuide(EmGuideEvent::UnlockNightmareLevel, RoleDataCenter::War().maxWave);
  const auto& end = BattleFieldDataCenter::State().battleJieSuanMsg;
  if (tried > 0 && end && end->win == 1)
    BeginnersGuideLogic::TryOpenGuide(EmGuideEvent::FirstPassNightmareLevel,
                                      NightmareCopy::GetNextStep(tried));
}

void UIFbLevelPanel::PlayNewLevelOpenAnim() {
  const MapPosition& position = MapPosition::Current();
  if (!BattleFieldDataCenter::IsSelectNormal()) return;
  if (position.isNormal()) {
    AnnounceNewEliteWave();
    AnnounceNewNightmareWave();
  }
  const auto item = levelMap->GetWaveItem(FurthestWaveOf(position.curDifficulty));
  // The item is checked first, so the new wave is not taken while its stage is missing from this
  // map. The notice taken below would otherwise announce the same opening again on the normal map.
  if (!item || !position.TakeNewWave()) return;
  if (!position.isNormal()) RoleDataCenter::TakeSpecialWaveNotice();
  // A stage that already has stars gets no opening, although its new wave has been taken by now.
  if (BattleFieldDataCenter::StarsOf(item->WaveID()) > 0) return;
  levelMap->OpenLevelStart(item->WaveID());
  const Vec3 place = item->node().Position();
  cameraControl->FocusTo({place.x, place.y}, [this] { cameraControl->CancelFocus(); });
}

void UIFbLevelPanel::Redraw() {
  levelMap->UpdateHangWaveInfo();
  levelMap->SetLevelItemsState();
  ShowTitle();
  ShowControls();
}

void UIFbLevelPanel::ShowTitle() {
  const MapPosition& position = MapPosition::Current();
  const auto chapter = BattleFieldDataCenter::GetBattleChapterTemplateVO(
      position.curChapterID, position.curDifficulty == EmFbDifficulty::Elite);
  lblBattleNumber->SetText(TextOf("chapterNumber{0}", position.curChapterID));
  const std::string chapter_name = chapter ? TextOf(chapter->chapterInfoName) : "";
  lblName->SetText(position.isNormal() ? NameOfLevel(position.curLevelID) : chapter_name);
  chapterMark->SetActive(position.isNormal());
  // A nonzero id makes the mark visible. It stays hidden on elite and nightmare maps and as long
  // as the last fight still holds a stage.
  newLevel->id =
      position.isNormal() && !LastFight().stage ? BrandNewLevel() : 0;  // once the stars are counted
  newLevel->node().SetActive(newLevel->id != 0);
}

void UIFbLevelPanel::ShowControls() {
  const MapPosition& position = MapPosition::Current();
  const bool story = BattleFieldDataCenter::IsSelectNormal();
  switchDifficultyCtrl->node().SetActive(story);
  // Tabs count from 0 and difficulties from 1. The loop below raises tab before using it, so the
  // first cell asks for difficulty 1 and the second for 2.
  switchDifficultyCtrl->SelectTab(static_cast<int>(position.curDifficulty) - 1);
  for (int32_t tab = 0; const auto& cell : switchDifficultyCtrl->cellList)
    cell->SetGray(!RoleDataCenter::IsFunctionOpened(FunctionOf(EmFbDifficulty{++tab})));
  tabCtrl->node().SetActive(NightmareCopy::JudgeShowNightmareBtn() && position.isNormal());
  tabCtrl->SelectTab(story ? 0 : 1);
  nightmareEffect->SetActive(!story);

  // Beyond the last open elite or nightmare chapter, the button tells what opens the next.
  const bool more_chapters =
      !position.isNormal() && position.curChapterID < StaticDataCenter::GetConstVO()->maxChapterNum;
  // The button can be visible without a neighbour to go to. Step relies on this and shows the tip
  // in that case.
  btnNextUnit->SetActive(position.Neighbour(1) != 0 || more_chapters);
  btnPreUnit->SetActive(position.Neighbour(-1) != 0);
  starsAfter->SetActive(HasStarsTowards(1));
  starsBefore->SetActive(HasStarsTowards(-1));
  rankBtn->SetActive(RoleDataCenter::IsFunctionOpened(EmFunctionID::Ranking));
  heroBtn->SetActive(RoleDataCenter::IsFunctionOpened(EmFunctionID::Hero));
  taskBtn->SetActive(RoleDataCenter::IsFunctionOpened(EmFunctionID::Task));
  emHelpBtnObj->SetActive(position.curDifficulty == EmFbDifficulty::Nightmare);
}

void UIFbLevelPanel::ChangeWaveMap(int32_t key) {
  MapPosition::Current().TurnToMap(key);
  RefreshData();
}

void UIFbLevelPanel::Step(int step) {
  const MapPosition& position = MapPosition::Current();
  if (const int32_t key = position.Neighbour(step)) return ChangeWaveMap(key);
  // Swipes come through here too. The check keeps them from showing the tip where the button
  // itself is hidden.
  if (step > 0 && btnNextUnit->IsActive()) ShowNextChapterTip(position.curDifficulty);
}

// The change happens behind the clouds, so the arguments are captured by value and outlive this
// call. In the story the wave is limited to the furthest one reached: with maxWave at 10107, a
// request for 10203 goes to 10107. The callback runs right after RefreshData, when the new map may
// still be loading.
void UIFbLevelPanel::TravelTo(bool nightmareCopy, int32_t waveID, Callback<> then) {
  clouds->ChangeBehindClouds([=, this] {
    SetCopyMode(nightmareCopy);
    MapPosition& position = MapPosition::Current();
    position.GoToWave(nightmareCopy ? waveID : std::min(waveID, RoleDataCenter::War().maxWave));
    position.PointAt(position.curWaveID);
    RefreshData();
    if (then) then();
  });
}

void UIFbLevelPanel::OnDifficultyTabTapped(int tab) {
  MapPosition& position = MapPosition::Current();
  const EmFbDifficulty difficulty{tab + 1};
  if (difficulty == position.curDifficulty) return;
  const EmFunctionID function = FunctionOf(difficulty);
  if (!RoleDataCenter::IsFunctionOpenedAndShowTips(function)) return;
  // The function can be open while the difficulty has no map to show yet. The position is refused
  // then, and the tip tells what has to be won.
  if (!position.ChangeDifficulty(difficulty)) return ShowNextChapterTip(difficulty);
  RefreshData();
  if (tab > 0)
    BeginnersGuideLogic::TryOpenGuide(EmGuideEvent::FirstOpenFunction, static_cast<int32_t>(function));
}

void UIFbLevelPanel::OnCopyTabTapped(int tab) {
  const bool nightmare_copy = tab == 1;
  // Returns if the tapped tab is the one already shown. In the story, tab 1 compares true with
  // true and goes on, while tab 0 compares false with true and stops.
  if (nightmare_copy != BattleFieldDataCenter::IsSelectNormal()) return;
  if (!nightmare_copy) return TravelTo(false, RoleDataCenter::War().maxWave);
  if (HasNightmareCopy()) return TravelTo(true, NightmareCopy::GetWaveToSelect());
  // The function is open but there is no wave to select, so the data is requested first. If the
  // function is closed, the toast names its opening level, or 0 without a row.
  if (RoleDataCenter::IsFunctionOpened(EmFunctionID::NewNightmareTranscript))
    return void(StartRoutine(AskForTrials()));
  const auto trials = NewFunctionTemplateVODataCenter::GetTemplateVO(
      static_cast<int32_t>(EmFunctionID::NewNightmareTranscript), true);
  Toast("battleHellTips22", trials ? trials->openLv : 0);
}

// They come with the login, unless that request failed.
Routine UIFbLevelPanel::AskForTrials() {
  constexpr int32_t kAllLevels = 0;
  const auto asking =
      Send<GC_Relation_War_Info_Msg>(WarCGMessage::CG_Relation_War_Info, kAllLevels, NightmareCopy::kWarType);
  const auto answer = co_await asking;
  // The player may have changed the mode during the wait, so it is checked again. A failed request
  // or an answer without trials leaves the story map as it is.
  if (answer && HasNightmareCopy() && BattleFieldDataCenter::IsSelectNormal())
    TravelTo(true, NightmareCopy::GetWaveToSelect());
}

void UIFbLevelPanel::OnTitleClick() { ScreenSlot<MapDetailPanel>::Call(&MapDetailPanel::OnReturnMap); }

void UIFbLevelPanel::OnOpenRank() {
  if (RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::FbRank)) Open(panels::FbRankPanel);
}

void UIFbLevelPanel::OnOpenHeroPanel() { Open(panels::HeroPanel, true); }
void UIFbLevelPanel::OnTaskBtnClicked() { Open(panels::UITaskNewPanel); }
void UIFbLevelPanel::OnEmHelpBtnClicked() { ShowHelp("Help_FbWaveDetailPanel"); }

constexpr int kAmongTrials = 0;  // in place of a stage

int UIFbLevelPanel::ChosenStage() const {
  return BattleFieldDataCenter::IsSelectNormal() ? MapPosition::Current().curWaveID : kAmongTrials;
}
void UIFbLevelPanel::ChooseStage(int waveID) {
  // A kept place among the trials falls back to the story if the nightmare copy is no longer
  // available.
  SetCopyMode(waveID == kAmongTrials && HasNightmareCopy());
  MapPosition::Current().OpenAt(waveID, {});
  RefreshData();
}
static const PlaceKeeper kChosenStage(&UIFbLevelPanel::ChosenStage, &UIFbLevelPanel::ChooseStage);

// The position changes even if the map is closed; an open map is refreshed as well.
void ShowWave(int32_t waveID) {
  MapPosition::Current().GoToWave(waveID);
  if (const auto map = UIFbLevelPanel::instance()) map->RefreshData();
}

void MapDetailPanel::Attach(int32_t waveID) {
  Keep(ScreenSlot<MapDetailPanel>::Fill(*this));
  // Without the map screen nobody has set the position yet, so the panel sets it from its own
  // wave. With the map open, the position is left alone.
  if (!UIFbLevelPanel::instance()) MapPosition::Current().GoToWave(waveID);
}

void MapDetailPanel::CloseClick() {
  const auto map = UIFbLevelPanel::instance();
  // Over the map, the click is passed on to the map screen, whose OnClose closes the details too.
  // Standing alone, the panel closes itself.
  map ? map->CloseClick() : ClosePanel();
}

static const PanelClass<UIFbLevelPanel, &UIFbLevelPanel::OnBtnNextUnitClicked,
                        &UIFbLevelPanel::OnBtnPreUnitClicked, &UIFbLevelPanel::OnTitleClick,
                        &UIFbLevelPanel::OnOpenRank, &UIFbLevelPanel::OnOpenHeroPanel,
                        &UIFbLevelPanel::OnTaskBtnClicked, &UIFbLevelPanel::OnEmHelpBtnClicked>
    kLevelPanel(panels::UIFbLevelPanel);

// True until a detail panel has filled its slot, which happens when Enter opens one.
bool UIFbLevelPanel::IsArriving() const { return !ScreenSlot<MapDetailPanel>::Get(); }
Vec3 UIFbLevelPanel::PlaceOfStageToWin() const { return curLevelMap().PlaceOfStageToWin(); }

}  // namespace game::campaign
