/*
 * Shows one page of mines in one area, together with the player's own mines, and asks the server
 * for that page again and again. page_ and area_ say what is shown; the tabs, the page grid, the
 * pager and the own-mine cards change them, then ShowPages redraws and Follow restarts the
 * requests. The answers are read from Raids::State(), where Redraw ignores one that belongs to
 * another page. Events about mines lead to a new request, not to a change of the data at hand.
 */
#include <algorithm>
#include <numeric>

#include "core/every.h"
#include "core/numbers.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/role/role_data_center.h"
#include "data_types/GetOneMine_Data.h"
#include "data_types/GetOnePageMineData.h"
#include "data_types/GiveUpMine.h"
#include "data_types/GrabMineSettime.h"
#include "data_types/HelpMineSuccess.h"
#include "data_types/HelperGiveUpMine.h"
#include "data_types/Mine_KickPlayer.h"
#include "data_types/OccupyMineSuccess.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/palette.h"
#include "engine/ui/label.h"
#include "engine/ui/markup.h"
#include "features/mine_raids/raid_rules.h"
#include "features/shop/public/shop.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/GrabMineDetailPanel.h"
#include "panels/GrabMinePanle.h"
#include "shell/format_number.h"
#include "shell/percent.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/pager.h"
#include "widgets/buttons/tabs.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_count.h"
#include "widgets/parts/show_text.h"
#include "widgets/parts/write.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/players/player_tag.h"

namespace game::mine_raids {
namespace {

// A mine of the page that is shown.
struct Spot {
  Ptr<const mineTemplateVO> mine;
  Shared<MineData> holder;  // null: free
};

// A mine on the map: free, or with who holds it.
class SingleMineInfo : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    constexpr int32_t kFinest = 4;
    const auto spot = Data<Spot>();
    const auto& holder = spot->holder;
    picture->SetImage(spot->mine->pictureId);
    mineName->SetText(TextOf(spot->mine->name));
    finest->SetActive(spot->mine->grade == kFinest);
    free->SetActive(!holder);
    // A free mine has no hour, so `tired` stays 0 and the weakness mark is switched off.
    const auto hour = holder ? HourOf(holder->time) : nullptr;
    const int32_t tired = hour ? hour->fatigue : 0;
    weakness->SetActive(tired > 0);
    weak->SetText(TextOf("Mineral_Tired", PercentText(tired)));
    held->SetActive(holder != nullptr);
    own->SetActive(holder && holder->uid == RoleDataCenter::Info().roleKey);
    // For a free mine the fields below keep what an earlier mine of this cell left; `held` is
    // already off.
    if (!holder) return;
    PlayerLook look = PlayerLook::Of(*holder);
    // The tag shows the power that PowerAfter gives for the holder's time, not the one in his
    // data.
    look.power = PowerAfter(holder->time, look.power);
    player->Show(look);
    output->SetText(MUtils::FormatNumber(holder->outPut));
    part::ShowCount(helpers, holder->helped, kMostHelpers);
  }
  void OnClick() override { Open(panels::GrabMineDetailPanel, Data<Spot>()->mine->ID); }

 private:
  Field<UIImageCtrl> picture{"minePicture"};
  Field<UILabel> mineName{"mineName"};
  Field<PlayerTag> player{"player"};
  Field<UILabel> output{"output"};
  Field<Node> weakness{"weakness"};
  Field<UILabel> weak{"weak"};
  Field<UILabel> helpers{"helpers"};
  Field<Node> finest{"finest"};
  Field<Node> free{"free"};
  Field<Node> held{"held"};
  Field<Node> own{"own"};
};

// The number of a page of mines.
class SinglePageInfo : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    part::Write(number, {*Data<int32_t>()});
    SetSelectedState(info->bSelectedState);
  }
  void SetSelectedState(bool selected) override { chosen->SetActive(selected); }

 private:
  Field<UILabel> number{"number"};
  Field<Node> chosen{"chosen"};
};

