/*
 * Reserves a sector of the circle around a target for an attacker who closes in. EnemyPositioning
 * turns his direction into a wished sector, and SlotSearch then tries the wished or a near free
 * place, a squeeze between two neighbours, and random angles. All three go through Try, which
 * checks the window and the road and changes the slot only on success, so the first two leave the
 * wish intact when they fail. The result enters the list in ascending order of `left`, on which
 * the searches for gaps depend.
 */
#include "battle/sim/paths/positioning.h"

#include "battle/sim/geometry.h"

namespace game::battle {
namespace {

constexpr float kHalfWindow = 90;        // how far a slot may lie from the attacker's own angle
constexpr float kInsertReserve = 0.49f;  // the share of their sectors that squeezed neighbours keep
constexpr int kMaxRandomTries = 64;      // a slot without width would never narrow the interval

// By bisection, because the C library's arcsine differs between processors.
float AsinDegrees(float value) {
  if (std::abs(value) >= 1) return value > 0 ? 90 : -90;
  float angle = 0;
  // The steps 45, 22.5, 11.25 and so on add up to less than 90, a range in which the sine only
  // rises. For 0.5 the angle goes 45, 22.5, 33.75, 28.125 and closes in on 30.
  for (float step = 45; step > 0.001f && SinDegrees(angle) != value; step /= 2)
    angle += SinDegrees(angle) < value ? step : -step;
  return angle;
}

void CentreSlot(PositioningData& slot, float angle) {
  slot.polarPos = angle;
  slot.left = angle + slot.halfRange;
  slot.right = angle - slot.halfRange;
}

// Keeps `left`, by which the list is sorted, within 0 to 360, while `right` may be negative. A
// centre of 355 with a half range of 10 has its left edge at 365, so it becomes -5, from -15 to 5.
void CorrectLeftRight(PositioningData& slot) {
  if (slot.left > 360) CentreSlot(slot, slot.polarPos - 360);
  if (slot.left < 0) CentreSlot(slot, slot.polarPos + 360);
}

// One attacker's search. Every step returns true once `slot` holds the result.
class SlotSearch {
 public:
  SlotSearch(const PathfindingCenter& center, std::span<const PositioningData> taken, Vec3 hero,
             const PositioningData& wish)
      : slot(wish), center_(center), taken_(taken), hero_(hero), wish_(wish) {}

  // Takes the wished place, or the nearest free one beside the slots that are taken.
  bool BasicPositioning() {
    if (taken_.empty()) return Try(0);
    const PositioningData &first = taken_.front(), &last = taken_.back();
    if (taken_.size() == 1) {
      if (slot.right >= first.left || slot.left <= first.right) return Try(0);
      return TryBoth(Below(first), Above(first));
    }
    // One edge inside means that the wish sticks out at an end of the row, so the gap across 360
    // degrees comes first. With no edge inside, the wish itself is tried.
    const auto is_in_span = [&](float edge) { return edge >= first.right && edge <= last.left; };
    const int edges_in_span = is_in_span(slot.left) + is_in_span(slot.right);
    if (edges_in_span == 1 && TryEnds()) return true;
    if (edges_in_span == 0 && Try(0)) return true;
    return TryGaps();
  }

  // Squeezes in between two neighbours, who then overlap a little.
  bool InsertedPositioning() {
    if (taken_.size() < 2) return false;
    const size_t start = InsertPos();
    if (HasRoomBefore(start) && TryMiddle(start)) return true;
    size_t next = start + 1, previous = start - 1;
    while (next < taken_.size() && !HasRoomBefore(next)) ++next;
    if (next < taken_.size() && TryMiddle(next)) return true;
    while (previous > 0 && !HasRoomBefore(previous)) --previous;
    if (previous > 0 && TryMiddle(previous)) return true;

    const PositioningData &first = taken_.front(), &last = taken_.back();
    // The span from the last slot's lower edge across 360 to the first one's upper edge: 330 and
    // 30 give 60, with the middle at 0.
    const float span = first.left + 360 - last.right - Overlap(1) - Overlap(taken_.size() - 1);
    return IsRoomy(span, first, last) && Try((first.left + last.right - 360) / 2 - slot.polarPos);
  }

  // Stands anywhere on this side, overlapping whom it may.
  bool RandomPositioning(Random& random) {
    float lower = wish_.polarPos - kHalfWindow, upper = wish_.polarPos + kHalfWindow;
    // A failed slot moves one bound to its edge, so the interval shrinks towards the wished angle.
    // With a wish of 100 and a width of 20, a miss at 50 raises the lower bound from 10 to 60.
    for (int tries = 0; tries < kMaxRandomTries && upper - lower >= wish_.range; ++tries) {
      CentreSlot(slot, random.Float(lower, upper));
      // Try(0) takes slot.pos as it stands instead of working it out from the angle.
      slot.pos = PointAt(slot.polarPos);
      if (Try(0)) return true;
      if (slot.right < wish_.polarPos && wish_.polarPos < slot.left) return false;
      if (wish_.polarPos > slot.left) lower = slot.left;
      if (wish_.polarPos < slot.right) upper = slot.right;
    }
    return false;
  }

  PositioningData slot;

 private:
  Vec3 PointAt(float angle) const {
    return Flat(hero_) + Vec3(CosDegrees(angle), 0, SinDegrees(angle)) * slot.dist;
  }

