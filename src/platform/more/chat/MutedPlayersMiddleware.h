#pragma once

#include <set>

#include "platform/api/ChatOptions.h"
#include "platform/core/logging/PlatformLogger.h"

namespace Harrowen::Platform {

/// Blocks messages of muted players. The list is stored on the device, separately for each account and game.
class MutedPlayersMiddleware final : public IChatMiddleware {
public:
    MutedPlayersMiddleware(const PlatformLogger& logger, const std::string& gameId, const std::string& playerId);

    /// Replaces the list by that of another account.
    void SetAccount(const std::string& playerId);

    bool Process(ChatMessage& message) override;
    void Mute(const std::string& playerId);
    void Unmute(const std::string& playerId);
    bool IsMuted(const std::string& playerId) const { return mutedPlayerIds.contains(playerId); }
    const std::set<std::string>& MutedPlayers() const { return mutedPlayerIds; }

private:
    void LoadMutedPlayers();
    void SaveMutedPlayers() const;

    const PlatformLogger logger;
    const std::string gameId;
    std::string storageKey;
    std::set<std::string> mutedPlayerIds;
};

}  // namespace Harrowen::Platform
