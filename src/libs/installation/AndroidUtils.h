#pragma once

#include "engine/base/Json.h"

namespace Dravo {

class AndroidUtils {
public:
    /// Texts by name in the form that device classes take. Empty names and texts are left out.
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
