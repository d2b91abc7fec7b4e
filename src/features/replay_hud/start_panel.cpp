/*
 * Presents both sides before a fight, each with its player, power, pet and heroes, and closes by
 * itself once the replay is ready. OnOpen fills the two halves from the PvpDataCenter state,
 * compares their power and starts the entrance; OnUpdate counts down and then waits for loading
 * and for the replay scene. The state therefore has to be filled before the panel opens, which the
 * sample at the end does by hand.
 */
#include "data/items/quality.h"
#include "data/mirror.h"
#include "data/pvp/pvp_data_center.h"
#include "data/pvp/replay_scene.h"
#include "data/role/role_data_center.h"
#include "data/year_boss/hit_plannner_data_center.h"
#include "engine/scene/world.h"
#include "enums/modes.h"
#include "framework/anim/entrance.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/PvpPanelStart.h"
#include "protocol/pvp.h"
#include "shell/game_state.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "tables/rows/heroes.h"
#include "tables/rows/pets.h"
#include "tables/rows/year_boss.h"
#include "tables/static_data_center.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/live_values.h"
#include "widgets/players/player_tag.h"

namespace game::replay_hud {
namespace {

int64_t GetFightCap(const PvpPlayerInfo& info) {
  int64_t power = 0;
  for (const auto& hero : ItemsOf(info.heroBeanList)) power += hero->fightCap;
  return power;
}

// One side before the fight: the player, his pet and his heroes.
class PvpPanelStartInfo : public Component {
 public:
  void Init(const PvpPlayerInfo& info, bool showFirst) {
    player_->Show({.name = info.name,
                   .image = info.image,
                   .headFrameId = info.imageFrame,
                   .level = info.hidesLevel ? 0 : info.level,
                   .hall = info.hall});
    // The hidden marker replaces the sum here, so it serves both as the sign for question marks
    // and as part of the test for the boss below.
    const int64_t power = info.hidesPower ? PlayerLook::kHiddenPower : GetFightCap(info);
    power_->SetText(power == PlayerLook::kHiddenPower ? "???????" : Format("{0:N0}", power));
    first_->SetActive(showFirst);
    // Without a god beast there is no row, and the picture is hidden; a row without a head icon is
    // treated alike.
    const auto pet =
        info.godBeast ? PetTemplateVODataCenter::GetTemplateVO(info.godBeast->petId, false) : nullptr;
    pet_->node().SetActive(pet && pet->headIcon > 0);
    if (pet && pet->headIcon > 0) pet_->SetImage(pet->headIcon);
    ShowHeroes(ItemsOf(info.heroBeanList));
    // This has to follow ShowHeroes, which would otherwise paint the heroes' own faces over the
    // boss's.
    if (power == PlayerLook::kHiddenPower && PvpDataCenter::pvpType() == EmPVPType::HitPlannner) {
      ShowBoss(info.name);
    }
  }

 private:
  void ShowHeroes(const std::vector<Shared<HeroBean>>& heroes) {
    // At least one place is kept, even if the tables give a formation size of 0.
    const size_t places = static_cast<size_t>(std::max(StaticDataCenter::maxFormationSize(), 1));
    if (heroes.empty()) LogWarning("There is no hero in list.");
    if (heroes.size() > places) LogWarning("Too many(", heroes.size(), ") actors in list.");
    // Surplus heroes are logged and left out: with 6 places and 8 heroes, the first 6 are shown.
    const size_t shown = std::min(heroes.size(), places);
    for (size_t i = 0; i < shown; ++i) {
      HeroPortraitCtrl& portrait = portraits_.At(i, portrait_);
      portrait.node().SetActive(true);
      portrait.SetPortrait(heroes[i]->heroId, heroes[i]->traitLv, heroes[i]->skinId);
    }
    portraits_.HideFrom(shown);
  }

  // The anniversary boss wears his own face over the hero who fights for him.
  void ShowBoss(std::string_view name) {
    const auto boss = HitPlannnerDataCenter::GetCurPlannnerVO();
    // Without a current boss or a template for his hero, the portraits stay as ShowHeroes left
    // them.
    if (!boss || !StaticDataCenter::GetHeroTemplate(boss->heroId)) return;
    for (const Ref<HeroPortraitCtrl>& portrait : portraits_) {
      portrait->SetPortrait(MUtils::Colored(MUtils::GetHeroQualityColor(0), name), boss->headPortrait, 0);
    }
  }

