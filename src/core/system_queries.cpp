/*
 * Answers questions about the device and the place of a call. Network, graphics and model are
 * asked of the engine or the driver at each call, and no result is kept here. Only the sales names
 * of Apple devices come from a fixed table, searched from top to bottom.
 */
#include "core/system_queries.h"

#include <GLES2/gl2.h>

#include "engine/base/log.h"
#include "engine/device.h"
#include "engine/heap.h"

namespace game {
namespace {

// Identifiers, each between blanks, and their name.
constexpr std::pair<std::string_view, std::string_view> kAppleModels[] = {
    {" iPhone1,1 ", "iPhone 2G"},
    {" iPhone1,2 ", "iPhone 3G"},
    {" iPhone2,1 ", "iPhone 3GS"},
    {" iPhone3,1 iPhone3,2 iPhone3,3 ", "iPhone 4"},
    {" iPhone4,1 ", "iPhone 4S"},
    {" iPhone5,1 iPhone5,2 ", "iPhone 5"},
    {" iPhone5,3 iPhone5,4 ", "iPhone 5c"},
    {" iPhone6,1 iPhone6,2 ", "iPhone 5s"},
    {" iPhone7,1 ", "iPhone 6 Plus"},
    {" iPhone7,2 ", "iPhone 6"},
    {" iPhone8,1 ", "iPhone 6S Plus"},
    {" iPhone8,2 ", "iPhone 6S"},
    {" iPod1,1 ", "iPod Touch 1G"},
    {" iPod2,1 ", "iPod Touch 2G"},
    {" iPod3,1 ", "iPod Touch 3G"},
    {" iPod4,1 ", "iPod Touch 4G"},
    {" iPod5,1 ", "iPod Touch 5G"},
    {" iPad1,1 ", "iPad 1G"},
    {" iPad2,1 iPad2,2 iPad2,3 iPad2,4 ", "iPad 2"},
    {" iPad2,5 iPad2,6 iPad2,7 ", "iPad Mini 1G"},
    {" iPad3,1 iPad3,2 iPad3,3 ", "iPad 3"},
    {" iPad3,4 iPad3,5 iPad3,6 ", "iPad 4"},
    {" iPad4,1 iPad4,2 iPad4,3 ", "iPad Air"},
    {" iPad4,4 iPad4,5 iPad4,6 ", "iPad Mini 2G "},
    {" iPad4,7 iPad4,8 iPad4,9 ", "iPad Mini 3 "},
    {" iPad5,1 ", "iPad Mini 4 WiFi  "},
    {" iPad5,2 ", "iPad Mini 4 WiFi+Cellular "},
    {" iPad5,3 iPad5,4 ", "iPad Air2 "},
    {" iPad6,7 ", "iPad Pro WiFi "},
    {" iPad6,8 ", "iPad Pro WiFi+Cellular"},
    {" i386 x86_64 ", "iPhone Simulator"},
};

}  // namespace

namespace MUtils {

// Any kind of connection counts; whether a server answers is not tested.
bool HaveNetwork() { return Device::Current().Reachability() != Network::None; }

bool IsSupportASTC() {
  // The extension includes every block size.
  const auto* extensions = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));
  // glGetString returns null without a current context, and a string_view must not be built from
  // null, so the pointer is tested first.
  return extensions &&
         std::string_view(extensions).find("GL_KHR_texture_compression_astc_ldr") != std::string_view::npos;
}

void SafeGC() { TrimHeap(); }

// The default argument in the header is evaluated where the call stands, so a call without
// arguments reports that place and not this one.
std::string CallerPlace(std::source_location caller) {
  return Join("【 File Name】:", caller.file_name(), "【 Method Name 】: ", caller.function_name(),
              "【 Line Number 】: ", caller.line());
}

}  // namespace MUtils

std::string PlatformName::DeviceModel() { return Device::Current().Model(); }

// The result views either the table or the argument itself, so it must not outlive the text that
// was passed in.
std::string_view PlatformName::AppleModelName(std::string_view identifier) {
  // The blanks force a match of the whole identifier: "iPad2,6" is found in the row of "iPad Mini
  // 1G", while "iPad2" alone matches nothing.
  const std::string word = Join(" ", identifier, " ");
  for (const auto& [identifiers, name] : kAppleModels) {
    if (identifiers.find(word) != identifiers.npos) return name;
  }
  return identifier;
}

}  // namespace game
