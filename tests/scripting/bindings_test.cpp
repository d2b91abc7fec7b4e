/*
 * Runs Lua scripts against real panels, nodes, grids and requests and compares what both sides
 * see. Most tests put a JSON layout into source.layouts, define script classes with RunScript,
 * open the panel and drive it from C++. Scripts report through note, and Heard returns the notes
 * since its last call, joined by spaces. Script globals live on between RunScript calls, which
 * several tests use to keep a grid or field table. The fixture demands an empty log at the end, so
 * a test that provokes log lines has to take them.
 */
#include <gmock/gmock.h>

#include "data_types/UPDATE_MAIL_LIST.h"
#include "engine/base/callback_argument.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "framework/panels/sub_view.h"
#include "protocol/codec.h"
#include "protocol/crossmine.h"
#include "protocol/elite_transcript.h"
#include "protocol/friend.h"
#include "protocol/heronew.h"
#include "protocol/mineral.h"
#include "protocol/role.h"
#include "protocol/system.h"
#include "script_notes.h"
#include "scripting/script_host.h"
#include "support/log.h"
#include "support/panels.h"

namespace game::scripting {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class BuiltInPanel : public UIPanelCtrlBase {
 public:
  BuiltInPanel() { isFullscreen = true; }
  // Ten times the count, so a result tells whether this method or a script's replacement ran.
  int Price(int64_t count) { return static_cast<int>(count) * 10; }
};
// A global, so the panel is registered before any test runs. Price is the method that tests call
// by name and replace.
const PanelClass<BuiltInPanel, &BuiltInPanel::Price> kBuiltIn("Test/BuiltInPanel");

class ScriptBindingsTest : public testing::Test, protected Panels {
 protected:
  ScriptBindingsTest() { StartAfresh(); }
  ~ScriptBindingsTest() override { EXPECT_THAT(log.Take(), IsEmpty()); }
  // Starts the host with a signed package to which nothing was added. Calling it again ends the
  // running scripts and undoes their method replacements.
  void StartAfresh() {
    const std::string empty = ScriptPackage().Sign(NewPrivateKey());
    host.Start({empty, "", empty, ""});
  }
  void Frames(int count) {
    for (int i = 0; i < count; ++i) world.Frame(0.1);
  }

  LoggedLines log;
  ReceiverTable receivers;
  // Bound to receivers, which is therefore declared first and destroyed last.
  ScriptHost host{receivers};
};

// The script's class takes over the path of the C++ panel but keeps what it does not define, such
// as the fullscreen flag set in the C++ constructor.
TEST_F(ScriptBindingsTest, AScriptPanelTakesThePlaceOfABuiltInOneAndLivesLikeIt) {
  source.layouts["BuiltInPanel"] = R"json({"components": [{"type": "BuiltInPanel"}], "children": [
    {"name": "buy", "components": [{"type": "UIButton", "onClick": "/:Price(2)"}]},
    {"name": "title", "components": [{"type": "UILabel"}]}]})json";
  RunScript(R"(
    local Screen = Panel("Test/BuiltInPanel")
    function Screen:_OnInit() self.title = self:Create(GameLabel, self:FindChild("title")) end
    function Screen:_OnOpen(name)
      self.title.text = name
      self:Listen(EmDataType.UPDATE_MAIL_LIST, function(_, count) note(count) end)
      StartRoutine(self, function() coroutine.yield(0.25) note("later") coroutine.yield(5) note("never") end)
    end
    function Screen:Price(count) note(count) end
    function Screen:CloseClick() note("click") self.base:CloseClick() end
    function Screen:_OnClose() note(self) end)");
  // The argument list reaches _OnOpen as parameters, so "Post" becomes the title.
  scene.OpenPanel("Test/BuiltInPanel", {"Post"});
  const Ref<UIPanelCtrlBase> panel = scene.TryGetPanel("Test/BuiltInPanel");
  EXPECT_TRUE(panel->IsScript());
  EXPECT_TRUE(panel->isFullscreen);
  EXPECT_EQ(panel->node().Find("title")->GetComponent<UILabel>()->Text(), "Post");
  // The layout binds the button to Price(2) on the root. The script's Price notes 2, where the C++
  // one would have returned 20.
  panel->node().Find("buy")->GetComponent<UIButton>()->OnClick();
  context.data.ReceiveData(EmDataType::UPDATE_MAIL_LIST, {3});
  // Half a second, enough for the routine's first wait of 0.25 seconds and too little for the next
  // one of 5.
  Frames(5);
  panel->CloseClick();
  // Sent after the close and not heard, as the listener ended with the panel.
  context.data.ReceiveData(EmDataType::UPDATE_MAIL_LIST, {4});
  // Six more seconds would be enough to resume the routine, so the missing "never" shows that
  // closing ended it.
  Frames(60);
  EXPECT_FALSE(scene.IsPanelOpen("Test/BuiltInPanel"));
  EXPECT_EQ(Heard(), "2 3 later click BuiltInPanel");
}

