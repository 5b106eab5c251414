#include "platform/core/applicationevents/PlatformApplicationEvents.h"

#include "engine/device/MachineInfo.h"

namespace Harrowen::Platform {
namespace {

constexpr double SecondsBetweenMemoryChecks = 5;
/// Shares of the machine's memory. Below the first, the system soon starts to kill programs; above the second, memory
/// counts as sufficient again.
constexpr double LowMemoryShare = 0.04, EnoughMemoryShare = 0.08;

std::string MemoryLevelName(int level) {
    if (level == PlatformApplicationEvents::InBackground) return "background";
    if (level == PlatformApplicationEvents::InterfaceHidden) return "ui_hidden";
    return "unknown_" + std::to_string(level);
}

}  // namespace

class PlatformApplicationEvents::GameObserver : public Engine::Component {
public:
    void OnFrame() override { OnApplicationUpdate(); }
    Engine::Event<> OnApplicationUpdate;
};

PlatformApplicationEvents::PlatformApplicationEvents(const PlatformLogger& parent)
    : logger(parent.Extend("[ApplicationEvents]")) {
    Engine::World& world = Engine::World::Current();
    frames = &Engine::Entity::Create("Harrowen.Platform.ApplicationEvents.PlatformApplicationEvents",
                                     world.GetScenes().Kept());
    subscriptions += frames->Add<GameObserver>().OnApplicationUpdate.Subscribe([this] {
        WatchMemory();
        OnApplicationUpdate.Raise();
    });
    auto stopped = [this] {
        logger.LogDebug("Application entered background");
        ApplicationEnteredBackground.Raise();
    };
    subscriptions += world.OnQuit.Subscribe(stopped);
    subscriptions += world.OnPause.Subscribe([this, stopped](bool isPaused) {
        if (isPaused) return stopped();
        logger.LogDebug("Application entered foreground");
        ApplicationEnteredForeground.Raise();
    });
    subscriptions += world.OnLowMemory.Subscribe([this] { ReceiveLowMemory(LowMemoryWhileRunning); });
}

PlatformApplicationEvents::~PlatformApplicationEvents() {
    if (frames) frames->Destroy();
}

void PlatformApplicationEvents::ReceiveLowMemory(int level) {
    logger.LogDebug("Low memory warning of level " + std::to_string(level) + " received");
    if (analytics) {
        analytics->SendEvent("MemoryWarningReceived",
                             {{"memory_level", MemoryLevelName(level)},
                              {"free_memory_mb", std::to_string(Engine::MachineInfo::AvailableMegabytes())},
                              {"trim_level_code", std::to_string(level)}},
                             false);
    }
    LowMemoryWarningReceived.Raise(level);
}

/// Polls the available memory, because desktop systems don't notify programs when it runs out.
void PlatformApplicationEvents::WatchMemory() {
    Engine::World& world = Engine::World::Current();
    if (!world.Options().realTime || world.Time().RealSinceStart() < nextMemoryCheck) return;
    nextMemoryCheck = world.Time().RealSinceStart() + SecondsBetweenMemoryChecks;
    const int all = Engine::MachineInfo::Get().memoryMegabytes;
    const int available = Engine::MachineInfo::AvailableMegabytes();
    if (all <= 0 || available <= 0) return;
    if (available < all * LowMemoryShare && !std::exchange(isMemoryLow, true)) world.OnLowMemory.Raise();
    if (available > all * EnoughMemoryShare) isMemoryLow = false;
}

}  // namespace Harrowen::Platform
