#pragma once

#include "engine/ui/Control.h"
#include "metagame/arena/ArenaPlayerEntry.h"
#include "screens/leaderboard/LeaderboardEntryView.h"

namespace Stratolance {

/// Shows a player of the arena: position, name, rank and squad power.
class ArenaPlayerProfile : public LeaderboardEntryView {
public:
    void Setup(const ArenaPlayerEntry& entry, int index);
    void SetupWithNoSquadPower(const ArenaPlayerEntry& entry);

    void Describe(Engine::Fields& fields) override;

protected:
    int entryIndex = 0;

private:
    Engine::Ref<Engine::Text> squadPowerText, trophiesText;
};

/// Presents a player before or after a fight. The name has a line of its own, so that there is room for long ones.
class ArenaPresentationProfile final : public ArenaPlayerProfile {};

/// A row in a list of arena players. Some lists also have a button to challenge the player.
class ArenaLineupEntry final : public ArenaPlayerProfile {
public:
    /// Raised with the opponent and the index that was passed to Setup.
    Engine::Event<const ArenaPlayerEntry&, int> OnChallengeButtonPressed;

    /// showRankUpImage marks a player who ranks above the local player.
    void Setup(const ArenaPlayerEntry& newEntry, int index, bool showRankUpImage);
    /// Highlights the row as that of the local player.
    void MarkAsOwn() { SetRow(entry.id, true); }
    void Challenge() { OnChallengeButtonPressed(entry, int(entryIndex)); }

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;

private:
    Engine::Ref<Engine::Button> challengeButton;
    Engine::Ref<Engine::Image> rankUpImage;
    /// Set by the layout. False in lists that only rank players.
    bool canBeChallenged = false;
    ArenaPlayerEntry entry;
};

/// Shows one of the top three players.
class ArenaOstrelEntryView final : public Engine::Component {
public:
    void Setup(const ArenaPlayerEntry& entry);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> playerNameText, squadPowerText, trophiesText;
    Engine::Ref<Engine::Image> flagImage, rankImage, crownImage;
    Engine::Color crownColor;
};

}  // namespace Stratolance
