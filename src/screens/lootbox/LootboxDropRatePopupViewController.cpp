/*
 * Turns the configuration of a lootbox into the texts of the drop rate popup. GetLootboxRewards
 * picks the rewards for the quality and the player's tier and applies a running supply rush. The
 * controller's Setup hands the result to the view, which fills its labels with the
 * LootboxDropRates functions. Those functions keep no state: they work only from their arguments
 * and the current localization.
 */
#include "screens/lootbox/LootboxDropRatePopupViewController.h"

#include <algorithm>

#include "core/utilities/ColorUtils.h"
#include "core/utilities/FormatUtils.h"
#include "core/utilities/LocalizationUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/GameCollections.h"
#include "data/PerTier.h"
#include "data/RemoteConfigCollection.h"
#include "data/events/EventsData.h"
#include "data/items/LootboxData.h"
#include "data/items/Rarity.h"

namespace Stratolance {
namespace {

const Engine::RegisterComponents<LootboxDropRatePopupView> registered;

// The view pairs this list with rarityTexts by index, so both must have the same order. It also
// sets the order of the lines for guaranteed items.
constexpr const char* LootboxRarities[] = {Rarity::Common, Rarity::Rare, Rarity::Epic, Rarity::Legendary};

std::string FirstUpper(std::string_view key) {
    return Dravo::LocalizationManager::GetLocalizedStringWithPreprocessing(
        key, Dravo::LocalizationPreprocess::FirstUpperCase);
}

std::string AmountRange(int64_t least, int64_t most) {
    const std::string from = FormatUtils::FormatInteger(least);
    // The numbers are compared here: 5 and 5 give a single figure, 5 and 10 give a range.
    return least == most ? from : FormatUtils::FormatRange(from, FormatUtils::FormatInteger(most), "-");
}

std::string CurrencyLine(const char* type, const char* color, const char* nameKey, int64_t least, int64_t most) {
    // A currency that the box can't contain gives an empty string instead of a blank line.
    // Otherwise the line brings its own line break, because the callers join the pieces without a
    // separator.
    if (most < 1) return {};
    return Engine::Format("{0} {1}: {2}\n", TextUtils::GetCurrencyIcon(type),
                          TextUtils::SetColor(FirstUpper(nameKey), color), AmountRange(least, most));
}

}  // namespace

std::string LootboxDropRates::FormatCurrencies(const LootboxRewardsConfig& config) {
    return CurrencyLine("soft", CurrencyType::SOFT_TEXT_COLOR, "coins", config.minSoftCurrency,
                        config.maxSoftCurrency) +
           CurrencyLine("hard", CurrencyType::HARD_TEXT_COLOR, "diamonds", config.minHardCurrency,
                        config.maxHardCurrency);
}

std::string LootboxDropRates::FormatShards(const LootboxRewardsConfig& config) {
    std::string text;
    for (const ShardDrawConfig& draw : config.ShardDrawConfigs()) {
        if (!draw.shard.IsGenericShard()) continue;
        const std::string rarity = Engine::ToLower(Engine::EnumName(draw.shard.rarity));
        // The pattern already contains the # of the color tag, so ToHex must return the digits
        // without it. The line break at the end lets the guaranteed items follow directly.
        text += Engine::Format("{0} <color=#{1}>{2} {3}</color>: {4}\n", TextUtils::GetShardIcon(draw.shard),
                               ColorUtils::ToHex(draw.shard.rarityColor), FirstUpper("shard"), FirstUpper(rarity),
                               AmountRange(draw.min, draw.max));
    }
    return text;
}

std::string LootboxDropRates::FormatGuaranteedItems(const LootboxRewardsConfig& config,
                                                    const ConsumableCollection& consumables) {
    using Dravo::LocalizationManager;
    std::vector<std::string> lines;
    // Counts the guaranteed items of the four rarities, so that the rest can be listed as rolls.
    int guaranteed = 0;
    for (const char* rarity : LootboxRarities) {
        const int amount = config.GetGuaranteedAmountOfRarity(rarity);
        if (amount < 1) continue;
        const std::string key = "chestContent_guaranteed" + std::string(rarity) + "Items";
        lines.push_back(LocalizationManager::GetLocalizedString(LocalizationUtils::GetKeyPluralized(key, amount),
                                                                amount,
                                                                ColorUtils::ToHex(consumables.GetRarityColor(rarity))));
        guaranteed += amount;
    }
    // With 8 items, of which 1 rare and 1 epic are guaranteed, 6 are left to be rolled. Without
    // any configured upgrade chance, this line is left out.
    if (const int others = config.consumablesAmount - guaranteed; !config.rarityUpgradeChance.empty() && others > 0) {
        lines.push_back(LocalizationManager::GetLocalizedString(
            LocalizationUtils::GetKeyPluralized("chestContent_itemRolls", others), others));
    }
    // A total helps only above several lines, since a single line already gives its own amount. In
    // the example of 8 items, the rare, epic and roll lines get the total of 8 above them. It is
    // inserted afterwards because the number of lines isn't known earlier.
    if (lines.size() > 1) {
        lines.insert(lines.begin(),
                     LocalizationManager::GetLocalizedString("chestContent_totalItems", config.consumablesAmount));
    }
    return Engine::Join(lines, "\n");
}

std::string LootboxDropRates::FormatChanceItemsForRarity(std::string_view rarity, const LootboxRewardsConfig& config,
                                                         const std::vector<std::string>& items,
                                                         const ConsumableCollection& consumables) {
    std::vector<std::string> names;
    for (const Consumable* item : consumables.GetConsumableListByRarity(rarity)) {
        // The collection lists the consumables of this rarity in the whole game. Those whose id
        // isn't in the box's own list are skipped.
        if (!std::ranges::count(items, item->id)) continue;
        const std::string tier = FormatUtils::DecimalToRoman(item->tier);
        // If the tier has no Roman numeral, the space before it is dropped too.
        names.push_back(item->consumableDisplayInfo->GetNameLocalized(Dravo::LocalizationPreprocess::None) +
                        (tier.empty() ? "" : " " + tier));
    }
    // Instance returns a pointer, which is checked before the language is read for the number
    // format.
    const auto* texts = Dravo::LocalizationManager::Instance();
    // The two values choose the form of the chance. With 2 guaranteed and no additional chance,
    // the text is x2. With 2 guaranteed and an additional chance of 0.05, it is a percentage, as
    // it is with none guaranteed, even if the chance is 0.
    const float additional = config.GetAdditionalItemChance(rarity);
    const int guaranteed = config.GetGuaranteedAmountOfRarity(rarity);
    // The chance is that of further items. Without any, it would look as if the guaranteed ones could be missing.
    const std::string chance =
        guaranteed > 0 && additional <= 0
            ? "x" + FormatUtils::FormatInteger(guaranteed)
            : Engine::FormatValue(double(additional))
                  .ToString("P", Engine::NumberCulture::Of(texts ? texts->SelectedLanguage() : ""));
    return Dravo::LocalizationManager::GetLocalizedString("chestContent_" + Engine::ToLower(rarity) + "ItemChance",
                                                          chance,
                                                          ColorUtils::ToHex(consumables.GetRarityColor(rarity))) +
           "\n<size=22>" + Engine::Join(names, " / ") + "</size>";
}

void LootboxDropRatePopupView::Describe(Engine::Fields& fields) {
    RegularView::Describe(fields);
    fields("closeButton", closeButton)("backdrop", backdrop)("headerText", headerText);
    fields("guaranteedRewardsText", guaranteedRewardsText)("rarityTexts", rarityTexts);
}

void LootboxDropRatePopupView::Setup(const Lootbox& lootbox, const LootboxRewardsConfig& config,
                                     const std::vector<std::string>& items, const ConsumableCollection& consumables) {
    using namespace LootboxDropRates;
    headerText->SetText(lootbox.GetBoxLocalizedDropRateHeader());
    // The three parts are joined without separators. This works because each line of the
    // currencies and shards ends with a line break.
    guaranteedRewardsText->SetText(FormatCurrencies(config) + FormatShards(config) +
                                   FormatGuaranteedItems(config, consumables));
    // The shorter list limits the loop. With three texts in the view, the legendary chances aren't
    // shown, and a fifth text would keep its content.
    for (size_t i = 0; i < std::min(rarityTexts.size(), std::size(LootboxRarities)); ++i) {
        rarityTexts[i]->SetText(FormatChanceItemsForRarity(LootboxRarities[i], config, items, consumables));
    }
}

std::optional<LootboxRewardsConfig> GetLootboxRewards(const ScreenServices& services, LootboxQuality quality) {
    const LootboxQualityConfig* config = services.configs.Lootbox().TryGetQualityConfig(quality);
    // Either step can come up empty: the quality may be missing from the configuration, or it may
    // have no rewards for this tier.
    const LootboxRewardsConfig* rewards =
        config ? OfTier(config->tierRewards, services.caches.player->Tier()) : nullptr;
    if (!rewards) return {};
    const auto rush = services.configs.Events().SupplyRushConfig();
    // Without an available supply rush that has a bonus for this quality, the plain rewards are
    // returned. They are returned by value, so the caller holds a copy and can't change the
    // configuration through it.
    if (!rush || !rush->IsAvailable() || !rush->metadata.HasBonus(quality.Id())) return *rewards;
    // HasBonus was checked above, so an entry for this quality exists here.
    return rewards->ApplySupplyRushMultipliers(rush->metadata.GetByQualityId(quality.Id()));
}

void LootboxDropRatePopupViewController::Setup(LootboxQuality quality) {
    const Lootbox* lootbox = collections.lootboxes.GetById(quality.Id());
    const auto rewards = GetLootboxRewards(*this, quality);
    // If the box or its rewards are unknown, the view isn't filled and keeps the texts it had.
    if (!lootbox || !rewards) return;
    // GetQualityConfig needs no check, because GetLootboxRewards has returned rewards only after
    // finding the configuration of the same quality.
    const auto* items = OfTier(configs.Lootbox().GetQualityConfig(quality).consumables, caches.player->Tier());
    // A tier without a list of consumables counts as an empty list: the rarity texts then show
    // chances but no item names.
    view->Setup(*lootbox, *rewards, items ? *items : std::vector<std::string>(), collections.consumables);
}

void LootboxDropRatePopupViewController::Present() {
    CloseOnClick({view->closeButton, view->backdrop});
}

}  // namespace Stratolance
