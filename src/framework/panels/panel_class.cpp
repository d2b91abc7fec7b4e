/*
 * Keeps two tables from panel id to the class that drives the panel. Add fills the built-in one,
 * SetScript the one for scripts, and Find asks the scripts first, so an entry there hides the
 * built-in class until it is taken back.
 */
#include "framework/panels/panel_class.h"

#include <map>

#include "framework/panels/panel_id.h"

namespace game {
namespace {

struct RegisteredPanel {
  const ClassInfo* type;
  std::string_view file;
};

auto& Classes() {
  // Built on first use, as PanelClass objects register while statics are constructed, in an order
  // that is not fixed across files. It is not deleted, so it outlives them.
  static auto* classes = new std::map<std::string, RegisteredPanel, std::less<>>();
  return *classes;
}

auto& Scripts() {
  static std::map<std::string, PanelClasses::Script, std::less<>> scripts;
  return scripts;
}

}  // namespace

void PanelClasses::SetScript(std::string_view id, Script script) {
  // Erasing first lets a new script replace an old one; emplace alone would keep the entry that is
  // there.
  Scripts().erase(std::string(id));
  if (script.carrier) Scripts().emplace(id, std::move(script));
}

Ptr<const PanelClasses::Script> PanelClasses::FindScript(std::string_view id) {
  const auto found = Scripts().find(id);
  return found == Scripts().end() ? nullptr : &found->second;
}

void PanelClasses::Add(std::string_view id, const ClassInfo& type, std::string_view file) {
  const auto [place, is_new] = Classes().emplace(id, RegisteredPanel{&type, file});
  if (!is_new) LogError("panel ", id, " already has the class ", place->second.type->Name());
}

const ClassInfo* PanelClasses::Find(std::string_view id) {
  if (const auto script = FindScript(id)) return script->carrier;
  const auto found = Classes().find(id);
  return found == Classes().end() ? nullptr : found->second.type;
}

std::vector<std::string> PanelClasses::Ids() {
  std::vector<std::string> ids;
  for (const auto& [id, panel] : Classes()) ids.push_back(id);
  for (const auto& [id, script] : Scripts()) {
    if (!Classes().contains(id)) ids.push_back(id);
  }
  return ids;
}

std::vector<std::string> PanelClasses::Matching(std::string_view word) {
  // The slashes make a whole folder name match: "mail" finds "panels/mail/list.cpp" but not
  // "panels/mailbox/list.cpp".
  const std::string folder = Join("/", word, "/");
  std::vector<std::string> ids;
  for (const auto& [id, script] : Scripts()) {
    if (word == "scripts" || id == word || PanelAssetName(id) == word) ids.push_back(id);
  }
  for (const auto& [id, panel] : Classes()) {
    if (id == word || PanelAssetName(id) == word || panel.file.find(folder) != panel.file.npos)
      ids.push_back(id);
  }
  return ids;
}

}  // namespace game
