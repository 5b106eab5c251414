#pragma once

#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Time.h"

namespace Stratolance::Local {

/// The operator's list of banned players. The file has one line for each account or IP address:
///     8f14e45f 2027-01-31 chat insults
/// The line begins with an address, or with eight or more characters of an account's id. The next word is the date on
/// which the ban ends; without a date, the ban is permanent. Then follows "chat" if the player is only banned from the
/// chat. The rest is the reason, which the player is shown.
class ShutOut {
public:
    struct Ban {
        Engine::DateTime until;
        std::string reason;
    };

    /// True for a player ID or at least its first eight characters.
    static bool IsId(const std::string& who);

    /// With an empty path, nobody is banned. Throws if the file exists, but may not be read.
    explicit ShutOut(std::filesystem::path file);

    /// If the file has changed, reads it again and returns true. Call it regularly. While the file may not be read, the
    /// bans stay as they are.
    bool Refresh();
    /// Logs a warning for each id in the file that no player has. `isKnown` receives the beginning of an id.
    void WarnOfUnknownIds(const std::function<bool(const std::string& id)>& isKnown) const;
    /// Returns the ban of an account or address. Empty if it may log in.
    std::optional<Ban> BanOf(const std::string& who) const { return Find(who, false); }
    /// True if the account or address may never log in again.
    bool IsBannedForGood(const std::string& who) const;
    /// Returns the ban of an account or address that may play, but not chat.
    std::optional<Ban> ChatBanOf(const std::string& who) const { return Find(who, true); }
    /// True if the list has a ban of the account or address that ends after the given time. The ban may be over by now,
    /// and may only be one from the chat.
    bool HasBanAfter(const std::string& who, Engine::DateTime time) const;
    /// Throws a Refusal that tells the player about the ban, if the account or address is banned.
    void Check(const std::string& who) const;

    /// Address of the page where banned players can appeal.
    std::string helpUrl;

private:
    struct Entry {
        int line;
        std::string who;
        bool onlyChat = false;
        Ban ban;

        bool IsOf(const std::string& accountOrAddress) const;
    };

    std::optional<Ban> Find(const std::string& who, bool onlyChat) const;
    void Warn(int line, const std::string& mistake) const;

    const std::filesystem::path file;
    std::filesystem::file_time_type written{};
    bool isReadable = true;
    std::vector<Entry> entries;
};

}  // namespace Stratolance::Local
