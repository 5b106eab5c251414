#pragma once

#include <optional>
#include <string>

#include "engine/base/Json.h"

namespace Harrowen::Platform {

/// Information about the device that is sent to the authentication service with every login.
struct PlayerAccountData {
    std::string Fiu, BundleId, Platform, BuildNumber, DeviceType, ClientVersion, Language, OsVersion, Region;
    void Describe(Engine::Fields& f);
};

/// An account at the authentication service, as the service sends it and as this device stores it.
struct PlayerAccount {
    std::string TenantId, Id;
    /// Secret that the account logs in with.
    std::string SecurityToken;
    std::optional<Engine::DateTime> BannedUntil;
    std::optional<std::string> BanReason;
    std::optional<Engine::DateTime> LastLogin, CreatedAt, UpdatedAt;
    PlayerAccountData AccountData;
    void Describe(Engine::Fields& f);
};

}  // namespace Harrowen::Platform
