/*
 * Keeps a balance per allowance and user that refills continuously, like a bucket with a steady
 * inflow. Nothing runs in the background: LeftFor works out the refill whenever a balance is
 * looked up, and the public methods then compare or change it under one lock. Spending notes what
 * it took, so that its destructor can return it.
 */
#include "standins/limits/Budget.h"

#include <algorithm>

#include "engine/base/Log.h"

namespace Stratolance {

// The caller must hold the lock and go on holding it while it uses the reference, since another
// call may change or erase the entry.
double& Budget::LeftFor(Kind kind, const std::string& who) {
    constexpr size_t MostRemembered = 10'000;
    const int64_t now = clock();
    const auto refill = [now](const Allowance& allowance, Account& account) {
        // With 1800 an hour, 4 seconds bring back 2. Fractions are kept, so frequent calls lose
        // nothing.
        const double passed = double(now - std::exchange(account.since, now)) / 3600;
        account.left = std::min(allowance.atOnce, account.left + passed * allowance.anHour);
    };
    if (accounts.size() > MostRemembered) {
        for (auto& [key, account] : accounts) refill(*key.first, account);
        // A full account equals a new one, so forgetting it changes no result.
        std::erase_if(accounts, [](auto& entry) { return entry.second.left >= entry.first.first->atOnce; });
    }
    const Allowance& allowance = limits.*kind;
    Account& account = accounts.try_emplace({&allowance, who}, Account{allowance.atOnce, now}).first->second;
    refill(allowance, account);
    return account.left;
}

bool Budget::Allows(Kind kind, const std::string& who, double amount) {
    std::lock_guard guard(lock);
    double& left = LeftFor(kind, who);
    if (left < amount) return false;
    left -= amount;
    return true;
}

bool Budget::IsLeft(Kind kind, const std::string& who) {
    std::lock_guard guard(lock);
    return LeftFor(kind, who) >= 1;
}

double Budget::Share(Kind kind, const std::string& who, double wanted) {
    std::lock_guard guard(lock);
    double& left = LeftFor(kind, who);
    const double given = std::clamp(wanted, 0.0, std::max(left, 0.0));
    left -= given;
    return given;
}

void Budget::Return(Kind kind, const std::string& who, double amount) {
    std::lock_guard guard(lock);
    // May exceed atOnce until the next LeftFor cuts it back.
    LeftFor(kind, who) += amount;
}

void WarnOfLimit(Budget& budget, const std::string& option, size_t limit, const std::string& consequence) {
    if (!budget.Allows(&ServerLimits::warnings, option)) return;
    Engine::Log(Engine::LogLevel::Warning, consequence + ". To allow more, start the server with a higher " + option +
                                               " (now " + std::to_string(limit) + ")");
}

Spending::~Spending() {
    for (const Spent& one : spent) budget.Return(one.kind, one.who, one.amount);
}

bool Spending::Allows(Budget::Kind kind, const std::string& who, double amount) {
    if (!budget.Allows(kind, who, amount)) return false;
    spent.push_back({kind, who, amount});
    return true;
}

double Spending::Share(Budget::Kind kind, const std::string& who, double wanted) {
    const double given = budget.Share(kind, who, wanted);
    spent.push_back({kind, who, given});
    return given;
}

}  // namespace Stratolance
