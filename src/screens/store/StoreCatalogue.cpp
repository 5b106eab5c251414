/*
 * Turns the server's list of shop sections into titles and offerings that the shop can draw.
 * GetStoreSections reads the metadata of a section and passes its id to StoreSectionBuilder, which
 * picks products from the purchasable items or the remote configuration, sorts them and makes
 * offerings of them. The choice and order of offerings are fixed at that moment, whereas the
 * content and subtitle functions read the services again when they are called, so prices, stocks
 * and timers stay current. Those functions refer to the services and hold copies of ids or
 * products, but don't refer to the builder, which is gone by then.
 */
#include "screens/store/StoreCatalogue.h"

#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/GameCollections.h"
#include "data/PerTier.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/economy/PurchasableData.h"
#include "data/economy/RewardsCalendarData.h"
#include "data/economy/StoreItemMetadata.h"
#include "data/events/EventsData.h"
#include "data/game/DivAduzData.h"
#include "data/items/ItemOfTier.h"
#include "data/items/LootboxData.h"
#include "data/items/LootboxUtils.h"
#include "data/items/Rarity.h"
#include "libs/clock/AppDateTime.h"
#include "libs/localization/CapitalText.h"
#include "libs/logging/Logger.h"
#include "metagame/consumables/MetagameConsumablesCache.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "metagame/store/MetagamePurchasableItemsCache.h"
#include "metagame/store/MetagameStoreCache.h"
#include "metagame/store/MetagameStoreRequestor.h"
#include "screens/common/TopBarViewController.h"
#include "screens/offers/OfferCellView.h"
#include "screens/offers/OfferUtils.h"
#include "store/catalogue/StoreContent.h"

namespace Stratolance {
namespace {

using Dravo::LocalizationManager;
using StoreModelProduct = Harrowen::Store::Models::Product;
using StoreProduct = StoreItems::StoreProduct;

template <class... Arguments>
std::string StoreText(std::string_view key, const Arguments&... arguments) {
    return LocalizationManager::GetLocalizedString(key, arguments...);
}

// `type` is one of the CurrencyType names, which selects the icon in front of the amount.
std::string WithCurrency(const char* type, int64_t amount) {
    return TextUtils::GetCurrencyIcon(type) + " " + FormatUtils::FormatInteger(amount);
}

// Parses without exceptions: malformed text gives a discarded value, which is not an object.
// Callers therefore have to test is_object() before they look up a key.
Engine::Json MetadataOf(const std::string& text) {
    return Engine::Json::parse(text, nullptr, false);
}

// Looks the id up with the player's current tier, so the result can differ after the player
// advances. The result may be null, and callers have to check it.
const Consumable* ConsumableOf(const ScreenServices& services, const std::string& id) {
    return services.collections.consumables.GetByIdAndTryWithTier(id, services.caches.player->Tier());
}

/// Builds the sections of the shop, with the functions that update their cells later.
class StoreSectionBuilder {
public:
    // The builder lives only as long as GetStoreSections runs. Functions stored in an offering
    // must therefore capture `services` by reference under its own name, as they do below, and not
    // `this`.
    explicit StoreSectionBuilder(const ScreenServices& services) : services(services) {}

    // Maps the section ids of the server to builders. An unknown id gives a section without
    // offerings, which GetStoreSections drops, so the server can list sections that this code
    // doesn't support.
    StoreSectionContent Build(const std::string& sectionId) const {
        if (sectionId == "Welcome") return Welcome();
        if (sectionId == "SpecialOffer") return Offers(StoreCellType::Offers, "offers", "offer");
        if (sectionId == "PremiumCalendar") {
            return Offers(StoreCellType::PremiumCalendar, "premiumCalendars", "premiumcalendar");
        }
        if (sectionId == "FreeItem") return FreeItem();
        if (sectionId == "DivAduz") return DivAduz();
        if (sectionId == "Missile") return Consumables(StoreCellType::Missiles, "missiles", "consumable.missile");
        if (sectionId == "Countermeasure") {
            return Consumables(StoreCellType::Countermeasures, "countermeasures", "consumable.countermeasure");
        }
        if (sectionId == "Lootbox") return Lootboxes();
        if (sectionId == "HardCurrency")
            return CurrencyPacks(StoreCellType::HardCurrency, "diamonds", "hardpack", true);
        if (sectionId == "SoftCurrency") return CurrencyPacks(StoreCellType::SoftCurrency, "coins", "softpack", false);
        return {};
    }

private:
    // Requires that the purchasable items are loaded. GetStoreSections returns before it creates a
    // builder if they are not.
    const StoreItems& Items() const { return *services.caches.purchasableItems->StoreItems(); }

