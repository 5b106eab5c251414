/*
 * Models contracts that produce items over time, and caches them as the server describes them. The
 * produced amount is not stored but worked out from the last collection time, the current level's
 * rate and its capacity whenever it is asked for, so it grows without updates. UpdateCache builds
 * new contract objects from a reply and records the time, which IsInvalidated later compares with
 * the configured cache time.
 */
#include "metagame/contracts/MetagameMilitaryContractsCache.h"

#include <algorithm>
#include <cmath>

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/RemoteConfigCollection.h"
#include "data/Services.h"
#include "data/progress/MilitaryContractsData.h"
#include "data/progress/RankData.h"
#include "libs/clock/AppDateTime.h"
#include "libs/localization/LocalizationManager.h"
#include "metagame/player/MetagamePlayerCache.h"
#include "protocol/Message.h"
#include "protocol/economy/military_contracts.pb.h"

namespace Stratolance {

MilitaryContractLevelConfig::MilitaryContractLevelConfig(const protos::ContractLevelConfig& message)
    : capacity(message.capacity()), timeToFill(message.time_to_full_capacity()) {
    price.hard = message.price().hard();
    price.soft = message.price().soft();
}

MilitaryContract::MilitaryContract(const protos::ContractDetails& message)
    : currentLevel(message.contract_level_config()),
      lastTimeCollected(AppDateTime::UtcNow()),
      item(Reward::BuildReward(message.item())),
      xpToUnlockNextLevel(message.xp_to_unlock()) {
    if (message.has_contract_status()) {
        // A status level of 0 in the message becomes level number 1.
        currentLevelNumber = message.contract_status().level() + 1;
        // The server's clock may be ahead of ours.
        lastTimeCollected =
            std::min(lastTimeCollected, Engine::DateTime::FromUnixSeconds(message.contract_status().last_claim()));
    }
    // Stays empty at the highest level, which makes CanUpgrade return false.
    if (message.has_next_contract_level_config()) nextLevel.emplace(message.next_contract_level_config());
    if (auto title = Protocol::Find(message.display_info(), "TitleLocalizationKey")) {
        titleLocalizationKey = title->value();
    }
}

int64_t MilitaryContract::GetAccumulatedRewardAmount() const {
    const double elapsed = (AppDateTime::UtcNow() - lastTimeCollected).TotalSeconds();
    // Only whole items count: at 0.5 items per second, 7 seconds give 3.5 and thus 3. With a
    // capacity of 100, 300 seconds give 150, which the next line cuts to 100. The limit is applied
    // before the conversion to an integer, so a very long time can't overflow it.
    const double produced = std::floor(currentLevel.RateInItemsPerSecond() * elapsed);
    return int64_t(std::min(produced, double(currentLevel.capacity)));
}
Reward MilitaryContract::GetAccumulatedReward() const {
    const int64_t amount = GetAccumulatedRewardAmount();
    if (amount <= 0) return {};
    Reward reward = item;
    // Multiplies a copy, because item must remain the reward for a single unit.
    reward.MultiplyReward(float(amount));
    return reward;
}
Engine::TimeSpan MilitaryContract::TimeLeftToFill() const {
    // Negative once the contract has been full for a while: with 3600 seconds to fill and a
    // collection 4000 seconds ago, this returns -400 seconds.
    return lastTimeCollected + Engine::TimeSpan::FromSeconds(double(currentLevel.timeToFill)) - AppDateTime::UtcNow();
}
std::string MilitaryContract::GetContractName(bool capitalized) const {
    // The default name is used if the message had no title or if the title has no translation.
    const bool hasTitle = Dravo::LocalizationManager::ContainsKey(titleLocalizationKey);
    return Services::GetLocalizedStringWithPreprocessing(
        hasTitle ? titleLocalizationKey : "militaryContracts_contract_name_default",
        capitalized ? Dravo::LocalizationPreprocess::AllUpperCase : Dravo::LocalizationPreprocess::None);
}

float MilitaryContract::FillShare() const {
    // At least 1, so that a fill time of 0 doesn't divide by zero.
    const double seconds = double(std::max<int64_t>(currentLevel.timeToFill, 1));
    // With 3600 seconds to fill and 900 left, the share is 1 - 0.25 = 0.75. The clamp keeps it at
    // 1 when the time left turns negative.
    return float(std::clamp(1 - TimeLeftToFill().TotalSeconds() / seconds, 0.0, 1.0));
}
MilitaryContractLevelConfig MilitaryContract::LevelOf(bool next) const {
    // Without a next level this returns a default config, so callers needn't check nextLevel
    // first.
    return next ? nextLevel.value_or(MilitaryContractLevelConfig()) : currentLevel;
}
std::string MilitaryContract::GetCapacityText(bool getFromNextLevel) const {
    return FormatUtils::FormatPowerOfThousandIntegerShort(LevelOf(getFromNextLevel).capacity, 1, true);
}
std::string MilitaryContract::GetAccumulatedText() const {
    return FormatUtils::FormatPowerOfThousandIntegerShort(GetAccumulatedRewardAmount(), 1, true);
}
std::string MilitaryContract::GetRateInHoursText(bool getFromNextLevel) const {
    const bool atTheTop = getFromNextLevel && !nextLevel;
    // With no next level to take a rate from, the text is made for a rate of 1 item per second.
    return TextUtils::DisplayRateInHours(atTheTop ? 1 : LevelOf(getFromNextLevel).RateInItemsPerSecond());
}
std::string MilitaryContract::GetTimeToFillText(bool getFromNextLevel, bool onlyValue) const {
    const std::string time =
        FormatUtils::TimeSpanShort(Engine::TimeSpan::FromSeconds(double(LevelOf(getFromNextLevel).timeToFill)));
    return onlyValue ? time : Services::GetLocalizedString("xToFill", {time});
}

void MetagameMilitaryContractsCache::UpdateCache(const protos::MilitaryContractsSummaryResponse& reply) {
    // Contracts that the reply doesn't list disappear from the cache.
    contracts.clear();
    for (auto& entry : reply.contracts()) contracts[entry.key()] = MilitaryContract(entry.value());
    refreshedAt = AppDateTime::UtcNow();
    NotifyObservers();
}
void MetagameMilitaryContractsCache::UpdateCache(const std::string& contractId,
                                                 const protos::ContractDetails& details) {
    contracts[contractId] = MilitaryContract(details);
    // Replacing a single contract also restarts the age of the whole cache, since there is one
    // time for all contracts.
    refreshedAt = AppDateTime::UtcNow();
    NotifyObservers();
}

bool MetagameMilitaryContractsCache::IsInvalidated() const {
    const double age = (AppDateTime::UtcNow() - refreshedAt).TotalSeconds();
    // With a cache time of 60 seconds, an age of exactly 60 is still valid.
    return age > double(configs.MilitaryContractsData().RemoteConfig().cacheTimeInSeconds);
}

bool MetagameMilitaryContractsCache::HasPurchasedAContract() const {
    return std::ranges::any_of(contracts, [](auto& entry) { return entry.second.IsPurchased(); });
}
bool MetagameMilitaryContractsCache::HasFullContract() const {
    return std::ranges::any_of(contracts,
                               [](auto& entry) { return entry.second.IsPurchased() && entry.second.IsFull(); });
}
std::optional<Engine::DateTime> MetagameMilitaryContractsCache::GetNextFullContractDueTime() const {
    std::optional<Engine::DateTime> next;
    for (auto& [id, contract] : contracts) {
        // Full contracts are left out because their due time has passed. If no purchased contract
        // is still filling, the result is empty.
        if (!contract.IsPurchased() || contract.IsFull()) continue;
        const Engine::DateTime due = AppDateTime::UtcNow() + contract.TimeLeftToFill();
        // Keeps the earliest time: of contracts due in 25 and 10 minutes, the one in 10 minutes
        // wins.
        next = next ? std::min(*next, due) : due;
    }
    return next;
}

bool MetagameMilitaryContractsCache::HasEnoughRank() const {
    const int64_t minimum = configs.MilitaryContractsData().RemoteConfig().minimumPlayerXp;
    // The minimum is configured as XP but checked as a rank, so it is first converted to the index
    // of a rank.
    return player.HasEnoughRank(configs.Ranks().GetIndexByXP(minimum));
}
bool MetagameMilitaryContractsCache::CanUpgrade(const MilitaryContract& contract) const {
    // Having exactly the required XP is enough. The price is not checked here.
    return contract.nextLevel && player.XP() >= contract.xpToUnlockNextLevel;
}
const Rank* MetagameMilitaryContractsCache::RankToUpgrade(const MilitaryContract& contract) const {
    return configs.Ranks().GetByXp(contract.xpToUnlockNextLevel);
}

}  // namespace Stratolance
