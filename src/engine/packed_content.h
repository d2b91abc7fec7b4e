#pragma once

#include "engine/package.h"

namespace game {

// All packages of a folder, kept open: for what must be there in the call that asks for it.
class PackedContent {
 public:
  // A broken package is logged and left out.
  explicit PackedContent(const std::string& folder);

  // By name, with or without its ending; null if there is none.
  template <class T>
  Ref<T> Load(std::string_view name) const {
    return Package::Find(name, ClassOf<T>()).template As<T>();
  }

 private:
  std::vector<Shared<Package>> packages_;
};

}  // namespace game