// The director has no timeline, hence the duration of 0.0. Even so it counts as playing right
// after Play, and the end is reported in a later frame and not inside the call.
TEST_F(ScriptBindingsTest, AScriptPlaysATimelineToItsEnd) {
  source.layouts["BuiltInPanel"] = R"json({"components": [{"type": "BuiltInPanel"}], "children": [
    {"name": "stage", "components": [{"type": "UTADirector"}]}]})json";
  RunScript(R"(
    local Screen = Panel("Test/BuiltInPanel")
    function Screen:_OnOpen()
      local director = self:FindComponent("UTADirector", "stage")
      director:Play(function() note("over") end)
      note(director.Playing)
      note(director.Duration)
    end)");
  scene.OpenPanel("Test/BuiltInPanel");
  Frames(5);
  EXPECT_EQ(Heard(), "true 0.0 over");
}

TEST_F(ScriptBindingsTest, AFunctionIsACallbackAmongAPanelsArguments) {
  RunScript("function Test.Then() return function() note('then') end end");
  // The Lua function arrives in C++ as a CallbackArgument that can be called like one from the
  // game.
  ILRContext::CallStaticFunc("Test", "Then").As<Shared<CallbackArgument>>()->Call();
  EXPECT_EQ(Heard(), "then");
}

TEST_F(ScriptBindingsTest, APatchedMethodIsBackWhenTheScriptsEnd) {
  auto& panel = world.NewNode().AddComponent<BuiltInPanel>();
  RunScript("function Test.Ask(panel) return panel:Price(2) end");
  EXPECT_EQ(ILRContext::CallStaticFunc<int32_t>("Test", "Ask", {&panel}), 20);
  RunScript("Host.ReplaceMethod('BuiltInPanel', 'Price', function(_, count) return count end)");
  // The replacement returns the count itself, so a C++ call by name now gives 2. The argument is
  // an int64_t because Price takes one.
  EXPECT_EQ(panel.Call("Price", {int64_t{2}}), Value(2));
  StartAfresh();
  // Starting the host again brings the C++ method back: 2 * 10 = 20.
  EXPECT_EQ(panel.Call("Price", {int64_t{2}}), Value(20));
}

