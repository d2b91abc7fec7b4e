/*
 * Hands its mesh to the painter with the matrix of the node, and draws nothing if the mesh or both
 * possible textures are missing.
 */
#include "engine/draw/mesh_renderer.h"

#include "engine/draw/painter.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"

namespace game {
namespace {

const ComponentClass<MeshRenderer> kMeshRendererClass;

}  // namespace

void MeshRenderer::Draw(Painter& painter) {
  Texture* shown = texture ? texture.Get() : UsedMaterial().MainTexture().Get();
  if (mesh && shown) painter.AddMesh(*mesh, node().ToWorld(), UsedMaterial(), Properties(), *shown);
}

}  // namespace game
