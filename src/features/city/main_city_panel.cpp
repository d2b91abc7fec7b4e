/*
 * Drives the main screen of the city: five groups of function buttons, the player's card, the
 * current stage and two countdowns. OnOpen fills the screen slots through which other code reaches
 * the panel, subscribes to data and sends the first requests. OnResume builds the buttons again
 * and brings up what has waited, and OnUpdate passes on to the next pop-up. The handlers of data
 * events take no payload but read the data centers afresh, so they can run at any time and in any
 * number. Those that reshape the top group end in FollowButtons, which brings the fold controls in
 * line.
 */
#include <array>

#include "core/deadline.h"
#include "data/activities/activity_details.h"
#include "data/activities/activity_dots.h"
#include "data/activities/resident_activities.h"
#include "data/adverts/adverts.h"
#include "data/campaign/battle_field_data_center.h"
#include "data/companions/harem_data_center.h"
#include "data/heroes/hero_contract.h"
#include "data/heroes/hero_reveal.h"
#include "data/heroes/hero_state.h"
#include "data/heroes/hero_store.h"
#include "data/items/after_rewards.h"
#include "data/open_panels.h"
#include "data/pets/pet_data_center.h"
#include "data/privileges/month_cards.h"
#include "data/recruit/newbie_up.h"
#include "data/role/city_dots.h"
#include "data/role/role_data_center.h"
#include "data/role/role_screens.h"
#include "data/role/store_review.h"
#include "data/shop/shop_dots.h"
#include "data/surveys/surveys.h"
#include "data/treasure_hunt/treasure_data_center.h"
#include "data_types/BATTLE_FIELD_LEVEL_INFO.h"
#include "data_types/BATTLE_FIELD_WAR_INFO.h"
#include "data_types/BeastData.h"
#include "data_types/HeroContractUpdateMainInfo.h"
#include "data_types/LadderMatchLastWeekInfo.h"
#include "data_types/NEW_FUNCTION_OPEN.h"
#include "data_types/NewbieUpInit.h"
#include "data_types/OperationActivityShowList.h"
#include "data_types/OperationNewActivity.h"
#include "data_types/PLAYERINFO.h"
#include "data_types/SYSTEM_TIME.h"
#include "data_types/TREASURE_INFO.h"
#include "data_types/TimeLimitEntryUpdate.h"
#include "engine/ui/label.h"
#include "engine/ui/markup.h"
#include "engine/ui/progress_bar.h"
#include "enums/activities.h"
#include "enums/functions.h"
#include "features/city/entries.h"
#include "features/city/function_buttons.h"
#include "features/city/pop_ups.h"
#include "features/city/public/level_up.h"
#include "features/city/public/main_city.h"
#include "framework/anim/arrival.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_ports.h"
#include "framework/panels/panel_sample.h"
#include "panels/GetNewHaremHeroPanel.h"
#include "panels/MainCityPanel.h"
#include "panels/NBOnTrackIntelPanel.h"
#include "panels/UIFateTriggerPanel.h"
#include "protocol/club.h"
#include "shell/game_state.h"
#include "shell/guide.h"
#include "shell/menu_screen.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/rows/pets.h"
#include "tables/rows/waves.h"
#include "tables/rules/waves.h"
#include "tables/static_data_center.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/motion/fade_in.h"
#include "widgets/pictures/icon_effect.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/players/level_progress.h"
#include "widgets/players/player_tag.h"
#include "widgets/texts/count_down_timer.h"
#include "widgets/texts/player_name.h"

