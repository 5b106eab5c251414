/*
 * Pairs a popup view with its controller. The view lists its buttons in Describe, and the
 * controller connects them in Present, taking the factory for other screens from its private
 * ScreenServices base.
 */
#pragma once

#include "engine/ui/Control.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/RegularView.h"

namespace Stratolance {

class ClanWarsInfoPopupView final : public RegularView {
public:
    Engine::Ref<Engine::Button> closeButton, backdrop, rankButton;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override {
        // Keeps whatever RegularView describes, which this override would otherwise replace.
        RegularView::Describe(fields);
        fields("closeButton", closeButton)("backdrop", backdrop)("rankButton", rankButton);
    }
};

/// Explains clan wars, and leads to the leaderboard of clans.
class ClanWarsInfoPopupViewController final : public ViewControllerImplementation<ClanWarsInfoPopupView>,
                                              private ScreenServices {
public:
    explicit ClanWarsInfoPopupViewController(const ScreenServices& services) : ScreenServices(services) {
        FadeOutSeconds = UsualFadeOut;
    }

private:
    void Present() override;
};

}  // namespace Stratolance
