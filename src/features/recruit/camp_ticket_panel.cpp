/*
 * Lets the player choose a camp by toggles and makes a single draw from that camp's pool, the
 * index of the chosen toggle deciding which.
 */
#include "engine/scene/field.h"
#include "engine/ui/toggle.h"
#include "features/recruit/public/draws.h"
#include "features/recruit/recruit_rules.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "panels/ItemRecruitPanel.h"
#include "shell/toast.h"

namespace game::recruit {
namespace {

// The camp from which a ticket of the bag recruits.
class ItemRecruitPanel : public PanelOf<panels::ItemRecruitPanel> {
 public:
  void OnOpen() override {
    for (const auto& camp : camps) camp->SetValue(false, false);
    // Called by hand so that the sizes match the toggles just cleared, and no camp stays enlarged
    // from an earlier opening.
    OnSelectionClicked();
  }
  void OnSelectionClicked() {
    for (const auto& camp : camps) camp->node().SetScale(camp->Value() ? 1.05f : 1);
  }
  void OnClickSure() {
    for (size_t i = 0; i < camps.size(); ++i) {
      if (!camps[i]->Value()) continue;
      // Toggles count from 0 and camps from 1, so the third toggle, index 2, draws from camp 3.
      // Returning at the first one set keeps it to one draw a click.
      DrawOnce(FactionRecruitId(static_cast<int32_t>(i) + 1, /*ten=*/false));
      return ClosePanel();
    }
    Toast("ItemRecruitPanel_selectCamp");
  }

 private:
  Field<std::vector<Ref<UIToggle>>> camps{"camps"};
};

const PanelClass<ItemRecruitPanel, &ItemRecruitPanel::OnSelectionClicked, &ItemRecruitPanel::OnClickSure>
    kTicketPanel(panels::ItemRecruitPanel);

}  // namespace
}  // namespace game::recruit
