#pragma once

#include "engine/assets/Assets.h"
#include "engine/base/TypeName.h"

namespace Dravo {

/// The game's way to all assets: the engine's operations, with their failures and the time of real downloads reported
/// to analytics. A key is an address or id, for downloads also a label.
///
/// Downloads come from the "source" of settings/AddressablesData.json, a web address or a folder.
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
    /// Bytes still to be downloaded.
    static Engine::AssetResult<int64_t> GetDownloadSizeAsync(const std::string& key);
    static Engine::AssetResult<std::vector<Engine::AssetLocation>> LoadResourceLocationsAsync(const std::string& key);
    /// Downloads everything that belongs to the key.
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
