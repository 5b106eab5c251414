#include "apps/stratolance/Reminders.h"

#include <cerrno>
#include <chrono>
#include <cstdlib>
#include <optional>
#include <system_error>
#include <thread>

#include <unistd.h>

#include "engine/base/Crypto.h"
#include "engine/base/Text.h"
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

namespace {

enum class End { Closed, Clicked, GameStarted };

/// Shows what is due and waits until the desktop shows no reminder any more, because some desktops remove messages
/// whose program has ended. Claims the folder only for a moment at a time, so that the game can start meanwhile.
End ShowUntilClosed(const Engine::WorldOptions& options) {
    std::optional<Engine::FolderClaim> claim(options.data);
    if (!claim->Succeeded()) return End::GameStarted;
    Engine::World world(options);
    Engine::DesktopNotifications notifications(world, true);
    notifications.SetBusAddress(Engine::SessionBus::DefaultAddress());
    bool isClicked = false;
    const Engine::Subscription clicks = notifications.Clicked.Subscribe([&](const auto&) { isClicked = true; });
    // Seconds. After a login, some desktops show no messages before they have fully started.
    constexpr double LongestTry = 60, LongestStay = 24 * 3600;
    while (!isClicked) {
        world.RunFrame();
        const double time = world.Time().RealSinceStart();
        const bool mustStay =
            notifications.AreShown() ? time < LongestStay : notifications.AreDue() && time < LongestTry;
        if (!isClicked && !mustStay) return End::Closed;
        claim.reset();
        // While nothing is shown, each try downloads the pictures again.
        std::this_thread::sleep_for(std::chrono::milliseconds(notifications.AreShown() ? 200 : 1000));
        claim.emplace(options.data);
        if (!claim->Succeeded()) return End::GameStarted;
    }
    return End::Clicked;
}

/// Replaces this process by the game. The folder is empty for the usual one.
[[noreturn]] void StartGame(const std::string& program, std::string folder) {
    std::vector<const char*> words{program.c_str()};
    // If systemd has started the reminders before the desktop, such as after a night with the computer off, this
    // process doesn't know the display. By now, systemd does.
    if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY")) {
        // Without KillMode, the player's browser would end with the game that has started it.
        words = {"systemd-run", "--user", "--collect", "--quiet", "--property=KillMode=process", "--", program.c_str()};
        folder = Engine::Replace(folder, "$", "$$");  // systemd would take it for a variable
    }
    if (!folder.empty()) words.insert(words.end(), {"--data", folder.c_str()});
    words.push_back(nullptr);
    ::execvp(words[0], const_cast<char**>(words.data()));
    throw std::system_error(errno, std::generic_category(), words[0]);
}

}  // namespace

void ShowReminders(const Engine::WorldOptions& options, bool isUsual) {
    const std::string program = std::filesystem::read_symlink("/proc/self/exe").string();
    const End end = ShowUntilClosed(options);
    if (end == End::GameStarted) return;
    if (Engine::DesktopNotifications::TimesIn(options.data, Engine::DateTime::SystemNow()).empty()) {
        PlanReminders(options.data, isUsual);
    }
    if (end == End::Closed) return;
    StartGame(program, isUsual ? "" : std::filesystem::absolute(options.data).string());
}
