#include "data/ContentConfiguration.h"

#include <algorithm>
#include <memory>
#include <mutex>
#include <stdexcept>
#include <vector>

#include "data/RemoteConfigCollection.h"
#include "engine/base/Files.h"
#include "engine/world/World.h"
#include "protocol/Message.h"

namespace Stratolance {

ContentConfiguration::ContentConfiguration() : folder(Engine::World::Current().Options().content / "configuration") {}

namespace {

std::string ReadText(const std::filesystem::path& file) {
    std::optional<std::string> text = Engine::ReadFile(file);
    if (!text) throw std::runtime_error("There is no " + file.string());
    return std::move(*text);
}

/// In tables whose rows have their key as "Id", too, also the one that lost it.
void NameRows(Engine::Json& json) {
    if (!json.is_structured()) return;
    bool areNamed = false;
    for (const auto& [key, row] : json.items()) {
        areNamed = areNamed || (row.is_object() && row.contains("Id") && row["Id"] == key);
    }
    for (auto& [key, row] : json.items()) {
        if (areNamed && row.is_object()) row["Id"] = key;
        NameRows(row);
    }
}

Engine::Json ReadDocument(const std::filesystem::path& file) {
    Engine::Json document = Engine::ParseJson(ReadText(file), file.string());
    NameRows(document);
    return document;
}

Engine::Json ReadMetagameDocument(const std::vector<std::filesystem::path>& files, const std::filesystem::path& ranks) {
    Engine::Json document = Engine::Json::object();
    document.get_ref<Engine::Json::object_t&>().reserve(100);  // growing would copy the sections
    for (auto& file : files) {
        Engine::Json part = ReadDocument(file);
        for (auto& [key, section] : part.items()) document[key] = std::move(section);
    }
    document["Ranks"] = ReadDocument(ranks);
    return document;
}

/// A game and its own server, and each room of a match server, ask for the same one: it is read again only after a file
/// has changed.
std::shared_ptr<const Engine::Json> MetagameDocument(const std::filesystem::path& folder) {
    std::vector<std::filesystem::path> files;
    for (auto& entry : std::filesystem::directory_iterator(folder / "metagame")) files.push_back(entry.path());
    std::sort(files.begin(), files.end());
    const std::filesystem::path ranks = folder / "rankdata.json";
    std::string state;
    const auto note = [&](const std::filesystem::path& file) {
        std::error_code missing;  // reading tells
        state += std::filesystem::absolute(file).string() + " " + std::to_string(file_size(file, missing)) + " " +
                 std::to_string(last_write_time(file, missing).time_since_epoch().count()) + "\n";
    };
    std::ranges::for_each(files, note);
    note(ranks);

    static std::mutex lock;
    static std::string knownState;
    static std::shared_ptr<const Engine::Json> known;
    std::lock_guard guard(lock);
    if (!known || knownState != state) {
        known = std::make_shared<const Engine::Json>(ReadMetagameDocument(files, ranks));
        knownState = state;
    }
    return known;
}

}  // namespace

Engine::Json ContentConfiguration::Metagame() const {
    return *MetagameDocument(folder);
}

protos::ClientConfig ContentConfiguration::ClientConfig(std::string_view profile) const {
    protos::ClientConfig config;
    std::vector<std::string> files{"client.json"};
    if (!profile.empty()) files.push_back("client-" + std::string(profile) + ".json");
    for (auto& file : files) {
        if (!Protocol::FromJson(Engine::JsonText(ReadDocument(folder / file)), config))
            throw std::runtime_error(file + " is no client configuration");
    }
    return config;
}

Engine::Json ContentConfiguration::Table(std::string_view name) const {
    return ReadDocument(folder / (std::string(name) + ".json"));
}

void ContentConfiguration::SetDefaults(RemoteConfigCollection& collection) const {
    SetDefaults(collection, *MetagameDocument(folder));
}

void ContentConfiguration::SetDefaults(RemoteConfigCollection& collection, const Engine::Json& metagame) const {
    for (auto& [key, section] : metagame.items()) {
        auto holder = collection.Find(key);
        if (!holder) throw std::runtime_error("There is no configuration section " + key);
        holder->SetDefault(section);
    }
    collection.Find("AircraftData")->SetDefault(Table("aircraftdata"));
}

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
