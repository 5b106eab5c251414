#pragma once

#include "libs/assets/LoadProgress.h"
#include "ui/framework/ViewController.h"

namespace Stratolance {

class SceneWireframe;

/// Covers everything while something loads.
class ILoadingViewController : public ViewController {
public:
    virtual void SetupLoadProgress(std::shared_ptr<ILoadProgress> progress) = 0;
    /// With a progress, its description is shown behind the text of the key.
    virtual void SetupProgressMessage(const std::string& messageKey, std::shared_ptr<ILoadProgress> progress = {}) = 0;
    /// Runs the bar to its end, then the callback.
    virtual void ForceCompletion(std::function<void()> callback) = 0;
};

/// The chat, which can be opened over every screen.
class IChatViewController : public ViewController {
public:
    virtual void Show() = 0;
};

/// Shows short messages over everything.
class IToastViewController : public ViewController {
public:
    /// In seconds; negative ones stand for the usual times.
    virtual void DisplayToast(const std::string& msg, float displayDuration, float transitionDuration) = 0;
};

/// Makes what the SceneWireframe shows by itself; each call makes a new controller.
class IBasicViewControllerFactory {
public:
    virtual ~IBasicViewControllerFactory() = default;
    /// Null where there is no chat.
    virtual std::unique_ptr<IChatViewController> CreateChatViewController() = 0;
    /// The cursor that a gamepad moves.
    virtual std::unique_ptr<ViewController> CreateCrosshairViewController(SceneWireframe& wireframe) = 0;
    virtual std::unique_ptr<IToastViewController> CreateToastViewController() = 0;
    virtual std::unique_ptr<ViewController> CreateArmsRaceToastViewController() = 0;
    virtual std::unique_ptr<ILoadingViewController> CreateLoadingViewController() = 0;
};

}  // namespace Stratolance
