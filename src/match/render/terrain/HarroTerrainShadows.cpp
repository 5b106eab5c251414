/*
 * Registers a callback for static shadows that draws a surface with its material's ShadowCaster
 * pass. The registrations are kept per world by the drawer's address, so a second setup replaces
 * the first. The callback holds a reference to the drawer, so DisableTerrainShadowProbe must be
 * called before the drawer is destroyed.
 */
#include "match/render/terrain/HarroTerrainShadows.h"

#include <map>

#include "match/render/shadows/CommandBufferService.h"
#include "match/render/shadows/ShadowProbe.h"
#include "match/render/terrain/HarroTerrainRenderer.h"
#include "match/render/terrain/ProceduralTerrainFeature.h"

namespace Stratolance::Match {

static const Engine::WorldLocal<std::map<ITerrainDrawer*, CommandBufferService::Registration>> bufferEvents;

static void LoadShadowProbeCommands(Engine::CommandList& list, ITerrainDrawer& drawer) {
    TerrainBatcher batcher(false, "ShadowCaster");
    // The full mask admits all layers, as there is no camera to restrict them.
    batcher.EnqueueDrawCalls(drawer.GetDrawParams(nullptr, true, false), list, ~0u);
}

void HarroTerrainShadows::SetupTerrainShadowProbe(ITerrainDrawer& drawer) {
    (*bufferEvents)[&drawer] = CommandBufferService::Register(
        ShadowProbe::StaticShadows,
        {.load = [&drawer](auto&, Engine::CommandList& list) { LoadShadowProbeCommands(list, drawer); }});
}

void HarroTerrainShadows::DisableTerrainShadowProbe(ITerrainDrawer& drawer) {
    bufferEvents->erase(&drawer);
}

}  // namespace Stratolance::Match
