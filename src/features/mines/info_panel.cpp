/*
 * Shows one mine with its owner, buffs and helpers' places and, to the owner, the requests for a
 * place. Opening it asks for the page and the details of a running activity; whenever watched data
 * comes in, Redraw swaps mine_ for the page's newer bean and fills all parts from it. The items in
 * the grids send their own requests, for the page that Mines::State() holds as current. Answered
 * applicants fade out first: ShowApplicants puts off refilling the grid and is called again by the
 * row that has gone.
 */
#include <algorithm>

#include "data/activities/activity_record.h"
#include "data/items/item_tips.h"
#include "data/items/quality.h"
#include "data/mines/extra_yield.h"
#include "data/mirror.h"
#include "data/role/debts.h"
#include "data_types/MineralInfo.h"
#include "data_types/OperationActivityShowItemDetail.h"
#include "data_types/OperationActivityShowList.h"
#include "engine/text.h"
#include "engine/ui/markup.h"
#include "engine/ui/play_sound.h"
#include "enums/modes.h"
#include "features/mines/mine_rules.h"
#include "features/profiles/public/profile.h"
#include "framework/anim/arrival.h"
#include "framework/panels/close_when_done.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/MineralApplyConfirmPanel.h"
#include "panels/MineralInfoPanel.h"
#include "protocol/activity.h"
#include "shell/ask.h"
#include "shell/format_number.h"
#include "shell/percent.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/live_values.h"
#include "widgets/parts/show_text.h"
#include "widgets/players/player_tag.h"
#include "widgets/texts/count_down_timer.h"

namespace game::mines {
namespace {

using Mines = MineralDataCenter;

// A place beside the owner's.
struct HelperPlace {
  // Each place carries the mine, because applying and kicking need its ID and a free place has no
  // helper to tell it.
  Shared<MineralBean> mine;
  Shared<MineralMaster> helper;  // null: free
};

// A helper's place in the mine, taken or free.
class MineHelperItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto place = Data<HelperPlace>();
    const MineralBean& mine = *place->mine;
    player_->node().SetActive(place->helper != nullptr);
    free_->SetActive(!place->helper);
    if (place->helper) player_->Show(PlayerLook::Of(*place->helper));
    apply_->SetActive(IsHeld(mine) && !TakesPart(mine));  // also for a taken place: its owner decides
    kick_->SetActive(place->helper && IsOwn(mine.mainMineralMaster));
    // The player's own place tells what he has gained so far; other places, free ones too, tell
    // what a helper gets here.
    earned_->SetText(IsOwn(place->helper)
                         ? TextOf("MineralCurrentReward", MUtils::FormatNumber(place->helper->receieveGold))
                         : HelperOutputText(mine));
  }
  void OnClick() override {
    const auto helper = Data<HelperPlace>()->helper;
    if (!helper) return;
    SoundClick(node(), kTapSound);
    profiles::Open(helper->roleId, OtherPlayerInfoType::Mineral);
  }
  void Request() {
    if (HasPlace()) return Toast("Mineral_HasPlace");
    if (!CheckMayApply()) return;
    // Nothing is sent yet; the next panel gets the mine's ID and goes on from there.
    Open(panels::MineralApplyConfirmPanel, Data<HelperPlace>()->mine->ID);
  }
  void Kick() {
    if (CheckNoDebt(kMines)) StartRoutine(AskAndKick(*Data<HelperPlace>()));
  }

 private:
  // The place is copied into the coroutine, so the item may be given another one while the
  // question is open. There is a helper to name, because SetInfo shows the button only on a taken
  // place.
  static Routine AskAndKick(HelperPlace place) {
    const auto asking = Ask(TextOf("Mineral_Kickout", EscapeMarkup(place.helper->roleName)));
    const bool agreed = co_await asking;
    if (agreed) Mines::Kick(Mines::State().curPage, place.mine->ID, place.helper->roleId);
  }

  Field<PlayerTag> player_{"player"};
  Field<UILabel> earned_{"earned"};
  Field<Node> free_{"free"}, apply_{"apply"}, kick_{"kick"};
};

// Somebody who asks the owner for a place.
class MineralRequestItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    player_->Show(PlayerLook::Of(*Data<MineralApplyBean>()));
    word_->SetText(EscapeMarkup(Data<MineralApplyBean>()->word));
  }
  // The row isn't removed here. It leaves once the list of applicants comes without this role.
  void Accept() { Mines::Accept(Mines::State().curPage, Data<MineralApplyBean>()->roleId); }
  void Refuse() { Mines::Refuse(Mines::State().curPage, Data<MineralApplyBean>()->roleId); }
  // Whoever has been answered fades away. Returns whether this one does.
  bool LeaveUnlessIn(const List<Shared<MineralApplyBean>>& waiting, Callback<> gone) {
    const auto arrival = node().GetComponent<UIArrival>();
    // A row that already fades still counts as leaving, but isn't started again, so its callback
    // stays the one it was given first.
    if (arrival->IsLeaving()) return true;
    if (std::ranges::any_of(waiting, [id = Data<MineralApplyBean>()->roleId](const auto& each) {
          return each->roleId == id;
        }))
      return false;
    arrival->Leave(std::move(gone));
    return true;
  }

 private:
  Field<PlayerTag> player_{"player"};
  Field<UILabel> word_{"word"};
};

