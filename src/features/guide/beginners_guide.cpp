/*
 * Connects the guide machine with the game of the player who is logged in. PlayersGuide is the
 * machine's host, through which it shows, saves and wraps up steps, while the functions below
 * reach the machine through Machine(), which is null before the guide data has come and after a
 * logout. UpdateGuide runs in the Events phase, moves the machine on, lets go of a held fight
 * result and, when nothing loads or speaks, calls AnnounceNext. Game events enter by ProcessEvent,
 * either at once or from the cache that ExcuteCacheEvt empties.
 */
#include "features/guide/beginners_guide.h"

#include <algorithm>

#include "battle/sim/world.h"
#include "battle/view/input/background_drag.h"
#include "core/kx_debug.h"
#include "core/lifetime.h"
#include "core/numbers.h"
#include "data/activities/activity_list.h"
#include "data/bag/bag_data_center.h"
#include "data/campaign/campaign_ports.h"
#include "data/campaign/open_map.h"
#include "data/campaign/war_end.h"
#include "data/guide/dialogue_logic.h"
#include "data/heroes/hero_dots.h"
#include "data/heroes/hero_queries.h"
#include "data/mirror.h"
#include "data/open_panels.h"
#include "data/publish.h"
#include "data/recruit/newbie_up.h"
#include "data/role/role_data_center.h"
#include "data/system/server_day.h"
#include "data_types/OnFinishStepGuide.h"
#include "data_types/ProcGuideEvt.h"
#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/ui/system.h"
#include "enums/activities.h"
#include "enums/game_flow.h"
#include "enums/guide.h"
#include "features/city/public/main_city.h"
#include "features/global/public/blockers.h"
#include "features/guide/announcements.h"
#include "features/guide/public/background_drag_tip.h"
#include "features/guide/public/guide_engine.h"
#include "features/guide/public/mount_point.h"
#include "framework/panels/top_window.h"
#include "framework/ui_context.h"
#include "panels/BeginnersGuidePanel.h"
#include "platform/analytics.h"
#include "protocol/answers.h"
#include "protocol/newguide.h"
#include "protocol/war.h"
#include "shell/game_state.h"
#include "shell/screen_slot.h"
#include "tables/rows/base.h"
#include "tables/rules/waves.h"
#include "tables/static_data_center.h"

namespace game::guide {
namespace {

constexpr int32_t kLastMarkedWave = 10205;
constexpr int32_t kMarkerGroup = 10;             // before the first save
constexpr int32_t kFirstPurpleHeroGroup = 8045;  // teaches to place the first purple hero
constexpr double kRestAfterLesson = 0.5;         // a building opens a moment after its tap
constexpr PlayerPreferEntries::Text kLastSavedStep{"GuideLastSavedStep"};

std::optional<GuideProgress> LastSavedStep() {
  // Reads what SaveChain has written: "8045,3" is step 3 of group 8045. Anything but two numbers,
  // as before the first save, gives no step.
  const std::vector<int32_t> pair = MUtils::SplitToIntList(kLastSavedStep.Get(), ",");
  return pair.size() == 2 ? std::optional(GuideProgress{pair[0], pair[1]}) : std::nullopt;
}

bool HasGearToPutOn(const Shared<HeroData>& hero) { return HeroDots::HasBetterGear(*hero); }

// Not on his first day, which has enough to learn, nor once he has found it by himself.
bool HasFirstGearToStrengthen() {
  constexpr int64_t kGoldForSomeLevels = 5000;
  const auto& gear = BagDataCenter::GetEquipsInBag();
  const auto wears_armour = [](const auto& hero) { return BagDataCenter::HasArmourOnHero(hero->Key()); };
  const auto is_strengthened = [](const auto& piece) { return piece->equipBagInfo->lv > 0; };
  // Both sides are server days, so a role created on day 7 can get the lesson from day 8 on,
  // whatever the hour of its creation.
  return ServerDay() > ServerDayAt(RoleDataCenter::Info().creatTime) &&
         RoleDataCenter::Resources().gold >= kGoldForSomeLevels &&
         std::ranges::any_of(HeroQueries::GetAllHero(), wears_armour) &&
         std::ranges::none_of(gear, is_strengthened);
}

// The guide of the player who is logged in, and all that it does to the game.
struct PlayersGuide : GuideHost, GuideDialogueScreen {
  void ShowStep(const GuideStep& step) override {
    const auto screen = ScreenSlot<GuideScreen>::Get();
    // Set before the panel is there, since opening may take a while. HideStep relies on it to stop
    // a panel that has not yet appeared.
    step_shown = true;
    if (screen) {
      screen->ShowCurrentStep();
    } else {
      Open(panels::BeginnersGuidePanel);
    }
    if (step.MainUIMove != 0) MoveCamera(Vec3(static_cast<float>(step.MainUIMove), 0, 0));
  }

