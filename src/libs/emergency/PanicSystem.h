#pragma once

#include "libs/singletons/SingleInstance.h"

namespace Dravo {

struct PanicSystemConfig {
    bool enabled = false;
    std::string title, message, redirectToUrl, positiveButton, negativeButton;

    void Describe(Engine::Fields& fields);
};

/// Shows all players an emergency message, which the operators write into the section "DravoPanicMessage" of the remote
/// configuration. It appears at each start of the program and after each change of the configuration, as long as it is
/// enabled there. It can offer to open a web page.
class PanicSystem : public AutoCreateManager<PanicSystem> {
public:
    /// `seen` contains the message that the player has seen last, and must outlive this object. Keep it when the game
    /// restarts itself, so that the message isn't repeated.
    static void Initialize(std::string& seen);
    static PanicSystemConfig Config();

    void OnStart() override;

private:
    void RemoteConfigChanged();

    std::string* seen = nullptr;
    /// True once this run of the game has had a message.
    bool hadMessage = false;
    Engine::Subscription changes;
};

}  // namespace Dravo
