/*
 * Starts the writing of crash reports and labels them with the player's id.
 */
#include "core/device/CrashReportingManager.h"

#include "engine/device/CrashReports.h"
#include "engine/world/World.h"

namespace Stratolance {

void CrashReportingManager::Initialize() {
    std::filesystem::path folder = Engine::World::Current().Options().data / "crashes";
    try {
        Engine::WriteCrashReports(folder);
        Engine::Log(Engine::LogLevel::Info, "Reports of crashes go to " + folder.string());
    } catch (...) {
        Engine::LogCurrentException("so there will be no reports of crashes");
    }
}

void CrashReportingManager::SetPlayerId(std::string_view id) {
    Engine::SetCrashReportUser(id);
}

}  // namespace Stratolance
