/*
 * Reads the JSON files of the configuration folder and turns them into JSON tables, messages and
 * the defaults of a RemoteConfigCollection. Table and SetDefaults prefer the snapshot that
 * UseSnapshot set for the current world, while ReadTable, ClientConfig and Metagame go to the
 * files. Metagame files are merged into one cached document. When content is refused, the code
 * searches the source file for the part at fault, so that the exception can name the file and
 * line.
 */
#include "data/ContentConfiguration.h"

#include <algorithm>
#include <functional>
#include <memory>
#include <mutex>
#include <stdexcept>
#include <vector>

#include "data/KnownNames.h"
#include "data/NumberCheck.h"
#include "data/RemoteConfigCollection.h"
#include "data/items/ConsumablesData.h"
#include "data/items/EnhancementData.h"
#include "data/items/Rarity.h"
#include "data/match/CountermeasureData.h"
#include "data/match/GamemodesUtils.h"
#include "engine/base/Crypto.h"
#include "engine/base/Files.h"
#include "engine/base/JsonFiles.h"
#include "engine/world/World.h"
#include "protocol/Message.h"

namespace Stratolance {

namespace {

// Null as long as the world has no snapshot; the tables then come from the files.
const Engine::WorldLocal<std::shared_ptr<const ConfigurationSnapshot>> snapshotOfWorld;

/// Tables that are part of a snapshot.
constexpr const char* MatchTables[] = {"aircraftdata", "rankdata"};

std::string ReadText(const std::filesystem::path& file) {
    std::optional<std::string> text = Engine::ReadFile(file);
    if (!text) throw std::runtime_error("There is no " + file.string());
    return std::move(*text);
}

/// Sets the missing "Id" of table rows to their key, if other rows of the same table have an "Id" that equals the key.
void NameRows(Engine::Json& json) {
    if (!json.is_structured()) return;
    // One row whose "Id" equals its key is enough to treat the whole table as named: with {"a":
    // {"Id": "a"}, "b": {}}, the row b gets the "Id" "b". Nested tables are judged on their own.
    bool areNamed = false;
    for (const auto& [key, row] : json.items()) {
        areNamed = areNamed || (row.is_object() && row.contains("Id") && row["Id"] == key);
    }
    for (auto& [key, row] : json.items()) {
        if (areNamed && row.is_object()) row["Id"] = key;
        NameRows(row);
    }
}

/// A parsed file and its text, which is needed to find the line of a mistake.
struct Document {
    explicit Document(std::filesystem::path path)
        : file(std::move(path)), text(ReadText(file)), json(Engine::ParseJson(text, file.string())) {}

    std::runtime_error MistakeIn(const Engine::Json* part, const std::string& problem) const {
        // part must point into this document's json, because its line is looked up there. If no
        // line is found, the message names just the file.
        const int line = Engine::LineOf(part, json, text);
        return std::runtime_error(file.string() + (line > 0 ? ":" + std::to_string(line) : "") + ": " + problem);
    }

