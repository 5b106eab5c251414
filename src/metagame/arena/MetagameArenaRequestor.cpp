/*
 * Sends the arena requests and writes their replies into the arena cache, from which the rest of
 * the game reads them. Replies that describe a squad go through ReadArena, so a conversion error
 * reaches the caller as an ordinary failure and leaves the cache as it was. Adding and removing an
 * aircraft share UpdateSquad and differ in the server method and the aircraft id. A match or a
 * purchase also touches other caches and analytics, which need values from before the update, so
 * the order of steps in those handlers matters.
 */
#include "metagame/arena/MetagameArenaRequestor.h"

#include "analytics/AnalyticsManager.h"
#include "metagame/arena/MetagameArenaCache.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/inbox/MetagameInboxCache.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/social/arena.pb.h"
#include "protocol/social/arena_match.pb.h"

namespace Stratolance {

/// Converts a message. Calls failure and returns nothing if it contains a slot that this version of the game doesn't
/// know.
template <class Model, class Message>
static std::optional<Model> ReadArena(const Message& message, const OnFailure& failure) {
    // SquadSlotInfo::ArenaSlotNameFromProto throws std::invalid_argument for an unknown slot name.
    // Other exception types pass through to the caller.
    try {
        return Model(message);
    } catch (const std::invalid_argument& error) {
        failure({.code = MetagameClientErrors::BadRequest, .msg = error.what()});
        return std::nullopt;
    }
}

void MetagameArenaRequestor::GetArena(OnSuccess<> success, OnFailure failure) {
    if (!caches.arena->IsExpired()) return success();
    // Wrapped before the lambda copies it, so that a reply that can't be converted is logged just
    // like a failed request.
    failure = LogFailure(std::move(failure), "<MetagameArenaRequestor> Failed to get arena info: {0} / {1}");
    auto received = [=, this](const protos::GetArenaAnswer& reply) {
        auto info = ReadArena<ArenaInfo>(reply, failure);
        if (!info) return;
        caches.arena->UpdateCache(std::move(*info));
        success();
    };
    Request<protos::GetArenaAnswer>("metagame.arenaHandler.getArena", protos::Response(), received, failure);
}

void MetagameArenaRequestor::UpdateSquad(const std::string& method, ArenaSquadSlotName slot,
                                         const std::string& aircraftId, OnSuccess<> success, OnFailure failure) {
    auto updated = [=, this](const protos::UpdateSquadAnswer& reply) {
        // The failure callback was already wrapped with logging by the two public methods, each
        // with its own text, so it isn't wrapped again here.
        auto squad = ReadArena<SquadInfo>(reply.squad(), failure);
        if (!squad) return;
        caches.arena->UpdateCache(std::move(*squad));
        success();
    };
    protos::UpdateAircraftOnSquadRequest args;
    args.set_slot_name(SquadSlotInfo::ArenaSlotNameToProto(slot));
    args.set_aircraft_id(aircraftId);
    Request<protos::UpdateSquadAnswer>("metagame.arenaHandler." + method, args, updated, failure);
}
void MetagameArenaRequestor::AddAircraftToSquad(ArenaSquadSlotName slot, const std::string& aircraftId,
                                                OnSuccess<> success, OnFailure failure) {
    UpdateSquad(
        "addAircraftToSquad", slot, aircraftId, std::move(success),
        LogFailure(std::move(failure), "<MetagameArenaRequestor> Failed to update aircrafts on squad: {0} / {1}"));
}
void MetagameArenaRequestor::RemoveAircraftFromSquad(ArenaSquadSlotName slot, OnSuccess<> success, OnFailure failure) {
    // The slot alone says what to remove, so the aircraft id stays empty.
    UpdateSquad(
        "removeAircraftFromSquad", slot, {}, std::move(success),
        LogFailure(std::move(failure), "<MetagameArenaRequestor> Failed to remove aircraft from squad: {0} / {1}"));
}

bool MetagameArenaRequestor::SimulateMatch(const std::string& opponentId, OnSuccess<> success, OnFailure failure) {
    auto fought = [=, this](const protos::ArenaMatchResponse& reply) {
        ArenaMatch match(reply);
        // Points into the cache, whose match overload changes the arena in place. The pointer
        // therefore stays valid across UpdateCache and shows the new highestAchievedPosition
        // afterwards, which is why the old values are copied first.
        const ArenaInfo* arena = caches.arena->ArenaInfo();
        const int before = arena ? arena->GetDailyMatchCountData().freeMatchCount : 0;
        const int64_t highestBefore = arena ? arena->highestAchievedPosition : 0;
        const int after = match.dailyMatchCount.freeMatchCount;
        // Reports only the match that used up the last free attempt: going from 1 to 0 counts, but
        // 0 to 0, a match paid with a bought attempt, doesn't. The position sent is the one from
        // before this match, as the cache isn't updated yet.
        if (after < before && after <= 0) AnalyticsManager::ArenaFreeAttemptsExhausted(caches.arena->LocalPosition());
        caches.arena->UpdateCache(std::move(match));
        // Milestone rewards arrive in the inbox.
        if (arena && arena->highestAchievedPosition != highestBefore) caches.inbox->ForceDirty();
        success();
    };
    protos::SimulateArenaMatchRequest args;
    args.set_defender_player_id(opponentId);
    return RequestOnce<protos::ArenaMatchResponse>(
        busy, "metagame.arenaHandler.simulateMatch", args, fought,
        LogFailure(std::move(failure), "<MetagameArenaRequestor> Failed to simulate arena match: {0} / {1}"), {});
}

bool MetagameArenaRequestor::PurchaseArenaAttempt(int cost, OnSuccess<> success, OnFailure failure) {
    auto purchased = [=, this](const protos::PurchaseArenaAttemptResponse& reply) {
        success();
        const DailyMatchCountData count(reply.daily_match_count_data());
        // Sent before the price is taken off, so the event carries the old balance: with 200 and a
        // cost of 50 it reports 200.
        AnalyticsManager::ArenaAttemptsPurchased(caches.arena->LocalPosition(), cost, count.totalPaidDailyMatchCounter,
                                                 caches.player->HardCurrency());
        caches.player->AddHardCurrency(-cost, "arena-purchase-attempt");
        caches.arena->UpdateCache(count);
    };
    return RequestOnce<protos::PurchaseArenaAttemptResponse>(
        busy, "metagame.arenaHandler.purchaseArenaAttempt", protos::Response(), purchased,
        LogFailure(std::move(failure), "<MetagameArenaRequestor> Failed to purchase arena attemp: {0} / {1}"), {});
}

}  // namespace Stratolance
