/*
 * Turns the activity list entry of a recruit ranking into the texts, points, images and jump
 * target that its screens need. The entry's param names the kind of recruit that earns points, and
 * LooksOfRecruit turns that number into a row of kRankedRecruits, or into null for an unknown one.
 * Nothing is cached: each call looks the activity up again, so the results follow the list. The
 * edition is a template argument that picks the activity, the points column and the panel to
 * close.
 */
#include "data/recruit/recruit_rank_event.h"

#include "core/deadline.h"
#include "data/activities/activity_list.h"
#include "data/activities/activity_record.h"
#include "data/open_panels.h"
#include "data/recruit/horoscope_data_center.h"
#include "data/role/debts.h"
#include "data/role/role_data_center.h"
#include "enums/activities.h"
#include "panels/DirectionalRecruitPanel.h"
#include "panels/NewRecruitRankingPanel.h"
#include "panels/RecruitPanel.h"
#include "panels/RecruitRankingPanel.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

// These values are compared with the number in the activity's param, and they index
// kRankedRecruits after subtracting 1, so neither order nor start may change alone.
enum RankedRecruit : int32_t { kOrdinaryRecruit = 1, kDirectionalRecruit, kHoroscopeRecruit };
constexpr int32_t kRecruitFunction = 3, kDirectionalFunction = 150;

struct RankedRecruitLooks {
  std::string_view title, points_text, button;
  // Pointers to columns of the constants row. The table can thus be constexpr, while the points
  // are read from the loaded row at the time of the call.
  int32_t constantTemplateVO::*points, constantTemplateVO::*points_of_second_edition;
  // In the order that Image expects: the entry first, then the three of the header.
  int32_t images[4];
};
// Rows stand in the order of RankedRecruit. A new kind needs a row here and a wider range in
// LooksOfRecruit.
constexpr RankedRecruitLooks kRankedRecruits[] = {{"recruitTips1",
                                                   "recruitTips4",
                                                   "Race_Recruit",
                                                   &constantTemplateVO::recruitGetPoints,
                                                   &constantTemplateVO::recruitGetPoints1New,
                                                   {9005186, 9092110, 9092111, 9092112}},
                                                  {"recruitTips2",
                                                   "recruitTips5",
                                                   "Race_Recruit",
                                                   &constantTemplateVO::recruitGetPoints2,
                                                   &constantTemplateVO::recruitGetPoints2New,
                                                   {9005185, 9092107, 9092108, 9092109}},
                                                  {"recruitTips3",
                                                   "recruitTips6",
                                                   "function_horoscope",
                                                   &constantTemplateVO::recruitGetPoints3,
                                                   &constantTemplateVO::recruitGetPoints3New,
                                                   {9005184, 9092104, 9092105, 9092106}}};

constexpr ActivityType TypeOf(RecruitRankEdition edition) {
  return edition == RecruitRankEdition::First ? ActivityType::CrossRecruitRank
                                              : ActivityType::CrossRecruitRankNew;
}

Ptr<const RankedRecruitLooks> LooksOfRecruit(int32_t kind) {
  // The range check keeps 0, which stands for no activity, from reaching index -1. Kind 3 gives
  // row 2, kind 4 gives null.
  return kind >= kOrdinaryRecruit && kind <= kHoroscopeRecruit ? &kRankedRecruits[kind - 1] : nullptr;
}

// False if that recruit is not open to the player yet.
bool GoToRankedRecruit(int32_t kind) {
  // The horoscope takes the directional function's id here. It matters only for the debt check, as
  // CheckOpen decides whether the horoscope is open.
  const int32_t function = kind == kOrdinaryRecruit ? kRecruitFunction : kDirectionalFunction;
  if (kind == kHoroscopeRecruit ? !HoroscopeDataCenter::CheckOpen()
                                : !RoleDataCenter::IsFunctionOpenedAndShowTips(function))
    return false;
  // When the debt check refuses, no recruit panel opens, but the answer is still true and JumpTo
  // closes the ranking.
  if (!CheckNoDebt(function)) return true;
  if (kind == kOrdinaryRecruit) {
    Open(panels::RecruitPanel);
  } else {
    // The comparison becomes the tab index: 1 for the horoscope, 0 for the directional recruit.
    // Both share one panel.
    const int32_t tab = kind == kHoroscopeRecruit;
    Open(panels::DirectionalRecruitPanel, tab);
  }
  return true;
}

}  // namespace

