/*
 * Plays two visits to a companion, a bubble game and a nap. In the game, BubbleGame keeps the
 * rules and the panel draws: a count-in sets the game running, each update advances it and shows
 * bubble number n with node copy number n, and a tap goes back into the game under that same
 * number. The nap takes no input and is one routine of timed steps. Both visits finish with
 * EndVisit and then ClosePanel.
 */
#include <algorithm>

#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/palette.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/sprite.h"
#include "engine/ui/tween.h"
#include "engine/ui/typewriter.h"
#include "features/companions/bubble_game.h"
#include "features/companions/companion_rules.h"
#include "framework/anim/capped_time.h"
#include "framework/anim/part_motions.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/panels/top_window.h"
#include "panels/HaremSleepActivityPanel.h"
#include "panels/UIHaremGameTouchPanel.h"
#include "shell/texts.h"
#include "tables/rows/heroes.h"
#include "widgets/live_values.h"
#include "widgets/parts/show_count.h"
#include "widgets/pictures/texture_ctrl.h"
#include "widgets/stage/stand_figure.h"

namespace game::companions {
namespace {

void ShowFigure(UITextureCtrl& figure, int32_t companion) {
  if (const auto hero = HeroTemplateVODataCenter::GetTemplateVO(companion, true))
    figure.SetTexture(hero->model);
}

class UIHaremGameTouchBubble : public Component {
 public:
  Callback<> onPop;

  void Show(const BubbleGame::Bubble& bubble) {
    node().SetActive(bubble.is_there);
    if (!bubble.is_there) return;
    node().SetPosition({bubble.place.x, bubble.place.y, 0});
    // The remembered kind is not enough by itself: it starts as false, so a first soap bubble
    // would match it and get no picture. Age 0 sets the picture for each new bubble; later frames
    // skip it unless the kind changes.
    if (bubble.age == 0 || bubble.has_ink != has_ink_) {
      has_ink_ = bubble.has_ink;
      picture->SetSprite(has_ink_ ? "effects/bubble_ink" : "effects/bubble_soap");
    }
    constexpr float kGrows = 0.25f;  // seconds
    // Growing takes a quarter of a second: at age 0.1 the size is 0.4, and min holds it at 1 from
    // 0.25 on. A popped bubble swells instead, at age 0.1 to 1.1 with an alpha of 0.7, and max
    // keeps the alpha at 0 once a third of a second is over.
    const float size = bubble.is_popped ? 1 + bubble.age : std::min(bubble.age / kGrows, 1.0f);
    picture->node().SetScale({size, size, 1});
    picture->SetAlpha(bubble.is_popped ? std::max(1 - bubble.age * 3, 0.0f) : 1);
  }
  void OnTap() { onPop(); }

 private:
  Field<UISprite> picture{"bubblePicture"};
  bool has_ink_ = false;
};

// A companion blows bubbles. Ten good ones without an accident, and he has had a wonderful time.
class UIHaremGameTouchPanel : public PanelOf<panels::UIHaremGameTouchPanel> {
 public:
  void OnOpen(int32_t companion) override {
    // 0 stands for no particular companion and takes the first of the list, which must then not be
    // empty.
    StandHero(*figure, companion ? companion : Companions().front()->haremdata->heroID);
    constexpr float kEdge = 120;  // for the bubbles' size, and for what they rise
    const Vec2 size = field->Size();
    game_ = std::make_unique<BubbleGame>(static_cast<uint64_t>(world().Chance().Int(1, 1 << 30)),
                                         Vec2{size.x - kEdge, size.y - 2 * kEdge});
    runs_ = false;
    bubbles_.HideFrom(0);
    ShowScore();
    StartRoutine(CountIn(), "countIn");
  }
  // Bubbles have sparks of their own.
  void OnResume() override { TopPanelWindow::StopClickEffect(); }
  void OnPause() override { TopPanelWindow::ResumeClickEffect(); }
  void OnUpdate() override {
    if (!runs_) return;
    game_->Advance(CappedDelta());
    const auto& list = game_->Bubbles();
    for (size_t place = 0; place < list.size(); ++place) {
      // Read before At, which makes the copy and so changes the size. The callback is thus set
      // once for each copy, and it holds the place by value because the loop variable is gone when
      // the tap comes.
      const bool is_new = place >= bubbles_.size();
      UIHaremGameTouchBubble& shown = bubbles_.At(place, bubble);
      if (is_new) shown.onPop = {this, [this, place] { Pop(place); }};
      shown.Show(list[place]);
    }
  }

 private:
  Routine CountIn() {
    countIn->node().SetActive(true);
    for (const std::string& text :
         {TextOf("Companions_Ready"), std::string("3"), std::string("2"), std::string("1")}) {
      countIn->SetText(text);
      countIn->node().SetScale({2, 2, 1});
      TweenScale::Start(countIn->node(), 0.4f, {1, 1, 1});
      co_await Seconds(0.7);
    }
    countIn->node().SetActive(false);
    runs_ = true;
  }