  Field<PlayerTag> player_{"player"};
  Field<UILabel> power_{"labelFightCap"};
  Field<Node> first_{"goFirst"};
  Field<UIImageCtrl> pet_{"beastCtrl"};
  Field<HeroPortraitCtrl> portrait_{"itemTemplate"};
  Copies<HeroPortraitCtrl> portraits_;
};

// Both sides fly in before a fight. With the replay behind it, the panel closes by itself.
class PvpPanelStart : public PanelOf<panels::PvpPanelStart> {
 public:
  // The entrance component does the flying in, so the panel has no motion of its own.
  PvpPanelStart() { motion = PanelMotion::None; }

  void OnOpen() override {
    const PvpState& fight = PvpDataCenter::State();
    // A tie counts for the left, so exactly one side is marked as first. The true sums are
    // compared, even where the shown power is hidden.
    const bool leads = GetFightCap(fight.leftInfo) >= GetFightCap(fight.rightInfo);
    left_->Init(fight.leftInfo, leads);
    right_->Init(fight.rightInfo, !leads);
    entrance_->Play();
    // 0.3 + 1.2 = 1.5 seconds from opening to the earliest close.
    seconds_left_ = kFlySeconds + kVersusSeconds;
  }

  void OnUpdate() override {
    seconds_left_ -= world().Clock().delta;
    // The countdown runs on below zero during a slow load, so the panel closes on the first update
    // that finds loading done and the scene in its slot.
    const bool is_due = seconds_left_ <= 0 && !GameStateManager::Instance().IsLoading();
    if (is_due && ScreenSlot<PvpReplayScene>::Get()) ClosePanel();
  }

 private:
  static constexpr float kFlySeconds = 0.3f, kVersusSeconds = 1.2f;

  Field<PvpPanelStartInfo> left_{"leftInfo"};
  Field<PvpPanelStartInfo> right_{"rightInfo"};
  Field<UIEntrance> entrance_{"entrance"};
  float seconds_left_ = 0;
};

const ComponentClass<PvpPanelStartInfo> kStartInfoClass;
const PanelClass<PvpPanelStart> kStartPanel(panels::PvpPanelStart);

// Fills the shared state rather than the arguments, since OnOpen reads both sides from there.
Args SampleSides() {
  PvpState& fight = PvpDataCenter::State();
  const auto side = [](PvpPlayerInfo& info, std::string_view name, int32_t image, int32_t pet,
                       std::initializer_list<int32_t> heroes) {
    constexpr int32_t kMember = 16;
    // Starting from a fresh value drops whatever an earlier fight had left, such as hidden power
    // or extra heroes.
    info = PvpPlayerInfo();
    info.name = name;
    info.level = 61;
    info.image = image;
    info.hall = {.blue_level = 5, .blue_state = kMember};
    info.godBeast = MakeShared<RolePet>();
    info.godBeast->petId = pet;
    for (const int32_t id : heroes) {
      HeroBean& hero = *info.heroBeanList->emplace_back(MakeShared<HeroBean>());
      hero.heroId = id;
      // Each id listed below needs a hero template, as its star is read without a check.
      hero.traitLv = StaticDataCenter::GetHeroTemplate(id)->star;
      // Makes powers that differ by hero: 10094 gives 4000 + 94 = 4094. The left side adds up to
      // 24414 and the right to 20770, so the left is marked as first.
      hero.fightCap = 4000 + id % 1000;
    }
  };
  side(fight.leftInfo, RoleDataCenter::Info().name, RoleDataCenter::Info().image, 1,
       {10094, 10024, 10054, 10064, 10074, 10104});
  side(fight.rightInfo, "Tobin", 1013, 101, {10134, 10144, 10154, 10164, 10174});
  return {};
}
const PanelSample kStartSample(panels::PvpPanelStart, {.args = SampleSides});

}  // namespace
}  // namespace game::replay_hud
