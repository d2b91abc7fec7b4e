/*
 * Runs a recruit event in which draws earn points, which count towards score boxes and a ranking.
 * The panel asks for the full detail on opening and again when a draw is reported, and keeps the
 * reply in detail_. Smaller messages about the ranking or a collected box are written into that
 * same reply, after which ShowStandings redraws from it. Because the buttons and the pager read
 * detail_ too, the content stays hidden until the first reply. The draw buttons are the shared
 * recruit control, with diamond prices for players who may not pay with items.
 */
#include "data/activities/activity_list.h"
#include "data/has_base.h"
#include "data/help.h"
#include "data/heroes/hero_card.h"
#include "data/mirror.h"
#include "data/open_panels.h"
#include "data/pvp/fight.h"
#include "data/role/role_data_center.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "data_types/LimitRecruitGetScore.h"
#include "data_types/LimitRecruitShowDetail.h"
#include "data_types/LimitRecruitUpdateRank.h"
#include "data_types/PLAYERINFO.h"
#include "data_types/RECRUIT_HERO.h"
#include "data_types/RECRUIT_SHOW.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "enums/activities.h"
#include "enums/items.h"
#include "features/activities/public/activity_view.h"
#include "features/recruit/public/recruit_controls.h"
#include "features/recruit/public/recruit_movie.h"
#include "framework/panels/inner_dialog.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/RecruitResultPanel.h"
#include "panels/UILimitRecruitPanel.h"
#include "shell/texts.h"
#include "tables/rows/charge.h"
#include "tables/rows/heroes.h"
#include "tables/rows/recruit.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/pager.h"
#include "widgets/items/price.h"
#include "widgets/items/reward_list.h"
#include "widgets/players/ranking.h"
#include "widgets/stage/hero_theatre.h"
#include "widgets/texts/count_down_timer.h"

namespace game::hero_events {
namespace {

// The draws of the event. Only some VIP levels may pay for them with items, unless the event lets everybody.
class UILimitRecruitItemCtrl : public recruit::UIRecruitItemCtrl {
 public:
  // The diamond prices are set after the base class has done its work, so that they are what
  // remains on the buttons.
  void SetData() override {
    UIRecruitItemCtrl::SetData();
    // A missing privilege row counts as no privilege, which leads to the diamond prices unless the
    // event is open to all.
    const auto privilege = RoleDataCenter::GetVipPrivilegeTemplateVo();
    if (RecruitDataCenter::State().vipRecruitsOpenToAll || (privilege && privilege->pubRecruitItem == 1))
      return;
    ShowGems(*onceConsumeItem, recruitOnceID);
    ShowGems(*tenTimesConsumeItem, recruitTenTimesID);
  }

 private:
  // Puts the diamond price of a pool on one button. The number of the recruit type is the key of
  // the row, and without a row the button keeps the price it has.
  static void ShowGems(PriceCtrl& price, recruit::EmRecruitType pool) {
    const auto row = PubFreeTemplateVODataCenter::GetTemplateVO(static_cast<int32_t>(pool), true);
    if (row) price.Show({EItemType::Diamond, 0, row->useDiamond});
  }
};

// Heroes who are in town for some days. Whoever draws from their pool gains points, for boxes and for places.
class UILimitRecruitPanel : public PanelOf<panels::UILimitRecruitPanel, recruit::RecruitHost> {
 public:
  void OnOpen() override {
    if (activities::LeaveIfOver(*this, ActivityType::LIMIT_RECRUIT)) return;
    HideMovie();
    pager->onTurn = {this, &UILimitRecruitPanel::SelectHero};
    // Hidden until ShowDetail runs; on a first opening detail_ is still null here.
    content->SetActive(false);
    prizeDialog->Show(false);
    Listen(EmDataType::LimitRecruitShowDetail, &UILimitRecruitPanel::ShowDetail);
    Listen(EmDataType::LimitRecruitUpdateRank, &UILimitRecruitPanel::UpdateRank);
    Listen(EmDataType::LimitRecruitGetScore, &UILimitRecruitPanel::NoteRewardTaken);
    // Items, player data and the state of the pools can change what the buttons should show. The
    // buttons are redrawn from local data, without a new request.
    Watch({EmDataType::RECRUIT_SHOW, EmDataType::ITEM_IN_SLOT, EmDataType::PLAYERINFO},
          &UILimitRecruitPanel::RecruitShow);
    // A draw changes points and perhaps places, so the whole detail is fetched again instead of
    // being worked out here.
    Listen(EmDataType::RECRUIT_HERO, &UILimitRecruitPanel::AskForDetail);
    AskWith(&UILimitRecruitPanel::AskForDetail);
  }

  // The lines are built from detail_ at the moment of the click. An entry with minRank 4 and
  // maxRank 10 becomes a single line for that span of places.
  void OnRewardDetailClick() {
    std::vector<RewardLine> places;
    for (const auto& places_of : ItemsOf(detail_->limitRecruitRankRewardList))
      places.push_back(RewardLine::ForPlaces(places_of->minRank, places_of->maxRank, places_of->rewardList));
    prizeDialog->Show(true);
    prizeList->Show(std::move(places));
  }
  void ClosePrizes() { prizeDialog->Show(false); }
  void OnSkillBtnClick() { ShowHeroCard(hero_); }
  void OnPvpPlayBtnClick() {
    // Sent along with the hero; the panel of the god heroes sends 2 in the same request.
    constexpr int32_t kGuestStar = 1;
    ActivityCGMessage::CG_Activity_Pvp(hero_, kGuestStar, true,
                                       BeginFight({.back = {panels::UILimitRecruitPanel}}));
  }

