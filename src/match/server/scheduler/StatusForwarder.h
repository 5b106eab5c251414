#pragma once

#include <functional>
#include <memory>

#include "engine/base/Event.h"
#include "engine/base/Json.h"
#include "engine/world/Entity.h"

namespace Stratolance::Match {

/// One who decides which rooms get matches, and has to know how they are doing.
class IForwarder {
public:
    virtual ~IForwarder() = default;

    /// Whether the room was asked to go.
    virtual bool Terminate() const = 0;
    /// More about the room, as JSON; for the next message.
    virtual void SetMetadata(std::string) {}
    virtual void Initialize() = 0;
    virtual void Ping() = 0;
    virtual void SetOccupied() = 0;
    virtual void SetReady() = 0;
    virtual void SetTerminated() = 0;
};

/// The room's voice towards the room scheduler or the matchmaker, whichever the settings name.
class StatusForwarder : public Engine::Component {
public:
    /// The room has to go. Raised once.
    Engine::Event<> OnTerminate;

    /// What else to tell of the room whenever it speaks. May be empty.
    std::function<Engine::Json()> metadata;

    void SetOccupied() { Voice().SetOccupied(); }
    void SetReady() { Voice().SetReady(); }

    void Describe(Engine::Fields& fields) override { fields("pingInterval", pingInterval); }
    void OnCreate() override;
    void OnStart() override { Voice().Initialize(); }
    void OnFrame() override;
    void OnDestroy() override;

private:
    /// The forwarder, with the latest metadata.
    IForwarder& Voice();

    float pingInterval = 30;  // seconds
    float pingTimer = 0;
    std::unique_ptr<IForwarder> forwarder;
    bool done = false;
};

}  // namespace Stratolance::Match
