/*
 * Keeps the player's clan wars current and sends the requests that act on them. On each tick,
 * ExecuteOnTick looks at the cached war and decides whether to fetch, to mark the war as
 * processing or to load the history. Replies go into the clan war cache, and callers hear of
 * success only after their data is stored, except for claims, where the order is reversed. The
 * cheats share one path that invalidates the cache, so that the next tick can fetch what they
 * changed.
 */
#include "metagame/clanwars/MetagameClanWarsRequestor.h"

#include "data/economy/Reward.h"
#include "libs/clock/AppDateTime.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/clans/MetagameClanCache.h"
#include "metagame/clanwars/MetagameClanWarsCache.h"
#include "metagame/inbox/MetagameInboxCache.h"
#include "metagame/rewards/MetagameRewardApplier.h"
#include "protocol/account_match/base.pb.h"
#include "protocol/social/add_war_points.pb.h"
#include "protocol/social/create_clan_war.pb.h"

namespace Stratolance {

// Registering here is what makes the refresh automatic: from then on the tick system drives
// ExecuteOnTick, and no screen has to ask for the wars.
MetagameClanWarsRequestor::MetagameClanWarsRequestor(const MetagameServices& services) : MetagameRequestor(services) {
    ticks.AddRunner(*this);
}

void MetagameClanWarsRequestor::ExecuteOnTick() {
    MetagameClanWarsCache& cache = *caches.clanWars;
    if (!client.IsConnected() || !caches.clan->HasClan()) return;
    // The next war is considered only when there is no current one, so at most one war is examined
    // per tick.
    const MetagameClanWar* war = cache.CurrentWar() ? cache.CurrentWar() : cache.NextWar();
    const bool isAhead = war && !war->HasBegun();
    // A planned war whose start has passed needs a fetch even if the cache is fresh, because its
    // status here is still the one from before the start. With a start at 10:00, the first tick at
    // or after 10:00 asks for the new state. The condition holds until a reply changes the cache,
    // so this relies on GetInfo ignoring calls while a request is pending.
    if (cache.IsInvalidated() || (isAhead && war->startDate <= AppDateTime::UtcNow())) {
        GetInfo();
    } else if (war && war->status == ClanWarStatus::Ongoing && war->TimeLeft() == Engine::TimeSpan()) {
        // The clock alone can tell that the war is over, but not who won. Until the server has a
        // result, the war counts as processing rather than ongoing.
        cache.SetProcessing(war->warId);
    }
    if (cache.IsHistoryInvalidated()) GetHistory();
}

void MetagameClanWarsRequestor::GetInfo(OnSuccess<> success, OnFailure failure) {
    if (!caches.clan->HasClan()) return;
    // The clan id is captured when the request is sent, so that the reply can be compared with the
    // clan the player is in when it arrives.
    auto received = [=, this, clanId = caches.clan->ClanId()](const protos::ClanWarInfo& reply) {
        if (clanId != caches.clan->ClanId()) return;  // the player has joined another clan since
        // The pointer is valid only until the cache changes, so each comparison with the last war
        // must come before UpdateCache.
        const MetagameClanWar* last = caches.clanWars->CurrentWar();
        // Rewards of the last war that the player didn't claim arrive in the inbox.
        if (last && last->HasBegun() && last->warId != reply.war_id()) caches.inbox->ForceDirty();
        // The last war may have begun and ended while the computer slept. The server only names the next one then.
        const bool isOther = last && last->startDate != Engine::DateTime::FromUnixSeconds(reply.start_date());
        // Say the last war was to start at 10:00, and at 12:00 the reply names one for tomorrow.
        // The start dates differ and 10:00 has passed, so the history must be loaded again. If the
        // last war hadn't started yet, there would be nothing new in the history.
        if (isOther && last->startDate <= AppDateTime::UtcNow()) caches.clanWars->InvalidateHistory();
        caches.clanWars->UpdateCache(reply);
        success();
    };
    Fetch<protos::ClanWarInfo>(infoPace, 0.5f, "metagame.clanWarsHandler.getInfo", protos::Response(), received,
                               std::move(failure));
}

void MetagameClanWarsRequestor::UpdateInfoById(const std::string& warId, OnSuccess<MetagameClanWar> success,
                                               OnFailure failure) {
    if (!caches.clan->HasClan()) return;
    auto received = [=, this](const protos::ClanWarInfo& reply) {
        const MetagameClanWar& war = caches.clanWars->UpdateCache(reply);
        success(war);
    };
    protos::GetClanWarInfoArgs args;
    args.set_war_id(warId);
    Request<protos::ClanWarInfo>("metagame.clanWarsHandler.getInfoByID", args, received, std::move(failure),
                                 {.enqueue = false});
}

void MetagameClanWarsRequestor::GetHistory(OnSuccess<> success, OnFailure failure) {
    if (!caches.clan->HasClan()) return;
    auto received = [=, this, clanId = caches.clan->ClanId()](const protos::ClanWarsHistory& reply) {
        // Without this check, the history of the former clan would be stored for the new one.
        if (clanId != caches.clan->ClanId()) return;
        caches.clanWars->UpdateHistoryCache(reply);
        success();
    };
    protos::GetClanWarsHistoryArgs args;
    args.set_clan_id(caches.clan->ClanId());
    Fetch<protos::ClanWarsHistory>(historyPace, 10, "metagame.clanWarsHandler.getHistory", args, received,
                                   std::move(failure));
}

void MetagameClanWarsRequestor::ClaimRewards(const std::string& warId, OnSuccess<protos::ClanWarRewards> success,
                                             OnFailure failure) {
    // Both callbacks are handed over to `claims`, so the reply handlers below must answer through
    // it and not call them directly. If Await returns false, no request is sent.
    if (!claims.Await(warId, std::move(success), std::move(failure))) return;
    auto claimed = [=, this](const protos::ClanWarRewards& reply) {
        // Each lootbox is applied as a reward of its own, so a reply without lootboxes gives the
        // player nothing.
        for (auto& lootbox : reply.lootboxes()) {
            rewardApplier.ApplyReward(Reward::BuildReward(lootbox.rewards()), "clanWar");
        }
        // Call success first: screens need the war as it was before the claim.
        claims.Succeed(warId, reply);
        caches.clanWars->SetClaimed(warId);
    };
    protos::ClaimRewardsClanWarsArgs args;
    args.set_clan_war_id(warId);
    Request<protos::ClanWarRewards>("metagame.clanWarsHandler.claimRewards", args, claimed, claims.Failing(warId));
}

// Cheats for testing

void MetagameClanWarsRequestor::Cheat(const std::string& method, const char* what, const Quenza::Body& argument,
                                      OnSuccess<> success, OnFailure failure) {
    // Invalidates first, so that the callback already finds the wars marked as outdated.
    auto done = [=, this] {
        caches.clanWars->Invalidate();
        success();
    };
    Request("metagame.clanWarsCheatsHandler." + method, argument, done,
            LogFailure(std::move(failure), "Failed to {0}: {1} / {2}", what));
}
void MetagameClanWarsRequestor::CreateClanWar(int startHour, int startMinute, int duration, OnSuccess<> success,
                                              OnFailure failure) {
    protos::CreateClanWarArgs args;
    args.set_clan_id(caches.clan->ClanId());
    args.set_start_hour(startHour);
    args.set_start_minute(startMinute);
    args.set_duration(duration);
    // Runs inside the handler of Cheat. The history is therefore invalidated in addition to the
    // wars, and both happen before the caller's callback.
    auto created = [=, this] {
        caches.clanWars->InvalidateHistory();
        success();
    };
    Cheat("createClanWar", "create clan war", args, created, std::move(failure));
}
void MetagameClanWarsRequestor::FinishClanWar(OnSuccess<> success, OnFailure failure) {
    protos::GetClanWarsHistoryArgs args;
    args.set_clan_id(caches.clan->ClanId());
    auto finished = [=, this] {
        caches.clanWars->InvalidateHistory();
        success();
    };
    Cheat("finishClanWar", "finish clan war", args, finished, std::move(failure));
}
// Passes the callback on without a wrapper: points change the running war, which Cheat
// invalidates, and not the history.
void MetagameClanWarsRequestor::AddWarPoints(int64_t score, OnSuccess<> success, OnFailure failure) {
    protos::AddWarPointsArgs args;
    args.set_clan_id(caches.clan->ClanId());
    args.set_score(score);
    Cheat("addWarPoints", "add points in clan war", args, std::move(success), std::move(failure));
}

}  // namespace Stratolance
