/*
 * Asks the chat's authorization service to register players and to grant or withdraw their access
 * to rooms. The public calls only describe their request as a Call. Send adds the address and the
 * credentials and starts the request, then Receive waits for the answer and turns it into a
 * Result. The members are constant, so overlapping calls share no changing state of this class.
 */
#include "platform/more/chat/ChatManagementClient.h"

#include "engine/base/Crypto.h"

namespace Harrowen::Platform {

using ChatRequests::Fail;
using Engine::Task;

ChatManagementClient::ChatManagementClient(ChatManagementOptions options, const PlatformNetworking& networking,
                                           const PlatformIdentification& identification, const PlatformLogger& logger)
    : options(std::move(options)),
      networking(networking),
      logger(logger.Extend("[Chat Metagame]")),
      gameId(identification.ProjectId()) {}

Task<Result<>> ChatManagementClient::Register(const std::string& playerId, const std::string& password,
                                              Token token) const {
    // The last field stays empty because no rooms are involved. Receive then leaves the room count
    // out of the facts.
    Call call{"Register", playerId, "register", {{"password", password}}, " successfully registered", {}};
    return Send(std::move(call), std::move(token));
}

Task<Result<>> ChatManagementClient::Authorize(const std::string& playerId, const std::vector<std::string>& roomIds,
                                               int expiresAt, Token token) const {
    // With player "p1" and two rooms, the log message after success ends in "Player p1
    // successfully authorized for 2 room(s)".
    Call call{"Authorize",
              playerId,
              "authorize",
              {{"rooms", roomIds}, {"expiresAt", expiresAt}},
              " successfully authorized for " + std::to_string(roomIds.size()) + " room(s)",
              roomIds.size()};
    return Send(std::move(call), std::move(token));
}

Task<Result<>> ChatManagementClient::Unauthorize(const std::string& playerId, const std::vector<std::string>& roomIds,
                                                 Token token) const {
    Call call{"Unauthorize",
              playerId,
              "unauthorize",
              {{"rooms", roomIds}},
              " successfully unauthorized from " + std::to_string(roomIds.size()) + " room(s)",
              roomIds.size()};
    return Send(std::move(call), std::move(token));
}

Task<Result<>> ChatManagementClient::Send(Call call, Token token) const {
    // The option wins whenever it is set, even to an empty string, which then leads to the refusal
    // below. The host from networking is used only if the option has no value.
    const std::string base = options.ChatAuthBaseUrl.value_or(networking.Hosts().ChatAuthHost);
    if (base.empty()) {
        // Send is not a coroutine, so the refusal is handed out as a task that is already
        // complete.
        const Engine::TaskSource<Result<>> refused;
        refused.Complete(Fail(ChatErrorType::InvalidConfiguration, "ChatAuthBaseUrl is not configured", {},
                              {{"operation", call.operation}}));
        return refused.GetTask();
    }
    const std::string url = ChatRequests::PlayerUrl(base, gameId, call.playerId, call.action);
    // Basic authentication joins name and password with a colon. The receiver splits at the first
    // colon, so the user name must not contain one.
    const std::string credential = Engine::Base64(options.ServiceUsername + ":" + options.ServicePassword);
    // The body has to be turned into text here, before the call is moved into Receive.
    auto sent =
        networking.Send({url, "PUT", {}, Engine::JsonText(call.body), {{"Authorization", "Basic " + credential}}});
    return Receive(logger, std::move(call), url, std::move(sent), std::move(token));
}

// Static and with all parameters taken by value, so the coroutine needs nothing from the client,
// which may be destroyed during the wait.
Task<Result<>> ChatManagementClient::Receive(PlatformLogger logger, Call call, std::string url,
                                             Task<PlatformResponse> sent, Token token) {
    ChatException::Facts facts{{"operation", call.operation}};
    PlatformResponse response;
    try {
        response = co_await ChatRequests::UnlessCancelled(std::move(sent), std::move(token));
    } catch (const Engine::TaskCancelled&) {
        if (call.rooms) facts["playerId"] = call.playerId;
        co_return Fail(ChatErrorType::OperationCancelled, call.operation + " was cancelled", {}, facts);
    }
    if (!response.Error) {
        logger.LogInfo("ChatManagementClient: Player " + call.playerId + call.success);
        co_return Result<>::Success();
    }
    // The facts get the number of rooms but not their ids, and nothing from the body, which holds
    // the password in the case of Register.
    facts["playerId"] = call.playerId;
    facts["statusCode"] = response.StatusCode;
    facts["url"] = url;
    if (call.rooms) facts["rooms"] = *call.rooms;
    co_return Fail(ChatErrorType::NetworkError, call.operation + " failed: " + *response.Error, {}, facts);
}

}  // namespace Harrowen::Platform