// A node has one script component of this kind: creating Part again returns the same object, and
// asking for another class on it fails.
TEST_F(ScriptBindingsTest, ComponentsUpdatePauseAndCloseAsATree) {
  Node& node = world.NewNode("outer");
  world.NewNode("inner", &node);
  RunScript(R"(
    local Part = Class("Part", UIComponent)
    function Part:_OnInit() self.IsOpenUpdate = true end
    function Part:_OnUpdate() note(self.sceneObject.name) end
    function Part:_OnPause() note("pause") UIComponent._OnPause(self) end
    function Test.Play(node)
      local outer = ExtGetUICompent.Create(Part, node)
      assert(outer == ExtGetUICompent.Create(Part, node))
      assert(not pcall(ExtGetUICompent.Create, GameLabel, node))
      local inner = outer:Create(Part, node:Find("inner"))
      outer:Update()
      outer.Hide = false
      outer:Update()
      outer.Hide = true
      inner:Destroy()
      outer:Update()
      outer:Destroy()
      note(outer.transform)
      Test.node = node
    end)");
  ILRContext::CallStaticFunc("Test", "Play", {&node});
  // Update and pause go from the outer component to the inner one, hence a pair of names and a
  // pair of pauses. Of the three updates one leaves no note. After inner is destroyed only outer
  // answers, and a destroyed component has no transform.
  EXPECT_EQ(Heard(), "outer inner pause pause outer nil");
  // The script still holds the node after its destruction; after this frame, reading its name
  // raises an error in place of returning old data.
  Frames(1);
  EXPECT_THAT([&] { RunScript("return Test.node.name"); },
              testing::ThrowsMessage<GameError>(HasSubstr("destroyed")));
}

// The view is 600 high and a cell 200, so three cells fit. Nodes a and b serve as sample cells,
// and "view" and "grid" are looked up by name.
constexpr char kListLayout[] = R"({"children": [
  {"name": "view", "components": [{"type": "UIWidget", "width": 200, "height": 600}, {"type": "UIPanel", "clipSize": [200, 600]},
                                  {"type": "UIScrollView", "verticalScrollBar": "/bar"}], "children": [
    {"name": "grid", "components": [{"type": "UICustomGrid", "cellWidth": 200, "cellHeight": 200}]}]},
  {"name": "bar", "components": [{"type": "UIScrollBar"}]}, {"name": "a"}, {"name": "b"}]})";

TEST_F(ScriptBindingsTest, EachCellClassRunsItsOwnMethods) {
  source.layouts["ListPanel"] = kListLayout;
  // Class_ builds two classes with a SetInfo of their own. The pairs loop has no fixed order,
  // which is harmless since it only attaches them.
  RunScript(R"(
    function Class_(name) Class(name, UISuperGridItemCtrl).SetInfo = function(_, item) note(name .. item.n) end end
    Class_("A") Class_("B")
    Panel("Test/ListPanel")._OnOpen = function(self)
      for name, class in pairs({a = A, b = B}) do AddComponent(self:FindChild(name), class) end
      local grid = self:FindComponent("UISuperGrid", "grid")
      grid:SetInfoList({{n = 1}, {n = 2}}, self:FindChild("a"))
      grid:SetInfoList({{n = 3}}, self:FindChild("b"))
    end)");
  scene.OpenPanel("Test/ListPanel");
  // The second list uses sample b, so its cell runs B's method although the grid is the same.
  EXPECT_EQ(Heard(), "A1 A2 B3");
}

TEST_F(ScriptBindingsTest, TheCustomGridKeepsAPoolAndNamesWhatItsCellsShow) {
  source.layouts["ListPanel"] = kListLayout;
  // The names grid and row are globals on purpose; the later RunScript calls use them.
  RunScript(R"(
    Class("Row", UICustomGridItemCtrl)._OnClose = function() note("closed") end
    Panel("Test/ListPanel")._OnOpen = function(self)
      grid, row = self:Create(GameCustomGrid, self:FindChild("grid")), self:FindChild("a")
      grid.onShowItem = function(_, index) note(index) end
      grid:CreateItem(Row, 10, row, false, true)
      note(grid.objectCount)
    end)");
  scene.OpenPanel("Test/ListPanel");
  // Ten items get by with five cell objects. No index is noted yet: these cells are shown only by
  // the next call.
  EXPECT_EQ(Heard(), "5");
  RunScript("grid:RestPosAndEffect(false)");
  EXPECT_EQ(Heard(), "0 1 2 3 4");
  RunScript("grid.customGrid:SelectItem(9, false, true, true, 0)");
  // Selecting the last item moves all five cells to the end of the list, items 5 to 9.
  EXPECT_EQ(Heard(), "5 6 7 8 9");
  RunScript("grid.customGrid:resetScrollBar(0)");
  // Going back, the cells are filled from the higher index down.
  EXPECT_EQ(Heard(), "4 3 2 1 0");
  RunScript("grid:CreateItem(Row, 3, row, false, false)");
  // Three items need three cells, so two of the five are closed. This call shows its cells at
  // once, unlike the first, which passed true as its last argument.
  EXPECT_EQ(Heard(), "0 1 2 closed closed");
}

