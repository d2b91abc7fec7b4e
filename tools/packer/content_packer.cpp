#include "content_packer.h"

#include <algorithm>
#include <atomic>
#include <map>
#include <nlohmann/json.hpp>
#include <set>
#include <thread>

#include "atlas_packer.h"
#include "core/digest.h"
#include "engine/files.h"
#include "engine/package.h"
#include "engine/package_writer.h"
#include "resources/bundle_map.h"
#include "tables/compiler/compile.h"
#include "text_packer.h"

namespace game {
namespace {

namespace fs = std::filesystem;
using Json = nlohmann::ordered_json;

// Grows when the same files shall give other packages.
constexpr int kFormat = 2;

// A picture longer than this, or one that repeats, gets a texture of its own.
constexpr int kLongestInAtlas = 1024;

std::string Read(const fs::path& path) {
  auto bytes = ReadFile(path);
  if (!bytes) throw GameError(Join("cannot read ", path.string()));
  return *std::move(bytes);
}

void Write(const fs::path& path, const std::string& bytes) {
  if (!WriteFile(path, bytes)) throw GameError(Join("cannot write ", path.string()));
}

// One file of the output with what it is made of: asset names and the files that they come from.
struct Job {
  enum Kind { Plain, Art, Tables, Raw, Texts } kind = Plain;
  std::string folder;  // of art: the atlas's name
  std::map<std::string, fs::path> files;
  std::string key;  // changes with anything that it depends on
};

class ContentPacker {
 public:
  ContentPacker(const fs::path& content, const fs::path& out) : content_(content), out_(out) {}

  PackingResult Run() {
    fs::create_directories(out_);
    if (fs::exists(content_ / "art.json")) art_ = Json::parse(Read(content_ / "art.json"));
    FindJobs();
    const Json done = fs::exists(state_file_) ? Json::parse(Read(state_file_)) : Json::object();
    std::vector<std::string> waiting;
    for (auto& [name, job] : jobs_) {
      job.key = KeyOf(job);
      if (done.value(name, "") != job.key || !fs::exists(out_ / name)) waiting.push_back(name);
    }
    bool removed = false;
    for (const auto& [name, key] : done.items()) {
      if (!jobs_.contains(name)) removed |= fs::remove(out_ / name);
    }
    if (waiting.empty() && !removed && fs::exists(map_file_)) return {0, static_cast<int>(jobs_.size()), 0};

    const std::set<std::string> failed = PackAll(waiting);
    WriteMap();
    Json state = Json::object();
    for (const auto& [name, job] : jobs_) {
      if (!failed.contains(name)) state[name] = job.key;
    }
    Write(state_file_, state.dump(1));
    const auto count = [](const auto& list) { return static_cast<int>(list.size()); };
    return {count(waiting) - count(failed), count(jobs_) - count(waiting), count(failed)};
  }

 private:
  // Each folder is a package, named by its path.
  void FindJobs() {
    for (const auto& entry : fs::recursive_directory_iterator(content_)) {
      if (!entry.is_regular_file()) continue;
      const fs::path path = entry.path().lexically_relative(content_);
      const std::string top = path.begin()->string();
      if (path == top) continue;  // art.json and notes
      const fs::path inner = path.lexically_relative(top);
      if (top == "files") {
        jobs_[inner.generic_string()] = {Job::Raw, "", {{inner.generic_string(), entry.path()}}, ""};
        continue;
      }
      if (top == "tables") {
        Job& job = jobs_["staticdatacenter.bundle"];
        job.kind = Job::Tables;
        job.files[path.stem().string() + ".bytes"] = entry.path();
        continue;
      }
      if (top == "texts") {
        AddTexts(entry.path());
        continue;
      }
      std::string package = path.parent_path().generic_string();
      std::replace(package.begin(), package.end(), '/', '_');
      Job& job = jobs_[package + ".bundle"];
      std::string asset = path.filename().string();
      if (top == "art") {
        if (path.extension() != ".png") continue;
        job.kind = Job::Art;
        job.folder = inner.parent_path().generic_string();
        asset = inner.generic_string();
      } else if (top == "panels" && path.extension() == ".json") {
        asset = path.stem().string() + ".prefab";
      } else if (top == "scenes" && path.extension() == ".json") {
        asset = path.stem().string() + ".scene";
      }
      job.files[asset] = entry.path();
    }
  }

