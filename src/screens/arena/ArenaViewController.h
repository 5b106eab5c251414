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
    /// Until there are free attempts again.
    Engine::Ref<TimerCountdownView> attemptsCountdown;

    /// The player himself is null when the ranking lacks him.
    void CreateLeaderboardEntries(const std::vector<ArenaPlayerEntry>& ranking, const ArenaPlayerEntry* localPlayer);

    void Describe(Engine::Fields& fields) override;

    /// With his id.
    Engine::Event<const std::string&> OnPlayerClicked;

private:
    void ShowPinnedRow(ScrollElementPositionNotifier::ViewPortRelativePosition place);

    Engine::Ref<Engine::Entity> trophiesPanel;
    Engine::Ref<Engine::Text> trophiesText;
    Engine::Ref<ArenaOstrelEntryView> first, second, third;
    Engine::Ref<Engine::ScrollArea> rankingScroll;
    Engine::Ref<ArenaLineupEntry> rowTemplate;
    /// The player's row while the list shows places below or above it.
    Engine::Ref<ArenaLineupEntry> topPinnedRow, bottomPinnedRow;
    std::vector<Engine::Ref<ArenaLineupEntry>> rows;
    std::unique_ptr<ScrollElementPositionNotifier> ownRowNotifier;
};

/// The arena's home: how its season stands, and the way to everything in it.
class ArenaViewController final : public TopBarViewControllerImplementation<ArenaView> {
public:
    explicit ArenaViewController(const ScreenServices& services)
        : TopBarViewControllerImplementation(services, "arena_title") {}

private:
    void Present() override;
    void HandleBackClick() override { PresentHangar(*this); }
    void ShowRanking(const ArenaInfo& arena);
    void OnArenaCacheChanged(const MetagameArenaCache& arena);
    void ShowAttempts();
    void OnArenaChallengeLineUpClicked();
    void FetchNextSeason();

    /// When the season ends whose ranking is shown.
    Engine::DateTime shownSeason;
};

}  // namespace Stratolance
