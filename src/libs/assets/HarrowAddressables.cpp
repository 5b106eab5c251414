/*
 * Passes asset requests to the engine's store and attaches analytics to them. Each request starts
 * a Report coroutine that waits for the operation to finish and then decides whether to send an
 * event. Loads and queries report only failures, while downloads can also report success. The
 * caller gets its operation back at once and never waits for the report.
 */
#include "libs/assets/HarrowAddressables.h"

#include "libs/analytics/Analytics.h"
#include "libs/settings/ModuleData.h"

namespace Dravo {
namespace {

struct AddressablesData : ModuleData<AddressablesData> {
    std::string source;
    void Describe(Engine::Fields& fields) { fields("source", source); }
};

struct Configured {
    explicit Configured(Engine::World& world) : assets(Engine::Assets::Of(world)) {
        // An empty source leaves the store's own setting unchanged.
        if (auto& source = AddressablesData::Data().source; !source.empty()) assets.SetSource(source);
    }
    Engine::Assets& assets;
};
const Engine::WorldLocal<Configured> configured;

// The operation and parameters are copies, because the coroutine outlives the call that started
// it.
Engine::Task<> Report(Engine::AssetOperation operation, AnalyticsParameters parameters, bool onlyFailure) {
    Engine::Clock& clock = Engine::World::Current().Time();
    double began = clock.RealSinceStart();
    co_await operation.Finished();
    bool succeeded = operation.Status() == Engine::AssetStatus::Succeeded;
    // An operation that was released before this point sends nothing, not even a failure.
    if (!operation.IsValid() || (succeeded && onlyFailure)) co_return;
    parameters["exception-message"] = operation.Error();
    // Seconds become whole milliseconds, cut off rather than rounded: 2.5 s is sent as 2500.
    parameters["elapsed-milliseconds"] = std::to_string(int64_t((clock.RealSinceStart() - began) * 1000));
    parameters["total-download-bytes"] = std::to_string(operation.TotalBytes());
    Analytics::SendEvent(succeeded ? "rassets:completed" : "rassets:failed", parameters);
}

}  // namespace

Engine::Assets& HarrowAddressables::Store() {
    // Access through configured ensures that the source is applied before the store is used.
    return configured->assets;
}

void HarrowAddressables::ReportFailure(const Engine::AssetOperation& operation, const char* method,
                                       const std::type_info& type, const char* keyType, const std::string& key) {
    AnalyticsParameters parameters{
        {"method-name", method}, {"type", Engine::FullTypeName(type)}, {"key-type", keyType}, {"key-value", key}};
    // The last argument suppresses the event for successful operations.
    Report(operation, std::move(parameters), true);
}

Engine::AssetResult<int64_t> HarrowAddressables::GetDownloadSizeAsync(const std::string& key) {
    return Watch(Store().DownloadSize(key), "GetDownloadSizeAsync", typeid(int64_t), "text", key);
}

Engine::AssetResult<std::vector<Engine::AssetLocation>> HarrowAddressables::LoadResourceLocationsAsync(
    const std::string& key) {
    return Watch(Store().LoadLocations(key), "LoadResourceLocationsAsync", typeid(Engine::AssetLocation), "text", key);
}

Engine::AssetOperation HarrowAddressables::DownloadDependenciesAsync(const std::string& key) {
    Engine::AssetOperation operation = Store().Download(key);
    // A download that is already done when it is returned reports only failure, so successes are
    // sent just for those that took time.
    Report(operation, {{"type", "generic-handler"}, {"key-type", "text"}, {"key-value", key}}, operation.Done());
    return operation;
}

}  // namespace Dravo
