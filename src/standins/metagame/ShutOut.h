#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Time.h"

namespace Stratolance::Local {

/// Whom the operator doesn't let in, or not into the chat. His file has a line for each account, or for an address from
/// which nobody may come:
///     8f14e45f 2027-01-31 chat insults
/// The first eight letters of an account's id are enough, without a day it is for good, and without "chat" from
/// everything. The rest is the reason that he reads.
class ShutOut {
public:
    struct Ban {
        Engine::DateTime until;
        std::string reason;
    };

    /// An empty path lets in everybody.
    explicit ShutOut(std::filesystem::path file) : file(std::move(file)) { Refresh(); }

    /// From time to time: true when the file has changed, and is read anew.
    bool Refresh();
    /// Of an account or address that may not come in; none for those who may.
    std::optional<Ban> BanOf(const std::string& who) const { return Find(who, false); }
    /// Of one that may do everything but talk.
    std::optional<Ban> ChatBanOf(const std::string& who) const { return Find(who, true); }
    /// Throws the Refusal from which he learns it.
    void Check(const std::string& who) const;

    /// Where he can object.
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
