#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/asset.h"
#include "engine/base/shared.h"
#include "engine/scene/component_class.h"

namespace game {

class Package;

// A file that has no other meaning to the engine: texts, tables, descriptions.
class TextAsset : public Asset {
 public:
  explicit TextAsset(std::string bytes) : bytes_(std::move(bytes)) {}
  const std::string& Bytes() const { return bytes_; }

 private:
  std::string bytes_;
};

// What an asset is made from: its own file and those beside it in the package.
struct AssetSource {
  Package& package;  // while it reads and decodes, only for Bytes(), Reader() and Start()
  const std::string& name;
  // If given, takes the files that the second half will look for in all packages, as far as the first one
  // can tell. They may be missing.
  std::vector<std::string>* needs = nullptr;

  std::string Bytes() const { return Bytes(name); }
  std::string Bytes(std::string_view file) const;  // throws GameError if it is missing or broken
};

// Says how files of one ending become assets. One static object a kind, beside the code of its class:
//   static const AssetKind kPicture(".png", ClassOf<Texture>(), LoadTexture);
class AssetKind {
 public:
  // The second half of a load, on the main thread.
  using Finish = std::function<std::unique_ptr<Asset>()>;
  // The first half reads and decodes. It may run on a worker thread, so it touches nothing else.
  using Start = Finish (*)(const AssetSource& source);

  AssetKind(std::string_view ending, const ClassInfo& type, Start start);

  // The kind of a file; texts for an ending that nobody registered.
  static const AssetKind& Of(std::string_view file);
  // "ui" asked for as an atlas means "ui.atlas"; a name with its ending stays as it is.
  static std::string FullName(std::string_view name, const ClassInfo& type);

 private:
  friend class Package;
  std::string ending_;
  const ClassInfo* type_;
  Start start_;
};

// An open content package: a zip file whose entries are assets, in stored order. Assets are loaded once, when
// they are first asked for. The same file may be opened twice and then gives assets of its own.
class Package : public Record {
 public:
  // Throws GameError, naming the file, if it is missing or no package.
  explicit Package(std::string path);
  ~Package() override;

  const std::string& Path() const { return path_; }
  const std::vector<std::string>& Names() const { return names_; }
  bool Has(std::string_view name) const { return places_.contains(name); }
  // Callable from any thread. Throws GameError, naming file and entry, if it is missing or broken.
  std::string Bytes(std::string_view name) const { return Reader(name)(); }
  // The same for later and as often as needed, even once the package is closed or replaced on the disk.
  std::function<std::string()> Reader(std::string_view name) const;

  // Null if there is none of that name and class. A broken one is logged once and then reads as null.
  Ref<Asset> Load(std::string_view name, const ClassInfo& type = ClassOf<Asset>());
  template <class T>
  Ref<T> Load(std::string_view name) {
    return Load(name, ClassOf<T>()).template As<T>();
  }
  std::vector<Ref<Asset>> LoadAll();  // in stored order, without the broken ones
  // The two halves of a load, for loading in the background. `needs` is that of the AssetSource.
  AssetKind::Finish Start(std::string_view name, std::vector<std::string>* needs = nullptr);
  Ref<Asset> Finish(std::string_view name, const ClassInfo& type, const AssetKind::Finish& finish);
  // Callable from any thread. True once, for the one who is to start what nobody has loaded yet.
  bool Claim(std::string_view name);

  // Closes the file, unless a reader still needs it. Assets either go with it, and read as null everywhere,
  // or live on until UnloadAsset().
  enum class Assets { Unload, Keep };
  void Close(Assets assets);

  // Looks through all open packages, for assets that name each other.
  static Ref<Asset> Find(std::string_view name, const ClassInfo& type);

 private:
  class File;
  struct Entry {
    size_t place;
    Ref<Asset> asset = {};
    bool broken = false;
    std::atomic<bool> claimed = false;
  };
  Entry* Usable(std::string_view name);

  std::string path_;
  mutable std::mutex file_mutex_;
  std::shared_ptr<File> file_;
  std::vector<std::string> names_;
  std::unordered_map<std::string_view, Entry> places_;  // keys live in names_
};

// Frees one loaded asset; whoever still refers to it reads null.
void UnloadAsset(const Ref<Asset>& asset);

}  // namespace game
