#pragma once

#include "metagame/arena/ArenaBattleHistory.h"
#include "screens/common/TopBarViewController.h"

namespace Stratolance {

/// Texts that describe one fight in the list.
struct BattleHistoryInfo {
    struct Aircraft {
        std::string prefabIdentifier, aircraftName, aircraftTier;
    };
    bool victory = false;
    /// The player's own aircraft in the fight.
    std::vector<Aircraft> aircraftInfos;
    std::string date, battleDuration, playerPosition;
};

/// Shows one of the player's aircraft in a fight.
class BattleHistoryAircraftView final : public Engine::Component {
public:
    void Setup(const BattleHistoryInfo::Aircraft& aircraft);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Image> picture;
    Engine::Ref<Engine::Text> nameText, tierText;
};

class BattleHistoryEntryView final : public Engine::Component {
public:
    Engine::Ref<Engine::Button> rowButton;

    void Setup(const BattleHistoryInfo& info);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Image> background, resultBar;
    Engine::Ref<Engine::Text> resultText, dateText, durationText, positionText;
    /// One widget for each slot of a squad. Unused ones are hidden.
    std::vector<Engine::Ref<BattleHistoryAircraftView>> aircraft;
    Engine::Color winPalette, losePalette;
    std::string winBG, loseBG;
};

class BattleHistoryView final : public TopBarView {
public:
    Engine::Ref<Engine::Entity> rowsContainer;
    Engine::Ref<BattleHistoryEntryView> rowTemplate;
    /// Shown instead of the list if there are no fights yet.
    Engine::Ref<Engine::Text> emptyText;

    void Describe(Engine::Fields& fields) override;
};

/// Lists the player's last arena fights. Pressing one opens its summary.
class BattleHistoryViewController final : public TopBarViewControllerImplementation<BattleHistoryView> {
public:
    explicit BattleHistoryViewController(const ScreenServices& services)
        : TopBarViewControllerImplementation(services, "arena_battle_history") {}

private:
    void Present() override;
    BattleHistoryInfo ParseToBattleHistoryInfo(const ArenaBattleHistory& battle) const;
    void OnBattleHistoryButtonClicked(size_t index);
};

}  // namespace Stratolance
