#pragma once

#include <functional>
#include <string>

namespace Dravo::Toolbox {

/// Writes to the engine's log after passing each text through a replaceable function. No program uses this class yet;
/// the game logs through libs/logging.
class Logger {
public:
    using Modifier = std::function<std::string(const std::string&)>;

    static void SetLogModifier(Modifier value);
    /// Writes texts unchanged from now on.
    static void ResetModifier() { SetLogModifier(nullptr); }

    static void Log(const std::string& data);
    static void LogWarning(const std::string& data);
    static void LogError(const std::string& data);
};

}  // namespace Dravo::Toolbox
