/*
 * Fills a card with one club's names, id, rank, member count and notice, all taken from the
 * message that whoever opens the panel passes in. It sends no request and watches no data, so the
 * card keeps what it showed when it was opened.
 */
#include "engine/scene/field.h"
#include "engine/ui/label.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ClubDetailInfoPanel.h"
#include "protocol/club.h"
#include "shell/texts.h"
#include "widgets/parts/show_count.h"

namespace game::club {
namespace {

// Any club, as strangers see it.
class ClubDetailUIPanel : public PanelOf<panels::ClubDetailInfoPanel> {
 public:
  void OnOpen(Shared<GC_Show_Club_Info_Msg> club) override {
    clubName->SetText(club->clubName);
    leaderName->SetText(club->leadName);
    clubID->SetText(Join(club->id));
    rank->SetText(Join(club->rank));
    part::ShowCount(memberNum, club->memberNum, club->maxMemberNum);
    // A club that has written no notice gets the default text instead of a blank label.
    notice->SetText(club->notice.empty() ? TextOf("ClubAffiche_Default") : club->notice);
  }

 private:
  Field<UILabel> clubName{"clubName"};
  Field<UILabel> leaderName{"leaderName"};
  Field<UILabel> clubID{"clubID"};
  Field<UILabel> rank{"rank"};
  Field<UILabel> memberNum{"memberNum"};
  Field<UILabel> notice{"notice"};
};

const PanelClass<ClubDetailUIPanel> kCardPanel(panels::ClubDetailInfoPanel);
// The sample's message is built inside the lambda, and its type must match the parameter of
// OnOpen. It sets 12 of 24 members.
const PanelSample kCardSample(panels::ClubDetailInfoPanel, {.args = [] {
                                const auto club = MakeShared<GC_Show_Club_Info_Msg>();
                                club->id = 10001;
                                club->rank = 8;
                                club->clubName = "Night Watch";
                                club->leadName = "Marigold";
                                club->memberNum = 12;
                                club->maxMemberNum = 24;
                                return Args{club};
                              }});

}  // namespace
}  // namespace game::club
