#pragma once

#include <cstdint>
#include <string>

namespace game {

enum class RecruitRankEdition { First, Second };

// What the activity list says of one edition of the recruit ranking. Without the activity, or for an unknown
// kind of recruit, texts are empty and numbers 0.
template <RecruitRankEdition kEdition>
class RecruitRankEvent {
 public:
  // The recruit that earns points: 1 the ordinary one, 2 the directional one, 3 the horoscope.
  static int32_t GetCurrentActivityUseItemFlag();
  static std::string GetCurrentActivityTitle();
  static std::string GetCurrentActivityGivePointValue();
  static std::string PointsText();
  static std::string ButtonText();  // of the one that leads to that recruit
  static int64_t TimeLeft();        // milliseconds left; negative afterwards

  // Image ids: of the entry, and the three of the ranking's header.
  static int32_t GetCurrentActivityIcon() { return Image(0); }
  static int32_t GetCurrentActivityIcon1() { return Image(1); }
  static int32_t GetCurrentActivityIcon2() { return Image(2); }
  static int32_t GetCurrentActivityIcon3() { return Image(3); }

  static void JumpTo();             // from the ranking to that recruit
  static void CloseRecruitPanel();  // the ranking itself

 private:
  static int32_t Image(size_t index);
};

}  // namespace game
