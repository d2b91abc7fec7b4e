#include "data/club/club_war_data_center.h"
#include "engine/scene/component_class.h"
#include "features/club_war/made_up.h"
#include "framework/panels/open.h"
#include "panels/ClubWarDefensiveFormationPanel.h"
#include "panels/ClubWarQueryTheMatchPanel.h"
#include "panels/ClubWarSituationDetailsPanel.h"

namespace game::club_war {
namespace {

// Waits for a tester who puts it on any node of a layout. It switches the made-up data on and opens the
// screens that usually wait for an answer.
class ClubWarDebugCtrl : public Component {
 public:
  Field<bool> enableDebug{"enableDebug", false}, refreshDebugData{"refreshDebugData", true};
  Field<bool> openQueryTheMatchPanel{"openQueryTheMatchPanel", false};
  Field<bool> openDefensiveFormationPanel{"openDefensiveFormationPanel", false};
  Field<bool> openSituationDetailsPanel{"openSituationDetailsPanel", false};

  void OnUpdate() override {
    ClubWarDebugTool::Switch(enableDebug);
    if (Take(openQueryTheMatchPanel)) Open(panels::ClubWarQueryTheMatchPanel, MadeUpMatches());
    if (Take(openDefensiveFormationPanel)) Open(panels::ClubWarDefensiveFormationPanel, MadeUpTeams());
    if (Take(openSituationDetailsPanel)) Open(panels::ClubWarSituationDetailsPanel, MadeUpSituation());
    if (Take(refreshDebugData)) ClubWarDataCenter::CreateDebugData();
  }

 private:
  static bool Take(Field<bool>& wish) {
    const bool wished = wish;
    wish = false;
    return wished;
  }
};
const ComponentClass<ClubWarDebugCtrl> kDebugClass;

}  // namespace
}  // namespace game::club_war
