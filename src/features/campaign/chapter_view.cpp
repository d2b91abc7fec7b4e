/*
 * Shows the levels of a chapter as cards on a ring and pages between chapters. Opening takes the
 * chapter from the shared MapPosition, while paging changes only the view's own chapter_; both
 * refill the grid first and then turn the ring, which needs the new cards in place. A card reads
 * its whole state from the campaign data when it is filled, and a tap on the selected card closes
 * the view and has the level panel change its map. The free functions answer from the same shared
 * state what is new or unclaimed.
 */
#include "features/campaign/chapter_view.h"

#include "data/campaign/battle_field_data_center.h"
#include "data/campaign/hang_up_data_center.h"
#include "data/campaign/stage_rules.h"
#include "data/role/city_dots.h"
#include "data/role/role_data_center.h"
#include "engine/scene/component_class.h"
#include "engine/ui/play_sound.h"
#include "features/campaign/level_panel.h"
#include "framework/anim/entrance.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/campaign.h"
#include "tables/rows/waves.h"
#include "tables/rules/waves.h"
#include "widgets/grid/super_grid_item.h"
#include "widgets/money/money_bar.h"
#include "widgets/parts/show_count.h"
#include "widgets/pictures/texture_ctrl.h"

namespace game::campaign {
namespace {

constexpr double kUnlockDelay = 0.8;
constexpr int32_t kSecondLevel = 102;

// Asks for the record of a level that is not known yet.
bool HasUnclaimedStars(int32_t level) {
  // A closed level is ruled out first, so its record is not asked for. If RequireLevel says no,
  // the stars are not looked at.
  return IsLevelOpen(level) && BattleFieldDataCenter::RequireLevel(level) &&
         (BattleFieldDataCenter::HasStarReward(level) ||
          StarBoxes::Of(EmFbDifficulty::Normal, level).FirstReachedSince(0) > 0);
}

// The postcard of a level. A tap turns the ring to it, and then opens its map.
class UIFbItemLevelDetail : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto level = Data<BattleLevelInfoVO>();
    const bool story = BattleFieldDataCenter::IsSelectNormal();
    // A level that has just opened is first drawn as locked, so that the effect can unlock it
    // before the player's eyes.
    const bool unlocks_now = level->levelID == BrandNewLevel();
    textureCtr->SetTexture(level->bgID);
    nameLabel->SetText(TextOf(level->levelInfoName));
    starLine->SetActive(story);
    part::ShowCount(levelStarNum, BattleFieldDataCenter::GetNormalLevelStar(level->levelID),
                    BattleFieldDataCenter::GetNormalLevelTotalStar(level->levelID));
    uICurChapEffect->SetActive(level->levelID == MapPosition::Current().curLevelID);
    idleBoat->SetActive(story && level->levelID == LevelOfWave(HangUpDataCenter::State().waveId));
    ShowUnlocked(IsLevelOpen(level->levelID) && !unlocks_now);
    news->SetActive(story && HasUnclaimedStars(level->levelID) && IsShowRedPoint());
    guidePoint->SetActive(level->levelID == kSecondLevel);
    // The card may be filled again for another level. A call left from before would then play the
    // effect on the wrong one.
    CancelCalls();
    if (unlocks_now) CallLater(&UIFbItemLevelDetail::PlayUnLockEffect, kUnlockDelay);
  }

  void OnDrag(Vec2 delta) override { Ring().OnDrag(delta); }
  void OnDragEnd() override { Ring().OnDragEnd(); }

  void OnClick() override {
    SoundClick(node(), kTapSound);
    // Only a tap on the card that the ring has selected goes on to the map.
    if (!Ring().IsSelected(nDataIndex)) return Ring().SelectItem(nDataIndex, true);
    const int32_t level = Data<BattleLevelInfoVO>()->levelID;
    if (!IsLevelOpen(level))
      return Toast(BattleFieldDataCenter::IsSelectNormal() ? "fb_close_prev" : "battleHellNotOpen");
    node().GetComponentInParent<ChapterView>()->Close();
    if (const auto map = UIFbLevelPanel::instance()) map->ChangeWaveMap(level);
  }

 private:
  UI3DGrid& Ring() const { return *node().GetComponentInParent<UI3DGrid>(); }

  void ShowUnlocked(bool unlocked) {
    textureCtr->SetGray(!unlocked);
    objLock->SetActive(!unlocked);
  }

  void PlayUnLockEffect() {
    // The level is read when the delayed call runs, not when it was planned, so the card must
    // still hold the same data.
    MapPosition::Current().NoteUnlocking(Data<BattleLevelInfoVO>()->levelID);
    ShowUnlocked(true);
    unLockEffect->node().SetActive(true);
    unLockEffect->Play();
  }

  Field<UITextureCtrl> textureCtr{"textureCtr"};
  Field<Node> objLock{"objLock"};
  Field<UILabel> nameLabel{"nameLabel"};
  Field<Node> starLine{"starLine"};
  Field<UILabel> levelStarNum{"levelStarNum"};
  Field<Node> uICurChapEffect{"uICurChapEffect"};
  Field<Node> idleBoat{"idleBoat"};  // where the idle team camps
  Field<UIEntrance> unLockEffect{"unLockEffect"};
  Field<Node> news{"news"};
  Field<Node> guidePoint{"guidePoint"};
};

