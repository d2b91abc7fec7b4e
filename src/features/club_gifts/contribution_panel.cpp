/*
 * Lets members contribute to the club once a day in each way on offer, and shows the chests that
 * the club's score opens. The contribution panel asks for the day's state, keeps the answer in
 * state_, and adds to its lists as later answers report a gift or a collected chest, so that it
 * can redraw without asking again. Its cells run the whole gift, from the checks to the closing
 * effect, as one routine. A tapped chest opens a second panel, which claims it; the answer reaches
 * the first panel as a signal.
 */
#include <algorithm>

#include "data/club/club_data_center.h"
#include "data/items/after_rewards.h"
#include "data/items/cost.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/role/role_data_center.h"
#include "data_types/CLUB_CONTRIBUTION.h"
#include "data_types/CLUB_CONTRIBUTION_STATE.h"
#include "data_types/CLUB_PUBLIC_INFO.h"
#include "data_types/CLUB_SCORE_REWARD.h"
#include "data_types/PLAYERINFO.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "features/club_gifts/score_box.h"
#include "framework/panels/close_when_done.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ClubBoxRewardPanel.h"
#include "panels/Clubcontribution.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/club.h"
#include "widgets/buttons/button3.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_grid.h"
#include "widgets/items/price.h"
#include "widgets/parts/show_count.h"
#include "widgets/parts/show_text.h"

namespace game::club_gifts {
namespace {

// A way to contribute, and whether it is done for today.
struct ClubContributionData {
  // Points to the row in the offer table; the flags beside it are worked out anew each time the
  // list is filled.
  Ptr<const OfferTemplateVO> tmpl;
  bool isFinish = false;
  bool isNext = false;  // what the dot on the way here asks for
};

Cost PriceOf(const OfferTemplateVO& offer) { return {offer.itemType, offer.itemID, offer.itemNum}; }

// A way to contribute, once a day.
class UIClubContributeItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto data = Data<ClubContributionData>();
    const OfferTemplateVO& offer = *data->tmpl;
    title->SetText(TextOf(offer.nameID));
    // The picture follows the cell's place in the list, not the offer's ID. A fourth offer has
    // index 3, which is cut to 2 and shows the last picture again.
    picture->SetSprite(
        kPictures[std::min<size_t>(static_cast<size_t>(nDataIndex), std::size(kPictures) - 1)]);
    addScore->SetText(Join('+', offer.score));
    addExp->SetText(Join('+', offer.clubExp));
    addContribution->SetText(Join('+', offer.ownOffer));
    addCurrency->SetText(Join('+', offer.rewardNum1));
    // Of the price button, the mark for done and the VIP hint, exactly one shows. Too low a VIP
    // level hides the first two, even for an offer that is done.
    const bool admitted = RoleDataCenter::Info().vipLv >= offer.vipLevel;
    costBtn->Show(PriceOf(offer));
    costBtn->node().SetActive(admitted && !data->isFinish);
    // The dot also needs the player to have the price, so it does not call for a gift he cannot
    // pay.
    calls->SetActive(data->isNext && PriceOf(offer).Enough());
    alreadyBtn->SetActive(admitted && data->isFinish);
    part::ShowText(heightVipTipLab, {admitted ? "" : TextOf("VIP_get_buy", offer.vipLevel)});
  }

  void OnContributeBtnClick() {
    // A cell without data must not start the routine, which reads its offer at once.
    if (info) StartRoutine(Contribute());
  }

 private:
  Routine Contribute() {
    // Bound once to the table's row. The panel may fill the list again during the waits below, as
    // it does on PLAYERINFO, and the routine still sends the offer that was agreed to.
    const OfferTemplateVO& offer = *Data<ClubContributionData>()->tmpl;
    if (RoleDataCenter::Info().vipLv < offer.vipLevel) co_return Toast("Club_contribute_viplv_less");
    // VIP level and price are checked before the question, so that the player is not asked to
    // agree to something that would then be refused.
    if (!PriceOf(offer).Check()) co_return;
    const auto asking = AskForGems(TextOf("Club_ContributeQuestion", TextOf(offer.nameID)), PriceOf(offer));
    const bool agreed = co_await asking;
    if (!agreed) co_return;
    const auto giving = Send(ClubCGMessage::CG_Contribution, offer.offerID, RoleDataCenter::Info().clubId);
    const auto given = co_await giving;
    // A refused or failed request ends here, without thanks or effect.
    if (!given) co_return;
    const auto& club = ClubDataCenter::State().clubInfo;
    // The toast appears while some members have yet to give: with 12 of 30 it does, with 30 of 30
    // it does not.
    if (club && club->contributeNum < club->memberNum) Toast("Club_contribution_feedback");
    Routine seen = RewardsSeen();  // the badges, which would cover the stars
    co_await std::move(seen);
    effect->Play();
  }

