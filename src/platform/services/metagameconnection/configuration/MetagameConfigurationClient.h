#pragma once

#include <map>

#include "libs/persistence/FilePersistency.h"
#include "platform/services/metagameconnection/IMetagameClient.h"

namespace protos::v1 {
class GetConfigsResponse;
}

namespace Harrowen::Configuration {

using MetagameBase::MetagameError;

/// Loads the game's configurations from the metagame server. Stores a copy of each, so that the server only sends those
/// that have changed.
class MetagameConfigurationClient : public Engine::Object {
public:
    /// `persistency` is the folder that stores the copies.
    MetagameConfigurationClient(MetagameBase::IMetagameClient& client, FilePersistency persistency)
        : client(client), copies{std::move(persistency), {}} {}

    /// Registers a configuration. Each GetConfigs() reads it as a Config and passes it to `load` on the main thread, in
    /// the order of these calls. Throws std::invalid_argument if the name is registered already.
    template <class Config>
    void AddConfig(std::string name, std::function<void(Config)> load) {
        Add(std::move(name), [load = std::move(load)](const std::string& json) -> std::function<void()> {
            auto config = std::make_shared<Config>(Engine::FromJson<Config>(json));
            return [load, config] { load(std::move(*config)); };
        });
    }

    /// Loads all registered configurations. Returns the error; empty if all were loaded.
    Engine::Task<std::optional<MetagameError>> GetConfigs(std::string accountId, std::string securityToken);

    /// Returns the stored copy. Empty if there is none, or if its file is damaged.
    template <class Config>
    std::optional<Config> GetCachedConfig(std::string_view name) const {
        const auto copy = copies.Read(name);
        if (!copy) return std::nullopt;
        return Engine::FromJson<Config>(*copy);
    }

private:
    /// Reads a document on a worker thread, and returns a function that loads it on the main thread.
    using Reader = std::function<std::function<void()>(const std::string& json)>;
    struct Registered {
        std::string name;
        Reader read;
    };
    struct Copies {
        FilePersistency files;
        /// Copies that couldn't be stored, for example because the disk is full. They replace those on the disk.
        std::map<std::string, std::string, std::less<>> unstored;

        /// A damaged copy counts as missing, so that the server sends it again.
        std::optional<std::string> Read(std::string_view name) const;
        void Write(const std::string& name, const std::string& json);
    };
    void Add(std::string name, Reader read);
    /// Requests the configurations that differ from the stored copies.
    Engine::Task<MetagameBase::MetagameReply<protos::v1::GetConfigsResponse>> Request(std::string accountId,
                                                                                      std::string securityToken);
    MetagameBase::IMetagameClient& client;
    Copies copies;
    std::vector<Registered> configs;
};

}  // namespace Harrowen::Configuration
