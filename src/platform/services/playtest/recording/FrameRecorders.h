#pragma once

#include "platform/services/playtest/recording/IDataRecorder.h"

namespace Harrowen::Platform::Playtest {

/// Records the time of each frame, in Unix milliseconds.
class TimestampRecorder final : public IDataRecorder {
public:
    DataPayload RecordData() override;

private:
    std::string text;
};

/// Records where fingers touch the screen. Coordinates go from 0 to 1, starting in the lower left corner.
class TouchRecorder final : public IDataRecorder {
public:
    DataPayload RecordData() override;

private:
    std::string text;
};

}  // namespace Harrowen::Platform::Playtest
