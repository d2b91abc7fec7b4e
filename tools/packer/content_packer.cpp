/*
 * Turns a folder of content into packages and a map of them, redoing only what changed. Run()
 * sorts the files into jobs, one for each output file, and gives each job a key made of what its
 * result depends on. Jobs whose key differs from the saved one, or whose output is missing or has
 * another size, are packed on several threads. The map is then built from what lies in the output
 * folder, so it also covers packages of earlier runs. The keys are saved last, and only for jobs
 * without a mistake, so that the others are tried again next time.
 */
#include "content_packer.h"

#include <algorithm>
#include <atomic>
#include <fstream>
#include <map>
#include <nlohmann/json.hpp>
#include <set>
#include <thread>

#include "atlas_packer.h"
#include "core/digest.h"
#include "core/script_package.h"
#include "engine/files.h"
#include "engine/package.h"
#include "engine/package_writer.h"
#include "resources/bundle_map.h"
#include "script_packer.h"
#include "tables/compiler/compile.h"
#include "tables/compiler/csv.h"
#include "text_packer.h"

namespace game {
namespace {

namespace fs = std::filesystem;
using Json = nlohmann::ordered_json;

// Grows when the same files shall give other packages.
constexpr int kFormat = 5;

// An image longer than this, or one that repeats, gets a texture of its own.
constexpr int kLongestInAtlas = 1024;

std::string Read(const fs::path& path) {
  auto bytes = ReadFile(path);
  if (!bytes) throw GameError(Join("cannot read ", path.string()));
  return *std::move(bytes);
}

void Write(const fs::path& path, const std::string& bytes) {
  if (!WriteFile(path, bytes)) throw GameError(Join("cannot write ", path.string()));
}

Json ReadJson(const fs::path& path) {
  try {
    return Json::parse(Read(path), nullptr, true, true);
  } catch (const Json::exception& error) {
    throw GameError(Join(path.string(), " is no JSON: ", error.what()));
  }
}

bool IsJsonAsset(std::string_view asset) {
  return asset.ends_with(".prefab") || asset.ends_with(".scene") || asset.ends_with(".clip");
}

bool IsPng(const fs::path& path) {
  std::string ending = path.extension().string();
  // tolower() is undefined for negative values, which a plain char can have, hence the cast.
  for (char& letter : ending) letter = static_cast<char>(std::tolower(static_cast<uint8_t>(letter)));
  return ending == ".png";
}

// Differs once the file has changed.
std::string Stamp(const fs::path& path) {
  return Join(fs::file_size(path), ":", fs::last_write_time(path).time_since_epoch().count());
}

// One file of the output, and the assets in it by name, with the files that they are made of.
struct Job {
  enum Kind { Plain, Art, Tables, Raw, Texts, Scripts } kind = Plain;
  std::string folder;  // of art: the atlas's name
  // Sorted, so that keys and packages come out alike in whatever order the file system lists a
  // folder. Tables leave it empty and use tables_ instead.
  std::map<std::string, fs::path> files;
  std::string key;  // changes with anything that it depends on
};

class ContentPacker {
 public:
  ContentPacker(const fs::path& content, const fs::path& out) : content_(content), out_(out) {}