  // All languages share a job, since each depends on English.
  void AddTexts(const fs::path& file) {
    Job& job = jobs_["texts.bundle"];
    job.kind = Job::Texts;
    job.files[file.lexically_relative(content_).generic_string()] = file;
  }

  std::string KeyOf(const Job& job) const {
    std::string key = Join(kFormat, job.kind, "\n");
    for (const auto& [asset, path] : job.files) {
      key += Join(asset, ":", fs::file_size(path), ":", fs::last_write_time(path).time_since_epoch().count(),
                  About(asset).dump(), "\n");
      if (job.kind != Job::Tables) continue;
      const Table* table = FindTable(path.stem().string());
      if (!table) continue;
      for (const Column& column : table->Columns())
        key += Join(column.name, ":", static_cast<int>(column.type), "\n");
    }
    return Md5(key + Puppets(job.folder).dump());
  }

  // What art.json says of a picture.
  Json About(const std::string& asset) const {
    const auto textures = art_.find("textures");
    if (textures == art_.end() || !asset.ends_with(".png")) return {};
    return textures->value(asset.substr(0, asset.size() - 4), Json());
  }
  // The puppets whose layers lie in the folder.
  Json Puppets(const std::string& folder) const {
    Json found;
    const auto puppets = art_.find("puppets");
    if (puppets == art_.end() || folder.empty()) return found;
    for (const auto& [name, layers] : puppets->items()) {
      if (!layers.empty() && fs::path(layers[0].value("texture", "")).parent_path() == folder)
        found[name] = layers;
    }
    return found;
  }

  std::set<std::string> PackAll(const std::vector<std::string>& names) {
    std::atomic<size_t> next = 0;
    std::mutex mutex;
    std::set<std::string> failed;
    const auto work = [&] {
      for (size_t i = next++; i < names.size(); i = next++) {
        if (Guarded(names[i], [&] { Pack(out_ / names[i], jobs_.at(names[i])); })) continue;
        std::lock_guard lock(mutex);
        failed.insert(names[i]);
      }
    };
    std::vector<std::jthread> workers;
    for (unsigned i = 1; i < std::thread::hardware_concurrency(); ++i) workers.emplace_back(work);
    work();
    workers.clear();
    return failed;
  }

  void Pack(const fs::path& target, const Job& job) const {
    if (job.kind == Job::Raw) return Write(target, Read(job.files.begin()->second));
    std::vector<PackedFile> files;
    if (job.kind == Job::Art) {
      files = PackArt(job);
    } else if (job.kind == Job::Texts) {
      for (const auto& folder : fs::directory_iterator(content_ / "texts")) {
        files.push_back({folder.path().filename().string() + ".txt", PackTexts(folder.path())});
      }
    } else {
      for (const auto& [asset, path] : job.files) {
        files.push_back({asset, job.kind == Job::Tables ? PackTable(path) : Read(path)});
      }
    }
    WritePackage(target.string(), files);
  }

  static std::string PackTable(const fs::path& path) {
    const Table* table = FindTable(path.stem().string());
    if (!table) throw GameError(Join("no table for ", path.string()));
    return CompileTable(*table, Read(path));
  }

