/*
 * Pairs each field of an account and its device data with its JSON key. The key accountData nests
 * one list in the other, and changing a key loses that value in accounts already stored.
 */
#include "platform/core/account/PlayerAccount.h"

namespace Harrowen::Platform {

void PlayerAccountData::Describe(Engine::Fields& f) {
    f("fiu", Fiu)("bundleId", BundleId)("platform", Platform)("buildNumber", BuildNumber)("deviceType", DeviceType);
    f("clientVersion", ClientVersion)("language", Language)("osVersion", OsVersion)("region", Region);
}

void PlayerAccount::Describe(Engine::Fields& f) {
    f("tenantId", TenantId)("id", Id)("securityToken", SecurityToken)("bannedUntil", BannedUntil);
    f("banReason", BanReason)("lastLogin", LastLogin)("createdAt", CreatedAt)("updatedAt", UpdatedAt);
    f("accountData", AccountData);
}

}  // namespace Harrowen::Platform
