/*
 * Queues matches whose outcome reached the game outside their own screen, brings the caches up to
 * date and describes the matches in popups. Entries come from pushes, which the constructor
 * subscribes to, and from the reply in ReportEarlierMatch, which is turned into the same kind of
 * message. Both raise OnNews. Tell then credits the queue, drops what needs no popup and leaves
 * the rest to TellNext, which shows one match per popup. Two stored lists of match ids, seen and
 * paid, keep a match from being shown or credited again.
 */
#include "screens/match/MissedMatches.h"

#include <algorithm>

#include "core/preferences/EnvPlayerPrefs.h"
#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/economy/Reward.h"
#include "data/game/IAPPiggyBankData.h"
#include "data/progress/RankData.h"
#include "engine/base/Uuid.h"
#include "libs/localization/CapitalText.h"
#include "libs/localization/LocalizationManager.h"
#include "metagame/cache/MetagameCacheCollection.h"
#include "metagame/consumables/MetagameConsumableRequestor.h"
#include "metagame/energy/MetagameEnergyCache.h"
#include "metagame/lootboxes/MetagameLootboxCache.h"
#include "metagame/lootboxes/MetagameLootboxRequestor.h"
#include "metagame/matchmaking/MetagameMatchmakingRequestor.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "protocol/account_match/end_local_match.pb.h"
#include "protocol/account_match/match_ended.pb.h"
#include "screens/match/MatchCredits.h"
#include "screens/match/MatchPoints.h"
#include "ui/framework/popups/GenericPopupViewController.h"

