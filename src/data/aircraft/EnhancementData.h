/*
 * Keeps a configurable catalogue of enhancements by key, where an entry holds nothing but its id.
 */
#pragma once

#include <string>

#include "data/RemoteConfigurableData.h"

namespace Stratolance {

struct Enhancement {
    std::string id;
    void Describe(Engine::Fields& fields) { fields("Id", id); }
};

class EnhancementData : public RemoteConfigurableData<Engine::OrderedMap<std::string, Enhancement>> {};

}  // namespace Stratolance
