#pragma once

#include <string_view>

// The little that stores need of the panel managers, without their headers.
namespace game {

// These two do nothing unless the panel is open.
void CloseGlobalPanel(std::string_view id);
void CloseLocalPanel(std::string_view id);
// A panel of the scene that is open and not covered by a full screen.
bool IsPanelActive(std::string_view id);
bool IsLocalPanelOpen(std::string_view id);  // covered or not
// Calls `closed` once, when the player next closes this panel, unless the login ends first.
void WhenPanelCloses(std::string_view id, void (*closed)());

}  // namespace game
