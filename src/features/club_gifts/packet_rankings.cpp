/*
 * Shows who took what from one red packet, and the club's standings of pickers and senders. The
 * open call hands a panel the server's message; the panel stores it and draws from it whenever its
 * PLAYERINFO watch runs. Shares are sorted here, while the standings keep the order of the answer.
 * The constants at the end register the panels and give samples to open them with.
 */
#include <algorithm>

#include "data/club/club_red_packet_data_center.h"
#include "data/items/item_info.h"
#include "data/mirror.h"
#include "data_types/PLAYERINFO.h"
#include "engine/scene/field.h"
#include "enums/items.h"
#include "framework/panels/answered_args.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ClubRPPickRankListPanel.h"
#include "panels/ClubRPPickTotalRankPanel.h"
#include "panels/ClubRPSendTotalRankPanel.h"
#include "protocol/club_gift.h"
#include "widgets/players/ranking.h"

namespace game::club_gifts {
namespace {

using RedPackets = ClubRedPacketDataCenter;

// Who has picked what from a packet, the largest share first.
class ClubRPPickRankListPanel : public PanelOf<panels::ClubRPPickRankListPanel> {
 public:
  void OnOpen(Shared<GC_Show_GiftRewardInfo_Msg> shares) override {
    shares_ = shares;
    // Redraw reads the stored message without a null test, so the assignment has to come before
    // this watch.
    Watch(EmDataType::PLAYERINFO, &ClubRPPickRankListPanel::Redraw);
  }

 private:
  void Redraw() {
    // Sorting works on a new list, so the received message keeps its own order. The beans
    // themselves stay shared.
    const auto sorted = MakeShared<List<Shared<ClubGiftRewardBean>>>(ItemsOf(shares_->clubGiftRewardList));
    // Equal shares stay in the order they arrived. The sample's 4,200, 9,800 and 6,300 come out as
    // 9,800, 6,300 and 4,200.
    std::ranges::stable_sort(*sorted, std::greater(), [](const auto& share) { return share->itemNum; });
    ranking->Show(sorted, &ClubGiftRewardBean::itemNum, [](const ClubGiftRewardBean& share) {
      return std::string(AppearanceOf(share.itemType, share.itemId).Name());
    });
  }

  Shared<GC_Show_GiftRewardInfo_Msg> shares_;
  Field<Ranking> ranking{"ranking"};
};

// The members by what they have sent or picked, as the server ranks them.
template <const auto& id>
class TotalRanking : public PanelOf<id> {
 public:
  void OnOpen(Shared<GC_Show_RoleSendGiftRank_Msg> answer) override {
    answer_ = answer;
    this->Watch(EmDataType::PLAYERINFO, &TotalRanking::Redraw);
  }

 private:
  void Redraw() { ranking->Show(answer_->clubGiftRankList, &ClubGiftRankBean::diamondNum); }

  Shared<GC_Show_RoleSendGiftRank_Msg> answer_;
  Field<Ranking> ranking{"ranking"};
};
// The two differ only in their panel id, so a change in TotalRanking reaches both.
class ClubRPPickTotalRankPanel : public TotalRanking<panels::ClubRPPickTotalRankPanel> {};
class ClubRPSendTotalRankPanel : public TotalRanking<panels::ClubRPSendTotalRankPanel> {};

// Three members of the sample player's club.
Args SampleShares() {
  struct Picker {
    std::string_view name;
    int32_t head, amount;
  };
  const auto answer = MakeShared<GC_Show_GiftRewardInfo_Msg>();
  // The amounts are not in falling order, so the sample also exercises the sort in Redraw.
  for (const auto& [name, head, count] :
       {Picker{"Marigold", 1007, 4'200}, {"Elder Hearth", 1025, 9'800}, {"Jasper Gale", 1006, 6'300}}) {
    const auto& share = answer->clubGiftRewardList->emplace_back(MakeShared<ClubGiftRewardBean>());
    share->headIcon = head;
    share->roleName = name;
    share->itemType = static_cast<int32_t>(EItemType::Silver);
    share->itemNum = count;
  }
  return Args{answer};
}

const PanelClass<ClubRPPickRankListPanel> kSharesPanel(panels::ClubRPPickRankListPanel);
const PanelSample kSharesSample(panels::ClubRPPickRankListPanel, {.player = "member", .args = SampleShares});
const PanelClass<ClubRPPickTotalRankPanel> kPickersPanel(panels::ClubRPPickTotalRankPanel);
// No message is built here: the request goes out first, and the arguments come from what was
// answered for this panel. The ranking asked for and the panel id must belong together.
const PanelSample kPickersSample(panels::ClubRPPickTotalRankPanel,
                                 {.player = "member",
                                  .before = [] { RedPackets::ShowRanking(RedPackets::Ranking::Pickers); },
                                  .args = [] { return ArgsOfAnswered(panels::ClubRPPickTotalRankPanel); }});
const PanelClass<ClubRPSendTotalRankPanel> kSendersPanel(panels::ClubRPSendTotalRankPanel);
const PanelSample kSendersSample(panels::ClubRPSendTotalRankPanel,
                                 {.player = "member",
                                  .before = [] { RedPackets::ShowRanking(RedPackets::Ranking::Senders); },
                                  .args = [] { return ArgsOfAnswered(panels::ClubRPSendTotalRankPanel); }});

}  // namespace
}  // namespace game::club_gifts