// The trigger sits on a child, yet the methods of the cell's script are called. The large box
// "own" belongs to the same cell and is not reported.
TEST_F(ScriptBindingsTest, ACellHearsWhichBoxesItsTriggerTouches) {
  source.layouts["TouchPanel"] = R"({"children": [
    {"name": "cell", "components": [{"type": "ScriptCell", "script": "Ball"}], "children": [
      {"name": "edge", "components": [{"type": "BoxCollider", "size": [10, 10, 0]}, {"type": "BoxTrigger"}]},
      {"name": "own", "components": [{"type": "BoxCollider", "size": [99, 99, 0]}]}]},
    {"name": "wall", "components": [{"type": "BoxCollider", "size": [10, 10, 0]}]}]})";
  RunScript(R"(Panel("Test/TouchPanel")
    Class("Ball", UISuperGridItemCtrl)
    function Ball:OnTriggerEnter(box) note("in " .. box.node.name) end
    function Ball:OnTriggerStay(box) note("at " .. box.node.name) end
    function Ball:OnTriggerExit(box) note("out " .. box.node.name) end)");
  scene.OpenPanel("Test/TouchPanel");
  Node& wall = *scene.TryGetPanel("Test/TouchPanel")->node().Find("wall");
  const auto at = [&](Vec3 place, float turned = 0) {
    wall.SetPosition(place);
    wall.SetAngles({0, 0, turned});
    // Slightly more than one fixed step, so that rounding cannot skip it. The eight calls together
    // exceed eight steps by just 0.08, so no call runs two.
    world.Frame(kFixedStep * 1.01);
    return Heard();
  };
  EXPECT_EQ(at({20, 0}), "");
  // Both boxes reach 5 from their centres, so they touch below a distance of 10: 9 is in, 11 is
  // out.
  EXPECT_EQ(at({9, 0}), "in wall");
  EXPECT_EQ(at({9, 0}), "at wall");
  EXPECT_EQ(at({11, 0}), "out wall");
  // Turned by 45 degrees the wall reaches 7.07 along the axis, and 5 + 7.07 is more than 11.
  EXPECT_EQ(at({11, 0}, 45), "in wall") << "with its corner";
  // The upright box around the turned wall begins at 11 - 7.07 = 3.93 and overlaps the edge. But
  // the edge's corner at (5, 5) is 8.49 from the wall's centre along the diagonal, and the wall
  // reaches only 5 that way.
  EXPECT_EQ(at({11, 11}, 45), "out wall") << "though the boxes around both overlap";
  at({0, 0});
  wall.Destroy();
  // A box destroyed while touching still gives an exit, and the handler can still read its name.
  EXPECT_EQ(at({0, 0}), "out wall");
}

TEST_F(ScriptBindingsTest, LayoutsHandOverValuesByName) {
  // Names and values are parallel lists, and a name may occur twice: "at" gives an array of two.
  source.layouts["FieldsPanel"] = R"({"components": [{"type": "UIPropertyData", "names": ["tint", "at", "at"],
      "values": ["1,0,0,1", "1,2,3", ""], "nodeNames": ["title"], "nodes": ["title"]}],
    "children": [{"name": "title", "components": [{"type": "UILabel", "text": "Hi"}]}]})";
  RunScript(R"(Panel("Test/FieldsPanel")._OnOpen = function(self)
    local fields = Properties(self.node)
    note(table.concat(fields:FindColor("tint"), ",")) note(table.concat(fields:FindColor("none"), ","))
    note(table.concat(fields:FindVector3Array("at")[2], ","))
    note(fields:FindComponent("UILabel", "title").text) note(pcall(fields.FindVector4, fields, "at"))
  end)");
  scene.OpenPanel("Test/FieldsPanel");
  // An unknown colour is white, with no error. Reading "at" with FindVector4 raises one, which
  // pcall turns into false.
  EXPECT_EQ(Heard(), "1,0,0,1 1,1,1,1 0,0,0 Hi false");
}

