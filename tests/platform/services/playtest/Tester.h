/*
 * Sets up the platform services that a playtest recording needs around an Engine::World and drives
 * them from a test. The constructor builds the services and the clock, and BeginTesting then
 * creates the playtest manager from them. What Send is given goes through Events, which notes the
 * name and passes the event on to the registered loggers. StartRecording uses the manager, so
 * BeginTesting has to come first.
 */
#pragma once

#include <algorithm>

#include "engine/base/Files.h"
#include "platform/core/Support.h"
#include "platform/services/playtest/PlaytestManager.h"
#include "standins/platform/more/LocalServices.h"
#include "support/Await.h"

/// A player whose game can be recorded, with the service that receives the recordings.
struct Tester {
    class Events final : public Harrowen::Platform::IAnalytics {
    public:
        std::vector<std::string> names;
        std::vector<Harrowen::Platform::IAnalyticsLogger*> loggers;

        void SendEvent(const std::string& id, const Harrowen::Platform::AnalyticsParameters& parameters,
                       bool oneTime) override {
            names.push_back(id);
            // An index stays valid if LogEvent adds another logger and the vector grows. The
            // newcomer then gets this event too.
            for (size_t i = 0; i < loggers.size(); ++i) loggers[i]->LogEvent(id, parameters, oneTime);
        }
        // Only the address is kept, so a logger has to be removed before it is destroyed. One that
        // was added twice gets an event twice, and RemoveLogger drops both entries.
        void AddLogger(Harrowen::Platform::IAnalyticsLogger& logger) override { loggers.push_back(&logger); }
        void RemoveLogger(Harrowen::Platform::IAnalyticsLogger& logger) override { std::erase(loggers, &logger); }
        bool Has(const std::string& name) const { return std::ranges::find(names, name) != names.end(); }
    };

    Engine::World& world;
    const std::filesystem::path recordings = world.Options().data / "playtest-recordings";
    // Has to stay above network, application and consent, which take it while the members are
    // built in order of declaration.
    Harrowen::Platform::PlatformLogger logger = Support::QuietLogger();
    Harrowen::Platform::PlatformNetworking network;
    Harrowen::Platform::PlatformIdentification identification{
        {.ProjectId = "game"}, world.Options().data, Harrowen::Platform::PlatformPlayer(world.Options().data)};
    Harrowen::Platform::TrackingTransparencyService tracking{Harrowen::Platform::PlatformThreading()};
    Harrowen::Platform::PlatformApplicationEvents application{logger};
    Harrowen::Platform::PlatformDeviceInfo device{application};
    Harrowen::Platform::PlatformPlayerConsent consent{logger, device};
    std::shared_ptr<Events> events = std::make_shared<Events>();
    std::shared_ptr<Harrowen::Platform::Playtest::IPlaytest> playtest;

    Tester(Engine::World& world, const std::string& url)
        : world(world), network(Hosts(url), logger, {.ExponentialBackoffMaxAttempts = 1}) {
        const Engine::DateTime start = Engine::DateTime::SystemNow();
        // The clock is used after the constructor has returned, so it holds its own copy of start.
        // When RealSinceStart gives 90, it shows start plus 90 seconds.
        world.Time().SetWallClock([&world, start] { return start.AddSeconds(world.Time().RealSinceStart()); });
    }

    static Harrowen::Platform::PlatformServiceHosts Hosts(const std::string& url) {
        Harrowen::Platform::PlatformServiceHosts hosts;
        hosts.PlaytestHost = url;
        return hosts;
    }
    void BeginTesting() {
        using Harrowen::Platform::Playtest::PlaytestManager;
        playtest = std::make_shared<PlaytestManager>(
            PlaytestManager::Services{events, device, identification, tracking, logger, network, application, consent},
            Harrowen::Platform::Playtest::PlaytestOptions(), recordings);
    }
    void Send(const std::string& event, const Harrowen::Platform::AnalyticsParameters& parameters = {}) {
        events->SendEvent(event, parameters, false);
    }
    /// Repeats the event until the experiments have been downloaded and the event starts a recording.
    void StartRecording(const std::string& event) {
        bool isStarted = false;
        // Declared after isStarted, which its handler writes to, and so destroyed before it.
        const auto started = playtest->OnStart.Subscribe([&] { isStarted = true; });
        Support::RunUntil(world, [&] {
            // The flag is read again after sending, so an event that starts the recording at once
            // isn't repeated.
            if (!isStarted) Send(event);
            return isStarted;
        });
    }
    Engine::Json Get(const std::string& url) {
        const auto sent = Engine::WebRequest{.url = url}.Send();
        return Engine::ParseJson(Support::Await(world, sent).body);
    }
};
