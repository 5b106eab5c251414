#pragma once

#include <string_view>

namespace Stratolance {

/// Writes a report of every crash to the folder "crashes" in the player's data folder.
class CrashReportingManager {
public:
    /// If this fails, the error is logged and the game runs without crash reports.
    static void Initialize();
    /// Sets the player id that later reports contain.
    static void SetPlayerId(std::string_view id);
};

}  // namespace Stratolance