  // art.json, the tables and the places must be read before the first KeyOf(), which takes from
  // all of them. An error in them ends the run before any package is touched.
  PackingResult Run() {
    fs::create_directories(out_);
    if (fs::exists(content_ / "art.json")) art_ = ReadJson(content_ / "art.json");
    FindJobs();
    FindTables();
    FindPlaces();
    const Json done = fs::exists(state_file_) ? ReadJson(state_file_) : Json::object();
    const BundleMap packed = LastMap();
    std::vector<std::string> waiting;
    for (auto& [name, job] : jobs_) {
      job.key = KeyOf(job);
      if (done.value(name, "") != job.key || !IsWhole(packed, name)) waiting.push_back(name);
    }
    bool removed = false;
    for (const auto& [name, key] : done.items()) {
      // Deletes packages whose files are gone from the content. The |= calls remove() even when
      // removed is already true, which || would not. A removal alone is reason enough to write the
      // map again.
      if (!jobs_.contains(name)) removed |= fs::remove(out_ / name);
    }
    if (waiting.empty() && !removed && fs::exists(map_file_)) return {0, static_cast<int>(jobs_.size()), 0};

    std::set<std::string> failed = PackAll(waiting);
    failed.merge(WriteMap());
    Json state = Json::object();
    for (const auto& [name, job] : jobs_) {
      if (!failed.contains(name)) state[name] = job.key;
    }
    Write(state_file_, state.dump(1));
    const auto count = [](const auto& list) { return static_cast<int>(list.size()); };
    std::erase_if(waiting, [&](const std::string& name) { return failed.contains(name); });
    // With 10 jobs, 3 of them waiting, one of these failed and one unchanged package clashing in
    // WriteMap(), this gives 2 packed, 10 - 2 - 2 = 6 unchanged and 2 failed.
    return {count(waiting), count(jobs_) - count(waiting) - count(failed), count(failed)};
  }

 private:
  // What was packed the last time. Without a sound map nothing tells whether a file is whole, so all is
  // packed anew.
  BundleMap LastMap() const {
    BundleMap map;
    try {
      map.ReadFrom(ReadFile(map_file_).value_or(""));
    } catch (const GameError&) {
      return {};
    }
    return map.IsWhole() ? std::move(map) : BundleMap();
  }
  bool IsWhole(const BundleMap& packed, const std::string& name) const {
    const BundleMapItem* item = packed.BundleMapItemFromName(name);
    // Settings among the raw files may be edited where they lie.
    return item && fs::exists(out_ / name) && (item->IsRaw || FileSize(out_ / name) == item->Size);
  }

  // Each folder is a package, named by its path.
  void FindJobs() {
    for (const auto& entry : fs::recursive_directory_iterator(content_)) {
      if (!entry.is_regular_file()) continue;
      const fs::path path = entry.path().lexically_relative(content_);
      const std::string top = path.begin()->string();
      if (path == top) continue;      // art.json and notes are no assets
      if (top == "tables") continue;  // see FindTables()
      const fs::path inner = path.lexically_relative(top);
      if (top == "files") {
        // Each raw file is a job of its own and keeps its path and ending: files/a/b.txt becomes
        // a/b.txt, written without a package around it.
        jobs_[inner.generic_string()] = {Job::Raw, "", {{inner.generic_string(), entry.path()}}, ""};
        continue;
      }
      if (top == "scripts") {
        Job& job = jobs_["scripts.bundle"];
        job.kind = Job::Scripts;
        job.files[inner.generic_string()] = entry.path();
        continue;
      }
      if (top == "texts") {
        AddTexts(entry.path());
        continue;
      }
      std::string package = path.parent_path().generic_string();
      std::replace(package.begin(), package.end(), '/', '_');
      // If art/town/sky.png is large, it goes to art_town.sky.bundle, and its small neighbours go
      // to art_town.bundle.
      if (top == "art" && IsPng(path) && IsLargePicture(entry.path())) package += "." + path.stem().string();
      Job& job = jobs_[package + ".bundle"];
      std::string asset = path.filename().string();
      if (top == "art") {
        if (!IsPng(path)) continue;
        job.kind = Job::Art;
        job.folder = inner.parent_path().generic_string();
        // Images keep their folder in the asset's name, as in town/sky.png. The ending becomes
        // lower case, since About() tests for .png and cuts off four letters.
        asset = fs::path(inner).replace_extension(".png").generic_string();
      } else if (top == "panels" && path.extension() == ".json") {
        // panels/shop/main.json becomes main.prefab in panels_shop.bundle; by this ending Pack()
        // knows that the topic's place belongs into it.
        asset = path.stem().string() + ".prefab";
      } else if (top == "scenes" && path.extension() == ".json") {
        asset = path.stem().string() + ".scene";
      }
      job.files[asset] = entry.path();
    }
  }

