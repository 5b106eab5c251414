#pragma once

#include "engine/ui/RecyclingList.h"
#include "screens/common/TopBarViewController.h"

namespace Stratolance {

/// A player's progress through the ranks. Each major rank begins a group of ranks.
struct RankProgress {
    const RankData& ranks;
    int64_t xp = 0;
    /// majorRank is the major rank whose group includes the player's rank. next is the rank after the player's rank, or
    /// null if that is the last one.
    const Rank *rank = nullptr, *majorRank = nullptr, *next = nullptr;
    /// All major ranks, and the index of the one that the player has reached.
    std::vector<const Rank*> majorRanks;
    int index = 0;
    bool energyEnabled = false, mayStartWithoutEnergy = false;
    /// False in the new economy, where aircraft are unlocked by date.
    bool ranksUnlockTiers = true;

    RankProgress(const RankData& ranks, int64_t xp);
    int64_t XpToNextPromotion() const { return next ? next->xpNeeded - xp : 0; }
    bool Locked(int rankIndex) const { return rankIndex > index; }
};

/// Card of a major rank. Shows that the rank is completed, the player's progress in it or, if it is locked, its
/// rewards.
class RankCard final : public Engine::RecyclingListCell {
public:
    static constexpr float ShortSize = 288, ExpandedSize = 580;

    void Setup(const RankProgress& progress, int index);
    void Describe(Engine::Fields& fields) override;

private:
    void ShowProgress(const RankProgress& progress, const Rank& rank);

    Engine::Ref<Engine::Entity> lockIcon, idleBg, activeBg, completed;
    Engine::Ref<Engine::Image> rankIcon;
    Engine::Ref<Engine::Text> rankName;
    Engine::Ref<Engine::Entity> rewardsArea, fuelReward, simpleFuelObject, rewardedFuelObject, unlockedTierReward;
    Engine::Ref<Engine::Text> hardReward, unlockedTierText;
    Engine::Ref<Engine::Entity> progressArea;
    Engine::Ref<Engine::Text> currentXp, nextXp, nextPromotionInXp;
    Engine::Ref<Engine::Slider> progressBar;
};

/// Horizontal list of the rank cards.
class RankCardList final : public Engine::RecyclingList {
public:
    RankCardList() {
        horizontal = true;
        vertical = false;
        spacing = 24;
    }
};

/// Small icon of a major rank above the cards. A click on it scrolls to the rank's card.
class RankItem final : public Engine::Component {
public:
    Engine::Ref<Engine::Button> button;

    void Setup(const Rank& rank, bool locked, bool current);
    void Describe(Engine::Fields& fields) override { fields("button", button)("icon", icon)("glow", glow); }

private:
    Engine::Ref<Engine::Image> icon;
    Engine::Ref<Engine::Entity> glow;
};

class RanksView final : public TopBarView, public Engine::IRecyclingListSource {
public:
    void Setup(const RankProgress& progress);
    void ScrollToIndex(int index);

    int GetNumberOfCells(Engine::RecyclingList&) override { return int(progress->majorRanks.size()); }
    float GetCellViewSize(Engine::RecyclingList&, int dataIndex) override {
        return progress->Locked(dataIndex) ? RankCard::ExpandedSize : RankCard::ShortSize;
    }
    Engine::RecyclingListCell* GetCellView(Engine::RecyclingList& list, int dataIndex, int cellIndex) override;

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Routine ShowPlayersRank();

    Engine::Ref<Engine::Text> totalXpText;
    Engine::Ref<RankCardList> scroller;
    Engine::Ref<RankCard> cardTemplate;
    Engine::Ref<Engine::Entity> ranksList;
    Engine::Ref<RankItem> itemTemplate;
    Engine::Ref<Engine::Slider> progressBar;
    std::optional<RankProgress> progress;
    Engine::Subscriptions clicks;
};

/// Screen with all ranks. Shows what the player has reached and what the next ranks unlock.
class RanksViewController final : public TopBarViewControllerImplementation<RanksView> {
public:
    explicit RanksViewController(const ScreenServices& services)
        : TopBarViewControllerImplementation(services, "ranks") {}

private:
    void Present() override;
    void HandleTopBar(const std::string& button) override;
};

}  // namespace Stratolance
