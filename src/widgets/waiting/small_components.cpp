#include "engine/app.h"
#include "engine/format.h"
#include "engine/scene/world.h"
#include "engine/text.h"
#include "engine/ui/label.h"
#include "engine/ui/panel.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/pictures/skin_ctrl.h"

namespace game {
namespace {

// Keeps an icon over one character of a label. Both have the same origin: the icon is the label's child.
class SyncCharPos : public Component {
 public:
  void OnStart() override { SyncPos(); }
  void OnUpdate() override {
    if (syncWhenUpdate) SyncPos();
  }
  void SyncPos() {
    if (!label || !icon) return;
    const int count = static_cast<int>(LengthOf(label->Text()));
    if (count > 0)
      icon->SetPosition(Vec3(label->CharacterBox(std::clamp<int>(charIndex, 0, count - 1)).Centre()));
  }

 private:
  Field<UILabel> label{"label"};
  Field<int> charIndex{"charIndex", 0};
  Field<Node> icon{"icon"};
  Field<bool> syncWhenUpdate{"syncWhenUpdate", false};
};

// Shows the English image, whatever the skin says.
class ChineseAndEnglishUIShowHelp : public Component {
 public:
  void OnWake() override {
    if (const auto skin = imageCtrl->node().GetComponent<UISkinCtrl>()) skin->SetEnabled(false);
    imageCtrl->SetImage(englishImageID);
  }

 private:
  Field<UIImageCtrl> imageCtrl{"imageCtrl"};
  Field<int32_t> chienseImageID{"chienseImageID", 0};
  Field<int32_t> englishImageID{"englishImageID", 0};
};

// Raises the frame rate's limit, and shows what is reached.
class FPSTest : public Component {
 public:
  void OnWake() override {
    if (App::Exists()) App::Current().SetFrameRate(100);
  }
  void OnStart() override { counting_since_ = world().Clock().real_time; }
  void OnUpdate() override {
    constexpr double kInterval = 0.3;
    ++frames_;
    const double seconds = world().Clock().real_time - counting_since_;
    if (seconds < kInterval) return;
    fpsLabel->SetText(run ? Format("FPS: {0:0.#}", frames_ / seconds) : "");
    counting_since_ += seconds;
    frames_ = 0;
  }

 private:
  Field<UILabel> fpsLabel{"fpsLabel"};
  Field<bool> run{"run", false};
  double counting_since_ = 0;
  int frames_ = 0;
};

class PrintMyName : public Component, public PointerTarget {
 public:
  void OnClick() override { LogInfo(node().Path()); }
};

class DontDestoryOnLoad : public Component {
 public:
  void OnWake() override { world().KeepAlive(node()); }
};

// Marks a frame that only helps with laying a scene out, and must not clip in the game.
class GameViewScreenSize : public Component {
 public:
  void OnWake() override {
    if (const auto panel = node().GetComponent<UIPanel>()) panel->Destroy();
  }
};

// Templates may carry these; they have no behaviour.
class FunctionLinkItemCtrl : public Component {};

class AggregationAdSDK : public Component {};
const ComponentClass<SyncCharPos, &SyncCharPos::SyncPos> kSyncCharPosClass;
const ComponentClass<ChineseAndEnglishUIShowHelp> kEnglishImageClass;
const ComponentClass<FPSTest> kFpsClass;
const ComponentClass<PrintMyName> kPrintMyNameClass;
const ComponentClass<DontDestoryOnLoad> kKeptClass;
const ComponentClass<GameViewScreenSize> kViewSizeClass;
const ComponentClass<FunctionLinkItemCtrl> kFunctionLinkClass;
const ComponentClass<AggregationAdSDK> kAggregationAdClass;

}  // namespace
}  // namespace game
