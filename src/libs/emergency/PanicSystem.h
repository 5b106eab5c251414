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
    /// Pass true if the message was shown before the game restarted itself. It then waits for the next change.
    static void Initialize(bool wasShown);
    static PanicSystemConfig Config();

    void OnStart() override;

private:
    static void RemoteConfigChanged();

    bool wasShown = false;
    Engine::Subscription changes;
};

}  // namespace Dravo