  void Pop(size_t place) {
    // 0 means that the tap changed nothing worth showing. A negative worth goes on, so that an
    // accident also flies and renews the score.
    const int32_t worth = game_->Pop(place);
    if (worth == 0) return;
    FlyPoints(worth, bubbles_.At(place, bubble).node().WorldPosition());
    ShowScore();
    if (game_->IsWon()) StartRoutine(Win(), "win");
  }
  void FlyPoints(int32_t worth, Vec3 from) {
    // Takes the first flight that has landed. With two still in the air and no third copy, free
    // ends at 2 and At makes a new one.
    size_t free = 0;
    while (free < points_.size() && points_.At(free, points).IsPlaying()) ++free;
    MoveToTargetAnimation& flight = points_.At(free, points);
    const auto label = flight.moveObject->GetComponent<UILabel>();
    // A worth of 1 reads +1 and one of -2 reads -2; Pop has already turned 0 away.
    label->SetText(Format("{0:+#;-#}", worth));
    label->SetColor(worth > 0 ? palette::kGainOnDark : palette::kLackOnDark);
    flight.Play(from, score->node().WorldPosition(), {});
  }
  Routine Win() {
    co_await Seconds(0.8);
    EndVisit();
    ClosePanel();
  }

  void ShowScore() {
    score->SetValue(Ratio(game_->Score(), BubbleGame::kGoal));
    part::ShowCount(scoreText, game_->Score(), BubbleGame::kGoal);
    combo->SetText(TextOf("Companions_InARow", game_->InARow()));
    combo->SetAlpha(game_->InARow() > 2 ? 1 : 0);  // its place is kept
  }

  Field<UIModel> figure{"figure"};
  Field<UIWidget> field{"field"};
  Field<UIHaremGameTouchBubble> bubble{"bubble"};
  Copies<UIHaremGameTouchBubble> bubbles_;
  Field<MoveToTargetAnimation> points{"points"};
  Copies<MoveToTargetAnimation> points_;
  Field<UILabel> countIn{"countIn"};
  Field<UIProgressBar> score{"score"};
  Field<UILabel> scoreText{"scoreText"};
  Field<UILabel> combo{"combo"};
  std::unique_ptr<BubbleGame> game_;
  bool runs_ = false;
};

// A companion has dozed off behind the curtain.
class UIHaremSleepActivityPanel : public PanelOf<panels::HaremSleepActivityPanel> {
 public:
  void OnOpen(int32_t companion) override {
    ShowFigure(*figure, companion);
    line->SetText(TextOf("Companions_NapBegins", NameOf(companion)));
    dream->SetScale({0, 0, 1});
    curtain->SetPosition({});
    StartRoutine(Play(TextOf("Harem_unHaveSleepTips", NameOf(companion))), "play");
  }

 private:
  static constexpr float kCurtain = 1.6f, kDream = 0.4f;  // seconds
  static constexpr float kRaised = 400;

  // Takes the text by value, since the routine goes on after OnOpen has returned and a reference
  // to its argument would dangle.
  Routine Play(std::string text) {
    co_await Seconds(0.6);
    TweenPosition::Start(*curtain, kCurtain, {0, kRaised, 0});
    co_await Seconds(kCurtain);
    // The dream comes and goes twice. Each step lasts 0.8 seconds, so with the waits around it the
    // curtain is closed again 7 seconds after the start.
    for (const float size : {1.0f, 0.0f, 1.0f, 0.0f}) {
      TweenScale::Start(*dream, kDream, {size, size, 1});
      co_await Seconds(kDream + 0.4);
    }
    TweenPosition::Start(*curtain, kCurtain, {});
    co_await Seconds(kCurtain);
    line->SetText(text);
    const auto writer = line->node().GetComponent<TypewriterEffect>();
    writer->ResetToBeginning();
    while (writer->IsActive()) co_await NextFrame();
    co_await Seconds(1.5);
    EndVisit();
    ClosePanel();
  }

  Field<UITextureCtrl> figure{"figure"};
  Field<Node> curtain{"curtain"};
  Field<Node> dream{"dream"};
  Field<UILabel> line{"line"};
};

const ComponentClass<UIHaremGameTouchBubble, &UIHaremGameTouchBubble::OnTap> kBubbleClass;
const PanelClass<UIHaremGameTouchPanel> kBubblePanel(panels::UIHaremGameTouchPanel);
const PanelClass<UIHaremSleepActivityPanel> kNapPanel(panels::HaremSleepActivityPanel);
const PanelSample kBubbleSample(panels::UIHaremGameTouchPanel,
                                {.player = "reveller", .args = FirstCompanion});
const PanelSample kNapSample(panels::HaremSleepActivityPanel, {.player = "reveller", .args = FirstCompanion});

}  // namespace
}  // namespace game::companions
