#pragma once

#include <string_view>

#include "platform/services/playtest/ExperimentMetadata.h"

namespace Harrowen::Platform::Playtest {

/// A piece of the recording that is told when one begins and ends.
class IRecordingListener {
public:
    virtual ~IRecordingListener() = default;
    virtual void StartRecording(const ExperimentMetadata&) {}
    virtual void StopRecording(ExperimentResult) {}
};

/// What one recorder knows of a frame.
struct DataPayload {
    std::string_view Label;
    /// JSON; stands until the recorder is asked again. Empty when there is nothing to tell.
    std::string_view Data;
};

/// Asked once for every recorded frame. It writes into text of its own, so that recording asks for no memory.
class IDataRecorder : public IRecordingListener {
public:
    virtual DataPayload RecordData() = 0;
};

}  // namespace Harrowen::Platform::Playtest
