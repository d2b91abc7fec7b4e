#include "engine/scene/component_class.h"
#include "features/login/announcement.h"
#include "scripting/panel_carrier.h"

// The classes of features that scripts may derive from. The script host itself knows no feature.
namespace game {

static const ComponentClass<scripting::PanelCarrier<login::UIAnnouncement>> kScriptAnnouncementClass(
    "ScriptAnnouncement");

}  // namespace game
