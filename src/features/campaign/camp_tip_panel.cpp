/*
 * Fills three-part cards, each with a picture, a name and a description, from one table row when
 * the panel opens, and keeps a pause of the game for as long as it holds the token.
 */
#include "engine/ui/label.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "panels/PVEPanel_CampTip.h"
#include "shell/texts.h"
#include "shell/tokens.h"
#include "tables/rows/campaign.h"
#include "widgets/pictures/texture_ctrl.h"

namespace game::campaign {
namespace {

// Explains the three professions; the fight waits meanwhile.
class PVEPanel_CampTip : public PanelOf<panels::PVEPanel_CampTip> {
 public:
  void OnOpen() override {
    // The pause comes before the row is looked up, so it holds even if there is no row to show.
    Keep(PauseGame());
    const auto row = BattleProfessionTemplateVODataCenter::GetTemplateVO(1, true);
    if (!row) return;
    uiTitle->SetText(TextOf(row->titleDesKey));
    // Cards and professions are matched by order alone, so the node needs a child for each
    // profession.
    for (size_t place = 0; const auto& [name, description, picture] : row->professions()) {
      const Node& card = *cards->Children().at(place++);
      card.GetComponentInChildren<UITextureCtrl>()->SetTexture(picture);
      card.FindInTree("topdes")->GetComponent<UILabel>()->SetText(TextOf(name));
      card.FindInTree("des")->GetComponent<UILabel>()->SetText(TextOf(description));
    }
  }

 private:
  Field<UILabel> uiTitle{"uiTitle"};
  Field<Node> cards{"cards"};
};

const PanelClass<PVEPanel_CampTip> kCampTipPanel(panels::PVEPanel_CampTip);

}  // namespace
}  // namespace game::campaign
