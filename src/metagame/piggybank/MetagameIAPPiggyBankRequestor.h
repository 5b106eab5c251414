#pragma once

#include "core/ticks/TickSystem.h"
#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

struct Reward;

/// The piggy bank. On its ticks it fetches the next one when this one has expired.
class MetagameIAPPiggyBankRequestor final : public MetagameRequestor, public ITickRunner {
public:
    explicit MetagameIAPPiggyBankRequestor(const MetagameServices& services);

    /// Nothing happens while another is on its way, or soon after one that failed.
    void Get(OnSuccess<> success = {}, OnFailure failure = {});
    void ResetBankDueToExpiration();
    /// Of a level that costs nothing.
    void ClaimFreeBank(OnSuccess<Reward> success = {}, OnFailure failure = {});

    // For tests

    void AddPoints(int points, OnSuccess<> success = {}, OnFailure failure = {});
    void ChangeLevel(int level, OnSuccess<> success = {}, OnFailure failure = {});

    void ExecuteOnTick() override;

private:
    void Change(const std::string& route, const Quenza::Body& argument, OnSuccess<> success, OnFailure failure);

    FetchPace pace;
    /// By the frame clock, in seconds.
    double nextLook = 0;
};

}  // namespace Stratolance
