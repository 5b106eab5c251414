#pragma once

#include <optional>
#include <string>

#include "engine/base/Json.h"

namespace Harrowen::Platform {

/// What the authentication service learns of the device with every login.
struct PlayerAccountData {
    std::string Fiu, BundleId, Platform, BuildNumber, DeviceType, ClientVersion, Language, OsVersion, Region;
    void Describe(Engine::Fields& f);
};

/// One account of the authentication service, as it tells and this device keeps it.
struct PlayerAccount {
    std::string TenantId, Id;
    /// With it the account logs in.
    std::string SecurityToken;
    std::optional<Engine::DateTime> BannedUntil;
    std::optional<std::string> BanReason;
    std::optional<Engine::DateTime> LastLogin, CreatedAt, UpdatedAt;
    PlayerAccountData AccountData;
    void Describe(Engine::Fields& f);
};

}  // namespace Harrowen::Platform
