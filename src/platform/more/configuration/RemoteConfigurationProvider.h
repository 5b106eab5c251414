#pragma once

#include "platform/core/deviceinfo/PlatformDeviceInfo.h"
#include "platform/core/identification/PlatformIdentification.h"
#include "platform/core/networking/PlatformNetworking.h"
#include "platform/more/configuration/GetScopesResponse.h"
#include "platform/services/singular/PlatformSingular.h"

namespace Harrowen::Platform::Configuration {

/// Checks whether this device has a network connection. Caches the result for one frame.
class ConnectionManager {
public:
    explicit ConnectionManager(std::function<bool()> hasNetwork) : hasNetwork(std::move(hasNetwork)) {}
    bool IsNetworkReachable();

private:
    const std::function<bool()> hasNetwork;
    std::optional<int> frame;
    bool wasReachable = false;
};

/// Fetches scopes from the configuration service, which selects the values for this player and device.
class RemoteConfigurationProvider final : public IConfigurationProvider {
public:
    /// Platform services that the provider copies.
    struct Services {
        const PlatformNetworking& Networking;
        const PlatformIdentification& Identification;
        const PlatformDeviceInfo& DeviceInfo;
        const PlatformLogger& Logger;
        /// Null if the game doesn't use the attribution service.
        std::shared_ptr<const PlatformSingular> Singular;
    };
    RemoteConfigurationProvider(const Services& services, std::function<bool()> hasNetwork);

    Configuration::ConfigSource ConfigSource() const override { return Configuration::ConfigSource::Remote; }
    Engine::Task<GetScopesResponse> GetScopes(std::vector<std::string> scopes, const GetScopesArguments& args) override;

private:
    using Filters = std::vector<std::pair<std::string, std::string>>;
    Filters PlatformFilters() const;
    /// Combines the given filters with those of the platform. If both contain the same name, the given filter is used.
    Filters GetAppFilters(const Filters& callers) const;
    static Engine::Task<GetScopesResponse> Read(PlatformLogger logger, std::vector<std::string> scopes,
                                                Engine::Task<PlatformResponse> sent);

    const PlatformNetworking networking;
    const PlatformIdentification identification;
    const SystemInfo system;
    const RegionInfo region;
    const std::string deviceModel;
    const PlatformLogger logger;
    const std::shared_ptr<const PlatformSingular> singular;
    ConnectionManager connection;
};

}  // namespace Harrowen::Platform::Configuration
