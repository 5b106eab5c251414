#include "data/Services.h"

#include "engine/world/World.h"

namespace Stratolance::Services {

Engine::DateTime UtcNow() {
    return Engine::World::Current().Time().UtcNow();
}

std::string GetLocalizedString(std::string_view key, std::initializer_list<Engine::FormatValue>) {
    return std::string(key);
}
std::string GetLocalizedStringWithPreprocessing(std::string_view key, Dravo::LocalizationPreprocess,
                                                std::initializer_list<Engine::FormatValue>) {
    return std::string(key);
}

}  // namespace Stratolance::Services
