#pragma once

#include "engine/base/Json.h"

namespace Dravo {

class AndroidUtils {
public:
    /// Converts a map of texts to JSON, to be passed to Engine::Device::Call. Skips empty names and values.
    template <class Map>
    static Engine::Json HashMapFromDictionary(const Map& parameters) {
        Engine::Json map = Engine::Json::object();
        for (auto& [key, value] : parameters) {
            if (!key.empty() && !value.empty()) map[key] = value;
        }
        return map;
    }
};

}  // namespace Dravo