  // Such an image has a package of its own, so that it leaves memory while its neighbours are still in use.
  static bool IsLargePicture(const fs::path& png) {
    // A PNG starts with eight bytes of signature and eight of chunk length and type; then come
    // width and height, high byte first. A file that is too short leaves zeros here and counts as
    // small.
    unsigned char head[24] = {};  // whose last eight bytes are the width and the height
    std::ifstream(png, std::ios::binary).read(reinterpret_cast<char*>(head), sizeof(head));
    // Takes the lower two of the four bytes: 00 00 08 00 gives 8 << 8 | 0 = 2048, which is large.
    const auto side = [&](int at) { return head[at + 2] << 8 | head[at + 3]; };
    return std::max(side(16), side(20)) > kLongestInAtlas;
  }

  // All languages share a job, since each depends on English.
  void AddTexts(const fs::path& file) {
    Job& job = jobs_["texts.bundle"];
    job.kind = Job::Texts;
    // The path from the content folder keeps files of the same name in two languages apart. It
    // serves the key only, as Pack() goes through the language folders itself.
    job.files[file.lexically_relative(content_).generic_string()] = file;
  }

  // All tables share one package.
  void FindTables() {
    if (!fs::exists(content_ / "tables")) return;
    tables_ = FindTableFiles(content_ / "tables");
    // This job has no files of its own: KeyOfTables() and Pack() take them from tables_.
    jobs_["staticdatacenter.bundle"].kind = Job::Tables;
    if (!tables_.contains("TextureData")) return;
    for (const fs::path& path : tables_.at("TextureData")) {
      try {
        for (const CsvLine& line : ReadCsv(Read(path))) textures_.insert(line.begin(), line.end());
      } catch (const GameError&) {
        // Packing the table reports it.
      }
    }
  }

  // What landscapes.json says of each topic, as fields for its layouts.
  void FindPlaces() {
    if (!fs::exists(content_ / "landscapes.json")) return;
    const Json table = ReadJson(content_ / "landscapes.json");
    const auto check = [this](const fs::path& file, std::string_view kind, const std::string& name) {
      if (!fs::exists(content_ / file))
        throw GameError(Join("landscapes.json: there is no ", kind, " ", name));
    };
    for (const auto& [topic, place] : table.at("topics").items()) {
      check(fs::path("panels") / topic, "topic", topic);
      Json& fields = places_[topic] = Json::object();
      if (const std::string landscape = place.value("landscape", ""); !landscape.empty()) {
        check("panels/landscapes/" + landscape + ".json", "landscape", landscape);
        fields["*.scenery"] = landscape;
        if (table.contains("fans")) fields["*.fanOfPlace"] = table["fans"].at(landscape);
      }
      if (const std::string house = place.value("house", ""); !house.empty()) {
        check("art/" + house + ".png", "house", house);
        fields["*.houseOfPlace"] = house;
        // The house town/inn has its picture in art/town/inn.png, so its atlas is town.
        fields["*.atlasOfPlace"] = fs::path(house).parent_path().generic_string();
      }
    }
  }

  // Those fields, as they are written into a layout; empty for a topic without a place.
  std::string PlaceOf(const fs::path& layout) const {
    const auto found = places_.find(layout.parent_path().filename().string());
    if (found == places_.end() || found->second.empty()) return "";
    const std::string fields = found->second.dump();
    // Drops the outer braces and adds a comma: {"*.scenery":"forest"} becomes
    // "*.scenery":"forest", which fits in front of a layout's first field.
    return fields.substr(1, fields.size() - 2) + ", ";
  }

  // A layout, with the place of its topic.
  std::string Layout(const fs::path& path) const {
    std::string text = Read(path);
    // Inserting right behind the first brace, as text, leaves the rest of the layout as it is,
    // comments included.
    text.insert(text.find('{') + 1, PlaceOf(path));
    return text;
  }

  // A package is made again when this has changed since the last time.
  std::string KeyOf(const Job& job) const {
    std::string key = Join(kFormat, job.kind, "\n");
    // Besides the stamps, this takes in what other files say of an asset, so a changed entry in
    // art.json, TextureData or landscapes.json also repacks the package that holds the asset.
    for (const auto& [asset, path] : job.files)
      key += Join(asset, ":", Stamp(path), About(asset).dump(), textures_.count(asset), PlaceOf(path), "\n");
    if (job.kind == Job::Tables) key += KeyOfTables();
    if (job.kind == Job::Scripts) key += PublicKeyOf(ScriptSigningKey(out_));
    return Md5(key + Puppets(job.folder).dump());
  }

