#pragma once

#include "data/events/ArmsRaceData.h"
#include "engine/ui/Control.h"
#include "metagame/leaderboards/Leaderboard.h"
#include "ui/framework/scroll/ScrollElementPositionNotifier.h"
#include "ui/framework/widgets/PlayerNameView.h"

namespace Stratolance {

/// A player's place: the first ones have pictures.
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

/// A row of the race's leaderboard.
struct ArmsRaceLeaderboardEntry {
    PlayerEntry player;
    /// Of the first, whose bar is full.
    int64_t firstPositionScore = 0;
    bool isLocalPlayer = false;
    /// For finishing in this place.
    std::vector<ArmsRaceReward> rewards;
};

/// The rows of a board; the local player comes last when he isn't among the leaders.
std::vector<ArmsRaceLeaderboardEntry> ArmsRaceLeaderboardEntriesOf(const PlayerLeaderboard& board,
                                                                   const OuterEvent& race);

class ArmsRaceLeaderboardEntryView final : public Engine::Component {
public:
    Engine::Ref<Engine::Button> rewardsButton;

    void Setup(const ArmsRaceLeaderboardEntry& entry);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<LeaderboardSpecialPositionView> leaderboardPosition;
    Engine::Ref<PlayerNameView> playerInfo;
    Engine::Ref<Engine::Image> scoreSlider, highlightBorder, rewardsImage;
    Engine::Ref<Engine::Text> scoreLabelText;
    std::vector<Engine::Sprite> rewardsImageByPosition{"icon-chest-diamond", "icon-chest-platinum", "icon-chest-gold",
                                                       "icon-chest-silver", "icon-chest-bronze"};
};

/// The players of the bracket. While the local player's row is out of sight, a copy of it stands at that edge.
class ArmsRaceLeaderboardView final : public Engine::Component {
public:
    Engine::Event<const ArmsRaceLeaderboardEntry&> OnRewardsClicked;

    void Setup(std::vector<ArmsRaceLeaderboardEntry> newEntries);
    void Describe(Engine::Fields& fields) override;

private:
    void Fill(ArmsRaceLeaderboardEntryView& row, size_t index);
    void ToggleFixedEntries(bool top, bool bottom);

    Engine::Ref<Engine::ScrollArea> scroll;
    Engine::Ref<Engine::Entity> entriesParent;
    Engine::Ref<ArmsRaceLeaderboardEntryView> rowTemplate, fixedTopEntryView, fixedBottomEntryView;
    std::vector<ArmsRaceLeaderboardEntry> entries;
    std::optional<ScrollElementPositionNotifier> ownRowNotifier;
    Engine::Subscriptions clicks;
};

}  // namespace Stratolance
