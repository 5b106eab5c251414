#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <mutex>
#include <string>
#include <vector>

#include "standins/limits/ServerLimits.h"

namespace Stratolance {

/// Tracks how much of its allowances each account and address has used, so that no client can use up the server's
/// resources. Thread-safe. Engine::Turns separately limits how long the server works for one client.
class Budget {
public:
    /// Selects an allowance, such as "&ServerLimits::reports".
    using Kind = Allowance ServerLimits::*;

    /// The clock returns seconds. It may stand still but must never go back.
    Budget(const ServerLimits& limits, std::function<int64_t()> clock) : limits(limits), clock(std::move(clock)) {}

    const ServerLimits& Limits() const { return limits; }
    /// Returns true and uses up the amount if that much is left for this account or address. Otherwise uses up nothing.
    bool Allows(Kind kind, const std::string& who, double amount = 1);
    /// Returns true if at least one more is allowed. Doesn't use it up.
    bool IsLeft(Kind kind, const std::string& who);
    /// Uses up the wanted amount, or as much of it as is left, and returns how much that was.
    double Share(Kind kind, const std::string& who, double wanted);
    /// Gives back an amount that was used up.
    void Return(Kind kind, const std::string& who, double amount);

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

/// Warns the operator that a limit keeps players from something. `option` is the one with which they can raise it. Logs
/// only one warning per hour and option.
void WarnOfLimit(Budget& budget, const std::string& option, size_t limit, const std::string& consequence);

/// Uses a budget for a request that may still fail. When destroyed, gives back everything that was used up, unless Keep
/// was called.
class Spending {
public:
    explicit Spending(Budget& budget) : budget(budget) {}
    ~Spending();
    Spending(const Spending&) = delete;
    Spending& operator=(const Spending&) = delete;

    // Like the functions of Budget
    bool Allows(Budget::Kind kind, const std::string& who, double amount = 1);
    double Share(Budget::Kind kind, const std::string& who, double wanted);
    void Keep() { spent.clear(); }

private:
    struct Spent {
        Budget::Kind kind;
        std::string who;
        double amount;
    };

    Budget& budget;
    std::vector<Spent> spent;
};

}  // namespace Stratolance
