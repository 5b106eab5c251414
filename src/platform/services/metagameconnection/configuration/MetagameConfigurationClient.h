#pragma once

#include "libs/persistence/FilePersistency.h"
#include "platform/services/metagameconnection/IMetagameClient.h"

namespace protos::v1 {
class GetConfigsResponse;
}

namespace Harrowen::Configuration {

using MetagameBase::MetagameError;

/// Keeps the game's configurations as the metagame server has them. It stores a copy of each in a file of that name,
/// and only what has changed is sent again.
class MetagameConfigurationClient : public Engine::Object {
public:
    /// The persistency is the folder of the copies.
    MetagameConfigurationClient(MetagameBase::IMetagameClient& client, FilePersistency persistency)
        : client(client), persistency(std::move(persistency)) {}

    /// Reads the server's configuration of that name into a Config at every GetConfigs, and hands it over on the main
    /// thread, in the order of these calls. Throws std::invalid_argument for a name that is taken.
    template <class Config>
    void AddConfig(std::string name, std::function<void(Config)> load) {
        Add(std::move(name), [load = std::move(load)](const std::string& json) -> std::function<void()> {
            auto config = std::make_shared<Config>(Engine::FromJson<Config>(json));
            return [load, config] { load(std::move(*config)); };
        });
    }

    /// Without an error all configurations are there and loaded.
    Engine::Task<std::optional<MetagameError>> GetConfigs(std::string accountId, std::string securityToken);
    /// Returns whether the server has others than the stored copies, apart from the given members of each, and changes
    /// nothing. False if it doesn't answer.
    Engine::Task<bool> HaveChanged(std::string accountId, std::string securityToken,
                                   std::vector<std::string> apartFrom);

    /// The stored copy; none when there is none that can be read.
    template <class Config>
    std::optional<Config> GetCachedConfig(std::string_view name) const {
        const auto copy = ReadCopy(persistency, name);
        if (!copy) return std::nullopt;
        return Engine::FromJson<Config>(*copy);
    }

private:
    /// Reads a document on a worker thread and returns what loads it on the main thread.
    using Reader = std::function<std::function<void()>(const std::string& json)>;
    struct Registered {
        std::string name;
        Reader read;
    };
    void Add(std::string name, Reader read);
    /// Asks for those that differ from the copies.
    Engine::Task<MetagameBase::MetagameReply<protos::v1::GetConfigsResponse>> Request(std::string accountId,
                                                                                      std::string securityToken);
    static std::optional<std::string> ReadCopy(const FilePersistency& persistency, std::string_view name);

    MetagameBase::IMetagameClient& client;
    FilePersistency persistency;
    std::vector<Registered> configs;
};

}  // namespace Harrowen::Configuration