TEST_F(ScriptBindingsTest, TypedFieldsRefuseAnotherType) {
  // Each name carries its type in front, and this is what Find compares with. The number
  // 9000000000 does not fit in 32 bits, so it shows that long values keep their full width.
  source.layouts["FieldsPanel"] = R"({"components": [{"type": "UIFieldInfos",
      "names": ["int gap", "long[] keys", "long[] keys", "bool on"], "values": ["7", "1", "9000000000", "true"],
      "nodeNames": ["UILabel title", "Row row", "GameObject box"], "nodes": ["title", "title", "title"]}],
    "children": [{"name": "title", "components": [{"type": "UILabel", "text": "Hi"},
                                                  {"type": "ScriptCell", "script": "Row"}]}]})";
  // The table is stored in the global fields, which every expression below uses.
  RunScript(R"(Class("Row", UISuperGridItemCtrl)
    Panel("Test/FieldsPanel")._OnOpen = function(self) fields = Fields(self.node) end)");
  scene.OpenPanel("Test/FieldsPanel");
  // Each row is an expression, its noted result and a part of the log line it must cause. Where no
  // log text is given, nothing may be logged: a missing name quietly gives the default, while a
  // wrong type such as float for "int gap" gives the default and a line.
  const struct {
    std::string expression, result, logged;
  } cases[] = {
      {"fields:Find('int', 'gap')", "7", ""},
      {"fields:Find('float', 'gap')", "0.0", "field gap"},
      {"fields:Find('bool', 'on')", "true", ""},
      {"fields:Find('int', 'none')", "0", ""},
      {"fields:Find('UILabel', 'title').text", "Hi", ""},
      {"fields:Find(Row, 'row')", "Row", ""},
      {"fields:Find('UILabel', 'box')", "nil", "GameObject"},
      {"fields:FindList('long', 'keys')[2]", "9000000000", ""},
      {"fields:FindList('string', 'keys')", "nil", "long"},
      {"fields:FindList('int', 'gap')", "nil", ""},
      {"UIFieldTools.GetFieldNameHash(fields).keys", "true", ""},
      {"table.concat(UIFieldTools.GetBehaviourScripts(fields:Find('GameObject', 'box')), ',')",
       "Row,UISuperGridItemCtrl", ""},
      {"UIFieldTools.IsLogicScript('UICollapsibleListCtrl')", "true", ""},
      {"UIFieldTools.IsLegalType('UITexture')", "false", ""},
      {"UIFieldTools.ConvertFieldName('Top_Bar2') .. UIFieldTools.ConvertFieldName('1 2')", "top_Bar2", ""},
      {"(function(data) data.Value = 3 data.Value = 'x' return data.TypeName .. data.Value "
       "end)(New(UIFieldData))",
       "int0", ""},
  };
  for (const auto& [expression, result, logged] : cases) {
    RunScript("note(" + expression + ")");
    EXPECT_EQ(Heard(), result) << expression;
    // Taking the log in every round ties a line to its expression and leaves nothing for the
    // fixture's final check.
    EXPECT_THAT(log.Take(), logged.empty() ? testing::Matcher<std::vector<std::string>>(IsEmpty())
                                           : ElementsAre(HasSubstr(logged)))
        << expression;
  }
}

