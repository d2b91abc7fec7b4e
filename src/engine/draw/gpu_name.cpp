/*
 * Makes and deletes names of graphics objects and ties each to the context it was made in. Make
 * first drops the old name, so an owner can call it again at will.
 */
#include "engine/draw/gpu_name.h"

#include <GLES3/gl3.h>

namespace game {

GpuName::~GpuName() { Drop(); }

uint32_t GpuName::Make() {
  Drop();
  context_ = current_context_;
  switch (kind_) {
    case Kind::Texture: glGenTextures(1, &name_); break;
    case Kind::Buffer: glGenBuffers(1, &name_); break;
    case Kind::Frame: glGenFramebuffers(1, &name_); break;
    case Kind::Program: name_ = glCreateProgram(); break;
  }
  return name_;
}

void GpuName::Drop() {
  // A name from a lost context is only forgotten, since its number may belong to another object in
  // the present one.
  if (HasContext() && Get() != 0) {
    switch (kind_) {
      case Kind::Texture: glDeleteTextures(1, &name_); break;
      case Kind::Buffer: glDeleteBuffers(1, &name_); break;
      case Kind::Frame: glDeleteFramebuffers(1, &name_); break;
      case Kind::Program: glDeleteProgram(name_); break;
    }
  }
  name_ = 0;
}

}  // namespace game
