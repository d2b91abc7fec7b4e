#pragma once

#include "engine/base/port.h"
#include "engine/pointer.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "widgets/stage/model_controller.h"

namespace game {

// The device's camera. A desktop has none.
class ArCameraPort : public Port<ArCameraPort> {
 public:
  virtual Ref<Texture> Start() { return nullptr; }  // shows what the camera sees until Stop()
  virtual void Stop() {}
};

// Puts the model where the player touches the screen.
class ArModelHit : public Component {
 public:
  Ref<Node> hitTransform;  // null without a model
  Callback<> onFirstPlaced;

  void Park(Node& model);  // out of sight until the first touch
  void TouchScreen(Vec2 touchPos);
  void OnUpdate() override;

 private:
  bool parked_ = false;
};

// A hero who stands in what the camera sees. The piece is `ArViewer`.
class ArGameManager : public Component, public PointerTarget {
 public:
  Field<UITexture> arCarmera{"arCarmera"};
  Field<UILabel> promptText{"promptText"};
  Field<DisplayModelController> modelController{"modelController"};
  Field<ArModelHit> arModelHit{"arModelHit"};
  Signal<Vec2> arClickEvent;  // a point of the screen

  static Ref<ArGameManager> GetInstance();
  void OpenGame(int32_t modelId, bool niceModel, int32_t heroId);
  void CloseGame();
  void close();  // also releases the model
  void ShowArModel(int32_t modelId, bool niceModel);
  void RePlayModelAnimation();
  void onTestClick() { RePlayModelAnimation(); }
  void ModelBornOver() { isModelInBorn_ = false; }
  void ShowText(std::string_view content);
  void hideText() { promptText->node().SetActive(false); }
  void OnApplicationPause(bool paused);
  bool isInArGame() const { return isInArGame_; }
  bool isModelInBorn() const { return isModelInBorn_; }

  void OnWake() override;
  void OnClick() override;
  void OnDestroy() override { CloseGame(); }

 private:
  void OnModelLoaded(float time);

  int32_t m_heroId_ = 0;
  float modelBornTime_ = 0;
  bool isInArGame_ = false;
  bool isModelInBorn_ = false;
};

}  // namespace game
