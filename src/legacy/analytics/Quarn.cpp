/*
 * Passes analytics events to the device's class "AnalyticsWrapper", or drops them if the device
 * has no such class. GetNativeLogger chooses the binding, and QuarnAnalyticsLogger forwards to it,
 * but ignores events and headers until its Initialize has run. The Android binding calls the
 * device by method name with a list of arguments, so a renamed method or a changed order isn't
 * noticed by the compiler. ConsoleAnalyticsLogger is independent of the bindings and writes events
 * to the game's log.
 */
#include "legacy/analytics/Quarn.h"

#include "engine/base/Format.h"
#include "engine/base/Uuid.h"
#include "engine/device/Device.h"
#include "engine/world/World.h"

namespace Dravo {
namespace {

class QuarnAndroidLogger final : public IQuarnBinding {
public:
    void Initialize(const std::string& appKey, int64_t eventThreshold, int64_t uploadInterval,
                    bool isDebugBuild) override {
        // The debug flag goes first here, although it is the last parameter of this method.
        // Arguments are passed by position, so keep this order.
        Call("Init", {isDebugBuild, appKey, eventThreshold, uploadInterval});
    }
    void LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) override {
        // The parameters travel as two parallel arrays and their length: a=1 and b=2 become
        // ["a","b"], ["1","2"] and 2. Both arrays are filled in the same loop, so that equal
        // positions belong together.
        Engine::Json keys = Engine::Json::array(), values = Engine::Json::array();
        for (auto& [key, value] : parameters) {
            keys.push_back(key);
            values.push_back(value);
        }
        Call("LogEvent", {eventId, keys, values, int(parameters.size()), oneTime});
    }
    void SetHeaderModifier(const std::string& key, const std::string& value) override {
        Call("AddHeaderModifier", {key, value});
    }
    void TriggerAllEventsUpload() override { Call("TriggerAllEventsUpload"); }
    // Nobody is asked here: the listener gets true before this method returns. It must therefore
    // be ready to run when it is added.
    void AddTrackingConsentListener(const std::function<void(bool)>& listener) override { listener(true); }
    std::string AdId() const override {
        // Comes from a different class than the rest, so the check in GetNativeLogger doesn't
        // cover it.
        return Engine::Device::Current().Get<std::string>("AnalyticsInfoRetriever", "getAdvertisingId");
    }
    bool IsFirstSession() const override { return Get<bool>("IsFirstRun"); }
    std::string ActivationDate() const override { return Get<std::string>("GetActivationDate"); }
    bool IsReinstall() const override { return Get<bool>("IsReinstall"); }
    int SessionCount() const override { return Get<int>("GetSessionCount"); }
    std::string FirstInstallId() const override { return Get<std::string>("GetFirstInstallId"); }
    std::string FirstInstallAppVersion() const override { return Get<std::string>("GetFirstInstallAppVersion"); }
    void QuarnEventThreshold(int64_t threshold) override { Call("EventCountThreshold", {threshold}); }
    void QuarnPeriodicUploadInterval(int64_t interval) override { Call("PeriodicUploadInterval", {interval}); }

private:
    // Looks the device up for each call, so the binding keeps no state and uses the device of the
    // current world.
    static void Call(std::string_view method, const std::vector<Engine::Json>& arguments = {}) {
        Engine::Device::Current().Call("AnalyticsWrapper", method, arguments);
    }
    template <class T>
    static T Get(std::string_view method) {
        return Engine::Device::Current().Get<T>("AnalyticsWrapper", method);
    }
};

/// Sends nothing, but knows this installation again.
class QuarnNullLogger final : public IQuarnBinding {
public:
    void Initialize(const std::string&, int64_t, int64_t, bool) override {}
    void LogEvent(const std::string&, const AnalyticsParameters&, bool) override {}
    void SetHeaderModifier(const std::string&, const std::string&) override {}
    void TriggerAllEventsUpload() override {}
    void AddTrackingConsentListener(const std::function<void(bool)>& listener) override {
        // Posted with a copy of the listener, because the caller's reference may be gone when the
        // world runs it. Unlike with the Android binding, the listener isn't called directly from
        // here.
        Engine::World::Current().Post([listener] { listener(true); });
    }
    std::string AdId() const override { return {}; }
    bool IsFirstSession() const override { return false; }
    std::string ActivationDate() const override { return {}; }
    bool IsReinstall() const override { return false; }
    int SessionCount() const override { return 0; }
    std::string FirstInstallId() const override {
        constexpr const char* debugFiuKey = "Dravo.Analytics.DebugFIU";
        Engine::Preferences& store = Engine::World::Current().GetPreferences();
        // The first call creates the id and saves it at once. Later calls, also those after a
        // restart, find the key and return the same id, as long as the preferences are kept.
        if (!store.Has(debugFiuKey)) {
            store.SetString(debugFiuKey, Engine::NewUuid());
            store.Save();
        }
        return store.GetString(debugFiuKey);
    }
    std::string FirstInstallAppVersion() const override { return {}; }
    void QuarnEventThreshold(int64_t) override {}
    void QuarnPeriodicUploadInterval(int64_t) override {}
};

}  // namespace

void ConsoleAnalyticsLogger::LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) {
    std::string lines;
    // One line for each parameter, in the map's order: a=1 and b=2 give "a: 1" and "b: 2", each
    // with a line break after it. Without parameters the text stays empty.
    for (const auto& [key, value] : parameters) lines += key + ": " + value + "\n";
    Engine::Log(Engine::LogLevel::Info,
                Engine::Format("[ConsoleAnalyticsLogger] LogEvent eventId:{0} oneTime:{1}\nparameters: {2}", eventId,
                               oneTime, lines));
}

std::unique_ptr<IQuarnBinding> QuarnAnalyticsLogger::GetNativeLogger() {
    // Decided by what the device offers at run time. The caller owns the result, which still has
    // to be initialized.
    if (Engine::Device::Current().HasClass("AnalyticsWrapper")) return std::make_unique<QuarnAndroidLogger>();
    return std::make_unique<QuarnNullLogger>();
}

void QuarnAnalyticsLogger::Initialize(const std::string& appKey, int64_t eventThreshold, int64_t uploadInterval,
                                      bool isDebugBuild) {
    quarnNativeLogger->Initialize(appKey, eventThreshold, uploadInterval, isDebugBuild);
    // Set after the native call, so if that throws, the logger still counts as not initialized and
    // goes on dropping events.
    initialized = true;
}

void QuarnAnalyticsLogger::LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) {
    // Events from before Initialize are lost, not queued.
    if (initialized) quarnNativeLogger->LogEvent(eventId, parameters, oneTime);
}

void QuarnAnalyticsLogger::SetHeaderModifier(const std::string& key, const std::string& value) {
    // The same holds for headers: one that is set too early has to be set again after Initialize.
    if (initialized) quarnNativeLogger->SetHeaderModifier(key, value);
}

}  // namespace Dravo
