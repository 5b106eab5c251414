#pragma once

#include "libs/settings/ModuleData.h"

namespace Stratolance {

/// Setting with the address where players get the newest version of the game.
struct StorePage : Dravo::ModuleData<StorePage> {
    std::string address;

    void Describe(Engine::Fields& fields) { fields("address", address); }
};

}  // namespace Stratolance
