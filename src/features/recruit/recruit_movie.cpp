/*
 * Times the movie as four acts whose shares add up to the whole length. ShowResult is the
 * timeline: tweens, sounds and particles run on their own, and Hold only waits. A tap sets
 * skipped_, after which each Hold returns at once, and a tap before the last act leaves the
 * curtain shut. The stage is set behind the closed curtain, so it is ready for the opening.
 */
#include "features/recruit/public/recruit_movie.h"

#include <algorithm>

#include "engine/draw/text_direction.h"
#include "engine/scene/world.h"
#include "engine/ui/sprite.h"
#include "engine/ui/tween.h"
#include "shell/audio_manager.h"
#include "tables/rows/heroes.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/heroes/hero_show.h"
#include "widgets/stage/model.h"

// The scene between a draw of heroes and its result.
namespace game::recruit {
namespace {

// The acts, as shares of the movie's length.
constexpr float kClosing = 0.14f, kLighting = 0.42f, kSuspense = 0.12f, kOpening = 0.32f;
constexpr float kCurtainsApart = 1000, kLanternStep = 112, kLanternsAbove = 700;
constexpr int32_t kCurtainSound = 210004, kFirstChime = 220017, kChimes = 6;
constexpr Color kUnlit = Color::Hex(0x3F2E4B);

// Null for what is not a whole hero; LightLantern then uses rarity 0.
Ptr<const HeroTemplateVO> RowOfDrawnHero(const RecruitHeroInfo& info) {
  if (!RecruitDataCenter::IsHero(info.isFragment)) return nullptr;
  return HeroTemplateVODataCenter::GetTemplateVO(info.heroId, false);
}

template <class T>
Ref<T> PartOf(const Node& lantern, std::string_view name) {
  return lantern.FindInTree(name)->GetComponent<T>();
}

const ComponentClass<UIRecruitResultMoviePanel, &UIRecruitResultMoviePanel::OnClick> kMovieClass;

}  // namespace

Routine UIRecruitResultMoviePanel::ShowResult(EmRecruitMovieType type, Shared<GC_Hero_Recruit_Msg> answer) {
  if (type == EmRecruitMovieType::none) co_return;
  const auto& heroes = *answer->recruitHeroList;
  const size_t count = std::min(heroes.size(), lanterns->Children().size());
  skipped_ = false;
  node().SetActive(true);
  reveal->SetActive(false);
  spotlights->SetActive(true);
  MoveCurtains(kCurtainsApart, 0);
  MoveCurtains(0, kClosing * seconds * 0.8f);
  HangLanterns(count);
  co_await Hold(kClosing);

  SetStage(heroes);
  for (size_t i = 0; i < count && !skipped_; ++i) {
    // Each lantern gets an equal part and lights up at its middle: with ten and 3.6 seconds that
    // is 0.15 seconds each, with one the whole 1.5. An empty list never reaches the division.
    const float step = kLighting / static_cast<float>(count);
    co_await Hold(step / 2);
    LightLantern(i, *heroes[i]);
    co_await Hold(step / 2);
  }
  co_await Hold(kSuspense);

  if (!skipped_) {
    spotlights->SetActive(false);
    // Curtain and lanterns are quicker than the act, 0.58 and 0.46 of 1.15 seconds by default,
    // which leaves time to see the headliner.
    MoveCurtains(kCurtainsApart, kOpening * seconds * 0.5f);
    TweenPosition::Start(*lanterns, kOpening * seconds * 0.4f, {0, kLanternsAbove, 0}).easing =
        Easing::EaseIn;
    headliner->Play("ShengLi01", true);  // it celebrates
    burst->Play();
    confetti->Play();
    AudioMgr::PlaySound(RarityLookOf(RecruitDataCenter::FindMaxRarity(heroes)).sound);
  }
  co_await Hold(kOpening);
}

Routine UIRecruitResultMoviePanel::Hold(float share) {
  // Real time, so a changed game speed does not stretch the movie.
  const double end = world().Clock().real_time + share * seconds;
  while (!skipped_ && world().Clock().real_time < end) co_await NextFrame();
}

void UIRecruitResultMoviePanel::SetStage(RecruitDataCenter::Heroes heroes) {
  const int32_t rarity = RecruitDataCenter::FindMaxRarity(heroes);
  reveal->SetActive(true);
  rays->SetColor(RarityLookOf(rarity).light.WithAlpha(rays->Alpha()));
  for (const auto& hero : heroes) {
    const auto row = RowOfDrawnHero(*hero);
    // The first hero of the highest rarity wins a tie; later ones are not loaded.
    if (row && row->heroRarity == rarity) return headliner->Load(ModelAssetOf(row->model, true));
  }
}

void UIRecruitResultMoviePanel::HangLanterns(size_t count) {
  for (size_t i = 0; i < lanterns->Children().size(); ++i) {
    Node& lantern = *lanterns->Children()[i];
    lantern.SetActive(i < count);
    // Centred about x = 0: of ten, the first hangs 4.5 steps or 504 from the middle, and x * x /
    // 2400 lifts it by 106, so the ends stand higher than the middle. ReadingWay mirrors the row.
    const float x = (static_cast<float>(i) - static_cast<float>(count - 1) / 2) * kLanternStep * ReadingWay();
    lantern.SetPosition(
        {x, x * x / 2400 + (i % 2 == 0 ? -20.0f : 40.0f), 0});  // a garland, high and low in turn
    lantern.SetScale(count == 1 ? 2.2f : 1.2f);
    PartOf<UISprite>(lantern, "paper")->SetColor(kUnlit);
    PartOf<UISprite>(lantern, "halo")->SetShown(false);
  }
  lanterns->SetPosition({0, kLanternsAbove, 0});
  // Longer than the closing act, so the garland is still settling when the lighting begins.
  TweenPosition::Start(*lanterns, kClosing * seconds * 1.2f, {}).easing = Easing::Overshoot;
}

void UIRecruitResultMoviePanel::LightLantern(size_t index, const RecruitHeroInfo& hero) {
  const Node& lantern = *lanterns->Children()[index];
  const auto row = RowOfDrawnHero(hero);
  const RarityLook& look = RarityLookOf(row ? row->heroRarity : 0);
  const auto paper = PartOf<UISprite>(lantern, "paper"), halo = PartOf<UISprite>(lantern, "halo");
  paper->SetSprite(look.lantern);
  // White drops the unlit tint, which would darken the new sprite.
  paper->SetColor(Color::Hex(0xFFFFFF));
  paper->node().SetScale(1.4f);
  TweenScale::Start(paper->node(), 0.25f, {1, 1, 1}).easing = Easing::EaseOut;
  halo->SetShown(true);
  halo->SetColor(look.light);
  if (row && row->heroRarity > 1) PartOf<UIParticleEffect>(lantern, "flash")->Play();
  // Spreads six sounds over all the places: with ten lanterns, the indices 0 to 9 add 0, 0, 1, 1,
  // 2, 3, 3, 4, 4, 5.
  AudioMgr::PlaySound(kFirstChime + static_cast<int32_t>(index) * kChimes /
                                        static_cast<int32_t>(lanterns->Children().size()));
}

void UIRecruitResultMoviePanel::MoveCurtains(float gap, float time) {
  TweenPosition::Start(*curtainLeft, time, {-gap, 0, 0}).easing = Easing::EaseInOut;
  TweenPosition::Start(*curtainRight, time, {gap, 0, 0}).easing = Easing::EaseInOut;
  if (time > 0) AudioMgr::PlaySound(kCurtainSound);
}

Routine RecruitHost::ShowRecruitMovie(Shared<GC_Hero_Recruit_Msg> answer) {
  const auto& heroes = *answer->recruitHeroList;
  co_await moviePanel->ShowResult(RecruitDataCenter::ChooseRecruitResultMovie(heroes, heroes.size() == 1),
                                  answer);
}

}  // namespace game::recruit
