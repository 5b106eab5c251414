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

/// By the application clock, in seconds.
int64_t UnixNow();
/// The same for waiting: when somebody puts the clock back, it just goes on. For as long as the server runs.
int64_t SteadyUnixNow();
constexpr int64_t Day = 24 * 3600;
/// In days since 1970. They begin at midnight, by UTC.
int64_t Today();
/// When the next day begins, in Unix seconds.
int64_t NextMidnight();

template <class Message, class Condition>
void EraseIf(google::protobuf::RepeatedPtrField<Message>& list, Condition condition) {
    list.erase(std::remove_if(list.begin(), list.end(), condition), list.end());
}

/// Moves what has run out to the attic, and back what hasn't: the clock was ahead then.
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

/// What deliveries bring.
namespace DeliveryType {
constexpr const char* Lootbox = "Lootbox";
constexpr const char* AircraftUpgrade = "AircraftUpgrade";
}  // namespace DeliveryType

/// What any version of the game has written; none when it is damaged, or of a version that is too new.
std::optional<localserver::AccountRecord> ReadAccount(std::string_view stored);

/// A player while a request is answered. What changes in the record is kept. The operations do what the game's own
/// caches do at once, before the server's reply, so that both agree afterwards.
class Account final : public IPlayerState {
public:
    Account(const ServerContent& content, localserver::AccountRecord stored);
    Account(const Account&) = delete;
    Account& operator=(const Account&) = delete;

    localserver::AccountRecord record;
    protos::AuthenticateResponse& player = *record.mutable_player();
    const std::string& Id() const { return player.player_id(); }
    /// Without practice.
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
    bool IsEnergyFull() const override;
    bool IsLootboxDeliveryRunning() const override;
    bool IsUpgradeDeliveryRunning() const override;

    // Money: "soft", "hard" or the id of another currency

    int64_t Balance(std::string_view currency) const;
    void Credit(std::string_view currency, int64_t amount);
    /// Refuses when there is not enough.
    void Debit(std::string_view currency, int64_t amount);
    /// The price at the player's tier.
    void Pay(const Price& price);

    // Possessions

    int AmountOf(std::string_view itemId) const;
    void AddItems(std::string_view itemId, int amount);
    /// Refuses when there are fewer.
    void UseItems(std::string_view itemId, int amount);

    protos::Aircraft* FindAircraft(std::string_view aircraftId);
    /// As the game shows it for squads: with its paint job and its stars, but without decals, which come and go. Of one
    /// that the player doesn't have, as it is sold.
    AircraftAttributes AttributesOf(std::string_view aircraftId) const;
    /// Every account has one.
    protos::Aircraft& SelectedAircraft();
    /// With the tier that it brings; the one that is there if the player has it.
    protos::Aircraft& AddAircraft(std::string_view aircraftId);
    /// Selects another one when the configuration lacks the one that he flew. Who has none left gets the simplest.
    void FlyKnownAircraft();
    void AddPaintJob(std::string_view paintJobId, std::string_view aircraftId, bool selected);
    /// One of somebody who is away may have, and he still has it until he comes back.
    static bool HasRunOut(const protos::Decal& decal) {
        return decal.created_at_unix() + decal.effect_time() <= UnixNow();
    }
    void AddPassTime(int64_t seconds);
    void AddExperience(int64_t xp);

    int LootboxSlots() const;
    protos::Lootbox& AddLootbox(std::string_view quality);

    void Grant(const protos::Rewards& rewards);
    /// Prizes name items of the first tier, or of none; each player gets those that are of use to him.
    std::string ItemOfOwnTier(std::string_view itemId) const;
    protos::Rewards OfOwnTier(protos::Rewards rewards) const;

    // Energy

    int MaxCharges() const;
    /// Adds what came in since it was last looked at. Places that are new to a full tank are full, too, and nothing is
    /// left above the last one.
    void Recharge();
    bool HasUnlimitedEnergy() const;
    void ConsumeEnergy(int charges);
    void RefillEnergy();

    // Deliveries

    protos::PendingDelivery* FindDelivery(std::string_view itemId);
    /// The time may also be 0.
    protos::PendingDelivery& StartDelivery(std::string_view itemId, std::string_view itemType, int64_t seconds);
    void EndDelivery(std::string_view itemId);
    /// Also a moment too early.
    static bool IsReady(const protos::PendingDelivery& delivery);
    /// Until it is ready, not below 0.
    static int64_t SecondsLeft(const protos::PendingDelivery& delivery);
    /// In hard currency, for not waiting so long.
    int64_t SkipPrice(int64_t seconds) const;

    /// Drops what is over and brings what has come, as far as only time decides it: all of KeptUpToDate in Features.h.
    void CatchUp();

private:
    const ServerContent& content;
};

/// The messages of configured rewards; aircraft are as new.
protos::Rewards RewardsOf(const Reward& reward);
/// Amounts add up.
void AddRewards(const protos::Rewards& more, protos::Rewards& rewards);

}  // namespace Stratolance::Local
