/*
 * Joins account and server into one number: account 123 on server 45 gives 1230045. A user id that
 * does not parse counts as 0.
 */
#include "data/role/self_uid.h"

#include "data/login/login_account.h"
#include "data/role/role_screens.h"
#include "engine/text.h"

namespace game {

int64_t MUtils::GetSelfUID() {
  const auto account = ParseNumber<int64_t>(LoginAccount::Exists() ? LoginAccount::Current().userID : "");
  return account.value_or(0) * kServerIdLimit + RolePort::Get().ServerId();
}

}  // namespace game
