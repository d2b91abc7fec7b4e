/*
 * Runs the settings page: its toggles, the help, the account buttons and the move to another
 * server. OnOpen wires the callbacks and asks for the set-up information, whose change redraws the
 * community line. A table binds each toggle to a getter and a setter, and a change of the player's
 * data reads them all back through ShowRole. The help and server tabs are filled when they are
 * selected. Logging out, switching the user and switching the server each wait for the player's
 * consent in a coroutine before anything is left.
 */
#include "data/dots/dots.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"
#include "data/system/notification_manager.h"
#include "data_types/MountPhone.h"
#include "data_types/PLAYERINFO.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "engine/ui/toggle.h"
#include "enums/functions.h"
#include "enums/red_points.h"
#include "features/city/entries.h"
#include "features/city/settings_rules.h"
#include "features/login/public/announcement.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/ui_context.h"
#include "panels/BindAccountRegistpanel.h"
#include "panels/UIGameSetting.h"
#include "panels/UserAgreenmentPanel.h"
#include "platform/analytics.h"
#include "platform/editions/phone_link.h"
#include "platform/login/level_manager_login.h"
#include "platform/login/start_up_port.h"
#include "platform/platform_manager.h"
#include "platform/set_up_info.h"
#include "protocol/vip.h"
#include "shell/ask.h"
#include "shell/audio_manager.h"
#include "shell/download_manager.h"
#include "shell/game_settings.h"
#include "shell/game_state.h"
#include "shell/texts.h"
#include "shell/web_page.h"
#include "tables/by_column.h"
#include "tables/rows/city.h"
#include "tables/rows/heroes.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/stage/model.h"

namespace game::city {
namespace {

using Settings = GameSettingData;

// The community's other places, by the keys of their addresses.
constexpr std::string_view kCommunityPlaces[] = {"Setting_Discord_Address", "Setting_Whatsapp_Address",
                                                 "Setting_Facebook_Address", "Setting_LunTan_Address",
                                                 "Setting_Sina_Address"};

// The toggles of the settings page, by the names of their nodes.
struct SettingSwitch {
  std::string_view node;
  bool (*get)();
  void (*set)(bool);
  // Null for a toggle that needs no condition; ShowRole then leaves it visible.
  bool (*shown)() = nullptr;
};

// The server keeps this one, so that a refusal brings the old choice back.
void HideVip(bool hidden) {
  // Publishing makes an open page run ShowRole, which sets the toggle from vipSwitch again, the
  // value last known from the server.
  VipCGMessage::CG_VipSwitch(hidden, false, [](const RequestEnd& end) {
    if (end != RequestEnd::Done) Publish(EmDataType::PLAYERINFO);
  });
}

// The callbacks made in OnOpen hold references to these rows, so the table must last as long as
// the program. The row of uTaHieldToggle is turned round: it is on while the animations are off,
// hence the negation in its getter.
constexpr SettingSwitch kSettingSwitches[] = {
    {"buttonMusic", AudioMgr::IsMusicOn, AudioMgr::SetMusicOn},
    {"buttonSound", AudioMgr::IsVoiceOn, AudioMgr::SetVoiceOn},
    {"buttonGraphics", [] { return Settings::GetGameGraphicsType() == GameGraphicsType::HIGH; },
     [](bool on) { Settings::SetGraphicsType(on ? GameGraphicsType::HIGH : GameGraphicsType::LOW); }},
    {"uTaHieldToggle", [] { return !SetUpInfoManager::AreAnimationsOn(); },
     SetUpInfoManager::SetAnimationsHidden},
    {"pushToggle", NotificationManager::EableNotification, NotificationManager::SetEnableNotification},
    {"HideVipToggle", [] { return RoleDataCenter::Info().vipSwitch == 1; }, HideVip,
     [] {
       return RoleDataCenter::IsFunctionOpened(EmFunctionID::VIP) && RoleDataCenter::Info().vipLv >= 1;
     }}};

// Nothing changes unless the centre server accepts, and the city is left before its data goes.
void SwitchServer(const Shared<GameServerVO>& server) {
  // Noted before the request, to be compared with the branch that holds after the new server is
  // chosen.
  const std::string content = DownloadManager::Instance().resoruceBanch;
  LevelManagerLogin& login = LevelManagerLogin::GetInstance();
  // Holds the server and the branch by value, because the page that started this is closed before
  // the answer comes.
  const auto leave = [&login, server, content](bool accepted) {
    // An answer that arrives while the game is loading is dropped like a refusal, so that no
    // second change of scene starts.
    if (!accepted || GameStateManager::Instance().IsLoading()) return;
    RoleDataCenter::switchServer = true;
    GameStateManager::Instance().ReturnTOLogin(Leaving::OnPurpose);
    login.userID.clear();  // so the choice holds for the login that follows
    login.ChooseServer(server);
    DownloadManager& start_up = DownloadManager::Instance();
    // Another branch means other content, so the download check has to run again. With the same
    // branch the login goes on with what is there.
    if (start_up.resoruceBanch != content) start_up.SetState(DownloadManager::STATE_CHECKDOWNLOAD);
  };
  StartUpPort::Get().RefreshServerInfos({&login, leave});
}

// A question, whose answer folds out.
class HelpEntryCell : public UISuperGridItemCtrl {
 public:
  // "Why?\nBecause." gives the question "Why?" and the answer "Because.". Without a line break the
  // whole text is the question and the answer stays empty, even when the entry is expanded.
  void SetInfo() override {
    const auto entry = Data<HelpEntry>();
    const std::string text = Localization::Get(entry->info);
    const size_t end = text.find('\n');
    question->SetText(text.substr(0, end));
    hot->SetActive(entry->type == login::NoticeType::HOT);
    fresh->SetActive(entry->type == login::NoticeType::NEW);
    answer->SetText(entry->expanded && end != text.npos ? text.substr(end + 1) : "");
    fold->SetSprite(entry->expanded ? "marks/glyph_up" : "marks/glyph_down");
  }