    // Finds products by a word anywhere in their sku, with case taken into account. The result has
    // the order of the collection, so callers that need a certain order sort it themselves.
    static std::vector<StoreProduct> WithSku(const StoreItems::ById<StoreProduct>& products, std::string_view word) {
        std::vector<StoreProduct> found;
        for (auto& [id, product] : products) {
            if (product->price.sku.find(word) != std::string::npos) found.push_back(product);
        }
        return found;
    }

    /// Returns the content of a card whose item has gone since the section was built.
    static StoreCellContent SoldOut() { return {"", "", "", CapitalText("soldOut"), "", "", false}; }

    /// Returns a portrait for missiles and an icon for other items.
    static std::string PictureOf(const ConsumableDisplayInfo& info, std::string_view id) {
        // The tier is removed from the id first, so that a missile has the same portrait name in
        // all tiers.
        return info.Type() == ConsumableType::Missile ? Consumable::RemoveTierFromId(id) + "_Portrait" : info.Icon();
    }

    // Returns the bonus for the player's first currency pack, as a share of its amount. 0 if they have used it, or if
    // it is too small to be shown.
    static double FirstPackBonus(const ScreenServices& services, bool hard) {
        const auto& bonus = services.configs.Purchasables().MultiplyFirstCurrencyPackPurchase();
        const MetagamePlayerCache& player = *services.caches.player;
        // The player cache has one flag for each currency, so buying a first pack of diamonds
        // leaves the bonus for coins as it is.
        if (!bonus.enabled || !(hard ? player.FirstHardCurrencyPack() : player.FirstSoftCurrencyPack())) return 0;
        return bonus.multiplier < 0.00001 ? 0 : bonus.multiplier;
    }

    // Builds the section for diamonds or coins. `word` selects the packs by sku, and `hard`
    // decides the currency, the pictures, the glow and which first purchase bonus applies.
    StoreSectionContent CurrencyPacks(StoreCellType type, const char* titleKey, std::string_view word,
                                      bool hard) const {
        StoreSectionContent section{type, CapitalText(titleKey), {}, {}};
        // Evaluated again on each call, so the subtitle disappears once the bonus has been used.
        section.subtitle = [&services = services, hard] {
            return FirstPackBonus(services, hard) > 0 ? StoreText("firstCurrencyPurchaseBonusSubtitle") : "";
        };
        std::vector<StoreProduct> packs = WithSku(Items().iaps, word);
        // Skus are compared as text in descending order, so a sku that ends in 3 comes before one
        // that is the same but ends in 2.
        std::stable_sort(packs.begin(), packs.end(), [](auto& a, auto& b) { return a->price.sku > b->price.sku; });
        const char* currency = hard ? CurrencyType::Hard : CurrencyType::Soft;
        // Starts one too high because the loop decrements it before use. With 4 packs the pictures
        // are 4, 3, 2, 1. With 8 packs the numbers 8 and 7 are clamped, which gives 6, 6, 6, 5, 4,
        // 3, 2, 1.
        int number = int(packs.size()) + 1;
        for (const StoreProduct& pack : packs) {
            constexpr int Pictures = 6;
            const std::string picture =
                (hard ? "diamonds-" : "coins-") + std::to_string(std::clamp(--number, 1, Pictures));
            const auto& currencies = pack->content.currencies;
            const auto found =
                std::find_if(currencies.begin(), currencies.end(), [&](auto& one) { return one.type == currency; });
            // A pack that doesn't contain the section's currency is left out. Its picture number
            // has been used up by then, so the pictures of the packs after it don't move up.
            if (found == currencies.end()) continue;
            const int64_t amount = found->amount;
            section.offerings.push_back(
                {pack->id, StoreRoad::Iap, [&services = services, pack, amount, hard, picture] {
                     // Read at the time of the call, not when the section is built, so that the
                     // cell loses its bonus after the first purchase.
                     const double bonus = FirstPackBonus(services, hard);
                     StoreCellContent cell{picture, FormatUtils::FormatInteger(amount)};
                     cell.glow = Engine::Color::Rgb(hard ? 0x3CC4FF : 0xFFC23D).WithAlpha(0.3f);
                     // With an amount of 1000 and a bonus of 0.5, the detail adds 500 and the tag
                     // shows a factor of 1.5. The bonus is a share of the amount, hence the 1 that
                     // is added for the tag.
                     if (bonus > 0) {
                         cell.detail = TextUtils::SetColor(
                             "+ " + FormatUtils::FormatInteger(RoundUp(double(amount) * bonus)), "#ccc");
                         cell.tag = FormatUtils::FormatDecimal(1 + bonus, 2) + "X " + StoreText("onceOnly");
                     }
                     cell.price = services.requestors->store->PriceOf(*pack);
                     return cell;
                 }});
        }
        return section;
    }

