#pragma once

#include <memory>
#include <typeindex>
#include <vector>

#include "engine/base/Math.h"
#include "engine/render/Texture.h"
#include "engine/world/Entity.h"

namespace Engine {

class VolumeSettings;

/// A value in VolumeSettings that a Volume can override.
class VolumeParameter {
public:
    virtual ~VolumeParameter() = default;
    VolumeParameter(const VolumeParameter&) = delete;

protected:
    friend class VolumeStack;
    explicit VolumeParameter(VolumeSettings& owner);
    virtual void Reset() = 0;
    /// Interpolates towards the value of another parameter, which must have the same type. `share` ranges from 0 to 1.
    virtual void Blend(const VolumeParameter& other, float share) = 0;

    bool overrides = false;
};

/// A typed parameter with optional limits. Declare it as a member of a VolumeSettings class:
///     VolumeValue<float> length{*this, 10, 0, 100};
template <class T>
class VolumeValue final : public VolumeParameter {
public:
    VolumeValue(VolumeSettings& owner, T initial) : VolumeParameter(owner), initial(initial), value(initial) {}
    VolumeValue(VolumeSettings& owner, T initial, T low, T high)
        : VolumeParameter(owner), initial(initial), value(initial), low(low), high(high), limited(true) {}

    const T& Get() const { return value; }
    operator const T&() const { return value; }
    /// Sets the value, clamped to its limits. A volume overrides only the parameters that were set.
    void Set(T given) {
        if constexpr (requires { given < low; }) {
            if (limited) given = given < low ? low : high < given ? high : given;
        }
        value = std::move(given);
        overrides = true;
    }

private:
    void Reset() override { value = initial; }
    void Blend(const VolumeParameter& other, float share) override {
        const T& wanted = static_cast<const VolumeValue&>(other).value;
        if constexpr (std::is_same_v<T, float> || std::is_same_v<T, Vector2> || std::is_same_v<T, Color>) {
            value = Lerp(value, wanted, share);
        } else {
            if (share > 0) value = wanted;
        }
    }

    T initial, value, low{}, high{};
    bool limited = false;
};

/// Base class for a group of values that volumes can override, such as the settings of a post effect.
class VolumeSettings {
public:
    virtual ~VolumeSettings() = default;

private:
    friend class VolumeParameter;
    friend class VolumeStack;
    std::vector<VolumeParameter*> parameters;
};

/// Overrides settings of the whole scene while it is enabled.
class Volume final : public Component {
public:
    /// Volumes with a higher priority override those with a lower one.
    int priority = 0;
    /// Strength of the override, from 0 to 1.
    float weight = 1;

    /// Returns the volume's settings of this type, or null if it has none.
    template <class T>
    T* Find() const {
        for (auto& one : settings) {
            if (auto found = dynamic_cast<T*>(one.get())) return found;
        }
        return nullptr;
    }
    /// Returns the volume's settings of this type, and creates them if necessary.
    template <class T>
    T& Add() {
        if (T* found = Find<T>()) return *found;
        settings.push_back(std::make_unique<T>());
        return static_cast<T&>(*settings.back());
    }

    void Describe(Fields& fields) override { fields("priority", priority)("weight", weight); }
    void OnEnable() override;
    void OnDisable() override;

private:
    friend class VolumeStack;
    std::vector<std::unique_ptr<VolumeSettings>> settings;
};

/// The settings that are currently in effect: defaults blended with those of all enabled volumes of a world.
class VolumeStack {
public:
    static VolumeStack& Current();

    template <class T>
    const T& Get() {
        for (auto& one : blended) {
            if (typeid(*one) == typeid(T)) return static_cast<const T&>(Update(*one));
        }
        blended.push_back(std::make_unique<T>());
        return static_cast<const T&>(Update(*blended.back()));
    }

private:
    friend class Volume;
    const VolumeSettings& Update(VolumeSettings& settings);

    std::vector<std::unique_ptr<VolumeSettings>> blended;
    /// Sorted by ascending priority.
    std::vector<Volume*> volumes;
};

}  // namespace Engine
