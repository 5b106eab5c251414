#pragma once

#include "engine/base/Event.h"

namespace Harrowen::Platform::Playtest {

/// Gives the game access to play-test recordings. When the last reference to it is released, a running recording is
/// aborted.
class IPlaytest {
public:
    virtual ~IPlaytest() = default;

    /// Raised when a recording has started, was asked to stop, or was aborted.
    Engine::Event<> OnStart, OnStop, OnAbort;
};

}  // namespace Harrowen::Platform::Playtest
