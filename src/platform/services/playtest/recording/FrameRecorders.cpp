/*
 * Formats the time and the touches of a frame into a string member, which the returned payload
 * refers to until the next call.
 */
#include "platform/services/playtest/recording/FrameRecorders.h"

#include "engine/input/Input.h"
#include "engine/render/GraphicsDevice.h"

namespace Harrowen::Platform::Playtest {

DataPayload TimestampRecorder::RecordData() {
    text.clear();
    fmt::format_to(std::back_inserter(text), "{}", Engine::World::Current().Time().UtcNow().ToUnixMilliseconds());
    return {"timestamp", text};
}

DataPayload TouchRecorder::RecordData() {
    const Engine::DisplayFacts& screen = Engine::GraphicsDevice::Current().Display();
    text.clear();
    for (const Engine::Touch& touch : Engine::Input::Current().Touches()) {
        // The first touch finds the text empty and opens the array, and later ones add a comma. A
        // touch at x = 270 on a screen 1080 wide gives 0.25. Without touches the text stays empty.
        fmt::format_to(std::back_inserter(text), R"({}{{"NormalizedPosition":{{"x":{},"y":{}}},"FingerId":{}}})",
                       text.empty() ? '[' : ',', touch.position.x / float(screen.width),
                       touch.position.y / float(screen.height), touch.finger);
    }
    if (!text.empty()) text += ']';
    return {"touches", text};
}

}  // namespace Harrowen::Platform::Playtest
