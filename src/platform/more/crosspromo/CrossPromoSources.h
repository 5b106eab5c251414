#pragma once

#include "engine/base/Event.h"
#include "engine/world/Task.h"

namespace Harrowen::Platform {

/// Another game is to be advertised to the player, in a popup.
struct CrossPromoTrigger {
    std::string ClickLinkId, PopupId, ActionId;
};

/// Says when to advertise, and what became of popups: of all, whatever they are about.
class ICrossPromoEventSource {
public:
    virtual ~ICrossPromoEventSource() = default;
    Engine::Event<const CrossPromoTrigger&> OnCrossPromoTriggered;
    Engine::Event<const std::string&> OnPopupDelivered, OnPopupClicked;
};

/// Does what an advertisement needs of the other services. Each tells whether it worked.
class ICrossPromoActionDelegate {
public:
    virtual ~ICrossPromoActionDelegate() = default;
    /// Completes when the player sees it, or when he won't.
    virtual Engine::Task<bool> ShowPopup(std::string popupId) = 0;
    virtual Engine::Task<bool> ConfirmAction(std::string actionId) = 0;
};

}  // namespace Harrowen::Platform
