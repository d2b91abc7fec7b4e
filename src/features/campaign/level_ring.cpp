/*
 * Lays out a ring of items and a globe with chapter dots. The ring keeps one angle, from which
 * RepositionCircle() places, scales and stacks the items, whether a drag, a selection or a turn
 * has changed it. The globe makes its dots anew in Focus() and then glides its front from the old
 * place to the chapter's. A new movement stops the running one first, since both would write the
 * same angle or front.
 */
#include "features/campaign/level_ring.h"

#include "core/split.h"
#include "data/campaign/hang_up_data_center.h"
#include "data/role/role_data_center.h"
#include "engine/animation/easing.h"
#include "engine/scene/component_class.h"
#include "engine/text.h"
#include "engine/ui/sprite.h"
#include "framework/anim/capped_time.h"
#include "framework/prefs/player_prefer_entries.h"
#include "tables/rows/campaign.h"
#include "tables/rules/waves.h"

namespace game::campaign {
namespace {

constexpr float kFrontArc = 30, kRestingScale = 0.8f, kRingTurnTime = 0.35f, kGlobeTurnTime = 1;

// Fewer than two pieces give no place, but a piece that is no number counts as 0.
std::optional<Vec2> PlaceOnGlobe(const BattleChapterTemplateVO& chapter) {
  const auto parts = Split(chapter.modelCoordinate, ',', EmptyPieces::Dropped);
  if (parts.size() < 2) return {};
  return Vec2{ParseNumber<float>(parts[0]).value_or(0), ParseNumber<float>(parts[1]).value_or(0)};
}

// The order decides: grey beyond the furthest chapter reached, then gold for the one with the
// hang-up wave. Red is left for the furthest chapter while it lies past that of maxOnHookWaveId
// and is not noted as played.
std::string_view DotOfChapter(int32_t chapter) {
  const RoleWarBean& war = RoleDataCenter::War();
  if (chapter > ChapterOfWave(war.maxWave)) return "marks/dot_grey";
  if (chapter == ChapterOfWave(HangUpDataCenter::State().waveId)) return "marks/dot_gold";
  const bool is_new = chapter == ChapterOfWave(war.maxWave) && chapter > ChapterOfWave(war.maxOnHookWaveId);
  return is_new && !PlayerPreferEntries::AlreadyPlayedChapter.Get(chapter) ? "marks/dot_red"
                                                                           : "marks/dot_green";
}

const ComponentClass<UI3DGrid> kRingClass;
const ComponentClass<UI3DBall> kGlobeClass;

}  // namespace

RingPlace RingPlace::At(float angle) {
  // The remainder is the short way around, so 345 degrees is 15 away and gets a scale of 0.9, just
  // as 15 does. From 30 on the scale stays at 0.8.
  const float away = std::abs(std::remainder(angle, 360.f)), turn = angle * kPi / 180;
  return {std::sin(turn), (1 - std::cos(turn)) / 2,
          std::lerp(1.f, kRestingScale, std::min(1.f, away / kFrontArc))};
}

const std::vector<Ref<Node>>& UI3DGrid::SetInfo(size_t count) {
  for (; items_.size() > count; items_.pop_back()) items_.back()->Destroy();
  while (items_.size() < count) {
    Node& item = sample->Clone(&node());
    item.SetName(Join(items_.size()));
    item.SetActive(true);
    items_.emplace_back(&item);
  }
  RepositionCircle(angle_);
  return items_;
}

void UI3DGrid::RepositionCircle(float startAngle) {
  angle_ = startAngle;
  std::vector<std::pair<float, Node*>> by_distance;
  for (float angle = startAngle; const Ref<Node>& item : items_) {
    const RingPlace place = RingPlace::At(std::exchange(angle, angle + EachAngle()));
    item->SetPosition({place.side * radius, 0, 0});
    item->SetScale(place.scale);
    by_distance.emplace_back(place.back, item.Get());
  }
  std::ranges::stable_sort(by_distance, {}, &std::pair<float, Node*>::first);
  for (const auto& [distance, item] : by_distance)
    item->SetSiblingIndex(0);  // the nearest ends up last, on top
}

void UI3DGrid::SelectItem(int index, bool anim) {
  const int count = static_cast<int>(items_.size());
  if (count == 0) return;
  StopRoutines();
  // Wraps around at both ends, as FitClosest() needs: with four items, -1 becomes 3.
  selected_ = (index % count + count) % count;
  // Of the equal angles this takes the one closest to the present, so the ring turns half around
  // at most. With four items at angle 0, item 3 asks for -270 and gets 90.
  const float angle = angle_ + std::remainder(-EachAngle() * static_cast<float>(selected_) - angle_, 360.f);
  if (!anim) return RepositionCircle(angle);
  StartRoutine(TurnTo(angle));
}

Routine UI3DGrid::TurnTo(float angle) {
  return Over(kRingTurnTime, [this, from = angle_, angle](float done) {
    RepositionCircle(std::lerp(from, angle, Ease(Easing::EaseOut, done)));
  });
}

void UI3DGrid::Scroll(float increase) {
  StopRoutines();
  RepositionCircle(angle_ + rotSpeed * increase);
}

void UI3DGrid::FitClosest() {
  // Without items EachAngle() is 0 and must not divide.
  if (!items_.empty()) SelectItem(static_cast<int>(std::lround(-angle_ / EachAngle())), true);
}

void UI3DBall::InitDot() {
  for (const Dot& old : std::exchange(dots_, {})) old.node->Destroy();
  for (const BattleChapterTemplateVO& chapter : BattleChapterTemplateVODataCenter::All()) {
    const auto place = PlaceOnGlobe(chapter);
    if (!place) continue;
    dots_.push_back({&dot->Clone(&node()), *place});
    dots_.back().node->GetComponent<UISprite>()->SetSprite(DotOfChapter(chapter.ID));
  }
}

void UI3DBall::Face(Vec2 place) {
  front_ = place;
  for (const Dot& each : dots_) {
    const float across = (each.place.x - place.x) * 2 * kPi, up = (each.place.y - place.y) * kPi;
    // Hides the dots on the far side: 0.3 of the width away is 108 degrees, whose cosine is
    // negative.
    each.node->SetActive(std::cos(across) * std::cos(up) > 0);
    each.node->SetPosition({radius * std::sin(across) * std::cos(up), radius * std::sin(up), 0});
  }
}

void UI3DBall::Focus(int32_t chapterID) {
  InitDot();
  const auto chapter = BattleChapterTemplateVODataCenter::GetTemplateVO(chapterID, false);
  // A chapter without a row or a place leaves the globe as it faces. The turn runs all the same,
  // because the new dots get their positions only from Face().
  const Vec2 from = front_, to = chapter ? PlaceOnGlobe(*chapter).value_or(from) : from;
  StopRoutines();
  StartRoutine(Over(kGlobeTurnTime,
                    [=, this](float done) { Face(from + (to - from) * Ease(Easing::EaseInOut, done)); }));
}

}  // namespace game::campaign
