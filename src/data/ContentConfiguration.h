#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Json.h"
#include "protocol/Message.h"
#include "protocol/account_match/client_config.pb.h"

namespace Stratolance {

class RemoteConfigCollection;

/// The configuration that matches need, copied at one point in time. Any thread can read it.
struct ConfigurationSnapshot {
    std::shared_ptr<const Engine::Json> metagame;
    std::map<std::string, Engine::Json, std::less<>> tables;
};

/// The configuration files that are part of the game, in content/configuration. Metagame servers, also the built-in
/// one, send them to the games. Match servers use them, and the game itself during the flight lesson, before it has
/// connected to a server. People edit these files, so every mistake in them throws a std::runtime_error with the file
/// and, if known, the line.
class ContentConfiguration {
public:
    /// Reads the files in the content folder of the current world.
    ContentConfiguration();

    std::shared_ptr<const ConfigurationSnapshot> TakeSnapshot() const;
    /// Makes the current world read the snapshot instead of the files, so that edits to the files don't affect a
    /// running match.
    static void UseSnapshot(std::shared_ptr<const ConfigurationSnapshot> snapshot);

    /// Returns the document "metagame", merged from all .json files in the folder metagame.
    Engine::Json Metagame() const;
    /// Returns the configuration that a server sends with the login. The profile "new-economy" enables the new economy;
    /// an empty profile doesn't.
    protos::ClientConfig ClientConfig(std::string_view profile = {}) const;
    /// Returns a table that no server replaces, such as "aircraftdata".
    Engine::Json Table(std::string_view name) const;
    /// Fills a record or a list from a table. Throws an error if the table has unknown members.
    template <class T>
        requires(!std::derived_from<T, Protocol::Message>)
    void ReadTable(std::string_view name, T& into) const {
        ReadTable(name, &into, Engine::TypeOf<T>());
    }
    /// Fills a message from a table.
    void ReadTable(std::string_view name, Protocol::Message& into) const;
    /// Returns an error about a part of a table, with its file and line. The table "metagame" stands for all files in
    /// that folder. Finds the part by its names: texts or names of members that stand in the same object or list.
    std::runtime_error MistakeIn(std::string_view table, const std::vector<std::string>& names,
                                 const std::string& problem) const;
    /// Returns a hash of the table's content that doesn't depend on its formatting. Used to check that client and
    /// server have the same table.
    std::string HashOf(std::string_view name) const;

    /// Sets the files' contents as the defaults of all sections.
    void SetDefaults(RemoteConfigCollection& collection) const;
    /// Use this overload if you already have the document from Metagame().
    void SetDefaults(RemoteConfigCollection& collection, const Engine::Json& metagame) const;

private:
    void ReadTable(std::string_view name, void* into, const Engine::ValueType& type) const;
    void SetDefault(RemoteConfigCollection& collection, const std::string& key, const Engine::Json& section) const;
    std::filesystem::path FileOf(std::string_view table) const;

    std::filesystem::path folder;
};

/// Returns the current value of a section as formatted JSON. Throws std::invalid_argument with a list of all sections
/// if the key is unknown.
std::string PrintSection(std::string_view key);

}  // namespace Stratolance
