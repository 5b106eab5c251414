/*
 * Forwards analytics events to a list of loggers, the first of which is an internal one that
 * bridges to the device or to an EventPoster. That choice is made once, in the internal logger's
 * constructor, and a null poster means the device from then on. Events reach every logger in the
 * list, but identifiers and upload requests go only to the internal one. Session lengths are
 * measured here if a poster is in use; otherwise the device reports them through a callback.
 */
#include "platform/services/analytics/Analytics.h"

#include <algorithm>

#include "engine/base/Text.h"
#include "engine/device/Device.h"
#include "libs/analytics/Delivery.h"
#include "libs/analytics/ProtobufQuarnParser.h"

namespace Harrowen::Platform {
namespace {

// Header keys that UpdatePlayerId fills with the account id. SetIdentifier ignores them, so a game
// can't overwrite them.
constexpr const char* ReservedIdentifiers[] = {"ZorvAccountId", "DravoPlayerId"};

}  // namespace

/// Sends events to the device's analytics back end or, if it has none, to the analytics server.
class Analytics::QuarnAnalyticsLogger final : public IAnalyticsLogger {
public:
    // Returns early once a poster has been started. In all other cases it initializes the device
    // class. If the device has that class, a given poster is not used.
    QuarnAnalyticsLogger(const PlatformIdentification& who, std::string appId, const std::string& legacyAppId,
                         PlatformMetrics& metrics, std::unique_ptr<EventPoster> given) {
        durations = metrics.CreateHistogram("harrowen.platform.sdk.analytics.session_duration");
        // "abc" becomes "android-abc", and an id that already has the prefix stays as it is.
        if (!appId.starts_with("android-")) appId = "android-" + appId;
        if (!Engine::Device::Current().HasClass("AnalyticsWrapper")) {
            poster = std::move(given);
            if (poster) {
                poster->Start(appId, who.DeviceId());
                sessionStart = Now();
                // The poster's destructor writes its waiting events to a file, which is where the
                // next poster finds them.
                subscriptions += metrics.SessionEnds.Subscribe([this](bool hasPlatformEnded) {
                    EndSession();
                    if (hasPlatformEnded) poster.reset();  // the next platform sends the events that are left
                });
                subscriptions += Engine::World::Current().OnPause.Subscribe([this](bool isPaused) {
                    // On resume this usually does nothing, because the pause has already ended the
                    // session. The time spent in the pause is therefore not counted.
                    EndSession();
                    if (!isPaused) sessionStart = Now();
                });
                return;
            }
        }
        const InstallInfo& first = who.FirstInstall();
        constexpr bool isDebugBuild = false;
        // The callback holds its own share of the histogram instead of using this object, so it
        // doesn't depend on the logger's lifetime.
        Engine::Device::Current().Call(
            "AnalyticsWrapper", "Init",
            {isDebugBuild, appId, who.Player().AccountId(), who.DeviceId(), who.CurrentInstall().gameInstallId,
             Engine::DateTime::FromUnixSeconds(first.gameInstallTimestamp).ToString("yyyy-MM-ddTHH:mm:ssZ"),
             first.gameVersion, first.gameBuildNumber, who.IsReinstall(), legacyAppId},
            [durations = durations](std::string_view method, const std::vector<Engine::Json>& arguments) {
                // The arguments come from outside this code, so their number and type are checked
                // before the conversion, which would throw for a text.
                if (method == "OnSessionClosed" && !arguments.empty() && arguments[0].is_number()) {
                    durations->Observe(arguments[0].get<double>());  // in milliseconds
                }
                return Engine::Json();
            });
    }
    ~QuarnAnalyticsLogger() override { EndSession(); }

    void LogEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) override {
        if (poster) return poster->LogEvent(eventId, parameters, oneTime);
        // The parameters are split into two parallel arrays, where keys[i] belongs to values[i]. A
        // level of "3" and a mode of "hard" become ["level", "mode"], ["3", "hard"] and the count
        // 2.
        Engine::Json keys = Engine::Json::array(), values = Engine::Json::array();
        for (const auto& [key, value] : parameters) {
            keys.push_back(key);
            values.push_back(value);
        }
        Call("LogEvent", {eventId, keys, values, int(parameters.size()), oneTime});
    }
    void SetHeaderModifier(const std::string& key, const std::string& value) {
        if (poster) return poster->SetHeader(key, value);
        Call("AddHeaderModifier", {key, value});
    }
    void TriggerAllEventsUpload() {
        if (poster) return poster->Upload();
        Call("TriggerAllEventsUpload", {});
    }

private:
    static void Call(const char* method, const std::vector<Engine::Json>& arguments) {
        Engine::Device::Current().Call("AnalyticsWrapper", method, arguments);
    }
    static double Now() { return Engine::World::Current().Time().RealSinceStart(); }
    void EndSession() {
        // Clearing the start while reading it means that a session is counted once, however many
        // of the pause, end and destructor paths run. A start at 10 s and an end at 72.5 s give
        // 62500 ms.
        if (const auto start = std::exchange(sessionStart, std::nullopt)) durations->Observe((Now() - *start) * 1000);
    }

