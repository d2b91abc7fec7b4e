#include "features/login/public/announcement.h"
#include "scripting/panel_carrier.h"

// The classes of features that scripts may derive from. The script host itself knows no feature.
namespace game {
namespace {

using ScriptAnnouncement = scripting::PanelCarrier<login::UIAnnouncement>;
const ComponentClass<ScriptAnnouncement> kScriptAnnouncementClass("ScriptAnnouncement",
                                                                  {ScriptAnnouncement::ButtonMethod()});

}  // namespace
}  // namespace game
