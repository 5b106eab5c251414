/*
 * Builds the summary of a lootbox from its rewards configuration: a row of cards with amounts and
 * two lines of text below them. Setup first removes the cards of the previous call, then adds
 * cards for items, guaranteed rarities, currencies and shards. Add records each card in shown,
 * which is how the next Setup finds what to remove. What can't be given as an amount goes into the
 * texts, as upgrade chances or as a list of possible prizes.
 */
#include "screens/lootbox/LootboxContentsView.h"

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/events/EventsData.h"
#include "data/items/ConsumableCollection.h"
#include "data/items/LootboxData.h"
#include "data/items/Rarity.h"
#include "libs/localization/LocalizationManager.h"
#include "ui/framework/RegularView.h"

namespace Stratolance {

const Engine::RegisterComponents<LootboxContentView, LootboxContentsView> registered;

static std::string ShortAmountRange(int64_t least, int64_t most) {
    // The finished texts are compared, not the numbers. Two different amounts that are shortened
    // to the same text therefore appear once instead of as a range.
    const std::string from = FormatUtils::FormatPowerOfThousandIntegerShort(least, 1, true, true),
                      to = FormatUtils::FormatPowerOfThousandIntegerShort(most, 1, true);
    return from == to ? to : FormatUtils::FormatRange(from, to);
}

void LootboxContentView::Setup(const std::string& picture, const std::string& backgroundPicture,
                               const std::string& amount, bool hasBonus) {
    icon->SetPicture(picture);
    background->SetPicture(backgroundPicture);
    amountText->SetText(amount);
    amountText->SetColor(hasBonus ? Engine::Color::Rgb(0x81E28C) : Engine::Color::White);
}

void LootboxContentsView::Describe(Engine::Fields& fields) {
    fields("cards", cards)("cardPrefab", cardPrefab)("chancesLabel", chancesLabel)("prizesText", prizesText);
    fields("supplyRushTitle", supplyRushTitle);
}

void LootboxContentsView::Add(const std::string& picture, const std::string& background, const std::string& amount,
                              bool hasBonus) {
    LootboxContentView& card = AddRow(*cardPrefab, cards->Owner());
    card.Setup(picture, background, amount, hasBonus);
    shown.push_back(&card.Owner());
}

void LootboxContentsView::Setup(const LootboxRewardsConfig& rewards, const ConsumableCollection& consumables,
                                const LootboxBonuses* bonuses) {
    using Dravo::LocalizationManager;
    const bool moreItems = bonuses && bonuses->items > 0;
    // The pointer itself is the flag: the title shows whenever bonuses are passed, even if none of
    // them is above zero.
    supplyRushTitle->Owner().SetActive(bonuses);
    // The exchange empties shown before the loop, so that the list doesn't keep references to
    // destroyed cards and Add starts from an empty one.
    for (auto& card : std::exchange(shown, {})) card->DestroyNow();

    if (rewards.consumablesAmount > 0) {
        Add("icon-items-bonus", "slot",
            "x" + FormatUtils::FormatPowerOfThousandIntegerShort(rewards.consumablesAmount, 1, true), moreItems);
    }
    // Counts the guaranteed items from rare upwards. Common isn't in the loop, so common items
    // remain part of the rest, to which the chances below apply.
    int guaranteed = 0;
    for (const char* rarity : {Rarity::Rare, Rarity::Epic, Rarity::Legendary}) {
        const int amount = rewards.GetGuaranteedAmountOfRarity(rarity);
        if (amount > 0)
            Add("icon-star", consumables.GetRarityBackground(rarity), "x" + std::to_string(amount), moreItems);
        guaranteed += amount;
    }
    // The maximum decides, not the minimum, so a range that starts at 0 still gets a card.
    if (rewards.maxHardCurrency > 0) {
        Add("icon-hard", "slot", ShortAmountRange(rewards.minHardCurrency, rewards.maxHardCurrency),
            bonuses && bonuses->hard > 0);
    }
    if (rewards.maxSoftCurrency > 0) {
        Add("icon-soft", "slot", ShortAmountRange(rewards.minSoftCurrency, rewards.maxSoftCurrency),
            bonuses && bonuses->soft > 0);
    }
    // Shards get a card only if at least one is certain. With a minimum of 0 and a maximum of 3,
    // they are named among the possible prizes instead.
    if (rewards.MinAmountOfGuaranteedShards() >= 1) {
        Add("shard_generic_rare", "slot",
            ShortAmountRange(rewards.MinAmountOfGuaranteedShards(), rewards.MaxAmountOfShards()));
    }

    std::string chances;
    // With 10 items, of which 1 rare and 1 epic are guaranteed, others is 8. If everything is
    // guaranteed, no chances are shown.
    if (const int others = rewards.consumablesAmount - guaranteed; others > 0) {
        const std::pair<const char*, const char*> colors[] = {
            {Rarity::Legendary, "#7AF6EC"}, {Rarity::Epic, "#CA87FF"}, {Rarity::Rare, "#E6663B"}};
        for (auto [rarity, color] : colors) {
            // The configured chance is a fraction: 0.25 becomes 25.
            const double percent = 100 * double(rewards.GetAdditionalItemChance(rarity));
            if (percent <= 0) continue;
            chances += " " + TextUtils::SetColor(
                                 LocalizationManager::GetLocalizedString(Engine::ToLower(rarity) + "UpgradeChance",
                                                                         FormatUtils::FormatDecimal(percent, 2)),
                                 color);
        }
        // The introduction with the number of items is added last, because only now is it known
        // whether any rarity has a chance. Each entry starts with a space, so the parts can simply
        // be joined.
        if (!chances.empty()) {
            chances = LocalizationManager::GetLocalizedString("numberOfItemsWithUpgradeChance", others) + chances;
        }
    }
    chancesLabel->SetText(chances);

    std::vector<std::string> prizes;
    const auto add = [&](const char* key) { prizes.push_back(LocalizationManager::GetLocalizedString(key)); };
    // One chance covers both patterns and decals, so it adds two names.
    if (rewards.patternDecalChance > 0) {
        add("lootboxPatterns");
        add("decals");
    }
    if (rewards.energyRefillChance > 0) add("fuelTitle");
    if (rewards.MinAmountOfGuaranteedShards() < 1 && rewards.MaxAmountOfShards() > 0) add("shards");
    prizesText->SetText(
        prizes.empty() ? ""
                       : LocalizationManager::GetLocalizedString("lootboxMayHold", FormatUtils::FormatInline(prizes)));
}

}  // namespace Stratolance
