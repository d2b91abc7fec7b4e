/*
 * Runs the growth of the airship: planning and spending talent points, raising the ship a level,
 * and showing the level reached. The panels read the ship from the shared state of
 * PlaneWarDataCenter and redraw when its refresh events arrive. Only the talent panel keeps a
 * state of its own, plan_, which the rows change through their callback and which reaches the
 * server in OnSure. A successful raise opens the result panel, which reads the ship's level from
 * the same shared state.
 */
#include <algorithm>
#include <array>

#include "data/items/rewards.h"
#include "data/missing_rows.h"
#include "data/plane_war/plane_war_data_center.h"
#include "data_types/PlaneWarEquipmentRefresh.h"
#include "data_types/PlaneWarTalentRefresh.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"
#include "features/plane_war/price.h"
#include "features/plane_war/talent_plan.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/AirshipStarUpPanel.h"
#include "panels/AirshipStarUpResultPanel.h"
#include "panels/AirshipTalentPanel.h"
#include "shell/ask.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/plane_war.h"
#include "widgets/buttons/button3.h"
#include "widgets/items/price.h"
#include "widgets/live_values.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_count.h"
#include "widgets/pictures/texture_ctrl.h"

namespace game::plane_war {
namespace {

using Airships = PlaneWarDataCenter;
using Level = airShipLvlTemplateVO;

// One talent with the points that are planned for it.
class TalentRow : public Component {
 public:
  Callback<size_t, int32_t> onChange;  // points more

  void Show(size_t talent, const TalentPlan& plan, const PlaneTalentData& data) {
    talent_ = talent;
    const int32_t planned = plan.planned[talent], spent = plan.spent[talent], most = plan.most[talent];
    part::ShowCount(count_, spent, most);
    // With 3 points spent, 2 planned and a maximum of 10, this bar gets the ratio of 3 to 10 and
    // the next one that of 5 to 10.
    bar_->SetValue(Ratio(spent, most));
    planned_bar_->SetValue(Ratio(spent + planned, most));
    planned_->SetText(Join(planned));
    // The texts describe the talent as it would be with the plan carried out: id 1003 with 2
    // points planned reads the texts of 1005.
    const auto texts = data.TalentDataToString(data.talentId + planned);  // each level has the next id
    if (!texts[0].empty()) effects_->SetText(Join(texts[0], "\n", texts[1]));
    less_->SetIsEnabled(planned > 0);
    more_->SetIsEnabled(plan.Room(talent) > 0);
    all_->SetIsEnabled(plan.Room(talent) > 0);
  }
  void OnLess() { onChange(talent_, -1); }
  void OnMore() { onChange(talent_, 1); }
  void OnAll() { onChange(talent_, kAllPoints); }

 private:
  size_t talent_ = 0;
  Field<UILabel> count_{"caption"}, planned_{"planned"}, effects_{"effects"};
  Field<UIProgressBar> bar_{"spentBar"}, planned_bar_{"progress"};
  Field<UIButton3> less_{"less"}, more_{"more"}, all_{"all"};
};

// Spends the airship's talent points on fire, armour and motor.
class UIPlaneWarTalentPanel : public PanelOf<panels::AirshipTalentPanel> {
 public:
  void OnOpen() override {
    for (const Ref<TalentRow>& row : rows_) row->onChange = {this, &UIPlaneWarTalentPanel::OnChange};
    // Drops points planned at an earlier opening, which Follow would otherwise carry over if the
    // ship's points were still the same.
    plan_ = {};
    Watch(EmDataType::PlaneWarTalentRefresh, &UIPlaneWarTalentPanel::Follow);
  }

  void OnSure() {
    if (!Airships::CheckActivityOpen()) return;
    if (plan_.Planned() < 1) return Toast("airShip122");
    List<Shared<CrossPlaneTalentRData>> points;
    for (size_t i = 0; i < rows_.size(); ++i) {
      const auto talent = TalentOf(i);
      // One missing talent stops the whole request, so a partial plan is never sent.
      if (!talent) return;
      const auto& entry = points.emplace_back(MakeShared<CrossPlaneTalentRData>());
      entry->talentId = talent->talentId;
      entry->type = talent->talentType;
      // Rows without planned points are sent too, with a num of 0.
      entry->num = plan_.planned[i];
    }
    // The plan is not cleared here. Follow drops it once the ship's points have changed.
    CrossplaneCGMessage::CG_CrossPlane_UpTalent(points);
  }
  void OnReset() {
    if (!Airships::CheckActivityOpen()) return;
    if (plan_.Spent() < 1) return Toast("airShip109");
    StartRoutine(AskAndReset());
  }

