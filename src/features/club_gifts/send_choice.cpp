/*
 * Lists the sizes of one kind of red packet and sends the chosen one. The panel turns the item
 * type it is opened with into a fee type and fills its grid with the matching table rows, lowest
 * feeLevel first. An item's send button starts a routine that tests the player's remaining sends
 * and the price, asks, and sends after a yes. PLAYERINFO redraws the grid, so kind_ must be set
 * before that watch.
 */
#include "data/club/club_red_packet_data_center.h"
#include "data/items/cost.h"
#include "data/items/item_info.h"
#include "data/items/rewards.h"
#include "data/role/role_data_center.h"
#include "data_types/PLAYERINFO.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/ui/label.h"
#include "enums/items.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ClubRedPacketSendChoosePanel.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/club.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_grid.h"
#include "widgets/items/price.h"
#include "widgets/parts/show_text.h"
#include "widgets/pictures/image_ctrl.h"

namespace game::club_gifts {
namespace {

using Packets = ClubRedPacketDataCenter;

// One size of a packet: what is in it, and what its sender pays and earns.
class ClubRedPacketSendChooseItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto packet = Data<ClubFeeTemplateVO>();
    const ItemAppearance content = AppearanceOf(packet->feeRewardType, packet->feeRewardID);
    imgRPIcon->SetImage(content.iconID);
    lblRPName->SetText(TextOf("Text_Pair", content.Name(), Format("×{0:N0}", packet->feeRewardNum)));
    lblRPNumber->SetText(TextOf("Club_PacketShares", packet->feeNum));
    Rewards earned(packet->rewards());
    // Club experience has a column of its own, so it is added to the rewards here. The test keeps
    // an award of 0 out of the grid.
    if (packet->clubexp > 0) earned.emplace_back(EItemType::ClubExp, 0, packet->clubexp);
    senderRewards->ShowAwards(earned.ToRewardData());
    // Inclusive: VIP 3 is enough for a size that needs 3. An admitted player gets an empty label.
    const bool admitted = RoleDataCenter::Info().vipLv >= packet->vipLevel;
    part::ShowText(lblOpenLevel, {admitted ? "" : TextOf("PlayerTag_Vip", packet->vipLevel)});
    btnSend->Show(PriceOf(*packet));
    // Only the VIP level counts here. Remaining sends and diamonds are tested after the tap, in
    // SendPacket.
    btnSend->node().GetComponent<UIButton3>()->SetIsEnabled(admitted);
  }
  void OnSendRedPackageBtnClicked() {
    if (info) StartRoutine(SendPacket());
  }

 private:
  Routine SendPacket() {
    // Held across the wait, so what is sent is the size that the question was about, even if the
    // grid gives this item another row meanwhile.
    const auto packet = Data<ClubFeeTemplateVO>();
    // Both tests come before the question, so nobody is asked about a packet that they cannot
    // send.
    if (!Packets::IsSendTimesEnough()) co_return Toast("Club_Send_Redpacket_NoTimes");
    if (!PriceOf(*packet).Check()) co_return;
    const auto asking = AskForGems(TextOf("Club_SendPacketQuestion"), PriceOf(*packet));
    const bool agreed = co_await asking;
    if (agreed) Packets::Send(*packet);
  }
  // The price is in diamonds whatever the packet holds. Button, test and question share this
  // method and so agree on the amount.
  static Cost PriceOf(const ClubFeeTemplateVO& packet) { return {EItemType::Diamond, 0, packet.costNum}; }

  Field<UIImageCtrl> imgRPIcon{"imgRPIcon"};
  Field<UILabel> lblRPName{"lblRPName"};
  Field<UILabel> lblRPNumber{"lblRPNumber"};
  Field<AwardGridCtrl> senderRewards{"senderRewards"};
  Field<UILabel> lblOpenLevel{"lblOpenLevel"};
  Field<PriceCtrl> btnSend{"btnSend"};
};

// The sizes of one kind of packet. The answer to a packet that was sent closes the screen.
class ClubRedPacketSendChoosePanel : public PanelOf<panels::ClubRedPacketSendChoosePanel> {
 public:
  void OnOpen(int32_t itemType) override {
    // Silver has no case of its own: it falls through to the coin kind, as does any unknown type.
    kind_ = itemType == static_cast<int32_t>(EItemType::Energy)    ? Packets::REDPACKET_ROLE_ITEM
            : itemType == static_cast<int32_t>(EItemType::Diamond) ? Packets::REDPACKET_ROLE_DIAMOND
                                                                   : Packets::REDPACKET_ROLE_COIN;
    Watch(EmDataType::PLAYERINFO, &ClubRedPacketSendChoosePanel::Redraw);  // the VIP level opens sizes
  }

 private:
  void Redraw() {
    const auto rows = StaticDataCenter::GetClubFeeTemplateVOByType(kind_);
    std::vector<Ptr<const ClubFeeTemplateVO>> packets(rows.begin(), rows.end());
    // The vector holds pointers, so the table keeps its order. Rows of equal level stay as the
    // table has them.
    std::ranges::stable_sort(packets, {}, [](const auto& packet) { return packet->feeLevel; });
    sendRPGrid->SetInfoList(packets, sendItem);
  }

  int32_t kind_ = 0;
  Field<UISuperGrid> sendRPGrid{"sendRPGrid"};
  Field<ClubRedPacketSendChooseItem> sendItem{"sendItem"};
};

const ComponentClass<ClubRedPacketSendChooseItem, &ClubRedPacketSendChooseItem::OnSendRedPackageBtnClicked>
    kSizeClass;
const PanelClass<ClubRedPacketSendChoosePanel> kSizesPanel(panels::ClubRedPacketSendChoosePanel);
const PanelSample kSizesSample(panels::ClubRedPacketSendChoosePanel,
                               {.player = "member",
                                .args = [] { return Args{static_cast<int32_t>(EItemType::Silver)}; }});

}  // namespace
}  // namespace game::club_gifts
