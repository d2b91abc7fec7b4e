#include "app/interface.h"

#include "engine/audio/audio.h"
#include "engine/audio/sound_list.h"
#include "engine/files.h"
#include "engine/packed_content.h"
#include "engine/scene/template.h"
#include "engine/ui/label.h"
#include "engine/ui/port.h"
#include "engine/ui/sprite.h"
#include "features/hero/sample_player.h"
#include "shell/asset_door.h"
#include "tables/compiler/compile.h"
#include "tables/rows/waves.h"
#include "ui/framework/layout/paper.h"
#include "ui/framework/ui_context.h"
#include "ui/widgets/safe_area.h"

namespace game {
namespace {

// Pictures that nearly every screen shows; layouts name them without their atlas.
constexpr std::string_view kSharedAtlases[] = {"ui", "marks", "items", "menu", "portraits"};

// All packages beside the program, open from the start.
class InstalledContent : public AssetDoor {
 public:
  KXTask<Ref<Asset>> Load(const std::string& name, const ClassInfo& type) override {
    return Package::Find(name, type);
  }
  template <class T>
  Ref<T> Get(std::string_view name) const {
    return packages_.Load<T>(name);
  }

 private:
  PackedContent packages_{PackagedFolder().string()};
};

void LoadTables(const InstalledContent& content) {
  std::vector<TableSource::Asset> assets;
  for (const Table* table : AllTables()) {
    const auto rows = content.Get<TextAsset>(Join(table->Name(), ".bytes"));
    if (rows) assets.push_back({std::string(table->Name()), rows->Bytes()});
  }
  StaticDataCenter::InitDataMap(std::make_unique<TableList>(std::move(assets)));
  while (StaticDataCenter::State() == StaticDataCenter::LoadState::Running) StaticDataCenter::LoadStep();
}

class InterfacePort : public UIPort {
 public:
  explicit InterfacePort(const InstalledContent& content)
      : content_(content), sounds_(content.Get<TextAsset>("sounds.json")->Bytes()) {}

  void PlaySound(int id) override {
    const auto row = SoundTemplateVODataCenter::GetTemplateVO(id, false);
    const SoundList::Entry* entry = row ? sounds_.Pick(row->soundName) : nullptr;
    if (!entry) return;
    PlayOptions options;
    options.group = SoundGroup::Ui;
    options.volume = row->soundVolume;
    options.priority = row->priority;
    Audio::Current().PlayVaried(content_.Get<AudioClip>(entry->file), options);
  }
  void OpenPanel(std::string_view id) override { ShowPanel(std::string(id)); }

 private:
  const InstalledContent& content_;
  SoundList sounds_;
};

struct Interface {
  Interface() {
    context.global.UiRoot()->Parent()->AddComponent<SafeAreaCtrl>();
    LoadTables(content);
    for (const std::string_view name : kSharedAtlases) UISprite::AddSharedAtlas(content.Get<Atlas>(name));
    for (const auto& [type, name] :
         {std::pair(paper::Type::Display, "display"), std::pair(paper::Type::Strong, "strong"),
          std::pair(paper::Type::Text, "text")}) {
      paper::SetFont(type, content.Get<Font>(name));
    }
    UILabel::SetDefaultFont(content.Get<Font>("text"));
    // Above all screens: messages, and the grain of the paper that everything is made of.
    for (const std::string_view name : {"PopTips", "PaperGrain"}) {
      Node* root = context.global.UiRoot()->Parent();
      content.Get<Template>(name)->Instantiate(root).SetLayerOfTree(root->Layer());
    }
  }

  InstalledContent content;
  InterfacePort port{content};
  PanelPorts ports;
  UiContext context{World::Current(), ports};
  SamplePlayer player;
};

}  // namespace

void StartInterface() { static auto* interface [[maybe_unused]] = new Interface; }

void ShowPanel(const std::string& id) { UIPanelManagerLocal::Instance().OpenPanel(id); }

}  // namespace game