    std::shared_ptr<Histogram> durations;  // in milliseconds
    std::unique_ptr<EventPoster> poster;
    /// Start of the current session, in seconds. Set only if this object measures sessions itself, because the device
    /// has no back end. A session ends when the game is paused or quits.
    std::optional<double> sessionStart;
    // Declared last and so destroyed first, because the callbacks use the members above.
    Engine::Subscriptions subscriptions;
};

Analytics::Analytics(const AnalyticsOptions& options, PlatformIdentification& identification,
                     const TrackingTransparencyService& tracking, PlatformMetrics& metrics,
                     const PlatformLogger& parent, std::unique_ptr<EventPoster> poster)
    : logger(parent.Extend("[Analytics]")),
      tracking(tracking),
      quarn(std::make_unique<QuarnAnalyticsLogger>(
          identification, options.QuarnAppId.empty() ? identification.ProjectId() : options.QuarnAppId,
          options.LegacyAndroidQuarnAppId, metrics, std::move(poster))) {
    if (!options.QuarnAppId.empty()) {
        logger.LogWarning("Use of QuarnAppId detected. You should only use this if your game has a legacy QuarnAppId.");
    }
    // Added before the game's loggers, because events are delivered from this list and the back
    // end comes first in it.
    AddLogger(*quarn);
    for (IAnalyticsLogger* other : options.Loggers) AddLogger(*other);
    // The subscription below reports only later changes, so the current player must be set here.
    UpdatePlayerId(identification.Player());
    subscriptions +=
        identification.PlayerUpdated.Subscribe([this](const PlatformPlayer& player) { UpdatePlayerId(player); });
}

// Doesn't wait for the upload to finish. With a poster, events that are still unanswered stay in
// its queue, and its destructor saves them.
Analytics::~Analytics() {
    TriggerAllEventsUpload();
}

void Analytics::UpdatePlayerId(const PlatformPlayer& player) {
    for (const char* key : ReservedIdentifiers) quarn->SetHeaderModifier(key, player.AccountId());
}

void Analytics::SendEvent(const std::string& eventId, const AnalyticsParameters& parameters, bool oneTime) {
    Dravo::DeliverEvent(loggers, eventId, parameters, oneTime);
}

void Analytics::SendMessage(const google::protobuf::Message& message, bool oneTime) {
    using Dravo::ProtobufQuarnParser;
    // The message is turned into an ordinary event with its proto name as the id, so loggers need
    // no special case for protobuf.
    SendEvent(ProtobufQuarnParser::GetProtoName(message), ProtobufQuarnParser::ToStringMap(message), oneTime);
}

void Analytics::SetIdentifier(const std::string& key, const std::string& value) {
    if (std::ranges::count(ReservedIdentifiers, key)) return;
    logger.LogDebug("Setting header identifier: (key: " + key + ", value: " + value + ")");
    // Trimming is only for the test: a key of blanks is skipped, but any other key is passed on
    // exactly as given.
    if (Engine::Trim(key).empty()) {
        logger.LogDebug("Empty header identifier detected, skipping (value: '" + value + "')");
        return;
    }
    quarn->SetHeaderModifier(key, value);
}

void Analytics::AddLogger(IAnalyticsLogger& value) {
    // Compares addresses. A logger that was added twice would otherwise get each event twice.
    if (!std::ranges::count(loggers, &value)) loggers.push_back(&value);
}
void Analytics::RemoveLogger(IAnalyticsLogger& value) {
    std::erase(loggers, &value);
}
void Analytics::TriggerAllEventsUpload() {
    quarn->TriggerAllEventsUpload();
}
void Analytics::AddTrackingConsentListener(std::function<void(bool granted)> listener) {
    // The listener stays subscribed as long as this object lives. Every status other than Granted
    // is reported as false.
    subscriptions += tracking.OnStatusResolved([listener = std::move(listener)](TrackingTransparencyStatus status) {
        listener(status == TrackingTransparencyStatus::Granted);
    });
}

}  // namespace Harrowen::Platform
