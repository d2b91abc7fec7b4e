/*
 * Lua snippets run inside the running sample game to check both directions: game events reach
 * script hooks, and scripts reach stores, panels and levels. A snippet reports with note, which
 * adds to a list in the script domain, and Heard joins that list with spaces and empties it. An
 * expectation therefore covers just what was noted since the previous Heard, in order.
 */
#include "panels/Announcement.h"
#include "panels/DailyTaskBoxAwardPanel.h"
#include "script_notes.h"
#include "scripting/script_host.h"
#include "shell/game_state.h"
#include "shell/level_manager.h"
#include "support/game_test.h"

namespace game::scripting {
namespace {

// Scripts beside the sample package, in the running game.
using ScriptHooksTest = GameTest;

TEST_F(ScriptHooksTest, DotsReachScriptsUntilTheyStopListening) {
  RunScript(R"(
    ILRRedPointManager = {HandleRedPointMessage = function(msg) note("hook" .. msg.redPointsList[1].type) end}
    dots = RedPointManager.GetInstance()
    function figure(payload) if payload and tonumber(payload[1]) then note(payload[1]) end end
    dots.eventDispatcher.RegisterEvent("Role_Figure", figure)
    dots.panelCloseDelegate.Add(note)
    dots.CheckHeroFigureRedpoint())");
  EXPECT_EQ(Heard(), "");
  Answer("GC_Red_Point", R"({"redPointsList": [{"type": 106, "isLight": 1}]})");
  Answer("GC_Red_Point", R"({"redPointsList": [{"type": 106, "isLight": 0}]})");
  RunScript("dots.CheckHeroFigureRedpoint()");
  // Each message fires Role_Figure first, with isLight as payload[1], and the ILRRedPointManager
  // hook second. The trailing 2 comes from the explicit check.
  EXPECT_EQ(Heard(), "1 hook106 0 hook106 2");
  RunScript("dots.eventDispatcher.UnRegisterEvent('Role_Figure', figure) dots.CheckHeroFigureRedpoint()");
  Open(panels::DailyTaskBoxAwardPanel);
  Tap("closeButton");
  EXPECT_EQ(Heard(), "City/DailyTaskBoxAwardPanel");
}

TEST_F(ScriptHooksTest, TapsOnMarkedAwardsAndOnNodesWithActionsReachScripts) {
  // The original _OnOpen is kept and called first, since the wrapper then works on the cells and
  // children of the opened panel.
  RunScript(R"(
    ILRAwardCtrl = {OnClick = function(reward, node) note(node.name .. reward.rewardCount) end}
    ILRUISuperGridItemCtrl = {OnClickValueChange = function(node) note(node.name) end}
    local open = DailyTaskBoxAwardPanel._OnOpen
    function DailyTaskBoxAwardPanel:_OnOpen(id)
      open(self, id)
      for _, cell in ipairs(self:FindComponent("AwardGridCtrl", "contents").listAwardCtrl) do
        cell.node.name = "ILR_gift"
      end
      self:FindChild("condition"):AddComponent("BoxCollider")
      self:AddClickAction(self:FindChild("condition"), function() note("action") end)
    end)");
  Open(panels::DailyTaskBoxAwardPanel, {1});
  Tap("ILR_gift");
  Tap("condition");
  // A tap on condition notes the node's name through OnClickValueChange before the click action
  // runs.
  EXPECT_THAT(Heard(), testing::ContainsRegex("^ILR_gift[0-9]+ condition action$"));
}

TEST_F(ScriptHooksTest, ScriptsAskTheStoresForWhatNoScreenShows) {
  RunScript("note(TavernQuestDataCenter.GetCampSp(2)) TavernQuestDataCenter.AcceptQuest(5, {7, 8})");
  EXPECT_EQ(Heard(), "herokind02");
  EXPECT_THAT(Sent(), testing::Contains(testing::ContainsRegex("CG_Tavern_Operate id=5 .*7[^0-9]+8")));
}

TEST_F(ScriptHooksTest, AScriptExtendsTheAnnouncement) {
  RunScript(Join("local News = Panel('", panels::Announcement, R"(', UIAnnouncement)
    function News:_OnOpen(args) UIAnnouncement._OnOpen(self, {"Snow&Falls&9&0|" .. args[1]}) end
    function News:_OnClose() note("closed") self.base:_OnClose() end)"));
  // The base panel receives "Snow&Falls&9&0|Rain&Pours&1&0": the bar parts two announcements and &
  // parts their fields.
  Open(panels::Announcement, {"Rain&Pours&1&0"});
  EXPECT_THAT(Texts(), testing::IsSupersetOf({"Snow", "Falls", "Rain"}));
  Tap("ok");
  EXPECT_EQ(Heard(), "closed");
}

TEST_F(ScriptHooksTest, AScriptControlsASceneUntilItsPackageEnds) {
  RunScript(R"(
    local city = 3  -- GS_CITY of GameState
    local Square = LevelManager("Square", city)
    function Square:StartLevel() note("start") end
    function Square:StartLevelOver() self.asked = (self.asked or 0) + 1 return self.asked == 3 end
    function Square:OnBuildingFunctionCall(_, id) note(id) note(self.asked) end)");
  GameStateManager::Instance().Start(SceneStart::City);
  // StartLevelOver is asked until it returns true on the third call. Four seconds pass here, so
  // the 3 noted later shows that the asking stopped.
  for (int i = 0; i < 20; ++i) Pass(0.2);
  const Ref<LevelManagerBase> level = GameStateManager::Instance().GetLevelManager();
  level->OnBuildingPress(EmBuildingName{1}, 7, true);
  level->OnBuildingClick();
  EXPECT_EQ(Heard(), "start 7 3");
  // A start with a package that has no script files must end the old scripts and with them their
  // hold on the City scene.
  const std::string empty = ScriptPackage().Sign(NewPrivateKey());
  ScriptHost::Current().Start({empty, "", empty, ""});
  EXPECT_NE(ClassOfController(SceneController::City).Name(), "ScriptLevelManager");
}

}  // namespace
}  // namespace game::scripting
