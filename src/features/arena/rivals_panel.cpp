/*
 * Offers up to three rivals of the season arena and starts a challenge against the one chosen.
 * Opening the panel and pressing refresh send the same request, and its answer reaches ShowRivals,
 * which merges three lists into one, sorts and trims it, and fills the grid. Each ArenaRivalItem
 * draws one entry and passes a fight on to Challenge, which checks the season and the price and
 * has the player set a team. The player's own power comes separately, from the shared season data.
 */
#include <algorithm>

#include "data/arena/arena_new_data_center.h"
#include "data/mirror.h"
#include "data/role/debts.h"
#include "data_types/ArenaNew_CG_Show_Arenanew.h"
#include "data_types/ArenaNew_CG_Update_Arenanew.h"
#include "engine/ui/play_sound.h"
#include "features/arena/season.h"
#include "features/profiles/public/profile.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ArenaPanel_new_ChooseRival.h"
#include "shell/texts.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/price.h"
#include "widgets/players/player_tag.h"

namespace game::arena {
namespace {

// A rival with the points that a victory brings, and the price of a challenge.
class ArenaRivalItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    // The entry that ShowRivals put into the grid. The type asked for here must match the one in
    // that list.
    const auto rival = Data<ArenanewRankInfo>();
    place_->SetText(TextOf("Reward_Place", rival->rank));
    player_->Show(PlayerLook::Of(*rival));
    points_->SetText(TextOf("ArenaNew_Points", rival->point));
    gain_->SetText(TextOf("ArenaNew_winAddScore", rival->winPoint));
    price_->Show(ArenaNewDataCenter::GetChallengeCost());
  }
  void OnClick() override {
    SoundClick(node(), kTapSound);
    profiles::Open(Data<ArenanewRankInfo>()->roleKey, OtherPlayerInfoType::ArenaNew);
  }
  void OnFightClick() {
    // Debts are checked here because Challenge doesn't do it; it looks at the season and the
    // price.
    if (!CheckNoDebt(kSeasonArena)) return;
    const auto rival = Data<ArenanewRankInfo>();
    Challenge(rival->roleKey, ChallengeOf::Rival, rival->otherMaster);
  }

 private:
  Field<PlayerTag> player_{"player"};
  Field<UILabel> place_{"place"}, points_{"points"}, gain_{"gain"};
  Field<PriceCtrl> price_{"price"};
};

// Three rivals of the season arena to choose from.
class ArenaPanel_new_ChooseRival : public PanelOf<panels::ArenaPanel_new_ChooseRival> {
 public:
  void OnOpen() override {
    // Registered before the request below, so that its answer finds a listener. This one needs the
    // message itself, while ShowPower reads the shared state.
    Listen(EmDataType::ArenaNew_CG_Update_Arenanew, &ArenaPanel_new_ChooseRival::ShowRivals);
    Watch(EmDataType::ArenaNew_CG_Show_Arenanew, &ArenaPanel_new_ChooseRival::ShowPower);
    OnClickRefresh();  // brings others each time
  }
  void OnClickRefresh() { ArenanewCGMessage::CG_Update_Arenanew(true); }

 private:
  void ShowPower() {
    const auto season = ArenaNewDataCenter::State().ArenaNewData;
    // Reads 0 until the season data is there.
    power_->SetText(Format("{0:N0}", season ? season->fightPower : 0));
  }
  void ShowRivals(const Shared<GC_Update_Arenanew_Msg>& msg) {
    constexpr size_t kOffered = 3;
    std::vector<Shared<ArenanewRankInfo>> rivals;
    for (const auto& list :
         {msg->arenanewRankInfoHighList, msg->arenanewRankInfoNormalList, msg->arenanewRankInfoLowList}) {
      rivals.insert(rivals.end(), ItemsOf(list).begin(), ItemsOf(list).end());
    }
    // Players of equal rank keep the order of the lists: high, normal, low. Ranks 40, 12, 55, 30
    // and 71 end up as 12, 30 and 40 after the cut.
    std::ranges::stable_sort(rivals, {}, [](const auto& rival) { return rival->rank; });
    // The minimum matters when fewer than three come: resizing two entries to three would add a
    // null pointer, which SetInfo would dereference.
    rivals.resize(std::min(rivals.size(), kOffered));
    rivals_->SetInfoList(rivals, rival_);
  }

  Field<UISuperGrid> rivals_{"rivals"};
  Field<ArenaRivalItem> rival_{"rival"};
  Field<UILabel> power_{"power"};
};

// OnFightClick is registered by name, whereas SetInfo and OnClick are overrides of the grid item's
// own methods.
const ComponentClass<ArenaRivalItem, &ArenaRivalItem::OnFightClick> kRivalClass;
const PanelClass<ArenaPanel_new_ChooseRival, &ArenaPanel_new_ChooseRival::OnClickRefresh> kRivalsPanel(
    panels::ArenaPanel_new_ChooseRival);
const PanelSample kRivalsSample(panels::ArenaPanel_new_ChooseRival,
                                {.before = [] { ArenanewCGMessage::CG_Show_Arenanew(); }});

}  // namespace
}  // namespace game::arena
