#pragma once

#include <atomic>
#include <concepts>
#include <cstdint>
#include <typeinfo>
#include <utility>

#include "engine/base/Json.h"

namespace Engine {

namespace Detail {
/// Records whether an object is alive. Exists for as long as the object or any Ref to it does.
struct Life {
    std::atomic<int32_t> holders{1};
    std::atomic<bool> alive{true};

    void Hold() { holders.fetch_add(1, std::memory_order_relaxed); }
    void Release() {
        if (holders.fetch_sub(1, std::memory_order_acq_rel) == 1) delete this;
    }
};
/// Throws the exception for the use of an empty Ref. Takes the type of a pointer to the object, because typeid doesn't
/// work for incomplete types.
[[noreturn]] void ThrowNoObject(const std::type_info& pointer);
}  // namespace Detail

/// Base class of entities, components and services. Other code refers to them by Ref, and their coroutines end with
/// them (see Task).
class Object {
public:
    virtual ~Object();
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;

    Detail::Life& GetLife() const { return *life; }

protected:
    Object() = default;
    /// Makes every Ref to this object test false from now on, although the object still exists for a while.
    void EndLife() { life->alive.store(false, std::memory_order_relaxed); }
    bool Alive() const { return life->alive.load(std::memory_order_relaxed); }

private:
    Detail::Life* life = new Detail::Life;
};

/// Refers to an object without owning it. Tests false once the object is destroyed. T may be an interface that the
/// object implements. Using an empty Ref with * or -> throws std::logic_error; the event handler or frame step then
/// ends, and the error is logged.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) { Set(object); }
    template <class U>
        requires std::convertible_to<U*, T*>
    Ref(const Ref<U>& other) {
        Set(other.Get());
    }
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

    /// Returns null if the object is destroyed, or if none was set.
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

/// In content files, a reference is the path of an entity: "" is the entity itself, "Panel/Title" a descendant,
/// "/Root/Child" starts at the scene's roots. If T is a component, the first T of that entity is used.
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
