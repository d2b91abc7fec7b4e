/*
 * Holds the two panels of the Summit War and the items in their lists. The main panel shows the
 * player's standing and the level in front; it fills the MapScreen slot, through which the ring
 * tells it to refresh. The choice panel takes a level index, enters that level, asks for its waves
 * and fills one grid with waves and another with lent heroes as the data arrives. A wave item
 * starts the fight, taking the level from the shared state and the wave from its own data, so the
 * level must have been entered first.
 */
#include "data/mirror.h"
#include "data/pvp/fight.h"
#include "data/role/role_data_center.h"
#include "data/war_highest/warhighest_data_center.h"
#include "data_types/PLAYERINFO.h"
#include "data_types/WarHighestMyRank.h"
#include "data_types/WarHighestMyScore.h"
#include "data_types/WarHighestWaveDataList.h"
#include "engine/scene/node.h"
#include "engine/ui/markup.h"
#include "engine/ui/sprite.h"
#include "enums/battle.h"
#include "features/war_highest/map_scene.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/WarHighestChoosePanel.h"
#include "panels/WarHighestPveUIpanel.h"
#include "protocol/shown_skin.h"
#include "shell/event_date.h"
#include "shell/game_state.h"
#include "shell/screen_slot.h"
#include "shell/toast.h"
#include "tables/rows/heroes.h"
#include "tables/rows/war_highest.h"
#include "tables/rows/waves.h"
#include "tables/rules/waves.h"
#include "tables/static_data_center.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/players/player_tag.h"
#include "widgets/stage/enhance_show.h"

namespace game::war_highest {
namespace {

using WarHighest = WarhighestDataCenter;

// A level without a table row gets an empty name.
std::string NameOfLevel(int32_t levelId) {
  const auto row = WarhighestTemplateVODataCenter::GetTemplateVO(levelId, true);
  return row ? TextOf(row->levelName) : "";
}

// Zero and below read as no score yet.
std::string ScoreText(int32_t score) {
  return score > 0 ? TextOf("WarHighest_LevelScore", score) : TextOf("WarHighest_NoScore");
}

// The player's standing, and the level whose boss is in front.
class WarhighestPveUIpanel : public PanelOf<panels::WarHighestPveUIpanel>, public MapScreen {
 public:
  void OnOpen() override {
    // From here on the ring's SelectedOnLevel callback can reach this panel through the slot.
    Keep(ScreenSlot<MapScreen>::Fill(*this));
    Watch(EmDataType::WarHighestMyScore, &WarhighestPveUIpanel::SetTotalScore);
    // A new score changes two things, the total and the score of the level in front, hence the
    // second watch on the same data.
    Watch(EmDataType::WarHighestMyScore, &WarhighestPveUIpanel::ShowLevelInFront);
    Watch(EmDataType::WarHighestMyRank, &WarhighestPveUIpanel::SetMyRank);
    Watch(EmDataType::PLAYERINFO, &WarhighestPveUIpanel::SetMyRoleInfo);
  }

  // What covers the panel covers the bosses as well.
  void OnResume() override { ShowStage(true); }
  void OnPause() override { ShowStage(false); }

  // Inside the map scene, closing means leaving the scene. The panel closes by itself only where
  // that scene is not running.
  void CloseClick() override {
    if (const auto scene = LevelManagerWarhighest::instance()) return scene->GoBack();
    UIPanelCtrlBase::CloseClick();
  }

  void ShowLevelInFront() override {
    // Score data can arrive with no ring there, or with no level at its centre; the labels then
    // stay as they are.
    const auto ring = EnhanceShow::instance();
    const auto level = ring ? WarHighest::GetWarhighestLevelDataByIndex(ring->centerModelIndex()) : nullptr;
    if (!level) return;
    levelNameLabel->SetText(NameOfLevel(level->levelId));
    curLevelScore->SetText(ScoreText(level->levelScore));
    levelOpenTipsLabel->SetText(TextOf(level->isOpen == 1 ? "WarHighest_Open" : "WARHIGHEST_OPENTIPS_WHATDAY",
                                       WeekdayText(level->levelId)));
  }

