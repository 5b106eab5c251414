/*
 * Turns the rewards of a battle pass milestone into cards and lays them out in a free and a
 * premium lane. DescribeBattlePassRewards first reduces each achievement to plain card contents,
 * without touching the screen. Setup then empties the cell, updates its level and track, and
 * passes the contents to LoadLaneAchievements, which clones the card template. Cells are recycled,
 * so Setup may run many times on one object and has to remove what the previous milestone left
 * behind.
 */
#include "screens/battlepass/BattlePassMilestone.h"

#include <cmath>

#include "core/utilities/TextUtils.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/aircraft/AircraftData.h"
#include "data/cosmetics/PaintJobData.h"
#include "data/cosmetics/PaintedThumbnail.h"
#include "libs/localization/CapitalText.h"
#include "libs/localization/LocalizationManager.h"
#include "libs/logging/Logger.h"
#include "screens/customization/CustomizationUtils.h"
#include "screens/rewards/ShardCurrencyViewModel.h"

namespace Stratolance {

const Engine::RegisterComponents<BattlePassMilestone> registered;

namespace {

using Dravo::LocalizationManager;
using Dravo::LocalizationPreprocess;

// The lane matters only for rarities other than the three named here. An empty or unknown rarity
// gets the lane's plain colour.
Engine::Color BattlePassRewardColor(std::string_view rarity, bool premium) {
    if (rarity == "Legendary") return Engine::Color::Rgb(0x27827B);
    if (rarity == "Epic") return Engine::Color::Rgb(0x411068);
    if (rarity == "Rare") return Engine::Color::Rgb(0xA14210);
    return premium ? Engine::Color::Rgb(0x756F4A) : Engine::Color::Rgb(0x87E7FF);
}

/// Builds the cards for the rewards of one lane.
class BattlePassLaneCards {
public:
    // Keeps references to both collections, so they must outlive this object.
    BattlePassLaneCards(bool premium, const GameCollections& collections, const RemoteConfigCollection& configs)
        : premium(premium), collections(collections), configs(configs) {}

    // The order of these steps is the order on screen: aircraft, paint jobs, hard and soft
    // currency, shards, then consumables. Lootboxes of the achievement are added by the caller
    // afterwards.
    void AddReward(const Reward& reward) {
        for (auto& one : reward.aircrafts) {
            const Aircraft* aircraft = configs.Aircrafts().GetAircraftById(one.aircraftId);
            if (aircraft) Add(PaintedThumbnail(aircraft->prefabIdentifier), "Legendary", 1);
        }
        for (auto& one : reward.paintJobs) AddPaintJob(one.paintJob->id);
        AddCurrency(TextUtils::IconHard, reward.currency.hard, "diamonds", "diamondsDescription");
        AddCurrency(TextUtils::IconSoft, reward.currency.soft, "coins", "coinsDescription");
        for (auto& [id, amount] : reward.currency.newCurrencies) AddShard(id, amount);
        for (auto& one : reward.consumables) AddItem(one);
    }
    // Boxes have no rarity lookup here, so they share the "Rare" colour.
    void AddLootbox(const Lootbox& box, int64_t amount) {
        Add(box.Icon(), "Rare", amount).title = box.GetBoxLocalizedName();
    }

    /// Adds a gift that stands for rewards that only a newer version of the game knows.
    void AddSurprise() { Add("icon-gift", "Common", 1).title = LocalizationManager::GetLocalizedString("rewards"); }

