#pragma once

#include "data/events/ArmsRaceData.h"
#include "engine/ui/Control.h"
#include "metagame/leaderboards/Leaderboard.h"
#include "screens/offers/GenericOfferItem.h"
#include "ui/framework/scroll/ScrollElementPositionNotifier.h"
#include "ui/framework/widgets/PlayerNameView.h"

namespace Stratolance {

/// Shows a position on the leaderboard, as a picture for the top ones and as a number for the rest.
class LeaderboardSpecialPositionView final : public Engine::Component {
public:
    void Setup(int64_t position);
    void Describe(Engine::Fields& fields) override {
        fields("specialPositions", specialPositions)("otherPositionText", otherPositionText);
    }

private:
    std::vector<Engine::Ref<Engine::Image>> specialPositions;
    Engine::Ref<Engine::Text> otherPositionText;
};

/// One row of the leaderboard.
struct ArmsRaceLeaderboardEntry {
    PlayerEntry player;
    /// Score of the leading player. Score bars are full at this value.
    int64_t firstPositionScore = 0;
    bool isLocalPlayer = false;
    /// Rewards for finishing in this position.
    std::vector<ArmsRaceReward> rewards;
};

/// Returns the rows of a leaderboard. The local player comes last if they aren't among the leaders.
std::vector<ArmsRaceLeaderboardEntry> ArmsRaceLeaderboardEntriesOf(const PlayerLeaderboard& board,
                                                                   const OuterEvent& race);

class ArmsRaceLeaderboardEntryView final : public Engine::Component {
public:
    Engine::Ref<Engine::Button> rewardsButton;

    /// With services, shows the prizes themselves; without them, a box.
    void Setup(const ArmsRaceLeaderboardEntry& entry, const ScreenServices* services);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<LeaderboardSpecialPositionView> leaderboardPosition;
    Engine::Ref<PlayerNameView> playerInfo;
    Engine::Ref<Engine::Image> scoreSlider, highlightBorder, rewardsImage;
    Engine::Ref<Engine::Text> scoreLabelText;
    Engine::Ref<SimpleRewardsListView> rewardItems;
    std::vector<Engine::Sprite> rewardsImageByPosition{"icon-chest-diamond", "icon-chest-platinum", "icon-chest-gold",
                                                       "icon-chest-silver", "icon-chest-bronze"};
};

/// Lists the players who compete with the local player. While the local player's own row is scrolled out of view, a
/// copy of it is pinned to the top or bottom edge of the list.
class ArmsRaceLeaderboardView final : public Engine::Component {
public:
    Engine::Event<const ArmsRaceLeaderboardEntry&> OnRewardsClicked;

    /// With services, which must live as long as the view, the rows show their prizes; without them, a box.
    void Setup(std::vector<ArmsRaceLeaderboardEntry> newEntries, const ScreenServices* newServices = nullptr);
    void Describe(Engine::Fields& fields) override;

private:
    void Fill(ArmsRaceLeaderboardEntryView& row, size_t index);
    void ToggleFixedEntries(bool top, bool bottom);

    Engine::Ref<Engine::ScrollArea> scroll;
    Engine::Ref<Engine::Entity> entriesParent;
    Engine::Ref<ArmsRaceLeaderboardEntryView> rowTemplate, fixedTopEntryView, fixedBottomEntryView;
    std::vector<ArmsRaceLeaderboardEntry> entries;
    const ScreenServices* services = nullptr;
    std::optional<ScrollElementPositionNotifier> ownRowNotifier;
    Engine::Subscriptions clicks;
};

}  // namespace Stratolance
