#include "engine/files.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"

namespace game::global {
namespace {

constexpr bool kIsDesktop = kPlatformFolder == "Windows";

// Keeps an object of a layout to desktops.
class EnableOnlyOnStandalone : public Component {
 public:
  void OnWake() override {
    if (!kIsDesktop) node().SetActive(false);
  }
};

// Keeps it to phones.
class DisableOnlyOnStandalone : public Component {
 public:
  void OnWake() override {
    if (kIsDesktop) node().SetActive(false);
  }
};

const ComponentClass<EnableOnlyOnStandalone> kDesktopOnlyClass;
const ComponentClass<DisableOnlyOnStandalone> kPhoneOnlyClass;

}  // namespace
}  // namespace game::global
