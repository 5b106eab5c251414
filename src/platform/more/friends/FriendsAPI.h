#pragma once

#include "platform/api/ServiceOptions.h"
#include "platform/core/networking/PlatformNetworking.h"
#include "platform/more/friends/Relationships.h"

namespace Harrowen::Platform::Friends {

/// An invitation to become friends. Any player who has its link can accept it.
struct InviteToken {
    std::string token;
    void Describe(Engine::Fields& fields) { fields("token", token); }
};

/// Sends the requests to the friends service, after the player has logged in. Failures are std::runtime_errors.
class FriendsAPI : public Engine::Object {
public:
    FriendsAPI(const PlatformNetworking& networking, const PlatformLogger& logger, Engine::Task<> authenticated)
        : networking(networking), logger(logger), authenticated(std::move(authenticated)) {}

    template <class T = void>
    using Answer = Engine::Task<Result<T>>;
    Answer<FriendshipStarted> ClaimToken(const std::string& token) const;
    Answer<InviteToken> CreateToken() const;

    /// Returns one page of the list. Pass an empty cursor for the first page.
    Answer<Paginated<Relationships>> ListAllRelationships(const std::string& nextCursor = {}) const;
    Answer<> CreateRelationshipInvite(const std::string& destinationAccountId) const;
    Answer<FriendshipStarted> AcceptRelationshipInvite(const std::string& destinationAccountId) const;
    /// Withdraws an invitation that the player sent.
    Answer<> CancelRelationshipInvite(const std::string& destinationAccountId) const;
    Answer<> RejectRelationshipInvite(const std::string& destinationAccountId) const;
    Answer<> DestroyFriendRelationship(const std::string& destinationAccountId) const;
    Answer<> CreateBlockRelationship(const std::string& destinationAccountId) const;
    Answer<> DestroyBlockRelationship(const std::string& destinationAccountId) const;

private:
    struct Call;
    PlatformRequest Request(std::initializer_list<std::string_view> path, const char* method = "POST") const;
    /// Creates a request that names another player's account.
    PlatformRequest About(std::initializer_list<std::string_view> path, const std::string& destinationAccountId) const;
    static Call Begin(PlatformRequest request, const char* failure, const char* success,
                      PlatformLogger::Place place = PlatformLogger::Place::current());
    /// Sends the request and converts the answer. If the answer has no content, converts a default-constructed
    /// Response.
    template <class Response, class T>
    Answer<T> Receive(Call call, T (*read)(const Response& response)) const;
    Answer<> Confirm(Call call) const;

    const PlatformNetworking networking;
    const PlatformLogger logger;
    const Engine::Task<> authenticated;
};

}  // namespace Harrowen::Platform::Friends
