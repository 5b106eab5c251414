/*
 * Keeps a pointer to the analytics of each world, with a fallback object that drops events, so
 * that callers of Current() never have to check for null.
 */
#include "libs/analytics/Analytics.h"

#include <stdexcept>

#include "engine/world/World.h"

namespace Dravo {
namespace {

class NullAnalytics final : public IAnalytics {
public:
    bool Initialized() const override { return false; }
    bool IsEnabled() const override { return false; }
    std::string AdId() const override { return {}; }
    std::string ActivationDate() const override { return {}; }
    bool IsFirstSession() const override { return false; }
    std::string FirstInstallId() const override { return {}; }
    void AddTrackingConsentListener(std::function<void(bool)>) override {}
    void Initialize() override {
        throw std::logic_error(
            "Cannot initialize NullAnalytics. You should wait for scene loading before calling Initialize.");
    }
    void SendEvent(const std::string&, const AnalyticsParameters&, bool) override {}
    void SendEvent(const google::protobuf::Message&, bool) override {}
};

struct Installed {
    NullAnalytics none;
    // Points into the same object, so a copied or moved Installed would still refer to the
    // fallback of the old one.
    IAnalytics* implementation = &none;
};
const Engine::WorldLocal<Installed> installed;

}  // namespace

void Analytics::Install(IAnalytics* implementation) {
    // Null brings back the fallback, so the pointer itself is never null.
    installed->implementation = implementation ? implementation : &installed->none;
}

bool Analytics::IsInstalled() {
    // Compares addresses, so an implementation counts as installed even before it is initialized.
    return installed->implementation != &installed->none;
}

IAnalytics& Analytics::Current() {
    return *installed->implementation;
}

}  // namespace Dravo
