#pragma once

#include "core/ticks/TickSystem.h"
#include "metagame/requests/SharedAnswers.h"

namespace protos {
class Rewards;
}

namespace Stratolance {

/// The player's quests. On its ticks it fetches new ones when the last of the old ones has run out.
class MetagameQuestsRequestor final : public MetagameRequestor, public ITickRunner {
public:
    explicit MetagameQuestsRequestor(const MetagameServices& services);

    /// Fills the cache anew. Nothing happens while another is on its way, or soon after one that failed.
    void Get(OnSuccess<> success = {}, OnFailure failure = {});
    /// Gives the player what the quest brings. Fails with "QV-400" for one that isn't complete, or that he has had.
    void Claim(const std::string& questId, OnSuccess<> success = {}, OnFailure failure = {});
    /// Fails with "QV-400" when it isn't full.
    void ClaimQuestChest(OnSuccess<protos::Rewards> success = {}, OnFailure failure = {});

    // For tests

    void ResetQuest(OnSuccess<> success = {}, OnFailure failure = {});
    void SetQuestScore(const std::string& questId, int score, OnSuccess<> success = {}, OnFailure failure = {});

    void ExecuteOnTick() override;

private:
    void Change(const std::string& method, const Quenza::Body& argument, OnSuccess<> success, OnFailure failure);

    FetchPace pace;
    SharedAnswers<protos::Rewards> chests;
    Engine::Subscription progress;
};

}  // namespace Stratolance