  // Also stops a panel that is still loading.
  void HideStep() override {
    // The exchange lets only the first call after a ShowStep close the panel, so HideStep may be
    // called at any time.
    if (std::exchange(step_shown, false))
      UIPanelManagerGlobal::Instance().ClosePanel(panels::BeginnersGuidePanel);
  }

  void WrapUp(const GuideStep& finished) override {
    DialogueLogic::FinishIfCurrent(finished.GuideText);
    const GuidePanelCall closing(finished.panelToClose);
    if (closing.IsGlobal()) {
      CloseGlobalPanel(closing.id);
    } else {
      CloseLocalPanel(closing.id);
    }
    // Opening comes after closing, so a step that names the same panel for both ends with it open.
    OpenPanelOfStep(finished.panelToOpen);
  }

  void SaveChain(GuideProgress progress) override {
    KXDebug::LogNewGuide(Join("发送 GroupId=", progress.step, " Step=", progress.detailedStep));
    // The local copies take the new progress before the request goes out. If no answer comes, the
    // stored step still reaches Load at the next login through LastSavedStep.
    guideData->step = progress.step;
    guideData->detailedStep = progress.detailedStep;
    kLastSavedStep.Set(Join(progress.step, ",", progress.detailedStep));
    NewguideCGMessage::CG_Sync_Newguide(progress.step, progress.detailedStep, true, [=](const RequestEnd&) {
      // The request may end after a logout, when there is no machine to tell.
      // OnReceiveSaveGuideBack reports the server's answer too, so SaveEnded can be called twice
      // for one save.
      if (Machine()) Machine()->SaveEnded(progress);
    });
  }

  void SaveEvent(GuideProgress progress) override {
    NewguideCGMessage::CG_Eventguide(progress.step, progress.detailedStep);
  }

  void Saved() override { Publish(EmDataType::OnFinishStepGuide, {guideData}); }

  void BeginEchoWait() override {
    ScreenSlot<GuideScreen>::Call(&GuideScreen::RestUntilSaved);
    if (DialogueLogic::IsPlaying()) DialogueLogic::FinishDialogImmediatly(true);
  }

  void ShowBackdrop(bool shown) override {
    if (shown) return UIBlackPanel::Show(nullptr);
    UIBlackPanel::Hide();
  }

  void GroupFinished(const GuideGroup& group) override {
    if (group.groupID == kFirstPurpleHeroGroup) SetFirstPurpleHeroGuide(false);
    rests_for = kRestAfterLesson;
    LookForLateLessons();
  }

  bool HoldsStepsBack() override {
    return DialogueLogic::IsPlaying() || GuideBgDragTipAnimation::isPlaying();
  }
  bool OwnsHero(int32_t heroId) override { return HeroQueries::GetHeroDataByHeroId(heroId) != nullptr; }
  bool CanFollow(const GuideGroup& lesson) override {
    // These three lessons depend on what the player owns or on a running event. Any other can be
    // followed at all times.
    switch (lesson.groupID) {
      case GuideGroup::kDressing: return std::ranges::any_of(HeroQueries::GetAllHero(), HasGearToPutOn);
      case GuideGroup::kStrengthening: return HasFirstGearToStrengthen();
      case GuideGroup::kRehearsals: return ListedActivities::IsActivityOpen(ActivityType::ACIEVETASK);
      default: return true;
    }
  }
  bool IsNewbieUpOpen() override { return NewbieUpControl::CheckNewbieUpIsOpen(); }
  void GoonDialogPlay() override { ReleaseHeldResult(); }

