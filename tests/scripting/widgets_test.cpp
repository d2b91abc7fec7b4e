/*
 * Script classes fill and control the widgets of the gallery page ScriptWidgets. The fixture
 * defines one Lua class per kind of list item, shows the page and hands it to Test.Begin, which
 * makes the global helpers node and part. The tests then run snippets against single widgets, let
 * frames pass and compare what was noted.
 */
#include "app/widget_gallery.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/toggle.h"
#include "features/activities/public/activity_view.h"
#include "script_notes.h"

namespace game::scripting {
namespace {

class ScriptWidgetsTest : public WidgetGalleryTest {
 protected:
  ScriptWidgetsTest() {
    // Items defined with indexed get the whole data and an index from 0, hence data[index + 1] for
    // Lua tables, which start at 1; those with single get their own entry. FindComponent expects
    // an object with FindChild, so part passes a small table that returns the wanted node.
    RunScript(R"(
      local function indexed(_, index, data) note(data[index + 1]) end
      local function single(_, item) note(item) end
      Class("Fold", UICollapsibleListItemCtrlBase).SetData = function(self, index, data)
        self:Label("title").text = data[index + 1]
      end
      function Fold:OnTitleBarClicked() note(self.myIndex) self.base:OnTitleBarClicked() end
      Class("Tile", UIDynamicListItemCtrlBase).SetData = indexed
      Class("Line", UICirculationRollingListItemBase).SetData = indexed
      Class("Loop", UIScrollLoopItemCtrlBase).SetDataInfo = single
      Class("Pick", UIScrollPickerItemCtrlBase).SetInfo = single
      Class("Floor", UICircleScrollLoopItemBase).SetInfo = single
      Class("Event", ActivityView).Fill = function(_, activity) note(activity.activityListData.activityId) end
      function Test.Begin(page)
        function node(name) return page:FindInTree(name) end
        function part(kind, name) return Component.FindComponent({FindChild = function() return node(name) end}, kind) end
      end)");
    Show("ScriptWidgets");
    // Must follow Show, because node searches the page that is passed here.
    ILRContext::CallStaticFunc("Test", "Begin", {&Find("ScriptWidgets")});
  }
};

TEST_F(ScriptWidgetsTest, AFoldingItemIsFilledAndTappedThroughItsScript) {
  RunScript("list = part('UICollapsibleListCtrl', 'folding') list:Set(2, {'One', 'Two'})");
  Settle();
  EXPECT_THAT(Texts("folding"), testing::ElementsAre("One", "Two"));
  Tap("titleBar");
  Pass(0.5);
  // The tap reaches the second item: index 1 is noted, and "Inside" appears after "Two" because
  // the script passes the click on to its base class.
  EXPECT_EQ(Heard(), "1");
  EXPECT_THAT(Texts("folding"), testing::ElementsAre("One", "Two", "Inside"));
}

TEST_F(ScriptWidgetsTest, ListsEffectsAndWrappersServeScripts) {
  // The colour comes back as 1.0 although 1 was written, since channels are floating point; the
  // chosen fractions are exact in binary, so the text can be compared. The button case hears
  // nothing yet, as its handler waits for the tap after the loop. The toggle case ends where it
  // began.
  const std::pair<const char*, const char*> cases[] = {
      {"part('UIDynamicListCtrl', 'tiles'):SetList(2, {'a', 'b'})", "a b"},
      {"part('UICirculationRollingList', 'ticker'):SetList(1, {'a'})", "a"},
      {"part('UIScrollLoopCtrl', 'loop'):Set({'a', 'b'}, node('loopCell'), 0)", "a b"},
      {"part('UIScrollPickerCtrl', 'picker'):Set({'a', 'b'}, node('pickerCell'), 1)"
       " note(part('UIScrollPickerCtrl', 'picker').curSelectIndex)",
       "a b 1"},
      {"part('UICircleScrollLoopCtrl', 'tower'):SetInfoList({'a'}, node('floor'))", "a"},
      {"part('UIParticleEffect', 'sparks'):Play(0.2, function() note('out') end)", "out"},
      {"part('SkeletonAnimationCtrl', 'fox'):Play(function(fox) note(fox:SetAnimation(0, 'idle', true)) end)",
       "true"},
      {"part('UICountDownTimer', 'clock'):StartCountDown(300, function() note('due') end)", "due"},
      {"AutoFade.DoTrick(function() note('dark') end, function() note('light') end, 0.1, 0.1, '000000')",
       "dark light"},
      {"local lamp = ExtGetUICompent.Create(GameImage, node('lamp')) lamp.gray, lamp.fillAmount = true, 0.5"
       " note(lamp.gray) note(lamp.width) note(lamp.fillAmount) note(lamp.spriteName)",
       "true 34 0.5 items/lantern"},
      {"local lamp = ExtGetUICompent.Create(GameImage, node('lamp')) lamp.color = {0.5, 0.25, 1, 0.75}"
       " note(table.concat(lamp.color, ','))"
       " local picture = lamp.mainTexture lamp.mainTexture = nil note(lamp.mainTexture)"
       " lamp.mainTexture = picture note(picture and lamp.mainTexture == picture)",
       "0.5,0.25,1.0,0.75 nil true"},
      {"local button = ExtGetUICompent.Create(GameButton, node('press')) button:AddOnClickEvent(function() "
       "note('old') end)"
       " button:ClearOnClickEvent() button:AddOnClickEvent(function() note('new') end)",
       ""},
      {"local check = part('UIToggle', 'check') check:AddEvent('onChange', function() note(check.value) end) "
       "check.value = not check.value check.value = not check.value",
       "true false"},
      {"TimerSchedule.AddSchedule('tea', function() note('tea') end, 300) "
       "TimerSchedule.AddSchedule('never', function() note('never') end, 300) "
       "TimerSchedule.RemoveSchedule('never')",
       "tea"},
  };
  for (const auto& [source, heard] : cases) {
    EXPECT_NO_THROW(RunScript(source)) << source;
    // Leaves time for the effect, countdown, fade and schedule callbacks, which have to be noted
    // before Heard empties the list.
    Frames(45);
    EXPECT_EQ(Heard(), heard) << source;
  }
  // Just "new" may be heard, or ClearOnClickEvent left the old handler in place.
  Tap("press");
  EXPECT_EQ(Heard(), "new");
  RunScript("part('UIScrollView', 'folding'):AddOnDragFinished(function() note('dragged') end)");
  // The delegate is called directly, without a drag, to test the link to the script alone.
  Part<UIScrollView>("folding").onDragFinished();
  EXPECT_EQ(Heard(), "dragged");
  EXPECT_THROW(RunScript("part('UIToggle', 'check'):AddEvent('mark', function() end)"), GameError);
}

TEST_F(ScriptWidgetsTest, AScriptMayRefuseThatATapChangesAToggle) {
  RunScript(
      "check = part('UIToggle', 'check') check.value = false "
      "check.mayChange = function(on) note(on) return allowed end");
  UIToggle& check = Part<UIToggle>("check");
  // Refusal has to come first: the toggle stays off, so the second tap asks for true again. In the
  // other order it would ask for false. The script reads the global allowed at the time of the
  // tap, so setting it between taps is enough.
  for (const bool allowed : {false, true}) {
    RunScript(allowed ? "allowed = true" : "allowed = false");
    Tap("check");
    EXPECT_EQ(check.Value(), allowed);
    EXPECT_EQ(Heard(), "true");
  }
  // Without the function a tap changes the toggle freely, here from on to off.
  RunScript("check.mayChange = nil");
  Tap("check");
  EXPECT_FALSE(check.Value());
}

TEST_F(ScriptWidgetsTest, APageOfAnActivityIsFilledByItsScript) {
  const auto entry = MakeShared<ActivityList>();
  entry->activityId = 363;
  entry->activityName = "event_limelight";
  entry->activityNotice = "event_limelight_about";
  entry->activityPic = "9300010";
  Part<activities::ActivityView>("event").Show(MakeShared<OperationActiviyData>(entry));
  // Show reaches the script's Fill with the wrapped entry, and the id is read back through
  // activityListData.
  EXPECT_EQ(Heard(), "363");
}

}  // namespace
}  // namespace game::scripting
