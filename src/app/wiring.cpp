/*
 * Plugs features into the ports through which lower code calls them. Each Wired class implements
 * one port and mostly forwards to a static function or a current instance. Parts holds one of each
 * along with the services, so the connections live exactly as long as the Wiring object. Its
 * constructor also fills the receiver table, gives the data centre its way to send requests, and
 * has the net service updated in the world's Events phase. Answer times come back through
 * NoteAnswer.
 */
#include "app/wiring.h"

#include <algorithm>

#include "app/campaign_battles.h"
#include "app/scenes/mode_port.h"
#include "core/kx_debug.h"
#include "data/arena/arena_data_center.h"
#include "data/campaign/battle_field_data_center.h"
#include "data/club/club_battle_data_center.h"
#include "data/club/club_data_center.h"
#include "data/club/club_handlers.h"
#include "data/club/club_red_packet_data_center.h"
#include "data/cross_alliance/cross_alliance_data_center.h"
#include "data/heroes/hero_queries.h"
#include "data/infinite_tower/infinite_tower_data_center.h"
#include "data/items/item_tips.h"
#include "data/ornaments/ornament_data_center.h"
#include "data/pvp/journey.h"
#include "data/pvp/pvp_data_center.h"
#include "data/role/first_requests.h"
#include "data/role/role_data_center.h"
#include "data/system/notification_manager.h"
#include "data/system/system_data_center.h"
#include "data/treasure_hunt/treasure_data_center.h"
#include "data/twin_towers/double_tower_data_center.h"
#include "data/war_highest/warhighest_data_center.h"
#include "enums/battle.h"
#include "enums/game_flow.h"
#include "enums/guide.h"
#include "enums/modes.h"
#include "features/global/public/blockers.h"
#include "features/global/public/dialogs.h"
#include "features/guide/public/guide_engine.h"
#include "features/horns/public/horns.h"
#include "features/pets/public/wishes.h"
#include "framework/operation_log.h"
#include "framework/panels/top_window.h"
#include "framework/ui_context.h"
#include "net/net_service.h"
#include "platform/login/level_manager_login.h"
#include "platform/platform_manager.h"
#include "platform/publisher_analytics.h"
#include "platform/role_reports.h"
#include "platform/set_up_info.h"
#include "platform/web_room_chat.h"
#include "platform/web_social.h"
#include "protocol/answers.h"
#include "scripting/script_host.h"
#include "shell/game_state.h"
#include "shell/guide.h"
#include "shell/input_blocker.h"
#include "shell/lost_server.h"
#include "shell/notices.h"
#include "shell/server_errors.h"
#include "shell/text_port.h"
#include "shell/texts.h"
#include "shell/timer_schedule.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/rows/club.h"
#include "widgets/items/award_ctrl.h"
#include "widgets/money/money_bar.h"

namespace game {
namespace {

// Gives the session its signs and dialogs: the flower, the reconnect panel and notices, whose keys
// LostServerText turns into text.
class WiredSession : public SessionUi {
  // The flower is the sign that one has to wait. Called every frame, so it hides only what it has shown: the
  // login shows the flower too.
  void ShowFlower(bool show) override {
    // The calls true, true, false, false show the flower twice but hide it once, because the
    // exchange yields the state of the call before.
    if (show) TopPanelWindow::ShowFlower();
    if (std::exchange(shows_flower_, show) && !show) TopPanelWindow::HideFlower();
  }
  bool ReconnectPanelIsOpen() override { return global::ReconnectPanelIsOpen(); }
  void OpenReconnectPanel(std::string_view key) override { global::OpenReconnectPanel(LostServerText(key)); }
  void ShowNotice(std::string_view key, std::function<void()> ok) override {
    // An empty function is passed on as an empty Callback instead of being wrapped in one that
    // looks filled.
    MUtils::ShowNoticeWithoutCancel(LostServerText(key), ok ? Callback<>(std::move(ok)) : Callback<>());
  }
  void HideInputBlocker() override { ForceInputCtrl::HideForceInputPanel(); }
  bool InLoginScene() override { return GameStateManager::Instance().IsIn(GameState::GS_LOGIN); }

