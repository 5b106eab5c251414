#pragma once

#include "libs/assets/LoadProgress.h"

namespace Stratolance {

/// A background operation of the engine. No program uses this file yet; the game loads assets through
/// AddressableAssetHandle.
struct AsyncOperation {
    Engine::Task<> task;
    /// Returns a value from 0 to 1.
    std::function<float()> progress;
};

struct AsyncOperationData {
    /// Name of a scene or address of an asset.
    std::string uri;
    /// Operations with a higher priority start first.
    int priority = 0;
    std::function<void(const AsyncOperation& operation)> onCompleted;
};

/// Operations that are started together.
class AsyncOperationGroup : public std::enable_shared_from_this<AsyncOperationGroup> {
public:
    /// Called when the last operation has finished.
    using GroupCompleted = std::function<void(AsyncOperationGroup& group)>;

    AsyncOperationGroup(std::vector<AsyncOperationData> operationData, GroupCompleted onGroupCompleted)
        : operationData(std::move(operationData)), onGroupCompleted(std::move(onGroupCompleted)) {}
    virtual ~AsyncOperationGroup() = default;

    /// Starts all operations. The group stays alive until they have finished.
    void Execute();
    /// Returns the average progress of the running operations, or 1 if none is running.
    float Progress() const;

protected:
    virtual AsyncOperation Begin(const std::string& uri) = 0;

private:
    void Finish(size_t index);

    std::vector<AsyncOperationData> operationData;
    GroupCompleted onGroupCompleted;
    std::map<size_t, AsyncOperation> operations;  // still running, by index
};

/// Loads the files of assets into memory, so that later uses don't have to wait.
class AssetBundleAsyncOperationGroup : public AsyncOperationGroup {
public:
    using AsyncOperationGroup::AsyncOperationGroup;

protected:
    AsyncOperation Begin(const std::string& uri) override;
};
class SceneAsyncAdditiveOperationGroup : public AsyncOperationGroup {
public:
    using AsyncOperationGroup::AsyncOperationGroup;

protected:
    AsyncOperation Begin(const std::string& uri) override;
};
class SceneAsyncUnloadOperationGroup : public AsyncOperationGroup {
public:
    using AsyncOperationGroup::AsyncOperationGroup;

protected:
    AsyncOperation Begin(const std::string& uri) override;
};

/// Loads scenes and assets in named groups.
class AsyncLoader {
public:
    using Operations = std::vector<AsyncOperationData>;
    using Loaded = AsyncOperationGroup::GroupCompleted;

    // All functions that load throw std::logic_error if a group with the same name is still loading.
    std::shared_ptr<ILoadProgress> LoadSceneAsyncHighPriority(const std::string& asyncTaskName,
                                                              AsyncOperationData operation) {
        return LoadSceneAsync(asyncTaskName, std::move(operation), Engine::LoadingPriority::High);
    }
    std::shared_ptr<ILoadProgress> LoadSceneAsyncNormalPriority(const std::string& asyncTaskName,
                                                                AsyncOperationData operation) {
        return LoadSceneAsync(asyncTaskName, std::move(operation), Engine::LoadingPriority::Normal);
    }
    void LoadSceneAsync(const std::string& asyncTaskName, Operations operations);

    // These functions can raise the engine's loading priority, but never lower it.
    std::shared_ptr<ILoadProgress> LoadAssetBundlesAsyncHighPriority(const std::string& asyncTaskName,
                                                                     Loaded onLoadedOperations, Operations operations) {
        return LoadAssetBundlesAsync(asyncTaskName, std::move(onLoadedOperations), std::move(operations),
                                     Engine::LoadingPriority::High);
    }
    std::shared_ptr<ILoadProgress> LoadAssetBundlesAsyncNormalPriority(const std::string& asyncTaskName,
                                                                       Loaded onLoadedOperations,
                                                                       Operations operations) {
        return LoadAssetBundlesAsync(asyncTaskName, std::move(onLoadedOperations), std::move(operations),
                                     Engine::LoadingPriority::Normal);
    }
    std::shared_ptr<ILoadProgress> LoadAssetBundlesAsyncLowPriority(const std::string& asyncTaskName,
                                                                    Loaded onLoadedOperations, Operations operations) {
        return LoadAssetBundlesAsync(asyncTaskName, std::move(onLoadedOperations), std::move(operations),
                                     Engine::LoadingPriority::Low);
    }

    /// Returns 1 if no group with this name is loading.
    float AsyncGroupLoadProgress(std::string_view asyncTaskName) const;
    /// Resets the priority to normal. Does nothing while a group is loading.
    void ResetLoadingPriority();

private:
    std::shared_ptr<ILoadProgress> LoadSceneAsync(const std::string& asyncTaskName, AsyncOperationData operation,
                                                  Engine::LoadingPriority priority);
    std::shared_ptr<ILoadProgress> LoadAssetBundlesAsync(const std::string& asyncTaskName, Loaded onLoadedOperations,
                                                         Operations operations, Engine::LoadingPriority priority);
    template <class Group>
    void Load(const std::string& asyncTaskName, Operations operations, Loaded onLoaded);

    std::map<std::string, std::shared_ptr<AsyncOperationGroup>, std::less<>> loadingGroups;
};

/// Progress of one group of an AsyncLoader.
class AsyncLoadProgress : public ILoadProgress {
public:
    AsyncLoadProgress(std::string asyncTaskName, const AsyncLoader& asyncLoader)
        : asyncTaskName(std::move(asyncTaskName)), asyncLoader(asyncLoader) {}
    std::string LoadName() const override { return asyncTaskName; }
    float LoadProgress() const override { return asyncLoader.AsyncGroupLoadProgress(asyncTaskName); }

private:
    std::string asyncTaskName;
    const AsyncLoader& asyncLoader;
};

}  // namespace Stratolance
