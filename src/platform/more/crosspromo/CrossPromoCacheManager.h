#pragma once

#include "engine/base/TypeName.h"
#include "libs/persistence/FilePersistency.h"
#include "platform/api/CrossPromo.h"
#include "platform/core/logging/PlatformLogger.h"

namespace Harrowen::Platform {

/// Keeps what is known of advertisements between the maker's games, each map in a file of its own.
class CrossPromoCacheManager {
public:
    CrossPromoCacheManager(const std::filesystem::path& storagePath, const PlatformLogger& logger)
        : folder(storagePath / "CrossPromoCache"), logger(logger.Extend("[CrossPromoCacheManager]")) {}

    /// Empty when there is none, and when its file is damaged; a copy of that is kept.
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
    /// A failure is logged.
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
