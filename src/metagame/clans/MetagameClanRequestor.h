#pragma once

#include "data/social/TextLengths.h"
#include "metagame/clans/MetagameClan.h"
#include "metagame/requests/MetagameRequestor.h"

namespace protos {
class JoinClanResponse;
}

namespace Stratolance {

/// Settings of a clan that its leaders can edit.
struct ClanDescription {
    std::string name, description;
    /// Language code.
    std::string language;
    bool autoJoin = false, allowApplication = false;
    protos::ClanBadge badge;
};

class MetagameClanRequestor final : public MetagameRequestor {
public:
    static constexpr int MinClanNameLength = TextLengths::MinName, MaxClanNameLength = TextLengths::MaxClanName;

    explicit MetagameClanRequestor(const MetagameServices& services);

    /// Creates a clan at the price of the product "clan.create". Fails with "QV-NAME-000" if the name is empty,
    /// "QV-NAME-001" if its length is wrong, "QV-CURR-000" if the player can't pay, "QV-RANK-000" if their rank is too
    /// low, and with the server's error code if it rejects a text.
    void CreateClan(const ClanDescription& clan, const std::string& tag, OnSuccess<> success = {},
                    OnFailure failure = {});
    void EditClan(const ClanDescription& clan, OnSuccess<> success = {}, OnFailure failure = {});

    void GetClan(const std::string& clanId, OnSuccess<protos::Clan> success, OnFailure failure = {});
    using Clans = std::vector<MetagameClan>;
    void SearchClan(const std::string& input, const std::string& privacyFilter, const std::string& languageFilter,
                    OnSuccess<Clans> success, OnFailure failure = {});
    /// Fetches clans that the player could join. Stores them in the clan cache as well.
    void GetClanSuggestions(OnSuccess<Clans> success = {}, OnFailure failure = {});

    /// Joins the clan, or applies if it doesn't accept everyone. Its leaders can read the message.
    void JoinClan(const std::string& clanId, const std::string& message,
                  OnSuccess<protos::JoinClanResponse> success = {}, OnFailure failure = {});
    void CancelJoinClan(const std::string& clanId, OnSuccess<> success = {}, OnFailure failure = {});
    void LeaveClan(OnSuccess<> success = {}, OnFailure failure = {});

    // Only clan leaders can make the following requests.

    void ApproveClanMemberApplication(const std::string& applicantPlayerId, OnSuccess<protos::Clan> success = {},
                                      OnFailure failure = {});
    void DenyClanMemberApplication(const std::string& applicantPlayerId, OnSuccess<> success = {},
                                   OnFailure failure = {});
    void KickMember(const std::string& kickedPlayerId, OnSuccess<> success = {}, OnFailure failure = {});
    void PromoteMember(const std::string& memberPlayerId, OnSuccess<> success = {}, OnFailure failure = {});
    void DemoteMember(const std::string& memberPlayerId, OnSuccess<> success = {}, OnFailure failure = {});

    // Cheats for testing.

    void ChangeScore(int score, OnSuccess<> success = {}, OnFailure failure = {});
    void ChangeLeague(const std::string& league, OnSuccess<> success = {}, OnFailure failure = {});

private:
    void EnterClan(const protos::Clan& clan);
    void ForgetClan();
    /// Marks everything that shows the player's clan tag as outdated. Call it when the server has changed the clan.
    void RenewTag();
    /// Updates the caches if the player has become a member of the clan, still is one, or is one no longer. A clan
    /// without an id means that the player has none.
    void HandleClanStatus(const protos::Clan& clan);
    void Decide(const std::string& method, const Quenza::Body& argument, OnSuccess<> success, OnFailure failure);

    /// Clan that the player is leaving. Until the server confirms it, answers and updates that it sent earlier still
    /// list the player as a member. Empty otherwise.
    std::string leftClanId;
    Engine::Subscription clanStatus;
};

}  // namespace Stratolance
