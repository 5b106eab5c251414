#include "engine/device/UserTimer.h"

#include <cstdlib>
#include <filesystem>
#include <system_error>

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"

namespace Engine {
namespace {

/// Path of the running program. Read at the start, because the system reports the file as deleted once the program has
/// been rebuilt.
const std::filesystem::path program = [] {
    std::error_code unknown;
    return std::filesystem::read_symlink("/proc/self/exe", unknown);
}();

/// Returns the folder for the user's own systemd units. Empty if the user's home folder is unknown.
std::filesystem::path UnitFolder() {
    const char* configuration = std::getenv("XDG_CONFIG_HOME");
    const char* home = std::getenv("HOME");
    if (configuration && *configuration) return std::filesystem::path(configuration) / "systemd/user";
    return home && *home ? std::filesystem::path(home) / ".config/systemd/user" : std::filesystem::path();
}

/// Quotes any text as a single word of a systemd command line.
std::string Quoted(std::string word) {
    for (const auto& [sign, escaped] : {std::pair("\\", "\\\\"), std::pair("\"", "\\\""), std::pair("%", "%%"),
                                        std::pair("$", "$$"), std::pair("\n", "\\n")}) {
        word = Replace(word, sign, escaped);
    }
    return "\"" + word + "\"";
}

/// Runs systemctl. Returns true if it succeeded.
bool Control(const std::vector<std::string>& arguments) {
    std::vector<std::string> words{"systemctl", "--user", "--quiet"};
    words.insert(words.end(), arguments.begin(), arguments.end());
    std::vector<char*> pointers;
    for (std::string& word : words) pointers.push_back(word.data());
    pointers.push_back(nullptr);
    posix_spawn_file_actions_t silence;
    posix_spawn_file_actions_init(&silence);
    for (int output : {1, 2}) posix_spawn_file_actions_addopen(&silence, output, "/dev/null", O_WRONLY, 0);
    pid_t child = 0;
    const int problem = posix_spawnp(&child, words[0].c_str(), &silence, nullptr, pointers.data(), environ);
    posix_spawn_file_actions_destroy(&silence);
    int status = 0;
    return problem == 0 && ::waitpid(child, &status, 0) == child && WIFEXITED(status) && WEXITSTATUS(status) == 0;
}

}  // namespace

void UserTimer::Set(const std::string& name, const std::vector<DateTime>& times,
                    const std::vector<std::string>& arguments) {
    const std::filesystem::path folder = UnitFolder();
    if (folder.empty()) return;
    const std::filesystem::path timer = folder / (name + ".timer"), service = folder / (name + ".service");
    const std::string unit = timer.filename().string();
    std::error_code ignored;
    const bool isThere = std::filesystem::exists(timer, ignored);
    if (!isThere && times.empty()) return;
    // Stops if systemd isn't available for the user, or if the player has disabled the timer.
    if (!Control({isThere ? "is-enabled" : "show-environment", isThere ? unit : "--no-pager"})) return;
    if (times.empty()) {
        Control({"disable", "--now", unit});
        for (const auto& file : {timer, service}) std::filesystem::remove(file, ignored);
        return;
    }
    std::string plan = "[Unit]\nDescription=Reminders of a game\n\n[Timer]\nPersistent=true\n";
    for (const DateTime time : times) plan += "OnCalendar=" + time.ToString("yyyy-MM-dd HH:mm:ss") + " UTC\n";
    plan += "\n[Install]\nWantedBy=timers.target\n";
    std::string command = Quoted(program.string());
    for (const std::string& argument : arguments) command += " " + Quoted(argument);
    try {
        std::filesystem::create_directories(folder);
        // Without KillMode, systemd would also end what the program has started, such as the player's browser.
        ReplaceFile(service, "[Unit]\nDescription=Reminders of a game\n\n[Service]\nKillMode=process\nExecStart=" +
                                 command + "\n");
        ReplaceFile(timer, plan);
    } catch (const std::system_error& error) {
        return Log(LogLevel::Warning, std::string("Can't set the timer for reminders: ") + error.what());
    }
    Control({"enable", unit});
    Control({"restart", unit});
}

}  // namespace Engine