  bool shows_flower_ = false;
};

class WiredAnswers : public AnswerPorts {
  bool ShowGCMessageError(int32_t feedback) override { return MUtils::ShowGCMessageError(feedback); }
  // The payload is moved on to the data centre of the moment, which is looked up for each answer
  // and not kept.
  void Publish(DataType type, Args payload) override {
    DynamicDataCenter::Current().ReceiveData(type, std::move(payload));
  }
};

class WiredServerErrors : public ServerErrorPort {
  void RefreshCrossMineFort() override { CrossAllianceDataCenter::RequestCurrentFort(); }
  // The qualifier is needed: without it the method would call itself without end.
  void TellExpulsion() override { game::TellExpulsion(); }
  void ClosePanel(std::string_view id) override {
    UIPanelManager& panels = UIPanelManagerLocal::Instance();
    // Error handling may name a panel that is not on the screen, so only an open one is closed.
    if (panels.IsPanelOpen(id)) panels.ClosePanel(id);
  }
  void ClearOrnamentChips() override { OrnamentDataCenter::State().ornamentsChipLst.Replace({}); }
};

class WiredTexts : public TextPort {
  void TextsChanged() override {
    // The broadcast starts at the parent of the global root, so it is not limited to the panels of
    // that root.
    UIPanelManagerGlobal::Instance().UiRoot()->Parent()->Broadcast("OnLocalize");
    UiContext::Current().RefreshPanels();
    // Without a loaded role there is nothing of the player's to schedule, so a change of language
    // at the login skips this.
    if (RoleDataCenter::State().loaded) NotificationManager::ScheduleAnew();
  }
  void TextUsed(std::string_view key, std::string_view text) override {
    // Texts are collected only while the debug switch is on; otherwise this frequent call costs
    // one test.
    if (KXDebug::Instance().writeMutilanguageFile) KXDebug::AddShownText(Join(key, " = ", text));
  }
};

// Lets panels use money counters, guides, logs and the rules for opened functions without knowing
// those features. The Is methods only ask, while the Tell methods show the player a message.
class WiredPanels : public PanelPorts {
  void ShowMoney(UIPanelCtrlBase& panel, EItemType moneyType) override {
    UIMoneyPanel::HideMoney();  // the counters of the screen before
    UIMoneyPanel::ShowMoney(panel, moneyType);
  }
  bool AreAnimationsOn() override { return SetUpInfoManager::AreAnimationsOn(); }
  void PanelOpened(std::string_view id) override {
    OperationLog::WriteLog(Join("打开界面: ", id));
    Analytics::Get().CommondUILog(id, true);
  }
  void PanelClosed(std::string_view id) override {
    OperationLog::WriteLog(Join("关闭界面: ", id));
    Analytics::Get().CommondUILog(id, false);
  }
  void HideMoney() override { UIMoneyPanel::HideMoney(); }
  void RestoreMoneyDepth() override { UIMoneyPanel::RestoreDepth(); }
  void ShowForceInputPanel(bool show) override { global::ShowLoadForceInput(show); }
  void FunctionOpened(int id) override {
    // Opening and closing raise different guide events with the same function id, so a guide can
    // wait for either.
    BeginnersGuideLogic::TryOpenGuide(EmGuideEvent::FirstOpenFunction, id);
  }
  void FunctionClosed(int id) override {
    BeginnersGuideLogic::TryOpenGuide(EmGuideEvent::FirstCloseFunction, id);
  }
  bool IsFunctionOpened(int id) override { return RoleDataCenter::IsFunctionOpened(id); }
  // Called for the tip it shows; the result is dropped because the port only wants the player
  // told.
  void TellFunctionClosed(int id) override { RoleDataCenter::IsFunctionOpenedAndShowTips(id); }
  bool IsClubFunctionOpened(int id) override { return ClubDataCenter::IsClubFunctionOpened(id); }
  void TellClubFunctionClosed(int id) override {
    // A function without a row gives no toast.
    if (const auto row = ClubFunctionTemplateVODataCenter::GetTemplateVO(id, true)) Toast(row->clickTips);
  }
  bool IsInCity() override { return GameStateManager::Instance().IsIn(GameState::GS_CITY); }
  bool HasChangeScenePanel() override { return GameStateManager::Instance().HasChangeScenePanel(); }
};

class WiredItemTips : public ItemTips {
  void Show(const RewardData& reward, Node& cell) override {
    // The tip gets a shared copy, as the caller's reference is sure to hold only during this call.
    MUtils::ShowItemPoptips(MakeShared<RewardData>(reward), &cell);
  }
};

class WiredLuck : public global::LuckPort {
  std::optional<Deadline> TreasureLuckEnd() override { return TreasureDataCenter::LuckEnd(); }
  std::optional<Deadline> PetWishEnd() override { return pets::WishEnd(); }
};

// Translates a mode's wishes into requests to the data centres and tells which kind of PvP fight
// is on.
class WiredModes : public ModePort {
  void RequestLevelInfo(int32_t levelID) override { BattleFieldDataCenter::RequireLevel(levelID); }
  void RequestClubBattleStatus() override { ClubBattleDataCenter::RequestBattleStatus(); }
  void RequestArenaList() override { ArenaDataCenter::RequestArenaList(true); }
  bool IsDoubleTower() override { return PvpDataCenter::IsDoubleTower(); }

  PvpFight CurrentPvpFight() override {
    // The flags come from different sources: the current fight's type, its PvP type and
    // PvpDataCenter. The team is asked for only in a double tower and is 0 elsewhere.
    return {.lostBattleHymn = CurrentFight().type == BattleType::LOSTBATTLEHYMN,
            .clubBoss = CurrentFight().type == BattleType::CLUBBOSS_BATTLE,
            .airfight = PvpDataCenter::IsAirfight(),
            .worldBoss = CurrentFight().pvpType == EmPVPType::WorldBoss,
            .doubleTowerTeam = IsDoubleTower() ? DoubleClimbTowerDataCenter::CurrentTeamType() : 0};
  }

