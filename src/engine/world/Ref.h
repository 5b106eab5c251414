#pragma once

#include <atomic>
#include <concepts>
#include <cstdint>
#include <typeinfo>
#include <utility>

#include "engine/base/Json.h"

namespace Engine {

namespace Detail {
/// Outlives the object for as long as anything refers to it.
struct Life {
    std::atomic<int32_t> holders{1};
    std::atomic<bool> alive{true};

    void Hold() { holders.fetch_add(1, std::memory_order_relaxed); }
    void Release() {
        if (holders.fetch_sub(1, std::memory_order_acq_rel) == 1) delete this;
    }
};
/// The type of a pointer to what was wanted, which may be declared only.
[[noreturn]] void ThrowNoObject(const std::type_info& pointer);
}  // namespace Detail

/// Base of entities, components and services: what others hold by Ref, and whose coroutines end with it.
class Object {
public:
    virtual ~Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    Detail::Life& GetLife() const { return *life; }

protected:
    Object() = default;
    /// From here on every Ref tests false, though the object still exists until the call that destroys it returns.
    void EndLife() { life->alive.store(false, std::memory_order_relaxed); }
    bool Alive() const { return life->alive.load(std::memory_order_relaxed); }

private:
    Detail::Life* life = new Detail::Life;
};

/// How anything but its owner holds a scene object: tests false once the object is destroyed. T may be an interface
/// that the component implements. Whoever uses one without a test, when there is nothing, gets an exception, which ends
/// the event handler or frame step that he is in with a line in the log.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) { Set(object); }
    template <class U>
    requires std::convertible_to<U*, T*> Ref(const Ref<U>& other) { Set(other.Get()); }
    Ref(const Ref& other) : object(other.object), life(other.life) {
        if (life) life->Hold();
    }
    Ref(Ref&& other) noexcept
        : object(std::exchange(other.object, nullptr)), life(std::exchange(other.life, nullptr)) {}
    Ref& operator=(Ref other) noexcept {
        std::swap(object, other.object);
        std::swap(life, other.life);
        return *this;
    }
    ~Ref() {
        if (life) life->Release();
    }

    /// Null once the object is destroyed.
    T* Get() const { return life && life->alive.load(std::memory_order_relaxed) ? object : nullptr; }
    T* operator->() const { return &**this; }
    T& operator*() const {
        T* there = Get();
        if (!there) [[unlikely]]
            Detail::ThrowNoObject(typeid(T*));
        return *there;
    }
    explicit operator bool() const { return Get() != nullptr; }
    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }
    friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }

private:
    void Set(T* target) {
        if (!target) return;
        object = target;
        life = &LifeOf(target);
        life->Hold();
    }
    static Detail::Life& LifeOf(T* target) {
        if constexpr (std::derived_from<T, Object>) {
            return target->GetLife();
        } else {
            return dynamic_cast<Object&>(*target).GetLife();
        }
    }

    T* object = nullptr;
    Detail::Life* life = nullptr;
};

/// In content files a reference is the path of an entity ("" the entity itself, "Panel/Title" a descendant,
/// "/Root/Child" from the scene's roots); the component of the right type is taken from it.
template <class T>
struct JsonForm<Ref<T>> {
    static constexpr ValueKind Kind = ValueKind::Reference;

    static const ReferenceType& Reference() {
        static const ReferenceType type{typeid(T), Assign, Get};
        return type;
    }
    static void Read(const Json& json, Ref<T>& value, JsonReader& reader) {
        if (!reader.Resolver()) reader.Fail("references need a scene");
        reader.Resolver()->Resolve(json, &value, Reference());
    }
    static Json Write(const Ref<T>&, const JsonWriter&) { return Detail::WriteNull(); }

private:
    static bool Assign(void* field, Object* object) {
        T* target = dynamic_cast<T*>(object);
        *static_cast<Ref<T>*>(field) = target;
        return !object || target;
    }
    static Object* Get(const void* field) { return dynamic_cast<Object*>(static_cast<const Ref<T>*>(field)->Get()); }
};

}  // namespace Engine
