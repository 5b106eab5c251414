#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/assets/Assets.h"

namespace Stratolance {

/// How far something is that the loading screen waits for. Whoever loads and the screen that shows it share it.
class ILoadProgress {
public:
    virtual ~ILoadProgress() = default;
    /// Under which a map holds it.
    virtual std::string LoadName() const = 0;
    /// From 0 to 1.
    virtual float LoadProgress() const = 0;
    /// Shown next to the loading message, such as "5/12 MB"; empty for none.
    virtual std::string GetDescription() const { return {}; }
};

/// One that doesn't change.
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

/// Several as one: the mean, in which each counts the same.
class LoadProgressMap final : public ILoadProgress {
public:
    explicit LoadProgressMap(std::initializer_list<std::shared_ptr<ILoadProgress>> loads = {}) {
        for (auto& load : loads) AddLoadProgress(load);
    }

    /// Replaces one of the same name.
    void AddLoadProgress(std::shared_ptr<ILoadProgress> load) {
        std::string name = load->LoadName();
        loadings[name] = std::move(load);
    }
    /// Null when there is none of that name.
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

/// A download of assets, which can stop and wait for the player to try again.
class AsyncOperationLoadProgress : public ILoadProgress {
public:
    explicit AsyncOperationLoadProgress(std::string name, Engine::AssetOperation handle = {})
        : name(std::move(name)), handle(std::move(handle)) {}

    std::string LoadName() const override { return name; }
    float LoadProgress() const override;
    /// Like "5/12 MB".
    std::string GetDescription() const override;
    void SetHandle(Engine::AssetOperation value) { handle = std::move(value); }

    /// Raises OnAborted and waits for the next Resume.
    Engine::Task<> Pause();
    void Resume() { OnResumed(); }

    Engine::Event<> OnAborted, OnResumed;

private:
    std::string name;
    Engine::AssetOperation handle;
};

/// Something that begins only when it is its turn.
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
