/*
 * A popup that explains military contracts and closes from either its button or its backdrop.
 */
#pragma once

#include "engine/ui/Control.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/ViewController.h"

namespace Stratolance {

class MilitaryContractsMoreInfoView final : public RegularView {
public:
    Engine::Ref<Engine::Button> closeButton, backdrop;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override { fields("closeButton", closeButton)("backdrop", backdrop); }
};

/// Explains military contracts.
class MilitaryContractsMoreInfoViewController final
    : public ViewControllerImplementation<MilitaryContractsMoreInfoView> {
private:
    // Nothing needs loading or filling in, so connecting the two ways to close is all the setup
    // there is.
    void Present() override { CloseOnClick({view->closeButton, view->backdrop}); }
};

}  // namespace Stratolance
