#pragma once

#include <memory>
#include <typeindex>
#include <vector>

#include "engine/base/Math.h"
#include "engine/render/Texture.h"
#include "engine/world/Entity.h"

namespace Engine {

class VolumeSettings;

/// One value of some VolumeSettings, that a volume may override.
class VolumeParameter {
public:
    virtual ~VolumeParameter() = default;
    VolumeParameter(const VolumeParameter&) = delete;

protected:
    friend class VolumeStack;
    explicit VolumeParameter(VolumeSettings& owner);
    virtual void Reset() = 0;
    /// Moves towards another of the same type by a share.
    virtual void Blend(const VolumeParameter& other, float share) = 0;

    bool overrides = false;
};

/// Declared as a member of its settings:  VolumeValue<float> length{*this, 10, 0, 100};
template <class T>
class VolumeValue final : public VolumeParameter {
public:
    VolumeValue(VolumeSettings& owner, T initial) : VolumeParameter(owner), initial(initial), value(initial) {}
    VolumeValue(VolumeSettings& owner, T initial, T low, T high)
        : VolumeParameter(owner), initial(initial), value(initial), low(low), high(high), limited(true) {}

    const T& Get() const { return value; }
    operator const T&() const { return value; }
    /// Keeps to the limits, and overrides from now on.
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

/// Base of a group of values that volumes blend, such as those of one post effect.
class VolumeSettings {
public:
    virtual ~VolumeSettings() = default;

private:
    friend class VolumeParameter;
    friend class VolumeStack;
    std::vector<VolumeParameter*> parameters;
};

/// Overrides settings in the whole scene while it is enabled.
class Volume final : public Component {
public:
    /// Higher ones come later and win.
    int priority = 0;
    float weight = 1;

    template <class T>
    T* Find() const {
        for (auto& one : settings) {
            if (auto found = dynamic_cast<T*>(one.get())) return found;
        }
        return nullptr;
    }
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

/// The settings that hold now, blended from all enabled volumes of a world.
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
    /// In order of priority.
    std::vector<Volume*> volumes;
};

}  // namespace Engine
