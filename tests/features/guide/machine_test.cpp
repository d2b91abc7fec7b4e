/*
 * Drives a GuideMachine over a small hand-made table and checks the order of what it asks of its
 * host. The fixture is that host: showing, hiding and saving each leave a text in one list, which
 * After and AfterSeconds hand over and empty, so an expectation sees what happened since the last
 * call. Events go in through Process, and the list is read after the Step that follows. A save can
 * hold its step back until SaveEnded brings the same progress or the patience runs out.
 */
#include "data/guide/guide_machine.h"
#include "enums/guide.h"

#include <gmock/gmock.h>

namespace game {
namespace {

using enum EmGuideEvent;
using testing::ElementsAre;
using testing::IsEmpty;

// The step ends on a click that carries its own id: MachineRow(200, 2, ...) makes step 20002,
// finished by MountPointClicked with 20002.
GuideStep MachineRow(int32_t group, int32_t step, EmGuideEvent open, int32_t argument = 0) {
  return {.ID = group * 100 + step,
          .groupID = group,
          .stepID = step,
          .openEvent = static_cast<int32_t>(open),
          .openArgument = argument,
          .finishEvent = static_cast<int32_t>(MountPointClicked),
          .finishArgument = group * 100 + step};
}

// Out of order, and with an event guide (205) whose id lies within the chain. A step's id is its group's with
// its place there: 20003 is the third of group 200.
std::vector<GuideStep> MachineRows() {
  std::vector<GuideStep> rows = {MachineRow(200, 2, PreStepFinished),
                                 MachineRow(200, 1, EnterCity),
                                 MachineRow(200, 3, BattleResourcesChanged, 50),
                                 MachineRow(205, 1, FirstOpenFunction, 7),
                                 MachineRow(210, 1, FinishGuide, 200),
                                 MachineRow(210, 2, PreStepFinished),
                                 MachineRow(220, 1, EnterInstance, 5),
                                 MachineRow(8001, 1, EnterCity)};
  // The indexes follow the order of the list above. Row 0 is step 20002: a record that stands just
  // past it, at 200/3, plays group 8001 first and then goes on with step 21002.
  rows[0].stopGuideID = 8001;
  rows[0].goOnID = 21002;
  // Steps 21002 and 22001. Their saves must be confirmed before they are shown.
  rows[5].ServerConfirm = rows[6].ServerConfirm = 1;
  return rows;
}

class GuideMachineTest : public testing::Test, public GuideHost {
 protected:
  // Runs after the members below are built, so the machine already has its table and host. The
  // empty record starts the chain at group 200.
  GuideMachineTest() { machine.Load({}, {}, {}); }

  void ShowStep(const GuideStep& step) override { done.push_back(Join("show ", step.ID)); }
  void HideStep() override { done.push_back("hide"); }
  void WrapUp(const GuideStep&) override {}
  // While this is true, a step that opens is saved but not shown.
  bool HoldsStepsBack() override { return speaking; }
  void SaveChain(GuideProgress at) override { done.push_back(Join("save ", at.step, "/", at.detailedStep)); }
  void SaveEvent(GuideProgress at) override { done.push_back(Join("event ", at.step, "/", at.detailedStep)); }

  // The short Step belongs to the result: it collects what Process caused at once and what the
  // machine does on its next turn.
  std::vector<std::string> After(EmGuideEvent e, int32_t arg = 0) {
    machine.Process(e, arg);
    return AfterSeconds(0.1f);
  }
  std::vector<std::string> AfterSeconds(float seconds) {
    machine.Step(seconds);
    return std::exchange(done, {});
  }

