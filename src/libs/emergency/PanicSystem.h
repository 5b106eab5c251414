#pragma once

#include "libs/singletons/SingleInstance.h"

namespace Dravo {

struct PanicSystemConfig {
    bool enabled = false;
    std::string title, message, redirectToUrl, positiveButton, negativeButton;

    void Describe(Engine::Fields& fields);
};

/// Shows all players an emergency message, which the operators write into the section "DravoPanicMessage" of the remote
/// configuration. It appears at each start and after each change of the configuration, as long as it is enabled there.
/// It can offer to open a web page.
class PanicSystem : public AutoCreateManager<PanicSystem> {
public:
    static void Initialize() { Create(); }
    static PanicSystemConfig Config();

    void OnStart() override;

private:
    static void RemoteConfigChanged();

    Engine::Subscription changes;
};

}  // namespace Dravo
