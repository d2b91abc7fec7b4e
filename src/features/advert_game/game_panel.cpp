/*
 * Draws what lies over the shooting game and moves it on from round to round. The scene publishes
 * damage, loot and general updates, which become jumping numbers, dropped pieces and a collecting
 * run. Collecting lets the pieces fly for 0.2 seconds, rewrites the counts, waits a second and
 * then asks the scene for the next round. Counts, round and level are read from the scene's game
 * each time they are written, so the panel keeps no tally of its own. Without a scene those steps
 * do nothing.
 */
#include "data/pvp/journey.h"
#include "data_types/ADGameUpdateData.h"
#include "data_types/ADGameUpdateDmg.h"
#include "data_types/ADGameUpdateLoot.h"
#include "engine/scene/world.h"
#include "engine/ui/tween.h"
#include "features/advert_game/game_scene.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UIADGamePanel.h"
#include "shell/game_state.h"
#include "shell/texts.h"
#include "widgets/parts/show_count.h"

namespace game::advert_game {
namespace {

// A number that jumps up to one side and falls.
class UIADGameDmg : public Component {
 public:
  // The object is used again and again, so the time has to start from 0 and the node has to be
  // shown once more.
  void Show(int32_t damage, Vec3 at) {
    node().SetWorldPosition(at);
    node().GetComponent<UILabel>()->SetText(Join(damage));
    direction_ = {world().Chance().Float(-1, 1), 1};
    seconds_ = 0;
    node().SetActive(true);
  }

  // At full rise the number climbs 100 in 0.1 seconds and then falls 130 in 0.2, ending about 30
  // below its start. The sideways part of the direction uses the same speeds, so with x at 1 it
  // drifts 230. After 0.3 seconds the node is hidden and can be reused.
  void OnUpdate() override {
    constexpr float kUpSeconds = 0.1f, kFallSeconds = 0.2f, kUpSpeed = 1000, kFallSpeed = 650;
    const float delta = world().Clock().delta;
    seconds_ += delta;
    const bool falls = seconds_ > kUpSeconds;
    const Vec2 way = Vec2{direction_.x, falls ? -1.0f : 1.0f} * ((falls ? kFallSpeed : kUpSpeed) * delta);
    node().SetPosition(node().Position() + Vec3{way.x, way.y, 0});
    if (seconds_ > kUpSeconds + kFallSeconds) node().SetActive(false);
  }

 private:
  Vec2 direction_;
  float seconds_ = 0;
};

// One of the five heroes with his pieces. He is grey until they are complete, and then beckons.
class UIADGameHeroItem : public Component {
 public:
  Field<UISprite> icon{"icon"};

  // With 10 needed, 9 leave the hero grey, while 10 or more make him ready. Gray() repeats the
  // outcome of the last call, so it is only as recent as the last WritePieces.
  void SetNumber(int32_t current, int32_t needed) {
    part::ShowCount(number_, current, needed);
    gray_ = current < needed;
    icon->SetGray(gray_);
    frame_->SetGray(gray_);
    ready_->SetActive(!gray_);
  }
  bool Gray() const { return gray_; }

 private:
  Field<Node> ready_{"ready"};
  Field<UISprite> frame_{"frame"};
  Field<UILabel> number_{"number"};
  bool gray_ = true;
};

// A piece that has dropped. It lies on the ground until it is collected, and then flies to its hero.
class ADGameLootItem : public Component {
 public:
  Field<UISprite> icon{"icon"};

  // The start is given in world coordinates, but the lift of 100 is added in those of the parent.
  // The aim must be cleared, or a reused piece would fly off to its former hero at once.
  void Drop(Vec3 from, float aside) {
    node().SetWorldPosition(from);
    node().SetPosition(node().Position() + Vec3{0, 100, 0});
    speed_ = {aside, 260};
    aim_ = nullptr;
    node().SetActive(true);
  }
  // The flight is timed from here, whatever the piece was doing before.
  void SetAim(const Ref<Node>& aim) {
    aim_ = aim;
    seconds_ = 0;
  }

