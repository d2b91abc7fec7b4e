/*
 * Shows four cards that announce something newly gained. The large one, OpenFunctionShinePanel,
 * takes the player back to the city when its button is tapped. The three small ones share
 * SparkCardPanel: ShowCard fills the card, a tap hides it and starts the derived class's Lead, and
 * Lead usually awaits FlyTo, which sends a spark from the middle of the screen to the target. The
 * panel stays open, with its card hidden, until Lead has closed it.
 */
#include <algorithm>

#include "data/companions/harem_data_center.h"
#include "data/items/quality.h"
#include "data/role/role_data_center.h"
#include "engine/draw/screen.h"
#include "engine/scene/palette.h"
#include "engine/ui/label.h"
#include "enums/game_flow.h"
#include "enums/guide.h"
#include "features/city/public/main_city.h"
#include "features/guide/announcements.h"
#include "features/guide/beginners_guide.h"
#include "features/guide/public/function_card.h"
#include "features/guide/public/mount_point.h"
#include "framework/anim/capped_time.h"
#include "framework/panels/open_in.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/ui_context.h"
#include "panels/GetNewHaremHeroPanel.h"
#include "panels/OpenFunctionPanel.h"
#include "panels/OpenFunctionShinePanel.h"
#include "panels/OpenNewFunctionPanel.h"
#include "protocol/redpoint.h"
#include "shell/game_state.h"
#include "shell/guide.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "tables/rows/companions.h"
#include "tables/rows/functions.h"
#include "tables/rows/heroes.h"
#include "widgets/effects/named_effect.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/screen_points.h"
#include "widgets/stage/model.h"

namespace game::guide {
namespace {

constexpr int32_t kHaremFunctionID = 95;

// The large card of a function that has just opened. Its button leads to the city, where the guide goes on.
class OpenFunctionShinePanel : public PanelOf<panels::OpenFunctionShinePanel> {
 public:
  void OnOpen(Value function) override {
    // The argument may be a list, of which the first entry is taken, or a bare id.
    const auto list = function.Or(Shared<List<int32_t>>());
    const int32_t id = list ? list->At(0) : function.Or(0);
    const auto row = NewFunctionOpenTemplateVODataCenter::GetTemplateVO(id, false);
    if (!row) return ClosePanel();
    // Set before RefreshShow, which reads it to choose the title.
    function_ = id;
    RefreshShow(*row);
    BeginnersGuideLogic::ProcessEvent(EmGuideEvent::NewFunctionOpenTips, id);
  }

  void CloseClick() override { OnClickSure(); }

  // The next card would be closed with the others, so it is announced afterwards; by the city, if the
  // scene changes.
  void OnClickSure() {
    // The guide needs some frames until it can point at the button and hear of its tap.
    const auto point = confirm->GetComponent<GuideMountPointCtrl>();
    // Until the button's mount point can be found the tap is ignored and the card stays. A button
    // without that component is not held back.
    if (point && !GetMountPoint(point->id)) return;
    UIPanelManager& panels = uimgr();
    GameStateManager& game = GameStateManager::Instance();
    ClosePanel();
    // In the city it is enough to clear the panels over it, while any other running state needs a
    // change of scene. GS_NONE gets neither.
    if (game.IsIn(GameState::GS_CITY)) {
      panels.ClearPanelWithoutMainCity();
    } else if (game.GetCurState() != GameState::GS_NONE) {
      game.Start(SceneStart::City);
    }
    if (!IsPlaying()) ShowItsBuilding();  // no lesson leads there
    // The tip is reported as finished if the queue is empty or has this function at its head. If a
    // card for 3 closes while 4 is at the head, nothing is reported here.
    const auto head = GetCurNewFunctionTip();
    if (!head || head->ID == function_) OnNewFunctionTipFinished();
  }