  // From the smallest offer to the largest.
  static constexpr std::string_view kPictures[] = {"items/oil_lamp", "items/lantern", "items/stardust"};

  Field<UILabel> title{"title"};
  Field<UISprite> picture{"picture"};
  Field<UIParticleEffect> effect{"effect"};
  Field<UILabel> addScore{"addScore"};
  Field<UILabel> addExp{"addExp"};
  Field<UILabel> addContribution{"addContribution"};
  Field<UILabel> addCurrency{"addCurrency"};
  Field<PriceCtrl> costBtn{"costBtn"};
  Field<Node> calls{"calls"};
  Field<Node> alreadyBtn{"alreadyBtn"};
  Field<UILabel> heightVipTipLab{"heightVipTipLab"};
};

// What members give to the club day by day, and the chests that its score opens for everybody.
class UIClubContributionPanel : public PanelOf<panels::Clubcontribution> {
 public:
  void OnOpen(Shared<GC_Get_Contribute_State_Msg>) override {
    scoreBoxes->onCollect = [](const RewardLine& box) {
      Open(panels::ClubBoxRewardPanel, MakeShared<ClubScoreData>(box));
    };
    // Watch takes handlers that redraw from shared data, while those given to Listen receive the
    // answer itself. All are in place before the request goes out, so its answer finds them ready.
    Watch(EmDataType::CLUB_PUBLIC_INFO, &UIClubContributionPanel::UpdateClubPublicInfo);
    Watch(EmDataType::PLAYERINFO, &UIClubContributionPanel::ShowContributions);
    Listen(EmDataType::CLUB_CONTRIBUTION_STATE, &UIClubContributionPanel::ReciveClubContributionState);
    Listen(EmDataType::CLUB_SCORE_REWARD, &UIClubContributionPanel::ReciveClubScoreReward);
    Listen(EmDataType::CLUB_CONTRIBUTION, &UIClubContributionPanel::ReciveClubContribution);
    AskWith(&UIClubContributionPanel::Ask);
  }

 private:
  void Ask() { ClubCGMessage::CG_Get_Contribute_State(RoleDataCenter::Info().clubId); }
  void UpdateClubPublicInfo() {
    const auto& club = ClubDataCenter::State().clubInfo;
    if (!club) return;
    clubScore->SetText(Format("{0:N0}", club->score));
    part::ShowCount(todayContributePersonNum, club->contributeNum, club->memberNum);
    // Club data may come before the contribution state, and ShowBoxes reads state_ unchecked. The
    // boxes are then drawn when the state arrives.
    if (state_) ShowBoxes();
  }
  void ReciveClubContributionState(const Shared<GC_Get_Contribute_State_Msg>& state) {
    state_ = state;
    ShowBoxes();
    ShowContributions();
  }
  void ReciveClubScoreReward(const Shared<GC_Get_Score_Reward_Msg>& answer) {
    if (!state_) return;
    // The answer names just the chest, so its ID joins those of the kept state, and ShowBoxes
    // finds it there as collected. Without a state there is no list to add to.
    state_->rewardScoreIdList->push_back(answer->scoreId);
    ShowBoxes();
  }
  void ReciveClubContribution(const Shared<GC_Contribution_Msg>& answer) {
    if (!state_) return;
    // Also turns off the dot on the first offer, since the list is no longer empty.
    state_->contributeFinishIdList->push_back(answer->contributeId);
    ShowContributions();
  }

