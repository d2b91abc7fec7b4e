/*
 * Registers the title screen and ties its guest button, by the name OnGuestClick, to a method that
 * opens the hero screen.
 */
#include "features/title/title_panel.h"

#include "panels/ChooseLoginTypePanel.h"
#include "panels/HeroPanel.h"
#include "ui/framework/panels/panel_class.h"
#include "ui/framework/panels/panel_manager.h"

namespace game {

static const PanelClass<TitlePanel> kPanel(UIPanelDefine::ChooseLoginTypePanel,
                                           {{"OnGuestClick", &TitlePanel::OnGuestClick}});

void TitlePanel::OnGuestClick() { uimgr().OpenPanel(UIPanelDefine::HeroPanel); }

}  // namespace game
