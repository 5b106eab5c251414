#pragma once

#include <deque>

#include "engine/base/Event.h"
#include "engine/device/Device.h"

namespace Stratolance {

class SceneWireframe;

/// Shows the dialogs of Engine::Device as popups inside the game, one at a time. If a match interrupts a dialog, it is
/// shown again afterwards.
class DeviceDialogs {
public:
    explicit DeviceDialogs(SceneWireframe& wireframe);
    ~DeviceDialogs();
    DeviceDialogs(const DeviceDialogs&) = delete;
    DeviceDialogs& operator=(const DeviceDialogs&) = delete;

    /// Delays all dialogs while the value is true. Used during matches.
    void Hold(bool value);

private:
    using Dialog = Engine::Device::Dialog;
    using Answer = Engine::Device::Answer;
    struct Asked {
        Dialog dialog;
        Answer answer;
    };

    void Ask(const Dialog& dialog, const Answer& answer);
    void ShowNext();
    void OnClosed();

    SceneWireframe& wireframe;
    /// Dialogs that wait for an answer. The first one is shown now.
    std::deque<Asked> asked;
    bool isShown = false, holds = false;
    /// Index of the pressed button. -1 if the dialog was closed in another way.
    int pressed = -1;
    Engine::Subscription closing;
};

}  // namespace Stratolance
