#pragma once

#include "libs/singletons/SingleInstance.h"

namespace Dravo {

struct PanicSystemConfig {
    bool enabled = false;
    std::string title, message, redirectToUrl, positiveButton, negativeButton;

    void Describe(Engine::Fields& fields);
};

/// Shows every player a message that the operators write into the section "DravoPanicMessage" of the remote
/// configuration, at every start and after every change of it, for as long as it stands there. It can lead to an
/// address in the browser.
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