  // The machine is built from the table and so is declared after it: members are destroyed in
  // reverse order, and the machine goes first.
  std::optional<GuideTable> table;
  std::optional<GuideMachine> machine;
  Shared<GC_Load_Newguide_Msg> guideData;
  std::vector<std::pair<EmGuideEvent, int32_t>> guideCache;  // events that wait for ExcuteCacheEvt
  Ptr<const GuideStep> holds_result;                         // the step that holds a fight's result back
  int32_t camera_moved_to = 0;                               // the function whose building it has shown last
  bool hasLogout = false, step_shown = false;
  bool was_busy = false;        // in the last frame something loaded or spoke
  double quiet_for = 0;         // seconds since something loaded, spoke or was pointed at
  double rests_for = 0;         // seconds in which what the last tap of a lesson opens may still come
  bool looks_for_late = false;  // LookForLateLessons was called
  int32_t level = 0;            // the player's, in the last frame
  Shared<Record> slot = ScreenSlot<GuideDialogueScreen>::Fill(*this);
};
PerLogin<PlayersGuide> players_guide;

void OnGuideDataReceived(const Shared<GC_Load_Newguide_Msg>& msg) {
  PlayersGuide& guide = *players_guide;
  // Table and machine are made with the first guide data of a login. Later data reuses them and
  // resets the state around them.
  if (!guide.machine)
    guide.machine.emplace(guide.table.emplace(BeginnersGuideTemplateVODataCenter::All()), guide);
  guide.HideStep();
  guide.guideData = msg;
  // Machine() returns null until this is cleared, so it has to happen before anything below that
  // asks for the machine.
  guide.hasLogout = false;
  guide.camera_moved_to = 0;
  SetFirstPurpleHeroGuide(false);
  ForgetAnnouncements();
  const auto& started = ItemsOf(msg->eventIdList);
  guide.machine->Load({msg->step, msg->detailedStep}, {started.begin(), started.end()}, LastSavedStep());
  OpenIdleGuidePanel();
}

void OnReceiveSaveGuideBack(const Shared<GC_Sync_Newguide_Msg>& msg) {
  if (Machine()) Machine()->SaveEnded({msg->step, msg->detailedStep});
  OpenIdleGuidePanel();
}

const AnswerHandlers kGuideHandlers{OnGuideDataReceived, OnReceiveSaveGuideBack};

// The server keeps a marker in place of the step, so a finished guide sends none.
void SendMarker(int32_t code) {
  if (!Machine() || Machine()->isAllFinished()) return;
  // A player without a group sends under group 10: with progress 0 the marker 205 goes out as
  // group 10, step 205.
  const int32_t group = Machine()->Progress().step;
  NewguideCGMessage::CG_Sync_Newguide(group < 1 ? kMarkerGroup : group, code);
}

bool IsInTutorialWave() { return GameStateManager::Instance().WaveID == kTutorialWave; }

bool IsSpeaking(const GuideStep& tip) {
  // While a dialogue is up, only its id counts, even if the panel of the tip is shown. Without
  // one, the tip speaks as long as it is the current step and on screen.
  const auto dialogue = DialogueLogic::curDialogue();
  return dialogue ? dialogue->dialogueID == tip.tipDialogID
                  : players_guide->step_shown && GetCurGuideTemplate() == &tip;
}

// A global full screen covers the panel when it opens, and takes it along when it closes.
void KeepStepInSight() {
  if (!players_guide->step_shown || !GetCurGuideTemplate()) return;
  // Static because this runs in each frame and the name needs to be built only once.
  static const std::string kPanel(panels::BeginnersGuidePanel);
  const Ref<UIPanelCtrlBase> panel = UIPanelManagerGlobal::Instance().TryGetPanel(kPanel);
  // A panel that is not found may still be loading and is left alone. One that is there but
  // covered is opened again, which brings it back.
  if (panel && !panel->isUIActive()) Open(panels::BeginnersGuidePanel);
}

void UpdateGuide() {
  DialogueLogic::Update();
  if (!Machine()) return;
  Machine()->Step(World::Current().Clock().real_delta);
  KeepStepInSight();
  // Comes after Step, so a tip that ends in this frame releases the result in the same frame.
  ReleaseHeldResult();
  const bool is_busy = GameStateManager::Instance().IsLoading() || DialogueLogic::IsPlaying();
  // True only in the frame in which loading or speech ends: of the frames busy, busy, free it is
  // the third that asks for late lessons.
  if (std::exchange(players_guide->was_busy, is_busy) && !is_busy) LookForLateLessons();
  const int32_t level = RoleDataCenter::GetLevel();
  // The stored level starts at 0, so the first frame with a real level counts as a change and asks
  // as well.
  if (std::exchange(players_guide->level, level) != level) LookForLateLessons();
  players_guide->quiet_for = is_busy || players_guide->step_shown
                                 ? 0
                                 : players_guide->quiet_for + World::Current().Clock().real_delta;
  // May run far below zero. Only whether it is above zero matters, and GroupFinished sets it anew.
  players_guide->rests_for -= World::Current().Clock().real_delta;
  // What a request is for may open another screen.
  if (is_busy || players_guide->rests_for > 0 || global::IsPanelLoading() || TopPanelWindow::isFlower() ||
      ScreenSlot<OpenMap>::Call(&OpenMap::IsArriving))
    return;
  // The request is taken only once the waits above are passed, so one made during loading is kept
  // until then. Queueing comes before AnnounceNext so that a new card can be announced in the same
  // frame.
  if (std::exchange(players_guide->looks_for_late, false)) QueueLateLessons();
  AnnounceNext();
}

Ref<UIScreenBackgroundDrag> BackgroundDrag() {
  const Ref<Camera> camera = Camera::Main();
  return camera ? camera->node().GetComponent<UIScreenBackgroundDrag>() : nullptr;
}

}  // namespace

// The events of functions that opened in a fight still lie in the cache. QueueLateLessons leaves
// such functions out, since ExcuteCacheEvt will bring them.
bool OpensAfterFight(int32_t functionID) {
  return std::ranges::count(players_guide->guideCache,
                            std::pair(EmGuideEvent::NewFunctionOpened, functionID)) > 0;
}

// A logout keeps the machine in memory but no longer hands it out, until OnGuideDataReceived
// clears hasLogout. Callers must expect null.
Ptr<GuideMachine> Machine() {
  return players_guide->machine && !players_guide->hasLogout ? &*players_guide->machine : nullptr;
}

// Sets no more than a flag, as the search runs through all functions: many calls in a frame lead
// to one search, when UpdateGuide finds the game free.
void LookForLateLessons() { players_guide->looks_for_late = true; }

Ptr<const GuideStep> GetCurGuideTemplate() { return Machine() ? Machine()->GetCurGuideTemplate() : nullptr; }
Ptr<const GuideStep> GetNextGuideTemplate() {
  return Machine() ? Machine()->GetNextGuideTemplate() : nullptr;
}
bool IsPlaying() { return Machine() && Machine()->curGroup(); }

bool IsBeginnersGuideJustFinished() {
  // The last step of a group is one that names neither a stop nor a step to go on with. A group
  // that has no current step any more counts too.
  const auto step = GetCurGuideTemplate();
  return IsPlaying() && (!step || (step->stopGuideID == 0 && step->goOnID == 0));
}

void SkipGuide() {
  // Logged before SkipAll, after which the step that was skipped could no longer be read.
  if (const auto step = GetCurGuideTemplate()) {
    Analytics::Get().SendGameLog(PublisherLog::BeginnerGuide,
                                 Join("Skip Guide: PlayerKey:", RoleDataCenter::Info().roleKey,
                                      ", GuideGroupId:", step->groupID, ", GuideStep:", step->stepID));
  }
  if (Machine()) Machine()->SkipAll();
  if (DialogueLogic::IsPlaying()) DialogueLogic::FinishDialogImmediatly(true);
}

void OpenPanelOfStep(std::string_view call) {
  const GuidePanelCall opening(call);
  if (opening.id.empty()) return;
  // The numbers of the call travel as one list, which is the panel's single argument and is empty
  // if the call names none.
  const auto numbers = MakeShared<List<int32_t>>();
  numbers->assign(opening.numbers.begin(), opening.numbers.end());
  ManagerOf(opening.id).OpenPanel(opening.id, {numbers});
}

void MarkDialogueReached(int32_t dialogId) {
  if (GameStateManager::Instance().GetCurState() == GameState::GS_BATTLE_PVE) MarkTutorialReached(dialogId);
}

void MarkTutorialReached(int32_t spanId) {
  if (IsInTutorialWave()) SendMarker(spanId);
}

bool HoldResultForStep() {
  // Called when a fight wants to show its result. A tip that still speaks is remembered, and
  // UpdateGuide asks in each frame whether it has ended. A call that finds no such tip also clears
  // an earlier hold.
  const auto step = GetCurGuideTemplate();
  const bool holds = step && PresentationOf(*step) == EmGuidePresentation::Tip && IsSpeaking(*step);
  players_guide->holds_result = holds ? step : nullptr;
  return holds;
}

void ReleaseHeldResult() {
  Ptr<const GuideStep>& step = players_guide->holds_result;
  if (!step || IsSpeaking(*step)) return;
  // Cleared before the result opens, so that one hold opens it once. If the player has left the
  // fight meanwhile, nothing opens.
  step = nullptr;
  if (GameStateManager::Instance().IsInBattle()) battle::BattleModePort::Get().OpenResult();
}

void MoveCamera(Vec3 pos) {
  if (const auto drag = BackgroundDrag()) drag->MoveTo(pos.x, pos.y);
}

bool MoveCamera(int32_t functionID) {
  // The function is noted before its building is looked up, so a second call in a row for the same
  // one returns false even if the first found no label. True means that the camera has started to
  // move.
  if (functionID <= 0 || std::exchange(players_guide->camera_moved_to, functionID) == functionID)
    return false;
  const Ref<Node> label = ScreenSlot<city::CityLabels>::Call(&city::CityLabels::GetBuilding, functionID);
  const auto box = label ? ScreenBoxOf(*label) : std::nullopt;
  const auto drag = BackgroundDrag();
  if (!box || !drag) return false;
  // The building is wider than its label, and the ways on at the edges of the screen shall not cover it.
  const float beside = MainScreen().Size().x / 8;
  // On a screen 1600 wide, 200 are added on each side of the label before its corners are turned
  // into world positions.
  const Vec3 low = Camera::Main()->ScreenToWorld({box->x - beside, box->y, 0});
  const Vec3 high = Camera::Main()->ScreenToWorld({box->Right() + beside, box->Top(), 0});
  const float way = drag->WayIntoView({low.x, high.y, high.x - low.x, high.y - low.y});
  if (way != 0) drag->AutoMove(way, 0);
  return way != 0;
}

void TestOpenAGuide(int32_t group, int32_t step) {
  if (Machine()) Machine()->TestOpenAGuide(group, step);
}
void ChangeInterruptRecoveryGroup(int32_t group, int32_t step) {
  if (Machine()) Machine()->ChangeInterruptRecoveryGroup(group, step);
}

GuideEngine::GuideEngine() { World::Current().At(Phase::Events).Add({this, UpdateGuide}); }

void GuideEngine::ProcessEvent(EmGuideEvent e, int32_t arg) {
  if (!Machine()) return;
  Publish(EmDataType::ProcGuideEvt, {e, arg});
  // Taken before Process, which may start or end a group, while the condition below asks
  // IsPlaying() again. After the first steps a new function is thus opened if a lesson was already
  // running or if none runs now, but not if this very event has started one.
  const bool waits_for_lesson =
      IsPlaying() && Machine()->isAllFinished();  // the first steps tell by themselves
  Machine()->Process(e, arg);
  if (e == EmGuideEvent::NewFunctionOpened && (waits_for_lesson || !IsPlaying())) TryOpenNewFunction(arg);
  if (e != EmGuideEvent::EnterCity) return;
  OpenIdleGuidePanel();
  LookForLateLessons();
}

bool GuideEngine::TryOpenGuide(EmGuideEvent e, int32_t arg) {
  // Comes first and whatever TryOpenGuide returns, so the card and the lesson that shows the way
  // are out of the queue before the machine looks for a lesson.
  if (e == EmGuideEvent::FirstOpenFunction) PassOverFunction(arg);
  return Machine() && Machine()->TryOpenGuide(e, arg);
}

void GuideEngine::CacheGuideEvt(EmGuideEvent e, int32_t arg) {
  players_guide->guideCache.emplace_back(e, arg);
  // The cache lives in memory only. The mark is stored, and lets RecallUnread find the function
  // after the next login.
  if (e == EmGuideEvent::NewFunctionOpened) MarkUnread(arg);
}

void GuideEngine::ExcuteCacheEvt() {
  // Emptied before the loop, so events cached while these are processed wait for the next call,
  // and OpensAfterFight no longer counts these.
  const auto cached = std::exchange(players_guide->guideCache, {});
  // The newest event comes first: A, B, C are processed as C, B, A.
  for (auto event = cached.rbegin(); event != cached.rend(); ++event) {
    // ProcessEvent may lead through TryOpenNewFunction to QueueNewFunction, which sets the mark
    // again. A function that only gets its button stays unmarked.
    if (event->first == EmGuideEvent::NewFunctionOpened)
      ForgetUnread(event->second);  // unless it gets a card
    ProcessEvent(event->first, event->second);
  }
  // Brings marked functions that the loop has not queued. Those already in the queue are not added
  // twice.
  RecallUnread();
}

bool GuideEngine::IsBeginnersGuideFinished() { return Machine() && Machine()->isAllFinished(); }

bool GuideEngine::IsNewbeWaveFinished() {
  return Machine() && Machine()->Progress().step > GuideMachine::kLastTutorialGroup;
}

bool GuideEngine::IsPlayerFree() {
  if (!Machine()) return false;
  // These two constants hold a group of the guide and its last step, whatever their names say.
  const auto constants = StaticDataCenter::GetConstVO();
  // The added 1 asks for progress beyond the last step. With group 12 and last step 3, progress
  // 12/3 is not enough, while 12/4 and 13/1 are.
  return HasReached(constants->standbyApplication02, constants->standbyApplication03 + 1);
}

bool GuideEngine::IsQuiet() {
  constexpr double kBetweenSteps = 2;
  // quiet_for starts again from 0 whenever a step is shown, so the short gap between two steps
  // does not count as quiet.
  return players_guide->quiet_for > kBetweenSteps;
}

bool GuideEngine::IsNotShowGetNewHero() {
  if (!Machine()) return true;
  const auto constants = StaticDataCenter::GetConstVO();
  const int32_t group = Machine()->Progress().step;
  return group == constants->beginerStepSpecial01 || group == constants->greenHeroGrowUp ||
         group == constants->beginerStep01;
}

bool GuideEngine::HasPlayed() { return IsPlaying() && Machine()->curGroup().curStep > 1; }
bool GuideEngine::IsStepActive() { return ScreenSlot<GuideScreen>::Get() != nullptr; }
bool GuideEngine::PressBackKey() { return ScreenSlot<GuideScreen>::Call(&GuideScreen::PressBackKey); }

GuidePosition GuideEngine::Position() {
  if (!IsPlaying()) return {};
  const auto& [group, step] = Machine()->curGroup();
  return {group->groupID, step, group->guideOpenEvent, group->openArgument};
}

bool GuideEngine::HasReached(int32_t group, int32_t step) {
  if (!Machine()) return false;
  const GuideProgress& progress = Machine()->Progress();
  // Pairs compare the group first and the step only within the same group: 8/1 has reached 7/5,
  // but 7/4 has not.
  return std::pair(progress.step, progress.detailedStep) >= std::pair(group, step);
}

void GuideEngine::SetCurGuideStatusOnSvr(int32_t groupID, int32_t stepID) {
  KXDebug::LogNewGuide(Join("Set Guide Status: ", groupID, ", (step: ", stepID, ")"));
  if (Machine()) Machine()->SetCurGuideStatusOnSvr({groupID, stepID});
}

void GuideEngine::EnterNewbeWave(int32_t waveID) {
  // Builds the message that starts a fight and passes it to its handler directly, so the wave
  // begins without a request to the server.
  const auto start = MakeShared<GC_War_Start_Msg>();
  start->feedback = kSuccess;
  start->waveId = waveID;
  WarGCHandler::GC_War_Start(start);
}

void CheckFinishNewWave() {
  if (Machine()) Machine()->CheckFinishNewWave();
}

void FinishCurrentGuideGroup() {
  if (!IsPlaying()) return;
  // Read before the group is finished, since the log needs the position that is then gone.
  const GuidePosition at = GuidePort::Get().Position();
  KXDebug::LogNewGuide(Join("整组跳过引导 GroupId:", at.groupID, " CurrentIndex:", at.step));
  Machine()->FinishCurrentGuideGroup();
}

void MarkMonstersReached(int32_t spanId) {
  // BattleStory::WaveBegan passes the wave times 100 plus the index, so index 2 of wave 10205
  // arrives as 1020502. Later waves send nothing.
  if (IsInTutorialWave() || GameStateManager::Instance().WaveID <= kLastMarkedWave) SendMarker(spanId);
}

// The digits are the group's, two of the step, three of the loading step, and one of `isEnterBack`.
void MarkLoadingReached(int32_t loadingStep, int32_t isEnterBack) {
  if (!Machine()) return;
  const auto [group, step] = Machine()->Progress();
  // Group 12, step 3, loading step 45 and isEnterBack 1 give 12030451. The sum is made in 64 bits
  // because large groups exceed 32: group 8045 would give more than 8 billion, and then no marker
  // is sent.
  const int64_t code = ((int64_t{group} * 100 + step) * 1000 + loadingStep) * 10 + isEnterBack;
  // A code that could be read as a step would move the saved progress.
  if (group > 0 && std::in_range<int32_t>(code)) SendMarker(static_cast<int32_t>(code));
}

void GuideEngine::OnLogout() {
  // Once hasLogout is set, UpdateGuide goes no further than the dialogues, so the step has to
  // leave the screen here.
  players_guide->HideStep();
  players_guide->hasLogout = true;
  DialogueLogic::RemoveCurrentData();
}

}  // namespace game::guide
