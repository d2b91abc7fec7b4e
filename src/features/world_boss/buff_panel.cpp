/*
 * Shows the strengths a player has against the boss and sells their next levels. Redraw turns the
 * state's buff ids into buffs_, and the tile at an index shows the entry at the same index. OnBuy
 * receives that index as its slot, so the order of buffs_ ties together the tile, its question and
 * the purchase. When a siege is over, Redraw closes the panel instead of drawing.
 */
#include "data/mirror.h"
#include "data/world_boss/world_boss_data_center.h"
#include "data_types/WorldBossBuffUpdate.h"
#include "data_types/WorldBossUpdate.h"
#include "engine/ui/label.h"
#include "features/world_boss/boss_buffs.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/WorldBossBuffUIpanel.h"
#include "shell/ask.h"
#include "shell/percent.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/world_boss.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/items/price.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::world_boss {
namespace {

// What one kind of strength gives now, and what its next level costs.
class BossBuffTile : public Component {
 public:
  void Show(const BossBuff& buff, size_t slot) {
    const auto row = worldBossBuffTemplateVODataCenter::GetTemplateVO(buff.id, true);
    buffName->SetText(row ? TextOf(row->nameKey) : "");
    buffIcon->SetImage(row ? row->iconID : 0);
    // The description goes by the tile's place and not by the buff's id: slot 0 takes
    // worldBossTips41 and slot 2 takes worldBossTips43. This relies on the sorted order of the
    // buffs.
    constexpr size_t kFirstDescription = 41;  // its text's number
    buffDesc->SetText(TextOf(Join("worldBossTips", kFirstDescription + slot)));
    buffEffect->SetText(Join("+", PercentText(buff.share)));
    nextEffect->SetText(Join("+", PercentText(buff.nextShare)));
    // The next level with its price and the mark for the full level exclude each other; nextLevel
    // 0 chooses the mark.
    next->SetActive(buff.nextLevel > 0);
    buffCost->node().SetActive(buff.nextLevel > 0);
    if (buff.nextLevel > 0) buffCost->Show(buff.price);
    fullLv->SetActive(buff.nextLevel == 0);
  }
  void Celebrate() { particle->Play(); }

 private:
  Field<UILabel> buffName{"buffName"}, buffDesc{"buffDesc"}, buffEffect{"buffEffect"},
      nextEffect{"nextEffect"};
  Field<Node> next{"next"};
  Field<UIImageCtrl> buffIcon{"buffIcon"};
  Field<PriceCtrl> buffCost{"buffCost"};
  Field<Node> fullLv{"fullLv"};
  Field<UIParticleEffect> particle{"particle"};
};

// Sells what strengthens the heroes against the boss.
class WorldBossBuffPanel : public PanelOf<panels::WorldBossBuffUIpanel> {
 public:
  void OnOpen() override {
    lasts->ShowAs("WorldBoss_BuffsLast");
    // Redraw needs both: the buffs themselves, and the siege's state and countdown.
    Watch({EmDataType::WorldBossBuffUpdate, EmDataType::WorldBossUpdate}, &WorldBossBuffPanel::Redraw);
  }

  KXTask<> OnBuy(int slot) {
    constexpr const char* kQuestions[] = {"worldBossTips26", "worldBossTips58", "worldBossTips59",
                                          "worldBossTips60"};
    const auto at = static_cast<size_t>(slot);
    // A slot must have both a buff and a question, so with five buffs slot 4 is still refused. A
    // negative slot turns into a huge unsigned number and fails the same test.
    if (at >= std::min(buffs_.size(), std::size(kQuestions)) || buffs_[at].nextLevel == 0) co_return;
    // A copy, because Redraw may replace buffs_ while the question is open and a reference would
    // then dangle.
    const BossBuff buff = buffs_[at];
    if (!buff.price.Check()) co_return;
    const auto asking =
        Ask(TextOf(kQuestions[at], buff.nextLevel, PercentText(buff.share), PercentText(buff.nextShare)),
            buff.price);
    const bool agreed = co_await asking;
    if (!agreed) co_return;
    // The purchase names the present level's id, not the next one's.
    WorldBossDataCenter::BuyBuff(buff.id, {&Scope(), [this, at](const RequestEnd& end) {
                                             if (end != RequestEnd::Done) return;
                                             Toast("worldBossTips108");
                                             tiles[at]->Celebrate();
                                           }});
  }

 private:
  void Redraw() {
    // They last for one siege.
    const WorldBossState& state = WorldBossDataCenter::State();
    // Without bossInfo the siege's state is not yet known, so the panel stays open.
    if (state.bossInfo && state.IsBetweenSieges()) {
      Toast("worldBossTips56");
      return ClosePanel();
    }
    lasts->StartCountDown(state.activityCountDown);
    buffs_ = BossBuffsOf(ItemsOf(state.buffIDs));
    // With four tiles and three buffs the last tile is hidden.
    for (size_t i = 0; i < tiles.size(); ++i) {
      tiles[i]->node().SetActive(i < buffs_.size());
      if (i < buffs_.size()) tiles[i]->Show(buffs_[i], i);
    }
  }

  Field<std::vector<Ref<BossBuffTile>>> tiles{"tiles"};
  Field<UICountDownTimer> lasts{"lasts"};
  std::vector<BossBuff> buffs_;
};

const ComponentClass<BossBuffTile> kTileClass;
const PanelClass<WorldBossBuffPanel, &WorldBossBuffPanel::OnBuy> kBuffPanel(panels::WorldBossBuffUIpanel);
// The panel sends no request when it opens, so the sample asks for the data beforehand.
const PanelSample kBuffSample(panels::WorldBossBuffUIpanel,
                              {.player = "veteran", .before = WorldBossDataCenter::RequestData});

}  // namespace
}  // namespace game::world_boss