    std::vector<BattlePassOfferContent> cards;

private:
    // The returned reference points into the vector and is valid only until the next card is
    // added. Callers finish one card before they start another.
    BattlePassOfferContent& Add(const std::string& picture, std::string_view rarity, int64_t amount) {
        BattlePassOfferContent& card = cards.emplace_back();
        card.picture = picture;
        card.background = BattlePassRewardColor(rarity, premium);
        card.amount = amount;
        return card;
    }
    void AddCurrency(const char* picture, int64_t amount, const char* nameKey, const char* descriptionKey) {
        // A reward carries both currencies even if it grants just one, so an amount of zero or
        // less gives no card.
        if (amount <= 0) return;
        BattlePassOfferContent& card = Add(picture, "Common", amount);
        card.title = CapitalText(nameKey);
        card.message = LocalizationManager::GetLocalizedString(descriptionKey);
    }
    // The pattern is required, as it supplies the picture and name. The configuration entry is
    // optional and merely adds a description after the type in brackets.
    void AddPaintJob(const std::string& id) {
        const Pattern* pattern = collections.paintJobs.GetPatternById(id);
        if (!pattern) return;
        BattlePassOfferContent& card = Add(pattern->ThumbnailReference(), "Epic", 1);
        card.title = pattern->GetNameLocalized();
        card.message = "[" + pattern->GetConsumableTypeLocalized(LocalizationPreprocess::None) + "]";
        if (const PaintJobConfig* paintJob = configs.PaintJobs().GetById(id)) {
            card.message += " " + CustomizationUtils::GetPaintJobDescriptionLocalized(*paintJob);
        }
    }
    void AddShard(const std::string& id, int64_t amount) {
        // An amount of zero or less and an unknown id both end as null, so one test covers both.
        const Shard* shard = amount > 0 ? configs.Currencies().TryGetShard(id) : nullptr;
        if (!shard) return;
        const ShardCurrencyViewModel model(*shard, amount, configs);
        // The empty rarity is a placeholder: the next line replaces the colour with the shard's
        // own.
        BattlePassOfferContent& card = Add(model.icon, {}, amount);
        card.background = shard->rarityColor;
        card.title = model.DisplayFullName();
        card.message = model.Description();
    }
    void AddItem(const RewardConsumable& reward) {
        const Consumable* consumable = collections.consumables.GetById(reward.itemId);
        // The id of a consumable reward can also name a lootbox, so that is tried second. If
        // neither collection knows it, no card is added.
        if (!consumable) {
            if (const Lootbox* box = collections.lootboxes.GetById(reward.itemId)) AddLootbox(*box, reward.amount);
            return;
        }
        const ConsumableDisplayInfo& info = *consumable->consumableDisplayInfo;
        BattlePassOfferContent& card = Add(info.Icon(), info.Rarity(), reward.amount);
        card.raritySprite = info.RaritySprite();
        card.tier = consumable->tier;
        card.title = info.GetNameLocalized();
        card.message = "[" + info.ConsumableTypeLocalized(LocalizationPreprocess::None) + "] " +
                       CustomizationUtils::GetConsumableDescription(info, configs);
    }

