/*
 * Shows the name of a cast skill on a ribbon near its caster for two seconds. A SkillCast event
 * fills the ribbon and restarts its time; Refresh then moves it along with the caster's head and
 * hides it when the time is up. A new round or a restart hides it early.
 */
#include "engine/animation/easing.h"
#include "engine/draw/screen.h"
#include "engine/scene/world.h"
#include "features/replay_hud/public/pvp_base_panel.h"
#include "shell/texts.h"
#include "tables/rows/skills.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/live_values.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/screen_points.h"

namespace game::replay_hud {

// The name of a skill, above its caster, where it hides none of those who wait beside the ring. An active one
// slides in; the others get a small tag.
class PvpSkillName : public ReplayPart {
 public:
  void Init(const Replay&) override { Hide(); }
  void OnReplayEvent(const Replay&, const replay::Event& event) override {
    if (event.kind == EventKind::RoundBegan) Hide();
    // A cast whose event carries a shield value is not announced.
    const bool hides_name = event.shield != 0;
    if (event.kind == EventKind::SkillCast && !hides_name) Show(event);
  }

  void Refresh(const Replay&) override {
    // The active state of the node is the only sign that a name is showing, so time and position
    // rest while it is hidden.
    if (!banner_->node().IsActive()) return;
    seconds_ += world().Clock().real_delta;
    if (seconds_ >= kSeconds) return Hide();
    const Vec2 head = replay::RunningReplay::Get()->HeadOf(caster_), screen = MainScreen().Size();
    const float outwards = caster_.side == Side::Left ? -1 : 1;
    const float coming = Ease(Easing::EaseOut, Ratio(seconds_, kSlideSeconds));
    constexpr float kAboveHead = 76, kBelowTop = 124, kBesideMiddle = 110, kFlight = 700;
    const float flight = is_active_ ? kFlight * (1 - coming) : 0;
    // An active skill starts 110 + 700 = 810 from the middle and slides in to 110; a tag stands at
    // 110 at once. The height follows the head but stops 124 below the top: on a screen 1080 high,
    // a head at 900 would give 976 and gets 956.
    MoveToScreen(banner_->node(), {screen.x / 2 + outwards * (kBesideMiddle + flight),
                                   std::min(head.y + kAboveHead, screen.y - kBelowTop)});
    constexpr float kSmall = 0.8f;
    // A tag grows from almost nothing to 0.8; the lower bound of 0.01 keeps its scale from being
    // zero.
    banner_->node().SetScale(is_active_ ? 1 : kSmall * std::max(coming, 0.01f));
  }

 private:
  static constexpr float kSeconds = 2, kSlideSeconds = 0.2f;

  void Hide() { banner_->node().SetActive(false); }

  void Show(const replay::Event& event) {
    const auto skill = SkillTemplateVODataCenter::GetTemplateVO(event.id, true);
    // An id without a row changes nothing, so an earlier name runs out its time.
    if (!skill) return;
    constexpr int32_t kActive = 1, kBuff = 3;
    is_active_ = skill->skillType == kActive || skill->skillType == kBuff;
    caster_ = event.who;
    // The ribbon may still be up from the last cast; the new name gets its full time.
    seconds_ = 0;
    icon_->SetImage(skill->iconId);
    const bool fails = event.value != 0;
    const std::string name(TextOf(skill->nameId));
    name_->SetText(fails ? TextOf("Text_Pair", name, TextOf("skillReleaseFailure")) : name);
    // Failure comes first, so a failed skill has the same ribbon on both sides.
    banner_->SetSprite(fails                        ? "ui/ribbon_plum"
                       : caster_.side == Side::Left ? "ui/ribbon_teal"
                                                    : "ui/ribbon");
    banner_->node().SetActive(true);
    // A burst left from the skill before must not play on behind a tag, which has none.
    burst_->StopAnimation();
    if (is_active_) burst_->Play();
  }

  Field<UISprite> banner_{"banner"};
  Field<UIImageCtrl> icon_{"skillIcon"};
  Field<UILabel> name_{"skillName"};
  Field<UIParticleEffect> burst_{"skillBurst"};
  replay::Place caster_;
  float seconds_ = 0;
  bool is_active_ = false;
};

static const ComponentClass<PvpSkillName> kSkillNameClass;

}  // namespace game::replay_hud