  // The order of these members matters: table is built from rows and machine from table, and
  // members are initialised as declared.
  const std::vector<GuideStep> rows = MachineRows();
  const GuideTable table{rows};
  GuideMachine machine{table, *this};
  std::vector<std::string> done;
  bool speaking = false;
};

TEST_F(GuideMachineTest, PlaysTheChainPastAnEventGuide) {
  EXPECT_THAT(After(StartBattle), IsEmpty());
  EXPECT_THAT(After(EnterCity), ElementsAre("save 200/1", "show 20001"));
  // The click must carry the id of the step on show, 20001, so this one changes nothing.
  EXPECT_THAT(After(MountPointClicked, 20002), IsEmpty());
  // One drag moves the record on by two steps, and 20002 is not shown in between. Step 20003 waits
  // for its own event, hence the hide.
  EXPECT_THAT(After(DragFinished), ElementsAre("save 200/2", "save 200/3", "hide"));
  EXPECT_THAT(After(BattleResourcesChanged, 49), IsEmpty());
  // The 50 in the table is a threshold, not an exact match: 49 is too few and 51 will do.
  EXPECT_THAT(After(BattleResourcesChanged, 51), ElementsAre("show 20003"));
  // 200/4 is one past the last step of the group. Its end opens group 210 in the same turn, and
  // 205 is passed over though its id lies between them.
  EXPECT_THAT(After(MountPointClicked, 20003), ElementsAre("save 200/4", "save 210/1", "show 21001"));
  EXPECT_THAT(After(MountPointClicked, 21001), ElementsAre("save 210/2"));
  machine.SaveEnded({210, 1});
  EXPECT_THAT(AfterSeconds(1), IsEmpty()) << "the echo of another save";
  machine.SaveEnded({210, 2});
  EXPECT_THAT(AfterSeconds(0), ElementsAre("show 21002"));
  EXPECT_THAT(After(MountPointClicked, 21002), ElementsAre("save 210/3", "hide"))
      << "no wait for the next group";
  EXPECT_THAT(After(EnterInstance, 5), ElementsAre("save 220/1"));
  EXPECT_THAT(AfterSeconds(GuideMachine::kEchoPatience), ElementsAre("show 22001")) << "the echo never came";
  EXPECT_FALSE(machine.isAllFinished());
  After(MountPointClicked, 22001);
  EXPECT_TRUE(machine.isAllFinished());
}

TEST_F(GuideMachineTest, AnEventGuidePlaysOnce) {
  EXPECT_THAT(After(FirstOpenFunction, 8), IsEmpty());
  EXPECT_THAT(After(FirstOpenFunction, 7), ElementsAre("event 205/1", "show 20501"));
  // The end of a loading shows the current step again, without a second save.
  EXPECT_THAT(After(LoadingFinish), ElementsAre("show 20501"));
  EXPECT_THAT(After(MountPointClicked, 20501), ElementsAre("event 205/2", "hide"));
  EXPECT_THAT(After(FirstOpenFunction, 7), IsEmpty());
  machine.Load({}, {}, {});
  After(FirstOpenFunction, 7);
  // Ending a guide early saves 999 in place of a step.
  machine.FinishNoneForcementGuideImmediately(true);
  EXPECT_THAT(AfterSeconds(0), ElementsAre("event 205/999", "hide"));
}

TEST_F(GuideMachineTest, AStepThatADialogueHidesComesBackAfterIt) {
  speaking = true;
  EXPECT_THAT(After(EnterCity), ElementsAre("save 200/1"));
  speaking = false;
  EXPECT_THAT(AfterSeconds(0), ElementsAre("show 20001"));
  speaking = true;
  EXPECT_THAT(After(DialoguePlayStarted), ElementsAre("hide"));
  speaking = false;
  // Both the end of the dialogue and the end of the loading could bring the step back. It must be
  // shown a single time.
  EXPECT_THAT(After(LoadingFinish), ElementsAre("show 20001")) << "once";
  EXPECT_THAT(AfterSeconds(0), IsEmpty());
  After(DragFinished);
  speaking = true;
  After(DialoguePlayStarted);
  speaking = false;
  EXPECT_THAT(AfterSeconds(0), IsEmpty()) << "the next step still waits for its event";
}

TEST_F(GuideMachineTest, TheSavedRecordSaysWhereToGoOn) {
  constexpr int32_t kFirstPlay = 1010203;  // a marker that the server keeps in place of a step
  const struct {
    GuideProgress saved;
    std::optional<GuideProgress> last;  // what the device remembers
    bool finished;
    int32_t step;                         // that is shown first; 0: the next of the chain
  } cases[] = {{{120, 1}, {}, false, 0},  // a group of the tutorial, before the chain
               {{999, 999}, {}, true, 0},
               {{220, 2}, {}, true, 0},  // past the last step of the last group
               {{220, 1}, {}, false, 0},
               {{200, 2}, {}, false, 0},
               {{200, 3}, {}, false, 800101},  // after a step that names one to recover with
               {{200, kFirstPlay}, {{200, 3}}, false, 800101},
               {{220, kFirstPlay}, {{220, 1}}, false, 0},
               {{220, kFirstPlay}, {}, false, 0}};
  // A step is current right after Load just when there is something to recover: 200/3 gives
  // 800101, while 200/2 gives none and waits for its event. Where the server holds the marker, the
  // device's record decides, and without one the chain is still unfinished.
  for (const auto& [saved, last, finished, step] : cases) {
    SCOPED_TRACE(Join(saved.step, "/", saved.detailedStep));
    machine.Load(saved, {}, last);
    EXPECT_EQ(machine.isAllFinished(), finished);
    EXPECT_EQ(machine.GetCurGuideTemplate() ? machine.GetCurGuideTemplate()->ID : 0, step);
  }
}

TEST_F(GuideMachineTest, ARecoverySavesNothingUntilItIsOver) {
  machine.Load({200, 3}, {}, {});
  EXPECT_THAT(After(EnterCity), ElementsAre("show 800101"));
  // Group 8001 leaves no save of its own. The first one is 210/2, which is 21002 split into group
  // and step, and it needs its echo like any other save of that step.
  EXPECT_THAT(After(MountPointClicked, 800101), ElementsAre("save 210/2"));
  machine.SaveEnded({210, 2});
  EXPECT_THAT(AfterSeconds(0), ElementsAre("show 21002"));
}

}  // namespace
}  // namespace game
