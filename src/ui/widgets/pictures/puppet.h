#pragma once

#include "engine/draw/atlas.h"
#include "engine/draw/vertex.h"
#include "engine/ui/widget.h"
#include "shell/asset_provider.h"

namespace game {

// How a paper doll holds itself. Angles are degrees, to the left.
struct PuppetPose {
  float lean = 0;  // the whole doll, about its foot
  float head = 0;
  float left = 0;
  float right = 0;
  float rise = 0;  // of the shoulders, when it draws breath
};
// What a doll does while nobody asks anything of it.
PuppetPose RestingPose(double seconds);

// Appends the quads of a doll whose foot is the origin of `to`.
void AddPuppet(Quads& quads, const Atlas& atlas, const PuppetPose& pose, const Matrix& to, bool grey = false);
// The same for a figure in one piece, and for its shadow on the ground.
void AddFlatFigure(Quads& quads, const AtlasSprite& figure, const Matrix& to, bool grey = false);
void AddGroundShadow(Quads& quads, const AtlasSprite& figure, const Matrix& to);

// A doll on a stage of the interface, with its shadow on the ground. The node is its foot.
class UIPuppet : public UIWidget {
 public:
  Field<bool> breathes{"breathes", true};
  Field<bool> castsShadow{"castsShadow", false};

  // Another doll takes the place, and unfolds from its foot once it is loaded.
  void SetHero(std::string_view name);
  bool SetModel(int32_t model);  // a hero row's; false if that is no doll

  void OnWake() override { scale_ = node().Scale(); }
  void OnUpdate() override;
  Vec2 NaturalSize() const override;

 protected:
  void Fill(Quads& quads, const Matrix& to) const override;
  Ref<Texture> PictureTexture() const override { return atlas_ ? atlas_->GetTexture() : nullptr; }

 private:
  const AtlasSprite* Figure() const;  // the whole doll in one piece

  void Arrive(const Ref<Asset>& atlas);

  Field<Atlas> atlas_{"atlas"};  // of one hero
  AssetUse loaded_{ClassOf<Atlas>()};
  Vec3 scale_;  // at rest
  double time_ = 0;
};

}  // namespace game
