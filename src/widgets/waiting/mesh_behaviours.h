#pragma once

#include <memory>
#include <vector>

#include "engine/draw/mesh_renderer.h"
#include "engine/draw/texture.h"
#include "shell/asset_provider.h"

namespace game {

// Puts a texture on the mesh beside it, by the number that tables give it.
class MeshRendererCtrl : public Component {
 public:
  Field<int> fixTextureID{"fixTextureID", -1};  // shown from the start

  bool SetTexture(int textureID);  // false if no table knows it; the old one is gone either way
  void ReleaseTexture();
  void OnWake() override;

 private:
  void Arrive(const Ref<Asset>& texture);

  AssetUse texture_{ClassOf<Texture>()};
  int myTextureId_ = -1;
};

// Merges the meshes below it when it starts: neighbours that look alike are drawn as one.
class CombineMeshes : public Component {
 public:
  void OnStart() override;

 private:
  std::vector<std::unique_ptr<Mesh>> merged_;
};

// A mark that templates may carry; it does nothing.
class FindSelfShader : public Component {};

}  // namespace game