 private:
  static void ShowStage(bool shown) {
    if (const auto level = SceneStage::Current()) level->stage->SetActive(shown);
  }
  // Groups the digits, so 1234567 reads 1,234,567.
  void SetTotalScore() { totalScore->SetText(Format("{0:N0}", WarHighest::State().totalScore)); }
  void SetMyRank() {
    const int32_t rank = WarHighest::State().rank;
    // A rank of 0 or less means that the player has no place yet.
    rankNumLable->SetText(rank > 0 ? Join(rank) : TextOf("WarHighest_NoRank"));
  }
  void SetMyRoleInfo() {
    player->Show(PlayerLook::Own());
    headFrameCtrl->SetHeadIconFrame(RoleDataCenter::Info().roleKey);
  }

  Field<PlayerTag> player{"player"};
  Field<HeadIconFrameCtrl> headFrameCtrl{"headFrameCtrl"};
  Field<UILabel> rankNumLable{"rankNumLable"};
  Field<UILabel> totalScore{"totalScore"};
  Field<UILabel> levelNameLabel{"levelNameLabel"};
  Field<UILabel> levelOpenTipsLabel{"levelOpenTipsLabel"};
  Field<UILabel> curLevelScore{"curLevelScore"};
};

// Of the last monsters of a wave, which are the strongest.
int32_t PictureOfLast(const BattleNormalSetVO& wave) {
  // Each big wave that has groups overwrites the result with the monster of its last group, and an
  // empty one changes nothing. Big waves ending in monsters 11 and 25, followed by an empty one,
  // give 25.
  int32_t last = 0;
  for (const BigWave& big : ReadSpawns(wave.monster)) {
    if (!big.groups.empty()) last = big.groups.back().monster;
  }
  // If no monster was found, the lookup runs with 0. A missing row gives picture 0.
  const auto monster = MonsterTemplateVODataCenter::GetTemplateVO(last, true);
  return monster ? monster->pictureID : 0;
}

// A wave of the chosen level: the player's score, the best one of all, and the way into the fight.
class WarhighestWaveItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto wave = Data<WarhighestWaveBean>();
    const auto row = BattleNormalSetVODataCenter::GetTemplateVO(wave->waveId, false);
    // Without a table row the wave counts as an ordinary one and is named by its index.
    const bool extreme = row && row->isXtreme == kExtreme;
    waveName->SetText(extreme ? TextOf("WarHighest_Extreme") : TextOf("WarHighest_Wave", wave->waveIndex));
    node().GetComponent<UISprite>()->SetSprite(extreme ? "ui/card_kraft" : "ui/well");
    // An open wave shows its score or the text for none. A closed wave shows a score if it has one
    // and is otherwise left blank, so it does not seem to be waiting for an attempt.
    score->SetText(wave->isOpen == 1 || wave->score > 0 ? ScoreText(wave->score) : "");
    // An empty name means that nobody holds the best score. Names are escaped so that markup
    // characters in them appear as text and do not format the label.
    best->SetText(wave->bestRoleName.empty()
                      ? TextOf("WarHighest_NoBest")
                      : TextOf("WarHighest_Best", EscapeMarkup(wave->bestRoleName), wave->bestScore));
    if (row) foe->SetImage(PictureOfLast(*row));
    lock->SetActive(wave->isOpen != 1);
    fightButton->SetActive(wave->isOpen == 1);
  }

  void OnFightClick() {
    const auto wave = Data<WarhighestWaveBean>();
    // The button is hidden on closed waves, and the handler tests the same condition again before
    // anything is sent.
    if (wave->isOpen != 1) return Toast("Warhighest_levelIsOpen");
    WarHighest::MeetWave(wave);
    // The level id comes from the shared state and not from the wave, so it relies on the choice
    // panel's EnterLevel.
    WarhighestCGMessage::CG_WarHighest_Start(WarHighest::State().curEnterLevelID, wave->waveId, true,
                                             BeginFight({.type = BattleType::WARHIGHEST_BATTLE}));
  }

 private:
  static constexpr int32_t kExtreme = 1;
  Field<UIImageCtrl> foe{"foe"};
  Field<UILabel> waveName{"waveName"};
  Field<UILabel> score{"score"};
  Field<UILabel> best{"best"};
  Field<Node> lock{"lock"};
  Field<Node> fightButton{"fightButton"};
};

