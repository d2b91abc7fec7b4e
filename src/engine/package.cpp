#include "engine/package.h"

#include <zip.h>

#include <filesystem>

#include <algorithm>

#include "engine/scene/template.h"

namespace game {
namespace {

// The densest that a deflated file can be; one that promises more is broken or hostile.
constexpr uint64_t kMaxGrowth = 1032;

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

std::string_view WithoutEnding(std::string_view file) {
  const size_t dot = file.rfind('.');
  return dot == file.npos || file.find('/', dot) != file.npos ? file : file.substr(0, dot);
}

AssetKind::Finish LoadText(const AssetSource& source) {
  return [bytes = source.Bytes()]() mutable { return std::make_unique<TextAsset>(std::move(bytes)); };
}

AssetKind::Finish LoadTemplate(const AssetSource& source) {
  return [text = source.Bytes(), name = source.name] {
    const FindAsset find = [](std::string_view asset, const ClassInfo& type) {
      return Package::Find(asset, type).Get();
    };
    std::vector<std::string> errors;
    auto result = Template::Parse(text, name, find, errors);
    for (const std::string& error : errors) LogError(error);
    return result;
  };
}

const AssetKind kText("", ClassOf<TextAsset>(), LoadText);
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

Package::Package(std::string path) : path_(std::move(path)) {
  int error = 0;
  file_ = zip_open(path_.c_str(), ZIP_RDONLY, &error);
  if (!file_) {
    zip_error_t text;
    zip_error_init_with_code(&text, error);
    const std::string what = zip_error_strerror(&text);
    zip_error_fini(&text);
    throw GameError(Join("package ", path_, ": ", what));
  }
  std::error_code unknown;
  file_size_ = std::filesystem::file_size(path_, unknown);
  const auto count = static_cast<size_t>(zip_get_num_entries(file_, 0));
  names_.reserve(count);
  for (size_t i = 0; i < count; ++i) {
    const char* name = zip_get_name(file_, i, ZIP_FL_ENC_RAW);
    names_.emplace_back(name ? name : "");
    places_.emplace(names_.back(), Entry{i, {}});
  }
  OpenPackages().push_back(this);
}

Package::~Package() { Close(Assets::Unload); }

std::string Package::Bytes(std::string_view name) const {
  const auto fail = [&](std::string_view what) { return GameError(Join(path_, ": ", name, ": ", what)); };
  const auto found = places_.find(name);
  if (found == places_.end()) throw fail("not in the package");

  std::lock_guard lock(file_mutex_);
  if (!file_) throw fail("the package is closed");
  const size_t place = found->second.place;
  zip_stat_t stat;
  if (zip_stat_index(file_, place, 0, &stat) != 0) throw fail(zip_strerror(file_));
  if (stat.comp_size > file_size_ || stat.size > (stat.comp_size + 1) * kMaxGrowth)
    throw fail("an impossible size");
  const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> entry(zip_fopen_index(file_, place, 0), zip_fclose);
  if (!entry) throw fail(zip_strerror(file_));
  // The byte too many makes the library compare the check sum.
  std::string bytes(stat.size + 1, '\0');
  size_t size = 0;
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

Package::Entry* Package::Usable(std::string_view name) {
  if (!file_) return nullptr;
  const auto found = places_.find(name);
  return found == places_.end() || found->second.broken ? nullptr : &found->second;
}

AssetKind::Finish Package::Start(std::string_view name) {
  const std::string file(name);
  return AssetKind::Of(name).start_({*this, file});
}

Ref<Asset> Package::Load(std::string_view name, const ClassInfo& type) {
  const Entry* entry = Usable(name);
  if (!entry) return {};
  if (entry->asset) return type.GetTraits().is_instance(entry->asset.Get()) ? entry->asset : Ref<Asset>();
  return Finish(name, type, [&] { return Start(name)(); });
}

Ref<Asset> Package::Finish(std::string_view name, const ClassInfo& type, const AssetKind::Finish& finish) {
  Entry* entry = Usable(name);
  if (!entry) return {};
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
    if (!file_) return;
    zip_discard(std::exchange(file_, nullptr));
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
    if (const Ref<Asset> asset = OpenPackages()[i]->Load(full, type)) return asset;
  }
  return {};
}

void UnloadAsset(const Ref<Asset>& asset) {
  if (asset) const auto freed = Loaded().extract(asset.Id());
}

}  // namespace game
