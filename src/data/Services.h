#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

#include "engine/base/Format.h"
#include "engine/base/Time.h"
#include "libs/localization/LocalizationPreprocess.h"

/// What the configuration's rules ask of the rest of the program.
namespace Stratolance::Services {

/// The application clock.
Engine::DateTime UtcNow();

/// The text of a key in the player's language; the key itself when there is none.
std::string GetLocalizedString(std::string_view key, std::initializer_list<Engine::FormatValue> arguments = {});
/// A key without a text stays as it is.
std::string GetLocalizedStringWithPreprocessing(std::string_view key, Dravo::LocalizationPreprocess preprocess,
                                                std::initializer_list<Engine::FormatValue> arguments = {});

}  // namespace Stratolance::Services