namespace game::city {
namespace {

// OnOpen goes through this list in order and sends the requests whose function is open at that
// moment. A function that opens during the visit is not asked for from here until the panel is
// opened anew.
constexpr std::pair<EmFunctionID, void (*)()> kOpeningRequests[] = {
    {EmFunctionID::Club, [] { ClubCGMessage::CG_Get_Club_Id(/*type=*/0); }},  // any other leads to the club
    // Whoever has answered all of them is not led there again.
    {EmFunctionID::Survey, [] { ActivityDetails::RequestActivityDetail(ActivityType::SurveyList); }},
    {EmFunctionID::ADVERT_BAOXIANG, AdvertManager::LoadFilm},
    {EmFunctionID::None,  // the event whose fights are marked
     [] { ActivityDetails::RequestActivityDetail(ActivityType::WAR_REWARD_DOUBLE, /*needWait=*/false); }}};

// OnResume hands this to AfterRewards, so it may run when the player has already left the screen;
// hence the check at the start.
void TellWhatNewHeroesBring() {
  if (!IsLocalPanelOpen(panels::MainCityPanel)) return;  // the next visit tells it
  if (const int32_t hero = HaremDataCenter::TakeNewCompanion(); hero > 0) {
    Open(panels::GetNewHaremHeroPanel, hero);
  }
  // Without newly enabled fates the new heroes are finished with at once. With some, the panel
  // opens, but not during a guide: then nothing is ended here, and a later resume tries again.
  if (!HeroStore::State().newEnabledFateList) {
    HeroReveal::EndNewHeroes();
  } else if (BeginnersGuideLogic::IsPlayerFree()) {
    Open(panels::UIFateTriggerPanel);
  }
}

// The buttons around the city, and the player's card. What waited for his return is opened from here.
class MainCityUIPanel : public PanelOf<panels::MainCityPanel>,
                        public MainCityScreen,
                        public CityButtons,
                        public MenuScreen {
 public:
  MainCityUIPanel() {
    showMoney = true;
    nLayer = 0;  // part of the scene, below every pop-up even when it is opened again
  }

  void OnOpen() override {
    BeginVisit();
    Keep(ScreenSlot<MainCityScreen>::Fill(*this));
    Keep(ScreenSlot<CityButtons>::Fill(*this));
    Keep(ScreenSlot<MenuScreen>::Fill(*this));
    Watch(EmDataType::PLAYERINFO, &MainCityUIPanel::SetPlayerInfo);
    // The stage text depends on the level and on both kinds of campaign data, so any of the three
    // redraws it.
    Watch({EmDataType::PLAYERINFO, EmDataType::BATTLE_FIELD_LEVEL_INFO, EmDataType::BATTLE_FIELD_WAR_INFO},
          &MainCityUIPanel::ShowStage);
    Watch(EmDataType::LadderMatchLastWeekInfo, &MainCityUIPanel::SetLadderMatchHeadFrame);
    Listen(EmDataType::OperationActivityShowList, &MainCityUIPanel::ResetTopBtnGroup);
    Listen(EmDataType::NEW_FUNCTION_OPEN, &MainCityUIPanel::OnOpenedFunctionDataReceived);
    Listen(EmDataType::SYSTEM_TIME, &MainCityUIPanel::OnSystemTimeRefresh);
    Listen(EmDataType::NewbieUpInit, &MainCityUIPanel::CheckNewbieUpPop);
    Listen(EmDataType::OperationNewActivity, &MainCityUIPanel::RefreshLimitedOffers);
    Listen(EmDataType::TimeLimitEntryUpdate, &MainCityUIPanel::RefreshLimitedEvents);
    Watch(EmDataType::HeroContractUpdateMainInfo, &MainCityUIPanel::ShowFarewell, WhileCovered::Rests);
    Watch(EmDataType::BeastData, &MainCityUIPanel::SetPetEmptyLastTime);
    Watch(EmDataType::TREASURE_INFO, &MainCityUIPanel::SetTreasureEmptyLastTime);
    RoleDataCenter::CheckIsShowBlackMarket();
    // Also called when the system time is refreshed, so a change of day is noticed both on arrival
    // and while the screen stays open.
    DispatchNewDayEvent();
    ResidentActivities::RequestOperationActivityStaticData();
    BeginnersGuideLogic::ExcuteCacheEvt();
    for (const auto& [function, request] : kOpeningRequests) {
      if (RoleDataCenter::IsFunctionOpened(function)) request();
    }
    UpdateSurveyDot();
  }

  void OnResume() override {
    EndCover();
    if (PanelPorts::Get().AreAnimationsOn()) fadeInCtrl->SetEnabled(true);
    constexpr float kGlitter = 4;  // seconds, in which the eye finds it
    limitedEffect->Play(kGlitter, {});
    // Functions may have opened while another screen lay on top, so all groups are evaluated
    // again. This also unfolds the top group and closes the ornament menu.
    OnOpenedFunctionDataReceived();
    AfterRewards(TellWhatNewHeroesBring);
    CheckMainCityShopRP();
    CheckMainCityPrivilegeRP();
    CheckNewbieUpPop();
    // Has to run before the flag is read and before NoteLevel. It may bring back a level-up from
    // an earlier session, which the next test then finds; NoteLevel first would mark the current
    // level as noted and overwrite the stored one, and the gap would be lost.
    RecallUnseenLevels();
    if (RoleDataCenter::State().isShowLevelUpPanel) {
      // The flag is left standing during the delay, and ShowNewLevels checks again whether this
      // screen is in front.
      CallLater(&MainCityUIPanel::ShowNewLevels, kLevelUpDelay);
    } else {
      NoteLevel();
    }
  }

  void OnUpdate() override {
    // Checked on each update, since dots can change without any event that this panel listens to.
    foldedDot->SetActive(topGroup->HasHiddenDots());
    OpenNextPopUp();
  }

  void OnTopFoldBtnClicked() {
    // A press first moves on through the buttons of the group. Only when ShowNext has nothing
    // further does it switch between folded and unfolded.
    if (!topGroup->ShowNext()) topGroup->Flod(!topGroup->isFloded);
    FollowButtons();
  }

  // The group stands over its button, whose place depends on what else is in the bar.
  void OnEquipmentOrnamentCombineBtnClicked() {
    Node& group = equipOrnamnetGroup->node();
    // The button lies under another parent, so its world position is converted into the space in
    // which the group's own position is set.
    const Vec3 button = group.Parent()->FromWorld(gear->WorldPosition());
    const float half = equipOrnamnetGroup->ShownWidth() / 2;
    // With a shown width of 200 and the button at x 50, half is 100 and the group goes to x 150.
    // Its height stays as laid out.
    group.SetPosition({button.x + half, group.Position().y, 0});
    // The background takes the margin on both sides: a half width of 100 gives 2 * (100 + 20) =
    // 240.
    gearMenu->SetWidth(2 * (half + kMenuMargin));
    Menu().Show(!Menu().IsShown());
  }

  // The result tells the caller whether there was a menu to close, so that a press which closed
  // nothing can be used otherwise.
  bool CloseMenu() override {
    const bool was_open = Menu().IsShown();
    if (was_open) Menu().Leave();
    return was_open;
  }

  void CheckNewbieUpPop() {
    // Only scripts bring it.
    if (PanelClasses::Find(panels::NBOnTrackIntelPanel) && NewbieUpControl::CheckCanPopPanel())
      Open(panels::NBOnTrackIntelPanel);
  }

  void OnOpenedFunctionDataReceived() override {
    NewFunctionOpen(false);  // here it is to be seen
    // The top group goes back to its unfolded first page before the groups are evaluated, and
    // FollowButtons comes last because it reads both the fold state and which buttons are shown.
    topGroup->isFloded = false;
    topGroup->ShowFirst();
    for (const auto& group : Groups()) group->Reevaluate();
    // The menu starts closed, as its width and place are worked out only when its button is
    // pressed.
    equipOrnamnetGroup->node().SetActive(false);
    FollowButtons();
  }
  void RefreshTopBtn(EmFunctionID function) override {
    // Evaluates the one button, where ResetTopBtnGroup goes through the whole group.
    topGroup->Reevaluate(static_cast<int32_t>(function));
    FollowButtons();
  }
  void ResetTopBtnGroup() override {
    topGroup->Reevaluate();
    FollowButtons();
  }
  Ref<Node> BagButton() override {
    const auto button = bottomGroup->GetFunctionBtn(static_cast<int32_t>(EmFunctionID::Bag));
    // A button that exists but is not shown counts as none, so callers must be ready for null.
    return button && button->isShowed ? &button->node() : nullptr;
  }
  // Of the events, which only scripts ask for, whether it is lit.
  bool IsDotShown(Dot dot) override {
    // Only the dot of the events is really looked up. Formation answers false and every other dot
    // true; without a button for the events the answer is false.
    if (dot != Dot::OperationActivity) return dot != Dot::Formation;
    const auto events = topGroup->GetFunctionBtn(static_cast<int32_t>(EmFunctionID::OperationActivity));
    return events && events->HasDot();
  }

  void EnableFunctionBtn(int32_t functionID, bool bEnable, bool bShow) override {
    // The first group that accepts the id ends the search. An id present in both the top and the
    // bottom group is switched in the bottom one here, while GetFunctionBtn finds the top one
    // first.
    for (const auto& group : GroupsFromBottom()) {
      if (group->EnableBtn(functionID, bEnable, bShow)) return;
    }
  }
  Ref<Node> GetFunctionBtn(int32_t functionID) override {
    for (const auto& group : Groups()) {
      if (const auto button = group->GetFunctionBtn(functionID)) return &button->node();
    }
    // An empty reference means that no group has the button. Unlike BagButton, this does not ask
    // whether the button is shown.
    return {};
  }

 private:
  static constexpr float kMenuMargin = 20;
  static constexpr double kLevelUpDelay = 0.3;  // the screen that a scene change opens comes first

  using GroupList = std::array<Ref<FunctionBtnGroupCtrl>, 5>;
  GroupList Groups() const { return {topGroup, bottomGroup, rightGroup, leftGrup, equipOrnamnetGroup}; }
  // The same five groups as in Groups, searched in another order; a new group has to be added to
  // both lists.
  GroupList GroupsFromBottom() const {
    return {bottomGroup, rightGroup, topGroup, leftGrup, equipOrnamnetGroup};
  }

  UIArrival& Menu() const { return *equipOrnamnetGroup->node().GetComponent<UIArrival>(); }

  // What depends on which buttons are shown.
  void FollowButtons() {
    // Without a shown button there is nothing to fold, so the control disappears. The two pictures
    // on it swap by alpha, and exactly one of them is visible.
    topFoldBtn->SetActive(topGroup->HasShownButton());
    foldWidget->SetAlpha(topGroup->isFloded ? 0 : 1);
    revertWidget->SetAlpha(topGroup->isFloded ? 1 : 0);
  }

  void ShowNewLevels() {
    // If another screen has come up during the delay, nothing is shown or noted. The level-up
    // stays pending, and the next OnResume starts the delay again.
    if (isUIActive()) ShowLevelUp();
  }

  void ShowFarewell() { HeroContractDataCenter::ShowPendingRefund(); }
  void SetPlayerInfo() {
    const RoleInfoBean& role = RoleDataCenter::Info();
    // Names are free text, so markup characters in them are escaped and appear as typed instead of
    // changing the label.
    MUtils::SetPlayerName(role.nameColor, labelName, EscapeMarkup(role.name));
    MUtils::SetHeadIcon(role.image, roleImg);
    MUtils::SetHeadIconFrame(role.headframeId, roleImgFrame, 1, roleImg);
    labelLevel->SetText(TextOf("MainPlayerLv", role.lv));
    labelPower->SetText(TextOf("City_Number", role.fightpower));
    // Both conditions must hold: the function is open and the game does not run against the iOS
    // audit server.
    vipCtrl->SetActive(RoleDataCenter::IsFunctionOpened(EmFunctionID::VIP) && !IsIOSAuditServer());
    labelVip->SetText(TextOf("City_Vip", role.vipLv));
    diamonds->SetBlueVipInfo(HallMembership::Of(role));
    part::ShowExperience(sliderExp, /*numbers=*/{}, {role.curExp, role.lv});
    topLevel->SetActive(IsLastLevel(role.lv));
  }

  // The furthest stage stays open once it is won only where none follows.
  void ShowStage() {
    const int32_t stage = RoleDataCenter::War().maxWave;
    // Stars on the furthest stage mean that it has been won, and the text for a finished campaign
    // replaces the stage number.
    if (BattleFieldDataCenter::StarsOf(stage) > 0) return stageNow->SetText(TextOf("City_AllStages"));
    const auto map = BattleLevelInfoVODataCenter::GetTemplateVO(LevelOfWave(stage), false);
    // A stage whose level has no row leaves the label empty.
    stageNow->SetText(map ? TextOf("City_Stage", TextOf(map->levelInfoName), NumberInLevel(stage)) : "");
  }

  void SetLadderMatchHeadFrame() { headFrameCtrl->SetHeadIconFrame(RoleDataCenter::Info().roleKey); }

  void OnSystemTimeRefresh() { DispatchNewDayEvent(); }
  void RefreshLimitedOffers() { RefreshTopBtn(EmFunctionID::LimitActivity); }
  void RefreshLimitedEvents() { RefreshTopBtn(EmFunctionID::TimeLimitFunc); }

  // What the pet's wishes and the treasure's luck have gathered is lost at the end.
  void SetPetEmptyLastTime() {
    const PetDataCenter::Pet& pet = PetDataCenter::State();
    // An id of 0 means that no pet is chosen, and no row is looked up for it.
    const auto row = pet.curPetID != 0 ? PetDataCenter::GetPetTempVO(pet.curPetID, pet.curUnrealID) : nullptr;
    // The end is the last time plus the row's cleaning time: 1000 and 600 give 1600. No gathered
    // wishes or no row gives 0, which ShowEnd treats as long past.
    ShowEnd(*petLastTime, row && pet.openWishValue > 0 ? pet.lastTime + row->cleaningTime : 0);
  }
  void SetTreasureEmptyLastTime() {
    const auto treasure = TreasureDataCenter::GetTreasureServerData();
    // Works like the pet's countdown, but the duration is one constant for all and the luck must
    // be above 0.
    ShowEnd(*treasureLastTime,
            treasure && treasure->luck > 0
                ? treasure->luckLastTime + StaticDataCenter::GetConstVO()->treasureHuntCountdown
                : 0);
  }
  static void ShowEnd(UICountDownTimer& timer, int64_t end) {
    // An end that is not in the future, 0 included, hides the timer at once. Otherwise the
    // callback hides it when the countdown runs out, without waiting for new data.
    timer.node().SetActive(end > ServerNow());
    timer.StartCountDown(Deadline::At(end), {&timer, [&timer] { timer.node().SetActive(false); }});
  }

  Field<FunctionBtnGroupCtrl> topGroup{"topGroup"};
  Field<FunctionBtnGroupCtrl> bottomGroup{"bottomGroup"};
  Field<FunctionBtnGroupCtrl> leftGrup{"leftGrup"};
  Field<FunctionBtnGroupCtrl> rightGroup{"rightGroup"};
  Field<FunctionBtnGroupCtrl> equipOrnamnetGroup{"equipOrnamnetGroup"};
  Field<UIFadeInCtrl> fadeInCtrl{"safeArea"};  // of all buttons
  Field<UISprite> gearMenu{"gearMenu"};        // behind the buttons of that group
  Field<Node> gear{"gear"};
  Field<UIParticleEffect> limitedEffect{"limitedEffect"};
  Field<UICountDownTimer> petLastTime{"petLastTime"};
  Field<UICountDownTimer> treasureLastTime{"treasureLastTime"};
  Field<Node> topFoldBtn{"topFoldBtn"};
  Field<UIWidget> foldWidget{"foldWidget"};
  // Lit while buttons of the top group that are out of sight have dots.
  Field<Node> foldedDot{"foldedDot"};
  Field<UIWidget> revertWidget{"revertWidget"};
  Field<UILabel> labelName{"labelName"};
  Field<UILabel> labelLevel{"labelLevel"};
  Field<UILabel> labelPower{"labelPower"};
  Field<Node> vipCtrl{"vipCtrl"};
  Field<UILabel> labelVip{"labelVip"};
  Field<UIBlueDiamondCtrl> diamonds{"diamonds"};
  Field<UILabel> stageNow{"stageNow"};
  Field<UIProgressBar> sliderExp{"sliderExp"};
  Field<Node> topLevel{"topLevel"};
  Field<UIImageCtrl> roleImg{"roleImg"};
  Field<UIImageCtrl> roleImgFrame{"roleImgFrame"};
  Field<HeadIconFrameCtrl> headFrameCtrl{"headFrameCtrl"};
};

// Ties the panel's id to its class and names the two click handlers; a further button handler must
// be listed here as well.
const PanelClass<MainCityUIPanel, &MainCityUIPanel::OnTopFoldBtnClicked,
                 &MainCityUIPanel::OnEquipmentOrnamentCombineBtnClicked>
    kMainCityPanel(panels::MainCityPanel);
// The sample starts the city first, because the panel is part of that scene.
const PanelSample kMainCitySample(panels::MainCityPanel,
                                  {.before = [] { GameStateManager::Instance().Start(SceneStart::City); }});

}  // namespace
}  // namespace game::city
