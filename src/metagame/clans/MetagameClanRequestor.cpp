/*
 * Sends the player's clan requests and keeps several caches in line with the outcome. Joining,
 * creating, fetching and pushed updates lead to EnterClan when the player is a member, and to
 * ForgetClan when they no longer are. HandleClanStatus makes that choice for fetched, approved and
 * pushed clans. Some requests change the caches before the server answers, others wait for the
 * reply, and leftClanId bridges the time in which a departure is still unconfirmed.
 */
#include "metagame/clans/MetagameClanRequestor.h"

#include <algorithm>

#include "data/RemoteConfigCollection.h"
#include "data/economy/PurchasableData.h"
#include "data/social/ClanData.h"
#include "engine/base/Text.h"
#include "metagame/arena/MetagameArenaCache.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/clanwars/MetagameClanWarsCache.h"
#include "metagame/inbox/MetagameInboxCache.h"
#include "metagame/leaderboards/MetagameLeaderboardsCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/social/approve_clan_member_application.pb.h"
#include "protocol/social/cancel_join_clan.pb.h"
#include "protocol/social/change_clan_league.pb.h"
#include "protocol/social/change_clan_score.pb.h"
#include "protocol/social/create_clan.pb.h"
#include "protocol/social/demote_clan_member.pb.h"
#include "protocol/social/deny_clan_member_application.pb.h"
#include "protocol/social/get_clan.pb.h"
#include "protocol/social/join_clan.pb.h"
#include "protocol/social/kick_member.pb.h"
#include "protocol/social/promote_clan_member.pb.h"
#include "protocol/social/search_clan.pb.h"
#include "protocol/social/update_clan.pb.h"

