#include "libs/settings/ModuleData.h"

#include "engine/base/Files.h"
#include "engine/world/EntityLoader.h"

namespace Dravo {

void Detail::ReadModuleData(std::string_view name, const std::function<void(const Engine::Json&)>& read) {
    std::string file = "settings/" + std::string(name);
    if (Engine::TemplateExists(file)) read(Engine::ContentJson(file));

    std::filesystem::path own = Engine::World::Current().Options().data / (file + ".json");
    try {
        if (auto text = Engine::ReadFile(own)) read(Engine::ParseJson(*text));
    } catch (const std::exception&) {  // whose text may quote a password
        Engine::Log(Engine::LogLevel::Error, own.string() + " can't be read");
    }
}

}  // namespace Dravo
