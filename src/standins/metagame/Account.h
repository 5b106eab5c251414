#pragma once

#include <algorithm>
#include <optional>
#include <string>
#include <string_view>

#include "data/PlayerState.h"
#include "data/aircraft/AircraftAttributes.h"
#include "data/economy/Price.h"
#include "standins/metagame/Refusal.h"
#include "standins/metagame/records.pb.h"

namespace Stratolance {
struct Reward;
}

namespace Stratolance::Local {

class ServerContent;

/// Returns the application's time in Unix seconds. A player can change it by setting the device's clock.
int64_t UnixNow();
/// Like UnixNow, but never goes back, even if somebody sets the clock back. Use it for waiting times. Don't store it:
/// after a restart of the server it may be lower.
int64_t SteadyUnixNow();
constexpr int64_t Day = 24 * 3600;
/// The year 1, in Unix seconds. The game reads it as "never", but 0 as a date in 1970.
constexpr int64_t Never = -62'135'596'800;
/// Returns the current day, counted from 1970. Days change at midnight UTC.
int64_t Today();
/// Returns the day of a time, counted like Today().
int64_t DayOf(Engine::DateTime time);
/// Returns the next midnight UTC, in Unix seconds.
int64_t NextMidnight();

template <class Message, class Condition>
void EraseIf(google::protobuf::RepeatedPtrField<Message>& list, Condition condition) {
    list.erase(std::remove_if(list.begin(), list.end(), condition), list.end());
}

/// Adds an element to a list that keeps only the last ones.
template <class Message>
Message& AddToLast(google::protobuf::RepeatedPtrField<Message>& list) {
    constexpr int Kept = 10;
    if (list.size() >= Kept) list.DeleteSubrange(0, list.size() - Kept + 1);
    return *list.Add();
}

/// Moves expired entries from `list` to `attic`, which keeps the last 30. If the clock was ahead and has been
/// corrected, moves entries back that haven't expired after all.
template <class Message, class Condition>
void SortOut(google::protobuf::RepeatedPtrField<Message>& list, google::protobuf::RepeatedPtrField<Message>& attic,
             Condition hasRunOut) {
    constexpr int Kept = 30;
    google::protobuf::RepeatedPtrField<Message> back;
    for (auto& one : attic) {
        if (!hasRunOut(one)) *back.Add() = one;
    }
    EraseIf(attic, [&](auto& one) { return !hasRunOut(one); });
    for (auto& one : list) {
        if (hasRunOut(one)) *attic.Add() = one;
    }
    EraseIf(list, hasRunOut);
    list.MergeFrom(back);
    if (attic.size() > Kept) attic.DeleteSubrange(0, attic.size() - Kept);
}

/// Values of protos::PendingDelivery::item_type.
namespace DeliveryType {
constexpr const char* Lootbox = "Lootbox";
constexpr const char* AircraftUpgrade = "AircraftUpgrade";
}  // namespace DeliveryType

/// Decodes a stored account, from this or any earlier version. Empty if it is damaged.
std::optional<localserver::AccountRecord> ReadAccount(std::string_view stored);

/// A player's account, loaded to answer a request. Request::Save stores the changes of `record`. The game applies the
/// same changes to its caches before the reply arrives, so both must compute them alike.
class Account final : public IPlayerState {
public:
    Account(const ServerContent& content, localserver::AccountRecord stored);
    Account(const Account&) = delete;
    Account& operator=(const Account&) = delete;

    localserver::AccountRecord record;
    protos::AuthenticateResponse& player = *record.mutable_player();
    const std::string& Id() const { return player.player_id(); }
    /// Returns the name and the beginning of the id, such as "Ann (8f14e45f)". The server's log names players like
    /// this, because operators ban them by the id.
    std::string NameForLog() const;
    /// Number of matches won and lost, without those of the onboarding.
    int Battles() const { return int(player.wins() + player.losses()); }

    // IPlayerState
    int64_t XP() const override { return player.player_xp(); }
    int Tier() const override { return player.tier(); }
    const Stratolance::Rank* Rank() const override;
    int64_t CreatedAtUnix() const override { return player.created_at_unix(); }
    const protos::SplitServer* Server() const override {
        return player.has_server_data() ? &player.server_data() : nullptr;
    }
    bool HasDivAduzPass() const override;
    bool CanExtendDivAduz() const override { return true; }
    double RewardsMultiplier() const override { return player.rewards_multiplier().multiplier(); }
    std::vector<std::string> OwnedAircrafts() const override;
    bool IsOwned(std::string_view aircraftId) const override;
    bool NeedsEnergy() const override;
    bool IsEnergyFull() const override;
    bool IsLootboxDeliveryRunning() const override;
    bool IsUpgradeDeliveryRunning() const override;

