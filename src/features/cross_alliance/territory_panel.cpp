/*
 * Shows one territory of the war: who holds it, and its forts as marks on a picture, dealt to
 * pages. Opening the panel asks for the forts; the answer reaches the shared store, and its event
 * runs Redraw, which deals the forts to pages, finds the page of the chosen fort and hands over to
 * ShowPage. Turning a page by hand goes straight to ShowPage. The panel keeps the page sizes and
 * the current page itself but reads the forts from the store, so the pages must be dealt anew when
 * that list changes.
 */
#include <numeric>

#include "core/numbers.h"
#include "data/items/quality.h"
#include "data/lists.h"
#include "data/login_timers.h"
#include "data/under_way.h"
#include "data_types/CrossAllianceMainPanelUpdate.h"
#include "data_types/CrossAllianceStrongholdUpdata.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/palette.h"
#include "engine/ui/label.h"
#include "engine/ui/markup.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/sprite.h"
#include "features/cross_alliance/war_actions.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UICrossAllianceFortInfoPopupPanel.h"
#include "panels/UICrossAlliancePointPanel.h"
#include "panels/UICrossAlliancePointPopupPanel.h"
#include "shell/notices.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/cross_alliance.h"
#include "widgets/buttons/pager.h"
#include "widgets/effects/effect_status.h"
#include "widgets/effects/named_effect.h"
#include "widgets/live_values.h"
#include "widgets/parts/show_text.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/pictures/texture_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::cross_alliance {
namespace {

using PageRow = crossAllianceCityNumTemplateVO;

// Stages of a territory: no club holds it, or one holds all its forts.
constexpr int32_t kFreeStage = 0, kExclusiveStage = 2;
constexpr std::string_view kHeldInPart = "UICrossAlliancePointPopupPanel_SpecialEffects_Icon01",
                           kHeldWhole = "UICrossAlliancePointPopupPanel_SpecialEffects_Icon02";

// A fort on its place.
class FortMark : public Component {
 public:
  // Fills the mark from one fort and keeps the fort for Glitter, OnClick and OnCollect, which
  // dereference it, so Show has to come before them. Marks serve several pages in turn, so each
  // part is switched off as well as on.
  void Show(const Shared<CrossMineFortData>& fort) {
    fort_ = fort;
    const FortOwner owner = OwnerOf(*fort);
    node().SetActive(true);
    // Three conditions must hold together. With resourcesNum at 100, a pebbleNum of 100 shows
    // nothing yet and 101 does.
    supplies_->SetActive(owner == FortOwner::Player && fort->pebbleNum > War::Constants().resourcesNum &&
                         War::IsCanbeCharged(fort->lastFetchTime));
    shield_->SetActive(HasShield(*fort));
    own_->SetActive(War::HoldsFort(fort->manorId, fort->fortId));
    // Without a table row the mark keeps the picture, level and scale it had.
    if (const auto row = War::GetStronghoDataById(fort->manorId, fort->fortId)) {
      picture_->SetImage(row->model);
      level_->SetText(TextOf("crossAlliance171", row->Level));
      node().SetScale({row->Zoom, row->Zoom, 1});
    }
    ShowMorale(*morale_, *caption_, fort->morale);
    morale_->node().SetActive(owner != FortOwner::Nobody);
    const Color ink = owner == FortOwner::Enemy    ? palette::kLack
                      : owner == FortOwner::Nobody ? palette::kQuiet
                                                   : palette::kGain;
    // The role name is escaped because it is set inside colour markup, where markup characters in
    // it would otherwise take effect.
    holder_->SetText(MUtils::Colored(
        ink, owner == FortOwner::Nobody ? TextOf("Alliance_Free") : EscapeMarkup(fort->roleName)));
    part::ShowText(
        club_,
        {owner == FortOwner::Nobody ? "" : ClubTag(fort->clubAbbreviation, fort->clubName, fort->serverId)});
  }
  void Glitter() {
    const auto row = War::GetStronghoDataById(fort_->manorId, fort_->fortId);
    if (row && !row->Effect.empty()) SetEffectStatus(true, row->Effect, nullptr, picture_->node());
  }

