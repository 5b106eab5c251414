#pragma once

#include <set>

#include "platform/api/ChatOptions.h"
#include "platform/core/logging/PlatformLogger.h"

namespace Harrowen::Platform {

/// Drops what muted players say. Each account of each game has a list of its own on the device.
class MutedPlayersMiddleware final : public IChatMiddleware {
public:
    MutedPlayersMiddleware(const PlatformLogger& logger, const std::string& gameId, const std::string& playerId);

    bool Process(ChatMessage& message) override;
    void Mute(const std::string& playerId);
    void Unmute(const std::string& playerId);
    bool IsMuted(const std::string& playerId) const { return mutedPlayerIds.contains(playerId); }
    const std::set<std::string>& MutedPlayers() const { return mutedPlayerIds; }

private:
    void LoadMutedPlayers();
    void SaveMutedPlayers() const;

    const PlatformLogger logger;
    const std::string storageKey;
    std::set<std::string> mutedPlayerIds;
};

}  // namespace Harrowen::Platform
