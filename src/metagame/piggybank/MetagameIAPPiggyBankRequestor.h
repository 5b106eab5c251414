#pragma once

#include "core/ticks/TickSystem.h"
#include "metagame/requests/MetagameRequestor.h"

namespace Stratolance {

struct Reward;

/// Fetches the piggy bank, and opens it if that is free. When the bank has expired, fetches the next one automatically.
class MetagameIAPPiggyBankRequestor final : public MetagameRequestor, public ITickRunner {
public:
    explicit MetagameIAPPiggyBankRequestor(const MetagameServices& services);

    /// Fetches the bank into the cache. Does nothing if a fetch is pending or has failed a moment ago.
    void Get(OnSuccess<> success = {}, OnFailure failure = {});
    /// Requests a new bank in place of the expired one. Call it after the player has seen the expired bank for the last
    /// time.
    void ResetBankDueToExpiration();
    /// Opens a bank whose level is free of charge, and gives its currency to the player.
    void ClaimFreeBank(OnSuccess<Reward> success = {}, OnFailure failure = {});

    // Cheats for testing.

    void AddPoints(int points, OnSuccess<> success = {}, OnFailure failure = {});
    void ChangeLevel(int level, OnSuccess<> success = {}, OnFailure failure = {});

    void ExecuteOnTick() override;

private:
    void Change(const std::string& route, const Quenza::Body& argument, OnSuccess<> success, OnFailure failure);

    FetchPace pace;
    /// Time of the next automatic fetch, in seconds of the frame clock.
    double nextLook = 0;
};

}  // namespace Stratolance
