#pragma once

#include "platform/api/Result.h"
#include "platform/core/networking/PlatformNetworking.h"
#include "platform/more/clans/ClanMessages.h"

namespace Harrowen::Platform::Clans {

/// Actions of a member on another member or on an applicant.
enum class MemberAction { Remove, Promote, Demote, Approve, Deny };

/// Sends the requests to the clans service and the recommendation service. All failures are ClanErrors.
class ClansHandler : public Engine::Object {
public:
    /// gameId is the game's tenant id.
    ClansHandler(const PlatformNetworking& networking, std::string gameId)
        : networking(networking), gameId(std::move(gameId)) {}

    /// The game's rules for clans. Empty until Initialize has finished.
    const GameClanConfig& Config() const { return gameClanConfig; }

    template <class T = void>
    using Answer = Engine::Task<Result<T>>;
    /// Fetches the game's rules and registers the player.
    Answer<API::Player> Initialize(std::string playerId);
    Answer<API::Player> RetrievePlayer(std::string playerId) const;
    Answer<Clan> CreateClan(std::string playerId, Clan clan) const;
    Answer<> UpdateClan(std::string playerId, Clan clan) const;
    Answer<Clan> GetClanById(std::string clanId) const;
    Answer<std::vector<ClanSummary>> SearchClans(std::string name) const;
    Answer<JoinClanResult> JoinClan(std::string playerId, std::string clanId, std::string membershipLevel,
                                    std::string message) const;
    /// Returns true if the player was the clan's owner.
    Answer<bool> LeaveClan(std::string playerId, std::string clanId) const;
    Answer<> ManageMember(MemberAction action, std::string playerId, std::string clanId, std::string userId) const;
    Answer<> TransferOwnership(std::string userId, std::string clanId) const;
    Answer<std::vector<ClanMembershipRequest>> GetClanMembershipRequests(std::string clanId) const;
    Answer<std::vector<ClanMembershipRequest>> GetPlayerMembershipRequests(std::string playerId) const;
    Answer<std::vector<ClanSummary>> GetClanRecommendation(ClanRecommendationFilter filter) const;

private:
    PlatformRequest Request(std::initializer_list<std::string_view> path, const char* method = "GET",
                            const Engine::Json& body = {}) const;
    /// Sends a request that changes the clan or its members. Fails without a request if clanId is invalid.
    Answer<API::ChangeResponse> Change(const std::string& clanId, std::initializer_list<std::string_view> path,
                                       const Engine::Json& body, const char* method = "POST") const;
    Answer<API::GetClanByIdResponse> RetrieveClan(const std::string& clanId) const;

    const PlatformNetworking networking;
    const std::string gameId;
    GameClanConfig gameClanConfig;
};

}  // namespace Harrowen::Platform::Clans
