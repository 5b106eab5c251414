/*
 * Keeps the player's piggy bank as the server last sent it and derives points, prize, filling and
 * state from the configuration of its level. UpdateCache replaces the whole bank, while AddDelta
 * changes it locally between replies, and both then notify the observers. Until the first reply
 * there is no bank, so AddDelta does nothing and IsBankExpired returns false.
 */
#include "metagame/piggybank/MetagameIAPPiggyBankCache.h"

#include <algorithm>

#include "data/game/IAPPiggyBankData.h"
#include "libs/clock/AppDateTime.h"
#include "protocol/economy/iap_piggy_bank.pb.h"

namespace Stratolance {

MetagameIAPPiggyBank::MetagameIAPPiggyBank(const protos::IAPPiggyBank& message)
    : level(message.level()), points(message.points()) {
    // A time of 0 leaves fullAt empty, so the bank can't expire.
    const auto date = Engine::DateTime::FromUnixSeconds(message.full_at());
    if (message.full_at() != 0 && date != Engine::DateTime()) fullAt = date;
}

// The inner max keeps the upper limit from falling below 0, which std::clamp doesn't allow.
int MetagameIAPPiggyBank::DisplayPoints(const IAPPiggyBankConfig& config) const {
    return std::clamp(points, 0, std::max(0, config.pointsMaxAmount));
}
int64_t MetagameIAPPiggyBank::GetCurrentPrize(const IAPPiggyBankConfig& config) const {
    if (config.pointsMaxAmount <= 0) return 0;
    // With a maximum prize of 1000 and 300 points, each point is worth 3, so a full bank pays 900.
    int prizeOfPoint = config.hardCurrencyPrizeMax / config.pointsMaxAmount;  // an integer division, like on the server
    return int64_t(DisplayPoints(config)) * prizeOfPoint;
}
float MetagameIAPPiggyBank::GetBankFilling(const IAPPiggyBankConfig& config) const {
    return config.pointsMaxAmount <= 0 ? 0 : float(DisplayPoints(config)) / float(config.pointsMaxAmount);
}
IAPPiggyBankState MetagameIAPPiggyBank::GetState(const IAPPiggyBankConfig& config) const {
    if (points <= 0) return IAPPiggyBankState::Empty;
    if (points < config.pointsMinAmount) return IAPPiggyBankState::PartiallyEmpty;
    return points >= config.pointsMaxAmount ? IAPPiggyBankState::Full : IAPPiggyBankState::PartiallyFull;
}

void MetagameIAPPiggyBankCache::UpdateCache(const protos::IAPPiggyBank& message) {
    bank = MetagameIAPPiggyBank(message);
    NotifyObservers();
}

bool MetagameIAPPiggyBankCache::IsBankExpired(int seconds) const {
    return bank && bank->fullAt && bank->fullAt->AddSeconds(seconds) < AppDateTime::UtcNow();
}

void MetagameIAPPiggyBankCache::AddDelta(int points, const IAPPiggyBankData& config) {
    if (!bank) return;
    const IAPPiggyBankConfig* level = config.GetBankConfigByLevel(bank->level);
    if (!level) return;
    bank->points = std::min(bank->points + points, level->pointsMaxAmount);
    // Keeps an earlier time, so that further matches don't postpone the expiry.
    if (!bank->fullAt && bank->points >= level->pointsMaxAmount) bank->fullAt = AppDateTime::UtcNow();
    NotifyObservers();
}

}  // namespace Stratolance
