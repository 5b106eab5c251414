#pragma once

#include "libs/assets/LoadProgress.h"
#include "ui/framework/ViewController.h"

namespace Stratolance {

class SceneWireframe;

/// Interface of the screen that covers everything while something loads.
class ILoadingViewController : public ViewController {
public:
    virtual void SetupLoadProgress(std::shared_ptr<ILoadProgress> progress) = 0;
    /// Shows a localized message. If progress is given, its description is added.
    virtual void SetupProgressMessage(const std::string& messageKey, std::shared_ptr<ILoadProgress> progress = {}) = 0;
    /// Runs the bar to its end, then calls callback.
    virtual void ForceCompletion(std::function<void()> callback) = 0;
};

/// Interface of the chat, which can be opened on top of every screen.
class IChatViewController : public ViewController {
public:
    virtual void Show() = 0;
};

/// Interface of the overlay that shows short messages.
class IToastViewController : public ViewController {
public:
    /// Shows a message. Times are in seconds; negative values select the defaults.
    virtual void DisplayToast(const std::string& msg, float displayDuration, float transitionDuration) = 0;
};

/// Creates the overlays that SceneWireframe shows. Each call creates a new controller.
class IBasicViewControllerFactory {
public:
    virtual ~IBasicViewControllerFactory() = default;
    /// Null if the game has no chat.
    virtual std::unique_ptr<IChatViewController> CreateChatViewController() = 0;
    /// Creates the cursor for gamepads.
    virtual std::unique_ptr<ViewController> CreateCrosshairViewController(SceneWireframe& wireframe) = 0;
    virtual std::unique_ptr<IToastViewController> CreateToastViewController() = 0;
    virtual std::unique_ptr<ViewController> CreateArmsRaceToastViewController() = 0;
    virtual std::unique_ptr<ILoadingViewController> CreateLoadingViewController() = 0;
};

}  // namespace Stratolance
