#pragma once

#include "engine/ui/Control.h"
#include "metagame/arena/ArenaPlayerEntry.h"
#include "screens/leaderboard/LeaderboardEntryView.h"

namespace Stratolance {

/// A player of the arena: his place, who he is and how strong his squad is.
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

/// One of a list, whom the player may challenge.
class ArenaLineupEntry final : public ArenaPlayerProfile {
public:
    /// With his place in the list.
    Engine::Event<const ArenaPlayerEntry&, int> OnChallengeButtonPressed;

    /// The mark tells that he stands above the player.
    void Setup(const ArenaPlayerEntry& newEntry, int index, bool showRankUpImage);
    /// He is the player himself.
    void MarkAsOwn() { SetRow(entry.id, true); }
    void Challenge() { OnChallengeButtonPressed(entry, int(entryIndex)); }

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override;

private:
    Engine::Ref<Engine::Button> challengeButton;
    Engine::Ref<Engine::Image> rankUpImage;
    /// Not where players are only ranked.
    bool canBeChallenged = false;
    ArenaPlayerEntry entry;
    Engine::Subscription challenged;
};

/// One of the first three.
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