 private:
  Field<UILabel> question{"question"};
  Field<UILabel> answer{"answer"};
  Field<UISprite> fold{"fold"};
  Field<Node> hot{"hot"}, fresh{"fresh"};
};

// The settings, the account, the help and the choice of another server.
class UISetting : public PanelOf<panels::UIGameSetting> {
 public:
  void OnOpen(int32_t tab) override {
    helpTab->SetActive(RoleDataCenter::IsFunctionOpened(EmFunctionID::FAQ));
    AnnoumentButton->SetActive(!LevelManagerLogin::GetInstance().AnnouncementSave.empty());
    contractInfoGroup->SetActive(RoleDataCenter::IsFunctionOpened(EmFunctionID::ContractInfo));
    ShowEditionButtons();
    Watch(EmDataType::MountPhone, &UISetting::ShowPhoneButton);
    // Set before SelectTab, so that a selection reported at once already fills its tab.
    tabCtrl->OnTabSelected = {this, &UISetting::OnTabSelected};
    tabCtrl->SelectTab(tab);
    // The index is ignored, since ShowHelp reads the selection from topics itself.
    topics->OnTabSelected = [this](int) { ShowHelp(); };
    contentList->SetItemCallbackAction({this, &UISetting::OnItemClicked});
    servGrid->SetItemCallbackAction({this, [this](UISuperGridItemCtrl& cell) { OnServSelected(cell); }});
    for (const SettingSwitch& row : kSettingSwitches) {
      const Ref<UIToggle> toggle = ToggleOf(row);
      toggle->onChange.Assign({this, [&row, toggle] { row.set(toggle->Value()); }});
    }
    Watch(EmDataType::PLAYERINFO, &UISetting::ShowRole);
    SetUpInfoManager::Instance()->changed.AddOnce(this, &UISetting::ShowCommunity);
    SetUpInfoManager::Instance()->RequestSetupInfo();
    // Sets the binding button now, so that it is right before the first regular update.
    OnUpdate();
  }

  // Asked at each update, because a guest may bind the account in another panel while this one
  // stays open.
  void OnUpdate() override { AccountBindButton->SetActive(LoginAccount::Current().isGuest); }

  // Repeats the texts that code has put together. The help is rebuilt just while its tab is
  // selected, as selecting the tab builds it anyway.
  void OnLocalize() {
    feedbackCaption->SetText(TextOf(PlatformManager::IsAllInOneSDK() ? "GAME_service" : "GAME_FEEDBACK"));
    gameVersion->SetText(TextOf("GAME_VERSION", StartUpPort::Get().Info().BundleVersion));
    ShowCommunity();
    if (tabCtrl->curSelect() == kHelpTab) ShowHelp();
  }

