/*
 * Turns operations on friends, invitations and blocks into HTTP requests, and the answers into
 * Results. The public methods build a PlatformRequest with Request or About, join it to its log
 * messages in Begin, and pass the Call to Receive, either directly if the answer has content to
 * convert, or through Confirm if only success matters. Receive is the one place that waits for the
 * login, sends, checks the status, logs and converts. The public methods aren't coroutines: they
 * write their arguments into the request before they return, so the references needn't outlive the
 * call.
 */
#include "platform/more/friends/FriendsAPI.h"

#include <algorithm>

#include "platform/core/networking/ServiceAnswer.h"

namespace Harrowen::Platform::Friends {

// Owns its contents by value, because Receive keeps it in its coroutine frame while it waits for
// the login and the answer.
struct FriendsAPI::Call {
    PlatformRequest request;
    /// Messages for the log. If `failure` ends with a space, the reason is appended.
    std::string failure, success;
    // Filled by the default argument of Begin, which is evaluated in the public method that calls
    // Begin, and then used for both log entries in Receive.
    PlatformLogger::Place place;
};

// GCC 16 crashes if the types in coroutines belong to an unnamed namespace.
struct FriendshipResponse {
    // Stays false if the answer has no content, because Receive then converts a
    // default-constructed response.
    bool isFirstTime = false;
    void Describe(Engine::Fields& fields) { fields("firstTime", isFirstTime); }
};
struct FriendResponse {
    std::string accountId;
    Engine::DateTime since;
    void Describe(Engine::Fields& fields) { fields("accountId", accountId)("since", since); }
};
struct InviteResponse {
    std::string accountId;
    void Describe(Engine::Fields& fields) { fields("accountId", accountId); }
};
struct ListRelationshipsResponse {
    std::vector<FriendResponse> friends, blocks;
    std::vector<InviteResponse> incomingInvites, outgoingInvites;
    std::string nextCursor;
    void Describe(Engine::Fields& fields) {
        fields("friends", friends)("incomingInvites", incomingInvites)("outgoingInvites", outgoingInvites);
        fields("blocks", blocks)("nextCursor", nextCursor);
    }
};
/// Type of answers without any content.
struct Nothing {
    void Describe(Engine::Fields&) {}
};

namespace {

// The result goes into the exception and, for some calls, into the log. Only 412 has its own
// wording here; other codes get the general text.
std::string MeaningOf(int status) {
    return status == 412 ? "precondition failed" : MeaningOfStatus(status);
}

FriendshipStarted ReadFriendship(const FriendshipResponse& response) {
    return {response.isFirstTime};
}

// Friends and blocks keep their dates, while invitations have only an account id. An answer
// without content gives four empty lists and an empty cursor, which callers read as the last page.
Paginated<Relationships> ReadPage(const ListRelationshipsResponse& response) {
    Paginated<Relationships> page{{}, response.nextCursor};
    for (const auto& one : response.friends) page.Items.Friends.push_back({one.accountId, one.since});
    for (const auto& one : response.outgoingInvites) page.Items.Outgoing.push_back({one.accountId});
    for (const auto& one : response.incomingInvites) page.Items.Incoming.push_back({one.accountId});
    for (const auto& one : response.blocks) page.Items.Blocks.push_back({one.accountId, one.since});
    return page;
}

}  // namespace

PlatformRequest FriendsAPI::Request(std::initializer_list<std::string_view> path, const char* method) const {
    // The paths given by callers are relative to api/v1, so {"blocks", "create"} stands for
    // api/v1/blocks/create on the friends host.
    const std::string host = ServiceUrl(networking.Hosts().FriendsHost, {"api", "v1"});
    return {ServiceUrl(host, path), method};
}
PlatformRequest FriendsAPI::About(std::initializer_list<std::string_view> path,
                                  const std::string& destinationAccountId) const {
    // Relies on the default method of Request, so requests that name an account are POSTs with the
    // id in the JSON body, not in the URL.
    PlatformRequest request = Request(path);
    request.Body = Engine::JsonText({{"destinationAccountId", destinationAccountId}});
    return request;
}
FriendsAPI::Call FriendsAPI::Begin(PlatformRequest request, const char* failure, const char* success,
                                   PlatformLogger::Place place) {
    // The values must follow the order of the fields in Call. Swapping failure and success would
    // still compile, because both are strings.
    return {std::move(request), failure, success, place};
}

// call is taken by value because the coroutine may be suspended after the caller's variables are
// gone. read is a plain function pointer, so it can't capture anything; a named function lets the
// compiler deduce Response and T, but a lambda needs them spelled out.
template <class Response, class T>
FriendsAPI::Answer<T> FriendsAPI::Receive(Call call, T (*read)(const Response& response)) const {
    co_await authenticated;
    const PlatformNetworkResponse<Response> response = co_await networking.SendRequest<Response>(call.request);
    // Any status except 200 is a failure, even other 2xx codes such as 204.
    if (response.Error || response.StatusCode != 200) {
        const std::string reason = MeaningOf(response.StatusCode);
        // With status 412, "Failed to claim invite token: " is logged with "precondition failed"
        // after it, while "Failed to create invite token" is logged as it stands. The exception
        // carries the reason in both cases.
        logger.LogError(call.failure + (call.failure.ends_with(' ') ? reason : ""), {}, call.place);
        co_return Result<T>::Error(std::make_exception_ptr(std::runtime_error(reason)));
    }
    logger.LogInfo(call.success, {}, call.place);
    co_return Result<T>::Success(read(response.Data.value_or(Response())));
}

// Receive needs a type to convert to, so this runs it with Nothing and then drops the value,
// keeping only success or the exception. Logging has already happened in Receive.
FriendsAPI::Answer<> FriendsAPI::Confirm(Call call) const {
    const auto sent = Receive<Nothing, Nothing>(std::move(call), [](const Nothing& nothing) { return nothing; });
    const Result<Nothing> result = co_await sent;
    co_return result.IsSuccessful() ? Result<>::Success() : Result<>::Error(result.Exception());
}

FriendsAPI::Answer<FriendshipStarted> FriendsAPI::ClaimToken(const std::string& token) const {
    PlatformRequest request = Request({"invites", "token", "claim"});
    request.Body = Engine::JsonText({{"token", token}});
    return Receive(Begin(std::move(request),
                         "[Friends] Failed to claim invite token: ", "[Friends] Successfully claimed invite token"),
                   ReadFriendship);
}

FriendsAPI::Answer<InviteToken> FriendsAPI::CreateToken() const {
    // The answer is passed on unchanged, so InviteToken serves as both Response and T. The token
    // may be empty if the answer had no content; GenerateInviteLink checks for that.
    return Receive<InviteToken, InviteToken>(
        Begin(Request({"invites", "token"}), "[Friends] Failed to create invite token",
              "[Friends] Successfully created invite token"),
        [](const InviteToken& token) { return token; });
}

FriendsAPI::Answer<Paginated<Relationships>> FriendsAPI::ListAllRelationships(const std::string& nextCursor) const {
    PlatformRequest request = Request({"relationships"}, "GET");
    if (!nextCursor.empty()) {
        // The service has sent the cursor in the form that it expects, so it isn't escaped. Without a URL, the request
        // fails.
        const bool isValid = std::ranges::none_of(nextCursor, [](char c) { return uint8_t(c) <= ' ' || c == 127; });
        // A cursor "abc" adds "?cursor=abc", while "a b" clears the URL because of the space. The
        // cast to uint8_t in the check matters where char is signed: bytes from 128 up would be
        // negative there and count as control characters.
        request.Url = isValid ? request.Url + "?cursor=" + nextCursor : "";
    }
    return Receive(Begin(std::move(request), "[Friends] Failed to list all relationships",
                         "[Friends] Successfully listed all relationships"),
                   ReadPage);
}

FriendsAPI::Answer<> FriendsAPI::CreateRelationshipInvite(const std::string& destinationAccountId) const {
    return Confirm(Begin(
        About({"invites", "create"}, destinationAccountId),
        "[Friends] Failed to create relationship invite: ", "[Friends] Successfully created relationship invite"));
}
FriendsAPI::Answer<FriendshipStarted> FriendsAPI::AcceptRelationshipInvite(
    const std::string& destinationAccountId) const {
    // Uses Receive instead of Confirm because the caller gets the firstTime flag from the answer,
    // as in ClaimToken.
    return Receive(
        Begin(About({"invites", "accept"}, destinationAccountId),
              "[Friends] Failed to accept relationship invite: ", "[Friends] Successfully accept relationship invite"),
        ReadFriendship);
}
FriendsAPI::Answer<> FriendsAPI::CancelRelationshipInvite(const std::string& destinationAccountId) const {
    return Confirm(Begin(
        About({"invites", "cancel"}, destinationAccountId),
        "[Friends] Failed to cancel relationship invite: ", "[Friends] Successfully cancelled relationship invite"));
}
FriendsAPI::Answer<> FriendsAPI::RejectRelationshipInvite(const std::string& destinationAccountId) const {
    return Confirm(Begin(
        About({"invites", "reject"}, destinationAccountId),
        "[Friends] Failed to reject relationship invite: ", "[Friends] Successfully rejected relationship invite"));
}
FriendsAPI::Answer<> FriendsAPI::DestroyFriendRelationship(const std::string& destinationAccountId) const {
    return Confirm(Begin(About({"friends", "destroy"}, destinationAccountId),
                         "[Friends] Failed to destroy friendship: ", "[Friends] Successfully destroyed friendship"));
}
FriendsAPI::Answer<> FriendsAPI::CreateBlockRelationship(const std::string& destinationAccountId) const {
    return Confirm(Begin(About({"blocks", "create"}, destinationAccountId), "[Friends] Failed to accept create block: ",
                         "[Friends] Successfully created block relationship"));
}
FriendsAPI::Answer<> FriendsAPI::DestroyBlockRelationship(const std::string& destinationAccountId) const {
    // Removing a block is also a POST, to blocks/destroy, because About doesn't choose another
    // method.
    return Confirm(Begin(About({"blocks", "destroy"}, destinationAccountId),
                         "[Friends] Failed to destroy block: ", "[Friends] Successfully destroyed block relationship"));
}

}  // namespace Harrowen::Platform::Friends