 private:
  void AskForDetail() { ActivityCGMessage::CG_Show_LimitRecruitDetail(true); }
  void ShowDetail(const Shared<GC_Show_LimitRecruitDetail_Msg>& detail) {
    // Kept before anything else, since ShowStandings and SelectHero read it and not the parameter.
    detail_ = detail;
    content->SetActive(true);
    // Each reply starts the countdown again with the end time it carries, and End is called when
    // it runs out.
    activities::ShowTimeLeft(*countDownTimer, detail->endTime, {this, &UILimitRecruitPanel::End});
    RecruitShow();
    ShowStandings();
    // A reply after a draw keeps the hero who is on show: place 2 stays 2. A pager that has no
    // place yet may give a negative one, which becomes 0.
    SelectHero(std::max(pager->Place(), 0));
  }
  // Whoever has just drawn sees his heroes first.
  void End() {
    // While a draw is waiting for its answer or its result is still open, End only calls itself
    // again later, and the panel is left once neither holds.
    if (recruitCtrl->Waiting() || IsPanelActive(panels::RecruitResultPanel))
      return CallLater(&UILimitRecruitPanel::End, 1);
    activities::LeaveEnded(*this);
  }
  // Applies a new ranking to the kept detail. Both parts are replaced as a whole, not merged, so
  // players who dropped out of the list disappear.
  void UpdateRank(const Shared<GC_Update_LimitRecruitRank_Msg>& change) {
    if (!HasBase(detail_, *change)) return;
    // The field of the change has another name than its target, but it holds the ranking, not the
    // rewards.
    detail_->limitRecruitRankList = change->limitRecruitRankRewardList;
    detail_->limitRecruitMyRankInfoBean = change->limitRecruitMyRankInfoBean;
    ShowStandings();
  }
  // Adds the collected box to the kept ids, from which ShowStandings derives its state. An id that
  // arrives twice does no harm, as only its presence counts.
  void NoteRewardTaken(const Shared<GC_Update_LimitRecruitGetScore_Msg>& change) {
    if (!HasBase(detail_, *change)) return;
    detail_->rewardScoreIdList->push_back(change->scoreId);
    ShowStandings();
  }
  void RecruitShow() { recruitCtrl->SetData(); }

  void ShowStandings() {
    const LimitRecruitMyRankInfoBean& own = *detail_->limitRecruitMyRankInfoBean;
    ranking->Show(detail_->limitRecruitRankList, &LimitRecruitRankBean::score);
    // A rank of zero or less means no place, and the text for that case shows no score.
    ownPlace->SetText(own.rank > 0 ? TextOf("limit_recruit_own", own.rank, own.score)
                                   : TextOf("Limit_recruit_noinrank"));
    std::vector<RewardLine> boxes;
    for (const auto& box : ItemsOf(detail_->limitRecruitScoreRewardList)) {
      // Collected depends on the id alone, not on the score. With 300 points, a box that needs 200
      // is still NotYet until its id is in the list; the bar receives the score and each need
      // beside that state.
      const bool opened = std::ranges::count(*detail_->rewardScoreIdList, box->scoreId) > 0;
      boxes.push_back({.id = box->scoreId,
                       .rewards = box->rewardList,
                       .state = opened ? RewardState::Collected : RewardState::NotYet,  // by itself
                       .need = box->score});
    }
    scoreBoxes->Show(own.score, boxes);
  }
  // Puts the hero at a place on stage and makes him the target of the card and fight buttons. The
  // place must not be negative, since only its upper end is limited before the cast.
  void SelectHero(int place) {
    const auto& heroes = *detail_->heroId;
    if (heroes.empty()) return;
    // The list may have become shorter since the place was taken: with three heroes, place 5
    // becomes 2. The empty list is handled above, because its last place would be -1.
    hero_ = heroes[static_cast<size_t>(std::min<int64_t>(place, std::ssize(heroes) - 1))];
    // The pager gets the full list again, so it agrees with hero_ even when the choice came from a
    // reply and not from a turn.
    pager->Show({heroes.begin(), heroes.end()}, hero_);
    if (const auto row = StaticDataCenter::GetHeroTemplate(hero_))
      theatre->Show(*row, EmModelDisplayType::LimitRecruitHeroDisplayInfo);
  }

  Field<Node> content{"content"};
  Field<InnerDialog> prizeDialog{"prizeDialog"};
  Field<UICountDownTimer> countDownTimer{"countDown"};
  Field<Pager> pager{"pager"};
  Field<HeroTheatre> theatre{"theatre"};
  Field<UILimitRecruitItemCtrl> recruitCtrl{"recruitCtrl"};
  Field<Ranking> ranking{"ranking"};
  Field<UILabel> ownPlace{"ownPlace"};
  Field<RewardBar> scoreBoxes{"boxes"};
  Field<RewardList> prizeList{"prizeList"};
  // The last full reply, changed in place by UpdateRank and NoteRewardTaken until the next one
  // replaces it.
  Shared<GC_Show_LimitRecruitDetail_Msg> detail_;
  int32_t hero_ = 0;
};

// Both click handlers are inherited from the base control; the class here only changes the prices
// shown.
const ComponentClass<UILimitRecruitItemCtrl, &UILimitRecruitItemCtrl::OnPlayOnceBtnClicked,
                     &UILimitRecruitItemCtrl::OnPlayTenTimesBtnClicked>
    kPoolClass;
const PanelClass<UILimitRecruitPanel, &UILimitRecruitPanel::OnRewardDetailClick,
                 &UILimitRecruitPanel::ClosePrizes, &UILimitRecruitPanel::OnSkillBtnClick,
                 &UILimitRecruitPanel::OnPvpPlayBtnClick>
    kGuestPanel(panels::UILimitRecruitPanel);
const PanelSample kGuestSample(panels::UILimitRecruitPanel, {.player = "reveller"});

}  // namespace
}  // namespace game::hero_events
