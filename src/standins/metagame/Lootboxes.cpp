/*
 * Draws what a lootbox contains and makes sure that paint jobs in rewards are new to the player.
 * DrawLootbox settles on a quality that the content offers, picks the reward table for the
 * player's tier, and rolls currencies, items, a look and an energy refill from it. It leaves the
 * account untouched; OpenLootbox grants the result. WithNewLooks applies to rewards that already
 * name paint jobs, and shares AddLook with the lootboxes as the source of replacements. All random
 * numbers come from the current Engine::World, so one must be current during a draw.
 */
#include "standins/metagame/Lootboxes.h"

#include <array>

#include "data/PerTier.h"
#include "data/cosmetics/DecalData.h"
#include "data/cosmetics/MetagamePaintJob.h"
#include "data/cosmetics/PaintJobData.h"
#include "data/events/EventsData.h"
#include "data/items/ConsumablesData.h"
#include "data/items/LootboxData.h"
#include "data/items/Rarity.h"
#include "engine/world/World.h"
#include "protocol/Message.h"
#include "standins/metagame/Account.h"
#include "standins/metagame/ServerContent.h"

namespace Stratolance::Local {
namespace {

// Both ends are included: Range leaves out its upper end, hence the + 1. Callers that pick from a
// list pass size - 1 as `high` and must rule out an empty list first. The bounds are narrowed to
// int.
int64_t DrawAmount(int64_t low, int64_t high) {
    return Engine::World::Current().Randoms().Range(int(low), int(high) + 1);
}

/// Draws an item's rarity. Rarer ones come first, so they keep their chance even if all chances add up to more than 1.
const char* DrawRarity(const LootboxRewardsConfig& rewards) {
    float draw = Engine::World::Current().Randoms().Value();
    for (const char* rarity : {Rarity::Legendary, Rarity::Epic, Rarity::Rare}) {
        // Each chance takes its own slice of the range from 0 to 1. With chances of 0.1, 0.2 and
        // 0.3, a draw of 0.25 falls to 0.15 and then to -0.05, which makes it epic. What remains
        // after all three is common.
        draw -= rewards.GetAdditionalItemChance(rarity);
        if (draw < 0) return rarity;
    }
    return Rarity::Common;
}

/// Draws an item of this rarity, or any item if there is none. Empty if there are no items at all.
std::string DrawItem(const ConsumablesData& items, const std::vector<std::string>& ids, std::string_view rarity) {
    std::vector<std::string> candidates;
    for (const std::string& id : ids) {
        const ConsumableConfig* item = items.GetById(id);
        if (item && item->rarity == rarity) candidates.push_back(id);
    }
    // Ids without a config never become candidates, but the fallback picks from the whole list, so
    // it can return one of them.
    const auto& choice = candidates.empty() ? ids : candidates;
    return choice.empty() ? "" : choice[size_t(DrawAmount(0, int64_t(choice.size()) - 1))];
}

// A look is the pair of paint job and aircraft, so the same pattern on another aircraft counts as
// a different one.
template <class PaintJobs>
bool HasLook(const PaintJobs& paintJobs, std::string_view id, std::string_view aircraft) {
    return std::ranges::any_of(paintJobs, [&](auto& one) { return one.id() == id && one.aircraft_id() == aircraft; });
}

/// Returns whether a letter that the player can still claim contains the paint job.
bool AwaitsLook(const Account& player, std::string_view id, std::string_view aircraft) {
    return std::ranges::any_of(player.record.inbox().inboxes(), [&](auto& letter) {
        const bool isClaimable = letter.claimed_at() == Never && letter.expires_at() >= UnixNow();
        return isClaimable && HasLook(letter.rewards().paint_jobs(), id, aircraft);
    });
}

/// Adds a random pattern that the aircraft neither has nor gets with a letter. If there is none, adds a decal.
void AddLook(const ServerContent& content, const Account& player, const std::string& aircraft,
             const std::vector<std::string>& ids, protos::Rewards& contents) {
    // Also looks at `contents`, which aren't granted yet, so that one set of rewards doesn't get
    // the same pattern twice.
    const auto owned = [&](const std::string& id) {
        return HasLook(player.player.paint_jobs(), id, aircraft) || HasLook(contents.paint_jobs(), id, aircraft) ||
               AwaitsLook(player, id, aircraft);
    };
    std::vector<std::string> patterns, decals;
    for (auto& [id, pattern] : content.configs.PaintJobs().PaintJobs().patterns) {
        const bool inBoxes = pattern.availableInLootboxes && pattern.IsPurchaseable();
        // Without an aircraft there is nothing to paint, so no pattern qualifies and the choice
        // falls to the decals.
        if (inBoxes && pattern.tierToUnlock <= player.Tier() && !aircraft.empty() && !owned(id)) patterns.push_back(id);
    }
    // `ids` may mix decals with other consumables; only the decals can stand in for a look.
    std::ranges::copy_if(ids, std::back_inserter(decals),
                         [&](const std::string& id) { return content.configs.Decals().GetById(id) != nullptr; });
    const auto& choice = patterns.empty() ? decals : patterns;
    if (choice.empty()) return;
    const std::string& id = choice[size_t(DrawAmount(0, int64_t(choice.size()) - 1))];
    if (patterns.empty()) {
        // Decals are counted, not unique, so one that is already in the contents goes up by one.
        return Protocol::Set(*contents.mutable_consumables(), id, Protocol::ValueOf(contents.consumables(), id) + 1);
    }
    protos::PaintJob& pattern = *contents.add_paint_jobs();
    pattern.set_id(id);
    pattern.set_aircraft_id(aircraft);
    pattern.set_type(MetagamePaintJob::PatternType);
}

// Serves as the list for AddLook where no lootbox supplies one: decals that can be bought and are
// unlocked at the player's tier.
std::vector<std::string> DecalsOf(const ServerContent& content, const Account& player) {
    std::vector<std::string> ids;
    for (const DecalConfig* decal : content.configs.Decals().DecalItems()) {
        if (decal->IsPurchaseable() && decal->tierToUnlock <= player.Tier()) ids.push_back(decal->id);
    }
    return ids;
}

// The quality index is one higher than the enum value, which is also why WorthOf subtracts 1. So
// `>` includes BronzeWar itself.
bool IsOfWar(LootboxQuality quality) {
    return quality.GetQualityIndex() > LootboxQuality::BronzeWar;
}

/// Returns 0 for bronze lootboxes up to 4 for diamond ones. Those of clan wars are worth as much as the others.
int WorthOf(LootboxQuality quality) {
    if (quality == LootboxQuality::Tutorial) return 0;
    return quality.GetQualityIndex() - 1 - (IsOfWar(quality) ? LootboxQuality::BronzeWar : 0);
}

/// Returns how badly one quality replaces another. 0 is the best.
int DistanceBetween(LootboxQuality wanted, LootboxQuality other) {
    constexpr int Worse = 10, OfAnotherKind = 100;
    const int gain = WorthOf(other) - WorthOf(wanted);
    // For a wanted worth of 2, a box worth 4 is at distance 2, one worth 1 at 11, and one worth 2
    // of the other kind at 100. So a better box beats any worse one, and the same kind beats the
    // other kind whatever the worth.
    return (gain >= 0 ? gain : Worse - gain) + (IsOfWar(wanted) == IsOfWar(other) ? 0 : OfAnotherKind);
}

}  // namespace

// Returns the wanted quality if it is configured, otherwise the closest one by DistanceBetween.
// The tutorial box is returned only if it is asked for by name, never as a substitute. Empty if
// nothing suitable is configured.
std::optional<LootboxQuality> OfferedQuality(const ServerContent& content, std::string_view quality) {
    const LootboxData& lootboxes = content.configs.Lootbox();
    const LootboxQuality wanted = LootboxQuality::FromString(quality);
    if (lootboxes.TryGetQualityConfig(wanted)) return wanted;
    std::optional<LootboxQuality> closest;
    for (int value = LootboxQuality::Bronze; value <= LootboxQuality::DiamondWar; ++value) {
        const LootboxQuality other = LootboxQuality::Value(value);
        if (other == LootboxQuality::Tutorial || !lootboxes.TryGetQualityConfig(other)) continue;
        if (!closest || DistanceBetween(wanted, other) < DistanceBetween(wanted, *closest)) closest = other;
    }
    return closest;
}

// Rewards stay empty if no quality fits or if the tier has no reward table or no item list. The
// player is only read, for the tier, looks, selected aircraft and energy.
protos::Rewards DrawLootbox(const ServerContent& content, const Account& player, std::string_view quality) {
    protos::Rewards contents;
    const auto offered = OfferedQuality(content, quality);
    if (!offered) return contents;
    const LootboxQualityConfig& config = content.configs.Lootbox().GetQualityConfig(*offered);
    const LootboxRewardsConfig* configured = OfTier(config.tierRewards, player.Tier());
    const std::vector<std::string>* ids = OfTier(config.consumables, player.Tier());
    if (!configured || !ids) return contents;
    // A copy, because the supply rush changes the numbers for this draw only. It has to be applied
    // before the first roll, as everything below reads from `rewards`.
    LootboxRewardsConfig rewards = *configured;
    const auto rush = content.configs.Events().SupplyRushConfig();
    if (rush && rush->IsAvailable()) {
        rewards = rewards.ApplySupplyRushMultipliers(rush->metadata.GetByQualityId(quality));
    }

    contents.set_soft(DrawAmount(rewards.minSoftCurrency, rewards.maxSoftCurrency));
    contents.set_hard(DrawAmount(rewards.minHardCurrency, rewards.maxHardCurrency));
    for (const ShardDrawConfig& draw : rewards.ShardDrawConfigs()) {
        const int64_t amount = DrawAmount(draw.min, draw.max);
        // An amount of 0 leaves no entry for the currency.
        if (amount > 0) Protocol::Set(*contents.mutable_new_currencies(), draw.currencyId, amount);
    }
    // Guaranteed rarities come first and random ones fill up the rest. With one epic and two rare
    // items guaranteed and an amount of 5, two are drawn. If more are guaranteed than the amount,
    // all of them stay.
    std::vector<std::string> rarities;
    for (const char* rarity : {Rarity::Legendary, Rarity::Epic, Rarity::Rare, Rarity::Common}) {
        for (int i = rewards.GetGuaranteedAmountOfRarity(rarity); i > 0; --i) rarities.push_back(rarity);
    }
    while (int(rarities.size()) < rewards.consumablesAmount) rarities.push_back(DrawRarity(rewards));
    for (const std::string& rarity : rarities) {
        const std::string id = DrawItem(content.configs.Consumables(), *ids, rarity);
        if (id.empty()) continue;
        // The same item can be drawn repeatedly, so its count is raised instead of overwritten.
        const int amount = Protocol::ValueOf(contents.consumables(), id);
        Protocol::Set(*contents.mutable_consumables(), id, amount + 1);
    }
    if (Engine::World::Current().Randoms().Value() < rewards.patternDecalChance) {
        const auto selected = std::ranges::find_if(player.player.aircrafts(), [](auto& one) { return one.selected(); });
        // Comes on top of the consumables above. If no aircraft is selected, the empty id makes
        // AddLook choose a decal.
        AddLook(content, player, selected == player.player.aircrafts().end() ? "" : selected->aircraft_id(), *ids,
                contents);
    }
    // Players with full energy never get a refill, and no random number is used up for them.
    contents.set_energy_refill(!player.IsEnergyFull() &&
                               Engine::World::Current().Randoms().Value() < rewards.energyRefillChance);
    return contents;
}

// Draws before granting, so the contents depend on the account as it was before this box. Returns
// what was granted, for the caller to show or pass on.
protos::Rewards OpenLootbox(const ServerContent& content, Account& player, std::string_view quality) {
    protos::Rewards contents = DrawLootbox(content, player, quality);
    player.Grant(contents);
    return contents;
}

// Moves or replaces each paint job that the player already has; the other rewards stay, apart from
// decals that are added as replacements. If a player with aircraft A and B owns a pattern on A and
// gets it for A twice, the first goes to B and the second is replaced by AddLook.
protos::Rewards WithNewLooks(const ServerContent& content, const Account& player, protos::Rewards rewards,
                             std::string_view chosenAircraft) {
    // Has to be a copy, as the list is cleared and then refilled one by one. That way `lacksIt`
    // also sees the looks accepted so far.
    const auto looks = rewards.paint_jobs();
    rewards.clear_paint_jobs();
    for (protos::PaintJob look : looks) {
        const auto lacksIt = [&](std::string_view aircraft) {
            return !HasLook(player.player.paint_jobs(), look.id(), aircraft) &&
                   !HasLook(rewards.paint_jobs(), look.id(), aircraft) &&
                   (aircraft == chosenAircraft || !AwaitsLook(player, look.id(), aircraft));
        };
        // Only patterns can move to another aircraft. Other paint jobs keep theirs and are
        // replaced if the player has them.
        if (!lacksIt(look.aircraft_id()) && content.configs.PaintJobs().GetPatternById(look.id())) {
            const std::vector<std::string> owned = player.OwnedAircrafts();
            const auto other = std::ranges::find_if(owned, lacksIt);
            if (other != owned.end()) look.set_aircraft_id(*other);
        }
        // Checked again because the aircraft may have changed above.
        if (lacksIt(look.aircraft_id())) {
            *rewards.add_paint_jobs() = look;
        } else {
            // If there is neither a new pattern nor a decal, the look is dropped without a
            // replacement.
            AddLook(content, player, look.aircraft_id(), DecalsOf(content, player), rewards);
        }
    }
    return rewards;
}

}  // namespace Stratolance::Local
