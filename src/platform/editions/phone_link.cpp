/*
 * Offers the linking of a phone number on one platform only, and starts it through that platform's
 * SDK.
 */
#include "platform/editions/phone_link.h"

#include "platform/editions/sdk_logins.h"
#include "platform/platform_manager.h"

namespace game {

bool PhoneLink::IsOffered() { return PlatformManager::platformType() == PlatformManager::PLATFORM_NURVO; }

void PhoneLink::Begin() {
  Guarded("SDK", [] { kNurvo.CallMethodReturnVoid("MountPhone"); });
}

}  // namespace game
