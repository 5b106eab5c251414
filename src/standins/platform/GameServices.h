#pragma once

#include "standins/platform/LocalService.h"

namespace Stratolance {

/// The few platform services that the game itself runs when it plays on its built-in server.
class GameServices {
public:
    /// Throws if no port is free.
    explicit GameServices(ServiceList services);

    std::string Url() const { return "http://127.0.0.1:" + std::to_string(listener.Port()); }

private:
    ServiceList services;
    Engine::HttpListener listener;
};

}  // namespace Stratolance