  bool Try(float offset) {
    const float angle = slot.polarPos + offset;
    if (angle < wish_.polarPos - kHalfWindow || angle > wish_.polarPos + kHalfWindow) return false;
    const Vec3 point = offset == 0 ? slot.pos : PointAt(angle);
    if (!center_.IsPointInRoadArea(point) || center_.IsCrossRoadEdge(wish_.pos, point)) return false;
    slot.pos = point;
    CentreSlot(slot, angle);
    CorrectLeftRight(slot);
    return true;
  }

  // The offsets that put the slot directly beside another.
  float Above(const PositioningData& other) const { return other.left - slot.right; }
  // With the slot at 80 to 100 and the other at 75 to 95, Above gives 15 and Below gives -25, so
  // TryBoth moves up by 15 first.
  float Below(const PositioningData& other) const { return other.right - slot.left; }
  static float Smaller(float on_tie, float other) {
    return std::abs(on_tie) <= std::abs(other) ? on_tie : other;
  }
  bool TryBoth(float on_tie, float other) {
    const float first = Smaller(on_tie, other);
    return Try(first) || Try(first == on_tie ? other : on_tie);
  }

  // The gap across 360 degrees.
  bool TryEnds() {
    const PositioningData &first = taken_.front(), &last = taken_.back();
    return slot.range <= first.right + 360 - last.left && TryBoth(Above(last), Below(first));
  }

  // The first slot, from the second on, whose upper edge is not below the wish's, or 1 if there is
  // none. It is never 0, so a predecessor exists; callers need at least two slots.
  size_t InsertPos() const {
    for (size_t i = 1; i < taken_.size(); ++i) {
      if (taken_[i].left >= slot.left) return i;
    }
    return 1;
  }
  bool FitsBefore(size_t i) const { return slot.range < taken_[i].right - taken_[i - 1].left; }

  bool TryGaps() {
    const size_t start = InsertPos();
    if (FitsBefore(start)) {
      const PositioningData &below = taken_[start - 1], &above = taken_[start];
      const bool is_in_gap = above.right >= slot.left && slot.right >= below.left;
      return Try(is_in_gap ? 0 : Smaller(Above(below), Below(above))) || TryEnds();
    }
    size_t next = start + 1, previous = start - 1;
    while (next < taken_.size() && !FitsBefore(next)) ++next;
    if (next < taken_.size() && Try(Smaller(Above(taken_[next - 1]), Below(taken_[next])))) return true;
    while (previous > 0 && !FitsBefore(previous)) --previous;
    if (previous > 0 && Try(Smaller(Below(taken_[previous]), Above(taken_[previous - 1])))) return true;
    return TryEnds();
  }

  // How far slot i and its predecessor overlap.
  float Overlap(size_t i) const {
    return i > 0 && i < taken_.size() ? std::max(taken_[i - 1].left - taken_[i].right, 0.0f) : 0;
  }
  bool IsRoomy(float span, const PositioningData& a, const PositioningData& b) const {
    return span - slot.range >= (a.range + b.range) * kInsertReserve;
  }
  // The span runs between the outer edges of both neighbours, less what each already shares with
  // the slot on its far side. Two of width 20 that just touch span 40; a third of 20 leaves 20,
  // enough for the 19.6 they must keep.
  bool HasRoomBefore(size_t i) const {
    const PositioningData &below = taken_[i - 1], &above = taken_[i];
    return IsRoomy(above.left - below.right - Overlap(i - 1) - Overlap(i + 1), below, above);
  }
  bool TryMiddle(size_t i) { return Try((taken_[i].polarPos + taken_[i - 1].polarPos) / 2 - slot.polarPos); }

  const PathfindingCenter& center_;
  std::span<const PositioningData> taken_;
  Vec3 hero_;
  PositioningData wish_;
};

}  // namespace

void PositioningDataList::Remove(const PositioningData& data) {
  std::erase_if(dataList, [&](const PositioningData& slot) { return slot.id == data.id; });
}

PositioningData PositioningDataList::AddOrderly(PositioningData data) {
  data.id = ++last_id_;
  const auto is_above = [&](const PositioningData& slot) { return slot.left >= data.left; };
  dataList.insert(std::find_if(dataList.begin(), dataList.end(), is_above), data);
  return data;
}

std::optional<PositioningData> EnemyPositioning(const PathfindingCenter& center, Random& random,
                                                PositioningDataList& posingList, Vec3 heroPos, Vec3 actorPos,
                                                float actorSize, float actorDist) {
  if (actorDist <= 0) return std::nullopt;
  const Vec3 direction = (actorPos - heroPos).Unit();
  PositioningData wish;
  wish.pos = heroPos + direction * actorDist;
  wish.size = actorSize;
  wish.dist = actorDist;
  // Half the angle that the attacker's circle fills as seen from the target: a radius of 1 at a
  // distance of 2 gives 30 degrees.
  wish.halfRange = AsinDegrees(actorSize / actorDist);
  wish.range = 2 * wish.halfRange;
  const float angle = 90 - AsinDegrees(direction.x);
  // 90 minus the arcsine is the arccosine, which covers only 0 to 180, so z picks the half.
  // Straight towards -z the angle is 90 and becomes 270.
  CentreSlot(wish, actorPos.z < heroPos.z ? 360 - angle : angle);
  CorrectLeftRight(wish);

  // The search looks into the list's own vector, so nothing may be added before it is done.
  SlotSearch search(center, posingList.dataList, heroPos, wish);
  if (!search.BasicPositioning() && !search.InsertedPositioning() && !search.RandomPositioning(random))
    return std::nullopt;
  return posingList.AddOrderly(search.slot);
}

}  // namespace game::battle
