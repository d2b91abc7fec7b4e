/*
 * Runs one dialog for two purchases, resetting a wave and buying a fight. OnOpen turns its
 * arguments into a wave and a flag, and the rest works from those two: the flag picks the set of
 * texts, and FightRefills::Of gives the price and the number left. OnWaveInfoUpdated draws them
 * when the level info changes, while OnOkBtnClicked fetches them again, checks them and sends the
 * matching request.
 */
#include "data/campaign/stage_rules.h"
#include "data/items/quality.h"
#include "data/role/role_data_center.h"
#include "data_types/BATTLE_FIELD_LEVEL_INFO.h"
#include "engine/ui/label.h"
#include "enums/items.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/FbResetUIPanel.h"
#include "panels/UIRechargePanel.h"
#include "protocol/war.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "widgets/items/price.h"
#include "widgets/players/vip_privilege_tip.h"

namespace game::campaign {
namespace {

// The keys of what the dialog says.
struct RefillTexts {
  std::string_view title, tip, remaining, none_left, vip_hint;
  // The index is the difficulty's value less one, so the order here must follow the enum.
  EmVipPriVilege privileges[3];  // by difficulty
};
constexpr RefillTexts kResetTexts{
    "FB_InstanceResetting",
    "FB_ResetInstanceTip",
    "FB_RemainResetTimes",
    "FB_ResetTimesIsZero",
    "FB_HigherVIPMoreResetTimes",
    {EmVipPriVilege::NormalInsanceResetTimes, EmVipPriVilege::EliteInstanceResetTimes,
     EmVipPriVilege::NightmareInstanceResetTimes}};
constexpr RefillTexts kBuyTexts{
    "FB_InstanceBuyTitle",
    "FB_BuyEliteTip",
    "FB_RemainBuyTimes",
    "FB_BuyTimesIsZero",
    "id_item_vip_explain",
    {EmVipPriVilege::None, EmVipPriVilege::EliteInstanceBuyTimes, EmVipPriVilege::NightmareInstanceBuyTimes}};

// Spends diamonds on more fights: resets a wave, or buys a fight. Opened with [level, wave, use], or with
// [difficulty, use] for the furthest wave.
class FbResetUIPanel : public PanelOf<panels::FbResetUIPanel> {
 public:
  void OnOpen(int32_t level_or_difficulty, int32_t wave_or_use, Value use) override {
    // With [101, 10151, 1] the third argument is present, so the wave is 10151. With [3, 0] it is
    // None, so 3 is read as a difficulty and the furthest wave of it is looked up.
    wave_ = use.IsNone() ? FurthestWaveOf(EmFbDifficulty{level_or_difficulty}) : wave_or_use;
    // With two arguments the use stands in second place, and Or falls back to it: [3, 0] gives 0,
    // which buys a fight.
    is_reset_ = use.Or(wave_or_use) == kResets;
    Watch(EmDataType::BATTLE_FIELD_LEVEL_INFO, &FbResetUIPanel::OnWaveInfoUpdated);
  }

  void OnOkBtnClicked() {
    const FightRefills refills = FightRefills::Of(wave_, is_reset_);
    ClosePanel();
    // The count is checked before the price, so a player with no tries left is not told to get
    // diamonds.
    if (refills.left < 1) return Toast("FB_0ResetTimes");
    if (!Cost(EItemType::Diamond, 0, refills.cost).Enough()) return Toast("Id_General_InsufficientDiamond");
    // A reset names its wave. The buying requests carry none; the choice of message alone tells
    // the difficulty.
    if (is_reset_) return WarCGMessage::CG_Reset_WaveInfo(wave_);
    DifficultyOfWave(wave_) == EmFbDifficulty::Elite ? WarCGMessage::CG_Buy_EliteWaveTimes()
                                                     : WarCGMessage::CG_Buy_HardWaveTimes();
  }

  void OnRechareBtnClicked() {
    ClosePanel();
    Open(panels::UIRechargePanel);
  }

 private:
  // OpenStageReset in stage_actions.cpp passes the same 1 for a reset and 0 for buying, so the
  // values must change together.
  static constexpr int32_t kResets = 1;

  void OnWaveInfoUpdated() {
    const RefillTexts& texts = is_reset_ ? kResetTexts : kBuyTexts;
    const FightRefills refills = FightRefills::Of(wave_, is_reset_);
    const bool possible = refills.left > 0;
    labelTitle->SetText(TextOf(texts.title));
    labelBuyTip->SetText(TextOf(possible ? texts.tip : texts.none_left));
    // With 2 of 3 left this reads "2/3" in the colour of a gain, with none left "0/3" in the
    // colour of a lack.
    labelRemainResetTimes->SetText(TextOf(
        texts.remaining,
        MUtils::Colored(possible ? palette::kGain : palette::kLack, Join(refills.left, "/", refills.max))));
    vipCtrl->SetText(TextOf("PlayerTag_Vip", RoleDataCenter::Info().vipLv));
    // Difficulty 2 reads entry 1, the elite privilege. A value outside 1 to 3 would read past the
    // array.
    vipPrivilegeCtrl->vipPrivilege =
        static_cast<int>(texts.privileges[static_cast<int>(DifficultyOfWave(wave_)) - 1]);
    vipPrivilegeCtrl->tipTextTemplateID = std::string(texts.vip_hint);
    // Comes after both fields are set, so that the widget is refreshed with this wave's privilege
    // and hint.
    vipPrivilegeCtrl->SetCtrl();
    // Exactly one of the two buttons is offered: paying while tries are left, recharging when
    // there are none.
    normalOkBtn->node().SetActive(possible);
    normalOkBtn->Show(Cost{EItemType::Diamond, 0, refills.cost});
    rechargeBtn->SetActive(!possible);
  }

  Field<UILabel> labelTitle{"labelTitle"};
  Field<UILabel> labelBuyTip{"labelBuyTip"};
  Field<UILabel> labelRemainResetTimes{"labelRemainResetTimes"};
  Field<UILabel> vipCtrl{"vipCtrl"};
  Field<VipPrivilegeTipCtrl> vipPrivilegeCtrl{"vipPrivilegeCtrl"};
  Field<PriceCtrl> normalOkBtn{"normalOkBtn"};
  Field<Node> rechargeBtn{"rechargeBtn"};
  int32_t wave_ = 0;
  bool is_reset_ = false;
};

const PanelClass<FbResetUIPanel, &FbResetUIPanel::OnOkBtnClicked, &FbResetUIPanel::OnRechareBtnClicked>
    kResetPanel(panels::FbResetUIPanel);
const PanelSample kResetSample(panels::FbResetUIPanel, {.player = "veteran", .args = [] {
                                                          return Args{101, 10151, 1};
                                                        }});

}  // namespace
}  // namespace game::campaign
