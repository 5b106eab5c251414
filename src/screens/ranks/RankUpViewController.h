#pragma once

#include "core/input/ControllerInputManager.h"
#include "engine/ui/Control.h"
#include "screens/ViewControllerFactory.h"
#include "ui/framework/RegularView.h"

namespace Stratolance {

struct Rank;

class RankUpView final : public RegularView {
public:
    Engine::Ref<Engine::Button> closeButton, backdrop;
    Engine::Ref<Engine::Text> oldRankText, newRankText, rewardText;
    Engine::Ref<Engine::Image> oldRankIcon, newRankIcon, oldGrade, newGrade, rays;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;
    void Show(const Rank& oldRank, const Rank& newRank);
    /// Animates the icon of the new rank.
    void OnEnable() override;
};

/// Popup that celebrates the player's new rank.
class RankUpViewController final : public ViewControllerImplementation<RankUpView> {
public:
    RankUpViewController() { UseAutomaticSounds = false; }

    void Show(const Rank& oldRank, const Rank& newRank) { view->Show(oldRank, newRank); }

private:
    void Present() override;
    void Dismiss() override;

    /// The player's actions before this popup opened.
    ActionMap actionsBefore = ActionMap::Metagame;
};

}  // namespace Stratolance
