/*
 * Sums up a series of fights for a piece, or for all pieces of an ornament: the money and
 * experience gained, whether the goal was reached, and the things won. All of it is computed once
 * on opening from the server's message, while the name of the piece or ornament comes from what
 * OrnamentDataCenter holds as wanted. Closing leads back to the raid panel, with a flag that says
 * whether to go on to the rivals. A sample result at the end lets the panel be shown without real
 * fights.
 */
#include <algorithm>

#include "data/items/reward_popup.h"
#include "data/items/rewards.h"
#include "data/mirror.h"
#include "data/ornaments/ornament_data_center.h"
#include "engine/format.h"
#include "enums/items.h"
#include "enums/modes.h"
#include "features/ornaments/auto_raid.h"
#include "features/ornaments/ornament_head.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/OrnamentQiangDuoResultpanel.h"
#include "panels/UIOrnamentPickPanel.h"
#include "shell/texts.h"
#include "tables/rows/battle.h"
#include "tables/rows/ornaments.h"
#include "widgets/items/award_grid.h"

namespace game::ornaments {
namespace {

using enum EmBattleResultStatus;

// What several fights for a piece have brought.
class OrnamentQiangDuoResultpanel : public PanelOf<panels::OrnamentQiangDuoResultpanel> {
 public:
  void OnOpen(Shared<GC_Grab_Result_Msg> result, bool forAll) override {
    result_ = result;
    for_all_ = forAll;
    // Has to come before SetMoneyAndExpInfo, whose Outcome chooses its text by won_.
    FindOutWhetherWon();
    SetMoneyAndExpInfo();
    SetCardListInfo();
  }
  // After fights without the piece the player may want to try the others who have it.
  void CloseClick() override {
    // Worked out before the panel closes, as it reads the panel's own fields. A raid for all does
    // not go back to the rivals of one piece, and a piece that came by a card ends the search as
    // well.
    const bool still_wanted = result_ && !for_all_ && !won_ && !won_by_card_;
    ClosePanel();
    Open(panels::UIOrnamentPickPanel, still_wanted);
  }

 private:
  const List<Shared<RewardsList>>& Fights() const {
    // Stands in when there is no result, so that the loops below run zero times without a check of
    // their own. Being static, it can be returned by reference.
    static const List<Shared<RewardsList>> kNone;
    return result_ ? ItemsOf(result_->rewardsList) : kNone;
  }

  void FindOutWhetherWon() {
    const EmBattleResultStatus status{result_ ? result_->status : 0};
    won_ = status == OrnamentPick_OneKeyPick_Success;
    won_by_card_ = false;
    // The two statuses of a raid for all settle the matter by themselves. For others the rewards
    // are searched, and |= keeps a win once found, even if later fights bring nothing.
    if (won_ || status == OrnamentPick_OneKeyPick_Fail) return;
    for (const auto& fight : Fights()) {  // each brings its rewards, and a card with one more
      won_ |= HasWantedPiece(fight->rewardDataList);
      won_by_card_ |= CardHasWantedPiece(fight->cardId);
    }
  }

  void SetMoneyAndExpInfo() {
    int64_t money = 0, experience = 0;
    for (const auto& fight : Fights()) {
      for (const auto& reward : ItemsOf(fight->rewardDataList)) {
        const EItemType kind{reward->rewardKind};
        // Silver and diamonds go into one sum. In the sample below, two fights with 8000 silver
        // and 5 experience each give 16,000 and 10. What the cards bring is not counted here, but
        // appears in the grid.
        if (kind == EItemType::Silver || kind == EItemType::Diamond) money += reward->rewardCount;
        if (kind == EItemType::PlayerExp) experience += reward->rewardCount;
      }
    }
    labelMoney->SetText(Format("{0:N0}", money));
    labelExp->SetText(Format("{0:N0}", experience));
    labelGetSuiPian->SetText(result_ ? Outcome() : "");
  }

