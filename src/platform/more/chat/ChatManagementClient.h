#pragma once

#include "platform/api/ChatOptions.h"
#include "platform/core/identification/PlatformIdentification.h"
#include "platform/core/networking/PlatformNetworking.h"
#include "platform/more/chat/ChatRequests.h"

namespace Harrowen::Platform {

/// Says who may chat, and where, with the rights of a service account. Every failure is a ChatException. A cancelled
/// token ends the wait, not the request.
class ChatManagementClient {
public:
    ChatManagementClient(ChatManagementOptions options, const PlatformNetworking& networking,
                         const PlatformIdentification& identification, const PlatformLogger& logger);

    using Token = Engine::CancelToken;
    /// Gives the player a password for the chat.
    Engine::Task<Result<>> Register(const std::string& playerId, const std::string& password, Token token = {}) const;
    /// What the expiry counts from, the service decides.
    Engine::Task<Result<>> Authorize(const std::string& playerId, const std::vector<std::string>& roomIds,
                                     int expiresAt, Token token = {}) const;
    Engine::Task<Result<>> Unauthorize(const std::string& playerId, const std::vector<std::string>& roomIds,
                                       Token token = {}) const;

private:
    struct Call {
        std::string operation, playerId;
        /// Of the service's route.
        std::string action;
        Engine::Json body;
        /// What the log says after success, after the player's id.
        std::string success;
        std::optional<size_t> rooms;
    };
    Engine::Task<Result<>> Send(Call call, Token token) const;
    static Engine::Task<Result<>> Receive(PlatformLogger logger, Call call, std::string url,
                                          Engine::Task<PlatformResponse> sent, Token token);

    const ChatManagementOptions options;
    const PlatformNetworking& networking;
    const PlatformLogger logger;
    const std::string gameId;
};

}  // namespace Harrowen::Platform