    // Builds a section of offers that are drawn with their own templates. It serves both special
    // offers and premium calendars, which differ in the word searched for in the sku.
    StoreSectionContent Offers(StoreCellType type, const char* titleKey, std::string_view word) const {
        StoreSectionContent section{type, CapitalText(titleKey), {}, {}};
        std::vector<StoreProduct> offers = WithSku(Items().offers, word);
        // Offers that started earlier come first. The sort is stable, so offers with the same
        // start keep the order in which they were found.
        std::stable_sort(offers.begin(), offers.end(),
                         [](auto& a, auto& b) { return a->availabilityStart < b->availabilityStart; });
        for (const StoreProduct& offer : offers) {
            // The content function asks CurrentOffer for the offer on each call. The `offer` field
            // and the `build` function below keep the product that was found when the section was
            // built.
            StoreOffering offering{offer->id, StoreRoad::Iap, [&services = services, offer] {
                                       return DescribeOffer(services, *CurrentOffer(services, offer));
                                   }};
            offering.hasInfo = true;
            offering.offer = offer;
            // The metadata of the offer names its template under "prefabKey", so the server
            // decides how the card looks.
            offering.templateName = OfferUtils::GetOfferTemplateAddressableName(
                StoreItemHelper::GetText(StoreItemHelper::GetStoreProductMetadata(*offer), "prefabKey"),
                OfferTemplateType::Card);
            offering.build = [&services = services, offer](OfferCellView& cell) { cell.Setup(services, *offer); };
            section.offerings.push_back(std::move(offering));
        }
        return section;
    }

    // Offers the reward for a first purchase. The section is empty, and so isn't shown, for
    // players who have already paid, while the bonus is disabled, or if it isn't valid for the
    // time at which the account was created.
    StoreSectionContent Welcome() const {
        const auto& bonus = services.configs.Purchasables().RewardOnFirstPurchase();
        const MetagamePlayerCache& player = *services.caches.player;
        if (player.IsPayingUser() || !bonus.enabled || !bonus.IsValid(player.CreatedAt())) return {};
        StoreSectionContent section{StoreCellType::Welcome, CapitalText("firstPurchaseStoreSection"), {}, {}};
        // This card stands for a bonus and not for a product, so `offer` stays null and the id is
        // a fixed name.
        StoreOffering offering;
        offering.id = "FirstPurchaseBonusOffer";
        offering.content = [&services = services] { return DescribeFirstPurchaseBonus(services); };
        offering.templateName =
            OfferUtils::GetOfferTemplateAddressableName("FirstPurchaseBonusView", OfferTemplateType::Card);
        offering.build = [&services = services](OfferCellView& cell) {
            // The cast throws std::bad_cast if the template has another kind of view. The template
            // name above and this type have to be changed together.
            dynamic_cast<FirstPurchaseOfferCellView&>(cell).SetupWithRewards(services);
        };
        section.offerings.push_back(std::move(offering));
        return section;
    }

