/*
 * Turns the metadata and content of store products into localized texts, and builds the addresses
 * of the templates that show them. StoreItemHelper reads the metadata as JSON and answers missing
 * or unreadable entries with an empty or default text. OfferUtils goes through the items, reads
 * the facts about each and joins their names with OfferLine, either as a summary that names a kind
 * once or as a full list with amounts. Items that can't be described are left out. Nothing is kept
 * between calls.
 */
#include "screens/offers/OfferUtils.h"

#include <set>

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/PaintJobData.h"
#include "data/economy/RewardsCalendarData.h"
#include "data/economy/StoreItemMetadata.h"
#include "data/items/ConsumableCollection.h"
#include "libs/localization/CapitalText.h"
#include "libs/localization/LocalizationManager.h"
#include "screens/rewards/ShardCurrencyViewModel.h"
#include "store/catalogue/StoreContent.h"

namespace Stratolance {
namespace {

using Dravo::LocalizationManager;
using Dravo::LocalizationPreprocess;

/// A title in the metadata: a localization key and the keys of the texts to insert.
struct TitleInfo {
    std::string mainKey;
    std::vector<std::string> argKeys;
    void Describe(Engine::Fields& fields) { fields("mainKey", mainKey)("argKeys", argKeys); }
};

/// Joins parts in one line.
class OfferLine {
public:
    /// If isolated, each part has its own text direction. In Arabic, an amount would otherwise change places with the
    /// Roman numeral before it.
    explicit OfferLine(std::string_view separator, bool isolated = false) : separator(separator), isolated(isolated) {}
    void Add(const std::string& part) {
        if (!line.empty()) line += separator;
        // The two characters are Unicode's first strong isolate and pop directional isolate. They
        // enclose the part but not the separator, which follows the direction of the whole line.
        line += isolated ? "\u2068" + part + "\u2069" : part;
    }
    std::string Take() { return std::move(line); }

private:
    // Only a view, so the text must outlive this object. The callers pass literals.
    std::string_view separator;
    bool isolated;
    std::string line;
};

}  // namespace

namespace StoreItemHelper {

Engine::Json GetStoreProductMetadata(const Harrowen::Store::Models::Product& storeProduct) {
    // With exceptions turned off, broken JSON gives a discarded value. That isn't an object, so
    // like an array or a plain number it becomes null, and the other functions have just two cases
    // to handle.
    Engine::Json metadata = Engine::Json::parse(storeProduct.metadata, nullptr, false);
    return metadata.is_object() ? metadata : Engine::Json();
}

std::string GetText(const Engine::Json& metadata, const char* key) {
    // Only an object can be searched by key, so its type is checked here and again before the
    // result is used. A value of another type, such as a number, counts as missing.
    const auto found = metadata.is_object() ? metadata.find(key) : metadata.end();
    return metadata.is_object() && found != metadata.end() && found->is_string() ? found->get<std::string>() : "";
}

std::string GetOfferId(const Engine::Json& metadata) {
    const std::string id = GetText(metadata, "offerId");
    return id.empty() ? "IdNotFound" : id;
}

// A plain key wins over a title record, and the default is used only if both are missing. A record
// that is present but can't be read gives an empty title, not the default.
std::string GetOfferTitle(const Engine::Json& metadata) {
    const std::string key = GetText(metadata, "titleKey");
    if (!key.empty()) return CapitalText(key);
    if (metadata.is_object() && metadata.contains("title")) return GetTitle(metadata.at("title"));
    return CapitalText("limitedTimeOfferTitle");
}

std::string GetOfferSubtitle(const Engine::Json& metadata) {
    const std::string key = GetText(metadata, "subtitleKey");
    if (!key.empty()) return CapitalText(key);
    return metadata.is_object() && metadata.contains("subtitle") ? GetTitle(metadata.at("subtitle")) : "";
}

std::string GetTitle(const Engine::Json& titleObj) {
    TitleInfo title;
    try {
        // The server sends either the record itself or its JSON as a string.
        title = Engine::FromJson<TitleInfo>(titleObj.is_string() ? titleObj.get<std::string>() : titleObj.dump());
    } catch (const Engine::JsonError&) {
        return {};
    }
    if (title.mainKey.empty()) return {};
    std::vector<std::string> texts;
    for (auto& key : title.argKeys) {
        // Rank names are trimmed, so that blanks at their ends don't show up inside the title.
        texts.push_back(key.starts_with("rankName_") ? Engine::Trim(CapitalText(key, "")) : CapitalText(key));
    }
    // The texts are inserted in the order of argKeys, so that order has to suit the localized
    // string.
    return LocalizationManager::GetString(title.mainKey, LocalizationPreprocess::AllUpperCase,
                                          std::vector<Engine::FormatValue>(texts.begin(), texts.end()));
}

}  // namespace StoreItemHelper

namespace OfferUtils {

std::string GetOfferTemplateAddressableName(const std::string& templateName, OfferTemplateType type) {
    // Indexed by the enum's value, so the order must match OfferTemplateType: Popup is 1 and turns
    // "JetOffer" into "JetOffer_Popup".
    constexpr const char* Endings[] = {"_Card", "_Popup", "_Button"};
    return templateName + Endings[int(type)];
}

std::string BuildValueString(const Harrowen::Store::Models::Product& offerProduct) {
    const float ratio = offerProduct.discountRatio;
    // The ratio is the share of the value that is paid: 0.25 gives 1 / 0.25 = 4. Zero or less
    // gives 1, which also avoids dividing by zero.
    return LocalizationManager::GetLocalizedString("offerValue",
                                                   FormatUtils::FormatDecimal(ratio > 0 ? 1 / ratio : 1, 1));
}

std::string BuildRewardsString(const Harrowen::Store::Models::Product& offerProduct,
                               const RemoteConfigCollection& configCollection) {
    OfferLine line(" + ");
    std::set<std::string> listed;
    for (auto& item : offerProduct.content.items) {
        const auto facts = StoreItemMetadata::Read(item.metadata);
        if (!facts || facts->rewardKey.empty()) continue;
        std::string key = facts->rewardKey, text = LocalizationManager::GetLocalizedString(key);
        // Paint jobs are told apart by their aircraft. Two for the same aircraft share a key and
        // are listed once, while those for different aircraft are listed separately, each with the
        // first word of the aircraft's name. If the skin is unknown, the general key and text
        // remain.
        if (const SkinConfig* skin = key == "paintJob" ? configCollection.PaintJobs().GetSkinById(item.id) : nullptr) {
            key = skin->aircraft + "_paintJob";
            if (const Aircraft* aircraft = configCollection.Aircrafts().GetAircraftById(skin->aircraft)) {
                text += " " + TextUtils::GetFirstWord(aircraft->GetNameLocalized());
            }
        }
        if (!listed.insert(key).second) continue;
        line.Add(text);
        // The note shares the set with the reward keys, so it appears once however many items have
        // upgrades.
        if (facts->upgradeLevel >= 1 && listed.insert("upgradedParts").second) {
            line.Add(LocalizationManager::GetLocalizedString("upgradedParts"));
        }
    }
    // All currencies together add a single word, and amounts of zero don't count.
    if (std::ranges::any_of(offerProduct.content.currencies, [](auto& currency) { return currency.amount > 0; })) {
        line.Add(LocalizationManager::GetLocalizedString("currencies"));
    }
    return line.Take();
}

std::string BuildRewardsString(const Reward& reward, const ConsumableCollection& collection) {
    OfferLine line(" + ");
    for (auto& entry : reward.consumables) {
        // Entries with an amount of zero are treated like unknown consumables and add nothing.
        const Consumable* consumable = entry.amount ? collection.GetById(entry.itemId) : nullptr;
        if (consumable) line.Add(consumable->consumableDisplayInfo->GetNameLocalized());
    }
    if (!reward.currency.IsEmpty()) line.Add(LocalizationManager::GetLocalizedString("currencies"));
    return line.Take();
}

namespace {

// Tells the kind of an item by words within its keys. The first match wins, and whatever matches
// none is looked up as a consumable. Returns an empty text if the calendar or consumable is
// unknown, and the caller then leaves the item out.
std::string DescribeOfferItem(const Harrowen::Store::Models::Item& item, const StoreItemMetadata& facts,
                              const ConsumableCollection& consumables, const RemoteConfigCollection& configs) {
    const auto contains = [](const std::string& text, const char* word) { return text.find(word) != text.npos; };
    if (contains(facts.productKey, "aircraft")) {
        return LocalizationManager::GetLocalizedString("aircraftName_" + facts.aircraftId);
    }
    if (contains(facts.rewardKey, "paintJobs")) {
        return LocalizationManager::GetLocalizedString("paintJobName_" + item.id);
    }
    // The part after the first dot names the chest: "lootbox.rare" with an amount of 3 gives "3 "
    // and the text for "rareChest". A key without a dot goes on to the checks below.
    if (const size_t dot = facts.productKey.find('.');
        contains(facts.productKey, "lootbox") && dot != std::string::npos) {
        return std::to_string(facts.amount) + " " +
               LocalizationManager::GetLocalizedString(facts.productKey.substr(dot + 1) + "Chest");
    }
    if (contains(facts.productKey, "premiumCalendar")) {
        const RewardsCalendarTrack* calendar = configs.RewardsCalendar().GetPremiumCalendarByID(item.id);
        if (!calendar) return {};
        // A day has 86400 seconds, and the cast drops a started day: 216000 seconds are 2.5 days
        // and give 2.
        return LocalizationManager::GetLocalizedString("premiumCalendarInfo", int(calendar->rewards.size()),
                                                       int(calendar->activeDurationInSeconds / 86400));
    }
    const Consumable* consumable = consumables.GetById(item.id);
    if (!consumable) return {};
    const std::string name = consumable->consumableDisplayInfo->GetNameLocalized(LocalizationPreprocess::None);
    // Tier 0 has no numeral. An amount of 10 at tier 3 gives "10", the name and "III".
    const std::string tier = consumable->tier > 0 ? " " + FormatUtils::DecimalToRoman(consumable->tier) : "";
    return std::to_string(facts.amount) + " " + name + tier;
}

}  // namespace

std::string BuildFullRewardsString(const Harrowen::Store::Models::Product& offerProduct,
                                   const ConsumableCollection& consumableCollection,
                                   const RemoteConfigCollection& configCollection, bool& hasAircraft) {
    OfferLine line(", ", !LocalizationManager::IsSelectedLanguageLeftToRight());
    hasAircraft = false;
    bool partsListed = false;
    for (auto& item : offerProduct.content.items) {
        const auto facts = StoreItemMetadata::Read(item.metadata);
        if (!facts || facts->rewardKey.empty()) continue;
        // Once true it stays true for the later items. It is set even if the item gets no text
        // below.
        hasAircraft = hasAircraft || facts->productKey.find("aircraft") != std::string::npos;
        const std::string text = DescribeOfferItem(item, *facts, consumableCollection, configCollection);
        if (!text.empty()) line.Add(text);
        // Only the first item with an upgrade level adds this line, and the line shows its level.
        // The flag changes only when such an item is found, because the level is tested first.
        if (facts->upgradeLevel >= 1 && !std::exchange(partsListed, true)) {
            line.Add(LocalizationManager::GetLocalizedStringWithPreprocessing(
                "upgrade_parts_level_description", LocalizationPreprocess::CamelCase, facts->upgradeLevel));
        }
    }
    for (auto& currency : offerProduct.content.currencies) {
        if (currency.amount == 0) continue;
        // A currency is either a shard, whose name comes from its view model, or an ordinary one,
        // whose key is built from the type: "cash" becomes "cashCurrencyName".
        const Shard* shard = configCollection.Currencies().TryGetShard(currency.type);
        line.Add(FormatUtils::FormatInteger(currency.amount) + " " +
                 (shard ? ShardCurrencyViewModel(*shard, currency.amount, configCollection).DisplayFullName()
                        : LocalizationManager::GetLocalizedStringWithPreprocessing(currency.type + "CurrencyName",
                                                                                   LocalizationPreprocess::CamelCase)));
    }
    return line.Take();
}

}  // namespace OfferUtils
}  // namespace Stratolance
