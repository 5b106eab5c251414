/*
 * Fades by turning world time into the alpha of a material copy. SetActiveWithFade makes the copy
 * on its first effective call and sets the two times, from which OnFrame computes the alpha until
 * the fade is complete.
 */
#include "match/render/aircraft/VFXMeshGroupFader.h"

#include "engine/world/World.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<VFXMeshGroupFader> registered;

void VFXMeshGroupFader::Describe(Engine::Fields& fields) {
    fields("propertyName", propertyName)("fadeTime", fadeTime)("targetMaterial", targetMaterial);
    fields("targetRenderers", targetRenderers);
}

void VFXMeshGroupFader::SetActiveWithFade(bool in) {
    if (in == shown || !targetMaterial) return;
    shown = in;
    if (!materialInstance) {
        materialInstance = std::make_shared<Engine::Material>(*targetMaterial);
        color = targetMaterial->GetColor(propertyName);
        for (auto& renderer : targetRenderers) renderer->SetSharedMaterial(materialInstance);
    }
    const double now = GetWorld().Time().UnscaledNow();
    // Fading out swaps the times, so one formula serves both directions. With now = 10 and
    // fadeTime = 0.3, the times are 10.3 and 10, and alpha falls from 1 to 0.
    startTime = in ? now : now + fadeTime;
    endTime = in ? now + fadeTime : now;
    fading = true;
    if (in) Owner().SetActive(true);
}

void VFXMeshGroupFader::OnFrame() {
    if (!fading) return;
    const double now = GetWorld().Time().UnscaledNow();
    // A fadeTime of 0 would divide by zero, so the final alpha is used at once.
    const float alpha =
        endTime == startTime ? float(shown) : Engine::Clamp01(float((now - startTime) / (endTime - startTime)));
    materialInstance->Set(propertyName, color.WithAlpha(alpha));
    // Alpha is also 0 when a fade-in begins, hence the test of shown.
    if (alpha == 0 && !shown) Owner().SetActive(false);
    if (alpha == float(shown)) fading = false;
}

}  // namespace Stratolance::Match
