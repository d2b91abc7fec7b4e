#pragma once

#include "engine/ui/widget.h"
#include "shell/asset_provider.h"
#include "widgets/pictures/puppet.h"

namespace game {

// Marks a part of a model that only some grades of an artifact have.
class ArtifactGrade : public Component {
 public:
  Field<int> artifactGrade{"artifactGrade", 0};
};
// Parts marked 1 show at every grade above 0, the others at their own grade.
void SetArtifactOnOffByGrade(Node& model, int32_t grade);

// The asset of a model resource id: "heroes/fox" is a jointed doll, "monsters/wolf" a sprite. Empty for an id
// without a row, which is logged once. With `niceModel` the one for a close look, if there is one.
std::string_view ModelAssetOf(int32_t modelID, bool niceModel);

// A hero, monster or thing that stands in a panel and plays the clips of the actors by their names: it enters
// (ChuSheng01), stands about (DaiJi01) or ready to fight (ZhanDouDaiJi01), attacks (GongJi01), uses a skill
// (JiNeng01) or celebrates a victory (ShengLi01). The node is its foot.
class UIModel : public UIWidget {
 public:
  static constexpr std::string_view kBirth = "ChuSheng01", kIdle = "DaiJi01";

  Field<bool> castsShadow{"castsShadow", false};
  float speed = 1;
  bool ignoreTimeScale = false;

  // The old figure goes at once. `loaded` runs once the new one stands, perhaps inside the call, or with
  // false if there is none; a newer request takes its place. An empty name removes the figure.
  void Load(std::string_view asset, Callback<bool> loaded = {});
  // Another figure than the present one unfolds from its foot, and then idles.
  void Appear(std::string_view asset);
  const std::string& AssetName() const { return asset_; }
  bool IsLoaded() const { return figure_ != nullptr; }

  static float ClipLength(std::string_view clip);  // seconds; 0 for a clip that doesn't exist
  void Play(std::string_view clip, bool loop);
  void Stop() { playing_ = false; }  // in its present pose
  bool IsPlaying(std::string_view clip) const { return playing_ && clip_ == clip; }
  void SetGray(bool gray) { Change(gray_, gray, kLook); }
  bool Gray() const { return gray_; }
  // Where a doll holds things; null for other figures.
  Ref<Node> PointWeapon() const { return weapon_point_; }

  void OnWake() override;
  void OnUpdate() override;
  Vec2 NaturalSize() const override { return figure_ ? figure_->size : Vec2(); }
  // How far the figure reaches from its foot.
  float TopOverFoot() const { return figure_ ? figure_->size.y - figure_->pivot.y : 0; }
  float LeftOfFoot() const { return figure_ ? figure_->pivot.x : 0; }
  float RightOfFoot() const { return figure_ ? figure_->size.x - figure_->pivot.x : 0; }

 protected:
  void Fill(Quads& quads, const Matrix& to) const override;
  Ref<Texture> PictureTexture() const override { return figure_ ? figure_->texture : nullptr; }

 private:
  void Arrive(const Ref<Asset>& asset);
  bool IsDoll() const { return asset_.starts_with("heroes/"); }

  // What the layout names, so that it is there from the first frame: a hero, or a sprite of another atlas.
  Field<Atlas> doll_{"atlas"};
  Field<std::string> sprite_{"sprite"};
  AssetUse atlas_{ClassOf<Atlas>()};
  Ptr<const AtlasSprite> figure_;  // of the atlas that is held
  std::string asset_;
  Callback<bool> loaded_;
  Ref<Node> weapon_point_;
  std::string_view clip_;
  double time_ = 0;
  bool playing_ = false;
  bool loops_ = false;
  bool then_idles_ = false;
  bool gray_ = false;
};

}  // namespace game
