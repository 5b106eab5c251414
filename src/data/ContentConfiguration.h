#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/Json.h"
#include "protocol/Message.h"
#include "protocol/account_match/client_config.pb.h"

namespace Stratolance {

class RemoteConfigCollection;

/// The files that matches need, as they were at one time. Any thread may read them.
struct ConfigurationSnapshot {
    std::shared_ptr<const Engine::Json> metagame;
    std::map<std::string, Engine::Json, std::less<>> tables;
};

/// The configuration that comes with the game, in content/configuration: what the sections hold until a server sends
/// its own, and what a server of our own sends. People edit these files, so every mistake in them throws a
/// std::runtime_error that names the file and, if it is known, the line.
class ContentConfiguration {
public:
    /// In the current world's content.
    ContentConfiguration();

    std::shared_ptr<const ConfigurationSnapshot> TakeSnapshot() const;
    /// The current world reads the snapshot instead of the files, which somebody may be editing.
    static void UseSnapshot(std::shared_ptr<const ConfigurationSnapshot> snapshot);

    /// The document "metagame": the members of all .json files in metagame/ together.
    Engine::Json Metagame() const;
    /// What a login brings. The profile "new-economy" switches the new economy on; the empty one doesn't.
    protos::ClientConfig ClientConfig(std::string_view profile = {}) const;
    /// A table that no server changes, such as "aircraftdata".
    Engine::Json Table(std::string_view name) const;
    /// Fills a record or list from a table. Members that it doesn't know are mistakes, too.
    template <class T>
    requires(!std::derived_from<T, Protocol::Message>) void ReadTable(std::string_view name, T& into) const {
        ReadTable(name, &into, Engine::TypeOf<T>());
    }
    /// The same for messages.
    void ReadTable(std::string_view name, Protocol::Message& into) const;
    /// Tells whether two machines have the same table, however it is written.
    std::string HashOf(std::string_view name) const;

    void SetDefaults(RemoteConfigCollection& collection) const;
    /// For who has read that document already.
    void SetDefaults(RemoteConfigCollection& collection, const Engine::Json& metagame) const;

private:
    void ReadTable(std::string_view name, void* into, const Engine::ValueType& type) const;
    void SetDefault(RemoteConfigCollection& collection, const std::string& key, const Engine::Json& section) const;
    std::filesystem::path FileOf(std::string_view table) const;

    std::filesystem::path folder;
};

/// The current value of a section as JSON text for people; throws std::invalid_argument, which lists the sections, for
/// an unknown one.
std::string PrintSection(std::string_view key);

}  // namespace Stratolance