    // Builds a section with a single offering, the current free item. The item is either an amount
    // of currency or a consumable, and its type field holds the currency name or the consumable's
    // id.
    StoreSectionContent FreeItem() const {
        if (!services.caches.store->FreeItem()) return {};
        StoreSectionContent section{StoreCellType::FreeItems, CapitalText("free"), {}, {}};
        const std::string& type = services.caches.store->FreeItem()->type;
        const bool isCurrency = type == CurrencyType::Hard || type == CurrencyType::Soft;
        // Logged here, once per build, rather than in the content function, which is called
        // regularly and would repeat the message.
        if (!isCurrency && !ConsumableOf(services, type)) {
            Logger::LogError("[Free Item] consumable id not found: " + type);
        }
        section.offerings.push_back(
            {"freeItem", StoreRoad::FreeItem, [&services = services] {
                 // The item is looked up again on each call because the cache may have dropped or
                 // replaced it since the section was built.
                 if (!services.caches.store->FreeItem()) return SoldOut();
                 const StoreFreeItem& item = *services.caches.store->FreeItem();
                 StoreCellContent cell;
                 if (item.type == CurrencyType::Hard || item.type == CurrencyType::Soft) {
                     const bool hard = item.type == CurrencyType::Hard;
                     cell = {hard ? "icon-hard" : "icon-soft", StoreText(hard ? "diamonds" : "coins")};
                     cell.detail = WithCurrency(item.type.c_str(), item.amount);
                     cell.background = hard ? "frame-diamonds" : "frame-coins";
                     cell.flat = true;
                 } else if (const Consumable* consumable = ConsumableOf(services, item.type)) {
                     const ConsumableDisplayInfo& info = *consumable->consumableDisplayInfo;
                     cell = {PictureOf(info, item.type), info.GetNameLocalized(Dravo::LocalizationPreprocess::None),
                             "x" + FormatUtils::FormatInteger(item.amount)};
                     cell.background = info.Background();
                     // Missiles have portraits that extend beyond the frame, while the other
                     // consumables have plain icons that belong inside it.
                     cell.flat = info.Type() != ConsumableType::Missile;
                     cell.tier = consumable->tier;
                 }
                 cell.glow = Engine::Color::Rgb(0x3CC4FF).WithAlpha(0.3f);
                 // Once the refresh time has passed, the difference is zero or negative and the
                 // note stays empty, so the cell doesn't count below zero.
                 const Engine::TimeSpan left = item.refreshAt - AppDateTime::UtcNow();
                 if (left > Engine::TimeSpan()) cell.note = StoreText("refreshesIn", FormatUtils::TimeSpanShort(left));
                 // A claimed item stays visible with its button disabled, so the player can still
                 // read when the next one arrives.
                 cell.price = CapitalText(item.claimed ? "claimed" : "claim");
                 cell.available = !item.claimed;
                 cell.isFree = true;
                 return cell;
             }});
        return section;
    }

    // Builds the section for memberships: the free trial first, if there is one, then the passes
    // on sale. It is empty if the configuration disables the club for this player's pass and tier.
    StoreSectionContent DivAduz() const {
        const DivAduzData& club = services.configs.DivAduz();
        const MetagamePlayerCache& player = *services.caches.player;
        if (!club.Enabled(player.HasDivAduzPass(), player.Tier())) return {};
        StoreSectionContent section{StoreCellType::DivAduzPass, CapitalText("divAduzPass"), {}, {}};
        // Captures the player cache itself, which has to stay the same object for as long as the
        // section is used. The remaining time is computed on each call, and is shown while the
        // pass is active.
        section.subtitle = [&player] {
            const Engine::TimeSpan left = player.DivAduzPassUntil() - AppDateTime::UtcNow();
            return player.HasDivAduzPass()
                       ? TextUtils::GetIconMesh("icon-clock") + " " + FormatUtils::TimeSpanShort(left)
                       : "";
        };
        // The trial has a card of its own only without the new popup. The section is built with it
        // only if the player can still activate it.
        if (!club.UseNewPopup() && club.FreeTrial().enabled && player.CanActivateDivAduzFreeTrial()) {
            section.offerings.push_back(
                {"divAduzFreeTrial", StoreRoad::DivAduzFreeTrial, [&services = services] {
                     StoreCellContent cell =
                         MembershipCell(services, services.configs.DivAduz().FreeTrial().duration, "FreeTrial");
                     // Checked again on each call, so that a trial activated while the shop is
                     // open changes to claimed. The caption below depends on this value, so it has
                     // to be set first.
                     cell.available = services.caches.player->CanActivateDivAduzFreeTrial();
                     cell.price = CapitalText(cell.available ? "freeTrial" : "claimed");
                     cell.isFree = true;
                     return cell;
                 }});
        }
        for (const StoreProduct& pass : WithSku(Items().iaps, "divaduz")) {
            // With the new popup only subscriptions are listed, and without it only products of
            // other types. Passes without items are skipped because the metadata is read from the
            // first item.
            if ((pass->type == "subscription") != club.UseNewPopup() || pass->content.items.empty()) continue;
            // Read the JSON directly, because memberships have metadata that other items don't have.
            const Engine::Json metadata = MetadataOf(pass->content.items[0].metadata);
            // The order of the tests matters: text that couldn't be parsed fails is_object(), and
            // the type is tested only once the key is known to exist. A bad pass is logged and
            // skipped, and the others are still listed.
            if (!metadata.is_object() || !metadata.contains("durationInSeconds") ||
                !metadata.at("durationInSeconds").is_number_integer()) {
                Logger::LogError("Failed to parse Div Aduz store item.");
                continue;
            }
            const int64_t duration = metadata.at("durationInSeconds").get<int64_t>();
            section.offerings.push_back(
                {pass->id, StoreRoad::DivAduz,
                 [&services = services, pass, duration] {
                     StoreCellContent cell = MembershipCell(services, duration, "Pass");
                     cell.price = services.requestors->store->PriceOf(*pass);
                     // The terms of a subscription have to be visible beside its button.
                     if (pass->type == "subscription" && !services.caches.player->HasDivAduzPass()) {
                         // Separates weekly from monthly terms. A pass of 7 days lasts 604800
                         // seconds, less than the 1209600 of a fortnight, and gets the weekly
                         // text. One of 30 days lasts 2592000 seconds and gets the monthly text.
                         constexpr int64_t Fortnight = 14 * 86400;
                         // The terms contain the price, so cell.price has to be set before this.
                         cell.note = StoreText(
                             duration < Fortnight ? "divAduzWeeklyPlanDescription" : "divAduzMonthlyPlanDescription",
                             cell.price);
                     }
                     return cell;
                 },
                 true});
        }
        return section;
    }