// What a mine does to whoever holds it. A tap tells more.
class MineBuffItem : public Component {
 public:
  void Show(const MineralBuffTemplateVO& buff) {
    // The address is kept for a later tap, not a copy, so the row has to outlive this item.
    buff_ = &buff;
    node().SetActive(true);
    icon_->SetSprite(buff.buffIcon);
    name_->SetText(Title());
  }
  void OnClickBuffIcon() { MUtils::ShowTextTip(Title(), TextOf(buff_->buffDes), &node()); }

 private:
  // Its value, if it has one, is in hundredths of a percent.
  std::string Title() const {
    // A value of 1500 reads as 15 percent; a text that is no number counts as 0.
    return TextOf(buff_->buffName, PercentText(ParseNumber<int32_t>(buff_->buffValueEffect).value_or(0)));
  }

  Ptr<const MineralBuffTemplateVO> buff_;
  Field<UISprite> icon_{"icon"};
  Field<UILabel> name_{"buffName"};
};

// A mine with its owner, his helpers and, for him, who wants to become one.
class MineralInfoPanel : public PanelOf<panels::MineralInfoPanel> {
 public:
  void OnOpen(Shared<MineralBean> mine) override {
    mine_ = mine;
    tabs_->SelectTab(0);
    // The two activity types are watched because the extra yield depends on them, not on the mine.
    Watch({EmDataType::MineralInfo, EmDataType::OperationActivityShowItemDetail,
           EmDataType::OperationActivityShowList},
          &MineralInfoPanel::Redraw);
    AskWith(&MineralInfoPanel::Ask);
  }

  void Grab() { mines::Rob(mine_); }
  KXTask<> Seize() {
    const auto seizing = mines::Seize(mine_, Mines::State().curPage, CloseWhenDone(*this));
    co_await seizing;
  }
  void OnHeadIconClick() {
    if (!CheckNoDebt(kMines)) return;
    // A tap on the player's own head leads to his defence, on another's to that player's profile.
    // The head is shown only while the mine is held, so there is an owner to read.
    if (IsOwn(mine_->mainMineralMaster)) return SetDefence();
    profiles::Open(mine_->mainMineralMaster->roleId, OtherPlayerInfoType::Mineral);
  }

 private:
  void Ask() {
    AskForPage();
    if (const auto activity = RichMines())
      ActivityCGMessage::CG_Show_ActivityDetail(activity->activityListData->activityId, false);
  }

  void Redraw() {
    if (const auto newer = Mines::FindBean(mine_->ID)) mine_ = newer;  // the page may have been turned since
    const auto kind = KindOf(*mine_);
    if (!kind) return;
    title_->SetText(TextOf(kind->mineralName));
    picture_->SetImage(kind->mineralIcon);
    output_->SetText(OutputText(*mine_));
    const std::optional<int32_t> extra = ExtraMineYield();
    part::ShowText(doubled_, {extra ? TextOf("DoubleGoldEvent_InfoIcondes", PercentText(*extra)) : ""});
    // Counts only buffs that have a row, so that an unknown id leaves no gap. With three ids of
    // which one is unknown, two copies are filled and HideFrom(2) hides what an earlier redraw
    // left over.
    size_t shown = 0;
    for (const int32_t id : kind->buffArray) {
      if (const auto buff = MineralBuffTemplateVODataCenter::GetTemplateVO(id, true))
        buffs_.At(shown++, buff_).Show(*buff);
    }
    buffs_.HideFrom(shown);
    const auto protection = FindBuff(*mine_, MineralBuffType::MBT_Protect);
    // An empty Deadline stands for no time at all, and ShowTime then hides the timer with the node
    // around it.
    ShowTime(*leaves_, IsHeld(*mine_) ? mine_->getOutTime : Deadline());
    ShowTime(*protected_, protection ? protection->endTime : Deadline());
    ShowOwner(kind->mineralType, protection != nullptr);
    ShowHelpers(kind->accessoryMineralCount);
    ShowApplicants();
  }

