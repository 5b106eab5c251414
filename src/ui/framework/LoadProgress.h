#pragma once

#include <memory>
#include <string>

#include "engine/base/OrderedMap.h"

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

}  // namespace Stratolance
