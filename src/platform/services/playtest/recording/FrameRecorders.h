#pragma once

#include "platform/services/playtest/recording/IDataRecorder.h"

namespace Harrowen::Platform::Playtest {

/// When the frame was recorded, in Unix milliseconds.
class TimestampRecorder final : public IDataRecorder {
public:
    DataPayload RecordData() override;

private:
    std::string text;
};

/// Where fingers are on the screen, from 0 to 1 to the right and up.
class TouchRecorder final : public IDataRecorder {
public:
    DataPayload RecordData() override;

private:
    std::string text;
};

}  // namespace Harrowen::Platform::Playtest
