#pragma once

#include <mutex>

#include "platform/core/telemetry/PlatformMetrics.h"

namespace Harrowen::Platform {

/// Lets the device's side of the platform, its class "Telemetry", measure into the same registry, from any thread. It
/// calls "createCounter" and the like, which give the exported name, and records under that name. Tags and bounds are
/// JSON text.
class NativeTelemetry {
public:
    NativeTelemetry(PlatformMetrics& metrics, const PlatformLogger& logger);
    /// No call reaches the registry any more.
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
        /// The default for text that can't be read.
        template <class T>
        T Read(const Engine::Json& argument) const;
    };
    std::shared_ptr<Gate> gate;
};

}  // namespace Harrowen::Platform
