/*
 * Applies the quality level to the shadow probe through a shader switch and the map's resolution.
 * Switching off keeps the map, so switching on again at the same resolution needs no redraw.
 */
#include "match/render/shadows/ShadowQualityController.h"

#include "match/render/shadows/ShadowProbe.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<ShadowQualityController, DisableShadowProbe> registered;

void ShadowQualityController::OnCreate() {
    // Saved before Apply can change it, as the fallback for levels without their own resolution.
    originalResolution = Get<ShadowProbe>()->Resolution();
}

static void SwitchShadowProbe(bool on) {
    static const Engine::ShaderName ShadowProbeSettings = "_ShadowProbeSettings";
    auto list = Engine::CommandList::Take("Shadow quality");
    // The value is inverted: 1 means off.
    list->SetGlobal(ShadowProbeSettings, on ? 0 : 1);
    list->Run();
}

void DisableShadowProbe::OnCreate() {
    SwitchShadowProbe(false);
}

void ShadowQualityController::Apply(HarroQualityManager::QualityManager& manager) {
    const auto& settings = manager.GetSettings<ShadowQualitySettings>();
    const bool on = settings.enabled.Evaluate(true);
    SwitchShadowProbe(on);
    auto& probe = *Get<ShadowProbe>();
    const int before = probe.Resolution();
    if (on) probe.SetResolution(settings.resolution.Evaluate(originalResolution));
    if (probe.Resolution() != before) probe.UpdateShadowProbe();
}

}  // namespace Stratolance::Match
