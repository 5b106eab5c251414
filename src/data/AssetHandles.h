#pragma once

#include "data/cosmetics/PaintJob.h"
#include "data/items/LootboxCollection.h"
#include "libs/assets/AddressableAssetHandle.h"

/// Start loading the pictures and models of paint jobs and lootboxes. The caller owns the handle. These functions have
/// a header of their own, so that the match server doesn't have to link the code for pictures.
namespace Stratolance {

inline AddressableAssetHandle<Engine::Sprite> NewThumbnailHandle(const PaintJob& paintJob) {
    return AddressableAssetHandle<Engine::Sprite>(paintJob.ThumbnailReference());
}
inline AddressableAssetHandle<Engine::Texture> NewTextureHandle(const PaintJob& paintJob) {
    return AddressableAssetHandle<Engine::Texture>(paintJob.TextureReference());
}
/// Only call it if the paint job has an emission texture.
inline AddressableAssetHandle<Engine::Texture> NewEmissionHandle(const PaintJob& paintJob) {
    return AddressableAssetHandle<Engine::Texture>(paintJob.EmissionReference());
}

inline AddressableAssetHandle<Engine::EntityTemplate> NewLootboxModelHandle(const Lootbox& lootbox) {
    return AddressableAssetHandle<Engine::EntityTemplate>(lootbox.ModelAssetKey());
}

}  // namespace Stratolance
