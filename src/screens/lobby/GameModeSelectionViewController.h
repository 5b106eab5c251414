#pragma once

#include "screens/common/TopBarViewController.h"
#include "screens/lobby/GameModeCard.h"

namespace Stratolance {

class GameModeSelectionView final : public RegularView {
public:
    Engine::Ref<Engine::Button> backButton, confirmButton, practiceButton;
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
    void Select(const GameMode& mode);
    void Confirm();

    GameMode current;
    std::vector<GameModeCard*> cards;
};

}  // namespace Stratolance
