#pragma once

#include "libs/assets/LoadProgress.h"

namespace Stratolance {

/// No program uses this yet: the game loads through AddressableAssetHandle. Something the engine does in the
/// background.
struct AsyncOperation {
    Engine::Task<> task;
    /// From 0 to 1.
    std::function<float()> progress;
};

struct AsyncOperationData {
    /// The name of a scene or the address of an asset.
    std::string uri;
    /// Those with a higher one begin first.
    int priority = 0;
    std::function<void(const AsyncOperation& operation)> onCompleted;
};

/// Operations that are started together.
class AsyncOperationGroup : public std::enable_shared_from_this<AsyncOperationGroup> {
public:
    /// Called when the last one is over.
    using GroupCompleted = std::function<void(AsyncOperationGroup& group)>;

    AsyncOperationGroup(std::vector<AsyncOperationData> operationData, GroupCompleted onGroupCompleted)
        : operationData(std::move(operationData)), onGroupCompleted(std::move(onGroupCompleted)) {}
    virtual ~AsyncOperationGroup() = default;

    /// It lives at least until they are all over.
    void Execute();
    /// The mean of those that still run; 1 when none does.
    float Progress() const;

protected:
    virtual AsyncOperation Begin(const std::string& uri) = 0;

private:
    void Finish(size_t index);

    std::vector<AsyncOperationData> operationData;
    GroupCompleted onGroupCompleted;
    std::map<size_t, AsyncOperation> operations;  // that still run
};

/// Loads the files of assets, so that what needs them later finds them at hand.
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

/// Loads scenes and assets in groups with a name.
class AsyncLoader {
public:
    using Operations = std::vector<AsyncOperationData>;
    using Loaded = AsyncOperationGroup::GroupCompleted;

    // While a group of that name is still loading, these throw.
    std::shared_ptr<ILoadProgress> LoadSceneAsyncHighPriority(const std::string& asyncTaskName,
                                                              AsyncOperationData operation) {
        return LoadSceneAsync(asyncTaskName, std::move(operation), Engine::LoadingPriority::High);
    }
    std::shared_ptr<ILoadProgress> LoadSceneAsyncNormalPriority(const std::string& asyncTaskName,
                                                                AsyncOperationData operation) {
        return LoadSceneAsync(asyncTaskName, std::move(operation), Engine::LoadingPriority::Normal);
    }
    void LoadSceneAsync(const std::string& asyncTaskName, Operations operations);

    // These only ever raise the priority of loading.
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

    /// 1 when no group of that name is loading.
    float AsyncGroupLoadProgress(std::string_view asyncTaskName) const;
    /// Back to normal, unless something is loading.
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

/// How far a group of a loader is.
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
