#pragma once

#include "platform/editions/edition_platform.h"

// The calls that carry more than a method's name.
namespace game::sdk {

bool PayGoogle(const Purchase& purchase);
bool PayQuick(const Purchase& purchase);
bool PayYiJie(const Purchase& purchase);
bool PayVantor(const Purchase& purchase);
bool PayNurvo(const Purchase& purchase);
bool PayTalvik(const Purchase& purchase);

void TellNurvo(RoleInfoType type);
void TellTalvik(RoleInfoType type);

}  // namespace game::sdk