  std::vector<PackedFile> PackArt(const Job& job) const {
    std::vector<PackedFile> files;
    std::vector<Sprite> sprites;
    for (const auto& [asset, path] : job.files) {
      Sprite sprite = {asset.substr(0, asset.size() - 4), About(asset), ReadPng(path.string())};
      const Picture& picture = sprite.picture;
      if (std::max(picture.width, picture.height) <= kLongestInAtlas && !sprite.about.contains("tile")) {
        sprites.push_back(std::move(sprite));
        continue;
      }
      Json entry = {{"rect", {0, 0, picture.width, picture.height}}};
      if (sprite.about.is_object()) entry.update(sprite.about);
      entry.erase("size");
      const Json alone = {{"texture", asset}, {"sprites", {{sprite.name, entry}}}};
      files.push_back({sprite.name + ".atlas", alone.dump()});
      files.push_back({asset, Read(path)});
    }
    if (!sprites.empty()) {
      Json atlas = {{"texture", job.folder + ".png"}};
      const Picture texture = MakeAtlas(sprites, atlas);
      if (Json puppets = Puppets(job.folder); !puppets.empty()) atlas["puppets"] = std::move(puppets);
      files.push_back({job.folder + ".atlas", atlas.dump()});
      files.push_back({job.folder + ".png", WritePng(texture)});
    }
    return files;
  }

  void WriteMap() const {
    BundleMap map;
    std::map<std::string, std::string> owners;  // of assets
    // The packages that a name in a layout may mean: assets with or without their ending, pictures of
    // atlases.
    std::map<std::string, std::set<std::string>> meant;
    std::map<std::string, std::vector<std::string>> texts;  // in the layouts and clips of a package
    for (const auto& [name, job] : jobs_) {
      if (!fs::exists(out_ / name)) continue;  // never packed without a mistake
      const std::string bytes = Read(out_ / name);
      auto item = std::make_shared<BundleMapItem>();
      *item = {name, name, static_cast<int32_t>(bytes.size()), Md5(bytes), job.kind == Job::Raw, {}, {}};
      map.Add(item);
      if (item->IsRaw) continue;
      const Package package((out_ / name).string());
      item->Assets = package.Names();
      for (const std::string& asset : item->Assets) {
        const auto [owner, is_new] = owners.emplace(asset, name);
        if (!is_new) LogError(asset, " is in ", owner->second, " and in ", name, ": only one can be found");
        meant[asset].insert(name);
        meant[asset.substr(0, asset.rfind('.'))].insert(name);
        if (asset.ends_with(".atlas")) {
          const Json atlas = Json::parse(package.Bytes(asset));
          for (const auto& [sprite, about] : atlas.at("sprites").items()) meant[sprite].insert(name);
        } else if (asset.ends_with(".prefab") || asset.ends_with(".scene") || asset.ends_with(".clip")) {
          const Json json = Json::parse(package.Bytes(asset), nullptr, false, true);
          if (json.is_discarded()) LogError(asset, " is no JSON");
          CollectTexts(json, texts[name]);
        }
      }
    }
    for (const auto& item : map.Bundles()) {
      std::set<std::string> needed;
      for (const std::string& text : texts[item->Name]) {
        const auto found = meant.find(text);
        if (found != meant.end()) needed.insert(found->second.begin(), found->second.end());
      }
      needed.erase(item->Name);
      item->Dependencies.assign(needed.begin(), needed.end());
    }
    Write(map_file_, map.Write());
  }

  static void CollectTexts(const Json& json, std::vector<std::string>& texts) {
    if (json.is_string()) texts.push_back(json.get<std::string>());
    if (!json.is_structured()) return;
    for (const auto& [key, value] : json.items()) {
      if (key != "name" && key != "type" && key != "tag" && key != "layer") CollectTexts(value, texts);
    }
  }

  const fs::path content_;
  const fs::path out_;
  const fs::path map_file_ = out_ / "InPackBundleMap.txt";
  const fs::path state_file_ = out_ / ".packed";
  Json art_;
  std::map<std::string, Job> jobs_;
};

}  // namespace

PackingResult PackContent(const fs::path& content, const fs::path& out) {
  return ContentPacker(content, out).Run();
}

}  // namespace game