    bool premium;
    const GameCollections& collections;
    const RemoteConfigCollection& configs;
};

}  // namespace

std::vector<BattlePassOfferContent> DescribeBattlePassRewards(const MetagameBattlePassAchievement& achievement,
                                                              const GameCollections& collections,
                                                              const RemoteConfigCollection& configs) {
    // Any lane other than the free one counts as premium.
    BattlePassLaneCards lane(achievement.lane != BattlePassLanes::Free, collections, configs);
    lane.AddReward(achievement.reward);
    for (auto& one : achievement.lootboxes) {
        if (const Lootbox* box = collections.lootboxes.GetById(one.quality)) {
            lane.AddLootbox(*box, one.amount);
        } else {
            Logger::LogError("<LoadRewardsIntoSlot> missing lootbox {0}", one.quality);
        }
    }
    // Separates a lane that grants nothing from one whose rewards are all unknown. A lone lootbox
    // with an unknown id leaves no cards but isn't nothing, so the player sees one gift. A lane
    // without rewards stays empty.
    const bool givesNothing = achievement.reward.IsEmpty() && achievement.lootboxes.empty();
    if (lane.cards.empty() && !givesNothing) lane.AddSurprise();
    // The move is needed because a member of a local object would otherwise be copied on return.
    return std::move(lane.cards);
}

void BattlePassMilestone::Describe(Engine::Fields& fields) {
    fields("LabelLevel", LabelLevel)("trackFill", trackFill)("levelReachedPanel", levelReachedPanel);
    fields("levelNextPanel", levelNextPanel);
    fields("freeLane", freeLane)("premiumLane", premiumLane);
    fields("itemPrefab", itemPrefab);
}

void BattlePassMilestone::Setup(const MetagameMilestone& milestone, const MetagameBattlePass& pass,
                                const GameCollections& collections, const RemoteConfigCollection& configs,
                                LaneClaimHandler onMilestoneLaneClaimClick) {
    // Drops the handlers of the previous milestone, so that they can't report claims for it after
    // the cell is reused.
    clicks.Clear();
    // The index counts from 0 and the label from 1, so index 4 is shown as level 5.
    LabelLevel->SetText(LocalizationManager::GetLocalizedString("levelX", milestone.index + 1));
    levelReachedPanel->Owner().SetActive(milestone.completed);
    levelNextPanel->Owner().SetActive(milestone.index == pass.level);
    // The track runs from the centre of one cell to the centre of the next.
    const float covered = float(pass.level) + pass.ProgressToNextLevel() - (float(milestone.index) + 0.5f);
    // At level 5 with progress 0.75, the cell with index 5 gets 5.75 - 5.5 = 0.25. Index 4 gets
    // 1.25, clamped to full, and index 6 gets -0.75, clamped to empty.
    trackFill->SetFillAmount(std::clamp(covered, 0.0f, 1.0f));

    for (Engine::RectTransform* lane : {freeLane.Get(), premiumLane.Get()}) {
        // Counts down so that removing a child doesn't shift the ones still to be removed.
        for (int i = lane->Owner().ChildCount(); i-- > 0;) lane->Owner().Child(i).DestroyNow();
    }
    // A lane that gets no cards below keeps this null, which is what OfferItem then returns.
    freeBattlePassOfferItem = premiumBattlePassOfferItem = {};
    for (const MetagameBattlePassAchievement& achievement : milestone.achievements) {
        LoadLaneAchievements(achievement, milestone, pass, DescribeBattlePassRewards(achievement, collections, configs),
                             onMilestoneLaneClaimClick);
    }
}

void BattlePassMilestone::LoadLaneAchievements(const MetagameBattlePassAchievement& achievement,
                                               const MetagameMilestone& milestone, const MetagameBattlePass& pass,
                                               const std::vector<BattlePassOfferContent>& contents,
                                               const LaneClaimHandler& onClaimClick) {
    // Besides skipping needless work, this guarantees at least one card, which the use of item
    // after the loop depends on.
    if (contents.empty()) return;
    const bool premium = achievement.lane != BattlePassLanes::Free;
    Engine::RectTransform& lane = premium ? *premiumLane : *freeLane;
    Engine::Ref<BattlePassOfferItem>& item = premium ? premiumBattlePassOfferItem : freeBattlePassOfferItem;
    // Several rewards share the space of one card, in a square grid.
    const int columns = int(std::ceil(std::sqrt(double(contents.size()))));
    const Engine::Vector2 size = BattlePassOfferItem::Size;
    for (int i = 0; i < int(contents.size()); ++i) {
        Engine::Entity& copy = itemPrefab->Owner().Clone(&lane.Owner());
        Engine::RectTransform& rect = Engine::RectTransform::Of(copy);
        rect.Dock(Engine::Side::Center, size);
        // Three rewards make two columns, so share and middle are both 0.5. The first card sits a
        // quarter of the card size left of centre, and the third starts the second row at the same
        // x. A single reward gives middle 0 and share 1: full size, centred.
        const float middle = float(columns - 1) / 2, share = 1 / float(columns);
        rect.SetAnchoredPosition({(float(i % columns) - middle) * size.x * share,  //
                                  (middle - float(i / columns)) * size.y * share});
        copy.SetLocalScale({share, share, 1});
        copy.SetActive(true);
        // item refers to the lane's field, so after the loop that field holds the last card.
        item = copy.Get<BattlePassOfferItem>();
        item->Setup(contents[size_t(i)]);
        // The handler, index and lane are captured by value, because the click comes long after
        // the arguments of this call are gone. Each card of a lane claims the same milestone and
        // lane.
        clicks += item->OnClick.Subscribe(
            [onClaimClick, index = milestone.index, lane = achievement.lane] { onClaimClick(index, lane); });
    }
    // Claimed and locked states belong to the lane as a whole and are shown on its last card, the
    // one OfferItem returns.
    item->SetupClaimedOverlay(achievement.claimed);
    // A free reward unlocks when the milestone is completed. A premium one also needs the premium
    // lane to be paid for.
    item->SetupLockState(!milestone.completed || (premium && !pass.paidForPremium));
}

BattlePassOfferItem* BattlePassMilestone::OfferItem(int lane) const {
    return lane == BattlePassLanes::Free ? freeBattlePassOfferItem.Get() : premiumBattlePassOfferItem.Get();
}

}  // namespace Stratolance
