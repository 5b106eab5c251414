#pragma once

#include <string>

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct ChatConfig {
    bool enabled = false;
    std::string serverHost;
    int serverPort = 0;
    std::string historyServerHost, prefix;
    bool useSSL = false;
    int rankIndexToUnlockChat = 0, maxNumberOfCharacters = 0;

    void Describe(Engine::Fields& fields) {
        fields("Enabled", enabled)("ServerHost", serverHost)("ServerPort", serverPort);
        fields("HistoryServerHost", historyServerHost)("Prefix", prefix)("UseSSL", useSSL);
        fields("RankIndexToUnlockChat", rankIndexToUnlockChat)("MaxNumberOfCharacters", maxNumberOfCharacters);
    }
};

/// Configuration of the chat server and of who can write messages.
class ChatData : public RemoteConfigurableData<ChatConfig> {
public:
    bool Enabled() const { return RemoteConfig().enabled; }
    // The message broker.
    const std::string& ServerHost() const { return RemoteConfig().serverHost; }
    int ServerPort() const { return RemoteConfig().serverPort; }
    bool UseSSL() const { return RemoteConfig().useSSL; }
    /// Server that stores earlier messages.
    const std::string& HistoryServerHost() const { return RemoteConfig().historyServerHost; }
    /// Prefix of all room names and of the player's name on the chat server.
    const std::string& Prefix() const { return RemoteConfig().prefix; }
    /// Index of the lowest rank whose players can write messages.
    int RankIndexToUnlockChat() const { return RemoteConfig().rankIndexToUnlockChat; }
    int MaxNumberOfCharacters() const { return RemoteConfig().maxNumberOfCharacters; }
};

}  // namespace Stratolance
