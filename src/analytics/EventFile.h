#pragma once

#include <filesystem>
#include <fstream>

#include "libs/analytics/Analytics.h"

namespace Stratolance {

/// Writes every event as a line of JSON, for people and tests who want to know what the game reports.
class EventFile final : public Dravo::IAnalytics {
public:
    /// Events come after those that are there. Throws std::runtime_error when it can't be written.
    explicit EventFile(const std::filesystem::path& path);

    bool Initialized() const override { return true; }
    bool IsEnabled() const override { return true; }
    std::string AdId() const override { return {}; }
    std::string ActivationDate() const override { return {}; }
    bool IsFirstSession() const override { return false; }
    std::string FirstInstallId() const override { return {}; }
    void AddTrackingConsentListener(std::function<void(bool)>) override {}
    void Initialize() override {}
    void SendEvent(const std::string& eventId, const Dravo::AnalyticsParameters& parameters, bool oneTime) override;
    void SendEvent(const google::protobuf::Message& message, bool oneTime) override;

private:
    std::ofstream file;
};

}  // namespace Stratolance
