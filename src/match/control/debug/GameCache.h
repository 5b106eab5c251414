#pragma once

#include <string>
#include <vector>

#include "engine/world/World.h"

namespace Stratolance::Match {

/// A named value that developers can inspect, copy and keep between runs.
class IGameCache {
public:
    struct RawObject {
        void* value;
        const Engine::ValueType& type;
    };

    Engine::Event<> OnDataChanged;

    explicit IGameCache(std::string name) : name(std::move(name)) {}
    virtual ~IGameCache() = default;

    const std::string& Name() const { return name; }
    /// Returns the value as JSON.
    virtual std::string Serialize() const = 0;
    /// Reads the value from JSON. Missing fields keep their values. Throws Engine::JsonError if the text is invalid.
    virtual void Deserialize(const std::string& text) = 0;
    /// Gives the inspector access to the value.
    virtual RawObject GetRawObject() = 0;

    void SaveToPlayerPrefs() const { Preferences().SetString(Key(), Serialize()); }
    void LoadFromPlayerPrefs() { Deserialize(Preferences().GetString(Key())); }

private:
    std::string Key() const { return "GameCache." + name; }
    static Engine::Preferences& Preferences() { return Engine::World::Current().GetPreferences(); }

    std::string name;
};

template <Engine::Described T>
class GameCache : public IGameCache {
public:
    using IGameCache::IGameCache;

    const T& Data() const { return data; }
    void SetData(T value) {
        data = std::move(value);
        OnDataChanged();
    }
    /// Returns the value that Deserialize would set, without setting it.
    T NewDataObject(const std::string& text) const {
        T copy = data;
        if (!text.empty()) Engine::ReadJson(Engine::ParseJson(text), copy);
        return copy;
    }

    std::string Serialize() const override { return Engine::ToJsonText(data); }
    void Deserialize(const std::string& text) override { data = NewDataObject(text); }
    RawObject GetRawObject() override { return {&data, Engine::TypeOf<T>()}; }

private:
    T data;
};

/// The caches that the debug panel shows.
struct PanelCacheData {
    std::vector<IGameCache*> gameCaches;
    void Describe(Engine::Fields&) {}
};
using PanelCache = GameCache<PanelCacheData>;

}  // namespace Stratolance::Match