 private:
  // Rows count from 0 and talent types from 1, so row 0 shows type 1. The result can be null, and
  // callers test for it.
  static Shared<PlaneTalentData> TalentOf(size_t index) {
    return Airships::State().planeData.GetTalentDataByType(static_cast<int32_t>(index) + 1);
  }

  // Static, so nothing after the wait touches the panel, which may have been closed by then.
  static Routine AskAndReset() {
    const Cost price = PriceIn(ConstantsOrZero<airShipConsTemplateVO>().talentReset);
    const auto asking = Ask(TextOf("airShip57"), price);
    const bool agreed = co_await asking;
    // The activity may have ended and the player's means may have changed while the question was
    // open, so both are checked after the answer.
    if (agreed && Airships::CheckActivityOpen() && price.Check())
      CrossplaneCGMessage::CG_CrossPlane_Talent_Reset();
  }

  // What is planned holds until the ship's points change.
  void Follow() {
    const auto& constants = ConstantsOrZero<airShipConsTemplateVO>();
    const PlaneData& ship = Airships::State().planeData;
    // The new plan starts with nothing planned; only the comparison below can bring the old points
    // back.
    TalentPlan plan{.free = ship.surplusTalent,
                    .most = {constants.talent1Max, constants.talent2Max, constants.talent3Max}};
    for (size_t i = 0; i < plan.spent.size(); ++i)
      plan.spent[i] = ship.GetTalentNumByType(static_cast<int32_t>(i) + 1);
    // With 5 free and 2, 0, 1 spent, a plan of 1, 1, 0 survives a refresh that brings the same
    // numbers. Once the points are spent, the ship has 3 free and 3, 1, 1 spent, so the plan is
    // dropped and cannot be counted twice.
    if (plan.free == plan_.free && plan.spent == plan_.spent) plan.planned = plan_.planned;
    plan_ = plan;
    Redraw();
  }
  void OnChange(size_t talent, int32_t points) {
    if (!Airships::CheckActivityOpen()) return;
    plan_.Change(talent, points);
    Redraw();
  }
  void Redraw() {
    const auto level = Airships::State().planeData.planeTempDatas;
    all_->SetText(TextOf("airShip30", level ? level->talentCumulative : 0));
    // Planned points already count as used: 5 free with 2 planned shows 3.
    free_->SetText(TextOf("airShip31", plan_.free - plan_.Planned()));
    for (size_t i = 0; i < rows_.size(); ++i) {
      if (const auto talent = TalentOf(i)) rows_[i]->Show(i, plan_, *talent);
    }
  }

  TalentPlan plan_;
  Field<std::vector<Ref<TalentRow>>> rows_{"rows"};
  Field<UILabel> all_{"allPoints"}, free_{"freePoints"};
};

// What a level of the airship brings.
std::string GainsOf(const Level& level) {
  const std::pair<std::string_view, int32_t> gains[] = {
      {"airShip50", level.talent},         {"airShip51", level.mainGunAdd},
      {"airShip52", level.auxiliarGunAdd}, {"airShip115", level.auxiliarGun2Add},
      {"airShip53", level.armorAdd},       {"airShip116", level.armor2Add}};
  std::string text;
  for (const auto& [key, gain] : gains) {
    // Gains of 0 are left out, and a line break comes only before the second and later lines. A
    // level with just talent 2 and armorAdd 5 gives two lines with one break between them.
    if (gain != 0) text += Join(text.empty() ? "" : "\n", TextOf(key, gain));
  }
  return text;
}

// A level of the airship as a picture with its stars.
class ShipLevel : public Component {
 public:
  void Show(const Level& level) {
    picture_->SetTexture(level.icon);
    name_->SetText(TextOf(level.key));
    part::ShowStars(*stars_, level.star);
  }

