#pragma once

#include "libs/assets/HarrowAddressables.h"
#include "libs/assets/LoadProgress.h"

namespace Stratolance {

/// An asset that is being loaded or has been loaded, such as a Sprite, Texture or EntityTemplate. Dispose releases the
/// asset for all copies of the handle. Objects taken from the handle stay valid afterwards.
///     AddressableAssetHandle<Engine::Sprite> thumbnail(address);
///     image->SetSprite(co_await thumbnail.Task());
template <class T>
class AddressableAssetHandle {
public:
    using Asset = typename Engine::AssetForm<T>::Value;

    AddressableAssetHandle() = default;
    /// Starts loading the asset with this address or id.
    explicit AddressableAssetHandle(std::string address)
        : handle(Dravo::HarrowAddressables::LoadAssetAsync<T>(address)),
          loadProgress(std::make_shared<AsyncOperationLoadProgress>(address, handle)),
          assetRefName(std::move(address)) {}

    const std::string& AssetReferenceName() const { return assetRefName; }
    Engine::AssetStatus HandleStatus() const { return handle.Status(); }
    /// The result is empty if the asset can't be loaded.
    const Engine::Task<Asset>& Task() const { return handle.GetTask(); }
    const std::shared_ptr<AsyncOperationLoadProgress>& LoadProgress() const { return loadProgress; }
    /// True if loading was started and the asset hasn't been disposed of.
    bool IsValid() const { return handle.IsValid(); }

    void Dispose() { Dravo::HarrowAddressables::Release(handle); }
    friend bool operator==(const AddressableAssetHandle& a, const AddressableAssetHandle& b) {
        return a.handle == b.handle;
    }

private:
    Engine::AssetResult<Asset> handle;
    std::shared_ptr<AsyncOperationLoadProgress> loadProgress;
    std::string assetRefName;
};

template <class Disposables>
void Dispose(Disposables& disposables) {
    for (auto& disposable : disposables) disposable.Dispose();
}
template <class Disposables>
void DisposeAndClear(Disposables& disposables) {
    Dispose(disposables);
    disposables.clear();
}

}  // namespace Stratolance