 private:
  void RefreshShow(const NewFunctionOpenTemplateVO& row) {
    title->SetText(TextOf(HasBeenOpen(function_) ? "NewFunction_Late" : "NewFunction_Title"));
    funcNameLab->SetText(TextOf(row.functionNameLang));
    funcDesLab->SetText(TextOf(row.function));
    funcIconImg->SetImage(row.icon);
    // The small icon is hidden when it is the same image as the large picture, which would
    // otherwise show it twice.
    funcIconImg->node().SetActive(row.icon != row.pictureID);
    funcShowTexture->SetImage(row.pictureID);
    PlayNamed(*textureEffect, row.functionEffect);
  }
  void ShowItsBuilding() const {
    MoveCamera(function_);
    ScreenSlot<city::CityLabels>::Call(&city::CityLabels::PlayGlint, function_);
  }

  Field<UILabel> title{"title"};
  Field<UIImageCtrl> funcShowTexture{"funcShowTexture"}, funcIconImg{"funcIconImg"};
  Field<UIParticleEffect> textureEffect{"textureEffect"};
  Field<UILabel> funcNameLab{"funcNameLab"}, funcDesLab{"funcDesLab"};
  Field<Node> confirm{"close (1)"};
  int32_t function_ = 0;
};

// A small card. A tap takes it away, and a spark flies to where the new thing is.
class SparkCardPanel : public UIPanelCtrlBase {
 public:
  // Hiding the root is also the lock: a second tap while the spark flies finds it inactive and
  // returns, so Lead starts once for each ShowCard.
  void OnClick() {
    if (!ctrlRoot->IsActive()) return;
    ctrlRoot->SetActive(false);
    StartRoutine(Lead());
  }

 protected:
  // Runs after the tap. The base class does not close the panel, so an override has to end with
  // ClosePanel.
  virtual Routine Lead() = 0;
  // Told by FlyTo when the spark sets out and when it has arrived. Cards that nobody listens to
  // keep this empty version.
  virtual void Reached(PanelState) {}

  // Undoes what the last tap and flight left behind: the root is active again, which lets OnClick
  // work, and both effects are off.
  void ShowCard(std::string_view name, std::string_view description, int32_t picture) {
    ctrlRoot->SetActive(true);
    movingPointEffect->SetActive(false);
    newFunctionBtnEffect->SetActive(false);
    funcName->SetText(name);
    funcDesc->SetText(description);
    iconCtrl->SetImage(picture);
  }
  void ShowCard(const NewFunctionTemplateVO& row) {
    ShowCard(TextOf(row.functionNameLang), TextOf(row.desID), row.picture);
  }

  // It follows a target that moves.
  Routine FlyTo(Ref<Node> target) {
    // Without a target no state is reported and nothing is waited for, so the caller goes straight
    // on.
    if (!target) co_return;
    Reached(PanelState::MovePoint);
    movingPointEffect->SetActive(true);
    Routine flight = Over(pointMoveTime, [this, target](float t) {
      // The target's box is read anew on each call. With the middle at (640, 360) and the target
      // at (1040, 160), t = 0.5 puts the spark at (840, 260). If the target or its box is gone,
      // the offset is zero and the spark goes back to the middle.
      const Vec2 middle = MainScreen().Size() / 2;
      const auto box = target ? ScreenBoxOf(*target) : std::nullopt;
      MoveToScreen(*movingPointEffect, middle + (box ? box->Centre() - middle : Vec2()) * t);
    });
    co_await std::move(flight);
    movingPointEffect->SetActive(false);
    // The arrival effect takes over the spark's last position, so the two join without a jump even
    // if the target has just vanished.
    newFunctionBtnEffect->SetPosition(movingPointEffect->Position());
    newFunctionBtnEffect->SetActive(true);
    Reached(PanelState::BtnEffect);
    co_await Seconds(btnEffectTime);
    newFunctionBtnEffect->SetActive(false);
  }

  // Protected because GetNewHaremHeroPanel recolours the name after ShowCard.
  Field<UILabel> funcName{"funcName"};

