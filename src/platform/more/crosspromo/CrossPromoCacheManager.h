#pragma once

#include "engine/base/TypeName.h"
#include "libs/persistence/FilePersistency.h"
#include "platform/api/CrossPromo.h"
#include "platform/core/logging/PlatformLogger.h"

namespace Harrowen::Platform {

/// Stores maps with data about advertisements for the studio's other games, one file per map.
class CrossPromoCacheManager {
public:
    CrossPromoCacheManager(const std::filesystem::path& storagePath, const PlatformLogger& logger)
        : folder(storagePath / "CrossPromoCache"), logger(logger.Extend("[CrossPromoCacheManager]")) {}

    /// Returns an empty map if the file is missing or damaged. A copy of a damaged file is kept.
    template <class T>
    Engine::OrderedMap<std::string, T> Load(const std::string& cacheId) const {
        try {
            return FilePersistency(folder)
                .Read<Engine::OrderedMap<std::string, T>>(cacheId + ".json")
                .value_or(Engine::OrderedMap<std::string, T>());
        } catch (const std::exception& error) {
            logger.LogWarning("A cache is begun anew: " + Engine::ExceptionText(error));
            return {};
        }
    }
    /// Failures are only logged.
    template <class T>
    void Save(const std::string& cacheId, const Engine::OrderedMap<std::string, T>& records) const {
        try {
            std::filesystem::create_directories(folder);
            FilePersistency(folder).Write(cacheId + ".json", records);
        } catch (const std::exception& error) {
            logger.LogError("[CrossPromo Cache] Failed to save cross promo cache data due to IO error: " +
                            Engine::ExceptionText(error));
        }
    }

private:
    const std::filesystem::path folder;
    const PlatformLogger logger;
};

}  // namespace Harrowen::Platform
