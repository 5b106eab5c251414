/*
 * Forwards requests for the time and for localized text to the application clock and
 * LocalizationManager, so that callers depend only on this small interface.
 */
#include "data/Services.h"

#include "libs/clock/AppDateTime.h"
#include "libs/localization/LocalizationManager.h"

namespace Stratolance::Services {

Engine::DateTime UtcNow() {
    return AppDateTime::UtcNow();
}

std::string GetLocalizedString(std::string_view key, std::initializer_list<Engine::FormatValue> arguments) {
    return GetLocalizedStringWithPreprocessing(key, LocalizationPreprocess::None, arguments);
}
std::string GetLocalizedStringWithPreprocessing(std::string_view key, LocalizationPreprocess preprocess,
                                                std::initializer_list<Engine::FormatValue> arguments) {
    // The span refers to the caller's list without copying it, which lasts for this call.
    return LocalizationManager::GetString(key, preprocess, std::span(arguments.begin(), arguments.size()));
}

}  // namespace Stratolance::Services
