#pragma once

#include <map>
#include <memory>
#include <string>
#include <typeindex>
#include <vector>

#include "engine/base/Event.h"
#include "engine/world/Entity.h"

/// A value that each quality level can replace or limit. Objects in a scene request the settings for their kind and
/// pass their original value to Evaluate.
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

/// Base class for the settings of one kind of object, such as shadows. Derived classes have a static Name, which is
/// their key in QualityLevelSettings.
struct QualitySettingsContainer {
    virtual ~QualitySettingsContainer() = default;
};

struct QualityLevelSettings {
    std::string name;
    /// JSON of the QualitySettingsContainers by their Name.
    Engine::Json settings = Engine::Json::object();

    void Describe(Engine::Fields& fields) { fields("name", name)("settings", settings); }
};

struct QualitySettings {
    /// Sorted from the lowest level to the highest, like the enum QualityLevel.
    std::vector<QualityLevelSettings> qualityLevels;
    int currentLevel = 0;

    void Describe(Engine::Fields& fields) { fields("qualityLevels", qualityLevels)("currentLevel", currentLevel); }
};

/// Holds the current quality level and its settings. If a scene adds a second manager, the second one is destroyed.
class QualityManager : public Engine::Component {
public:
    /// Null if no scene has added one.
    static QualityManager* Instance();

    Engine::Event<> OnQualityChanged;

    int CurrentLevel() const { return settings.currentLevel; }
    /// Clamps the level to the available ones.
    void SetCurrentLevel(int level);
    const std::string& CurrentLevelName() const { return CurrentQualityLevel().name; }
    /// Does nothing if no level has that name.
    void SetCurrentLevelName(const std::string& name);
    const QualityLevelSettings& CurrentQualityLevel() const {
        return settings.qualityLevels.at(size_t(CurrentLevel()));
    }

    /// Returns the current level's settings of type T, or default ones if the level has none.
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

/// Base class for components that adapt their entity to the quality level.
class QualityController : public Engine::Component {
public:
    void OnStart() override;

protected:
    /// Called once at the start and after every change of the level.
    virtual void Apply(QualityManager& manager) = 0;

private:
    Engine::Subscription subscription;
};

}  // namespace HarroQualityManager