template <RecruitRankEdition kEdition>
int32_t RecruitRankEvent<kEdition>::GetCurrentActivityUseItemFlag() {
  const auto activity = ListedActivities::GetActivityByTYpe(TypeOf(kEdition));
  // 0 is no valid kind, so callers need no separate test for a missing activity.
  return activity ? IntOrZero(activity->activityListData->param) : 0;
}

template <RecruitRankEdition kEdition>
std::string RecruitRankEvent<kEdition>::GetCurrentActivityTitle() {
  const auto looks = LooksOfRecruit(GetCurrentActivityUseItemFlag());
  return looks ? TextOf(looks->title) : "";
}

template <RecruitRankEdition kEdition>
std::string RecruitRankEvent<kEdition>::GetCurrentActivityGivePointValue() {
  const auto looks = LooksOfRecruit(GetCurrentActivityUseItemFlag());
  if (!looks) return "";
  // Both editions use the same row and differ only in the column, so their points can be set
  // independently.
  const auto column = kEdition == RecruitRankEdition::First ? looks->points : looks->points_of_second_edition;
  return std::to_string((*StaticDataCenter::GetConstVO()).*column);
}

template <RecruitRankEdition kEdition>
std::string RecruitRankEvent<kEdition>::PointsText() {
  const auto looks = LooksOfRecruit(GetCurrentActivityUseItemFlag());
  // The points are put into the text as a string that has already been formatted for this edition.
  return looks ? TextOf(looks->points_text, GetCurrentActivityGivePointValue()) : "";
}

template <RecruitRankEdition kEdition>
std::string RecruitRankEvent<kEdition>::ButtonText() {
  const auto looks = LooksOfRecruit(GetCurrentActivityUseItemFlag());
  // Unlike the other texts this one is not empty for an unknown kind; it falls back to the button
  // of the ordinary recruit.
  return TextOf(looks ? looks->button : kRankedRecruits[0].button);
}

template <RecruitRankEdition kEdition>
int64_t RecruitRankEvent<kEdition>::TimeLeft() {
  const auto activity = ListedActivities::GetActivityByTYpe(TypeOf(kEdition));
  // 0 can mean that there is no activity as well as that it ends this very moment.
  return activity ? activity->activityListData->endTime - ServerNow() : 0;
}

template <RecruitRankEdition kEdition>
int32_t RecruitRankEvent<kEdition>::Image(size_t index) {
  const auto looks = LooksOfRecruit(GetCurrentActivityUseItemFlag());
  // The index is not checked against the four images; the callers in the class pass 0 to 3.
  return looks ? looks->images[index] : 0;
}

template <RecruitRankEdition kEdition>
void RecruitRankEvent<kEdition>::JumpTo() {
  const int32_t kind = GetCurrentActivityUseItemFlag();
  // The order matters: an unknown kind must not reach GoToRankedRecruit, which would treat it as
  // the directional one. If the recruit is not open yet, the ranking stays on screen.
  if (LooksOfRecruit(kind) && GoToRankedRecruit(kind)) CloseRecruitPanel();
}

template <RecruitRankEdition kEdition>
void RecruitRankEvent<kEdition>::CloseRecruitPanel() {
  CloseLocalPanel(kEdition == RecruitRankEdition::First ? panels::RecruitRankingPanel
                                                        : panels::NewRecruitRankingPanel);
}

// The member templates are defined in this source file, so both editions have to be instantiated
// here, or other sources that use them would not link.
template class RecruitRankEvent<RecruitRankEdition::First>;
template class RecruitRankEvent<RecruitRankEdition::Second>;

}  // namespace game