  // Once those who were answered are gone, the others close up.
  void ShowApplicants() {
    const auto applicants = Mines::State().mineralApplyBean;
    bool leaves = false;
    for (auto* row : applicants_->node().GetComponentsInChildren<MineralRequestItemCtrl>())
      leaves |= row->LeaveUnlessIn(ItemsOf(applicants), {this, &MineralInfoPanel::ShowApplicants});
    // Refilling the grid now would give fading rows to other applicants. The callback of a leaving
    // row brings control back here.
    if (leaves) return;
    const bool asked = IsOwn(mine_->mainMineralMaster) && !ItemsOf(applicants).empty();
    applicants_tab_->SetActive(asked);
    // The tab may vanish while it is open, for example after the last request was answered, so the
    // first one is selected again.
    if (!asked && tabs_->curSelect() != 0) tabs_->SelectTab(0);
    applicants_->SetInfoList(applicants, applicant_);
  }

  static void ShowTime(UICountDownTimer& timer, Deadline end) {
    timer.node().Parent()->SetActive(!end.Passed());
    timer.AskAtEnd(end, {});
  }

  void ShowOwner(int32_t type, bool is_protected) {
    const auto& owner = mine_->mainMineralMaster;
    const bool held = IsHeld(*mine_), own = IsOwn(owner), others = held && !TakesPart(*mine_);
    owner_->node().SetActive(held);
    nobody_->SetActive(!held);
    if (held) owner_->Show(PlayerLook::Of(*owner));
    // A special mine can't be robbed, nor seized from its owner; it can be seized only while it is
    // free.
    rob_->node().SetActive(others && type != kSpecialMine);
    rob_->SetIsEnabled(mine_->lootGold > 0);
    seize_->node().SetActive(!held || (others && type != kSpecialMine));
    // Protection bars seizing a held mine, but not robbing it, which depends only on there being
    // loot.
    seize_->SetIsEnabled(!held || !is_protected);
    const int64_t ore = own ? owner->receieveGold : mine_->lootGold;
    ore_->node().SetActive(held);
    // One label serves as countdown and as plain text, so a countdown from an earlier redraw is
    // stopped before either is chosen.
    ore_->SetCounting(false);
    // With nothing to show yet, the time until there is something is counted down instead of
    // telling 0.
    if (ore < 1 && !mine_->beLootTime.Passed()) {
      ore_->ShowAs("Mineral_NextOre");
      ore_->AskAtEnd(mine_->beLootTime, {});
    } else {
      ore_->SetText(TextOf(own ? "MineralCurrentReward" : "MineralGrabCount", MUtils::FormatNumber(ore)));
    }
  }

  void ShowHelpers(int32_t count) {
    const auto& helpers = ItemsOf(mine_->subMineralMasterList);
    std::vector<HelperPlace> places;
    // The number of places comes from the table, not from the list, and a negative one counts as
    // 0. With three places and a list of one helper and one entry with role 0, the result is that
    // helper and two free places.
    for (size_t i = 0; i < static_cast<size_t>(std::max(count, 0)); ++i) {
      places.push_back({mine_, i < helpers.size() && helpers[i]->roleId != 0 ? helpers[i] : nullptr});
    }
    helpers_->SetInfoList(places, helper_);
  }

  Shared<MineralBean> mine_;
  Field<UILabel> title_{"title"}, output_{"output"}, doubled_{"doubled"};
  Field<UIImageCtrl> picture_{"minePicture"};
  Field<UISuperGrid> helpers_{"helpers"}, applicants_{"applicants"};
  // The pattern from which buffs_ makes its copies, as helper_ and applicant_ are for their grids.
  Field<MineBuffItem> buff_{"buff"};
  Copies<MineBuffItem> buffs_;
  Field<MineHelperItem> helper_{"helper"};
  Field<MineralRequestItemCtrl> applicant_{"applicant"};
  Field<UICountDownTimer> leaves_{"leaves"}, protected_{"protectedFor"}, ore_{"ore"};
  Field<PlayerTag> owner_{"owner"};
  Field<Node> nobody_{"nobody"}, applicants_tab_{"applicantsTab"};
  Field<UIButton3> rob_{"rob"}, seize_{"seize"};
  Field<UITabCtrl> tabs_{"tabs"};
};

const ComponentClass<MineHelperItem, &MineHelperItem::Request, &MineHelperItem::Kick> kHelperClass;
const ComponentClass<MineralRequestItemCtrl, &MineralRequestItemCtrl::Accept, &MineralRequestItemCtrl::Refuse>
    kApplicantClass;
const ComponentClass<MineBuffItem, &MineBuffItem::OnClickBuffIcon> kBuffClass;
const PanelClass<MineralInfoPanel, &MineralInfoPanel::Grab, &MineralInfoPanel::Seize,
                 &MineralInfoPanel::OnHeadIconClick>
    kInfoPanel(panels::MineralInfoPanel);
// The first mine can be picked only once the map's data is there, so the refresh goes first and
// the arguments are a function that is run later.
const PanelSample kInfoSample(
    panels::MineralInfoPanel,
    {.player = "veteran",
     .before = [] { Mines::Refresh(0); },
     .args = [] { return Args{FirstOf(ItemsOf(Mines::State().mapData->MineralList))}; }});

}  // namespace
}  // namespace game::mines
