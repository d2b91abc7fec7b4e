/*
 * Opens zip packages and turns their entries into assets, each made by the kind that its file
 * ending selects. A load has two halves: Start reads and decodes, and Finish builds the asset,
 * hands it to a global table that owns it and leaves only a reference in the package. Building a
 * template may call Find, which loads further assets from the open packages. Locks cover just the
 * zip handle and the pointer to it; the global lists and the loaded assets have none, so Finish,
 * Load, Find and Close belong on the main thread.
 */
#include "engine/package.h"

#include <zip.h>

#include <algorithm>
#include <filesystem>
#include <nlohmann/json.hpp>

#include "engine/scene/stored_template.h"

namespace game {
namespace {

// The densest that a deflated file can be; one that promises more is broken or hostile.
constexpr uint64_t kMaxGrowth = 1032;

// Created on first use, because kinds register from static objects of several source files, whose
// order of construction is not fixed. It is never freed, so it also outlasts static destruction.
std::vector<const AssetKind*>& Kinds() {
  static auto* kinds = new std::vector<const AssetKind*>();
  return *kinds;
}

// Every loaded asset, by its id.
std::unordered_map<int32_t, std::unique_ptr<Asset>>& Loaded() {
  static auto* loaded = new std::unordered_map<int32_t, std::unique_ptr<Asset>>();
  return *loaded;
}

std::vector<Package*>& OpenPackages() {
  static auto* open = new std::vector<Package*>();
  return *open;
}

// "ui/menu.prefab" becomes "ui/menu", but "v1.2/readme" stays whole, as its last dot belongs to a
// folder.
std::string_view WithoutEnding(std::string_view file) {
  const size_t dot = file.rfind('.');
  return dot == file.npos || file.find('/', dot) != file.npos ? file : file.substr(0, dot);
}

AssetKind::Finish LoadText(const AssetSource& source) {
  return [bytes = source.Bytes()]() mutable { return std::make_unique<TextAsset>(std::move(bytes)); };
}

// The pieces of a layout, and the atlases of its sprites.
void NoteNeeds(const StoredJson& json, std::vector<std::string>& needs) {
  const bool is_object = json.is_object();
  for (const auto& [key, value] : json.items()) {
    if (value.is_structured()) {
      NoteNeeds(value, needs);
    } else if (is_object && value.is_string()) {
      const std::string_view name = value.get_ref<const std::string&>();
      if (key == "piece") needs.push_back(Join(name, ".prefab"));
      if (key == "sprite" || key.ends_with(".sprite")) needs.push_back(Join(name, ".atlas"));
    }
  }
}

AssetKind::Finish LoadTemplate(const AssetSource& source) {
  std::vector<std::string> errors;
  // Parsed in the first half; copies of the returned function share this one tree. Errors from
  // here and from BuildTemplate are logged together in the second half.
  const auto json = std::make_shared<const StoredJson>(ReadStored(source.Bytes(), source.name, errors));
  if (source.needs) NoteNeeds(*json, *source.needs);
  return [json, errors = std::move(errors), name = source.name]() mutable {
    const FindAsset find = [](std::string_view asset, const ClassInfo& type) {
      return Package::Find(asset, type).Get();
    };
    auto result = BuildTemplate(*json, name, find, errors);
    for (const std::string& error : errors) LogError(error);
    return result;
  };
}

// The empty ending is never matched by Of, which falls back to this kind, and makes FullName leave
// the names of texts as they are.
const AssetKind kText("", ClassOf<TextAsset>(), LoadText);
// Must stay ahead of kScene: FullName completes a bare name with the first kind of its class, so
// "menu" means "menu.prefab" and a scene has to be asked for with its ending.
const AssetKind kTemplate(".prefab", ClassOf<Template>(), LoadTemplate);
const AssetKind kScene(".scene", ClassOf<Template>(), LoadTemplate);

}  // namespace

std::string AssetSource::Bytes(std::string_view file) const { return package.Bytes(file); }

AssetKind::AssetKind(std::string_view ending, const ClassInfo& type, Start start)
    : ending_(ending), type_(&type), start_(start) {
  Kinds().push_back(this);
}

const AssetKind& AssetKind::Of(std::string_view file) {
  for (const AssetKind* kind : Kinds()) {
    if (!kind->ending_.empty() && file.ends_with(kind->ending_)) return *kind;
  }
  return kText;
}

std::string AssetKind::FullName(std::string_view name, const ClassInfo& type) {
  const AssetKind* usual = nullptr;
  for (const AssetKind* kind : Kinds()) {
    if (kind->type_ != &type) continue;
    if (name.ends_with(kind->ending_)) return std::string(name);
    if (!usual) usual = kind;
  }
  return usual ? Join(name, usual->ending_) : std::string(name);
}

// An open zip file, which any thread may read.
class Package::File {
 public:
  explicit File(const std::string& path) : path_(path) {
    int error = 0;
    zip_ = zip_open(path.c_str(), ZIP_RDONLY, &error);
    if (!zip_) {
      zip_error_t text;
      zip_error_init_with_code(&text, error);
      const std::string what = zip_error_strerror(&text);
      zip_error_fini(&text);
      throw GameError(Join("package ", path, ": ", what));
    }
    std::error_code unknown;
    // The overload with an error code does not throw. An exception here would leave zip_ open,
    // since the destructor does not run for a failed constructor.
    size_ = std::filesystem::file_size(path, unknown);
  }
  File(const File&) = delete;
  ~File() { zip_discard(zip_); }

