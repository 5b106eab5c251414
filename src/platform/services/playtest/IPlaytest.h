#pragma once

#include "engine/base/Event.h"

namespace Harrowen::Platform::Playtest {

/// Gives the game access to play-test recordings.
class IPlaytest {
public:
    virtual ~IPlaytest() = default;

    /// Raised when a recording has started, was asked to stop, or was aborted.
    Engine::Event<> OnStart, OnStop, OnAbort;
    /// Aborts a running recording and records nothing from now on. Also happens when the last reference is released,
    /// and when the platform is destroyed.
    virtual void End() = 0;
};

}  // namespace Harrowen::Platform::Playtest
