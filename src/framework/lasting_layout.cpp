/*
 * Instantiates a layout below the global UI root and gives the whole copy the root's layer.
 */
#include "framework/lasting_layout.h"

#include "framework/ui_context.h"

namespace game {

Node& AddToGlobalRoot(const Template& layout) {
  Node& root = *UIPanelManagerGlobal::Instance().UiRoot();
  Node& copy = layout.Instantiate(&root);
  copy.SetLayerOfTree(root.Layer());
  return copy;
}

}  // namespace game
