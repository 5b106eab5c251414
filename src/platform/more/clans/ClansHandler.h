#pragma once

#include "platform/api/Result.h"
#include "platform/core/networking/PlatformNetworking.h"
#include "platform/more/clans/ClanMessages.h"

namespace Harrowen::Platform::Clans {

/// What one member does with another, or with an applicant.
enum class MemberAction { Remove, Promote, Demote, Approve, Deny };

/// The requests to the clans service and to the one that recommends clans. Failures carry a ClanError.
class ClansHandler : public Engine::Object {
public:
    /// The game is known there by its tenant id.
    ClansHandler(const PlatformNetworking& networking, std::string gameId)
        : networking(networking), gameId(std::move(gameId)) {}

    /// The rules of the game; empty until Initialize.
    const GameClanConfig& Config() const { return gameClanConfig; }

    template <class T = void>
    using Answer = Engine::Task<Result<T>>;
    /// Fetches the rules and tells the service of the player.
    Answer<API::Player> Initialize(std::string playerId);
    Answer<API::Player> RetrievePlayer(std::string playerId) const;
    Answer<Clan> CreateClan(std::string playerId, Clan clan) const;
    Answer<> UpdateClan(std::string playerId, Clan clan) const;
    Answer<Clan> GetClanById(std::string clanId) const;
    Answer<std::vector<ClanSummary>> SearchClans(std::string name) const;
    Answer<JoinClanResult> JoinClan(std::string playerId, std::string clanId, std::string membershipLevel,
                                    std::string message) const;
    /// True when the player was the owner.
    Answer<bool> LeaveClan(std::string playerId, std::string clanId) const;
    Answer<> ManageMember(MemberAction action, std::string playerId, std::string clanId, std::string userId) const;
    Answer<> TransferOwnership(std::string userId, std::string clanId) const;
    Answer<std::vector<ClanMembershipRequest>> GetClanMembershipRequests(std::string clanId) const;
    Answer<std::vector<ClanMembershipRequest>> GetPlayerMembershipRequests(std::string playerId) const;
    Answer<std::vector<ClanSummary>> GetClanRecommendation(ClanRecommendationFilter filter) const;

private:
    PlatformRequest Request(std::initializer_list<std::string_view> path, const char* method = "GET",
                            const Engine::Json& body = {}) const;
    /// The clan must have an id.
    Answer<API::ChangeResponse> Change(const std::string& clanId, std::initializer_list<std::string_view> path,
                                       const Engine::Json& body, const char* method = "POST") const;
    Answer<API::GetClanByIdResponse> RetrieveClan(const std::string& clanId) const;

    const PlatformNetworking networking;
    const std::string gameId;
    GameClanConfig gameClanConfig;
};

}  // namespace Harrowen::Platform::Clans
