/*
 * Two independent behaviours for mesh renderers. One looks a texture number up in the tables, asks
 * for the texture by name and hands it to the renderer beside it once it arrives. The other runs
 * once on start and replaces the meshes below it with merged ones, which it owns and draws from
 * its own node.
 */
#include "widgets/waiting/mesh_behaviours.h"

#include "engine/draw/mesh.h"
#include "engine/draw/texture.h"
#include "engine/scene/world.h"
#include "tables/rows/images.h"
#include "tables/static_data_center.h"

namespace game {

static const ComponentClass<MeshRendererCtrl> kMeshRendererCtrlClass;
static const ComponentClass<CombineMeshes> kCombineMeshesClass;
static const ComponentClass<FindSelfShader> kFindSelfShaderClass;

void MeshRendererCtrl::OnWake() {
  if (fixTextureID > 0) SetTexture(fixTextureID);
}

bool MeshRendererCtrl::SetTexture(int textureID) {
  // The number is noted when the texture is asked for, so a repeat returns true even while the
  // texture is still on its way.
  if (textureID == myTextureId_) return true;
  ReleaseTexture();
  const auto row = StaticDataCenter::GetTextureData(textureID);
  if (!row || row->textureName.empty()) return false;
  // Set before asking: if a failed answer came within the call, Arrive would reset the number, and
  // this must not overwrite that.
  myTextureId_ = textureID;
  texture_.Ask(std::string(row->textureName), {this, &MeshRendererCtrl::Arrive});
  return true;
}

void MeshRendererCtrl::Arrive(const Ref<Asset>& texture) {
  // A failed load also forgets the number, so the same texture can be asked for again.
  if (!texture) return ReleaseTexture();
  node().SetActive(true);
  node().GetComponent<MeshRenderer>()->texture = texture.As<Texture>();
}

void MeshRendererCtrl::ReleaseTexture() {
  // The renderer lets go before the use is dropped, so it never points at a texture given up here.
  // Without a held texture, whatever the renderer shows stays.
  if (texture_.Held()) node().GetComponent<MeshRenderer>()->texture = nullptr;
  texture_.Drop();
  myTextureId_ = -1;
}

void CombineMeshes::OnStart() {
  // Takes vertices from world space into this node's space, where the merged renderers sit.
  const Matrix to_own = node().ToWorld().Inverse();
  Ref<MeshRenderer> whole;
  for (MeshRenderer* part : node().GetComponentsInChildren<MeshRenderer>()) {
    if (!part->mesh || !part->Enabled()) continue;
    // Only neighbours in the list are merged, which keeps their order: looks A, A, B, A give three
    // meshes, not two.
    if (!whole || whole->texture != part->texture || whole->SharedMaterial() != part->SharedMaterial()) {
      whole = &node().AddComponent<MeshRenderer>();
      whole->mesh = merged_.emplace_back(std::make_unique<Mesh>()).get();
      whole->texture = Ref(part->texture);
      whole->sortingOrder = static_cast<int32_t>(part->sortingOrder);
      whole->SetSharedMaterial(part->SharedMaterial());
    }
    whole->mesh->Add(*part->mesh, to_own * part->node().ToWorld());
    // The part would otherwise be drawn a second time beneath the merged mesh.
    part->SetEnabled(false);
  }
}

}  // namespace game
