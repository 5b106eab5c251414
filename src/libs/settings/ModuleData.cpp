#include "libs/settings/ModuleData.h"

#include "engine/base/Files.h"
#include "engine/world/EntityLoader.h"

namespace Dravo {

namespace {

/// Tells the log of settings that nobody reads: most are misspelled.
class UnknownSettings final : public Engine::ReferenceResolver {
public:
    explicit UnknownSettings(std::string file) : file(std::move(file)) {}
    void Resolve(const Engine::Json&, void*, const Engine::ReferenceType&) override {}
    void Unknown(const std::string& name, const Engine::Json&) override {
        Engine::Log(Engine::LogLevel::Warning, file + " has a setting that is not known: " + name);
    }

private:
    const std::string file;
};

/// "settings/A.json:3" for text that is no JSON, else the setting that is wrong. The rest may quote a password.
std::string PlaceOf(const Engine::JsonError& error, const std::string& file) {
    const std::string text = error.what();
    if (text.starts_with(file)) return text.substr(0, text.find(": ", file.size()));
    return file + " at " + text.substr(0, text.find(": "));
}

}  // namespace

void Detail::ReadModuleData(std::string_view name, const ReadSettings& read) {
    std::string file = "settings/" + std::string(name);
    if (Engine::TemplateExists(file)) {
        Engine::JsonReader reader;
        read(Engine::ContentJson(file), reader);
    }

    std::filesystem::path own = Engine::World::Current().Options().data / (file + ".json");
    try {
        const auto text = Engine::ReadFile(own);
        if (!text) return;
        UnknownSettings unknown(own.string());
        Engine::JsonReader reader({}, &unknown);
        read(Engine::ParseJson(*text, own.string()), reader);
    } catch (const Engine::JsonError& error) {
        Engine::Log(Engine::LogLevel::Error, "Can't read " + PlaceOf(error, own.string()));
    } catch (const std::exception&) {
        Engine::Log(Engine::LogLevel::Error, own.string() + " can't be read");
    }
}

}  // namespace Dravo
