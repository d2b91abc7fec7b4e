/*
 * Lets the player choose a head or a frame and marks those that are new. The lists are built
 * afresh from the tables and from what the role owns, then sorted and compared with the times
 * stored in the preferences for that tab. An owned look is new as long as its time differs from
 * the stored one. Clicking an owned look sends a request, and the worn mark moves once the role's
 * data has changed. Lists and stored times both follow curSelectTab_, so the old tab must be saved
 * before it changes.
 */
#include <algorithm>

#include "core/deadline.h"
#include "data/dots/dots.h"
#include "data/role/developer_mode.h"
#include "data/role/role_data_center.h"
#include "data/role/role_looks.h"
#include "data/role/seen_looks.h"
#include "data_types/HERO_GETNEWHERO_DATA.h"
#include "data_types/HeroHeadIcon_Reveive_GC_Update_Head.h"
#include "data_types/PLAYERINFO.h"
#include "enums/red_points.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/prefs/player_prefer_entries.h"
#include "panels/ChangeIconPanel.h"
#include "panels/MaterialOriginPanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/role.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/players/player_tag.h"
#include "widgets/texts/count_down_timer.h"

namespace game::profiles {
namespace {

// A head or a frame of the tables, and what the role has of it.
struct LookData : Record {
  Ptr<const HeadPortraitFrameTemplateVO> frame;  // null for a head
  int32_t id = 0;
  int32_t iconSortIndex = 0;
  // isNewGained stays false until ShowLooks compares the look with the stored times. isLent is set
  // for heads only.
  bool isRoleHave = false, isNewGained = false, isWorn = false, isLent = false;
  // headFrameKey names the owned frame in the change request, where a head sends its id. getTime
  // is what the stored times are compared with.
  int64_t headFrameKey = 0, getTime = 0;
  Deadline end;  // passed, unless it counts down
};
using Looks = std::vector<Shared<LookData>>;

Looks ListedHeads() {
  Looks heads;
  for (const auto& row : PlayerHeadPortraitTemplateVODataCenter::All()) {
    if (row.display == 0) continue;
    LookData& head = *heads.emplace_back(MakeShared<LookData>());
    // Heads leave iconSortIndex at 0, so the stable sort keeps them in table order within the
    // owned and the missing ones.
    head.id = row.imageID;
    head.isWorn = row.imageID == RoleDataCenter::Info().image;
    head.isLent = row.isLimit == 1;
    const auto owned = RoleLooks::Get().GetHeadBeadData(row.imageID);
    if (!owned) continue;
    head.isRoleHave = true;
    head.getTime = owned->createTime;
    if (head.isLent) head.end = Deadline::At(owned->endTime);
  }
  return heads;
}

Looks ListedFrames() {
  Looks frames;
  for (const auto& row : HeadPortraitFrameTemplateVODataCenter::All()) {
    LookData& frame = *frames.emplace_back(MakeShared<LookData>());
    frame.frame = &row;
    frame.id = row.ID;
    frame.iconSortIndex = row.sort;
    frame.isWorn = row.ID == RoleDataCenter::Info().headframeId;
    const auto owned = RoleLooks::Get().GetHeadFrameBeanData(row.ID);
    if (!owned) continue;
    frame.isRoleHave = true;
    frame.headFrameKey = owned->headFrameKey;
    frame.getTime = owned->obtainTime;
    if (row.isLimit == 0) frame.end = Deadline::At(owned->endTime);  // the opposite of the heads' flag
  }
  return frames;
}

// Such a look: pale if the role lacks it, with a mark if it is new.
class HeroIconItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto look = Data<LookData>();
    player->Show(look->frame ? PlayerLook{.image = RoleDataCenter::Info().image, .headFrameId = look->id}
                             : PlayerLook{.image = look->id});
    player->node().GetComponent<UIWidget>()->SetAlpha(look->isRoleHave ? 1 : 0.4f);
    heroNotHaveImg->SetActive(!look->isRoleHave);
    selectObj->SetActive(look->isWorn);
    redpoint->SetActive(look->isNewGained);
    lookName->SetText(look->frame ? TextOf(look->frame->Name) : "");
    timePlate->SetActive(!look->end.Passed());
    // Passed also means that no end was set, so a look without a time limit gets neither plate nor
    // timer.
    if (look->end.Passed()) return;
    countDownCtrl->AskAtEnd(look->end, [] { RoleCGMessage::CG_Get_HeadFrame(); });
  }

 private:
  Field<PlayerTag> player{"player"};
  Field<Node> heroNotHaveImg{"heroNotHaveImg"};
  Field<Node> selectObj{"selectObj"};
  Field<Node> redpoint{"redpoint"};
  Field<UILabel> lookName{"lookName"};
  Field<Node> timePlate{"timePlate"};
  Field<UICountDownTimer> countDownCtrl{"countDownCtrl"};
};

// Heads and frames, a tab each. The mark follows what the server says the role wears.
class UIChangeIconPanel : public PanelOf<panels::ChangeIconPanel> {
 public:
  void OnOpen() override {
    tabCtrl->OnTabSelected = {this, &UIChangeIconPanel::OnTabSelected};
    heroListGrid->SetItemCallbackAction({this, &UIChangeIconPanel::OnLookClicked});
    tabCtrl->SelectTab(FirstTab());
    AskWith(&UIChangeIconPanel::AskForFrames);
    Watch({EmDataType::PLAYERINFO, EmDataType::HERO_GETNEWHERO_DATA,
           EmDataType::HeroHeadIcon_Reveive_GC_Update_Head},
          &UIChangeIconPanel::HeroDataUpdate);
  }
  void AskForFrames() { RoleCGMessage::CG_Get_HeadFrame(false); }
  void OnClose() override {
    MarkAllSeen();
    CheckDots();
  }

