#include "standins/metagame/ShutOut.h"

#include "data/Services.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "standins/metagame/Refusal.h"

namespace Stratolance::Local {
namespace {

constexpr size_t ShortestId = 8;

/// Players read how long it lasts, so what is for good ends some day.
const Engine::DateTime ForGood = Engine::DateTime::FromUnixSeconds(4'102'444'800);  // 2100

}  // namespace

bool ShutOut::Refresh() {
    std::error_code none;
    const auto now = file.empty() ? written : std::filesystem::last_write_time(file, none);
    if (std::exchange(written, none ? std::filesystem::file_time_type() : now) == written) return false;
    entries.clear();
    for (const std::string& line : Engine::Split(Engine::ReadFile(file).value_or(""), "\n")) {
        const std::vector<std::string> words = Engine::Split(Engine::Trim(line), " ", false);
        if (words.empty() || words[0].starts_with('#')) continue;
        if (words[0].size() < ShortestId && words[0].find('.') == std::string::npos) {
            Engine::Log(Engine::LogLevel::Warning,
                        file.string() + ": \"" + words[0] + "\" is too short for an account");
            continue;
        }
        entries[words[0]] = words.size() > 1 ? Engine::DateTime::Parse(words[1]).value_or(ForGood) : ForGood;
    }
    return true;
}

std::optional<Engine::DateTime> ShutOut::Until(const std::string& who) const {
    for (auto& [entry, until] : entries) {
        const bool isAddress = entry.find('.') != std::string::npos;
        const bool isHe = isAddress ? who == entry : who.starts_with(entry);
        if (isHe && until > Services::UtcNow()) return until;
    }
    return std::nullopt;
}

void ShutOut::Check(const std::string& who) const {
    if (const auto until = Until(who)) {
        throw Refusal(Codes::Forbidden, "Shut out by whoever runs the server",
                      {{"bannedUntilDate", until->ToString("o")}});
    }
}

}  // namespace Stratolance::Local
