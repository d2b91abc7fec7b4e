/*
 * Lets a beginner pick the group of heroes to be favoured, and like line-ups that others
 * recommend. OnOpen watches two kinds of data and asks the server for both; ShowGroups and
 * ShowLineUps then redraw from NewbieUpControl. A tap on a group changes marked_ alone, and
 * OnClickSave sends it if it differs from saved_, the last choice known from the data. The end of
 * the code registers the cells, the panel and the event's entry in the city.
 */
#include "data/items/rewards.h"
#include "data/login_timers.h"
#include "data/mirror.h"
#include "data/recruit/newbie_up.h"
#include "data_types/NewbieUpInit.h"
#include "data_types/NewbieUpUpdate.h"
#include "engine/draw/text_direction.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "features/activities/public/activity_view.h"
#include "features/city/public/timed_event.h"
#include "features/guide/public/mount_point.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/NBOnTrackPanel.h"
#include "protocol/newbierecruitup.h"
#include "shell/ask.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/recruit.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_grid.h"
#include "widgets/lists/collapsible_list.h"
#include "widgets/stage/stand_figure.h"

namespace game::recruit {
namespace {

using Newbie = NewbieUpControl;
using LineUps = std::vector<Shared<NewbieUpRecommendHeroGroupData>>;

// Guards the actions of the player, since the event may end while the panel is open.
bool IsOpenOrToast() {
  const bool open = Newbie::CheckNewbieUpIsOpen();
  if (!open) Toast("airShip62");  // it is over
  return open;
}

// One or two heroes who can be favoured.
class NewbieUpSelectHeroItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto group = Data<NewbieUpHeroGroupData>();
    title->SetText(TextOf(group->groupTemplate->langID));
    Rewards shown;
    for (const auto& hero : group->GetItemInfoList()) shown.emplace_back(EItemType::Hero, hero->itemId, 1);
    heroes->ShowAwards(shown.ToRewardData());
    // In the order of the icons below, which begin where one begins to read.
    for (size_t i = 0; i < figures.size(); ++i) {
      // Read from the right, the figures fill from the far end: with two of them, hero 0 takes
      // figure 1 and hero 1 takes figure 0.
      UIModel& figure = *figures.at(ReadsFromRight() ? figures.size() - 1 - i : i);
      const bool stands = i < shown.size();
      // A figure without a hero is hidden together with its parent. Cells are filled again for
      // other groups, so the parent must also be shown again here.
      figure.node().Parent()->SetActive(stands);
      if (stands) StandHero(figure, shown[i].id);
    }
    // Applied on each fill, because the cell may have shown another group before.
    SetSelectedState(info->bSelectedState);
    constexpr int32_t kGuided = 1, kGuidedId = 6000003;
    // Groups of other types bind 0, so a cell that is filled again doesn't keep the guide's id.
    guide::BindUIObject(choose->node(), group->groupTemplate->groupType == kGuided ? kGuidedId : 0);
  }
  // In the endless pool each group counts as chosen, and the button to choose is hidden whatever
  // the selection.
  void SetSelectedState(bool selected) override {
    const bool endless = Newbie::IsInfinityPool();
    chosen->SetActive(selected || endless);
    choose->node().SetActive(!selected && !endless);
  }
  // Passes the press on as a click of the cell, which the panel receives in OnGroup.
  void OnClickSelect() { OnClick(); }

 private:
  Field<UILabel> title{"title"};
  Field<AwardGridCtrl> heroes{"heroes"};
  Field<std::vector<Ref<UIModel>>> figures{"figures"};
  Field<UIButton3> choose{"choose"};
  Field<Node> chosen{"chosen"};
};

// A line-up that others recommend, with its likes.
class NewbieUpRecommendHeroItem : public UICollapsibleListItemCtrlBase {
 public:
  void SetData(int index, const CellData& lineUps) override {
    const auto lineUp = lineUps.As<LineUps>()->at(static_cast<size_t>(index));
    id_ = lineUp->GetGroupID();
    titleLabel->SetText(lineUp->GetTitle());
    about->SetText(lineUp->GetDescription());
    heroes->ShowAwards(lineUp->GetRewardList().ToRewardData());
    likes->SetText(Join(lineUp->GetTotalPraiseNum()));
    // The thumb is grey until the player likes the line-up.
    thumb->SetGray(!lineUp->DoILikeIt());
  }
  void OnClickPraise() {
    if (!IsOpenOrToast()) return;
    // Looks the line-up up again by id, so the request turns round the present like and not the
    // one last drawn. A liked line-up sends 0, and one that isn't liked or isn't found sends 1.
    const auto lineUp = Newbie::GetRecommendHeroGroupData(id_);
    NewbierecruitupCGMessage::CG_NewbieRecruit_Up_Agree(lineUp && lineUp->DoILikeIt() ? 0 : 1, id_, true);
  }

 private:
  Field<UILabel> titleLabel{"titleLabel"}, about{"about"}, likes{"likes"};
  Field<AwardGridCtrl> heroes{"heroes"};
  Field<UISprite> thumb{"thumb"};
  int32_t id_ = 0;
};

// The heroes that a beginner wants to be favoured, and line-ups to learn from.
class NewbieUpSelectHeroPanel : public PanelOf<panels::NBOnTrackPanel> {
 public:
  void OnOpen() override {
    saved_ = marked_ = 0;
    has_asked_ = false;
    // Starts from an empty list and a count of 0, so the first line-ups to arrive count as new in
    // ShowLineUps.
    listCtrl->Set(lineUps_ = 0, CellData(LineUps()));
    groups->SetItemCallbackAction({this, &NewbieUpSelectHeroPanel::OnGroup});
    Watch(EmDataType::NewbieUpInit, &NewbieUpSelectHeroPanel::ShowGroups);
    Watch(EmDataType::NewbieUpUpdate, &NewbieUpSelectHeroPanel::ShowLineUps);
    AskWith(&NewbieUpSelectHeroPanel::AskForAll);
  }