  void OnClick() {
    if (War::CheckMayAct()) Open(panels::UICrossAllianceFortInfoPopupPanel, fort_);
  }
  void OnCollect() {
    // The fort becomes the chosen one before the request goes out, so a Redraw that follows finds
    // it in TurnToChosen and stays on its page.
    War::ChooseFort(fort_->manorId, fort_->fortId);
    Collect(*fort_);
  }

 private:
  Shared<CrossMineFortData> fort_;
  Field<UIImageCtrl> picture_{"fortPicture"};
  Field<Node> supplies_{"supplies"}, shield_{"shield"}, own_{"own"};
  Field<UIProgressBar> morale_{"progress"};
  Field<UILabel> caption_{"caption"}, level_{"level"}, holder_{"holder"}, club_{"fortClub"};
};

// A territory with its forts, page by page.
class UICrossAllianceTerritoryInfoPanel : public PanelOf<panels::UICrossAlliancePointPanel> {
 public:
  void OnOpen(Shared<TerritorData> territory, int32_t opens) override {
    territory_ = territory;
    opens_ = FortOpens{opens};
    // kNone in both marks a fresh opening: TurnToChosen then looks for a fort instead of keeping
    // the page of the territory shown before.
    page_ = selected_ = kNone;
    pager_->onTurn = {this, &UICrossAllianceTerritoryInfoPanel::ShowPage};
    Watch(EmDataType::CrossAllianceStrongholdUpdata, &UICrossAllianceTerritoryInfoPanel::Redraw);
    Watch(EmDataType::CrossAllianceMainPanelUpdate, &UICrossAllianceTerritoryInfoPanel::ShowHolder);
    Listen(EmDataType::CrossAllianceStrongholdUpdata, &UICrossAllianceTerritoryInfoPanel::OpenChosen);
    // Dropping an earlier repeating call keeps a second opening from adding another one beside it.
    CancelCall(&UICrossAllianceTerritoryInfoPanel::Glitter);
    CallLater(&UICrossAllianceTerritoryInfoPanel::Glitter, kBetweenEffects, kBetweenEffects);
    // Once: the pause until the player may ask again begins with each answer.
    CrossmineCGMessage::CG_Show_CrossMine_Manor(Id(), kWholeTerritory, {}, true, asking_.Begin());
  }

  void OnRefresh() {
    if (asking_.Has() || !Rested().Passed()) return Toast("crossAlliance128");
    std::vector<int32_t> ids;
    // Asks for the shown page alone. As long as no page with forts has been shown, page_ is kNone,
    // the list stays empty and the whole territory is asked for.
    for (const auto& fort : FortsOf(page_)) ids.push_back(fort->fortId);
    CrossmineCGMessage::CG_Show_CrossMine_Manor(Id(), ids.empty() ? kWholeTerritory : kOnePage, ids, true,
                                                asking_.Begin());
  }
  void OnAbout() { Open(panels::UICrossAlliancePointPopupPanel, Id()); }
  void OnStatus() {
    // Stages share their numbers with the first tips: 0 is Free, 1 Occupied, 2 Exclusive. The
    // check matters because a stage of 3 would otherwise open the unrelated Strength tip.
    const int32_t stage = territory_->serverData->manorStage;
    if (stage >= 0 && stage <= static_cast<int32_t>(Tip::Exclusive)) ShowTip(Tip{stage}, status_->node());
  }

 private:
  static constexpr int32_t kNone = -1;
  static constexpr double kBetweenEffects = 2;

  int32_t Id() const { return territory_->tempDatas->id; }
  static Deadline Rested() {
    // The pause counts from the store's last refresh, whichever territory that was for. The
    // earlier of the two times caps the wait at one pause: if lastRefreshTime lies 20 ahead of the
    // local clock and the pause is 10, the first gives 30 and the second 10, so 10 is waited.
    const auto& last = War::State().allStrongholdData;
    const int64_t pause = War::Constants().refreshTime;
    return last ? std::min(Deadline::At(last->lastRefreshTime + pause), Deadline::In(pause)) : Deadline();
  }
  // Until its own answer is there, the store has the forts of another territory.
  const War::Forts& Forts() const {
    // Static because a reference to it is returned and has to stay valid after the call.
    static const War::Forts kNothing;
    const auto& last = War::State().allStrongholdData;
    return last && last->manorId == Id() ? War::State().strongholdListData : kNothing;
  }
  std::span<const Shared<CrossMineFortData>> FortsOf(int32_t page) const {
    if (page < 0 || page >= std::ssize(pages_)) return {};
    // The sizes of the pages before add up to the offset: with pages_ {4, 3, 2}, page 2 starts at
    // 4 + 3 = 7 and covers forts 7 and 8. The sizes must have been dealt from this same list, and
    // the result is a view into it, not a copy.
    const auto first = std::accumulate(pages_.begin(), pages_.begin() + page, size_t{0});
    return std::span(Forts()).subspan(first, pages_[static_cast<size_t>(page)]);
  }

