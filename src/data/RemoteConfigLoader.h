#pragma once

#include <string_view>

#include "data/MetagameConfigs.h"
#include "data/RemoteConfigCollection.h"

namespace Stratolance {

/// Fills the collection from the server's document "metagame" and from the tables that come with the game.
class RemoteConfigLoader {
public:
    /// Names of configurations on the server.
    static constexpr const char* MetagameConfigField = "metagame";
    static constexpr const char* DailyLoginRewardsConfigField = "dailyLoginRewards";

    explicit RemoteConfigLoader(RemoteConfigCollection& collection) : collection(collection) {}

    /// Each section's subscribers run before the next section loads.
    void LoadMetagameConfigs(MetagameConfigs document);
    /// What the match server does with the configuration in its match description. Throws Engine::JsonError for a
    /// document that can't be read, and then nothing has changed.
    void OverrideConfigs(std::string_view json, const protos::ClientConfig& clientConfig);

    /// The game's own aircraft count, not the server's.
    static void LoadStaticConfigs(MetagameConfigs& document);
    /// On the match server its own ranks do too.
    static void LoadOverridableStaticConfigs(MetagameConfigs& document);

private:
    RemoteConfigCollection& collection;
};

}  // namespace Stratolance