namespace Stratolance {
namespace {

/// Ids of the last few matches that the player knows about, newest first. The server may report the same match at
/// several logins.
constexpr Preference<std::string> SeenMatches{"lastSeenMatch"}, PaidMatches{"lastPaidMatch"};
constexpr char Separator = ';';

// Puts separators around both the list and the id, so that only a complete id matches. In the list
// 12;345 the id 34 isn't found, because ;34; doesn't occur in ;12;345;.
bool Contains(const Preference<std::string>& matches, std::string_view id) {
    return (Separator + matches.Get() + Separator).find(Separator + std::string(id) + Separator) != std::string::npos;
}

// Puts the id in front and keeps at most four of the earlier ones. An id that is already listed
// keeps its place.
void Remember(const Preference<std::string>& matches, const std::string& id) {
    constexpr int Remembered = 5;
    if (Contains(matches, id)) return;
    const std::string before = matches;
    size_t end = 0;
    // Each pass moves end to the next separator, or to the end of the text if there is none. With
    // a;b;c;d;e, end goes through 1, 3, 5 and 7, so that adding f gives f;a;b;c;d.
    for (int i = 1; i < Remembered && end < before.size(); ++i)
        end = std::min(before.find(Separator, end + 1), before.size());
    matches = before.empty() ? id : id + Separator + before.substr(0, end);
}

GenericPopupStyle ItDoesntCount() {
    return {CapitalText("battleBrokenOff"), Dravo::LocalizationManager::GetLocalizedString("battleBrokenOffText")};
}

}  // namespace

struct MissedMatches::Missed {
    protos::MatchEndedPush push;
    /// True if the caches have what the match has brought.
    bool credited = false;
    /// True if the player stayed until the end of the match.
    bool wasThere = false;
    /// The rank that the match has brought. Null if the player kept theirs.
    const Rank* newRank = nullptr;
};

MissedMatches::MissedMatches(MetagameRequestorCollection& requestors, MetagameCacheCollection& caches,
                             const RemoteConfigCollection& configs, const GameCollections& collections)
    : requestors(requestors), caches(caches), configs(configs), collections(collections) {
    pushes = requestors.matchmaking->OnMatchEnded.Subscribe([this](const protos::MatchEndedPush& push) {
        // A repeated push for a match that is still queued is ignored. Later repeats are caught by
        // the stored lists in Credit and Tell.
        const auto isKnown = [&](const Missed& one) { return one.push.match_id() == push.match_id(); };
        if (std::ranges::any_of(matches, isKnown)) return;
        // If this arrives before the reply to the first login, that reply includes what the match has brought.
        matches.push_back({push, this->caches.player->PlayerId().empty()});
        OnNews();
    });
}
// Defined here because destroying the vector needs the complete type Missed, which the header only
// declares.
MissedMatches::~MissedMatches() = default;

void MissedMatches::ReportEarlierMatch() {
    brokeOff = requestors.localMatch->TakeBrokenOffMatch();
    requestors.localMatch->EndEarlierMatch(
        [this](const protos::EndMatchArgs& result, const protos::EndLocalMatchResponse& reply) {
            protos::MatchEndedPush ended;
            // A new id can't match an entry in the seen or paid lists, so this match goes through
            // Credit and TellNext like a push that has just arrived.
            ended.set_match_id(Engine::NewUuid());
            *ended.mutable_result() = result;
            // This also marks the earnings as present, even if the reply lists no rewards. Credit
            // and Describe rely on that to treat the match as one that counts.
            protos::EndMatchResponseItem& earned = *ended.mutable_earned();
            int64_t soft = 0;
            for (auto& reward : reply.rewards().reward_list()) {
                const bool isMoney = reward.type() == "currency" && reward.category() == CurrencyType::Soft;
                // Soft currency is summed up and everything else goes to the extra rewards, since
                // Credit adds the two separately. Soft currency rewards of 300 and 200 and one
                // lootbox give a sum of 500 and a list of one.
                if (isMoney) soft += reward.amount();
                if (!isMoney) *earned.mutable_extra_rewards()->add_reward_list() = reward;
            }
            earned.mutable_match_soft_currency_earnings()->set_final_earned_soft_currency(soft);
            // The reply names the rewards, but not the ids of the lootboxes and consumables that the account got for
            // them.
            requestors.lootbox->GetLootboxes();
            requestors.consumable->GetConsumables();
            matches.push_back({std::move(ended), false, true});
            OnNews();
        });
}

void MissedMatches::SetSeen(const std::string& matchId) {
    Remember(SeenMatches, matchId);
}

void MissedMatches::SetPaid(const std::string& matchId) {
    Remember(PaidMatches, matchId);
}

void MissedMatches::Tell(ViewController& hangar) {
    // Discard this: players who left a match themselves needn't be told that it doesn't count.
    requestors.localMatch->TakeBrokenOffMatch();
    if (std::exchange(brokeOff, false)) TellThatItDoesntCount(hangar);
    bool isAnyNew = false;
    // The compound assignment calls Credit for every match, where || would stop calling it after
    // the first success. This must come before the removal below, because a match that gets no
    // popup can still have something to credit.
    for (Missed& match : matches) isAnyNew |= Credit(match);
    const auto show = [](int64_t) {};  // nothing here shows the points, but analytics count them
    if (isAnyNew) MatchPoints::Fetch(caches, requestors, show, show);
    std::erase_if(matches, [](const Missed& match) {
        return !match.push.has_result() || Contains(SeenMatches, match.push.match_id());
    });
    if (!matches.empty()) TellNext(hangar);
}

void MissedMatches::TellNext(ViewController& hangar) {
    hangar.View()->StartRoutine(hangar.WaitUntilNoViewIsPresented([this, &hangar] {
        // Several of these routines may be waiting if Tell was called more than once, so another
        // one may have emptied the queue in the meantime.
        if (matches.empty()) return;
        const Missed match = std::move(matches.front());
        matches.erase(matches.begin());
        // Marked before the popup opens, so that the match isn't shown again if the game is closed
        // while the popup is open.
        SetSeen(std::string(match.push.match_id()));
        auto popup = std::make_unique<GenericPopupViewController>();
        popup->SetupNoButton(Describe(match), [] {});
        hangar.PresentViewController(std::move(popup));
        if (!matches.empty()) TellNext(hangar);
    }));
}

GenericPopupStyle MissedMatches::Describe(const Missed& match) const {
    using Dravo::LocalizationManager;
    if (!match.push.has_earned()) return ItDoesntCount();
    const bool won = Match::MatchResult(match.push.result()).IsPlayerWinner(caches.player->PlayerId());
    std::string earnings = DescribeEarnings(match.push.earned());
    if (match.newRank) {
        earnings += "\n" + LocalizationManager::GetLocalizedString("promoted") + " " + match.newRank->FullName() +
                    "\n" + FormatUtils::ParseRewardsString(match.newRank->RewardForPromotion());
    }
    const char* reason = match.push.result().winners().empty() ? "abandonedMatch" : "missedMatch";
    return {CapitalText(won ? "victory" : "defeat"),
            match.wasThere ? LocalizationManager::GetLocalizedString("rewardsTitle") + "\n" + earnings
                           : LocalizationManager::GetLocalizedString(reason, earnings)};
}

void MissedMatches::TellThatItDoesntCount(ViewController& hangar) {
    hangar.View()->StartRoutine(hangar.WaitUntilNoViewIsPresented([&hangar] {
        auto popup = std::make_unique<GenericPopupViewController>();
        popup->SetupNoButton(ItDoesntCount(), [] {});
        hangar.PresentViewController(std::move(popup));
    }));
}

/// Adds to the caches what the match has brought, except its points for battle passes and the cup. Returns false if
/// there is nothing to add, or if that has been done before.
bool MissedMatches::Credit(Missed& match) {
    const std::string matchId(match.push.match_id());
    // Earnings make a match count, and so does a missing result, which stands for a cancelled
    // match. A result without earnings brings nothing, and Describe shows the text for a match
    // that doesn't count.
    const bool counts = match.push.has_earned() || !match.push.has_result();
    if (!counts) return false;
    // Both old values are read before the new ones are set. If SetPaid came first, every match
    // would look paid and nothing would be credited.
    const bool isPaid = Contains(PaidMatches, matchId), isCredited = std::exchange(match.credited, true);
    SetPaid(matchId);
    const protos::EndMatchResponseItem& earned = match.push.earned();
    // Here the login reply has already brought the rewards into the caches, so only the Report
    // methods are called. Once the id is in the paid list, another call of Credit skips this as
    // well.
    if (isCredited && !isPaid && match.push.has_result()) {
        const MatchCredits credits(caches, configs, collections);
        credits.ReportMoney(earned);
        if (!Contains(SeenMatches, matchId))
            match.newRank = credits.ReportNewRank(Match::MatchResult(match.push.result()));
    }
    if (isCredited || isPaid) return false;
    if (match.push.has_result()) {
        // If the player has seen the result on the match's own screen, it isn't applied a second
        // time, but the rewards below are still added.
        if (!Contains(SeenMatches, matchId)) match.newRank = CreditResult(match.push.result());
        caches.player->AddSoftCurrency(earned.match_soft_currency_earnings().final_earned_soft_currency(),
                                       "matchReward");
        MatchCredits(caches, configs, collections)
            .CreditRewards(earned.extra_rewards().reward_list(), "matchExtraReward");
    } else {
        requestors.consumable->GetConsumables();  // a cancelled match has used up no consumables
    }
    // If the push has no earnings, the getters return empty defaults: the lootbox id is empty and
    // has_energy is false, so that neither block runs.
    const protos::Lootbox& box = earned.lootbox();
    if (!box.lootbox_id().empty() && !caches.lootboxes->GetById(box.lootbox_id())) {
        caches.lootboxes->TryAddLootbox({std::string(box.lootbox_id()), LootboxQuality::FromString(box.quality())},
                                        *caches.player);
    }
    if (earned.has_energy()) caches.energy->UpdateCache(earned.energy());
    return true;
}

/// Returns the rank that the match has brought. Null if the player kept theirs.
const Rank* MissedMatches::CreditResult(const protos::EndMatchArgs& report) {
    const std::string& playerId = caches.player->PlayerId();
    // The loop changes this local copy before it is credited. If the player isn't in any of the
    // teams, dogTags stays 0.
    Match::MatchResult result(report);
    int dogTags = 0;
    for (auto& team : result.teams) {
        for (auto& player : team.players) {
            if (player.playerId != playerId) continue;
            player.consumablesUsed = {};  // they were already taken when the player left
            dogTags = configs.IAPPiggyBanks().PointsForScore(player.score);
        }
    }
    MatchCredits credits(caches, configs, collections);
    const auto progress = credits.CreditResult(result, dogTags);
    return credits.NewRank(progress.oldXp, progress.newXp);
}

std::string MissedMatches::DescribeEarnings(const protos::EndMatchResponseItem& earned) const {
    std::string text = "+" +
                       FormatUtils::FormatInteger(earned.match_soft_currency_earnings().final_earned_soft_currency()) +
                       " " + TextUtils::GetCurrencyIcon(CurrencyType::Soft);
    if (earned.lootbox().lootbox_id().empty()) return text;
    const Lootbox* box = collections.lootboxes.GetById(LootboxQuality::FromString(earned.lootbox().quality()).Id());
    // If the collections don't know this quality, the text names only the money.
    return box ? text + "\n+1 " + box->GetBoxLocalizedName() : text;
}

}  // namespace Stratolance