  void OnUpdate() override {
    constexpr float kGravity = 1100, kGround = -122, kFlySeconds = 0.2f, kHaste = 5;
    const float delta = world().Clock().delta;
    // In each frame the piece covers a share of the way that still remains, growing from 0 to all
    // of it at 0.2 seconds; after 0.1 seconds the share is half. The aim is read anew each time,
    // so a hero who moves is still met.
    if (aim_) {
      const Vec3 way = aim_->WorldPosition() - node().WorldPosition();
      node().SetWorldPosition(node().WorldPosition() + way * std::clamp(seconds_ * kHaste, 0.0f, 1.0f));
      seconds_ += delta;
      if (seconds_ > kFlySeconds) node().SetActive(false);
      return;
    }
    // A piece rests once it is on the ground and no longer rising. The test of the speed lets one
    // that starts below the ground still jump up.
    if (node().Position().y <= kGround && speed_.y <= 0) return;
    speed_.y -= kGravity * delta;
    // With a starting speed of 260 the piece rises about 31 before it falls. Clamping to the
    // ground puts it exactly on the height that the test above takes for rest.
    const Vec3 at = node().Position() + Vec3{speed_.x, speed_.y, 0} * delta;
    node().SetPosition({at.x, std::max(at.y, kGround), 0});
  }

 private:
  Ref<Node> aim_;
  Vec2 speed_;
  float seconds_ = 0;
};

// The hero's pieces, the round and the numbers over the game. It also leads the game from round to round.
class UIADGamePanel : public PanelOf<panels::UIADGamePanel> {
 public:
  UIADGamePanel() { motion = PanelMotion::None; }

  void OnOpen() override {
    Listen(EmDataType::ADGameUpdateData, &UIADGamePanel::CollectLoot);
    Listen(EmDataType::ADGameUpdateLoot, &UIADGamePanel::ShowLoot);
    Listen(EmDataType::ADGameUpdateDmg, &UIADGamePanel::ShowDmg);
    loot_count_ = 0;
    loots_.HideFrom(0);
    // Forgetting the last announcement lets WritePieces announce a round already under way when
    // the panel opens.
    announced_round_ = 0;
    WritePieces();
  }

  // The back key, too.
  void CloseClick() override { OnBackToCity(); }

  void OnBackToCity() {
    if (const auto scene = LevelManagerADGame::instance()) scene->Clear();
    GoBack();
  }

  // The first of the heroes is the player's own figure, which his pieces raise by a level.
  void OnClickHero() {
    // The grey state guards the step, since it says whether the pieces suffice. The counts are
    // rewritten at once, without waiting for an update from the scene.
    const auto scene = LevelManagerADGame::instance();
    if (!scene || hero_icons_[0]->Gray()) return;
    scene->PlayerLvUp();
    WritePieces();
  }

  void OnCollectLoot() { CollectLoot(); }

 private:
  // The pieces on the ground fly to their heroes, where they are counted. Then the game goes on.
  void CollectLoot() {
    // Piece i and entry i of `loot_heroes_` belong together, because ShowLoot adds both in the
    // same step.
    for (size_t i = 0; i < loot_count_; ++i) {
      loots_.At(i, loot_).SetAim(&hero_icons_[loot_heroes_[i]]->node());
    }
    CancelCall(&UIADGamePanel::EndCollecting);
    constexpr double kFlight = 0.2;
    // The delay equals the flight time in ADGameLootItem, so the counts change as the pieces
    // arrive. With nothing on the ground there is no flight to wait for.
    loot_count_ == 0 ? EndCollecting() : CallLater(&UIADGamePanel::EndCollecting, kFlight);
    loot_count_ = 0;
    loot_heroes_.clear();
  }

  void EndCollecting() {
    WritePieces();
    constexpr double kPause = 1;
    // A further update within the pause starts it again instead of leaving two calls for a round.
    CancelCall(&UIADGamePanel::Next);
    CallLater(&UIADGamePanel::Next, kPause);
  }

  void Next() {
    // Looked up again, as the scene may have gone during the pause.
    const auto scene = LevelManagerADGame::instance();
    if (!scene) return;
    scene->NextRound();
    WritePieces();
  }

