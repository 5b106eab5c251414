#pragma once

#include <functional>

#include "libs/assets/LoadProgress.h"

namespace Stratolance {

/// The labels under which assets are downloaded, and how that is done.
class AddressablesUtils {
public:
    static constexpr const char* EssentialLabel = "essential";
    static constexpr const char* OffersLabel = "offers";
    static constexpr const char* AircraftsLabel = "aircraft";
    static constexpr const char* EnvironmentsLabel = "environment";
    static constexpr const char* HangarTemplatesLabel = "hangar_prefabs";
    static constexpr const char* PaintjobsLabel = "paintjobs";
    static constexpr const char* DefaultLabel = "default";
    static constexpr const char* ServerLabel = "server";

    /// Loads everything of the label and keeps it as long as the world.
    static Engine::Task<> PreloadDefault() { return Preload(DefaultLabel); }
    static Engine::Task<> PreloadServer() { return Preload(ServerLabel); }

    /// Downloads everything of a label, trying again until it succeeds. After eight failures in a row it pauses the
    /// progress, if there is one, and goes on when that is resumed.
    static void StartAddressablesDownloads(const std::string& labelKey,
                                           std::shared_ptr<AsyncOperationLoadProgress> addressablesProgress,
                                           std::function<void()> onSuccess);

private:
    static Engine::Task<> Preload(std::string label);
    static Engine::Task<> Download(std::string label, std::shared_ptr<AsyncOperationLoadProgress> progress,
                                   std::function<void()> onSuccess);
};

}  // namespace Stratolance
