/*
 * Holds two panels of the club dungeon: the ranking of clubs by progress and the outcome of a
 * member's own battle. The ranking asks the server on opening and is drawn from the shared Dungeon
 * state when the rank data is signalled. The outcome sends no request: it reads the end message
 * that Dungeon keeps in a shared slot, and closing the panel empties that slot before the fight is
 * left.
 */
#include "data/club/club_battle_data_center.h"
#include "data/club/club_data_center.h"
#include "data/club/own_club.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/pvp/fight.h"
#include "data_types/CLUB_BATTLE_CLUB_RANK.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "enums/items.h"
#include "framework/anim/entrance.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ClubFBRankPanel.h"
#include "panels/ClubFbResultPanel.h"
#include "protocol/war.h"
#include "shell/audio_manager.h"
#include "shell/texts.h"
#include "tables/rows/club.h"
#include "tables/rows/club_dungeon.h"
#include "widgets/items/award_grid.h"
#include "widgets/players/ranking.h"

namespace game::club_dungeon {
namespace {

using Dungeon = ClubBattleDataCenter;

std::string NameOfLevel(int32_t level) {
  // A level without a row gives an empty name, so a club's progress may be any number.
  const auto row = ClubLevelTemplateVODataCenter::GetTemplateVO(level, false);
  return row ? TextOf(row->levelName) : "";
}

// How far the clubs have come in the dungeon.
class UIClubFbRankingPanel : public PanelOf<panels::ClubFBRankPanel> {
 public:
  void OnOpen() override {
    // Rows of clubs get a handler that does nothing when they are tapped.
    ranking->onTap = [](const Shared<MessageRecord>&) {};
    Watch(EmDataType::CLUB_BATTLE_CLUB_RANK, &UIClubFbRankingPanel::RankingShow);
    AskWith(&UIClubFbRankingPanel::Ask);
  }

 private:
  void Ask() { ClubBattleCGMessage::CG_Club_Battle_Rank(OwnShortClubId()); }
  void RankingShow() {
    const auto& clubs = Dungeon::State().clubBattleRankInfoList;
    // The ranking gets a list of its own, but the records in it are still shared with the state.
    ranking->Show(
        MakeShared<List<Shared<ClubBattleRankInfo>>>(clubs.begin(), clubs.end()),
        [](const ClubBattleRankInfo& club) { return NameOfLevel(club.progress); },
        [](const ClubBattleRankInfo& club) {
          const auto level = ClubTemplateVODataCenter::GetTemplateVO(club.level, true);
          // Names the club's lord, then its members and the number that its level allows, with 0
          // if the level has no row.
          return TextOf("clubfb_rank_members", club.clubLordName, club.clubPeopleNum,
                        level ? level->clubNum : 0);
        });
    const auto& own = ClubDataCenter::State().clubInfo;
    // The own club is looked for in the same list. If it is not ranked, it is shown with rank 0
    // and no progress, as its name and level come from the club data; without club data the own
    // row is not set at all.
    const auto entry = FirstWhere(clubs, [](const auto& club) { return club->clubId == OwnShortClubId(); });
    if (own)
      ranking->ShowOwn(entry ? entry->rank : 0, entry ? NameOfLevel(entry->progress) : "",
                       {.name = own->clubName, .level = own->lv});
  }

  Field<Ranking> ranking{"ranking"};
};

// How a member's own battle in his castle has ended.
class ClubFbResultPanel : public PanelOf<panels::ClubFbResultPanel> {
 public:
  void OnOpen() override {
    const auto& end = Dungeon::warEndMsg();
    // A missing message counts as a defeat, as does any value of win but 1.
    const bool won = end && end->win == 1;
    AudioMgr::PlayOutcome(won);
    victory->SetActive(won);
    defeat->SetActive(!won);
    text->SetText(TextOf(won ? "clubfb_result_won" : "clubfb_result_lost"));
    // One branch makes a new list, so the whole expression yields a temporary, which the reference
    // keeps alive to the end of the method.
    const auto& gained = end ? ItemsOf(end->RewardsList) : List<Shared<RewardsInfo>>();
    prizes->SetActive(!gained.empty());
    // Just the first group of rewards is shown, and front() needs the list not to be empty.
    if (!gained.empty()) awards->ShowAwards(gained.front()->rewardDataList);
    (won ? victory : defeat)->GetComponent<UIEntrance>()->Play();
  }
  void CloseClick() override {
    // Otherwise a later opening without a new message would show this battle's result again.
    Dungeon::warEndMsg() = nullptr;
    LeaveFight();
  }

 private:
  Field<Node> victory{"victory"}, defeat{"defeat"}, prizes{"prizes"};
  Field<UILabel> text{"text"};
  Field<AwardGridCtrl> awards{"awardRow"};
};

const PanelClass<UIClubFbRankingPanel> kRankPanel(panels::ClubFBRankPanel);
const PanelClass<ClubFbResultPanel, &ClubFbResultPanel::CloseClick> kResultPanel(panels::ClubFbResultPanel);
const PanelSample kRankSample(panels::ClubFBRankPanel, {.player = "member"});
const PanelSample kResultSample(
    panels::ClubFbResultPanel,
    {.player = "member", .args = [] {
       const auto end = MakeShared<GC_War_End_Msg>();
       end->win = 1;
       auto& gained = *end->RewardsList->emplace_back(MakeShared<RewardsInfo>());
       gained.rewardDataList->push_back(MakeRewardData({EItemType::Diamond, 0, 50}));
       gained.rewardDataList->push_back(MakeRewardData({EItemType::GoodieBag, 401, 2}));
       // The panel reads the slot and takes no arguments, so the sample fills the slot and returns
       // empty ones. It shows a victory with 50 diamonds and two goodie bags.
       Dungeon::warEndMsg() = end;
       return Args{};
     }});

}  // namespace
}  // namespace game::club_dungeon
