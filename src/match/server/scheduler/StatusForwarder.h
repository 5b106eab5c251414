#pragma once

#include <functional>
#include <memory>

#include "engine/base/Event.h"
#include "engine/base/Json.h"
#include "engine/world/Entity.h"

namespace Stratolance::Match {

/// Reports a room's status to a service that assigns matches to rooms.
class IForwarder {
public:
    virtual ~IForwarder() = default;

    /// True if the service wants the room to shut down.
    virtual bool Terminate() const = 0;
    /// Sets details about the room, as JSON. The next message contains them.
    virtual void SetMetadata(std::string) {}
    virtual void Initialize() = 0;
    virtual void Ping() = 0;
    virtual void SetOccupied() = 0;
    virtual void SetReady() = 0;
    virtual void SetTerminated() = 0;
};

/// Reports the room's status to the room scheduler or to the matchmaker, depending on the settings.
class StatusForwarder : public Engine::Component {
public:
    /// Raised once, when the room has to shut down.
    Engine::Event<> OnTerminate;

    /// Returns details about the room for the scheduler. Optional.
    std::function<Engine::Json()> metadata;

    void SetOccupied() { UpdatedForwarder().SetOccupied(); }
    void SetReady() { UpdatedForwarder().SetReady(); }

    void Describe(Engine::Fields& fields) override { fields("pingInterval", pingInterval); }
    void OnCreate() override;
    void OnStart() override { UpdatedForwarder().Initialize(); }
    void OnFrame() override;
    void OnDestroy() override;

private:
    /// Returns the forwarder after passing it the latest metadata.
    IForwarder& UpdatedForwarder();

    float pingInterval = 30;  // seconds
    float pingTimer = 0;
    std::unique_ptr<IForwarder> forwarder;
    bool done = false;
};

}  // namespace Stratolance::Match
