#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>

#include "engine/base/Time.h"

namespace Stratolance::Local {

/// Whom the operator doesn't let in. His file has a line for each account, or for an address from which nobody may
/// come:
///     8f14e45f 2027-01-31    some remark
/// The first eight letters of an account's id are enough, and without a day it is for good.
class ShutOut {
public:
    /// An empty path lets in everybody.
    explicit ShutOut(std::filesystem::path file) : file(std::move(file)) { Refresh(); }

    /// From time to time: true when the file has changed, and is read anew.
    bool Refresh();
    /// Until when an account or address may not come in; none for those who may.
    std::optional<Engine::DateTime> Until(const std::string& who) const;
    /// Throws the Refusal from which he learns it.
    void Check(const std::string& who) const;

private:
    const std::filesystem::path file;
    std::filesystem::file_time_type written{};
    std::map<std::string, Engine::DateTime> entries;
};

}  // namespace Stratolance::Local
