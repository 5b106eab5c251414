#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Time.h"

namespace Stratolance::Local {

/// The operator's list of banned players. The file has one line for each account or network address:
///     8f14e45f 2027-01-31 chat insults
/// The line begins with an address, or with eight or more characters of an account's id. Then follow the end of the
/// ban, which is permanent without a date, and "chat" if the player may do everything but chat. The rest is the reason
/// that the player reads.
class ShutOut {
public:
    struct Ban {
        Engine::DateTime until;
        std::string reason;
    };

    /// With an empty path, nobody is banned.
    explicit ShutOut(std::filesystem::path file) : file(std::move(file)) { Refresh(); }

    /// Reads the file again if it has changed, and returns true then. Call it regularly.
    bool Refresh();
    /// Returns the ban of an account or address. Empty if it may log in.
    std::optional<Ban> BanOf(const std::string& who) const { return Find(who, false); }
    /// Returns the ban of an account or address that may play, but not chat.
    std::optional<Ban> ChatBanOf(const std::string& who) const { return Find(who, true); }
    /// Throws a Refusal that tells the player about the ban, if the account or address is banned.
    void Check(const std::string& who) const;

    /// Address of the page where banned players can object.
    std::string helpUrl;

private:
    struct Entry {
        std::string who;
        bool onlyChat = false;
        Ban ban;
    };

    std::optional<Ban> Find(const std::string& who, bool onlyChat) const;

    const std::filesystem::path file;
    std::filesystem::file_time_type written{};
    std::vector<Entry> entries;
};

}  // namespace Stratolance::Local
