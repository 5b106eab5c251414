#include "match/render/shadows/ShadowQualityController.h"

#include "match/render/shadows/ShadowProbe.h"

namespace Stratolance::Match {

static const Engine::RegisterComponents<ShadowQualityController> registeredShadowQuality;

void ShadowQualityController::OnCreate() {
    originalResolution = Get<ShadowProbe>()->Resolution();
}

void ShadowQualityController::Apply(HarroQualityManager::QualityManager& manager) {
    static const Engine::ShaderName ShadowProbeSettings = "_ShadowProbeSettings";
    const auto& settings = manager.GetSettings<ShadowQualitySettings>();
    const bool on = settings.enabled.Evaluate(true);
    auto list = Engine::CommandList::Take("Shadow quality");
    list->SetGlobal(ShadowProbeSettings, on ? 0 : 1);
    list->Run();
    auto& probe = *Get<ShadowProbe>();
    const int before = probe.Resolution();
    if (on) probe.SetResolution(settings.resolution.Evaluate(originalResolution));
    if (probe.Resolution() != before) probe.UpdateShadowProbe();
}

}  // namespace Stratolance::Match
