/*
 * Shows the castles of the club's level as tiles and leads from each to the screen that fits the
 * hour. Opening hides all tiles, then asks for the data. News of the castles hands each tile its
 * castle through Init, while news of the heroes only renews numbers, marks and tips through
 * UpdateHeroHelp. A tapped tile reports its castle's id through onTap, and the panel chooses
 * between the boss screen and the one for lent heroes.
 */
#include "data/club/club_battle_data_center.h"
#include "data/club/club_data_center.h"
#include "data_types/CLUB_BATTLE_ENTER.h"
#include "data_types/CLUB_BATTLE_HERO_UPDATE.h"
#include "data_types/CLUB_BATTLE_MY_HERO.h"
#include "data_types/CLUB_BATTLE_SEL_LEVEL.h"
#include "data_types/CLUB_BATTLE_STATUS.h"
#include "data_types/ClubBattleFirstKill.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/palette.h"
#include "engine/ui/label.h"
#include "features/club_dungeon/dungeon.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ClubFBRankPanel.h"
#include "panels/ClubFBSelectedLevelPanel.h"
#include "panels/ClubFbEntrancePanel.h"
#include "panels/ClubFbHelpHeroPanel.h"
#include "panels/ClubFbPVPPanel.h"
#include "shell/texts.h"
#include "tables/rows/club.h"
#include "tables/rows/club_dungeon.h"
#include "tables/static_data_center.h"

namespace game::club_dungeon {
namespace {

using Dungeon = ClubBattleDataCenter;

// One of the castles. Its members fight waves of monsters there first, and then a boss.
class UIClubFbCastle : public Component {
 public:
  // Null hides it.
  void Init(const Shared<ClubCastleInfo>& castle) {
    // Stored before anything else, since UpdateHeroHelp and OnCastlePVE work from it and do
    // nothing while it is null.
    castle_ = castle;
    node().SetActive(castle != nullptr);
    if (!castle) {
      // The panel passes null to each tile when it opens, so a tile may ask for heroes once more
      // on each visit.
      has_asked_ = false;
      return;
    }
    const auto row = ClubBattleTemplateVODataCenter::GetTemplateVO(castle->castleId, true);
    // Beaten waves turn the tile over to the boss: the name and the mark change together.
    const bool has_boss = castle->isCompletePve != 0;
    name->SetText(row ? TextOf(Join(row->nameID, has_boss ? "_pvp" : "_pve")) : "");
    waves->SetActive(!has_boss);
    boss->SetActive(has_boss);
    passed->SetActive(castle->isFinishPvp == 1);
    UpdateHeroHelp();
  }

  void UpdateHeroHelp() {
    if (!castle_) return;
    const int32_t id = castle_->castleId, lent = Dungeon::GetHeroHelpNumber(id);
    const bool is_own = id == Dungeon::State().myCastleId, fighting = Dungeon::IsFighting();
    // In the player's own castle the call to battle takes the place of the own mark until he has
    // beaten his waves.
    const bool calls = is_own && fighting && !Dungeon::State().isMyBattlePassed;
    own->SetActive(is_own && !calls);
    call->SetActive(calls);
    const auto settings = StaticDataCenter::GetClubConstVO();
    // By day only, since no hero can be lent during the battle. Without the settings no castle
    // counts as lacking heroes.
    const bool lacks = !fighting && settings && lent < settings->clubFbHelpTipNum;
    // The two numbers change their meaning. In the battle they are the heroes who have passed and
    // those lent, such as 4 of 6; by day they are the heroes lent and the number the castle is
    // meant to have.
    help->SetText(fighting ? TextOf("clubfb_passnum", Dungeon::GetHeroPassNumber(id), lent)
                           : TextOf("club_help_num", lent, settings ? settings->helpNum : 0));
    help->SetColor(lacks ? palette::kLack : palette::kText);
    const bool asks = lacks && !Dungeon::IsMyHeroHelped();
    // As soon as the player has lent a hero, or the battle starts, the tip goes without waiting
    // for its time.
    if (!asks) return HideBubbleTips();
    // The flag is set in the same step as it is read. Later refreshes stop here and leave a tip
    // that is still showing alone, so a stream of news neither restarts nor prolongs it.
    if (std::exchange(has_asked_, true)) return;
    tips->SetActive(true);
    // A call still pending from an earlier tip would hide this one before its five seconds are
    // over.
    CancelCall(&UIClubFbCastle::HideBubbleTips);
    constexpr double kTipSeconds = 5;
    CallLater(&UIClubFbCastle::HideBubbleTips, kTipSeconds);
  }
  void HideBubbleTips() { tips->SetActive(false); }

  void OnCastlePVE() {
    if (castle_) onTap(castle_->castleId);
  }
  Callback<int32_t> onTap;

