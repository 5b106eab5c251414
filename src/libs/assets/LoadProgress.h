#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/assets/Assets.h"

namespace Stratolance {

/// Progress of something that the loading screen waits for. The code that loads and the screen share the object.
class ILoadProgress {
public:
    virtual ~ILoadProgress() = default;
    /// Key of this progress in a LoadProgressMap.
    virtual std::string LoadName() const = 0;
    /// Returns a value from 0 to 1.
    virtual float LoadProgress() const = 0;
    /// Text to show next to the loading message, such as "5/12 MB". May be empty.
    virtual std::string GetDescription() const { return {}; }
};

/// Progress that never changes.
class FixedLoadProgress : public ILoadProgress {
public:
    FixedLoadProgress(std::string loadName, float progress) : loadName(std::move(loadName)), progress(progress) {}
    std::string LoadName() const override { return loadName; }
    float LoadProgress() const override { return progress; }

private:
    std::string loadName;
    float progress;
};
struct ZeroLoadProgress final : FixedLoadProgress {
    explicit ZeroLoadProgress(std::string loadName) : FixedLoadProgress(std::move(loadName), 0) {}
};
struct CompletedLoadProgress final : FixedLoadProgress {
    explicit CompletedLoadProgress(std::string loadName) : FixedLoadProgress(std::move(loadName), 1) {}
};

/// Combines several loads. Its progress is their average.
class LoadProgressMap final : public ILoadProgress {
public:
    explicit LoadProgressMap(std::initializer_list<std::shared_ptr<ILoadProgress>> loads = {}) {
        for (auto& load : loads) AddLoadProgress(load);
    }

    /// Replaces a load with the same name.
    void AddLoadProgress(std::shared_ptr<ILoadProgress> load) {
        std::string name = load->LoadName();
        loadings[name] = std::move(load);
    }
    /// Null if there is no load with this name.
    std::shared_ptr<ILoadProgress> TryGetLoadProgress(const std::string& loadName) const {
        auto found = loadings.Find(loadName);
        return found ? *found : nullptr;
    }

    std::string LoadName() const override { return "LoadProgressMap"; }
    float LoadProgress() const override {
        float sum = 0;
        for (auto& [name, load] : loadings) sum += load->LoadProgress();
        return loadings.empty() ? 0 : sum / float(loadings.size());
    }

private:
    Engine::OrderedMap<std::string, std::shared_ptr<ILoadProgress>> loadings;
};

/// Progress of an asset download. The download can pause until the player wants to try again.
class AsyncOperationLoadProgress : public ILoadProgress {
public:
    explicit AsyncOperationLoadProgress(std::string name, Engine::AssetOperation handle = {})
        : name(std::move(name)), handle(std::move(handle)) {}

    std::string LoadName() const override { return name; }
    float LoadProgress() const override;
    /// Returns a text such as "5/12 MB". Empty if the download is smaller than a megabyte.
    std::string GetDescription() const override;
    void SetHandle(Engine::AssetOperation value) { handle = std::move(value); }

    /// Raises OnAborted. The task completes at the next Resume.
    Engine::Task<> Pause();
    void Resume() { OnResumed(); }

    Engine::Event<> OnAborted, OnResumed;

private:
    std::string name;
    Engine::AssetOperation handle;
};

/// Progress of something that starts later, when Continue is called. 0 until then.
class LoadProgressWrapper : public ILoadProgress {
public:
    using Continuation = std::function<std::shared_ptr<ILoadProgress>()>;

    LoadProgressWrapper(std::string loadName, Continuation continuation)
        : loadName(std::move(loadName)), continuation(std::move(continuation)) {}

    void Continue() { loadProgress = continuation(); }
    std::string LoadName() const override { return loadProgress ? loadProgress->LoadName() : loadName; }
    float LoadProgress() const override { return loadProgress ? loadProgress->LoadProgress() : 0; }

private:
    std::string loadName;
    Continuation continuation;
    std::shared_ptr<ILoadProgress> loadProgress;
};

}  // namespace Stratolance
