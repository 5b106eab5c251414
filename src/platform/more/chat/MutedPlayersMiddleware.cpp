/*
 * Filters out chat messages from players whom the current account has muted. The set of muted ids
 * is kept in memory for Process and written to the preferences after each change. The storage key
 * contains the game and the account, so SetAccount must run when the account changes; it replaces
 * both the key and the set.
 */
#include "platform/more/chat/MutedPlayersMiddleware.h"

#include "engine/base/Preferences.h"
#include "engine/base/Text.h"
#include "engine/world/World.h"
#include "platform/more/chat/ChatMessage.h"

namespace Harrowen::Platform {

MutedPlayersMiddleware::MutedPlayersMiddleware(const PlatformLogger& logger, const std::string& gameId,
                                               const std::string& playerId)
    : logger(logger), gameId(gameId) {
    // Uses logger and gameId, so it has to run after their initialization.
    SetAccount(playerId);
}

void MutedPlayersMiddleware::SetAccount(const std::string& playerId) {
    storageKey = "chat_muted_players_" + gameId + "_" + playerId;
    // Cleared before loading, so that the previous account's entries are gone even if the stored
    // text can't be read.
    mutedPlayerIds.clear();
    LoadMutedPlayers();
}

void MutedPlayersMiddleware::LoadMutedPlayers() {
    try {
        // An account without stored data gets "[]", which leaves the set empty.
        Engine::ReadJson(Engine::World::Current().GetPreferences().GetString(storageKey, "[]"), mutedPlayerIds);
        logger.LogDebug("Loaded " + std::to_string(mutedPlayerIds.size()) + " muted players from storage");
    } catch (const Engine::JsonError& error) {
        logger.LogWarning(std::string("Failed to load muted players: ") + error.what());
    }
}

void MutedPlayersMiddleware::SaveMutedPlayers() const {
    Engine::Preferences& preferences = Engine::World::Current().GetPreferences();
    preferences.SetString(storageKey, Engine::ToJsonText(mutedPlayerIds));
    // A failed write is only logged. The set in memory stays in effect for this session.
    if (!preferences.Save()) logger.LogError("Failed to save muted players: the preferences can't be written");
}

void MutedPlayersMiddleware::Mute(const std::string& playerId) {
    // Muting a player again changes nothing, so it is neither logged nor saved.
    if (!mutedPlayerIds.insert(playerId).second) return;
    logger.LogInfo("Player " + playerId + " has been muted");
    SaveMutedPlayers();
}

// The extracted node keeps its string alive until the method ends. Erasing the entry by id would
// destroy the string that playerId may refer to.
void MutedPlayersMiddleware::Unmute(const std::string& playerId) {
    const auto removed = mutedPlayerIds.extract(playerId);  // playerId may be a reference to this entry
    if (removed.empty()) return;
    logger.LogInfo("Player " + removed.value() + " has been unmuted");
    SaveMutedPlayers();
}

// Returns true to let the message pass. On false, ProcessThroughMiddlewares stops and reports
// CustomFilter, so muted players are missing from live messages and from the history alike.
bool MutedPlayersMiddleware::Process(ChatMessage& message) {
    logger.LogDebug("Processing message from player '" + message.PlayerId + "' - Muted players: [" +
                    Engine::Join(mutedPlayerIds, ", ") + "]");
    if (!IsMuted(message.PlayerId)) {
        logger.LogDebug("Message from player '" + message.PlayerId + "' passed mute filter");
        return true;
    }
    logger.LogInfo("Message from muted player '" + message.PlayerId + "' was filtered out");
    return false;
}

}  // namespace Harrowen::Platform
