#pragma once

#include "metagame/matchmaking/GameMode.h"
#include "screens/common/TopBarViewController.h"

namespace Stratolance {

/// Of the text that says what the mode is about.
const char* GetObjectiveKey(std::string_view gameMode);

class GameModeCard final : public Engine::Component {
public:
    Engine::Ref<Engine::Button> button;
    Engine::Ref<Engine::Text> nameText, objectiveText, unlockText;
    Engine::Ref<Engine::Entity> unlockAtOverlay, exitPartyToUnlockOverlay, selectedFrame;
    Engine::Ref<Engine::Image> render;

    /// Players of a lower rank see which one they need; party members that this mode is flown alone.
    void SetUnlocked(bool hasEnoughRank, const Rank* rank, bool showExitPartyOverlay);
    void SetFocused(bool focused);

    void Describe(Engine::Fields& fields) override;
};

class GameModeSelectionView final : public RegularView {
public:
    Engine::Ref<Engine::Button> backButton, confirmButton;
    Engine::Ref<GameModeCard> payloadModeCard, skirmishModeCard, deathmatchModeCard, freeForAllModeCard;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Overlay; }
    void Describe(Engine::Fields& fields) override;
};

/// The player chooses what he wants to fly, for his whole party if he has one.
class GameModeSelectionViewController final : public ViewControllerImplementation<GameModeSelectionView>,
                                              ScreenServices {
public:
    explicit GameModeSelectionViewController(const ScreenServices& services);

    const GameMode& Current() const { return current; }
    Engine::Event<> OnConfirm;

    void Back() override;

private:
    void Present() override;
    void SetupCard(GameModeCard& card, const std::string& key, const char* picture);
    void Select(const std::string& key);
    void Confirm();

    GameMode current;
    std::vector<std::pair<std::string, GameModeCard*>> cards;
};

}  // namespace Stratolance