  std::string Outcome() const {
    const OrnamentState& state = OrnamentDataCenter::State();
    if (!for_all_) {
      // A failure needs no name, so the wanted piece is looked at only after a win; if none is
      // recorded, the label stays empty.
      if (!won_) return TextOf("Ornament_Not_Get_Suipian");
      return state.wantedPiece ? TextOf("Ornament_Get_Suipian", NameOf(*state.wantedPiece)) : "";
    }
    const auto& ornament = state.wantedOrnament;
    return ornament ? TextOf(won_ ? "Ornament_Get_AllSuipian" : "Ornament_Not_Get_AllSuipian",
                             NameOf(*ornament->ornamentsTempVO))
                    : "";
  }

  // Each thing once, the ornaments' pieces first.
  void SetCardListInfo() {
    Rewards rewards;
    for (const auto& fight : Fights()) {
      if (fight->cardId == 0) continue;
      // The card stands for one more reward, which its table row describes. A card without a row
      // is passed over, and the fight's own rewards are still added.
      if (const auto card = CardTemplateVODataCenter::GetTemplateVO(fight->cardId, true))
        rewards.emplace_back(card->itmeType, card->itmeID, card->itmeNum);
      std::ranges::copy(Rewards(fight->rewardDataList), std::back_inserter(rewards));
    }
    // The 8000 silver of each sample fight become a single entry of 16,000.
    rewards = rewards.Merged();
    // The partition is stable, so within the pieces and within the rest the order stays as it was:
    // silver, experience, piece turns into piece, silver, experience.
    std::ranges::stable_partition(rewards,
                                  [](const Amount& each) { return each.kind == EItemType::ornaments; });
    labelPickTimes->SetText(TextOf("Ornament_PickResult_Times", Fights().size()));
    gridAward->ShowAwards(rewards.ToRewardData());
  }

  Field<UILabel> labelExp{"labelExp"};
  Field<UILabel> labelMoney{"labelMoney"};
  Field<UILabel> labelGetSuiPian{"labelGetSuiPian"};
  Field<UILabel> labelPickTimes{"labelPickTimes"};
  Field<AwardGridCtrl> gridAward{"gridAward"};
  Shared<GC_Grab_Result_Msg> result_;
  bool for_all_ = false, won_ = false, won_by_card_ = false;
};

// Two fights for the last piece of the table, of which the second brought it.
Args SampleResult() {
  const Ptr<const OrnamentsTemplateVO> piece = &OrnamentsTemplateVODataCenter::All().back();
  // Needed by Outcome, which would otherwise have no piece to name.
  OrnamentDataCenter::WantPiece(piece);
  const auto result = MakeShared<GC_Grab_Result_Msg>();
  // Neither of the statuses that decide by themselves, so the panel has to find the piece among
  // the rewards.
  result->status = static_cast<int32_t>(OrnamentPick_Five);
  result->rewardsList = MakeShared<List<Shared<RewardsList>>>();
  for (const CardTemplateVO& card : CardTemplateVODataCenter::All().first(2)) {
    const auto& fight = result->rewardsList->emplace_back(MakeShared<RewardsList>());
    fight->cardId = card.ID;
    Rewards spoils = {{EItemType::Silver, 0, 8000}, {EItemType::PlayerExp, 0, 5}};
    // The fight has already been added to the list, so a size of 2 means that this is the second
    // one.
    if (result->rewardsList->size() == 2) spoils.emplace_back(EItemType::ornaments, piece->ornamentsID, 1);
    fight->rewardDataList = spoils.ToRewardData();
  }
  return {result};
}

const PanelClass<OrnamentQiangDuoResultpanel> kResultPanel(panels::OrnamentQiangDuoResultpanel);
const PanelSample kResultSample(panels::OrnamentQiangDuoResultpanel, {.args = SampleResult});

}  // namespace
}  // namespace game::ornaments
