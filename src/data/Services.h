#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

#include "engine/base/Format.h"
#include "engine/base/Time.h"
#include "libs/localization/LocalizationPreprocess.h"

/// Functions of other modules that the configuration's rules need.
namespace Stratolance::Services {

/// Returns the time of the application clock.
Engine::DateTime UtcNow();

/// Returns the text in the player's language, or the key if there is no such text.
std::string GetLocalizedString(std::string_view key, std::initializer_list<Engine::FormatValue> arguments = {});
/// Like GetLocalizedString, but changes the letter case as requested.
std::string GetLocalizedStringWithPreprocessing(std::string_view key, Dravo::LocalizationPreprocess preprocess,
                                                std::initializer_list<Engine::FormatValue> arguments = {});

}  // namespace Stratolance::Services
