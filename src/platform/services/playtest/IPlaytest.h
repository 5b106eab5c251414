#pragma once

#include "engine/base/Event.h"

namespace Harrowen::Platform::Playtest {

/// The running play-test recording, for the game. Whoever holds it last ends it: then what is being recorded is
/// aborted.
class IPlaytest {
public:
    virtual ~IPlaytest() = default;

    /// A recording started, was asked to stop, was aborted.
    Engine::Event<> OnStart, OnStop, OnAbort;
};

}  // namespace Harrowen::Platform::Playtest