  // The columns known to this program count too, so a changed column type compiles the tables
  // again though no CSV file changed. A name without a known table adds its files only.
  std::string KeyOfTables() const {
    std::string key;
    for (const auto& [name, paths] : tables_) {
      for (const fs::path& path : paths) key += Join(path.string(), ":", Stamp(path), "\n");
      const Table* table = FindTable(name);
      if (!table) continue;
      for (const Column& column : table->Columns())
        key += Join(column.name, ":", static_cast<int>(column.type), "\n");
    }
    return key;
  }

  // What art.json says of an image.
  Json About(const std::string& asset) const {
    // Without art.json, art_ is null and find() gives end(). An image without an entry yields
    // null, which callers have to expect.
    const auto textures = art_.find("textures");
    if (textures == art_.end() || !asset.ends_with(".png")) return {};
    return textures->value(asset.substr(0, asset.size() - 4), Json());
  }
  // The puppets whose layers lie in the folder.
  Json Puppets(const std::string& folder) const {
    Json found;
    const auto puppets = art_.find("puppets");
    if (puppets == art_.end() || folder.empty()) return found;
    // The first layer decides: if its texture is town/cat/head, the puppet belongs to the folder
    // town/cat. Puppets without layers are passed over.
    for (const auto& [name, layers] : puppets->items()) {
      if (!layers.empty() && fs::path(layers[0].value("texture", "")).parent_path() == folder)
        found[name] = layers;
    }
    return found;
  }

  // The threads share one counter that hands out each index once, so no package is written by two
  // of them. After a failure the thread notes the name and goes on with the next.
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
    // Starts at 1 because this thread works too. Where the number of cores is unknown it is 0, and
    // this thread does everything.
    for (unsigned i = 1; i < std::thread::hardware_concurrency(); ++i) workers.emplace_back(work);
    work();
    // Joins the threads; until then failed may still grow.
    workers.clear();
    return failed;
  }

  // The contents are gathered in memory first, so a mistake in one of the files throws before the
  // old package is overwritten.
  void Pack(const fs::path& target, const Job& job) const {
    if (job.kind == Job::Raw) return Write(target, Read(job.files.begin()->second));
    std::vector<PackedFile> files;
    if (job.kind == Job::Art) {
      files = PackArt(job);
    } else if (job.kind == Job::Scripts) {
      files = PackScripts(job.files, out_);
    } else if (job.kind == Job::Texts) {
      for (const auto& folder : fs::directory_iterator(content_ / "texts")) {
        files.push_back({folder.path().filename().string() + ".txt", PackTexts(folder.path())});
      }
    } else if (job.kind == Job::Tables) {
      for (const auto& [name, paths] : tables_) files.push_back({name + ".bytes", CompileTableFiles(paths)});
    } else {
      for (const auto& [asset, path] : job.files) {
        // Parsed only to throw if it is no JSON; what gets packed is the file's own text.
        if (IsJsonAsset(asset)) ReadJson(path);
        files.push_back({asset, asset.ends_with(".prefab") ? Layout(path) : Read(path)});
      }
    }
    WritePackage(target.string(), files);
  }

