#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <mutex>
#include <string>

#include "standins/limits/ServerLimits.h"

namespace Stratolance {

/// Counts what each account and address has had of its allowances, so that one can't take what is for all. How long the
/// server works for somebody is counted by Engine::Turns. Any thread may ask.
class Budget {
public:
    /// Which allowance: "&ServerLimits::reports".
    using Kind = Allowance ServerLimits::*;

    /// The clock tells seconds, and may stand still but never goes back.
    Budget(const ServerLimits& limits, std::function<int64_t()> clock) : limits(limits), clock(std::move(clock)) {}

    const ServerLimits& Limits() const { return limits; }
    /// Whether he may have that much more now. If so, he has had it.
    bool Allows(Kind kind, const std::string& who, double amount = 1);
    /// Whether he may have one more, which he hasn't had then.
    bool IsLeft(Kind kind, const std::string& who);
    /// Gives him as much of it as is left for him.
    double Share(Kind kind, const std::string& who, double wanted);

private:
    struct Account {
        double left = 0;
        int64_t since = 0;
    };

    double& LeftFor(Kind kind, const std::string& who);

    const ServerLimits limits;
    const std::function<int64_t()> clock;
    std::mutex lock;
    std::map<std::pair<const Allowance*, std::string>, Account> accounts;
};

}  // namespace Stratolance