  void OnPravicy() { Open(panels::UserAgreenmentPanel, true); }
  void OpenBBS() { OpenWebPage(TextOf("Setting_BBS_address")); }
  // The place is an index into kCommunityPlaces, from 0 to 4, so the buttons must keep to the
  // order of that array: 2 opens the Facebook address.
  void OpenCommunity(int32_t place) { OpenWebPage(TextOf(kCommunityPlaces[static_cast<size_t>(place)])); }
  void OnClickMountPhoneBtn() { PhoneLink::Begin(); }
  void FeedBackBug() { SetUpInfoManager::Instance()->FeedBackBug(); }
  void EnterUserCenter() {
    Analytics::Get().SendAnalyticsEvt(PublisherEvent::UserCenter);
    PlatformManager::Binding().OpenUserCenter();
  }

  void AccountBind() { Open(panels::BindAccountRegistpanel); }

  KXTask<> LogoutAccount() {
    const auto asking = Ask(TextOf("Settings_ConfirmLogout"));
    const bool agreed = co_await asking;
    // The platform is asked first. The game goes back to the login by itself when LogOut returns
    // false.
    if (agreed && !PlatformManager::LogOut()) GameStateManager::Instance().ReturnTOLogin(Leaving::OnPurpose);
  }

  KXTask<> SwitchUser() {
    const auto asking = Ask(TextOf("Settings_ConfirmSwitchUser"));
    const bool agreed = co_await asking;
    if (!agreed) co_return;
    // The city is left before the platform is told to switch, the other way round from
    // LogoutAccount.
    GameStateManager::Instance().ReturnTOLogin(Leaving::ForAnotherAccount);
    PlatformManager::Binding().pxPlatformSwitchUser();
  }

 private:
  // Positions of the tabs, counted from 0. OnTabSelected has nothing to fill for the others.
  static constexpr int kHelpTab = 2, kServerTab = 3;

  // The result of the search is used unchecked, so each name in kSettingSwitches must exist in the
  // panel's tree.
  Ref<UIToggle> ToggleOf(const SettingSwitch& row) const {
    return node().FindInTree(row.node)->GetComponent<UIToggle>();
  }

  // An aggregator's SDK has its own menu for the account and the community.
  void ShowEditionButtons() {
    // Without such a menu, both account buttons show. With one, logging out needs the SDK's
    // support, and switching needs support for either logging out or switching.
    const bool own_menu = PlatformManager::IsAllInOneSDK();
    const bool logs_out = PlatformManager::IsSupportLogout();
    BbsButton->SetActive(!own_menu && !FunctionOpenMgr::Current().CheckFunctionOffByGM(
                                          static_cast<int>(EmFunctionID::BBSBtn)));
    userCenterBtn->SetActive(PlatformManager::IsSupportUserCenter());
    SwitchUserButton->SetActive(!own_menu || logs_out || PlatformManager::IsSupportSwitchAccount());
    LogoutButton->SetActive(!own_menu || logs_out);
  }

  // Offered while all four conditions hold: the edition has the link, the function is open, the
  // player's data has no phone, and the separate isMountPhone flag is not set.
  void ShowPhoneButton() {
    const bool offered = PhoneLink::IsOffered() &&
                         RoleDataCenter::IsFunctionOpened(EmFunctionID::MOUNT_PHONE) &&
                         RoleDataCenter::Info().phone == 0 && !RoleDataCenter::State().isMountPhone;
    nurvoMountPhoneBtn->SetActive(offered);
    if (offered) SetDot(EmRedPointType::MountPoint, 1);
  }

  void ShowCommunity() { qqAd->SetText(TextOf("GAME_QQ", SetUpInfoManager::Instance()->GetQQAddress())); }

  // A portrait that belongs to no hero leaves the figure as it was.
  void ShowRole() {
    // The figure is the hero of the player's portrait.
    if (const auto hero = FirstBy<&HeroTemplateVO::piture>(RoleDataCenter::Info().image))
      doll->Load(ModelAssetOf(hero->model, /*niceModel=*/true));
    for (const SettingSwitch& row : kSettingSwitches) {
      const Ref<UIToggle> toggle = ToggleOf(row);
      // The stored setting wins over what the toggle shows, which is how a refused HideVip is
      // undone.
      toggle->SetValue(row.get(), false);
      toggle->node().SetActive(!row.shown || row.shown());
    }
  }