  // Small images share the atlas of their folder. Each large or repeating one gets a description
  // with a single sprite, next to its own file, which is stored without being encoded again.
  std::vector<PackedFile> PackArt(const Job& job) const {
    std::vector<PackedFile> files;
    std::vector<Sprite> sprites;
    for (const auto& [asset, path] : job.files) {
      Sprite sprite = {asset.substr(0, asset.size() - 4), About(asset), ReadPng(path.string())};
      const Picture& picture = sprite.picture;
      if (std::max(picture.width, picture.height) <= kLongestInAtlas && !sprite.about.contains("tile")) {
        sprites.push_back(std::move(sprite));
        if (textures_.contains(asset)) files.push_back({asset, Read(path)});
        continue;
      }
      Json entry = {{"rect", {0, 0, picture.width, picture.height}}};
      // update() takes objects only, and About() gives null for an image without an entry. Fields
      // from art.json win over the rect above.
      if (sprite.about.is_object()) entry.update(sprite.about);
      entry.erase("size");
      const Json alone = {{"texture", asset}, {"sprites", {{sprite.name, entry}}}};
      files.push_back({sprite.name + ".atlas", alone.dump()});
      files.push_back({asset, Read(path)});
    }
    if (!sprites.empty()) {
      Json atlas = {{"texture", job.folder + ".png"}};
      for (auto& [name, page] : MakeAtlas(sprites, job.folder, atlas))
        files.push_back({name, WritePng(page)});
      if (Json puppets = Puppets(job.folder); !puppets.empty()) atlas["puppets"] = std::move(puppets);
      files.push_back({job.folder + ".atlas", atlas.dump()});
    }
    return files;
  }

  // Returns the packages that hold an asset of a name that another one has.
  std::set<std::string> WriteMap() const {
    // The first loop collects which packages offer a name and which texts each package uses; the
    // second links them. One loop would not do, since a layout may name an asset of a package that
    // comes later.
    std::set<std::string> clashing;
    BundleMap map;
    std::map<std::string, std::string> owners;  // of assets
    // The packages that a name in a layout may mean: assets with or without their ending, images of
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
        // emplace() keeps the first owner, and jobs_ is sorted, so of two packages the later one
        // by name is marked as clashing.
        const auto [owner, is_new] = owners.emplace(asset, name);
        if (!is_new) {
          LogError(asset, " is in ", owner->second, " and in ", name, ": only one can be found");
          clashing.insert(name);
        }
        meant[asset].insert(name);
        meant[asset.substr(0, asset.rfind('.'))].insert(name);
        if (asset.ends_with(".atlas")) {
          const Json atlas = Json::parse(package.Bytes(asset));
          for (const auto& [sprite, about] : atlas.at("sprites").items()) meant[sprite].insert(name);
        } else if (IsJsonAsset(asset)) {
          // Parsing does not throw here: broken JSON becomes a discarded value, in which
          // CollectTexts() finds nothing.
          CollectTexts(Json::parse(package.Bytes(asset), nullptr, false, true), texts[name]);
        }
      }
    }
    for (const auto& item : map.Bundles()) {
      std::set<std::string> needed;
      for (const std::string& text : texts[item->Name]) {
        // A text that names no asset is passed over; one that may mean several packages brings in
        // all of them.
        const auto found = meant.find(text);
        if (found != meant.end()) needed.insert(found->second.begin(), found->second.end());
      }
      needed.erase(item->Name);
      item->Dependencies.assign(needed.begin(), needed.end());
    }
    Write(map_file_, map.Write());
    return clashing;
  }

  // Goes down through objects and arrays. From {"name": "shop", "sprite": "town/inn"} it takes
  // town/inn only, since the listed keys are left out together with all that lies below them.
  static void CollectTexts(const Json& json, std::vector<std::string>& texts) {
    if (json.is_string()) texts.push_back(json.get<std::string>());
    if (!json.is_structured()) return;
    for (const auto& [key, value] : json.items()) {
      constexpr std::string_view kOwnNames[] = {"name", "type", "tag", "layer", "eventkey"};
      if (!std::ranges::count(kOwnNames, key)) CollectTexts(value, texts);
    }
  }

  const fs::path content_;
  const fs::path out_;
  const fs::path map_file_ = out_ / "InPackBundleMap.txt";
  const fs::path state_file_ = out_ / ".packed";
  Json art_;
  std::map<std::string, Job> jobs_;
  std::map<std::string, TablePaths> tables_;
  std::map<std::string, Json> places_;  // by topic
  std::set<std::string> textures_;      // named in TextureData, which loads them without their atlas
};

}  // namespace

// An error while the jobs are being found passes to the caller, while one within a single package
// is counted in the result.
PackingResult PackContent(const fs::path& content, const fs::path& out) {
  return ContentPacker(content, out).Run();
}

}  // namespace game