// The player's own mine in one area, or the one where he helps.
class MyMine : public Component {
 public:
  void Show(int32_t area) {
    constexpr int32_t kNoMine = 9022009;
    // Cleared first, so an area without an own mine doesn't keep the one from the last call. If
    // several entries match the area, the last one counts.
    mine_ = 0;
    int32_t image = kNoMine;
    std::string_view status = "GrabMine_Empty";
    const auto page = Raids::State().CurrentMineMsg;
    for (const auto& own : ItemsOf(page ? page->infoList : nullptr)) {
      const auto row = StaticDataCenter::GetMineDataByID(own->mineId);
      if (!row || row->areaid != area) continue;
      mine_ = row->ID;
      image = row->LittlePicID;
      status = own->status == 0 ? "GrabMine_Have_Assisted" : "GrabMine_Have_Exploited";
    }
    part::ShowImage(picture, image);
    areaName->SetText(EntryAt(Raids::MineAreaNameList(), area - 1));
    state->SetText(TextOf(status));
  }
  void OnMineClick() {
    const auto row = StaticDataCenter::GetMineDataByID(mine_);
    if (!row) return Toast("GrabMine_None_tips");
    // This can run Show on this same card again, through ShowPageOf and Redraw. mine_ is then
    // worked out anew from the state before the details open with it.
    onShow(*row);
    Open(panels::GrabMineDetailPanel, mine_);
  }
  std::function<void(const mineTemplateVO&)> onShow;  // turns the map to the mine

 private:
  Field<UIImageCtrl> picture{"ownPicture"};
  Field<UILabel> areaName{"areaName"};
  Field<UILabel> state{"ownState"};
  int32_t mine_ = 0;
};

// Mines for everybody, page by page. The player may have one in each area, and take those of others.
class GrabMinePanle : public PanelOf<panels::GrabMinePanle> {
 public:
  void OnOpen(int32_t page, int32_t area) override {
    // An area other than gold becomes the normal one, and a page below 1 becomes 1, so opening
    // with 0 and 0 shows page 1 of area 1.
    area_ = area == kGold ? kGold : kNormal;
    page_ = std::max(page, 1);
    areas->OnTabSelected = {this, &GrabMinePanle::OnArea};
    // area_ already has its value, so OnArea finds no change and returns; ShowPages at the end
    // draws the page.
    areas->SelectTab(area_ - 1);
    pages->SetItemCallbackAction({this, &GrabMinePanle::OnPage});
    // The pager counts places from 0, while pages count from 1: place 2 turns to page 3.
    pager->onTurn = [this](int place) { Turn(place + 1); };
    normalMine->onShow = goldMine->onShow = [this](const mineTemplateVO& mine) { ShowPageOf(mine); };
    if (Raids::TakeSuccess()) success->Play();
    Watch(EmDataType::GetOnePageMineData, &GrabMinePanle::Redraw);
    for (const DataType type :
         {EmDataType::Mine_KickPlayer, EmDataType::OccupyMineSuccess, EmDataType::HelpMineSuccess,
          EmDataType::GiveUpMine, EmDataType::HelperGiveUpMine, EmDataType::GrabMineSettime})
      Listen(type, &GrabMinePanle::Follow);
    Listen(EmDataType::GetOneMine_Data, &GrabMinePanle::Compare);
    ShowPages();
  }
  void OnResume() override { Follow(); }

  void OnShopBtnClick() { shop::Open(shop::Tab::Mines); }

 private:
  static constexpr int32_t kNormal = 1, kGold = 2;
  static constexpr double kPause = 40;  // seconds between two looks at a page

  void OnArea(int tab) {
    // Ends here when the area is already set, as it is when OnOpen or ShowPageOf selects the tab.
    // Otherwise page_ would fall back to 1 and undo the page just chosen.
    if (std::exchange(area_, tab + 1) == tab + 1) return;
    page_ = 1;
    ShowPages();
    Follow();
  }
  void ShowPageOf(const mineTemplateVO& mine) {
    if (page_ == mine.tab && area_ == mine.areaid) return;
    page_ = mine.tab;
    area_ = mine.areaid;
    areas->SelectTab(area_ - 1);
    ShowPages();
    Follow();
  }
  void OnPage(UISuperGridItemCtrl& cell) { Turn(*cell.Data<int32_t>()); }
  void Turn(int32_t page) {
    // A tap on the page already shown changes nothing and doesn't restart the requests.
    if (std::exchange(page_, page) == page) return;
    ShowPages();
    Follow();
  }
  void Follow() {
    // Stopped first, so that no second loop runs beside the new one. The request reads page_ and
    // area_ when it is sent, so it asks for the page shown then.
    StopRoutine("follow");
    StartRoutine(Every(kPause, [this] { MineCGMessage::CG_Tab_Data(page_, area_, false); }), "follow");
  }

