/*
 * Starts named groups of scene or asset operations and tracks them until the last one ends. Load
 * registers a group and executes it; the group calls Begin for each entry, and each finished task
 * leads to Finish. The last Finish calls the loader back, which removes the group and may reset
 * the engine's priority. The callback holds a plain pointer to the loader, so the loader must
 * outlive its groups.
 */
#include "libs/assets/AsyncLoader.h"

#include "libs/assets/HarrowAddressables.h"

namespace Stratolance {
namespace {

// Progress is all or nothing here: 0 until the task is done, then 1.
AsyncOperation Follow(Engine::Task<> task) {
    return {task, [task] { return float(task.Done()); }};
}

}  // namespace

void AsyncOperationGroup::Execute() {
    // Sorting comes first because the indexes used below and in Finish refer to the sorted order.
    // Entries with equal priority keep their given order: priorities 0, 5, 5 start as second,
    // third, first.
    std::stable_sort(operationData.begin(), operationData.end(),
                     [](auto& a, auto& b) { return a.priority > b.priority; });
    for (size_t i = 0; i < operationData.size(); ++i) {
        AsyncOperation operation = Begin(operationData[i].uri);
        // Stored before Then, because Finish takes the entry out by its index. The callback's
        // shared pointer keeps the group alive until then.
        operations[i] = operation;
        operation.task.Then([self = shared_from_this(), i] { self->Finish(i); });
    }
}

void AsyncOperationGroup::Finish(size_t index) {
    // Removed before the callbacks run, so onCompleted no longer sees this operation in Progress,
    // and the last one to finish finds the map empty.
    AsyncOperation operation = std::move(operations.extract(index).mapped());
    if (auto& onCompleted = operationData[index].onCompleted) onCompleted(operation);
    if (operations.empty() && onGroupCompleted) onGroupCompleted(*this);
}

// Finished operations drop out of the average instead of counting as 1, so the value isn't a share
// of the whole group. The check for an empty map also prevents a division by zero.
float AsyncOperationGroup::Progress() const {
    float sum = 0;
    for (auto& [index, operation] : operations) sum += operation.progress();
    return operations.empty() ? 1 : sum / float(operations.size());
}

AsyncOperation AssetBundleAsyncOperationGroup::Begin(const std::string& uri) {
    return Follow(Dravo::HarrowAddressables::LoadAssetAsync<std::string>(uri).Finished());
}
AsyncOperation SceneAsyncAdditiveOperationGroup::Begin(const std::string& uri) {
    return Follow(Engine::World::Current().GetScenes().Load(uri, Engine::LoadMode::Additive));
}
AsyncOperation SceneAsyncUnloadOperationGroup::Begin(const std::string& uri) {
    return Follow(Engine::World::Current().GetScenes().Unload(uri));
}

template <class Group>
void AsyncLoader::Load(const std::string& asyncTaskName, Operations operations, Loaded onLoaded) {
    if (loadingGroups.contains(asyncTaskName)) throw std::logic_error(asyncTaskName + " is already loading");
    auto completed = [this, asyncTaskName, onLoaded = std::move(onLoaded)](AsyncOperationGroup& group) {
        // The name is still taken while onLoaded runs, so loading under the same name from there
        // throws. The group must be erased before the reset, which acts only when no group is
        // left.
        if (onLoaded) onLoaded(group);
        loadingGroups.erase(asyncTaskName);
        ResetLoadingPriority();
    };
    auto group = std::make_shared<Group>(std::move(operations), std::move(completed));
    loadingGroups[asyncTaskName] = group;
    group->Execute();
}

void AsyncLoader::LoadSceneAsync(const std::string& asyncTaskName, Operations operations) {
    Load<SceneAsyncAdditiveOperationGroup>(asyncTaskName, std::move(operations), {});
}

std::shared_ptr<ILoadProgress> AsyncLoader::LoadSceneAsync(const std::string& asyncTaskName,
                                                           AsyncOperationData operation,
                                                           Engine::LoadingPriority priority) {
    // Sets the priority outright, so a normal scene load lowers a high priority left by an earlier
    // group.
    Engine::Assets::Current().SetPriority(priority);
    LoadSceneAsync(asyncTaskName, Operations{std::move(operation)});
    return std::make_shared<AsyncLoadProgress>(asyncTaskName, *this);
}

std::shared_ptr<ILoadProgress> AsyncLoader::LoadAssetBundlesAsync(const std::string& asyncTaskName,
                                                                  Loaded onLoadedOperations, Operations operations,
                                                                  Engine::LoadingPriority priority) {
    Engine::Assets& assets = Engine::Assets::Current();
    // Takes the higher of both: a normal request during a high one leaves it high.
    assets.SetPriority(std::max(assets.Priority(), priority));
    Load<AssetBundleAsyncOperationGroup>(asyncTaskName, std::move(operations), std::move(onLoadedOperations));
    return std::make_shared<AsyncLoadProgress>(asyncTaskName, *this);
}

float AsyncLoader::AsyncGroupLoadProgress(std::string_view asyncTaskName) const {
    auto group = loadingGroups.find(asyncTaskName);
    return group == loadingGroups.end() ? 1 : group->second->Progress();
}

void AsyncLoader::ResetLoadingPriority() {
    if (loadingGroups.empty()) Engine::Assets::Current().SetPriority(Engine::LoadingPriority::Normal);
}

}  // namespace Stratolance
