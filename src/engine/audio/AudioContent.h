#pragma once

#include <string>

#include "engine/base/Log.h"
#include "engine/world/EntityLoader.h"

namespace Engine {

/// Reads a file of content/audio, such as "Sounds". Leaves the map as it is if the file doesn't exist. Logs mistakes,
/// such as misspelt settings.
template <class Map>
void ReadAudioContent(const std::string& name, Map& values) {
    const std::string path = "audio/" + name;
    if (!TemplateExists(path)) return;
    std::string mistake;
    // Strict reading ends at the first mistake. The second attempt ignores unknown settings, so that they don't silence
    // the rest of the file.
    for (const bool strict : {true, false}) {
        try {
            values.clear();
            ReadJson(ContentJson(path), values, {.strict = strict});
            break;
        } catch (const JsonError& error) {
            if (mistake == error.what()) break;
            mistake = error.what();
            Log(LogLevel::Error, path + ".json: " + mistake);
        }
    }
}

}  // namespace Engine