 private:
  Field<float> pointMoveTime{"pointMoveTime", 2}, btnEffectTime{"btnEffectTime", 1};
  Field<Node> ctrlRoot{"ctrlRoot"};
  Field<UIImageCtrl> iconCtrl{"iconCtrl"};
  Field<UILabel> funcDesc{"funcDesc"};
  Field<Node> movingPointEffect{"movingPointEffect"}, newFunctionBtnEffect{"newFunctionBtnEffect"};
};

// For the first function of the queue.
class OpenNewFunctionPanel : public PanelOf<panels::OpenNewFunctionPanel, SparkCardPanel> {
 public:
  void OnOpen() override {
    RedpointCGMessage::CG_Red_Point();
    // The function comes from the queue and not from an argument, so something must have been
    // queued before this panel opens; with an empty queue it closes again.
    const auto function = GetCurNewFunctionTip();
    if (!function) {
      LogInfo("has no new function tip to show");
      return ClosePanel();
    }
    function_ = function->ID;
    ShowCard(*function);
    ShowFunctionInCity(function_);
  }

 private:
  Routine Lead() override {
    // Looked up after the tap. A button gets the spark; failing that, a glint is tried, and the
    // wait follows only if PlayGlint reports success. With neither, the card closes without delay.
    const Ref<Node> button =
        ScreenSlot<city::CityButtons>::Call(&city::CityButtons::GetFunctionBtn, function_);
    if (button) {
      co_await FlyTo(button);
    } else if (ScreenSlot<city::CityLabels>::Call(&city::CityLabels::PlayGlint, function_)) {
      co_await Seconds(buildingUnlockEffectTime);
    }
    // Posted and not called directly, so that this card is closed before the end of the tip is
    // dealt with.
    world().Post(OnNewFunctionTipFinished);
    ClosePanel();
  }

  Field<float> buildingUnlockEffectTime{"buildingUnlockEffectTime", 1};
  int32_t function_ = 0;
};

// For any function; whoever opens it names the place to which the spark flies.
class UIOpenFunctionPanel : public PanelOf<panels::OpenFunctionPanel, SparkCardPanel> {
 public:
  // The target and the callback arrive later through SetData, so those of an earlier opening are
  // dropped here.
  void OnOpen(int32_t function) override {
    target_ = nullptr;
    callback_ = {};
    ShowCard(*NewFunctionTemplateVODataCenter::GetTemplateVO(function, true));
  }

  // The callback hears PanelOpen here, then MovePoint and BtnEffect from FlyTo, and Over from
  // Lead. With a null target it hears just PanelOpen and Over.
  void SetData(Ref<Node> targetGo, PanelStateCallback callback) {
    target_ = targetGo;
    callback_ = std::move(callback);
    Reached(PanelState::PanelOpen);
  }

 private:
  void Reached(PanelState state) override { callback_(state); }

  Routine Lead() override {
    co_await FlyTo(target_);
    Reached(PanelState::Over);
    ClosePanel();
  }

  Ref<Node> target_;
  PanelStateCallback callback_;
};

// Bonuses of one type are added up, in the order in which the types first appear. Some count only from a
// level on.
std::string HaremBonuses(const HaremTemplateVO& row) {
  struct Bonus {
    int32_t type, value, level;
  };
  std::vector<Bonus> merged;
  // If type 1 gives 5 from level 10 and again 4 from level 20, the merged entry is type 1 with
  // value 9 and level 20.
  for (const Bonus& bonus : {Bonus{row.skillType1, row.skillParameter1, row.unlockLevel1},
                             {row.skillType2, row.skillParameter2, row.unlockLevel2},
                             {row.skillType3, row.skillParameter3, row.unlockLevel3},
                             {row.skillType4, row.skillParameter4, row.unlockLevel4},
                             {row.skillType5, row.skillParameter5, row.unlockLevel5}}) {
    const auto known = std::ranges::find(merged, bonus.type, &Bonus::type);
    if (known != merged.end()) {
      known->value += bonus.value;
      // The higher level is kept because the full sum is reached only when the last of its parts
      // counts.
      known->level = std::max(known->level, bonus.level);
    } else if (bonus.type != 0) {
      // A slot of type 0 is skipped, and as none is ever stored, the search above cannot match
      // one.
      merged.push_back(bonus);
    }
  }
  std::string text;
  for (const auto& [type, value, level] : merged) {
    text += Join(text.empty() ? "" : "\n", HaremDataCenter::BonusText(type, value));
    // The note is left out once the player has reached the level: at level 20 a bonus from level
    // 20 on is shown without it.
    if (level > RoleDataCenter::GetLevel()) text += Join(" · ", TextOf("HaremSkillUnlockLevel", level));
  }
  return text;
}

// For a hero who has become a companion, with what he adds to all heroes.
class GetNewHaremHeroPanel : public PanelOf<panels::GetNewHaremHeroPanel, SparkCardPanel> {
 public:
  void OnOpen(int32_t hero) override {
    const auto row = HeroTemplateVODataCenter::GetTemplateVO(hero, true);
    // This row may be missing; the card then appears with an empty description.
    const auto harem = HaremTemplateVODataCenter::GetTemplateVO(hero, false);
    ShowCard(TextOf(row->nameType), harem ? TextOf("NewFunction_CompanionGives", HaremBonuses(*harem)) : "",
             row->piture);
    funcName->SetColor(palette::Ink(MUtils::GetQualityColor(0), true));
    guest->Load(ModelAssetOf(row->model, /*niceModel=*/true));
  }