  void ShowHolder() {
    const CrossMineManorData& manor = *territory_->serverData;
    title_->SetText(TextOf(territory_->tempDatas->cityName));
    club_->SetText(manor.manorStage == kFreeStage
                       ? TextOf("Alliance_Free")
                       : EscapeMarkup(War::GetClubAbbreviation(manor.clubAbbreviation, manor.clubName)));
    status_->SetSprite(manor.manorStage == kExclusiveStage ? "marks/crown" : "marks/flag");
    // Together with the sprite this gives three looks: a grey flag when free, a coloured flag when
    // held in part, a crown when held whole.
    status_->SetGray(manor.manorStage == kFreeStage);
    KeepPlaying(*status_glow_, manor.manorStage == kFreeStage        ? ""
                               : manor.manorStage == kExclusiveStage ? kHeldWhole
                                                                     : kHeldInPart);
  }

  // The order matters: the rows give the capacities, these give pages_, TurnToChosen needs pages_
  // to find a page, and ShowPage needs both.
  void Redraw() {
    rows_.clear();
    for (const int32_t id : territory_->tempDatas->cityScene) {
      if (const auto row = DataCenter<PageRow>::GetTemplateVO(id, true)) rows_.push_back(row);
    }
    std::vector<int32_t> capacities;
    for (const auto& row : rows_) capacities.push_back(row->cityNumber);
    pages_ = DealToPages(Forts().size(), capacities);
    std::vector<int64_t> keys(pages_.size());
    std::iota(keys.begin(), keys.end(), 0);
    // While there are no pages, page_ stays kNone, so the first answer with forts still counts as
    // a fresh opening.
    if (!pages_.empty()) TurnToChosen();
    pager_->Show(keys, page_);
    // Brings page_ back into range: kNone becomes 0, and 3 becomes 1 when two pages are left.
    // Counting at least one page keeps the upper bound from falling below 0, which clamp does not
    // allow.
    ShowPage(std::clamp(page_, 0, static_cast<int32_t>(std::max<size_t>(pages_.size(), 1)) - 1));
    ShowRest();
    ShowCollected();
    // Looks again five minutes (kNewsPause) after this drawing. The callback is given the panel's
    // Scope() because it captures this.
    AskAtEnd("AllianceLand", Deadline::In(kNewsPause), Callback<>(&Scope(), [this] {
               AskForWar();
               CrossmineCGMessage::CG_Show_CrossMine_Manor(Id(), kWholeTerritory, {}, false);
             }));
  }

  // Only another choice turns the page: news come while the player looks around.
  void TurnToChosen() {
    const bool has_just_opened = page_ == kNone;
    int32_t chosen = War::State().curCrossMineFortId;
    if (chosen == kNone) chosen = has_just_opened ? War::FindFortIdFromTerr(Id()) : selected_;
    // The exchange stores the new choice and returns the former one. With selected_ at 5, choosing
    // 5 again leaves the page alone, while 8 turns it.
    const bool is_new = std::exchange(selected_, chosen) != chosen;
    if (!has_just_opened && !is_new) return;
    const int32_t fort = IndexWhere(Forts(), [=](const auto& one) { return one->fortId == chosen; });
    // A fort that is not in the list counts as the first one.
    page_ = static_cast<int32_t>(PageOf(static_cast<size_t>(std::max(fort, 0)), pages_));
  }

