#include "features/activities/public/activity_view.h"
#include "features/login/public/announcement.h"
#include "scripting/panel_carrier.h"

// The classes of features that scripts may derive from. The script host itself knows no feature.
namespace game {
namespace {

using ScriptAnnouncement = scripting::PanelCarrier<login::UIAnnouncement>;
const ComponentClass<ScriptAnnouncement> kScriptAnnouncementClass("ScriptAnnouncement",
                                                                  {ScriptAnnouncement::ButtonMethod()});

class ScriptActivityView : public activities::ActivityView, public scripting::Carrier {
  void Fill() override { Forward("Fill", {activity()}); }
  void Leave() override { Forward("Leave"); }
};
const ComponentClass<ScriptActivityView> kScriptActivityClass;

}  // namespace
}  // namespace game