namespace Stratolance {
namespace {

// Creating and editing use different message types with the same setters, hence the template. The
// tag isn't filled in here, as only CreateClan sends one.
template <class Args>
Args DescribeClan(const ClanDescription& clan) {
    Args args;
    args.set_name(clan.name);
    args.set_description(clan.description);
    args.set_language(clan.language);
    args.set_auto_join(clan.autoJoin);
    args.set_allow_application(clan.allowApplication);
    *args.mutable_badge() = clan.badge;
    return args;
}

}  // namespace

MetagameClanRequestor::MetagameClanRequestor(const MetagameServices& services) : MetagameRequestor(services) {
    // Pushes take the same path as fetched clans, so both follow the same rules. The handler uses
    // this object, and the subscription is stored in it as a member.
    clanStatus = client.Subscribe<protos::GetClanResponse>(
        "client.clanHandler.clanStatusUpdate",
        [this](const protos::GetClanResponse& push) { HandleClanStatus(push.clan()); });
}

/// Updates the caches after the player became a member, or with newer data of their clan.
void MetagameClanRequestor::EnterClan(const protos::Clan& clan) {
    // A player may enter a clan while an earlier departure is still unconfirmed. If the id stayed,
    // updates of that same clan would be ignored after rejoining it.
    leftClanId.clear();
    // This compares with the id from before the update below, so it has to come first. For newer
    // data of the same clan the ids match, and wars, letters and tags are left alone.
    if (clan.id() != caches.player->ClanId()) {
        caches.clanWars->ForgetWars();
        caches.inbox->ForceDirty();  // fetches the letter that welcomes the player
        RenewTag();
    }
    caches.player->UpdateClanId(clan.id());
    caches.clan->UpdateCache(clan);
}

// Leaves RenewTag to the callers, because LeaveClan runs this before the server has changed
// anything. Lists fetched that early could still show the old tag.
void MetagameClanRequestor::ForgetClan() {
    caches.clan->ClearCache();
    caches.player->UpdateClanId("");
    caches.clanWars->ForgetWars();
    // Fetches the letter for players who were removed, and the lootboxes of the clan's wars that they haven't claimed.
    caches.inbox->ForceDirty();
}

void MetagameClanRequestor::RenewTag() {
    caches.leaderboards->InvalidateAll();
    caches.arena->Invalidate();
}

void MetagameClanRequestor::HandleClanStatus(const protos::Clan& clan) {
    // Both ids are empty when no departure is pending and the server reports that the player has
    // no clan. Without the first check that message would be dropped here and the caches would
    // keep the clan.
    if (!leftClanId.empty() && clan.id() == leftClanId) return;
    // Membership is judged by the member list, since GetClan also passes in clans of other
    // players.
    const bool isListed = std::ranges::any_of(
        clan.members(), [&](auto& member) { return member.player_id() == caches.player->PlayerId(); });
    if (clan.has_clan() && isListed) return EnterClan(clan);
    // With the player in clan "a", a message about "b" that doesn't list them changes nothing. One
    // about "a" that doesn't list them, or one without an id, clears the caches.
    const bool isAboutOwn = clan.id().empty() || clan.id() == caches.clan->ClanId();
    if (caches.clan->HasClan() && isAboutOwn) {
        ForgetClan();
        // The server has already removed the player at this point, so the lists can be marked as
        // outdated right away.
        RenewTag();
    }
}

void MetagameClanRequestor::CreateClan(const ClanDescription& clan, const std::string& tag, OnSuccess<> success,
                                       OnFailure failure) {
    // The checks below run in order, and the first that fails ends the call before a request is
    // sent. A missing product is reported like a lack of currency.
    const Product* product = configs.Purchasables().GetProductById("clan.create");
    // Counts UTF-16 units and not bytes, so "é" counts as 1 and most emoji as 2 or more.
    const int length = int(Engine::Utf16Length(clan.name));
    // Comes before the length check so that an empty name gets its own error.
    if (clan.name.empty()) return Fail(failure, MetagameClientErrors::NameCantBeBlank);
    if (length < MinClanNameLength || length > MaxClanNameLength) {
        // This error carries the limits as metadata, which the plain error codes of the other
        // checks don't have.
        return failure({.code = MetagameClientErrors::NameSize,
                        .metadata = {{"minSize", std::to_string(MinClanNameLength)},
                                     {"maxSize", std::to_string(MaxClanNameLength)}}});
    }
    if (!product || !caches.player->CanPurchase(*product))
        return Fail(failure, MetagameClientErrors::NotEnoughCurrency);
    if (!caches.player->HasEnoughRank(configs.Clans().CreateClanConfig().minRankIndex)) {
        return Fail(failure, MetagameClientErrors::NotEnoughRank);
    }

    // Copies the price, so the callback doesn't depend on the product pointer, and a configuration
    // that changes in the meantime doesn't alter the price that was checked.
    auto answered = [=, this, price = product->price](const protos::CreateClanResponse& reply) {
        // A rejection by the server can arrive as a normal reply with an error code. Nothing is
        // deducted then and the player's clan stays as it was.
        if (!reply.error_code().empty()) return Fail(failure, reply.error_code());
        const int64_t value = price.Value(caches.player->Tier());
        // The hard price picks the currency: with 1 or more the value is taken from hard currency,
        // with 0 from soft currency. The sign is negative because both methods add.
        if (price.hard >= 1) {
            caches.player->AddHardCurrency(-value, "clanCreation");
        } else {
            caches.player->AddSoftCurrency(-value, "clanCreation");
        }
        EnterClan(reply.clan());
        success();
    };
    auto args = DescribeClan<protos::CreateClanArgs>(clan);
    args.set_tag(tag);
    Request<protos::CreateClanResponse>("metagame.clanHandler.createClan", args, answered, failure);
}

void MetagameClanRequestor::EditClan(const ClanDescription& clan, OnSuccess<> success, OnFailure failure) {
    if (clan.name.empty()) return Fail(failure, MetagameClientErrors::NameCantBeBlank);
    auto answered = [=, this](const protos::UpdateClanResponse& reply) {
        if (!reply.error_code().empty()) return Fail(failure, reply.error_code());
        // The reply is only checked for an error code, so the cache takes the values that were
        // sent. It waits for the reply because the server can refuse them.
        caches.clan->UpdateCache(clan.name, clan.description, clan.language, clan.autoJoin, clan.allowApplication,
                                 clan.badge);
        success();
    };
    Request<protos::UpdateClanResponse>("metagame.clanHandler.updateClan", DescribeClan<protos::UpdateClanArgs>(clan),
                                        answered, failure);
}

void MetagameClanRequestor::GetClan(const std::string& clanId, OnSuccess<protos::Clan> success, OnFailure failure) {
    auto received = [=, this](const protos::GetClanResponse& reply) {
        const bool exists = !reply.clan().id().empty();
        // An answer without an id would tell HandleClanStatus that the player has no clan. That
        // conclusion holds only if they asked for their own: a member of "a" who looks up a
        // vanished "b" keeps "a", but loses it when "a" itself is gone.
        if (exists || clanId == caches.clan->ClanId()) HandleClanStatus(reply.clan());
        success(reply.clan());
    };
    protos::GetClanArgs args;
    args.set_clan_id(clanId);
    Request<protos::GetClanResponse>("metagame.clanHandler.getClan", args, received, std::move(failure));
}

void MetagameClanRequestor::SearchClan(const std::string& input, const std::string& privacyFilter,
                                       const std::string& languageFilter, OnSuccess<Clans> success, OnFailure failure) {
    // Results go straight to the caller and no cache changes, so this callback doesn't need the
    // object.
    auto received = [success](const protos::SearchClanResponse& reply) {
        success(Clans(reply.clans().begin(), reply.clans().end()));
    };
    protos::SearchClanArgs args;
    args.set_input(input);
    args.set_privacy_filter(privacyFilter);
    args.set_language_filter(languageFilter);
    Request<protos::SearchClanResponse>("metagame.clanHandler.searchClan", args, received, std::move(failure),
                                        {.enqueue = false});
}
void MetagameClanRequestor::GetClanSuggestions(OnSuccess<Clans> success, OnFailure failure) {
    auto received = [=, this](const protos::SearchClanResponse& reply) {
        caches.clan->UpdateSuggestionsCache(reply.clans());
        // Hands out the cached list and not the reply, so the player's own clan is already
        // filtered out.
        success(caches.clan->ClanSuggestions());
    };
    Request<protos::SearchClanResponse>("metagame.clanHandler.getClanSuggestions", protos::Response(), received,
                                        std::move(failure), {.enqueue = false});
}

void MetagameClanRequestor::JoinClan(const std::string& clanId, const std::string& message,
                                     OnSuccess<protos::JoinClanResponse> success, OnFailure failure) {
    auto answered = [=, this](const protos::JoinClanResponse& reply) {
        // Tells a join from an application. The caller gets the whole reply below and can make the
        // same distinction.
        if (reply.clan().has_clan()) {
            EnterClan(reply.clan());
        } else {
            // The player waits for a leader's approval. Simulated leaders decide when the letters are fetched.
            caches.inbox->ForceDirty();
        }
        success(reply);
    };
    protos::JoinClanArgs args;
    args.set_clan_id(clanId);
    args.set_message(message);
    Request<protos::JoinClanResponse>("metagame.clanHandler.joinClan", args, answered, std::move(failure));
}
void MetagameClanRequestor::CancelJoinClan(const std::string& clanId, OnSuccess<> success, OnFailure failure) {
    protos::CancelJoinClanArgs args;
    args.set_clan_id(clanId);
    Request("metagame.clanHandler.cancelJoinClan", args, std::move(success), std::move(failure));
}
void MetagameClanRequestor::LeaveClan(OnSuccess<> success, OnFailure failure) {
    // Has to be read before ForgetClan, which clears the clan and makes ClanId() return an empty
    // string.
    leftClanId = caches.clan->ClanId();
    ForgetClan();
    auto left = [=, this] {
        leftClanId.clear();
        // Waits for the confirmation, because leaderboards and arena data fetched earlier could
        // still contain the old tag.
        RenewTag();
        success();
    };
    Request("metagame.clanHandler.leaveClan", nullptr, left, std::move(failure));
}

// Requests of clan leaders

/// Sends a leader's decision. The caches have changed already; if the server decides otherwise, it sends the clan.
void MetagameClanRequestor::Decide(const std::string& method, const Quenza::Body& argument, OnSuccess<> success,
                                   OnFailure failure) {
    // Callers pass the bare method name, so "kickMember" becomes
    // "metagame.clanHandler.kickMember".
    Request("metagame.clanHandler." + method, argument, std::move(success), std::move(failure));
}

void MetagameClanRequestor::ApproveClanMemberApplication(const std::string& applicantPlayerId,
                                                         OnSuccess<protos::Clan> success, OnFailure failure) {
    // Approval changes nothing ahead of the answer: an application has no role or joining date, so
    // the new member's entry must come from the server's clan. As the leader is listed in it,
    // HandleClanStatus treats it as newer data of their own clan.
    auto approved = [=, this](const protos::ApproveClanMemberApplicationResponse& reply) {
        HandleClanStatus(reply.clan());
        success(reply.clan());
    };
    protos::ApproveClanMemberApplicationArgs args;
    args.set_applicant_player_id(applicantPlayerId);
    Request<protos::ApproveClanMemberApplicationResponse>("metagame.clanHandler.approveClanMemberApplication", args,
                                                          approved, std::move(failure));
}
void MetagameClanRequestor::DenyClanMemberApplication(const std::string& applicantPlayerId, OnSuccess<> success,
                                                      OnFailure failure) {
    // The application disappears from the cache at once, before the server has answered.
    caches.clan->UpdateCacheByDenyApplication(applicantPlayerId);
    protos::DenyClanMemberApplicationArgs args;
    args.set_applicant_player_id(applicantPlayerId);
    Decide("denyClanMemberApplication", args, std::move(success), std::move(failure));
}
void MetagameClanRequestor::KickMember(const std::string& kickedPlayerId, OnSuccess<> success, OnFailure failure) {
    caches.clan->UpdateCacheByKickMember(kickedPlayerId);
    protos::KickMemberArgs args;
    args.set_kicked_player_id(kickedPlayerId);
    Decide("kickMember", args, std::move(success), std::move(failure));
}
void MetagameClanRequestor::PromoteMember(const std::string& memberPlayerId, OnSuccess<> success, OnFailure failure) {
    caches.clan->UpdateCacheByPromoteMember(memberPlayerId);
    auto refused = [=, this](const MetagameError& error) {
        caches.clan->UpdateCacheByDemoteMember(memberPlayerId);
        failure(error);
    };
    protos::PromoteClanMemberArgs args;
    args.set_member_player_id(memberPlayerId);
    Decide("promoteMember", args, std::move(success), refused);
}
void MetagameClanRequestor::DemoteMember(const std::string& memberPlayerId, OnSuccess<> success, OnFailure failure) {
    caches.clan->UpdateCacheByDemoteMember(memberPlayerId);
    protos::DemoteClanMemberArgs args;
    args.set_member_player_id(memberPlayerId);
    Decide("demoteMember", args, std::move(success), std::move(failure));
}

// Cheats for testing

void MetagameClanRequestor::ChangeScore(int score, OnSuccess<> success, OnFailure failure) {
    protos::ChangeClanScoreArgs args;
    // Applies to the player's own clan. The cached score isn't changed here and follows with the
    // next clan data.
    args.set_clan_id(caches.clan->ClanId());
    args.set_score(score);
    Request("metagame.clanCheatsHandler.changeScore", args, std::move(success), std::move(failure));
}
void MetagameClanRequestor::ChangeLeague(const std::string& league, OnSuccess<> success, OnFailure failure) {
    protos::ChangeClanLeagueArgs args;
    args.set_clan_id(caches.clan->ClanId());
    args.set_league(league);
    Request("metagame.clanCheatsHandler.changeLeague", args, std::move(success), std::move(failure));
}

}  // namespace Stratolance
