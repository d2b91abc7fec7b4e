#pragma once

namespace game {

bool IsIOSAuditServer();  // whether the player is on a server that a store reviews, which is shown less

}  // namespace game
