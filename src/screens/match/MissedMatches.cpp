#include "screens/match/MissedMatches.h"

#include "core/preferences/EnvPlayerPrefs.h"
#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/game/IAPPiggyBankData.h"
#include "engine/base/Uuid.h"
#include "libs/localization/CapitalText.h"
#include "libs/localization/LocalizationManager.h"
#include "metagame/battlepass/MetagameBattlePassRequestor.h"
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
#include "ui/framework/popups/GenericPopupViewController.h"

namespace Stratolance {
namespace {

/// The server may tell of the same match at several logins.
constexpr Preference<std::string> LastSeenMatch{"lastSeenMatch"}, LastPaidMatch{"lastPaidMatch"};

}  // namespace

MissedMatches::MissedMatches(MetagameRequestorCollection& requestors, MetagameCacheCollection& caches,
                             const RemoteConfigCollection& configs, const GameCollections& collections)
    : requestors(requestors), caches(caches), configs(configs), collections(collections) {
    pushes = requestors.matchmaking->OnMatchEnded.Subscribe([this](const protos::MatchEndedPush& push) {
        if (ended && ended->match_id() == push.match_id()) return;
        ended = std::make_unique<protos::MatchEndedPush>(push);
        // When it comes before the first login's reply, that brings everything.
        credited = this->caches.player->PlayerId().empty();
        wasThere = false;
        OnNews();
    });
}
MissedMatches::~MissedMatches() = default;

void MissedMatches::ReportEarlierMatch() {
    brokeOff = requestors.localMatch->TakeBrokenOffMatch();
    requestors.localMatch->EndEarlierMatch(
        [this](const protos::EndMatchArgs& result, const protos::EndLocalMatchResponse& reply) {
            ended = std::make_unique<protos::MatchEndedPush>();
            ended->set_match_id(Engine::NewUuid());
            *ended->mutable_result() = result;
            protos::EndMatchResponseItem& earned = *ended->mutable_earned();
            int64_t soft = 0;
            for (auto& reward : reply.rewards().reward_list()) {
                const bool isMoney = reward.type() == "currency" && reward.category() == CurrencyType::Soft;
                if (isMoney) soft += reward.amount();
                if (!isMoney) *earned.mutable_extra_rewards()->add_reward_list() = reward;
            }
            earned.mutable_match_soft_currency_earnings()->set_final_earned_soft_currency(soft);
            // The reply names what was won, but not the boxes and consumables that it became.
            requestors.lootbox->GetLootboxes();
            requestors.consumable->GetConsumables();
            credited = false;
            wasThere = true;
            OnNews();
        });
}

void MissedMatches::SetSeen(const std::string& matchId) {
    LastSeenMatch = matchId;
}

void MissedMatches::SetPaid(const std::string& matchId) {
    LastPaidMatch = matchId;
}

void MissedMatches::Tell(ViewController& hangar) {
    requestors.localMatch->TakeBrokenOffMatch();  // who has left it himself knows
    if (std::exchange(brokeOff, false)) TellThatItDoesntCount(hangar);
    if (!ended) return;
    const std::string matchId(ended->match_id());
    if (ended->has_result() && !ended->has_earned()) {
        ended.reset();
        if (matchId == LastSeenMatch.Get()) return;
        SetSeen(matchId);
        return TellThatItDoesntCount(hangar);
    }
    if (!std::exchange(credited, true) && matchId != LastPaidMatch.Get()) Credit();
    SetPaid(matchId);
    if (!ended->has_result() || matchId == LastSeenMatch.Get()) return ended.reset();
    hangar.View()->StartRoutine(hangar.WaitUntilNoViewIsPresented([this, &hangar] {
        if (!ended) return;
        const bool won = Match::MatchResult(ended->result()).IsPlayerWinner(caches.player->PlayerId());
        const GenericPopupStyle style{
            CapitalText(won ? "victory" : "defeat"),
            wasThere ? Dravo::LocalizationManager::GetLocalizedString("rewardsTitle") + "\n" + DescribeEarnings()
                     : Dravo::LocalizationManager::GetLocalizedString("missedMatch", DescribeEarnings())};
        SetSeen(std::string(ended->match_id()));
        ended.reset();
        auto popup = std::make_unique<GenericPopupViewController>();
        popup->SetupNoButton(style, [] {});
        hangar.PresentViewController(std::move(popup));
    }));
}

void MissedMatches::TellThatItDoesntCount(ViewController& hangar) {
    hangar.View()->StartRoutine(hangar.WaitUntilNoViewIsPresented([&hangar] {
        auto popup = std::make_unique<GenericPopupViewController>();
        popup->SetupNoButton(
            {CapitalText("battleBrokenOff"), Dravo::LocalizationManager::GetLocalizedString("battleBrokenOffText")},
            [] {});
        hangar.PresentViewController(std::move(popup));
    }));
}

/// As at the end of a match that he has flown himself.
void MissedMatches::Credit() {
    const protos::EndMatchResponseItem& earned = ended->earned();
    if (ended->has_result()) {
        if (ended->match_id() != LastSeenMatch.Get()) CreditResult();
        caches.player->AddSoftCurrency(earned.match_soft_currency_earnings().final_earned_soft_currency(),
                                       "matchReward");
        MatchCredits(caches, configs, collections)
            .CreditRewards(earned.extra_rewards().reward_list(), "matchExtraReward");
    } else {
        requestors.consumable->GetConsumables();  // a match that was called off has used up none
    }
    const protos::Lootbox& box = earned.lootbox();
    if (!box.lootbox_id().empty() && !caches.lootboxes->GetById(box.lootbox_id())) {
        caches.lootboxes->TryAddLootbox({std::string(box.lootbox_id()), LootboxQuality::FromString(box.quality())},
                                        *caches.player);
    }
    if (earned.has_energy()) caches.energy->UpdateCache(earned.energy());
    requestors.battlePass->RefreshBattlePasses(true);
}

void MissedMatches::CreditResult() {
    const std::string& playerId = caches.player->PlayerId();
    Match::MatchResult result(ended->result());
    int dogTags = 0;
    for (auto& team : result.teams) {
        for (auto& player : team.players) {
            if (player.playerId != playerId) continue;
            player.consumablesUsed = {};  // he paid for them when he left
            const float rate = configs.IAPPiggyBanks().XpToPointsRate();
            if (rate > 0) dogTags = Engine::Saturate<int32_t>(float(player.score) / rate);
        }
    }
    MatchCredits(caches, configs, collections).CreditResult(result, dogTags);
}

std::string MissedMatches::DescribeEarnings() const {
    const protos::EndMatchResponseItem& earned = ended->earned();
    std::string text = "+" +
                       FormatUtils::FormatInteger(earned.match_soft_currency_earnings().final_earned_soft_currency()) +
                       " " + TextUtils::GetCurrencyIcon(CurrencyType::Soft);
    if (earned.lootbox().lootbox_id().empty()) return text;
    const Lootbox* box = collections.lootboxes.GetById(LootboxQuality::FromString(earned.lootbox().quality()).Id());
    return box ? text + "\n+1 " + box->GetBoxLocalizedName() : text;
}

}  // namespace Stratolance