// Cells of the C++ class have no script of their own, so the global table ILRUISuperGridItemCtrl
// gets their data, but only when a UIPropertyData sits above them.
TEST_F(ScriptBindingsTest, PlainCellsUnderPropertyDataGoToTheScripts) {
  source.layouts["ListPanel"] = kListLayout;
  RunScript(R"(
    ILRUISuperGridItemCtrl = {SetInfo = function(info)
      note(info.mDataBase[1] .. info.mDataBase[2].name .. info.mDataBase[3])
    end}
    Panel("Test/ListPanel")._OnOpen = function(self)
      local grid, sample = self:FindComponent("UISuperGrid", "grid"), self:FindChild("a")
      note(grid:SpringbackItemIndex())
      sample:AddComponent("UISuperGridItemCtrl")
      grid:SetInfoList({"unseen"}, sample)
      self.node:AddComponent("UIPropertyData").className = "Shelf"
      grid:SetInfoList({"a", "b"}, sample)
    end)");
  scene.OpenPanel("Test/ListPanel");
  // Without cells the resting index is -1. The list with "unseen" is set before the property data
  // exists and leaves no note. Later each note joins the class name, the cell's node name and the
  // item: "Shelf", "0" and "a".
  EXPECT_EQ(Heard(), "-1 Shelf0a Shelf1b");
}

TEST_F(ScriptBindingsTest, AScriptGridChoosesWhereADragComesToRest) {
  std::string& layout = source.layouts["ListPanel"] = kListLayout;
  // The name and its quotes are 12 + 2 = 14 characters. The reference points to the copy in
  // source.layouts, so the shared constant stays as it is.
  layout.replace(layout.find("\"UICustomGrid\""), 14,
                 R"("ScriptGrid", "script": "Strip", "IsScaleEffect": true)");
  // The grid's node is renamed so that its name contains that of the table whose OnDragFinish is
  // to be called.
  RunScript(R"(
    TempBattlePassMainPanel = {OnDragFinish = function() note("finished") end}
    Class("Strip", UISuperGrid).SpringbackItemIndex = function() return 3 end
    function Strip:SpringbackItem(index) note(index) end
    Panel("Test/ListPanel")._OnOpen = function(self)
      local grid = self:FindComponent(Strip, "grid")
      grid.node.name = "ILR_TempBattlePassMainPanelGrid"
      grid:SetInfoList({1, 2, 3, 4}, self:FindChild("a"):AddComponent("UISuperGridItemCtrl").node)
    end)");
  scene.OpenPanel("Test/ListPanel");
  scene.TryGetPanel("Test/ListPanel")->node().Find("view")->GetComponent<UIScrollView>()->onDragFinished();
  // The script's SpringbackItemIndex chooses 3, SpringbackItem receives it, and only then is the
  // end of the drag announced.
  EXPECT_EQ(Heard(), "3 finished");
}

// An endless loop in the panel's update is broken off, and neither it nor the failing cell keeps
// the healthy cell and the coroutine from running.
TEST_F(ScriptBindingsTest, WhatFailsInEveryFrameIsLoggedOnceAndAClosedPanelRunsNothing) {
  source.layouts["ListPanel"] = kListLayout;
  RunScript(R"(
    frames = 0
    Class("Broken", UISuperGridItemCtrl).OnUpdate = function() error("cell") end
    Class("Sound", UISuperGridItemCtrl).OnUpdate = function() frames = frames + 1 end
    Panel("Test/ListPanel")._OnUpdate = function() while true do end end
    function ListPanel:_OnOpen()
      self.IsOpenUpdate = true
      AddComponent(self:FindChild("a"), Broken)
      AddComponent(self:FindChild("b"), Sound)
      self:StartCoroutine(function() while true do frames = frames + 1 coroutine.yield(0) end end)
      self:StopCoroutine(self:StartCoroutine(function() coroutine.yield() note("stopped") end))
    end)");
  scene.OpenPanel("Test/ListPanel");
  Frames(5);
  // Five frames, but one line for each of the two failures.
  EXPECT_THAT(log.Take(), testing::UnorderedElementsAre(HasSubstr("cell"), HasSubstr("too long")));
  scene.ClosePanel("Test/ListPanel");
  Frames(5);  // it leaves the screen
  // The Sound cell and the coroutine each count once per frame, which makes at least ten in five
  // frames. The reset separates this from what follows the close.
  RunScript("note(frames >= 10) frames = 0");
  Frames(5);
  RunScript("note(frames)");
  // After the panel has left the screen neither adds to the count. The coroutine stopped right
  // after its start notes nothing.
  EXPECT_EQ(Heard(), "true 0");
}

