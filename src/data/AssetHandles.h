#pragma once

#include "data/cosmetics/PaintJob.h"
#include "data/items/LootboxCollection.h"
#include "libs/assets/AddressableAssetHandle.h"

/// Starts loading what looks refer to, for screens and aircraft. The caller owns the handle. Stands apart, so that the
/// match server does without the interface's pictures.
namespace Stratolance {

inline AddressableAssetHandle<Engine::Sprite> NewThumbnailHandle(const PaintJob& paintJob) {
    return AddressableAssetHandle<Engine::Sprite>(paintJob.ThumbnailReference());
}
inline AddressableAssetHandle<Engine::Texture> NewTextureHandle(const PaintJob& paintJob) {
    return AddressableAssetHandle<Engine::Texture>(paintJob.TextureReference());
}
/// Only for paint jobs that have an emission texture.
inline AddressableAssetHandle<Engine::Texture> NewEmissionHandle(const PaintJob& paintJob) {
    return AddressableAssetHandle<Engine::Texture>(paintJob.EmissionReference());
}

inline AddressableAssetHandle<Engine::EntityTemplate> NewLootboxModelHandle(const Lootbox& lootbox) {
    return AddressableAssetHandle<Engine::EntityTemplate>(lootbox.ModelAssetKey());
}

}  // namespace Stratolance
