#pragma once

#include <map>
#include <memory>
#include <string>
#include <typeindex>
#include <vector>

#include "engine/base/Event.h"
#include "engine/world/Entity.h"

/// What each level of quality means for the things of a scene, as data. A thing asks for the record of its kind and
/// lets each parameter replace or limit the value that it was made with.
namespace HarroQualityManager {

template <class T>
struct QualityParameter {
    bool overrideValue = false;
    T value{};

    T Evaluate(const T& originalValue) const { return overrideValue ? value : originalValue; }
    void Describe(Engine::Fields& fields) { fields("overrideValue", overrideValue)("value", value); }
};
using BoolQualityParameter = QualityParameter<bool>;

template <class T>
struct LimitedQualityParameter : QualityParameter<T> {
    bool hasMinValue = false, hasMaxValue = false;
    T minValue{}, maxValue{};

    T Evaluate(T originalValue) const {
        if (this->overrideValue) return this->value;
        if (hasMinValue) originalValue = std::max(originalValue, minValue);
        if (hasMaxValue) originalValue = std::min(originalValue, maxValue);
        return originalValue;
    }
    void Describe(Engine::Fields& fields) {
        QualityParameter<T>::Describe(fields);
        fields("hasMinValue", hasMinValue)("minValue", minValue)("hasMaxValue", hasMaxValue)("maxValue", maxValue);
    }
};
using IntQualityParameter = LimitedQualityParameter<int>;
using FloatQualityParameter = LimitedQualityParameter<float>;

/// Base of the records, such as that for shadows. Each has a static Name, under which levels keep it.
struct QualitySettingsContainer {
    virtual ~QualitySettingsContainer() = default;
};

struct QualityLevelSettings {
    std::string name;
    /// The records by name, as JSON.
    Engine::Json settings = Engine::Json::object();

    void Describe(Engine::Fields& fields) { fields("name", name)("settings", settings); }
};

struct QualitySettings {
    /// From the lowest on, like the game's QualityLevel.
    std::vector<QualityLevelSettings> qualityLevels;
    int currentLevel = 0;

    void Describe(Engine::Fields& fields) { fields("qualityLevels", qualityLevels)("currentLevel", currentLevel); }
};

/// Knows the level that holds in its scene. Only one is active at a time.
class QualityManager : public Engine::Component {
public:
    /// Null in scenes without one.
    static QualityManager* Instance();

    Engine::Event<> OnQualityChanged;

    int CurrentLevel() const { return settings.currentLevel; }
    /// Takes the nearest there is.
    void SetCurrentLevel(int level);
    const std::string& CurrentLevelName() const { return CurrentQualityLevel().name; }
    /// Keeps the level when none has that name.
    void SetCurrentLevelName(const std::string& name);
    const QualityLevelSettings& CurrentQualityLevel() const {
        return settings.qualityLevels.at(size_t(CurrentLevel()));
    }

    /// The current level's record, or its defaults when the level has none.
    template <class T>
    const T& GetSettings() {
        static_assert(std::is_base_of_v<QualitySettingsContainer, T>);
        auto& record = records[{CurrentLevel(), typeid(T)}];
        if (!record) {
            T made;
            if (!settings.qualityLevels.empty()) {
                const Engine::Json& level = CurrentQualityLevel().settings;
                if (auto found = level.find(T::Name); found != level.end()) made = Engine::FromJson<T>(*found);
            }
            record = std::make_unique<T>(std::move(made));
        }
        return static_cast<const T&>(*record);
    }

    void Describe(Engine::Fields& fields) override { fields("settings", settingsFile); }
    void OnCreate() override;

private:
    std::string settingsFile = "settings/QualitySettings";
    QualitySettings settings;
    std::map<std::pair<int, std::type_index>, std::unique_ptr<QualitySettingsContainer>> records;
};

/// Makes one thing of a scene follow the level; stands beside it.
class QualityController : public Engine::Component {
public:
    void OnStart() override;

protected:
    /// Once at the start and after every change.
    virtual void Apply(QualityManager& manager) = 0;

private:
    Engine::Subscription subscription;
};

}  // namespace HarroQualityManager
