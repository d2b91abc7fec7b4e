/*
 * Lets the player write one line and send it to the channel given at opening. The input starts
 * with the text kept from last time, and closing keeps it again. A tap on send checks for empty
 * text, then the width, then the horn; only a line that passes all three goes out, and the panel
 * closes once it has been sent. The price display and the send check share NeedsHorn, so they
 * agree on when a horn is due.
 */
#include "core/lifetime.h"
#include "core/text_checks.h"
#include "data/chat/chat_data_center.h"
#include "data/heroes/hero_share.h"
#include "data/items/item_info.h"
#include "data/items/item_tips.h"
#include "data/items/owned.h"
#include "data/shop/shop_data_center.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "data_types/UseHornContent.h"
#include "engine/ui/input_field.h"
#include "enums/items.h"
#include "enums/tasks.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "panels/ShopMulBuy.h"
#include "panels/UseHornPanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/texts/send_text.h"
#include "widgets/texts/written_text.h"

namespace game::chat {
namespace {

// Outlives the panel, so a line half written is there again at the next opening.
PerLogin<std::string> unsent_text;

// One line by the herald's horn, which in the world channel costs a horn once the free ones are used up.
class UseHornPanel : public PanelOf<panels::UseHornPanel> {
 public:
  void OnOpen(EmTalkMsgType channel) override {
    talkType_ = channel;
    titleText->SetText(TextOf(talkType_ == EmTalkMsgType::Club ? "UseHorn_ClubTitle" : "UseHorn_Title"));
    // The limit counts a wide letter as two, so a limit of 80 is announced as 40 letters.
    inputWords->Set("defaultText", TextOf("UseHorn_InputDefault", MaxWordNum() / 2));
    inputWords->SetValue(*unsent_text);
    inputWords->onChange.Add(this, &UseHornPanel::LimitInput);
    Watch({EmDataType::UseHornContent, EmDataType::ITEM_IN_SLOT}, &UseHornPanel::ShowPrice);
  }
  void OnClose() override { *unsent_text = inputWords->Value(); }

  void OnSendBtnClicked() {
    const std::string text = OneLine(inputWords->Value());
    if (text.empty()) return Toast("UseHorn_CannotBeEmpty");
    // Measures the text joined to one line, which is also what gets sent, not the raw input.
    if (MUtils::DisplayWidth(text) > MaxWordNum()) return Toast("UseHorn_TooMuchWords");
    // A player without a horn is offered one, and his text stays in the input.
    if (NeedsHorn() && OwnedCount(kHornKind, HornId()) == 0) return OfferHorn();
    SendLine(text);
  }
  void OnBuyBtnClicked() { MUtils::ShowItemPoptips(kHornKind, HornId(), &itemIcon->node()); }

 private:
  static constexpr auto kHornKind = EItemType::NormalItem;
  static int32_t HornId() { return StaticDataCenter::GetConstVO()->worldoutid; }
  static int32_t MaxWordNum() { return StaticDataCenter::GetConstVO()->worldoutmax; }  // wide letters are two

  static void OfferHorn() {
    // If the shop has no offer for the horn, the player is shown where else to get one.
    const auto offer = ShopDataCenter::QuickShopBuyInfo(kHornKind, HornId());
    offer ? Open(panels::ShopMulBuy, offer) : MUtils::ShowItemSources(kHornKind, HornId());
  }

  // A line is free only if some are left and the table grants any at all: freeChatTimes of 2 with
  // freetalknum of 0 still needs a horn. Other channels never need one.
  bool NeedsHorn() const {
    return talkType_ == EmTalkMsgType::World &&
           (ChatDataCenter::State().freeChatTimes < 1 || StaticDataCenter::GetConstVO()->freetalknum < 1);
  }

  void ShowPrice() {
    useGroup->SetActive(NeedsHorn());
    itemIcon->SetImage(GetCommonItemInfo(kHornKind, HornId()).iconID);
    labelItemCount->SetText(TextOf("Id_General_OwnCount2", OwnedCount(kHornKind, HornId())));
    // Outside the world channel both this and the horn's group are hidden, as there is no price to
    // tell.
    lblFreeTimes->node().SetActive(talkType_ == EmTalkMsgType::World && !NeedsHorn());
    lblFreeTimes->SetText(TextOf("UseHorn_FreeTimes", ChatDataCenter::State().freeChatTimes));
  }

  void LimitInput() { CutInput(*inputWords, MaxWordNum()); }
  // The text is taken by value, because the coroutine goes on after the caller's string is gone.
  KXTask<> SendLine(std::string text) {
    const auto sending = SendText(*inputWords, SystemCGMessage::CG_Send_WorldOut,
                                  static_cast<int32_t>(talkType_), text, *HeroShareParam(SharedHeroIn(text)));
    const auto sent = co_await sending;
    // After a failure the panel stays open, and the hero's sharing isn't ended.
    if (!sent) co_return;
    EndHeroSharing();
    ClosePanel();
  }

  Field<UIInput> inputWords{"inputWords"};
  Field<UILabel> titleText{"titleText"};
  Field<Node> useGroup{"useGroup"};
  Field<UIImageCtrl> itemIcon{"itemIcon"};
  Field<UILabel> labelItemCount{"labelItemCount"};
  Field<UILabel> lblFreeTimes{"lblFreeTimes"};
  EmTalkMsgType talkType_ = EmTalkMsgType::World;
};

const PanelClass<UseHornPanel, &UseHornPanel::OnSendBtnClicked, &UseHornPanel::OnBuyBtnClicked>
    kHornSendPanel(panels::UseHornPanel);

}  // namespace
}  // namespace game::chat
