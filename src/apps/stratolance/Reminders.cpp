#include "apps/stratolance/Reminders.h"

#include "engine/base/Crypto.h"
#include "engine/device/DesktopNotifications.h"
#include "engine/device/SessionBus.h"
#include "engine/device/UserTimer.h"
#include "engine/world/ProgramFolders.h"

void PlanReminders(const std::filesystem::path& data, bool isUsual) {
    const std::string folder = std::filesystem::absolute(data).string();
    std::string name = "stratolance-reminders";
    std::vector<std::string> arguments{"--remind"};
    if (!isUsual) {
        name += "-" + Engine::Hex(Engine::Sha256(folder)).substr(0, 8);
        arguments.insert(arguments.end(), {"--data", folder});
    }
    Engine::UserTimer::Set(name, Engine::DesktopNotifications::TimesIn(data, Engine::DateTime::SystemNow()), arguments);
}

void ShowReminders(const Engine::WorldOptions& options, bool isUsual) {
    if (!Engine::ClaimFolder(options.data)) return;
    {
        Engine::World world(options);
        Engine::DesktopNotifications notifications(world, true);
        notifications.SetBusAddress(Engine::SessionBus::DefaultAddress());
        // Seconds. Kept short because the game can't start meanwhile.
        constexpr double Patience = 5;
        while (notifications.AreDue() && world.Time().RealSinceStart() < Patience) world.RunFrame();
    }
    if (Engine::DesktopNotifications::TimesIn(options.data, Engine::DateTime::SystemNow()).empty()) {
        PlanReminders(options.data, isUsual);
    }
}