  void ShowPage(int32_t page) {
    const auto forts = FortsOf(page);
    // An empty page is drawn but not remembered, so page_ stays kNone until there are forts to
    // show.
    if (!forts.empty()) page_ = page;
    if (const auto row = EntryAt(rows_, page)) {
      land_->SetTexture(row->imageId);
      for (size_t i = 0; i < forts.size(); ++i) {
        FortMark& mark = marks_.At(i, mark_);
        mark.Show(forts[i]);
        // A fort beyond the places listed in the row leaves its mark where it was.
        if (i < row->cityX.size() && i < row->cityY.size())
          mark.node().SetPosition(PointAt(row->cityX[i], row->cityY[i]));
      }
    }
    marks_.HideFrom(forts.size());
    place_->SetText(pages_.empty() ? "" : Join(page + 1, "/", pages_.size()));
  }

  void ShowRest() {
    rest_->SetShowTimeFunc([](int64_t left, UILabel& label) {
      // Rounds up, so 1500 left shows 2 and a single one left still shows 1; 0 appears when
      // nothing is left.
      label.SetText(Join(TextOf("crossAlliance127"), " (", (left + 999) / 1000, ")"));
    });
    if (Rested().Passed()) return ShowRested();
    rest_->StartCountDown(Rested());
  }
  void ShowRested() {
    rest_->SetCounting(false);
    rest_->SetText(TextOf("crossAlliance127"));
  }

  // The fort for which the player has come.
  void OpenChosen() {
    if (Forts().empty()) return;
    // Taking the wish out makes it work once, so later news do not open the popup again. The check
    // for an empty list comes first, or news of another territory would use the wish up too early.
    const FortOpens opens = std::exchange(opens_, FortOpens::Nothing);
    const auto fort =
        FirstWhere(Forts(), [](const auto& one) { return one->fortId == War::State().curCrossMineFortId; });
    if (!fort || opens == FortOpens::Nothing) return;
    // The fort may have changed hands since the player chose it, so ownership is tested on the
    // fresh data.
    if (opens == FortOpens::Own && OwnerOf(*fort) != FortOwner::Player)
      return MUtils::ShowNoticeWithoutCancel(TextOf("crossAlliance105"));
    Open(panels::UICrossAllianceFortInfoPopupPanel, fort);
  }

  void Glitter() {
    const size_t forts = FortsOf(page_).size();
    if (forts > 0)
      marks_.At(static_cast<size_t>(MUtils::GetRandomInt(0, static_cast<int32_t>(forts))), mark_).Glitter();
  }

  Shared<TerritorData> territory_;
  std::vector<Ptr<const PageRow>> rows_;
  std::vector<size_t> pages_;  // forts on each
  // page_ is the last shown page that had forts, selected_ the fort to which the panel last
  // turned.
  int32_t page_ = kNone, selected_ = kNone;
  FortOpens opens_ = FortOpens::Nothing;
  // Covers the requests of OnOpen and OnRefresh; the timed one in Redraw runs without it and does
  // not block the button.
  UnderWay asking_;
  Field<UITextureCtrl> land_{"land"};
  Field<FortMark> mark_{"fort"};
  Copies<FortMark> marks_;
  Field<UILabel> title_{"title"}, club_{"holdingClub"}, place_{"place"};
  Field<UISprite> status_{"status"};
  Field<UIParticleEffect> status_glow_{"statusGlow"};
  Field<UICountDownTimer> rest_{"refreshCaption"};
  Field<Pager> pager_{"pager"};
};

const ComponentClass<FortMark, &FortMark::OnClick, &FortMark::OnCollect> kFortClass;
const PanelClass<UICrossAllianceTerritoryInfoPanel, &UICrossAllianceTerritoryInfoPanel::OnRefresh,
                 &UICrossAllianceTerritoryInfoPanel::OnAbout, &UICrossAllianceTerritoryInfoPanel::OnStatus>
    kTerritoryPanel(panels::UICrossAlliancePointPanel);
const PanelSample kTerritorySample(panels::UICrossAlliancePointPanel,
                                   {.player = "leader",
                                    .before = [] { AskForWar(); },
                                    .args =
                                        [] {
                                          constexpr int32_t kTerritory = 2, kNoFort = -1;
                                          // With no fort chosen, the panel has to find one itself
                                          // through FindFortIdFromTerr.
                                          War::ChooseFort(kTerritory, kNoFort);
                                          return Args{War::GetTerritoryById(kTerritory)};
                                        }});

}  // namespace
}  // namespace game::cross_alliance