 private:
  Routine Lead() override {
    // The camera may still be moving when the flight begins. The spark lands correctly all the
    // same, since FlyTo keeps reading the building's place on the screen. If no building is found,
    // the panel closes without a flight.
    MoveCamera(kHaremFunctionID);
    const Ref<Node> building =
        ScreenSlot<city::CityLabels>::Call(&city::CityLabels::GetBuilding, kHaremFunctionID);
    co_await FlyTo(building);
    ClosePanel();
  }

  Field<UIModel> guest{"guest"};
};

// The parameters are taken by value because they are needed after the co_await, when the caller
// has long returned. If the opened panel is not a UIOpenFunctionPanel, the callback is never
// called.
KXTask<> OpenCardFor(int32_t functionID, Ref<Node> target, PanelStateCallback callback) {
  const auto opening = OpenIn(UIPanelManagerLocal::Instance(), panels::OpenFunctionPanel, functionID);
  const Ref<UIPanelCtrlBase> panel = co_await opening;
  if (const auto card = panel.As<UIOpenFunctionPanel>()) card->SetData(target, callback);
}

// Binds the panel's name to its class and to the method that its taps call. The small cards all
// use OnClick of their shared base.
const PanelClass<OpenFunctionShinePanel, &OpenFunctionShinePanel::OnClickSure> kShinePanel(
    panels::OpenFunctionShinePanel);
const PanelClass<OpenNewFunctionPanel, &SparkCardPanel::OnClick> kNewFunctionPanel(
    panels::OpenNewFunctionPanel);
const PanelClass<UIOpenFunctionPanel, &SparkCardPanel::OnClick> kFunctionPanel(panels::OpenFunctionPanel);
const PanelClass<GetNewHaremHeroPanel, &SparkCardPanel::OnClick> kHaremHeroPanel(
    panels::GetNewHaremHeroPanel);
const PanelSample kShineSample(panels::OpenFunctionShinePanel, {.args = [] { return Args{3}; }});
// This card takes no argument, so the sample queues a function for it first.
const PanelSample kNewFunctionSample(panels::OpenNewFunctionPanel, {.before = [] { QueueNewFunction(4); }});
const PanelSample kFunctionSample(panels::OpenFunctionPanel, {.args = [] { return Args{47}; }});
const PanelSample kHaremHeroSample(panels::GetNewHaremHeroPanel, {.args = [] { return Args{10015}; }});

}  // namespace

// Passes on the row's ID and not the reference, so the row need not outlive this call. The task is
// not awaited; the caller learns of the card's progress through the callback alone.
void OpenFunctionCard(const NewFunctionTemplateVO& functionTmpl, Ref<Node> targetGo,
                      PanelStateCallback callback) {
  OpenCardFor(functionTmpl.ID, targetGo, std::move(callback));
}

}  // namespace game::guide
