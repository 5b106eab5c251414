/*
 * Extends QuarnConsoleLogger with real delivery: events and header values first pass through the
 * base class, which raises its own events, and then go to the poster. Facts about the installation
 * still come from the base class.
 */
#pragma once

#include "analytics/sending/Quarn.h"
#include "platform/services/analytics/EventPoster.h"

namespace Dravo {

/// Sends the game's events to an analytics server.
class QuarnPostLogger final : public QuarnConsoleLogger {
public:
    // The poster must not be null, since the methods use it without a check. GetNativeLogger tests
    // it first.
    explicit QuarnPostLogger(std::unique_ptr<Harrowen::Platform::EventPoster> value) : poster(std::move(value)) {}

    void Initialize(const std::string& appKey, int64_t eventThreshold, int64_t uploadInterval,
                    bool isDebugBuild) override {
        QuarnConsoleLogger::Initialize(appKey, eventThreshold, uploadInterval, isDebugBuild);
        // Both limits are set before Start, so the poster has them from the beginning.
        QuarnEventThreshold(eventThreshold);
        QuarnPeriodicUploadInterval(uploadInterval);
        // FirstInstallId creates the id if there is none yet, and later runs pass the stored one.
        poster->Start(appKey, FirstInstallId());
    }
    void LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) override {
        QuarnConsoleLogger::LogEvent(eventId, parameters, oneTime);
        poster->LogEvent(eventId, parameters, oneTime);
    }
    void SetHeaderModifier(const std::string& key, const std::string& value) override {
        QuarnConsoleLogger::SetHeaderModifier(key, value);
        poster->SetHeader(key, value);
    }
    void TriggerAllEventsUpload() override { poster->Upload(); }
    void QuarnEventThreshold(int64_t threshold) override { poster->EventThreshold = threshold; }
    void QuarnPeriodicUploadInterval(int64_t interval) override { poster->UploadInterval = interval; }

private:
    const std::unique_ptr<Harrowen::Platform::EventPoster> poster;
};

}  // namespace Dravo
