#pragma once

#include "platform/api/ChatOptions.h"
#include "platform/core/identification/PlatformIdentification.h"
#include "platform/core/networking/PlatformNetworking.h"
#include "platform/more/chat/ChatRequests.h"

namespace Harrowen::Platform {

/// Manages which players may use the chat and its rooms, with the rights of a service account. All failures are
/// ChatExceptions. Cancelling a token ends the wait, but not the request.
class ChatManagementClient {
public:
    ChatManagementClient(ChatManagementOptions options, const PlatformNetworking& networking,
                         const PlatformIdentification& identification, const PlatformLogger& logger);

    using Token = Engine::CancelToken;
    /// Registers the player with a password for the chat.
    Engine::Task<Result<>> Register(const std::string& playerId, const std::string& password, Token token = {}) const;
    /// expiresAt is passed to the service unchanged, which defines its meaning.
    Engine::Task<Result<>> Authorize(const std::string& playerId, const std::vector<std::string>& roomIds,
                                     int expiresAt, Token token = {}) const;
    Engine::Task<Result<>> Unauthorize(const std::string& playerId, const std::vector<std::string>& roomIds,
                                       Token token = {}) const;

private:
    struct Call {
        std::string operation, playerId;
        /// Last part of the request's URL.
        std::string action;
        Engine::Json body;
        /// End of the log message after success. The player's id is put in front of it.
        std::string success;
        std::optional<size_t> rooms;
    };
    Engine::Task<Result<>> Send(Call call, Token token) const;
    static Engine::Task<Result<>> Receive(PlatformLogger logger, Call call, std::string url,
                                          Engine::Task<PlatformResponse> sent, Token token);

    const ChatManagementOptions options;
    const PlatformNetworking networking;
    const PlatformLogger logger;
    const std::string gameId;
};

}  // namespace Harrowen::Platform
