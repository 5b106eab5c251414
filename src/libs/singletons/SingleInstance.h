#pragma once

#include <stdexcept>

#include "engine/base/Text.h"
#include "engine/world/EntityLoader.h"
#include "engine/world/Task.h"
#include "engine/world/World.h"

/// Base classes for components that exist once per world and are accessed through T::Instance(). Declare one as
///     class AudioManager : public Dravo::AutoCreateManager<AudioManager>
/// Managers survive scene changes, and creating a second one throws. A class that overrides OnCreate must call the base
/// class's OnCreate first.
namespace Dravo {

/// An instance that is part of a scene. It is never created automatically.
template <class T>
class Singleton : public Engine::Component {
public:
    /// Null if no loaded scene contains one.
    static T* Instance() {
        if (!IsValid()) SetInstance(Engine::World::Current().template FindFirst<T>());
        return instance->Get();
    }
    static void SetInstance(T* value) { *instance = value; }
    static bool IsValid() { return bool(*instance); }
    /// Clears the reference without destroying the instance.
    static void Clear() { SetInstance(nullptr); }
    /// Destroys the instance and its entity immediately.
    static void Reset() {
        if (T* current = instance->Get()) current->Owner().DestroyNow();
    }

protected:
    /// Returns the name with its namespace, such as "Stratolance.AudioManager".
    static std::string FullName() { return Engine::Replace(Engine::FullTypeName(typeid(T)), "::", "."); }

    void BecomeManager() {
        if (IsValid() && instance->Get() != this) {
            SetEnabled(false);
            throw std::logic_error("Duplicated manager");
        }
        GetWorld().GetScenes().Keep(Owner());
    }

private:
    static inline const Engine::WorldLocal<Engine::Ref<T>> instance;
};

/// Created on its own entity when Instance is first called.
template <class T>
class AutoCreateSingleton : public Singleton<T> {
public:
    /// Null if the world is quitting and the instance doesn't exist yet.
    static T* Instance() {
        if (!Singleton<T>::Instance()) Create();
        return Singleton<T>::Instance();
    }
    static void Create() {
        Engine::World& world = Engine::World::Current();
        if (world.Quitting() || Singleton<T>::IsValid()) return;
        Engine::Entity& entity = Engine::Entity::Create(Singleton<T>::FullName(), world.GetScenes().Kept());
        Singleton<T>::SetInstance(&entity.Add<T>());
    }
};

/// Created when Instance is first called, from the template whose name is the full name of the class.
template <class T>
class AutoLoadSingleton : public Singleton<T> {
public:
    /// Null if the template doesn't exist, or if the world is quitting and the instance doesn't exist yet.
    static T* Instance() {
        if (!Singleton<T>::Instance()) Create();
        return Singleton<T>::Instance();
    }
    static void Create() {
        std::string name = Singleton<T>::FullName();
        if (Engine::World::Current().Quitting() || Singleton<T>::IsValid() || !Engine::TemplateExists(name)) return;
        Engine::Entity& entity = Engine::MakeFromTemplate(name);
        entity.SetName(name);
        Singleton<T>::SetInstance(entity.Get<T>());
        if (!Singleton<T>::IsValid()) entity.DestroyNow();
    }
    /// Creates the instance in the next frame. Use it to spread the creation of several singletons over several frames.
    static Engine::Task<> CreateAsync() {
        co_await Engine::Yield();
        Create();
    }
};

template <class T>
class AutoCreateManager : public AutoCreateSingleton<T> {
public:
    void OnCreate() override { this->BecomeManager(); }
};

template <class T>
class AutoLoadManager : public AutoLoadSingleton<T> {
public:
    void OnCreate() override { this->BecomeManager(); }
};

/// A manager that is part of a scene.
template <class T>
class Manager : public Singleton<T> {
public:
    void OnCreate() override { this->BecomeManager(); }
};

}  // namespace Dravo
