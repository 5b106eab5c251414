/*
 * Reads and changes one player's stored account: money, items, aircraft, paint jobs, lootboxes,
 * energy and deliveries. ReadAccount decodes the stored bytes, and Account then works on the
 * decoded messages, throwing Refusal for requests that can't be met. Energy and deliveries need no
 * timer, because they are worked out from stored start times whenever they are asked for. Rewards
 * travel as messages: RewardsOf builds them from the configuration, AddRewards merges them,
 * OfOwnTier adapts their items, and Grant hands the parts to the methods that add them. The tier
 * affects prices and extras, and is only ever raised here.
 */
#include "standins/metagame/Account.h"

#include <algorithm>
#include <map>
#include <set>

#include "data/Services.h"
#include "data/aircraft/AircraftData.h"
#include "data/aircraft/EquippedAttributes.h"
#include "data/aircraft/MetagameAircraft.h"
#include "data/cosmetics/DecalData.h"
#include "data/cosmetics/PaintJobData.h"
#include "data/economy/EnergyData.h"
#include "data/economy/NewEconomyConfiguration.h"
#include "data/economy/Reward.h"
#include "data/economy/SkipDeliveryCostData.h"
#include "data/game/DivAduzData.h"
#include "data/items/ConsumablesData.h"
#include "data/items/ItemOfTier.h"
#include "data/items/LootboxData.h"
#include "data/progress/RankData.h"
#include "engine/base/Uuid.h"
#include "engine/world/World.h"
#include "protocol/Message.h"
#include "standins/metagame/Features.h"
#include "standins/metagame/Lootboxes.h"
#include "standins/metagame/ServerContent.h"