    /// `kind` is the end of the title's localization key: "Pass" or "FreeTrial".
    static StoreCellContent MembershipCell(const ScreenServices& services, int64_t duration, const std::string& kind) {
        // 604800 seconds are 7 days, which selects the "Plural" key, and 86400 seconds are 1 day,
        // which selects "Singular". The parts of the key are joined here, so a search for the
        // whole key won't find this use.
        const double days = double(duration) / 86400;
        const std::string shown = FormatUtils::FormatDecimal(days, 0);
        const std::string title = std::string("divAduzStoreItemTitle") + (days < 2 ? "Singular" : "Plural") + kind;
        StoreCellContent cell{"icon-ace-club-gold", CapitalText(title, shown)};
        cell.glow = Engine::Color::Rgb(0xFFC23D).WithAlpha(0.3f);
        // Perks depend on the tier, so the list can change when the player advances.
        const PerkModifiers& perks = services.configs.DivAduz().GetByTier(services.caches.player->Tier()).modifiers;
        // Appends one line for a perk and leaves out perks that are zero or negative. The line
        // break goes before each line but the first, so the text doesn't end with one.
        auto add = [&](const char* perk, double amount) {
            if (amount <= 0) return;
            cell.detail += (cell.detail.empty() ? "" : "\n") +
                           StoreText(std::string("divAduzPerk_") + perk, FormatUtils::FormatDecimal(amount, 0));
        };
        add("SuperFuel", perks.extraEnergyCharges);
        // Discounts and bonuses are configured as shares and shown as percentages: 0.25 becomes
        // 25. The fuel charges and the extra slots are plain numbers and aren't multiplied.
        add("ImprovedWorkshop", perks.upgradeDurationDiscount * 100);
        add("SupplyMastery", perks.lootboxOpeningDurationDiscount * 100);
        add("AceBonus", perks.matchSoftCurrencyBonus * 100);
        add("LargerInventory", perks.lootboxExtraSlots);
        return cell;
    }

    // Finds the products whose id starts with the prefix. The pointers lead into the current
    // configuration, so they may be used while a section is built but must not be stored in its
    // functions, which keep the id instead.
    std::vector<const Product*> DirectPurchases(std::string_view prefix) const {
        std::vector<const Product*> found;
        for (auto& [id, product] : services.configs.Purchasables().DirectPurchases()) {
            if (id.starts_with(prefix)) found.push_back(&product);
        }
        return found;
    }

    // Prices can differ by tier, so the value is taken for the player's current one.
    static std::string PriceFor(const ScreenServices& services, const Price& price) {
        return WithCurrency(price.Currency().type.c_str(), price.Value(services.caches.player->Tier()));
    }

