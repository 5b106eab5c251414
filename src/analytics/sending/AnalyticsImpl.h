#pragma once

#include <optional>
#include <set>
#include <typeindex>

#include "analytics/sending/Quarn.h"
#include "engine/base/Time.h"
#include "libs/settings/ModuleData.h"
#include "libs/singletons/SingleInstance.h"

namespace Dravo {

/// Settings for sending events to the analytics service.
struct AnalyticsData : ModuleData<AnalyticsData> {
    std::string androidQuarnAppKey;
    int64_t quarnEventThreshold = 30;
    int64_t quarnUploadInterval = 30;
    /// An additional logger, given by its class name.
    struct AnalyticsLogger {
        std::string Logger;
        bool Enable = false;
        void Describe(Engine::Fields& fields) { fields("Logger", Logger)("Enable", Enable); }
    };
    std::vector<AnalyticsLogger> AvailableAnalyticsLoggers;

    void Describe(Engine::Fields& fields) {
        fields.As<WholeList<AnalyticsLogger>>("AvailableAnalyticsLoggers", AvailableAnalyticsLoggers);
        fields("androidQuarnAppKey", androidQuarnAppKey)("quarnEventThreshold", quarnEventThreshold);
        fields("quarnUploadInterval", quarnUploadInterval);
    }
};

/// Sends all events of the game: passes each one to every logger, beginning with the device's analytics service.
class AnalyticsImpl final : public AutoCreateManager<AnalyticsImpl>, public IAnalytics {
public:
    /// Makes this class the implementation of Analytics, unless another one is already installed. Call it at the start
    /// of a world, before the first scene is loaded.
    static void InitializeOnLoad();

    void Initialize() override;
    bool Initialized() const override { return initialized; }
    bool IsEnabled() const override { return true; }
    std::string AdId() const override { return Fact(&IQuarnBinding::AdId); }
    std::string ActivationDate() const override { return Fact(&IQuarnBinding::ActivationDate); }
    bool IsFirstSession() const override { return Fact(&IQuarnBinding::IsFirstSession); }
    bool IsReinstall() const { return Fact(&IQuarnBinding::IsReinstall); }
    int SessionCount() const { return Fact(&IQuarnBinding::SessionCount); }
    std::string FirstInstallId() const override { return Fact(&IQuarnBinding::FirstInstallId); }
    std::string FirstInstallAppVersion() const { return Fact(&IQuarnBinding::FirstInstallAppVersion); }
    void AddTrackingConsentListener(std::function<void(bool granted)> listener) override;
    void SendEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) override;
    void SendEvent(const google::protobuf::Message& message, bool oneTime) override;

    /// Sets a value that the device's analytics service sends with every event.
    void SetHeaderModifier(const std::string& key, const std::string& value);
    void TriggerAllEventsUpload();

    /// Adds a logger, which the caller still owns. Does nothing if there already is one of the same class.
    void AddLogger(IAnalyticsLogger& logger);
    void RemoveLogger(IAnalyticsLogger& logger);

    /// Returns when the game was last paused, or the current time if it never was.
    static Engine::DateTime LastSession();

    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    template <class T>
    T Fact(T (IQuarnBinding::*fact)() const) const {
        const IQuarnBinding* facts = quarn ? quarn->Facts() : nullptr;
        return facts ? (facts->*fact)() : T();
    }
    void SetupAvailableLoggers();
    void UpdatePlayerId();

    std::optional<QuarnAnalyticsLogger> quarn;
    std::vector<std::unique_ptr<IAnalyticsLogger>> configured;
    std::vector<IAnalyticsLogger*> loggers;
    std::set<std::type_index> loggersTypes;
    bool initialized = false, serves = false;
    Engine::Subscription playerIdChanged, paused;
};

}  // namespace Dravo
