#pragma once

#include <string_view>

#include "data/MetagameConfigs.h"
#include "data/RemoteConfigCollection.h"

namespace Stratolance {

/// Loads the configuration from the server's document "metagame" and from tables that are part of the game.
class RemoteConfigLoader {
public:
    /// Names of the configuration documents on the server.
    static constexpr const char* MetagameConfigField = "metagame";
    static constexpr const char* DailyLoginRewardsConfigField = "dailyLoginRewards";

    explicit RemoteConfigLoader(RemoteConfigCollection& collection) : collection(collection) {}

    /// Loads all sections. Subscribers of a section are called before the next section is loaded.
    void LoadMetagameConfigs(MetagameConfigs document);
    /// Loads the configuration that a match server receives with the description of a match. Throws Engine::JsonError
    /// and changes nothing if the document can't be read.
    void OverrideConfigs(std::string_view json, const protos::ClientConfig& clientConfig);

    /// Replaces the document's aircraft with the game's own table.
    static void LoadStaticConfigs(MetagameConfigs& document);
    /// Replaces the document's ranks with the game's own table. Only the match server does this.
    static void LoadOverridableStaticConfigs(MetagameConfigs& document);

private:
    RemoteConfigCollection& collection;
};

}  // namespace Stratolance