TEST_F(ScriptBindingsTest, SubViewsFallBackToTheirBase) {
  source.layouts["HostPanel"] = R"({"children": [
    {"name": "page", "active": false, "components": [{"type": "ScriptSubView", "script": "Page"}]}]})";
  // The script's OnOpen passes the call on to its base, which activates the node. OnClose is not
  // defined, so the C++ method runs and deactivates it.
  RunScript(R"(Class("Page", UISubView).OnOpen = function(self, parent, args)
      self.base:OnOpen(parent, args)
      note(parent) note(args[1])
    end
    Panel("Test/HostPanel"))");
  scene.OpenPanel("Test/HostPanel");
  const Ref<UIPanelCtrlBase> panel = scene.TryGetPanel("Test/HostPanel");
  const auto view = panel->node().Find("page")->GetComponent<UISubView>();
  view->OnOpen(panel, {5});
  // The first C++ argument is args[1] in the script.
  EXPECT_EQ(Heard(), "HostPanel 5");
  EXPECT_TRUE(view->node().IsActive());
  view->OnClose();
  EXPECT_FALSE(view->node().IsActive());
}

// Refuses all requests.
struct RefusingSink : RequestSink {
  // The tests hand the sink to nobody; creating it is enough for requests to arrive here. The
  // answer comes before the call returns.
  void SendPackage(int16_t id, ByteView bytes, bool, RequestEnded ended) override {
    // Copied, since the view need not outlive the call.
    sent = {id, Bytes(bytes.begin(), bytes.end())};
    if (ended) ended({RequestEnd::Refused, 7});
  }
  // A constant, so that ids cannot make two otherwise equal requests differ.
  int32_t GenAsnycTransactionId(int16_t) override { return 9; }
  void ReceiveAsyncTransactionId(int32_t, int32_t) override {}
  void ReceiveFeedback(int32_t) override {}
  std::pair<int16_t, Bytes> sent;
};

// Each case sends a request from C++ and then from a script and compares id and bytes. Fields that
// the script leaves out must be written as the C++ default, such as the 0 in the first case.
TEST_F(ScriptBindingsTest, AScriptsRequestHasTheBytesOfTheGames) {
  RefusingSink sink;
  LampPosBean place;
  place.row = 3;
  const auto paid = MakeShared<AwakenConsumeBase>();
  paid->Id = 4;
  const std::pair<std::function<void()>, const char*> cases[] = {
      {[] {
         MineralCGMessage::CG_Mineral_Operate(1, 0, "far", 2, {5, 6});
       },
       "'CG_Mineral_Operate', {mineralMapId = 1, param = 'far', operateStatus = 2, heroKeys = {5, 6}}"},
      {[&] {
         HeronewCGMessage::CG_Awaken_Hero(1, 2, {paid, paid});
       },
       "'CG_Awaken_Hero', {Id = 1, type = 2, awakenConsumeBase = {{Id = 4}, {Id = 4}}}"},
      {[&] { EliteTranscriptCGMessage::CG_Show_Lattice_Info(place, "far"); },
       "'CG_Show_Lattice_Info', {param = 'far', posInfo = {row = 3}}"},
      {[] {
         CrossmineCGMessage::CG_Show_CrossMine_Manor(1, 2, {3, 4});
       },
       "'CG_Show_CrossMine_Manor', {manorId = 1, operType = 2, fortIdList = {3, 4}}"},
      {[] {
         FriendCGMessage::CG_Do_Draw({"Wren", ""});
       },
       "'CG_Do_Draw', {nameList = {'Wren', ''}}"},
      {[] {
         RoleCGMessage::CG_Aync_Request({5, 6});
       },
       "'CG_Aync_Request', {requestIdList = {5, 6}}"}};
  for (const auto& [send, script] : cases) {
    send();
    // Emptied between the two sends, so a script that sends nothing cannot pass with the bytes of
    // the C++ call.
    const auto expected = std::exchange(sink.sent, {});
    RunScript(Join("CGMessage.Send(", script, ")"));
    EXPECT_EQ(sink.sent, expected) << script;
  }
}

