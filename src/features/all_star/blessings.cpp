/*
 * Shows the player's two blessings, sells their next levels for gems and lists what the crowd's
 * favourites gain. The panel asks for the state and the popularity ranking, and news of either
 * leads to Redraw, which goes through all tiles. A purchase starts in BuyBuff and runs as a
 * routine through a question and a request; it doesn't redraw the tile, which changes when updated
 * data reach the panel. The tiles keep no level of their own, but look it up by the ids that
 * WorldStars holds.
 */
#include "data/items/cost.h"
#include "data/items/quality.h"
#include "data_types/CrossServAllStarDataUpdate.h"
#include "data_types/CrossServAllStarScoreBattlePopularityRanking.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/palette.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "enums/items.h"
#include "features/all_star/bonus.h"
#include "features/all_star/championship.h"
#include "features/all_star/rounds.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/CrossServerAllStarBlessingPanel.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/all_star.h"
#include "widgets/items/price.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::all_star {
namespace {

// How far a blessing has grown, and what the next level costs.
struct BlessingLevel {
  int32_t level = 0;
  Ptr<const csaBuffTemplateVO> next;  // null at the top
  Cost price;
};
// An id stands for one level of a blessing, and nextLvlId leads to the level above. With lvl 3 and
// a next price of 50 this gives level 3, the next row and a price of 50 gems; a next price of 0
// counts as the top. An id without a row gives level 0 and no next.
BlessingLevel LevelOf(int32_t blessing) {
  BlessingLevel level;
  const auto row = csaBuyBuffTemplateVODataCenter::GetTemplateVO(blessing, false);
  if (!row) return level;
  level.level = row->lvl;
  const auto next = csaBuyBuffTemplateVODataCenter::GetTemplateVO(row->nextLvlId, false);
  if (next && next->price > 0) {
    level.next = csaBuffTemplateVODataCenter::GetTemplateVO(row->nextLvlId, false);
    level.price = {EItemType::Diamond, 0, next->price};
  }
  return level;
}

// One of the player's two blessings, which strengthen his team in the World Championship. It grows for gems.
class BlessingTile : public Component {
 public:
  Field<int> number{"number", 1};

  void Redraw() {
    const auto row = csaBuffTemplateVODataCenter::GetTemplateVO(Id(), true);
    const auto rules = WorldStars::Constants();
    // Without these rows the tile keeps what it showed before.
    if (!row || !rules) return;
    const BlessingLevel level = LevelOf(Id());
    icon_->SetImage(row->iconID);
    name_->SetText(TextOf(row->nameKey));
    now_->SetText(TextOf("csaClickTips60", WorldStars::GetCsaBuffShow(Id())));
    level_->SetText(
        TextOf("interfaceId28", level.level, number == 1 ? rules->buffLvlNum1 : rules->buffLvlNum2));
    next_->SetText(level.next ? WorldStars::GetCsaBuffShow(level.next->ID) : TextOf("interfaceId33"));
    raise_->node().SetActive(level.next != nullptr);
    if (level.next) raise_->Show(level.price);
  }

  void BuyBuff() { StartRoutine(Buy()); }

 private:
  Routine Buy() {
    const int32_t id = Id();
    // Level and name are read before the first wait, since a Redraw in between may change the
    // label. The question and the toast then name the same level, 4 for a blessing at 3.
    const BlessingLevel level = LevelOf(id);
    const std::string name = name_->Text();
    // At the top, or when Check refuses the price, the routine ends before the player is asked.
    if (!level.next || !level.price.Check()) co_return;
    const auto asking = Ask(TextOf("csaClickTips72", level.level + 1, name), level.price);
    if (!co_await asking) co_return;
    const auto raising = Send(CrossallstarCGMessage::CG_Cross_AllStar_Request_buy, kStrongerBlessing, id);
    const auto raised = co_await raising;
    if (raised) Toast("csaClickTips13", level.level + 1, name);
  }
  int32_t Id() const { return number == 1 ? WorldStars::Buff1() : WorldStars::Buff2(); }

  Field<UIImageCtrl> icon_{"blessingIcon"};
  Field<UILabel> name_{"blessingName"}, now_{"effectNow"}, level_{"blessingLevel"}, next_{"effectNext"};
  Field<PriceCtrl> raise_{"raise"};
};

// The two blessings, and what the crowd's favourites gain.
class CrossServAllStarBlessingPanel : public PanelOf<panels::CrossServerAllStarBlessingPanel> {
 public:
  void OnOpen() override {
    lasts_->ShowAs("WorldStar_BlessingsLast");
    AskWith(&CrossServAllStarBlessingPanel::Ask);
    Watch({EmDataType::CrossServAllStarDataUpdate, EmDataType::CrossServAllStarScoreBattlePopularityRanking},
          &CrossServAllStarBlessingPanel::Redraw);
  }

 private:
  void Ask() {
    constexpr int32_t kContenders = 2;  // the ranking of the most popular of them
    WorldStars::RequestDataByStatus(WorldStars::State().crtStatus);  // tells of the blessings
    CrossallstarCGMessage::CG_Cross_AllStar_Rank(kContenders, true);
  }
  void Redraw() {
    // Tested at each redraw, so the panel also closes when data that arrive while it is open show
    // that no matches are left. It returns before any tile is touched.
    if (!HasMatchesLeft()) {
      Toast(WordsAfterMatches());
      return ClosePanel();
    }
    for (const Ref<BlessingTile>& tile : tiles_) tile->Redraw();
    lasts_->StartCountDown(WorldStars::State().activityEndCountDown);
    // What the crowd's favourites gain, with the player's own place in colour.
    const int32_t own = WorldStars::GetPopularRank();
    std::string text = TextOf("WorldStar_NoFavourite");
    int32_t place = 0;
    for (const int32_t favourite : kFavouriteBlessings) {
      const std::string gain = WorldStars::GetCsaBuffShow(favourite);
      // place counts from 1, so a rank of 2 colours the second gain, and a rank outside the list
      // colours none.
      text += "\n" + (++place == own ? MUtils::Colored(palette::kGain, gain) : gain);
    }
    favourite_->SetText(text);
  }

  Field<std::vector<Ref<BlessingTile>>> tiles_{"tiles"};
  Field<UILabel> favourite_{"favourite"};
  Field<UICountDownTimer> lasts_{"lasts"};
};

const ComponentClass<BlessingTile, &BlessingTile::BuyBuff> kTileClass;
const PanelClass<CrossServAllStarBlessingPanel> kBlessingPanel(panels::CrossServerAllStarBlessingPanel);
const PanelSample kBlessingSample(panels::CrossServerAllStarBlessingPanel, {.player = "star7"});

}  // namespace
}  // namespace game::all_star