  void RequestTowerData() override {
    // The tower needs two answers, its own data and the arena line-up, and both requests go out
    // without waiting for each other.
    InfiniteTowerDataCenter::RequirestSeverData();
    ArenaDataCenter::RequestArenaEmbattle(true);
  }

  std::string EnterWarHighestWave(int32_t levelID) override {
    // The helpers are set from the given level, but the map comes from the wave that is stored as
    // entered. With no such wave the result is an empty text.
    HeroQueries::SetHeroHelpListInWarhighest(WarhighestDataCenter::GetHerolist(levelID));
    const auto wave = WarhighestDataCenter::State().curEnterWaveData;
    return wave ? wave->mapId : "";
  }
};

class WiredGameState : public GameStatePort {
  void Open(const ChangeScenePanel& wanted) override { OpenPlaces(TakeWayTo(wanted)); }

  void ClearUserData() override {
    // One that fails leaves nothing of the player in the others.
    static constexpr void (*kSteps[])() = {
        [] { PlatformManager::OnPlayerDataDropped(); }, TopPanelWindow::HideFlower,
        [] { NetService::Current().ClearAllData(); }, [] { UiContext::Current().ForgetRole(); },
        [] { DynamicDataCenter::Current().RemoveAllData(); }};
    for (const auto step : kSteps) Guarded("log-out", step);
  }
};

// Keeps the fastest answer time and reports slow answers. With a sendmsgtimeGap of 300, an answer
// after 0.35 s counts as 350 ms and is logged, while one of exactly 300 ms is not.
void NoteAnswer(const ReplyTime& reply) {
  global::NoteConnection();
  const auto constants = constantTemplateVODataCenter::GetTemplateVO(1, false);
  const auto milliseconds = static_cast<int64_t>(reply.seconds * 1000);
  int64_t& fastest = SystemDataCenter::minProcessTime;
  // Updated before the early return, so quick answers count towards the minimum as well.
  fastest = std::min(fastest, milliseconds);
  // Until the constants are loaded there is no limit to compare with, and nothing is reported.
  if (!constants || milliseconds <= constants->sendmsgtimeGap) return;
  LogInfo("message ", reply.messageID, " took ", milliseconds, " ms, and the fastest one ", fastest);
  Analytics::Get().SendNetMessageLog(reply.serialID, reply.messageID, reply.sendTimes, milliseconds);
}

}  // namespace

// Owns all that Wiring sets up. Members are built in the order of their declaration and destroyed
// in reverse, so moving one can change what its neighbours may rely on.
class Wiring::Parts : public Object {
 public:
  Parts(World& world, std::function<double()> clock)
      : horns_(world), net_({.answered = NoteAnswer, .now = std::move(clock)}, receivers_) {
    // Runs in the body, when every member exists, though scripts_ and net_ were already given the
    // table while it was unfilled.
    RegisterReceivers(receivers_);
    DynamicDataCenter::Current().sendMsgToServer = RequestDataOf;
    world.At(Phase::Events).Add({this, [this] { net_.Update(); }});
    timers_ = &world.NewNode("Timers");
    // Kept alive so that the timers are not lost with a scene; the destructor therefore has to
    // remove the node itself.
    world.KeepAlive(*timers_);
    timers_->AddComponent<TimerSchedule>();
  }
  ~Parts() override {
    if (timers_) timers_->Destroy();
  }

 private:
  // Nothing in Parts calls the ports below by name. They are held for their lifetime alone.
  WiredSession session_;
  WiredAnswers answers_;
  WiredServerErrors server_errors_;
  WiredTexts texts_;
  WiredPanels panels_;
  WiredItemTips item_tips_;
  WiredLuck luck_;
  WiredGameState game_state_;
  WiredModes modes_;
  CampaignTeamRules team_rules_;
  CampaignBattles campaign_battles_;
  guide::GuideEngine guide_;
  guide::BattleStory battle_story_;
  global::NoticeDialog notices_;
  global::ForceInputView blocker_;
  PublisherAnalytics analytics_;
  PlatformManager platform_;
  LevelManagerLogin login_;
  RoleReports role_reports_;
  WebRoomChat room_chat_;
  WebSocial social_;
  horns::Horns horns_;
  // Has to stay above scripts_ and net_, whose constructors take it; this also makes it outlive
  // both.
  ReceiverTable receivers_;
  scripting::ScriptHost scripts_{receivers_};
  NetService net_;
  Ref<Node> timers_;
};

// Needs a current world at this moment, since the horns, the update and the timer node are all
// attached to it.
Wiring::Wiring(std::function<double()> clock)
    : parts_(std::make_unique<Parts>(World::Current(), std::move(clock))) {}
// Defined here, where Parts is complete, because the unique_ptr must be able to delete it.
Wiring::~Wiring() = default;

}  // namespace game
