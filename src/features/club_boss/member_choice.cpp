/*
 * Lets an officer pick the club member who receives an entry of the warehouse. Two panels share
 * one base: each takes a count and a key as it opens, hands both to Begin and fills its grid from
 * the member data it watches. A tap on a cell reaches OnMember, which sends at once in one panel
 * and after a question in the other. Begin has to come first, since it sets the tap callback and
 * the values that Send reads.
 */
#include "data/club/club_boss_data_center.h"
#include "data/club/club_data_center.h"
#include "data/club/club_war_data_center.h"
#include "data/club/own_club.h"
#include "data/mirror.h"
#include "data_types/CLUB_MEMBER_INFO.h"
#include "data_types/ClubStarMembers.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/tapped_spot.h"
#include "engine/ui/label.h"
#include "engine/ui/markup.h"
#include "framework/panels/close_when_done.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ClubAssignTheTreasurePanel.h"
#include "panels/ClubWarAllotPanel.h"
#include "protocol/clubfight.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/texts.h"
#include "tables/rows/club.h"
#include "widgets/grid/super_grid.h"
#include "widgets/parts/write.h"
#include "widgets/players/player_tag.h"

namespace game::club_boss {
namespace {

// A member with his job and, where it counts, his stars of the war.
class MemberChoiceItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto member = Data<ClubMemberInfoBean>();
    player->Show(PlayerLook::Of(*member));
    const auto row = JobTemplateVODataCenter::GetTemplateVO(member->title, true);
    job->SetText(row ? TextOf(row->nameID) : "");
    part::Write(stars, {member->clubFightStar});
  }

 private:
  Field<PlayerTag> player{"player"};
  Field<UILabel> job{"job"}, stars{"stars"};
};

// Who receives an entry of the club's warehouse.
class MemberChoice : public UIPanelCtrlBase {
 protected:
  void Begin(int32_t count, int64_t key) {
    count_ = count;
    key_ = key;
    members->SetItemCallbackAction([this](UISuperGridItemCtrl& cell) {
      const auto member = cell.Data<ClubMemberInfoBean>();
      // The guard against quick repeated taps sits here for both panels, because in one of them a
      // tap gives the things away without a further question.
      if (member && !TappedSpot::IsTooSoonToSpend()) OnMember(*member);
    });
  }
  void ShowMembers(const std::vector<Shared<ClubMemberInfoBean>>& list) {
    members->SetInfoList(list, sample);
  }
  void Send(int64_t member) { ClubBossDataCenter::SendItem(key_, count_, member, CloseWhenDone(*this)); }
  virtual void OnMember(const ClubMemberInfoBean& member) = 0;

 private:
  Field<UISuperGrid> members{"members"};
  Field<MemberChoiceItem> sample{"member"};
  int32_t count_ = 0;  // how many of the entry's things
  int64_t key_ = 0;    // the entry's
};

// For what any member may have.
class ClubAssignTheTreasurePanel : public PanelOf<panels::ClubAssignTheTreasurePanel, MemberChoice> {
 public:
  void OnOpen(int32_t count, int64_t key) override {
    Begin(count, key);
    Watch(EmDataType::CLUB_MEMBER_INFO, &ClubAssignTheTreasurePanel::UpdateClubMemberGridUI);
    AskWith(&ClubAssignTheTreasurePanel::AskForMembers);
  }

 protected:
  void OnMember(const ClubMemberInfoBean& member) override { Send(member.uid); }

 private:
  void AskForMembers() { ClubDataCenter::RequestClubMemberLstInfo(false); }
  void UpdateClubMemberGridUI() { ShowMembers(ClubDataCenter::State().myClubMemberList); }
};

// For what is handed out by merit. Those with the fewest stars come first.
class ClubWarAllotPanel : public PanelOf<panels::ClubWarAllotPanel, MemberChoice> {
 public:
  void OnOpen(int32_t count, int64_t key) override {
    Begin(count, key);
    // This panel sends no request of its own. It draws the star data that was asked for elsewhere,
    // for example by the warehouse page when it is enabled.
    Watch(EmDataType::ClubStarMembers, &ClubWarAllotPanel::Redraw);
  }

 protected:
  void OnMember(const ClubMemberInfoBean& member) override { AskAndSend(member.uid, member.roleName); }

 private:
  void Redraw() {
    const auto& stars = ClubWarDataCenter::State().clubWarFightMemberInfo;
    if (!stars) return;
    auto list = ItemsOf(stars->clubMemberList);
    // The sort runs on a local list, so the order in the data center stays as it is. Being stable,
    // it keeps members with equal stars in their given order: A 3, B 1, C 3, D 1 becomes B, D, A,
    // C.
    std::ranges::stable_sort(list, {}, [](const auto& member) { return member->clubFightStar; });
    ShowMembers(list);
  }
  // Both parameters are copies, because the coroutine can outlive the call from OnMember, and a
  // reference to the member could dangle while the question is open.
  KXTask<> AskAndSend(int64_t member, std::string name) {
    // The text is read as markup, so signs in a name that look like markup have to be escaped.
    const auto asking = Ask(TextOf("ClubWar_AllotConfirm", EscapeMarkup(name)));
    const bool agreed = co_await asking;
    if (agreed) Send(member);
  }
};

const ComponentClass<MemberChoiceItem> kMemberClass;
const PanelClass<ClubAssignTheTreasurePanel> kAssignPanel(panels::ClubAssignTheTreasurePanel);
const PanelClass<ClubWarAllotPanel> kAllotPanel(panels::ClubWarAllotPanel);

constexpr auto kSomeEntry = [] {
  constexpr int32_t kCount = 1;
  constexpr int64_t kKey = 1;
  return Args{kCount, kKey};
};
// As late in a battle, when everybody has taken some.
void TakeStars() {
  // The product and the remainder come before the addition, so the stars run 1, 6, 2, 7, 3, 8, 4,
  // 9, 5 and then repeat, which leaves Redraw something to sort.
  int32_t members = 0;
  for (const auto& member : ItemsOf(ClubWarDataCenter::State().clubWarFightMemberInfo->clubMemberList))
    member->clubFightStar = 1 + members++ * 5 % 9;
}
const PanelSample kAssignSample(panels::ClubAssignTheTreasurePanel, {.player = "leader", .args = kSomeEntry});
const PanelSample kAllotSample(
    panels::ClubWarAllotPanel,
    {.player = "leader",
     .before = [] { ClubfightCGMessage::CG_Club_Fight_Member_Star_Info(OwnShortClubId()); },
     .args =
         [] {
           // TakeStars dereferences the star data, so it has to follow the request made in the
           // step before.
           TakeStars();
           return kSomeEntry();
         }});

}  // namespace
}  // namespace game::club_boss
