#pragma once

#include "data/social/TextLengths.h"
#include "metagame/clans/MetagameClan.h"
#include "metagame/requests/MetagameRequestor.h"

namespace protos {
class JoinClanResponse;
}

namespace Stratolance {

/// What leaders say of their clan.
struct ClanDescription {
    std::string name, description;
    /// A code.
    std::string language;
    bool autoJoin = false, allowApplication = false;
    protos::ClanBadge badge;
};

class MetagameClanRequestor final : public MetagameRequestor {
public:
    static constexpr int MinClanNameLength = TextLengths::MinName, MaxClanNameLength = TextLengths::MaxClanName;

    explicit MetagameClanRequestor(const MetagameServices& services);

    /// A leader has removed the player from the clan of this name.
    Engine::Event<std::string> OnKicked;

    /// Costs what the product "clan.create" costs. Fails with "QV-NAME-000" without a name, "QV-NAME-001" for one of
    /// the wrong length, "QV-CURR-000" when the player can't pay, "QV-RANK-000" when his rank is too low, and with the
    /// server's code for words that it doesn't accept.
    void CreateClan(const ClanDescription& clan, const std::string& tag, OnSuccess<> success = {},
                    OnFailure failure = {});
    void EditClan(const ClanDescription& clan, OnSuccess<> success = {}, OnFailure failure = {});

    void GetClan(const std::string& clanId, OnSuccess<protos::Clan> success, OnFailure failure = {});
    using Clans = std::vector<MetagameClan>;
    void SearchClan(const std::string& input, const std::string& privacyFilter, const std::string& languageFilter,
                    OnSuccess<Clans> success, OnFailure failure = {});
    /// Also into the cache.
    void GetClanSuggestions(OnSuccess<Clans> success = {}, OnFailure failure = {});

    /// The message is for the clan's leaders, where it doesn't take everybody.
    void JoinClan(const std::string& clanId, const std::string& message,
                  OnSuccess<protos::JoinClanResponse> success = {}, OnFailure failure = {});
    void CancelJoinClan(const std::string& clanId, OnSuccess<> success = {}, OnFailure failure = {});
    void LeaveClan(OnSuccess<> success = {}, OnFailure failure = {});

    // What leaders do

    void ApproveClanMemberApplication(const std::string& applicantPlayerId, OnSuccess<protos::Clan> success = {},
                                      OnFailure failure = {});
    void DenyClanMemberApplication(const std::string& applicantPlayerId, OnSuccess<> success = {},
                                   OnFailure failure = {});
    void KickMember(const std::string& kickedPlayerId, OnSuccess<> success = {}, OnFailure failure = {});
    void PromoteMember(const std::string& memberPlayerId, OnSuccess<> success = {}, OnFailure failure = {});
    void DemoteMember(const std::string& memberPlayerId, OnSuccess<> success = {}, OnFailure failure = {});

    // For tests

    void ChangeScore(int score, OnSuccess<> success = {}, OnFailure failure = {});
    void ChangeLeague(const std::string& league, OnSuccess<> success = {}, OnFailure failure = {});

private:
    void EnterClan(protos::Clan clan);
    void ForgetClan();
    void HandleClanStatus(const protos::Clan& clan);
    template <class Reply>
    void Decide(const std::string& method, const Quenza::Body& argument, OnSuccess<> success, OnFailure failure);

    /// Clan that the player is leaving. Until the server confirms it, its older answers and news still list the player
    /// as a member. Empty otherwise.
    std::string leftClanId;
    Engine::Subscription clanStatus;
};

}  // namespace Stratolance