 private:
  Field<UITextureCtrl> picture_{"shipPicture"};
  Field<UILabel> name_{"levelName"};
  Field<Node> stars_{"levelStars"};
};

// Raises the airship to its next level.
class UIPlaneWarUpstarPanel : public PanelOf<panels::AirshipStarUpPanel> {
 public:
  void OnOpen() override {
    Watch(EmDataType::PlaneWarEquipmentRefresh, &UIPlaneWarUpstarPanel::Redraw);
    AskWith(&UIPlaneWarUpstarPanel::Ask);
  }
  void OnStarUp() {
    // Checks the cost that Redraw last gave to the price control, which is the one the player
    // sees.
    if (!Airships::CheckActivityOpen() || !price_->cost().Check()) return;
    // The callback captures nothing, so it does not depend on this panel still being open. Any end
    // other than Done opens no result.
    CrossplaneCGMessage::CG_CrossPlane_UpStar(true, [](const RequestEnd& end) {
      if (end == RequestEnd::Done) Open(panels::AirshipStarUpResultPanel);
    });
  }

 private:
  // For the material, which other things bring too.
  void Ask() { CrossplaneCGMessage::CG_CrossPlane_Host(false); }
  void Redraw() {
    const auto level = Airships::State().planeData.planeTempDatas;
    if (!level) return;
    const auto next =
        level->nextID == 0 ? nullptr : airShipLvlTemplateVODataCenter::GetTemplateVO(level->nextID, true);
    now_->Show(*level);
    next_->node().SetActive(next != nullptr);
    arrow_->SetActive(next != nullptr);
    price_->node().SetActive(next != nullptr);
    star_up_->SetIsEnabled(next != nullptr);
    const bool has_all_stars = level->advanced != 0;  // the next level is another ship
    star_up_->label->SetText(TextOf(has_all_stars ? "airShip127" : "airShip21"));
    // These are the gains of the level to come, not of the current one.
    gains_->SetText(next ? GainsOf(*next) : TextOf("airShip114"));
    // Everything below reads the next level or prices the step to it, so the last level stops
    // here.
    if (!next) return;
    next_->Show(*next);
    // The price of a step stands in the row of the level it starts from, so it is taken from level
    // and not from next.
    price_->Show({EItemType{level->starType}, level->starId, level->starNum});
  }

  Field<ShipLevel> now_{"levelNow"}, next_{"levelNext"};
  Field<Node> arrow_{"arrow"};
  Field<UILabel> gains_{"gains"};
  Field<PriceCtrl> price_{"price"};
  Field<UIButton3> star_up_{"starUp"};
};

// Celebrates the level that was reached.
class UIplaneWarUpstarSuccPanel : public PanelOf<panels::AirshipStarUpResultPanel> {
 public:
  void OnOpen() override {
    // The panel takes no arguments and shows whatever level the shared state holds, so the new
    // level must be there before it opens.
    const auto level = Airships::State().planeData.planeTempDatas;
    if (!level) return;
    reached_->Show(*level);
    // A level with one star counts as the first of a new ship and gets its own text.
    const bool is_new_ship = level->star == 1;
    text_->SetText(TextOf(is_new_ship ? "Airship_NewShip" : "airShip22", TextOf(level->key)));
    gains_->SetText(GainsOf(*level));
  }

 private:
  Field<ShipLevel> reached_{"shipLevel"};
  Field<UILabel> text_{"reached"}, gains_{"gains"};
};

// Runs before the samples below, requesting data of the ship that their panels read from the
// shared state.
void AskForShip() {
  CrossplaneCGMessage::CG_Show_CrossPlane_Info(Airships::UPDATEDATA);
  CrossplaneCGMessage::CG_CrossPlane_Host();
}

const ComponentClass<TalentRow, &TalentRow::OnLess, &TalentRow::OnMore, &TalentRow::OnAll> kRowClass;
const ComponentClass<ShipLevel> kLevelClass;
const PanelClass<UIPlaneWarTalentPanel, &UIPlaneWarTalentPanel::OnSure, &UIPlaneWarTalentPanel::OnReset>
    kTalentPanel(panels::AirshipTalentPanel);
const PanelClass<UIPlaneWarUpstarPanel, &UIPlaneWarUpstarPanel::OnStarUp> kStarUpPanel(
    panels::AirshipStarUpPanel);
const PanelClass<UIplaneWarUpstarSuccPanel> kStarPanel(panels::AirshipStarUpResultPanel);
const PanelSample kTalentSample(panels::AirshipTalentPanel, {.player = "veteran", .before = AskForShip});
const PanelSample kStarUpSample(panels::AirshipStarUpPanel, {.player = "veteran", .before = AskForShip});
const PanelSample kStarSample(panels::AirshipStarUpResultPanel, {.player = "veteran", .before = AskForShip});

}  // namespace
}  // namespace game::plane_war
