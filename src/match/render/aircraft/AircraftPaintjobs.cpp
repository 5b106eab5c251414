/*
 * Draws test patterns over aircraft and finds them by id or at random. Initialize must run after
 * the list has been read and before an id is looked up, because it builds the index of pointers
 * into that list.
 */
#include "match/render/aircraft/AircraftPaintjobs.h"

#include <stdexcept>

#include "art/Pictures.h"
#include "engine/render/GraphicsDevice.h"
#include "engine/render/PictureFile.h"
#include "engine/world/World.h"

namespace Stratolance::Match {

void AircraftPaintjobData::ShowOn(const std::vector<Engine::Renderer*>& renderers) const {
    static const Engine::ShaderName PaintjobId = "_Paintjob", StrengthId = "_PaintjobStr";
    constexpr int Size = 512;
    Engine::TextureOptions options;
    options.width = options.height = Size;
    options.filter = Engine::TextureFilter::Trilinear;
    options.mipmaps = true;
    Engine::Block block;
    // The values go into a block on each renderer, so other models with the same shared material
    // don't get the pattern.
    block.Set(PaintjobId, textureImage.empty() ? Engine::Texture::White() : MakeTexture(options, [&] {
                  return Art::DrawPicture(textureImage, Size);
              }));
    block.Set(StrengthId, painjobStrength);
    for (Engine::Renderer* renderer : renderers) renderer->SetBlock(block);
    // Shaders read patterns only once this keyword is set, which saves time in games that never show one.
    Engine::GraphicsDevice::Current().SetGlobalKeyword("_PAINTJOB", true);
}

void AircraftPaintjobsCollection::Initialize() {
    byId.clear();
    for (const AircraftPaintjobData& one : aircraftPainjobs) {
        // The index points into the vector, so adding or removing patterns later calls for another
        // Initialize.
        if (!byId.emplace(one.paintjobId, &one).second)
            throw std::invalid_argument("two paint jobs have the id " + one.paintjobId);
    }
}

const AircraftPaintjobData& AircraftPaintjobsCollection::GetRandomPaintjob() const {
    const int index = Engine::World::Current().Randoms().Range(0, int(aircraftPainjobs.size()));
    // Throws std::out_of_range if the list is empty.
    return aircraftPainjobs.at(size_t(index));
}

}  // namespace Stratolance::Match