  // Needs state_ to be set, which its callers see to. It returns early, leaving the bar as it was,
  // while the club or its level's row is missing.
  void ShowBoxes() {
    const auto& club = ClubDataCenter::State().clubInfo;
    // The chests are those of the level in the contribution state, which need not be the club's
    // present level.
    const auto level = ClubTemplateVODataCenter::GetTemplateVO(state_->scoreLv, true);
    if (!club || !level) return;
    std::vector<RewardLine> boxes;
    for (const int32_t id : level->scores()) {
      const auto row = ClubScoreTemplateVODataCenter::GetTemplateVO(id, true);
      // A chest without a row is left out, and the others still show.
      if (!row) continue;
      const bool collected = Contains(ItemsOf(state_->rewardScoreIdList), id);
      // Reaching the threshold exactly is enough: with a score of 100, a chest for 100 counts as
      // reached and one for 101 does not.
      boxes.push_back({.id = id,
                       .title = TextOf("Club_ScoreBox", row->scoreGrade),
                       .rewards = row->rewards(),
                       .state = RewardLine::StateOf(club->score >= row->scoreGrade, collected),
                       .need = row->scoreGrade});
    }
    scoreBoxes->Show(club->score, boxes);
  }
  void ShowContributions() {
    if (!state_) return;
    std::vector<ClubContributionData> offers;
    const auto& given = ItemsOf(state_->contributeFinishIdList);
    // The last value, isNext, is true for the first row alone, and just while nothing has been
    // given: three rows get true, false, false. After any gift it is false for all of them.
    for (const OfferTemplateVO& row : OfferTemplateVODataCenter::All())
      offers.push_back({&row, Contains(given, row.offerID), given.empty() && offers.empty()});
    contributeGrid->SetInfoList(offers, contributeItem);
  }

  Field<RewardBar> scoreBoxes{"boxes"};
  Field<UISuperGrid> contributeGrid{"contributeGrid"};
  Field<UIClubContributeItem> contributeItem{"contributeItem"};
  Field<UILabel> clubScore{"clubScore"};
  Field<UILabel> todayContributePersonNum{"todayContributePersonNum"};
  Shared<GC_Get_Contribute_State_Msg> state_;
};

// What is in one of the chests.
class UIClubBoxRewardPanel : public PanelOf<panels::ClubBoxRewardPanel> {
 public:
  void OnOpen(Shared<ClubScoreData> box) override {
    // Kept for the button, whose handler gets no arguments.
    id_ = box->box.id;
    awardGrid->ShowAwards(box->box.rewards.ToRewardData());
    const RewardState state = box->box.state;
    // A chest can be looked into in any state, but the button works just for one that is reached
    // and not yet collected. The label names which of the three cases it is.
    btnGetAward->SetIsEnabled(state == RewardState::Collect);
    lblGetAward->SetText(TextOf(state == RewardState::Collect     ? "FB_Award_CanGet"
                                : state == RewardState::Collected ? "FB_Award_AlreadyGet"
                                                                  : "FB_Award_NotReach"));
  }
  void OnBtnGetAwardClick() {
    // The panel passes itself on to be closed when the request is done. Marking the chest as
    // collected is left to the contribution panel, which listens for CLUB_SCORE_REWARD.
    ClubCGMessage::CG_Get_Score_Reward(id_, RoleDataCenter::Info().clubId, true, CloseWhenDone(*this));
  }

 private:
  Field<AwardGridCtrl> awardGrid{"awardGrid"};
  Field<UIButton3> btnGetAward{"btnGetAward"};
  Field<UILabel> lblGetAward{"lblGetAward"};
  int32_t id_ = 0;
};

const ComponentClass<UIClubContributeItem, &UIClubContributeItem::OnContributeBtnClick> kContributeClass;
const PanelClass<UIClubContributionPanel> kContributionPanel(panels::Clubcontribution);
const PanelSample kContributionSample(panels::Clubcontribution, {.player = "member"});
const PanelClass<UIClubBoxRewardPanel, &UIClubBoxRewardPanel::OnBtnGetAwardClick> kBoxPanel(
    panels::ClubBoxRewardPanel);
const PanelSample kBoxSample(panels::ClubBoxRewardPanel,
                             {.player = "member", .args = [] {
                                constexpr int32_t kBox = 31;
                                // The sample needs a row with this ID in the score table, as its
                                // rewards are read without a check. The state is set to Collect so
                                // that the button is enabled.
                                const auto row = ClubScoreTemplateVODataCenter::GetTemplateVO(kBox, true);
                                return Args{MakeShared<ClubScoreData>(RewardLine{
                                    .id = kBox, .rewards = row->rewards(), .state = RewardState::Collect})};
                              }});

}  // namespace
}  // namespace game::club_gifts