// A hero whom the level lends.
class WarhighestHeroItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto hero = Data<HeroAttributeBean>();
    const auto row = StaticDataCenter::GetHeroTemplate(hero->heroId);
    // A hero without a template leaves the portrait untouched.
    if (!row) return;
    // Id and star come from the template, while the skin is worked out from the lent hero's own
    // data.
    portrait->SetPortrait(row->heroID, row->star, ShownSkin(*hero));
    portrait->SetSourceType(ItemInfo::HeroSourceType{hero->isTrial});
  }

 private:
  Field<HeroPortraitCtrl> portrait{"portrait"};
};

// A level's waves, and the heroes that it lends. Its argument is the level's index in the week.
class WarhighestChooseUIPanel : public PanelOf<panels::WarHighestChoosePanel> {
 public:
  void OnOpen(int32_t index) override {
    level_ = WarHighest::GetWarhighestLevelDataByIndex(index);
    // An unknown index stops here, before any watch or request is set up. The methods below can
    // therefore use level_ without testing it.
    if (!level_) return;
    levelNameLabel->SetText(NameOfLevel(level_->levelId));
    levelGameModeTips->SetText(TextOf(Join("warhighest_gamemode_", level_->gameMode)));
    // Marks the level as entered, which the fight request relies on. CloseClick takes it back with
    // 0.
    WarHighest::EnterLevel(level_->levelId);
    Watch(EmDataType::WarHighestMyScore, &WarhighestChooseUIPanel::ShowScores);
    Watch(EmDataType::WarHighestWaveDataList, &WarhighestChooseUIPanel::UpdateLevelData);
    AskWith(&WarhighestChooseUIPanel::Ask);
  }

  void CloseClick() override {
    // Without this reset the map scene would take the level as still entered and open this panel
    // again when it next builds its bosses.
    WarHighest::EnterLevel(0);
    UIPanelCtrlBase::CloseClick();
  }

 private:
  void Ask() { WarhighestCGMessage::CG_WarHighest_Wave(level_->levelId, true); }
  void ShowScores() {
    // Looked up again by id, so a level entry that has been replaced since opening is read with
    // its new score. A missing one counts as 0.
    const auto level = WarHighest::GetWarhighestLevelDataByLevelID(level_->levelId);
    curLevelScore->SetText(ScoreText(level ? level->levelScore : 0));
    const int32_t total = WarHighest::State().totalScore;
    totalScore->SetText(total > 0 ? TextOf("WarHighest_AllStages", total) : "");
  }
  void UpdateLevelData() {
    const auto waves = WarHighest::GetCurLevelWaveInfo(level_->levelId);
    // Without waves the wave list keeps its content; the heroes are set in either case.
    if (waves) wavelist->SetInfoList(*waves, waveItem);
    herogrid->SetInfoList(ItemsOf(WarHighest::GetHerolist(level_->levelId)), heroItem);
  }

  Field<UILabel> levelNameLabel{"title"};
  Field<UILabel> levelGameModeTips{"levelGameModeTips"};
  Field<UILabel> curLevelScore{"curLevelScore"};
  Field<UILabel> totalScore{"totalScore"};
  Field<UISuperGrid> wavelist{"wavelist"};
  Field<WarhighestWaveItem> waveItem{"waveItem"};
  Field<UISuperGrid> herogrid{"herogrid"};
  Field<WarhighestHeroItem> heroItem{"heroItem"};
  // Set once in OnOpen and afterwards used for its levelId.
  Shared<WarhighestBean> level_;
};

const ComponentClass<WarhighestWaveItem, &WarhighestWaveItem::OnFightClick> kWaveItem;
const ComponentClass<WarhighestHeroItem> kHeroItem;
const PanelClass<WarhighestPveUIpanel> kMapPanel(panels::WarHighestPveUIpanel);
const PanelClass<WarhighestChooseUIPanel> kChoosePanel(panels::WarHighestChoosePanel);

// Both samples start from the map scene, because the panels depend on its ring and on the levels
// it loads.
void EnterMap() { GameStateManager::Instance().Start(SceneStart::Warhighest); }
const PanelSample kMapSample(panels::WarHighestPveUIpanel, {.player = "veteran", .before = EnterMap});
// The argument 0 is the index of the week's first level.
const PanelSample kChooseSample(panels::WarHighestChoosePanel,
                                {.player = "veteran", .before = EnterMap, .args = [] { return Args{0}; }});

}  // namespace
}  // namespace game::war_highest
