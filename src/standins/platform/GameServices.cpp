/*
 * Answers HTTP calls on this machine through the offered services, at a port the system picks.
 */
#include "standins/platform/GameServices.h"

namespace Stratolance {

GameServices::GameServices(ServiceList servicesToOffer)
    : services(std::move(servicesToOffer)),
      listener("127.0.0.1", 0, [this](const Engine::HttpCall& call) { return AnswerStranger(services, call); }) {}

}  // namespace Stratolance
