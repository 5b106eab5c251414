#pragma once

#include "core/ticks/TickSystem.h"
#include "metagame/requests/SharedAnswers.h"

namespace protos {
class Rewards;
}

namespace Stratolance {

/// Fetches the player's quests and claims their rewards. Fetches new quests automatically when the current ones have
/// expired.
class MetagameQuestsRequestor final : public MetagameRequestor, public ITickRunner {
public:
    explicit MetagameQuestsRequestor(const MetagameServices& services);

    /// Fetches the quests into the cache. Does nothing if a fetch is pending or has failed a moment ago.
    void Get(OnSuccess<> success = {}, OnFailure failure = {});
    /// Fetches the quests as soon as possible. Call it when the game has logged in again: it may have missed progress.
    void GetAnew() { isOutdated = true; }
    /// Gives the quest's reward to the player. Fails with "QV-400" if it isn't complete or was already claimed.
    void Claim(const std::string& questId, OnSuccess<> success = {}, OnFailure failure = {});
    /// Opens the quest chest. Fails with "QV-400" if it isn't full.
    void ClaimQuestChest(OnSuccess<protos::Rewards> success = {}, OnFailure failure = {});

    // Cheats for testing.

    void ResetQuest(OnSuccess<> success = {}, OnFailure failure = {});
    void SetQuestScore(const std::string& questId, int score, OnSuccess<> success = {}, OnFailure failure = {});

    void ExecuteOnTick() override;

private:
    void Change(const std::string& method, const Quenza::Body& argument, OnSuccess<> success, OnFailure failure);

    FetchPace pace;
    bool isOutdated = false;
    SharedAnswers<protos::Rewards> chests;
    Engine::Subscription progress;
};

}  // namespace Stratolance