    // Builds the section for missiles or countermeasures from the configured direct purchases.
    // Products that contain no consumable, or one that the collection doesn't know, are left out.
    StoreSectionContent Consumables(StoreCellType type, const char* titleKey, std::string_view prefix) const {
        StoreSectionContent section{type, CapitalText(titleKey), {}, {}};
        // The subtitle tells how many countermeasures the player may own. It is empty if there is
        // no positive limit.
        if (type == StoreCellType::Countermeasures) {
            section.subtitle = [&services = services] {
                const int* limit =
                    services.configs.Purchasables().Limits().consumables.Find(Consumable::CountermeasureType);
                return limit && *limit > 0 ? StoreText("storeLimit", FormatUtils::FormatInteger(*limit)) : "";
            };
        }
        std::vector<std::pair<int, std::string>> packs;
        for (const Product* product : DirectPurchases(prefix)) {
            if (product->reward.consumables.empty()) continue;
            const ConsumableDisplayInfo* info =
                services.collections.consumables.GetConsumableDisplayInfoById(product->reward.consumables[0].itemId);
            // The rarity index is negated so that the ascending sort below puts the rarest first:
            // indices 1 and 3 become -1 and -3, and -3 comes first. Packs of equal rarity keep
            // their configured order.
            if (info) packs.emplace_back(-Rarity::GetRarityIndex(info->Rarity()), product->id);
        }
        std::stable_sort(packs.begin(), packs.end(), [](auto& a, auto& b) { return a.first < b.first; });
        for (auto& [rarity, id] : packs) {
            // The id is copied into the function, since `packs` is destroyed when this method
            // returns.
            section.offerings.push_back({id, StoreRoad::DirectPurchase,
                                         [&services = services, id = id] { return ConsumableCell(services, id); }});
        }
        return section;
    }

    // Describes a consumable by looking up its product, stock and limit again on each call. If the
    // product or its item can't be found any more, the card is shown as sold out.
    static StoreCellContent ConsumableCell(const ScreenServices& services, const std::string& id) {
        // The configuration may have been replaced since the section was built.
        const Product* product = services.configs.Purchasables().GetProductById(id);
        if (!product || product->reward.consumables.empty()) return SoldOut();
        const RewardConsumable& sold = product->reward.consumables[0];
        const ConsumableDisplayInfo* info = services.collections.consumables.GetConsumableDisplayInfoById(sold.itemId);
        if (!info) return SoldOut();
        const int tier = services.caches.player->Tier();
        // Counts the item in the player's current tier, the tier that the card shows.
        const int owned =
            services.caches.consumables->GetAmount(ItemOfTier(services.configs.Consumables(), sold.itemId, tier));
        const bool missile = info->Type() == ConsumableType::Missile;
        const char* kind = missile ? Consumable::MissileType : Consumable::CountermeasureType;
        const int* limit = services.configs.Purchasables().Limits().consumables.Find(kind);

        StoreCellContent cell{PictureOf(*info, sold.itemId),
                              info->GetNameLocalized(Dravo::LocalizationPreprocess::None),
                              "x" + FormatUtils::FormatInteger(sold.amount)};
        cell.description = info->GetShortDescriptionLocalized();
        cell.tier = tier;
        cell.background = info->Background();
        cell.flat = !missile;
        cell.note = StoreText("ownedAmount", FormatUtils::FormatInteger(owned));
        if (limit && *limit > 0) cell.note += "/" + FormatUtils::FormatInteger(*limit);
        // Without a configured limit the item can be bought at any stock. With a limit of 10, a
        // player who owns 9 can buy and one who owns 10 sees "sold out" in place of the price.
        cell.available = !limit || owned < *limit;
        cell.price = cell.available ? PriceFor(services, product->price) : CapitalText("soldOut");
        return cell;
    }