  void WritePieces() {
    const auto scene = LevelManagerADGame::instance();
    if (!scene) return;
    const Shooting& game = scene->Game();
    for (size_t i = 0; i < hero_icons_.size(); ++i)
      hero_icons_[i]->SetNumber(game.Pieces()[i], Shooting::kPieces);
    // Before the first round the number is 0, which is shown as 1.
    level_->SetText(TextOf("AdGame_Round", std::max(game.Round(), 1), Shooting::kRounds));
    player_level_->SetText(TextOf("Level_Short", game.Level()));
    // This runs after many kinds of change, so the exchange remembers the round and lets each new
    // one be announced once. Round 0 is remembered but gets no banner.
    if (std::exchange(announced_round_, game.Round()) != game.Round() && game.Round() > 0)
      Announce(game.Round());
  }

  void Announce(int32_t round) {
    banner_text_->SetText(round == Shooting::kRounds ? TextOf("AdGame_LastRound")
                                                     : TextOf("AdGame_Begin", round));
    banner_->SetActive(true);
    UITweener::Begin<TweenScale>(*banner_, 0.3f);
    // Otherwise the call left from an earlier banner could hide this one too soon.
    CancelCall(&UIADGamePanel::HideBanner);
    CallLater(&UIADGamePanel::HideBanner, 1.6);
  }
  void HideBanner() { banner_->SetActive(false); }

  void ShowLoot(Vec3 at) {
    const auto scene = LevelManagerADGame::instance();
    if (!scene) return;
    // The counts come per hero: 2 for the first and 1 for the third make three pieces, with 0, 0
    // and 2 added to `loot_heroes_`.
    const auto dropped = scene->Game().TakeLoot();
    for (size_t hero = 0; hero < hero_icons_.size(); ++hero) {
      for (int32_t i = 0; i < dropped[hero]; ++i) {
        ADGameLootItem& item = loots_.At(loot_count_++, loot_);
        loot_heroes_.push_back(hero);
        item.icon->SetSprite(hero_icons_[hero]->icon->SpriteName());
        item.Drop(at, world().Chance().Float(-90, 90));
      }
    }
  }

  void ShowDmg(int32_t damage, Vec3 at) {
    constexpr size_t kNumbers = 24;
    // The copies are used in a ring, so the 25th number takes the place of the first. As one lasts
    // only 0.3 seconds, it is cut short only if 24 more hits follow within that time.
    numbers_.At(next_number_, damage_).Show(damage, at);
    next_number_ = (next_number_ + 1) % kNumbers;
  }

  Field<UILabel> level_{"levelLbl"};
  Field<UILabel> player_level_{"playerlvLbl"};
  Field<Node> banner_{"banner"};
  Field<UILabel> banner_text_{"bannerText"};
  Field<UIADGameDmg> damage_{"dmgObj"};
  Field<ADGameLootItem> loot_{"loot"};
  Field<std::vector<Ref<UIADGameHeroItem>>> hero_icons_{"heroIcons"};
  Copies<UIADGameDmg> numbers_;
  Copies<ADGameLootItem> loots_;
  std::vector<size_t> loot_heroes_;  // of those that lie there
  size_t loot_count_ = 0, next_number_ = 0;
  int32_t announced_round_ = 0;
};

const ComponentClass<UIADGameDmg> kDamageClass;
const ComponentClass<UIADGameHeroItem> kHeroItemClass;
const ComponentClass<ADGameLootItem> kLootClass;
const PanelClass<UIADGamePanel, &UIADGamePanel::OnBackToCity, &UIADGamePanel::OnClickHero,
                 &UIADGamePanel::OnCollectLoot>
    kGamePanel(panels::UIADGamePanel);
// The panel draws from the scene, so the sample starts that scene first.
const PanelSample kGameSample(panels::UIADGamePanel, {.before = [] {
                                GameStateManager::Instance().StartWithPanel(SceneStart::ADGame,
                                                                            panels::UIADGamePanel, false);
                              }});

}  // namespace
}  // namespace game::advert_game
