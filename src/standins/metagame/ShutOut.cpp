/*
 * Reads the operator's ban list, a text file with one ban per line, and answers whether an account
 * or address is banned. Refresh parses the file again when its modification time changes, and the
 * other methods search the entries in the order of the file. Bans end by comparison with the
 * current time, so entries that have run out can stay in the file.
 */
#include "standins/metagame/ShutOut.h"

#include <algorithm>

#include <arpa/inet.h>
#include <unistd.h>

#include "data/Services.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "standins/metagame/Refusal.h"

namespace Stratolance::Local {
namespace {

/// End of permanent bans. The game shows no countdown for a date that is so far away.
const Engine::DateTime ForGood = Engine::DateTime::FromUnixSeconds(4'102'444'800);  // 2100

// Accepts only complete IPv4 addresses. The parsed value isn't needed.
bool IsAddress(const std::string& who) {
    in_addr ignored;
    return ::inet_pton(AF_INET, who.c_str(), &ignored) == 1;
}

/// True for a date with a mistake, such as 2027-31-01. Reasons don't begin like that.
bool LooksLikeDay(const std::string& word) {
    // The cast is needed because isdigit is undefined for negative values, which the bytes of
    // non-English letters can have.
    return std::isdigit(uint8_t(word[0])) && word.find_first_of("-./") != std::string::npos;
}

}  // namespace

// The beginning of an ID is enough, but a shorter one could match several players. Addresses don't
// pass, because they contain dots.
bool ShutOut::IsId(const std::string& who) {
    constexpr size_t Shortest = 8;
    return who.size() >= Shortest && who.find_first_not_of("0123456789abcdefABCDEF-") == std::string::npos;
}

ShutOut::ShutOut(std::filesystem::path path) : file(std::move(path)) {
    Refresh();
    if (!isReadable) throw std::runtime_error("The server may not read " + file.string());
}

bool ShutOut::Refresh() {
    if (file.empty()) return false;
    std::error_code problem;
    const auto now = std::filesystem::last_write_time(file, problem);
    // A missing file is not an error: it counts as an empty list, so deleting the file lifts all
    // bans.
    const bool isMissing = problem == std::errc::no_such_file_or_directory;
    // Remembering the previous state makes the error below appear once, when the file becomes
    // unreadable, and not at each call. The old entries stay in force meanwhile.
    const bool wasReadable = std::exchange(isReadable, isMissing || (!problem && ::access(file.c_str(), R_OK) == 0));
    if (!isReadable) {
        if (wasReadable) Engine::Log(Engine::LogLevel::Error, "The server may not read " + file.string());
        return false;
    }
    // The new time is stored even before the file is read. A missing file has the default time, so
    // its disappearance counts as a change too.
    if (std::exchange(written, isMissing ? std::filesystem::file_time_type() : now) == written) return false;
    // Some editors begin a file with an invisible mark.
    const std::string text = Engine::Replace(Engine::ReadFile(file).value_or(""), "\uFEFF", "");
    entries.clear();
    int number = 0;
    for (const std::string& line : Engine::Split(text, "\n")) {
        ++number;
        std::vector<std::string> words = Engine::Split(Engine::Trim(Engine::Replace(line, "\t", " ")), " ", false);
        if (words.empty() || words[0].starts_with('#')) continue;
        if (!IsId(words[0]) && !IsAddress(words[0])) {
            Warn(number, "\"" + words[0] +
                             "\" is neither an address such as 192.168.1.7 nor the first eight letters of a player ID");
            continue;
        }
        // The line "1A2B3C4D 2027-01-31 chat rude words" becomes a chat ban of 1a2b3c4d until that
        // day, with the reason "rude words". Date, "chat" and reason may each be left out, but
        // have to come in this order, since each step removes the word that it has recognised.
        Entry entry{.line = number, .who = Engine::ToLower(words[0])};
        words.erase(words.begin());
        const auto day = words.empty() ? std::nullopt : Engine::DateTime::Parse(words[0]);
        if (!day && !words.empty() && LooksLikeDay(words[0])) {
            Warn(number,
                 "\"" + words[0] + "\" is not a date like 2027-01-31. Until it is corrected, the ban is permanent");
            // Removed so that the mistaken date doesn't hide the word "chat" or end up in the
            // reason.
            words.erase(words.begin());
        }
        if (day) words.erase(words.begin());
        entry.onlyChat = !words.empty() && Engine::ToLower(words[0]) == "chat";
        if (entry.onlyChat) words.erase(words.begin());
        entry.ban = {day.value_or(ForGood), Engine::Join(words, " ")};
        entries.push_back(std::move(entry));
    }
    return true;
}

void ShutOut::Warn(int line, const std::string& mistake) const {
    Engine::Log(Engine::LogLevel::Warning, file.string() + ":" + std::to_string(line) + ": " + mistake);
}

void ShutOut::WarnOfUnknownIds(const std::function<bool(const std::string& id)>& isKnown) const {
    for (const Entry& entry : entries) {
        // Addresses belong to no account, so they are skipped. The entry may hold just the
        // beginning of an ID, which isKnown has to accept.
        if (!IsAddress(entry.who) && !isKnown(entry.who)) Warn(entry.line, "No player has the ID " + entry.who);
    }
}

bool ShutOut::Entry::IsOf(const std::string& accountOrAddress) const {
    return IsAddress(who) ? accountOrAddress == who : accountOrAddress.starts_with(who);
}

std::optional<ShutOut::Ban> ShutOut::Find(const std::string& who, bool onlyChat) const {
    for (const Entry& entry : entries) {
        // An entry that has run out doesn't hide a later one that is still valid. Chat bans and
        // full bans are found only by a search for their own kind.
        if (entry.IsOf(who) && entry.onlyChat == onlyChat && entry.ban.until > Services::UtcNow()) return entry.ban;
    }
    return std::nullopt;
}

bool ShutOut::IsBannedForGood(const std::string& who) const {
    const auto ban = BanOf(who);
    // A date in the file that lies beyond ForGood counts as permanent too.
    return ban && ban->until >= ForGood;
}

bool ShutOut::HasBanAfter(const std::string& who, Engine::DateTime time) const {
    // Unlike Find, this considers chat bans and full bans alike.
    return std::ranges::any_of(entries, [&](const Entry& entry) { return entry.IsOf(who) && entry.ban.until > time; });
}

void ShutOut::Check(const std::string& who) const {
    const auto ban = BanOf(who);
    if (!ban) return;
    throw Refusal(Codes::Forbidden, "Banned by the server's operator",
                  {{"bannedUntilDate", ban->until.ToString("o")}, {"banReason", ban->reason}, {"helpURL", helpUrl}});
}

}  // namespace Stratolance::Local
