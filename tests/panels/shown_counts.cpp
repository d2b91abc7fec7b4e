/*
 * Holds the exact words that certain labels must show for their sample players and reports each
 * label that says something else. CountFaults walks a fixed table of rows, takes those of the
 * panel it was given, and lets TextOfFirst read the label from the open panel with its markup
 * taken off. The comparison is plain string equality, so a comma, a space or a capital counts as
 * much as a number. The words hold only at the usual moment, so at another moment nothing is
 * compared. A panel without a row yields no faults, which means it was not checked here, not that
 * its counts are right.
 */
#include "panels/shown_counts.h"

#include <string_view>

#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/markup.h"
#include "panels/sight.h"
#include "support/moment.h"

namespace game {
namespace {

// Limits, shares and chances of each sample player at the usual moment, which no deed would show to be wrong.
constexpr struct {
  // The panel is the whole id with its folder, and a row whose id is spelt otherwise is passed
  // over in silence. The label is the name of the node that carries the text. The text is what
  // remains without markup, so colour codes do not belong in it. A panel may have several rows, as
  // City/RoulettePanel has three, and their order does not matter to the search.
  std::string_view panel, label, text;
} kCounts[] = {
    {"City/AdvertBaoxiangPanel", "filled", "The chest: 0 of 5"},
    {"City/AirshipMainPanel", "fuelNum", "5/10"},
    {"City/AirshipTalentPanel", "allPoints", "Talent points: 2"},
    {"City/AllStar32TopPanel", "applause", "Applauded: 0/5"},
    {"City/AllStarPanel", "labelExp", "4,650/24,000"},
    {"City/ArenaPanel_new_ChooseRival", "gain", "Win 20 points"},
    {"City/AverageLevelPanel", "crtConditionLbl", "Ready: 8 of 8"},
    {"City/BigRichManBuyDice", "discount", "80% of the usual price: 40 gems instead of 50"},
    {"City/BigRichManBuyDice", "forSale", "20 left"},
    {"City/ClubCrossRecruitPanel", "crossServerPlayerNum", "Members from other servers: 6/20"},
    {"City/DailyInstancePanel", "numLabel", "2/2"},
    {"City/DoubleTowerMainPanel", "vitality", "10/10"},
    {"City/EliteCopyPanel", "keyPieces", "0/3"},
    {"City/EquipmentTalentBuildPopupPanel", "targetNumLabel", "×1"},
    {"City/EquipmentTalentStudyListPanel", "places", "Waiting: 4 of 4"},
    {"City/EquipmentTalentStudyPopupPanel", "vipSpeedLabel", "18% shorter with VIP"},
    {"City/FbSaoDangUIpanel", "lblSaoDangTimes", "3/3"},
    {"City/FbSpecialWaveDetailUIpanel", "curTotalStarNumLabel", "6/9"},
    {"City/FeedBackListPanel", "numText", "2/20"},
    {"City/FirstChargePanel", "discount", "80% off"},
    {"City/FriendPanel", "friendTitle", "Friends 4/30"},
    {"City/GrabMineDetailPanel", "bonusText", "Helpers: +20%, event +50%"},
    {"City/GrowthTaskPanel", "giftCondition", "2 left to buy"},
    {"City/HeroPanel", "HeroBagNumLab", "12/110"},
    {"City/HitDesignerPanel", "fights", "Fights left: 3/3"},
    {"City/LostBattleHymnAdventureEntranceUIpanel", "freeRooms", "Teams you can send: 2 of 2"},
    {"City/MineralClearCDPanel", "left", "Possible today: 5"},
    {"City/MysteryLandMainPanel", "strengthLabel", "9/9"},
    {"City/NewRecruitRankingPanel", "about", "Each camp recruit earns 40 points."},
    {"City/OperationCardsPanel", "scoreLabel", "75/100"},
    {"City/OperationSecondsKillPanel", "stage", "Gift 1 of 3"},
    {"City/OrnamentStrengthAndRefiningPanel", "lblOrnamentExp", "0/675"},
    {"City/PetPanel", "wishValueLabel", "90/120"},
    {"City/PrivilegePanel", "countDownCtrl", "Days left: 18"},
    {"City/RechargePanel", "upgrade", "180 points to VIP 2"},
    {"City/RecruitPreviewUIpanel", "juniorOdds", "Three stars: 76%"},
    {"City/RecruitPreviewUIpanel", "seniorOdds", "Four stars: 19%"},
    {"City/RecruitPreviewUIpanel", "topOdds", "Five stars: 5%"},
    {"City/ResonanceCrystalPanel", "intheSlotNumLabel", "Slots in use: 0 of 9"},
    {"City/RoleGodBeastDetailPanel", "attribute1Label", "+12%"},
    {"City/RoulettePanel", "lblLeftReward", "8,000"},
    {"City/RoulettePanel", "lblMaxGet", "One spin can win 30% of them"},
    {"City/RoulettePanel", "rightTips", "Every spin earns 10 points and adds 10 gems to the pool."},
    {"City/UICrossAllianceFortInfoPopupPanel", "chance", "10%"},
    {"City/UICrossAllianceMainPanel", "strengthNum", "20/20"},
    {"City/UICrossAlliancePointPopupPanel", "occupied",
     "The club with the most forts here gathers 10% more."},
    {"City/UIEliteTranscriptBuffRewardPanel", "charmAbout", "Heroes deal 20% more damage."},
    {"City/UILadderMatchPanel", "free", "Free changes today: 7"},
    {"City/UILadderMatchPanel", "points", "1,150/1,500"},
    {"City/UIRedPacketResultPanel", "lblResourceDes", "4 of 6 shares have been taken."},
    {"City/WipeOutThierBossShopPanel", "limit", "1 left"},
    {"City/WipeOutThierPanel", "lifeText", "109,600/150,000"},
    {"City/WorldBossBuffUIpanel", "nextEffect", "+5%"},
    {"City/WorldBossUIPanel", "fightTimes", "Fights left: 3"},
    {"City/YuHunBagPanel", "yuHunCountLab", "30/480"},
    {"Club/ClubArmyBossPanel", "fightTimes", "2/2"},
    {"Club/ClubFbEntrancePanel", "helpNum", "Heroes: 3/12"},
    {"Club/ClubWarMainBattlePanel", "attacksLeft", "Your attacks left: 3/3"},
    {"Club/ShakeDicePanel", "throws", "Throws left: 3"},
    {"CrossServerAllStar/CrossServAllStarPopularityRankingPanel", "cheers", "Reward for cheering: 0/5"},
    {"CrossServerAllStar/CrossServerAllStarBlessingPanel", "effectNext", "Attack +10%"},
    {"CrossServerAllStar/CrossServerAllStarQualifyingPanel", "fightsLeft", "Fights left: 10"},
    {"Harem/HaremPanel", "visits", "Visits left today: 3/3"},
    {"Harem/HaremSinglePanel", "favour", "480/1,000"},
    {"RuriChessPanelPrefab/RuriChessMainPanel", "charms", "1/4"},
};

// Labels of the same name that are out of sight are skipped, so a hidden copy cannot stand in for
// the one the player reads. Of several in sight, the first in the order of the search decides and
// the others are not read.
std::string TextOfFirst(std::string_view name, const Node& panel) {
  for (const UILabel* label : panel.GetComponentsInChildren<UILabel>()) {
    if (label->node().Name() == name && IsInSight(label->node())) return WithoutMarkup(label->Text());
  }
  // Every row expects some text, so a label that is absent or hidden ends up as a fault that says
  // "".
  return "";
}

}  // namespace

std::vector<std::string> CountFaults(std::string_view id, const Node& panel) {
  // At another moment a sound panel could show other numbers, and each would be reported as a
  // fault.
  if (!BeginsAsUsual()) return {};
  std::vector<std::string> faults;
  for (const auto& count : kCounts) {
    // The tree is searched only for rows of this panel. Other rows get an empty text too, which is
    // why the id is tested again before the comparison. If HeroBagNumLab showed 13/110, the fault
    // would read: HeroBagNumLab says "13/110" instead of "12/110" (shown_counts.cpp). The file
    // name leads to the row that must follow when a wording is changed on purpose.
    const std::string text = count.panel == id ? TextOfFirst(count.label, panel) : "";
    if (count.panel == id && text != count.text)
      faults.push_back(
          Join(count.label, " says \"", text, "\" instead of \"", count.text, "\" (shown_counts.cpp)"));
  }
  return faults;
}

}  // namespace game