 private:
  Shared<ClubCastleInfo> castle_;
  bool has_asked_ = false;  // for heroes, since the screen was opened
  Field<UILabel> name{"stageName"}, help{"helpNum"};
  Field<Node> waves{"wavesMark"}, boss{"bossMark"}, passed{"passed"}, own{"ownMark"}, call{"battleCall"};
  Field<Node> tips{"helpTips"};
};

// The level that the club fights at, with its castles. By day members lend them heroes, in the evening they
// fight there.
class UIClubFbEntrancePanel : public PanelOf<panels::ClubFbEntrancePanel> {
 public:
  void OnOpen() override {
    for (const auto& castle : castles) {
      castle->onTap = [this](int32_t id) { Enter(id); };
      // Until the castles arrive there is nothing to show, and this also resets each tile's tip.
      castle->Init(nullptr);
    }
    Watch({EmDataType::CLUB_BATTLE_ENTER, EmDataType::CLUB_BATTLE_SEL_LEVEL},
          &UIClubFbEntrancePanel::ShowCastleInfo);
    // Hero news does not change which castle a tile stands for, so the tiles are not set up again.
    Watch(
        {EmDataType::CLUB_BATTLE_ENTER, EmDataType::CLUB_BATTLE_HERO_UPDATE, EmDataType::CLUB_BATTLE_MY_HERO},
        &UIClubFbEntrancePanel::UpdateHeroHelp);
    Watch(EmDataType::ClubBattleFirstKill, &UIClubFbEntrancePanel::UpdateFirstKill);
    Listen(EmDataType::CLUB_BATTLE_STATUS, &UIClubFbEntrancePanel::OnStatus);
    AskWith(&UIClubFbEntrancePanel::Ask);
  }

  void OnBtnRank() { Open(panels::ClubFBRankPanel); }
  void OnBtnTomorrow() { Open(panels::ClubFBSelectedLevelPanel); }

 private:
  void Ask() { AskForDungeon(); }
  void Enter(int32_t castle) {
    const auto info = Dungeon::GetCastleInfo(castle);
    if (!info) return;
    // Both must hold. By day a castle opens the screen of its lent heroes even if its waves count
    // as beaten.
    if (Dungeon::IsFighting() && info->isCompletePve == 1) {
      Open(panels::ClubFbPVPPanel, castle);
    } else {
      Open(panels::ClubFbHelpHeroPanel, castle);
    }
  }

  void ShowCastleInfo() {
    const auto level = ClubLevelTemplateVODataCenter::GetTemplateVO(Dungeon::State().fightLevel, false);
    level_name->SetText(level ? TextOf(level->levelName) : "");
    const auto& infos = Dungeon::State().clubCastleInfos;
    // Stops at the shorter of the two lists: with three castles and four tiles the fourth is not
    // touched.
    for (size_t i = 0; i < std::min(infos.size(), castles.size()); ++i) castles[i]->Init(infos[i]);
    ShowBattleHours(*time);
  }
  void OnStatus(bool changed) {
    if (changed) Refresh();
  }
  // The first case that fits wins. A hero without a place comes first, because the later texts
  // speak of one who stands in a castle or was never lent. In the battle the order then follows
  // the player's progress: no hero lent, waves unbeaten, waves beaten, boss beaten. If his castle
  // is not known, the text for beaten waves is used.
  static std::string_view KeyOfTip() {
    const bool lent = Dungeon::IsMyHeroHelped();
    if (Dungeon::IsMyHeroUnplaced())
      return Dungeon::IsFighting() ? "clubfb_unplaced_tonight" : "clubfb_unplaced";
    if (!Dungeon::IsFighting()) return lent ? "clubfb_alreadyhelp" : "clubfb_nothelp";
    if (!lent) return "clubfb_onlywatch";
    if (!Dungeon::State().isMyBattlePassed) return "clubfb_notpass";
    const auto castle = Dungeon::GetMyCastleInfo();
    return castle && castle->isCompletePvP == 1 ? "clubfb_all_beaten" : "clubfb_alreadypass";
  }
  void UpdateHeroHelp() {
    // Before the first status arrives, KeyOfTip would tell the player that he has lent nothing, so
    // the line stays blank.
    const bool is_told = Dungeon::State().clubBattleStatus != Dungeon::CLUB_BATTLE_STATUS_INIT;
    tips->SetText(is_told ? TextOf(KeyOfTip()) : "");
    for (const auto& castle : castles) castle->UpdateHeroHelp();
  }
  void UpdateFirstKill() {
    const auto& first = Dungeon::State().firstKillMsg;
    if (!first) return;  // the answer is on its way
    // An answer with an empty club name means that no club has done it yet. The leader's text
    // hangs on the club's name too, so the two labels agree.
    const bool known = !first->clubName.empty();
    first_club->SetText(known ? first->clubName : TextOf("clubfb_firstkillclub_none"));
    first_leader->SetText(known ? first->clubLordName : TextOf("clubfb_firstkilllord_none"));
  }

  Field<std::vector<Ref<UIClubFbCastle>>> castles{"castles"};
  Field<UILabel> level_name{"levelName"}, tips{"tips"}, first_club{"firstKillClub"},
      first_leader{"firstKillName"};
  Field<UICountDownTimer> time{"battleTime"};
};

const ComponentClass<UIClubFbCastle, &UIClubFbCastle::OnCastlePVE> kCastleClass;
const PanelClass<UIClubFbEntrancePanel, &UIClubFbEntrancePanel::OnBtnRank,
                 &UIClubFbEntrancePanel::OnBtnTomorrow>
    kEntrancePanel(panels::ClubFbEntrancePanel);
const PanelSample kEntranceSample(panels::ClubFbEntrancePanel, {.player = "member"});

}  // namespace
}  // namespace game::club_dungeon