    // Builds the section for chests. The quality of a box is derived from the id of its product,
    // and products whose quality has no lootbox in the collection are left out.
    StoreSectionContent Lootboxes() const {
        StoreSectionContent section{StoreCellType::Lootboxes, CapitalText("chests"), {}, {}};
        // Holds the two sort keys and the id, the one part that the offerings keep.
        struct Box {
            int quality;
            int64_t hardPrice;
            std::string id;
        };
        std::vector<Box> boxes;
        for (const Product* product : DirectPurchases("lootbox.")) {
            const Lootbox* box =
                services.collections.lootboxes.GetById(LootboxUtils::QualityFromProductId(product->id), true);
            if (!box) continue;
            boxes.push_back(
                {LootboxQuality::FromString(box->QualityId()).GetQualityIndex(), product->price.hard, product->id});
        }
        // Better boxes come first, and boxes of equal quality go from the lowest price in diamonds
        // to the highest. Quality 3 at 500, quality 2 at 100 and quality 3 at 300 are listed as 3
        // at 300, 3 at 500, 2 at 100.
        std::stable_sort(boxes.begin(), boxes.end(), [](const Box& a, const Box& b) {
            return a.quality != b.quality ? a.quality > b.quality : a.hardPrice < b.hardPrice;
        });
        for (auto& [quality, hardPrice, id] : boxes) {
            section.offerings.push_back(
                {id, StoreRoad::Lootbox, [&services = services, id = id] {
                     // Relies on the collection still having the box, which was found when the
                     // section was built. The product is checked separately below, because the
                     // configuration can change.
                     const Lootbox& box =
                         *services.collections.lootboxes.GetById(LootboxUtils::QualityFromProductId(id), true);
                     StoreCellContent cell{box.Icon(), box.GetBoxLocalizedName()};
                     cell.glow = Engine::Color::White.WithAlpha(0.14f);
                     const int tier = services.caches.player->Tier();
                     const auto& qualities = services.configs.Lootbox().RemoteConfig().qualities;
                     const LootboxQualityConfig* config = qualities.Find(box.QualityId());
                     // If the quality isn't configured, or has no rewards for the tier, the card
                     // has no detail text but can still be bought.
                     if (const auto* rewards = config ? OfTier(config->tierRewards, tier) : nullptr) {
                         // A copy, so that the multipliers of the event don't change the
                         // configuration.
                         LootboxRewardsConfig least = *rewards;
                         const auto rush = services.configs.Events().SupplyRushConfig();
                         // The larger rewards and their tag appear only while the event is
                         // available and has a bonus for this quality. The card is described anew
                         // on each call, so both disappear when the event ends.
                         if (rush && rush->IsAvailable() && rush->metadata.HasBonus(box.QualityId())) {
                             least = least.ApplySupplyRushMultipliers(rush->metadata.GetByQualityId(box.QualityId()));
                             cell.tag = TextUtils::GetIconMesh(TextUtils::IconBonusRewards);
                         }
                         // The text gives the least that the box contains. Guaranteed shards take
                         // the first line, and the minimum of coins takes their place if there are
                         // none.
                         const int shards = least.MinAmountOfGuaranteedShards();
                         cell.detail = (shards > 0 ? StoreText("shards") + " x" + FormatUtils::FormatInteger(shards)
                                                   : WithCurrency(CurrencyType::Soft, least.minSoftCurrency)) +
                                       "+\n" + StoreText("items") + " x" +
                                       FormatUtils::FormatInteger(least.consumablesAmount);
                     }
                     const Product* product = services.configs.Purchasables().GetProductById(id);
                     // A product removed from the configuration leaves its card in place, but
                     // disabled and marked as sold out.
                     cell.available = product != nullptr;
                     cell.price = product ? PriceFor(services, product->price) : CapitalText("soldOut");
                     return cell;
                 }});
        }
        return section;
    }

    const ScreenServices& services;
};

}  // namespace

// Keeps the order of the server. Sections are built one by one, and those that are disabled or
// come out without offerings are skipped.
std::vector<StoreSectionContent> GetStoreSections(const ScreenServices& services) {
    std::vector<StoreSectionContent> sections;
    const StoreItems* items = services.caches.purchasableItems->StoreItems();
    // The items may not be loaded yet. The builder dereferences them, so this check has to come
    // before it is used.
    if (!items) return sections;
    const StoreSectionBuilder builder(services);
    for (auto& section : items->storeSections) {
        // The try block is inside the loop so that unreadable metadata costs only its own section.
        // Exceptions other than JSON errors are passed on to the caller.
        try {
            const StoreSectionMetadata metadata(section->metadata);
            if (!metadata.enabled) continue;
            StoreSectionContent built = builder.Build(metadata.sectionId);
            if (!built.offerings.empty()) sections.push_back(std::move(built));
        } catch (const Engine::JsonError& error) {
            Logger::LogError(std::string("A section of the store can't be read: ") + error.what());
        }
    }
    return sections;
}

}  // namespace Stratolance
