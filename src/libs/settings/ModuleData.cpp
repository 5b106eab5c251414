#include "libs/settings/ModuleData.h"

#include <map>
#include <mutex>

#include "engine/base/Files.h"
#include "engine/world/EntityLoader.h"
#include "libs/settings/SettingsMistake.h"

namespace Dravo {

namespace {

/// Logs settings that the module doesn't know. Most of them are misspelled.
class UnknownSettings final : public Engine::ReferenceResolver {
public:
    explicit UnknownSettings(std::string file) : file(std::move(file)) {}
    void Resolve(const Engine::Json&, void*, const Engine::ReferenceType&) override {}
    void Unknown(const std::string& name, const Engine::Json&) override {
        Engine::Log(Engine::LogLevel::Warning, file + " has a setting that is not known: " + name);
        if (first.empty()) first = file + " (" + name + ")";
    }

    /// File and name of the first unknown setting.
    std::string first;

private:
    const std::string file;
};

/// Returns only the place of the error: "settings/A.json:3" for invalid JSON, otherwise "settings/A.json (setting)".
/// The rest of the message may quote a password.
std::string PlaceOf(const Engine::JsonError& error, const std::string& file) {
    const std::string text = error.what();
    if (text.starts_with(file)) return text.substr(0, text.find(": ", file.size()));
    return file + " (" + text.substr(0, text.find(": ")) + ")";
}

/// Places of mistakes by module name. The mutex is needed because settings can be loaded on any thread.
const Engine::WorldLocal<std::map<std::string, std::string, std::less<>>> mistakes;
std::mutex mistakesLock;

/// Reads the file in the data folder. Returns where its first mistake is, or an empty text.
std::string ReadOwnSettings(const std::filesystem::path& own, const Detail::ReadSettings& read) {
    try {
        const auto text = Engine::ReadFile(own);
        if (!text) return {};
        UnknownSettings unknown(own.string());
        Engine::JsonReader reader({}, &unknown);
        read(Engine::ParseJson(*text, own.string()), reader);
        return unknown.first;
    } catch (const Engine::JsonError& error) {
        const std::string place = PlaceOf(error, own.string());
        Engine::Log(Engine::LogLevel::Error, "There is a mistake in " + place);
        return place;
    } catch (const std::exception&) {
        Engine::Log(Engine::LogLevel::Error, own.string() + " can't be read");
        return own.string();
    }
}

}  // namespace

std::string MistakeInSettings(std::string_view name) {
    std::lock_guard guard(mistakesLock);
    const auto found = mistakes->find(name);
    return found == mistakes->end() ? std::string() : found->second;
}

void Detail::ReadModuleData(std::string_view name, const ReadSettings& read) {
    const std::string file = "settings/" + std::string(name);
    const Engine::WorldOptions& folders = Engine::World::Current().Options();
    if (Engine::TemplateExists(file)) {
        UnknownSettings unknown((folders.content / (file + ".json")).string());
        Engine::JsonReader reader({}, &unknown);
        try {
            read(Engine::ContentJson(file), reader);
        } catch (const Engine::JsonError& error) {
            const std::filesystem::path place = folders.content / PlaceOf(error, file + ".json");
            throw Engine::JsonError("There is a mistake in " + place.string());
        }
    }
    const std::string mistake = ReadOwnSettings(folders.data / (file + ".json"), read);
    if (mistake.empty()) return;
    std::lock_guard guard(mistakesLock);
    (*mistakes)[std::string(name)] = mistake;
}

}  // namespace Dravo
