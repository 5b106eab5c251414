#pragma once

#include "platform/core/deviceinfo/PlatformDeviceInfo.h"
#include "platform/core/identification/PlatformIdentification.h"
#include "platform/core/networking/PlatformNetworking.h"
#include "platform/more/configuration/GetScopesResponse.h"
#include "platform/services/singular/PlatformSingular.h"

namespace Harrowen::Platform::Configuration {

/// Whether this machine is on any network, asked at most once a frame.
class ConnectionManager {
public:
    explicit ConnectionManager(std::function<bool()> hasNetwork) : hasNetwork(std::move(hasNetwork)) {}
    bool IsNetworkReachable();

private:
    const std::function<bool()> hasNetwork;
    std::optional<int> frame;
    bool wasReachable = false;
};

/// The configuration service, which picks what suits this player and device.
class RemoteConfigurationProvider final : public IConfigurationProvider {
public:
    struct Services {
        const PlatformNetworking& Networking;
        const PlatformIdentification& Identification;
        const PlatformDeviceInfo& DeviceInfo;
        const PlatformLogger& Logger;
        /// May be null.
        std::shared_ptr<const PlatformSingular> Singular;
    };
    RemoteConfigurationProvider(Services services, std::function<bool()> hasNetwork);

    Configuration::ConfigSource ConfigSource() const override { return Configuration::ConfigSource::Remote; }
    Engine::Task<GetScopesResponse> GetScopes(std::vector<std::string> scopes, const GetScopesArguments& args) override;

private:
    using Filters = std::vector<std::pair<std::string, std::string>>;
    Filters PlatformFilters() const;
    /// The caller's go first.
    Filters GetAppFilters(const Filters& callers) const;
    static Engine::Task<GetScopesResponse> Read(PlatformLogger logger, std::vector<std::string> scopes,
                                                Engine::Task<PlatformResponse> sent);

    const Services services;
    const PlatformLogger logger;
    ConnectionManager connection;
};

}  // namespace Harrowen::Platform::Configuration