 private:
  static void CheckDots() {
    CheckHeadIcon();
    CheckHeadFrame();
  }
  // Where something new has led the player here, that is shown.
  int FirstTab() const {
    // The heads win if both dots are lit. With neither, the tab chosen last is kept, which is 0 at
    // first.
    if (IsDotLit(EmRedPointType::HeadIcon)) return 0;
    return IsDotLit(EmRedPointType::HeadFrame) ? 1 : curSelectTab_;
  }
  bool ShowsFrames() const { return curSelectTab_ == 1; }
  const auto& SeenEntry() const {
    return ShowsFrames() ? PlayerPreferEntries::AlreadyHadHeadFrame : PlayerPreferEntries::AlreadyHadHeadIcon;
  }
  // Text that yields no times becomes an empty map, and then every owned look counts as unseen.
  SeenTimes Seen() const { return SeenLooks(SeenEntry().Get()).value_or(SeenTimes()); }
  void MarkSeen(const LookData& look) const {
    SeenTimes seen = Seen();
    seen[look.id] = look.getTime;
    SeenEntry().Set(SeenLooksText(seen));
  }

  // Nobody has to wear each new look to put its mark out.
  void MarkAllSeen() const {
    SeenTimes seen = Seen();
    for (const auto& look : ShowsFrames() ? ListedFrames() : ListedHeads()) {
      if (look->isRoleHave) seen[look->id] = look->getTime;
    }
    SeenEntry().Set(SeenLooksText(seen));
  }

  void OnTabSelected(int index) {
    // Must come before curSelectTab_ changes, because MarkAllSeen takes both its list and its
    // entry from it. Afterwards it would put out the new tab's marks before they were shown and
    // keep the old tab's.
    if (index != curSelectTab_) MarkAllSeen();
    curSelectTab_ = index;
    title->SetText(TextOf(ShowsFrames() ? "headFrame1" : "ChangeIcon_title"));
    ShowLooks({.bResetPos = true});
  }
  void HeroDataUpdate() { ShowLooks({}); }

  void ShowLooks(GridUpdate how) {
    Looks looks = ShowsFrames() ? ListedFrames() : ListedHeads();
    std::stable_sort(looks.begin(), looks.end(), [](const auto& a, const auto& b) {
      // False sorts before true, so owned looks lead: an owned one with index 9 comes before a
      // missing one with index 1, and owned 5 before owned 9.
      return std::pair(!a->isRoleHave, a->iconSortIndex) < std::pair(!b->isRoleHave, b->iconSortIndex);
    });
    const SeenTimes seen = Seen();
    for (const auto& look : looks) {
      const auto time = seen.find(look->id);
      // Any other time counts, not just a later one: with 100 stored, a look obtained again at 250
      // is new once more.
      const bool unseen = look->isRoleHave && (time == seen.end() || time->second != look->getTime);
      if (unseen && look->isWorn) MarkSeen(*look);
      look->isNewGained = unseen && !look->isWorn;
    }
    heroListGrid->SetInfoList(looks, heroItemObj, how);
    CheckDots();
  }

  void OnLookClicked(UISuperGridItemCtrl& cell) {
    const auto look = cell.Data<LookData>();
    if (look->frame && !look->isRoleHave) {
      return Open(panels::MaterialOriginPanel, look->frame->obtainID, look->frame->Type, false, 0,
                  "headFrame4");
    }
    // Taps on the worn look or on a missing frame do not reach the sequence, while taps on a
    // missing head do. The tap that completes it changes no look.
    if (look->isWorn || EndsSecretSequence(cell.nDataIndex)) return;
    if (!look->isRoleHave) return Toast(look->isLent ? "ChangeIcon_Lent" : "ChangeIcon_Locked");
    look->frame ? RoleCGMessage::CG_Change_HeadFrame(look->headFrameKey)
                : RoleCGMessage::CG_Change_HeadIcon(look->id);
    // The look is stored as seen without waiting for a reply. The redraw then puts out its mark,
    // while isWorn still follows the role's data.
    MarkSeen(*look);
    HeroDataUpdate();
  }

  // Looks that are tapped in this order switch the developer mode. A wrong tap may begin the order anew.
  bool EndsSecretSequence(int index) {
    constexpr int kSequence[] = {1, 0, 2, 0, 1, 2, 1, 0, 2, 1, 2, 0};
    // After 1 and 0, a tap on 1 instead of 2 resets the count to 0 and then matches the first
    // step, leaving 1; a tap on 0 there leaves 0. Between taps the count stays below 12, the
    // length of the sequence, which keeps the index in range.
    if (index != kSequence[right_taps_]) right_taps_ = 0;
    if (index == kSequence[right_taps_]) ++right_taps_;
    if (right_taps_ < std::size(kSequence)) return false;
    right_taps_ = 0;
    DeveloperMode::Toggle();
    return true;
  }

  Field<UITabCtrl> tabCtrl{"tabCtrl"};
  Field<UISuperGrid> heroListGrid{"heroListGrid"};
  Field<Node> heroItemObj{"heroItemObj"};
  Field<UILabel> title{"title"};
  int curSelectTab_ = 0;
  size_t right_taps_ = 0;  // how much of the secret sequence has been tapped
};

const ComponentClass<HeroIconItemCtrl> kLookCell;
const PanelClass<UIChangeIconPanel> kChangeIconPanel(panels::ChangeIconPanel);

}  // namespace
}  // namespace game::profiles
