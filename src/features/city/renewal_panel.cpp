#include "data/role/role_data_center.h"
#include "engine/ui/label.h"
#include "engine/ui/markup.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "panels/z_BlueDiamondRenewalPanel.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/rows/items.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"
#include "widgets/items/award_grid.h"

namespace game::city {
namespace {

// Reminds of the gift for renewing a platform's membership, the "blue diamond", which is renewed in the
// platform's own game hall.
class BlueDiamondRenewalPanel : public PanelOf<panels::z_BlueDiamondRenewalPanel> {
 public:
  void OnOpen() override {
    btnRenewal->BeDisabled();
    lblTips->SetText(TextOf("qqbluerenewal_tips", EscapeMarkup(RoleDataCenter::Info().name)));
    const auto pack =
        ItemTemplateVODataCenter::GetTemplateVO(StaticDataCenter::GetConstVO()->blueDiamondGiftId, false);
    if (pack) gridAward->ShowGiftItem(pack->useID);
  }

 private:
  Field<UILabel> lblTips{"lblTips"};
  Field<UIButton3> btnRenewal{"btnRenewal"};
  Field<AwardGridCtrl> gridAward{"gridAward"};
};

const PanelClass<BlueDiamondRenewalPanel> kRenewalPanel(panels::z_BlueDiamondRenewalPanel);

}  // namespace
}  // namespace game::city
