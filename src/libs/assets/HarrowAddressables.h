#pragma once

#include "engine/assets/Assets.h"
#include "engine/base/TypeName.h"

namespace Dravo {

/// Loads and downloads assets through the engine, and sends analytics events about failures and the duration of
/// downloads. A key is an asset's address or id; downloads also accept labels. Assets are downloaded from the "source"
/// in settings/AddressablesData.json, a web address or a folder.
class HarrowAddressables {
public:
    template <class T>
    static auto LoadAssetAsync(const std::string& key) {
        return Watch(Store().Load<T>(key), "LoadAssetAsync", typeid(T), "text", key);
    }
    template <class T>
    static auto LoadAssetAsync(const Engine::AssetLocation& location) {
        return Watch(Store().Load<T>(location), "LoadAssetAsync", typeid(T), "AssetLocation", location.address);
    }
    /// Returns the number of bytes that must still be downloaded.
    static Engine::AssetResult<int64_t> GetDownloadSizeAsync(const std::string& key);
    static Engine::AssetResult<std::vector<Engine::AssetLocation>> LoadResourceLocationsAsync(const std::string& key);
    /// Downloads the missing files of the assets with this key.
    static Engine::AssetOperation DownloadDependenciesAsync(const std::string& key);
    static void Release(Engine::AssetOperation& handle) { handle.Release(); }

private:
    static Engine::Assets& Store();
    static void ReportFailure(const Engine::AssetOperation& operation, const char* method, const std::type_info& type,
                              const char* keyType, const std::string& key);
    template <class Operation>
    static Operation Watch(Operation operation, const char* method, const std::type_info& type, const char* keyType,
                           const std::string& key) {
        ReportFailure(operation, method, type, keyType, key);
        return operation;
    }
};

}  // namespace Dravo