namespace Stratolance::Local {
namespace {

/// The time that was read last, and by how many seconds the clock has been set back since the server started.
struct Waiting {
    int64_t last = 0, putBack = 0;
};
const Engine::WorldLocal<Waiting> waiting;

}  // namespace

int64_t UnixNow() {
    return Services::UtcNow().ToUnixSeconds();
}
int64_t Today() {
    return UnixNow() / Day;
}
int64_t DayOf(Engine::DateTime time) {
    return time.ToUnixSeconds() / Day;
}
// Days are counted from 1970 in UTC, so this is midnight in UTC and not in the player's time zone.
// Exactly at midnight, it returns the next one, a whole day later.
int64_t NextMidnight() {
    return (Today() + 1) * Day;
}

// Returns nothing if the bytes can't be decoded. Otherwise, entries of paid_matches that aren't
// UUIDs are taken out, so that the field holds only matches afterwards.
std::optional<localserver::AccountRecord> ReadAccount(std::string_view stored) {
    auto record = Protocol::Decode<localserver::AccountRecord>(stored);
    if (!record) return record;
    // One earlier version stored the player's clock in this field.
    EraseIf(*record->mutable_paid_matches(), [&](const std::string& match) {
        if (Engine::IsUuid(match)) return false;
        // A clock in its own field takes precedence. Calling mutable_clock() also creates that
        // field, so if there are several such entries, only the first one is decoded.
        if (!record->has_clock()) Protocol::Decode(match, *record->mutable_clock());
        return true;
    });
    return record;
}

// Returns a time that never goes back, by adding up all the steps by which the clock was set back.
// If it read 1000 and now reads 940, putBack grows by 60 and the result is 1000 again; at 950, it
// is 1010. Steps forward are passed on as they are. On the first call, last is 0, so nothing is
// added.
int64_t SteadyUnixNow() {
    const int64_t now = UnixNow(), last = std::exchange(waiting->last, now);
    waiting->putBack += std::max<int64_t>(last - now, 0);
    return now + waiting->putBack;
}

Account::Account(const ServerContent& content, localserver::AccountRecord stored)
    : record(std::move(stored)), content(content) {}

std::string Account::NameForLog() const {
    constexpr size_t EnoughToBan = 8;
    return player.player_name() + " (" + Id().substr(0, EnoughToBan) + ")";
}

const Stratolance::Rank* Account::Rank() const {
    return content.configs.Ranks().GetByXp(XP());
}
// The configuration can switch the pass off for a tier. The stored end time stays, but the extra
// lootbox slots and energy charges that depend on this method are gone at once.
bool Account::HasDivAduzPass() const {
    return player.div_aduz_pass_until() > UnixNow() && content.configs.DivAduz().Enabled(true, Tier());
}
std::vector<std::string> Account::OwnedAircrafts() const {
    std::vector<std::string> ids;
    for (auto& aircraft : player.aircrafts()) ids.push_back(aircraft.aircraft_id());
    return ids;
}
bool Account::IsOwned(std::string_view aircraftId) const {
    return std::ranges::any_of(player.aircrafts(), [&](auto& one) { return one.aircraft_id() == aircraftId; });
}
bool Account::NeedsEnergy() const {
    return content.configs.Energy().Enabled();
}
// Looks only at the stored charges. Those that have become due since the last Recharge aren't
// counted.
bool Account::IsEnergyFull() const {
    return player.player_energy().charges() >= MaxCharges();
}
// Stricter than IsReady: with 5 seconds left, a delivery is already ready but still counts as
// running here.
bool Account::IsLootboxDeliveryRunning() const {
    return std::ranges::any_of(player.pending_deliveries(), [](auto& one) {
        return one.item_type() == DeliveryType::Lootbox && SecondsLeft(one) > 0;
    });
}
bool Account::IsUpgradeDeliveryRunning() const {
    return std::ranges::any_of(player.pending_deliveries(), [](auto& one) {
        return one.item_type() == DeliveryType::AircraftUpgrade && SecondsLeft(one) > 0;
    });
}

// Money

int64_t Account::Balance(std::string_view currency) const {
    if (currency == CurrencyType::Soft) return player.player_soft_currency();
    if (currency == CurrencyType::Hard) return player.player_hard_currency();
    return Protocol::ValueOf(player.player_currencies(), currency);
}

// The amount may be negative, which is how Debit takes money. The result isn't checked here, so
// anything that a player pays must go through Debit.
void Account::Credit(std::string_view currency, int64_t amount) {
    const int64_t balance = Balance(currency) + amount;
    if (currency == CurrencyType::Soft) {
        player.set_player_soft_currency(balance);
    } else if (currency == CurrencyType::Hard) {
        player.set_player_hard_currency(balance);
    } else if (amount != 0) {
        // Skipping zero avoids an entry for a currency that the player has never had.
        Protocol::Set(*player.mutable_player_currencies(), std::string(currency), balance);
    }
}

// Both checks come before the change, so a refused payment leaves the balance as it was. A
// negative amount must be refused, because subtracting it would add money.
void Account::Debit(std::string_view currency, int64_t amount) {
    if (amount < 0) throw Refusal(Codes::BadRequest, "There are no negative prices");
    if (amount > Balance(currency)) {
        throw Refusal(Codes::NotEnoughCurrency, "Not enough " + std::string(currency));
    }
    Credit(currency, -amount);
}

bool Account::CanPay(const Price& price) const {
    return Balance(price.Currency().type) >= price.Value(Tier());
}
// The price depends on the tier, which AddAircraft and AddExperience can raise. Pay before
// granting what was bought, so that the price is the one that CanPay has checked.
void Account::Pay(const Price& price) {
    Debit(price.Currency().type, price.Value(Tier()));
}

// Possessions

int Account::AmountOf(std::string_view itemId) const {
    for (auto& item : player.consumables()) {
        if (item.item_id() == itemId) return item.amount();
    }
    return 0;
}

// Adds items, or removes them if the amount is negative. Removing more than there are leaves 0:
// with 3 items, -5 gives 0 and not -2. An entry that has dropped to 0 stays in the list and is
// used again later, but no new entry is made for an amount of 0 or less.
void Account::AddItems(std::string_view itemId, int amount) {
    for (auto& item : *player.mutable_consumables()) {
        if (item.item_id() != itemId) continue;
        item.set_amount(std::max(0, Engine::AddSaturated(item.amount(), amount)));
        return;
    }
    if (amount <= 0) return;
    auto& item = *player.add_consumables();
    item.set_item_id(std::string(itemId));
    item.set_amount(amount);
}

// Unlike AddItems, refuses to take more than there are. A negative amount is refused too, since it
// would add items.
void Account::UseItems(std::string_view itemId, int amount) {
    if (amount < 0 || AmountOf(itemId) < amount) {
        throw Refusal(Codes::BadRequest, "Not enough items " + std::string(itemId));
    }
    AddItems(itemId, -amount);
}

protos::Aircraft* Account::FindAircraft(std::string_view aircraftId) {
    for (auto& aircraft : *player.mutable_aircrafts()) {
        if (aircraft.aircraft_id() == aircraftId) return &aircraft;
    }
    return nullptr;
}

// For an aircraft that the player owns, the result includes its upgrades and the paint job
// selected for it. For any other, it is the model's base attributes, or default values if the
// configuration doesn't know the model.
AircraftAttributes Account::AttributesOf(std::string_view aircraftId) const {
    const auto owned = std::ranges::find(player.aircrafts(), aircraftId, &protos::Aircraft::aircraft_id);
    if (owned == player.aircrafts().end()) {
        const Stratolance::Aircraft* model = content.configs.Aircrafts().GetAircraftById(aircraftId);
        return model ? model->baseAttributes : AircraftAttributes();
    }
    const auto paintJob = std::ranges::find_if(player.paint_jobs(), [&](const protos::PaintJob& one) {
        return one.selected() && one.aircraft_id() == aircraftId;
    });
    return EquippedAttributes(MetagameAircraft(*owned), content.configs,
                              paintJob == player.paint_jobs().end() ? std::string() : paintJob->id(), {}, true);
}

// If none is selected, falls back to the first one without marking it as selected.
protos::Aircraft& Account::SelectedAircraft() {
    for (auto& aircraft : *player.mutable_aircrafts()) {
        if (aircraft.selected()) return aircraft;
    }
    if (player.aircrafts().empty()) throw Refusal(Codes::BadRequest, "The player has no aircraft");
    return *player.mutable_aircrafts(0);
}

// Can be called again for an aircraft that is already owned: it returns that one with its upgrades
// untouched instead of adding a second. The tier is raised to the model's in both cases, but never
// lowered. An unknown model is refused before anything changes. A new aircraft isn't selected.
protos::Aircraft& Account::AddAircraft(std::string_view aircraftId) {
    const Stratolance::Aircraft* model = content.configs.Aircrafts().GetAircraftById(aircraftId);
    if (!model) throw Refusal(Codes::InvalidProduct, "There is no aircraft " + std::string(aircraftId));
    player.set_tier(std::max(player.tier(), model->tier));
    if (protos::Aircraft* owned = FindAircraft(aircraftId)) return *owned;
    protos::Aircraft& aircraft = *player.add_aircrafts();
    aircraft.set_id(Engine::NewUuid());
    aircraft.set_aircraft_id(model->id);
    for (auto& [part, level] : AircraftData::DefaultAircraftUpgrades()) {
        Protocol::Set(*aircraft.mutable_upgrades(), part, level);
    }
    return aircraft;
}

// Makes sure that the selected aircraft is one that the configuration knows, since a stored
// account may contain models that it no longer has. Keeps a valid selection; otherwise takes the
// first known aircraft the player owns, and if there is none, adds the first in the order of
// tiers.
void Account::FlyKnownAircraft() {
    const AircraftData& models = content.configs.Aircrafts();
    const auto isKnown = [&](const protos::Aircraft& one) { return models.GetAircraftById(one.aircraft_id()); };
    auto& owned = *player.mutable_aircrafts();
    if (std::ranges::any_of(owned, [&](auto& one) { return one.selected() && isKnown(one); })) return;
    const auto known = std::ranges::find_if(owned, isKnown);
    const auto all = models.GetAllAircraftsOrderedByTier();
    if (known == owned.end() && all.empty()) throw Refusal(Codes::InvalidProduct, "The configuration has no aircraft");
    // Both branches yield a reference to the element in the player's list. A copy would have
    // another address, and the comparison below would then select nothing.
    const protos::Aircraft& chosen = known == owned.end() ? AddAircraft(all.front()->id) : *known;
    for (auto& one : owned) one.set_selected(&one == &chosen);
}

// Paint jobs belong to one aircraft, so the same id can be in the list once for each aircraft.
// Selecting one first deselects the others of that aircraft and leaves other aircraft alone. If
// `selected` is false, the current selection stays, even if it is this paint job.
void Account::AddPaintJob(std::string_view paintJobId, std::string_view aircraftId, bool selected) {
    protos::PaintJob* added = nullptr;
    for (auto& paintJob : *player.mutable_paint_jobs()) {
        if (paintJob.aircraft_id() != aircraftId) continue;
        if (selected) paintJob.set_selected(false);
        if (paintJob.id() == paintJobId) added = &paintJob;
    }
    if (!added) {
        added = player.add_paint_jobs();
        added->set_id(std::string(paintJobId));
        added->set_aircraft_id(std::string(aircraftId));
        // An id that isn't among the patterns counts as a skin, even if the configuration doesn't
        // know it at all.
        const bool isPattern = content.configs.PaintJobs().GetPatternById(paintJobId);
        added->set_type(isPattern ? MetagamePaintJob::PatternType : MetagamePaintJob::SkinType);
    }
    if (selected) added->set_selected(true);
}

// A running pass is extended from its end, an expired one from now. With 2 days left, 30 more give
// 32; if it ended a week ago, they give 30.
void Account::AddPassTime(int64_t seconds) {
    player.set_div_aduz_pass_until(std::max(player.div_aduz_pass_until(), UnixNow()) + seconds);
}

// Only the new economy derives the tier from experience. The higher tier is kept, because an
// aircraft may already have raised it further than the experience would.
void Account::AddExperience(int64_t xp) {
    player.set_player_xp(player.player_xp() + xp);
    if (!content.configs.IsNewEconomyOn()) return;
    const int tier = content.configs.NewEconomyConfiguration()->CalculatePlayerTierBasedOnXP(player.player_xp());
    player.set_tier(std::max(player.tier(), tier));
}

void Account::RememberRank() {
    const Stratolance::Rank* rank = Rank();
    // An empty id stands for having no rank.
    record.set_rank(rank ? rank->id : "");
}

// Without an offered quality for Bronze, there are no slots at all, not even the extra ones of the
// pass.
int Account::LootboxSlots() const {
    if (!OfferedQuality(content, "Bronze")) return 0;
    const int extra = HasDivAduzPass() ? content.configs.DivAduz().GetByTier(Tier()).modifiers.lootboxExtraSlots : 0;
    return content.configs.Lootbox().InventoryLimit() + extra;
}

// Doesn't compare with LootboxSlots, so a caller that has to respect the limit must do so first.
// If OfferedQuality finds nothing for the quality, the requested one is used.
protos::Lootbox& Account::AddLootbox(std::string_view quality) {
    protos::Lootbox& box = *player.add_lootboxes();
    box.set_lootbox_id(Engine::NewUuid());
    box.set_quality(OfferedQuality(content, quality).value_or(LootboxQuality::FromString(quality)).Id());
    return box;
}

// Adds items under the ids they have in the message; use OfOwnTier first if they should fit the
// player's tier. Of each aircraft, only the key counts: upgrades in the message are ignored, and
// an aircraft that is already owned brings nothing more.
void Account::Grant(const protos::Rewards& rewards) {
    Credit(CurrencyType::Soft, rewards.soft());
    Credit(CurrencyType::Hard, rewards.hard());
    for (auto& currency : rewards.new_currencies()) Credit(currency.key(), currency.value());
    for (auto& item : rewards.consumables()) AddItems(item.key(), item.value());
    for (auto& aircraft : rewards.aircrafts()) AddAircraft(aircraft.key());
    for (auto& paintJob : rewards.paint_jobs()) {
        AddPaintJob(paintJob.id(), paintJob.aircraft_id(), paintJob.selected());
    }
    if (rewards.div_aduz_pass_time() != 0) AddPassTime(rewards.div_aduz_pass_time());
    if (rewards.energy_refill()) RefillEnergy();
    if (rewards.battle_pass_premium()) OpenPremiumLanes(content, *this);
}

std::string Account::ItemOfOwnTier(std::string_view itemId) const {
    return ItemOfTier(content.configs.Consumables(), itemId, Tier());
}

protos::Rewards Account::OfOwnTier(protos::Rewards rewards) const {
    // This must be a copy, because the field is cleared and filled again while the items are read.
    const auto items = rewards.consumables();
    rewards.clear_consumables();
    for (auto& item : items) {
        const std::string own = ItemOfOwnTier(item.key());
        // Several items can turn into the same one, so the amounts are added up: 2 of one tier and
        // 3 of another become 5, where simply setting the value would leave 3.
        Protocol::Set(*rewards.mutable_consumables(), own,
                      item.value() + Protocol::ValueOf(rewards.consumables(), own));
    }
    return rewards;
}

// Energy

int Account::MaxCharges() const {
    const int extra = HasDivAduzPass() ? content.configs.DivAduz().GetByTier(Tier()).modifiers.extraEnergyCharges : 0;
    return content.configs.Energy().MaxCharges() + extra;
}

// Adds the charges that have become due since the stored start time, one per interval. Charges
// above the maximum, such as those left over from a pass that has ended, are cut off.
void Account::Recharge() {
    protos::Energy& energy = *player.mutable_player_energy();
    const int64_t interval = content.configs.Energy().RemoteConfig().freeRechargeDurationSeconds;
    const int64_t missing = MaxCharges() - energy.charges();
    if (missing <= 0) return energy.set_charges(MaxCharges());
    // Without a positive interval nothing recharges for free, and the division below would be
    // impossible.
    if (interval <= 0) return;
    // A start time of 0 means that no recharge is running, so the energy counts as full. If the
    // maximum rises in this state, the additional charges are there at once.
    if (energy.free_recharge_started_at_unix() == 0) return energy.set_charges(MaxCharges());
    const int64_t passed = (UnixNow() - energy.free_recharge_started_at_unix()) / interval;
    const int64_t added = std::clamp<int64_t>(passed, 0, missing);
    energy.set_charges(energy.charges() + added);
    // The start moves on only by the intervals that were used, so the time already waited for the
    // next charge isn't lost. With 2 of 5 charges, an interval of 600 and a start 1500 seconds
    // ago, 2 charges are added and the start moves by 1200, which leaves 300 seconds that count
    // towards the next one.
    energy.set_free_recharge_started_at_unix(
        added == missing ? 0 : energy.free_recharge_started_at_unix() + added * interval);
}

bool Account::HasUnlimitedEnergy() const {
    return player.player_energy().unlimited_energy_until_unix() > UnixNow();
}

void Account::ConsumeEnergy(int charges) {
    if (!NeedsEnergy() || HasUnlimitedEnergy()) return;
    Recharge();
    protos::Energy& energy = *player.mutable_player_energy();
    // Only the first charge taken from full energy starts the recharge; a running one goes on
    // undisturbed. If the start stayed 0 here, the next Recharge would take the energy for full
    // and refill it.
    if (energy.charges() >= MaxCharges()) energy.set_free_recharge_started_at_unix(UnixNow());
    energy.set_charges(energy.charges() - charges);
}

// Keeps charges above the maximum, though the next Recharge cuts them off. The start time of 0
// ends a running recharge.
void Account::RefillEnergy() {
    protos::Energy& energy = *player.mutable_player_energy();
    energy.set_charges(std::max<int64_t>(energy.charges(), MaxCharges()));
    energy.set_free_recharge_started_at_unix(0);
}

// Deliveries

protos::PendingDelivery* Account::FindDelivery(std::string_view itemId) {
    for (auto& delivery : *player.mutable_pending_deliveries()) {
        if (delivery.item_id() == itemId) return &delivery;
    }
    return nullptr;
}

// Doesn't look for a delivery with the same item id. FindDelivery would return only the first of
// them, while EndDelivery removes them all.
protos::PendingDelivery& Account::StartDelivery(std::string_view itemId, std::string_view itemType, int64_t seconds) {
    protos::PendingDelivery& delivery = *player.add_pending_deliveries();
    delivery.set_item_id(std::string(itemId));
    delivery.set_item_type(std::string(itemType));
    delivery.set_created_at_unix(UnixNow());
    delivery.set_deliver_time(seconds);
    return delivery;
}

void Account::EndDelivery(std::string_view itemId) {
    EraseIf(*player.mutable_pending_deliveries(), [&](auto& delivery) { return delivery.item_id() == itemId; });
}

bool Account::IsReady(const protos::PendingDelivery& delivery) {
    // The game doesn't notice if its clock is up to 10 seconds ahead. The shortest deliveries take that long, and must
    // not be ready at once.
    constexpr int64_t Tolerance = 9;
    // A delivery of 10 seconds is not ready when it starts, but one second later.
    return SecondsLeft(delivery) <= Tolerance;
}

// An ended delivery stays in the list with 0 seconds left until EndDelivery removes it.
int64_t Account::SecondsLeft(const protos::PendingDelivery& delivery) {
    return std::max<int64_t>(delivery.created_at_unix() + delivery.deliver_time() - UnixNow(), 0);
}

int64_t Account::SkipPrice(int64_t seconds) const {
    // The price must not be higher than the game has shown, because the player may have no more than that. The server
    // rounds the remaining time up to whole seconds, and the game's clock may be a little ahead.
    constexpr int64_t Ahead = 2;
    // In the last 2 seconds, the cost is that of 0 seconds, never of a negative time.
    return content.configs.SkipDeliveryCosts().CalculateCost(float(std::max<int64_t>(seconds - Ahead, 0)));
}

// Runs the functions in KeptUpToDate one after the other, in the order of that list. They share
// one clock, which is made from the one in the record.
void Account::CatchUp() {
    const PlayersClock clock(*record.mutable_clock());
    for (auto* keep : KeptUpToDate) keep(content, *this, clock);
}

// Turns a reward from the configuration into the message that Grant takes. Paint jobs are not
// marked as selected, so granting them doesn't change what the player's aircraft look like.
// Aircraft get no id of their own here; AddAircraft creates one.
protos::Rewards RewardsOf(const Reward& reward) {
    protos::Rewards message;
    message.set_soft(reward.currency.soft);
    message.set_hard(reward.currency.hard);
    for (auto& [id, amount] : reward.currency.newCurrencies) {
        Protocol::Set(*message.mutable_new_currencies(), id, amount);
    }
    for (auto& item : reward.consumables) Protocol::Set(*message.mutable_consumables(), item.itemId, item.amount);
    for (auto& entry : reward.aircrafts) {
        protos::Aircraft aircraft;
        aircraft.set_aircraft_id(entry.aircraftId);
        for (auto& [part, level] : AircraftData::DefaultAircraftUpgrades()) {
            Protocol::Set(*aircraft.mutable_upgrades(), part, level);
        }
        Protocol::Set(*message.mutable_aircrafts(), entry.aircraftId, aircraft);
    }
    for (auto& entry : reward.paintJobs) {
        auto& paintJob = *message.add_paint_jobs();
        paintJob.set_id(entry.paintJob->id);
        paintJob.set_aircraft_id(entry.paintJob->aircraftId);
        paintJob.set_type(entry.paintJob->type);
    }
    message.set_div_aduz_pass_time(reward.divAduzPass);
    message.set_energy_refill(reward.energyRefill);
    message.set_battle_pass_premium(reward.battlePassPremium);
    return message;
}

// Adds the first rewards to the second. Amounts and pass time add up, while an aircraft in both
// stays a single one, and flags are set if either has them. Paint jobs may then be listed twice,
// which does no harm, because AddPaintJob finds the one it has already added. Both arguments must
// be different objects, since the loop over paint jobs would otherwise append to the list it
// reads.
void AddRewards(const protos::Rewards& more, protos::Rewards& rewards) {
    auto addUp = [](const auto& from, auto& to) {
        for (auto& entry : from) Protocol::Set(to, entry.key(), entry.value() + Protocol::ValueOf(to, entry.key()));
    };
    rewards.set_soft(rewards.soft() + more.soft());
    rewards.set_hard(rewards.hard() + more.hard());
    addUp(more.consumables(), *rewards.mutable_consumables());
    addUp(more.new_currencies(), *rewards.mutable_new_currencies());
    for (auto& aircraft : more.aircrafts())
        Protocol::Set(*rewards.mutable_aircrafts(), aircraft.key(), aircraft.value());
    for (auto& paintJob : more.paint_jobs()) *rewards.add_paint_jobs() = paintJob;
    rewards.set_div_aduz_pass_time(rewards.div_aduz_pass_time() + more.div_aduz_pass_time());
    rewards.set_energy_refill(rewards.energy_refill() || more.energy_refill());
    rewards.set_battle_pass_premium(rewards.battle_pass_premium() || more.battle_pass_premium());
}

}  // namespace Stratolance::Local
