#pragma once

#include "engine/base/Event.h"
#include "platform/api/ServiceOptions.h"

namespace Harrowen::Platform::Popups {

class IPopupData;

/// Drives the page of one popup for the scheduler, which subscribes before the first Load.
class IPopupController {
public:
    virtual ~IPopupController() = default;

    Engine::Event<> OnShow, OnHide, OnLoad;
    /// Gets one of ShowPopupErrors, or what the page says.
    Engine::Event<const std::string&> OnError;
    /// It can be loaded now: ask for the popup again.
    Engine::Event<> OnRequestedToBeProcessed;
    /// It prepares something and needs no page meanwhile: others may have their turn.
    Engine::Event<> OnProcessHalted;
    /// The player touched something that the game does.
    Engine::Event<const PopupAction&> OnExecuteAction;

    virtual const IPopupData& PopupData() const = 0;
    /// Load has run.
    virtual bool IsAlreadyInitialized() const = 0;
    virtual bool IsLoaded() const = 0;

    virtual void Load() = 0;
    virtual void Show() = 0;
    /// Whether OnHide follows.
    virtual void Hide(bool runCallback) = 0;
    /// Lets go of the page.
    virtual void Dispose() = 0;
};

}  // namespace Harrowen::Platform::Popups
