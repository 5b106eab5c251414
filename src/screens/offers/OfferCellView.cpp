/*
 * Turns offers from the catalogue into the contents of their cards. The free functions work out
 * the texts and availability of a cell, while the view classes fill in what the offer contains.
 * OfferCellView::Setup joins the two: it passes the described cell to StoreCell, then calls the
 * virtual BuildItemCells. The base version adds cards from a template, whereas the overrides fill
 * widgets that their layouts already have, so they first reset what an earlier offer may have
 * left. The first purchase bonus isn't a product and is built from the configured reward in
 * SetupWithRewards instead.
 */
#include "screens/offers/OfferCellView.h"

#include "core/audio/AudioManager.h"
#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/AssetHandles.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/DecalData.h"
#include "data/cosmetics/PaintedThumbnail.h"
#include "data/economy/PurchasableData.h"
#include "data/economy/RewardsCalendarData.h"
#include "data/economy/StoreItemMetadata.h"
#include "libs/clock/AppDateTime.h"
#include "libs/localization/CapitalText.h"
#include "libs/logging/Logger.h"
#include "metagame/requests/MetagameRequestorCollection.h"
#include "metagame/store/MetagamePurchasableItemsCache.h"
#include "metagame/store/MetagameStoreRequestor.h"
#include "screens/common/TopBarViewController.h"
#include "screens/customization/CustomizationUtils.h"
#include "screens/offers/OfferUtils.h"
#include "screens/rewards/ShardCurrencyViewModel.h"
#include "screens/store/DailyLoginRewardView.h"
#include "store/catalogue/StoreContent.h"