const ComponentClass<UIFbItemLevelDetail> kLevelCardClass;
const ComponentClass<ChapterView, &ChapterView::Close, &ChapterView::OnNextChapterClick,
                     &ChapterView::OnPreChapterClick>
    kChapterViewClass;

}  // namespace

int32_t BrandNewLevel() {
  const MapPosition& position = MapPosition::Current();
  const int32_t newest = LevelOfWave(RoleDataCenter::War().maxWave);
  // The level counts as new only in normal mode, off its own map, and above the highest one noted
  // in enterMaxLevel. With 102 noted and current and 103 newest, the result is 103; once 103 is
  // the current level, it is 0.
  const bool is_new = BattleFieldDataCenter::IsSelectNormal() && position.curLevelID != newest &&
                      position.enterMaxLevel < newest && BattleFieldDataCenter::HasNewNormalLevel();
  return is_new ? newest : 0;
}

bool HasStarsTowards(int32_t step) {
  const MapPosition& position = MapPosition::Current();
  // Outside normal mode the star boxes belong to whole chapters, so the search goes over the other
  // chapters instead of the levels of this one.
  if (!position.isNormal()) {
    const int32_t last = position.MaxChapterID();
    // Both bounds are tested because step may lead either way: from chapter 3 with -1 it looks at
    // 2 and 1 and ends at 0. A step of 0 would never end.
    for (int32_t chapter = position.curChapterID + step; 1 <= chapter && chapter <= last; chapter += step) {
      if (StarBoxes::Of(position.curDifficulty, chapter).FirstReachedSince(0) > 0) return IsShowRedPoint();
    }
    return false;
  }
  return IsShowRedPoint() &&
         std::ranges::any_of(BattleFieldDataCenter::GetLevelByChapterID(position.curChapterID),
                             [&](int32_t level) {
                               // The product is positive only on the side that step points to.
                               // From 102 with -1, level 101 gives 1 and passes, 102 gives 0 and
                               // 103 gives -1. The search ends at the first hit, so records of
                               // later levels are not asked for.
                               return (level - position.curLevelID) * step > 0 && HasUnclaimedStars(level);
                             });
}

void ChapterView::Open() {
  // Opening forgets where the player had paged to.
  chapter_ = MapPosition::Current().curChapterID;
  node().SetActive(true);
  RefreshLevelGrid();
  TurnToCurrent();
}

void ChapterView::OnEnable() { UIMoneyPanel::SetMoneyActive(false); }
void ChapterView::OnDisable() { UIMoneyPanel::SetMoneyActive(true); }

void ChapterView::Turn(int32_t step) {
  // The inner max keeps the upper bound at 1 when there is no chapter yet; std::clamp needs bounds
  // in order.
  chapter_ = std::clamp(chapter_ + step, 1, std::max(1, MapPosition::Current().MaxChapterID()));
  RefreshLevelGrid();
  TurnToCurrent();
}

void ChapterView::RefreshLevelGrid() {
  // The row may be missing, which leaves the name blank.
  const auto chapter = BattleFieldDataCenter::GetBattleChapterTemplateVO(chapter_, false);
  chapterName->SetText(chapter ? TextOf(chapter->chapterInfoName) : "");
  nextChapterBtn->SetActive(chapter_ < MapPosition::Current().MaxChapterID());
  newChapter->SetActive(BattleFieldDataCenter::IsSelectNormal() &&
                        BattleFieldDataCenter::HasNewNormalChapter());
  preChapterBtn->SetActive(chapter_ > 1);

  const std::vector<int32_t> levels = BattleFieldDataCenter::GetLevelByChapterID(chapter_);
  int32_t possible = 0;
  for (int index = 0; const Ref<Node>& item : gridLevel->SetInfo(levels.size())) {
    const auto card = item->GetComponent<UIFbItemLevelDetail>();
    const int32_t level = levels[index];
    card->Show(CellData(BattleLevelInfoVODataCenter::GetTemplateVO(level, true)));
    // The card hands this index back to the ring when it is tapped or asks whether it is selected,
    // so it must match the place in levels.
    card->nDataIndex = index++;
    possible += BattleFieldDataCenter::GetNormalLevelTotalStar(level);
  }
  // The stars of a chapter count in normal mode only, so the whole block around the label goes
  // with them.
  chapterStarNum->node().Parent()->SetActive(BattleFieldDataCenter::IsSelectNormal());
  part::ShowCount(chapterStarNum, BattleFieldDataCenter::GetNormalStarTotalNumberByChapterID(chapter_),
                  possible);
}

void ChapterView::TurnToCurrent() {
  const std::vector<int32_t> levels = BattleFieldDataCenter::GetLevelByChapterID(chapter_);
  const auto place_of = [&](int32_t level) {
    // A level from another chapter gives levels.size(), one past the last place.
    return static_cast<int>(std::ranges::find(levels, level) - levels.begin());
  };
  gridLevel->SelectItem(place_of(MapPosition::Current().curLevelID), false);  // the first, if it is not here
  // This comes second so that the ring ends on the new level and not on the current one.
  if (const int32_t level = BrandNewLevel()) gridLevel->SelectItem(place_of(level), true);
  const bool has_ways = MapPosition::Current().MaxChapterID() > 1;
  globe->node().SetActive(has_ways);
  if (has_ways) globe->Focus(chapter_);
}

}  // namespace game::campaign
