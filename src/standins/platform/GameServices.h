#pragma once

#include "standins/platform/LocalService.h"

namespace Stratolance {

/// The few services that a game brings itself when it plays on its own server.
class GameServices {
public:
    /// Throws when there is no free port.
    explicit GameServices(ServiceList services);

    std::string Url() const { return "http://127.0.0.1:" + std::to_string(listener.Port()); }

private:
    ServiceList services;
    Engine::HttpListener listener;
};

}  // namespace Stratolance
