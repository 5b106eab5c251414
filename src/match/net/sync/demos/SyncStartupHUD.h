#pragma once

#include "engine/ui/DebugPanel.h"
#include "engine/ui/text/Text.h"

namespace SyncKit {

/// A start screen for programs with shared objects. It starts a server or connects to a listed host, and shows the
/// quality of the connection. Without graphics, it starts a server at once.
class SyncStartupHUD : public Engine::DebugPanel {
public:
    struct Host {
        std::string alias;
        std::string address;
        int port = 0;

        void Describe(Engine::Fields& fields) { fields("alias", alias)("address", address)("port", port); }
    };

    /// Returns the newest instance. Null if there is none.
    static SyncStartupHUD* Instance();

    void Describe(Engine::Fields& fields) override;
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnPanel(Engine::DebugWidgets& gui) override;

private:
    void Connect(const Host& host);
    Engine::Routine EstimateLoad();
    void EstimateLoadPerSecond();

    std::string nickname = "Player";
    int serverPort = 7777;
    std::string password;
    bool isRelease = false;  // connects to the first host at startup
    std::vector<Host> availableHost;
    Engine::Ref<Engine::Text> pingIndicator;
    int lastLoad = 0;
    int estimatedLoadPerSecond = 0;
};

}  // namespace SyncKit