TEST_F(ScriptBindingsTest, ScriptsSpeakTheProtocol) {
  RefusingSink sink;
  RunScript(
      "CGMessage.Send('CG_Buy_BlackMarketeer', {shopId = 258}, function(done, code) note(done) note(code) "
      "end)");
  // 258 is 1 * 256 + 2, so as four bytes with the highest first it is 0, 0, 1, 2. The last two
  // bytes belong to what the script left out.
  EXPECT_EQ(sink.sent, std::pair(int16_t{12110}, Bytes{0, 0, 1, 2, 0, 0}));
  // The refusal reaches the script's callback as done = false with the sink's code 7.
  EXPECT_EQ(Heard(), "false 7");

  // Creating a Receiver is enough to register its handlers: one reads the raw message, the other
  // gets a decoded record.
  RunScript(R"(Class("Receiver", GCMessage).CollectObservers = function(self)
      self:Register(30001, function(reader) note(reader:ReadShort()) note(reader:ReadString()) end)
      self:RegisterAnswer("GC_Sys_Reward", function(answer) note(answer.rewardList[1].rewardCount) end)
    end
    New(Receiver))");
  // The id must have a handler, as the result of Find is used unchecked.
  const auto receive = [&](int16_t id, const Bytes& bytes) {
    WireReader reader(bytes);
    (*receivers.Find(id))(reader);
  };
  // The bytes 255, 254 are 0xFFFE, which is -2 as a signed short. Then come a length of 2 in four
  // bytes and the two letters.
  receive(30001, {255, 254, 0, 0, 0, 2, 'h', 'i'});
  GC_Sys_Reward_Msg answer;
  answer.feedback = kSuccess;
  answer.rewardList = MakeShared<List<Shared<RewardData>>>(1, MakeShared<RewardData>());
  answer.rewardList->front()->rewardCount = 12;
  Bytes bytes;
  WireWriter writer(bytes);
  // Written with the game's own codec, so the script has to read what C++ writes.
  WriteRecord(writer, answer);
  receive(GC_Sys_Reward_Msg::kType.id, bytes);
  EXPECT_EQ(Heard(), "-2 hi 12");
}

// The packed table is little-endian: a count of 2, then for each row a four-byte id and a string
// with a one-byte length.
TEST_F(ScriptBindingsTest, ScriptsReadTablesOfTheirOwn) {
  RunScript(R"(local rows = New(StaticDataCenterBase, string.pack("<i4 i4s1 i4s1", 2, 7, "first", 7, "twin"),
                          {{"id", "Int"}, {"name", "String"}})
    rows:Init()
    note(#rows.array) note(rows:GetTemplateVO(7).name) note(rows:GetTemplateVO(8))
    note(BeizerUtils.GetBeizerList({0, 0, 0}, {2, 4, 0}, {4, 0, 0}, 2)[2].y))");
  // Both rows have id 7: the array keeps the two, and the lookup returns the first. Id 8 gives
  // nil. The curve's second point lies halfway, where y is 0.5 * 4 = 2.
  EXPECT_EQ(Heard(), "2 first nil 2.0");
}

}  // namespace
}  // namespace game::scripting