  // Somebody else may have come to a mine or left it since.
  void Compare(const Shared<GC_Mine_Data_Msg>& mine) {
    const auto page = Raids::State().CurrentMineMsg;
    const auto known = FirstWhere(ItemsOf(page ? page->mineList : nullptr),
                                  [&](const auto& each) { return each->mineId == mine->mineId; });
    // A mine without an entry counts as uid 0, that is, free. If the list has holder 7 and the
    // answer says 0, the page is asked for again; if both say 7, nothing happens. A held mine of
    // another page also differs from 0 and costs one more request.
    if (mine->uid != (known ? known->uid : 0)) Follow();
  }

  void ShowPages() {
    std::vector<int32_t> numbers(static_cast<size_t>(StaticDataCenter::GetMinePageCount(area_)));
    // Pages are numbered from 1: a count of 3 gives 1, 2, 3, and page 2 is item 1 of the grid.
    std::iota(numbers.begin(), numbers.end(), 1);
    pages->SetInfoList(numbers, page);
    if (!numbers.empty()) pages->SelectItem(page_ - 1);
    constexpr float kPage = 68;
    constexpr size_t kMostInSight = 6;
    // The list grows with its pages up to 6 of them: 3 pages give a width of 204, while 10 pages
    // give 408.
    pageList->SetWidth(kPage * static_cast<float>(std::min(numbers.size(), kMostInSight)));
    pager->Show({numbers.begin(), numbers.end()}, page_);
    Redraw();
  }

  // Until a page's own answer is there, all of its mines look free.
  void Redraw() {
    auto answer = Raids::State().CurrentMineMsg;
    // An answer for another page is dropped, as after a turn, when the state still has the page
    // before.
    if (answer && (answer->tab != page_ || answer->areaId != area_)) answer = nullptr;
    std::vector<Spot> spots;
    for (const mineTemplateVO* row : StaticDataCenter::GetMineDataByPageAndArea(page_, area_)) {
      spots.push_back({row, FirstWhere(ItemsOf(answer ? answer->mineList : nullptr),
                                       [=](const auto& mine) { return mine->mineId == row->ID; })});
    }
    mines->SetInfoList(spots, mine);
    // The own-mine cards are filled even without an answer for this page, since they read the list
    // of own mines from the state by themselves.
    normalMine->Show(kNormal);
    goldMine->Show(kGold);
    // Until the page's answer comes, the bonus texts stay as they were.
    if (!answer) return;
    part::ShowText(
        activityBonus,
        {answer->addition > 0 ? TextOf("Raids_ActivityBonus", PercentText(answer->addition)) : ""});
    const int32_t bonus = ClubBonus(answer->clubMemberNum);
    // The club line needs a name and a bonus above 0; otherwise an empty text replaces what an
    // earlier answer left.
    const bool is_shown = !answer->clubName.empty() && bonus > 0;
    part::ShowText(clubBonus, {is_shown ? TextOf("GrabMine_ClubUpTip", EscapeMarkup(answer->clubName),
                                                 answer->clubMemberNum,
                                                 MUtils::GetPercentString(static_cast<float>(bonus)))
                                        : ""});
  }

  Field<UITabCtrl> areas{"tabs"};
  Field<UISuperGrid> pages{"pages"};
  Field<SinglePageInfo> page{"page"};
  Field<Pager> pager{"pager"};
  Field<UIWidget> pageList{"pageList"};
  Field<UISuperGrid> mines{"mines"};
  Field<SingleMineInfo> mine{"mine"};
  Field<MyMine> normalMine{"normalMine"};
  Field<MyMine> goldMine{"goldMine"};
  Field<UILabel> activityBonus{"activityBonus"};
  Field<UILabel> clubBonus{"clubBonus"};
  Field<UIParticleEffect> success{"success"};
  int32_t page_ = 1, area_ = kNormal;
};

const ComponentClass<SingleMineInfo> kMineClass;
const ComponentClass<SinglePageInfo> kPageClass;
const ComponentClass<MyMine, &MyMine::OnMineClick> kOwnClass;
const PanelClass<GrabMinePanle, &GrabMinePanle::OnShopBtnClick> kMapPanel(panels::GrabMinePanle);
const PanelSample kMapSample(panels::GrabMinePanle, {.player = "reveller"});

}  // namespace
}  // namespace game::mine_raids
