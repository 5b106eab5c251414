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

/// Where the game's chat is and who may write in it.
class ChatData : public RemoteConfigurableData<ChatConfig> {
public:
    bool Enabled() const { return RemoteConfig().enabled; }
    // The broker
    const std::string& ServerHost() const { return RemoteConfig().serverHost; }
    int ServerPort() const { return RemoteConfig().serverPort; }
    bool UseSSL() const { return RemoteConfig().useSSL; }
    /// The service that knows earlier messages.
    const std::string& HistoryServerHost() const { return RemoteConfig().historyServerHost; }
    /// Of all topics and of the client's id.
    const std::string& Prefix() const { return RemoteConfig().prefix; }
    /// From which players may write.
    int RankIndexToUnlockChat() const { return RemoteConfig().rankIndexToUnlockChat; }
    int MaxNumberOfCharacters() const { return RemoteConfig().maxNumberOfCharacters; }
};

}  // namespace Stratolance
