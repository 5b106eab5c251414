#pragma once

#include <string_view>

#include "platform/services/playtest/ExperimentMetadata.h"

namespace Harrowen::Platform::Playtest {

/// A part of the recording pipeline that is notified when a recording begins and ends.
class IRecordingListener {
public:
    virtual ~IRecordingListener() = default;
    virtual void StartRecording(const ExperimentMetadata&) {}
    virtual void StopRecording(ExperimentResult) {}
};

/// The value of one data recorder for one frame.
struct DataPayload {
    std::string_view Label;
    /// JSON text, valid until the next call of RecordData(). Empty if there is nothing to record.
    std::string_view Data;
};

/// Provides data for every recorded frame. Implementations reuse their own buffers, so that recording a frame allocates
/// no memory.
class IDataRecorder : public IRecordingListener {
public:
    virtual DataPayload RecordData() = 0;
};

}  // namespace Harrowen::Platform::Playtest
