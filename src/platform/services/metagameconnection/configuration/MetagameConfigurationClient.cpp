/*
 * Brings the registered configurations up to date with the server and hands them to their loaders.
 * GetConfigs sends the names with hashes of the stored copies, reads the new or stored JSON on a
 * worker thread and then runs the loaders. The worker gets its own snapshots of the list and of
 * the copies, and its changes to the unstored copies come back with the result. No loader runs
 * until each registered configuration could be read.
 */
#include "platform/services/metagameconnection/configuration/MetagameConfigurationClient.h"

#include "engine/base/Crypto.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "libs/logging/Logger.h"
#include "protocol/platform/configuration/get_configs_args.pb.h"
#include "protocol/platform/configuration/get_configs_response.pb.h"

namespace Harrowen::Configuration {

using Logging::Logger;

// Names must be unique because they serve as file names and match the entries of the server's
// reply to their readers.
void MetagameConfigurationClient::Add(std::string name, Reader read) {
    for (auto& config : configs) {
        if (config.name == name) throw std::invalid_argument("There is already a configuration " + name);
    }
    configs.push_back({std::move(name), std::move(read)});
}

std::optional<std::string> MetagameConfigurationClient::Copies::Read(std::string_view name) const {
    // An unstored copy wins because the file, if there is one, may still hold an older version.
    if (const auto kept = unstored.find(name); kept != unstored.end()) return kept->second;
    try {
        const auto base64 = files.Read<std::string>(name);
        return base64 ? Engine::FromBase64(*base64) : std::nullopt;
    } catch (const Engine::JsonError&) {
        return std::nullopt;
    }
}

void MetagameConfigurationClient::Copies::Write(const std::string& name, const std::string& json) {
    // Drops the entry first, so that after a successful write Read goes to the file again. If the
    // write fails, the new JSON is kept in memory instead.
    unstored.erase(name);
    try {
        files.Write(name, Engine::Base64(json));
    } catch (const std::system_error& error) {
        Engine::Log(Engine::LogLevel::Warning, "The configuration " + name + " can't be stored: " + error.what());
        unstored[name] = json;
    }
}

Engine::Task<MetagameBase::MetagameReply<protos::v1::GetConfigsResponse>> MetagameConfigurationClient::Request(
    std::string accountId, std::string securityToken) {
    auto hashCopies = [registered = configs, copies = copies] {
        protos::v1::GetConfigsArgs args;
        for (auto& config : registered) {
            const auto copy = copies.Read(config.name);
            auto& spec = *args.add_configs();
            spec.set_name(config.name);
            // Hashes the decoded JSON, not the Base64 text in the file: 20 bytes of SHA-1, written
            // as 40 hex digits. A missing or empty copy goes out without a hash.
            if (copy && !copy->empty()) spec.set_hash(Engine::Hex(Engine::Sha1(*copy)));
        }
        return args;
    };
    protos::v1::GetConfigsArgs args = co_await Engine::RunOnWorker(std::move(hashCopies));
    args.set_id(std::move(accountId));
    args.set_security_token(std::move(securityToken));
    co_return co_await client.Request<protos::v1::GetConfigsResponse>("metagame.configurationHandler.getConfigs",
                                                                      std::move(args));
}

Engine::Task<std::optional<MetagameError>> MetagameConfigurationClient::GetConfigs(std::string accountId,
                                                                                   std::string securityToken) {
    const auto registered = configs;  // others may be added while this runs
    std::vector<std::string> names;
    for (auto& config : registered) names.push_back(config.name);
    Logger::GetLogger()->LogDebug("Requesting configs: {0}", Engine::Join(names, ", "));
    try {
        const auto reply = co_await Request(std::move(accountId), std::move(securityToken));
        if (!reply) co_return reply.error;

        // Replace a stored copy only if the new one can be read. Use only names that this game knows, because they
        // become file names.
        auto readAll = [registered, copies = copies, updated = std::move(reply->updated_configs())]() mutable {
            std::vector<std::function<void()>> loads;
            for (auto& config : registered) {
                // An entry with empty data counts as not sent, so the stored copy is used.
                const auto sent = std::find_if(updated.begin(), updated.end(), [&](auto& one) {
                    return one.name() == config.name && !one.data().empty();
                });
                const bool isNew = sent != updated.end();
                const auto json = isNew ? sent->data() : copies.Read(config.name);
                // Neither sent nor stored. The exception ends the whole call with an error before
                // a single loader has run.
                if (!json) throw std::runtime_error("The server sent no configuration " + config.name);
                loads.push_back(config.read(*json));
                if (isNew) copies.Write(config.name, *json);
            }
            return std::pair(std::move(loads), std::move(copies.unstored));
        };
        auto [loads, unstored] = co_await Engine::RunOnWorker(std::move(readAll));
        // Takes over the copies that the worker couldn't write. Without this, Read would fall back
        // to the older file, and the next request would carry its hash.
        copies.unstored = std::move(unstored);
        for (auto& config : reply->updated_configs()) {
            Logger::GetLogger()->LogDebug("Received new version for config: {0}, hash: {1}", config.name(),
                                          config.hash());
        }
        // An exception from a loader also ends in the handler below; the loaders before it have
        // run by then.
        for (auto& load : loads) load();
        co_return std::nullopt;
    } catch (const std::exception& error) {
        Logger::LogError(error, "The configurations can't be loaded");
        co_return MetagameError{"QV-CONF-500", error.what(), {}};
    }
}

}  // namespace Harrowen::Configuration
