#pragma once

#include <functional>

#include "libs/assets/LoadProgress.h"

namespace Stratolance {

/// Labels of the game's groups of assets, and functions that download them.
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

    /// Load all assets with the label and keep them in memory as long as the world exists.
    static Engine::Task<> PreloadDefault() { return Preload(DefaultLabel); }
    static Engine::Task<> PreloadServer() { return Preload(ServerLabel); }

    /// Downloads all assets with the label and retries until it succeeds. After eight failures in a row, pauses
    /// addressablesProgress and waits until it is resumed. If addressablesProgress is null, keeps trying.
    static void StartAddressablesDownloads(const std::string& labelKey,
                                           std::shared_ptr<AsyncOperationLoadProgress> addressablesProgress,
                                           std::function<void()> onSuccess);

private:
    static Engine::Task<> Preload(std::string label);
    static Engine::Task<> Download(std::string label, std::shared_ptr<AsyncOperationLoadProgress> progress,
                                   std::function<void()> onSuccess);
};

}  // namespace Stratolance
