#pragma once

#include <cstdint>
#include <span>

#include "data/recruit/draw_sequence.h"
#include "tables/rules/heroes.h"

namespace game {

enum class RecruitType { None, ProphetTree, Valhalla };
enum class EmRecruitItem { HeroToFragment, Hero, Fragment, Egg };  // RecruitHeroInfo::isFragment
// By the highest rarity drawn, for one draw or for several.
enum class EmRecruitMovieType {
  none,
  one_hero_0,
  one_hero_1,
  one_hero_2,
  unpacking_0,
  unpacking_1,
  unpacking_2
};

struct RecruitState {
  RecruitType recruitType = RecruitType::None;  // which special recruit the screens show
  Shared<GC_Show_Recruit_Msg> recruitData;

  // The draw that is being played.
  int32_t curPlayRectuitID = 0;
  Callback<int32_t> againCallback, againTenCallback;
  Signal<> RecruitResultPanelClose;

  bool vipRecruitsOpenToAll = false;  // whatever a player's VIP level, as the running event wants
  bool tenTimesTipIsClose = false;    // the player wants no question before ten draws
  int64_t saidSoOfGems = 0;           // nor before he spends so many gems
  DrawSequence sequence;
  // An abandoned batch belongs to a sequence that was cleared while its request was under way.
  enum class Batch { None, UnderWay, Abandoned } batch = Batch::None;
};

// Drawing heroes: what a draw costs, and what it brought.
class RecruitDataCenter {
 public:
  using Heroes = std::span<const Shared<RecruitHeroInfo>>;
  static constexpr int32_t RecruitItemID = 7;

  static RecruitState& State();
  static void ShowType(RecruitType type) { State().recruitType = type; }
  static void BeginDraw(int32_t pool, const Callback<int32_t>& again);  // of a pool without free draws
  static void EndDraws();                                               // nothing is to be drawn again
  static void SilenceTenDraws(bool silent) { State().tenTimesTipIsClose = silent; }
  static void NoteQuestion(int64_t gems) { State().saidSoOfGems = gems; }
  static void ShowRecruit(const Shared<GC_Show_Recruit_Msg>& msg);
  static void HeroRecruit(const Shared<GC_Hero_Recruit_Msg>& msg);
  static void TenHeroRecruitUpdateData(const Shared<GC_Hero_Recruit_Msg>& msg);

  static Shared<RecruitInfo> GetRecruitInfo(int32_t recruitID);
  // Whether the screen may send the draw. If the player cannot pay, this shows where to get more. Otherwise
  // the result offers to draw again with these calls.
  enum class DrawPrice { CannotPay, Free, Paid };
  static DrawPrice PlayRecruit(int32_t pool, bool with_diamonds, Callback<int32_t> again,
                               Callback<int32_t> again_ten);
  // Whether another draw has to be paid in diamonds, since the tickets are used up.
  static bool IsShowRemainAgain(int32_t recruitID);
  // The VIP level that opens the VIP recruits, for tickets or for diamonds.
  static int32_t GetTopRecruitEnableVIP(bool isUseItem);

  static bool IsHero(int32_t isFragment) { return isFragment == static_cast<int32_t>(EmRecruitItem::Hero); }
  // The hero row that a hero or a fragment belongs to.
  static int32_t HeroOf(const RecruitHeroInfo& info) {
    return IsHero(info.isFragment) ? info.heroId : HeroOfFragment(info.heroId);
  }
  static int32_t FindMaxRarity(Heroes herosGainedList);
  static EmRecruitMovieType ChooseRecruitResultMovie(Heroes herosGainedList, bool isOne);

  // The ten-draw screen calls these two once a frame, in this order. A failed request ends the sequence.
  static void UpdataRecruitHeroStatus();
  static void UpdateShowRecruitResultStatus() { State().sequence.ShowNext(); }
  static void RequestTenHeroRecruit();
  static void ClearTenRecruitData();
};

}  // namespace game
