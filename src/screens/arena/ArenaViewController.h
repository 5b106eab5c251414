#pragma once

#include "metagame/arena/MetagameArenaCache.h"
#include "screens/arena/ArenaPlayerRows.h"
#include "screens/arena/ArenaSquadSlots.h"
#include "screens/common/TimerCountdownView.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/scroll/ScrollElementPositionNotifier.h"

namespace Stratolance {

class ArenaView final : public TopBarView {
public:
    Engine::Ref<Engine::Button> editSquadButton, challengeButton, rewardsButton, battleHistoryButton;
    Engine::Ref<ArenaSquadSlotsView> squadSlots;
    Engine::Ref<Engine::Text> squadPowerText, attemptsText;
    /// Counts down to the next free attempts. Visible if none are left.
    Engine::Ref<TimerCountdownView> attemptsCountdown;

    /// localPlayer is null if the player isn't in the ranking.
    void CreateLeaderboardEntries(const std::vector<ArenaPlayerEntry>& ranking, const ArenaPlayerEntry* localPlayer);

    void Describe(Engine::Fields& fields) override;

private:
    void ShowPinnedRow(ScrollElementPositionNotifier::ViewPortRelativePosition place);

    Engine::Ref<Engine::Entity> trophiesPanel;
    Engine::Ref<Engine::Text> trophiesText;
    Engine::Ref<ArenaOstrelEntryView> first, second, third;
    Engine::Ref<Engine::ScrollArea> rankingScroll;
    Engine::Ref<ArenaLineupEntry> rowTemplate;
    /// Copies of the player's own row. One is pinned to the edge of the list while the row itself is scrolled out of
    /// view.
    Engine::Ref<ArenaLineupEntry> topPinnedRow, bottomPinnedRow;
    std::vector<Engine::Ref<ArenaLineupEntry>> rows;
    std::unique_ptr<ScrollElementPositionNotifier> ownRowNotifier;
};

/// The arena's main screen. Shows the season's ranking and leads to the squad, opponents, rewards and past fights.
class ArenaViewController final : public TopBarViewControllerImplementation<ArenaView> {
public:
    explicit ArenaViewController(const ScreenServices& services)
        : TopBarViewControllerImplementation(services, "arena_title") {}

private:
    void Present() override;
    void HandleBackClick() override { PresentHangar(*this); }
    /// ownPower is the power of the player's squad.
    void ShowRanking(const ArenaInfo& arena, int64_t ownPower);
    void OnArenaCacheChanged(const MetagameArenaCache& arena);
    void ShowAttempts();
    void OnArenaChallengeLineUpClicked();

    /// End date of the season whose ranking is shown.
    Engine::DateTime shownSeason;
    int64_t shownPower = 0;
};

}  // namespace Stratolance
