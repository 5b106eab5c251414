#pragma once

#include "engine/base/Event.h"
#include "engine/world/Task.h"

namespace Harrowen::Platform {

/// A request to show the player a popup that advertises another game.
struct CrossPromoTrigger {
    std::string ClickLinkId, PopupId, ActionId;
};

/// Raises the events that cross-promotion reacts to. The popup events are raised for all popups, not only
/// advertisements.
class ICrossPromoEventSource {
public:
    virtual ~ICrossPromoEventSource() = default;
    Engine::Event<const CrossPromoTrigger&> OnCrossPromoTriggered;
    Engine::Event<const std::string&> OnPopupDelivered, OnPopupClicked;
};

/// Shows popups and confirms actions on behalf of cross-promotion. Both functions return true if they succeeded.
class ICrossPromoActionDelegate {
public:
    virtual ~ICrossPromoActionDelegate() = default;
    /// Completes when the popup is visible, or when it is clear that it can't be shown.
    virtual Engine::Task<bool> ShowPopup(std::string popupId) = 0;
    /// Confirms that the action of a CrossPromoTrigger was carried out.
    virtual Engine::Task<bool> ConfirmAction(std::string actionId) = 0;
};

}  // namespace Harrowen::Platform
