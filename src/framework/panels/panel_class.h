#pragma once

#include <source_location>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/scene/component_class.h"
#include "framework/panels/panel.h"

namespace game {

// Which class drives which panel.
class PanelClasses {
 public:
  // The first one keeps the id.
  static void Add(std::string_view id, const ClassInfo& type, std::string_view file = {});
  static const ClassInfo* Find(std::string_view id);  // null if nobody wrote the panel yet
  static std::vector<std::string> Ids();              // in order
  // The ids of the panel with this id or name, or of all whose classes lie in a folder of this name.
  static std::vector<std::string> Matching(std::string_view word);

  // A script's class wins over the built-in one. `carrier` is the component that runs it; null takes it back.
  struct Script {
    const ClassInfo* carrier = nullptr;
    std::string className;
  };
  static void SetScript(std::string_view id, Script script);
  static Ptr<const Script> FindScript(std::string_view id);
};

// Registers a screen under its id, with the handlers that its buttons call. One static object a class, beside
// its code:
//   static const PanelClass<MailPanel, &MailPanel::OnTakeClick> kPanel(panels::MailPanel);
template <class T, auto... kMethods>
class PanelClass : ComponentClass<T, kMethods...> {
 public:
  explicit PanelClass(std::string_view id, std::source_location place = std::source_location::current()) {
    PanelClasses::Add(id, detail::class_info<T>, place.file_name());
  }
  explicit PanelClass(std::string_view id, std::initializer_list<Method> methods,
                      std::source_location place = std::source_location::current())
      : ComponentClass<T>({}, methods) {
    PanelClasses::Add(id, detail::class_info<T>, place.file_name());
  }
};

}  // namespace game
