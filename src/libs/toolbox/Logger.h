#pragma once

#include <functional>
#include <string>

namespace Dravo::Toolbox {

/// No program uses this yet: the game writes through libs/logging. Writes to the engine's log what a replaceable
/// function makes of each text.
class Logger {
public:
    using Modifier = std::function<std::string(const std::string&)>;

    static void SetLogModifier(Modifier value);
    /// From now on texts are written as they are.
    static void ResetModifier() { SetLogModifier(nullptr); }

    static void Log(const std::string& data);
    static void LogWarning(const std::string& data);
    static void LogError(const std::string& data);
};

}  // namespace Dravo::Toolbox
