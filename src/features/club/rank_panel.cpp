/*
 * Lists the clubs by rank, page by page, with the player's own club beneath. One request runs at a
 * time: asking_ is begun by RequestPage and ended by Receive. Pages are merged into clubs_ by
 * rank, so the pages already shown can be read again without doubling an entry. Scrolling to the
 * last loaded club asks for the next page.
 */
#include <algorithm>

#include "data/club/club_data_center.h"
#include "data/mirror.h"
#include "data/under_way.h"
#include "data_types/Club_GC_Club_Rank_Msg.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/ui/label.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ClubRankPanel.h"
#include "shell/texts.h"
#include "tables/rows/club.h"
#include "widgets/grid/super_grid.h"
#include "widgets/parts/show_count.h"
#include "widgets/texts/rank_mark.h"

namespace game::club {
namespace {

// A club, in the list or as the player's own below it.
class ClubRankItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override { RefreshUI(*Data<ClubRankInfo>()); }
  void RefreshUI(const ClubRankInfo& club) {
    rank->SetRank(club.rank);
    clubName->SetText(club.clubName);
    level->SetText(TextOf("Level_Short", club.lv));
    progress->SetText(Join(club.bossFloor));
    clubID->SetText(TextOf("General_ID", club.id));
    // Without a table row for this level the greatest number of members is unknown, and the label
    // is left as it was.
    if (const auto row = ClubTemplateVODataCenter::GetTemplateVO(club.lv, false))
      part::ShowCount(memberNum, club.memberNum, row->clubNum);
  }

 private:
  Field<RankMark> rank{"rank"};
  Field<UILabel> clubName{"clubName"};
  Field<UILabel> clubID{"clubID"};
  Field<UILabel> level{"level"};
  Field<UILabel> memberNum{"memberNum"};
  Field<UILabel> progress{"progress"};
};

// All clubs by their strength. The next page is asked for when the list's end comes into sight.
class UIClubRankPanel : public PanelOf<panels::ClubRankPanel> {
 public:
  void OnOpen() override {
    Listen(EmDataType::Club_GC_Club_Rank_Msg, &UIClubRankPanel::Receive);
    rankGrid->onShowItem = {this, &UIClubRankPanel::OnReceiveItemLoad};
    clubs_.clear();
    pages_ = 0;
    own->node().SetActive(false);
    AskWith(&UIClubRankPanel::AskForAll);
  }

 private:
  // All pages that have come so far, one after the other.
  void AskForAll() {
    // Starts again at page 0 but keeps pages_, so Receive goes on asking until all pages loaded
    // before have been read anew.
    if (asking_) return;
    next_ = 0;
    RequestPage();
  }
  void RequestPage() {
    // The second argument is true for a page that has not come yet and false for one that is being
    // read again.
    if (!asking_) ClubCGMessage::CG_Club_Rank(next_, next_ == pages_, asking_.Begin());
  }

  void Receive(const Shared<GC_Club_Rank_Msg>& answer) {
    const auto& page = ItemsOf(answer->rankList);
    // Has to come before the RequestPage below, which does nothing while a request is under way.
    asking_.End();
    count_ = answer->clubCount;
    // An id of 0 means there is no own club to show, so the row is hidden.
    own->node().SetActive(answer->myClubRankInfo->id != 0);
    own->RefreshUI(*answer->myClubRankInfo);
    if (page.empty() && next_ > 0) return;  // the next scroll asks again
    for (const auto& club : page) Upsert(clubs_, club, &ClubRankInfo::rank);
    // Drops entries left over from a longer ranking: if the count falls from 41 to 40, the club
    // kept at rank 41 goes.
    std::erase_if(clubs_, [this](const auto& club) { return club->rank > count_; });
    rankGrid->SetInfoList(clubs_, rankItem, {.bResetPos = pages_ == 0});
    // With two pages loaded and page 0 just read again, next_ becomes 1, pages_ stays 2, and page
    // 1 follows. After that next_ is 2 and the chain ends.
    pages_ = std::max(pages_, ++next_);
    if (next_ < pages_) RequestPage();
  }

  // The index counts from 0. With 20 clubs loaded out of 50, showing item 19 asks for more; with
  // all 50 loaded nothing is asked.
  void OnReceiveItemLoad(int index) {
    if (index + 1 == std::ssize(clubs_) && std::ssize(clubs_) < count_) RequestPage();
  }

  Field<UISuperGrid> rankGrid{"rankGrid"};
  Field<ClubRankItem> rankItem{"rankItem"};
  Field<ClubRankItem> own{"ownClub"};
  std::vector<Shared<ClubRankInfo>> clubs_;
  UnderWay asking_;
  int32_t pages_ = 0;  // that have come
  int32_t next_ = 0;   // the page to ask for, from 0
  int32_t count_ = 0;  // of all clubs
};

const ComponentClass<ClubRankItem> kRankingItemClass;
const PanelClass<UIClubRankPanel> kRankPanel(panels::ClubRankPanel);
const PanelSample kRankSample(panels::ClubRankPanel, {.player = "member"});

}  // namespace
}  // namespace game::club
