#pragma once

#include <mutex>

#include "platform/core/telemetry/PlatformMetrics.h"

namespace Harrowen::Platform {

/// Lets the device's native code record values in PlatformMetrics, from any thread. It does so through the device class
/// "Telemetry"; see Engine::Device. Methods such as "createCounter" return the metric's exported name, which must be
/// passed to record a value. Tags and bounds are JSON text.
class NativeTelemetry {
public:
    NativeTelemetry(PlatformMetrics& metrics, const PlatformLogger& logger);
    /// Later calls of the native code are ignored.
    ~NativeTelemetry();
    NativeTelemetry(const NativeTelemetry&) = delete;
    NativeTelemetry& operator=(const NativeTelemetry&) = delete;

private:
    struct Gate {
        std::mutex lock;
        PlatformMetrics* metrics;
        PlatformLogger logger;

        Engine::Json Receive(std::string_view method, const std::vector<Engine::Json>& arguments);
        std::string Create(std::string_view method, const std::vector<Engine::Json>& arguments);
        void Record(std::string_view method, const std::vector<Engine::Json>& arguments);
        /// Returns a default T if the text can't be read.
        template <class T>
        T Read(const Engine::Json& argument) const;
    };
    std::shared_ptr<Gate> gate;
};

}  // namespace Harrowen::Platform
