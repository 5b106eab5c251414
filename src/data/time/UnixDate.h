#pragma once

#include "engine/base/Json.h"

namespace Stratolance {

/// JSON form of a date in seconds since 1970. Finds dates in milliseconds in the game's own files, which are read with
/// strict options: such an event would begin in some 50,000 years.
struct UnixDate {
    template <class Seconds>
    static void Read(const Engine::Json& json, Seconds& seconds, Engine::JsonReader& reader) {
        constexpr int64_t Latest = 4'102'444'800;  // the year 2100
        reader.Read(json, seconds);
        if (reader.Options().strict && int64_t(seconds) > Latest) {
            reader.Fail("a date is in seconds since 1970 (as `date +%s` prints it), and at most in the year 2100");
        }
    }
    template <class Seconds>
    static Engine::Json Write(Seconds seconds, const Engine::JsonWriter& writer) {
        return writer.Write(seconds);
    }
};

}  // namespace Stratolance