  // The server list is made anew at each visit, so its order follows the current server and the
  // roles known by then.
  void OnTabSelected(int index) {
    if (index == kHelpTab) ShowHelp();
    if (index == kServerTab) MakeServList();
  }

  void ShowHelp() {
    // The ids start at 1 and the tabs at 0, so the third tab reads help 3. With nothing selected a
    // negative index is raised to 0, which gives help 1.
    const int32_t helpID = std::max(topics->curSelect(), 0) + 1;
    const auto topic = HelpTemplateVODataCenter::GetTemplateVO(helpID, false);
    // A topic without a row shows the saved announcement, which is read by the same rules.
    help_ = ReadHelp(topic ? topic->HelpTitle : LevelManagerLogin::GetInstance().AnnouncementSave);
    // The last tapped entry belongs to the old list, and a tap must not fold something that is no
    // longer shown.
    selectItem_ = nullptr;
    contentList->SetInfoList(help_, helpItem, {.varyH = true, .bResetPos = true});
  }

  // A tap on another entry first folds the one that was tapped before.
  void OnItemClicked(UISuperGridItemCtrl& cell) {
    // Entries start expanded, so the first tap on A folds it. A tap on B then folds B as well, and
    // another on A opens A again while B stays folded.
    const Shared<HelpEntry> entry = cell.Data<HelpEntry>();
    if (selectItem_ && selectItem_ != entry) selectItem_->expanded = false;
    entry->expanded = !entry->expanded;
    selectItem_ = entry;
    // The same entries are set again because folding changes their heights. Unlike ShowHelp, this
    // does not ask for the position to be reset, so the reader keeps the place.
    contentList->SetInfoList(help_, helpItem, {.varyH = true});
  }

  void MakeServList() { servGrid->SetInfoList(ServersForSwitch(GameServers::Current()), servItem); }

  KXTask<> OnServSelected(UISuperGridItemCtrl& cell) {
    // Taken before the wait, since the grid may give the cell another row while the question is
    // open.
    const Shared<GameServerVO> server = cell.Data<GameServerVO>();
    const auto asking = Ask(TextOf("ConfirmSwitchServer"));
    const bool agreed = co_await asking;
    if (!agreed) co_return;
    // The switch needs nothing from the page, so it can close before the request is sent.
    CloseClick();
    SwitchServer(server);
  }

  Field<UITabCtrl> tabCtrl{"tabCtrl"};
  Field<UIModel> doll{"doll"};
  Field<Node> helpTab{"helpTab"};
  Field<Node> AnnoumentButton{"AnnoumentButton"};
  Field<Node> BbsButton{"BbsButton"};
  Field<Node> userCenterBtn{"userCenterBtn"};
  Field<Node> SwitchUserButton{"SwitchUserButton"};
  Field<Node> LogoutButton{"LogoutButton"};
  Field<UILabel> feedbackCaption{"feedbackCaption"};
  Field<Node> AccountBindButton{"AccountBindButton"};
  Field<Node> nurvoMountPhoneBtn{"nurvoMountPhoneBtn"};
  Field<Node> contractInfoGroup{"contractInfoGroup"};
  Field<UILabel> qqAd{"qqAd"};
  Field<UILabel> gameVersion{"gameVersion"};
  Field<UITabCtrl> topics{"topics"};  // in the order of the table's rows
  Field<UISuperGrid> contentList{"contentList"};
  Field<HelpEntryCell> helpItem{"helpItem"};
  Field<UISuperGrid> servGrid{"servGrid"};
  Field<Node> servItem{"servItem"};
  // Kept so that OnItemClicked can hand the same entries back with their folding.
  std::vector<Shared<HelpEntry>> help_;
  Shared<HelpEntry> selectItem_;
};

const ComponentClass<HelpEntryCell> kHelpCellClass;
const PanelClass<UISetting, &UISetting::OnLocalize, &UISetting::OnPravicy, &UISetting::OpenBBS,
                 &UISetting::FeedBackBug, &UISetting::EnterUserCenter, &UISetting::OpenCommunity,
                 &UISetting::OnClickMountPhoneBtn, &UISetting::AccountBind, &UISetting::LogoutAccount,
                 &UISetting::SwitchUser>
    kSettingsPanel(panels::UIGameSetting);

}  // namespace
}  // namespace game::city
