/*
 * Plays a background timeline and then shows rewards, either one at a time on a full-size card or
 * as pages of small cards. For single rewards, StartCeremony raises AfterBaseAnimation when the
 * background stops, and the Display methods for consumables and currencies all end in
 * DisplayReward. For pages, AddRewardsToSummary has to fill summaryItems before DisplaySummaryPage
 * starts the ShowPage routine; ShowSummary does both around the background timeline. The two ways
 * share baseStopped, so starting one replaces the other's handler. Both set animating while
 * something appears, and clear it just before they raise AfterRewardAnimation.
 */
#include "screens/rewards/LootboxRewardCeremony.h"

#include <algorithm>

#include "core/audio/AudioManager.h"
#include "core/utilities/FormatUtils.h"
#include "core/utilities/TextUtils.h"
#include "data/GameCollections.h"
#include "data/RemoteConfigCollection.h"
#include "data/cosmetics/PaintedThumbnail.h"
#include "data/economy/CurrenciesData.h"
#include "data/items/Rarity.h"
#include "engine/ui/Tween.h"
#include "engine/world/EntityLoader.h"
#include "libs/localization/LocalizationManager.h"
#include "screens/customization/CustomizationUtils.h"

namespace Stratolance {
namespace {
const Engine::RegisterComponents<RewardCeremonyView, RewardSummaryAnimation, LootboxRewardCeremony> registered;

using Dravo::LocalizationManager;

constexpr uint32_t SfxCeremonyStart = AudioEvents::CeremonyStart, SfxRewardShown = AudioEvents::RewardShown,
                   SfxEpicTurned = AudioEvents::EpicRewardTurned,
                   SfxLegendaryTurned = AudioEvents::LegendaryRewardTurned;
constexpr float FastPlaySpeed = 3;
// Longest row of the summary grid. A full page of 12 cards makes two rows of 6.
constexpr int MostColumns = 6;
/// Minimum width of the panel behind the cards, and how much wider it is than the cards.
constexpr float LeastWidth = 640, Margins = 90;

// Looks of rewards that aren't items with a rarity of their own
const RewardLook SoftLook{Rarity::Common, "frame-coins", Engine::Color::Rgb(0xEBC732)},
    HardLook{Rarity::Rare, "frame-diamonds", Engine::Color::Rgb(0x67D3FF)},
    GoldLook{Rarity::Legendary, "frame-coins", Engine::Color::Rgb(0xFFB52E)},
    ItemLook{Rarity::Epic, "frame-epic", Engine::Color::Rgb(0xB455F0)};

RewardLook LookOf(const ConsumableDisplayInfo& info) {
    return {info.Rarity(), info.Background(), info.RarityColor()};
}

// The rarity's name is part of the clip's path. A rarity whose index isn't above 0 gets the Rare
// clip, so an unknown name never ends up in the path.
Engine::AnimationClip RevealOf(const std::string& rarity) {
    const bool known = Rarity::GetRarityIndex(rarity) > 0;
    Engine::AnimationClip clip;
    ReadJson(Engine::ContentJson("timelines/RewardReveal" + (known ? rarity : Rarity::Rare)), clip);
    return clip;
}

// Timelines are multiplied by this speed, while tweens and waits are divided by it: at 3, a wait
// of 1.7 seconds takes about 0.57.
float CeremonySpeed(bool fast) {
    return fast ? FastPlaySpeed : 1;
}

// Tier 0 means that the reward has no tier and hides the badge. The text is set even then, so
// DecimalToRoman is also called with 0.
void ShowTier(Engine::Entity& badge, Engine::Text& text, int tier) {
    badge.SetActive(tier > 0);
    text.SetText(FormatUtils::DecimalToRoman(tier));
}

std::string Plus(int64_t amount) {
    return "+" + FormatUtils::FormatInteger(amount);
}
}  // namespace

// RewardCeremonyView

void RewardCeremonyView::Describe(Engine::Fields& fields) {
    fields("title", title)("text", text)("amount", amount)("tierText", tierText)("tierBadge", tierBadge);
    fields("image", image)("glow", glow)("shine", shine)("front", front)("back", back);
}

// Fills the card and installs the clip for its rarity, but doesn't start it. DisplayReward sets
// the speed and plays it afterwards.
void RewardCeremonyView::Show(const Content& content) {
    image->SetPicture(content.icon);
    title->SetText(content.title);
    text->SetText(content.text);
    amount->SetText(content.amount);
    ShowTier(*tierBadge, *tierText, content.tier);
    // Glow and shine take the rarity's colour with alpha 0, so they are invisible when the clip
    // starts.
    glow->SetColor(content.look.color.WithAlpha(0));
    shine->SetColor(content.look.color.WithAlpha(0));
    // Moves the colour 60% of the way to white, so the amount keeps only a tint of the rarity: a
    // channel of 0.4 becomes 0.76.
    amount->SetColor(Engine::Lerp(content.look.color, Engine::Color::White, 0.6f));
    for (auto& side : {front, back}) side->SetPicture(content.look.background);
    Timeline().SetClip(RevealOf(content.look.rarity));
}

// RewardSummaryAnimation

void RewardSummaryAnimation::Describe(Engine::Fields& fields) {
    fields("animatedRewardBase", animatedRewardBase)("rewardIcon", rewardIcon)("rewardGlow", rewardGlow);
    fields("background", background);
    fields("rewardShine", rewardShine)("rewardAmount", rewardAmount)("tierBadge", tierBadge)("tierText", tierText);
}

void RewardSummaryAnimation::Setup(const Engine::Sprite& icon, const std::string& amount, int tier,
                                   const RewardLook& look) {
    background->SetPicture(look.background);
    rewardIcon->SetPicture(icon);
    rewardAmount->SetText(amount);
    ShowTier(*tierBadge, *tierText, tier);
    rewardGlow->SetColor(look.color);
    // The card has no size until RewardMotionIn scales it to 1, even if its entity is already
    // active.
    animatedRewardBase->SetLocalScale({});
}

// Runs in two steps. First the card grows while glow and shine fade in; 1 / speed seconds after
// the start, icon and amount flash up and the shine fades out. The last tween ends after 1.5 /
// speed seconds, which ShowPage relies on when it waits for the last card.
void RewardSummaryAnimation::RewardMotionIn(float speed) {
    rewardIcon->SetAlpha(0);
    rewardAmount->SetAlpha(0);
    // Setup gave the glow the alpha of the look's colour, so it has to be cleared before the fade
    // to 0.25.
    rewardGlow->SetAlpha(0);
    rewardShine->SetAlpha(0);
    Engine::Scale(*animatedRewardBase, 1, 0.8f / speed).SetEase(Engine::Ease::OutBack);
    Engine::Fade(*rewardGlow, 0.25f, 1 / speed);
    Engine::Fade(*rewardShine, 1, 0.4f / speed).SetEase(Engine::Ease::OutCubic);
    const float second = 1 / speed;
    constexpr float Flashes = 15;
    Engine::Fade(*rewardIcon, 1, 0.5f / speed).SetDelay(second).SetEase(Engine::Ease::Flash, Flashes);
    Engine::Fade(*rewardAmount, 1, 0.5f / speed).SetDelay(second).SetEase(Engine::Ease::Flash, Flashes);
    // Starts after the fade-in of the shine has ended at 0.4 / speed, so the two tweens never work
    // on the same alpha at once.
    Engine::Fade(*rewardShine, 0, 0.4f / speed).SetDelay(second).SetEase(Engine::Ease::InCubic);
}

// LootboxRewardCeremony

void LootboxRewardCeremony::Describe(Engine::Fields& fields) {
    fields("timelineBase", timelineBase)("reward", reward)("summaryGroup", summaryGroup)("summaryGrid", summaryGrid);
    fields("summaryItemTemplate", summaryItemTemplate)("rewardBaseTransform", rewardBaseTransform);
}

// Callers subscribe to OnStopped before they call this, so that they can't miss the end of the
// timeline.
void LootboxRewardCeremony::PlayBase(bool speedUpAnimation) {
    Owner().SetActive(true);
    started = true;
    timelineBase->SetSpeed(CeremonySpeed(speedUpAnimation));
    timelineBase->Play();
}

void LootboxRewardCeremony::StartCeremony(bool speedUpAnimation) {
    AudioManager::SendAudioEvent(SfxCeremonyStart);
    baseStopped = timelineBase->OnStopped.Subscribe([this](Engine::TimelinePlayer&) { AfterBaseAnimation(); });
    PlayBase(speedUpAnimation);
}

// Common path of all full-size rewards. It replaces whatever is on show, be it another card or a
// summary page.
void LootboxRewardCeremony::DisplayReward(const RewardCeremonyView::Content& content, std::string_view sound,
                                          bool speedUpAnimation) {
    StopReward();
    animating = true;
    reward->Owner().SetActive(true);
    reward->Show(content);
    Engine::TimelinePlayer& timeline = reward->Timeline();
    timeline.SetSpeed(CeremonySpeed(speedUpAnimation));
    timeline.Play();
    // Any signal of the clip counts as the turn of the card, since its name is ignored. The look
    // is captured by value because content is often a temporary that is gone when the signal
    // arrives.
    rewardTurned = timeline.OnSignal.Subscribe([this, look = content.look](const std::string&) {
        if (look.rarity == Rarity::Epic) AudioManager::SendAudioEvent(SfxEpicTurned);
        if (look.rarity == Rarity::Legendary) AudioManager::SendAudioEvent(SfxLegendaryTurned);
        OnRewardTurned(look);
    });
    // animating is cleared before the event, so that a handler that asks IsAnimatingReward already
    // gets false.
    rewardStopped = timeline.OnStopped.Subscribe([this](Engine::TimelinePlayer&) {
        animating = false;
        AfterRewardAnimation();
    });
    // The switch selects the sound for the item type, so it is set before the event is sent.
    AudioManager::SetSwitchForEvent(AudioManager::SwitchGroupItemType, sound);
    AudioManager::SendAudioEvent(SfxRewardShown);
}

// The consumable must have its consumableDisplayInfo, which is dereferenced without a check.
void LootboxRewardCeremony::DisplayConsumableReward(const Consumable& consumable, int amount, bool speedUpAnimation) {
    const ConsumableDisplayInfo& info = *consumable.consumableDisplayInfo;
    // The name and the description of a decal don't say that it is a decal.
    const std::string kind = info.Type() == ConsumableType::Decal
                                 ? "[" + info.ConsumableTypeLocalized(Dravo::LocalizationPreprocess::None) + "] "
                                 : "";
    DisplayReward({info.Icon(), info.GetNameLocalized(), kind + info.GetDescriptionLocalized(), Plus(amount),
                   consumable.tier, LookOf(info)},
                  AudioManager::SwitchItemTypeGeneric, speedUpAnimation);
}

// nameKey is a localization key, not a text for display. Currencies have no description and no
// tier, hence the empty string and the 0.
void LootboxRewardCeremony::DisplayCurrency(const char* nameKey, const char* icon, const RewardLook& look,
                                            std::string_view sound, int64_t amount, bool speedUpAnimation) {
    DisplayReward({Engine::Sprite(icon), LocalizationManager::GetLocalizedString(nameKey), "", Plus(amount), 0, look},
                  sound, speedUpAnimation);
}

void LootboxRewardCeremony::DisplaySoftCurrencyReward(int64_t amount, bool speedUpAnimation) {
    DisplayCurrency("coins", TextUtils::IconSoft, SoftLook, AudioManager::SwitchItemTypeSoft, amount, speedUpAnimation);
}

void LootboxRewardCeremony::DisplayHardCurrencyReward(int64_t amount, bool speedUpAnimation) {
    DisplayCurrency("diamonds", TextUtils::IconHard, HardLook, AudioManager::SwitchItemTypeHard, amount,
                    speedUpAnimation);
}

// Jumps to the end of the clip instead of calling StopReward, so that the OnStopped handler still
// runs and raises AfterRewardAnimation. rewardStopped is empty while a summary page is on show,
// because StopReward has cleared it.
void LootboxRewardCeremony::SkipCurrentAnimation() {
    if (rewardStopped && reward->Timeline().IsPlaying()) reward->Timeline().SetTime(reward->Timeline().Duration());
}

// Drops the subscriptions before it stops the timeline. In the other order, the stop would raise
// AfterRewardAnimation for a reward that has merely been replaced.
void LootboxRewardCeremony::StopReward() {
    rewardStopped = {};
    rewardTurned = {};
    reward->Timeline().Stop();
    reward->Owner().SetActive(false);
    summaryGroup->SetActive(false);
}

// The summary

namespace {
RewardLook ShardLook(const Shard& shard, const GameCollections& collections) {
    std::string rarity(Engine::EnumName(shard.rarity));
    // Looked up before the return statement moves rarity away.
    std::string background = collections.consumables.GetRarityBackground(rarity);
    return {std::move(rarity), std::move(background), shard.rarityColor};
}
}  // namespace

// Clones the template into the grid. The clone stays inactive until ShowPage reaches the page that
// it belongs to.
void LootboxRewardCeremony::AddItemToSummary(const Engine::Sprite& icon, const std::string& amount, int tier,
                                             const RewardLook& look) {
    Engine::Entity& card = summaryItemTemplate->Owner().Clone(&summaryGrid->Owner());
    card.SetActive(false);
    auto* item = card.Get<RewardSummaryAnimation>();
    item->Setup(icon, amount, tier, look);
    summaryItems.emplace_back(item);
}

// The order of the blocks below is the order of the cards, and so decides the page on which a
// reward appears.
void LootboxRewardCeremony::AddRewardsToSummary(const Reward& rewards, const GameCollections& collections,
                                                const RemoteConfigCollection& configs) {
    summaryItems.clear();
    // Sorts a copy, since rewards is const. Equal ids end up side by side in their original order,
    // but each entry keeps its own card.
    auto consumables = rewards.consumables;
    std::stable_sort(consumables.begin(), consumables.end(),
                     [](const RewardConsumable& a, const RewardConsumable& b) { return a.itemId < b.itemId; });
    for (const RewardConsumable& one : consumables) {
        const Consumable* item = collections.consumables.GetById(one.itemId);
        const std::string amount = "+" + std::to_string(one.amount);
        if (item) {
            const ConsumableDisplayInfo& info = *item->consumableDisplayInfo;
            AddItemToSummary(info.Icon(), amount, item->tier, LookOf(info));
        } else {
            // An item that the collection doesn't know still gets a card: its id serves as the
            // name of the icon, and the look is the general one for items.
            AddItemToSummary(one.itemId, amount, 0, ItemLook);
        }
    }
    for (const RewardPaintJob& one : rewards.paintJobs) {
        // An unknown paint job gives a card with an empty icon instead of no card.
        const PaintJob* paintJob = collections.paintJobs.GetPaintJobById(one.paintJob->id);
        AddItemToSummary(paintJob ? Engine::Sprite(paintJob->ThumbnailReference()) : Engine::Sprite(), "+1", 0,
                         ItemLook);
    }
    if (rewards.divAduzPass > 0) {
        // divAduzPass is a duration in seconds, so the card shows a time span instead of a count.
        AddItemToSummary(TextUtils::IconDivAduzGold,
                         "+" + FormatUtils::TimeSpanShort(Engine::TimeSpan::FromSeconds(double(rewards.divAduzPass))),
                         0, GoldLook);
    }
    if (rewards.energyRefill) {
        // A refill has no quantity, so its name takes the place of the amount.
        AddItemToSummary(TextUtils::IconGas, LocalizationManager::GetLocalizedString("fuelTitle"), 0, SoftLook);
    }
    if (rewards.currency.soft > 0) AddItemToSummary(TextUtils::IconSoft, Plus(rewards.currency.soft), 0, SoftLook);
    if (rewards.currency.hard > 0) AddItemToSummary(TextUtils::IconHard, Plus(rewards.currency.hard), 0, HardLook);
    for (auto& [id, amount] : rewards.currency.newCurrencies) {
        // Amounts below 1 and ids that aren't shards get no card.
        const Shard* shard = amount >= 1 ? configs.Currencies().TryGetShard(id) : nullptr;
        if (!shard) continue;
        AddItemToSummary(configs.Currencies().GetShardIcon(*shard), Plus(amount), 0, ShardLook(*shard, collections));
    }
    if (rewards.battlePassPremium) AddItemToSummary(TextUtils::IconDivAduzGold, "BATTLE PASS", 0, GoldLook);
    for (const RewardAircraft& one : rewards.aircrafts) {
        AddItemToSummary(PaintedThumbnail(CustomizationUtils::GetAircraftModel(configs, one.aircraftId)), "+1", 0,
                         GoldLook);
    }
}

int LootboxRewardCeremony::SummaryPages() const {
    // Rounds up: 12 items give 23 / 12 = 1 page and 13 give 24 / 12 = 2. No items would give 0,
    // which max raises to 1.
    return std::max(1, (int(summaryItems.size()) + MaxItemsPerPage - 1) / MaxItemsPerPage);
}

// currentSummaryPage moves on only when ShowPage ends, so wait for AfterRewardAnimation before the
// next call; an earlier call would start the same page again.
void LootboxRewardCeremony::DisplaySummaryPage(bool fast) {
    StopReward();
    animating = true;
    StartRoutine(ShowPage(CeremonySpeed(fast)));
}

Engine::Routine LootboxRewardCeremony::ShowPage(float speed) {
    // With 14 items, page 0 covers 0 to 11 and page 1 covers 12 and 13. Beyond the last page, both
    // limits become 14 and the page is empty.
    const size_t first = std::min(summaryItems.size(), size_t(currentSummaryPage) * MaxItemsPerPage);
    const size_t end = std::min(summaryItems.size(), first + MaxItemsPerPage);
    // Give all rows nearly the same length.
    const int cards = int(end - first), rows = (cards + MostColumns - 1) / MostColumns;
    auto& grid = *summaryGrid->Owner().Get<Engine::GridLayout>();
    // Seven cards need (7 + 5) / 6 = 2 rows, so count is (7 + 1) / 2 = 4: rows of 4 and 3 instead
    // of 6 and 1. An empty page has 0 rows and must not divide by them.
    grid.count = rows ? (cards + rows - 1) / rows : 1;
    // If a cell and its spacing take 150, six columns need 990, while three need only 540 and get
    // the minimum of 640.
    rewardBaseTransform->SetWidth(std::max(LeastWidth, float(grid.count) * (grid.cellSize.x + grid.spacing) + Margins));
    for (size_t i = 0; i < summaryItems.size(); ++i) summaryItems[i]->Owner().SetActive(i >= first && i < end);
    summaryGroup->SetActive(true);
    AudioManager::SetSwitchForEvent(AudioManager::SwitchGroupItemType, AudioManager::SwitchItemTypeGeneric);
    for (size_t i = first; i < end; ++i) {
        AudioManager::SendAudioEvent(SfxRewardShown);
        summaryItems[i]->RewardMotionIn(speed);
        // Staggers the cards, so that each starts, with its own sound, 0.1 seconds after the one
        // before at normal speed.
        co_await Engine::Seconds(0.1f / speed);
    }
    // Longer than the 1.5 / speed seconds that the last card needs, so the page is complete when
    // the event is raised.
    co_await Engine::Seconds(1.7f / speed);
    // Advances before the event, so that a handler can call DisplaySummaryPage directly and get
    // the next page.
    ++currentSummaryPage;
    animating = false;
    AfterRewardAnimation();
}

// The cards are built before this returns and the handler captures only the speed flag, so the
// references needn't outlive the call. AfterBaseAnimation isn't raised on this path, and animating
// is already true during the background.
void LootboxRewardCeremony::ShowSummary(const Reward& rewards, const GameCollections& collections,
                                        const RemoteConfigCollection& configs, bool speedUpAnimation) {
    AddRewardsToSummary(rewards, collections, configs);
    animating = true;
    baseStopped = timelineBase->OnStopped.Subscribe(
        [this, speedUpAnimation](Engine::TimelinePlayer&) { DisplaySummaryPage(speedUpAnimation); });
    PlayBase(speedUpAnimation);
}

}  // namespace Stratolance
