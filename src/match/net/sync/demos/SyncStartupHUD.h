#pragma once

#include "engine/ui/DebugPanel.h"
#include "engine/ui/text/Text.h"

namespace SyncKit {

/// A first screen for programs that share objects: it starts a server or connects to one of some hosts, and shows how
/// good the connection is. Without graphics it starts a server at once.
class SyncStartupHUD : public Engine::DebugPanel {
public:
    struct Host {
        std::string alias;
        std::string address;
        int port = 0;

        void Describe(Engine::Fields& fields) { fields("alias", alias)("address", address)("port", port); }
    };

    /// The last one that was made; null when there is none.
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
    bool isRelease = false;  // connects to the first host at once
    std::vector<Host> availableHost;
    Engine::Ref<Engine::Text> pingIndicator;
    int lastLoad = 0;
    int estimatedLoadPerSecond = 0;
};

}  // namespace SyncKit