  std::vector<std::string> Names() const {
    std::vector<std::string> names(static_cast<size_t>(zip_get_num_entries(zip_, 0)));
    for (size_t i = 0; i < names.size(); ++i) {
      const char* name = zip_get_name(zip_, i, ZIP_FL_ENC_RAW);
      names[i] = name ? name : "";
    }
    return names;
  }
  std::string Read(size_t place, std::string_view name);

 private:
  const std::string path_;
  std::mutex mutex_;
  zip_t* zip_ = nullptr;
  uint64_t size_ = 0;
};

std::string Package::File::Read(size_t place, std::string_view name) {
  const auto fail = [&](std::string_view what) { return GameError(Join(path_, ": ", name, ": ", what)); };
  std::lock_guard lock(mutex_);
  zip_stat_t stat;
  if (zip_stat_index(zip_, place, 0, &stat) != 0) throw fail(zip_strerror(zip_));
  // Checked before the buffer is allocated from these numbers: 100 packed bytes may promise at
  // most 101 * 1032 = 104232. The first test also keeps the product from overflowing.
  if (stat.comp_size > size_ || stat.size > (stat.comp_size + 1) * kMaxGrowth)
    throw fail("an impossible size");
  // Declared after the lock, so the entry is closed while the mutex is still held.
  const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> entry(zip_fopen_index(zip_, place, 0), zip_fclose);
  if (!entry) throw fail(zip_strerror(zip_));
  // The byte too many makes the library compare the check sum.
  std::string bytes(stat.size + 1, '\0');
  size_t size = 0;
  // One read may give less than was asked for. A sound entry ends with a read of 0; one longer
  // than promised fills the extra byte and fails the size test below.
  while (size < bytes.size()) {
    const zip_int64_t read = zip_fread(entry.get(), bytes.data() + size, bytes.size() - size);
    if (read < 0) throw fail(zip_file_strerror(entry.get()));
    if (read == 0) break;
    size += static_cast<size_t>(read);
  }
  if (size != stat.size) throw fail(Join(size, " bytes instead of ", stat.size));
  bytes.resize(size);
  return bytes;
}

Package::Package(std::string path)
    : path_(std::move(path)), file_(std::make_shared<File>(path_)), names_(file_->Names()) {
  // The keys are views into names_, which must not change from here on. Of two entries with the
  // same name, the first one counts.
  for (size_t i = 0; i < names_.size(); ++i) places_.try_emplace(names_[i], i);
  OpenPackages().push_back(this);
}

Package::~Package() { Close(Assets::Unload); }

std::function<std::string()> Package::Reader(std::string_view name) const {
  const auto found = places_.find(name);
  if (found == places_.end()) throw GameError(Join(path_, ": ", name, ": not in the package"));
  const std::lock_guard lock(file_mutex_);
  if (!file_) throw GameError(Join(path_, ": ", name, ": the package is closed"));
  // Shares ownership of the file, so Close cannot pull it away from a reader. A missing name
  // throws above, a damaged entry only when this function runs.
  return [file = file_, place = found->second.place, name = std::string(name)] {
    return file->Read(place, name);
  };
}

Package::Entry* Package::Usable(std::string_view name) {
  if (!file_) return nullptr;
  const auto found = places_.find(name);
  return found == places_.end() || found->second.broken ? nullptr : &found->second;
}

AssetKind::Finish Package::Start(std::string_view name, std::vector<std::string>* needs) {
  Claim(name);
  // AssetSource refers to this local string, so a kind's second half must keep its own copy of the
  // name.
  const std::string file(name);
  return AssetKind::Of(name).start_({*this, file, needs});
}

bool Package::Claim(std::string_view name) {
  const auto found = places_.find(name);
  // The exchange lets just one of several threads see false and win; the claim is never given
  // back.
  return found != places_.end() && !found->second.claimed.exchange(true);
}

Ref<Asset> Package::Load(std::string_view name, const ClassInfo& type) {
  const Entry* entry = Usable(name);
  if (!entry) return {};
  if (entry->asset) return type.GetTraits().is_instance(entry->asset.Get()) ? entry->asset : Ref<Asset>();
  // Start runs inside the guarded call, so a failed read marks the entry as broken just like a
  // failed build.
  return Finish(name, type, [&] { return Start(name)(); });
}

Ref<Asset> Package::Finish(std::string_view name, const ClassInfo& type, const AssetKind::Finish& finish) {
  Entry* entry = Usable(name);
  if (!entry) return {};
  // Another load may have got here first; its asset is then returned and `finish` is not run.
  // After UnloadAsset the reference reads null and the asset is made anew.
  if (!entry->asset) {
    std::unique_ptr<Asset> asset;
    entry->broken = true;  // for whoever asks for it meanwhile, such as a template that contains itself
    entry->broken = !Guarded(Join("asset ", name), [&] { asset = finish(); }) || !asset;
    if (entry->broken) return {};
    asset->SetName(std::string(WithoutEnding(name)));
    entry->asset = asset.get();
    Loaded().emplace(asset->Id(), std::move(asset));
  }
  return type.GetTraits().is_instance(entry->asset.Get()) ? entry->asset : Ref<Asset>();
}

std::vector<Ref<Asset>> Package::LoadAll() {
  std::vector<Ref<Asset>> all;
  for (const std::string& name : names_) {
    if (const Ref<Asset> asset = Load(name)) all.push_back(asset);
  }
  return all;
}

void Package::Close(Assets assets) {
  {
    std::lock_guard lock(file_mutex_);
    // A second Close does nothing, so assets kept by an explicit Close also survive the
    // destructor.
    if (!std::exchange(file_, nullptr)) return;
  }
  std::erase(OpenPackages(), this);
  for (auto& [name, entry] : places_) {
    if (assets == Assets::Unload) UnloadAsset(entry.asset);
    entry.asset = nullptr;
  }
}

Ref<Asset> Package::Find(std::string_view name, const ClassInfo& type) {
  const std::string full = AssetKind::FullName(name, type);
  // The newest first: a package that newer content has replaced may still be open.
  for (size_t i = OpenPackages().size(); i-- > 0;) {
    // A package whose entry is broken or of another class is passed over, and an older one may
    // still supply the asset.
    if (const Ref<Asset> asset = OpenPackages()[i]->Load(full, type)) return asset;
  }
  return {};
}

void UnloadAsset(const Ref<Asset>& asset) {
  // The asset is taken out of the table before it is destroyed, so its destructor finds the table
  // in order.
  if (asset) const auto freed = Loaded().extract(asset.Id());
}

}  // namespace game
