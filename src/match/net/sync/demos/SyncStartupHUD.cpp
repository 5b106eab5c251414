/*
 * Draws the start screen and leads from it into a server or client session of the SyncManager.
 * OnStart restores the nickname, may start a session without input and begins a routine that
 * measures the load once a second. OnPanel offers the same choices as buttons until a session
 * runs, and OnFrame writes the measured values to the indicator.
 */
#include "match/net/sync/demos/SyncStartupHUD.h"

#include "engine/base/Format.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/world/World.h"
#include "match/net/sync/SyncManager.h"

namespace SyncKit {

const Engine::RegisterComponents<SyncStartupHUD> registered;
static const Engine::WorldLocal<Engine::Ref<SyncStartupHUD>> instance;

SyncStartupHUD* SyncStartupHUD::Instance() {
    return instance->Get();
}

void SyncStartupHUD::OnCreate() {
    *instance = this;
}

void SyncStartupHUD::OnStart() {
    GetWorld().Time().SetTargetFrameRate(60);
    // Keeps the described nickname if none was saved before.
    nickname = GetWorld().GetPreferences().GetString("Nickname", nickname);
    if (!Engine::GraphicsDevice::Current().Draws()) SyncManager::Current().StartServer(serverPort, password);
    if (isRelease && !availableHost.empty()) Connect(availableHost.front());
    StartRoutine(EstimateLoad());
}

// Saves the nickname first, so that the next start finds it.
void SyncStartupHUD::Connect(const Host& host) {
    Engine::Preferences& preferences = GetWorld().GetPreferences();
    preferences.SetString("Nickname", nickname);
    preferences.Save();
    SyncManager::Current().StartClient(host.address, host.port, password);
}

Engine::Routine SyncStartupHUD::EstimateLoad() {
    for (;;) {
        co_await Engine::Seconds{1};
        EstimateLoadPerSecond();
    }
}

// Load is a running total, so the difference to the last value is the traffic of one second.
// Averaging it with the old estimate smooths jumps: from an estimate of 1000, a rise from 5000 to
// 8000 gives (3000 + 1000) / 2 = 2000, shown as 2.00. The sum is taken in 64 bits so that it
// cannot overflow.
void SyncStartupHUD::EstimateLoadPerSecond() {
    const int load = SyncManager::Current().Load();
    estimatedLoadPerSecond = int((int64_t(load) + estimatedLoadPerSecond - lastLoad) / 2);
    lastLoad = load;
}

void SyncStartupHUD::OnFrame() {
    DebugPanel::OnFrame();
    // The indicator is optional.
    if (!pingIndicator) return;
    const SyncManager& manager = SyncManager::Current();
    pingIndicator->SetText(Engine::Format("Ping {0} :: Loss {1} :: Load {2:0.00}kb/s", manager.Ping(), manager.Loss(),
                                          float(estimatedLoadPerSecond) * 0.001f));
}

void SyncStartupHUD::OnPanel(Engine::DebugWidgets& gui) {
    if (SyncManager::Current().IsRunning()) return;
    const Engine::DebugLook look{.fontSize = 32, .align = Engine::Side::Center};
    gui.Box({100, 200, 200, 80}, Engine::Color::Black);
    gui.Label({100, 200, 200, 80}, "Nickname:", look);
    gui.TextField({300, 200, 400, 80}, nickname);
    if (gui.Button({100, 300, 600, 80}, "Start Server", look)) {
        SyncManager::Current().StartServer(serverPort, password);
    }
    for (size_t i = 0; i < availableHost.size(); ++i) {
        // One row per host, 100 units apart: the first at 400, the second at 500.
        const Engine::Rect area{100, 400 + 100 * float(i), 600, 80};
        if (gui.Button(area, "Connect to " + availableHost[i].alias, look)) Connect(availableHost[i]);
    }
}

void SyncStartupHUD::Describe(Engine::Fields& fields) {
    fields("nickname", nickname)("serverPort", serverPort)("password", password)("isRelease", isRelease)(
        "availableHost", availableHost)("pingIndicator", pingIndicator);
}

}  // namespace SyncKit
