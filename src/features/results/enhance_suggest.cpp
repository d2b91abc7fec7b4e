/*
 * Offers a button to a city screen where heroes can be strengthened. The layout chooses the
 * function by number; OnEnable shows its name and whether it is open, and a click looks up the
 * panel for the same number in a small table, with the plain city as the fallback.
 */
#include "data/lists.h"
#include "data/pvp/journey.h"
#include "data/role/role_data_center.h"
#include "engine/scene/component_class.h"
#include "engine/ui/label.h"
#include "enums/functions.h"
#include "shell/game_state.h"
#include "shell/texts.h"
#include "tables/rows/functions.h"
#include "widgets/buttons/button3.h"

namespace game::results {
namespace {

struct WayToGrow {
  EmFunctionID function = {};
  std::string_view panel;
};
// A function without an entry here still works as a button, but leads to the city without a panel.
constexpr WayToGrow kWaysToGrow[] = {{EmFunctionID::Hero, "City/HeroPanel"},
                                     {EmFunctionID::TreeOfProphet, "City/DirectionalRecruitEntranceUIpanel"},
                                     {EmFunctionID::Smithy, "City/EquipmentBuildPanel"},
                                     {EmFunctionID::CreationArray, "City/HeroCompoundPanel"}};

// Leads to a screen of the city where heroes grow stronger, once its function is open. The piece is
// `EnhanceSuggest`.
class FbEnhanceSuggestCtrl : public Component {
 public:
  Field<int> functionType{"functionType", 1};

  // Runs at each enabling, so a function that has opened since then is noticed. The level hint
  // needs both a closed function and a table row; without a row the name label keeps its text.
  void OnEnable() override {
    const bool open = RoleDataCenter::IsFunctionOpened(int32_t{functionType});
    const auto row = NewFunctionTemplateVODataCenter::GetTemplateVO(functionType, false);
    button->SetIsEnabled(open);
    lblOpenDes->SetText(!open && row ? TextOf("Result_RequiresLevel", row->openLv) : "");
    if (row) lblName->SetText(TextOf(row->functionName0));
  }

  void OnBtnGotoClicked() {
    const EmFunctionID function{int{functionType}};
    // No match yields a default WayToGrow, whose empty panel name selects the plain city below.
    const WayToGrow way =
        FirstWhere(kWaysToGrow, [&](const WayToGrow& each) { return each.function == function; });
    way.panel.empty() ? GameStateManager::Instance().Start(SceneStart::City) : OpenInCity(way.panel);
  }

 private:
  Field<UIButton3> button{"button"};
  Field<UILabel> lblName{"lblName"};
  Field<UILabel> lblOpenDes{"lblOpenDes"};
};

const ComponentClass<FbEnhanceSuggestCtrl, &FbEnhanceSuggestCtrl::OnBtnGotoClicked> kEnhanceSuggestClass;

}  // namespace
}  // namespace game::results
