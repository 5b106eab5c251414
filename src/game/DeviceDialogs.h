#pragma once

#include <deque>

#include "engine/base/Event.h"
#include "engine/device/Device.h"

namespace Stratolance {

class SceneWireframe;

/// Shows the dialogs of the device as popups of the game, over everything and one after the other. One that has to give
/// way to a match comes again after it.
class DeviceDialogs {
public:
    explicit DeviceDialogs(SceneWireframe& wireframe);
    ~DeviceDialogs();
    DeviceDialogs(const DeviceDialogs&) = delete;
    DeviceDialogs& operator=(const DeviceDialogs&) = delete;

    /// While it holds them they wait. They do during matches.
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
    /// The first is the one that is shown.
    std::deque<Asked> asked;
    bool isShown = false, holds = false;
    /// Its button, or -1.
    int pressed = -1;
    Engine::Subscription closing;
};

}  // namespace Stratolance
