#pragma once

#include "engine/base/Event.h"
#include "platform/api/ServiceOptions.h"

namespace Harrowen::Platform::Popups {

class IPopupData;

/// Controls the page of one popup. The scheduler must subscribe to its events before it calls Load() for the first
/// time.
class IPopupController {
public:
    virtual ~IPopupController() = default;

    Engine::Event<> OnShow, OnHide, OnLoad;
    /// The argument is one of ShowPopupErrors, or an error message of the page.
    Engine::Event<const std::string&> OnError;
    /// Raised when the popup has finished its preparations. The scheduler should then load it again.
    Engine::Event<> OnRequestedToBeProcessed;
    /// Raised when the popup begins preparations that need no page. Other popups may be shown in the meantime.
    Engine::Event<> OnProcessHalted;
    /// Raised when the player taps an element whose action the game performs.
    Engine::Event<const PopupAction&> OnExecuteAction;

    virtual const IPopupData& PopupData() const = 0;
    /// Whether Load() was called.
    virtual bool IsAlreadyInitialized() const = 0;
    virtual bool IsLoaded() const = 0;
    /// Whether the player has tapped an element whose action the game performs. OnExecuteAction is raised 100 ms later,
    /// when the popup is closed already, so the controller must not be destroyed before.
    virtual bool HasAction() const = 0;

    virtual void Load() = 0;
    virtual void Show() = 0;
    /// Hides the page. Raises OnHide only if runCallback is true.
    virtual void Hide(bool runCallback) = 0;
    /// Stops listening to the page's events.
    virtual void Dispose() = 0;
};

}  // namespace Harrowen::Platform::Popups
