/*
 * Draws the two sides of a replayed air fight. Each side is one component that tells left from
 * right by isRight and remembers in duellist_ whose card it shows. Init fills in the player and
 * empties the card, Refresh follows the fighter and his bars, and OnReplayEvent adds jolts and the
 * count of wins.
 */
#include "data/pvp/pvp_data_center.h"
#include "enums/modes.h"
#include "features/replay_hud/public/pvp_base_panel.h"
#include "features/replay_hud/pvp_bars.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_sample.h"
#include "panels/AirshipPvpPanel.h"
#include "protocol/pvp.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/rows/heroes.h"
#include "tables/static_data_center.h"
#include "widgets/players/player_tag.h"

namespace game::replay_hud {
namespace {

// One side of an air fight: the player, and the hero who is fighting, with bars for hit points and mana.
class PvpAirfightPanelInfo : public ReplayPart {
 public:
  Field<bool> isRight{"isRight", false};

  void Init(const Replay& show) override {
    const PvpPlayerInfo& info = isRight ? PvpDataCenter::State().rightInfo : PvpDataCenter::State().leftInfo;
    // The player's power is the sum over the whole team, not just the hero in the duel; 64 bits
    // leave room for it.
    int64_t power = 0;
    for (const replay::Fighter& hero : show.Team(side())) power += hero.entry.fightCap;
    player_->Show({.name = info.name,
                   .image = info.image,
                   .headFrameId = info.imageFrame,
                   .level = info.level,
                   .power = power,
                   .hall = info.hall});
    // Forgetting the duellist makes the next Refresh treat whoever fights as new and set up the
    // whole card.
    duellist_.reset();
    wins_->Show(0);
    duel_card_->SetActive(false);
  }

  void OnReplayEvent(const Replay&, const replay::Event& event) override {
    // An empty duellist_ equals no place, so nothing jolts before the first duel.
    if (event.kind == EventKind::BuffTriggered && event.who == duellist_) hp_->Jolt();
    // A combo on the other side sets this side's count to 0.
    if (event.kind == EventKind::KillCombo) wins_->Show(event.who.side == side() ? event.value : 0);
  }

  void Refresh(const Replay& show) override {
    const auto hero = show.Duellist(side());
    // Between duels the last card stays as it is.
    if (!hero) return;
    // Portrait, name and the starting state of the bars are set just once per duellist; the lines
    // after this block run on each refresh. The wins restart at 0 because they belong to the hero
    // who left.
    if (duellist_ != hero->place) {
      duellist_ = hero->place;
      wins_->Show(0);
      duel_card_->SetActive(true);
      portrait_->SetPortrait(hero->entry.heroId, hero->entry.traitLv, hero->entry.skinId);
      name_->SetText(hero->row ? TextOf(hero->row->nameType) : "");
      hp_->InitHp(*hero);
      mana_->Init(ManaOf(*hero));
    }
    portrait_->SetGrey(hero->isFallen);
    hp_->SetHp(*hero);
    mana_->SetPercent(ManaOf(*hero));
  }

  void ShowAllBuff() {
    // Before the first duel there is no hero whose buffs could be listed.
    if (duellist_) ShowBuffDetails(*duellist_, *duel_card_);
  }

 private:
  Side side() const { return isRight ? Side::Right : Side::Left; }
  static float ManaOf(const replay::Fighter& hero) {
    return Ratio(hero.mp, StaticDataCenter::GetConstVO()->mpMax);
  }

  Field<PlayerTag> player_{"player"};
  Field<Node> duel_card_{"duelCard"};
  Field<HeroPortraitCtrl> portrait_{"heroPortrait"};
  Field<UILabel> name_{"heroName"};
  Field<PvPHpSlider> hp_{"hpSlider"};
  Field<PvpMpSlider> mana_{"mpSlider"};
  Field<DuelWins> wins_{"wins"};
  std::optional<replay::Place> duellist_;
};

// The overlay of the air fight, where only the fighting heroes count. All it shows are its parts.
class PvpAirfightPanel : public PvpBasePanel {};

const ComponentClass<PvpAirfightPanelInfo, &PvpAirfightPanelInfo::ShowAllBuff> kAirfightSideClass;
const PanelClass<PvpAirfightPanel> kAirfightPanel(panels::AirshipPvpPanel);
// The rival of this report is of the player's level, and wears another portrait.
const PanelSample kAirfightSample(panels::AirshipPvpPanel,
                                  {.player = "veteran", .before = [] {
                                     constexpr int32_t kReport = 0;
                                     PvpCGMessage::CG_PVP_Battle_Report(
                                         kReport, 20001, false,
                                         BeginFight({.pvpType = EmPVPType::Airfight, .report = "20001"}));
                                   }});

}  // namespace
}  // namespace game::replay_hud