namespace Stratolance {
namespace {

using Dravo::LocalizationManager;
using Dravo::LocalizationPreprocess;
using OfferProduct = Harrowen::Store::Models::Product;

// Lists the concrete templates, not the views they derive from. A template added to the header
// needs an entry here too.
const Engine::RegisterComponents<BundleOffer_Card, BundleOffer_Popup, JetOffer_Card, JetOffer_Popup, TierOffer_Card,
                                 TierOffer_Popup, PremiumCalendar_Card, PremiumCalendar_Popup,
                                 FirstPurchaseBonusView_Card>
    registered;

constexpr uint32_t OfferEntranceSound = AudioEvents::StoreButton;

// The end must be in UTC, like the time subtracted from it. The text is a snapshot, so it has to
// be built again to count down.
std::string TimeLeftUntil(Engine::DateTime end) {
    return TextUtils::GetIconMesh(TextUtils::IconClock) + " " + FormatUtils::TimeSpanShort(end - AppDateTime::UtcNow());
}

/// Returns the picture of the first item that has one.
std::string OfferPicture(const ScreenServices& services, const OfferProduct& offer) {
    // The order of the items decides. If the first one matches none of the three lookups and the
    // second is an aircraft, the aircraft's thumbnail is returned, even if a lootbox follows.
    // Currencies count only when no item has a picture.
    for (auto& item : offer.content.items) {
        if (const Aircraft* aircraft = services.configs.Aircrafts().GetAircraftById(item.id)) {
            return PaintedThumbnail(aircraft->prefabIdentifier);
        }
        if (services.configs.RewardsCalendar().GetPremiumCalendarByID(item.id)) return "icon-gift";
        // Cuts the id after its first dot, so "box.gold" is looked up as "gold". Without a dot,
        // find returns npos, npos + 1 wraps around to 0 and the whole id is used.
        if (auto* box = services.collections.lootboxes.GetById(item.id.substr(item.id.find('.') + 1), true)) {
            return box->Icon();
        }
    }
    // Returns on the first pass, so the first currency alone picks the icon.
    for (auto& currency : offer.content.currencies) return currency.type == "hard" ? "icon-hard" : "icon-soft";
    return TextUtils::IconBonusRewards;
}

// The panel is switched both ways, so callers needn't hide it beforehand. Without an icon, the
// text is just the number.
void ShowAmount(Engine::Entity& panel, Engine::Text& text, int64_t amount, const char* icon = nullptr) {
    panel.SetActive(amount > 0);
    text.SetText((icon ? TextUtils::GetIconMesh(icon) + " " : "") + FormatUtils::FormatInteger(amount));
}

// Returns the first matching entry and doesn't add up several of the same type. A currency that
// the product lacks gives 0, which makes ShowAmount hide its panel.
int64_t AmountOf(const OfferProduct& product, std::string_view currency) {
    for (auto& one : product.content.currencies) {
        if (one.type == currency) return one.amount;
    }
    return 0;
}

// Items whose metadata yields nothing count as level 0, which the cards show as an aircraft
// without upgrades.
int UpgradeLevelOf(const Harrowen::Store::Models::Item& item) {
    const auto facts = StoreItemMetadata::Read(item.metadata);
    return facts ? facts->upgradeLevel : 0;
}

}  // namespace

std::shared_ptr<const OfferProduct> CurrentOffer(const ScreenServices& services,
                                                 const std::shared_ptr<const OfferProduct>& offer) {
    const StoreItems* items = services.caches.purchasableItems->StoreItems();
    // A missing catalogue says nothing about the offer, so the caller's copy is kept. Going on as
    // if the offer weren't found would show it as sold out during loading.
    if (!items) return offer;  // the catalogue is being loaded
    if (const auto* found = items->offers.Find(offer->id)) return *found;
    // The shared product is const, so the change is made to a copy. Both fields are needed:
    // DescribeOffer looks at the supply only if isSupplyLimited is set.
    auto sold = std::make_shared<OfferProduct>(*offer);
    sold->isSupplyLimited = true;
    sold->supply = 0;
    return sold;
}

StoreCellContent DescribeOffer(const ScreenServices& services, const OfferProduct& offer) {
    const Engine::Json metadata = StoreItemHelper::GetStoreProductMetadata(offer);
    StoreCellContent cell{OfferPicture(services, offer), StoreItemHelper::GetOfferTitle(metadata)};
    cell.detail = StoreItemHelper::GetOfferSubtitle(metadata);
    // An offer without a subtitle of its own lists its rewards there.
    if (cell.detail.empty()) cell.detail = OfferUtils::BuildRewardsString(offer, services.configs);
    cell.tag = OfferUtils::BuildValueString(offer);
    // The end itself already counts as expired: an offer that ends at 12:00:00 is unavailable from
    // that moment on. Without a time limit, availabilityEnd is ignored.
    const bool expired = offer.isTimeLimited && offer.availabilityEnd <= AppDateTime::UtcNow();
    const bool soldOut = offer.isSupplyLimited && offer.supply <= 0;
    cell.available = !expired && !soldOut;
    // Leaves before the note and the price are set, so an unavailable offer shows neither time
    // left nor a price. If it's both sold out and expired, it's called sold out.
    if (!cell.available) {
        cell.price = CapitalText(soldOut ? "soldOut" : "expired");
        return cell;
    }
    if (offer.isTimeLimited) cell.note = TimeLeftUntil(offer.availabilityEnd);
    // Both limits can apply at once. With a supply of 3, the note is then the time left, two
    // spaces and the text for 3 purchases; without a time limit, it's that text alone.
    if (offer.isSupplyLimited) {
        cell.note += (cell.note.empty() ? "" : "  ") +
                     LocalizationManager::GetLocalizedString("offerPurchasesLeft", offer.supply);
    }
    cell.price = services.requestors->store->PriceOf(offer);
    return cell;
}

StoreCellContent DescribeFirstPurchaseBonus(const ScreenServices& services) {
    const auto& bonus = services.configs.Purchasables().RewardOnFirstPurchase();
    const MetagamePlayerCache& player = *services.caches.player;
    StoreCellContent cell{"crate-C22F3B-FFD76A", CapitalText("firstPurchaseBonusTitle"),
                          CapitalText("firstPurchaseBonusSubtitle")};
    cell.available = !player.IsPayingUser() && bonus.IsValid(player.CreatedAt());
    // The duration is in seconds and counts from the creation of the player, so each player has
    // their own deadline: 86400 ends one day after CreatedAt.
    if (cell.available) cell.note = TimeLeftUntil(player.CreatedAt().AddSeconds(double(bonus.duration)));
    return cell;
}

// Takes its parameters by value, because the coroutine can outlive the call that started it.
// References to the caller's arguments could dangle by the time loading ends.
Engine::Task<> ShowOfferBackground(Engine::Ref<Engine::Image> image, std::string address) {
    if (address.empty()) co_return;
    const AddressableAssetHandle<Engine::Sprite> handle(address);
    const Engine::Sprite picture = co_await handle.Task();
    if (handle.HandleStatus() != Engine::AssetStatus::Succeeded) {
        Logger::LogError("<OffersWidget> Failed to load addressable asset with handle " + address);
    } else if (image) {
        // The reference is tested after the wait, not before it, because the card may disappear
        // while the picture loads.
        image->SetPicture(picture);
    }
}

// OfferCellView

void OfferCellView::Describe(Engine::Fields& fields) {
    // The overrides further down call their base first in the same way; without that, the
    // inherited fields wouldn't be described.
    StoreCell::Describe(fields);
    fields("card", card)("offerContent", offerContent)("blueImage", blueImage)("topTip", topTip);
    fields("cellsTransform", cellsTransform)("itemCellPrefab", itemCellPrefab)("closeButton", closeButton);
}

void OfferCellView::OnCreate() {
    StoreCell::OnCreate();
    // The button is used without a check, so the layout of each template must provide one, even
    // where it isn't shown.
    closeButton->OnClick.Add([this] { OnCloseClicked(); });
}

void OfferCellView::Setup(const ScreenServices& services, const OfferProduct& product) {
    // This overload comes from StoreCell through the using declaration in the header. Without it,
    // the two-argument Setup would hide the inherited one.
    Setup(DescribeOffer(services, product));
    // Kept out of the one-argument Setup, so that regular updates of the time left don't build the
    // contents again.
    BuildItemCells(services, product);
}

void OfferCellView::BuildItemCells(const ScreenServices& services, const OfferProduct& product) {
    // Leaves the last two parameters at their defaults: no limit on the number of cards, and
    // rarity badges on consumables.
    AddOfferItems(services, product.content, *itemCellPrefab, cellsTransform->Owner());
}

void OfferCellView::StartAnimationWithDelay(float seconds) {
    // A template without this component just skips the motion. The delay applies to the motion
    // alone; the sound is sent at once.
    if (auto* motion = Owner().GetInChildren<PopupMotionOffer>(true)) motion->StartWithDelay(seconds);
    AudioManager::SendAudioEvent(OfferEntranceSound);
}

// JetOfferCellView

void JetOfferCellView::Describe(Engine::Fields& fields) {
    OfferCellView::Describe(fields);
    fields("backgroundImage", backgroundImage)("aircraftInfoPanel", aircraftInfoPanel)("aircraftInfo", aircraftInfo);
    fields("paintJobPanel", paintJobPanel)("paintJobName", paintJobName)("softPanel", softPanel);
    fields("softAmount", softAmount)("hardPanel", hardPanel)("hardAmount", hardAmount);
    fields("itemGroupPanel", itemGroupPanel)("tierOfferItemPool", tierOfferItemPool);
}

void JetOfferCellView::BuildItemCells(const ScreenServices& services, const OfferProduct& product) {
    const GameCollections& collections = services.collections;
    // Clears what an earlier offer has shown and starts again at the first row of the pool. The
    // currency panels aren't listed, because ShowAmount sets them in either case.
    for (auto& panel : {aircraftInfoPanel, paintJobPanel, itemGroupPanel}) panel->SetActive(false);
    for (auto& item : tierOfferItemPool) item->Owner().SetActive(false);
    poolItems = 0;
    for (auto& item : product.content.items) {
        // Used only in the last branch of the chain below. An id that is also known as an
        // aircraft, paint job or decal is shown as that, so the order of the branches matters.
        const Consumable* consumable =
            collections.consumables.GetByIdAndTryWithTier(item.id, services.caches.player->Tier());
        if (const Aircraft* aircraft = services.configs.Aircrafts().GetAircraftById(item.id)) {
            const int level = UpgradeLevelOf(item);
            aircraftInfoPanel->SetActive(true);
            // With level 4, the text is the localized level, a space and the name; with level 0,
            // it's the name alone.
            aircraftInfo->SetText((level > 0 ? LocalizationManager::GetLocalizedString("levelX", level) + " " : "") +
                                  aircraft->GetNameLocalized());
        } else if (const PaintJob* paintJob = collections.paintJobs.GetPaintJobById(item.id)) {
            paintJobPanel->SetActive(true);
            paintJobName->SetText(paintJob->GetNameLocalized());
        } else if (const Decal* decal = collections.decals.GetById(item.id)) {
            AddPoolItem(LocalizationManager::GetLocalizedStringWithPreprocessing(
                            "decal", LocalizationPreprocess::FirstUpperCase),
                        decal->GetNameLocalized(), decal->Icon());
        } else if (consumable) {
            const ConsumableDisplayInfo& info = *consumable->consumableDisplayInfo;
            AddPoolItem(info.ConsumableTypeLocalized(LocalizationPreprocess::FirstUpperCase), info.GetNameLocalized(),
                        info.Icon());
        }
    }
    ShowAmount(*softPanel, *softAmount, AmountOf(product, "soft"));
    ShowAmount(*hardPanel, *hardAmount, AmountOf(product, "hard"));
    // Only shards get a row here, as the soft and hard amounts have panels of their own. They come
    // after the items, so they get the rows that the items have left free.
    for (auto& currency : product.content.currencies) {
        if (const Shard* shard = services.configs.Currencies().TryGetShard(currency.type)) {
            const ShardCurrencyViewModel shown(*shard, currency.amount, services.configs);
            AddPoolItem(shown.DisplayShortName(), shown.Description(), shown.icon);
        }
    }
    // Not awaited, so the card is filled in without waiting for the picture.
    ShowOfferBackground(backgroundImage, StoreItemHelper::GetText(StoreItemHelper::GetStoreProductMetadata(product),
                                                                  "prefabBackground"));
}

void JetOfferCellView::AddPoolItem(const std::string& title, const std::string& description,
                                   const Engine::Sprite& icon) {
    // The layout fixes the number of rows. With 4 of them, a fifth entry is dropped without a
    // message. The group's panel appears with the first row, so it stays hidden if there are none.
    if (poolItems >= tierOfferItemPool.size()) return;
    TierOfferItem& item = *tierOfferItemPool[poolItems++];
    item.Setup(title, description, icon);
    item.Owner().SetActive(true);
    itemGroupPanel->SetActive(true);
}

// TierOfferCellView

void TierOfferCellView::Describe(Engine::Fields& fields) {
    OfferCellView::Describe(fields);
    fields("aircraftImage", aircraftImage)("aircraftName", aircraftName)("paintJobPanel", paintJobPanel);
    fields("paintJobImage", paintJobImage)("paintJobName", paintJobName)("upgradesPanel", upgradesPanel);
    fields("upgradesAmount", upgradesAmount)("softPanel", softPanel)("softAmount", softAmount);
    fields("hardPanel", hardPanel)("hardAmount", hardAmount)("currencyPlusSign", currencyPlusSign);
}

void TierOfferCellView::BuildItemCells(const ScreenServices& services, const OfferProduct& product) {
    // Only a matching item shows these again. Without the reset, an offer with no paint job would
    // keep the panel of the previous one.
    aircraftImage->Owner().SetActive(false);
    paintJobPanel->SetActive(false);
    upgradesPanel->SetActive(false);
    for (auto& item : product.content.items) {
        if (const Aircraft* aircraft = services.configs.Aircrafts().GetAircraftById(item.id)) {
            const int level = UpgradeLevelOf(item);
            aircraftImage->SetPicture(PaintedThumbnail(aircraft->prefabIdentifier));
            aircraftImage->Owner().SetActive(true);
            aircraftName->SetText(aircraft->GetNameLocalized());
            upgradesPanel->SetActive(level > 0);
            upgradesAmount->SetText(LocalizationManager::GetLocalizedString("levelX", level));
        } else if (const PaintJob* paintJob = services.collections.paintJobs.GetPaintJobById(item.id)) {
            paintJobPanel->SetActive(true);
            paintJobImage->SetPicture(paintJob->ThumbnailReference());
            paintJobName->SetText(paintJob->GetNameLocalized());
        }
    }
    // Kept in variables because the plus sign depends on both: 500 soft and 0 hard show one panel
    // and no sign.
    const int64_t soft = AmountOf(product, "soft"), hard = AmountOf(product, "hard");
    ShowAmount(*softPanel, *softAmount, soft, TextUtils::IconSoft);
    ShowAmount(*hardPanel, *hardAmount, hard, TextUtils::IconHard);
    currencyPlusSign->SetActive(soft > 0 && hard > 0);
}

// PremiumCalendarCellView

void PremiumCalendarCellView::Describe(Engine::Fields& fields) {
    OfferCellView::Describe(fields);
    fields("itemViews", itemViews)("infoBubble", infoBubble);
}

void PremiumCalendarCellView::BuildItemCells(const ScreenServices& services, const OfferProduct& product) {
    const auto& items = product.content.items;
    // Only the first item is taken as the calendar. If there are no items or the id is unknown,
    // the track is null and every day gets an empty reward.
    const RewardsCalendarTrack* track =
        items.empty() ? nullptr : services.configs.RewardsCalendar().GetPremiumCalendarByID(items[0].id);
    // Drops the subscriptions of an earlier call. Otherwise each press would be handled once for
    // every time the card was set up.
    itemPresses.Clear();
    for (size_t i = 0; i < itemViews.size(); ++i) {
        DailyLoginRewardDay day{.day = int(i) + 1, .state = DailyLoginRewardDay::State::Ready};
        // The index starts at 0 but the day at 1. With 7 views and 5 rewards, days 6 and 7 get an
        // empty reward; rewards beyond the last view aren't shown.
        const Reward reward = track && i < track->rewards.size() ? track->rewards[i] : Reward();
        // A day shows a single thing, with hard currency before soft and both before the first
        // consumable. A reward of 10 hard and 200 soft shows only the 10.
        if (reward.currency.hard > 0) {
            day.ShowCurrency("hard", reward.currency.hard);
        } else if (reward.currency.soft > 0) {
            day.ShowCurrency("soft", reward.currency.soft);
        } else if (!reward.consumables.empty()) {
            const RewardConsumable& first = reward.consumables[0];
            if (const Consumable* consumable = services.collections.consumables.GetByIdAndTryWithTier(
                    first.itemId, services.caches.player->Tier())) {
                day.ShowConsumable(*consumable, first.amount, services.configs);
                // Set after ShowConsumable, so that this name and the empty description replace
                // whatever it has filled in.
                day.name = consumable->consumableDisplayInfo->GetNameLocalized(LocalizationPreprocess::AllUpperCase);
                day.description.clear();
            } else {
                Logger::LogError("Failed to setup item in Calendar Offer with id: " + first.itemId);
            }
        }
        DailyLoginRewardItemView& item = *itemViews[i];
        // An empty picture means that no branch above found something to show, so the day is
        // hidden and not set up.
        item.Owner().SetActive(!day.picture.empty());
        if (!day.picture.empty()) item.Setup(day);
        // The lambda captures the widget itself, not a variable of this pass, so the reference
        // stays usable after the loop. All days share one bubble.
        itemPresses += item.OnAsked.Subscribe([this, &item](bool asked) { item.ShowInfo(*infoBubble, asked); });
    }
}

// FirstPurchaseOfferCellView

void FirstPurchaseOfferCellView::Describe(Engine::Fields& fields) {
    OfferCellView::Describe(fields);
    fields("labelColor", labelColor);
}

void FirstPurchaseOfferCellView::SetupWithRewards(const ScreenServices& services) {
    // Sets only the cell's texts and state. BuildItemCells isn't involved, because there is no
    // product to pass to it; the rows are added below.
    StoreCell::Setup(DescribeFirstPurchaseBonus(services));
    const Reward& reward = services.configs.Purchasables().RewardOnFirstPurchase().reward;
    // Called only once the reward is known, so an entry that can't be found leaves no blank row.
    const auto add = [this]() -> LabelledOfferItem& {
        LabelledOfferItem& item = AddRow(*itemCellPrefab, cellsTransform->Owner());
        item.SetLabelColor(labelColor);
        return item;
    };
    // Each id is tried as a consumable first and then as a lootbox. One that is neither is
    // skipped.
    for (auto& entry : reward.consumables) {
        const GameCollections& collections = services.collections;
        if (const Consumable* consumable =
                collections.consumables.GetByIdAndTryWithTier(entry.itemId, services.caches.player->Tier())) {
            LabelledOfferItem& item = add();
            item.Setup(*consumable, entry.amount, true);
            // Some consumables are decals as well. Their label gets a second line with the decal's
            // bonuses, and it must be set after Setup, which fills in the label itself.
            if (const DecalConfig* decal = services.configs.Decals().GetById(consumable->id)) {
                item.SetLabel(
                    consumable->consumableDisplayInfo->GetNameLocalized() + "\n" +
                    CustomizationUtils::BuildDecalBonusLabelWithIcons(decal->attributesIncrement, labelColor, true));
            }
        } else if (const Lootbox* box = collections.lootboxes.GetById(entry.itemId)) {
            add().Setup(*box, entry.amount);
        }
    }
    // Currencies follow the items, hard before soft, and an amount of 0 adds no row.
    if (reward.currency.hard > 0) add().SetupHardCurrency(reward.currency.hard);
    if (reward.currency.soft > 0) add().SetupSoftCurrency(reward.currency.soft);
}

}  // namespace Stratolance
