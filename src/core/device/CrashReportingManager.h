#pragma once

#include <string_view>

namespace Stratolance {

/// Leaves a report of every crash in the player's data folder, under "crashes".
class CrashReportingManager {
public:
    /// A failure is only logged: the game goes on without reports.
    static void Initialize();
    /// The player whom the coming reports concern.
    static void SetPlayerId(std::string_view id);
};

}  // namespace Stratolance