  void CloseClick() override {
    // Closes at once if nothing is unsaved, if the question was already put, or if the event is
    // over and saving is no longer possible.
    if (marked_ == saved_ || has_asked_ || !Newbie::CheckNewbieUpIsOpen()) return ClosePanel();
    // Set before asking, so the question comes once per opening. If the player declines, the panel
    // stays open and the next press closes it.
    has_asked_ = true;
    AskToSave();
  }
  void OnClickSave() {
    if (!IsOpenOrToast()) return;
    if (marked_ != saved_) NewbierecruitupCGMessage::CG_NewbieRecruit_Up_Select(marked_, true);
    ClosePanel();
  }

 private:
  // Agreeing takes the same way as the save button, with its check that the event still runs.
  KXTask<> AskToSave() {
    const auto asking = Ask(TextOf("Newbie_Unsaved"));
    const bool agreed = co_await asking;
    if (agreed) OnClickSave();
  }

  void AskForAll() {
    NewbierecruitupCGMessage::CG_Show_NewbieRecruit_Up_Info(true);
    NewbierecruitupCGMessage::CG_NewbieRecruit_Up_Agree_Info(true);
  }

  // A choice that isn't saved yet stays.
  void ShowGroups() {
    const auto& all = Newbie::GetAllSelectHeroList();
    const auto current = Newbie::GetCurrentSelectHero();
    // Takes the new saved choice but keeps the old one for the comparison. If 3 was saved and 5 is
    // marked, an update that still says 3 leaves 5 marked. If 3 was saved and marked, an update to
    // 4 marks 4. After opening both are 0, so the first data sets both.
    const int32_t before = std::exchange(saved_, current ? current->GetID() : 0);
    if (marked_ == before) marked_ = saved_;
    groups->SetInfoList(all, group);
    // The grid selects by position, not by id. A marked_ of 0 or of a group no longer listed
    // normally finds nothing, and then no cell is selected here.
    const auto chosen = std::ranges::find(all, marked_, [](const auto& each) { return each->GetID(); });
    if (chosen != all.end())
      groups->SelectItem(static_cast<int>(chosen - all.begin()), {.reposition = false});
    tip->SetText(TextOf(Newbie::IsInfinityPool() ? "nbOnTrack_27" : "nbOnTrack_25"));
    if (Newbie::CheckNewbieUpIsOpen()) {
      // Started again with each update, so that it follows the latest countdown. The callback is
      // tied to the panel's scope because it uses the panel.
      StartLoginTimer("NewbieUpEnds", Deadline::In(Newbie::GetCountdown()),
                      Callback<>(&Scope(), [this] { activities::LeaveEnded(*this); }));
    }
  }
  void OnGroup(UISuperGridItemCtrl& cell) {
    // In the endless pool there is nothing to choose, so a tap does nothing, not even a toast.
    if (Newbie::IsInfinityPool() || !IsOpenOrToast()) return;
    // This choice stays on the client until OnClickSave sends it.
    marked_ = cell.Data<NewbieUpHeroGroupData>()->GetID();
    groups->SelectItem(cell.nDataIndex, {.reposition = false});
  }

  // New likes leave open what the player has opened.
  void ShowLineUps() {
    const LineUps& all = Newbie::GetAllRecommendHeroList();
    const auto count = static_cast<int>(all.size());
    // Only the number of line-ups is compared. Going from 0 to 5 resets what is opened; an update
    // with 5 again, such as after a like, keeps it.
    const bool is_new = std::exchange(lineUps_, count) != count;
    listCtrl->Set(count, CellData(all), is_new ? 0 : CollapsibleList::kKeepStates);
  }

  Field<UISuperGrid> groups{"groups"};
  Field<NewbieUpSelectHeroItem> group{"group"};
  Field<UICollapsibleListCtrl> listCtrl{"listCtrl"};
  Field<UILabel> tip{"tip"};
  // Ids of groups, with 0 for none. They differ exactly while a choice is unsaved.
  int32_t saved_ = 0, marked_ = 0;  // groups
  int lineUps_ = 0;
  bool has_asked_ = false;  // whether an unsaved choice shall be kept
};

const ComponentClass<NewbieUpSelectHeroItem, &NewbieUpSelectHeroItem::OnClickSelect> kGroupClass;
const ComponentClass<NewbieUpRecommendHeroItem, &NewbieUpRecommendHeroItem::OnClickPraise> kLineUpClass;
const PanelClass<NewbieUpSelectHeroPanel, &NewbieUpSelectHeroPanel::OnClickSave,
                 &NewbieUpSelectHeroPanel::CloseClick>
    kNewbiePanel(panels::NBOnTrackPanel);
const PanelSample kNewbieSample(panels::NBOnTrackPanel, {.player = "patron"});

// Takes time left and length from NewbieUpControl, so the city's entry and the panel go by the
// same source. When the event is over, the obstacle is the key of the toast used above.
constexpr city::TimedEvent kNewcomersLuckEvents[] = {
    {.function = EmFunctionID::NewbieUp,
     .left = NewbieUpControl::GetCountdown,
     .obstacle = [] { return std::string_view(NewbieUpControl::CheckNewbieUpIsOpen() ? "" : "airShip62"); },
     .about = [](std::string_view text) { return TextOf(text, NewbieUpControl::LengthInDays()); }}};
const city::TimedEvents kNewcomersLuckListed(kNewcomersLuckEvents);

}  // namespace
}  // namespace game::recruit