    // The order of these members matters: text is read from file, and json is parsed from text.
    std::filesystem::path file;
    std::string text;
    Engine::Json json;
};

Engine::Json ReadDocument(const std::filesystem::path& file) {
    Engine::Json document = Engine::ParseJson(ReadText(file), file.string());
    NameRows(document);
    return document;
}

Engine::Json ReadMetagameDocument(const std::vector<std::filesystem::path>& files, const std::filesystem::path& ranks) {
    Engine::Json document = Engine::Json::object();
    document.get_ref<Engine::Json::object_t&>().reserve(100);  // otherwise, growing would copy the sections
    for (auto& file : files) {
        Engine::Json part = ReadDocument(file);
        // If two files have a section with the same name, the later file replaces it.
        for (auto& [key, section] : part.items()) document[key] = std::move(section);
    }
    document["Ranks"] = ReadDocument(ranks);
    return document;
}

/// Returns the merged document. The game and its built-in server need the same one, so it is cached until a file
/// changes.
std::shared_ptr<const Engine::Json> MetagameDocument(const std::filesystem::path& folder) {
    // The folder is listed on each call, so that added and removed files change the state as well.
    const std::vector<std::filesystem::path> files = Engine::JsonFilesIn(folder / "metagame");
    const std::filesystem::path ranks = folder / "rankdata.json";
    // Path, size and time of the last change of each file. It is noted before the files are read:
    // if one changes in the meantime, the next call sees a different state and reads again.
    std::string state;
    const auto note = [&](const std::filesystem::path& file) {
        std::error_code missing;  // ignored here, since reading the file reports the error
        state += std::filesystem::absolute(file).string() + " " + std::to_string(file_size(file, missing)) + " " +
                 std::to_string(last_write_time(file, missing).time_since_epoch().count()) + "\n";
    };
    std::ranges::for_each(files, note);
    note(ranks);

    static std::mutex lock;
    static std::string knownState;
    static std::shared_ptr<const Engine::Json> known;
    // Held while reading, so that a second thread waits for the document instead of parsing the
    // same files.
    std::lock_guard guard(lock);
    if (!known || knownState != state) {
        // If reading throws, known and knownState both keep their old values and the next call
        // tries again. Callers that still hold the previous document keep it alive through their
        // own pointer.
        known = std::make_shared<const Engine::Json>(ReadMetagameDocument(files, ranks));
        knownState = state;
    }
    return known;
}

/// Returns the part with the last of the names. See ContentConfiguration::MistakeIn.
const Engine::Json* FindPart(const Engine::Json& json, const std::vector<std::string>& names) {
    if (!json.is_structured()) return nullptr;
    const Engine::Json* found = nullptr;
    // All names must occur in the same object or array, each as a key or as a text value. The
    // names "boost" and "epic" match {"id": "boost", "rarity": "epic"} and return its "rarity"
    // member. found is reset for each name, so that it ends at the last one.
    const bool hasAll = std::ranges::all_of(names, [&](const std::string& name) {
        found = nullptr;
        for (const auto& [key, member] : json.items()) {
            if (key == name || (member.is_string() && member.get_ref<const std::string&>() == name)) found = &member;
        }
        return found != nullptr;
    });
    if (hasAll) return found;
    // The names are not all here, so search the members depth first.
    for (const auto& [key, member] : json.items()) {
        if (const Engine::Json* part = FindPart(member, names)) return part;
    }
    return nullptr;
}

/// Throws if the game can't use one of the items, because no code knows its type.
void CheckItems(const ContentConfiguration& files, const std::string& table, const protos::ClientConfig& config) {
    for (const protos::ConsumableInfo& item : config.consumables().consumables()) {
        const auto require = [&](const std::string& name, const KnownNames& known) {
            // An empty name means that the item doesn't set this field, which is allowed.
            if (name.empty() || std::ranges::find(known, name) != known.end()) return;
            throw files.MistakeIn(table, {item.id(), name}, item.id() + ": " + UnknownName(name, known));
        };
        // The temporary config exists just to translate the type's text. None stands for an
        // unknown type as well as for an empty one, hence the second condition below.
        const ConsumableType type = ConsumableConfig{.type = item.type()}.ConsumableType();
        if (type == ConsumableType::None && !item.type().empty()) {
            throw files.MistakeIn(table, {item.id(), item.type()}, item.id() + " has the unknown type " + item.type());
        }
        // The list that an archetype has to be in depends on the item's type; for other types it
        // isn't checked.
        if (type == ConsumableType::Countermeasure) require(item.archetype(), CountermeasureType::All());
        if (type == ConsumableType::Enhancement) require(item.archetype(), EnhancementType::All());
        require(item.rarity(), Rarity::All());
    }
}

/// Encodes members named "metadata" as Base64, as messages expect it. The files contain them as plain JSON.
void EncodeMetadata(Engine::Json& json) {
    if (!json.is_structured()) return;
    for (auto& [name, member] : json.items()) {
        if (name == "metadata") {
            // The whole value is replaced and not searched further, so a "metadata" inside it
            // stays plain JSON within the encoded text.
            member = Engine::Base64(Engine::JsonText(member));
        } else {
            EncodeMetadata(member);
        }
    }
}

// Takes a copy, because encoding changes the document, while the caller still needs the original
// to find lines.
bool FillMessage(Engine::Json json, Protocol::Message& into) {
    EncodeMetadata(json);
    return Protocol::FromJson(Engine::JsonText(json), into);
}

/// Finds the part of a document that causes an error: the smallest one that is rejected even without the rest of the
/// document. Adds its name to the path.
const Engine::Json& FindRefused(const Engine::Json& part, const std::function<bool(Engine::Json alone)>& accepts,
                                std::string& path) {
    if (!part.is_structured()) return part;
    for (const auto& [key, member] : part.items()) {
        // Puts a value back into an otherwise empty container of the same kind and passes it on to
        // accepts. On deeper levels accepts is the acceptsMember of the level above, so the value
        // gets wrapped again up to the root and is tested as a complete document.
        const auto acceptsMember = [&, name = key](Engine::Json alone) {
            Engine::Json around(part.type());
            part.is_array() ? around.push_back(std::move(alone)) : void(around[name] = std::move(alone));
            return accepts(std::move(around));
        };
        if (acceptsMember(member)) continue;
        path += (path.empty() ? "" : ".") + key;
        // Tries an empty value of the same type in the member's place. If even that is refused,
        // the name or the type is wrong and the member itself is the answer. Otherwise the mistake
        // is in its content, so the search goes deeper.
        const bool isKnown = acceptsMember(Engine::Json(member.type()));
        return isKnown ? FindRefused(member, acceptsMember, path) : member;
    }
    // Each member is accepted alone, so only this part as a whole can be named.
    return part;
}

}  // namespace

ContentConfiguration::ContentConfiguration() : folder(Engine::World::Current().Options().content / "configuration") {}

std::filesystem::path ContentConfiguration::FileOf(std::string_view table) const {
    return folder / (std::string(table) + ".json");
}

std::shared_ptr<const ConfigurationSnapshot> ContentConfiguration::TakeSnapshot() const {
    auto snapshot = std::make_shared<ConfigurationSnapshot>();
    snapshot->metagame = MetagameDocument(folder);
    // Just these tables are copied; the metagame document is shared with the cache.
    for (const char* name : MatchTables) snapshot->tables[name] = Table(name);
    return snapshot;
}

// Applies to the current world. A null pointer makes it read the files again.
void ContentConfiguration::UseSnapshot(std::shared_ptr<const ConfigurationSnapshot> snapshot) {
    *snapshotOfWorld = std::move(snapshot);
}

Engine::Json ContentConfiguration::Metagame() const {
    // Returns a copy, so callers can change it without touching the cache.
    return *MetagameDocument(folder);
}

protos::ClientConfig ContentConfiguration::ClientConfig(std::string_view profile) const {
    protos::ClientConfig config;
    // The profile "test" reads client.json and then client-test.json into the same message. The
    // checks run after each table, so that a mistake is reported for the table that was read last.
    std::vector<std::string> tables{"client"};
    if (!profile.empty()) tables.push_back("client-" + std::string(profile));
    for (const std::string& table : tables) {
        ReadTable(table, config);
        for (const auto& mode : config.gamemodes().modes()) {
            const KnownNames known = GamemodesUtils::Keys();
            if (std::ranges::find(known, mode.key()) != known.end()) continue;
            throw MistakeIn(table, {mode.key()}, UnknownName(mode.key(), known));
        }
        CheckItems(*this, table, config);
    }
    return config;
}

Engine::Json ContentConfiguration::Table(std::string_view name) const {
    if (const auto& snapshot = *snapshotOfWorld) {
        // Tables that the snapshot doesn't contain still come from their files.
        if (const auto table = snapshot->tables.find(name); table != snapshot->tables.end()) return table->second;
    }
    return ReadDocument(FileOf(name));
}

std::runtime_error ContentConfiguration::MistakeIn(std::string_view table, const std::vector<std::string>& names,
                                                   const std::string& problem) const {
    const bool isFolder = table == "metagame";
    for (const auto& file : isFolder ? Engine::JsonFilesIn(folder / table) : std::vector{FileOf(table)}) {
        const Document document(file);
        // The first file that contains all names wins. Without a match, the error below names just
        // the folder or file.
        if (const Engine::Json* part = FindPart(document.json, names)) return document.MistakeIn(part, problem);
    }
    return std::runtime_error((isFolder ? folder / table : FileOf(table)).string() + ": " + problem);
}

std::string ContentConfiguration::HashOf(std::string_view name) const {
    // Hashes the parsed table written out again, so spaces and line breaks in the file make no
    // difference. Ids added by NameRows are part of the hash.
    return Engine::Hex(Engine::Sha1(Engine::JsonText(Table(name))));
}

void ContentConfiguration::ReadTable(std::string_view name, void* into, const Engine::ValueType& type) const {
    Document document(FileOf(name));
    try {
        CheckNumbers(document.json);
        // Reads document.json itself and no copy, since error.part has to point into it for the
        // line to be found.
        Engine::JsonReader({.strict = true}).Read(document.json, into, type);
    } catch (const Engine::JsonError& error) {
        throw document.MistakeIn(error.part, error.what());
    }
}

void ContentConfiguration::ReadTable(std::string_view name, Protocol::Message& into) const {
    const Document document(FileOf(name));
    try {
        CheckNumbers(document.json);
    } catch (const Engine::JsonError& error) {
        throw document.MistakeIn(error.part, error.what());
    }
    if (FillMessage(document.json, into)) return;
    // FillMessage only tells whether it succeeded, so the search tries parts of the document one
    // by one. They go into a scratch message to keep the trials out of the caller's.
    const std::unique_ptr<Protocol::Message> scratch(into.New());
    std::string path;
    const Engine::Json& refused =
        FindRefused(document.json, [&](Engine::Json alone) { return FillMessage(std::move(alone), *scratch); }, path);
    throw document.MistakeIn(&refused, path + " can't be understood");
}

void ContentConfiguration::SetDefaults(RemoteConfigCollection& collection) const {
    const auto& snapshot = *snapshotOfWorld;
    SetDefaults(collection, snapshot ? *snapshot->metagame : *MetagameDocument(folder));
}

void ContentConfiguration::SetDefaults(RemoteConfigCollection& collection, const Engine::Json& metagame) const {
    for (auto& [key, section] : metagame.items()) SetDefault(collection, key, section);
    // Aircraft data has a file of its own and is not part of the metagame document.
    SetDefault(collection, "AircraftData", Table("aircraftdata"));
}

void ContentConfiguration::SetDefault(RemoteConfigCollection& collection, const std::string& key,
                                      const Engine::Json& section) const {
    RemoteConfigurableData<>* holder = collection.Find(key);
    std::string problem = "There is no configuration section " + key;
    try {
        CheckNumbers(section);
        // The usual way ends here. Everything below only looks for the source of a failure.
        if (holder) return holder->SetDefault(section);
    } catch (const Engine::JsonError& error) {
        problem = error.what();
    }
    // The merged document doesn't say which file the section came from, so search for it.
    const char* table = key == "Ranks" ? "rankdata" : key == "AircraftData" ? "aircraftdata" : nullptr;
    for (const auto& file : table ? std::vector{FileOf(table)} : Engine::JsonFilesIn(folder / "metagame")) {
        const Document document(file);
        const Engine::Json* found = &document.json;
        // The tables for "Ranks" and "AircraftData" are a whole file, whereas other sections are a
        // member of one of the metagame files.
        if (!table) {
            const auto member = document.json.find(key);
            if (member == document.json.end()) continue;
            found = &*member;
        }
        if (!holder) throw document.MistakeIn(found, problem);
        try {
            // Repeats the reading on the file's own JSON: the first error pointed into the merged
            // document, which has no lines. If this file's section is fine, the loop goes on, as
            // another file may contain the same section.
            CheckNumbers(*found);
            holder->ReadRecord(*found, {.strict = true});
        } catch (const Engine::JsonError& error) {
            throw document.MistakeIn(error.part, error.what());
        }
    }
    // Reached if no file has the section or if reading it from the files succeeds, for example
    // because the section was passed in by the caller.
    throw std::runtime_error(problem);
}

// Returns the section as indented text, after filling a new collection with the defaults and the
// client configuration without a profile. An unknown key throws an exception that lists the
// existing ones.
std::string PrintSection(std::string_view key) {
    RemoteConfigCollection collection;
    ContentConfiguration content;
    content.SetDefaults(collection);
    collection.SetupAuthenticationConfigs(content.ClientConfig());
    if (auto section = collection.Find(key)) return Engine::IndentedJsonText(section->ToJson());
    std::string message = "There is no configuration section " + std::string(key) + ". There are:";
    for (auto section : collection.RemoteConfigurables()) message += "\n  " + section->ConfigMetadata().key;
    throw std::invalid_argument(message);
}

}  // namespace Stratolance
