#pragma once

#include <filesystem>
#include <string>
#include <string_view>

#include "engine/base/Json.h"
#include "protocol/account_match/client_config.pb.h"

namespace Stratolance {

class RemoteConfigCollection;

/// The configuration that comes with the game, in content/configuration: what the sections hold until a server sends
/// its own, and what a server of our own sends.
class ContentConfiguration {
public:
    /// In the current world's content.
    ContentConfiguration();

    /// The document "metagame": the members of all files in metagame/ together.
    Engine::Json Metagame() const;
    /// What a login brings. The profile "new-economy" switches the new economy on; the empty one doesn't.
    protos::ClientConfig ClientConfig(std::string_view profile = {}) const;
    /// A table that no server changes, such as "aircraftdata".
    Engine::Json Table(std::string_view name) const;

    void SetDefaults(RemoteConfigCollection& collection) const;
    /// For who has read that document already.
    void SetDefaults(RemoteConfigCollection& collection, const Engine::Json& metagame) const;

private:
    std::filesystem::path folder;
};

/// The current value of a section as JSON text for people; throws std::invalid_argument, which lists the sections, for
/// an unknown one.
std::string PrintSection(std::string_view key);

}  // namespace Stratolance
