/*
 * Adds the clouds to the ShadowProbe's static shadows while enabled. The initialize callback fills
 * the material from the CloudVolume, and the load callback records the draw that uses it.
 */
#include "match/render/clouds/CloudShadows.h"

#include "match/render/shadows/ShadowProbe.h"

namespace Stratolance::Match {

const Engine::RegisterComponents<CloudShadows> registered;

void CloudShadows::OnEnable() {
    registration = CommandBufferService::Register(
        ShadowProbe::StaticShadows, {.initialize = [this](auto&, Engine::CommandList&) { SetupShadowMaterial(); },
                                     .load = [this](auto&, Engine::CommandList& list) { EnqueueCloudShadowDraw(list); },
                                     .render = {}});
}

void CloudShadows::SetupShadowMaterial() {
    const CloudVolume* cloudVolume = Get<CloudVolume>();
    // VolumeData is null until CloudVolume::UpdateLighting has run, so the lighting must be
    // computed before this callback for the clouds to cast shadows.
    if (!cloudVolume || !cloudVolume->data || !cloudVolume->VolumeData()) return;
    if (!shadowMaterial) shadowMaterial = Engine::Material::Create("Hidden/Stratolance/CloudPass");
    if (!shadowMaterial) return;
    CloudRaymarchCommon::SetupMaterial(*shadowMaterial, *cloudVolume->data, cloudVolume->VolumeData(), -1);
    shadowMaterial->Set("_Noise3D", noise3D);
}

void CloudShadows::EnqueueCloudShadowDraw(Engine::CommandList& list) const {
    // The material is still null if the setup returned early. The draw has three vertices and
    // needs no mesh.
    if (shadowMaterial) list.DrawProcedural({}, shadowMaterial, shadowMaterial->FindPass("ShadowCaster"), 3);
}

}  // namespace Stratolance::Match