    // Money. A currency is "soft", "hard" or the id of another one.

    int64_t Balance(std::string_view currency) const;
    void Credit(std::string_view currency, int64_t amount);
    /// Throws a Refusal if the player has too little.
    void Debit(std::string_view currency, int64_t amount);
    // These functions use the price for the player's tier.
    bool CanPay(const Price& price) const;
    /// Throws a Refusal if the player has too little.
    void Pay(const Price& price);

    // Possessions

    int AmountOf(std::string_view itemId) const;
    void AddItems(std::string_view itemId, int amount);
    /// Throws a Refusal if the player has fewer.
    void UseItems(std::string_view itemId, int amount);

    protos::Aircraft* FindAircraft(std::string_view aircraftId);
    /// Returns the aircraft's attributes with its paint job, upgrades and stars, but without decals, which are
    /// temporary. If the player doesn't own it, returns those of a new one.
    AircraftAttributes AttributesOf(std::string_view aircraftId) const;
    /// Returns the first aircraft if none is selected. Throws a Refusal if the player has no aircraft.
    protos::Aircraft& SelectedAircraft();
    /// Adds an aircraft and raises the player's tier to its tier. If the player already owns the aircraft, only returns
    /// it.
    protos::Aircraft& AddAircraft(std::string_view aircraftId);
    /// Selects another aircraft if the configuration no longer has the selected one. A player without any known
    /// aircraft gets the one of the lowest tier.
    void FlyKnownAircraft();
    void AddPaintJob(std::string_view paintJobId, std::string_view aircraftId, bool selected);
    /// True if the decal's time is over. Accounts of absent players keep expired decals until they return.
    static bool HasRunOut(const protos::Decal& decal) {
        return decal.created_at_unix() + decal.effect_time() <= UnixNow();
    }
    void AddPassTime(int64_t seconds);
    void AddExperience(int64_t xp);
    /// Stores the player's rank. Call it once they have its reward; SettleRank pays what is missing.
    void RememberRank();

    int LootboxSlots() const;
    protos::Lootbox& AddLootbox(std::string_view quality);

    void Grant(const protos::Rewards& rewards);
    /// Returns the item that the player gets for a reward. Configured rewards name items without a tier or of the first
    /// tier; the player gets the highest existing version up to their own tier.
    std::string ItemOfOwnTier(std::string_view itemId) const;
    protos::Rewards OfOwnTier(protos::Rewards rewards) const;

    // Energy

    int MaxCharges() const;
    /// Adds the energy that has been recharged over time. If the maximum has grown since the player's energy was full,
    /// fills it up again. If the maximum has shrunk, lowers the energy to it.
    void Recharge();
    bool HasUnlimitedEnergy() const;
    void ConsumeEnergy(int charges);
    void RefillEnergy();

    // Deliveries

    protos::PendingDelivery* FindDelivery(std::string_view itemId);
    /// seconds is 0 for deliveries that arrive at once.
    protos::PendingDelivery& StartDelivery(std::string_view itemId, std::string_view itemType, int64_t seconds);
    void EndDelivery(std::string_view itemId);
    /// True if the time is over, or almost: the game's countdown may be a few seconds ahead of the server's.
    static bool IsReady(const protos::PendingDelivery& delivery);
    /// Returns 0 if the delivery is ready.
    static int64_t SecondsLeft(const protos::PendingDelivery& delivery);
    /// Returns the price for skipping the remaining time, in hard currency.
    int64_t SkipPrice(int64_t seconds) const;

    /// Updates the account to the current time: removes what has expired and adds what has arrived. Runs all functions
    /// of KeptUpToDate in Features.h.
    void CatchUp();

private:
    const ServerContent& content;
};

/// Converts configured rewards to a protobuf message. Aircraft come without upgrades.
protos::Rewards RewardsOf(const Reward& reward);
void AddRewards(const protos::Rewards& more, protos::Rewards& rewards);

}  // namespace Stratolance::Local
